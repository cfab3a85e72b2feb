#include "games/gloamforge/hud/effects/JumpScare.h"

#include "base/Random.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Platform;

namespace
{

Element& AddBox(Element& to, const Rect& place, const Color& color)
{
    Element& box = to.Add(Ui::Column());
    box.SetPickable(false);
    box.Style().Position(Placement::Absolute).Left(place.X).Top(place.Y).Width(place.Width).Height(place.Height).Background(color);
    return box;
}

}

void JumpScare::Build()
{
    constexpr float Size = 560.0f;
    _veil = Ui::Column("hud-vignette");
    _veil->SetPickable(false);
    _veil->Style().Background(Color(0, 0, 0, 0.94f)).AlignItems(Align::Center).JustifyContent(Justify::Center);
    Element& face = _veil->Add(Ui::Column());
    _face = face;
    face.SetPickable(false);
    face.Style().Width(Size).Height(Size).FlexShrink(0).Background(Color(0.83f, 0.81f, 0.77f));
    for (const float left : {70.0f, 330.0f})
        AddBox(AddBox(face, {left, 170, 160, 220}, {0.02f, 0.02f, 0.025f}), {62, 96, 34, 34}, {0.92f, 0.92f, 0.88f});
    _layer.Add(_veil);
}

void JumpScare::Show(double now)
{
    if (!_veil)
        Build();
    _since = now;
    _veil->BringToFront();
    Update(now);
}

void JumpScare::Update(double now)
{
    constexpr float Snap = 0.12f, Jitter = 6.0f;
    if (!_veil)
        return;
    const float t = static_cast<float>(now - _since);
    if (t > Seconds)
        return Remove();
    const float size = t < Snap ? 1.45f - 0.45f * t / Snap : 1.0f + 0.04f * std::sin(37.0f * t);
    Random& random = Random::Shared();
    _face->Style().Scale(size, size).Translate(random.Range(-Jitter, Jitter), random.Range(-Jitter, Jitter)).Opacity(1.0f - Clamp01((t - 1.1f) / 0.6f));
    _veil->Style().Opacity(1.0f - Clamp01(2.0f * (t - 1.4f)));
}

void JumpScare::Remove()
{
    if (_veil)
        _veil->Remove();
    _veil.reset();
}

}
