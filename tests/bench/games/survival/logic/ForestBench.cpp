#include <benchmark/benchmark.h>

#include "bench/StepCost.h"
#include "games/survival/logic/Campers.h"
#include "games/survival/logic/camp/SurvivalCamp.h"

using namespace Zuvo::Games::Survival::Logic;

/// One step of 0.1 s in the thick of a camp's night: four survivors far out, fourteen zombies after them, all animals of the
/// map, a raid and the nightwalker. Everything but the ways that creatures walk. Budget: 100 µs, and no allocation.
static void NightStep(benchmark::State& state)
{
    CampSave save = SurvivalCamp::NewCamp();
    save.Night = 29;
    save.Level = 6;
    save.Fire = 1;
    SurvivalConfig config = SurvivalCamp::Config(&save);
    config.NightSeconds = 100000;
    HeadlessForest forest(config, 7, &save);
    for (ClassId id : {ClassId::Farmer, ClassId::Fisher, ClassId::Ranger, ClassId::Medic})
        forest.Join(std::to_string(static_cast<int>(id)), {id, 3});
    for (auto& player : forest.Players)
    {
        player.Position = {60, 0, static_cast<float>(player.Body.Id) * 5};
        player.Body.Vitals.SetInvulnerable(true);
    }
    forest.Mission.Clock.Elapsed = MissionClock::PhaseStart(forest.Mission.Config, 30, DayPhase::Night);
    for (int i = 0; i < 300; ++i)
        forest.Step();
    while (forest.Zombies.size() < 14)
        forest.AddZombie({90, 0, static_cast<float>(forest.Zombies.size()) * 4});

    double worst = 0.0;
    long allocated = 0;
    for (auto _ : state)
    {
        const long before = allocations;
        const double start = ThreadSeconds();
        forest.Step();
        const double took = ThreadSeconds() - start;
        allocated += allocations - before;
        state.SetIterationTime(took);
        worst = std::max(worst, took);
    }
    state.counters["worst"] = worst;
    state.counters["allocations"] = static_cast<double>(allocated);
    state.counters["zombies"] = static_cast<double>(forest.Zombies.size());
    state.counters["animals"] = static_cast<double>(forest.Animals.size());
}
BENCHMARK(NightStep)->UseManualTime()->Iterations(20000)->Unit(benchmark::kMicrosecond);

/// All that a server does before the first step.
static void BuildForest(benchmark::State& state)
{
    uint64_t seed = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(HeadlessForest({}, ++seed).Mission.Resources.Nodes().size());
}
BENCHMARK(BuildForest)->Unit(benchmark::kMillisecond);
