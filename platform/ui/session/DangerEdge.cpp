#include "platform/ui/session/DangerEdge.h"

#include "engine/graphics/Camera.h"
#include "engine/world/Object.h"
#include "platform/core/DeviceSettings.h"
#include "platform/ui/session/Veil.h"

namespace Zuvo::Platform
{

namespace
{

constexpr Color Red{0.75f, 0.05f, 0.05f};
constexpr float PainFades = 1.6f, SideFades = 0.8f, FearMoves = 1.2f;    // a second
constexpr float MostFear = 0.6f;                                         // Fear alone never hides as much as pain.
constexpr float CalmShare = 0.5f;                                        // for players who want less flashing

/// An arc at the top of a square picture, whose rows count from the bottom, pointed in its middle.
const std::shared_ptr<Texture>& SidePicture()
{
    static const auto texture = []
    {
        constexpr int Size = 256;
        constexpr float Radius = 0.78f, HalfAngle = 28.0f;
        Picture picture(Size, Size);
        for (int y = 0; y < Size; ++y)
            for (int x = 0; x < Size; ++x)
            {
                const Vec2 p = (Vec2(x, y) + 0.5f) / (Size * 0.5f) - 1.0f;
                const float angle = std::abs(std::atan2(p.x, p.y) * RadToDeg);
                const float ends = SmoothStep(1.0f, 0.0f, (angle / HalfAngle - 0.5f) / 0.5f);
                const float tip = 0.07f * Clamp01(1.0f - angle / 6.0f);
                const float thick = 0.03f + tip * 0.5f;
                const float off = std::abs(glm::length(p) - Radius - tip * 0.5f) / thick;
                picture.At(x, y) = White.WithAlpha(ends * SmoothStep(1.0f, 0.0f, (off - 0.6f) / 0.4f));
            }
        return MakeTexture("zuvo-danger-side", std::move(picture), {.Wrap = TextureWrap::Clamp});
    }();
    return texture;
}

}

DangerEdge::DangerEdge(Element& hud, App& app) : _app(app), _edge(Veil::Add(hud, Veil::Edge(), Red)), _side(Veil::Add(hud, SidePicture(), Red))
{
    constexpr float Size = 360.0f;
    _side.Style().Left(Percent(50)).Top(Percent(50)).Width(Size).Height(Size).MarginLeft(-Size / 2).MarginTop(-Size / 2);
}

void DangerEdge::Hurt(float strength) { _pain = std::min(1.0f, _pain + strength); }

void DangerEdge::Hurt(float strength, const Vec3& way)
{
    Hurt(strength);
    Point(way);
}

void DangerEdge::Point(const Vec3& way)
{
    _way = way;
    _sideLight = 1.0f;
}

void DangerEdge::Update(float fear, float seconds)
{
    _pain = std::max(0.0f, _pain - PainFades * seconds);
    _sideLight = std::max(0.0f, _sideLight - SideFades * seconds);
    _fear = MoveTowards(_fear, Clamp01(fear), FearMoves * seconds);
    Veil::SetStrength(_edge, (_app.Settings.ReduceFlashing ? CalmShare : 1.0f) * std::max(_pain, MostFear * _fear));
    Veil::SetStrength(_side, _sideLight);
    const Camera* const camera = Camera::Main();
    if (_sideLight > 0.0f && camera)
        _side.Style().Rotate(HeadingOf(_way) - HeadingOf(camera->Owner().ForwardAxis()));
}

void DangerEdge::Lift()
{
    _pain = _fear = _sideLight = 0.0f;
    Ui::Toggle(_edge, false);
    Ui::Toggle(_side, false);
}

}
