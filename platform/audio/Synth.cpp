/*
 * Generates sounds as plain float samples at one fixed rate and shapes them. Tone, Pluck, Noise
 * and Brown compute a new Sound sample by sample through Generate, the first two with oscillators
 * that carry their phase along. Most shaping methods then change the samples in place and return
 * the same Sound, so that calls can be chained and take effect in the order written; Echo and
 * MakeLoop return a new one. ToClip turns the result into a clip for playing. Random sounds depend
 * on their seed and keep no state between calls.
 */
#include "platform/audio/Synth.h"

#include "base/Math.h"

namespace Zuvo::Platform
{

namespace
{

constexpr float SampleSeconds = 1.0f / Synth::Rate;

/// For a phase that only runs forward.
float Fraction(float phase)
{
    // The cast cuts towards zero, so a negative phase would give a negative fraction.
    return phase - static_cast<float>(static_cast<int>(phase));
}

/// How much of the difference a one-pole filter takes over with each sample.
float FollowRate(float cutoffHz)
{
    // The share is 0 at a cutoff of 0 and nears 1 for high ones. A cutoff of Rate / 2π gives 1 -
    // 1/e, about 0.63.
    return Clamp01(1.0f - std::exp(-2.0f * Pi * cutoffHz / Synth::Rate));
}

/// What to add to a jump of +2 at phase 0 so that it rings no tones that the sample rate can't carry. They would fold back
/// as a harsh whistle beside each high note.
float RoundedJump(float phase, float step)
{
    // The first sample after the jump. At phase 0 this gives -1, which pulls a square's +1 to the
    // middle of its jump, and it is back at 0 one step later. With a step of 0 neither case
    // applies, so nothing is divided by it.
    if (phase < step)
    {
        const float t = phase / step - 1.0f;
        return -t * t;
    }
    // The last sample before the jump, raised from 0 towards 1 as the phase nears the end.
    if (phase > 1.0f - step)
    {
        const float t = (phase - 1.0f) / step + 1.0f;
        return t * t;
    }
    return 0.0f;
}

/// A wave at a phase of 0 to 1.
float Shape(Wave wave, float phase, float pulseWidth)
{
    switch (wave)
    {
    case Wave::Triangle:
        // From -1 at phase 0 up to +1 at 0.5 and back. It has corners but no jumps, so the
        // oscillator leaves it as it is.
        return 1.0f - 4.0f * std::abs(phase - 0.5f);
    case Wave::Saw:
        return 2.0f * phase - 1.0f;
    case Wave::Square:
        return phase < 0.5f ? 1.0f : -1.0f;
    case Wave::Pulse:
        return phase < pulseWidth ? 1.0f : -1.0f;
    default:
        return std::sin(2.0f * Pi * phase);
    }
}

/// A wave that runs on from sample to sample, at any frequency.
struct Oscillator
{
    static constexpr float PulseWidth = 0.25f;

    // The member has the name of its type, hence the qualified type.
    Platform::Wave Wave;
    float Phase = 0.0f;

    float Next(float hz)
    {
        // The phase is summed up rather than computed from the time, so a glide or vibrato bends
        // the pitch without a click. It moves before the wave is read: the first sample is at one
        // step, not at 0.
        const float step = hz * SampleSeconds;
        Phase = Fraction(Phase + step);
        const float value = Shape(Wave, Phase, PulseWidth);
        switch (Wave)
        {
        case Wave::Saw:
            // A saw jumps down where the phase wraps, so the correction is subtracted.
            return value - RoundedJump(Phase, step);
        case Wave::Square:
            // Up at phase 0, down at 0.5. Adding 0.5 brings the second jump to 0, where
            // RoundedJump expects it.
            return value + RoundedJump(Phase, step) - RoundedJump(Fraction(Phase + 0.5f), step);
        case Wave::Pulse:
            // The same with the fall at 0.25: there 0.25 + 1 - 0.25 wraps to 0.
            return value + RoundedJump(Phase, step) - RoundedJump(Fraction(Phase + 1.0f - PulseWidth), step);
        default:
            return value;
        }
    }
};

/// Fills a new sound from a function of the time.
template <class F>
Sound Generate(float seconds, F&& sample)
{
    Sound sound;
    sound.Samples.resize(static_cast<size_t>(Synth::Samples(seconds)));
    // Strictly in order and once per sample, which the callers need because their functions carry
    // phase, level or random state. The time comes from the index, so rounding errors don't add
    // up.
    for (size_t i = 0; i < sound.Size(); ++i)
        sound.Samples[i] = sample(static_cast<float>(i) * SampleSeconds);
    return sound;
}

/// A frequency that glides over the whole note, or stays.
struct Glide
{
    // An end frequency of 0 or less, such as -1, means no glide. Otherwise the change is linear in
    // Hz: from 300 to 660 it is at 480 halfway.
    Glide(float seconds, float from, float to) : _seconds(seconds), _from(from), _change(to > 0.0f ? to - from : 0.0f) {}
    float At(float t) const { return _change == 0.0f ? _from : _from + _change * Clamp01(t / _seconds); }

private:
    float _seconds, _from, _change;
};

}

float Sound::Seconds() const
{
    return static_cast<float>(Size()) / Synth::Rate;
}

Sound& Sound::LowPass(float cutoffHz, int passes)
{
    // Each pass filters the result of the one before and starts from silence. More passes cut the
    // highs more steeply.
    const float rate = FollowRate(cutoffHz), keep = 1.0f - rate;
    for (int pass = 0; pass < passes; ++pass)
    {
        float y = 0.0f;
        for (float& x : Samples)
            x = y = keep * y + rate * x;
    }
    return *this;
}

Sound& Sound::HighPass(float cutoffHz)
{
    // What a low pass would keep is taken away from the signal.
    const float rate = FollowRate(cutoffHz), keep = 1.0f - rate;
    float y = 0.0f;
    for (float& x : Samples)
    {
        y = keep * y + rate * x;
        x -= y;
    }
    return *this;
}

Sound& Sound::BandPass(float hz, float q)
{
    const float w = 2.0f * Pi * hz / Synth::Rate;
    // The floor of 0.3 keeps a q of 0 from dividing by zero. A larger q narrows the band, while
    // the gain at hz itself stays 1.
    const float alpha = std::sin(w) / (2.0f * std::max(q, 0.3f));
    const float in = alpha / (1.0f + alpha);
    const float last = 2.0f * std::cos(w) / (1.0f + alpha), beforeLast = (1.0f - alpha) / (1.0f + alpha);
    float x1 = 0.0f, x2 = 0.0f, y1 = 0.0f, y2 = 0.0f;
    for (float& x : Samples)
    {
        const float y = in * (x - x2) + last * y1 - beforeLast * y2;
        // The inputs must be saved before x is overwritten with the output, and the older value
        // moves first.
        x2 = x1;
        x1 = x;
        y2 = y1;
        x = y1 = y;
    }
    return *this;
}

Sound& Sound::Fade(float inSeconds, float outSeconds)
{
    // Samples returns at least 1, so there is no division by zero. Even a fade of 0 s silences the
    // first or last sample.
    const auto in = static_cast<size_t>(Synth::Samples(inSeconds)), out = static_cast<size_t>(Synth::Samples(outSeconds));
    for (size_t i = 0; i < Size(); ++i)
    {
        const size_t after = Size() - 1 - i;
        // Where the two fades overlap, the lower gain counts.
        float gain = i < in ? static_cast<float>(i) / static_cast<float>(in) : 1.0f;
        if (after < out)
            gain = std::min(gain, static_cast<float>(after) / static_cast<float>(out));
        Samples[i] *= gain;
    }
    return *this;
}

Sound& Sound::Gain(float g)
{
    for (float& x : Samples)
        x *= g;
    return *this;
}

Sound& Sound::Mix(const Sound& other, float atSeconds, float g)
{
    // Signed numbers, because the start may lie before this sound: then the head of the other is
    // skipped. Its tail is cut at the end of this one: of 300 samples mixed in at 900 into 1000,
    // 100 are used. A start past the end adds nothing.
    const auto start = static_cast<int64_t>(std::nearbyint(atSeconds * Synth::Rate));
    const auto first = std::max<int64_t>(0, -start);
    const auto end = std::min(static_cast<int64_t>(other.Size()), static_cast<int64_t>(Size()) - start);
    for (int64_t i = first; i < end; ++i)
        Samples[static_cast<size_t>(start + i)] += other.Samples[static_cast<size_t>(i)] * g;
    return *this;
}

Sound& Sound::Tremolo(float hz, float depth, float phase)
{
    // The gain swings between 1 - depth and 1, so a tremolo only makes a sound quieter. With phase
    // 0 it begins in the middle.
    for (size_t i = 0; i < Size(); ++i)
        Samples[i] *= 1.0f - depth * (0.5f + 0.5f * std::sin(2.0f * Pi * hz * SampleSeconds * static_cast<float>(i) + phase));
    return *this;
}

Sound& Sound::Normalize(float peak)
{
    // Silence is left alone, since scaling it would divide by almost nothing.
    if (const float now = Peak(); now > 0.000001f)
        Gain(peak / now);
    return *this;
}

Sound& Sound::Soften()
{
    // Up to 0.7 nothing changes; beyond that the level bends towards 0.98 and doesn't pass it. A
    // sample of 1.0 becomes about 0.87.
    constexpr float Straight = 0.7f, Room = 0.28f;
    for (float& x : Samples)
        if (const float over = std::abs(x) - Straight; over > 0.0f)
            x = std::copysign(Straight + Room * (1.0f - std::exp(-3.0f * over)), x);
    return *this;
}

float Sound::Peak() const
{
    float peak = 0.0f;
    for (const float x : Samples)
        peak = std::max(peak, std::abs(x));
    return peak;
}

float Sound::Rms() const
{
    // A double, so that small squares aren't lost in a long sum.
    double sum = 0.0;
    for (const float x : Samples)
        sum += static_cast<double>(x) * x;
    return Samples.empty() ? 0.0f : static_cast<float>(std::sqrt(sum / static_cast<double>(Size())));
}

Sound Sound::Echo(float delaySeconds, float feedback, float mix, float tailSeconds) const
{
    // At least one sample, so no sample feeds on itself. The first repeat has feedback * mix of
    // the level, the next its square: 0.4 and 0.5 give 0.2, then 0.04.
    const auto delay = static_cast<size_t>(Synth::Samples(delaySeconds));
    Sound longer = *this;
    // The new room is silent and takes up the repeats that follow the original end.
    longer.Samples.resize(Size() + static_cast<size_t>(Synth::Samples(tailSeconds)));
    // It reads what it has written: each repeat is repeated.
    for (size_t i = delay; i < longer.Size(); ++i)
        longer.Samples[i] += longer.Samples[i - delay] * feedback * mix;
    return longer;
}

Sound Sound::MakeLoop(float crossfadeSeconds) const
{
    // The loop is shorter than the source by the crossfade, which takes at most half so that head
    // and tail don't overlap. Of 1000 samples with a blend of 100, 900 remain.
    const size_t blend = std::min(static_cast<size_t>(Synth::Samples(crossfadeSeconds)), Size() / 2), length = Size() - blend;
    Sound loop;
    loop.Samples.assign(Samples.begin(), Samples.begin() + static_cast<std::ptrdiff_t>(length));
    for (size_t i = 0; i < blend; ++i)
    {
        // At 0 the loop plays the sample that followed its own last one, so the seam is smooth,
        // and then it fades over to the real beginning.
        const float c = static_cast<float>(i) / static_cast<float>(blend);
        loop.Samples[i] = c * Samples[i] + (1.0f - c) * Samples[length + i];
    }
    return loop;
}

namespace Synth
{

int Samples(float seconds)
{
    const float samples = std::nearbyint(seconds * Rate);
    // Less than one sample, NaN and lengths that don't fit an int all give 1, so callers can
    // divide by the result.
    return samples >= 1.0f && samples < 0x1p31f ? static_cast<int>(samples) : 1;
}

float Osc(Wave w, float phase, float pulseWidth)
{
    // With floor a negative phase works too: -0.25 becomes 0.75. The jumps aren't rounded here.
    return Shape(w, phase - std::floor(phase), pulseWidth);
}

float Env(float t, float seconds, float attack, float release)
{
    const float rise = attack > 0.0f ? Clamp01(t / attack) : 1.0f;
    const float fall = release > 0.0f ? Clamp01((seconds - t) / release) : 1.0f;
    // In a note too short for both ramps they cross below 1: a rise and a fall of 1 s each in a
    // note of 1 s peak at 0.5.
    return std::min(rise, fall);
}

float NoteHz(int midi)
{
    // Note 69 is 440 Hz, and twelve more double it: 81 is 880.
    return 440.0f * std::pow(2.0f, static_cast<float>(midi - 69) / 12.0f);
}

Sound Tone(float seconds, float hz, Wave wave, float amp, float attack, float release, float hzEnd, float vibratoHz,
           float vibratoDepth, float detune)
{
    const Glide glide(seconds, hz, hzEnd);
    Oscillator main{wave}, second{wave};
    return Generate(seconds, [&](float t)
    {
        float f = glide.At(t);
        // The depth is a share of the frequency, so the vibrato is equally wide at any pitch.
        if (vibratoDepth > 0.0f)
            f *= 1.0f + vibratoDepth * std::sin(2.0f * Pi * vibratoHz * t);
        float s = main.Next(f);
        // Halved so that two tones together stay within amp. They beat detune * f times a second.
        if (detune > 0.0f)
            s = (s + second.Next((1.0f + detune) * f)) * 0.5f;
        return s * amp * Env(t, seconds, attack, release);
    });
}

Sound Pluck(float seconds, float hz, Wave wave, float amp, float decay, float hzEnd, float partial2)
{
    constexpr float Attack = 0.002f, Release = 0.02f, PartialRatio = 2.01f;
    const Glide glide(seconds, hz, hzEnd);
    Oscillator main{wave}, partial{Wave::Sine};
    // The factor per sample that brings the level down to 1/e after `decay` seconds. Multiplying
    // it in each time saves an exp per sample.
    const float fall = std::exp(-1.0f / (decay * Rate));
    float level = amp;
    return Generate(seconds, [&](float t)
    {
        const float f = glide.At(t);
        float s = main.Next(f);
        // The overtone is left out where it would pass half the sample rate and fold back. It is
        // added on top, so the peak can exceed amp.
        if (partial2 > 0.0f && PartialRatio * f < Rate / 2)
            s += partial2 * partial.Next(PartialRatio * f);
        s *= level * Env(t, seconds, Attack, Release);
        level *= fall;
        return s;
    });
}

Sound Noise(float seconds, uint64_t seed, float amp)
{
    Random random(seed);
    return Generate(seconds, [&](float) { return (2.0f * random.NextFloat() - 1.0f) * amp; });
}

Sound Brown(float seconds, uint64_t seed, float amp)
{
    constexpr float Level = 12.0f;    // Brings it near amp.
    Random random(seed);
    float s = 0.0f;
    return Generate(seconds, [&](float)
    {
        // Each value is the last one plus a small random step. The factor 0.998 pulls the sum back
        // to zero, or it would wander ever further off.
        s = (s + 0.02f * (2.0f * random.NextFloat() - 1.0f)) * 0.998f;
        return s * amp * Level;
    });
}

Sound Silence(float seconds)
{
    return {std::vector<float>(static_cast<size_t>(Samples(seconds)))};
}

Sound Concat(const std::vector<Sound>& parts)
{
    // The parts follow each other without a crossfade, so each should start and end near zero to
    // avoid clicks. No parts give an empty sound.
    Sound all;
    for (const Sound& part : parts)
        all.Samples.insert(all.Samples.end(), part.Samples.begin(), part.Samples.end());
    return all;
}

SoundClipPtr ToClip(std::string name, Sound sound)
{
    // The sound is taken by value and its samples are moved on, so a caller who moves it in avoids
    // a copy.
    return std::make_shared<SoundClip>(SoundClip{std::move(name), Rate, std::move(sound.Samples)});
}

}

}
