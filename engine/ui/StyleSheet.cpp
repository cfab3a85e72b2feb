#include "engine/ui/StyleSheet.h"

#include <algorithm>
#include <functional>
#include <map>

#include <fmt/format.h>

#include "base/LogOutput.h"
#include "base/Text.h"
#include "engine/ui/Element.h"

namespace Zuvo
{

namespace
{

struct TextHash : std::hash<std::string_view>
{
    using is_transparent = void;
};

struct ClassTable
{
    std::unordered_map<std::string, ClassId, TextHash, std::equal_to<>> Ids;
    std::vector<const std::string*> Texts;

    ClassTable() { Texts.push_back(&Ids.emplace("", ClassNames::None).first->first); }
};

ClassTable& Classes()
{
    static ClassTable table;
    return table;
}

using S = ResolvedStyle;
using Words = std::vector<std::string_view>;
using Values = std::vector<StyleValue>;
/// False when the words don't fit the property.
using Reader = std::function<bool(const Words&, Values&)>;

// Single values

std::optional<float> ReadNumber(std::string_view word, std::string_view unit)
{
    if (word.ends_with(unit))
        word.remove_suffix(unit.size());
    else if (word != "0")
        return std::nullopt;
    return ParseNumber<float>(word);
}

std::optional<Length> ReadLength(std::string_view word)
{
    if (word == "auto" || word == "none")
        return Length{};
    if (word.ends_with('%'))
    {
        const auto share = ReadNumber(word, "%");
        return share ? std::optional<Length>(Percent(*share)) : std::nullopt;
    }
    const auto units = ReadNumber(word, "px");
    return units ? std::optional<Length>(*units) : std::nullopt;
}

std::optional<Color> ReadColor(std::string_view word)
{
    if (word == "transparent")
        return Clear;
    if (!word.starts_with("rgb"))
        return Color::Parse(word);
    const size_t open = word.find('('), close = word.rfind(')');
    if (open == std::string_view::npos || close == std::string_view::npos)
        return std::nullopt;
    float channels[4] = {0.0f, 0.0f, 0.0f, 1.0f};
    size_t count = 0;
    for (const std::string_view part : Split(word.substr(open + 1, close - open - 1), ','))
    {
        const auto value = ReadNumber(Trim(part), "");
        if (!value || count == 4)
            return std::nullopt;
        channels[count] = count < 3 ? *value / 255.0f : *value;
        ++count;
    }
    return count >= 3 ? std::optional<Color>(Color(channels[0], channels[1], channels[2], channels[3])) : std::nullopt;
}

// Properties

template <typename T>
Reader One(T S::*member, std::optional<T> (*read)(std::string_view))
{
    return [=](const Words& words, Values& out)
    {
        const auto value = words.size() == 1 ? read(words[0]) : std::nullopt;
        if (value)
            out.push_back(StyleValue::Of(member, *value));
        return value.has_value();
    };
}

std::optional<float> ReadUnits(std::string_view word) { return ReadNumber(word, "px"); }
std::optional<float> ReadPlain(std::string_view word) { return ReadNumber(word, ""); }
std::optional<float> ReadDegrees(std::string_view word) { return ReadNumber(word, "deg"); }

template <typename T>
Reader Choice(T S::*member, std::map<std::string_view, T> choices)
{
    return [=](const Words& words, Values& out)
    {
        const auto found = words.size() == 1 ? choices.find(words[0]) : choices.end();
        if (found != choices.end())
            out.push_back(StyleValue::Of(member, found->second));
        return found != choices.end();
    };
}

/// One to four values: top, right, bottom, left, as CSS deals them out.
template <typename T>
Reader Sides(std::optional<T> (*read)(std::string_view), T S::*top, T S::*right, T S::*bottom, T S::*left)
{
    return [=](const Words& words, Values& out)
    {
        if (words.empty() || words.size() > 4)
            return false;
        T values[4];
        for (size_t i = 0; i < words.size(); ++i)
        {
            const auto value = read(words[i]);
            if (!value)
                return false;
            values[i] = *value;
        }
        const size_t n = words.size();
        const size_t from[4] = {0, n > 1 ? 1u : 0u, n > 2 ? 2u : 0u, n > 3 ? 3u : n > 1 ? 1u : 0u};
        T S::*const members[4] = {top, right, bottom, left};
        for (size_t i = 0; i < 4; ++i)
            out.push_back(StyleValue::Of(members[i], values[from[i]]));
        return true;
    };
}

/// `2px solid #4c5a9c`, for some sides.
Reader Border(std::vector<std::pair<float S::*, Color S::*>> sides)
{
    return [=](const Words& words, Values& out)
    {
        if (words.size() != 3 || words[1] != "solid")
            return false;
        const auto width = ReadUnits(words[0]);
        const auto color = ReadColor(words[2]);
        if (!width || !color)
            return false;
        for (const auto& [widthMember, colorMember] : sides)
        {
            out.push_back(StyleValue::Of(widthMember, *width));
            out.push_back(StyleValue::Of(colorMember, *color));
        }
        return true;
    };
}

bool ReadTranslate(const Words& words, Values& out)
{
    if (words.empty() || words.size() > 2)
        return false;
    const auto x = words[0] == "none" ? Length(0) : ReadLength(words[0]);
    const auto y = words.size() > 1 ? ReadLength(words[1]) : Length(0);
    if (!x || !y)
        return false;
    out.push_back(StyleValue::Of(&S::TranslateX, *x));
    out.push_back(StyleValue::Of(&S::TranslateY, *y));
    return true;
}

bool ReadTransition(const Words& words, Values& out)
{
    const auto seconds = words.size() == 2 && words[0] == "opacity" ? ReadNumber(words[1], "s") : std::nullopt;
    if (seconds)
        out.push_back(StyleValue::Of(&S::OpacityFade, *seconds));
    return seconds.has_value();
}

bool ReadBackgroundSize(const Words& words, Values& out)
{
    const bool cover = words.size() == 1 && words[0] == "cover";
    if (!cover && !(words.size() == 2 && words[0] == "100%" && words[1] == "100%"))
        return false;
    out.push_back(StyleValue::Of(&S::Fit, cover ? ImageFit::Cover : ImageFit::Stretch));
    return true;
}

/// For properties without effect here: the panel brings the fonts, and pictures are always centred.
bool Ignore(const Words&, Values&)
{
    return true;
}

const std::map<std::string_view, Reader>& Properties()
{
    const std::map<std::string_view, Align> aligns{{"auto", Align::Auto}, {"flex-start", Align::Start}, {"center", Align::Center},
                                                   {"flex-end", Align::End}, {"stretch", Align::Stretch}};
    static const std::map<std::string_view, Reader> table{
        {"display", Choice(&S::Display, {{"flex", Display::Flex}, {"none", Display::None}})},
        {"position", Choice(&S::Position, {{"relative", Placement::Relative}, {"absolute", Placement::Absolute}})},
        {"left", One(&S::Left, ReadLength)},
        {"top", One(&S::Top, ReadLength)},
        {"right", One(&S::Right, ReadLength)},
        {"bottom", One(&S::Bottom, ReadLength)},
        {"width", One(&S::Width, ReadLength)},
        {"height", One(&S::Height, ReadLength)},
        {"min-width", One(&S::MinWidth, ReadLength)},
        {"min-height", One(&S::MinHeight, ReadLength)},
        {"max-width", One(&S::MaxWidth, ReadLength)},
        {"max-height", One(&S::MaxHeight, ReadLength)},
        {"flex-grow", One(&S::FlexGrow, ReadPlain)},
        {"flex-shrink", One(&S::FlexShrink, ReadPlain)},
        {"flex-basis", One(&S::FlexBasis, ReadLength)},
        {"flex-direction",
         Choice(&S::Flow,
                {{"column", FlexDirection::Column}, {"row", FlexDirection::Row}, {"row-reverse", FlexDirection::RowReverse}})},
        {"flex-wrap", Choice<uint32_t>(&S::FlexWrap, {{"nowrap", 0}, {"wrap", 1}})},
        {"align-items", Choice(&S::AlignItems, aligns)},
        {"align-self", Choice(&S::AlignSelf, aligns)},
        {"justify-content", Choice(&S::JustifyContent, {{"flex-start", Justify::Start},
                                                        {"center", Justify::Center},
                                                        {"flex-end", Justify::End},
                                                        {"space-between", Justify::SpaceBetween}})},
        {"margin", Sides(ReadUnits, &S::MarginTop, &S::MarginRight, &S::MarginBottom, &S::MarginLeft)},
        {"margin-left", One(&S::MarginLeft, ReadUnits)},
        {"margin-top", One(&S::MarginTop, ReadUnits)},
        {"margin-right", One(&S::MarginRight, ReadUnits)},
        {"margin-bottom", One(&S::MarginBottom, ReadUnits)},
        {"padding", Sides(ReadUnits, &S::PaddingTop, &S::PaddingRight, &S::PaddingBottom, &S::PaddingLeft)},
        {"padding-left", One(&S::PaddingLeft, ReadUnits)},
        {"padding-top", One(&S::PaddingTop, ReadUnits)},
        {"padding-right", One(&S::PaddingRight, ReadUnits)},
        {"padding-bottom", One(&S::PaddingBottom, ReadUnits)},
        {"border", Border({{&S::BorderLeft, &S::BorderColorLeft},
                           {&S::BorderTop, &S::BorderColorTop},
                           {&S::BorderRight, &S::BorderColorRight},
                           {&S::BorderBottom, &S::BorderColorBottom}})},
        {"border-top", Border({{&S::BorderTop, &S::BorderColorTop}})},
        {"border-bottom", Border({{&S::BorderBottom, &S::BorderColorBottom}})},
        {"border-width", Sides(ReadUnits, &S::BorderTop, &S::BorderRight, &S::BorderBottom, &S::BorderLeft)},
        {"border-bottom-width", One(&S::BorderBottom, ReadUnits)},
        {"border-color", Sides(ReadColor, &S::BorderColorTop, &S::BorderColorRight, &S::BorderColorBottom, &S::BorderColorLeft)},
        {"border-bottom-color", One(&S::BorderColorBottom, ReadColor)},
        {"border-radius", Sides(ReadUnits, &S::RadiusTopLeft, &S::RadiusTopRight, &S::RadiusBottomRight, &S::RadiusBottomLeft)},
        {"background-color", One(&S::Background, ReadColor)},
        {"background-size", ReadBackgroundSize},
        {"background-position", Ignore},
        {"overflow", Choice(&S::Overflow, {{"visible", Overflow::Visible}, {"hidden", Overflow::Hidden}})},
        {"opacity", One(&S::Opacity, ReadPlain)},
        {"translate", ReadTranslate},
        {"rotate", One(&S::Rotate, ReadDegrees)},
        {"transition", ReadTransition},
        {"color", One(&S::TextColor, ReadColor)},
        {"font-family", Ignore},
        {"font-size", One(&S::FontSize, ReadUnits)},
        {"font-weight", Choice<uint32_t>(&S::Bold, {{"normal", 0}, {"bold", 1}})},
        {"text-align",
         Choice(&S::Alignment, {{"left", TextAlign::Left}, {"center", TextAlign::Center}, {"right", TextAlign::Right}})},
        {"text-overflow", Choice(&S::TextOverflow, {{"clip", TextOverflow::Clip}, {"ellipsis", TextOverflow::Ellipsis}})},
        {"visibility", Choice(&S::Visibility, {{"visible", Visibility::Visible}, {"hidden", Visibility::Hidden}})},
        {"white-space", Choice(&S::WhiteSpace, {{"nowrap", WhiteSpace::NoWrap}, {"normal", WhiteSpace::Normal}})},
    };
    return table;
}

// Selectors

constexpr std::pair<std::string_view, ElementKind> Kinds[] = {
    {"div", ElementKind::Box},         {"span", ElementKind::Label},         {"button", ElementKind::Button},
    {"input", ElementKind::TextField}, {"section", ElementKind::ScrollView},
};

constexpr std::pair<std::string_view, ElementState> States[] = {
    {"hover", ElementState::Hover},     {"active", ElementState::Active}, {"disabled", ElementState::Disabled},
    {"checked", ElementState::Checked}, {"focus", ElementState::Focus},
};

template <typename T, size_t N>
const T* Find(const std::pair<std::string_view, T> (&table)[N], std::string_view name)
{
    const auto found = std::find_if(std::begin(table), std::end(table), [&](const auto& entry) { return entry.first == name; });
    return found == std::end(table) ? nullptr : &found->second;
}

/// "button.btn:hover"
std::optional<StyleCondition> ReadCondition(std::string_view text)
{
    StyleCondition made;
    while (!text.empty())
    {
        const size_t end = std::min(text.find_first_of(".:", 1), text.size());
        const std::string_view name =
            text.substr(text[0] == '.' || text[0] == ':' ? 1 : 0, end - (text[0] == '.' || text[0] == ':' ? 1 : 0));
        if (name.empty())
            return std::nullopt;
        if (text[0] == '.')
            made.Classes.push_back(ClassNames::Id(name));
        else if (text[0] != ':')
        {
            const ElementKind* kind = Find(Kinds, name);
            if (!kind)
                return std::nullopt;
            made.Kind = *kind;
        }
        else if (name == "root")
            made.Root = true;
        else if (const ElementState* state = Find(States, name))
            made.States |= static_cast<uint8_t>(*state);
        else
            return std::nullopt;
        text.remove_prefix(end);
    }
    return made;
}

/// Words between blanks; what stands in brackets stays together.
Words SplitWords(std::string_view text)
{
    Words words;
    size_t start = 0;
    int depth = 0;
    for (size_t i = 0; i <= text.size(); ++i)
    {
        const bool blank = i == text.size() || (depth == 0 && std::isspace(static_cast<unsigned char>(text[i])));
        if (blank && i > start)
            words.push_back(text.substr(start, i - start));
        if (blank)
            start = i + 1;
        else
            depth += text[i] == '(' ? 1 : text[i] == ')' ? -1 : 0;
    }
    return words;
}

}

ClassId ClassNames::Id(std::string_view name)
{
    ClassTable& table = Classes();
    if (const auto known = table.Ids.find(name); known != table.Ids.end())
        return known->second;
    const auto added = table.Ids.emplace(name, static_cast<ClassId>(table.Texts.size())).first;
    table.Texts.push_back(&added->first);
    return added->second;
}

const std::string& ClassNames::Text(ClassId id)
{
    return *Classes().Texts[id];
}

/// Reads a sheet once, from top to bottom.
class StyleParser
{
public:
    StyleParser(StyleSheet& sheet, std::string_view text, std::string name)
        : _sheet(sheet), _text(WithoutComments(text)), _name(std::move(name))
    {
    }

    void Run()
    {
        const std::string_view text = _text;
        while (true)
        {
            const size_t open = text.find('{', _at), close = text.find('}', _at);
            if (open == std::string_view::npos || close == std::string_view::npos || close < open)
                break;
            ReadRule(text.substr(_at, open - _at), text.substr(open + 1, close - open - 1), open + 1);
            _at = close + 1;
        }
        if (!Trim(text.substr(_at)).empty())
            Complain("a rule has no end", _at);
    }

private:
    /// Comments become blanks, so that places in the text stay what they are.
    static std::string WithoutComments(std::string_view text)
    {
        std::string out(text);
        for (size_t at = 0; (at = out.find("/*", at)) != std::string::npos;)
        {
            const size_t end = std::min(out.find("*/", at + 2), out.size() - 2) + 2;
            for (; at < end; ++at)
                if (out[at] != '\n')
                    out[at] = ' ';
        }
        return out;
    }

    void Complain(std::string_view what, size_t place) const
    {
        const auto line =
            1 + std::count(_text.begin(), _text.begin() + static_cast<ptrdiff_t>(std::min(place, _text.size())), '\n');
        LogLine(LogLevel::Warning, fmt::format("{}, line {}: {}", _name, line, what));
    }

    void ReadRule(std::string_view selectors, std::string_view body, size_t place)
    {
        StyleSheet::Rule rule;
        rule.FirstValue = static_cast<uint32_t>(_sheet._values.size());
        for (size_t at = 0; at < body.size();)
        {
            const size_t end = std::min(body.find(';', at), body.size());
            const std::string_view declaration = Trim(body.substr(at, end - at));
            if (!declaration.empty())
                ReadDeclaration(declaration, place + static_cast<size_t>(declaration.data() - body.data()));
            at = end + 1;
        }
        rule.ValueCount = static_cast<uint32_t>(_sheet._values.size()) - rule.FirstValue;
        for (const std::string_view selector : Split(selectors, ','))
            ReadSelector(Trim(selector), rule);
    }

    void ReadDeclaration(std::string_view declaration, size_t place)
    {
        const size_t colon = std::min(declaration.find(':'), declaration.size());
        const std::string_view name = Trim(declaration.substr(0, colon));
        const std::string value = Expand(Trim(declaration.substr(std::min(colon + 1, declaration.size()))), place);
        if (name.starts_with("--"))
        {
            _variables[std::string(name)] = value;
            return;
        }
        const auto property = Properties().find(name);
        if (property == Properties().end())
            Complain(fmt::format("there is no property {}", name), place);
        else if (!property->second(SplitWords(value), _sheet._values))
            Complain(fmt::format("{} can't be {}", name, value), place);
    }

    /// With every var(--name) replaced. Variables hold for the whole sheet from their line on.
    std::string Expand(std::string_view value, size_t place) const
    {
        std::string out(value);
        for (size_t at; (at = out.find("var(")) != std::string::npos;)
        {
            const size_t end = std::min(out.find(')', at), out.size() - 1);
            const auto found = _variables.find(std::string(Trim(std::string_view(out).substr(at + 4, end - at - 4))));
            if (found == _variables.end())
                Complain(fmt::format("nobody set {}", out.substr(at, end - at + 1)), place);
            out.replace(at, end - at + 1, found == _variables.end() ? "" : found->second);
        }
        return out;
    }

    void ReadSelector(std::string_view selector, StyleSheet::Rule rule)
    {
        size_t classes = 0, kinds = 0;
        const Words words = SplitWords(selector);
        for (size_t i = words.size(); i-- > 0;)
        {
            auto condition = ReadCondition(words[i]);
            if (!condition)
                return Complain(fmt::format("can't select {}", selector), _at + 1);
            classes +=
                condition->Classes.size() + static_cast<size_t>(std::popcount(condition->States)) + (condition->Root ? 1 : 0);
            kinds += condition->Kind != ElementKind::Any ? 1 : 0;
            if (i + 1 == words.size())
                rule.Target = std::move(*condition);
            else
                rule.Above.push_back(std::move(*condition));
        }
        if (words.empty())
            return Complain("a rule selects nothing", _at + 1);

        const auto index = static_cast<uint32_t>(_sheet._rules.size());
        rule.Weight = static_cast<uint32_t>((classes * 8 + kinds) << 16) | index;
        (rule.Target.Classes.empty() ? _sheet._others : _sheet._byClass[rule.Target.Classes[0]]).push_back(index);
        for (const StyleCondition& above : rule.Above)
            for (const ClassId name : above.Classes)
                _sheet._above[name] |= above.States;
        _sheet._rules.push_back(std::move(rule));
    }

    StyleSheet& _sheet;
    std::string _text;
    std::string _name;
    size_t _at = 0;
    std::map<std::string, std::string> _variables;
};

StyleSheet::StyleSheet(std::string_view text, std::string name)
{
    StyleParser(*this, text, std::move(name)).Run();
}

bool StyleCondition::Holds(const Element& element) const
{
    return (Kind == ElementKind::Any || Kind == element.Kind()) && element.HasStates(States) && (!Root || element.IsPanelRoot()) &&
           std::all_of(Classes.begin(), Classes.end(), [&](ClassId name) { return element.HasClass(name); });
}

bool StyleSheet::Fits(const Rule& rule, const Element& element) const
{
    if (!rule.Target.Holds(element))
        return false;
    const Element* at = element.Parent();
    for (const StyleCondition& above : rule.Above)
    {
        while (at && !above.Holds(*at))
            at = at->Parent();
        if (!at)
            return false;
        at = at->Parent();
    }
    return true;
}

void StyleSheet::Apply(const Element& element, ResolvedStyle& style) const
{
    static std::vector<const Rule*> fitting;
    fitting.clear();
    const auto collect = [&](const std::vector<uint32_t>& rules)
    {
        for (const uint32_t index : rules)
            if (Fits(_rules[index], element))
                fitting.push_back(&_rules[index]);
    };
    collect(_others);
    for (const ClassId name : element.ClassIds())
        if (const auto found = _byClass.find(name); found != _byClass.end())
            collect(found->second);

    std::sort(fitting.begin(), fitting.end(), [](const Rule* a, const Rule* b) { return a->Weight < b->Weight; });
    for (const Rule* rule : fitting)
        for (uint32_t i = 0; i < rule->ValueCount; ++i)
            _values[rule->FirstValue + i].ApplyTo(style);
}

}
