#include <benchmark/benchmark.h>

#include "games/scp/hud/ScpHud.h"
#include "games/scp/hud/Visitor.h"

// What the HUD costs a phone, in a large site with its anomaly close.
namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

Testing::Visitor& Site()
{
    static Testing::Visitor player("scp079", 30);
    return player;
}

/// Between two refreshes: fear, veils, the scare.
void Frame(benchmark::State& state)
{
    ScpHud& hud = *Site().Here().FindFirst<ScpHud>();
    for (auto _ : state)
        hud.Update();
}
BENCHMARK(Frame);

/// All texts and markers anew, most of them the same as before.
void Refresh(benchmark::State& state)
{
    ScpHud& hud = *Site().Here().FindFirst<ScpHud>();
    for (auto _ : state)
        hud.Refresh();
}
BENCHMARK(Refresh);

/// The same with a new layout, as when the clock has moved on.
void Redraw(benchmark::State& state)
{
    Testing::Visitor& p = Site();
    ScpHud& hud = *p.Here().FindFirst<ScpHud>();
    for (auto _ : state)
    {
        state.PauseTiming();
        p.Pass(1);
        state.ResumeTiming();
        hud.Refresh();
        UiRoot::Instance()->Document().Panel.Update(Clock::Real());
    }
}
BENCHMARK(Redraw)->Iterations(50);

}

}
