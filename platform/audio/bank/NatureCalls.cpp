#include "platform/audio/bank/Notation.h"

namespace Zuvo::Platform::SoundBank
{

Sound Crickets(double seconds, int seed, double amp)
{
    Sound s = Silence(seconds);
    Dice dice(seed);
    for (double t = 0.2; t < seconds; t += 0.55 + 0.5 * dice.Roll())
        s.Mix(Tone(Sine, 0.28, 4200 + 300 * dice.Roll(), amp, {0.03, 0.08}).Tremolo(38, 1), t);
    return s;
}

void BellCrickets(Sound& into, double seconds, int seed, double amp)
{
    Dice dice(seed);
    for (double t = 0.3; t < seconds - 0.6; t += 0.9 + 0.9 * dice.Roll())
    {
        const double hz = 3900 + 500 * dice.Roll();
        into.Mix(Tone(Sine, 0.45, {hz, 0.99 * hz}, amp, {0.02, 0.25}).Tremolo(55, 0.7), t);
    }
}

Sound Bee(double seconds, int seed, double amp)
{
    const auto [u1, u2] = Dice(seed).Roll<2>();
    const double hz = 190 + 70 * u1;
    const Envelope passing{0.4 * seconds, 0.45 * seconds};
    return Tone(Saw, seconds, {hz, 1.06 * hz}, amp, passing, {7 + 4 * u2, 0.03}).BandPass(700, 0.7).LowPass(1800);
}

Sound Owl()
{
    return Join({Tone(Sine, 0.38, {440, 395}, 0.5, {0.06, 0.12}, {6, 0.01}), Silence(0.12),
                 Tone(Sine, 0.55, {420, 360}, 0.5, {0.06, 0.2}, {6, 0.012})});
}

Sound Gull()
{
    return Join({Tone(Saw, 0.3, {1900, 1250}, 0.3, {0.03, 0.12}, {18, 0.03}).LowPass(3500), Silence(0.15),
                 Tone(Saw, 0.22, {1700, 1300}, 0.25, {0.03, 0.1}, {18, 0.03}).LowPass(3500)});
}

Sound Cuckoo()
{
    Sound s = Join({Tone(Sine, 0.22, {700, 690}, 0.5, {0.03, 0.1}), Silence(0.08),
                    Tone(Sine, 0.32, {560, 550}, 0.5, {0.03, 0.18})});
    return s.LowPass(1500).Echo(0.3, 0.3, 0.35, 0.6);
}

Sound Chirp(int seed)
{
    const double hz = 2600 + 900 * Dice(seed).Roll();
    return Tone(Sine, 0.09, {hz, 1.25 * hz}, 0.4, {0.01, 0.04});
}

Sound Crow(int seed)
{
    Sound s = Noise(0.22, seed, 0.5).BandPass(900, 1.2);
    return s.Mix(Tone(Square, 0.22, {620, 500}, 0.25, {0.02, 0.1}, {30, 0.05}).LowPass(1800)).Fade(0.02, 0.1);
}

Sound Woodpecker(int seed)
{
    Sound s = Silence(1);
    Dice dice(seed);
    const int hits = 12 + dice.Below(6);
    const double hz = 850 + 300 * dice.Roll();
    for (int i = 0; i < hits; ++i)
        s.Mix(Pluck(Triangle, 0.04, hz, 0.5 * (1 - 0.03 * i), 0.01).BandPass(1.4 * hz, 1.5), 0.045 * i);
    return s.Echo(0.21, 0.3, 0.35, 0.5);
}

Sound Warbler(int seed)
{
    const double k = 1 + 0.08 * (Dice(seed).Roll() - 0.5);
    Sound s = Silence(1.3);
    s.Mix(Tone(Sine, 0.55, {1150 * k, 1450 * k}, 0.5, {0.15, 0.08}, {5, 0.004}));
    s.Mix(Tone(Sine, 0.11, {2300 * k, 2000 * k}, 0.45, {0.01, 0.04}), 0.68);
    s.Mix(Tone(Sine, 0.1, {2550 * k, 2350 * k}, 0.45, {0.01, 0.04}), 0.84);
    s.Mix(Tone(Sine, 0.22, {2200 * k, 1950 * k}, 0.45, {0.01, 0.1}), 0.99);
    return s.LowPass(5000);
}

void Songbird(Sound& into, double seconds, int seed, double amp)
{
    Dice dice(seed);
    for (double phrase = 0.4 + dice.Roll(); phrase < seconds - 1.2; phrase += 1.4 + 1.8 * dice.Roll())
    {
        const int notes = 3 + dice.Below(5);
        const double base = 2600 + 1400 * dice.Roll();
        double t = phrase;
        for (int i = 0; i < notes; ++i)
        {
            const auto [u1, u2, u3] = dice.Roll<3>();
            const double hz = base * (1 + 0.3 * (u1 - 0.5)), length = 0.05 + 0.07 * u2;
            into.Mix(Tone(Sine, length, {hz, hz * (0.85 + 0.4 * u3)}, amp, {0.008, 0.5 * length}), t);
            t += length + 0.02 + 0.04 * dice.Roll();
        }
    }
}

Sound KoiPlop(int seed)
{
    return Pluck(Sine, 0.14, {650, 1500}, 0.12, 0.04).Mix(Noise(0.12, seed, 0.06).BandPass(2500, 1).Fade(0.005, 0.1), 0.02);
}

Sound BambooKnock(int seed)
{
    Sound s = Pluck(Triangle, 0.3, {440, 400}, 0.3, 0.06, 0.5).BandPass(700, 1.5);
    return s.Mix(Noise(0.26, seed, 0.05).BandPass(1200, 1).Fade(0.02, 0.2), 0.04).Echo(0.19, 0.35, 0.4, 0.6);
}

Sound Chicken()
{
    auto s = Silence(0.75);
    for (auto [i, len, end, fade, t, gain] :
         Rows<6>{{0, 0.08, 300, 0.03, 0, 1}, {1, 0.08, 300, 0.03, 0.15, 1}, {2, 0.26, 520, 0.1, 0.38, 0.8}})
        s.Mix(Voice(len, {330 + 15 * i, end}, {{0, len, 900, 1800}}, 1520 + 2 * i, 0).Fade(0.004, fade), t, gain);
    return s.HighPass(250).Normalize(0.7);
}

}
