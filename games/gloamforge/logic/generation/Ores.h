#pragma once

#include "games/gloamforge/logic/generation/Site.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

void PlaceCoal(Site& site, SimRandom& rng);
/// What the stage is about: ore that shows where it can, spread evenly, as deep as the stage wants it.
void PlaceCrystals(Site& site, SimRandom& rng);
/// Iron, half of it where a cave shows it, and diamonds near the bottom. `height` is the site's, or 0 for columns to leave out.
void PlaceNewOres(Site& site, const std::vector<int>& height);

}
