#include "games/scp/hud/Markers.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

std::shared_ptr<Element> Markers::Make(const Color& color, float size)
{
    auto dot = Ui::Column();
    dot->SetPickable(false);
    dot->Style().Position(Placement::Absolute).Left(0).Top(0).Width(size).Height(size).Radius(size / 2).Background(color);
    return dot;
}

void Markers::Place(Element& dot, const Vec2& middle, float size)
{
    dot.Style().Translate(middle.x - size / 2, middle.y - size / 2);    // without a new layout
}

Element& Markers::Add(const Color& color, float size, const Vec2& middle)
{
    if (_used == _dots.size())
        _dots.emplace_back(_on.Add(Make(color, size)));
    Element& dot = *_dots[_used++];
    dot.Style().Width(size).Height(size).Radius(size / 2).Background(color).Opacity(1);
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
