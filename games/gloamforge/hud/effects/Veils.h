#pragma once

#include "games/gloamforge/hud/CraftMoment.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Games::Gloamforge
{

/// What comes over the player's eyes: fear, pain, flashes, a scream's darkness, the void, a pumpkin. Whoever wants less flashing gets softer
/// ones.
class Veils
{
public:
    explicit Veils(Element& hud);

    /// Adds pain, 0 to 1, but brings it no higher than `most`. Stronger pain stays.
    void Hurt(float strength, float most) { _pain = std::max(_pain, std::min(most, _pain + strength)); }
    void Flash(const Color& color, float strength, bool calm);
    void FallIntoVoid() { _void = std::max(_void, 0.6f); }

    /// Each frame. `fear` 0..1.
    void Update(const CraftMoment& m, const CraftMemory& memory, float fear, bool calm, float seconds);
    /// When the results come.
    void Lift();

    /// 0..1, this many seconds after a scream of full strength.
    static float ScreamAt(float seconds, bool calm);

private:
    void FadeFlash(double now, float seconds);
    static float VoidAround(const CraftMoment& m);

    Element &_pumpkin, &_dark, &_hurt, &_flash, &_scream, &_fall;
    float _wears = 0.0f, _fear = 0.0f, _pain = 0.0f, _light = 0.0f, _void = 0.0f;
    float _softLight = 0.0f;
    double _softUntil = 0.0, _now = 0.0;
};

namespace FlashColors
{

inline constexpr Color Blast{1.00f, 0.74f, 0.42f}, Watcher{0.36f, 0.10f, 0.50f}, Boom{0.32f, 0.78f, 0.86f}, Lightning{0.86f, 0.90f, 1.00f},
    Wither{0.30f, 0.24f, 0.36f}, Float{0.72f, 0.95f, 0.85f}, Elder{0.32f, 0.04f, 0.06f};

}

}
