#pragma once

#include <vector>

#include "engine/ui/Element.h"

namespace Zuvo
{

/// Places elements as flexible boxes: columns or rows, sizes with their borders, wrapping rows, children that grow and
/// shrink. Nothing shrinks below its content's height or its longest word unless it scrolls, clips or says so.
///
/// An element remembers what it answered, so a change costs its parents and no more.
class Layouter
{
public:
    /// Adds those with geometry handlers that moved or changed size.
    explicit Layouter(std::vector<Ref<Element>>& moved) : _moved(moved) {}

    void Run(Element& root, const Vec2& size);

private:
    using Measured = Element::Measured;

    /// A child while its parent places it. "Main" is the way the parent flows, "cross" the other.
    struct Item
    {
        Element* Child;
        float Base;            ///< Before growing and shrinking.
        float Min, Max;
        float Size;            ///< In the end.
        float Cross;
        float Margins;         ///< Both along the main way.
        float CrossMargins;
        bool Frozen;
        bool Sized;            ///< Its height is more than what its content came to.
    };

    /// What a style says of a width, or of a height.
    struct Extent;
    static Extent WidthOf(const ResolvedStyle& s, float whole);
    static Extent HeightOf(const ResolvedStyle& s, float whole);

    Measured Measure(Element& element, float width);
    Measured Flow(Element& element, float width, float height, bool place);
    Measured Column(Element& element, float width, float height, bool place);
    Measured Row(Element& element, float width, float height, bool place);
    template <typename Content, typename Least>
    Item Collect(Element& child, const Extent& main, const Extent& cross, float whole, Content content, Least least);
    void Flex(size_t first, size_t end, float room);

    // A row's lines, each a part of its items.
    size_t LineEnd(size_t from, size_t end, float room) const;
    /// Finds each child's height, and returns what the line needs when everything that scrolls has given way.
    float MeasureLine(size_t from, size_t to, float whole);
    float LineHeight(size_t from, size_t to) const;
    void Stretch(const Element& row, size_t from, size_t to, float height, float whole);

    /// One line of a row, or a whole column.
    void PlaceLine(Element& parent, size_t from, size_t to, const Rect& line);
    void PlaceAbsolute(Element& parent);
    void Place(Element& child, const Rect& rect, bool sized);

    /// The width of a child that decides for itself, and the narrowest it can be, borders included.
    float NaturalWidth(Element& child);
    float NarrowestWidth(Element& child);
    float Narrowest(Element& element);
    float WidthAcross(Element& child, float room, float whole, Align align);
    static bool HasFlow(const Element& element);

    std::vector<Ref<Element>>& _moved;
    std::vector<Item> _items;    // a stack: each parent at work has its children here
};

}
