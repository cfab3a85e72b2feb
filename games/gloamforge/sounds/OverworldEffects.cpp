/*
 * Holds a table that pairs a sound's name with a function building that sound from noise, tones,
 * plucked notes and voices, and hands it to the sound bank during static initialization. A typical
 * recipe lays down silence of the wanted length, mixes layers into it at offsets in seconds with a
 * gain, then filters and levels the sum. Echo or looping, where used, comes last. Sound's methods
 * change the sound in place and can be chained, so the order of calls within a recipe matters.
 * Scattered details come from Dice with a written seed, and layers in a loop add the loop index to
 * their noise seed.
 */
#include "platform/audio/bank/Notation.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

using namespace Platform;
using namespace SoundBank;

/// Crafting, farm animals, and what creeps, flies and listens in the overworld and its caves.
constexpr Recipe Recipes[] = {
    {"craft.make", [] {
        auto s = Silence(0.45);
        // The second knock starts 0.13 s after the first and sits higher, with its noise band at
        // 1130 Hz instead of 950. It ends by 0.13 + 0.18 = 0.31 s, inside the 0.45 s laid down.
        for (int i = 0; i < 2; ++i)
        {
            s.Mix(Noise(0.06, 1401 + i, 0.6).BandPass(950 + 180 * i, 2.2).Fade(0.001, 0.05), 0.13 * i);
            s.Mix(Pluck(Triangle, 0.18, {190 + 45 * i, 150 + 40 * i}, 0.55, 0.04), 0.13 * i);
            s.Mix(Pluck(Sine, 0.12, 560 + 90 * i, 0.18, 0.025), 0.13 * i);
        }
        return s.Normalize(0.7);
    }},
    {"craft.eat", [] {
        auto s = Silence(0.62);
        for (int i = 0; i < 3; ++i)
        {
            s.Mix(Noise(0.11, 1410 + i, 0.5).LowPass(650, 2).Fade(0.005, 0.08), 0.18 * i);
            // Four ticks ride on each bite, 0.017 s apart, getting brighter (2200 to 3400 Hz) and
            // quieter (0.8 to 0.35). Stepping the seed by 7 per bite keeps the four ticks of one
            // bite from sharing noise with the next.
            for (int j = 0; j < 4; ++j)
                s.Mix(Noise(0.012, 1420 + 7 * i + j, 0.5).BandPass(2200 + 400 * j, 1.4), 0.18 * i + 0.004 + 0.017 * j,
                      0.8 - 0.15 * j);
        }
        return s.Normalize(0.6);
    }},
    {"craft.furnace", [] {
        auto s = Brown(2, 1430, 0.4).BandPass(380, 0.8).Tremolo(1.3, 0.5);
        Dice dice(1431);
        for (int k = 0; k < 22; ++k)
        {
            // The rolls are named before use because C++ does not fix the order in which function
            // arguments are evaluated. Rolling inside the Mix call could give the values to
            // different parameters under another compiler.
            const auto [u1, u2, u3, u4] = dice.Roll<4>();
            // A crackle lasts 0.012 to 0.032 s and starts between 0.05 and 1.9 s, so even the
            // latest ends at 1.932 s, before the 2 s bed does.
            s.Mix(Noise(0.012 + 0.02 * u1, 1432 + k, 0.4 + 0.5 * u2).HighPass(1500 + 2000 * u3).Fade(0.001, 0.01),
                  0.05 + 1.85 * u4);
        }
        return s.Fade(0.25, 0.5).Normalize(0.55);
    }},
    {"craft.smelted", [] {
        auto s = Silence(0.6);
        s.Mix(Noise(0.34, 1460, 0.5).HighPass(3000).Fade(0.01, 0.28));
        // The chime comes in at 0.3 s, while the 0.34 s sizzle is dying away, so no gap opens
        // between them. The next note sounds with it at about 1.5 times the pitch, a fifth above.
        s.Mix(Pluck(Sine, 0.18, 2637, 0.45, 0.035), 0.3);
        s.Mix(Pluck(Sine, 0.12, 3951, 0.2, 0.02), 0.3);
        return s.Normalize(0.6);
    }},
    {"craft.bed", [] {
        auto s = Silence(0.55);
        s.Mix(Pluck(Sine, 0.35, {95, 55}, 0.8, 0.09));
        s.Mix(Noise(0.2, 1470, 0.4).LowPass(900, 2).Fade(0.004, 0.16));
        s.Mix(Tone(Saw, 0.18, {210, 250}, 0.12, {0.02, 0.1}, {18, 0.04}).BandPass(700, 3), 0.16);
        return s.Normalize(0.65);
    }},
    {"craft.notool", [] {
        auto s = Silence(0.3);
        s.Mix(Pluck(Triangle, 0.2, 740, 0.4, 0.03));
        s.Mix(Pluck(Sine, 0.15, 2050, 0.18, 0.018));
        s.Mix(Noise(0.05, 1480, 0.4).BandPass(1300, 1.2).Fade(0.001, 0.04));
        s.Mix(Pluck(Sine, 0.12, {140, 90}, 0.4, 0.03));
        // Filtering after the mix dulls the click, the noise and both plucked notes together.
        return s.LowPass(3200).Normalize(0.55);
    }},
    {"animal.pig", [] {
        auto s = Silence(0.7);
        // Two grunts 0.3 s apart, the second longer (0.24 s against 0.2) and higher. The vowel row
        // runs to 0.25 s so that it covers the longer one; raise it if the grunts get longer.
        for (int i = 0; i < 2; ++i)
            s.Mix(Voice(0.2 + 0.04 * i, {150 + 18 * i, 118 + 10 * i}, {{0, 0.25, 520, 1250}}, 1490 + 2 * i)
                      .Tremolo(38, 0.65)
                      .Mix(Noise(0.18, 1495 + i, 0.25).BandPass(900, 1.6).Fade(0.01, 0.12))
                      .Fade(0.015, 0.08),
                  0.3 * i);
        return s.Normalize(0.8);
    }},
    {"animal.cow", [] {
        // A vowel row gives start, end and two resonances. The rows overlap from 0.28 to 0.32 s,
        // so the change from the closed to the open sound has no hole in it.
        auto s = Voice(1.4, {128, 96}, {{0, 0.32, 280, 700}, {0.28, 1.4, 520, 880}}, 1500);
        // The sine glides from 64 to 48 Hz, exactly half the voice's 128 to 96, and so stays an
        // octave below it throughout.
        s.Mix(Tone(Sine, 1.4, {64, 48}, 0.25, {0.2, 0.4}));
        return s.Fade(0.12, 0.45).LowPass(2400).Normalize(0.65);
    }},
    {"animal.sheep", [] {
        return Voice(0.72, {400, 360}, {{0, 0.08, 450, 1500}, {0.06, 0.72, 820, 1300}}, 1510)
            .Tremolo(24, 0.55)
            .Fade(0.03, 0.25)
            .Normalize(0.55);
    }},
    {"animal.chicken", [] { return Chicken(); }},
    {"animal.hurt", [] {
        // The second tone starts at the 1150 Hz where the first ends, so the joined cry has no
        // jump in pitch. Together they last 0.07 + 0.2 = 0.27 s, the length of the noise mixed in
        // below.
        auto s = Join({Tone(Saw, 0.07, {640, 1150}, 0.35, {0.008, 0.005}),
                       Tone(Saw, 0.2, {1150, 720}, 0.35, {0.005, 0.12}, {22, 0.03})})
                     .BandPass(1500, 1.3);
        s.Mix(Noise(0.27, 1530, 0.08).HighPass(2000));
        return s.Normalize(0.6);
    }},
    {"animal.wrong", [] {
        auto s = Silence(3.6);
        // Neighbouring rows overlap by 0.1 s. Both voices share these vowels, so they change their
        // sound at the same moments.
        const Vowels v{{0, 0.9, 760, 1180}, {0.8, 1.7, 560, 960}, {1.6, 2.4, 340, 700}};
        // The second voice starts 5 Hz above the first and ends 4 Hz below it. The two cross on
        // the way down, so their beating slows, stops and returns.
        s.Mix(Voice(2.4, {176, 118}, v, 1540)
                  .Mix(Voice(2.4, {181, 114}, v, 1542), 0, 0.6)
                  .Tremolo(5.2, 0.45)
                  .Tremolo(1.3, 0.3, 1.1)
                  .Fade(0.25, 0.7));
        // The breath waits until 2.45 s, just after the 2.4 s voices have ended, and is over by
        // 3.45 s.
        s.Mix(Noise(1, 1544, 0.45).BandPass(1100, 1.1).Fade(0.35, 0.55), 2.45);
        // The echo follows the levelling, so 0.8 is the level of the sound without its repeats.
        // Swapping the two would make the sound itself quieter whenever the echo adds to its
        // peaks.
        return s.LowPass(3000).Normalize(0.8).Echo(0.23, 0.32, 0.35, 0.9);
    }},
    {"hisser.hiss", [] {
        auto s = Silence(1.6);
        // Eight overlapping bands climb by a factor of 1.2, from 1100 Hz to about 3940 Hz, and
        // grow louder. A band lasts 0.36 s and the next starts after 0.175 s, so the hiss stays
        // unbroken; the last ends at 1.585 s.
        for (int p = 0; p < 8; ++p)
            s.Mix(Noise(0.36, 1701 + p, 0.5).BandPass(1100 * pow(1.2, p), 1.6).Fade(0.12, 0.14), 0.175 * p, 0.4 + 0.09 * p);
        s.Normalize(1);
        Dice dice(1710);
        // The dice are captured by reference so that a new value is drawn at each call. The factor
        // lies between 0.45 and 1, which roughens the hiss without cutting it off.
        Flicker(s, 380, 0.02f, [&] { return 0.45f + 0.55f * dice.Roll(); });
        s.Mix(Noise(1.6, 1711, 0.5).BandPass(320, 2).Tremolo(13, 0.85).Fade(0.4, 0.1).Normalize(0.3));
        return s.Fade(0.04, 0.06).Normalize(0.6);
    }},
    {"hisser.boom", [] {
        auto s = Silence(2.6);
        s.Mix(Pluck(Sine, 1.4, {62, 26}, 1, 0.38));
        s.Mix(Decaying(Brown(1.8, 1721, 0.5).LowPass(420, 2).Normalize(0.9), 0.45).Fade(0.003, 0.3));
        s.Mix(Noise(0.12, 1722, 1).BandPass(1800, 0.7).Normalize(0.8).Fade(0.001, 0.1));
        s.Normalize(1);
        Dice dice(1723);
        for (int k = 0; k < 46; ++k)
        {
            const auto [u1, u2, u3] = dice.Roll<3>();
            // The power bunches the debris towards the start: a roll of 0.5 gives 0.25 + 2.1 *
            // 0.33 = 0.94 s instead of 1.3 s. The gain there is 0.6 * (1 - 0.94 / 2.6), about
            // 0.38, and it is still above zero at the latest start, 2.35 s.
            const double t = 0.25 + 2.1 * pow(u1, 1.6);
            s.Mix(Noise(0.008 + 0.018 * u2, 1724 + k, 1).HighPass(1400 + 2600 * u3).Fade(0.0005, 0.006), t,
                  0.6 * (1 - t / 2.6));
        }
        return s.LowPass(6000).Normalize(0.8);
    }},
    {"archer.draw", [] {
        auto s = Silence(0.95);
        Dice dice(1731);
        for (int i = 0; i < 4; ++i)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // The random shift of up to 0.02 s is smaller than the 0.045 s spacing, so the
            // creaking ticks never change places.
            s.Mix(Pluck(Triangle, 0.07, 650 + 550 * u1, 0.3, 0.025), 0.045 * i + 0.02 * u2);
        }
        // This strain and the thin whine after it start at different times but end together: 0.2 +
        // 0.72 and 0.42 + 0.5 are both 0.92 s.
        s.Mix(Tone(Saw, 0.72, {170, 255}, 0.3, {0.12, 0.06}, {29, 0.07}).BandPass(1100, 3.5).Normalize(0.8), 0.2);
        s.Mix(Tone(Sine, 0.5, {920, 1180}, 0.08, {0.3, 0.05}), 0.42);
        return s.Normalize(0.55);
    }},
    {"weaver.skitter", [] {
        auto s = Silence(0.5);
        Dice dice(1741);
        for (int i = 0; i < 16; ++i)
        {
            const auto [u1, u2, u3] = dice.Roll<3>();
            // Integer division picks one of four groups and the remainder the tap within it: i = 6
            // gives 0.11 * 1 + 0.022 * 2 = 0.154 s plus the shift. A group's last tap starts by
            // 0.078 s after its first slot, which leaves a pause before the next group at 0.11 s.
            const double t = 0.11 * (i / 4) + 0.022 * (i % 4) + 0.012 * u1;
            s.Mix(Noise(0.009, 1742 + i, 0.8).HighPass(2600).Fade(0.0005, 0.006), t, 0.6 + 0.4 * u2);
            s.Mix(Pluck(Triangle, 0.02, 2900 + 1400 * u3, 0.12, 0.006), t);
        }
        return s.Normalize(0.5);
    }},
    {"weaver.leap", [] {
        auto s = Silence(0.55);
        s.Mix(Noise(0.3, 1751, 0.8).BandPass(3200, 2.2).Tremolo(46, 0.95).Fade(0.004, 0.16).Normalize(0.8));
        s.Mix(Tone(Square, 0.24, {2100, 3300}, 0.14, {0.004, 0.12}, {23, 0.04}).LowPass(5200), 0.01);
        s.Mix(Noise(0.4, 1752, 0.5).BandPass(900, 1.1).Fade(0.08, 0.25).Normalize(0.35), 0.12);
        return s.Normalize(0.7);
    }},
    {"watcher.hum", [] {
        auto s = Tone(Saw, 3.4, {55, 53}, 0.5, {0.6, 0.8}, {0.35, 0.02}).LowPass(480, 2);
        // Close to the 55 Hz tone but not in tune with it: the gap of 3.3 Hz, widening to 4.6,
        // makes the pair beat.
        s.Mix(Tone(Triangle, 3.4, {58.3, 57.6}, 0.4, {0.6, 0.8}, {0.23, 0.015}));
        s.Mix(Tone(Sine, 3.4, {110.6, 107}, 0.12, {0.8, 0.9}));
        s.Mix(Tone(Sine, 3.4, {1244, 1180}, 0.03, {1, 1}, {4.5, 0.006}).Tremolo(0.6, 0.8));
        return s.Tremolo(0.45, 0.35).LowPass(1800).Normalize(0.5);
    }},
    {"watcher.scream", [] {
        auto s = Silence(1);
        // Each pitch is its own voice, rising from 0.7 of the pitch and then sagging to 0.78 of
        // it. For 820 that is 574, 820 and about 640 Hz. Both tones meet at f, so the join is
        // smooth.
        for (int f : {820, 871, 1236, 1311, 1650})
            s.Mix(Join({Tone(Saw, 0.22, {0.7 * f, f}, 0.2, {0.01, 0.005}, {11, 0.03}),
                        Tone(Saw, 0.66, {f, 0.78 * f}, 0.2, {0.005, 0.4}, {13, 0.035})}),
                  0.02);
        s.Mix(Noise(0.7, 1771, 0.5).BandPass(2600, 0.8).Fade(0.003, 0.5).Normalize(0.5));
        // Levelling to 1 first gives the drive the same input however the five voices add up.
        // Without it, changing a layer would also change how hard the sound is driven.
        return Driven(s.Normalize(1), 2.2).LowPass(6500).Fade(0.002, 0.12).Normalize(0.8);
    }},
    {"watcher.blink", [] {
        auto s = Silence(0.72);
        // Reversing a decaying noise makes a swell that is loudest at its end, and turns the
        // falling 900 to 300 Hz tone into a rising one. The 0.01 s fade keeps that loud end from
        // stopping in a click, and the thud at 0.59 s lands on it.
        s.Mix(Reversed(Decaying(Noise(0.6, 1781, 0.6).BandPass(1400, 1.2), 0.12)
                           .Normalize(0.8)
                           .Mix(Tone(Sine, 0.5, {900, 300}, 0.1, {0.002, 0.4})))
                  .Fade(0, 0.01));
        s.Mix(Pluck(Sine, 0.12, {150, 70}, 0.35, 0.03), 0.59);
        return s.Fade(0.01, 0.08).Normalize(0.6);
    }},
    {"flyer.screech", [] {
        auto s = Tone(Saw, 0.85, {2650, 2250}, 0.3, {0.02, 0.45}, {17, 0.03})
                     .Mix(Tone(Sine, 0.85, {3180, 2700}, 0.15, {0.04, 0.5}, {19, 0.025}))
                     .BandPass(2900, 1.8);
        s.Mix(Noise(0.85, 1791, 0.25).HighPass(3500).Fade(0.03, 0.5), 0, 0.5);
        return s.Normalize(0.55).Echo(0.21, 0.3, 0.3, 0.4);
    }},
    {"flyer.swoop", [] {
        auto s = Silence(1.2);
        for (int k = 0; k < 10; ++k)
        {
            // Pitch and gain both peak at k = 5, where the two branches would agree: 500 + 230 * 5
            // = 1650 Hz and 0.35 + 0.13 * 5 = 1. By k = 9 they have dropped to 370 Hz and 0.28.
            // Change both branches together to keep the sweep free of a step.
            const double hz = k <= 5 ? 500 + 230 * k : 1650 - 320 * (k - 5);
            const double gain = k <= 5 ? 0.35 + 0.13 * k : 1 - 0.18 * (k - 5);
            s.Mix(Noise(0.26, 1801 + k, 0.6).BandPass(hz, 1.3).Fade(0.08, 0.12), 0.1 * k, gain);
        }
        return s.Fade(0.05, 0.2).Normalize(0.6);
    }},
    {"bat.squeak", [] {
        auto s = Silence(0.32);
        Dice dice(1811);
        // Numbered supplies the index beside the gain; the index places the squeak and the gain
        // makes the third one softer.
        for (auto [i, gain] : Numbered({1, 1, 0.6}))
        {
            const auto [u1, u2] = dice.Roll<2>();
            const double hz = 5200 + 1200 * u1;
            s.Mix(Tone(Sine, 0.045, {hz, 0.72 * hz}, 0.4, {0.004, 0.02}), 0.085 * i + 0.02 * u2, gain);
        }
        s.Mix(Noise(0.3, 1812, 0.5).BandPass(700, 1.4).Tremolo(18, 0.9).Fade(0.03, 0.1).Normalize(0.12));
        return s.Normalize(0.5);
    }},
    {"tnt.fuse", [] {
        auto s = Noise(2, 1821, 0.6).HighPass(2200).BandPass(4200, 0.9);
        Dice dice(1822);
        // The first roll drops the fuse to 0.25 in about 18 of 100 cases; otherwise a second roll
        // picks a level from 0.7 to 1. The number of rolls used here therefore varies, and the
        // sparks below go on from wherever the dice stand.
        Flicker(s, 300, 0.05f, [&] { return dice.Roll() < 0.18f ? 0.25f : 0.7f + 0.3f * dice.Roll(); });
        s.Normalize(0.8);
        for (int k = 0; k < 26; ++k)
        {
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Noise(0.006 + 0.01 * u1, 1823 + k, 1).HighPass(3000).Fade(0.0005, 0.004), 1.95 * u2, 0.7);
        }
        return s.Normalize(0.55).MakeLoop(0.25);
    }},
    {"spawner.hum", [] {
        // The two tones lie 4.4 Hz apart and beat at that rate. The square tone added next is at
        // twice 73.4 Hz, an octave above the lower one.
        auto s = Tone(Saw, 3, 73.4, 0.4).Mix(Tone(Saw, 3, 77.8, 0.32)).LowPass(420, 2);
        s.Mix(Tone(Square, 3, 146.8, 0.05, {0, 0}, {6, 0.004}).LowPass(900));
        s.Mix(Noise(3, 1831, 0.5).BandPass(520, 1.2).Tremolo(0.33, 0.85).Normalize(0.12));
        // Looping comes after levelling and filtering, so both ends of the loop have had the same
        // treatment. The layers have no fade of their own at the ends, which would be heard as a
        // dip on each pass.
        return s.Tremolo(0.5, 0.3).Normalize(0.5).MakeLoop(0.4);
    }},
    {"lava.bubble", [] {
        auto s = Silence(0.6);
        s.Mix(Tone(Sine, 0.17, {105, 250}, 0.7, {0.012, 0.05}));
        s.Mix(Pluck(Sine, 0.09, {330, 520}, 0.55, 0.022), 0.15);
        s.Mix(Noise(0.05, 1901, 0.6).BandPass(900, 1.2).Fade(0.001, 0.04), 0.16);
        s.Mix(Noise(0.4, 1902, 0.2).HighPass(2500).Fade(0.03, 0.32), 0.17);
        return s.LowPass(5000).Normalize(0.55);
    }},
    {"lava.burn", [] {
        auto s = Decaying(Noise(0.85, 1911, 0.7).HighPass(3000), 0.28).Fade(0.004, 0.2);
        Dice dice(1912);
        for (int k = 0; k < 18; ++k)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // Dividing by 18.0 keeps the fraction; with an integer 18 the quotient would be 0 for
            // every k. The gain falls with k, not with time, since the start is random, so loud
            // and soft spits are mixed.
            s.Mix(Noise(0.006 + 0.01 * u1, 1913 + k, 1).HighPass(1800).Fade(0.0005, 0.005), 0.75 * u2, 0.5 * (1 - k / 18.0));
        }
        s.Mix(Pluck(Sine, 0.35, {90, 55}, 0.5, 0.1));
        return s.Normalize(0.6);
    }},
    {"icicle.crack", [] {
        auto s = Silence(0.6);
        // Rows give an index and a start time. The gaps shrink from 0.09 to 0.06 s, and later
        // cracks are brighter and softer.
        for (auto [k, t] : Rows<2>{{0, 0}, {1, 0.09}, {2, 0.15}})
        {
            s.Mix(Noise(0.03, 1921 + k, 1).BandPass(2600 + 700 * k, 1.4).Fade(0.0005, 0.025), t, 1 - 0.2 * k);
            s.Mix(Pluck(Triangle, 0.05, 3100 + 450 * k, 0.25, 0.012), t);
        }
        s.Mix(Tone(Saw, 0.4, {1900, 1500}, 0.12, {0.02, 0.2}, {23, 0.02}).BandPass(1700, 3), 0.12);
        return s.Normalize(0.65).Echo(0.11, 0.3, 0.35, 0.3);
    }},
    {"icicle.fall", [] {
        auto s = Silence(1.3);
        // The whoosh lasts 0.34 s, exactly up to the impact below. Its length and the two offsets
        // of 0.34 must change together.
        s.Mix(Rising(Noise(0.34, 1931, 0.5).BandPass(1600, 1.6)), 0, 0.5);
        s.Mix(Decaying(Noise(0.25, 1932, 1).HighPass(2200), 0.05), 0.34);
        s.Mix(Pluck(Sine, 0.4, {120, 60}, 0.7, 0.08), 0.34);
        Dice dice(1933);
        for (int n = 0; n < 22; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // Shards start between 0.36 and 1.16 s, crowded towards the impact. At the latest
            // start the gain is 1 - 0.82 / 0.9, about 0.09; a wider spread would need a larger
            // divisor to keep it from going negative.
            const double t = 0.36 + 0.8 * pow(u1, 1.5);
            s.Mix(Pluck(Triangle, 0.08, 2400 + 3200 * u2, 0.18, 0.02), t, 1 - (t - 0.34) / 0.9);
        }
        return s.LowPass(9000).Normalize(0.75).Echo(0.13, 0.3, 0.3, 0.35);
    }},
    {"geode.chime", [] {
        auto s = Silence(1.8);
        Ring(s, 1568, 0, 1);
        Ring(s, 2093, 0.21, 0.55);
        return s.Fade(0.002, 0.4).Normalize(0.45).Echo(0.17, 0.35, 0.4, 0.6);
    }},
    {"ear.click", [] {
        auto s = Silence(0.32);
        for (int k = 0; k < 3; ++k)
        {
            s.Mix(Noise(0.008, 1941 + k, 1).BandPass(3400 - 500 * k, 2.5).Fade(0.0005, 0.006), 0.055 * k, 1 - 0.25 * k);
            s.Mix(Pluck(Triangle, 0.04, 1200 - 150 * k, 0.3, 0.01), 0.055 * k);
        }
        s.Mix(Noise(0.2, 1944, 0.2).BandPass(1800, 1).Fade(0.02, 0.12), 0.08);
        return s.Normalize(0.55);
    }},
    {"screamer.shriek", [] {
        auto s = Silence(1.8);
        Dice dice(1951);
        // The first two pitches are a semitone apart and the last two a whole tone, which makes
        // the shriek harsh.
        constexpr float Pitches[] = {1760, 1865, 2349, 2637};
        for (int v = 0; v < 4; ++v)
        {
            const float start = 6.28f * dice.Roll();
            // The phase adds up from sample to sample, so the pitch can glide and sway without a
            // jump in the wave. That relies on the function being called once per sample, in
            // order. It is declared inside the loop so that each voice starts afresh.
            float phase = 0;
            s.Mix(Sampled(1.8, [&](float t) {
                // The pitch climbs from 0.6 of its value to full in 0.18 s, then from 1.25 s sinks
                // to 0.84: 1760 Hz ends near 1478. The sway differs in rate and starting point
                // between the voices, so they do not waver in step.
                const float rise = 0.6f + 0.4f * std::min(t / 0.18f, 1.0f);
                const float fall = t < 1.25f ? 1 : 1 - 0.16f * std::min((t - 1.25f) / 0.55f, 1.0f);
                const float sway = 1 + 0.055f * std::sin(start + 2 * Pi * (6.2f + 0.85f * v) * t);
                phase += sway * Pitches[v] * rise * fall / Synth::Rate;
                return 0.22f * Synth::Osc(Saw, phase) * Synth::Env(t, 1.8f, 0.03f, 0.35f);
            }));
        }
        s.Mix(Noise(1.8, 1952, 0.5).BandPass(3000, 0.9).Tremolo(13, 0.6).Fade(0.03, 0.4), 0, 0.35);
        return Driven(s.Normalize(1), 1.8).BandPass(2400, 0.7).Normalize(0.8).Echo(0.19, 0.35, 0.4, 0.7);
    }},
    {"listener.heartbeat", [] {
        auto s = Silence(1.5);
        s.Mix(Pluck(Sine, 0.42, {55, 40}, 0.9, 0.11, 0.5));
        s.Mix(Pluck(Sine, 0.36, {49, 36}, 0.6, 0.09, 0.5), 0.27);
        s.Mix(Brown(0.3, 1961, 0.5).LowPass(170, 2).Fade(0.005, 0.25), 0, 0.6);
        s.Mix(Brown(0.3, 1962, 0.5).LowPass(170, 2).Fade(0.005, 0.25), 0.27, 0.4);
        // The low-pass and the levelling come before the knocks, which would otherwise lose what
        // they have above 420 Hz. The knocks come 0.05 s after the beats at 0 and 0.27 s, so move
        // them along with the beats.
        s.LowPass(420).Normalize(0.75);
        Knock(s, 0.05, 0.46, 1963);
        Knock(s, 0.32, 0.35, 1964);
        return s;
    }},
    {"listener.emerge", [] {
        // Shaped passes the time in seconds: the rumble reaches full strength at 1.6 s, holds
        // until 2.4 s and is gone at 3.2 s. These numbers follow the length and must be changed
        // with it.
        auto s = Shaped(Brown(3.2, 1971, 0.8).LowPass(200, 2), [](double t) {
                     return Clamp01(t / 1.6) * Clamp01((3.2 - t) / 0.8);
                 }).Normalize(0.7);
        s.Mix(Tone(Saw, 2.6, {38, 62}, 0.35, {1, 0.6}, {3, 0.03}).LowPass(300, 2), 0.4);
        Dice dice(1972);
        for (int i = 0; i < 7; ++i)
        {
            const auto [u1, u2, u3] = dice.Roll<3>();
            const double t = 0.3 + 0.38 * i + 0.15 * u1;
            s.Mix(Noise(0.12, 1973 + i, 1).BandPass(700 + 900 * u2, 0.9).Fade(0.001, 0.1), t, 0.5 + 0.06 * i);
            s.Mix(Pluck(Sine, 0.25, {70 + 30 * u3, 40}, 0.4, 0.07), t);
        }
        for (int k = 0; k < 40; ++k)
        {
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Noise(0.01 + 0.02 * u1, 1981 + k, 1).HighPass(1500).Fade(0.0005, 0.008), 0.5 + 2.4 * u2, 0.2);
        }
        return s.Normalize(0.8).Echo(0.23, 0.3, 0.3, 0.6);
    }},
    {"listener.roar", [] {
        // Running phases of two waves, kept outside the function so that they survive between
        // samples. The second advances 1.5 times as fast and so stays a fifth above the first.
        float low = 0, high = 0;
        auto s = Sampled(2.2, [&](float t) {
            const float rise = Clamp01(t / 1.9f);
            // The pitch climbs from 55 to 100 Hz over 1.9 s, with a wobble of 6 Hz either way
            // about five times a second.
            const float hz = 55 + 45 * rise + 6 * std::sin(31 * t);
            low += hz / Synth::Rate;
            high += 1.5f * hz / Synth::Rate;
            const float gain = Synth::Env(t, 2.2f, 0.05f, 0.12f) * (0.2f + 0.8f * rise) *
                               (0.75f + 0.25f * std::sin(2 * Pi * 23 * t));
            return gain * (0.6f * Synth::Osc(Saw, low) + 0.3f * Synth::Osc(Square, high));
        });
        // The copy must be taken before the next line, because LowPass changes s itself. The
        // throat band around 900 Hz would otherwise be cut from a sound already stripped of it.
        Sound throat = s;
        s.LowPass(420, 2).Mix(throat.BandPass(900, 1.3), 0, 0.6);
        s.Mix(Shaped(Noise(2.2, 1992, 0.5).BandPass(1300, 0.8), [](double t) { return Clamp01(t / 1.9); }).Fade(0.05, 0.12),
              0, 0.35);
        return Driven(s.Normalize(1), 2).Normalize(0.85).Echo(0.26, 0.3, 0.3, 0.8);
    }},
    {"listener.boom", [] {
        auto s = Silence(1.9);
        s.Mix(Pluck(Sine, 1.2, {48, 26}, 1, 0.35, 0.4));
        s.Mix(Noise(0.08, 2001, 1).BandPass(1500, 0.7).Fade(0.001, 0.07), 0, 0.8);
        // The burst's tail sweeps upwards in eight bands, from 350 Hz to about 2440 Hz, while the
        // gain falls from 0.7 to 0.35.
        for (int p = 0; p < 8; ++p)
            s.Mix(Noise(0.22, 2002 + p, 0.7).BandPass(350 * pow(1.32, p), 1.2).Fade(0.04, 0.14), 0.02 + 0.07 * p,
                  0.7 - 0.05 * p);
        s.Mix(Tone(Sine, 1.4, 3100, 0.05, {0.1, 1.1}), 0.35);
        return Driven(s.Normalize(1), 1.6).Normalize(0.9);
    }},
    {"listener.sniff", [] {
        auto s = Silence(1.1);
        for (int k = 0; k < 3; ++k)
        {
            // Swelling passes the position within the sound, from 0 to 1, not seconds. The power
            // of 0.6 moves the peak forward to about 0.31 of the length, so a sniff starts sharply
            // and trails off.
            s.Mix(Swelling(Noise(0.16, 2011 + k, 0.8).BandPass(1100 + 120 * k, 1.4),
                           [](double p) { return sin(Pi * pow(p, 0.6)); }),
                  0.2 * k, 0.9);
            s.Mix(Tone(Saw, 0.14, {140, 120}, 0.08, {0.04, 0.06}), 0.2 * k);
        }
        s.Mix(Noise(0.28, 2015, 0.7).LowPass(700, 2).Tremolo(24, 0.7).Fade(0.01, 0.2), 0.72, 0.8);
        return s.Normalize(0.6);
    }},
    {"heart.creak", [] {
        auto s = Silence(1.5);
        s.Mix(Creak(2021), 0, 0.9);
        s.Mix(Creak(2024), 0.55, 0.6);
        s.Mix(Pluck(Sine, 0.3, {64, 44}, 0.6, 0.08, 0.4), 0.35);
        s.Mix(Pluck(Sine, 0.25, {58, 40}, 0.4, 0.07, 0.4), 0.6);
        return s.LowPass(2500).Normalize(0.55);
    }},
    {"heart.break", [] {
        auto s = Silence(2.1);
        s.Mix(Decaying(Noise(0.2, 2031, 1).BandPass(1200, 0.8), 0.04));
        s.Mix(Pluck(Triangle, 0.5, {95, 60}, 0.6, 0.12));
        s.Mix(Noise(1.4, 2032, 0.6).BandPass(700, 1).Fade(0.2, 0.8), 0.2, 0.6);
        s.Mix(Tone(Triangle, 1.3, {330, 140}, 0.25, {0.15, 0.7}, {4, 0.01}).LowPass(1200), 0.25);
        s.Mix(Pluck(Sine, 0.3, {60, 42}, 0.35, 0.08, 0.4), 1.55);
        return s.Normalize(0.8).Echo(0.21, 0.25, 0.3, 0.5);
    }},
    {"eyeblossom.open", [] {
        auto s = Silence(1.2);
        s.Mix(Noise(0.45, 2041, 0.35).BandPass(2400, 1.1).Tremolo(17, 0.6).Fade(0.08, 0.25));
        s.Mix(Tone(Sine, 0.6, {1318, 1396}, 0.12, {0.15, 0.35}, {5, 0.004}), 0.18);
        s.Mix(Tone(Sine, 0.7, {1975, 2093}, 0.08, {0.2, 0.4}, {5.5, 0.004}), 0.38);
        return s.Normalize(0.4).Echo(0.19, 0.3, 0.35, 0.4);
    }},
    {"rain.loop", [] {
        auto s = Noise(4.5, 2051, 0.5).BandPass(2600, 0.5).Tremolo(0.23, 0.2);
        s.Mix(Noise(4.5, 2052, 0.3).HighPass(5000).Tremolo(7, 0.5));
        Dice dice(2053);
        for (int n = 0; n < 26; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            const double hz = 1400 + 1200 * u1;
            // A drop starts by 4.3 s and lasts 0.12 s, so none is cut off by the end at 4.5 s. Its
            // pitch rises by a factor of 1.4.
            s.Mix(Pluck(Sine, 0.12, {hz, 1.4 * hz}, 0.06, 0.03), 4.3 * u2);
        }
        return s.Normalize(0.5).MakeLoop(0.5);
    }},
};

// Initializing this constant is what makes the call; nothing else here needs to run. The language
// does not fix the order against initializers in other source files, so the table must not count
// on another being registered first.
const bool Joined = Register(Recipes, 20);

}

}
