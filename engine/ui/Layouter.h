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
        float CrossLeast;      ///< Rows: the height it needs when everything that scrolls has given way.
        bool Frozen;
    };

    Measured Measure(Element& element, float width);
    Measured Flow(Element& element, float width, float height, bool place);
    Measured Column(Element& element, float width, float height, bool place);
    Measured Row(Element& element, float width, float height, bool place);
    void Flex(size_t first, size_t end, float room);
    void PlaceAbsolute(Element& parent);
    /// `sized` when its height is more than what the content came to.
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
