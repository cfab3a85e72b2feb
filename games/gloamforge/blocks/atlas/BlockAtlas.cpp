/*
 * Paints the block pictures in code and uploads them as textures. Pixels runs the painter of each
 * table row over its tile, with the colours of one biome, and TextureFor keeps the result for each
 * biome. Lava and gateways also have small textures of their own that repeat, which a tile within
 * the atlas can't do. TileUv uses the same layout as Pixels, so the two must change together.
 */
#include "games/gloamforge/blocks/atlas/BlockAtlas.h"

#include <map>

#include "games/gloamforge/blocks/atlas/Painters.h"
#include "games/gloamforge/logic/world/BlockTiles.h"

namespace Zuvo::Games::Gloamforge::BlockAtlas
{

namespace
{

using Painters::Pixel;
using Logic::BlockTiles::Tile;

// A plain function pointer keeps the table constexpr. Painters that take more than the pixel are
// wrapped in lambdas without captures, which convert to such a pointer.
struct TilePainter
{
    Tile Where;
    Color (*Paint)(const Pixel&);
};
// The order of the rows doesn't matter, since each names its own tile. A new tile needs a row
// here.
constexpr TilePainter Tiles[] = {
    {Tile::GrassTop, Painters::GrassTop},
    {Tile::GrassSide, Painters::GrassSide},
    {Tile::Dirt, Painters::Dirt},
    {Tile::Stone, Painters::Stone},
    {Tile::LogSide, Painters::LogSide},
    {Tile::LogTop, Painters::LogTop},
    {Tile::Leaves, Painters::Leaves},
    {Tile::Planks, Painters::Planks},
    {Tile::CoalOre, Painters::CoalOre},
    {Tile::CrystalOre, Painters::CrystalOre},
    {Tile::Bedrock, Painters::Bedrock},
    {Tile::BeaconSide, Painters::BeaconSide},
    {Tile::BeaconTop, Painters::BeaconTop},
    {Tile::CrystalDormant, Painters::CrystalDormant},
    {Tile::Cobblestone, Painters::Laid},
    {Tile::IronOre, Painters::IronOre},
    {Tile::DiamondOre, Painters::DiamondOre},
    {Tile::CraftingTableTop, Painters::TableTop},
    {Tile::CraftingTableSide, Painters::TableSide},
    {Tile::FurnaceFront, Painters::Furnace},
    {Tile::FurnaceTop, Painters::FurnaceTop},
    {Tile::FurnaceLitFront, Painters::FurnaceLit},
    {Tile::Wool, Painters::Wool},
    {Tile::BedBlanket, Painters::BedBlanket},
    {Tile::MossyCobblestone, Painters::MossyCobble},
    {Tile::Spawner, Painters::Cage},
    {Tile::SpawnerDormant, Painters::CageAsleep},
    {Tile::ChestFront, [](const Pixel& at) { return Painters::ChestSide(at, false); }},
    {Tile::ChestTop, [](const Pixel& at) { return Painters::ChestLid(at, false); }},
    {Tile::ChestOpenFront, [](const Pixel& at) { return Painters::ChestSide(at, true); }},
    {Tile::ChestOpenTop, [](const Pixel& at) { return Painters::ChestLid(at, true); }},
    {Tile::PumpkinSide, Painters::PumpkinRind},
    {Tile::PumpkinTop, [](const Pixel& at) { return Painters::PumpkinCap(at, true); }},
    {Tile::PumpkinBottom, [](const Pixel& at) { return Painters::PumpkinCap(at, false); }},
    {Tile::CarvedPumpkinFace, [](const Pixel& at) { return Painters::PumpkinFace(at, false); }},
    {Tile::JackOLanternFace, [](const Pixel& at) { return Painters::PumpkinFace(at, true); }},
    {Tile::TntSide, Painters::TntSide},
    {Tile::TntTop, Painters::TntFuse},
    {Tile::TntBottom, Painters::TntEnd},
    {Tile::TntLitTop, Painters::TntBurning},
    {Tile::DeepslateSide, Painters::DeepslateSide},
    {Tile::DeepslateTop, Painters::DeepslateTop},
    {Tile::Lava, Painters::Lava},
    {Tile::Calcite, Painters::Calcite},
    {Tile::Amethyst, Painters::Amethyst},
    {Tile::WhisperMossTop, Painters::WhisperTop},
    {Tile::WhisperMossSide, Painters::WhisperSide},
    {Tile::EarSide, Painters::EarSide},
    {Tile::EarTop, Painters::EarTop},
    {Tile::ScreamerSide, Painters::ScreamerSide},
    {Tile::ScreamerTop, Painters::ScreamerTop},
    {Tile::HeartSide, Painters::HeartBark},
    {Tile::HeartDormant, Painters::HeartAsleep},
    {Tile::Icicle, Painters::IcicleStone},
    {Tile::GlowLichen, Painters::Lichen},
    {Tile::Eyeblossom, Painters::Blossom},
    {Tile::EyeblossomEye, Painters::BlossomEye},
    {Tile::SoulSand, Painters::SoulSand},
    {Tile::SoulFlame, Painters::SoulFlame},
    {Tile::GlowCluster, Painters::GlowCluster},
    {Tile::Obsidian, Painters::Obsidian},
    {Tile::CryingObsidian, Painters::CryingObsidian},
    {Tile::PurpleBrick, Painters::PurpleBrick},
    {Tile::LightRod, Painters::LightRod},
    {Tile::Gateway, [](const Pixel& at) { return Painters::Gate(at.X, at.Y, TilePixels); }},
    {Tile::IronBars, Painters::IronBars},
};
// Catches a tile added without a painter, but not one that is listed twice while another is left
// out.
static_assert(std::size(Tiles) == Tile::Used);

/// Blocks are opaque, whatever shading did to the alpha.
Color32 Opaque(const Color& color)
{
    return color.WithAlpha(1.0f);
}

std::shared_ptr<Texture> Upload(const char* name, Picture picture, TextureWrap wrap)
{
    // Point filtering keeps the pixels sharp and doesn't blend a tile with its neighbours in the
    // atlas.
    return MakeTexture(name, std::move(picture), {.Filter = TextureFilter::Point, .Wrap = wrap});
}

// Calls the painter with plain pixel coordinates, starting at 0, and wraps the picture so that
// texture coordinates beyond 1 start over.
template <typename Paint>
std::shared_ptr<Texture> Repeating(const char* name, int size, const Paint& paint)
{
    Picture picture(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x)
            picture.At(x, y) = Opaque(paint(x, y));
    return Upload(name, std::move(picture), TextureWrap::Repeat);
}

}

Picture Pixels(Logic::Biome biome)
{
    const Palette& land = PaletteOf(biome);
    // The background shows wherever no row paints, which makes a block with a wrong tile number
    // easy to spot.
    Picture atlas(Size, Size, Color32(255, 0, 255));
    for (const auto& [tile, paint] : Tiles)
    {
        // Tile 18 is the third of the second row: 18 % 16 = 2 gives left 32, and 18 / 16 = 1 gives
        // low 16.
        const int left = tile % Logic::BlockTiles::PerRow * TilePixels, low = tile / Logic::BlockTiles::PerRow * TilePixels;
        for (int y = 0; y < TilePixels; ++y)
            for (int x = 0; x < TilePixels; ++x)
                atlas.At(left + x, low + y) = Opaque(paint({land, x, y, Hash(x + 31 * tile, y + 17 * tile)}));
    }
    return atlas;
}

const std::shared_ptr<Texture>& TextureFor(Logic::Biome biome)
{
    static std::map<Logic::Biome, std::shared_ptr<Texture>> textures;
    // The lookup inserts an empty pointer for a new biome, which is then filled in place. A map
    // doesn't move its entries, so references returned earlier stay valid when other biomes are
    // added.
    std::shared_ptr<Texture>& texture = textures[biome];
    if (!texture)
        texture = Upload("gloamforge-blocks", Pixels(biome), TextureWrap::Clamp);
    return texture;
}

const std::shared_ptr<Texture>& LavaTexture()
{
    // One texture serves all biomes, so the meadow's palette is passed for each. The hash is 0 for
    // every pixel, which leaves the coordinates alone to shape the picture.
    static const auto texture = Repeating("gloamforge-lava", TilePixels, [](int x, int y)
                                          { return Painters::Lava({PaletteOf(Logic::Biome::Meadow), x, y, 0.0f}); });
    return texture;
}

const std::shared_ptr<Texture>& GateTexture()
{
    // The same painter fills the gateway's tile in the atlas; its last argument is the side of the
    // picture, here 32 instead of a tile's.
    static const auto texture = Repeating("gloamforge-gate", 32, [](int x, int y) { return Painters::Gate(x, y, 32); });
    return texture;
}

Vec2 TileUv(int tile, float x, float y)
{
    constexpr int PerRow = Logic::BlockTiles::PerRow;
    // Column and row come from whole-number division, before anything turns into floats. Pixel (8,
    // 8) of tile 18 lies at (40, 24), which gives (0.15625, 0.09375). Here x and y count pixels
    // within the tile, so 0.5 is the middle of the first one and 16 is already the border to the
    // next tile.
    return (Vec2(tile % PerRow, tile / PerRow) * static_cast<float>(TilePixels) + Vec2(x, y)) / static_cast<float>(Size);
}

}
