#include "platform/audio/bank/Notation.h"

namespace Zuvo::Platform::SoundBank
{

namespace
{

struct ChimeSet
{
    double Hz[6];
    double Seconds, Decay, OvertoneSeconds, OvertoneGain, OvertoneDecay;
};

constexpr ChimeSet Bamboo{{1046.5, 1174.7, 1318.5, 1568, 1760, 2093}, 0.9, 0.35, 0.5, 0.3, 0.15};
constexpr ChimeSet Glass{{1318.5, 1480, 1661.2, 1975.5, 2217.5, 2489}, 1.1, 0.45, 0.6, 0.25, 0.18};

void Chimes(const ChimeSet& set, Sound& into, int seed, double from, double to, int count, double amp)
{
    Dice dice(seed);
    for (int i = 0; i < count; ++i)
    {
        const double t = from + (to - from) * dice.Roll();
        const double hz = set.Hz[dice.Below(6)];
        const double a = (0.6 + 0.4 * dice.Roll()) * amp;
        into.Mix(Pluck(Sine, set.Seconds, hz, a, set.Decay), t);
        into.Mix(Pluck(Sine, set.OvertoneSeconds, 2.76 * hz, set.OvertoneGain * a, set.OvertoneDecay), t);
    }
}

}

void Ring(Sound& into, double hz, double at, double gain)
{
    into.Mix(Pluck(Sine, 1.2, hz, 0.4 * gain, 0.5), at);
    into.Mix(Pluck(Sine, 0.8, 2.76 * hz, 0.16 * gain, 0.25), at);
    into.Mix(Pluck(Sine, 0.5, 5.4 * hz, 0.07 * gain, 0.12), at);
}

void Clank(Sound& into, double hz, double at, double gain, int seed)
{
    for (auto [ratio, amp, decay] : Rows<3>{{1, 0.5, 0.09}, {2.32, 0.32, 0.06}, {3.86, 0.22, 0.045}, {5.4, 0.12, 0.03}})
        if (ratio * hz < 9000)
            into.Mix(Pluck(Sine, 0.3, ratio * hz, amp * gain, decay), at);
    into.Mix(Noise(0.03, seed, 0.6 * gain).BandPass(min(4 * hz, 6000.0), 1.5).Fade(0.0005, 0.025), at);
}

Sound KotoNote(double hz, double seconds, double amp)
{
    return Pluck(Saw, seconds, hz, amp, 0.22, 0.25).LowPass(2600);
}

Sound Harp(double hz, double seconds, double amp)
{
    Sound s = Pluck(Triangle, seconds, hz, amp, 0.35, 0.35);
    return s.Mix(Pluck(Sine, min(seconds, 0.5), 2.76 * hz, 0.18 * amp, 0.12)).LowPass(5000);
}

Sound LuteNote(double hz, double seconds, double amp)
{
    Sound s = Pluck(Saw, seconds, hz, amp, 0.32, 0.3).LowPass(2400);
    return s.Mix(Pluck(Triangle, min(seconds, 0.12), 3 * hz, 0.3 * amp, 0.025));
}

Sound Brass(double seconds, double hz, double amp)
{
    return Tone(Saw, seconds, hz, amp, {0.015, min(0.5 * seconds, 0.12)}, {5.5, 0.004}, 0.006).LowPass(2400);
}

Sound MushroomTone(double hz, double amp)
{
    Sound s = Silence(0.7);
    s.Mix(Pluck(Sine, 0.7, hz, amp, 0.2, 0.3));
    s.Mix(Tone(Triangle, 0.5, hz, 0.14 * amp, {0.03, 0.3}).LowPass(2500));
    s.Mix(Pluck(Sine, 0.4, 2.76 * hz, 0.1 * amp, 0.08));
    s.Mix(Tone(Sine, 0.45, 4 * hz, 0.03 * amp, {0.05, 0.3}).Tremolo(13, 0.7), 0.05);
    return s.Normalize(0.55);
}

Sound Bloop(double hz, double amp)
{
    return Tone(Sine, 0.09, {hz, 2.1 * hz}, amp, {0.004, 0.04});
}

Sound FarDrum(double hz, int seed)
{
    Sound s = Pluck(Sine, 0.42, {hz, 0.72 * hz}, 0.7, 0.13);
    s.Mix(Pluck(Triangle, 0.18, {2.4 * hz, 1.9 * hz}, 0.36, 0.045));
    s.Mix(Pluck(Triangle, 0.1, {4.3 * hz, 3.6 * hz}, 0.14, 0.03));
    return s.Mix(Noise(0.03, seed, 0.55).BandPass(1100, 1.3).Fade(0.0005, 0.025));
}

Sound Klaxon(int seed)
{
    Sound s = Join({Tone(Saw, 0.38, {196, 294}, 0.3, {0.02, 0.02}), Tone(Saw, 0.24, {294, 247}, 0.3, {0.01, 0.08})});
    Sound horn = s;
    s.LowPass(1800, 2).Mix(horn.BandPass(1100, 1.5), 0, 1.2).Tremolo(31, 0.25);
    return s.Mix(Noise(0.62, seed, 0.05).BandPass(1500, 1)).Fade(0.01, 0.06);
}

Sound Servo(double seconds, Pitch hz, int seed, double amp)
{
    const double release = min(0.3 * seconds, 0.12);
    Sound s = Tone(Saw, seconds, hz, 0.5 * amp, {0.03, release});
    s.Mix(Tone(Square, seconds, {2 * hz.From, 2 * hz.To}, 0.12 * amp, {0.03, release}));
    s.LowPass(2200, 2).HighPass(150).Tremolo(46, 0.35);
    return s.Mix(Noise(seconds, seed, 0.06 * amp).BandPass(2600, 1.2).Fade(0.03, 0.4 * seconds));
}

void WindChimes(Sound& into, int seed, double from, double to, int count, double amp)
{
    Chimes(Bamboo, into, seed, from, to, count, amp);
}

void GlassChimes(Sound& into, int seed, double from, double to, int count, double amp)
{
    Chimes(Glass, into, seed, from, to, count, amp);
}

void RaceRoll(Sound& into, double at, double seconds, int seed, double gain)
{
    const int ticks = std::max(1, RoundToInt(20 * static_cast<float>(seconds)));
    Dice dice(seed);
    for (int i = 0; i < ticks; ++i)
    {
        Sound tick = Noise(0.05, dice.Seed(), 0.5).HighPass(1600).Fade(0.0008, 0.04);
        into.Mix(tick.Mix(Pluck(Sine, 0.05, {240, 170}, 0.3, 0.02)), at + i / 20.0, (0.4 + 0.6 * i / ticks) * gain);
    }
}

}
