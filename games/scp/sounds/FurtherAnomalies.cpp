/*
 * Synthesises short sound effects from code and hands them to the sound bank as one table while
 * the program's static objects are being initialised. A row pairs a key with a lambda that
 * captures nothing, so the table is a compile-time constant and a sound is computed only when its
 * lambda runs. A typical body starts from silence or a base layer, mixes tones, plucks and noise
 * into it at offsets in seconds, then levels the sum and perhaps adds echo. Rows share no state:
 * those with random choices make their own Dice from a fixed number, so one row can change without
 * altering another.
 */
#include "platform/audio/bank/Notation.h"

namespace Zuvo::Games::Scp
{

namespace
{

using namespace Platform;
using namespace SoundBank;

/// From scp079 to scp087.
constexpr Recipe Recipes[] = {
    {"scp079.hum", [] {
        // The base layer is already 2 seconds long, so no Silence is needed, and the other layers
        // have that same length. The triangle at 120 lies an octave above the sine at 60.
        auto s = Tone(Sine, 2, 60, 0.25, {0.2, 0.3});
        s.Mix(Tone(Triangle, 2, 120, 0.1, {0.2, 0.3}));
        s.Mix(Noise(2, 121, 0.25).BandPass(450, 1.5).Tremolo(31, 0.25).Fade(0.2, 0.3));
        s.Mix(Tone(Sine, 2, 3900, 0.025, {0.3, 0.3}));
        return s.Normalize(0.45);
    }},
    {"scp079.voice", [] {
        auto s = Silence(1.6);
        // The fixed number makes the rolls repeat, so the babble has the same syllables on each
        // build. Adding or removing a roll in the loop shifts the values that later syllables
        // receive.
        Dice dice(122);
        for (int k = 0; k < 8; ++k)
        {
            const auto [u1, u2, u3, u4, u5] = dice.Roll<5>();
            // The 0.17 step exceeds the 0.04 of jitter, so syllables stay in order. For rolls from
            // 0 to 1, the last one starts no later than 0.17 * 7 + 0.04 = 1.23 and ends by 1.36,
            // inside the 1.6 seconds.
            const double hz = 150 + 90 * u2, t = 0.17 * k + 0.04 * u1;
            s.Mix(Tone(Square, 0.13, {hz, hz * (0.8 + 0.4 * u3)}, 0.3, {0.005, 0.04})
                      .BandPass(900 + 900 * u4, 1.3)
                      .Tremolo(70, 0.5),
                  t);
            // About half the syllables get a tick of noise. It starts 0.1 seconds into the 0.13
            // second syllable and so overlaps its end. Adding k to the noise number keeps the
            // ticks from being copies of one another.
            if (u5 < 0.5)
                s.Mix(Noise(0.05, 123 + k, 0.25).HighPass(2400), t + 0.1);
        }
        return s.LowPass(3400).Normalize(0.7).Echo(0.09, 0.3, 0.3, 0.4);
    }},
    {"scp079.beep", [] {
        auto s = Silence(0.55);
        s.Mix(Noise(0.25, 131, 0.3).BandPass(1700, 3).Tremolo(60, 0.5).Fade(0.02, 0.08));
        // Both beeps wait until the 0.25 second burst of noise has ended.
        for (double t : {0.26, 0.38})
            s.Mix(Tone(Square, 0.07, 1760, 0.12, {0.003, 0.02}), t);
        return s.LowPass(4200);
    }},
    {"scp079.smash", [] {
        auto s = Noise(0.6, 132, 0.8).BandPass(1900, 0.8).Fade(0.001, 0.25);
        Dice dice(133);
        for (int n = 0; n < 7; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // The splinters start between 0.04 and 0.29 seconds, while the 0.6 second crash is
            // still sounding, so they seem to come out of it.
            s.Mix(Pluck(Sine, 0.12, 2600 + 2400 * u1, 0.12, 0.05), 0.04 + 0.25 * u2);
        }
        s.Mix(Noise(0.4, 134, 0.15).HighPass(3000).Tremolo(40, 0.8).Fade(0.02, 0.3), 0.2);
        return s.Normalize(0.85);
    }},
    {"scp079.lock", [] {
        auto s = Silence(0.6);
        s.Mix(Pluck(Sine, 0.4, {68, 45}, 0.9, 0.15));
        s.Mix(Noise(0.2, 135, 0.6).BandPass(2300, 2).Fade(0.001, 0.15), 0.01);
        s.Mix(Tone(Square, 0.22, 100, 0.12, {0.01, 0.05}).LowPass(1200), 0.12);
        return s.Normalize(0.85);
    }},
    {"scp079.boot", [] {
        auto s = Silence(1.7);
        s.Mix(Noise(0.8, 136, 0.3).BandPass(600, 2).Tremolo(18, 0.7).Fade(0.05, 0.2));
        // The index k sets the start, so the three rising beeps fall at 0.75, 0.9 and 1.05
        // seconds. The first overlaps the end of the 0.8 second noise, and the long beep follows
        // at 1.2.
        for (auto [k, hz] : Numbered({660, 880, 1320}))
            s.Mix(Tone(Square, 0.09, hz, 0.12, {0.003, 0.03}), 0.75 + 0.15 * k);
        s.Mix(Tone(Square, 0.45, 990, 0.1, {0.005, 0.1}), 1.2);
        return s.LowPass(3800).Normalize(0.7);
    }},
    {"scp079.charge", [] {
        // Going from 110 to 880 is a rise of three octaves over the full length. The crackle below
        // fades in over 0.8 seconds, half that time, so the tension grows in both layers.
        auto s = Tone(Saw, 1.6, {110, 880}, 0.3, {0.05, 0.05}).Tremolo(50, 0.4).LowPass(2600);
        s.Mix(Crackle(1.6, 137).Fade(0.8, 0.05), 0, 0.35);
        return s.Normalize(0.75);
    }},
    {"scp079.zap", [] {
        auto s = Silence(0.8);
        s.Mix(Noise(0.12, 138, 1).HighPass(1200).Fade(0.0005, 0.1));
        s.Mix(Tone(Saw, 0.55, {120, 100}, 0.5, {0.005, 0.2}).Tremolo(90, 0.7), 0.02);
        s.Mix(Noise(0.55, 139, 0.4).BandPass(3500, 1).Fade(0.005, 0.4), 0.02);
        return s.Normalize(0.95).Echo(0.12, 0.25, 0.25, 0.4);
    }},
    {"scp3008.chime", [] {
        auto s = Silence(2.4);
        // The three falling notes start at 0, 0.42 and 0.84 seconds but last 1.4 each, so they
        // ring over one another. The last ends at 2.24, within the 2.4 seconds.
        for (auto [k, hz] : Numbered({784, 659, 523}))
            s.Mix(Pluck(Sine, 1.4, hz, 0.35, 0.9, 0.25), 0.42 * k);
        return s.LowPass(3000).Echo(0.31, 0.35, 0.35, 0.8);
    }},
    {"scp3008.call", [] {
        auto s = Silence(1.8);
        Dice dice(142);
        for (int k = 0; k < 7; ++k)
        {
            const double hz = 120 + 25 * dice.Roll();
            // The remainder k % 3 steps the filter through 700, 960 and 1220 and back again, which
            // gives the syllables changing vowel colours while the pitch stays between 120 and
            // 145. Each syllable drops by 6 percent.
            s.Mix(Tone(Saw, 0.17, {hz, 0.94 * hz}, 0.3, {0.02, 0.06}).BandPass(700 + 260 * (k % 3), 1.6), 0.1 + 0.21 * k);
        }
        s.Mix(Tone(Sine, 1.6, 60, 0.12, {0.2, 0.3}), 0.1);
        return s.LowPass(2400).Normalize(0.65).Echo(0.2, 0.3, 0.3, 0.5);
    }},
    {"scp3008.wardrobe", [] {
        auto s = Silence(0.6);
        s.Mix(Tone(Saw, 0.32, {330, 260}, 0.12, {0.03, 0.08}, {18, 0.04}).BandPass(900, 2));
        // The thump and the knock below share the offset 0.34, just after the 0.32 second creak
        // ends, so they are heard as one impact. Move them together.
        s.Mix(Pluck(Triangle, 0.2, {160, 110}, 0.45, 0.06), 0.34);
        s.Mix(Noise(0.05, 143, 0.4).BandPass(1300, 1.5), 0.34);
        return s;
    }},
    {"scp035.whisper", [] {
        auto s = Silence(2.2);
        Dice dice(151);
        for (int k = 0; k < 9; ++k)
        {
            const auto [u1, u2, u3] = dice.Roll<3>();
            // A whisper lasts 0.16 to 0.24 seconds while the steps are 0.2 apart, so neighbours
            // sometimes run into each other and sometimes leave a gap.
            s.Mix(Noise(0.16 + 0.08 * u1, 152 + k, 0.5).BandPass(1400 + 1600 * u2, 2.2).Fade(0.04, 0.08),
                  0.1 + 0.2 * k + 0.05 * u3);
        }
        s.Mix(Tone(Sine, 2, {196, 185}, 0.08, {0.5, 0.6}, {5, 0.01}), 0.1);
        return s.Normalize(0.6).Echo(0.17, 0.35, 0.35, 0.6);
    }},
    {"scp035.rise", [] {
        auto s = Silence(2);
        Dice dice(161);
        for (int k = 0; k < 5; ++k)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // The last of these five ticks ends by 0.13 * 4 + 0.04 + 0.05 = 0.61 seconds, which
            // leaves a short pause before the growl at 0.7.
            s.Mix(Noise(0.05, 162 + k, 0.7).BandPass(1800 + 1200 * u1, 2).Fade(0.001, 0.04), 0.13 * k + 0.04 * u2);
        }
        s.Mix(Tone(Saw, 1.2, {110, 82}, 0.3, {0.1, 0.4}).Tremolo(7, 0.8).LowPass(900), 0.7);
        return s.Normalize(0.85).Echo(0.21, 0.3, 0.3, 0.5);
    }},
    {"scp035.fall", [] {
        auto s = Silence(1.1);
        s.Mix(Pluck(Sine, 0.5, {95, 60}, 0.8, 0.2));
        Dice dice(171);
        for (int k = 0; k < 4; ++k)
        {
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Pluck(Triangle, 0.12, 380 + 300 * u1, 0.35, 0.05), 0.12 + 0.11 * k + 0.05 * u2);
        }
        s.Mix(Noise(0.2, 172, 0.6).LowPass(600).Fade(0.002, 0.18));
        return s.Normalize(0.85);
    }},
    {"scp035.seal", [] {
        auto s = Silence(1.4);
        s.Mix(Pluck(Sine, 0.25, {120, 80}, 0.6, 0.08));
        // These pitches form a C major triad. The 0.02 second steps are too short to hear as
        // separate notes, so the chord sounds strummed.
        for (auto [k, hz] : Numbered({2093, 2637, 3136}))
            s.Mix(Pluck(Sine, 1.2, hz, 0.12, 0.6, 0.2), 0.01 + 0.02 * k);
        return s.Normalize(0.7);
    }},
    {"scp035.crack", [] {
        auto s = Silence(1.2);
        // The hiss swells for 0.2 seconds and lasts until 0.7. The break comes at 0.65, before the
        // hiss has died, so no silence separates the two. The shards follow from 0.68.
        s.Mix(Noise(0.7, 181, 0.3).HighPass(2500).Fade(0.2, 0.1));
        s.Mix(Noise(0.4, 182, 0.9).BandPass(2600, 0.9).Fade(0.001, 0.3), 0.65);
        Dice dice(183);
        for (int n = 0; n < 6; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Pluck(Sine, 0.15, 3000 + 2500 * u1, 0.1, 0.06), 0.68 + 0.3 * u2);
        }
        return s.Normalize(0.85);
    }},
    {"scp035.drip", [] {
        auto s = Silence(0.5);
        s.Mix(Pluck(Sine, 0.18, {520, 180}, 0.4, 0.06));
        s.Mix(Noise(0.35, 191, 0.12).HighPass(3000).Fade(0.02, 0.3), 0.05);
        return s;
    }},
    {"scp035.creak", [] {
        auto s = Silence(0.7);
        s.Mix(Tone(Saw, 0.35, {420, 300}, 0.12, {0.03, 0.1}, {22, 0.05}).BandPass(1100, 2.2));
        s.Mix(Noise(0.45, 195, 0.25).BandPass(700, 1.5).Fade(0.05, 0.2), 0.2);
        return s;
    }},
    {"scp035.take", [] {
        auto s = Silence(1.8);
        // The four voices are two pairs, 220 with 233 and 330 with 349, each about a semitone
        // apart. The clash within a pair gives the chord its harsh beating.
        for (int hz : {220, 233, 330, 349})
            s.Mix(Tone(Saw, 1.4, {hz, 0.97 * hz}, 0.14, {0.02, 0.6}, {6, 0.01}));
        // Filters change the sound in place, so the result need not be assigned. This one must
        // come before the next Mix: it dulls the chord alone, and the square wave keeps the band
        // chosen for it.
        s.LowPass(1800);
        s.Mix(Tone(Square, 0.9, {160, 120}, 0.2, {0.01, 0.3}).Tremolo(9, 0.9).BandPass(900, 1.2), 0.3);
        return s.Normalize(0.95).Echo(0.16, 0.3, 0.3, 0.4);
    }},
    {"scp3199.screech", [] {
        auto s = Tone(Saw, 1.1, {1300, 700}, 0.3, {0.01, 0.4}, {11, 0.04}).BandPass(1500, 1.4);
        s.Mix(Tone(Square, 0.6, {260, 180}, 0.25, {0.01, 0.2}).Tremolo(38, 0.8).LowPass(1600), 0.05);
        return s.Normalize(0.9).Echo(0.14, 0.28, 0.3, 0.4);
    }},
    {"scp3199.cluck", [] {
        auto s = Silence(1);
        // Here the list holds the uneven start times and k lowers the opening pitch: 170, 158,
        // then 146, each sliding down to 120.
        for (auto [k, t] : Numbered({0, 0.22, 0.54}))
            s.Mix(Tone(Square, 0.13, {170 - 12 * k, 120}, 0.3, {0.005, 0.06}).LowPass(900), t);
        return s;
    }},
    {"scp3199.lay", [] {
        auto s = Silence(1.6);
        s.Mix(Tone(Saw, 0.9, {150, 240}, 0.25, {0.1, 0.2}, {6, 0.03}).LowPass(1100));
        // The noise and the thud start together at 1 second, 0.1 after the strained rising tone
        // has ended, so a brief silence sets off the drop.
        s.Mix(Noise(0.25, 201, 0.7).LowPass(900).Fade(0.002, 0.2), 1);
        s.Mix(Pluck(Sine, 0.3, {90, 60}, 0.6, 0.12), 1);
        return s.Normalize(0.8);
    }},
    {"scp3199.freeze", [] {
        auto s = Silence(1);
        s.Mix(Crackle(0.8, 205).HighPass(2000), 0, 0.6);
        s.Mix(Tone(Sine, 0.5, {1800, 2400}, 0.08, {0.05, 0.3}), 0.4);
        return s.Normalize(0.7);
    }},
    {"scp3199.crush", [] {
        auto s = Noise(0.5, 211, 0.9).BandPass(2400, 0.9).Fade(0.001, 0.35);
        Dice dice(212);
        for (int n = 0; n < 6; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Pluck(Sine, 0.12, 2800 + 2000 * u1, 0.12, 0.05), 0.2 * u2);
        }
        s.Mix(Noise(0.3, 213, 0.5).LowPass(700).Fade(0.005, 0.25), 0.03);
        return s.Normalize(0.85);
    }},
    {"scp3199.hatch", [] {
        auto s = Silence(1.6);
        s.Mix(Noise(0.5, 221, 0.5).BandPass(900, 1.5).Tremolo(25, 0.8).Fade(0.05, 0.1));
        s.Mix(Tone(Saw, 0.7, {1800, 1100}, 0.2, {0.02, 0.3}, {14, 0.05}).BandPass(2000, 1.5), 0.6);
        return s.Normalize(0.8);
    }},
    {"scp3199.pulse", [] {
        auto s = Silence(0.6);
        s.Mix(Pluck(Sine, 0.2, {70, 50}, 0.6, 0.08));
        // The second beat is lower and quieter than the first. There is no Normalize here, so the
        // amplitudes written in these two lines directly set the loudness of the result.
        s.Mix(Pluck(Sine, 0.2, {62, 45}, 0.45, 0.08), 0.18);
        return s.LowPass(400);
    }},
    {"scp860.step", [] {
        auto s = Silence(0.7);
        s.Mix(Pluck(Sine, 0.35, {58, 38}, 0.9, 0.14));
        s.Mix(Noise(0.4, 241, 0.5).BandPass(2600, 1.2).Fade(0.005, 0.3), 0.01, 0.6);
        s.Mix(Noise(0.04, 242, 0.7).HighPass(3000), 0.05);
        return s.Normalize(0.85);
    }},
    {"scp860.howl", [] {
        auto s = Tone(Saw, 2.6, {340, 210}, 0.3, {0.4, 0.9}, {4.5, 0.05}).BandPass(700, 1.4);
        // The sine starts an octave below the saw and gives the howl body. Its slower vibrato, 3
        // against 4.5, keeps the two layers from wavering in step.
        s.Mix(Tone(Sine, 2.6, {170, 110}, 0.2, {0.5, 1}, {3, 0.04}));
        return s.Normalize(0.7).Echo(0.33, 0.4, 0.45, 1.2);
    }},
    {"scp860.roar", [] {
        auto s = Tone(Saw, 1.4, {95, 70}, 0.6, {0.02, 0.6}, {9, 0.08}).LowPass(1200);
        s.Mix(Noise(1.4, 251, 0.5).BandPass(500, 0.9).Tremolo(23, 0.8).Fade(0.02, 0.6));
        return s.Normalize(0.95).Echo(0.2, 0.25, 0.3, 0.6);
    }},
    {"scp860.murmur", [] {
        auto s = Silence(2.4);
        Dice dice(261);
        for (int n = 0; n < 14; ++n)
        {
            const auto [u1, u2, u3, u4, u5] = dice.Roll<5>();
            const double hz = 95 + 60 * u1;
            // Start times are wholly random, so the voices overlap like a crowd. The latest start
            // is 2.0 and the longest voice 0.35, giving an end at 2.35 in a 2.4 second sound.
            s.Mix(Tone(Saw, 0.2 + 0.15 * u2, {hz, hz * (0.9 + 0.2 * u3)}, 0.18, {0.04, 0.08}).BandPass(500 + 500 * u4, 1.8),
                  0.1 + 1.9 * u5);
        }
        return s.LowPass(1400).Normalize(0.6).Echo(0.27, 0.35, 0.4, 0.8);
    }},
    {"scp250.roar", [] {
        auto s = Tone(Saw, 1.6, {120, 80}, 0.5, {0.05, 0.7}, {7, 0.06}).BandPass(600, 1.1);
        s.Mix(Noise(1.6, 271, 0.4).BandPass(1800, 2).Tremolo(31, 0.9).Fade(0.05, 0.6));
        return s.Normalize(0.9).Echo(0.24, 0.3, 0.35, 0.8);
    }},
    {"scp250.step", [] {
        auto s = Silence(0.6);
        s.Mix(Pluck(Sine, 0.3, {62, 42}, 0.9, 0.12));
        Dice dice(281);
        for (int n = 0; n < 5; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Pluck(Triangle, 0.08, 900 + 900 * u1, 0.18, 0.03), 0.03 + 0.18 * u2);
        }
        return s.Normalize(0.8);
    }},
    {"scp250.snap", [] {
        auto s = Silence(0.6);
        s.Mix(Noise(0.06, 291, 1).BandPass(1600, 1.5).Fade(0.001, 0.05));
        s.Mix(Pluck(Triangle, 0.25, {180, 120}, 0.6, 0.08), 0.01);
        s.Mix(Noise(0.3, 292, 0.5).LowPass(900).Fade(0.005, 0.25), 0.08);
        return s.Normalize(0.95);
    }},
    {"scp250.settle", [] {
        auto s = Silence(1.4);
        Dice dice(301);
        for (int k = 0; k < 9; ++k)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // The clicks fade from 0.2 at k = 0 to 0.04 at k = 8. The divisor must stay 10.0: with
            // the integer 10 the quotient would be 0 for each k here and nothing would fade.
            s.Mix(Pluck(Triangle, 0.1, 500 + 700 * u1, 0.2 * (1 - k / 10.0), 0.04), 0.11 * k + 0.05 * u2);
        }
        s.Mix(Pluck(Sine, 0.4, {70, 50}, 0.5, 0.15), 0.9);
        return s.Normalize(0.7);
    }},
    {"scp017.rustle", [] { return Noise(1.6, 311, 0.5).BandPass(1500, 1.6).Tremolo(3, 0.7).Fade(0.4, 0.7).Normalize(0.4); }},
    {"scp017.leap", [] {
        auto s = Silence(0.9);
        for (int k = 0; k < 6; ++k)
            s.Mix(Noise(0.16, 321 + k, 0.6).BandPass(500 + 420 * k, 1.3).Fade(0.04, 0.08), 0.07 * k);
        s.Mix(Pluck(Sine, 0.4, {85, 45}, 0.9, 0.16), 0.44);
        return s.Normalize(0.95);
    }},
    {"scp017.hiss", [] {
        auto s = Noise(1.1, 331, 0.5).BandPass(2800, 2).Tremolo(17, 0.8).Fade(0.05, 0.5);
        s.Mix(Tone(Sine, 1, {1900, 1500}, 0.06, {0.1, 0.4}), 0.05);
        return s.Normalize(0.6);
    }},
    {"scp017.wrap", [] {
        auto s = Silence(2.2);
        s.Mix(Pluck(Sine, 0.5, {70, 40}, 0.9, 0.2));
        s.Mix(Noise(2, 341, 0.6).LowPass(300).Fade(0.02, 1.6), 0.05);
        return s.Normalize(0.9);
    }},
    {"scp087.face", [] {
        auto s = Noise(1.1, 411, 0.7).HighPass(1400).Tremolo(37, 0.6).Fade(0.005, 0.4);
        s.Mix(Tone(Saw, 0.9, {2300, 1550}, 0.25, {0.01, 0.4}, {13, 0.05}).BandPass(2100, 1.6), 0.05);
        return s.Normalize(0.95);
    }},
    {"scp087.lunge", [] {
        auto s = Silence(0.8);
        for (int k = 0; k < 5; ++k)
            s.Mix(Noise(0.14, 421 + k, 0.7).BandPass(600 + 500 * k, 1.2).Fade(0.03, 0.06), 0.06 * k);
        s.Mix(Pluck(Sine, 0.35, {70, 40}, 0.9, 0.14), 0.32);
        return s.Normalize(0.95);
    }},
    {"scp087.fall", [] {
        auto s = Noise(2.6, 431, 0.6).LowPass(1400, 2).Tremolo(9, 0.4).Fade(0.05, 2.2);
        s.Mix(Tone(Sine, 2.4, {220, 70}, 0.1, {0.05, 1.6}), 0.05);
        return s.Normalize(0.8).Echo(0.4, 0.4, 0.5, 1);
    }},
    {"scp087.led", [] {
        // The length is exactly the 0.03 second offset of the tone plus its 0.4 seconds.
        auto s = Silence(0.43);
        s.Mix(Noise(0.04, 441, 0.6).HighPass(2500).Fade(0.001, 0.03));
        s.Mix(Tone(Sine, 0.4, 3900, 0.03, {0.02, 0.3}), 0.03);
        return s;
    }},
    {"scp087.knock", [] {
        auto s = Silence(5.5);
        // Built once and kept const, so the four knocks are identical. Echo in the loop yields a
        // new sound and leaves this one dry; otherwise echoes would pile up from knock to knock.
        const Sound knock = Pluck(Sine, 0.35, {95, 60}, 0.8, 0.1).Mix(Noise(0.06, 451, 0.4).LowPass(600));
        for (double t : {0.1, 1.3, 2.9, 4.1})
            s.Mix(knock.Echo(0.27, 0.35, 0.45, 0.6), t);
        return s.Normalize(0.85);
    }},
};

// The initialiser exists for its side effect: it runs Register during static initialisation.
// Recipes is constexpr and therefore ready by then, whatever the order among source files. The
// unnamed namespace lets other sources reuse the names Recipes and Joined.
const bool Joined = Register(Recipes, 11);

}

}
