#pragma once

#include <vector>

#include "games/social/session/SocialSpaceRunner.h"

namespace Zuvo::Games::TownLife
{

class TownRunner;

/// What the player at this device can do at each station, in the order of their numbers. Using one asks the server; the arch to the
/// homes opens a dialog.
std::vector<Social::SpaceInteraction> TownStations(TownRunner& town);

}
