#pragma once

#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/graphics/Light.h"
#include "engine/world/Component.h"

namespace Zuvo::Shell
{

/// The small fire that the player sits by at home. The square has a large one, `Platform::Campfire`.
class HomeFire final : public Component
{
public:
    /// Less flashing: an even glow.
    bool Steady = false;

    void Created() override;
    void Update() override;

private:
    struct Flame
    {
        Object* Shape;
        Vec3 Size;
    };

    float _t = 0.0f;
    Light* _light = nullptr;
    AudioSource* _crackle = nullptr;    ///< None without sound.
    std::vector<Flame> _flames;
};

}
