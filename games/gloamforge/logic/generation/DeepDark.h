#pragma once

#include "games/gloamforge/logic/generation/Site.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

/// Lays whispering moss over the floors of the lowest caves, and among it screamers, each with ears around it.
void PlaceDeepDark(Site& site);

}
