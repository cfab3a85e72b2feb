/*
 * Paints the block atlas of several lands and checks it pixel by pixel, without building an
 * island. An atlas holds 16 by 16 tiles of 16 by 16 pixels, and the helpers turn a tile number
 * into its pixels or into a name for failure messages. The fixture lays a land's tiles out as a
 * labelled sheet for people to look at. The plain tests compare painted and unpainted tiles,
 * single fixed pixels, differences between lands, and the colours that stand for blocks and items.
 */
#include <set>

#include "Seen.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiDocument.h"
#include "games/gloamforge/blocks/Scene.h"
#include "games/gloamforge/blocks/atlas/BlockAtlas.h"
#include "games/gloamforge/logic/world/BlockTiles.h"

namespace Zuvo::Games::Gloamforge::Testing
{

namespace
{

using Logic::Biome;
using Logic::Block;
namespace BlockTiles = Logic::BlockTiles;

constexpr Color32 Unpainted(255, 0, 255);

/// The pixels of one tile, from its lower left.
std::vector<uint32_t> TileOf(const Picture& atlas, int tile)
{
    std::vector<uint32_t> pixels;
    // The tile's column is tile % 16 and its row tile / 16: tile 17 starts at pixel (16, 16), and
    // i = 18 reads (18, 17) there.
    for (int i = 0; i < 256; ++i)
        pixels.push_back(atlas.At(tile % 16 * 16 + i % 16, tile / 16 * 16 + i / 16).Packed());
    return pixels;
}

Color32 At(const Picture& atlas, int tile, int x, int y)
{
    return atlas.At(tile % 16 * 16 + x, tile / 16 * 16 + y);
}

/// What a tile shows, by the blocks that use it.
std::string NameOf(int tile)
{
    // Indexed by face number. The search asks for 0, 2 and 3, so the other entries just keep the
    // places.
    constexpr const char* Faces[] = {"", "", " top", " bottom", "", ""};
    // The first match wins, so a tile shared by several blocks goes by the lowest-numbered one.
    // The search starts at 1, and a tile found on none of the three faces gets an empty name.
    for (int b = 1; b < Logic::Blocks::Count; ++b)
        for (const int face : {0, 2, 3})
        {
            const Block block = static_cast<Block>(b);
            if (BlockTiles::Of(block, face) == tile)
                return std::string(Logic::Blocks::Name(block)) + Faces[face];
            if (BlockTiles::CanSleep(block) && BlockTiles::Asleep(block, face) == tile)
                return std::string(Logic::Blocks::Name(block)) + " asleep";
        }
    return "";
}

}

class AtlasSheets : public IslandScene
{
protected:
    /// Every tile of a land, large and named.
    void Show(Biome biome, const std::string& name)
    {
        Object& sheet = World.Create("Sheet");
        UiDocument& document = sheet.Add<UiDocument>();
        document.Panel.Root().Style().Background(Color::Hex(0x202428));
        // The bare sheet is drawn and read before the tiles are added, to have something to
        // compare the full one with.
        World.Frame(0.0);
        const Picture empty = GraphicsDevice::ReadScreen();
        const Picture atlas = BlockAtlas::Pixels(biome);
        for (int tile = 0; tile < BlockTiles::Used; ++tile)
        {
            // Twelve tiles a row: tile 14 is in column 2, row 1, so left is 276 and top is 126.
            // The last column's label ends at 12 + 132 × 11 + 128 = 1592, within the 1600 pixels
            // of the screen.
            const float left = 12.0f + 132.0f * static_cast<float>(tile % 12), top = 8.0f + 118.0f * static_cast<float>(tile / 12);
            Picture picture(16, 16);
            for (int i = 0; i < 256; ++i)
                picture.At(i % 16, i / 16) = At(atlas, tile, i % 16, i / 16);
            Element& face = document.Panel.Root().Add(std::make_shared<Element>());
            face.Style().Position(Placement::Absolute).Left(left + 16.0f).Top(top).Width(96).Height(96);
            // Point filtering keeps the pixels' edges sharp when 16 of them are stretched to 96.
            face.SetImage(MakeTexture("Tile", std::move(picture), {.Filter = TextureFilter::Point}));
            Label& label = document.Panel.Root().Add(std::make_shared<Label>(NameOf(tile)));
            label.Style().Position(Placement::Absolute).Left(left).Top(top + 97.0f).Width(128).TextAlign(TextAlign::Center).FontSize(11).TextColor(White);
        }
        EXPECT_GT(Seen(Shoot(name), empty), 0.05) << name;
        // Gone before the next land is shown; otherwise its tiles would already be in that land's
        // bare picture.
        sheet.DestroyNow();
    }
};

TEST_F(AtlasSheets, AreThereToLookAt)
{
    Show(Biome::Meadow, "blocks-meadow");
    Show(Biome::CrimsonWood, "blocks-crimson-wood");
    Show(Biome::EchoGrove, "blocks-echo-grove");
}

TEST(BlockAtlas, PaintsEveryTileOfEveryLandAndNoOther)
{
    for (int land = 0; land <= static_cast<int>(Biome::LastIsle); ++land)
    {
        const Picture atlas = BlockAtlas::Pixels(static_cast<Biome>(land));
        for (int tile = 0; tile < 256; ++tile)
        {
            const std::vector<uint32_t> pixels = TileOf(atlas, tile);
            // A single pixel left in the marker colour makes the whole tile count as unpainted.
            // The comparison below works both ways: tiles from Used on must still hold the marker.
            const bool painted = std::find(pixels.begin(), pixels.end(), Unpainted.Packed()) == pixels.end();
            EXPECT_EQ(painted, tile < BlockTiles::Used) << "land " << land << ", tile " << tile;
        }
    }
}

/// Pixels that the painting rules fix, noise or not.
TEST(BlockAtlas, PaintsWhatBlocksAreKnownBy)
{
    const Picture meadow = BlockAtlas::Pixels(Biome::Meadow), ember = BlockAtlas::Pixels(Biome::EmberWastes);
    struct Case
    {
        // A reference, so the atlases have to outlive the list; they are locals of the test for
        // that reason.
        const Picture& Atlas;
        int Tile, X, Y;
        uint32_t Color;
    };
    for (const auto& [atlas, tile, x, y, color] : std::initializer_list<Case>{
             {meadow, BlockTiles::CraftingTableTop, 1, 11, 0x5E4026},
             {meadow, BlockTiles::CraftingTableTop, 12, 3, 0x888C92},
             {meadow, BlockTiles::FurnaceTop, 1, 1, 0x888C92},
             {meadow, BlockTiles::FurnaceTop, 14, 1, 0x6E7278},
             {meadow, BlockTiles::BedBlanket, 7, 3, 0x7E1A1E},
             {meadow, BlockTiles::SpawnerDormant, 0, 0, 0x6A707A},
             {meadow, BlockTiles::EyeblossomEye, 7, 7, 0xFFD27A},
             {meadow, BlockTiles::EyeblossomEye, 0, 0, 0xD25A16},
             {meadow, BlockTiles::SoulSand, 4, 9, 0x1C1410},
             {meadow, BlockTiles::SoulSand, 4, 7, 0x6E5A48},
             {meadow, BlockTiles::CryingObsidian, 3, 13, 0xF0C0FF},
             {meadow, BlockTiles::CryingObsidian, 3, 9, 0x6C22B8},
             {meadow, BlockTiles::CryingObsidian, 2, 13, 0xA448EC},
             {meadow, BlockTiles::LightRod, 8, 9, 0xF6F4FF},
             {ember, BlockTiles::CraftingTableTop, 1, 11, 0x5E4026},
         })
        EXPECT_EQ(At(atlas, tile, x, y), Color32(Color::Hex(color))) << NameOf(tile) << " " << x << ", " << y;
}

TEST(BlockAtlas, LandsChangeTheirGroundButNotWhatIsBroughtThere)
{
    const Picture meadow = BlockAtlas::Pixels(Biome::Meadow);
    const Picture others[] = {BlockAtlas::Pixels(Biome::Taiga), BlockAtlas::Pixels(Biome::CrimsonWood), BlockAtlas::Pixels(Biome::LastIsle)};
    // Tile numbers that must differ from the meadow in at least one of the three other lands. A
    // tile not listed must match in all three, so a newly painted tile that varies by land has to
    // be added here.
    const std::set<int> changing{0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  13, 14, 15, 16, 17, 18,
                                 19, 20, 21, 24, 40, 41, 43, 46, 51, 52, 53, BlockTiles::Bedrock};
    for (int tile = 0; tile < BlockTiles::Used; ++tile)
    {
        const bool same = std::all_of(std::begin(others), std::end(others),
                                      [&](const Picture& other) { return TileOf(meadow, tile) == TileOf(other, tile); });
        EXPECT_EQ(same, !changing.contains(tile)) << NameOf(tile);
    }
}

TEST(BlockAtlas, ColorsStandForBlocksAndItems)
{
    using Logic::Item;
    EXPECT_EQ(BlockAtlas::ColorOf(Block::Cobblestone, Biome::EmberWastes), Color::Hex(0x46201F));
    // The red is no whole byte value. Rounded to 118 it would be off by about 0.0018, well beyond
    // the tolerance, so this also holds the colour to its fraction.
    EXPECT_NEAR(BlockAtlas::ColorOf(Block::Cobblestone, Biome::Meadow).R, 118.45f / 255.0f, 1e-4f);
    EXPECT_EQ(BlockAtlas::ColorOfItem(Item::Stone, Biome::Desert), BlockAtlas::ColorOf(Block::Cobblestone, Biome::Desert));
    EXPECT_EQ(BlockAtlas::ColorOfItem(Item::None, Biome::Desert).A, 0.0f);
    // Walks the item numbers from 1 to WatcherEye; an item numbered after that would need the end
    // moved.
    for (int i = 1; i <= static_cast<int>(Item::WatcherEye); ++i)
    {
        const Color color = BlockAtlas::ColorOfItem(static_cast<Item>(i), Biome::Meadow);
        EXPECT_EQ(color.A, 1.0f) << i;
        EXPECT_NE(color, Color(0.5f, 0.5f, 0.5f)) << "item " << i << " has no colour of its own";
    }
}

}
