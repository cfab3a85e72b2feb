#include "games/gloamforge/hud/effects/Veils.h"

#include "games/gloamforge/hud/effects/PumpkinInside.h"
#include "platform/ui/session/Veil.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Platform;

namespace
{

constexpr float SoftFlash = 0.22f, SoftPace = 0.6f, FlashPace = 2.4f;
constexpr double SoftHold = 0.45;    // seconds

}

Veils::Veils(Element& hud)
    : _pumpkin(Veil::Add(hud, PumpkinInside(), White)), _dark(Veil::Add(hud, Veil::Edge(), Black)),
      _hurt(Veil::Add(hud, Veil::Edge(), {0.75f, 0.05f, 0.05f})), _flash(Veil::Add(hud, Veil::Edge(), FlashColors::Blast)),
      _scream(Veil::Add(hud, Veil::Edge(), Black, {0, 0, 0, 0.62f})), _fall(Veil::Add(hud, nullptr, White, Black))
{
}

void Veils::Flash(const Color& color, float strength, bool calm)
{
    _flash.Style().ImageTint(color);
    if (!calm)
    {
        _softUntil = 0.0;
        _light = std::max(_light, Clamp01(strength));
        return;
    }
    _softLight = std::max(_now >= _softUntil ? 0.0f : _softLight, std::min(Clamp01(strength) / 3.0f, SoftFlash));
    _softUntil = _now + SoftHold;
}

void Veils::FadeFlash(double now, float seconds)
{
    _now = now;
    if (_softUntil <= 0.0)
    {
        _light = std::max(0.0f, _light - FlashPace * seconds);
        return;
    }
    _light = MoveTowards(_light, now < _softUntil ? _softLight : 0.0f, SoftPace * seconds);
    if (_light <= 0.0f && now >= _softUntil)
        _softUntil = 0.0;
}

float Veils::ScreamAt(float seconds, bool calm)
{
    constexpr float Lasts = 4.5f, Rises = 0.2f, Throb = 1.5f, CalmMost = 0.45f;
    if (seconds < 0.0f || seconds >= Lasts)
        return 0.0f;
    if (calm)
        return CalmMost * SmoothStep(0.0f, 1.0f, seconds / 0.8f) * SmoothStep(1.0f, 0.0f, (seconds - 1.2f) / (Lasts - 1.2f));
    if (seconds < Rises)
        return seconds / Rises;
    const float since = seconds - Rises;
    return (0.72f + 0.28f * std::cos(2.0f * Pi * since / Throb)) * SmoothStep(1.0f, 0.0f, since / (Lasts - Rises));
}

float Veils::VoidAround(const CraftMoment& m)
{
    constexpr float Depth = 6.0f, Lost = -5.0f;    // metres
    if (!m.Me || !m.Grid || !m.Grid->VoidBelow)
        return 0.0f;
    return m.Me->Down && m.Feet.y < Lost ? 1.0f : Clamp01(-m.Feet.y / Depth);
}

void Veils::Update(const CraftMoment& m, const CraftMemory& memory, float fear, bool calm, float seconds)
{
    _wears = MoveTowards(_wears, m.Hands && m.Hands->Wearing() ? 1.0f : 0.0f, 4.0f * seconds);
    _fear = MoveTowards(_fear, fear, 0.7f * seconds);
    _pain = std::max(0.0f, _pain - 1.6f * seconds);
    const float around = VoidAround(m);
    _void = MoveTowards(_void, around, (around > _void ? 3.0f : 0.8f) * seconds);
    FadeFlash(m.Now, seconds);
    Veil::SetStrength(_pumpkin, _wears);
    Veil::SetStrength(_dark, 0.85f * _fear);
    Veil::SetStrength(_hurt, _pain);
    Veil::SetStrength(_flash, _light);
    Veil::SetStrength(_scream, memory.ScreamStrength * ScreamAt(static_cast<float>(m.Now - memory.ScreamAt), calm));
    Veil::SetStrength(_fall, _void);
}

void Veils::Lift()
{
    for (Element* veil : {&_pumpkin, &_dark, &_hurt, &_flash, &_scream, &_fall})
        Ui::Toggle(*veil, false);
}

}
