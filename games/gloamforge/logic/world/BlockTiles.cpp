/*
 * Picks the atlas tile for a face of a block, and tells which faces shine and which blocks have a
 * sleeping look. The awake look comes from one constant table with a row per block, while shining
 * and sleeping are decided by switches and comparisons, so a new block may need changes in several
 * places. To draw a sleeping block, ask CanSleep first and then take Asleep in place of Of.
 */
#include "games/gloamforge/logic/world/BlockTiles.h"

namespace Zuvo::Games::Gloamforge::Logic::BlockTiles
{

namespace
{

struct Faces
{
    Tile Top, Bottom, Side;
};
// A row is found by the number of its block, so rows must stand in the order of the Block enum;
// the names at the right are notes that the compiler doesn't check. A row missing at the end would
// still compile and be filled with zeros, which is GrassTop on all faces. Air needs its row too,
// or the later ones would shift.
constexpr Faces Tiles[Blocks::Count] = {
    {Stone,            Stone,            Stone},                // Air
    {GrassTop,         Dirt,             GrassSide},            // Grass
    {Dirt,             Dirt,             Dirt},                 // Dirt
    {Stone,            Stone,            Stone},                // Stone
    {LogTop,           LogTop,           LogSide},              // Log
    {Leaves,           Leaves,           Leaves},               // Leaves
    {Planks,           Planks,           Planks},               // Planks
    {CoalOre,          CoalOre,          CoalOre},              // CoalOre
    {CrystalOre,       CrystalOre,       CrystalOre},           // CrystalOre
    {Stone,            Stone,            Stone},                // Torch
    {Bedrock,          Bedrock,          Bedrock},              // Bedrock
    {BeaconTop,        BeaconTop,        BeaconSide},           // Beacon
    {Cobblestone,      Cobblestone,      Cobblestone},          // Cobblestone
    {IronOre,          IronOre,          IronOre},              // IronOre
    {DiamondOre,       DiamondOre,       DiamondOre},           // DiamondOre
    {CraftingTableTop, Planks,           CraftingTableSide},    // CraftingTable
    {FurnaceTop,       FurnaceTop,       FurnaceFront},         // Furnace
    {FurnaceTop,       FurnaceTop,       FurnaceLitFront},      // FurnaceLit
    {BedBlanket,       BedBlanket,       BedBlanket},           // Bed
    {Wool,             Wool,             Wool},                 // Wool
    {MossyCobblestone, MossyCobblestone, MossyCobblestone},     // MossyCobblestone
    {Spawner,          Spawner,          Spawner},              // Spawner
    {ChestTop,         ChestTop,         ChestFront},           // Chest
    {ChestOpenTop,     ChestTop,         ChestOpenFront},       // ChestEmpty
    {PumpkinTop,       PumpkinBottom,    PumpkinSide},          // Pumpkin
    {PumpkinTop,       PumpkinBottom,    CarvedPumpkinFace},    // CarvedPumpkin
    {PumpkinTop,       PumpkinBottom,    JackOLanternFace},     // JackOLantern
    {TntTop,           TntBottom,        TntSide},              // Tnt
    {TntLitTop,        TntBottom,        TntSide},              // TntLit
    {DeepslateTop,     DeepslateTop,     DeepslateSide},        // Deepslate
    {Lava,             Lava,             Lava},                 // Lava
    {Calcite,          Calcite,          Calcite},              // Calcite
    {Amethyst,         Amethyst,         Amethyst},             // Amethyst
    {Icicle,           Icicle,           Icicle},               // Icicle
    {GlowLichen,       GlowLichen,       GlowLichen},           // GlowLichen
    {WhisperMossTop,   DeepslateTop,     WhisperMossSide},      // WhisperMoss
    {EarTop,           DeepslateTop,     EarSide},              // Ear
    {ScreamerTop,      DeepslateTop,     ScreamerSide},         // Screamer
    {Eyeblossom,       Eyeblossom,       Eyeblossom},           // Eyeblossom
    {LogTop,           LogTop,           HeartSide},            // Heart
    {SoulSand,         SoulSand,         SoulSand},             // SoulSand
    {SoulFlame,        SoulFlame,        SoulFlame},            // SoulFlame
    {GlowCluster,      GlowCluster,      GlowCluster},          // GlowCluster
    {Lava,             Lava,             Lava},                 // LavaSea
    {Obsidian,         Obsidian,         Obsidian},             // Obsidian
    {CryingObsidian,   CryingObsidian,   CryingObsidian},       // CryingObsidian
    {PurpleBrick,      PurpleBrick,      PurpleBrick},          // PurpleBrick
    {LightRod,         LightRod,         LightRod},             // LightRod
    {Gateway,          Gateway,          Gateway},              // Gateway
    {IronBars,         IronBars,         IronBars},             // IronBars
};

}

Tile Of(Block b, int face)
{
    // A value past the end of the table would read outside it, so it looks like stone instead.
    if (static_cast<int>(b) >= Blocks::Count)
        return Stone;
    const Faces& faces = Tiles[static_cast<int>(b)];
    // Faces 0, 1, 4 and 5 share the Side tile: a Furnace shows FurnaceFront on all four.
    return face == Top ? faces.Top : face == Bottom ? faces.Bottom : faces.Side;
}

bool Glows(Block b, int face)
{
    switch (b)
    {
    case Block::CrystalOre:
    case Block::Spawner:
    case Block::Lava:
    case Block::Amethyst:
    case Block::SoulFlame:
    case Block::GlowCluster:
    case Block::LavaSea:
    case Block::CryingObsidian: return true;
    case Block::TntLit:
    case Block::WhisperMoss: return face == Top;
    case Block::FurnaceLit:
    case Block::JackOLantern:
    case Block::Heart: return face != Top && face != Bottom;
    default: return false;
    }
}

bool Glows(Block b)
{
    // Two faces speak for all six, because no block shines at the bottom alone and the four sides
    // agree. FurnaceLit fails for Top but passes for 0. A case that singled out the bottom or one
    // side would need another call here.
    return Glows(b, Top) || Glows(b, 0);
}

bool CanSleep(Block b)
{
    return b == Block::CrystalOre || b == Block::Spawner || b == Block::Heart;
}

// Meant for blocks that pass CanSleep: any other falls through to the last line and gets
// CrystalDormant.
Tile Asleep(Block b, int face)
{
    if (b == Block::Spawner)
        return SpawnerDormant;
    // The ends keep the LogTop they have awake; only the four sides change.
    if (b == Block::Heart)
        return face == Top || face == Bottom ? LogTop : HeartDormant;
    return CrystalDormant;
}

}
