/*
 * Checks a farm's progress through the wisp trail, the tree and the shrine, without changing it.
 */
#include "games/quillnap/logic/events/ForestQuests.h"

#include "games/quillnap/logic/farm/FarmState.h"
#include "games/quillnap/logic/room/CarriedEgg.h"

namespace Zuvo::Games::Quillnap::Logic
{

bool WispTrail::Shows(const FarmState& farm) { return !farm.Forest && farm.Speed >= SpeedNeeded; }
const Vec3& WispTrail::SpotOf(const ValleyLayout& layout, int stage)
{
    // A stage out of range falls back to the first or last spot.
    return layout.WispSpots[std::clamp(stage, 0, LastSpot)];
}

bool EnchantedTree::Counts(const CarriedEgg& egg, const FarmState& farm)
{
    return egg.FromNest() && egg.Biome == ValleyLayout::ForestBiome && farm.Forest && farm.Tree < EggsNeeded;
}
// Must be an exact match: a bloomed tree holds 4, which is past ready.
bool EnchantedTree::Ready(const FarmState& farm) { return farm.Tree == EggsNeeded; }

bool EnchantRules::ShrineOpen(const FarmState& farm) { return farm.TreeBloomed(); }
bool EnchantRules::Changes(const PetRecord& pet) { return pet.Mutation() != Enchanted; }

}
