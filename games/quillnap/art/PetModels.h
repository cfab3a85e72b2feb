#pragma once

#include <vector>

#include "games/quillnap/art/PaletteMesh.h"
#include "games/quillnap/logic/economy/Mutations.h"
#include "games/quillnap/logic/economy/Species.h"

/// The pets. Drawn in `pets/`.
namespace Zuvo::Games::Quillnap::PetModels
{

/// A pet stands on its origin and looks along +z.
void Build(PaletteMesh& mesh, const Species& species, Mutation mutation);

/// What a pet needs to be ridden.
struct MountFrame
{
    std::vector<Vec3> LegPivots;    ///< The k-th leg, from 1, turns about its pivot as bone k. Bone 0 is everything else.
    Vec3 Saddle{0.0f};
    float BackWidth = 0.0f;
};
/// The same pet with legs that move, for a skinned mesh. Pets that fly or float may have none.
MountFrame BuildMount(PaletteMesh& skinned, const Species& species, Mutation mutation);

/// Whether one sees through it.
bool Ghostly(const Species& species, Mutation mutation);

// How a family stands and walks
float Height(Family family);    ///< Height of its top: marks float above it.
float Pace(Family family);      ///< Factor of its speed.
float Hop(Family family);       ///< How high it bounces at each step.
bool Floats(Family family);     ///< Hovers instead of walking.

/// A small picture of each species, for signs and boards, cell after cell from the top left. After them comes a plain egg
/// (`EggArtKit::EggPortrait`).
Picture PaintPortraits(int columns, int rows, int side);

}
