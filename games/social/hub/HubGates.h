#pragma once

#include "engine/world/Object.h"
#include "games/social/scenery/SceneryMerge.h"

namespace Zuvo::Games::Social
{

struct Portal;

/// How a gate looks: pillars with lanterns, a shimmering veil in its game's colour, and above it what the game is about.
void AddGate(SceneryMerge& scenery, Object& place, const Portal& portal);

}
