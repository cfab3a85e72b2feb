/*
 * Synthesizes the sound effects for eggs, guardians, traps, farms and purchases in code, as a
 * table that pairs an effect name with a captureless lambda returning the finished sound. Most
 * recipes lay down a stretch of silence, mix tones, noise, plucks and voices into it at chosen
 * start times, then filter and set the level at the end. The recipes share no variables, so one
 * can be changed without touching another. Random detail comes from fixed seeds written here or
 * derived from values here, not from a clock. The table is handed over once, by the initialiser at
 * the bottom.
 */
#include "platform/audio/bank/Notation.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

using namespace Platform;
using namespace SoundBank;

/// Eggs, the guardians of the valley, farms and their traps.
constexpr Recipe Recipes[] = {
    {"egg.grab", [] {
        // The bed is sized from its layers: the last pluck starts at 0.15 and lasts 0.35, so it
        // ends at 0.5 and leaves 0.05 to spare. Lengthen the bed when moving a layer later.
        auto s = Silence(0.55);
        s.Mix(Tone(Sine, 0.1, {360, 1050}, 0.5, {0.003, 0.05}));
        s.Mix(Noise(0.12, 3101, 0.25).BandPass(2600, 1.4).Fade(0.002, 0.09), 0.01);
        s.Mix(Pluck(Triangle, 0.3, 1318.5, 0.3, 0.08, 0.3), 0.08);
        s.Mix(Pluck(Triangle, 0.35, 1975.5, 0.26, 0.1, 0.3), 0.15);
        return s.Normalize(0.7);
    }},
    {"egg.snatch", [] {
        auto s = Silence(0.5);
        s.Mix(Noise(0.2, 3111, 0.5).BandPass(1500, 1.2).Fade(0.06, 0.12));
        s.Mix(Tone(Triangle, 0.13, {520, 1700}, 0.35, {0.005, 0.04}), 0.05);
        s.Mix(Pluck(Sine, 0.2, {880, 1320}, 0.45, 0.05), 0.19);
        return s.Normalize(0.7);
    }},
    {"egg.home", [] {
        auto s = Silence(0.95);
        s.Mix(Noise(0.14, 3121, 0.35).LowPass(1800, 2).Fade(0.003, 0.11));
        s.Mix(Pluck(Sine, 0.25, {196, 150}, 0.5, 0.07));
        // A rising G major chord, G B D G. The starts are 0.1 apart until the top note, which
        // waits 0.12.
        for (auto [hz, t] : Rows<2>{{784, 0.12}, {987.8, 0.22}, {1174.7, 0.32}, {1568, 0.44}})
            s.Mix(Pluck(Triangle, 0.45, hz, 0.22, 0.16, 0.35), t);
        // Echo follows Normalize, so 0.65 sets the level of the dry sound and the repeats are
        // added on top of it.
        return s.Normalize(0.65).Echo(0.16, 0.3, 0.3, 0.3);
    }},
    {"egg.hatch", [] {
        auto s = Silence(1.4);
        // Three cracks with their own pitch and seed, so they do not sound like one click
        // repeated. The gaps shrink from 0.16 to 0.12.
        for (auto [t, hz, seed] : Rows<3>{{0, 2800, 3131}, {0.16, 3300, 3132}, {0.28, 2500, 3133}})
            s.Mix(Noise(0.04, seed, 0.7).BandPass(hz, 2).Fade(0.0005, 0.03), t);
        s.Mix(Pluck(Sine, 0.2, {520, 1040}, 0.5, 0.05), 0.4);
        // The index sets the time and the value the pitch: 72 starts at 0.45 and 88, at index 4,
        // starts at 0.69, before the two chirps below.
        for (auto [i, m] : Numbered({72, 76, 79, 84, 88}))
            s.Mix(Pluck(Sine, 0.5, Note(m), 0.2, 0.18, 0.4), 0.45 + 0.06 * i);
        s.Mix(Tone(Sine, 0.12, {2300, 3100}, 0.3, {0.01, 0.04}), 0.95);
        s.Mix(Tone(Sine, 0.14, {2500, 3300}, 0.28, {0.01, 0.05}), 1.12);
        return s.Normalize(0.7);
    }},
    {"egg.rare", [] {
        auto s = Silence(2.6);
        s.Mix(Tone(Sine, 1.6, 261.6, 0.18, {0.6, 0.9}, {}, 0.004).Mix(Tone(Sine, 1.6, 392, 0.12, {0.6, 0.9})));
        // Fifteen notes climb over the held fifth. The last has index 14 and starts at 0.05 + 0.63
        // = 0.68, just before the shimmer enters at 0.7.
        for (auto [i, m] : Numbered({60, 62, 64, 66, 67, 69, 71, 72, 74, 76, 78, 79, 81, 83, 84}))
            s.Mix(Pluck(Triangle, 0.6, Note(m), 0.14, 0.22, 0.3), 0.05 + 0.045 * i);
        // The two high tones are mixed with each other first, so one tremolo pulses them together
        // and leaves the scale steady.
        s.Mix(Tone(Sine, 1.6, 2093, 0.06, {0.1, 1.1}).Mix(Tone(Sine, 1.6, 2637, 0.05, {0.1, 1.1})).Tremolo(9, 0.6), 0.7);
        return s.Normalize(0.62).Echo(0.24, 0.35, 0.35, 0.6);
    }},
    {"egg.lost", [] {
        auto s = Silence(1);
        s.Mix(Tone(Triangle, 0.3, {Note(64), Note(63)}, 0.25, {0.02, 0.1}));
        s.Mix(Tone(Triangle, 0.55, {Note(61), Note(58)}, 0.25, {0.02, 0.3}, {5, 0.012}), 0.33);
        // The filter comes before Normalize because it takes energy away; the other way round, the
        // final level would drop below the one asked for.
        return s.LowPass(1800).Normalize(0.55);
    }},
    {"guardian.alert.hen", [] {
        auto s = Silence(1.25);
        // Each cluck is 22 Hz higher than the one before, so the fourth glides from 426 to 396,
        // and the gaps close from 0.11 to 0.08.
        for (auto [i, t] : Rows<2>{{0, 0}, {1, 0.11}, {2, 0.2}, {3, 0.28}})
            s.Mix(Voice(0.07, {360 + 22 * i, 330 + 22 * i}, {{0, 0.07, 950, 1900}}, 3141 + 2 * i, 0).Fade(0.003, 0.03), t);
        s.Mix(Voice(0.5, {560, 700}, {{0, 0.18, 1000, 2300}, {0.15, 0.5, 820, 1700}}, 3151, 0)
                  .Tremolo(21, 0.35)
                  .Fade(0.01, 0.2),
              0.38);
        s.Mix(Noise(0.7, 3153, 0.4).BandPass(900, 0.9).Tremolo(11, 0.9).Fade(0.05, 0.3), 0.4, 0.6);
        return s.HighPass(200).Normalize(0.8);
    }},
    {"guardian.alert.boar", [] {
        auto s = Silence(1.35);
        // The second grunt is lower and narrower: 112 to 90 Hz at 0.24, after 120 to 96 Hz at 0.
        for (int i = 0; i < 2; ++i)
            s.Mix(
                Voice(0.2, {120 - 8 * i, 96 - 6 * i}, {{0, 0.2, 480, 1000}}, 3161 + 2 * i).Tremolo(34, 0.6).Fade(0.01, 0.08),
                0.24 * i);
        s.Mix(Noise(0.2, 3165, 0.45).BandPass(750, 1.3).Fade(0.005, 0.15), 0.5);
        s.Mix(Voice(0.55, {380, 820}, {{0, 0.55, 900, 1800}}, 3167).Tremolo(26, 0.4).Fade(0.04, 0.22), 0.68, 0.8);
        return s.LowPass(3200).Normalize(0.8);
    }},
    {"guardian.alert.swan", [] {
        auto s = Silence(1.45);
        s.Mix(Noise(0.65, 3171, 0.6).HighPass(1800).BandPass(3600, 0.8).Tremolo(13, 0.25).Fade(0.08, 0.2));
        // The calls wait for the 0.65 long hiss to end: they start at 0.68 and 1.04, the second 30
        // Hz lower.
        for (int i = 0; i < 2; ++i)
            s.Mix(Voice(0.28, {440 - 30 * i, 400 - 30 * i}, {{0, 0.28, 750, 1600}}, 3173 + 2 * i)
                      .Tremolo(30, 0.25)
                      .Fade(0.02, 0.1),
                  0.68 + 0.36 * i);
        return s.Normalize(0.78);
    }},
    {"guardian.alert.scorpion", [] {
        auto s = Silence(1);
        // The rattle: clicks that come ever faster.
        Dice dice(3181);
        double t = 0;
        for (int i = 0; t < 0.7; ++i)
        {
            // The draws are separate statements to fix their order. C++ leaves the order of
            // function arguments open, so drawing inside the call could give different clicks on
            // different compilers.
            const double u1 = dice.Roll();
            const int seed = dice.Seed();
            const auto [u2, u3, u4] = dice.Roll<3>();
            s.Mix(Noise(0.012 + 0.008 * u1, seed, 0.6).BandPass(2600 + 2400 * u2, 2.5).Fade(0.0005, 0.008), t,
                  0.6 + 0.4 * u3);
            // The step shrinks with i, from 0.05 at the first click to 0.034 at i = 10, before the
            // random part. The sum must pass 0.7 before the step turns negative, after i = 31.
            // With u4 at 0 it does so after 21 clicks; with 0.002 in place of 0.0016 it would peak
            // near 0.65 and the loop would not end.
            t += 0.05 - 0.0016 * i + 0.012 * u4;
        }
        s.Mix(Noise(0.5, 3182, 0.3).BandPass(1900, 1.6).Tremolo(38, 0.95).Fade(0.1, 0.2), 0.25, 0.7);
        // The time also feeds the seed, so moving a sting can change its noise as well. Both fall
        // after the rattle, whose clicks start before 0.7.
        for (double sting : {0.78, 0.88})
        {
            s.Mix(Noise(0.03, SeedAt(0, 1000, sting), 0.9).BandPass(3800, 1.5).Fade(0.0005, 0.025), sting);
            s.Mix(Pluck(Square, 0.06, 1200, 0.2, 0.012), sting);
        }
        return s.Normalize(0.9);
    }},
    {"guardian.alert.yeti", [] {
        auto s = Silence(1.7);
        // Both voices share these vowels but not their pitch: one starts 4 Hz below the other and
        // ends 5 Hz above it, so they drift through unison.
        const Vowels v{{0, 0.3, 520, 1050}, {0.25, 1.1, 720, 1350}};
        s.Mix(
            Voice(1.1, {150, 185}, v, 3191).Mix(Voice(1.1, {154, 180}, v, 3193), 0, 0.5).Tremolo(17, 0.35).Fade(0.12, 0.45));
        s.Mix(Noise(1, 3194, 0.3).BandPass(1100, 1.2).Tremolo(17, 0.6).Fade(0.15, 0.45), 0.05, 0.6);
        // Two equal high-pass filters in a row cut more steeply below 45 Hz than one, while the 70
        // to 62 Hz glide stays above the cutoff.
        s.Mix(Tone(Saw, 1.2, {70, 62}, 0.22, {0.15, 0.5}, {3, 0.04}).LowPass(500).HighPass(45).HighPass(45), 0.02);
        s.Mix(Noise(0.6, 3195, 0.35).BandPass(1500, 1).Fade(0.1, 0.4), 1.05, 0.5);
        return s.Normalize(0.82);
    }},
    {"guardian.alert.salamander", [] {
        auto s = Silence(1.3);
        // The second noise is mixed in after the first has been filtered and faded, so it needs
        // its own filter and fade.
        s.Mix(Noise(0.9, 3201, 0.6)
                  .HighPass(2500)
                  .BandPass(4200, 0.9)
                  .Fade(0.03, 0.35)
                  .Mix(Noise(0.9, 3202, 0.5).BandPass(5500, 2).Tremolo(23, 0.8).Fade(0.03, 0.35), 0, 0.5));
        s.Mix(Voice(0.5, {95, 80}, {{0, 0.5, 420, 900}}, 3203).Tremolo(29, 0.7).Fade(0.05, 0.2), 0.1, 0.55);
        s.Mix(Noise(0.4, 3205, 0.6).LowPass(900, 2).Fade(0.02, 0.3), 0.85, 0.8);
        return s.Normalize(0.75);
    }},
    {"guardian.idle.hen", [] {
        auto s = Silence(0.7);
        // The pitch also makes the seed: 320 gives 3531. Retuning a cluck therefore changes its
        // seed, and two clucks at one pitch would share it.
        for (auto [t, hz] : Rows<2>{{0, 320}, {0.22, 340}, {0.33, 330}})
            s.Mix(Voice(0.08, {hz, hz - 25}, {{0, 0.08, 900, 1800}}, 3211 + hz, 0).Fade(0.004, 0.035), t);
        s.Mix(Voice(0.2, {380, 470}, {{0, 0.2, 950, 2000}}, 3219, 0).Fade(0.005, 0.09), 0.46, 0.8);
        return s.HighPass(220).Normalize(0.6);
    }},
    {"guardian.idle.boar", [] {
        auto s = Silence(0.8);
        for (int i = 0; i < 3; ++i)
            s.Mix(Noise(0.07, 3221 + i, 0.45).BandPass(1100, 1.5).Fade(0.01, 0.05), 0.11 * i);
        s.Mix(Voice(0.28, {140, 115}, {{0, 0.28, 520, 1100}}, 3225).Tremolo(32, 0.6).Fade(0.01, 0.1), 0.42);
        return s.Normalize(0.6);
    }},
    {"guardian.idle.swan", [] {
        return Voice(0.3, {420, 395}, {{0, 0.3, 720, 1550}}, 3231).Tremolo(28, 0.2).Fade(0.02, 0.12).Normalize(0.55);
    }},
    {"guardian.idle.scorpion", [] {
        auto s = Silence(0.7);
        Dice dice(3241);
        // Clicks sit on a grid of 0.08 with up to 0.03 of shift for rolls from 0 to 1, so they
        // cannot swap places. The times do not add up as they do in the alert rattle.
        for (int i = 0; i < 6; ++i)
        {
            const int seed = dice.Seed();
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Noise(0.01, seed, 0.5).BandPass(2400 + 1600 * u1, 2.5).Fade(0.0005, 0.007), 0.04 + 0.08 * i + 0.03 * u2);
        }
        s.Mix(Noise(0.35, 3242, 0.25).BandPass(3000, 1).Fade(0.08, 0.2), 0.25, 0.6);
        return s.Normalize(0.5);
    }},
    {"guardian.idle.yeti", [] {
        auto s = Silence(1);
        s.Mix(Voice(0.55, {130, 112}, {{0, 0.55, 470, 980}}, 3251).Tremolo(12, 0.3).Fade(0.08, 0.25));
        s.Mix(Noise(0.35, 3252, 0.4).BandPass(1300, 1).Fade(0.03, 0.28), 0.58, 0.7);
        return s.HighPass(50).Normalize(0.6);
    }},
    {"guardian.idle.salamander", [] {
        auto s = Silence(0.7);
        s.Mix(Noise(0.03, 3261, 0.5).BandPass(3200, 2).Fade(0.001, 0.02));
        s.Mix(Noise(0.03, 3262, 0.5).BandPass(3200, 2).Fade(0.001, 0.02), 0.07);
        s.Mix(Noise(0.5, 3263, 0.3).HighPass(3000).Tremolo(17, 0.6).Fade(0.08, 0.3), 0.15, 0.7);
        return s.Normalize(0.5);
    }},
    {"guardian.catch", [] {
        auto s = Silence(1.4);
        s.Mix(Pluck(Triangle, 0.25, {260, 110}, 0.7, 0.07));
        s.Mix(Noise(0.05, 3271, 0.5).LowPass(1200, 2).Fade(0.001, 0.04));
        s.Mix(Tone(Sine, 0.45, {620, 380}, 0.22, {0.01, 0.15}, {9, 0.06}), 0.08);
        s.Mix(Noise(0.35, 3272, 0.4).BandPass(1400, 1.3).Fade(0.1, 0.2), 0.35, 0.6);
        s.Mix(Tone(Triangle, 0.22, Note(67), 0.2, {0.02, 0.08}), 0.75);
        s.Mix(Tone(Triangle, 0.4, {Note(66), Note(63)}, 0.2, {0.02, 0.2}), 0.97);
        return s.LowPass(3000).Normalize(0.75);
    }},
    {"trap.place", [] {
        auto s = Silence(0.7);
        s.Mix(Pluck(Sine, 0.25, 2350, 0.25, 0.06, 0.4));
        s.Mix(Pluck(Sine, 0.1, {180, 120}, 0.4, 0.03));
        s.Mix(Pluck(Sine, 0.12, {700, 1300}, 0.4, 0.03), 0.14);
        s.Mix(Tone(Triangle, 0.32, {240, 130}, 0.35, {0.02, 0.12}).Tremolo(14, 0.6).BandPass(420, 1.2), 0.28);
        return s.Normalize(0.65);
    }},
    {"trap.snap", [] {
        auto s = Silence(1.2);
        s.Mix(Noise(0.16, 3281, 0.7).LowPass(2000, 2).Fade(0.001, 0.12));
        s.Mix(Pluck(Sine, 0.25, {160, 80}, 0.6, 0.08));
        s.Mix(Tone(Triangle, 0.6, {320, 200}, 0.3, {0.05, 0.2}).Tremolo(9, 0.7).BandPass(650, 1.1), 0.15);
        s.Mix(Tone(Sine, 0.35, {300, 600}, 0.25, {0.005, 0.12}, {11, 0.08}), 0.75);
        return s.Normalize(0.75);
    }},
    {"farm.lock", [] {
        auto s = Silence(1);
        s.Mix(Pluck(Square, 0.05, 2400, 0.22, 0.015));
        s.Mix(Pluck(Square, 0.07, 1600, 0.26, 0.02), 0.08);
        s.Mix(Pluck(Sine, 0.2, {140, 100}, 0.6, 0.05), 0.12);
        // The second tone is exactly an octave above the first at both ends of the glide, 784 over
        // 392 and 1046.5 over 523.3. Change both together to keep them fused.
        s.Mix(Tone(Sine, 0.75, {392, 523.3}, 0.18, {0.25, 0.3}, {6, 0.01})
                  .Mix(Tone(Sine, 0.75, {784, 1046.5}, 0.08, {0.3, 0.3}))
                  .Tremolo(7, 0.35),
              0.2);
        s.Mix(Pluck(Sine, 0.5, 1568, 0.15, 0.18, 0.4), 0.55);
        return s.LowPass(5000).Normalize(0.65);
    }},
    {"farm.unlock", [] {
        auto s = Silence(0.9);
        // Mirrors the lock: the hum falls instead of rising and comes first, and the clicks follow
        // in reverse order, 1600 and then 2400.
        s.Mix(Tone(Sine, 0.6, {523.3, 349.2}, 0.18, {0.05, 0.35}, {6, 0.01})
                  .Mix(Tone(Sine, 0.6, {1046.5, 698.5}, 0.07, {0.05, 0.35}))
                  .Tremolo(7, 0.35));
        s.Mix(Pluck(Square, 0.06, 1600, 0.22, 0.02), 0.6);
        s.Mix(Pluck(Square, 0.06, 2400, 0.18, 0.015), 0.68);
        return s.LowPass(5000).Normalize(0.55);
    }},
    {"farm.alarm", [] {
        auto s = Silence(1.9);
        for (int i = 0; i < 3; ++i)
        {
            // Ring is given the bed itself and its result is not used. The pairs start at 0, 0.5
            // and 1, with the lower ring 0.17 behind.
            Ring(s, 880, 0.5 * i, 0.9);
            Ring(s, 740, 0.5 * i + 0.17, 0.75);
        }
        return s.Normalize(0.7).Echo(0.14, 0.25, 0.3, 0.3);
    }},
    {"coin.tick", [] {
        // The first pluck serves as the bed, so no silence is needed; the second ends at 0.092,
        // within its 0.12.
        auto s = Pluck(Sine, 0.12, 2637, 0.3, 0.025, 0.3);
        s.Mix(Pluck(Sine, 0.08, 3951, 0.12, 0.018), 0.012);
        return s.Normalize(0.4);
    }},
    {"treadmill.run", [] {
        // The tremolo rates 5 and 10 and the tones at 110 and 220 Hz all complete whole cycles
        // every 0.2 s, so they line up again across the 2 s. An odd rate could be heard as a jump
        // where the loop joins.
        auto s = Noise(2, 3291, 0.4).BandPass(420, 0.8).Tremolo(5, 0.35);
        s.Mix(Noise(2, 3292, 0.25).BandPass(1500, 2).Tremolo(10, 0.85), 0, 0.5);
        s.Mix(Tone(Triangle, 2, 110, 0.08).Mix(Tone(Sine, 2, 220, 0.04)));
        return s.Normalize(0.45).MakeLoop(0.4);
    }},
    {"buy", [] {
        auto s = Silence(0.8);
        s.Mix(Pluck(Sine, 0.5, 1568, 0.3, 0.2, 0.4));
        s.Mix(Pluck(Sine, 0.45, 2093, 0.22, 0.18, 0.3), 0.05);
        Dice dice(3301);
        for (int i = 0; i < 6; ++i)
        {
            // One roll picks a pitch from 2600 up, the other delays the start by up to 0.02 for
            // rolls from 0 to 1. That is less than the 0.045 spacing, so the sparkles keep their
            // order.
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Pluck(Sine, 0.12, 2600 + 1400 * u1, 0.14, 0.03, 0.5), 0.12 + 0.045 * i + 0.02 * u2);
        }
        s.Mix(Pluck(Triangle, 0.12, {180, 120}, 0.35, 0.04), 0.02);
        return s.Normalize(0.65);
    }},
};

// The initialiser is what matters here: it calls Register during static initialisation. Nothing in
// this file reads Joined, but deleting it would also delete the call that hands over the recipes.
const bool Joined = Register(Recipes, 30);

}

}
