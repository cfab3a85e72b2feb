/*
 * Runs an island's drawing frame by frame and checks what reaches the screen or how many mesh
 * parts are shown. The fixture fixes the light and shrinks the screen, so that a picture or its
 * middle pixel can be compared directly. The tests cover edits, sleeping blocks, drawing around a
 * moving player, fog culling, extra layers and a machine without a display. Most of them first
 * pass some frames, because meshing goes on over several frames unless the whole island is built
 * at once.
 */
#include "engine/device/Device.h"
#include "games/gloamforge/blocks/Scene.h"
#include "games/gloamforge/blocks/atlas/BlockAtlas.h"

namespace Zuvo::Games::Gloamforge::Testing
{

namespace
{

using Logic::Block;
using Logic::Cell;

class IslandDrawingTest : public IslandScene
{
protected:
    // Runs after the base constructor, so the small screen replaces the large one. With the sun
    // off and white ambient light, no shadow or slant of light gets into the compared pixels.
    IslandDrawingTest()
    {
        Sun->SetEnabled(false);
        Environment::Ambient = AmbientSettings(White);
        Screen::SetSize(160, 90);
    }

    IslandBlocks& UseFlat(int size) { return Use(Logic::WorldGen::Flat(size, 24, 8), Logic::StageSpec::For(1)); }

    void Pass(int frames)
    {
        for (int i = 0; i < frames; ++i)
            World.Frame(1.0 / 60.0);
    }
    // Counts over the whole world, not one island, so a mesh that a test adds itself is counted
    // too.
    int ShownParts() const
    {
        int shown = 0;
        World.ForEach<MeshRenderer>([&](const MeshRenderer& part) { shown += part.IsLive() && part.Mesh != nullptr; });
        return shown;
    }
    // Takes a new picture, and with it a frame, at each call. (80, 45) is the centre of the 160 by
    // 90 screen.
    Color32 Middle() { return Shoot("middle").At(80, 45); }
};

}

TEST_F(IslandDrawingTest, EditsShowInTheSameFrame)
{
    IslandBlocks& island = UseFlat(64);
    const Cell before{16, island.World().Surface(16, 16) + 1, 20};
    LookFrom(before.Center() - Forward * 5.0f, before.Center());
    Pass(60);
    // Without a finished mesh the sky colour read next could be that of land not yet drawn.
    ASSERT_TRUE(island.Meshed());
    const Color32 sky = Middle();
    // Places a block, takes it away and places another. One frame passes between each edit and its
    // picture, and just the air may give the sky back.
    for (const Block block : {Block::Wool, Block::Air, Block::Beacon})
    {
        island.World().Set(before, block);
        EXPECT_EQ(Middle() == sky, block == Block::Air) << Logic::Blocks::Name(block);
    }
}

/// Crystals wake and look it, though the grid stays as it is.
TEST_F(IslandDrawingTest, SleepersChangeTheirLookWhenTold)
{
    IslandBlocks& island = UseFlat(32);
    const Cell crystal{16, island.World().Surface(16, 16), 16};
    island.World().Set(crystal, Block::CrystalOre);
    bool asleep = true;
    island.Drawing()->IsDormant = [&](int, int, int) { return asleep; };
    LookFrom(crystal.Center() - Forward * 1.2f, crystal.Center());
    Pass(60);
    const Picture before = Shoot("asleep");
    asleep = false;
    // The callback's answer has changed, but nobody has told the drawing, so the picture must stay
    // the same to the pixel.
    EXPECT_EQ(Shoot("still-asleep").Pixels, before.Pixels);
    island.Drawing()->LookChanged(crystal);
    EXPECT_NE(Shoot("awake").Pixels, before.Pixels);
}

TEST_F(IslandDrawingTest, DrawsAroundThePlayerAndLetsGoBehind)
{
    IslandBlocks& island = UseFlat(512);
    island.Player = Vec3(20.0f, 9.0f, 20.0f);
    Eye->Owner().SetPosition(*island.Player);
    // With the camera off, the frames advance the meshing without drawing a view.
    Eye->SetEnabled(false);
    EXPECT_EQ(island.MeshedShare(), 0.0f);
    Pass(300);
    EXPECT_TRUE(island.Meshed());
    const int corner = ShownParts();
    EXPECT_GT(corner, 60);

    island.Player = Vec3(490.0f, 9.0f, 490.0f);
    Eye->Owner().SetPosition(*island.Player);
    Pass(300);
    EXPECT_TRUE(island.Meshed());
    // Both places lie about 20 m from a corner of the island, so they should show about as many
    // parts. If the first surroundings stayed, the count would be about double, and the first was
    // already above 60.
    EXPECT_NEAR(ShownParts(), corner, 12) << "what was left behind is still shown";
}

TEST_F(IslandDrawingTest, ShowsAWholeIslandAtOnceForPictures)
{
    IslandBlocks& island = UseFlat(256);
    island.Drawing()->BuildWhole();
    EXPECT_TRUE(island.Meshed());
    // No frame has passed. The island has 65,536 columns, so this asks for at least one part to
    // 256 columns on average.
    EXPECT_GE(ShownParts(), 256);
}

/// 2.146 ÷ 0.05 = 42.9 m, and the near plane at 0.1 m. What is shown stays for another 6 m.
TEST_F(IslandDrawingTest, FogHidesWhatLiesWhollyBehindIt)
{
    Environment::Fog = {.Enabled = true, .Mode = FogMode::ExponentialSquared, .Density = 0.05f};
    Object& island = World.Create("Island");
    DrawnPart part;
    const DrawnPart::Look look{"Part", {MakeMaterial("Paint", Shader::Unlit)}, false};
    // The box reaches from z = 92 to z = 108. An eye at 92 - nearest therefore stands that far
    // from its near side; at -30 it is at z = 122, 14 m past the far side.
    part.Show(island, look, Bounds::FromCenter({0.0f, 0.0f, 100.0f}, Vec3(16.0f)), UnitMesh::Cube()->Data());
    const auto isShownFrom = [&](float nearest)
    {
        Eye->Owner().SetPosition(Forward * (92.0f - nearest));
        part.Cull(FogReach(*Eye));
        return ShownParts() == 1;
    };
    // The order matters, as each answer depends on the one before. A hidden part returns below
    // 43.0 m and a shown one goes beyond 49.0 m: at 43.1 it stays hidden, yet at 48.9 it stays
    // shown after 42.9 has brought it back.
    for (const auto& [nearest, shown] : std::initializer_list<std::pair<float, bool>>{
             {48.9f, true}, {49.1f, false}, {43.1f, false}, {42.9f, true}, {48.9f, true}, {60.0f, false}, {-30.0f, true}})
        EXPECT_EQ(isShownFrom(nearest), shown) << nearest;

    // By the fog alone the limit would be 21.46 + 0.1 + 6 = 27.56 m, so a part still shown at 31.9
    // m proves a least reach that thicker fog does not shorten.
    Environment::Fog.Density = 0.1f;
    EXPECT_TRUE(isShownFrom(31.9f)) << "what is that near is always drawn";
    part.Hide();
    EXPECT_FALSE(isShownFrom(1.0f)) << "nothing is left to show";
}

TEST_F(IslandDrawingTest, LayersFollowTheirCells)
{
    IslandBlocks& island = UseFlat(40);
    int painted = 0;
    LandSquare last{};
    // Declared first because the painter captures it by reference, while AddLayer returns the
    // layer only afterwards. The painter must not run before that assignment.
    SquareLayer* layer = nullptr;
    layer = &island.Drawing()->AddLayer({"Lichen", {island.Drawing()->Glow()}, false}, [&](const LandSquare& square, MeshData& mesh)
                                        {
                                            ++painted;
                                            last = square;
                                            for (const Cell& cell : layer->CellsOf(square.Index))
                                                AddQuad(mesh, cell.Center(), Up, Forward, 0.5f, 0.5f, Vec2(0.0f), Vec2(0.0f));
                                        });
    Pass(60);
    EXPECT_EQ(painted, 0) << "a square that shows nothing is never painted";

    const Cell cell{35, 12, 4};
    layer->Add(cell);
    // Adding the same cell again must neither store it twice nor cause a second painting.
    layer->Add(cell);
    Pass(3);
    EXPECT_EQ(painted, 1);
    EXPECT_EQ(layer->CellsOf(last.Index).size(), 1u);
    EXPECT_EQ(last.X0, 32);
    EXPECT_EQ(last.X1, 40) << "the island ends there";
    EXPECT_TRUE(layer->Shows());

    layer->Remove(cell);
    Pass(3);
    // Losing its last cell gets the square painted once more, now with no quads, and so the layer
    // shows nothing.
    EXPECT_EQ(painted, 2);
    EXPECT_FALSE(layer->Shows());
}

TEST_F(IslandDrawingTest, ServersAreSolidWithoutAPicture)
{
    // Set before the island is made and taken back before the checks, since the setting is not the
    // fixture's own and would reach later tests.
    Device::SetHeadless(true);
    IslandBlocks& island = UseFlat(32);
    Pass(2);
    Device::SetHeadless(false);
    EXPECT_EQ(island.Drawing(), nullptr);
    EXPECT_TRUE(island.Meshed());
    EXPECT_EQ(ShownParts(), 0);
}

TEST(BlockAtlas, TileUvsCountTilesFromTheLowerLeft)
{
    // Tile 17 is in column 1, row 1, so its lower left corner is (1/16, 1/16). Tile 15 is the last
    // of row 0, and its upper right corner is (1, 1/16).
    EXPECT_EQ(BlockAtlas::TileUv(17, 0, 0), Vec2(1.0f / 16.0f));
    EXPECT_EQ(BlockAtlas::TileUv(15, 16, 16), Vec2(1.0f, 1.0f / 16.0f));
}

}
