#pragma once

#include "games/gloamforge/logic/generation/Site.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

/// Where the stage's animals graze.
void FindAnimalSpots(Site& site);
void PlacePumpkins(Site& site);

}
