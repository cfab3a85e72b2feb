/*
 * Picks one flat colour for each block and item, without looking at the painted tiles. ColorOf
 * mixes the colours of the biome's palette for blocks that look different from land to land and
 * uses fixed ones for the others. ColorOfItem has fixed colours for items of its own list and
 * hands the rest to ColorOf, as the block they are placed as. Nothing ties these colours to the
 * painters, so a repainted tile needs its swatch changed here by hand.
 */
#include "games/gloamforge/blocks/atlas/BlockAtlas.h"
#include "games/gloamforge/blocks/atlas/Inks.h"

namespace Zuvo::Games::Gloamforge::BlockAtlas
{

using namespace Inks;
using Logic::Block;
using Logic::Item;

namespace
{

// The answer for air, and for a value that no case names.
constexpr Color Grey{0.5f, 0.5f, 0.5f};

// The ember land has brick in place of cobble. Elsewhere the stone is darkened: from 0.6 towards
// 0.4, the usual 0.35 gives 0.53 and the far isles' 0.25 gives 0.55.
Color LaidStone(const Palette& land)
{
    if (land.Has(Look::EmberDeep))
        return Brick;
    return Lerp(land.Stone, land.StoneDark, land.Has(Look::FarIsles) ? 0.25f : 0.35f);
}

Color MossyStone(const Palette& land)
{
    // Scaling a colour scales its alpha too, so 0.85 would leave it slightly see-through;
    // WithAlpha restores it.
    if (land.Has(Look::EmberDeep))
        return (Brick * 0.85f).WithAlpha(1.0f);
    // In the far isles the mossy kind is only a darker cobble, without any green; other lands mix
    // in 30 percent of moss.
    return land.Has(Look::FarIsles) ? (LaidStone(land) * 0.88f).WithAlpha(1.0f) : Lerp(LaidStone(land), Moss, 0.3f);
}

}

Color ColorOf(Block block, Logic::Biome biome)
{
    const Palette& land = PaletteOf(biome);
    const bool ember = land.Has(Look::EmberDeep), isles = land.Has(Look::FarIsles);
    // Worked out ahead of the switch because the cold and the burning furnace both start from it.
    const Color furnace = Lerp(land.Stone, land.StoneDark, 0.5f);
    // There is no default, so that a compiler can warn when a new block has no colour yet.
    switch (block)
    {
    case Block::Grass: return land.Grass;
    case Block::Dirt: return land.Dirt;
    case Block::Stone: return land.Stone;
    case Block::Log: return land.Log;
    case Block::Leaves: return land.Leaves;
    case Block::Planks: return land.Planks;
    case Block::CoalOre: return 0x4A4C52_rgb;
    case Block::CrystalOre: return 0x6FE3F5_rgb;
    case Block::Torch: return 0xFFC857_rgb;
    case Block::Bedrock: return isles ? GateStoneMid : 0x2A2A30_rgb;
    case Block::Beacon: return 0x3A3C48_rgb;
    case Block::Cobblestone: return LaidStone(land);
    // Ores are mostly the land's stone with 30 percent of the ore's tint, so their crumbs suit the
    // ground around them.
    case Block::IronOre: return Lerp(land.Stone, 0xC89A72_rgb, 0.3f);
    case Block::DiamondOre: return Lerp(land.Stone, 0x7FE6DC_rgb, 0.3f);
    case Block::CraftingTable: return Lerp(land.Planks, land.PlanksSeam, 0.25f);
    case Block::Furnace: return furnace;
    case Block::FurnaceLit: return Lerp(furnace, 0xFF8A3A_rgb, 0.3f);
    case Block::Bed: return 0xB0302E_rgb;
    case Block::Wool: return 0xE4E4DE_rgb;
    case Block::MossyCobblestone: return MossyStone(land);
    case Block::Spawner: return 0x3A2A32_rgb;
    case Block::Chest: return 0x7E5230_rgb;
    case Block::ChestEmpty: return 0x5A3A20_rgb;
    case Block::Pumpkin:
    case Block::CarvedPumpkin: return 0xE07C26_rgb;
    case Block::JackOLantern: return 0xF29A36_rgb;
    case Block::Tnt:
    case Block::TntLit: return 0xC8362C_rgb;
    // Outside the ember land, 12 percent of the land's stone ties the deep layer to the biome
    // above it.
    case Block::Deepslate: return ember ? Basalt : Lerp(DeepStone, land.Stone, 0.12f);
    case Block::Lava:
    case Block::LavaSea: return LavaMid;
    case Block::Calcite: return ember ? Bone : Chalk;
    case Block::Amethyst: return Violet;
    case Block::Icicle: return land.Drip;
    case Block::GlowLichen: return LichenMid;
    case Block::WhisperMoss: return MossTeal;
    case Block::Ear: return SculkBody;
    case Block::Screamer: return Lerp(SculkBody, Bone, 0.3f);
    case Block::Eyeblossom: return Petal;
    // A quarter of the seam's colour goes into the land's log, and the far isles have a red seam
    // instead.
    case Block::Heart: return Lerp(land.Log, isles ? RedSeamEdge : SeamEdge, 0.25f);
    case Block::SoulSand: return SoulSandMid;
    case Block::SoulFlame: return SoulBody;
    case Block::GlowCluster: return GlowGold;
    case Block::Obsidian: return ObsidianSwatch;
    case Block::CryingObsidian: return CryingSwatch;
    case Block::PurpleBrick: return PurpleMid;
    case Block::LightRod: return RodWhite;
    case Block::Gateway: return GateSwatch;
    case Block::IronBars: return BarsIron;
    case Block::Air: break;
    }
    return Grey;
}

Color ColorOfItem(Item item, Logic::Biome biome)
{
    // Items named here look the same in every biome, since none of their cases reads it. Tools,
    // weapons and armour of one material share a colour.
    switch (item)
    {
    case Item::None: return Clear;
    case Item::Coal: return 0x2C2C32_rgb;
    case Item::Crystal: return 0x6FE3F5_rgb;
    case Item::StonePickaxe:
    case Item::StoneSword: return 0x8A8E94_rgb;
    case Item::Stick: return 0x8A6438_rgb;
    case Item::WoodPickaxe:
    case Item::WoodSword: return 0xA47A4A_rgb;
    case Item::IronPickaxe:
    case Item::IronSword:
    case Item::IronArmor: return 0xD2D6DA_rgb;
    case Item::DiamondPickaxe:
    case Item::DiamondSword:
    case Item::DiamondArmor: return 0x5FDCE4_rgb;
    // The item has a colour of its own, while the block of that name is mixed with the land's
    // stone.
    case Item::IronOre: return 0xB88A6A_rgb;
    case Item::IronIngot: return 0xDDE0E4_rgb;
    case Item::Diamond: return 0x7FE8E0_rgb;
    case Item::RawMeat: return 0xD8706A_rgb;
    case Item::CookedMeat: return 0x8E4E2C_rgb;
    case Item::Apple: return 0xD2302A_rgb;
    case Item::RottenFlesh: return 0x7E6E3C_rgb;
    case Item::Wool: return 0xE4E4DE_rgb;
    case Item::Leather:
    case Item::LeatherArmor: return 0x8A5A32_rgb;
    case Item::Feather: return 0xF2F2EE_rgb;
    case Item::Powder: return 0x55555A_rgb;
    case Item::Bone: return 0xE6E0CC_rgb;
    case Item::Arrow: return 0xB0956A_rgb;
    case Item::String: return 0xEEEEE8_rgb;
    case Item::Bow: return 0x8E5E30_rgb;
    case Item::Bread: return 0xC8913E_rgb;
    case Item::FlameRod: return FlameRodColor;
    case Item::EchoFruit: return EchoFruitColor;
    case Item::WatcherEye: return WatcherEyeColor;
    // Whatever isn't listed is treated as a block, and here the biome counts. An item for which
    // PlacedAs gives air ends up grey.
    default: return ColorOf(Logic::Blocks::PlacedAs(item), biome);
    }
}

}
