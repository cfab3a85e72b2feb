#pragma once

#include "platform/scenery/Props.h"

namespace Zuvo::Games::Social
{

/// The corners of the plaza that somebody has made cosy.
std::span<const Platform::Props::Spot> HubNooks();

}
