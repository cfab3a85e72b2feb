/*
 * Times the building of guardians and bosses, and the animation of a crowd of them. The building
 * benchmarks keep the last creature made and hand it to Count for its triangles and draws. The
 * crowd is built once ahead of its loop, so only posing and reading the bones are timed there.
 */
#include <benchmark/benchmark.h>

#include "engine/graphics/GraphicsDevice.h"
#include "engine/world/World.h"
#include "games/quillnap/creatures/FrogRig.h"
#include "games/quillnap/creatures/GuardianModels.h"
#include "games/quillnap/creatures/bosses/MechRig.h"
#include "games/quillnap/creatures/bosses/OverlordRig.h"
#include "games/quillnap/creatures/bosses/WhiskRig.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

// Only borrows the creatures, so the callers' owning pointers have to live until it returns. Each
// submesh counts as one draw.
void Count(benchmark::State& state, const std::vector<const Creature*>& creatures)
{
    double triangles = 0, draws = 0;
    for (const Creature* creature : creatures)
    {
        triangles += creature->Skin->Mesh->TriangleCount();
        draws += creature->Skin->Mesh->SubMeshCount();
    }
    state.counters["triangles"] = triangles;
    state.counters["draws"] = draws;
}

void BuildGuardian(benchmark::State& state)
{
    World world;
    GraphicsDevice device(world);
    EggArtKit kit;
    std::unique_ptr<GuardianRig> guardian;
    // The new guardian is built before the assignment destroys the old one, so from the second
    // pass on the time includes that too.
    for (auto _ : state)
        guardian = GuardianModels::Build(static_cast<int>(state.range(0)), world.Create("Stand"), kit);
    Count(state, {guardian.get()});
    state.SetLabel(std::string(Spaces::Spec(guardian->Biome)->GuardianId));
}
// DenseRange includes its upper end, hence the - 1.
BENCHMARK(BuildGuardian)->DenseRange(0, GuardianModels::Count - 1)->Unit(benchmark::kMicrosecond);

// Boss has to be constructible from an object and the kit, and convertible to Creature for Count.
template <typename Boss>
void BuildBoss(benchmark::State& state)
{
    World world;
    GraphicsDevice device(world);
    EggArtKit kit;
    std::unique_ptr<Boss> boss;
    for (auto _ : state)
        boss = std::make_unique<Boss>(world.Create("Stand"), kit);
    Count(state, {boss.get()});
}
BENCHMARK(BuildBoss<MechRig>)->Unit(benchmark::kMicrosecond);
BENCHMARK(BuildBoss<OverlordRig>)->Unit(benchmark::kMicrosecond);
BENCHMARK(BuildBoss<WhiskRig>)->Unit(benchmark::kMicrosecond);
BENCHMARK(BuildBoss<FrogRig>)->Unit(benchmark::kMicrosecond);

/// A frame's worth: 24 guardians on the run and a boss, and where all their bones come to lie.
void AnimateACrowd(benchmark::State& state)
{
    World world;
    EggArtKit kit;
    std::vector<std::unique_ptr<GuardianRig>> guardians;
    // Wraps round the models: with 10 of them, the 24 would be each model twice and the first four
    // once more.
    for (int i = 0; i < 24; ++i)
        guardians.push_back(GuardianModels::Build(i % GuardianModels::Count, world.Create("Stand"), kit));
    MechRig boss(world.Create("Arena"), kit);
    float time = 0;
    for (auto _ : state)
    {
        time += 1.0f / 60;
        for (const auto& guardian : guardians)
        {
            // The position agrees with the speed of 9 given to Animate: after 60 frames time is
            // about 1 and the guardian stands at z = 9.
            guardian->Root->SetPosition({0, 0, 9 * time});
            guardian->Animate(1.0f / 60, 9, GuardianState::Chase, false, 0);
        }
        boss.Pose({.Time = time, .Walk = 1});
        // Read only after every rig has been posed, so the matrices belong to this frame.
        // DoNotOptimize keeps the compiler from dropping results that nobody uses.
        for (const auto& guardian : guardians)
            for (const auto& bone : guardian->Bones)
                benchmark::DoNotOptimize(bone->LocalToWorld());
        for (const auto& bone : boss.Bones)
            benchmark::DoNotOptimize(bone->LocalToWorld());
    }
}
BENCHMARK(AnimateACrowd)->Unit(benchmark::kMicrosecond);

}

}
