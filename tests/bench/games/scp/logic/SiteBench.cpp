#include <benchmark/benchmark.h>

#include "games/scp/logic/SiteScript.h"
#include "games/scp/logic/gen/SiteGen.h"

using namespace Zuvo::Games::Scp::Logic;

/// The last stage has the largest site. Budget: 20 ms, since phones build it while players wait.
static void BuildSite(benchmark::State& state)
{
    const ScpGame& game = *ScpGames::At(static_cast<int>(state.range(0)));
    state.SetLabel(std::string(game.Id));
    const SiteSpec spec = SiteSpec::For(game, game.Stages);
    for (auto _ : state)
        benchmark::DoNotOptimize(SiteGen::Build(spec));
}
BENCHMARK(BuildSite)->DenseRange(0, 30)->Unit(benchmark::kMillisecond);

/// A step of a full team that walks about, without the anomaly.
static void TeamStep(benchmark::State& state)
{
    auto match = std::make_unique<QuietMatch>("scp173", 30, 4);
    auto team = std::make_unique<Team>(*match);
    for (auto _ : state)
    {
        if (!match->Running())
        {
            match = std::make_unique<QuietMatch>("scp173", 30, 4);
            team = std::make_unique<Team>(*match);
        }
        match->Events.clear();
        team->Step();
    }
}
BENCHMARK(TeamStep)->Unit(benchmark::kMicrosecond);
