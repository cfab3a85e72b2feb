#include <benchmark/benchmark.h>

#include "bench/StepCost.h"
#include "games/vantorbel/logic/HeadlessArena.h"

using namespace Zuvo::Games::Vantorbel::Logic;

/// What the rules cost a server each frame with eight fighters in the arena, each asking for something. Budget: 10 µs, no allocation.
static void FullMatchStep(benchmark::State& state)
{
    HeadlessArena arena(ClashArenas::All()[0]);
    for (int i = 0; i < 8; ++i)
        arena.Join("fighter-" + std::to_string(i), Duty::Stand);
    arena.Match.Start(0);
    const ClashMatch::ZoneOf zoneOf = [&](const std::string& id) { return arena.ZoneOf(id); };
    double now = 3, worst = 0;
    long allocated = 0;
    for (auto _ : state)
    {
        const long before = allocations;
        const double start = ThreadSeconds();
        for (const HeadlessArena::Fighter& f : arena.Fighters)
            if (arena.Match.TryShoot(f.Id, now))
                arena.Match.BarrierDamage(f.Id, 0);
        benchmark::DoNotOptimize(arena.Match.Tick(now, 0.0001f, zoneOf));
        const double took = ThreadSeconds() - start;
        allocated += allocations - before;
        now += 0.0001;
        worst = std::max(worst, took);
        state.SetIterationTime(took);
    }
    state.counters["worst"] = worst;
    state.counters["allocations"] = static_cast<double>(allocated);
}
BENCHMARK(FullMatchStep)->UseManualTime()->Iterations(200000)->Unit(benchmark::kMicrosecond);
