/*
 * Holds the answers about block kinds that aren't plain lookups: mining time, what an item becomes
 * when placed, and which kinds have their own shape, need a floor or withstand blasts.
 * BreakSeconds works from the rules table in the header, the others from lists here, so a new kind
 * may need an entry in both places.
 */
#include "games/gloamforge/logic/world/Block.h"

#include <array>

namespace Zuvo::Games::Gloamforge::Logic::Blocks
{

float BreakSeconds(Block b, ToolTier pickaxe)
{
    constexpr std::array<float, 5> MineralSeconds{2.2f, 0.85f, 0.65f, 0.5f, 0.38f};
    const Rules& rules = Of(b);
    // A hardness above 0 marks a mineral, whose two seconds fields are 0 and go unread. Obsidian
    // at the last entry takes 10 * 0.38 = 3.8 s.
    if (rules.Hardness > 0.0f)
        return rules.Hardness * MineralSeconds[std::min<size_t>(static_cast<size_t>(pickaxe), MineralSeconds.size() - 1)];
    // Unbreakable kinds come out as 0 seconds and MinTier isn't tested, so ask about both before
    // relying on the time.
    return pickaxe == ToolTier::Hand ? rules.HandSeconds : rules.ToolSeconds;
}

Block PlacedAs(Item i)
{
    switch (i)
    {
    case Item::Dirt: return Block::Dirt;
    // Mined stone therefore goes back down as cobblestone, which yields the same item again.
    case Item::Stone: return Block::Cobblestone;
    case Item::Log: return Block::Log;
    case Item::Planks: return Block::Planks;
    case Item::Torch: return Block::Torch;
    case Item::CraftingTable: return Block::CraftingTable;
    case Item::Furnace: return Block::Furnace;
    case Item::Wool: return Block::Wool;
    case Item::Bed: return Block::Bed;
    case Item::Pumpkin: return Block::Pumpkin;
    case Item::CarvedPumpkin: return Block::CarvedPumpkin;
    case Item::JackOLantern: return Block::JackOLantern;
    case Item::Tnt: return Block::Tnt;
    case Item::SoulSand: return Block::SoulSand;
    case Item::GlowCluster: return Block::GlowCluster;
    case Item::Obsidian: return Block::Obsidian;
    case Item::PurpleBrick: return Block::PurpleBrick;
    case Item::LightRod: return Block::LightRod;
    default: return Block::Air;
    }
}

bool IsModel(Block b)
{
    // Being non-solid doesn't decide this: lava isn't solid but isn't listed.
    switch (b)
    {
    case Block::Torch:
    case Block::Bed:
    case Block::Icicle:
    case Block::GlowLichen:
    case Block::Eyeblossom:
    case Block::SoulFlame:
    case Block::LightRod:
    case Block::Gateway: return true;
    default: return false;
    }
}

bool NeedsFloor(Block b)
{
    // Torches are missing because walls hold them too; Placing::Supported treats them apart.
    return b == Block::Bed || b == Block::SoulFlame || b == Block::LightRod;
}

bool ResistsBlast(Block b)
{
    // Independent of Breakable: crystal ore can be mined yet resists, lit TNT can't be mined and
    // doesn't.
    switch (b)
    {
    case Block::CrystalOre:
    case Block::Bedrock:
    case Block::Beacon:
    case Block::Obsidian:
    case Block::CryingObsidian:
    case Block::Gateway: return true;
    default: return false;
    }
}

}
