/*
 * Drives the chunk streamer without real chunks or real time, and checks the scan that finds the
 * cells views need. Plan hands over camera and bodies and collects what is let go, then Pump does
 * the work while a made-up clock moves on by a fixed amount for each task. The order matters: the
 * tests plan before they pump, and most build everything in reach first so that a later pump shows
 * only what has changed.
 */
#include <set>

#include <gtest/gtest.h>

#include "games/gloamforge/logic/world/ChunkStreamer.h"
#include "games/gloamforge/logic/world/IslandScan.h"

using namespace Zuvo;
using namespace Zuvo::Games::Gloamforge::Logic;

namespace
{

/// An island of 35 × 2 × 35 chunks with somebody in its middle.
struct WorldStreamer : testing::Test
{
    ChunkStreamer Streamer{35, 2, 35};
    std::vector<StreamTask> Released;
    std::vector<StreamTask> Done;
    double Clock = 0.0;

    void Plan(const std::optional<Vec3>& camera, std::vector<Vec3> bodies)
    {
        Streamer.SetCamera(camera);
        Streamer.SetBodies(std::move(bodies));
        Released.clear();
        Streamer.Plan(Released);
    }

    int Pump(double budget, double each = 0.0)
    {
        Clock = 0.0;
        Done.clear();
        return Streamer.Pump(
            [&](const StreamTask& task) {
                // Done keeps the tasks in the order they were given, and the clock moves only
                // here, so how many fit a budget does not depend on the machine.
                Done.push_back(task);
                Clock += each;
            },
            [&] { return Clock; }, budget);
    }
};

}

TEST_F(WorldStreamer, BuildsGroundFirstAndThenOutward)
{
    Plan(Vec3(280, 14, 280), {Vec3(280, 14, 280)});
    EXPECT_FALSE(Streamer.GroundReady({280, 14, 280}));
    EXPECT_EQ(Streamer.Share(), 0.0f);
    Pump(1e9);
    EXPECT_TRUE(Streamer.IsComplete());
    EXPECT_EQ(Streamer.Share(), 1.0f);
    EXPECT_TRUE(Streamer.GroundReady({280, 14, 280}));

    bool urgentOver = false;
    float farthest = 0.0f;
    std::set<int> chunks;
    for (const StreamTask& task : Done)
    {
        EXPECT_TRUE(chunks.insert(task.Index).second);
        EXPECT_FALSE(task.Urgent && urgentOver);
        // Distances must grow within the urgent tasks and again within the rest. At the first task
        // that is not urgent the measure starts over from 0.
        farthest = task.Urgent == !urgentOver ? farthest : 0.0f;
        urgentOver = !task.Urgent;
        EXPECT_GE(task.Distance, farthest);
        farthest = task.Distance;
        EXPECT_LE(task.Distance, ChunkStreamer::DrawRadius);
    }
    EXPECT_TRUE(Done.front().Urgent);
    EXPECT_EQ(Pump(1e9), 0);
}

TEST_F(WorldStreamer, StaysWithinItsBudget)
{
    Plan(Vec3(280, 14, 280), {Vec3(280, 14, 280)});
    // With no time at all the urgent chunks are still built, every one of them. After that a pump
    // without budget does a single task, so work never stands still.
    const int urgent = Pump(0.0, 1.0);
    EXPECT_TRUE(std::all_of(Done.begin(), Done.end(), [](const StreamTask& task) { return task.Urgent; }));
    EXPECT_GE(urgent, 2);
    EXPECT_EQ(Pump(0.0, 1.0), 1);
    EXPECT_EQ(Pump(3.0, 1.0), 3);
    Pump(1e9);

    // Ten edits in sight: six are shown at once, whatever the clock says.
    for (int x = 16; x < 20; ++x)
        for (int z = 16; z < 20; ++z)
            Streamer.Stale({x, 0, z}, false);
    // Stale chunks keep the mesh they have, so the island still counts as complete. The loops mark
    // 4 × 4 = 16 of them, and a pump without budget takes StaleNearPerFrame rather than one.
    EXPECT_TRUE(Streamer.IsComplete());
    EXPECT_EQ(Streamer.StaleWork().size(), 16u);
    EXPECT_EQ(Pump(0.0, 1.0), ChunkStreamer::StaleNearPerFrame);
    EXPECT_TRUE(Done.front().StaleNear);
    EXPECT_EQ(Done.front().Need, StreamNeed::Render);
}

TEST_F(WorldStreamer, KeepsWhatItHasALittleLonger)
{
    Plan(Vec3(8, 14, 280), {});
    Pump(1e9);
    // The chunk begins at x 128, so it is 120 away from a camera at x 8, 140 from one at -12 and
    // 145 from one at -17.
    const int edge = Streamer.ChunkIndex({8, 0, 17});    // from x 128
    ASSERT_TRUE(Streamer.Has(edge, StreamNeed::Render));
    EXPECT_FALSE(Streamer.Wants(edge, StreamNeed::Collider));

    // The last plan was made at x 8. Moving 1.9 is not enough to ask for a new one, moving 2 is.
    Streamer.SetCamera(Vec3(6.1f, 14, 280));
    EXPECT_FALSE(Streamer.NeedsPlan());
    Streamer.SetCamera(Vec3(6, 14, 280));
    EXPECT_TRUE(Streamer.NeedsPlan());
    Plan(Vec3(-12, 14, 280), {});
    EXPECT_TRUE(Streamer.Wants(edge, StreamNeed::Render));
    Plan(Vec3(-17, 14, 280), {});
    EXPECT_FALSE(Streamer.Has(edge, StreamNeed::Render));
    EXPECT_TRUE(std::any_of(Released.begin(), Released.end(),
                            [&](const StreamTask& task) { return task.Index == edge && !task.Square; }));
    Plan(Vec3(-12, 14, 280), {});
    // At 140 the chunk was kept while it was built, but once let go it is not fetched again from
    // there. Without this gap, a camera moving to and fro would build and drop it over and over.
    EXPECT_FALSE(Streamer.Wants(edge, StreamNeed::Render));
    Streamer.SetBodies({Vec3(0)});
    EXPECT_TRUE(Streamer.NeedsPlan());
}

TEST_F(WorldStreamer, PlansSquaresOfLand)
{
    Plan(Vec3(280, 14, 280), {});
    Pump(1e9);
    const int square = Streamer.SquareOfCell(280, 280);
    Streamer.SetSquareUsed(square, true);
    // The far corner is in use too but out of reach, so only the square in the middle gets built.
    Streamer.SetSquareUsed(Streamer.SquareOfCell(0, 0), true);
    EXPECT_FALSE(Streamer.IsComplete());
    ASSERT_EQ(Pump(1e9), 1);
    EXPECT_TRUE(Done[0].Square);
    EXPECT_EQ(Done[0].Index, square);
    Streamer.StaleSquare(square);
    EXPECT_EQ(Pump(1e9), 1);
    Streamer.SetSquareUsed(square, false);
    // Giving up a square takes nothing away at once. The next plan lets it go and reports it as
    // released.
    EXPECT_TRUE(Streamer.SquareBuilt(square));
    Plan(Vec3(280, 14, 280), {});
    EXPECT_FALSE(Streamer.SquareBuilt(square));
    EXPECT_EQ(Released.size(), 1u);
}

TEST_F(WorldStreamer, BuildsSmallIslandsWhole)
{
    EXPECT_TRUE(ChunkStreamer::SmallIsland(110, 110));
    EXPECT_FALSE(ChunkStreamer::SmallIsland(350, 350));
    // With neither camera nor bodies there is no distance to go by, yet all 35 × 2 × 35 chunks are
    // built, here for their colliders.
    Streamer.WantEverything(false);
    EXPECT_TRUE(Streamer.NeedsPlan());
    Plan({}, {});
    EXPECT_EQ(Pump(1e9), 35 * 2 * 35);
    EXPECT_EQ(Done[0].Need, StreamNeed::Collider);
    EXPECT_THROW(ChunkStreamer(4, 0, 4), std::out_of_range);
}

TEST(WorldScan, FindsWhatViewsNeed)
{
    VoxelGrid grid(33, 4, 40);
    grid.SetQuiet(32, 1, 5, Block::LavaSea);
    grid.SetQuiet(1, 1, 1, Block::Lava);
    grid.SetQuiet(2, 0, 1, Block::CrystalOre);
    grid.SetQuiet(3, 0, 1, Block::Torch);
    const IslandScan scan = IslandScan::Of(grid);
    // Crystal ore and lava are listed, torch and lava sea are not. The ore comes first although it
    // was set later, because cells follow the order of the grid's index.
    EXPECT_EQ(scan.Cells, (std::vector{grid.Index(2, 0, 1), grid.Index(1, 1, 1)}));
    // 33 by 40 cells make 2 by 2 squares with x running first, and the sea at x 32, z 5 falls into
    // the second.
    EXPECT_EQ(scan.SeaSquares, (std::vector<char>{0, 1, 0, 0}));
    EXPECT_TRUE(scan.HasSea);
    EXPECT_TRUE(scan.Fits(grid));
    EXPECT_FALSE(scan.Fits(VoxelGrid(33, 4, 41)));
}
