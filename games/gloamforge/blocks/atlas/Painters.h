#pragma once

#include "games/gloamforge/blocks/atlas/Inks.h"
#include "games/gloamforge/blocks/atlas/Palette.h"
#include "games/gloamforge/blocks/atlas/Patterns.h"

/// Every painter answers with the colour of one pixel of a block's face.
namespace Zuvo::Games::Gloamforge::Painters
{

/// x runs from the left, y from the bottom, both 0..15.
struct Pixel
{
    const Palette& Land;
    int X, Y;
    float Noise;    ///< 0..1

    /// The usual unevenness: a share of the pixels turns dark, as many turn light, the others a little of either.
    Color Vary(const Color& base, float share, const Color& dark, const Color& light, int seed) const;
    /// The same with the base's own shades.
    Color Vary(const Color& base, float share, float dark, float light, int seed) const
    {
        return Vary(base, share, base * dark, base * light, seed);
    }
    /// Leans a little toward dark or light.
    Color Grain(const Color& base, const Color& dark, const Color& light, float strength) const;

    bool OnBorder() const { return X == 0 || X == 15 || Y == 0 || Y == 15; }
    Vec2 FromCenter() const { return {static_cast<float>(X) - 7.5f, static_cast<float>(Y) - 7.5f}; }
    float ToCenter() const { return glm::length(FromCenter()); }
};

/// Courses of bricks, 8 pixels long and 4 high, every other one shifted by half a brick.
struct BrickPlace
{
    int Line;      ///< 0..3 within the course, the joint first
    int Along;     ///< 0..7 within the brick, the joint first
    int Index;

    explicit BrickPlace(const Pixel& at)
    {
        const int row = at.Y / 4, column = (at.X + 4 * (row % 2)) % 16;
        Line = at.Y % 4;
        Along = column % 8;
        Index = column / 8 + 2 * row;
    }
    bool IsJoint() const { return Line == 0 || Along == 0; }
};

// Ground.cpp: what every land has
Color GrassTop(const Pixel& at);
Color GrassSide(const Pixel& at);
Color Dirt(const Pixel& at);
Color Stone(const Pixel& at);
Color LogSide(const Pixel& at);
Color LogTop(const Pixel& at);
Color Leaves(const Pixel& at);
Color Planks(const Pixel& at);
Color CoalOre(const Pixel& at);
Color IronOre(const Pixel& at);
Color DiamondOre(const Pixel& at);
Color CrystalOre(const Pixel& at);
Color CrystalDormant(const Pixel& at);
Color Bedrock(const Pixel& at);

// Crafted.cpp: what players make of it
Color BeaconSide(const Pixel& at);
Color BeaconTop(const Pixel& at);
Color Laid(const Pixel& at);
Color MossyCobble(const Pixel& at);
Color TableTop(const Pixel& at);
Color TableSide(const Pixel& at);
Color Furnace(const Pixel& at);
Color FurnaceLit(const Pixel& at);
Color FurnaceTop(const Pixel& at);
Color Wool(const Pixel& at);
Color BedBlanket(const Pixel& at);

// Night.cpp: cages, chests, pumpkins, explosives
Color Cage(const Pixel& at);
Color CageAsleep(const Pixel& at);
Color ChestSide(const Pixel& at, bool open);
Color ChestLid(const Pixel& at, bool open);
Color PumpkinRind(const Pixel& at);
Color PumpkinCap(const Pixel& at, bool top);
Color PumpkinFace(const Pixel& at, bool lit);
Color TntSide(const Pixel& at);
Color TntEnd(const Pixel& at);
Color TntFuse(const Pixel& at);
Color TntBurning(const Pixel& at);

// Deep.cpp: stone far below
Color DeepslateSide(const Pixel& at);
Color DeepslateTop(const Pixel& at);
Color Calcite(const Pixel& at);
Color BoneBlock(const Pixel& at);
Color Amethyst(const Pixel& at);
Color IcicleStone(const Pixel& at);
Color HeartBark(const Pixel& at);
Color HeartAsleep(const Pixel& at);

// DeepLife.cpp: what lives down there
Color WhisperTop(const Pixel& at);
Color WhisperSide(const Pixel& at);
Color EarSide(const Pixel& at);
Color EarTop(const Pixel& at);
Color ScreamerSide(const Pixel& at);
Color ScreamerTop(const Pixel& at);
Color Lichen(const Pixel& at);
Color Blossom(const Pixel& at);
Color BlossomEye(const Pixel& at);

// Ember.cpp: the ember realm's ground in place of the usual one, and what only it has
Color Netherrack(const Pixel& at);
Color SoulSoil(const Pixel& at);
Color Blackstone(const Pixel& at);
Color EmberBrick(const Pixel& at);
Color CrackedEmberBrick(const Pixel& at);
Color FungusStem(const Pixel& at);
Color FungusEnd(const Pixel& at);
Color Wart(const Pixel& at);
Color NyliumTop(const Pixel& at);
Color Lava(const Pixel& at);
Color SoulSand(const Pixel& at);
Color SoulFlame(const Pixel& at);
Color GlowCluster(const Pixel& at);
Color Obsidian(const Pixel& at);
Color CryingObsidian(const Pixel& at);

// Isles.cpp: the same for the far isles
Color Moonstone(const Pixel& at);
Color MoonBrick(const Pixel& at);
Color CrackedMoonBrick(const Pixel& at);
Color CrustTop(const Pixel& at);
Color EchoStalk(const Pixel& at);
Color EchoEnd(const Pixel& at);
Color EchoBloom(const Pixel& at);
Color GateStone(const Pixel& at);
Color PurpleBrick(const Pixel& at);
Color LightRod(const Pixel& at);
Color IronBars(const Pixel& at);
/// Stars in a void that swirls, repeating every `span` pixels.
Color Gate(int x, int y, int span);

}
