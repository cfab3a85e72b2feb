/*
 * Times the HUD's per-frame update and its fuller refresh, and counts their allocations. NightHud
 * sets up the player, the pack and the creatures ahead of the loop; Measure then reads the
 * thread's clock around each call and reports that time itself.
 */
#include <benchmark/benchmark.h>

#include "bench/StepCost.h"
#include "games/gloamforge/hud/Player.h"

namespace Zuvo::Games::Gloamforge::Testing
{

namespace
{

using namespace Logic;

/// A night with forty creatures around, and a full pack.
class NightHud
{
public:
    NightHud() : Nika(Phone, 22)
    {
        Nika.Served().Invulnerable = true;
        // Starts at 1, so the kind numbered 0 is not given.
        for (int i = 1; i < Items::Kinds; ++i)
            Nika.Give(static_cast<Item>(i), 7);
        Nika.SetClock(1, Nika.Stage().Spec.DuskSeconds + 5);
        // Twenty of each kind, placed by the numbers 4 to 12 in turn.
        for (int i = 0; i < 40; ++i)
            Nika.Stage().Creatures.SpawnForTest(i % 2 == 0 ? MobKind::Zombie : MobKind::Watcher, Nika.Ahead(4 + i % 9).Feet(), &Nika.Served());
        Nika.Pass(1.0);
    }

    CraftHud& Hud() const { return *Nika.Party.Clients.back().Here.FindFirst<CraftHud>(); }

    Player Nika;
};

template <typename Work>
void Measure(benchmark::State& state, const Work& work)
{
    // The count runs on across benchmarks, so only the difference matters. kAvgIterations divides
    // it: 300 allocations in 100 passes show as 3.
    const long before = allocations;
    for (auto _ : state)
    {
        const double began = ThreadSeconds();
        work();
        state.SetIterationTime(ThreadSeconds() - began);
    }
    state.counters["allocations"] = benchmark::Counter(static_cast<double>(allocations - before), benchmark::Counter::kAvgIterations);
}

void Frame(benchmark::State& state)
{
    const NightHud night;
    CraftHud& hud = night.Hud();
    Measure(state, [&hud] { hud.Update(); });
}
BENCHMARK(Frame)->UseManualTime()->Unit(benchmark::kMicrosecond);

/// Five times a second.
void Redraw(benchmark::State& state)
{
    const NightHud night;
    CraftHud& hud = night.Hud();
    Measure(state, [&hud] { hud.Refresh(); });
}
BENCHMARK(Redraw)->UseManualTime()->Unit(benchmark::kMicrosecond);

}

}
