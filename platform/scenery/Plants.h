#pragma once

#include "base/Random.h"
#include "platform/scenery/Scenery.h"

/// What grows around the places.
namespace Zuvo::Platform::Plants
{

/// Adds a pine of that size: 4 to 7 m high.
void AddPine(Scenery& scenery, const Vec3& foot, float size, float heading);
/// Grass, flowers, stones or mushrooms by chance, below knee height.
void AddUndergrowth(Scenery& scenery, const Vec3& foot, Random& random);

}
