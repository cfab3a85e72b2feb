#pragma once

#include <span>
#include <vector>

#include "games/survival/logic/items/ItemId.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Survival::Logic
{

using Platform::Logic::SimRandom;

/// Travels.
enum class ChestTier : uint8_t { Wooden, Iron, Gold, Shrine, Frost };

/// What chests hold.
namespace Loot
{

struct Entry
{
    ItemId Item;    ///< `None`: some junk, cheap kinds likelier
    int Min, Max;
    float Weight;
};

/// How many draws fill a chest.
int Draws(ChestTier tier);
std::span<const Entry> TableOf(ChestTier tier);
/// Nobody needs two of these: a second one becomes a bandage.
bool Unique(ItemId item);

void Roll(ChestTier tier, SimRandom& rng, std::vector<ItemStack>& into);
/// One more draw for a chest that already holds something.
ItemStack One(ChestTier tier, SimRandom& rng, std::span<const ItemStack> already);

}

}
