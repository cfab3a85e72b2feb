/*
 * Lends out two lights by index. A caller gets an index from Take, passes it to Move while its
 * fireball flies and gives it back through Release; None is accepted everywhere, so callers
 * needn't check. Update sets the brightness from each lamp's state and returns a lamp to rest when
 * its flash is over.
 */
#include "games/gloamforge/views/effects/FireLights.h"

namespace Zuvo::Games::Gloamforge
{

FireLights::FireLights(IslandView& view) : _view(view)
{
    for (Lamp& lamp : _lamps)
    {
        lamp.Shine = &view.Root.AddChild("Fire light").Add<Light>();
        lamp.Shine->Tint = Color(1.0f, 0.55f, 0.22f);
        lamp.Shine->Range = 6.5f;
        lamp.Shine->Intensity = 0.0f;
    }
}

int FireLights::Take()
{
    // A lamp that still flashes isn't handed out, so a new fireball can't cut the flash short.
    const auto free = std::ranges::find(_lamps, State::Resting, &Lamp::Now);
    if (free == _lamps.end())
        return None;
    free->Now = State::Held;
    return static_cast<int>(free - _lamps.begin());
}

void FireLights::Move(int light, const Vec3& at)
{
    if (light != None)
        _lamps[static_cast<size_t>(light)].Shine->Owner().SetPosition(at);
}

void FireLights::Release(int light, bool flashes)
{
    if (light == None)
        return;
    Lamp& lamp = _lamps[static_cast<size_t>(light)];
    lamp.Now = flashes ? State::Flashing : State::Resting;
    lamp.Since = _view.Now;
}

void FireLights::Update()
{
    constexpr float FlashSeconds = 0.4f;
    for (Lamp& lamp : _lamps)
    {
        // Only flashing lamps use this. Halfway through, at 0.2 seconds, the brightness is 4.5 *
        // 0.5 * 0.5, about 1.1.
        const float left = 1.0f - static_cast<float>(_view.Now - lamp.Since) / FlashSeconds;
        if (lamp.Now == State::Flashing && left <= 0.0f)
            lamp.Now = State::Resting;
        // Different seeds keep the two lamps from flickering in step.
        const float seed = lamp.Shine == _lamps[0].Shine ? 0.0f : 3.7f;
        lamp.Shine->Intensity = lamp.Now == State::Resting    ? 0.0f
                                : lamp.Now == State::Flashing ? (_view.Calm ? 2.0f : 4.5f) * left * left
                                : _view.Calm                  ? 1.6f
                                                              : 1.35f + 0.5f * _view.Flicker(9.0f, seed);
    }
}

}
