/*
 * Lays out a tree of elements as flexible boxes, reading styles that must be resolved before Run.
 * Place stores an element's rect and, where its size or content calls for it, runs Flow, which
 * hands over to Column, Row or the element's own content; these size the children and place them
 * in turn. Measure runs the same code without placing, asks for the height at a given width, and
 * keeps the answers in the element. Children being sized lie on the shared stack _items, where
 * each Column or Row takes its own off again before it returns.
 */
#include "engine/ui/Layouter.h"

#include <cmath>

namespace Zuvo
{

namespace
{

// Stands for a length nobody has given. Sums with it stay NaN, so an open width less its padding
// is still open, but comparisons with it are false: test it with std::isnan, not ==.
constexpr float Open = std::numeric_limits<float>::quiet_NaN();
constexpr float NoEnd = std::numeric_limits<float>::infinity();
/// Sums of floats: less than this isn't an overflow.
constexpr float Tolerance = 0.01f;

// NaN is not equal to itself, so without the second half an answer for an open width would never
// be found again.
bool SameQuestion(float a, float b) { return a == b || (std::isnan(a) && std::isnan(b)); }
float Or(float value, float fallback) { return std::isnan(value) ? fallback : value; }

/// The minimum wins over the maximum.
float Limit(float value, float min, float max) { return std::max(std::min(value, Or(max, NoEnd)), Or(min, 0.0f)); }

bool InFlow(const Element& child)
{
    return child.Resolved().Display == Display::Flex && child.Resolved().Position == Placement::Relative;
}

Align AlignOf(const Element& child, const Element& parent)
{
    return child.Resolved().AlignSelf == Align::Auto ? parent.Resolved().AlignItems : child.Resolved().AlignSelf;
}

// Room may be negative when the items don't fit: centred with -20 gives -10, so the overflow is
// the same on both sides. Stretch and Start give 0.
float Offset(Align align, float room)
{
    return align == Align::Center ? room * 0.5f : align == Align::End ? room : 0.0f;
}

// SpaceBetween gives 0 here; PlaceLine puts its room between the items instead.
float Offset(Justify justify, float room)
{
    return justify == Justify::Center ? room * 0.5f : justify == Justify::End ? room : 0.0f;
}

}

// The limits on one direction of an element, read from its style. Own, Min and Max include padding
// and borders, but not margins.
struct Layouter::Extent
{
    float Own, Min, Max;    ///< NaN where the style says nothing.
    float Edges;            ///< Padding and borders: no element is smaller.
    float Margins;

    // Edges win even over the maximum: with Max 10 and Edges 16 any size comes out as at least 16.
    // A NaN size stays NaN.
    float Fit(float size) const { return std::max(Limit(size, Min, Max), Edges); }
};

Layouter::Extent Layouter::WidthOf(const ResolvedStyle& s, float whole)
{
    return {s.Width.Of(whole), s.MinWidth.Of(whole), s.MaxWidth.Of(whole), s.PaddingAndBorderX(), s.MarginLeft + s.MarginRight};
}

Layouter::Extent Layouter::HeightOf(const ResolvedStyle& s, float whole)
{
    return {s.Height.Of(whole), s.MinHeight.Of(whole), s.MaxHeight.Of(whole), s.PaddingAndBorderY(), s.MarginTop + s.MarginBottom};
}

void Layouter::Run(Element& root, const Vec2& size)
{
    // The root counts as having a height of its own, so its children's heights are resolved
    // against it.
    Place(root, {0.0f, 0.0f, size.x, size.y}, true);
}

bool Layouter::HasFlow(const Element& element)
{
    return std::any_of(element._children.begin(), element._children.end(), [](const auto& child) { return InFlow(*child); });
}

Layouter::Measured Layouter::Measure(Element& element, float width)
{
    // Only the width is part of the question, as the height is left open here. Whatever changes
    // the answer has to drop what is remembered, or this returns the old one.
    for (size_t i = 0; i < element._measuredCount; ++i)
        if (SameQuestion(element._measured[i].Asked, width))
            return element._measured[i];
    const Measured answer = Flow(element, width, Open, false);
    // The answers form a ring: once it is full, a new one replaces the oldest.
    element._measured[element._measuredNext] = answer;
    element._measuredNext = (element._measuredNext + 1) % element._measured.size();
    element._measuredCount = static_cast<uint8_t>(std::min<size_t>(element._measuredCount + 1u, element._measured.size()));
    return answer;
}

Layouter::Measured Layouter::Flow(Element& element, float width, float height, bool place)
{
    const ResolvedStyle& s = element._style;
    if (HasFlow(element))
        return s.Flow == FlexDirection::Column ? Column(element, width, height, place) : Row(element, width, height, place);

    // The open case needs its own branch, since std::max(0.0f, NaN) gives 0 and would ask for
    // content of no width. A width of 10 with edges of 16 asks for 0, not -6.
    const Vec2 content = element.MeasureContent(std::isnan(width) ? Open : std::max(0.0f, width - s.PaddingAndBorderX()));
    const float natural = content.y + s.PaddingAndBorderY();
    // The last value is the least height: content that isn't made of children reports its natural
    // height there, even when it was given another.
    return {width, Or(width, content.x + s.PaddingAndBorderX()), Or(height, natural), natural};
}

float Layouter::NaturalWidth(Element& child)
{
    const Extent wide = WidthOf(child._style, Open);
    if (!std::isnan(wide.Own))
        return wide.Fit(wide.Own);
    // A basis only widens the child here: content of 80 with a basis of 120 gives 120, with a
    // basis of 50 it stays 80.
    return wide.Fit(std::max(Measure(child, Open).Width, Or(child._style.FlexBasis.Of(Open), 0.0f)));
}

float Layouter::NarrowestWidth(Element& child)
{
    const Extent wide = WidthOf(child._style, Open);
    if (!std::isnan(wide.Own))
        return wide.Fit(wide.Own);
    // What clips its content can go down to nothing, until Fit brings it back to its minimum and
    // its edges.
    return wide.Fit(child._style.Overflow == Overflow::Hidden ? 0.0f : Narrowest(child));
}

float Layouter::Narrowest(Element& element)
{
    // A negative value means not worked out yet.
    if (element._narrowest >= 0.0f)
        return element._narrowest;
    const ResolvedStyle& s = element._style;
    float inner = HasFlow(element) ? 0.0f : element.NarrowestContent();
    // Children side by side that can't wrap need their widths together, others only the widest: 30
    // and 50 need 80 in a plain row, but 50 in a column or a wrapping row.
    const bool adds = s.Flow != FlexDirection::Column && !s.FlexWrap;
    for (const auto& child : element._children)
        if (InFlow(*child))
        {
            const float width = NarrowestWidth(*child) + WidthOf(child->_style, Open).Margins;
            inner = adds ? inner + width : std::max(inner, width);
        }
    return element._narrowest = std::max(0.0f, inner + s.PaddingAndBorderX());
}

// Room is what the child may take, its margins already off; whole is what its style is resolved
// against.
float Layouter::WidthAcross(Element& child, float room, float whole, Align align)
{
    const Extent wide = WidthOf(child._style, whole);
    float width = wide.Own;
    if (std::isnan(width) && align == Align::Stretch)
        width = room;
    else if (std::isnan(width))
    {
        width = Measure(child, Open).Width;
        // Content wider than the room gives way, but not below its narrowest: with content 300 and
        // narrowest 120, a room of 200 gives 200 and a room of 80 gives 120.
        if (width > room)
            width = std::min(width, std::max(room, Narrowest(child)));
    }
    return wide.Fit(width);
}

/// Deals the room that is left over, or missing, out to the items by their factors, and again whenever one meets its limit.
void Layouter::Flex(size_t first, size_t end, float room)
{
    float wanted = 0.0f;
    for (size_t i = first; i < end; ++i)
        wanted += std::max(Limit(_items[i].Base, _items[i].Min, _items[i].Max), 0.0f) + _items[i].Margins;
    // Decided once for the whole line, from the sizes after their limits. Items then only grow or
    // only shrink, even over several rounds.
    const bool grow = wanted < room;
    const auto factor = [&](const Item& item)
    {
        const ResolvedStyle& s = item.Child->_style;
        // Shrinking is weighted by the base, so large items give up more: with equal factors and
        // 80 missing, bases of 100 and 300 lose 20 and 60.
        return grow ? s.FlexGrow : s.FlexShrink * item.Base;
    };

    for (size_t i = first; i < end; ++i)
    {
        Item& item = _items[i];
        item.Size = Limit(item.Base, item.Min, item.Max);
        // Items without a factor stay as they are, and so do those whose limit already holds them
        // against the way the line goes, such as a base above its maximum when growing.
        item.Frozen = factor(item) <= 0.0f || (grow ? item.Base > item.Size : item.Base < item.Size);
    }
    while (true)
    {
        float left = room, factors = 0.0f, plain = 0.0f;
        for (size_t i = first; i < end; ++i)
        {
            const Item& item = _items[i];
            left -= item.Margins + (item.Frozen ? item.Size : item.Base);
            factors += item.Frozen ? 0.0f : factor(item);
            plain += item.Frozen ? 0.0f : grow ? item.Child->_style.FlexGrow : item.Child->_style.FlexShrink;
        }
        // With nothing left to flex the sizes are final. This also keeps the division by factors
        // below from dividing by zero.
        if (factors <= 0.0f)
            return;
        // Factors that sum to less than 1 deal out only that part: a lone item with a grow factor
        // of 0.5 takes 50 of 100 left.
        if (plain < 1.0f)
            left *= plain;

        float excess = 0.0f;
        for (size_t i = first; i < end; ++i)
            if (Item& item = _items[i]; !item.Frozen)
            {
                const float share = item.Base + left * factor(item) / factors;
                item.Size = Limit(share, item.Min, item.Max);
                excess += item.Size - share;
            }
        bool again = false;
        for (size_t i = first; i < end; ++i)
            if (Item& item = _items[i]; !item.Frozen)
            {
                const float share = item.Base + left * factor(item) / factors;
                // Only the side that weighs more is frozen, which is at least one item each round,
                // so the loop ends. Two items with base 0 and factor 1 in 300, one with a maximum
                // of 100, get shares of 150; the excess is -50, the first stays at 100, and the
                // next round gives the second 200.
                item.Frozen = std::abs(excess) < 1e-4f || (excess > 0.0f ? item.Size > share : item.Size < share);
                again |= !item.Frozen;
            }
        if (!again)
            return;
    }
}

/// Without a wish of its own a child is as long as its content, and gives way until that no longer fits.
template <typename Content, typename Least>
Layouter::Item Layouter::Collect(Element& child, const Extent& main, const Extent& cross, float whole, Content content, Least least)
{
    Item item{};
    item.Child = &child;
    item.Margins = main.Margins;
    item.CrossMargins = cross.Margins;
    item.Base = Or(child._style.FlexBasis.Of(whole), main.Own);
    // Content is only measured when neither a basis nor a size is given.
    item.Base = std::max(std::isnan(item.Base) ? content() : item.Base, main.Edges);
    item.Max = main.Max;
    item.Min = main.Min;
    // The automatic minimum is what the content needs, but no more than the size or maximum the
    // style names: content needing 120 in a child with a width of 80 gives 80.
    if (std::isnan(item.Min) && child._style.Overflow != Overflow::Hidden)
        item.Min = std::min({least(), Or(main.Own, NoEnd), Or(main.Max, NoEnd)});
    item.Min = std::max(Or(item.Min, 0.0f), main.Edges);
    return item;
}

Layouter::Measured Layouter::Column(Element& element, float width, float height, bool place)
{
    const ResolvedStyle& s = element._style;
    float innerWidth = width - s.PaddingAndBorderX();
    if (std::isnan(width))
    {
        innerWidth = 0.0f;
        for (const auto& child : element._children)
            if (InFlow(*child))
                innerWidth = std::max(innerWidth, NaturalWidth(*child) + WidthOf(child->_style, Open).Margins);
    }
    // Children's heights are resolved against this one only if it doesn't come from them, or each
    // would depend on the other. While measuring, height is NaN and whole is open in both cases.
    const float innerHeight = height - s.PaddingAndBorderY(), whole = element._ownHeight ? innerHeight : Open;

    // Measuring a child may push and remove items above these, so from here to the end of the
    // stack are the children of this element alone.
    const size_t first = _items.size();
    float content = 0.0f, least = 0.0f;
    for (const auto& child : element._children)
    {
        if (!InFlow(*child))
            continue;
        const Extent wide = WidthOf(child->_style, innerWidth), tall = HeightOf(child->_style, whole);
        // The width comes first, because the height of wrapped content depends on it.
        const float across = WidthAcross(*child, innerWidth - wide.Margins, innerWidth, AlignOf(*child, element));
        const Measured needs = Measure(*child, across);
        Item item = Collect(*child, tall, wide, whole, [&] { return needs.Height; }, [&] { return needs.MinHeight; });
        item.Cross = across;
        item.Size = Limit(item.Base, item.Min, item.Max);
        content += item.Size + item.Margins;
        // A child that may not shrink counts in full: a size of 100 with a minimum of 40 adds 40
        // with a shrink factor, 100 without.
        least += (child->_style.FlexShrink > 0.0f ? std::min(item.Min, item.Size) : item.Size) + item.Margins;
        _items.push_back(item);
    }

    if (place)
    {
        Flex(first, _items.size(), innerHeight);
        for (size_t i = first; i < _items.size(); ++i)
        {
            Item& item = _items[i];
            // A height dealt out by Flex is as firm as the parent's own, so the child's children
            // may be resolved against it. One that merely follows the content isn't.
            const bool flexed = element._ownHeight && (item.Child->_style.FlexGrow > 0.0f || item.Size != item.Base);
            item.Sized = flexed || !std::isnan(item.Child->_style.Height.Of(whole));
        }
        PlaceLine(element, first, _items.size(), {s.BorderLeft + s.PaddingLeft, s.BorderTop + s.PaddingTop, innerWidth, innerHeight});
    }
    _items.resize(first);
    return {width, innerWidth + s.PaddingAndBorderX(), Or(height, content + s.PaddingAndBorderY()), least + s.PaddingAndBorderY()};
}

Layouter::Measured Layouter::Row(Element& element, float width, float height, bool place)
{
    const ResolvedStyle& s = element._style;
    float innerWidth = width - s.PaddingAndBorderX();
    // With no width given the row is as wide as its children on one line, even if it may wrap.
    if (std::isnan(width))
    {
        innerWidth = 0.0f;
        for (const auto& child : element._children)
            if (InFlow(*child))
                innerWidth += NaturalWidth(*child) + WidthOf(child->_style, Open).Margins;
    }
    const float innerHeight = height - s.PaddingAndBorderY(), whole = element._ownHeight ? innerHeight : Open;

    const size_t first = _items.size();
    for (const auto& child : element._children)
        if (InFlow(*child))
        {
            const Extent wide = WidthOf(child->_style, innerWidth), tall = HeightOf(child->_style, whole);
            const Item item = Collect(*child, wide, tall, innerWidth, [&] { return Measure(*child, Open).Width; },
                                      [&] { return Narrowest(*child); });
            _items.push_back(item);
        }

    const size_t end = _items.size();
    // Breaks depend on Base and the limits, which Flex leaves alone, so the placing loop below
    // finds the same lines again.
    const auto lineEnd = [&](size_t from) { return s.FlexWrap ? LineEnd(from, end, innerWidth) : end; };
    float content = 0.0f, least = 0.0f, lines = 0.0f;
    for (size_t from = first, to; from < end; from = to, ++lines)
    {
        to = lineEnd(from);
        // This order matters: Flex settles the widths, MeasureLine finds the heights at those
        // widths, and LineHeight reads them.
        Flex(from, to, innerWidth);
        least += MeasureLine(from, to, whole);
        content += LineHeight(from, to);
    }

    if (place)
    {
        // Spare height goes to the lines in equal parts: 100 with two lines that need 60 together
        // gives each 20 more. Only wrapping rows use it; a single line has the whole inner height.
        const float extra = std::max(0.0f, innerHeight - content) / std::max(lines, 1.0f);
        Rect line{s.BorderLeft + s.PaddingLeft, s.BorderTop + s.PaddingTop, innerWidth, innerHeight};
        for (size_t from = first, to; from < end; from = to, line.Y += line.Height)
        {
            to = lineEnd(from);
            if (s.FlexWrap)
                line.Height = LineHeight(from, to) + extra;
            Stretch(element, from, to, line.Height, whole);
            PlaceLine(element, from, to, line);
        }
    }
    _items.resize(first);
    return {width, innerWidth + s.PaddingAndBorderX(), Or(height, content + s.PaddingAndBorderY()), least + s.PaddingAndBorderY()};
}

size_t Layouter::LineEnd(size_t from, size_t end, float room) const
{
    float used = 0.0f;
    for (size_t i = from; i < end; ++i)
    {
        used += Limit(_items[i].Base, _items[i].Min, _items[i].Max) + _items[i].Margins;
        // The first item is taken even if it is too wide, so a line is never empty and the loops
        // in Row move on. With 100 of room, 60, 30 and 20 break before the third.
        if (i > from && used > room + Tolerance)
            return i;
    }
    return end;
}

float Layouter::MeasureLine(size_t from, size_t to, float whole)
{
    float lineLeast = 0.0f;
    for (size_t i = from; i < to; ++i)
    {
        Element& child = *_items[i].Child;
        const Extent tall = HeightOf(child._style, whole);
        float height = tall.Own, least = tall.Own;
        if (std::isnan(height))
        {
            // Needs the final width in Size, so Flex must have run on this line.
            const Measured needs = Measure(child, _items[i].Size);
            height = needs.Height;
            least = child._style.Overflow == Overflow::Hidden ? 0.0f : needs.MinHeight;
        }
        _items[i].Cross = tall.Fit(height);
        lineLeast = std::max(lineLeast, tall.Fit(least) + tall.Margins);
    }
    return lineLeast;
}

// Reads what MeasureLine left in Cross. Row calls it before Stretch, which changes those heights
// to suit the line.
float Layouter::LineHeight(size_t from, size_t to) const
{
    float height = 0.0f;
    for (size_t i = from; i < to; ++i)
        height = std::max(height, _items[i].Cross + _items[i].CrossMargins);
    return height;
}

void Layouter::Stretch(const Element& row, size_t from, size_t to, float height, float whole)
{
    for (size_t i = from; i < to; ++i)
    {
        Item& item = _items[i];
        const Extent tall = HeightOf(item.Child->_style, whole);
        const bool stretched = AlignOf(*item.Child, row) == Align::Stretch, own = !std::isnan(tall.Own);
        // A height from the style wins over stretching, and a stretched one still keeps to its
        // limits.
        if (stretched && !own)
            item.Cross = tall.Fit(height - item.CrossMargins);
        item.Sized = own || (row._ownHeight && stretched);
    }
}

void Layouter::PlaceLine(Element& parent, size_t from, size_t to, const Rect& line)
{
    const ResolvedStyle& s = parent._style;
    const bool column = s.Flow == FlexDirection::Column;
    const float room = column ? line.Height : line.Width, across = column ? line.Width : line.Height;
    float left = room;
    for (size_t i = from; i < to; ++i)
        left -= _items[i].Size + _items[i].Margins;
    // One item alone has no gap to fill, and the count of gaps would be zero. Three items with 60
    // left get gaps of 30.
    const bool spread = s.JustifyContent == Justify::SpaceBetween && to > from + 1;
    const float gap = spread ? std::max(0.0f, left) / static_cast<float>(to - from - 1) : 0.0f;

    float along = Offset(s.JustifyContent, left);
    for (size_t i = from; i < to; ++i)
    {
        const Item item = _items[i];    // A copy: children at work put theirs behind it.
        const ResolvedStyle& c = item.Child->_style;
        // Reversed rows count from the right: in 300 of room the first item, 100 wide without
        // margins, lands at 200. The room in front of it moves to the right end as well.
        const float main = s.Flow == FlexDirection::RowReverse ? room - along - item.Size - item.Margins : along;
        const float cross = Offset(AlignOf(*item.Child, parent), across - item.Cross - item.CrossMargins);
        const float x = line.X + c.MarginLeft, y = line.Y + c.MarginTop;
        Place(*item.Child,
              column ? Rect{x + cross, y + main, item.Cross, item.Size} : Rect{x + main, y + cross, item.Size, item.Cross},
              item.Sized);
        along += item.Size + item.Margins + gap;
    }
}

void Layouter::PlaceAbsolute(Element& parent)
{
    const ResolvedStyle& p = parent._style;
    // Absolute children are held against the box inside the borders, padding included. It comes
    // from _layout, which Place has set by now.
    const Vec2 box(std::max(0.0f, parent._layout.Width - p.BorderLeft - p.BorderRight),
                   std::max(0.0f, parent._layout.Height - p.BorderTop - p.BorderBottom));
    for (const auto& child : parent._children)
    {
        const ResolvedStyle& c = child->_style;
        if (c.Display == Display::None || c.Position != Placement::Absolute)
            continue;
        const float left = c.Left.Of(box.x), right = c.Right.Of(box.x), top = c.Top.Of(box.y), bottom = c.Bottom.Of(box.y);
        const Extent wide = WidthOf(c, box.x), tall = HeightOf(c, box.y);
        const float roomX = box.x - Or(left, 0.0f) - Or(right, 0.0f) - wide.Margins;
        const float roomY = box.y - Or(top, 0.0f) - Or(bottom, 0.0f) - tall.Margins;

        const bool stretchedX = !std::isnan(left) && !std::isnan(right), stretchedY = !std::isnan(top) && !std::isnan(bottom);
        // Held on both sides, a child without a width fills the room between; otherwise it is as
        // wide as its content, as far as that fits.
        const float width = WidthAcross(*child, roomX, box.x, stretchedX ? Align::Stretch : Align::Start);
        float height = tall.Own;
        if (std::isnan(height))
            height = stretchedY ? roomY : Measure(*child, width).Height;
        height = tall.Fit(height);

        // Without an edge to hold on to it stands where it would as the only child in the flow.
        const bool column = p.Flow == FlexDirection::Column;
        const Align align = AlignOf(*child, parent);
        const float freeX = box.x - p.PaddingLeft - p.PaddingRight - width - wide.Margins;
        const float freeY = box.y - p.PaddingTop - p.PaddingBottom - height - tall.Margins;
        float x = p.PaddingLeft + (column ? Offset(align, freeX) : Offset(p.JustifyContent, freeX));
        float y = p.PaddingTop + (column ? Offset(p.JustifyContent, freeY) : Offset(align, freeY));
        // The same mirroring as in PlaceLine, for a single child.
        if (p.Flow == FlexDirection::RowReverse)
            x = p.PaddingLeft + freeX - Offset(p.JustifyContent, freeX);
        // Left wins over right, and below top over bottom, when both are given.
        if (!std::isnan(left))
            x = left;
        else if (!std::isnan(right))
            x = box.x - right - width - wide.Margins;
        if (!std::isnan(top))
            y = top;
        else if (!std::isnan(bottom))
            y = box.y - bottom - height - tall.Margins;
        Place(*child, {p.BorderLeft + x + c.MarginLeft, p.BorderTop + y + c.MarginTop, width, height},
              stretchedY || !std::isnan(tall.Own));
    }
}

void Layouter::Place(Element& child, const Rect& rect, bool sized)
{
    constexpr float Real = 0.01f;
    const Rect& old = child._layout;
    // Has to be worked out before the new rect is stored, as old refers to the same field.
    const bool changed = std::abs(rect.X - old.X) > Real || std::abs(rect.Y - old.Y) > Real ||
                         std::abs(rect.Width - old.Width) > Real || std::abs(rect.Height - old.Height) > Real;
    child._layout = rect;
    if (changed && child.Listens(UiEventKind::GeometryChanged, Phase::BubbleUp))
        _moved.push_back(child);
    // Children's rects are relative to their parent, so one that only moved keeps everything below
    // it. A change in sized alone does count, because heights below may be resolved differently.
    if (!child._layoutStale && child._arranged == rect.Size() && child._ownHeight == sized)
        return;

    if (child._arranged != rect.Size())
        child._repaints = true;
    child._layoutStale = false;
    // Column and Row read this, so it must be set before Flow.
    child._ownHeight = sized;
    child._arranged = rect.Size();
    Flow(child, rect.Width, rect.Height, true);
    PlaceAbsolute(child);
    // The negative size marks the child as gone, so it is reported once, and no real size equals
    // it: when it is shown again Place lays it out anew.
    for (const auto& below : child._children)
        if (below->_style.Display == Display::None && below->_arranged.x >= 0.0f)
        {
            // Gone from the layout: whoever watches it learns so, and again when it is back.
            below->_arranged = Vec2(-1.0f);
            below->_layout = {};
            if (below->Listens(UiEventKind::GeometryChanged, Phase::BubbleUp))
                _moved.push_back(*below);
        }
}

}
