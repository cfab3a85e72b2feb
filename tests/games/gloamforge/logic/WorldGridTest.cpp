/*
 * Checks the voxel grid at its edges, in its change events, in its light queries and in its rays,
 * and the table of block properties behind it. The light test is the heavy one: it makes random
 * edits and compares the grid's answers with Lamps, which looks at each source in turn. Seeds are
 * fixed, so a failing round comes back on the next run.
 */
#include <gtest/gtest.h>

#include "base/Random.h"
#include "games/gloamforge/logic/world/VoxelGrid.h"

using namespace Zuvo;
using namespace Zuvo::Games::Gloamforge::Logic;

namespace
{

float SquaredDistance(const Vec3& a, const Vec3& b)
{
    return glm::dot(a - b, a - b);
}

/// The same questions asked of every source there is, one by one.
struct Lamps
{
    // Copies places and radii as they are now, so it must be built anew after an edit or a change
    // of LightScale. Only torches are scaled; other sources keep their own radius.
    explicit Lamps(const VoxelGrid& grid)
    {
        for (int i = 0; i < grid.CellCount(); ++i)
            if (const Block b = grid.Get(grid.CellAt(i)); Blocks::LightRadius(b) > 0.0f)
                All.push_back({grid.CellAt(i).Center(), Blocks::LightRadius(b) * (b == Block::Torch ? grid.LightScale : 1.0f)});
    }

    // Compares squares to do without roots; a point exactly on the rim counts as lit.
    bool Reach(const Vec3& point, float margin) const
    {
        return std::any_of(All.begin(), All.end(), [&](const auto& lamp) {
            return SquaredDistance(point, lamp.first) <= (lamp.second + margin) * (lamp.second + margin);
        });
    }
    float Nearest(const Vec3& point) const
    {
        // The answer is a squared distance, and without any source it stays at this huge value,
        // which no range check in the test accepts.
        float nearest = 1e30f;
        for (const auto& [at, radius] : All)
            nearest = std::min(nearest, SquaredDistance(point, at));
        return nearest;
    }

    std::vector<std::pair<Vec3, float>> All;
};

}

TEST(WorldGrid, HasEdges)
{
    VoxelGrid grid(8, 8, 8);
    // Without VoidBelow the world rests on bedrock, so one can stand at height 0. Beyond the sides
    // and the top there is air.
    EXPECT_EQ(grid.Get(5, -1, 5), Block::Bedrock);
    EXPECT_EQ(grid.Get(-1, 3, 0), Block::Air);
    EXPECT_EQ(grid.Get(0, 8, 0), Block::Air);
    EXPECT_TRUE(grid.CanStand(2, 0, 2, 2));
    EXPECT_EQ(grid.StandAtOrBelow(2, 7, 2, 2), -1);
    EXPECT_FALSE(grid.OverVoid(2, 2, 8));
    EXPECT_FALSE(grid.Set({8, 0, 0}, Block::Stone));

    // The same questions now get the opposite answers: nothing holds up height 0 any more, and
    // columns outside the grid are over the void too.
    grid.VoidBelow = true;
    EXPECT_EQ(grid.Get(5, -1, 5), Block::Air);
    EXPECT_FALSE(grid.CanStand(2, 0, 2, 2));
    EXPECT_TRUE(grid.OverVoid(2, 2, 8));
    EXPECT_TRUE(grid.OverVoid(-3, 2, 8));

    for (int y = 0; y < 8; ++y)
        grid.SetQuiet(1, y, 1, Block::Stone);
    // A column filled to the top has no free cell to name, hence -1. Once its topmost block is
    // gone, the free cell at 7 is the answer.
    EXPECT_EQ(grid.Surface(1, 1), -1);
    grid.SetQuiet(1, 7, 1, Block::Air);
    EXPECT_EQ(grid.Surface(1, 1), 7);

    EXPECT_THROW(VoxelGrid(0, 8, 8), std::out_of_range);
    EXPECT_THROW(VoxelGrid(8, 1025, 8), std::out_of_range);
    EXPECT_THROW(grid.CopyFrom(VoxelGrid(8, 8, 9)), std::invalid_argument);
    // 8 * 8 * 8 is 512, so this is one cell short.
    EXPECT_THROW(grid.LoadCells(std::vector<uint8_t>(511)), std::invalid_argument);
}

TEST(WorldGrid, TellsOfEditsOnceLightIsRight)
{
    VoxelGrid grid(16, 16, 16);
    std::string told;
    // Asks for the light from within the event, so the grid must have brought it up to date before
    // telling anyone.
    grid.Changed.Always([&](const Cell& c, Block before, Block after) {
        told += ToText(c) + std::string(Blocks::Name(before)) + ">" + std::string(Blocks::Name(after)) +
                (grid.LitCell(c) ? " lit " : " dark ");
    });
    EXPECT_TRUE(grid.Set({3, 4, 5}, Block::Torch));
    // Setting the block that is already there returns false and tells nobody, so four calls give
    // three events.
    EXPECT_FALSE(grid.Set({3, 4, 5}, Block::Torch));
    EXPECT_TRUE(grid.Set({3, 4, 5}, Block::JackOLantern));
    EXPECT_EQ(grid.LightCount(), 1);
    EXPECT_TRUE(grid.Set({3, 4, 5}, Block::Stone));
    EXPECT_EQ(told, "(3,4,5)Air>Torch lit (3,4,5)Torch>JackOLantern lit (3,4,5)JackOLantern>Stone dark ");
}

TEST(WorldGrid, KnowsWhatIsLitThroughAnyEdits)
{
    // Torches are listed twice and so drawn twice as often, being the only source whose reach
    // follows LightScale.
    constexpr std::array Kinds{Block::Air,    Block::Stone,      Block::Torch, Block::Torch,
                               Block::Beacon, Block::FurnaceLit, Block::Lava,  Block::JackOLantern};
    VoxelGrid grid(70, 20, 60);
    Random random(7);
    const auto cell = [&] { return Cell{random.Below(70), random.Below(20), random.Below(60)}; };
    for (int round = 0; round < 60; ++round)
    {
        // Each tenth round makes up to 399 edits, the others five at most, so both large and small
        // changes come between two queries.
        for (int edits = random.Below(round % 10 == 0 ? 400 : 6); edits > 0; --edits)
            grid.Set(cell(), Kinds[random.Below(Kinds.size())]);
        for (const Cell& light : grid.Lights())
            if (random.Below(3) == 0)
                grid.Set(light, Block::Air);
        // Written straight to the field, anywhere from 0.5 to 2, with no call to announce it; the
        // next query has to notice by itself.
        if (round % 7 == 0)
            grid.LightScale = 0.5f + random.NextFloat() * 1.5f;
        const Lamps lamps(grid);
        for (int i = 0; i < 40; ++i)
        {
            const Cell c = cell();
            ASSERT_EQ(grid.LitCell(c), lamps.Reach(c.Center(), 0.0f)) << ToText(c) << " in round " << round;
            const Vec3 point = c.Center() + Vec3(random.NextFloat() * 9.0f - 4.0f, 0.3f, random.NextFloat() * 9.0f - 4.0f);
            ASSERT_EQ(grid.InLight(point, 1.5f), lamps.Reach(point, 1.5f));
            const std::optional<Cell> nearest = grid.NearestLight(point, 9.0f);
            // Lamps gives squared distances, so the range of 9 becomes 81.
            ASSERT_EQ(nearest.has_value(), lamps.Nearest(point) <= 81.0f);
            if (nearest)
            {
                // Compares distances and not cells, because two lights may be equally near and
                // either is right.
                ASSERT_EQ(SquaredDistance(point, nearest->Center()), lamps.Nearest(point));
            }
        }
    }
    // There are 60 rounds, so the count must stay below one for each round.
    EXPECT_LT(grid.LitWholeStamps(), 60);

    VoxelGrid copy(70, 20, 60);
    copy.LoadCells(grid.RawCells());
    EXPECT_EQ(copy.LightCount(), grid.LightCount());
    // NaN is unequal even to itself, which can upset a comparison with the last scale used. One
    // query is made under it; after the scale is put back, the grid must agree with a copy that
    // was never given NaN.
    grid.LightScale = std::numeric_limits<float>::quiet_NaN();
    grid.LitCell({1, 1, 1});
    grid.LightScale = 1.0f;
    for (int i = 0; i < 200; ++i)
    {
        const Cell c = cell();
        ASSERT_EQ(grid.LitCell(c), copy.LitCell(c));
    }
}

TEST(WorldGrid, CastsRays)
{
    VoxelGrid grid(16, 16, 16);
    // The direction has length 2, yet the distance is in blocks: from 3.5 down to the bedrock's
    // upper face at 0. Before is the last cell passed ahead of the hit.
    const auto down = grid.Raycast({0.5f, 3.5f, 0.5f}, {0, -2, 0}, 10, false);
    ASSERT_TRUE(down);
    EXPECT_EQ(down->Cell, (Cell{0, -1, 0}));
    EXPECT_EQ(down->Before, (Cell{0, 0, 0}));
    EXPECT_FLOAT_EQ(down->Distance, 3.5f);

    grid.SetQuiet(4, 1, 1, Block::Torch);
    grid.SetQuiet(8, 1, 1, Block::Stone);
    // With false the ray stops at the torch; with true it passes it and stops at the stone.
    EXPECT_EQ(grid.Raycast({1.5f, 1.5f, 1.5f}, {1, 0, 0}, 20, false)->Cell, (Cell{4, 1, 1}));
    EXPECT_EQ(grid.Raycast({1.5f, 1.5f, 1.5f}, {1, 0, 0}, 20, true)->Cell, (Cell{8, 1, 1}));
    // The near face of the stone is at x = 8, which is 6.5 from the start and so just out of
    // range.
    EXPECT_FALSE(grid.Raycast({1.5f, 1.5f, 1.5f}, {1, 0, 0}, 6.4f, true));
    EXPECT_FALSE(grid.Raycast({1.5f, 1.5f, 1.5f}, {0, 0, 0}, 6.4f, true));
    EXPECT_FALSE(grid.Raycast({1.5f, 1.5f, 1.5f}, {1, 0, 0}, -1, true));
    // A ray that starts inside a solid block hits it at once, at distance 0.
    EXPECT_EQ(grid.Raycast({8.5f, 1.5f, 1.5f}, {1, 0, 0}, 5, true)->Distance, 0.0f);

    // The end may lie slightly inside a block, as a point on its surface can through rounding:
    // 0.04 deep still counts as seen, 0.06 doesn't. The torch between doesn't hide it.
    EXPECT_TRUE(grid.LineOfSight({1.5f, 1.5f, 1.5f}, {8.04f, 1.5f, 1.5f}));
    EXPECT_FALSE(grid.LineOfSight({1.5f, 1.5f, 1.5f}, {8.06f, 1.5f, 1.5f}));
}

TEST(WorldBlocks, BreakByTheirTool)
{
    struct Case
    {
        Block What;
        ToolTier Pickaxe;
        float Seconds;
        Item Gets;
    };
    // Too weak a tool still breaks a block but yields nothing, as with stone by hand or iron ore
    // with wood. A tier beyond the known ones works like diamond, and a lit furnace drops the
    // ordinary one.
    for (const Case& c : {Case{Block::Stone, ToolTier::Hand, 2.2f, Item::None},
                          {Block::Stone, ToolTier::Wood, 0.85f, Item::Stone},
                          {Block::IronOre, ToolTier::Wood, 1.275f, Item::None},
                          {Block::IronOre, ToolTier::Stone, 0.975f, Item::IronOre},
                          {Block::Obsidian, ToolTier::Diamond, 3.8f, Item::Obsidian},
                          {Block::CryingObsidian, ToolTier::Diamond, 3.8f, Item::Obsidian},
                          {Block::Obsidian, static_cast<ToolTier>(9), 3.8f, Item::Obsidian},
                          {Block::FurnaceLit, ToolTier::Wood, 1.02f, Item::Furnace},
                          {Block::Grass, ToolTier::Hand, 0.45f, Item::Dirt},
                          {Block::Leaves, ToolTier::Iron, 0.2f, Item::None},
                          {Block::Bedrock, ToolTier::Diamond, 0.0f, Item::None}})
    {
        EXPECT_FLOAT_EQ(Blocks::BreakSeconds(c.What, c.Pickaxe), c.Seconds) << Blocks::Name(c.What);
        EXPECT_EQ(Blocks::Drop(c.What, c.Pickaxe), c.Gets) << Blocks::Name(c.What);
    }
    EXPECT_EQ(Blocks::PlacedAs(Item::Stone), Block::Cobblestone);
    // Coal can't be placed as a block, and Air is how that is told.
    EXPECT_EQ(Blocks::PlacedAs(Item::Coal), Block::Air);
    EXPECT_TRUE(Blocks::IsSolid(Block::IronBars));
    EXPECT_FALSE(Blocks::IsOpaque(Block::IronBars));
    // An unknown block number counts as solid.
    EXPECT_TRUE(Blocks::IsSolid(static_cast<Block>(200)));
}
