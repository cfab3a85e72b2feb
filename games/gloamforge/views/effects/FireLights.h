#pragma once

#include <array>

#include "engine/graphics/Light.h"
#include "games/gloamforge/views/IslandView.h"

namespace Zuvo::Games::Gloamforge
{

/// Two lights that fly along with fireballs, and flash where these burst. A third fireball is dark.
class FireLights
{
public:
    static constexpr int None = -1;

    explicit FireLights(IslandView& view);

    /// One that rests, or none.
    int Take();
    void Move(int light, const Vec3& at);
    void Release(int light, bool flashes);
    void Update();

private:
    enum class State : uint8_t { Resting, Held, Flashing };
    struct Lamp
    {
        Light* Shine = nullptr;
        State Now = State::Resting;
        double Since = 0.0;
    };

    IslandView& _view;
    std::array<Lamp, 2> _lamps;
};

}
