#pragma once

#include "games/gloamforge/logic/world/StageWorld.h"
#include "games/gloamforge/logic/world/WorldCodec.h"

/// A phone's own island takes over the server's blocks when the two differ.
namespace Zuvo::Games::Gloamforge::Logic::ServersIsland
{

/// False, with nothing changed, when the bytes can't be read or aren't the expected island.
bool Lay(const WorldCodec::Bytes& wire, StageWorld& gen, uint64_t expected);
/// Finds anew what the blocks alone tell.
void ReadTheDeep(StageWorld& gen);

}
