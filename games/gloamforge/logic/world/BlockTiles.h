#pragma once

#include <cstdint>

#include "games/gloamforge/logic/world/Block.h"

/// Which picture of the block atlas each face shows. Faces are numbered 0 to 5: east, west, top, bottom, north, south.
namespace Zuvo::Games::Gloamforge::Logic::BlockTiles
{

inline constexpr int PerRow = 16;    ///< Tile k lies in column k mod 16 of row k / 16.
inline constexpr int Top = 2, Bottom = 3;

enum Tile : uint8_t
{
    GrassTop, GrassSide, Dirt, Stone, LogSide, LogTop, Leaves, Planks, CoalOre, CrystalOre,                            //  0
    Bedrock, BeaconSide, BeaconTop, CrystalDormant, Cobblestone, IronOre, DiamondOre, CraftingTableTop,                // 10
    CraftingTableSide, FurnaceFront, FurnaceTop, FurnaceLitFront, Wool, BedBlanket, MossyCobblestone, Spawner,         // 18
    SpawnerDormant, ChestFront, ChestTop, ChestOpenFront, ChestOpenTop, PumpkinSide, PumpkinTop, PumpkinBottom,        // 26
    CarvedPumpkinFace, JackOLanternFace, TntSide, TntTop, TntBottom, TntLitTop, DeepslateSide, DeepslateTop, Lava,     // 34
    Calcite, Amethyst, WhisperMossTop, WhisperMossSide, EarSide, EarTop, ScreamerSide, ScreamerTop, HeartSide,         // 43
    HeartDormant, Icicle, GlowLichen, Eyeblossom, EyeblossomEye, SoulSand, SoulFlame, GlowCluster, Obsidian,           // 52
    CryingObsidian, PurpleBrick, LightRod, Gateway, IronBars,                                                          // 61
    Used,                                                                                                              // 66
};

Tile Of(Block b, int face);

/// Whether a face, or any of them, shines in the dark.
bool Glows(Block b, int face);
bool Glows(Block b);

/// Some blocks sleep by day, and look it.
bool CanSleep(Block b);
Tile Asleep(Block b, int face);

}
