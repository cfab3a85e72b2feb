/*
 * Runs a whole camp frame by frame, but reports only the time that its first bot says it thought.
 */
#include <benchmark/benchmark.h>

#include "engine/device/Device.h"
#include "games/survival/bot/BotCamp.h"
#include "platform/core/ZuvoLayers.h"

using namespace Zuvo;
using namespace Zuvo::Platform;
using namespace Zuvo::Games::Survival;
using namespace Zuvo::Games::Survival::Testing;

namespace
{

/// What one bot thinks in a frame, over a day's work and a night.
void Thought(benchmark::State& state)
{
    BotCamp camp("survival.forest", 2);
    // Thirty frames go by untimed, so that the camp's start does not count as the slowest thought.
    for (int i = 0; i < 30; ++i)
        camp.Frame();
    double slowest = 0;
    for (auto _ : state)
    {
        camp.Frame();
        const double thought = camp.Bots[0]->ThoughtFor;
        state.SetIterationTime(thought);
        slowest = std::max(slowest, thought);
    }
    state.counters["slowest_us"] = slowest * 1e6;
}
BENCHMARK(Thought)->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(7000);

// Runs before `main`, so layers and headless mode are set before a camp is made.
const bool Ready = [] {
    ZuvoLayers::ConfigureCollisions();
    Device::SetHeadless(true);
    return true;
}();

}
