#pragma once

#include "games/gloamforge/logic/generation/AirPieces.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

/// Digs the stage's spawner rooms, by preference where they touch a cave, and a way out of each. Leaves the caves labelled as
/// they were before.
void PlaceDungeons(Site& site, AirPieces& air);

}
