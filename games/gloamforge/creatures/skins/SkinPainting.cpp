#include "games/gloamforge/creatures/skins/SkinPainting.h"

namespace Zuvo::Games::Gloamforge
{

Picture PaintSkin(const SkinGrid& grid, std::span<const SkinTile> tiles)
{
    Picture picture(grid.Columns * TilePixels, grid.Rows * TilePixels);
    for (const auto& [tile, paint] : tiles)
        for (int y = 0; y < TilePixels; ++y)
            for (int x = 0; x < TilePixels; ++x)
                picture.At(grid.CornerOf(tile).x + x, grid.CornerOf(tile).y + y) = paint(x, y);
    return picture;
}

std::shared_ptr<Texture> MakeSkin(const char* name, const SkinGrid& grid, std::span<const SkinTile> tiles)
{
    return MakeTexture(name, PaintSkin(grid, tiles), {.Filter = TextureFilter::Point, .Wrap = TextureWrap::Clamp});
}

Color Mottle(int x, int y, int seed, const Color& base, const Color& dark, const Color& light)
{
    const float speck = Hash(13 * x + seed, 7 * y + 3 * seed);
    if (speck > 0.92f || speck < 0.08f)
        return speck > 0.5f ? light : dark;
    const float cloud = Clouds(x, y, 4, seed) - 0.5f;
    return Lerp(base, cloud > 0.0f ? light : dark, std::abs(cloud) * 0.9f);
}

float Ellipse(int x, int y, float centerX, float centerY, float radiusX, float radiusY)
{
    const Vec2 at = (Vec2(x, y) + 0.5f - Vec2(centerX, centerY)) / Vec2(radiusX, radiusY);
    return Clamp01(1.0f - glm::dot(at, at));
}

}
