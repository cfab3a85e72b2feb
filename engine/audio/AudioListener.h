#pragma once

#include "base/Math.h"
#include "engine/world/Component.h"

namespace Zuvo
{

/// The player's ear, on the camera's object. The newest live one counts; without one, the last place it heard from does.
class AudioListener final : public Component
{
public:
    /// Volume of everything but the sources that ignore the listener, 0..1: the player's own setting, 0 when muted.
    inline static float Volume = 1.0f;

    struct Place
    {
        Vec3 Position = Zero;
        Vec3 Right{1.0f, 0.0f, 0.0f};
    };
    static const Place& Heard();

    void Created() override;
};

}
