/*
 * Works out what a chest gives from the stage and the chest's cell, with nothing stored between
 * calls. SeedOf mixes the two into one number; Roll seeds a generator with it and goes down the
 * table of the stage's realm, drawing twice a line. The draws follow the order of the lines, so
 * adding, removing or moving one changes what chests give from there on. LineOf stands apart: it
 * draws nothing and only looks an item up.
 */
#include "games/gloamforge/logic/stage/items/Loot.h"

#include <algorithm>
#include <span>

#include "games/gloamforge/logic/rules/StageSpec.h"
#include "games/gloamforge/logic/stage/shared/CellHash.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Gloamforge::Logic::Loot
{

using Platform::Logic::SimRandom;

namespace
{

constexpr uint64_t LootStream = 0x510E527FADE682D1u;

// Item, chance, least, most and, where given, the first stage it drops on: a diamond has 0.18 from
// stage 10, while bread can drop from stage 1.
constexpr LootLine Table[] = {
    {Item::Bread, 0.7f, 1, 3},
    {Item::Apple, 0.4f, 1, 2},
    {Item::IronIngot, 0.6f, 1, 4},
    {Item::Coal, 0.5f, 2, 6},
    {Item::Torch, 0.5f, 2, 6},
    {Item::Powder, 0.3f, 1, 3},
    {Item::String, 0.3f, 1, 3},
    {Item::Arrow, 0.3f, 2, 8},
    {Item::Bow, 0.12f, 1, 1},
    {Item::Diamond, 0.18f, 1, 1, 10},
    {Item::Tnt, 0.1f, 1, 1},
    {Item::IronArmor, 0.05f, 1, 1, 20},
    {Item::CarvedPumpkin, 0.08f, 1, 1},
};

constexpr LootLine EmberTable[] = {
    {Item::Bread, 0.6f, 1, 3},
    {Item::CookedMeat, 0.35f, 1, 2},
    {Item::IronIngot, 0.55f, 1, 4},
    {Item::Coal, 0.5f, 2, 6},
    {Item::Torch, 0.45f, 2, 6},
    {Item::GlowCluster, 0.3f, 1, 3},
    {Item::Arrow, 0.35f, 2, 8},
    {Item::Bow, 0.12f, 1, 1},
    {Item::Diamond, 0.25f, 1, 2},
    {Item::FlameRod, 0.2f, 1, 2},
    {Item::Obsidian, 0.12f, 1, 2},
    {Item::Tnt, 0.12f, 1, 1},
    {Item::IronArmor, 0.08f, 1, 1},
    {Item::DiamondArmor, 0.03f, 1, 1},
};

constexpr LootLine IslesTable[] = {
    {Item::Bread, 0.65f, 1, 3},
    {Item::EchoFruit, 0.55f, 2, 5},
    {Item::CookedMeat, 0.3f, 1, 2},
    {Item::IronIngot, 0.5f, 1, 4},
    {Item::Coal, 0.45f, 2, 6},
    {Item::Torch, 0.45f, 2, 6},
    {Item::LightRod, 0.3f, 1, 3},
    {Item::Arrow, 0.3f, 2, 8},
    {Item::Bow, 0.1f, 1, 1},
    {Item::Diamond, 0.3f, 1, 2},
    {Item::WatcherEye, 0.35f, 1, 2},
    {Item::CarvedPumpkin, 0.15f, 1, 1},
    {Item::IronArmor, 0.08f, 1, 1},
    {Item::DiamondArmor, 0.05f, 1, 1},
};

std::span<const LootLine> TableOf(Realm realm)
{
    switch (realm)
    {
    case Realm::EmberDeep: return EmberTable;
    case Realm::FarIsles: return IslesTable;
    case Realm::Overworld: break;
    }
    // Reached by the overworld, and by a realm value that has no case of its own.
    return Table;
}

}

uint64_t SeedOf(int stage, const Cell& chest)
{
    return CellHash::Fold(
        CellHash::MixTwice(CellHash::Of(chest, SimRandom::SeedFrom(StageSpec::MapIdFor(stage)) ^ LootStream)));
}

void Roll(int stage, const Cell& chest, std::vector<ItemCount>& into)
{
    into.clear();
    // Clamped before the seed is made, so stage 0 rolls the same chest as stage 1. SeedOf itself
    // does not clamp, and a direct caller has to pass a stage in range.
    stage = std::clamp(stage, 1, StageSpec::MaxStage);
    SimRandom rng(SeedOf(stage, chest));
    for (const LootLine& line : TableOf(StageSpec::RealmOf(stage)))
    {
        // Both are drawn for every line: one that can't drop yet must not change what the others give.
        const bool hit = rng.Chance(line.Chance);
        // The end passed is one past the most: bread's 1 to 3 is asked for as Range(1, 4).
        const int count = rng.Range(line.Min, line.Max + 1);
        if (hit && stage >= line.FromStage)
            into.push_back({line.Item, count});
    }
    if (into.empty())
        into.push_back({Item::Bread, 1});
}

std::vector<ItemCount> Roll(int stage, const Cell& chest)
{
    std::vector<ItemCount> loot;
    Roll(stage, chest, loot);
    return loot;
}

// Searches the overworld table alone, so an item found only in other realms, such as FlameRod,
// gives nullopt.
std::optional<LootLine> LineOf(Item i)
{
    const auto* line = std::find_if(std::begin(Table), std::end(Table), [&](const LootLine& l) { return l.Item == i; });
    return line == std::end(Table) ? std::nullopt : std::optional(*line);
}

}
