/*
 * Holds a table of named sound effects, each made in code by a captureless lambda that returns a
 * finished sound. A typical recipe starts from a stretch of silence, mixes tones, noise and plucks
 * into it at chosen start times and levels, then filters and levels the whole and often adds an
 * echo. Randomness comes from fixed seeds and seeded Dice, so the order in which a recipe draws
 * numbers is part of how it sounds. Several mushroom recipes read one shared pitch array. The
 * table is handed over by the initializer at the end.
 */
#include "platform/audio/bank/Notation.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

using namespace Platform;
using namespace SoundBank;

/// Crates and hatches, the enchanted forest and its events, falling stars, mounts.
constexpr Recipe Recipes[] = {
    {"crate.crunch", [] {
        auto s = Silence(0.75);
        // Mix takes a sound, its start time and its level. The three crunches start at 0, 0.16 and
        // 0.32 with levels 1, 0.9 and 0.8, and the seeds 4421, 4426 and 4431 differ so that each
        // is its own noise.
        for (int i = 0; i < 3; ++i)
            s.Mix(Crunch(4421 + 5 * i), 0.16 * i, 1 - 0.1 * i);
        s.Mix(Voice(0.12, {330, 300}, {{0, 0.12, 480, 1000}}, 4441).Fade(0.02, 0.05), 0.55, 0.5);
        // Filtering changes the peak, so Normalize has to follow HighPass; in the other order 0.6
        // would no longer describe the finished sound.
        return s.HighPass(200).Normalize(0.6);
    }},
    {"crate.open", [] {
        auto s = Silence(1.5);
        s.Mix(Pluck(Triangle, 0.18, {340, 260}, 0.5, 0.04));
        s.Mix(Noise(0.04, 4451, 0.6).BandPass(1300, 1.5).Fade(0.0005, 0.03));
        // These rows hold time first and pitch second, while others, such as those in
        // guardian.alert.treant, hold pitch first. Both columns are plain numbers, so swapping
        // them would still compile.
        for (auto [t, hz] : Rows<2>{{0.42, 300}, {0.66, 270}})
        {
            s.Mix(Pluck(Triangle, 0.12, {hz, 0.8 * hz}, 0.3, 0.03), t);
            // The seed is worked out from the start time, so it depends on when the knock falls
            // and not on its place in the list.
            s.Mix(Noise(0.025, SeedAt(4452, 100, t), 0.4).BandPass(1500, 1.5).Fade(0.0005, 0.02), t);
        }
        Dice dice(4455);
        for (int n = 0; n < 14; ++n)
        {
            // The seed and the rolls are drawn in statements of their own because C++ leaves the
            // order of evaluating function arguments open. Drawn inside the Mix call, they could
            // come out in a different order and change the sound.
            const int seed = dice.Seed();
            const auto [u1, u2] = dice.Roll<2>();
            // For rolls from 0 to 1 the clicks centre on 3000 to 5500 Hz and start between 0.05
            // and 0.5. The fades add up to 0.0055 and so fit inside the 0.006 click; a shorter
            // click needs shorter fades.
            s.Mix(Noise(0.006, seed, 0.5).BandPass(3000 + 2500 * u1, 2).Fade(0.0005, 0.005), 0.05 + 0.45 * u2, 0.6);
        }
        s.Mix(Crunch(4456), 0.75);
        // Ring writes into the sound passed to it and takes pitch, start time and level in that
        // order, unlike Mix, where the time follows the layer.
        Ring(s, 1318.5, 0.9, 0.55);
        Ring(s, 1760, 1.02, 0.6);
        // Echo runs after Normalize, so 0.65 sets the level of the direct sound and the repeats
        // are added to that.
        return s.HighPass(80).Normalize(0.65).Echo(0.12, 0.25, 0.25, 0.25);
    }},
    {"chompy.egg", [] {
        auto s = Silence(2.3);
        s.Mix(Crunch(4461));
        s.Mix(Crunch(4462), 0.15, 0.9);
        // The last of the eight notes has i = 7 and starts at 0.35 + 0.455 = 0.805, just ahead of
        // the rings at 0.92.
        for (auto [i, m] : Numbered({72, 74, 76, 79, 81, 84, 86, 88}))
            s.Mix(Pluck(Sine, 0.3, Note(m), 0.16, 0.07, 0.6), 0.35 + 0.065 * i);
        // A bare braced list in a range-for must have a single element type, so the whole number
        // is written 1568.0; plain 1568 beside the other values would not compile.
        for (double hz : {1046.5, 1318.5, 1568.0})
            Ring(s, hz, 0.92, 0.45);
        s.Mix(Voice(0.22, {180, 140}, {{0, 0.22, 520, 1050}}, 4463).Tremolo(19, 0.6).Fade(0.01, 0.1), 1.55, 0.55);
        return s.HighPass(90).Normalize(0.66).Echo(0.16, 0.25, 0.25, 0.35);
    }},
    {"hatch.eternal", [] {
        auto s = Silence(3.6);
        // The two voices below 200 Hz, 130.8 and 196, get level 0.06 and the four higher ones
        // 0.05, which gives the chord a slightly stronger bass.
        for (double hz : {130.8, 196.0, 261.6, 329.6, 392.0, 523.3})
            s.Mix(Choir(2.8, hz, hz < 200 ? 0.06 : 0.05, {0.6, 1.4}, 850), 0.1);
        for (auto [i, m] : Numbered({84, 79, 76, 72, 76, 79, 84, 88}))
            Ring(s, Note(m), 0.05 + 0.11 * i, 0.4);
        // The three tones are summed before the tremolo, so they flutter in step as one shimmer.
        // It enters at 0.9, after the last ring at 0.05 + 0.77 = 0.82.
        s.Mix(Tone(Sine, 2.2, 2093, 0.05, {0.6, 1.2})
                  .Mix(Tone(Sine, 2.2, 2637, 0.04, {0.6, 1.2}))
                  .Mix(Tone(Sine, 2.2, 3136, 0.03, {0.6, 1.2}))
                  .Tremolo(9, 0.6),
              0.9);
        s.Mix(RisingWhoosh(1.2, 4471, {400, 5000}, 0.2), 0.2, 0.6);
        return s.HighPass(60).Normalize(0.72).Echo(0.3, 0.35, 0.35, 0.8);
    }},
    {"hatch.scrambled", [] {
        auto s = Silence(1.3);
        s.Mix(Tone(Saw, 0.55, {300, 520}, 0.15, {0.02, 0.1}, {14, 0.2}).LowPass(2000, 2).Tremolo(52, 0.45));
        s.Mix(Tone(Sine, 0.45, {330, 700}, 0.25, {0.01, 0.15}, {9, 0.12}), 0.35);
        Dice dice(4481);
        for (int i = 0; i < 7; ++i)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // The random shift of up to 0.02 is smaller than the 0.055 step, so the bleeps stay in
            // order while sounding uneven. Their pitch falls anywhere from 900 to 2700 Hz.
            s.Mix(Tone(Square, 0.045, 900 + 1800 * u1, 0.07, {0.002, 0.015}), 0.5 + 0.055 * i + 0.02 * u2);
        }
        s.Mix(Pluck(Sine, 0.15, {520, 1300}, 0.45, 0.04), 0.95);
        return s.LowPass(6000).Normalize(0.6);
    }},
    {"hatch.skeletal", [] {
        auto s = Silence(1.5);
        // Each note pairs a pluck with a tiny noise click, mixed together first so that one start
        // time moves both. The index also feeds the click's seed, from 4491 to 4498, so the clicks
        // are not copies of each other.
        for (auto [i, m] : Numbered({84, 81, 79, 76, 75, 72, 75, 79}))
            s.Mix(Pluck(Triangle, 0.14, Note(m), 0.22, 0.035, 0.5)
                      .Mix(Noise(0.01, 4491 + i, 0.3).BandPass(2600, 2).Fade(0.0005, 0.008)),
                  0.07 * i);
        s.Mix(Tone(Sine, 0.6, {440, 620}, 0.12, {0.12, 0.25}, {6, 0.03})
                  .Mix(Tone(Sine, 0.6, {880, 1240}, 0.03, {0.12, 0.25}, {6, 0.03})),
              0.6);
        s.Mix(Pluck(Triangle, 0.12, Note(84), 0.25, 0.03, 0.5), 1.25);
        return s.Normalize(0.58).Echo(0.15, 0.25, 0.25, 0.3);
    }},
    {"blaster.shot", [] {
        auto s = Silence(0.32);
        s.Mix(Tone(Saw, 0.12, {420, 900}, 0.2, {0.005, 0.03}).LowPass(2600).Tremolo(70, 0.5));
        s.Mix(Pluck(Triangle, 0.2, {440, 250}, 0.5, 0.05), 0.06);
        s.Mix(Tone(Sine, 0.1, {1700, 700}, 0.3, {0.003, 0.06}), 0.07);
        s.Mix(Noise(0.1, 4501, 0.35).BandPass(2200, 1.5).Fade(0.01, 0.08), 0.08, 0.6);
        return s.Normalize(0.58);
    }},
    {"blaster.splash", [] {
        auto s = Silence(0.65);
        s.Mix(Noise(0.16, 4511, 0.7).LowPass(1800, 2).Fade(0.001, 0.14));
        s.Mix(Pluck(Sine, 0.2, {240, 110}, 0.5, 0.06));
        s.Mix(Noise(0.3, 4512, 0.4).BandPass(650, 1).Fade(0.03, 0.25), 0.02, 0.8);
        Dice dice(4513);
        for (int n = 0; n < 6; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // With rolls from 0 to 1 the drops start between 0.12 and 0.47 and range from 500 to
            // 1200 Hz. They follow the main splash instead of covering its attack at 0.
            s.Mix(Bloop(500 + 700 * u1, 0.12), 0.12 + 0.35 * u2);
        }
        return s.Normalize(0.62);
    }},
    {"guardian.alert.treant", [] {
        auto s = Silence(1.9);
        s.Mix(Tone(Saw, 1.1, {88, 124}, 0.4, {0.12, 0.3}, {6, 0.035}).BandPass(760, 3));
        s.Mix(Tone(Saw, 0.45, {150, 104}, 0.3, {0.03, 0.15}, {14, 0.05}).BandPass(1100, 4), 0.2, 0.8);
        s.Mix(Noise(0.95, 5101, 0.4).BandPass(3200, 0.9).Tremolo(13, 0.7).Fade(0.1, 0.45), 0.25, 0.6);
        Dice dice(5102);
        for (int i = 0; i < 6; ++i)
        {
            const int seed = dice.Seed();
            const auto [u1, u2] = dice.Roll<2>();
            // The base time moves 0.1 per creak and the roll adds at most 0.04, so neighbours
            // start at least 0.06 apart. The last starts between 0.62 and 0.66.
            s.Mix(Noise(0.02, seed, 0.7).BandPass(1800 + 1700 * u1, 2).Fade(0.0005, 0.015), 0.12 + 0.1 * i + 0.04 * u2,
                  0.55);
        }
        // The two vowel spans overlap from 0.3 to 0.35, which leaves no gap between them. Both
        // voices below share this list, so their vowels change together.
        const Vowels v{{0, 0.35, 340, 760}, {0.3, 0.95, 470, 900}};
        // The second voice starts 2 Hz above the first and ends 2 Hz below it, at half the level.
        // The slight mismatch makes the pair beat and sound thicker than a single voice.
        s.Mix(Voice(0.95, {96, 118}, v, 5103).Mix(Voice(0.95, {98, 116}, v, 5105), 0, 0.5).Tremolo(10, 0.3).Fade(0.15, 0.35),
              0.72);
        for (auto [hz, t] : Rows<2>{{1568, 1.3}, {1975.5, 1.4}, {2349.3, 1.5}})
            s.Mix(Pluck(Sine, 0.4, hz, 0.08, 0.15, 0.3), t);
        return s.HighPass(50).Normalize(0.82);
    }},
    {"guardian.idle.treant", [] {
        auto s = Silence(1.25);
        s.Mix(Tone(Saw, 0.75, {118, 94}, 0.32, {0.15, 0.25}, {8, 0.03}).BandPass(840, 3), 0, 0.85);
        s.Mix(Noise(0.6, 5111, 0.3).BandPass(3000, 0.9).Tremolo(9, 0.6).Fade(0.15, 0.3), 0.35, 0.55);
        s.Mix(Voice(0.45, {104, 97}, {{0, 0.45, 330, 780}}, 5113).Fade(0.08, 0.2), 0.72, 0.7);
        return s.HighPass(50).Normalize(0.58);
    }},
    {"treant.step", [] {
        auto s = Silence(0.45);
        s.Mix(Pluck(Sine, 0.35, {105, 70}, 0.5, 0.07));
        // A layer level above 1 is fine here, since it sets the balance between layers and
        // Normalize fixes the final level afterwards.
        s.Mix(Pluck(Triangle, 0.14, {240, 190}, 0.4, 0.035, 0.4).BandPass(620, 1.6), 0, 1.4);
        s.Mix(Tone(Saw, 0.18, {150, 120}, 0.15, {0.01, 0.1}, {21, 0.05}).BandPass(1000, 3), 0.02);
        s.Mix(Noise(0.25, 5140, 0.15).BandPass(3000, 0.9).Fade(0.02, 0.18), 0.03);
        return s.HighPass(45).Normalize(0.75);
    }},
    {"guardian.snore", [] {
        auto s = Silence(1.45);
        s.Mix(Voice(0.55, {92, 112}, {{0, 0.55, 460, 1050}}, 5121).Tremolo(27, 0.75).Fade(0.18, 0.12), 0, 0.8);
        s.Mix(Noise(0.55, 5122, 0.25).BandPass(950, 1.2).Fade(0.2, 0.12), 0, 0.6);
        // The rough first half ends at 0.55 and this falling whistle starts at 0.72, which leaves
        // a short pause. The noise two lines below the opening noise shares the 0.72 start, so the
        // two must move together.
        s.Mix(Tone(Sine, 0.6, {1180, 760}, 0.12, {0.08, 0.3}, {5, 0.01}), 0.72);
        s.Mix(Noise(0.6, 5123, 0.16).BandPass(2200, 1).Fade(0.1, 0.4), 0.72, 0.6);
        return s.HighPass(60).Normalize(0.55);
    }},
    {"wisp.call", [] {
        auto s = Silence(1.6);
        // Each row is pitch, start and length. The fade-out is 0.6 of the length, so it scales
        // with the note: 0.42 gives 0.252, which together with the 0.05 fade-in still fits. The
        // partial at 2.76 times the pitch is not a whole multiple, which lends a bell-like colour.
        for (auto [hz, t, len] : Rows<3>{{987.8, 0, 0.42}, {1318.5, 0.22, 0.45}, {1661.2, 0.46, 0.75}})
            s.Mix(Tone(Sine, len, hz, 0.22, {0.05, 0.6 * len}, {5.5, 0.006})
                      .Mix(Tone(Sine, len, 2 * hz, 0.05, {0.05, 0.6 * len}))
                      .Mix(Pluck(Sine, len, 2.76 * hz, 0.04, 0.12)),
                  t);
        s.Mix(Tone(Sine, 0.9, 3136, 0.025, {0.2, 0.5}).Tremolo(11, 0.7), 0.4);
        return s.Normalize(0.6).Echo(0.21, 0.35, 0.4, 0.6);
    }},
    {"wisp.away", [] {
        auto s = Silence(1.4);
        s.Mix(Tone(Sine, 0.75, {880, 2640}, 0.2, {0.03, 0.4}, {7, 0.01}));
        // Both ends of this glide are 1.5 times those of the tone above, 1320 to 880 and 3960 to
        // 2640, so the interval between the two holds while they rise.
        s.Mix(Tone(Sine, 0.75, {1320, 3960}, 0.05, {0.03, 0.4}));
        s.Mix(RisingWhoosh(0.8, 5131, {700, 3600}, 0.2), 0.02, 0.6);
        Dice dice(5132);
        for (int i = 0; i < 8; ++i)
            s.Mix(Pluck(Sine, 0.25, 2400 + 1800 * dice.Roll(), 0.06, 0.06), 0.3 + 0.09 * i);
        return s.Normalize(0.55).Echo(0.18, 0.3, 0.3, 0.4);
    }},
    {"wisp.back", [] {
        auto s = Silence(1.3);
        s.Mix(Tone(Sine, 0.9, {2093, 784}, 0.18, {0.05, 0.45}, {6, 0.012}));
        s.Mix(Tone(Sine, 0.9, {1046.5, 392}, 0.05, {0.05, 0.45}));
        // The pair runs from 3000 down to 700, so this whoosh falls in spite of the helper's name,
        // in line with the falling tones. Those two are an octave apart at both ends: 2093 and
        // 1046.5, then 784 and 392.
        s.Mix(RisingWhoosh(0.7, 5141, {3000, 700}, 0.16), 0.05, 0.5);
        return s.Normalize(0.5).Echo(0.2, 0.3, 0.3, 0.4);
    }},
    {"forest.open", [] {
        auto s = Silence(3.3);
        Dice dice(5151);
        for (int n = 0; n < 14; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Pluck(Sine, 0.4, 2000 + 2600 * u1, 0.07, 0.1, 0.3), 0.35 * u2);
        }
        s.Mix(RisingWhoosh(0.6, 5152, {500, 3800}, 0.3), 0, 0.6);
        // Twelve harp notes climb at 0.055 intervals, from 0.25 to 0.855. The choir enters at 0.6,
        // under the upper part of the run.
        for (auto [i, m] : Numbered({65, 67, 69, 71, 72, 74, 76, 77, 79, 81, 83, 84}))
            s.Mix(Harp(Note(m), 0.9, 0.16), 0.25 + 0.055 * i);
        for (double hz : {349.2, 440.0, 523.3, 659.3})
            s.Mix(Choir(2.1, hz, 0.045, {0.7, 1}, 900), 0.6);
        for (auto [hz, t] : Rows<2>{{1396.9, 1.1}, {1760, 1.3}, {2093, 1.5}})
            Ring(s, hz, t, 0.4);
        // The chirps start at 2.1, once the rings have all been struck, and their uneven spacing
        // keeps them from sounding like a rhythm.
        for (double t : {2.1, 2.25, 2.6, 2.72})
            s.Mix(Chirp(SeedAt(5153, 100, t)), t, 0.18);
        return s.Fade(0.001, 0.3).Normalize(0.75).Echo(0.26, 0.32, 0.32, 0.8);
    }},
    {"tree.egg", [] {
        auto s = Silence(1.4);
        s.Mix(Pluck(Triangle, 0.2, {330, 300}, 0.35, 0.05, 0.4));
        Ring(s, 1174.7, 0.06, 0.5);
        Ring(s, 1568, 0.16, 0.45);
        s.Mix(Noise(0.5, 5161, 0.18).BandPass(3000, 0.9).Tremolo(8, 0.6).Fade(0.1, 0.3), 0.1, 0.6);
        return s.Fade(0.001, 0.3).Normalize(0.55).Echo(0.17, 0.3, 0.3, 0.3);
    }},
    {"tree.bloom", [] {
        auto s = Silence(3.4);
        s.Mix(Tone(Triangle, 2.4, 130.8, 0.2, {1, 1}, {3, 0.004})
                  .Mix(Tone(Sine, 2.4, 196, 0.12, {1, 1}))
                  .Mix(Tone(Sine, 2.4, 261.6, 0.1, {1, 1})));
        s.Mix(Noise(2, 5171, 0.3).BandPass(3000, 0.8).Tremolo(7, 0.6).Fade(0.6, 0.8), 0.2, 0.5);
        Dice dice(5172);
        for (int i = 0; i < 16; ++i)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // The pitch climbs 90 Hz per step but the roll can add up to 120, so a pop may land
            // below the one before it while the run as a whole rises. The first lies in 900 to
            // 1020 and the last in 2250 to 2370.
            const double f = 900 + 90 * i + 120 * u1;
            s.Mix(Pluck(Sine, 0.12, {f, 1.6 * f}, 0.12, 0.03), 0.6 + 0.1 * i + 0.05 * u2);
        }
        for (auto [i, m] : Numbered({72, 74, 76, 79, 81, 84, 86, 88}))
            s.Mix(Harp(Note(m), 0.8, 0.15), 1.2 + 0.07 * i);
        for (auto [hz, t] : Rows<2>{{1568, 2}, {2093, 2.15}, {2637, 2.3}})
            Ring(s, hz, t, 0.45);
        for (double t : {2.45, 2.55, 2.9, 3.0, 3.08})
            s.Mix(Chirp(SeedAt(5174, 100, t)), t, 0.16);
        return s.HighPass(50).Fade(0.001, 0.25).Normalize(0.75).Echo(0.24, 0.3, 0.3, 0.8);
    }},
    {"butterflies.start", [] {
        auto s = Silence(2.8);
        // The three flutters are 1.4 long and start only 0.25 apart, so they overlap heavily; a
        // seed each keeps them from being the same noise repeated.
        for (int i = 0; i < 3; ++i)
            s.Mix(Flutter(1.4, 5181 + i, 0.35), 0.25 * i, 0.7);
        for (auto [i, m] : Numbered({76, 79, 81, 83, 84, 86, 88, 91}))
            s.Mix(Pluck(Sine, 0.6, Note(m), 0.12, 0.2, 0.3), 0.1 + 0.08 * i);
        for (double hz : {329.6, 415.3, 493.9, 659.3})
            s.Mix(Tone(Sine, 1.8, hz, 0.06, {0.6, 0.9}, {5, 0.004}), 0.4);
        GlassChimes(s, 5185, 1.2, 2.2, 6, 0.07);
        return s.Fade(0.001, 0.3).Normalize(0.68).Echo(0.22, 0.3, 0.3, 0.6);
    }},
    {"butterflies.end", [] {
        auto s = Silence(2.4);
        s.Mix(Flutter(1.6, 5191, 0.3), 0, 0.7);
        s.Mix(RisingWhoosh(1.2, 5192, {800, 3200}, 0.15), 0.2, 0.5);
        // These are notes from butterflies.start in falling order, spaced 0.13 apart instead of
        // 0.08, so the ending answers the opening more slowly.
        for (auto [i, m] : Numbered({88, 84, 81, 79, 76}))
            s.Mix(Pluck(Sine, 0.6, Note(m), 0.1, 0.2, 0.3), 0.5 + 0.13 * i);
        return s.Normalize(0.5).Echo(0.22, 0.3, 0.3, 0.5);
    }},
    {"butterfly.flutter", [] {
        auto s = Silence(0.7);
        s.Mix(Flutter(0.5, 5201, 0.4));
        s.Mix(Pluck(Sine, 0.3, 3136, 0.08, 0.08, 0.3), 0.35);
        return s.HighPass(300).Normalize(0.45);
    }},
    {"net.swish", [] {
        auto s = Silence(0.65);
        s.Mix(RisingWhoosh(0.28, 5211, {500, 2600}, 0.45));
        s.Mix(Noise(0.25, 5212, 0.2).BandPass(4200, 1.2).Tremolo(40, 0.6).Fade(0.01, 0.15), 0.05);
        // The blip starts at 0.28, exactly where the 0.28 whoosh ends. If the whoosh changes
        // length, this start and the two plucks after it need to move too.
        s.Mix(Tone(Sine, 0.08, {700, 1400}, 0.3, {0.004, 0.04}), 0.28);
        s.Mix(Pluck(Sine, 0.3, 2637, 0.12, 0.08, 0.3), 0.33);
        s.Mix(Pluck(Sine, 0.25, 3520, 0.08, 0.06), 0.38);
        return s.Normalize(0.6);
    }},
    {"essence.made", [] {
        auto s = Silence(2.6);
        s.Mix(Flutter(0.6, 5221, 0.2), 0, 0.5);
        for (auto [i, m] : Numbered({72, 74, 76, 78, 79, 81, 83, 84, 86, 88, 90, 91}))
            s.Mix(Pluck(Sine, 0.5, Note(m), 0.11, 0.15, 0.3), 0.06 * i);
        s.Mix(Tone(Sine, 1.1, 2637, 0.05, {0.4, 0.5}).Mix(Tone(Sine, 1.1, 3136, 0.04, {0.4, 0.5})).Tremolo(12, 0.7), 0.4);
        s.Mix(Bloop(520, 0.35), 1);
        s.Mix(Bloop(780, 0.25), 1.12);
        Ring(s, 2093, 1.25, 0.6);
        return s.Normalize(0.66).Echo(0.2, 0.3, 0.3, 0.5);
    }},
    {"hatch.enchanted", [] {
        auto s = Silence(2);
        for (auto [i, m] : Numbered({69, 71, 73, 75, 76, 78, 80, 81}))
            s.Mix(Harp(Note(m), 0.7, 0.15), 0.05 * i);
        Ring(s, 1760, 0.45, 0.45);
        Ring(s, 2217.5, 0.55, 0.4);
        for (double hz : {440.0, 554.4, 659.3})
            s.Mix(Choir(1.1, hz, 0.04, {0.3, 0.6}, 850), 0.35);
        s.Mix(Tone(Sine, 1, 3520, 0.03, {0.3, 0.5}).Tremolo(9, 0.7), 0.3);
        return s.Fade(0.001, 0.25).Normalize(0.6).Echo(0.2, 0.3, 0.3, 0.4);
    }},
    {"mushroom.0", [] { return MushroomTone(MushroomPitches[0], 0.5); }},
    {"mushroom.1", [] { return MushroomTone(MushroomPitches[1], 0.5); }},
    {"mushroom.2", [] { return MushroomTone(MushroomPitches[2], 0.5); }},
    {"mushroom.3", [] { return MushroomTone(MushroomPitches[3], 0.5); }},
    {"mushroom.4", [] { return MushroomTone(MushroomPitches[4], 0.5); }},
    {"mushroom.wake", [] {
        auto s = Silence(1.4);
        // Reads the same pitches as the five single-note recipes above, so retuning the array
        // changes those and this run together. Each tone is mixed at 0.45 because the 0.09 spacing
        // makes them overlap.
        for (auto [i, p] : Numbered(MushroomPitches))
            s.Mix(MushroomTone(p, 0.5), 0.09 * i, 0.45);
        s.Mix(Tone(Sine, 0.9, {1760, 2637}, 0.04, {0.4, 0.4}), 0.1);
        return s.Normalize(0.5).Echo(0.18, 0.3, 0.3, 0.3);
    }},
    {"mushroom.wrong", [] {
        auto s = Silence(0.95);
        // Both tones slide down by about a semitone, 466.2 to 440 and 329.6 to 311.1, each a ratio
        // near 1.06. The second starts at 0.26, after the first has ended at 0.24.
        s.Mix(Tone(Triangle, 0.24, {466.2, 440}, 0.3, {0.01, 0.08}));
        s.Mix(Tone(Triangle, 0.5, {329.6, 311.1}, 0.3, {0.01, 0.3}, {6, 0.02}), 0.26);
        s.Mix(Noise(0.12, 5231, 0.3).BandPass(900, 1.3).Fade(0.005, 0.1), 0.26, 0.6);
        return s.LowPass(2000).Normalize(0.55);
    }},
    {"mushroom.round", [] {
        auto s = Silence(1.4);
        // Doubling the pitch plays the run an octave above the single notes, so it is recognisably
        // the same tune.
        for (auto [i, p] : Numbered(MushroomPitches))
            s.Mix(MushroomTone(2 * p, 0.5), 0.07 * i, 0.4);
        Ring(s, 1760, 0.4, 0.45);
        return s.Fade(0.001, 0.25).Normalize(0.58).Echo(0.16, 0.28, 0.3, 0.3);
    }},
    {"mushroom.won", [] {
        auto s = Silence(2.6);
        for (auto [i, p] : Numbered(MushroomPitches))
            s.Mix(MushroomTone(p, 0.5), 0.11 * i, 0.5);
        // The run places the fifth pitch at 0.44; the octave chord lands at 0.66, six steps of
        // 0.11, so one step stays silent before it. The choir uses the same 0.66 and has to move
        // with it.
        for (double p : MushroomPitches)
            s.Mix(MushroomTone(2 * p, 0.5), 0.66, 0.3);
        for (double hz : {261.6, 329.6, 392.0, 523.3})
            s.Mix(Choir(1.6, hz, 0.05, {0.3, 0.9}, 880), 0.66);
        Dice dice(5241);
        for (int n = 0; n < 12; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Pluck(Sine, 0.4, 2200 + 2200 * u1, 0.07, 0.1, 0.3), 0.8 + u2);
        }
        return s.Normalize(0.72).Echo(0.22, 0.3, 0.3, 0.6);
    }},
    {"secret.egg", [] {
        auto s = Silence(2.2);
        s.Mix(Tone(Sine, 0.8, 2093, 0.04, {0.5, 0.3}).Mix(Tone(Sine, 0.8, 2637, 0.03, {0.5, 0.3})).Tremolo(8, 0.6));
        Ring(s, 2349.3, 0.6, 0.65);
        // Dividing by 12.0 keeps the exponent fractional; with 12 the integer division would give
        // 0 for all three notes. As written the pitches are 4000, about 4490 and about 5040 Hz,
        // rising a whole tone each time.
        for (int i = 0; i < 3; ++i)
            s.Mix(Tone(Sine, 0.13, 4000 * pow(2, 2 * i / 12.0), 0.2, {0.01, 0.05}).Tremolo(45, 1), 1.05 + 0.2 * i);
        return s.Normalize(0.62).Echo(0.2, 0.3, 0.3, 0.5);
    }},
    {"lute.found", [] {
        auto s = Silence(1.6);
        // The first five notes are only 0.03 apart and blend into a strum, while the four below
        // are 0.09 apart and are heard singly.
        for (auto [i, hz] : Numbered({146.8, 220, 293.7, 370, 440}))
            s.Mix(LuteNote(hz, 1.1, 0.2), 0.03 * i);
        for (auto [i, hz] : Numbered({587.3, 659.3, 740, 880}))
            s.Mix(LuteNote(hz, 0.5, 0.18), 0.55 + 0.09 * i);
        Dice dice(5251);
        for (int i = 0; i < 7; ++i)
            s.Mix(Pluck(Sine, 0.3, 2400 + 2000 * dice.Roll(), 0.06, 0.08), 0.9 + 0.05 * i);
        return s.Normalize(0.65).Echo(0.18, 0.28, 0.3, 0.4);
    }},
    {"lute.tune", [] {
        auto s = Silence(2.8);
        // The empty braces hold the place of an optional setting so that 0.003 reaches the
        // argument after it.
        s.Mix(Tone(Triangle, 2.7, 146.8, 0.07, {0.2, 0.8}, {}, 0.003)
                  .Mix(Tone(Sine, 2.7, 220, 0.04, {0.2, 0.8}))
                  .LowPass(1200));
        // Rows are pitch, start and length. The pulse is 0.28, and the fourth note holds for one
        // and a half pulses, 0.84 to 1.26. The last note ends at 2.1 + 0.7 = 2.8, the full length
        // of the buffer.
        for (auto [hz, t, len] : Rows<3>{{440, 0, 0.5},
                                         {587.3, 0.28, 0.5},
                                         {740, 0.56, 0.55},
                                         {659.3, 0.84, 0.8},
                                         {587.3, 1.26, 0.5},
                                         {493.9, 1.54, 0.5},
                                         {554.4, 1.82, 0.5},
                                         {587.3, 2.1, 0.7}})
            s.Mix(LuteNote(hz, len, 0.22), t);
        return s.Normalize(0.62).Echo(0.24, 0.3, 0.3, 0.5);
    }},
    {"star.fall", [] {
        auto s = Silence(2.6);
        // The curve rises slowly and then quickly: 0.25 at p = 0, about 0.44 halfway and 1 at the
        // end. Tone and noise share it so that they approach together.
        const auto nearing = [](double p) { return 0.25 + 0.75 * p * p; };
        s.Mix(Swelling(Tone(Sine, 2.5, {2600, 1100}, 0.2, {0.5, 0.12}, {6, 0.006}), nearing));
        s.Mix(Swelling(Noise(2.5, 5261, 0.1).BandPass(5000, 1.5).Fade(0.4, 0.1), nearing));
        Dice dice(5262);
        for (int n = 0; n < 22; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // The square root crowds the sparkles toward the end: a roll of 0.25 already lands at
            // 1.25, so about three quarters fall in the second half. The level climbs with t too,
            // from 0.05 to 0.11.
            const double t = 2.5 * sqrt(u1);
            s.Mix(Pluck(Sine, 0.15, 2600 + 2400 * u2, 0.05 + 0.024 * t, 0.04), t);
        }
        return s.Fade(0.001, 0.08).Normalize(0.55);
    }},
    {"star.land", [] {
        auto s = Silence(1.6);
        s.Mix(Pluck(Sine, 0.5, {110, 70}, 0.55, 0.12));
        s.Mix(Pluck(Triangle, 0.25, {220, 140}, 0.25, 0.06));
        s.Mix(Noise(0.15, 5271, 0.5).BandPass(2600, 0.9).Fade(0.001, 0.12));
        Dice dice(5272);
        for (int n = 0; n < 12; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Pluck(Sine, 0.3, 2000 + 2600 * u1, 0.08, 0.07, 0.3), 0.02 + 0.45 * u2);
        }
        Ring(s, 1318.5, 0.03, 0.6);
        Ring(s, 1975.5, 0.1, 0.45);
        s.Mix(Tone(Sine, 1.2, 659.3, 0.05, {0.3, 0.6}).Mix(Tone(Sine, 1.2, 987.8, 0.03, {0.3, 0.6})), 0.3);
        return s.HighPass(45).Fade(0.001, 0.2).Normalize(0.7).Echo(0.22, 0.3, 0.3, 0.5);
    }},
    {"star.twinkle", [] {
        auto s = Silence(0.75);
        s.Mix(Pluck(Sine, 0.5, 2093, 0.15, 0.12, 0.25));
        s.Mix(Pluck(Sine, 0.45, 3136, 0.12, 0.1), 0.07);
        s.Mix(Tone(Sine, 0.4, 4186, 0.025, {0.05, 0.3}).Tremolo(14, 0.8), 0.06);
        return s.Normalize(0.4).Echo(0.12, 0.25, 0.25, 0.2);
    }},
    {"star.take", [] {
        auto s = Silence(1.6);
        s.Mix(RisingWhoosh(0.5, 5281, {800, 4200}, 0.3), 0, 0.7);
        for (auto [i, m] : Numbered({72, 76, 79, 84, 88, 91}))
            s.Mix(Pluck(Sine, 0.6, Note(m), 0.16, 0.2, 0.35), 0.05 + 0.06 * i);
        for (double hz : {261.6, 329.6, 392.0})
            s.Mix(Tone(Sine, 1, hz, 0.08, {0.25, 0.6}), 0.25);
        return s.Normalize(0.66).Echo(0.2, 0.3, 0.3, 0.5);
    }},
    {"mount.made", [] {
        auto s = Silence(2.6);
        for (auto [i, m] : Numbered({91, 88, 84, 79, 76, 72}))
            s.Mix(Pluck(Sine, 0.5, Note(m), 0.14, 0.18, 0.3), 0.07 * i);
        s.Mix(RisingWhoosh(0.9, 5291, {400, 3000}, 0.3), 0.35, 0.7);
        s.Mix(Tone(Triangle, 0.42, {600, 1300}, 0.2, {0.02, 0.12}, {9, 0.03}).LowPass(3000), 1.15);
        Ring(s, 1568, 1.5, 0.6);
        Ring(s, 2093, 1.62, 0.5);
        return s.Fade(0.001, 0.2).Normalize(0.7).Echo(0.2, 0.3, 0.3, 0.5);
    }},
    {"mount.up", [] {
        auto s = Silence(0.75);
        s.Mix(Tone(Sine, 0.25, {260, 620}, 0.3, {0.005, 0.1}, {11, 0.06}));
        s.Mix(Tone(Saw, 0.2, {180, 150}, 0.2, {0.02, 0.08}, {17, 0.04}).BandPass(1300, 4), 0.25);
        s.Mix(Tone(Sine, 0.12, {1400, 1900}, 0.18, {0.01, 0.05}), 0.45);
        return s.Normalize(0.6);
    }},
    {"mount.down", [] {
        auto s = Silence(0.6);
        s.Mix(Tone(Sine, 0.15, {520, 300}, 0.22, {0.005, 0.06}));
        // Thump and noise share the start 0.17, just after the 0.15 tone ends, so that they are
        // heard as one landing.
        s.Mix(Pluck(Sine, 0.2, {150, 100}, 0.4, 0.05), 0.17);
        s.Mix(Noise(0.25, 5301, 0.3).LowPass(1100, 2).Fade(0.003, 0.2), 0.17);
        return s.HighPass(50).Normalize(0.55);
    }},
    {"mount.unseat", [] {
        auto s = Silence(1.2);
        s.Mix(RisingWhoosh(0.35, 5311, {1800, 500}, 0.4));
        s.Mix(Pluck(Triangle, 0.25, {250, 110}, 0.6, 0.07), 0.35);
        s.Mix(Noise(0.05, 5312, 0.5).LowPass(1300, 2).Fade(0.001, 0.04), 0.35);
        // The bounces follow the main thump at 0.35 with gaps of 0.17 and then 0.14, closing up as
        // a tumbling body would.
        for (double t : {0.52, 0.66})
            s.Mix(Pluck(Sine, 0.15, {170, 110}, 0.35, 0.04), t);
        s.Mix(Noise(0.4, 5313, 0.3).LowPass(900, 2).Fade(0.01, 0.35), 0.36);
        s.Mix(Tone(Sine, 0.15, {1300, 1700}, 0.15, {0.01, 0.06}, {14, 0.04}), 0.82);
        return s.HighPass(50).Normalize(0.66);
    }},
    {"mount.step.light", [] {
        auto s = Silence(0.14);
        s.Mix(Pluck(Triangle, 0.08, {420, 300}, 0.4, 0.018));
        s.Mix(Noise(0.03, 5321, 0.3).BandPass(2400, 1.5).Fade(0.0005, 0.025));
        return s.HighPass(120).Normalize(0.5);
    }},
    {"mount.step.hoof", [] {
        auto s = Silence(0.18);
        s.Mix(Pluck(Sine, 0.1, {650, 520}, 0.5, 0.025));
        s.Mix(Noise(0.05, 5331, 0.4).BandPass(1500, 2).Fade(0.0005, 0.04));
        s.Mix(Pluck(Triangle, 0.06, 1300, 0.15, 0.012));
        s.Mix(Noise(0.08, 5332, 0.12).HighPass(3000).Fade(0.002, 0.06), 0.01);
        return s.HighPass(150).Normalize(0.55);
    }},
    {"mount.step.heavy", [] {
        auto s = Silence(0.3);
        s.Mix(Pluck(Sine, 0.25, {95, 60}, 0.6, 0.06));
        s.Mix(Pluck(Triangle, 0.12, {190, 120}, 0.3, 0.03));
        s.Mix(Pluck(Triangle, 0.1, {380, 260}, 0.2, 0.025));
        s.Mix(Noise(0.12, 5341, 0.4).BandPass(700, 0.9).Fade(0.002, 0.1));
        // The cut at 45 lies below the 60 Hz that the deepest pluck falls to. The 120 or 150 used
        // for the lighter steps would strip out the weight of this one.
        return s.HighPass(45).Normalize(0.6);
    }},
};

// A bare call cannot stand at namespace scope, so its result initialises a constant. Recipes is
// constexpr and therefore complete before any run-time initializer starts, whatever the order
// between source files.
const bool Joined = Register(Recipes, 33);

}

}
