#include <benchmark/benchmark.h>

#include "bench/StepCost.h"
#include "games/quillnap/logic/room/ProgressSim.h"
#include "games/quillnap/logic/room/ScriptedRoom.h"

using namespace Zuvo::Games::Quillnap::Logic;

/// One step of 0.1 s of a full room, four hours long. Budget: 20 µs on average, 200 µs at worst, and no allocation while
/// nothing happens.
static void FullRoomStep(benchmark::State& state)
{
    ScriptedRoom day(7);
    double worst = 0.0;
    long quiet = 0, quietAllocations = 0;
    for (auto _ : state)
    {
        day.Act();
        const size_t events = day.Room.Events.size();
        const long allocatedBefore = allocations;
        const double before = ThreadSeconds();
        day.Advance();
        const double took = ThreadSeconds() - before;
        state.SetIterationTime(took);
        worst = std::max(worst, took);
        if (day.Room.Events.size() == events)
        {
            ++quiet;
            quietAllocations += allocations - allocatedBefore;
        }
    }
    state.counters["worst"] = worst;
    state.counters["quiet_steps"] = static_cast<double>(quiet);
    state.counters["allocations_in_them"] = static_cast<double>(quietAllocations);
}
BENCHMARK(FullRoomStep)->UseManualTime()->Iterations(4 * 36000)->Unit(benchmark::kMicrosecond);

/// A new player's way to the hill.
static void Progress(benchmark::State& state)
{
    for (auto _ : state)
        state.SetLabel(ProgressSim::Run({.Seed = 1}).ToString());
}
BENCHMARK(Progress)->Iterations(1)->Unit(benchmark::kMillisecond);
