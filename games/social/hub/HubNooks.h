#pragma once

#include "games/social/scenery/Props.h"

namespace Zuvo::Games::Social
{

/// The corners of the plaza that somebody has made cosy.
std::span<const Props::Spot> HubNooks();

}
