#include "games/scp/hud/Markers.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

// Dark around each, or fuses look like doors on a phone's small map
constexpr float Rim = 1.5f;
constexpr Color RimColor{0.05f, 0.07f, 0.16f};

void SetSize(Element& dot, float size)
{
    const float whole = size + 2 * Rim;
    dot.Style().Width(whole).Height(whole).Radius(whole / 2);
}

}

std::shared_ptr<Element> Markers::Make(const Color& color, float size)
{
    auto dot = Ui::Column();
    dot->SetPickable(false);
    dot->Style().Position(Placement::Absolute).Left(0).Top(0).Background(color).BorderWidth(color.A > 0 ? Rim : 0).BorderColor(RimColor);
    SetSize(*dot, size);
    return dot;
}

void Markers::Place(Element& dot, const Vec2& middle, float size)
{
    dot.Style().Translate(middle.x - size / 2 - Rim, middle.y - size / 2 - Rim);    // without a new layout
}

Element& Markers::Add(const Color& color, float size, const Vec2& middle)
{
    if (_used == _dots.size())
        _dots.emplace_back(_on.Add(Make(color, size)));
    Element& dot = *_dots[_used++];
    SetSize(dot, size);
    dot.Style().Background(color).Opacity(1);
    Place(dot, middle, size);
    Ui::Toggle(dot, true);
    return dot;
}

void Markers::End()
{
    for (size_t i = _used; i < _dots.size(); ++i)
        Ui::Toggle(*_dots[i], false);
}

}
