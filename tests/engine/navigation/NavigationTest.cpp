#include <gtest/gtest.h>

#include "engine/navigation/Forest.h"

using namespace Zuvo;

namespace
{

void Play(Forest& forest, float seconds)
{
    for (int i = 0; i < static_cast<int>(seconds * 60.0f); ++i)
        forest.Ground.Frame(1.0 / 60.0);
}

float FlatDistance(const Vec3& a, const Vec3& b)
{
    return std::hypot(a.x - b.x, a.z - b.z);
}

}

TEST(NavigationMesh, LiesOnTheGroundAndOnNothingElse)
{
    Forest forest(60.0f);
    forest.AddBox({10.0f, 1.0f, 0.0f}, {6.0f, 2.0f, 6.0f});                              // a block to stand on, with no cave inside
    forest.AddBox({20.0f, 0.6f, 0.0f}, {8.0f, 1.2f, 8.0f}).Add<NotWalkable>();           // a pond
    forest.AddBox({30.0f, 1.0f, 0.0f}, {6.0f, 2.0f, 6.0f}, NoRotation, "Barricade");     // not baked
    forest.AddBox({40.0f, 1.0f, 0.0f}, {6.0f, 2.0f, 6.0f}).SetActive(false);
    forest.AddBox({50.0f, 1.7f, 0.0f}, {6.0f, 0.2f, 6.0f});                              // too low to go under
    EXPECT_FALSE(forest.Mesh.FindNearest(Zero, 8.0f)) << "not baked yet";
    forest.Bake();

    struct Case
    {
        Vec3 Place;
        float Reach;
        std::optional<Vec3> Nearest;
    };
    for (const Case& c : std::initializer_list<Case>{{{0.0f, 0.0f, 0.0f}, 1.5f, Zero},
                                                     {{0.0f, 5.0f, 0.0f}, 4.0f, {}},
                                                     {{0.0f, 5.0f, 0.0f}, 6.0f, Zero},
                                                     {{10.0f, 0.0f, 0.0f}, 1.5f, {}},
                                                     {{10.0f, 0.0f, 0.0f}, 3.0f, Vec3(10.0f, 2.0f, 0.0f)},
                                                     {{20.0f, 0.0f, 0.0f}, 4.0f, {}},
                                                     {{20.0f, 1.2f, 0.0f}, 1.0f, {}},
                                                     {{30.0f, 0.0f, 0.0f}, 1.5f, Vec3(30.0f, 0.0f, 0.0f)},
                                                     {{40.0f, 0.0f, 0.0f}, 1.5f, Vec3(40.0f, 0.0f, 0.0f)},
                                                     {{50.0f, 0.0f, 0.0f}, 1.5f, {}}})
    {
        const std::optional<Vec3> nearest = forest.Mesh.FindNearest(c.Place, c.Reach);
        ASSERT_EQ(nearest.has_value(), c.Nearest.has_value()) << c.Place.x << " " << c.Place.y;
        EXPECT_LT(glm::distance(nearest.value_or(Zero), c.Nearest.value_or(Zero)), 0.01f) << c.Place.x << " " << c.Place.y;
    }
}

TEST(NavigationMesh, HasNoCavesInsideHills)
{
    Forest forest(60.0f);
    AddHill(forest.Root.AddChild("Hill"));
    forest.Bake();
    EXPECT_NEAR(forest.Mesh.FindNearest(Zero, 8.0f).value_or(Zero).y, 2.5f, 0.2f);
    EXPECT_FALSE(forest.Mesh.FindNearest(Zero, 1.5f));
}

TEST(NavigationMesh, FindsWaysAroundThingsOrSaysHowFarTheyLead)
{
    Forest forest(60.0f);
    forest.AddBox({10.0f, 1.0f, 0.0f}, {1.0f, 2.0f, 20.0f});
    for (const float side : {-5.0f, 5.0f})    // a yard without a gate
    {
        forest.AddBox({-50.0f + side, 1.0f, 0.0f}, {0.5f, 2.0f, 10.5f});
        forest.AddBox({-50.0f, 1.0f, side}, {10.5f, 2.0f, 0.5f});
    }
    forest.Bake();

    const NavigationPath around = forest.Mesh.FindPath(Zero, {20.0f, 0.0f, 1.0f});
    EXPECT_EQ(around.Status, PathStatus::Complete);
    ASSERT_EQ(around.Corners.size(), 4u);
    EXPECT_LT(glm::distance(around.Corners[0], Zero), 0.01f);
    EXPECT_NEAR(std::abs(around.Corners[1].z), 10.4f, 0.4f);
    EXPECT_LT(glm::distance(around.Corners[3], Vec3(20.0f, 0.0f, 1.0f)), 0.01f);

    const NavigationPath blocked = forest.Mesh.FindPath(Zero, {-50.0f, 0.0f, 0.0f});
    EXPECT_EQ(blocked.Status, PathStatus::Partial);
    EXPECT_NEAR(blocked.Corners.back().x, -44.4f, 0.6f);
    EXPECT_EQ(forest.Mesh.FindPath(Zero, {0.0f, 30.0f, 0.0f}).Status, PathStatus::Invalid);
}

TEST(NavigationMesh, ClosesWithDenDoorsButLeadsThroughBarricades)
{
    for (const float heading : {0.0f, 30.0f, 200.0f})
    {
        Forest forest(60.0f);
        Object& hut = forest.AddHut({20.0f, 0.0f, 5.0f}, heading);
        Object& door = hut.AddChild("Door");
        door.SetLocalPosition({0.0f, 1.2f, -1.7f});
        NavigationObstacle& shut = door.Add<NavigationObstacle>(Vec3(1.8f, 2.4f, 0.6f), Zero, true);
        Object& barricade = hut.AddChild("Barricade");
        barricade.SetLocalPosition({0.0f, 0.0f, -5.0f});
        barricade.Add<NavigationObstacle>(Vec3(4.0f, 2.0f, 0.6f), Up);
        forest.Bake();

        const Vec3 inside = hut.Position(), outside = TransformPoint(hut.LocalToWorld(), {0.0f, 0.0f, -10.0f});
        const auto statusOf = [&] { return forest.Mesh.FindPath(outside, inside).Status; };
        EXPECT_EQ(statusOf(), PathStatus::Partial) << heading;
        shut.SetEnabled(false);
        EXPECT_EQ(statusOf(), PathStatus::Complete) << heading;
        EXPECT_EQ(forest.Mesh.FindPath(outside, inside).Corners.size(), 2u) << "straight through the barricade";
        shut.SetEnabled(true);
        EXPECT_EQ(statusOf(), PathStatus::Partial) << heading;
        door.SetLocalPosition({0.0f, 1.2f, -20.0f});
        EXPECT_EQ(statusOf(), PathStatus::Complete) << heading;
        door.SetLocalPosition({0.0f, 1.2f, -1.7f});
        EXPECT_EQ(statusOf(), PathStatus::Partial) << heading;
        door.DestroyNow();
        EXPECT_EQ(statusOf(), PathStatus::Complete) << heading;
    }
}

TEST(NavigationAgent, WalksToItsGoalAndStopsBeforeIt)
{
    Forest forest(60.0f);
    forest.AddBox({5.0f, 1.0f, 0.0f}, {1.0f, 2.0f, 6.0f});
    forest.Bake();
    NavigationAgent& agent = forest.AddAgent(Zero);
    agent.Speed = 4.0f;
    const Vec3 goal{10.0f, 0.0f, 0.0f};
    const auto place = [&] { return agent.Owner().Position(); };
    agent.SetDestination(goal);
    Play(forest, 1.0f);
    EXPECT_TRUE(agent.HasPath());
    EXPECT_NEAR(glm::length(agent.Velocity()), 4.0f, 0.2f);
    EXPECT_NEAR(std::abs(agent.SteeringTarget().z), 3.4f, 0.4f) << "the corner of the wall";
    EXPECT_NEAR(DeltaAngle(HeadingOf(agent.Owner().ForwardAxis()), HeadingOf(agent.SteeringTarget() - place())), 0.0f, 20.0f);

    agent.Stop();
    Play(forest, 0.5f);
    const Vec3 stood = place();
    Play(forest, 0.5f);
    EXPECT_EQ(place(), stood);
    agent.Resume();
    Play(forest, 3.0f);
    EXPECT_NEAR(FlatDistance(place(), goal), 0.3f, 0.06f);

    agent.StoppingDistance = 2.2f;
    agent.SetDestination({20.0f, 0.0f, 0.0f});
    Play(forest, 4.0f);
    EXPECT_NEAR(FlatDistance(place(), {20.0f, 0.0f, 0.0f}), 2.2f, 0.06f);
}

TEST(NavigationAgent, KeepsItsFeetOnTheGround)
{
    Forest forest(60.0f);
    forest.AddBox({8.0f, 0.0f, 0.0f}, {10.0f, 2.0f, 4.0f}, AngleAxis(20.0f, Forward));
    forest.Bake();
    NavigationAgent& agent = forest.AddAgent(Zero);
    agent.SetDestination({11.0f, 3.0f, 0.0f});
    float highest = 0.0f;
    for (int i = 0; i < 300; ++i)
    {
        Play(forest, 1.0f / 60.0f);
        const Vec3 feet = agent.Owner().Position();
        const auto ground = Physics::In(forest.Ground).Ray(feet + Up, -Up, 5.0f, Layers::Only(Layers::Find("World")));
        EXPECT_NEAR(ground->Distance, 1.0f, 0.001f);
        highest = std::max(highest, feet.y);
    }
    EXPECT_GT(highest, 1.5f);
}

TEST(NavigationAgent, IsHeldUpByBarricadesUntilTheyFall)
{
    Forest forest(60.0f);
    Object& barricade = forest.Root.AddChild("Barricade");
    barricade.SetLocalPosition({10.0f, 0.0f, 0.0f});
    barricade.SetLocalRotation(AngleAxis(90.0f, Up));
    barricade.Add<NavigationObstacle>(Vec3(4.0f, 2.0f, 0.6f), Up);
    forest.Bake();
    for (const double frame : {1.0 / 60.0, 0.5})
    {
        NavigationAgent& agent = forest.AddAgent(Zero);
        agent.Speed = 6.0f;
        agent.SetDestination({20.0f, 0.0f, 0.0f});
        for (double time = 0.0; time < 5.0; time += frame)
            forest.Ground.Frame(frame);
        EXPECT_NEAR(agent.Owner().Position().x, 9.35f, 0.02f);
        EXPECT_GT(agent.SteeringTarget().x, 15.0f) << "it still wants through, so that it finds what to attack";
        EXPECT_LT(glm::length(agent.Velocity()), 0.5f);
        barricade.SetActive(false);
        Play(forest, 3.0f);
        EXPECT_NEAR(agent.Owner().Position().x, 19.7f, 0.06f);
        barricade.SetActive(true);
        agent.Owner().DestroyNow();
    }
}

TEST(NavigationAgent, WaitsAtAShutDoorAndGoesInWhenItOpens)
{
    Forest forest(60.0f);
    Object& hut = forest.AddHut({10.0f, 0.0f, 0.0f}, 90.0f);
    NavigationObstacle& door = hut.AddChild("Door").Add<NavigationObstacle>(Vec3(1.8f, 2.4f, 0.6f), Vec3(0.0f, 1.2f, -1.7f), true);
    forest.Bake();
    NavigationAgent& agent = forest.AddAgent(Zero);
    agent.SetDestination(hut.Position());
    Play(forest, 6.0f);
    EXPECT_GT(FlatDistance(agent.Owner().Position(), hut.Position()), 2.0f);
    door.SetEnabled(false);
    Play(forest, 6.0f);
    EXPECT_NEAR(FlatDistance(agent.Owner().Position(), hut.Position()), 0.3f, 0.06f);
}

TEST(NavigationAgent, NeedsTheMeshUnderItsFeet)
{
    Forest forest(60.0f);
    NavigationAgent& early = forest.AddAgent(Zero);
    forest.Bake();
    EXPECT_FALSE(early.IsOnMesh());
    early.SetDestination(Right * 10.0f);
    Play(forest, 1.0f);
    EXPECT_EQ(early.Owner().Position(), Zero) << "off the mesh it ignores orders";
    EXPECT_FALSE(early.HasPath());
    EXPECT_FALSE(early.Warp({0.0f, 30.0f, 0.0f}));
    EXPECT_TRUE(early.Warp({3.0f, 0.0f, 0.0f}));
    early.SetDestination(Right * 10.0f);
    Play(forest, 4.0f);
    EXPECT_NEAR(early.Owner().Position().x, 9.7f, 0.06f);

    early.Owner().SetActive(false);
    EXPECT_FALSE(early.IsOnMesh());
    EXPECT_FALSE(early.Warp(Zero));
    early.Owner().SetActive(true);
    EXPECT_TRUE(early.IsOnMesh());
    EXPECT_TRUE(early.Warp(Zero));
    Play(forest, 1.0f);
    EXPECT_NEAR(glm::length(early.Owner().Position()), 0.0f, 0.01f) << "the old goal is forgotten";
}

TEST(NavigationAgent, HuntsInAPackWithoutLosingItsWay)
{
    Forest forest(100.0f, 300);
    forest.Bake();
    std::vector<NavigationAgent*> pack;
    Random chance(2);
    while (pack.size() < 30)
    {
        const Vec3 place = HeadingVector(chance.Range(0.0f, 360.0f)) * chance.Range(30.0f, 80.0f);
        NavigationAgent& wolf = forest.AddAgent(place);
        wolf.Speed = 6.0f;
        wolf.Avoidance = AvoidanceQuality::Low;
        wolf.Warp(place);
        pack.push_back(&wolf);
    }
    Vec3 prey = Zero;
    for (int think = 0; think < 150; ++think)    // 30 s; the prey runs in circles
    {
        prey = HeadingVector(static_cast<float>(think) * 4.0f) * 10.0f;
        for (NavigationAgent* wolf : pack)
            wolf->SetDestination(prey);
        Play(forest, 0.2f);
    }
    for (size_t i = 0; i < pack.size(); ++i)
    {
        EXPECT_LT(FlatDistance(pack[i]->Owner().Position(), prey), 12.0f) << i;
        for (size_t j = 0; j < i; ++j)
            EXPECT_GT(FlatDistance(pack[i]->Owner().Position(), pack[j]->Owner().Position()), 0.4f) << i << " stands in " << j;
    }
}
