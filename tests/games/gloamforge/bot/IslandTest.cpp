#include <gtest/gtest.h>

#include "base/Random.h"
#include "games/gloamforge/bot/CraftBotPilot.h"

namespace Zuvo::Games::Gloamforge::Testing
{

namespace
{

/// A stone floor to stand on at y 2.
void Floor(VoxelGrid& grid)
{
    for (int z = 0; z < grid.SizeZ(); ++z)
        for (int x = 0; x < grid.SizeX(); ++x)
            for (int y = 0; y < 2; ++y)
                grid.SetQuiet(x, y, z, Block::Stone);
}

void Wall(VoxelGrid& grid, int x, Block b)
{
    for (int z = 0; z < grid.SizeZ(); ++z)
        for (int y = 1; y < grid.SizeY(); ++y)
            grid.SetQuiet(x, y, z, b);
}

}

/// The index is asked for the nearest block all the time, and hears of each change: while it reads the island and after.
TEST(BotIsland, IndexFindsTheNearestThroughAnyEdits)
{
    VoxelGrid grid(70, 12, 50);
    Random random(3);
    const auto cell = [&] { return Cell{random.Below(70), random.Below(12), random.Below(50)}; };
    const std::array kinds{Block::Air, Block::Log, Block::Chest, Block::Stone};
    for (int i = 0; i < 300; ++i)
        grid.SetQuiet(cell(), kinds[random.Below(4)]);

    BlockIndex index(grid);
    const int logs = index.Add({Block::Log}), chests = index.Add({Block::Chest}, true, true);
    const Subscription changes = grid.Changed.Subscribe([&](const Cell& c, Block before, Block after) { index.Note(c, before, after); });
    for (int round = 0; round < 300; ++round)
    {
        index.FillSome(200);
        for (int i = 0; i < 5; ++i)
            grid.Set(cell(), kinds[random.Below(4)]);
        if (!index.Filled())
            continue;
        const Vec3 from = cell().Center();
        const auto across = [&](const Cell& c) { return Flat::DistanceXZ(from, c.Center()); };
        std::optional<Cell> nearest;
        int count = 0;
        for (int i = 0; i < grid.CellCount(); ++i)
            if (const Cell c = grid.CellAt(i); grid.Get(c) == Block::Log)
            {
                ++count;
                if (!nearest || across(c) < across(*nearest))
                    nearest = c;
            }
        ASSERT_EQ(index.Count(logs), count);
        ASSERT_EQ(index.Cheapest(logs, from, BlockIndex::Everywhere, [&](const Cell& c) { return std::optional(across(c)); }), nearest);
    }
    ASSERT_TRUE(index.Filled());
    const int known = index.Count(chests);
    for (int i = 0; i < grid.CellCount(); ++i)
        grid.Set(grid.CellAt(i), Block::Air);
    EXPECT_EQ(index.Count(logs), 0);
    EXPECT_EQ(index.Count(chests), known) << "where chests were is remembered";
}

TEST(BotIsland, WaysRespectWhatStandsThere)
{
    struct
    {
        const char* What;
        Block Wall;
        ToolTier Tier;
        bool Passes;
    } const cases[]{
        {"rock, with a pickaxe", Block::Stone, ToolTier::Wood, true},
        {"ore, with too soft a pickaxe", Block::IronOre, ToolTier::Wood, false},
        {"somebody's house", Block::Planks, ToolTier::Iron, false},
        {"lava", Block::Lava, ToolTier::Iron, false},
    };
    const StageSpec spec = StageSpec::For(1);
    for (const auto& c : cases)
    {
        VoxelGrid grid(12, 6, 12);
        Floor(grid);
        Wall(grid, 6, c.Wall);
        BotRoutes routes;
        BotRoutes::Terms terms{.World = &grid, .Spec = &spec, .Tier = c.Tier, .Lava = true};
        EXPECT_EQ(routes.Find(terms, {2, 2, 5}, {10, 2, 5}, 0.0f, false).has_value(), c.Passes) << c.What;
        EXPECT_EQ(routes.Whole(), c.Passes) << c.What;
        terms.Dig = false;
        EXPECT_FALSE(routes.Find(terms, {2, 2, 5}, {10, 2, 5}, 0.0f, false)) << c.What;
    }
}

/// Keeps away from lava, until there is no other way than past it.
TEST(BotIsland, WaysPassLavaOnlyWhenTheyMust)
{
    const StageSpec spec = StageSpec::For(1);
    VoxelGrid grid(12, 6, 12);
    Floor(grid);
    for (int z = 3; z < 12; ++z)
        grid.SetQuiet(6, 2, z, Block::Lava);
    BotRoutes routes;
    const BotRoutes::Terms terms{.World = &grid, .Spec = &spec, .Lava = true};
    const auto beside = [&] {
        const std::optional<BotRoutes::Route> way = routes.Find(terms, {2, 2, 8}, {10, 2, 8}, 0.0f, false);
        return way ? std::ranges::count_if(*way, [&](const PathStep& step) { return BotRoutes::LavaBeside(grid, step.To); }) : -1;
    };
    EXPECT_EQ(beside(), 0);
    grid.SetQuiet(6, 2, 1, Block::Bedrock);
    grid.SetQuiet(6, 3, 1, Block::Bedrock);
    grid.SetQuiet(6, 2, 0, Block::Bedrock);
    grid.SetQuiet(6, 3, 0, Block::Bedrock);
    EXPECT_GT(beside(), 0);
}

/// Far goals are walked to in legs, but only in ones that gain something.
TEST(BotIsland, WaysLeadPartOfTheWay)
{
    const StageSpec spec = StageSpec::For(1);
    for (const auto& [wall, isWorthIt] : {std::pair{40, true}, {6, false}})
    {
        VoxelGrid grid(60, 6, 8);
        Floor(grid);
        Wall(grid, wall, Block::Bedrock);
        BotRoutes routes;
        const BotRoutes::Terms terms{.World = &grid, .Spec = &spec};
        const std::optional<BotRoutes::Route> way = routes.Find(terms, {2, 2, 4}, {55, 2, 4}, 0.0f, true);
        EXPECT_EQ(way.has_value(), isWorthIt);
        EXPECT_FALSE(routes.Whole());
        EXPECT_FALSE(routes.Find(terms, {2, 2, 4}, {55, 2, 4}, 0.0f, false));
    }
}

/// By the id's UTF-16 units, so that a user keeps the same skill on every machine.
TEST(BotIsland, SkillIsTheUsersOwn)
{
    EXPECT_FLOAT_EQ(CraftBotPilot::SkillOf(""), 261.0f / 999.0f);
    EXPECT_FLOAT_EQ(CraftBotPilot::SkillOf("a"), 220.0f / 999.0f);
}

}
