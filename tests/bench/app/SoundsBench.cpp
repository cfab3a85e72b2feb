/*
 * Times the sound bank's renders: four single effects, each on its own, then one pass over all
 * effects and one over all ambiences. DoNotOptimize takes each result, since nothing here plays it
 * and the compiler could otherwise drop the work.
 */
#include <benchmark/benchmark.h>

#include "platform/audio/bank/SoundBank.h"

using namespace Zuvo::Platform;

namespace
{

/// What the main thread renders on the spot, the first time that it plays.
void EffectNow(benchmark::State& state, const char* id)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(SoundBank::Effect(id));
}
BENCHMARK_CAPTURE(EffectNow, Tap, "ui.tap")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(EffectNow, Footstep, "step")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(EffectNow, Typical, "egg.home")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(EffectNow, Voices, "elder.roar")->Unit(benchmark::kMillisecond);

void AllEffects(benchmark::State& state)
{
    for (auto _ : state)
        for (const std::string_view id : SoundBank::Effects())
            benchmark::DoNotOptimize(SoundBank::Effect(id));
    // Rate and invert together turn the count into time per sound: 2 s for 40 effects would read
    // 0.05 s each.
    state.counters["each"] = benchmark::Counter(static_cast<double>(state.iterations() * SoundBank::Effects().size()),
                                                benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
BENCHMARK(AllEffects)->Unit(benchmark::kSecond)->Iterations(1);

void AllAmbiences(benchmark::State& state)
{
    for (auto _ : state)
        for (const std::string_view id : SoundBank::Ambiences())
            benchmark::DoNotOptimize(SoundBank::Render(id));
}
BENCHMARK(AllAmbiences)->Unit(benchmark::kSecond)->Iterations(1);

}
