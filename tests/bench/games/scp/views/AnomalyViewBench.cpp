/*
 * Makes a crowd of views for one kind of anomaly, then moves and steps all of them in each pass.
 * The time reported is for the whole crowd: twenty potlings, not one.
 */
#include <benchmark/benchmark.h>

#include "engine/world/World.h"
#include "games/scp/views/anomalies/AnomalyView.h"

using namespace Zuvo;
using namespace Zuvo::Games::Scp;

/// Posing a crowd of one kind, as many as a stage may hold. Budget: 0.2 ms of the client's 8.
static void AnomalyFrame(benchmark::State& state, AnomalyKind kind, int count)
{
    World world;
    Object& place = world.Create("Place");
    AnomalyScene scene;
    scene.Delta = 1.0f / 60;
    std::vector<std::unique_ptr<AnomalyView>> crowd;
    for (int i = 0; i < count; ++i)
        crowd.push_back(AnomalyView::Make(place, {.Kind = kind, .State = 1}));
    for (auto _ : state)
    {
        scene.Time += scene.Delta;
        for (const auto& view : crowd)
        {
            // A new position each frame keeps every view on the move, so that none is timed
            // standing still.
            view->Now.X += 5;
            view->Step(scene);
        }
    }
}
BENCHMARK_CAPTURE(AnomalyFrame, potlings, AnomalyKind::Potling, 20)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(AnomalyFrame, breeders, AnomalyKind::Breeder, 8)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(AnomalyFrame, jumper, AnomalyKind::Jumper, 1)->Unit(benchmark::kMicrosecond);
