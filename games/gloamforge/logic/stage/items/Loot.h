#pragma once

#include <optional>
#include <vector>

#include "games/gloamforge/logic/stage/items/Items.h"
#include "games/gloamforge/logic/world/Cell.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// One thing that may lie in a chest.
struct LootLine
{
    Logic::Item Item = Logic::Item::None;
    float Chance = 0.0f;
    int Min = 0, Max = 0;
    int FromStage = 1;
};

/// What a chest holds follows from the stage and the chest's cell alone: opened or broken, it gives the same.
namespace Loot
{

uint64_t SeedOf(int stage, const Cell& chest);
/// Replaces what `into` held. Never nothing: a chest where every line misses holds a bread.
void Roll(int stage, const Cell& chest, std::vector<ItemCount>& into);
std::vector<ItemCount> Roll(int stage, const Cell& chest);
/// The overworld's line for an item.
std::optional<LootLine> LineOf(Item i);

}

}
