/*
 * Measures the server-side step of a whole stage with four bots and at least 700 creatures at the
 * start. Each bot is driven by a Roam coroutine, which is resumed between steps, outside the timed
 * span. Besides the time of a step, the counters give the slowest one, the mean number of
 * creatures, and the allocations in steps where nothing was added.
 */
#include <benchmark/benchmark.h>

#include "bench/StepCost.h"
#include "games/gloamforge/logic/StageParty.h"

using namespace Zuvo;
using namespace Zuvo::Games::Gloamforge::Logic;

// The coroutine keeps a reference to the bot across its waits, so the bot has to outlive the job.
static Job Roam(StageBot& bot, uint64_t seed)
{
    SimRandom rng(seed);
    while (bot.Stage.Running())
    {
        const Vec3 at = rng.InsideCircleXZ(bot.Stage.Gen.Beacon.Center(), 60.0f);
        const Cell column = Cell::Of(at);
        const int y = bot.Stage.Walking.StandingNear(column.X, column.Y, column.Z, 2, 6);
        // Without a place to stand near the chosen column, the bot skips the walk and just waits.
        // The wait also keeps the loop from spinning when no walk is made.
        if (y > 0)
            co_await bot.Go({column.X, y, column.Z}, 2.0f);
        co_await bot.Wait(rng.Range(1.0f, 5.0f));
    }
}

/// One step of 0.1 s of a whole stage: four players roam through its days and nights among its animals and whatever the nights
/// send, topped up to 700 creatures. Budget: 300 µs.
static void StageStep(benchmark::State& state)
{
    CraftStage stage(StageSpec::For(static_cast<int>(state.range(0))), 4, 7);
    StageParty party(stage);
    std::deque<Job> jobs;
    for (const char* id : {"one", "two", "three", "four"})
    {
        StageBot& bot = party.Join(id);
        bot.Me.Invulnerable = true;
        // The size is read before the push, so the seeds are 1 to 4 and each bot takes its own
        // way.
        jobs.push_back(Roam(bot, jobs.size() + 1));
        jobs.back().Begin();
    }
    SimRandom rng(9);
    // Columns with nowhere to stand add nothing, so this counts creatures rather than tries.
    while (stage.Mobs.size() < 700)
    {
        const int x = rng.Range(0, stage.World().SizeX()), z = rng.Range(0, stage.World().SizeZ());
        if (const int y = stage.Walking.StandingNear(x, stage.Gen.Plateau, z, 2, 6); y > 0)
            stage.Creatures.SpawnForTest(MobKind::Pig, Cell{x, y, z}.Feet());
    }
    stage.World().LitCell(stage.Gen.Beacon);    // as a server does before the session
    stage.Start();

    double worst = 0.0, mobs = 0.0;
    long quiet = 0, quietAllocations = 0;
    for (auto _ : state)
    {
        const size_t events = stage.Events.size(), creatures = stage.Mobs.size();
        const long allocatedBefore = allocations;
        const double before = ThreadSeconds();
        stage.Tick(0.1f);
        const double took = ThreadSeconds() - before;
        state.SetIterationTime(took);
        worst = std::max(worst, took);
        mobs += static_cast<double>(creatures);
        // Quiet means that both sizes are what they were before the tick.
        if (stage.Events.size() == events && stage.Mobs.size() == creatures)
        {
            ++quiet;
            quietAllocations += allocations - allocatedBefore;
        }
        stage.ClearEvents();
        for (StageBot& bot : party.Bots)
            if (const std::coroutine_handle<> next = std::exchange(bot.Next, {}))
                next.resume();
    }
    state.counters["worst"] = worst;
    state.counters["creatures"] = mobs / static_cast<double>(state.iterations());
    state.counters["quiet_steps"] = static_cast<double>(quiet);
    state.counters["allocations_in_them"] = static_cast<double>(quietAllocations);
}
// 6000 steps of 0.1 s are 600 s of play for each stage, whatever a step costs.
BENCHMARK(StageStep)->Arg(10)->Arg(31)->Arg(50)->Arg(61)->Arg(90)->UseManualTime()->Iterations(6000)->Unit(
    benchmark::kMicrosecond);
