#include "platform/audio/bank/Notation.h"

namespace Zuvo::Platform::SoundBank
{

Sound Voice(double seconds, Pitch hz, const Vowels& vowels, int seed, double click)
{
    const Sound breathySaw = Tone(Saw, seconds, hz, 0.6, {0.03, 0.08}, {5, 0.012}).Mix(Noise(seconds, seed, 0.06));
    Sound s = Silence(seconds);
    for (const Vowel& vowel : vowels)
    {
        Sound low = breathySaw, high = breathySaw;
        low.BandPass(vowel.F1, 1.4).Mix(high.BandPass(vowel.F2, 2.4), 0, 0.55);
        const auto spoken = [&](double t)
        { return Clamp01((t - vowel.Start + 0.03) / 0.06) * Clamp01((vowel.End + 0.03 - t) / 0.06); };
        s.Mix(Shaped(std::move(low), spoken));
    }
    if (click >= 0 && click < seconds)
        s.Mix(Noise(0.05, seed + 1, 0.5).BandPass(2600, 1.6).Fade(0.002, 0.035), click);
    return s.Normalize(0.85);
}

Sound Quack(int seed)
{
    return Voice(0.15, {270, 230}, {{0, 0.15, 1050, 2400}}, seed).Tremolo(45, 0.5).Fade(0.005, 0.06);
}

Sound Yip(int seed)
{
    return Voice(0.13, {760, 600}, {{0, 0.13, 820, 1550}}, seed).Fade(0.006, 0.06);
}

Sound Groan(int seed, double seconds, double amp)
{
    Dice dice(seed);
    float phase = 0, rough = 0;
    return Sampled(seconds, [&](float t)
    {
        phase += (70 + 25 * std::sin(5 * t) + 10 * std::sin(13 * t)) / Synth::Rate;
        rough = 0.97f * rough + 0.03f * (2 * dice.Roll() - 1);
        const float swell = std::sin(Pi * Clamp01(t / static_cast<float>(seconds)));
        const float throat = 0.55f * std::sin(2 * Pi * phase) + 0.09f * Synth::Osc(Square, 0.5f * phase) + 2 * rough;
        return swell * throat * static_cast<float>(amp);
    }).LowPass(700);
}

Sound Choir(double seconds, double hz, double amp, Envelope envelope, double formant)
{
    Sound s = Silence(seconds);
    for (int k = -1; k <= 1; ++k)
        s.Mix(Tone(Saw, seconds, hz * (1 + 0.006 * k), amp / 3, envelope, {4.4 + 0.85 * (k + 1), 0.0045}));
    Sound vowel = s;
    return s.LowPass(1800, 2).Gain(0.45).Mix(vowel.BandPass(formant, 1.1), 0, 1.3);
}

Sound WhiskSyllable(double seconds, Pitch hz, int vowel, int consonant, double breath, int seed)
{
    const auto [f1, f2] = WhiskVowels[(vowel % 5 + 5) % 5];
    const double lead = consonant == 0 ? 0 : consonant == 2 ? 0.05 : 0.015;
    Sound voice = Voice(seconds, hz, {{0, seconds, f1, f2}}, seed).Fade(0.012, min(0.35 * seconds, 0.04));
    if (breath > 0)
        voice.Mix(Noise(seconds, seed + 5, breath).BandPass(f2, 1.1).Fade(0.004, 0.7 * seconds));

    Sound s = Silence(lead + seconds).Mix(voice, lead);
    switch (consonant)
    {
    case 1:
        return s.Mix(Noise(0.018, seed + 11, 0.7).BandPass(3200, 1.8).Fade(0.0005, 0.014));
    case 2:
        return s.Mix(Noise(0.06, seed + 13, 0.35).HighPass(4500).Fade(0.01, 0.03));
    case 3:
        return s.Mix(Noise(0.02, seed + 17, 0.5).LowPass(1200, 2).Fade(0.0005, 0.015));
    default:
        return s;
    }
}

double WhiskPhrase(Sound& into, double at, int syllables, double fromHz, double toHz, int seed, double gain)
{
    Dice dice(seed);
    for (int i = 0; i < syllables; ++i)
    {
        const auto [u1, u2, u3] = dice.Roll<3>();
        const int vowel = dice.Below(5), consonant = dice.Below(4);
        const bool stressed = u3 < 0.3f;
        const double glide = stressed ? 1.12 : 0.94 + 0.1 * dice.Roll();
        const double part = syllables == 1 ? 1 : i / (syllables - 1.0);
        const double hz = Lerp(fromHz, toHz, part) * (1 + 0.18 * (u1 - 0.5));
        const double seconds = 0.075 + 0.07 * u2 + (stressed ? 0.04 : 0);
        const Sound syllable = WhiskSyllable(seconds, {hz, hz * glide}, vowel, consonant, 0.04, seed * 31 + 7 * i);
        into.Mix(syllable, at, (stressed ? 1 : 0.78) * gain);
        at += 0.02 * dice.Roll() + syllable.Seconds() + 0.012;
    }
    return at;
}

}
