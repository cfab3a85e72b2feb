#pragma once

#include "engine/world/Object.h"
#include "platform/scenery/Scenery.h"

namespace Zuvo::Games::Social
{

struct Portal;

/// How a gate looks: pillars with lanterns, a shimmering veil in its game's colour, and above it what the game is about.
void AddGate(Platform::Scenery& scenery, Object& place, const Portal& portal);

}
