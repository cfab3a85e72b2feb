#pragma once

#include "games/gloamforge/logic/rules/StageSpec.h"
#include "games/gloamforge/logic/world/StageWorld.h"

/// Makes a stage's island. Server and phones each build their own and must end with the same bytes: everything here draws
/// only from generators that the stage's seed starts, in a fixed order. Takes up to 2 s, on any thread.
namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

StageWorld Build(const StageSpec& spec);

/// An overworld island without some of its later passes, whatever the stage's realm: for tests and comparisons.
StageWorld Build(const StageSpec& spec, bool newOres, bool dungeons, bool deep);

/// A flat meadow with a beacon in its middle, for tests of whatever walks on it.
StageWorld Flat(int size, int height, int ground);

}
