#pragma once

#include <functional>

#include "games/gloamforge/logic/generation/Site.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

/// Bores the stage's tunnels: every other one a shaft from the surface, the others level and deep.
void CarveCaves(Site& site, SimRandom& rng, const std::function<bool(int x, int y, int z)>& isProtected);

}
