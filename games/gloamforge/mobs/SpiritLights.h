#pragma once

#include <array>
#include <span>

#include "engine/graphics/Light.h"

namespace Zuvo::Games::Gloamforge
{

class MobView;
class Surroundings;

/// Burning creatures light the ground: the two that are nearest to the camera.
class SpiritLights
{
public:
    void Update(const Surroundings& around, std::span<MobView* const> views);

private:
    std::array<Light*, 2> _lights{};    ///< Made with the first that shines. They live as long as the views' object.
};

}
