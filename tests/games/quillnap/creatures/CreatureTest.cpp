#include "games/quillnap/creatures/Sheet.h"

#include "games/quillnap/creatures/FrogRig.h"
#include "games/quillnap/creatures/MountRig.h"
#include "games/quillnap/creatures/bosses/MechRig.h"
#include "games/quillnap/creatures/bosses/OverlordRig.h"
#include "games/quillnap/creatures/bosses/WhiskRig.h"

namespace Zuvo::Games::Quillnap::Testing
{

class BossSheets : public Sheet
{
protected:
    template <typename Rig, typename Pose>
    void ShowPoses(const std::vector<std::pair<const char*, Pose>>& poses, float size, const std::string& name, float lift = 0)
    {
        std::vector<std::unique_ptr<Rig>> rigs;
        std::vector<Cell> cells;
        for (const auto& [caption, pose] : poses)
            cells.push_back({caption, [&, pose](Object& stand)
            {
                Pose turned = pose;
                turned.Yaw += 150;
                rigs.push_back(std::make_unique<Rig>(stand, Kit));
                stand.SetPosition({0, lift, 0});
                rigs.back()->Pose(turned);
            }});
        Show(cells, 4, size, name, 0);
    }
};

TEST_F(BossSheets, Mech)
{
    ShowPoses<MechRig, MechPose>({{"stands", {}},
                                  {"treads", {.Time = 0.4f, .Walk = 1}},
                                  {"lands", {.Rise = 0.875f}},
                                  {"fires rockets", {.Recoil = 1, .Phase = 2}},
                                  {"charges its beam", {.Time = 1, .Walk = 1, .Charge = 1, .Twist = -60, .Phase = 3}},
                                  {"lost an arm and two cells", {.Time = 1.3f, .Walk = 1, .Broken = 0b100011, .Phase = 2, .Hurt = 1}},
                                  {"switched off", {.Power = 0}},
                                  {"beaten", {.Fall = 0.8f, .Power = 0.3f}}}, 10.5f, "boss-mech");
}

TEST_F(BossSheets, Overlord)
{
    ShowPoses<OverlordRig, OverlordPose>({{"stands", {}},
                                          {"rises", {.Rise = 0.55f}},
                                          {"raises an arm", {.SlamArm = 1, .SlamWindup = 1, .Phase = 2}},
                                          {"slams", {.SlamArm = 1, .SlamWindup = 1, .SlamStrike = 0.2f, .Phase = 2}},
                                          {"winds up to sweep", {.SweepWindup = 1}},
                                          {"sweeps", {.SweepWindup = 1, .SweepSpin = 0.35f, .Phase = 3}},
                                          {"lost an arm", {.Time = 2, .Broken = 1, .Phase = 3}},
                                          {"sinks", {.Sink = 0.6f, .Time = 1}}}, 12.5f, "boss-overlord");
}

TEST_F(BossSheets, Whisk)
{
    ShowPoses<WhiskRig, WhiskPose>({{"hovers", {}},
                                    {"arrives", {.Arrive = 0.9f}},
                                    {"talks", {.Time = 0.5f, .Talk = 1}},
                                    {"shakes his whisk", {.Time = 0.1f, .Shake = 1}}}, 3.6f, "boss-whisk", 1);
}

TEST_F(BossSheets, Frog)
{
    std::vector<std::unique_ptr<FrogRig>> frogs;
    const auto frog = [&](Object& stand) -> FrogRig& { return *frogs.emplace_back(std::make_unique<FrogRig>(stand, Kit)); };
    const auto play = [](FrogRig& rig, float seconds, const std::optional<Vec3>& target = std::nullopt, float dark = 0)
    {
        for (float t = 0; t < seconds; t += 0.02f)
            rig.Animate(0.02f, target, dark);
    };
    const auto fed = [&](float seconds)
    {
        return [&, seconds](Object& stand)
        {
            FrogRig& rig = frog(stand);
            rig.Burp();
            play(rig, seconds);
        };
    };
    Show({{"sits", [&](Object& stand) { play(frog(stand), 0.5f); }},
          {"looks at a player", [&](Object& stand) { play(frog(stand), 0.8f, Vec3(-6, 1.5f, -4)); }},
          {"catches a fly", [&](Object& stand) { play(frog(stand), 7.2f); }},
          {"at night", [&](Object& stand) { play(frog(stand), 0.5f, std::nullopt, 1); }},
          {"fed: swells", fed(0.32f)},
          {"burps", fed(0.6f)},
          {"is pleased", fed(1.1f)}}, 4, 4.2f, "frog");
}

TEST_F(BossSheets, Mounts)
{
    std::vector<std::unique_ptr<MountRig>> mounts;
    std::vector<Cell> cells;
    for (const char* id : {"blossom.deer", "woods.barkbear", "meadow.chick", "lake.frog", "crater.lavacrab", "meadow.bunny"})
        for (const bool grounded : {true, false})
            cells.push_back({std::string(id) + (grounded ? " runs" : " jumps"), [&, id, grounded](Object& stand)
            {
                MountRig& rig = *mounts.emplace_back(std::make_unique<MountRig>(stand, Kit, SpeciesCatalog::ById(id)->Index,
                                                                                Mutation::None));
                rig.Show(true);
                for (int i = 0; i < 40; ++i)
                    rig.Pose(Zero, Euler(0, 150, 0), 6, grounded, 0.02f);
            }});
    Show(cells, 4, 2.2f, "mounts");
}

struct Creatures : testing::Test
{
    Zuvo::World World;
    EggArtKit Kit;
    Object& Stand = World.Create("Stand");
};

TEST_F(Creatures, TheFrogCroaksOnceACycleAndBurpsWhenFed)
{
    FrogRig frog(Stand, Kit);
    int croaks = 0, burps = 0, puffs = 0;
    const Subscription croaked = FrogRig::Croaked().Subscribe([&](const Vec3& mouth)
    {
        ++croaks;
        EXPECT_NEAR(mouth.y, 1.46f, 0.1f);
    });
    const Subscription burped = FrogRig::Burped().Subscribe([&](const Vec3&) { ++burps; });
    const auto play = [&](float seconds)
    {
        for (float t = 0; t < seconds; t += 0.02f)
        {
            frog.Animate(0.02f, std::nullopt, 0);
            puffs += frog.TakePuff();
        }
    };
    play(5 * FrogRig::CroakCycle);
    EXPECT_EQ(croaks, 5);
    EXPECT_EQ(burps, 0);
    frog.Burp();
    play(0.3f);
    frog.Burp();    // fed again before it came to that
    play(2);
    EXPECT_EQ(burps, 1);
    EXPECT_EQ(puffs, 1);
}

TEST_F(Creatures, TheMechsPartsAreWhereTheyAreSeen)
{
    MechRig mech(Stand, Kit);
    const auto near = [](const Vec3& a, const Vec3& b) { return glm::distance(a, b) < 0.05f; };
    mech.Pose({.Yaw = 90});
    EXPECT_TRUE(near(mech.Core(), {0.85f, 4.8f, 0}));
    EXPECT_TRUE(near(mech.Muzzle(1), {2.1f, 5.2f, -3.4f}));
    EXPECT_TRUE(near(Vec3(mech.CellMatrix(0)[3]), {-1.5f, 6.2f, 1.6f}));
    EXPECT_EQ(mech.CellMatrix(4), Mat4(1.0f));

    // It sinks to its knees, its feet don't.
    for (const MechPose& pose : {MechPose{}, MechPose{.Power = 0}, MechPose{.Rise = 0.875f}, MechPose{.Time = 3.4f, .Walk = 1}})
    {
        mech.Pose(pose);
        EXPECT_NEAR(mech.Foot(0).y, 0, 0.01f);
        EXPECT_NEAR(mech.Foot(1).y, 0, 0.01f);
    }
    mech.Pose({.Rise = 0});
    EXPECT_NEAR(mech.Foot(0).y, 34, 0.1f);

    mech.Pose({.Broken = 0b010001});
    EXPECT_LT(glm::length(Vec3(mech.CellMatrix(0)[0])), 0.01f);
    EXPECT_LT(glm::length(Vec3(mech.ArmMatrix(0)[0])), 0.01f);
    EXPECT_NEAR(glm::length(Vec3(mech.ArmMatrix(1)[0])), 1, 0.01f);
}

TEST_F(Creatures, TheOverlordTurnsOnceInASweep)
{
    OverlordRig overlord(Stand, Kit);
    overlord.Pose({.Yaw = 20, .SweepWindup = 1, .SweepSpin = 0.5f});
    EXPECT_NEAR(DeltaAngle(200, HeadingOf(overlord.Root->ForwardAxis())), 0, 0.1f);
    overlord.Pose({.Yaw = 20, .SweepSpin = 1});
    EXPECT_NEAR(DeltaAngle(20, HeadingOf(overlord.Root->ForwardAxis())), 0, 0.1f);
    overlord.Pose({.Rise = 0});
    EXPECT_LT(overlord.HeadPoint().y, 0);
}

TEST_F(Creatures, MountsAreHeardAtEachStep)
{
    constexpr struct
    {
        const char* Id;
        float Speed;
        bool Grounded;
        int Steps;
    } Cases[] = {{"meadow.bunny", MountRig::Stride, true, 20}, {"meadow.bunny", 0.4f, true, 0},
                 {"meadow.bunny", MountRig::Stride, false, 0}};
    for (const auto& c : Cases)
    {
        MountRig mount(Stand, Kit, SpeciesCatalog::ById(c.Id)->Index, Mutation::None);
        EXPECT_FALSE(mount.Shown());
        const auto run = [&](float seconds)
        {
            for (float t = 0; t < seconds; t += 0.02f)
                mount.Pose({1, 2, 3}, NoRotation, c.Speed, c.Grounded, 0.02f);
        };
        run(2);
        int steps = 0;
        const Subscription heard = MountRig::Stepped().Subscribe([&](const Vec3& at, int species)
        {
            ++steps;
            EXPECT_EQ(at, Vec3(1, 2, 3));
            EXPECT_EQ(species, mount.Species);
        });
        run(10);
        EXPECT_NEAR(steps, c.Steps, 1) << c.Speed;
    }
}

}
