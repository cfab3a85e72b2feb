/*
 * Builds one site's view, then times frames in which clock and items are handed over and the world
 * runs. The eye is moved before the timer starts, so the timed part holds only what the view and
 * the world make of it.
 */
#include <benchmark/benchmark.h>

#include "bench/StepCost.h"
#include "engine/graphics/Camera.h"
#include "engine/world/World.h"
#include "games/scp/logic/gen/SiteGen.h"
#include "games/scp/views/SiteView.h"

using namespace Zuvo;
using namespace Zuvo::Games::Scp;

/// What the view of a large site does in a frame, before anything is drawn: doors, lamps, devices, fog, cells. Somebody walks on,
/// so that lights and cells change. Budget: 0.5 ms of the client's 8.
static void SiteFrame(benchmark::State& state, const char* game)
{
    World world;
    const SiteMap map = SiteGen::Build(SiteSpec::For(*ScpGames::Find(game), 30));
    Object& eye = world.Create("Eye");
    eye.IsMainCamera = true;
    eye.Add<Camera>().Aspect = 1.8f;
    SiteView& view = world.Create("Site").Add<SiteView>();
    view.Build(map, false);
    SiteClockReading clock;
    clock.Light = 1.0f;
    std::vector<ItemNet> items;
    // At most 20 items, fewer if the map has fewer spots. Positions go in as whole hundredths, cut
    // off rather than rounded: 3.456 becomes 345.
    for (size_t i = 0; i < 20 && i < map.Spots.size(); ++i)
        items.push_back({static_cast<uint16_t>(i), ItemKind::Fuse, false, static_cast<int>(map.Spots[i].Position.x * 100),
                         static_cast<int>(map.Spots[i].Position.z * 100)});
    size_t cell = 0, made = 0;
    int frames = 0;
    for (auto _ : state)
    {
        // Every 120 frames, or two seconds, the eye jumps seven cells on and wraps at the end:
        // with 10 cells it visits 7, 4, 1. The map must have at least one cell.
        if (++frames % 120 == 0)
            eye.SetPosition(map.Cells[cell = (cell + 7) % map.Cells.size()].Center() + Up * 1.7f);
        const size_t before = allocations;
        const double start = ThreadSeconds();
        view.SetClock(clock, false);
        view.SetItems(items);
        world.Frame(1.0 / 60.0);
        state.SetIterationTime(ThreadSeconds() - start);
        made += allocations - before;
    }
    state.counters["allocations"] = benchmark::Counter(static_cast<double>(made), benchmark::Counter::kAvgIterations);
}
BENCHMARK_CAPTURE(SiteFrame, facility, "scp079")->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(SiteFrame, fog, "scp244")->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(SiteFrame, village, "scp265")->UseManualTime()->Unit(benchmark::kMicrosecond);
