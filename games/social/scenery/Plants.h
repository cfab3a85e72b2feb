#pragma once

#include "base/Random.h"
#include "games/social/scenery/SceneryMerge.h"

/// What grows around the places.
namespace Zuvo::Games::Social::Plants
{

/// Of that size: 4 to 7 m high.
void AddPine(SceneryMerge& scenery, const Vec3& foot, float size, float heading);
/// Grass, flowers, stones or mushrooms by chance, below knee height.
void AddUndergrowth(SceneryMerge& scenery, const Vec3& foot, Random& random);

}
