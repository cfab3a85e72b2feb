#include "platform/audio/voice/SynthSpeechSource.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

#include "engine/world/World.h"

namespace Zuvo::Platform
{

SynthSpeechSource::SynthSpeechSource() : SynthSpeechSource(static_cast<double>(std::random_device()()) / std::random_device::max())
{
}

SynthSpeechSource::SynthSpeechSource(double cadence) : _period(2.2 + 0.9 * std::clamp(cadence, 0.0, 1.0))
{
}

void SynthSpeechSource::Start()
{
    _produced = 0;
    _startedAt = Clock::Real();
    _live = true;
}

int SynthSpeechSource::Read(std::span<int16_t> out)
{
    constexpr double WordSeconds = 0.6, Amplitude = 0.25, Turn = 2.0 * std::numbers::pi;
    if (!_live)
        return 0;
    const auto due = static_cast<int64_t>((Clock::Real() - _startedAt) * VoiceCodec::SampleRate) - _produced;
    const auto count = std::clamp<int64_t>(due, 0, static_cast<int64_t>(out.size()));
    for (int16_t& sample : out.first(static_cast<size_t>(count)))
    {
        const double t = static_cast<double>(_phase++) / VoiceCodec::SampleRate;
        const double chord = 0.6 * std::sin(Turn * 440.0 * t) + 0.4 * std::sin(Turn * 660.0 * t);
        sample = static_cast<int16_t>(std::fmod(t, _period) < WordSeconds ? std::nearbyint(Amplitude * chord * 32767.0) : 0.0);
    }
    _produced += count;
    return static_cast<int>(count);
}

}
