#include "engine/ui/Layouter.h"

#include <cmath>

namespace Zuvo
{

namespace
{

constexpr float Open = std::numeric_limits<float>::quiet_NaN();
constexpr float NoEnd = std::numeric_limits<float>::infinity();
/// Sums of floats: less than this is no overflow.
constexpr float Tolerance = 0.01f;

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

float Offset(Align align, float room)
{
    return align == Align::Center ? room * 0.5f : align == Align::End ? room : 0.0f;
}

float Offset(Justify justify, float room)
{
    return justify == Justify::Center ? room * 0.5f : justify == Justify::End ? room : 0.0f;
}

float MarginsX(const ResolvedStyle& s) { return s.MarginLeft + s.MarginRight; }
float MarginsY(const ResolvedStyle& s) { return s.MarginTop + s.MarginBottom; }

}

void Layouter::Run(Element& root, const Vec2& size)
{
    Place(root, {0.0f, 0.0f, size.x, size.y}, true);
}

bool Layouter::HasFlow(const Element& element)
{
    return std::any_of(element._children.begin(), element._children.end(), [](const auto& child) { return InFlow(*child); });
}

Layouter::Measured Layouter::Measure(Element& element, float width)
{
    for (size_t i = 0; i < element._measuredCount; ++i)
        if (SameQuestion(element._measured[i].Asked, width))
            return element._measured[i];
    const Measured answer = Flow(element, width, Open, false);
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

    const Vec2 content = element.MeasureContent(std::isnan(width) ? Open : std::max(0.0f, width - s.PaddingAndBorderX()));
    const float natural = content.y + s.PaddingAndBorderY();
    return {width, Or(width, content.x + s.PaddingAndBorderX()), Or(height, natural), natural};
}

float Layouter::NaturalWidth(Element& child)
{
    const ResolvedStyle& s = child._style;
    float width = s.Width.Of(Open);
    if (std::isnan(width))
        width = std::max(Measure(child, Open).Width, Or(s.FlexBasis.Of(Open), 0.0f));
    return std::max(Limit(width, s.MinWidth.Of(Open), s.MaxWidth.Of(Open)), s.PaddingAndBorderX());
}

float Layouter::NarrowestWidth(Element& child)
{
    const ResolvedStyle& s = child._style;
    float width = s.Width.Of(Open);
    if (std::isnan(width))
        width = s.Overflow == Overflow::Hidden ? 0.0f : Narrowest(child);
    return std::max(Limit(width, s.MinWidth.Of(Open), s.MaxWidth.Of(Open)), s.PaddingAndBorderX());
}

float Layouter::Narrowest(Element& element)
{
    if (element._narrowest >= 0.0f)
        return element._narrowest;
    const ResolvedStyle& s = element._style;
    float inner = HasFlow(element) ? 0.0f : element.NarrowestContent();
    const bool adds = s.Flow != FlexDirection::Column && !s.FlexWrap;
    for (const auto& child : element._children)
        if (InFlow(*child))
        {
            const float width = NarrowestWidth(*child) + MarginsX(child->_style);
            inner = adds ? inner + width : std::max(inner, width);
        }
    return element._narrowest = std::max(0.0f, inner + s.PaddingAndBorderX());
}

float Layouter::WidthAcross(Element& child, float room, float whole, Align align)
{
    const ResolvedStyle& s = child._style;
    float width = s.Width.Of(whole);
    if (std::isnan(width) && align == Align::Stretch)
        width = room;
    else if (std::isnan(width))
    {
        width = Measure(child, Open).Width;
        if (width > room)
            width = std::min(width, std::max(room, Narrowest(child)));
    }
    return std::max(Limit(width, s.MinWidth.Of(whole), s.MaxWidth.Of(whole)), s.PaddingAndBorderX());
}

/// Deals the room that is left over, or missing, out to the items by their factors, and again whenever one meets its limit.
void Layouter::Flex(size_t first, size_t end, float room)
{
    float wanted = 0.0f;
    for (size_t i = first; i < end; ++i)
        wanted += std::max(Limit(_items[i].Base, _items[i].Min, _items[i].Max), 0.0f) + _items[i].Margins;
    const bool grow = wanted < room;
    const auto factor = [&](const Item& item)
    {
        const ResolvedStyle& s = item.Child->_style;
        return grow ? s.FlexGrow : s.FlexShrink * item.Base;
    };

    for (size_t i = first; i < end; ++i)
    {
        Item& item = _items[i];
        item.Size = Limit(item.Base, item.Min, item.Max);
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
        if (factors <= 0.0f)
            return;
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
                item.Frozen = std::abs(excess) < 1e-4f || (excess > 0.0f ? item.Size > share : item.Size < share);
                again |= !item.Frozen;
            }
        if (!again)
            return;
    }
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
                innerWidth = std::max(innerWidth, NaturalWidth(*child) + MarginsX(child->_style));
    }
    const float innerHeight = height - s.PaddingAndBorderY(), whole = element._ownHeight ? innerHeight : Open;

    const size_t first = _items.size();
    float content = 0.0f, least = 0.0f;
    for (const auto& child : element._children)
    {
        if (!InFlow(*child))
            continue;
        const ResolvedStyle& c = child->_style;
        Item item{};
        item.Child = child.get();
        item.Margins = MarginsY(c);
        item.CrossMargins = MarginsX(c);
        item.Cross = WidthAcross(*child, innerWidth - item.CrossMargins, innerWidth, AlignOf(*child, element));

        const float own = c.Height.Of(whole);
        const Measured needs = Measure(*child, item.Cross);
        item.Base = std::max(Or(c.FlexBasis.Of(whole), Or(own, needs.Height)), c.PaddingAndBorderY());
        item.Max = c.MaxHeight.Of(whole);
        item.Min = c.MinHeight.Of(whole);
        if (std::isnan(item.Min))
            item.Min =
                c.Overflow == Overflow::Hidden ? 0.0f : std::min(std::min(needs.MinHeight, Or(own, NoEnd)), Or(item.Max, NoEnd));
        item.Min = std::max(item.Min, c.PaddingAndBorderY());
        item.Size = Limit(item.Base, item.Min, item.Max);
        content += item.Size + item.Margins;
        least += (c.FlexShrink > 0.0f ? std::min(item.Min, item.Size) : item.Size) + item.Margins;
        _items.push_back(item);
    }

    const size_t end = _items.size();
    const Measured answer{width, innerWidth + s.PaddingAndBorderX(), Or(height, content + s.PaddingAndBorderY()),
                          least + s.PaddingAndBorderY()};
    if (place)
    {
        Flex(first, end, innerHeight);
        float left = innerHeight;
        for (size_t i = first; i < end; ++i)
            left -= _items[i].Size + _items[i].Margins;
        const float gap = s.JustifyContent == Justify::SpaceBetween && end > first + 1
                              ? std::max(0.0f, left) / static_cast<float>(end - first - 1)
                              : 0.0f;
        float y = s.BorderTop + s.PaddingTop + Offset(s.JustifyContent, left);
        for (size_t i = first; i < end; ++i)
        {
            const Item item = _items[i];
            const float x = s.BorderLeft + s.PaddingLeft + item.Child->_style.MarginLeft +
                            Offset(AlignOf(*item.Child, element), innerWidth - item.Cross - item.CrossMargins);
            const bool flexed = element._ownHeight && (item.Child->_style.FlexGrow > 0.0f || item.Size != item.Base);
            Place(*item.Child, {x, y + item.Child->_style.MarginTop, item.Cross, item.Size},
                  flexed || !std::isnan(item.Child->_style.Height.Of(whole)));
            y += item.Size + item.Margins + gap;
        }
    }
    _items.resize(first);
    return answer;
}

Layouter::Measured Layouter::Row(Element& element, float width, float height, bool place)
{
    const ResolvedStyle& s = element._style;
    float innerWidth = width - s.PaddingAndBorderX();
    if (std::isnan(width))
    {
        innerWidth = 0.0f;
        for (const auto& child : element._children)
            if (InFlow(*child))
                innerWidth += NaturalWidth(*child) + MarginsX(child->_style);
    }
    const float innerHeight = height - s.PaddingAndBorderY(), whole = element._ownHeight ? innerHeight : Open;

    const size_t first = _items.size();
    for (const auto& child : element._children)
    {
        if (!InFlow(*child))
            continue;
        const ResolvedStyle& c = child->_style;
        Item item{};
        item.Child = child.get();
        item.Margins = MarginsX(c);
        item.CrossMargins = MarginsY(c);
        const float own = c.Width.Of(innerWidth);
        item.Base = Or(c.FlexBasis.Of(innerWidth), own);
        if (std::isnan(item.Base))
            item.Base = Measure(*child, Open).Width;
        item.Base = std::max(item.Base, c.PaddingAndBorderX());
        item.Max = c.MaxWidth.Of(innerWidth);
        item.Min = c.MinWidth.Of(innerWidth);
        if (std::isnan(item.Min))
            item.Min = c.Overflow == Overflow::Hidden
                           ? 0.0f
                           : std::min(std::min(Narrowest(*child), Or(own, NoEnd)), Or(item.Max, NoEnd));
        item.Min = std::max(item.Min, c.PaddingAndBorderX());
        _items.push_back(item);
    }
    const size_t end = _items.size();

    const auto lineEnd = [&](size_t from)
    {
        if (!s.FlexWrap)
            return end;
        float used = 0.0f;
        for (size_t i = from; i < end; ++i)
        {
            used += Limit(_items[i].Base, _items[i].Min, _items[i].Max) + _items[i].Margins;
            if (i > from && used > innerWidth + Tolerance)
                return i;
        }
        return end;
    };

    // First how high the lines are, then where they go.
    float content = 0.0f, least = 0.0f;
    size_t lines = 0;
    for (size_t from = first, to; from < end; from = to, ++lines)
    {
        to = lineEnd(from);
        Flex(from, to, innerWidth);
        float line = 0.0f, lineLeast = 0.0f;
        for (size_t i = from; i < to; ++i)
        {
            const ResolvedStyle& c = _items[i].Child->_style;
            const float min = c.MinHeight.Of(whole), max = c.MaxHeight.Of(whole);
            float cross = c.Height.Of(whole), crossLeast = cross;
            if (std::isnan(cross))
            {
                const Measured needs = Measure(*_items[i].Child, _items[i].Size);
                cross = needs.Height;
                crossLeast = c.Overflow == Overflow::Hidden ? 0.0f : needs.MinHeight;
            }
            Item& item = _items[i];
            item.Cross = std::max(Limit(cross, min, max), c.PaddingAndBorderY());
            item.CrossLeast = std::max(Limit(crossLeast, min, max), c.PaddingAndBorderY());
            line = std::max(line, item.Cross + item.CrossMargins);
            lineLeast = std::max(lineLeast, item.CrossLeast + item.CrossMargins);
        }
        content += line;
        least += lineLeast;
    }

    const Measured answer{width, innerWidth + s.PaddingAndBorderX(), Or(height, content + s.PaddingAndBorderY()),
                          least + s.PaddingAndBorderY()};
    if (place)
    {
        const float extra =
            s.FlexWrap ? std::max(0.0f, innerHeight - content) / static_cast<float>(std::max<size_t>(lines, 1)) : 0.0f;
        float y = s.BorderTop + s.PaddingTop;
        for (size_t from = first, to; from < end; from = to)
        {
            to = lineEnd(from);
            float line = 0.0f, left = innerWidth;
            for (size_t i = from; i < to; ++i)
            {
                line = std::max(line, _items[i].Cross + _items[i].CrossMargins);
                left -= _items[i].Size + _items[i].Margins;
            }
            line = s.FlexWrap ? line + extra : innerHeight;

            const bool reverse = s.Flow == FlexDirection::RowReverse;
            const float gap = s.JustifyContent == Justify::SpaceBetween && to > from + 1
                                  ? std::max(0.0f, left) / static_cast<float>(to - from - 1)
                                  : 0.0f;
            float along = Offset(s.JustifyContent, left);
            for (size_t i = from; i < to; ++i)
            {
                const Item item = _items[i];
                const ResolvedStyle& c = item.Child->_style;
                const Align align = AlignOf(*item.Child, element);
                float cross = item.Cross;
                if (align == Align::Stretch && std::isnan(c.Height.Of(whole)))
                    cross = std::max(Limit(line - item.CrossMargins, c.MinHeight.Of(whole), c.MaxHeight.Of(whole)),
                                     c.PaddingAndBorderY());
                const float x = reverse ? innerWidth - along - item.Size - c.MarginRight : along + c.MarginLeft;
                Place(*item.Child,
                      {s.BorderLeft + s.PaddingLeft + x, y + c.MarginTop + Offset(align, line - cross - item.CrossMargins),
                       item.Size, cross},
                      !std::isnan(c.Height.Of(whole)) || (element._ownHeight && align == Align::Stretch));
                along += item.Size + item.Margins + gap;
            }
            y += line;
        }
    }
    _items.resize(first);
    return answer;
}

void Layouter::PlaceAbsolute(Element& parent)
{
    const ResolvedStyle& p = parent._style;
    const Vec2 box(std::max(0.0f, parent._layout.Width - p.BorderLeft - p.BorderRight),
                   std::max(0.0f, parent._layout.Height - p.BorderTop - p.BorderBottom));
    for (const auto& child : parent._children)
    {
        const ResolvedStyle& c = child->_style;
        if (c.Display == Display::None || c.Position != Placement::Absolute)
            continue;
        const float left = c.Left.Of(box.x), right = c.Right.Of(box.x), top = c.Top.Of(box.y), bottom = c.Bottom.Of(box.y);
        const float roomX = box.x - Or(left, 0.0f) - Or(right, 0.0f) - MarginsX(c);
        const float roomY = box.y - Or(top, 0.0f) - Or(bottom, 0.0f) - MarginsY(c);

        const bool stretchedX = !std::isnan(left) && !std::isnan(right), stretchedY = !std::isnan(top) && !std::isnan(bottom);
        const float width = WidthAcross(*child, roomX, box.x, stretchedX ? Align::Stretch : Align::Start);
        float height = c.Height.Of(box.y);
        if (std::isnan(height))
            height = stretchedY ? roomY : Measure(*child, width).Height;
        height = std::max(Limit(height, c.MinHeight.Of(box.y), c.MaxHeight.Of(box.y)), c.PaddingAndBorderY());

        // Without an edge to hold on to it stands where it would as the only child in the flow.
        const bool column = p.Flow == FlexDirection::Column;
        const Align align = AlignOf(*child, parent);
        const float freeX = box.x - p.PaddingLeft - p.PaddingRight - width - MarginsX(c);
        const float freeY = box.y - p.PaddingTop - p.PaddingBottom - height - MarginsY(c);
        float x = p.PaddingLeft + (column ? Offset(align, freeX) : Offset(p.JustifyContent, freeX));
        float y = p.PaddingTop + (column ? Offset(p.JustifyContent, freeY) : Offset(align, freeY));
        if (p.Flow == FlexDirection::RowReverse)
            x = p.PaddingLeft + freeX - Offset(p.JustifyContent, freeX);
        if (!std::isnan(left))
            x = left;
        else if (!std::isnan(right))
            x = box.x - right - width - MarginsX(c);
        if (!std::isnan(top))
            y = top;
        else if (!std::isnan(bottom))
            y = box.y - bottom - height - MarginsY(c);
        Place(*child, {p.BorderLeft + x + c.MarginLeft, p.BorderTop + y + c.MarginTop, width, height},
              stretchedY || !std::isnan(c.Height.Of(box.y)));
    }
}

void Layouter::Place(Element& child, const Rect& rect, bool sized)
{
    constexpr float Real = 0.01f;
    const Rect& old = child._layout;
    const bool changed = std::abs(rect.X - old.X) > Real || std::abs(rect.Y - old.Y) > Real ||
                         std::abs(rect.Width - old.Width) > Real || std::abs(rect.Height - old.Height) > Real;
    child._layout = rect;
    if (changed && child.Listens(UiEventKind::GeometryChanged, Phase::BubbleUp))
        _moved.push_back(child);
    if (!child._layoutStale && child._arranged == rect.Size() && child._ownHeight == sized)
        return;

    if (child._arranged != rect.Size())
        child._repaints = true;
    child._layoutStale = false;
    child._ownHeight = sized;
    child._arranged = rect.Size();
    Flow(child, rect.Width, rect.Height, true);
    PlaceAbsolute(child);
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
