/*
 * Times two costs of a site's look: painting the atlas, and making the shell of a finished map.
 * The map is generated once, ahead of the loop, so its generation is not in the figures.
 */
#include <benchmark/benchmark.h>

#include "engine/graphics/GraphicsDevice.h"
#include "engine/world/World.h"
#include "games/scp/logic/gen/SiteGen.h"
#include "games/scp/site/looks/SiteShell.h"

using namespace Zuvo;
using namespace Zuvo::Games::Scp;

/// Once a process.
static void PaintSiteAtlas(benchmark::State& state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(SiteAtlas::Paint());
}
BENCHMARK(PaintSiteAtlas)->Unit(benchmark::kMillisecond);

/// All meshes of the largest sites of each kind, on the GPU. A client spreads this over its first seconds.
static void BuildSite(benchmark::State& state, const char* game)
{
    World world;
    const GraphicsDevice device(world);
    const Logic::SiteMap map = Logic::SiteGen::Build(Logic::SiteSpec::For(*Logic::ScpGames::Find(game), 30));
    for (auto _ : state)
    {
        Object& site = world.Create("Site");
        {
            // The inner scope ends the shell before the object it was built on is destroyed. Its
            // destructor is therefore timed; destroying the site is not.
            const SiteShell shell(site, map, false);
        }
        state.PauseTiming();
        site.DestroyNow();
        state.ResumeTiming();
    }
    state.counters["cells"] = static_cast<double>(map.Cells.size());
}
// The second argument only names the case in the results. The third is looked up with `Find` and
// used unchecked, so it must be the id of an existing game.
BENCHMARK_CAPTURE(BuildSite, facility, "scp173")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BuildSite, store, "scp3008")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BuildSite, woods, "scp860")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BuildSite, stairwell, "scp087")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BuildSite, maze, "scp432")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(BuildSite, village, "scp265")->Unit(benchmark::kMillisecond);
