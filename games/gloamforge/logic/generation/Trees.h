#pragma once

#include "games/gloamforge/logic/generation/Site.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

/// The overworld's woods, in the shape of its biome.
void PlaceTrees(Site& site, SimRandom& rng);

/// One tree whose trunk starts at (x, h, z).
void Grow(Site& site, SimRandom& rng, TreeShape shape, int x, int h, int z);
void GrowPaleOak(Site& site, SimRandom& rng, int x, int h, int z);

}
