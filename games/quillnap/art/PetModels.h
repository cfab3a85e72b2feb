#pragma once

#include "games/quillnap/art/PaletteMesh.h"
#include "games/quillnap/logic/economy/Mutations.h"
#include "games/quillnap/logic/economy/Species.h"

namespace Zuvo::Games::Quillnap::PetModels
{

/// A pet stands on its origin and looks along +z.
void Build(PaletteMesh& mesh, const Species& species, Mutation mutation);
/// A small picture of each species, for signs and boards, cell after cell from the top left. After them comes a plain egg
/// (`EggArtKit::EggPortrait`).
Picture PaintPortraits(int columns, int rows, int side);

}
