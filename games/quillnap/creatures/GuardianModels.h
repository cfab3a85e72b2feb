#pragma once

#include "games/quillnap/creatures/GuardianRig.h"

/// The creatures that watch the nests: one for each biome, 0 to 9 in the valley and 10 to 12 in the dimension.
namespace Zuvo::Games::Quillnap::GuardianModels
{

inline constexpr int Count = 13;

const GuardianSpecies& SpeciesOf(int biome);
std::unique_ptr<GuardianRig> Build(int biome, Object& parent, EggArtKit& kit);
/// Its eyes shine whatever the valley's clock says.
inline bool AlwaysNight(int biome) { return DimensionLayout::IsDimensionBiome(biome); }

}
