#pragma once

#include <utility>

#include "games/scp/logic/site/SiteMap.h"

/// Where the floors of a stairwell lie: for what is solid, and for what is drawn on it.
namespace Zuvo::Games::Scp::StairShape
{

/// The floor's lowest and highest point on a tile; both 0 beside stairs and landings.
std::pair<float, float> TileHeights(const Logic::SiteMap& map, int x, int z);
/// The middle of a flight's upper and lower edge.
std::pair<Vec3, Vec3> FlightEnds(int flight);

}
