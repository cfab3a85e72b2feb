#pragma once

#include "games/gloamforge/logic/generation/AirPieces.h"
#include "games/gloamforge/logic/generation/CellSet.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

/// Hollow balls of calcite and amethyst that open into caves, with the island's nearest crystals moved inside. What they
/// take joins the cells to keep.
void PlaceGeodes(Site& site, AirPieces& air, CellSet& keep);

}
