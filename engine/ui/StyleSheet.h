#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/ui/Style.h"

namespace Zuvo
{

/// A style class's name as a number, the same for the whole run: comparing classes is comparing numbers.
using ClassId = uint16_t;

namespace ClassNames
{

/// The id of the empty name, which no element carries.
inline constexpr ClassId None = 0;
ClassId Id(std::string_view name);
const std::string& Text(ClassId id);

}

/// What a theme rule can ask of an element besides its classes.
enum class ElementState : uint8_t
{
    Hover = 1,       ///< The mouse is over it.
    Active = 2,      ///< Held down.
    Disabled = 4,
    Checked = 8,
    Focus = 16
};

enum class ElementKind : uint8_t
{
    Any,
    Box,
    Label,
    Button,
    TextField,
    ScrollView,
    Slider,
    Toggle
};

/// The part of a selector that one element must fulfil.
struct StyleCondition
{
    ElementKind Kind = ElementKind::Any;
    uint8_t States = 0;
    bool Root = false;
    std::vector<ClassId> Classes;

    bool Holds(const Element& element) const;
};

/// A theme: rules in a small part of CSS, listed in README.md. What can't be read is logged with its line and left out.
class StyleSheet
{
public:
    StyleSheet(std::string_view text, std::string name = "theme");

    /// Puts the values of all rules that fit into the style, weaker ones first.
    void Apply(const Element& element, ResolvedStyle& style) const;

    /// Some rule looks for this class, or one of these states on an element of it, among an element's parents.
    bool ReachesBelow(ClassId name) const { return _above.contains(name); }
    bool ReachesBelow(ClassId name, uint8_t states) const
    {
        const auto found = _above.find(name);
        return found != _above.end() && (found->second & states) != 0;
    }

private:
    friend class StyleParser;

    struct Rule
    {
        StyleCondition Target;
        std::vector<StyleCondition> Above;    ///< Parents it needs, the nearest first.
        uint32_t Weight = 0;                  ///< Specificity, then place in the sheet: the heaviest rule has the last word.
        uint32_t FirstValue = 0;
        uint32_t ValueCount = 0;
    };

    bool Fits(const Rule& rule, const Element& element) const;

    std::vector<Rule> _rules;
    std::vector<StyleValue> _values;
    std::unordered_map<ClassId, std::vector<uint32_t>> _byClass;    // rules by their target's first class
    std::vector<uint32_t> _others;
    std::unordered_map<ClassId, uint8_t> _above;
};

}
