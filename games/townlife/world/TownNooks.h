#pragma once

#include "platform/scenery/Props.h"

namespace Zuvo::Games::TownLife
{

/// What neighbours have put out of doors. Nothing of it stands on the ways between the stations.
std::span<const Platform::Props::Spot> TownNooks();

}
