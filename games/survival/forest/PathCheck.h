#pragma once

#include <cstdint>

#include "engine/navigation/NavigationMesh.h"

namespace Zuvo::Games::Survival
{

/// Says in the log which houses, chests, caches and shores can't be reached from the fire: a change to the map that blocks a way
/// shows up there. Returns how many.
int CheckPaths(NavigationMesh& ground, uint64_t seed);

}
