#include <benchmark/benchmark.h>

#include <cmath>

#include "engine/audio/Mixer.h"

using namespace Zuvo;

namespace
{

/// A busy client: music in four layers, beds of ambience, steps and creatures all around, each at a pitch of its own.
void MixSources(benchmark::State& state)
{
    auto clip = std::make_shared<SoundClip>();
    for (int i = 0; i < 22050 * 10; ++i)
        clip->Samples.push_back(0.02f * std::sin(0.05f * static_cast<float>(i)));
    Mixer mixer(48000);
    for (int i = 0; i < state.range(0); ++i)
    {
        auto controls = std::make_shared<VoiceControls>();
        controls->Pitch = i < 8 ? 1.0f : 0.8f + 0.02f * static_cast<float>(i);
        mixer.Start({.Clip = clip, .Controls = controls, .Loops = true, .Position = i * 1000});
    }
    std::vector<float> buffer(2 * 1024);
    for (auto _ : state)
        mixer.Render(buffer);
    state.counters["CPU per second of sound"] = benchmark::Counter(static_cast<double>(state.iterations()) * 1024 / 48000,
                                                        benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
BENCHMARK(MixSources)->Arg(24)->Arg(64)->Unit(benchmark::kMicrosecond);

}
