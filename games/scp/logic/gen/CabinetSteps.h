#pragma once

#include "games/scp/logic/gen/GenTools.h"

// What goes into the cabinet maze once it is carved.
namespace Zuvo::Games::Scp::Logic::SiteGen
{

/// `steps`: from the node where the maze began.
void CabinetSpots(SiteMap& map, const std::vector<int>& steps, SimRandom& rng);
void CabinetBulbs(SiteMap& map, int start, SimRandom& rng);
void CabinetPipes(MazePlan& plan, SimRandom& rng);

}
