#pragma once

#include <span>

#include "engine/graphics/Particles.h"

/// The shine around lamps, fires and moons. It always faces whoever looks.
namespace Zuvo::Platform::Halo
{

/// White, and fading out from the middle to the edge: also good for soft spots of light on the ground.
const std::shared_ptr<Texture>& Picture();

/// One around each spot, that many metres across, all drawn at once. The spots are relative to the object, which must stand
/// already where it will be. The material is its own: its colour may change with the hours.
ParticleSystem& Add(Object& place, std::span<const Vec3> spots, float size, const Color& color);
inline ParticleSystem& AddOne(Object& place, const Vec3& spot, float size, const Color& color)
{
    return Add(place, std::span(&spot, 1), size, color);
}

}
