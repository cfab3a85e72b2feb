#pragma once

#include <algorithm>
#include <iterator>
#include <string_view>

#include "games/gloamforge/logic/rules/Item.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// What fills a cell. The numbers are what grids hold, what travels and what gets meshed.
enum class Block : uint8_t
{
    Air, Grass, Dirt, Stone, Log, Leaves, Planks, CoalOre, CrystalOre, Torch,                             //  0
    Bedrock, Beacon, Cobblestone, IronOre, DiamondOre, CraftingTable, Furnace, FurnaceLit, Bed, Wool,     // 10
    MossyCobblestone, Spawner, Chest, ChestEmpty, Pumpkin, CarvedPumpkin, JackOLantern, Tnt, TntLit,      // 20
    Deepslate, Lava, Calcite, Amethyst, Icicle, GlowLichen, WhisperMoss, Ear, Screamer, Eyeblossom,       // 29
    Heart, SoulSand, SoulFlame, GlowCluster, LavaSea, Obsidian, CryingObsidian, PurpleBrick, LightRod,    // 39
    Gateway, IronBars,                                                                                    // 48
};

/// What is true of every block of a kind. Answers for bytes that name no block are those of an inert solid.
namespace Blocks
{

inline constexpr int Count = 50;

/// Everything the game knows of a kind.
struct Rules
{
    std::string_view Name;    ///< as in `Block`: for logs and the names of models
    bool Solid;               ///< Bodies collide with it and stand on it.
    bool Opaque;              ///< Sight and light end at it, and it hides its neighbours' faces.
    bool Breakable;
    float Hardness;         ///< Minerals only: a factor on what the pickaxe needs for stone.
    float HandSeconds;      ///< To break anything else without a pickaxe ...
    float ToolSeconds;      ///< ... and with any.
    ToolTier MinTier;       ///< The least pickaxe that breaks it ...
    ToolTier DropTier;      ///< ... and that gets its drop.
    Item Yields;
    float LightRadius;      ///< cells
    float GlowRadius;       ///< A faint shine that keeps no creature away.
};

namespace Table
{

inline constexpr bool Yes = true, No = false;
inline constexpr ToolTier Hand = ToolTier::Hand, Wood = ToolTier::Wood, Rock = ToolTier::Stone, Iron = ToolTier::Iron,
                          Diamond = ToolTier::Diamond;

inline constexpr Rules All[] = {
    // Name, solid, opaque, breakable, hardness, seconds by hand and tool, tiers to break and to get the drop, drop, light, glow
    {"Air",              No,  No,  No,  0,     0,     0,     Hand,    Hand,    Item::None,          0,    0},
    {"Grass",            Yes, Yes, Yes, 0,     0.45f, 0.35f, Hand,    Hand,    Item::Dirt,          0,    0},
    {"Dirt",             Yes, Yes, Yes, 0,     0.45f, 0.35f, Hand,    Hand,    Item::Dirt,          0,    0},
    {"Stone",            Yes, Yes, Yes, 1.0f,  0,     0,     Hand,    Wood,    Item::Stone,         0,    0},
    {"Log",              Yes, Yes, Yes, 0,     1.1f,  0.8f,  Hand,    Hand,    Item::Log,           0,    0},
    {"Leaves",           Yes, Yes, Yes, 0,     0.2f,  0.2f,  Hand,    Hand,    Item::None,          0,    0},
    {"Planks",           Yes, Yes, Yes, 0,     0.8f,  0.6f,  Hand,    Hand,    Item::Planks,        0,    0},
    {"CoalOre",          Yes, Yes, Yes, 1.3f,  0,     0,     Wood,    Wood,    Item::Coal,          0,    0},
    {"CrystalOre",       Yes, Yes, Yes, 1.6f,  0,     0,     Wood,    Wood,    Item::Crystal,       0,    0},
    {"Torch",            No,  No,  Yes, 0,     0.05f, 0.05f, Hand,    Hand,    Item::Torch,         6.0f, 0},
    {"Bedrock",          Yes, Yes, No,  0,     0,     0,     Hand,    Hand,    Item::None,          0,    0},
    {"Beacon",           Yes, Yes, No,  0,     0,     0,     Hand,    Hand,    Item::None,          7.0f, 0},
    {"Cobblestone",      Yes, Yes, Yes, 1.1f,  0,     0,     Hand,    Wood,    Item::Stone,         0,    0},
    {"IronOre",          Yes, Yes, Yes, 1.5f,  0,     0,     Rock,    Rock,    Item::IronOre,       0,    0},
    {"DiamondOre",       Yes, Yes, Yes, 1.9f,  0,     0,     Iron,    Iron,    Item::Diamond,       0,    0},
    {"CraftingTable",    Yes, Yes, Yes, 0,     0.9f,  0.7f,  Hand,    Hand,    Item::CraftingTable, 0,    0},
    {"Furnace",          Yes, Yes, Yes, 1.2f,  0,     0,     Wood,    Wood,    Item::Furnace,       0,    0},
    {"FurnaceLit",       Yes, Yes, Yes, 1.2f,  0,     0,     Wood,    Wood,    Item::Furnace,       3.5f, 0},
    {"Bed",              No,  No,  Yes, 0,     0.2f,  0.2f,  Hand,    Hand,    Item::Bed,           0,    0},
    {"Wool",             Yes, Yes, Yes, 0,     0.45f, 0.45f, Hand,    Hand,    Item::Wool,          0,    0},
    {"MossyCobblestone", Yes, Yes, Yes, 1.1f,  0,     0,     Hand,    Wood,    Item::Stone,         0,    0},
    {"Spawner",          Yes, Yes, Yes, 2.5f,  0,     0,     Wood,    Wood,    Item::None,          0,    0},
    {"Chest",            Yes, Yes, Yes, 0,     0.9f,  0.7f,  Hand,    Hand,    Item::None,          0,    0},
    {"ChestEmpty",       Yes, Yes, Yes, 0,     0.9f,  0.7f,  Hand,    Hand,    Item::None,          0,    0},
    {"Pumpkin",          Yes, Yes, Yes, 0,     0.6f,  0.5f,  Hand,    Hand,    Item::Pumpkin,       0,    0},
    {"CarvedPumpkin",    Yes, Yes, Yes, 0,     0.6f,  0.5f,  Hand,    Hand,    Item::CarvedPumpkin, 0,    0},
    {"JackOLantern",     Yes, Yes, Yes, 0,     0.6f,  0.5f,  Hand,    Hand,    Item::JackOLantern,  6.0f, 0},
    {"Tnt",              Yes, Yes, Yes, 0,     0.05f, 0.05f, Hand,    Hand,    Item::Tnt,           0,    0},
    {"TntLit",           Yes, Yes, No,  0,     0,     0,     Hand,    Hand,    Item::None,          2.0f, 0},
    {"Deepslate",        Yes, Yes, Yes, 1.5f,  0,     0,     Hand,    Wood,    Item::Stone,         0,    0},
    {"Lava",             No,  No,  No,  0,     0,     0,     Hand,    Hand,    Item::None,          5.0f, 0},
    {"Calcite",          Yes, Yes, Yes, 0.9f,  0,     0,     Hand,    Wood,    Item::Stone,         0,    0},
    {"Amethyst",         Yes, Yes, Yes, 1.2f,  0,     0,     Hand,    Hand,    Item::None,          0,    0},
    {"Icicle",           No,  No,  Yes, 0,     0.1f,  0.1f,  Hand,    Hand,    Item::None,          0,    0},
    {"GlowLichen",       No,  No,  Yes, 0,     0.1f,  0.1f,  Hand,    Hand,    Item::None,          0,    2.0f},
    {"WhisperMoss",      Yes, Yes, Yes, 0,     0.4f,  0.3f,  Hand,    Hand,    Item::None,          0,    0},
    {"Ear",              Yes, Yes, Yes, 0,     0.7f,  0.5f,  Hand,    Hand,    Item::None,          0,    0},
    {"Screamer",         Yes, Yes, Yes, 0,     0.7f,  0.5f,  Hand,    Hand,    Item::None,          0,    0},
    {"Eyeblossom",       No,  No,  Yes, 0,     0.1f,  0.1f,  Hand,    Hand,    Item::None,          0,    0},
    {"Heart",            Yes, Yes, Yes, 2.0f,  0,     0,     Wood,    Wood,    Item::None,          0,    0},
    {"SoulSand",         Yes, Yes, Yes, 0,     0.5f,  0.4f,  Hand,    Hand,    Item::SoulSand,      0,    0},
    {"SoulFlame",        No,  No,  Yes, 0,     0.05f, 0.05f, Hand,    Hand,    Item::None,          3.5f, 0},
    {"GlowCluster",      Yes, Yes, Yes, 0,     0.3f,  0.3f,  Hand,    Hand,    Item::GlowCluster,   4.5f, 0},
    {"LavaSea",          No,  No,  No,  0,     0,     0,     Hand,    Hand,    Item::None,          0,    0},
    {"Obsidian",         Yes, Yes, Yes, 10.0f, 0,     0,     Diamond, Diamond, Item::Obsidian,      0,    0},
    {"CryingObsidian",   Yes, Yes, Yes, 10.0f, 0,     0,     Diamond, Diamond, Item::Obsidian,      0,    1.5f},
    {"PurpleBrick",      Yes, Yes, Yes, 1.2f,  0,     0,     Hand,    Wood,    Item::PurpleBrick,   0,    0},
    {"LightRod",         No,  No,  Yes, 0,     0.1f,  0.1f,  Hand,    Hand,    Item::LightRod,      4.5f, 0},
    {"Gateway",          No,  No,  No,  0,     0,     0,     Hand,    Hand,    Item::None,          0,    2.5f},
    {"IronBars",         Yes, No,  Yes, 1.5f,  0,     0,     Rock,    Rock,    Item::None,          0,    0},
};
static_assert(std::size(All) == Count);

/// A byte that names no block: an inert solid.
inline constexpr Rules Unknown{"", Yes, Yes, Yes, 0, 0, 0, Hand, Hand, Item::None, 0, 0};

/// One bit a kind, so that the hottest questions cost a shift.
template <typename Test>
constexpr uint64_t Mask(Test test)
{
    uint64_t mask = 0;
    for (int i = 0; i < 64; ++i)
        mask |= uint64_t(test(i < Count ? All[i] : Unknown)) << i;
    return mask;
}
inline constexpr uint64_t Solid = Mask([](const Rules& r) { return r.Solid; });
inline constexpr uint64_t Opaque = Mask([](const Rules& r) { return r.Opaque; });

}

constexpr const Rules& Of(Block b) { return static_cast<int>(b) < Count ? Table::All[static_cast<int>(b)] : Table::Unknown; }
constexpr std::string_view Name(Block b) { return Of(b).Name; }

constexpr bool IsSolid(Block b) { return Table::Solid >> std::min(static_cast<int>(b), 63) & 1; }
constexpr bool IsOpaque(Block b) { return Table::Opaque >> std::min(static_cast<int>(b), 63) & 1; }
constexpr bool IsBreakable(Block b) { return Of(b).Breakable; }
constexpr ToolTier MinTier(Block b) { return Of(b).MinTier; }
constexpr ToolTier DropTier(Block b) { return Of(b).DropTier; }
constexpr float Hardness(Block b) { return Of(b).Hardness; }
constexpr float LightRadius(Block b) { return Of(b).LightRadius; }
constexpr float GlowRadius(Block b) { return Of(b).GlowRadius; }

/// How long a player with this pickaxe mines.
float BreakSeconds(Block b, ToolTier pickaxe);
/// What breaking it with this pickaxe yields.
constexpr Item Drop(Block b, ToolTier pickaxe) { return pickaxe < DropTier(b) ? Item::None : Of(b).Yields; }
/// What placing an item puts down; `Air` for an item that can't be placed.
Block PlacedAs(Item i);

constexpr bool IsLava(Block b) { return b == Block::Lava || b == Block::LavaSea; }
constexpr bool IsInteractive(Block b) { return b == Block::Chest || b == Block::Tnt; }
/// Whether the night's torch scale shortens its light.
constexpr bool Dims(Block b) { return b == Block::Torch; }
/// Has a shape of its own instead of a cube.
bool IsModel(Block b);
/// Is placed, and stays, only on a solid block.
bool NeedsFloor(Block b);
bool ResistsBlast(Block b);

}

}
