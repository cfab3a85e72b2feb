#include <benchmark/benchmark.h>

#include "bench/StepCost.h"
#include "games/quillnap/hud/Watcher.h"
#include "games/quillnap/panels/Farms.h"

// What the HUD costs a player's device in a busy moment: raid, race call, an egg in hand, and a farm with something of everything.
using namespace Zuvo;
using namespace Zuvo::Games::Quillnap;
using namespace Zuvo::Games::Quillnap::Testing;

namespace
{

/// `step`: metres that the player moves from frame to frame. With each whole one, arrows count down and texts are made anew.
void Frames(benchmark::State& state, float step)
{
    Watcher w({"phone", "fa"}, [](SimPlayer& p)
    {
        MakeRich(p);
        p.Invulnerable = true;
        p.Carry = CarriedEgg{.Species = 5};
    });
    w.GoTo({0, 0, 300});
    w.Sim().Raid.DebugNow(false);
    w.Pass(1);
    EggHud& hud = *w.Here().FindFirst<EggHud>();
    const long before = allocations;
    float walked = 0.0f;
    for (auto _ : state)
    {
        w.Body().Owner().SetPosition({0, 0, 300 + (walked = std::fmod(walked + step, 100.0f))});
        const double start = ThreadSeconds();
        hud.Update();
        state.SetIterationTime(ThreadSeconds() - start);
    }
    state.counters["allocations"] = static_cast<double>(allocations - before) / static_cast<double>(state.iterations());
}

void Frame(benchmark::State& state) { Frames(state, 0.0f); }
void Redraw(benchmark::State& state) { Frames(state, 1.0f); }

}

BENCHMARK(Frame)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(Redraw)->UseManualTime()->Unit(benchmark::kMicrosecond);
