#include "app/home/OpenView.h"

#include <algorithm>
#include <vector>

#include "engine/ui/Element.h"

namespace Zuvo::Shell
{

namespace
{

// Figures stand in this part of the height. What lies above or below hides no one.
constexpr float Top = 0.3f, Bottom = 0.85f;
constexpr float Opaque = 0.4f;
constexpr float Narrowest = 0.07f;    ///< Share of the width. A sliver between two panels shows half a face.

struct Span
{
    float From, To;
    bool operator<(const Span& other) const { return From < other.From; }
};

void Collect(const Element& element, const Rect& view, std::vector<Span>& covered)
{
    if (!element.IsShown())
        return;
    const Rect box = element.WorldBound();
    if (element.Resolved().Background.A > Opaque)
    {
        if (box.Y < view.Y + view.Height * Bottom && box.Bottom() > view.Y + view.Height * Top)
            covered.push_back({box.X, box.Right()});
        return;
    }
    for (size_t i = 0; i < element.ChildCount(); ++i)
        Collect(element.Child(i), view, covered);
}

}

OpenView OpenView::Of(const Element& screen)
{
    const Rect view = screen.WorldBound();
    if (view.Width <= 0.0f)
        return {};
    std::vector<Span> covered{{view.Right(), view.Right()}};
    Collect(screen, view, covered);
    std::ranges::sort(covered, std::less<>());

    Span widest{view.X, view.X};
    float end = view.X;
    for (const Span& span : covered)
    {
        if (span.From - end > widest.To - widest.From)
            widest = {end, span.From};
        end = std::max(end, span.To);
    }
    const float width = (widest.To - widest.From) / view.Width;
    return width < Narrowest ? OpenView() : OpenView{((widest.From + widest.To) * 0.5f - view.X) / view.Width, width};
}

}
