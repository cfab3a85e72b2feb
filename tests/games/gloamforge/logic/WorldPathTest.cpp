/*
 * Tries the path finder on a small stone floor that each test builds on with Fill. Way runs either
 * Find or FindOrNearest with the fixture's Options and folds the result into one line of text, so
 * a single comparison covers length, digging and end point. Options stay as they were set until a
 * test changes them, so later checks in a test build on the earlier ones.
 */
#include <gtest/gtest.h>

#include "games/gloamforge/logic/world/VoxelPath.h"

using namespace Zuvo;
using namespace Zuvo::Games::Gloamforge::Logic;

namespace
{

/// A stone floor to stand on at y 4, with what a test draws on it.
struct WorldPath : testing::Test
{
    VoxelGrid Grid{12, 16, 12};
    VoxelPath::Options Options;

    WorldPath()
    {
        for (int z = 0; z < 12; ++z)
            for (int x = 0; x < 12; ++x)
                for (int y = 0; y < 4; ++y)
                    Grid.SetQuiet(x, y, z, Block::Stone);
    }

    void Fill(const Cell& lo, const Cell& hi, Block b)
    {
        for (int y = lo.Y; y <= hi.Y; ++y)
            for (int z = lo.Z; z <= hi.Z; ++z)
                for (int x = lo.X; x <= hi.X; ++x)
                    Grid.SetQuiet(x, y, z, b);
    }

    /// The way in letters: where it ends, how many steps, how many blocks broken.
    std::string Way(const Cell& from, const Cell& to, bool orNearest = false)
    {
        bool whole = false;
        const auto steps =
            orNearest ? VoxelPath::FindOrNearest(Grid, from, to, Options, whole) : VoxelPath::Find(Grid, from, to, Options);
        // No path and an empty path differ: the first reads "none", the second, when start and
        // goal are one cell, reads "0 steps" and has no last step to name.
        if (!steps)
            return "none";
        size_t breaks = 0;
        for (const PathStep& step : *steps)
            breaks += step.Break.size();
        return std::to_string(steps->size()) + " steps, " + std::to_string(breaks) + " breaks to " +
               (steps->empty() ? "start" : ToText(steps->back().To)) + (orNearest && !whole ? ", not there" : "");
    }
};

}

TEST_F(WorldPath, StepsUpOnlyWithRoomForTheHead)
{
    Fill({5, 4, 0}, {11, 4, 11}, Block::Stone);
    EXPECT_EQ(Way({4, 4, 5}, {6, 5, 5}), "2 steps, 0 breaks to (6,5,5)");
    // Two cells of body fill y 4 and 5, and rising one needs y 6 free as well. The slab spans the
    // whole row in front of the ledge, so there is no other place to climb.
    Fill({4, 6, 0}, {4, 6, 11}, Block::Stone);
    EXPECT_EQ(Way({4, 4, 5}, {6, 5, 5}), "none");
    EXPECT_EQ(Way({4, 4, 5}, {4, 4, 5}), "0 steps, 0 breaks to start");
    EXPECT_EQ(Way({-1, 4, 5}, {4, 4, 5}, true), "none");
}

TEST_F(WorldPath, DropsNoDeeperThanItMay)
{
    // The platform is walked on at y 8, four above the floor, so the default limit must be lower
    // than 4.
    Fill({0, 4, 0}, {5, 7, 11}, Block::Stone);
    EXPECT_EQ(Way({5, 8, 5}, {6, 4, 5}), "none");
    Options.MaxDrop = 4;
    EXPECT_EQ(Way({5, 8, 5}, {6, 4, 5}), "1 steps, 0 breaks to (6,4,5)");
}

TEST_F(WorldPath, DigsWhereThatIsQuicker)
{
    Fill({5, 4, 0}, {5, 15, 11}, Block::Planks);
    EXPECT_EQ(Way({4, 4, 5}, {6, 4, 5}), "none");
    Options.DigSeconds = [](Block b) { return b == Block::Planks ? 1.0f : 9.0f; };
    // The wall is one block thick and reaches the top of the grid. Feet and head each need one
    // plank gone, hence two breaks.
    EXPECT_EQ(Way({4, 4, 5}, {6, 4, 5}), "2 steps, 2 breaks to (6,4,5)");
    // A way around that costs less than two planks.
    Fill({5, 4, 0}, {5, 5, 0}, Block::Air);
    EXPECT_EQ(Way({4, 4, 1}, {6, 4, 1}), "4 steps, 0 breaks to (6,4,1)");
    Fill({5, 4, 0}, {5, 5, 0}, Block::Planks);
    // Only the planks at z 9 may be broken now: four steps along the wall, two through it and four
    // back make ten.
    Options.Keep = [](const Cell& c) { return c.X == 5 && c.Z != 9; };
    EXPECT_EQ(Way({4, 4, 5}, {6, 4, 5}), "10 steps, 2 breaks to (6,4,5)");
    // DigSeconds would answer 9 seconds for bedrock too, so the refusal comes from the finder and
    // not from the caller.
    Fill({5, 0, 0}, {5, 15, 11}, Block::Bedrock);
    Options.Keep = nullptr;
    EXPECT_EQ(Way({4, 4, 5}, {6, 4, 5}), "none");
}

/// A well, three blocks deep.
TEST_F(WorldPath, RisesOnItsOwnBlocksWhenAsked)
{
    Fill({4, 4, 4}, {6, 6, 6}, Block::Stone);
    Fill({5, 4, 5}, {5, 6, 5}, Block::Air);
    // Stone answers with a negative time and is not dug, which leaves the shaft itself as the only
    // way out.
    Options.DigSeconds = [](Block b) { return b == Block::Planks ? 1.0f : -1.0f; };
    Options.Blocks = 2;
    EXPECT_EQ(Way({5, 4, 5}, {4, 7, 5}), "none");
    Options.RaiseSeconds = 1.0f;
    // Two blocks underfoot lift the feet from y 4 to 6, and an ordinary step up reaches the rim at
    // 7.
    EXPECT_EQ(Way({5, 4, 5}, {4, 7, 5}), "3 steps, 0 breaks to (4,7,5)");
    Options.Blocks = 1;
    EXPECT_EQ(Way({5, 4, 5}, {4, 7, 5}), "none");
    // What they dig out overhead is as good.
    Fill({5, 6, 5}, {5, 6, 5}, Block::Planks);
    EXPECT_EQ(Way({5, 4, 5}, {4, 7, 5}), "none");
    // The plank broken at y 6 joins the one block carried, which makes the two that the climb
    // takes.
    Options.Yields = [](Block b) { return b == Block::Planks; };
    EXPECT_EQ(Way({5, 4, 5}, {4, 7, 5}), "3 steps, 1 breaks to (4,7,5)");
}

TEST_F(WorldPath, GoesAsNearAsItGets)
{
    Fill({5, 4, 0}, {5, 15, 11}, Block::Bedrock);
    EXPECT_EQ(Way({1, 4, 5}, {9, 4, 7}, true), "5 steps, 0 breaks to (4,4,7), not there");
    // Already at the nearest cell that can be reached, the answer is no path rather than an empty
    // one.
    EXPECT_EQ(Way({4, 4, 7}, {9, 4, 7}, true), "none");
    Options.Near = 1.5f;
    // (3,4,5) is 1.41 from the goal on the flat, within 1.5, and a goal one block higher still
    // counts. Two higher does not.
    EXPECT_EQ(Way({1, 4, 5}, {4, 5, 6}), "2 steps, 0 breaks to (3,4,5)");
    EXPECT_EQ(Way({1, 4, 5}, {4, 6, 6}), "none");
    Options.Near = 0.0f;
    Options.MaxNodes = 3;
    EXPECT_EQ(Way({0, 4, 0}, {4, 4, 0}), "none");
}

TEST_F(WorldPath, MindsWhatItsCallerSays)
{
    Options.Avoid = [](const Cell& c) { return c.X == 5 && c.Z != 0; };
    EXPECT_EQ(Way({4, 4, 2}, {6, 4, 2}), "6 steps, 0 breaks to (6,4,2)");
    Options.Avoid = nullptr;
    Options.StepCost = [](const Cell& c) { return c.X == 5 && c.Z != 0 ? 2.0f : 0.0f; };
    // Going round by z 0 takes four more steps than going straight, and still beats the 2.0 added
    // for crossing.
    EXPECT_EQ(Way({4, 4, 2}, {6, 4, 2}), "6 steps, 0 breaks to (6,4,2)");
    Options.BodyHeight = 3;
    // The slab at y 6 leaves two free cells above the floor, enough for the usual body but not for
    // one of three.
    Fill({0, 6, 0}, {3, 6, 11}, Block::Stone);
    EXPECT_EQ(Way({4, 4, 2}, {2, 4, 2}), "none");
}
