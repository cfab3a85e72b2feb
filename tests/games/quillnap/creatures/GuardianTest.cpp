#include "games/quillnap/creatures/Sheet.h"

#include "games/quillnap/creatures/GuardianModels.h"

namespace Zuvo::Games::Quillnap::Testing
{

namespace
{

struct Scene
{
    const char* Name;
    float Pace;    ///< Of its top speed.
    GuardianState State = GuardianState::Patrol;
    bool Stuck = false, Asleep = false;
    float Seconds = 2;
};
constexpr Scene Scenes[] = {
    {"rests", 0},
    {"walks", 0.4f},
    {"walks on", 0.4f, GuardianState::Patrol, false, false, 2.13f},
    {"sleeps", 0, GuardianState::Patrol, false, true},
    {"wakes: an egg is gone", 0, GuardianState::Alert},
    {"chases", 1, GuardianState::Chase},
    {"chases on", 1, GuardianState::Chase, false, false, 2.07f},
    {"stuck in jam", 0, GuardianState::Chase, true, false, 2.1f},
};

void Play(GuardianRig& rig, const Scene& scene, float speed)
{
    constexpr float Frame = 1.0f / 60;
    for (float t = 0; t < scene.Seconds; t += Frame)
        rig.Animate(Frame, scene.Pace * speed, scene.State, scene.Stuck, GuardianModels::AlwaysNight(rig.Biome), scene.Asleep);
}

}

class GuardianSheets : public Sheet
{
protected:
    std::vector<std::unique_ptr<GuardianRig>> Rigs;
};

TEST_F(GuardianSheets, EveryGuardianInEveryMood)
{
    for (int biome = 0; biome < GuardianModels::Count; ++biome)
    {
        std::vector<Cell> cells;
        for (const Scene& scene : Scenes)
            cells.push_back({scene.Name, [&, biome](Object& stand)
            {
                GuardianRig& rig = *Rigs.emplace_back(GuardianModels::Build(biome, stand, Kit));
                Play(rig, scene, Spaces::Spec(biome)->GuardianSpeed);
            }});
        Object& measure = World.Create("Measure");
        measure.SetActive(false);
        const auto rig = GuardianModels::Build(biome, measure, Kit);
        const Vec3 body = rig->Skin->Mesh->LocalBounds().Size() * rig->Species.Scale;
        Show(cells, 4, std::max({1.5f * rig->Height, 1.2f * body.x, 1.1f * body.z}),
             "guardian-" + std::string(Spaces::Spec(biome)->GuardianId));
        Rigs.clear();
        measure.DestroyNow();
    }
}

TEST_F(GuardianSheets, Together)
{
    std::vector<Cell> cells;
    for (int biome = 0; biome < GuardianModels::Count; ++biome)
        for (const SeraphLook look : {SeraphLook::Light, SeraphLook::Dark, SeraphLook::Split})
            if (look == SeraphLook::Light || &GuardianModels::SpeciesOf(biome) == &Seraph)
                cells.push_back({std::string(Spaces::Spec(biome)->GuardianEn), [&, biome, look](Object& stand)
                {
                    GuardianRig& rig = *Rigs.emplace_back(GuardianModels::Build(biome, stand, Kit));
                    rig.SetLook(look);
                    Play(rig, Scenes[0], 0);
                    const Vec3 body = rig.Skin->Mesh->LocalBounds().Size() * rig.Species.Scale;
                    rig.Root->SetLocalScale(rig.Root->LocalScale() * (3.0f / std::max({rig.Height, 0.85f * body.x, 0.85f * body.z})));
                }});
    Show(cells, 5, 4.3f, "guardians");
}

/// Corners as they are shown now.
class Skinned
{
public:
    Skinned(World& world, EggArtKit& kit, int biome)
    {
        RigBuilder b(world.Create("Model"), kit);
        GuardianModels::SpeciesOf(biome).Build(b);
        _shape = b.ToMesh("Shape");
    }

    /// Its height, and the bone it hangs on.
    std::pair<float, std::string> Lowest(const GuardianRig& rig) const
    {
        const MeshData& shape = _shape->Data();
        const auto& rest = rig.Skin->Mesh->Data().BindPoses;
        std::vector<Mat4> places;
        for (size_t i = 0; i < rest.size(); ++i)
            places.push_back(rig.Bones[i]->LocalToWorld() * rest[i]);
        std::pair<float, int> lowest(1e9f, 0);
        for (size_t i = 0; i < shape.Positions.size(); ++i)
            lowest = std::min(lowest, {TransformPoint(places[shape.Bones[i]], shape.Positions[i]).y, shape.Bones[i]});
        return {lowest.first, rig.Bones[lowest.second]->Name};
    }

private:
    MeshPtr _shape;
};

struct Guardians : testing::Test
{
    Zuvo::World World;
    EggArtKit Kit;

    std::unique_ptr<GuardianRig> Make(int biome) { return GuardianModels::Build(biome, World.Create("Stand"), Kit); }
};

TEST_F(Guardians, NeverSinkIntoTheGround)
{
    for (int biome = 0; biome < GuardianModels::Count; ++biome)
    {
        const Skinned shape(World, Kit, biome);
        for (const Scene& scene : Scenes)
        {
            const auto rig = Make(biome);
            Play(*rig, scene, Spaces::Spec(biome)->GuardianSpeed);
            std::pair<float, std::string> lowest(1e9f, "");
            for (int i = 0; i < 60; ++i)
            {
                rig->Animate(0.017f, scene.Pace * Spaces::Spec(biome)->GuardianSpeed, scene.State, scene.Stuck, 0, scene.Asleep);
                lowest = std::min(lowest, shape.Lowest(*rig));
            }
            EXPECT_GT(lowest.first, -0.05f) << rig->Root->Name << " " << scene.Name << ": " << lowest.second;
        }
    }
}

/// Walks straight on, and asks in each frame what its feet did meanwhile.
TEST_F(Guardians, StandingFeetStayWhereTheyAre)
{
    constexpr float Frame = 1.0f / 60;
    for (int biome = 0; biome < GuardianModels::Count; ++biome)
        for (const float pace : {0.4f, 1.0f})
        {
            const auto rig = Make(biome);
            const float speed = pace * Spaces::Spec(biome)->GuardianSpeed;
            std::vector<Vec3> before(rig->Legs.size());
            int stood = 0;
            for (int i = 0; i < 240; ++i)
            {
                rig->Root->SetPosition({0, 0, speed * Frame * i});
                rig->Animate(Frame, speed, pace < 1 ? GuardianState::Patrol : GuardianState::Chase, false, 0);
                for (size_t k = 0; k < rig->Legs.size(); ++k)
                {
                    const Leg& leg = rig->Legs[k];
                    const Vec3 foot = leg.Foot->Position(), was = std::exchange(before[k], foot);
                    const float ground = leg.Ankle.y * rig->Species.Scale + 1e-3f;
                    if (i < 60 || foot.y > ground || was.y > ground)
                        continue;
                    ++stood;
                    ASSERT_LT(glm::distance(foot, was), 0.02f) << rig->Root->Name << " slides at " << speed;
                }
            }
            EXPECT_TRUE(stood > 20 || rig->Legs.empty()) << rig->Root->Name << " hardly touches the ground";
        }
}

TEST_F(Guardians, LegsHoldTogether)
{
    for (int biome = 0; biome < GuardianModels::Count; ++biome)
        for (const Scene& scene : Scenes)
        {
            const auto rig = Make(biome);
            Play(*rig, scene, Spaces::Spec(biome)->GuardianSpeed);
            for (const Leg& leg : rig->Legs)
            {
                const Vec3 knee = TransformPoint(leg.Upper->LocalToWorld(), leg.Knee - leg.Hip),
                    ankle = TransformPoint(leg.Lower->LocalToWorld(), leg.Ankle - leg.Knee);
                EXPECT_LT(glm::distance(knee, leg.Lower->Position()), 0.02f) << rig->Root->Name << " " << scene.Name;
                EXPECT_LT(glm::distance(ankle, leg.Foot->Position()), 0.02f) << rig->Root->Name << " " << scene.Name;
            }
        }
}

TEST_F(Guardians, TheHeavyOnesStompAtEachStep)
{
    std::map<int, std::vector<Vec3>> stomps;
    const Subscription heard = GuardianRig::Stomped().Subscribe([&](int biome, const Vec3& at) { stomps[biome].push_back(at); });
    const Scene run{"", 1, GuardianState::Patrol, false, false, 3};
    for (const int biome : {0, 7, 8, 9})
    {
        const auto rig = Make(biome);
        rig->Root->SetPosition({3, 0, 5});
        Play(*rig, run, 0.2f);
        EXPECT_TRUE(stomps[biome].empty()) << "it has hardly begun to walk";
        Play(*rig, run, 10);
        if (biome != 7 && biome != 9)
        {
            EXPECT_TRUE(stomps[biome].empty()) << biome;
            continue;
        }
        EXPECT_NEAR(stomps[biome].size(), 10 * 3 * rig->Species.Stride / Pi, 1) << biome;
        EXPECT_EQ(stomps[biome].at(0), Vec3(3, 0, 5));
    }
}

TEST_F(Guardians, FallAsleepWhateverTheyWereDoing)
{
    const auto hen = Make(0);
    Play(*hen, {"", 1, GuardianState::Chase, false, true, 0.3f}, 6);
    EXPECT_GT(hen->Sleep(), 0.4f);
    EXPECT_LT(hen->Sleep(), 0.6f);
    Play(*hen, {"", 1, GuardianState::Chase, false, true, 0.4f}, 6);
    EXPECT_EQ(hen->Sleep(), 1);
    Play(*hen, {"", 1, GuardianState::Chase, false, false, 0.35f}, 6);
    EXPECT_EQ(hen->Sleep(), 0);
}

TEST_F(Guardians, OnlyTheSeraphHasLooks)
{
    const auto seraph = Make(8), hen = Make(0);
    seraph->SetLook(SeraphLook::Dark);
    hen->SetLook(SeraphLook::Dark);
    EXPECT_EQ(hen->Look(), SeraphLook::Light);
    EXPECT_TRUE(hen->Skin->Owner().IsActive());
    ASSERT_EQ(seraph->Looks.size(), 3u);
    for (const auto& look : seraph->Looks)
        EXPECT_EQ(look->Owner().IsActive(), look == seraph->Looks[1]);
    EXPECT_EQ(seraph->EyeColour, Color::Hex(0xFF5A2E));
}

TEST_F(Guardians, LeaveNothingBehind)
{
    Object& stand = World.Create("Stand");
    auto guardian = GuardianModels::Build(99, stand, Kit);    // nobody knows that biome
    EXPECT_EQ(guardian->Root->Name, "Guardian 99");
    guardian.reset();
    World.Frame(0.01);
    EXPECT_EQ(stand.ChildCount(), 0u);

    auto orphan = GuardianModels::Build(0, stand, Kit);
    stand.DestroyNow();
    orphan->Animate(0.1f, 3, GuardianState::Chase, true, 1);
    orphan->SetLook(SeraphLook::Dark);
}

}
