#pragma once

#include <vector>

#include "engine/graphics/Light.h"
#include "engine/world/Component.h"
#include "engine/world/Object.h"

namespace Zuvo::Platform
{

/// A fire that flickers, with sparks and its light around it. Players who want less flashing see it burn steadily.
class Campfire final : public Component
{
public:
    static constexpr float SteadyLight = 2.8f;

    void Created() override;
    void Update() override;

private:
    struct Flame
    {
        Ref<Object> Shape;
        Vec3 Size;
    };
    std::vector<Flame> _flames;
    Ref<Light> _light;
    float _time = 0.0f;
};

}
