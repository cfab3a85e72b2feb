#include "games/gloamforge/hud/effects/CameraShake.h"

#include "base/Random.h"

namespace Zuvo::Games::Gloamforge
{

CameraShake::CameraShake() : _drawn(Camera::FrameRendered.Subscribe([this] { Undo(); })) {}

void CameraShake::Start(double now, float seconds, float meters, bool calm)
{
    constexpr float Calmer = 0.3f;
    const float wanted = meters * (calm ? Calmer : 1.0f);
    _meters = now < _until ? std::max(_meters, wanted) : wanted;
    _until = std::max(_until, now + seconds);
}

void CameraShake::Apply(double now, bool calm)
{
    constexpr float FadeSeconds = 0.3f, Pace = 38.0f, CalmPace = 6.0f;
    Undo();
    const float left = static_cast<float>(_until - now);
    _moved = left > 0.0f ? Camera::Main() : nullptr;
    if (!_moved)
        return;
    const float strength = 2.0f * _meters * Clamp01(left / FadeSeconds), at = static_cast<float>(std::fmod(now, 1000.0)) * (calm ? CalmPace : Pace);
    _offset = Vec3(Noise(at, 1.7f) - 0.5f, Noise(5.3f, at) - 0.5f, Noise(at, 9.1f) - 0.5f) * strength;
    _moved->Owner().SetPosition(_moved->Owner().Position() + _offset);
}

void CameraShake::Undo()
{
    if (_moved)
        _moved->Owner().SetPosition(_moved->Owner().Position() - _offset);
    _moved = nullptr;
}

}
