#pragma once

#include "games/gloamforge/logic/generation/Site.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

/// Finishes a pale garden: a heart in the trunk of one of its oaks, hanging moss, and flowers that open their eyes at night.
void PlacePaleGarden(Site& site);

}
