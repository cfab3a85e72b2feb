#include <gtest/gtest.h>

#include "engine/physics/Physics.h"
#include "games/quillnap/valley/EggWorld.h"

namespace Zuvo::Games::Quillnap::Testing
{

class Ground : public testing::Test
{
protected:
    Ground() : Solids(World.Create("Ground").Add<EggWorld>()) {}
    ~Ground() override { EggWorld::LocalBody = [] { return std::nullopt; }; }

    /// What a straight way on the ground runs into, or "".
    std::string InTheWay(const Vec3& from, const Vec3& to)
    {
        const auto hit = Physics::In(World).Ray(from + Up, to - from, glm::distance(from, to), Layers::All);
        return hit ? hit->Target->Owner().Name : "";
    }

    Zuvo::World World;
    EggWorld& Solids;
};

TEST_F(Ground, StopsPlayersWhereSomethingStands)
{
    Solids.Build(true);
    const ValleyLayout& layout = ValleyLayout::Current();
    const Vec3& gate = ValleyLayout::Plot(5).Gate;
    const struct
    {
        Vec3 From, To;
        const char* Name;
    } ways[] = {
        {{0, 0, -60}, {0, 0, 60}, ""},                              // the road is free
        {{0, 0, 45}, {-45, 0, 45}, "TrailShop"},
        {{51, 0, 40}, {51, 0, 46}, "Frog"},
        {{-50, 0, 24}, {-60, 0, 24}, ""},                           // portals are walked into
        {{20, 0, 80}, {20, 0, 100}, "ArchPillar"},
        {gate - Right, gate + Right, ""},
        {ValleyLayout::Plot(5).Local(8, PlotSpec::PadX), ValleyLayout::Plot(5).Local(11, PlotSpec::PadX), "TreadmillConsole"},
        {{0, 0, -90}, {0, 0, -100}, "RidgeNear"},
        {{2290, 0, 100}, {2300, 0, 100}, "DimensionRidgeEast"},
        {{2290, 0, 45}, {2300, 0, 45}, ""},                         // the train's way out
        {{2590, 0, 45}, {2575, 0, 45}, ""},
        {{2215, 0.6f, 37}, {2220.7f, 2.45f, 37}, "TicketSign"},     // or the camera of whoever comes from the hollow looks at its back
        {layout.VaultSpot - Vec3(3, 0, 0), layout.VaultSpot, "Vault"},
        {layout.LavaPools[0].Centre - Vec3(layout.LavaPools[0].RadiusX + 3, 0, 0), layout.LavaPools[0].Centre, "Lava"},
    };
    for (const auto& way : ways)
        EXPECT_EQ(InTheWay(way.From, way.To), way.Name) << way.From.x << ' ' << way.From.z;
    EXPECT_EQ(Solids.SideColliders(), Solids.SideCollidersTotal());
    const int colliders = Solids.ColliderCount();
    Solids.Build(false);
    EXPECT_EQ(Solids.ColliderCount(), colliders);
}

TEST_F(Ground, ClientsBuildTheSidesAroundTheirPlayer)
{
    std::optional<Vec3> body;
    EggWorld::LocalBody = [&] { return body; };
    Solids.Build(false);
    World.Frame(0.02);
    EXPECT_EQ(Solids.SideColliders(), 0);
    EXPECT_TRUE(Solids.SidesReady());    // there is no player who would have to wait

    const ValleySides& sides = ValleyLayout::Current().Sides;
    const auto near =
        std::find_if(sides.Props.begin(), sides.Props.end(), [](const Prop& prop) { return prop.Blocks() && std::abs(prop.Position.x) > 800; });
    body = near->Position + Vec3(near->Radius + 10, 0, 0);
    EXPECT_FALSE(Solids.SidesReady());
    World.Frame(0.02);
    EXPECT_TRUE(Solids.SidesReady());
    EXPECT_NE(InTheWay(*body, near->Position), "");
    for (int i = 0; i < 100; ++i)
        World.Frame(0.02);
    const int around = Solids.SideColliders();
    EXPECT_LT(around, Solids.SideCollidersTotal() / 10);
    body->z += 15;
    World.Frame(0.02);
    EXPECT_EQ(Solids.SideColliders(), around);    // a few steps change nothing
    body->z += 300;
    for (int i = 0; i < 100; ++i)
        World.Frame(0.02);
    EXPECT_GT(Solids.SideColliders(), around);
}

TEST_F(Ground, TheBossIsSolidWhileItIsUp)
{
    Solids.SetBoss(true, {0, 9, 300}, RiftBoss::Mech);    // too early: nothing stands yet
    Solids.Build(true);
    EXPECT_EQ(InTheWay({0, 0, 290}, {0, 0, 300}), "");
    Solids.SetBoss(true, {0, 9, 300}, RiftBoss::Mech);
    EXPECT_EQ(InTheWay({0, 0, 290}, {0, 0, 300}), "RiftBoss");
    Solids.SetBoss(true, {4, 9, 300}, RiftBoss::Overlord);
    EXPECT_EQ(InTheWay({0, 0, 290}, {0, 0, 310}), "");
    Solids.SetBoss(false, {}, RiftBoss::Overlord);
    EXPECT_EQ(InTheWay({4, 0, 290}, {4, 0, 300}), "");
}

}
