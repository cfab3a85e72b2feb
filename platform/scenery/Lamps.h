#pragma once

#include <span>

#include "engine/graphics/Light.h"
#include "platform/scenery/Scenery.h"

/// Light, in all its forms.
namespace Zuvo::Platform::Lamps
{

inline constexpr Color Warm = Color::Hex(0xFFC857);
inline constexpr float LightHeight = 3.0f;

/// A street lamp: pole, lantern and cap.
void AddPost(Scenery& scenery, const Vec3& foot, float head);
Light& AddLight(Object& place, const char* name, const Vec3& position, const Color& tint, float range, float intensity);

/// Light from above, at this angle in degrees.
Light& AddMoonlight(Object& place, float pitch, float yaw, const Color& tint, float intensity, bool shadows = true);

/// Small bulbs on a wire that sags between two points. The first tint is that of the odd bulbs.
void AddString(Scenery& scenery, const Vec3& from, const Vec3& to, int bulbs, float sag, uint32_t odd = 0xFFC857,
               uint32_t even = 0xFFB066);

/// Spots of light on the ground below lamps, that many metres across: they reach further than real lights, of which a draw can
/// only have a few. Returns what they are painted with.
std::shared_ptr<Material> AddPools(Object& place, std::span<const Vec3> lamps, float size, const Color& tint);

}
