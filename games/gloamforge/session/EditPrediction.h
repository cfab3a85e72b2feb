#pragma once

#include "games/gloamforge/logic/world/VoxelGrid.h"

namespace Zuvo::Games::Gloamforge
{

class CraftAgent;
class CraftRunner;

/// Shows the own player's edits at once: those that the server will allow, as far as a phone can know.
namespace EditPrediction
{

void Break(const CraftAgent& agent, const Logic::Cell& cell, uint32_t request);
void Place(const CraftAgent& agent, const Logic::Cell& cell, Logic::Block block, uint32_t request);

/// A player's or a creature's body is in the cell.
bool SomeoneIn(const CraftRunner& runner, const Logic::Cell& cell);

}

}
