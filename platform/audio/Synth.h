#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/Random.h"
#include "engine/audio/SoundClip.h"

namespace Zuvo::Platform
{

enum class Wave
{
    Sine,
    Triangle,
    Saw,
    Square,
    Pulse
};

/// A sound in the making: one channel, Synth::Rate samples a second, nominally within ±1. Treatments change it in place and
/// read in the order they act:
///
///     Sound snare = Noise(0.16f, seed, 0.6f).HighPass(900).Fade(0.001f, 0.12f).Mix(Pluck(0.12f, 200), 0.02f, 0.5f);
///
/// Keep a chain's result by value: it refers to the sound that it began with.
class Sound
{
public:
    std::vector<float> Samples;

    size_t Size() const { return Samples.size(); }
    float Seconds() const;

    // Filters: 6 dB an octave for each pass, or a band around hz that is narrower the larger q is.
    Sound& LowPass(float cutoffHz, int passes = 1);
    Sound& HighPass(float cutoffHz);
    Sound& BandPass(float hz, float q);

    /// The first and the last sample become 0, however short the fades.
    Sound& Fade(float inSeconds, float outSeconds);
    Sound& Gain(float g);
    /// Adds another sound, which may begin before this one. Never lengthens it: what lies outside is dropped.
    Sound& Mix(const Sound& other, float atSeconds = 0.0f, float g = 1.0f);
    /// Swings the gain between 1 − depth and 1; phase in radians.
    Sound& Tremolo(float hz, float depth, float phase = 0.0f);
    /// Silence stays as it is.
    Sound& Normalize(float peak = 0.9f);
    /// Bends what is louder than 0.7 so that it stays below 0.98.
    Sound& Soften();

    float Peak() const;
    float Rms() const;

    /// Longer by the tail. Each repeat is quieter by feedback · mix.
    Sound Echo(float delaySeconds, float feedback, float mix, float tailSeconds = 0.6f) const;
    /// Shorter by the cross-fade, which blends the end into the beginning: plays on and on without a seam.
    Sound MakeLoop(float crossfadeSeconds) const;
};

/// What every sound of the app is made of. Pure functions: the same arguments and seeds give the same samples, on any thread.
namespace Synth
{

inline constexpr int Rate = 22050;

/// In a duration, at least 1.
int Samples(float seconds);
/// One value of a wave; phase in cycles.
float Osc(Wave w, float phase, float pulseWidth = 0.25f);
/// Gain at time t of a note that rises and falls in straight lines.
float Env(float t, float seconds, float attack, float release);
/// Frequency of a MIDI note: 69 is 440 Hz.
float NoteHz(int midi);

/// A steady note. It glides to hzEnd when that is above 0; detune adds a second voice that much higher.
Sound Tone(float seconds, float hz, Wave wave = Wave::Sine, float amp = 0.5f, float attack = 0.01f, float release = 0.1f,
           float hzEnd = -1.0f, float vibratoHz = 0.0f, float vibratoDepth = 0.0f, float detune = 0.0f);
/// A struck note that dies away, to a third in `decay` seconds. partial2 is the share of a sine one octave (and a bit) up.
Sound Pluck(float seconds, float hz, Wave wave = Wave::Triangle, float amp = 0.5f, float decay = 0.3f, float hzEnd = -1.0f,
            float partial2 = 0.0f);
Sound Noise(float seconds, uint64_t seed, float amp = 0.5f);
/// Rumble: noise that is stronger the lower it is.
Sound Brown(float seconds, uint64_t seed, float amp = 0.5f);
Sound Silence(float seconds);
/// End to end.
Sound Concat(const std::vector<Sound>& parts);

SoundClipPtr ToClip(std::string name, Sound sound);

}

}
