/*
 * Times the valley's scenery and solids being built, and the art's upkeep as a runner passes or
 * the hill changes form. The two build benchmarks make a new `World` in each pass, so creating and
 * destroying it counts too; the other two keep one valley throughout.
 */
#include <benchmark/benchmark.h>

#include "engine/world/World.h"
#include "games/quillnap/valley/EggValleyArt.h"
#include "games/quillnap/valley/EggWorld.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

void BuildArt(benchmark::State& state)
{
    // Asked for ahead of the loop, so that anything done only at the first call stays out of the
    // timing.
    ValleyLayout::Current();
    for (auto _ : state)
    {
        World world;
        EggValleyArt::Build(world.Create("Room"));
    }
}
BENCHMARK(BuildArt)->Unit(benchmark::kMillisecond);

void BuildSolids(benchmark::State& state)
{
    ValleyLayout::Current();
    for (auto _ : state)
    {
        World world;
        world.Create("Room").Add<EggWorld>().Build(state.range(0) != 0);
    }
}
BENCHMARK(BuildSolids)->ArgName("server")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

/// What a frame costs while somebody runs: at the road, and across the sides.
void Run(benchmark::State& state)
{
    World world;
    EggValleyArt& art = EggValleyArt::Build(world.Create("Room"));
    float z = 0;
    for (auto _ : state)
    {
        // Half a metre a frame, with a period of 1600: the same stretch comes round every 3200
        // frames.
        z = Wrap(z + 0.5f, 1600);
        art.SetDaylight(0, true);
        art.SetView(NoRotation, 60, 16.0f / 9);
        art.UpdateCamera({static_cast<float>(state.range(0)), 3, z}, EggSpace::Main);
    }
}
BENCHMARK(Run)->ArgName("x")->Arg(0)->Arg(700)->Unit(benchmark::kMicrosecond);

void ChangeTheHill(benchmark::State& state)
{
    World world;
    EggValleyArt& art = EggValleyArt::Build(world.Create("Room"));
    // Asks for the form that is not shown, so that each pass is a real change.
    for (auto _ : state)
        art.SetHillForm(art.HillFormShown() == HillForm::Light ? HillForm::Shadow : HillForm::Light);
}
BENCHMARK(ChangeTheHill)->Unit(benchmark::kMillisecond);

}

}
