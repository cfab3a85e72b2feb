#pragma once

#include "games/social/scenery/Props.h"

namespace Zuvo::Games::TownLife
{

/// What neighbours have put out of doors. Nothing of it stands on the ways between the stations.
std::span<const Social::Props::Spot> TownNooks();

}
