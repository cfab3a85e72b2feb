#include <benchmark/benchmark.h>

#include "games/survival/hud/Player.h"
#include "games/survival/hud/SurvivalHud.h"
#include "platform/core/ZuvoLayers.h"

// What the player's side costs the phone, in the middle of a camp. The hands look around each frame, the HUD five times a second.
namespace Zuvo::Games::Survival
{

namespace
{

Testing::Player& Camp()
{
    static std::unique_ptr<Testing::Player> player;
    if (player)
        return *player;
    Platform::ZuvoLayers::ConfigureCollisions();
    player = std::make_unique<Testing::Player>(Testing::Phone, "camp.nika");
    player->GoTo({0, 0, -2.6f});
    return *player;
}

void LookAround(benchmark::State& state)
{
    Testing::Player& p = Camp();
    const PickUps none;
    for (auto _ : state)
        benchmark::DoNotOptimize(Surroundings(p.Seen(), p.Me(), none).Focus());
}
BENCHMARK(LookAround);

/// All texts anew, most of them the same as before.
void Refresh(benchmark::State& state)
{
    SurvivalHud& hud = *Camp().Here().FindFirst<SurvivalHud>();
    for (auto _ : state)
        hud.Refresh();
}
BENCHMARK(Refresh);

/// The same with a new layout, as when a clock has moved on.
void Redraw(benchmark::State& state)
{
    Testing::Player& p = Camp();
    SurvivalHud& hud = *p.Here().FindFirst<SurvivalHud>();
    for (auto _ : state)
    {
        p.Mission().Clock.Elapsed += 1;
        state.PauseTiming();
        p.Pass(0.1);
        state.ResumeTiming();
        hud.Refresh();
        p.Here().Frame(1.0 / 60);
    }
}
BENCHMARK(Redraw)->Iterations(100);

}

}
