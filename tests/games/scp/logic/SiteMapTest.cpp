#include <gtest/gtest.h>

#include <limits>

#include "games/scp/logic/gen/SiteGen.h"
#include "games/scp/logic/match/ScpTapRules.h"
#include "games/scp/logic/match/ScpWire.h"
#include "games/scp/logic/site/Shadows.h"
#include "games/scp/logic/site/SitePath.h"

using namespace Zuvo;
using namespace Zuvo::Games::Scp::Logic;

namespace
{

SiteMap Stage(std::string_view game, int stage = 1)
{
    return SiteGen::Build(SiteSpec::For(*ScpGames::Find(game), stage));
}

/// A map drawn by hand, north up: `#` wall, `.` floor, `o` furniture, `+` door 0.
SiteMap Drawn(const std::vector<std::string_view>& rows)
{
    SiteMap map(SiteSpec::For(*ScpGames::Find("scp173"), 1));
    map.Doors.emplace_back();
    for (size_t row = 0; row < rows.size(); ++row)
        for (size_t x = 0; x < rows[row].size(); ++x)
        {
            const int tile = map.Index(static_cast<int>(x), static_cast<int>(rows.size() - 1 - row));
            const char c = rows[row][x];
            map.Tiles[tile] = c == '#' ? Tile::Wall : c == 'o' ? Tile::Prop : c == '+' ? Tile::Door : Tile::Floor;
            if (c == '+')
                map.DoorAt[tile] = 0;
        }
    return map;
}

constexpr auto Shut = [](int) { return false; };

}

TEST(SiteMap, SightPassesFurnitureAndFeetDoNot)
{
    const SiteMap map = Drawn({"#######",
                               "#..o..#",
                               "#.....#",
                               "#..+..#",
                               "#..#..#",
                               "#######"});
    const auto line = [&](int x0, int x1, int z, DoorTest doors, bool walk) {
        return map.ClearLine(SiteMap::Center(x0, z), SiteMap::Center(x1, z), doors, walk);
    };
    EXPECT_TRUE(line(1, 5, 4, nullptr, false));
    EXPECT_FALSE(line(1, 5, 4, nullptr, true));
    EXPECT_TRUE(line(1, 5, 2, nullptr, true));
    EXPECT_FALSE(line(1, 5, 2, Shut, false));
    EXPECT_FALSE(line(1, 5, 1, nullptr, false));
    EXPECT_FALSE(line(3, 5, 1, nullptr, false)) << "it starts in a wall";
    EXPECT_TRUE(map.ClearWalk(SiteMap::Center(1, 3), SiteMap::Center(5, 3), 0.4f, nullptr));
    EXPECT_FALSE(map.ClearWalk(SiteMap::Center(1, 3), SiteMap::Center(5, 3), 0.6f, nullptr)) << "too wide for the row";
}

TEST(SiteMap, NearestFloorLooksFiveTilesFar)
{
    const SiteMap map = Drawn({"##########", "##########", "#.########", "##########"});
    EXPECT_EQ(map.NearestFloor({6.2f, 1.0f, 1.2f}), SiteMap::Center(1, 1));
    EXPECT_EQ(map.NearestFloor({7.2f, 1.0f, 1.2f}), Vec3(7.2f, 1.0f, 1.2f));
}

TEST(SitePath, GoesRoundFurnitureWithoutCuttingCorners)
{
    const SiteMap map = Drawn({"#######",
                               "#..#..#",
                               "#..#..#",
                               "#..+..#",
                               "#.oo..#",
                               "#.....#",
                               "#######"});
    SitePath paths(map);
    const Vec3 from = SiteMap::Center(1, 5), to = SiteMap::Center(5, 5);
    const auto through = paths.Find(from, to, nullptr, SitePath::WholeMap, 0.3f);
    const auto around = paths.Find(from, to, Shut, SitePath::WholeMap, 0.3f);
    ASSERT_TRUE(through && around);
    for (const auto& path : {*through, *around})
    {
        EXPECT_EQ(path.front(), from);
        EXPECT_EQ(path.back(), to);
        for (size_t i = 1; i < path.size(); ++i)
            EXPECT_TRUE(map.ClearWalk(path[i - 1], path[i], 0.3f, nullptr));
    }
    EXPECT_LT(paths.Distance(from, to, nullptr, 0), paths.Distance(from, to, Shut, 0));
    EXPECT_EQ(paths.Distance(from, to, nullptr, 2), std::numeric_limits<float>::infinity()) << "the search was cut short";
    EXPECT_FALSE(paths.Find(from, SiteMap::Center(20, 20), nullptr, 0, 0.3f));
    EXPECT_EQ(*paths.Find(from, from + Vec3(0.2f, 1.0f, 0.0f), nullptr, 0, 0.3f),
              std::vector<Vec3>{from + Vec3(0.2f, 0.0f, 0.0f)});
}

TEST(SitePath, BeginsOnTheSideOfAShutDoorThatOneLeansOn)
{
    const SiteMap map = Drawn({"#######",
                               "#..+..#",
                               "#######"});
    SitePath paths(map);
    for (const auto& [side, room] : {std::pair(-0.45f, 1), {0.45f, 5}})
        EXPECT_TRUE(paths.Find(SiteMap::Center(3, 1) + Right * side, SiteMap::Center(room, 1), Shut, SitePath::WholeMap, 0.3f)) << side;
}

TEST(SitePath, IsJustAsGoodOnceItKnowsTheSite)
{
    for (std::string_view game : {"scp173", "scp3008", "scp860"})
    {
        const SiteMap map = Stage(game, 10);
        SitePath known(map);
        const auto shut = [](int door) { return door % 20 != 0; };
        const auto ask = [&](SitePath& paths, size_t i) {
            const auto spot = [&](size_t cell) { return map.NearestFloor(map.Cells[cell % map.Cells.size()].Center()); };
            return std::min(9999.0f, paths.Distance(spot(i * 37), spot(i * 11 + 5), shut, SitePath::WholeMap));    // no way: infinite
        };
        for (size_t i = 0; i < 300; ++i)
            ask(known, i);
        int searched = 0, before = 0;
        for (size_t i = 0; i < 50; ++i)
        {
            SitePath fresh(map);
            const float way = ask(fresh, i);
            EXPECT_NEAR(ask(known, i), way, 0.02f * way + 0.01f);
            before += fresh.LastSearched();
            searched += known.LastSearched();
        }
        EXPECT_LT(searched, before * 2 / 3) << game;
    }
}

TEST(SitePath, KeepsToTheForestTrail)
{
    const SiteMap map = Stage("scp860", 12);
    SitePath paths(map);
    const auto route = paths.Find(map.Spawns[0], map.Panel, nullptr, 0, 0.3f);
    ASSERT_TRUE(route);
    for (size_t i = 1; i < route->size(); ++i)
        for (float t = 0.0f; t <= 1.0f; t += 0.1f)
            EXPECT_TRUE(map.OnTrail(glm::mix((*route)[i - 1], (*route)[i], t)));
}

TEST(StairPlan, GoesDownWithoutAStep)
{
    const SiteMap map = Stage("scp087", 4);
    const StairPlan& plan = *map.Stairs;
    for (float depth = 0.0f; depth < static_cast<float>(plan.Flights); depth += 0.05f)
    {
        const Vec3 p = plan.PointAt(depth);
        EXPECT_NEAR(map.HeightAt(p), p.y, 0.01f) << depth;
        EXPECT_NEAR(plan.Depth(map, p), depth, 0.13f);
    }
    EXPECT_EQ(plan.PointAt(-3.0f), plan.Landings.front().Center);
    EXPECT_EQ(plan.PointAt(1000.0f), plan.Landings.back().Center);
    EXPECT_EQ(plan.LandingAt(map, plan.Landings[7].Center - Vec3(0.0f, 0.0f, 0.5f)), 7);
}

TEST(VillagePlan, EveryHouseCanBeDrivenTo)
{
    for (int stage : {1, 10, 25})
    {
        const SiteMap map = Stage("scp265", stage);
        const VillagePlan& plan = *map.Village;
        ASSERT_GE(plan.Exits.size(), 2u);
        for (const VillageHouse& house : plan.Houses)
        {
            const auto route = plan.Route(plan.Exits.front(), house.Road);
            ASSERT_TRUE(route);
            EXPECT_EQ(route->back(), house.Road);
            EXPECT_EQ(static_cast<int>(route->size()) - 1, plan.Steps(house.Road)[plan.Exits.front()]);
            EXPECT_EQ(plan.HouseIn({static_cast<float>(house.X0 + house.X1 + 1) / 2.0f, 0.0f,
                                    static_cast<float>(house.Z0 + house.Z1 + 1) / 2.0f}),
                      &house);
            EXPECT_LT(plan.Nearest(house.Driveway).Distance, 0.001f);
        }
        EXPECT_FALSE(plan.Route(plan.Start, plan.Exits.front())) << "the truck stands there";
    }
}

TEST(Shadows, FallAwayFromTheLight)
{
    SiteMap map = Stage("scp280");
    const SiteCell& cell = map.Cells[map.SpawnCell];
    const SiteLamp lamp = *std::ranges::find(map.Lamps, cell.Index, &SiteLamp::Cell);
    const Vec3 feet(lamp.Position.x + 1.61f, 0.0f, lamp.Position.z);

    std::vector<CastShadow> shadows;
    Shadows::FromLamps(map, 0.29f, feet, shadows);
    EXPECT_TRUE(shadows.empty()) << "too dark";
    Shadows::FromLamps(map, 1.0f, feet, shadows);
    ASSERT_EQ(shadows.size(), 2u);
    EXPECT_NEAR(shadows[0].Length, 1.75f, 0.001f);
    EXPECT_NEAR(shadows[0].Dir.x, 1.0f, 0.001f);
    EXPECT_TRUE(Shadows::Covers(shadows[0], feet + Vec3(1.0f, 0.0f, 0.0f), 0.3f, map, nullptr));
    EXPECT_FALSE(Shadows::Covers(shadows[0], feet - Vec3(1.0f, 0.0f, 0.0f), 0.3f, map, nullptr));
    EXPECT_NEAR(Shadows::Gap(shadows[0], feet + Vec3(1.0f, 0.0f, 1.0f), 0.3f, map, nullptr), 0.4f, 0.001f);

    // A flashlight throws the shadow of everybody but its bearer.
    const ShadowLight torch{"a", feet + Vec3(-1.0f, 1.6f, 0.0f), 90.0f};
    shadows.clear();
    Shadows::Of(map, nullptr, 0.0f, "a", feet, {&torch, 1}, shadows);
    EXPECT_TRUE(shadows.empty());
    Shadows::Of(map, nullptr, 0.0f, "b", feet, {&torch, 1}, shadows);
    ASSERT_EQ(shadows.size(), 1u);
    EXPECT_EQ(shadows[0].By, "a");
}

TEST(ScpTapRules, TapsMeetTheGlassFromTheFront)
{
    const SiteMirror mirror{
        .Center = {5.0f, 0.0f, 8.0f}, .Normal = {0.0f, 0.0f, -1.0f}, .Along = {1.0f, 0.0f, 0.0f}, .HalfWidth = 1.0f};
    struct Tap
    {
        Vec3 Origin, Dir;
        float Slack, Hit;
    };
    const Vec3 ahead(0.0f, 0.0f, 1.0f);
    const Tap taps[]{
        {{5.0f, 1.5f, 4.0f}, ahead, 0.0f, 3.98f},   {{5.0f, 1.5f, 4.0f}, -ahead, 0.0f, -1.0f},
        {{5.0f, 1.5f, 10.0f}, -ahead, 0.0f, -1.0f}, {{6.1f, 1.5f, 4.0f}, ahead, 0.0f, -1.0f},
        {{6.1f, 1.5f, 4.0f}, ahead, 0.12f, 3.98f},  {{5.0f, 0.9f, 4.0f}, ahead, 0.0f, -1.0f},
        {{5.0f, 0.9f, 4.0f}, ahead, 0.12f, 3.98f},  {{5.0f, 1.5f, 4.0f}, {1.0f, 0.0f, 0.0f}, 0.0f, -1.0f},
    };
    for (const Tap& tap : taps)
        EXPECT_NEAR(ScpTapRules::RayToPane(mirror, tap.Origin, tap.Dir, tap.Slack), tap.Hit, 0.001f);

    EXPECT_EQ(ScpTapRules::SwatRank(true, false, 9.0f, false, false), 0);
    EXPECT_EQ(ScpTapRules::SwatRank(false, true, 1.8f, true, false), 1);
    EXPECT_EQ(ScpTapRules::SwatRank(false, false, 1.9f, true, true), -1);
    EXPECT_TRUE(ScpTapRules::SwatBetter(2, 5.0f, -1, 0.0f));
    EXPECT_FALSE(ScpTapRules::SwatBetter(1, 5.0f, 1, 4.0f));
    EXPECT_FALSE(ScpTapRules::SwatBetter(-1, 0.0f, -1, 9.0f));
}

TEST(ScpWire, RoundsToWholeCentimetres)
{
    EXPECT_EQ(ScpWire::Cm(0.125f), 13);
    EXPECT_EQ(ScpWire::Cm(-0.125f), -13);
    EXPECT_EQ(ScpWire::Meters(13), 0.13f);
}
