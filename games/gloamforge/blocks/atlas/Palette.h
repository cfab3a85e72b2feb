#pragma once

#include "base/Color.h"
#include "games/gloamforge/logic/rules/Biomes.h"

namespace Zuvo::Games::Gloamforge
{

/// 0x4F8A3C_rgb
consteval Color operator""_rgb(unsigned long long rgb)
{
    return Color::Hex(static_cast<uint32_t>(rgb));
}

/// What the ground of a land is made of.
enum class StoneLook : uint8_t { Rock, Netherrack, SoulSoil, Blackstone, Moonstone };

/// What a land's blocks have of their own, besides colours.
enum class Look : uint32_t
{
    Plain = 0,
    Snow = 1 << 0,
    AllSand = 1 << 1,    ///< no soil below the grass
    Bands = 1 << 2,      ///< soil in layers
    Cactus = 1 << 3,
    BirchMarks = 1 << 4,
    Stem = 1 << 5,       ///< trees are mushrooms ...
    Caps = 1 << 6,       ///< ... with spotted caps
    Embers = 1 << 7,     ///< glow in the ground
    Specks = 1 << 8,     ///< flowers, dust
    PaleMoss = 1 << 9,
    EmberDeep = 1 << 10,
    Nylium = 1 << 11,    ///< ground that fungus grows on
    Fungus = 1 << 12,    ///< trees are huge fungi ...
    Living = 1 << 13,    ///< ... that glow in places
    FarIsles = 1 << 14,
    Cracked = 1 << 15,
};
constexpr Look operator|(Look a, Look b)
{
    return static_cast<Look>(static_cast<uint32_t>(a) | static_cast<uint32_t>(b));
}

/// The colours that a land's blocks are painted with.
struct Palette
{
    Color Grass, GrassDark, GrassLight;
    Color Dirt, DirtDark, DirtLight;
    Color Stone, StoneDark, StoneLight;
    Color Log, LogGroove, LogRing, LogCore;
    Color Leaves, LeavesDark, LeavesLight, LeavesHole;
    Color Planks, PlanksSeam;
    Color SpeckColor;
    Color Drip, DripDark, DripLight;    ///< icicles
    Color Fleck;                        ///< in moonstone
    StoneLook Rock;
    Look Looks;

    constexpr bool Has(Look look) const { return (static_cast<uint32_t>(Looks) & static_cast<uint32_t>(look)) != 0; }
};

/// Unknown lands look like the meadow.
const Palette& PaletteOf(Logic::Biome biome);

}
