#include <benchmark/benchmark.h>

#include "bench/StepCost.h"
#include "games/scp/logic/SiteScript.h"

using namespace Zuvo::Games::Scp::Logic;

/// One step of a match on the last stage, where sites are largest and anomalies most, while four players run about in it.
/// Budget: 50 µs, since one core plays some fifty rooms. `allocations` is for each step; those left belong to events.
static void AnomalyStep(benchmark::State& state)
{
    const ScpGame& game = *ScpGames::At(static_cast<int>(state.range(0)));
    state.SetLabel(std::string(game.Id));
    std::unique_ptr<SiteMatch> match;
    std::unique_ptr<Team> team;
    size_t made = 0;
    for (auto _ : state)
    {
        if (match == nullptr || !match->Running())
        {
            match = std::make_unique<SiteMatch>(SiteSpec::For(game, game.Stages), 4, 7);
            for (const char* id : {"a", "b", "c", "d"})
                match->AddPlayer(id, false);
            match->Start();
            match->Lives = 1000;
            team = std::make_unique<Team>(*match);
            while (!match->Clock.Breached)
                match->Tick(StepSeconds);
        }
        match->Events.clear();
        team->Move();
        const size_t before = allocations;
        const double start = ThreadSeconds();
        match->Tick(StepSeconds);
        state.SetIterationTime(ThreadSeconds() - start);
        made += allocations - before;
    }
    state.counters["allocations"] = benchmark::Counter(static_cast<double>(made), benchmark::Counter::kAvgIterations);
}
BENCHMARK(AnomalyStep)->DenseRange(0, 30)->UseManualTime()->Iterations(6000)->Unit(benchmark::kMicrosecond);
