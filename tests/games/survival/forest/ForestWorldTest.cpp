#include <gtest/gtest.h>

#include "engine/physics/Physics.h"
#include "games/survival/forest/SurvivalWorldBuilder.h"
#include "games/survival/logic/forest/ForestPlacement.h"
#include "games/survival/logic/forest/PondPlan.h"
#include "games/survival/logic/forest/ShrinePlan.h"
#include "platform/core/ZuvoLayers.h"

namespace Zuvo::Games::Survival::Testing
{

namespace Map = SurvivalLayout;

class Forest : public testing::TestWithParam<uint64_t>
{
protected:
    Forest()
    {
        const auto dens = ScoutPlan::For(Seed);
        World.Build(Seed, dens);
    }

    /// What a straight way at a height runs into, or "".
    std::string InTheWay(const Vec3& from, const Vec3& to, float height = 0.5f)
    {
        const auto hit = Physics::In(Here).Ray(from + Up * height, to - from, glm::distance(from, to), Layers::All);
        return hit ? hit->Target->Owner().Name : "";
    }
    PathStatus Way(const Vec3& from, const Vec3& to, float near = 3)
    {
        NavigationMesh& ground = *World.EnsureNavMesh();
        const auto start = ground.FindNearest(from, near), end = ground.FindNearest(to, near);
        return start && end ? ground.FindPath(*start, *end).Status : PathStatus::Invalid;
    }

    const uint64_t Seed = GetParam();
    Zuvo::World Here;
    SurvivalWorldBuilder& World = Here.Create("Forest").Add<SurvivalWorldBuilder>();
};

INSTANTIATE_TEST_SUITE_P(Seeds, Forest, testing::Values(3, 1234567));

TEST_P(Forest, IsSolidWhereSomethingStands)
{
    const auto& shed = Map::ShedA();
    const ShrineSpec shrine = ShrinePlan::For(Seed);
    const PondSpec lake = PondPlan::For(Seed).front();
    const struct
    {
        Vec3 From, To;
        const char* Name;
    } ways[] = {
        {{-3, 0, -5}, {3, 0, -5}, ""},
        {Map::Workbench - Right * 3.0f, Map::Workbench, "Workbench"},
        {Map::Grinder - Right * 3.0f, Map::Grinder, "Stand"},
        {shed.Local(0, 4), shed.Local(0, 0), ""},    // the door
        {shed.Local(1.35f, 4), shed.Local(1.35f, 0), "Front"},
        {shed.Local(0, -4), shed.Local(0, 0), "Back"},
        {ShrinePlan::Local(shrine, 0, 12), ShrinePlan::Local(shrine, 0, 0), ""},
        {ShrinePlan::Local(shrine, 12, 0), ShrinePlan::Local(shrine, 0, 0), "Side"},
        {lake.Center + Right * (lake.RadiusX + 2), lake.Center, "Water"},
        {{0, 0, Map::HalfSize - 2}, {0, 0, Map::HalfSize + 2}, "Border"},
    };
    for (const auto& way : ways)
        EXPECT_EQ(InTheWay(way.From, way.To), way.Name) << way.From.x << ' ' << way.From.z;
}

TEST_P(Forest, ChangesWithTheGame)
{
    const Vec3 socket = Map::BarricadeSockets()[2];
    BarricadeView& barricade = *World.Barricade(3);
    EXPECT_EQ(InTheWay(socket * 0.8f, socket * 1.2f), "");
    barricade.Set(true, 0.5f);
    EXPECT_EQ(InTheWay(socket * 0.8f, socket * 1.2f), "Blocker");
    EXPECT_EQ(World.Barricade(0), nullptr);
    EXPECT_EQ(World.Barricade(9), nullptr);

    const auto nodes = Map::Nodes(Seed);
    const NodeSpec& tree = *std::ranges::find(nodes, NodeKind::Tree, &NodeSpec::Kind);
    const Vec3 beside = tree.Position + Right;
    EXPECT_EQ(InTheWay(beside, tree.Position), "Tree");
    World.SetFelled(tree.Id, true);
    EXPECT_EQ(InTheWay(beside, tree.Position, 1), "") << "arrows fly over stumps";
    EXPECT_EQ(InTheWay(beside, tree.Position), "Tree");
    World.SetFelled(tree.Id, false);
    EXPECT_EQ(InTheWay(beside, tree.Position, 4), "Tree");
}

TEST_P(Forest, LeadsEverywhere)
{
    for (const Vec3& place : {Map::AbandonedCamp, Map::RadioTower + Vec3(3, 0, 3), Map::OldTruck + Vec3(4, 0, 0), Map::RangerCamp, Map::RangerTower,
                              Map::AbandonedBus + Vec3(0, 0, -8), Map::Graveyard, Map::CoalPit, ShrinePlan::For(Seed).Center})
        EXPECT_EQ(Way(place, {3, 0, 0}), PathStatus::Complete) << place.x << ' ' << place.z;
    for (const BuildingSpec& building : Map::Buildings())
        EXPECT_EQ(Way(building.Center, {3, 0, 0}, 1), PathStatus::Complete) << NameOf(building.Kind);
    for (const NodeSpec& node : Map::Nodes(Seed))
        EXPECT_EQ(Way(node.Position, {3, 0, 0}, 2.5f), PathStatus::Complete) << NameOf(node.Kind) << node.Id;
    for (const bool night : {false, true})
        for (const Vec3& spawn : Map::ZombieSpawns(2, night))
            EXPECT_EQ(Way(spawn, {3, 0, 0}, 6), PathStatus::Complete) << spawn.x << ' ' << spawn.z;
    for (const PondSpec& pond : PondPlan::For(Seed))
        EXPECT_FALSE(World.EnsureNavMesh()->FindNearest(pond.Center, 2));
}

/// Scouts stay in until somebody opens. Barricades let paths through: creatures come to them and tear them down.
TEST_P(Forest, DoorsShutWaysAndBarricadesDont)
{
    for (const ScoutDen& den : World.Dens())
    {
        World.SetDenOpen(den.Scout, false);
        EXPECT_EQ(Way(den.Center, {3, 0, 0}, 1), PathStatus::Partial) << den.Scout;
        World.SetDenOpen(den.Scout, true);
        EXPECT_TRUE(World.IsDenOpen(den.Scout));
        EXPECT_EQ(Way(den.Center, {3, 0, 0}, 1), PathStatus::Complete) << den.Scout;
    }
    for (int socket = 1; socket <= 8; ++socket)
        World.Barricade(socket)->Set(true, 1);
    const Vec3 outside = Map::BarricadeSockets()[1] * 1.5f, inside = Map::BarricadeSockets()[1] * 0.5f;
    const NavigationPath through = World.EnsureNavMesh()->FindPath(outside, inside);
    EXPECT_EQ(through.Status, PathStatus::Complete);
    float length = 0;
    for (size_t i = 1; i < through.Corners.size(); ++i)
        length += glm::distance(through.Corners[i - 1], through.Corners[i]);
    EXPECT_LT(length, 13) << "around it takes longer";
}

/// Phones build it from the seed alone.
TEST(ForestProps, AreDrawnAlikeAndKeepClear)
{
    for (const uint64_t seed : {5, 99, 424242})
    {
        const std::vector<PropSpec> props = Map::Props(seed);
        EXPECT_EQ(props, Map::Props(seed));
        const auto fixed = std::ranges::find(props, PropKind::Tent, &PropSpec::Kind);
        EXPECT_EQ(props.end() - fixed, 40);
        for (auto prop = props.begin(); prop != fixed; ++prop)
            EXPECT_FALSE(Map::NearDen(prop->Position, Map::DenCenters(seed), 1.5f));
    }
    EXPECT_NE(Map::Props(5), Map::Props(99));
}

}
