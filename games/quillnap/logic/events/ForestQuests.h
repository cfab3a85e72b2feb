#pragma once

#include "games/quillnap/logic/economy/Mutations.h"
#include "games/quillnap/logic/map/ValleyLayout.h"

namespace Zuvo::Games::Quillnap::Logic
{

struct CarriedEgg;
struct FarmState;
struct PetRecord;

/// A wisp leads fast players from spot to spot, through the temple and the crater. The last one opens the forest for them.
namespace WispTrail
{
inline constexpr double SpeedNeeded = 5e10;
inline constexpr int SpotCount = 7, LastSpot = 6;
inline constexpr float Reach = 3.0f;
inline constexpr double BackSeconds = 25;    ///< left alone this long, the wisp goes back one spot
inline constexpr float Height = 1.6f;
inline constexpr float SweepMax = 8.0f;

bool Shows(const FarmState& farm);
constexpr int BiomeOf(int spot) { return spot < 4 ? ValleyLayout::TempleBiome : ValleyLayout::LavaBiome; }
const Vec3& SpotOf(const ValleyLayout& layout, int stage);
}

/// Blooms after three forest eggs, and gives the butterfly net.
namespace EnchantedTree
{
inline constexpr int EggsNeeded = 3, Bloomed = 4;    ///< values of a farm's tree
inline constexpr float Reach = 6.0f;

bool Counts(const CarriedEgg& egg, const FarmState& farm);
bool Ready(const FarmState& farm);
}

/// Makes essences of butterflies; an essence enchants a pet.
namespace EnchantRules
{
inline constexpr int ButterfliesPerEssence = 12;
inline constexpr float ShrineReach = 3.0f;
inline constexpr Mutation Enchanted = Mutation::Enchanted;

bool ShrineOpen(const FarmState& farm);
bool Changes(const PetRecord& pet);
}

}
