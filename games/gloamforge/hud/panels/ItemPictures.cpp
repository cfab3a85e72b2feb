/*
 * Makes the textures for item icons on demand and keeps them for each item. Of picks between a
 * flat sprite and a block drawn as a cube. For a cube, every pixel is traced back through SpotAt
 * to a face and a place on it, and the colour is read from the block atlas, which is built once at
 * the first cube and reused.
 */
#include "games/gloamforge/hud/panels/ItemPictures.h"

#include "games/gloamforge/blocks/atlas/BlockAtlas.h"
#include "games/gloamforge/logic/world/BlockTiles.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

constexpr int Side = 64;
constexpr float Half = 28.0f, Tilt = 14.0f, Tall = 32.0f, Top = 62.0f;    // of the cube, in pixels

/// Which face a pixel of the picture shows, and where on it (0..1).
struct Spot
{
    int Face;
    float U, V, Light;
};

// Looks from above at a corner, with y pointing up. On the top face (32, 48) gives aside 0 and
// down 1, so u and v are 0.5, its middle. Pixels off the cube give nothing.
std::optional<Spot> SpotAt(float x, float y)
{
    constexpr int West = 1, South = 5;
    const auto isOn = [](float u, float v) { return u >= 0.0f && u < 1.0f && v >= 0.0f && v < 1.0f; };
    const float aside = (x - Side / 2.0f) / Half, down = (Top - y) / Tilt;
    const float u = (down + aside) / 2.0f, v = (down - aside) / 2.0f;
    if (isOn(u, v))
        return Spot{BlockTiles::Top, u, v, 1.0f};
    // along runs from 0 at the outer edge to 1 at the middle one, and height from 1 down to 0. At
    // (18, 25), along is 0.5 and height 1 - 16/32 = 0.5.
    const float along = aside < 0.0f ? aside + 1.0f : 1.0f - aside, height = 1.0f - (down - 1.0f - along) * Tilt / Tall;
    if (!isOn(along, height))
        return {};
    return aside < 0.0f ? Spot{South, along, height, 0.8f} : Spot{West, 1.0f - along, height, 0.6f};
}

}

Picture ItemPictures::Cube(Item item)
{
    if (_atlas.IsEmpty())
        _atlas = BlockAtlas::Pixels(_biome);
    const Block block = Blocks::PlacedAs(item);
    Picture picture(Side, Side);
    for (int y = 0; y < Side; ++y)
        for (int x = 0; x < Side; ++x)
            if (const auto spot = SpotAt(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f))
            {
                // A face has 16 steps each way, so 0.5 falls on step 8.
                const Vec2 at = BlockAtlas::TileUv(BlockTiles::Of(block, spot->Face), std::floor(spot->U * 16.0f), std::floor(spot->V * 16.0f)) *
                                static_cast<float>(BlockAtlas::Size);
                const Color color = _atlas.At(RoundToInt(at.x), RoundToInt(at.y)).ToColor() * spot->Light;
                picture.At(x, y) = color.WithAlpha(1.0f);
            }
    return picture;
}

const std::shared_ptr<Texture>& ItemPictures::Of(Item item)
{
    // A map's entries stay in place as others are added, so the returned reference remains valid.
    std::shared_ptr<Texture>& made = _made[item];
    if (!made)
        made = ItemSprites::Has(item) ? MakeTexture("gloamforge-item", ItemSprites::Draw(item, BlockAtlas::ColorOfItem(item, _biome)),
                                                    {.Filter = TextureFilter::Point, .Wrap = TextureWrap::Clamp})
                                      : MakeTexture("gloamforge-item", Cube(item), {.Wrap = TextureWrap::Clamp});
    return made;
}

}
