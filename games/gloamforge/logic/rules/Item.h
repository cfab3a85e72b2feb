#pragma once

#include <cstdint>

namespace Zuvo::Games::Gloamforge::Logic
{

/// What a player can carry. The numbers are stored in packs and travel; they follow no order of tiers.
enum class Item : uint8_t
{
    None, Dirt, Stone, Log, Planks, Coal, Crystal, Torch, StonePickaxe, Stick,                                      //  0
    WoodPickaxe, IronPickaxe, DiamondPickaxe, WoodSword, StoneSword, IronSword, DiamondSword, IronOre, IronIngot,    // 10
    Diamond, CraftingTable, Furnace, RawMeat, CookedMeat, Apple, RottenFlesh, Wool, Leather, Feather, Bed,           // 19
    LeatherArmor, IronArmor, DiamondArmor, Powder, Bone, Arrow, String, Bow, Pumpkin, CarvedPumpkin,                 // 30
    JackOLantern, Tnt, Bread, SoulSand, GlowCluster, Obsidian, FlameRod, PurpleBrick, LightRod, EchoFruit,           // 40
    WatcherEye,                                                                                                      // 50
};

/// How good a pickaxe or sword is.
enum class ToolTier : uint8_t { Hand, Wood, Stone, Iron, Diamond };

}
