/*
 * Sets the candy that a dimension egg earns and draws the slot for a pumpkin egg.
 */
#include "games/quillnap/logic/events/GiantPumpkin.h"

#include "games/quillnap/logic/economy/WeightedPick.h"
#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/room/CarriedEgg.h"

namespace Zuvo::Games::Quillnap::Logic
{

int CandyRules::PerEgg(int biome)
{
    // The factor counts from 1 at the first dimension biome, so the third gives 10 * 3.
    return DimensionLayout::IsDimensionBiome(biome) ? PerEggBase * (biome - DimensionLayout::FirstBiome + 1) : 0;
}

bool CandyRules::Pays(const CarriedEgg& egg) { return egg.FromNest() && DimensionLayout::IsDimensionBiome(egg.Biome); }

// The weights add up to 100, so each reads as a percentage.
int GiantPumpkin::SlotFor(double u) { return PickWeighted(u, Weights); }
const Vec3& GiantPumpkin::Position() { return DimensionLayout::StallOf(StallKind::GiantPumpkin).Position; }

}
