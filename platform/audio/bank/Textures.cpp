#include "platform/audio/bank/Notation.h"

namespace Zuvo::Platform::SoundBank
{

Sound RisingWhoosh(double seconds, int seed, Pitch hz, double amp)
{
    constexpr int Grains = 10;
    const double step = seconds / Grains;
    Sound s = Silence(seconds + step);
    for (int i = 0; i < Grains; ++i)
    {
        const double f = hz.From * pow(hz.To / hz.From, i / (Grains - 1.0));
        s.Mix(Noise(2 * step, seed + i, amp).BandPass(f, 1.6).Fade(step, step), i * step);
    }
    return s.Fade(0.05, step);
}

Sound Crackle(double seconds, int seed)
{
    Sound s = Silence(seconds);
    Dice dice(seed);
    for (double t = 0; t < seconds; t += 0.04 + 0.12 * dice.Roll())
    {
        const double length = 0.012 + 0.03 * dice.Roll();
        const Sound pop = Noise(length, dice.Seed(), 0.6).HighPass(1800).Fade(0.001, 0.01);
        s.Mix(pop, t, 0.4 + 0.6 * dice.Roll());
    }
    return s.Mix(Brown(seconds, seed + 1, 0.5).LowPass(140, 2).Tremolo(0.3, 0.5), 0, 0.5);
}

Sound Crunch(int seed)
{
    Sound s = Silence(0.09);
    Dice dice(seed);
    for (int i = 0; i < 7; ++i)
    {
        const double length = 0.006 + 0.008 * dice.Roll();
        const int grain = dice.Seed();
        const auto [u1, u2, u3] = dice.Roll<3>();
        s.Mix(Noise(length, grain, 0.6).BandPass(1800 + 2600 * u1, 1.8).Fade(0.0005, 0.004), 0.06 * u2, 0.6 + 0.4 * u3);
    }
    return s.Mix(Pluck(Triangle, 0.05, {380, 260}, 0.15, 0.015));
}

Sound Spark(int seed)
{
    Sound s = Pluck(Sine, 0.08, 2800 + 1300 * Dice(seed).Roll(), 0.3, 0.018);
    return s.Mix(Noise(0.012, seed, 0.5).BandPass(2100, 1.6).Fade(0.0005, 0.01));
}

Sound Flutter(double seconds, int seed, double amp)
{
    return Noise(seconds, seed, amp).BandPass(1500, 1.2).Tremolo(19 + seed % 5, 0.9).Fade(0.3 * seconds, 0.45 * seconds);
}

Sound Breeze(double seconds, int seed, double amp, double lowHz, double highHz)
{
    Sound s = Brown(seconds, seed, 1).HighPass(lowHz).HighPass(lowHz).LowPass(highHz, 2);
    return s.Tremolo(0.07, 0.6, seed).Tremolo(0.19, 0.4, 0.3 * seed).Normalize(amp);
}

Sound Wind(double seconds, int seed, double amp, double cutoffHz)
{
    return Brown(seconds, seed, 1).LowPass(cutoffHz, 2).Tremolo(0.07, 0.6, seed).Tremolo(0.19, 0.4, 0.3 * seed).Normalize(amp);
}

void Knock(Sound& into, double at, double gain, int seed)
{
    into.Mix(Noise(0.2, seed, 1).BandPass(800, 1).LowPass(1500, 3).Normalize(1).Fade(0.02, 0.18), at, gain);
}

Sound Rasp(double seconds, int seed, double amp, double flutterHz)
{
    return Noise(seconds, seed, 1).BandPass(900, 1.2).LowPass(1500, 3).Normalize(amp).Tremolo(flutterHz, 0.7).Fade(0.2 * seconds, 0.4 * seconds);
}

Sound Creak(int seed)
{
    return Tone(Saw, 0.7, {130, 95}, 0.3, {0.1, 0.3}, {11, 0.03}).BandPass(600 + 80 * (seed % 5), 2.5);
}

void Trickle(Sound& into, double seconds, int seed, double amp)
{
    Dice dice(seed);
    for (double t = 0.05; t < seconds - 0.1; t += 0.025 + 0.06 * dice.Roll())
    {
        const double hz = 1400 + 1800 * dice.Roll(), swell = 0.5 + 0.5 * sin(1.7 * t + seed);
        into.Mix(Pluck(Sine, 0.04, {hz, 1.4 * hz}, (0.4 + 0.6 * swell) * amp, 0.012), t);
    }
}

}
