#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <initializer_list>
#include <span>
#include <string_view>
#include <utility>
#include <vector>

#include "base/Math.h"
#include "base/Random.h"
#include "platform/audio/bank/Blocks.h"

/// The short words that recipes are written in. Their arguments stand in one order everywhere: what, how long, how high, how
/// loud, and then how it rises, falls and sways.
namespace Zuvo::Platform::SoundBank
{

using enum Wave;
using std::exp, std::min, std::pow, std::sin, std::sqrt;

struct Vibrato
{
    double Hz = 0.0, Depth = 0.0;
};

inline Sound Tone(Wave wave, double seconds, Pitch hz, double amp, Envelope envelope = {}, Vibrato vibrato = {},
                  double detune = 0)
{
    return Synth::Tone(seconds, hz.From, wave, amp, envelope.Attack, envelope.Release, hz.To, vibrato.Hz, vibrato.Depth,
                       detune);
}

inline Sound Pluck(Wave wave, double seconds, Pitch hz, double amp, double decay, double partial2 = 0)
{
    return Synth::Pluck(seconds, hz.From, wave, amp, decay, hz.To, partial2);
}

inline Sound Noise(double seconds, int seed, double amp)
{
    return Synth::Noise(seconds, seed, amp);
}

inline Sound Brown(double seconds, int seed, double amp)
{
    return Synth::Brown(seconds, seed, amp);
}

inline Sound Silence(double seconds)
{
    return Synth::Silence(seconds);
}

/// End to end.
inline Sound Join(const std::vector<Sound>& parts)
{
    return Synth::Concat(parts);
}

/// Frequency of a MIDI note.
inline double Note(double midi)
{
    return Synth::NoteHz(static_cast<int>(midi));
}

/// Steady notes at once. A loop wants them to fit a whole number of waves into what it keeps.
struct SteadyNote
{
    Platform::Wave Wave;
    double Hz, Amp;
};
Sound Drone(double seconds, std::initializer_list<SteadyNote> notes);

/// A sound from its samples: a function of the time, called in order.
template <typename Sample>
Sound Sampled(double seconds, Sample sample)
{
    Sound s = Silence(seconds);
    for (size_t i = 0; i < s.Size(); ++i)
        s.Samples[i] = sample(static_cast<float>(i) / Synth::Rate);
    return s;
}

/// Louder and quieter as a function of the time says.
template <typename Gain>
Sound Shaped(Sound s, Gain gain)
{
    for (size_t i = 0; i < s.Size(); ++i)
        s.Samples[i] *= static_cast<float>(gain(static_cast<double>(i) / Synth::Rate));
    return s;
}

/// Louder and quieter as a function of the part that has passed, 0 to 1, says.
template <typename Gain>
Sound Swelling(Sound s, Gain gain)
{
    for (size_t i = 0; i < s.Size(); ++i)
        s.Samples[i] *= static_cast<float>(gain(static_cast<double>(i) / static_cast<double>(s.Size())));
    return s;
}

/// From silence, evenly.
Sound Rising(Sound s);
/// To a third within that time, and so on.
Sound Decaying(Sound s, double seconds);
Sound Reversed(Sound s);
/// Overdriven: loud parts grow dense and rough instead of louder.
Sound Driven(Sound s, double drive);

/// The gain wanders from 1 on: every so many samples it gets a new goal, which it nears by `ease` with each sample.
template <typename Goal>
void Flicker(Sound& s, size_t every, float ease, Goal goal)
{
    float gain = 1.0f, to = 1.0f;
    for (size_t i = 0; i < s.Size(); ++i)
    {
        if (i % every == 0)
            to = goal();
        gain += (to - gain) * ease;
        s.Samples[i] *= gain;
    }
}

/// The chance of one recipe. It draws in the order of the code: name what is drawn before you use it in a call, because the
/// arguments of one call are made in any order.
class Dice
{
public:
    explicit Dice(int seed) : _random(seed) {}

    /// 0 up to but not including 1.
    float Roll() { return _random.NextFloat(); }
    template <size_t N>
    std::array<float, N> Roll()
    {
        std::array<float, N> rolls;
        for (float& roll : rolls)
            roll = Roll();
        return rolls;
    }
    /// 0 up to but not including n.
    int Below(int n) { return _random.Below(n); }
    int Seed() { return static_cast<int>(_random.Next() >> 33); }

private:
    Random _random;
};

/// What a loop goes through: for (auto [hz, t] : Rows<2>{{784, 0.12}, {988, 0.22}}).
template <size_t N>
using Rows = std::initializer_list<std::array<double, N>>;

/// Values with their places: for (auto [i, hz] : Numbered({784, 988})).
std::vector<std::pair<int, double>> Numbered(std::span<const double> values);
std::vector<std::pair<int, double>> Numbered(std::initializer_list<double> values);

/// The seed of something at time t, so that each of a row sounds a little different.
inline int SeedAt(int seed, int perSecond, double t)
{
    // In single precision: 1.15 · 100 is 115, and not 114.99999999999999.
    return seed + static_cast<int>(static_cast<float>(t) * static_cast<float>(perSecond));
}

struct Recipe
{
    std::string_view Id;
    Sound (*Make)();
};

/// Puts effects into the catalogue while the program loads. Its order is that of their places; at one place, of the first ids.
bool Register(std::span<const Recipe> effects, int place = 100);

}
