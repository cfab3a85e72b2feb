#pragma once

#include <span>

#include "engine/graphics/Texture.h"
#include "games/gloamforge/blocks/atlas/Palette.h"
#include "games/gloamforge/blocks/atlas/Patterns.h"

// What the pictures on creatures are painted with: the means of the blocks' own, and a few more.
namespace Zuvo::Games::Gloamforge
{

/// The colour of one pixel of a tile. x runs from the left, y from the bottom, both 0..15.
using SkinPainter = Color (*)(int x, int y);

struct SkinTile
{
    int Tile;
    SkinPainter Paint;
};

/// How many tiles a skin has side by side and above each other, the first at the lower left.
struct SkinGrid
{
    int Columns, Rows;

    Int2 CornerOf(int tile) const { return Int2(tile % Columns, tile / Columns) * TilePixels; }
    Vec2 Size() const { return Vec2(Columns, Rows) * static_cast<float>(TilePixels); }
};

/// Tiles that nobody paints stay clear.
Picture PaintSkin(const SkinGrid& grid, std::span<const SkinTile> tiles);
/// Its pixels stay sharp, however near one looks.
std::shared_ptr<Texture> MakeSkin(const char* name, const SkinGrid& grid, std::span<const SkinTile> tiles);

/// Clouded toward a darker and a lighter shade, with a few specks of both.
Color Mottle(int x, int y, int seed, const Color& base, const Color& dark, const Color& light);
/// 1 in the middle, 0 from the rim outward.
float Ellipse(int x, int y, float centerX, float centerY, float radiusX, float radiusY);
constexpr bool In(int v, int first, int last) { return v >= first && v <= last; }
constexpr bool OnBorder(int x, int y) { return x == 0 || x == 15 || y == 0 || y == 15; }

}
