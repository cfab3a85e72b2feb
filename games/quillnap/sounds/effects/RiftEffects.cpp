/*
 * Synthesizes a bank of named game sounds in code instead of loading recordings. Each table entry
 * pairs a name with a captureless lambda that takes no input, builds a buffer, mixes timed layers
 * of tones, plucks, noise and voices into it, then filters, levels and sometimes echoes the
 * result. The recipes share no state: every noise seed and dice seed is a constant or is derived
 * from constants, so a recipe can be changed without disturbing the others. The table is handed to
 * Register during static initialization, before any recipe is asked for by name here.
 */
#include "platform/audio/bank/Notation.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

using namespace Platform;
using namespace SoundBank;

/// Pets, blooms, the frog and its chests, and the Overlord of the rift.
constexpr Recipe Recipes[] = {
    {"rebirth", [] {
        auto s = Silence(3);
        // Mix takes the layer, its start in seconds, then a gain. The start of 0 is spelled out
        // here only because a gain follows it; layers at the beginning with no gain leave both
        // out.
        s.Mix(RisingWhoosh(1.3, 3311, {250, 3500}, 0.5), 0, 0.8);
        for (int m : {48, 55, 60, 64, 67})
            s.Mix(Tone(Sine, 2, Note(m), 0.12, {0.7, 0.9}, {5, 0.006}, 0.004), 0.5);
        // The index spaces the notes 0.07 s apart, so the six start from 1.2 to 1.55 and the high
        // note 96 follows at 1.7 as the top of the run.
        for (auto [i, m] : Numbered({72, 76, 79, 84, 88, 91}))
            s.Mix(Pluck(Sine, 0.7, Note(m), 0.16, 0.25, 0.4), 1.2 + 0.07 * i);
        s.Mix(Pluck(Sine, 1.6, Note(96), 0.08, 0.6, 0.3), 1.7);
        // Normalize runs before Echo, so 0.7 is the level of the dry mix and the repeats are added
        // on top of it. Swapping the two would make the echo count toward the level.
        return s.Normalize(0.7).Echo(0.25, 0.35, 0.35, 0.8);
    }},
    {"pet.fuse", [] {
        auto s = Silence(1.5);
        s.Mix(Tone(Saw, 0.7, {140, 520}, 0.18, {0.05, 0.1}).LowPass(1300).Tremolo(18, 0.4));
        // Each row is a frequency and a start time. The three notes climb at 0.2, 0.32 and 0.44,
        // and the chord below answers at 0.7 with the same three notes an octave up, such as 523.3
        // to 1046.5.
        for (auto [hz, t] : Rows<2>{{523.3, 0.2}, {659.3, 0.32}, {784, 0.44}})
            s.Mix(Pluck(Triangle, 0.5, hz, 0.2, 0.15, 0.3), t);
        for (double hz : {1046.5, 1318.5, 1568.0})
            s.Mix(Pluck(Sine, 0.8, hz, 0.16, 0.3, 0.4), 0.7);
        s.Mix(Tone(Sine, 0.6, 3136, 0.05, {0.02, 0.4}).Tremolo(14, 0.8), 0.8);
        return s.Normalize(0.65);
    }},
    {"gate.pass", [] {
        auto s = Silence(1.4);
        s.Mix(Tone(Sine, 0.25, {880, 1760}, 0.2, {0.01, 0.05}, {7, 0.01}));
        // The first three notes are short and the fourth rings on: i < 3 picks 0.3 s with a 0.1
        // decay, otherwise 0.9 s with 0.35. Starts fall at 0.25, 0.35, 0.45 and 0.55, so the low
        // tone mixed at 0.55 lands exactly under the held note and must move with it.
        for (auto [i, m] : Numbered({67, 72, 76, 79}))
            s.Mix(Pluck(Triangle, i < 3 ? 0.3 : 0.9, Note(m), 0.24, i < 3 ? 0.1 : 0.35, 0.35), 0.25 + 0.1 * i);
        s.Mix(Tone(Triangle, 0.7, Note(55), 0.16, {0.02, 0.4}), 0.55);
        return s.Normalize(0.65).Echo(0.2, 0.3, 0.3, 0.4);
    }},
    {"gate.closed", [] {
        auto s = Silence(0.6);
        s.Mix(Tone(Triangle, 0.25, {330, 220}, 0.4, {0.005, 0.15}, {12, 0.05}));
        s.Mix(Tone(Square, 0.35, 392, 0.07, {0.02, 0.15}).LowPass(1400).Tremolo(30, 0.6), 0.08);
        s.Mix(Tone(Sine, 0.3, {1245, 1175}, 0.08, {0.01, 0.2}), 0.04);
        return s.Normalize(0.55);
    }},
    {"guardian.alert.kitsune", [] {
        auto s = Silence(1.5);
        // Column order is set by each loop's binding, not by the table type: here the start comes
        // first, while the chimes further down put the frequency first. Each yip falls to 78% of
        // its pitch, 820 to about 640, and lasts 0.12 s, leaving a 0.07 s gap before the next.
        for (auto [t, hz, seed] : Rows<3>{{0, 820, 3601}, {0.19, 880, 3603}})
            s.Mix(Voice(0.12, {hz, 0.78 * hz}, {{0, 0.12, 1350, 2700}}, seed, 0).Fade(0.004, 0.05), t);
        // Each vowel row is a start, an end and two formant frequencies. The rows overlap from
        // 0.16 to 0.2 so that one vowel can pass into the next without a hole.
        s.Mix(
            Voice(0.5, {700, 1000}, {{0, 0.2, 1200, 2500}, {0.16, 0.5, 950, 2200}}, 3605).Tremolo(26, 0.3).Fade(0.01, 0.22),
            0.42);
        // Start, length and tremolo rate match the voice above, so the breath flutters in step
        // with it. Change them together.
        s.Mix(Noise(0.5, 3606, 0.3).BandPass(2800, 1.5).Tremolo(26, 0.7).Fade(0.02, 0.25), 0.42, 0.35);
        // The last chime starts at 0.99 and lasts 0.5, ending at 1.49, just inside the 1.5 s
        // buffer.
        for (auto [hz, t] : Rows<2>{{1568, 0.78}, {2093, 0.85}, {2637, 0.92}, {3136, 0.99}})
            s.Mix(Pluck(Sine, 0.5, hz, 0.09, 0.2, 0.3), t);
        return s.HighPass(250).Normalize(0.8).Echo(0.16, 0.25, 0.25, 0.3);
    }},
    {"guardian.alert.golem", [] {
        auto s = Silence(1.9);
        s.Mix(Noise(1.4, 3621, 0.5).BandPass(650, 1.1).Tremolo(9, 0.55).Tremolo(31, 0.45, 1.1).Fade(0.2, 0.45), 0, 0.8);
        const Vowels v{{0, 0.55, 450, 950}, {0.45, 1.25, 600, 1150}};
        // Two voices share one vowel table but not their seed or pitch. They start 3 Hz apart (96
        // and 99), cross, and end 2 Hz apart (74 and 72), which thickens the growl. Tremolo and
        // Fade come after the inner Mix so that both voices move as one.
        s.Mix(Voice(1.25, {96, 74}, v, 3623).Mix(Voice(1.25, {99, 72}, v, 3625), 0, 0.5).Tremolo(13, 0.35).Fade(0.15, 0.45),
              0.12);
        // Running the same high-pass twice steepens the cut under 42 Hz while the 55 to 48 Hz
        // glide stays above the cutoff.
        s.Mix(Tone(Saw, 1.3, {55, 48}, 0.14, {0.2, 0.5}, {2.5, 0.04}).LowPass(400).HighPass(42).HighPass(42), 0.12);
        Dice dice(3627);
        for (int n = 0; n < 9; ++n)
        {
            // Roll and Seed draw from the same dice, so their order is part of the sound: adding,
            // removing or swapping a draw changes every later grain.
            const auto [u1, u2] = dice.Roll<2>();
            const int seed = dice.Seed();
            // With rolls between 0 and 1, grains start between 0.25 and 1.3 and are pitched from
            // 380 to 900 Hz. Two rolls of 0.5 give a start of 0.775 and a pitch of 640 falling to
            // 448. Even the latest grain, 0.07 s long, is over by 1.37, before the thud at 1.42.
            const double t = 0.25 + 1.05 * u1, hz = 380 + 520 * u2;
            s.Mix(Pluck(Triangle, 0.07, {hz, 0.7 * hz}, 0.22, 0.02), t);
            s.Mix(Noise(0.015, seed, 0.3).BandPass(2400, 2).Fade(0.0005, 0.012), t);
        }
        // This layer and the next two share the start 1.42 and are heard as a single hit: low
        // body, knock and dull noise.
        s.Mix(Pluck(Sine, 0.4, {88, 44}, 0.45, 0.1), 1.42);
        s.Mix(Pluck(Triangle, 0.12, {260, 160}, 0.25, 0.04), 1.42);
        s.Mix(Noise(0.3, 3628, 0.4).LowPass(1100, 2).Fade(0.002, 0.25), 1.42);
        // The high-pass comes before Normalize so that rumble under 38 Hz is already reduced when
        // the level is set and does not use up headroom.
        return s.HighPass(38).Normalize(0.85);
    }},
    {"guardian.idle.kitsune", [] {
        auto s = Silence(0.9);
        s.Mix(Voice(0.26, {940, 780}, {{0, 0.26, 1400, 2800}}, 3611).Fade(0.03, 0.12));
        // Each chirp is 40 Hz lower than the one before: 1150, 1110, 1070. They start 0.075 s
        // apart and last 0.05 s, so they stay separate and finish at 0.56, ahead of the pluck at
        // 0.62. The seed steps by 2 to give each chirp its own.
        for (int i = 0; i < 3; ++i)
            s.Mix(Voice(0.05, {1150 - 40 * i, 1050 - 40 * i}, {{0, 0.05, 1500, 3000}}, 3613 + 2 * i, 0).Fade(0.003, 0.025),
                  0.36 + 0.075 * i, 0.6);
        s.Mix(Pluck(Sine, 0.4, 2637, 0.1, 0.15, 0.4), 0.62);
        return s.HighPass(300).Normalize(0.55);
    }},
    {"guardian.idle.golem", [] {
        auto s = Silence(1.2);
        s.Mix(Voice(0.75, {82, 70}, {{0, 0.75, 430, 900}}, 3631).Tremolo(11, 0.35).Fade(0.1, 0.3));
        s.Mix(Noise(0.4, 3632, 0.4).BandPass(1100, 2.5).Tremolo(42, 0.7).Fade(0.06, 0.2), 0.55, 0.7);
        Dice dice(3633);
        for (int i = 0; i < 5; ++i)
        {
            const auto [u1, u2] = dice.Roll<2>();
            const double hz = 500 + 600 * u1;
            // The random offset of at most 0.03 s is smaller than the 0.07 s step, so the pebbles
            // sound uneven yet never change order. The last one is over by 1.07, within the 1.2 s
            // buffer.
            s.Mix(Pluck(Triangle, 0.06, {hz, 0.7 * hz}, 0.12, 0.018), 0.7 + 0.07 * i + 0.03 * u2);
        }
        return s.HighPass(45).Normalize(0.6);
    }},
    {"golem.stomp", [] {
        auto s = Silence(0.45);
        s.Mix(Pluck(Sine, 0.38, {96, 46}, 0.55, 0.085));
        s.Mix(Pluck(Triangle, 0.18, {190, 110}, 0.35, 0.04));
        s.Mix(Noise(0.12, 3641, 0.5).LowPass(1100, 2).Fade(0.001, 0.1), 0, 1.3);
        s.Mix(Noise(0.06, 3643, 0.6).BandPass(1500, 1.2).Fade(0.001, 0.05));
        // Starts 0.02 s after the impact layers, so the grit reads as debris thrown up by the step
        // rather than as part of it.
        s.Mix(Noise(0.28, 3642, 0.3).BandPass(2200, 1.4).Tremolo(37, 0.8).Fade(0.005, 0.2), 0.02);
        return s.HighPass(40).Normalize(0.8);
    }},
    {"crystal.pickup", [] {
        auto s = Silence(1.1);
        // Ring returns nothing used here; it adds the bell straight into s at the given start and
        // gain. The layers that follow double the two bells an octave up: 2637 over 1318.5 and
        // 3951 over 1975.5.
        Ring(s, 1318.5, 0, 0.8);
        Ring(s, 1975.5, 0.07, 0.7);
        s.Mix(Pluck(Sine, 0.5, 2637, 0.18, 0.16, 0.3), 0.13);
        s.Mix(Tone(Sine, 0.5, 3951, 0.05, {0.02, 0.35}).Tremolo(16, 0.8), 0.12);
        s.Mix(RisingWhoosh(0.25, 3651, {1800, 6000}, 0.2), 0, 0.5);
        return s.Normalize(0.62).Echo(0.13, 0.3, 0.3, 0.3);
    }},
    {"bloom.start", [] {
        auto s = Silence(3.6);
        for (auto [hz, t] : Rows<2>{{1568, 0}, {2093, 0.08}, {2637, 0.16}})
            s.Mix(Pluck(Sine, 0.7, hz, 0.12, 0.25, 0.3), t);
        // The second column is an amplitude here, not a start time: all five tones start together
        // at 0.1, and the upper ones are quieter so the chord stays soft. Rising for 1.4 s and
        // falling for 1.1 s leaves just 0.1 s at full level out of 2.6.
        for (auto [hz, a] : Rows<2>{{261.6, 0.11}, {329.6, 0.09}, {392, 0.09}, {523.3, 0.07}, {659.3, 0.05}})
            s.Mix(Tone(Sine, 2.6, hz, a, {1.4, 1.1}, {5, 0.006}, 0.004), 0.1);
        s.Mix(RisingWhoosh(1.6, 3661, {300, 2600}, 0.35), 0, 0.6);
        // A pentatonic run of eleven notes from 0.9 to 1.55. The bell at 1.65 closes it, so
        // changing the step or the number of notes means moving the bell too.
        for (auto [i, m] : Numbered({60, 62, 64, 67, 69, 72, 74, 76, 79, 81, 84}))
            s.Mix(KotoNote(Note(m), 0.6, 0.2), 0.9 + 0.065 * i);
        WindChimes(s, 3662, 1.5, 3, 9, 0.09);
        Ring(s, 523.3, 1.65, 0.5);
        return s.Fade(0.01, 0.8).Normalize(0.7).Echo(0.24, 0.3, 0.3, 0.8);
    }},
    {"bloom.end", [] {
        auto s = Silence(2.2);
        // Steps down from 84 to 72, the opposite direction to the run in bloom.start, and at a
        // slower 0.12 s per note.
        for (auto [i, m] : Numbered({84, 81, 79, 76, 72}))
            s.Mix(KotoNote(Note(m), 0.7, 0.18), 0.12 * i);
        Ring(s, 1046.5, 0.7, 0.35);
        s.Mix(Breeze(1.6, 3671, 0.25, 300, 1500).Fade(0.5, 0.8), 0.2, 0.6);
        return s.Normalize(0.5).Echo(0.22, 0.3, 0.3, 0.5);
    }},
    {"frog.croak", [] {
        auto s = Silence(1.05);
        for (auto [t, hz, seed] : Rows<3>{{0.06, 150, 3681}, {0.56, 146, 3683}})
        {
            // Each croak is normalized on its own, so both have the same level whatever their
            // pitch and seed do to the voice. The low tone is mixed in afterwards and therefore
            // keeps a fixed balance against it, roughly an octave below the 150 to 120 Hz glide.
            Sound croak = Voice(0.36, {hz, 0.8 * hz}, {{0, 0.2, 620, 1450}, {0.16, 0.36, 760, 1650}}, seed)
                              .Tremolo(27, 0.85)
                              .Fade(0.03, 0.12)
                              .Normalize(0.7);
            croak.Mix(Tone(Sine, 0.34, {75, 62}, 0.08, {0.04, 0.15}));
            s.Mix(croak, t);
        }
        return s.HighPass(45).Normalize(0.7);
    }},
    {"frog.gulp", [] {
        auto s = Silence(0.55);
        s.Mix(Tone(Sine, 0.09, {500, 1600}, 0.35, {0.005, 0.04}));
        s.Mix(Noise(0.08, 3691, 0.3).BandPass(2600, 1.5).Fade(0.005, 0.06), 0.02);
        for (double t : {0.16, 0.32})
        {
            s.Mix(Pluck(Sine, 0.16, {320, 130}, 0.55, 0.05), t);
            // The seed is derived from the start time, so the two gulps are not tied to one noise
            // pattern. Moving a gulp can therefore also change its noise.
            s.Mix(Noise(0.1, SeedAt(3692, 100, t), 0.35).BandPass(600, 2).Fade(0.005, 0.08), t);
        }
        return s.Normalize(0.65);
    }},
    {"frog.burp", [] {
        auto s = Silence(1.15);
        s.Mix(
            Voice(0.55, {118, 86}, {{0, 0.25, 560, 1100}, {0.2, 0.55, 430, 950}}, 3701).Tremolo(19, 0.7).Fade(0.015, 0.25));
        s.Mix(Noise(0.5, 3702, 0.25).BandPass(700, 1.4).Tremolo(19, 0.8).Fade(0.02, 0.25), 0, 0.5);
        s.Mix(Tone(Triangle, 0.2, {300, 420}, 0.15, {0.03, 0.08}, {6, 0.02}).LowPass(1500), 0.68);
        // Three bubbles after the burp, each sweeping up to 1.8 times its starting pitch, such as
        // 900 to 1620.
        for (auto [t, hz] : Rows<2>{{0.62, 900}, {0.78, 1250}, {0.9, 1600}})
            s.Mix(Pluck(Sine, 0.08, {hz, 1.8 * hz}, 0.11, 0.02), t);
        return s.HighPass(60).Normalize(0.8);
    }},
    {"chest.catch", [] {
        auto s = Silence(0.9);
        s.Mix(Pluck(Triangle, 0.2, {170, 110}, 0.5, 0.05));
        s.Mix(Noise(0.08, 3751, 0.4).LowPass(1400, 2).Fade(0.001, 0.06));
        s.Mix(Pluck(Triangle, 0.12, {230, 150}, 0.25, 0.04), 0.14);
        for (auto [hz, t] : Rows<2>{{784, 0.2}, {932.3, 0.3}, {1174.7, 0.4}})
            s.Mix(Pluck(Triangle, 0.4, hz, 0.2, 0.14, 0.35), t);
        return s.Normalize(0.6);
    }},
    {"chest.monster", [] {
        auto s = Silence(1.7);
        s.Mix(Noise(0.32, 3711, 0.4).BandPass(1300, 1.6).Tremolo(28, 0.9).Fade(0.02, 0.08), 0, 0.7);
        s.Mix(Pluck(Triangle, 0.08, {210, 150}, 0.3, 0.03), 0.05);
        s.Mix(Pluck(Triangle, 0.08, {240, 170}, 0.3, 0.03), 0.17);
        // The creak runs from 0.33 to 0.58, so it is still sounding when the lid pops at 0.55. The
        // pop, its noise and the notes from 0.56 on follow that moment and should be shifted as a
        // group.
        s.Mix(Tone(Saw, 0.25, {330, 620}, 0.16, {0.02, 0.06}, {23, 0.04}).BandPass(950, 3), 0.33);
        s.Mix(Pluck(Sine, 0.15, {420, 1250}, 0.5, 0.04), 0.55);
        s.Mix(Noise(0.05, 3712, 0.5).HighPass(1500).Fade(0.001, 0.04), 0.55);
        for (auto [hz, t] : Rows<2>{{523.3, 0.56}, {622.3, 0.6}, {784, 0.64}, {1046.5, 0.68}, {1244.5, 0.72}, {1568, 0.76}})
            s.Mix(Pluck(Sine, 0.6, hz, 0.14, 0.22, 0.35), t);
        s.Mix(Tone(Sine, 0.65, {620, 880}, 0.12, {0.12, 0.3}, {6, 0.03}), 0.85);
        return s.Normalize(0.7).Echo(0.17, 0.3, 0.28, 0.3);
    }},
    {"parasite.found", [] {
        auto s = Silence(0.75);
        s.Mix(Noise(0.22, 3721, 0.45).BandPass(850, 1.8).Tremolo(21, 0.8).Fade(0.01, 0.12));
        // The three parts follow one another without overlapping: rustle until 0.22, squeak from
        // 0.24 to 0.41, pop at 0.46.
        s.Mix(Tone(Triangle, 0.17, {1250, 1750}, 0.2, {0.01, 0.07}, {13, 0.05}).LowPass(3000), 0.24);
        s.Mix(Pluck(Sine, 0.12, {520, 210}, 0.4, 0.035), 0.46);
        return s.Normalize(0.55);
    }},
    {"hatch.bloom", [] {
        auto s = Silence(1.4);
        for (auto [i, m] : Numbered({67, 69, 72, 74, 76, 79, 81}))
            s.Mix(KotoNote(Note(m), 0.5, 0.18), 0.05 * i);
        Ring(s, 1568, 0.38, 0.4);
        s.Mix(RisingWhoosh(0.5, 3731, {900, 4500}, 0.18), 0, 0.6);
        return s.Normalize(0.55).Echo(0.18, 0.3, 0.3, 0.4);
    }},
    {"hatch.mecha", [] {
        auto s = Silence(1.1);
        s.Mix(Tone(Saw, 0.4, {220, 560}, 0.16, {0.03, 0.08}).LowPass(1600).Tremolo(24, 0.4));
        for (double t : {0.42, 0.55})
            s.Mix(Noise(0.12, SeedAt(3741, 100, t), 0.45)
                      .BandPass(2300, 5)
                      .Mix(Pluck(Triangle, 0.12, 880, 0.3, 0.04, 0.7))
                      .Fade(0.001, 0.09),
                  t);
        s.Mix(Tone(Square, 0.09, 1318.5, 0.08, {0.004, 0.03}), 0.75);
        s.Mix(Tone(Square, 0.12, 987.8, 0.08, {0.004, 0.04}), 0.86);
        return s.LowPass(5000).Normalize(0.55);
    }},
    {"rift.open", [] {
        auto s = Silence(3.4);
        s.Mix(Noise(0.06, 3801, 0.9).BandPass(1900, 1.2).Fade(0.0005, 0.05));
        s.Mix(Pluck(Triangle, 0.3, {140, 80}, 0.5, 0.08));
        s.Mix(RisingWhoosh(0.9, 3802, {400, 4200}, 0.4), 0.02, 0.8);
        // The empty braces hold the place of the pair that other tones pass, such as {5, 0.006},
        // so that 0.008 reaches the last parameter. The two saws are a fifth apart and are mixed
        // before filtering, so they share one set of filters and one tremolo.
        s.Mix(Tone(Saw, 3, 73.4, 0.3, {1, 1.2}, {}, 0.008)
                  .Mix(Tone(Saw, 3, 110, 0.22, {1, 1.2}, {}, 0.008))
                  .LowPass(700, 2)
                  .HighPass(60)
                  .HighPass(60)
                  .Tremolo(5.5, 0.35),
              0.1);
        const Vowels v{{0, 0.7, 420, 850}, {0.55, 1.7, 620, 1100}};
        s.Mix(Voice(1.7, {125, 96}, v, 3803).Mix(Voice(1.7, {128, 94}, v, 3805), 0, 0.5).Tremolo(7, 0.3).Fade(0.3, 0.6),
              0.45, 0.75);
        Dice dice(3807);
        for (int i = 0; i < 10; ++i)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // The sparkles fall by 140 Hz a step, but the random part reaches 160 Hz, so a note
            // can now and then land above the one before. Dividing by 12.0 keeps the fraction from
            // being cut to 0 by integer division, and the last note, i = 9, still has 0.1 * 0.25 =
            // 0.025 of amplitude.
            s.Mix(Pluck(Sine, 0.5, 2600 - 140 * i + 160 * u1, 0.1 * (1 - i / 12.0), 0.14, 0.3), 1.3 + 0.11 * i + 0.04 * u2);
        }
        return s.HighPass(40).Normalize(0.75).Echo(0.3, 0.35, 0.35, 0.8);
    }},
    {"rift.hum", [] {
        // Every frequency and tremolo rate in this recipe completes whole cycles in 1.5 s, and so
        // in any multiple of it, which lets the loop close without a jump. 220 Hz gives 330 cycles
        // and 220.66667 gives 331; the two beat once per 1.5 s, in time with the 0.6666667 tremolo
        // on the noise. A tone at 220.5 would give 330.75 and break the seam.
        auto s =
            Drone(4.5,
                  {{Sine, 220, 0.11}, {Sine, 220.66667, 0.11}, {Triangle, 330, 0.05}, {Sine, 440, 0.03}, {Sine, 110, 0.07}});
        s.Mix(Drone(4.5, {{Sine, 880, 0.018}, {Sine, 1320, 0.01}}).Tremolo(2, 0.6));
        s.Mix(Noise(4.5, 3811, 0.12).BandPass(600, 1.4).Tremolo(0.6666667, 0.7));
        return s.Normalize(0.42).MakeLoop(1.5);
    }},
    {"overlord.rise", [] {
        auto s = Silence(3.6);
        // The narrow filters leave noise at a level that is hard to predict, so the rumble gets
        // its own Normalize to fix its balance before it joins the mix.
        s.Mix(Noise(2.2, 3821, 0.6).BandPass(170, 0.8).HighPass(60).HighPass(60).Fade(1.2, 0.8).Normalize(0.35));
        Dice dice(3822);
        // The loop counter doubles as the noise seed: 3823 to 3832 inclusive makes ten rocks with
        // ten different noises. Extending it to 3835 would reuse the seed of the first voice.
        for (int seed = 3823; seed <= 3832; ++seed)
        {
            const auto [u1, u2, u3, u4] = dice.Roll<4>();
            const double t = 0.15 + 1.5 * u1, hz = 300 + 500 * u4;
            // The shortest burst is 0.04 s, when u2 is 0, and the fades take 0.036 s in all, so
            // they fit at any roll.
            s.Mix(Noise(0.04 + 0.05 * u2, seed, 0.7).BandPass(800 + 1100 * u3, 1.3).Fade(0.001, 0.035), t, 0.45);
            s.Mix(Pluck(Triangle, 0.08, {hz, 0.7 * hz}, 0.2, 0.025), t + 0.02);
        }
        const Vowels v{{0, 0.6, 480, 950}, {0.5, 1.8, 700, 1250}};
        // Two voices slightly out of tune carry the sound, and a third at exactly twice the pitch
        // (208 to 164 over 104 to 82) adds an edge at a quarter gain. Keep that ratio when
        // changing the first voice.
        Sound voice = Voice(1.8, {104, 82}, v, 3835)
                          .Mix(Voice(1.8, {107, 80}, v, 3837), 0, 0.55)
                          .Mix(Voice(1.8, {208, 164}, v, 3839), 0, 0.25)
                          .Tremolo(9, 0.25)
                          .Fade(0.15, 0.6);
        // Mixed in after the voice's own tremolo, so the breath keeps its separate 18 Hz flutter,
        // twice the voice's 9.
        voice.Mix(Noise(1.6, 3840, 0.3).BandPass(1250, 1.2).Tremolo(18, 0.6).Fade(0.2, 0.6), 0.05, 0.5);
        s.Mix(voice, 1.35);
        return s.HighPass(40).Normalize(0.85).Echo(0.32, 0.35, 0.35, 0.8);
    }},
    {"overlord.roar", [] {
        auto s = Silence(2.4);
        // The indrawn breath rises from 92 to 124 Hz, and the roar starts at 124 from 0.3,
        // overlapping its last 0.1 s, so the pitch carries over. Change both numbers together.
        s.Mix(Voice(0.4, {92, 124}, {{0, 0.4, 450, 900}}, 3851).Fade(0.05, 0.12), 0, 0.8);
        const Vowels v{{0, 0.3, 600, 1150}, {0.25, 1.4, 740, 1300}};
        Sound roar = Voice(1.4, {124, 88}, v, 3853)
                         .Mix(Voice(1.4, {127, 86}, v, 3855), 0, 0.5)
                         .Mix(Voice(1.4, {248, 176}, v, 3857), 0, 0.22)
                         .Tremolo(10, 0.25)
                         .Fade(0.04, 0.5);
        roar.Mix(Noise(1.2, 3858, 0.3).BandPass(1300, 1.2).Tremolo(20, 0.6).Fade(0.05, 0.5), 0.02, 0.5);
        s.Mix(roar, 0.3);
        return s.HighPass(40).Normalize(0.85).Echo(0.3, 0.35, 0.35, 0.7);
    }},
    {"overlord.voice", [] {
        auto s = Silence(1.5);
        const Vowels v{{0, 0.75, 330, 760}};
        s.Mix(Voice(0.75, {94, 84}, v, 3861).Mix(Voice(0.75, {96, 83}, v, 3863), 0, 0.5).Tremolo(12, 0.45).Fade(0.08, 0.2));
        // The first utterance ends at 0.75, so this shorter, higher one at 0.82 is heard as a
        // separate syllable.
        s.Mix(Voice(0.3, {132, 108}, {{0, 0.3, 720, 1250}}, 3865).Fade(0.01, 0.15), 0.82, 0.9);
        s.Mix(Noise(0.3, 3866, 0.3).BandPass(1300, 1).Fade(0.01, 0.22), 0.83, 0.5);
        return s.HighPass(50).Normalize(0.75).Echo(0.28, 0.3, 0.3, 0.6);
    }},
    {"rift.windup", [] {
        auto s = Silence(1);
        s.Mix(Tone(Saw, 0.9, {85, 150}, 0.3, {0.25, 0.15}, {}, 0.01).LowPass(800, 2).HighPass(55));
        // Starting at 0.05 and lasting 0.85, the whoosh ends at 0.9 together with the saw. The
        // closing fade takes the last 0.18 s of the buffer and so begins before either stops.
        s.Mix(RisingWhoosh(0.85, 3871, {250, 1600}, 0.4), 0.05, 0.8);
        return s.Fade(0.05, 0.18).Normalize(0.6);
    }},
    {"rift.slam", [] {
        auto s = Silence(1);
        s.Mix(Pluck(Sine, 0.7, {92, 48}, 0.9, 0.16));
        s.Mix(Pluck(Triangle, 0.3, {185, 105}, 0.4, 0.06));
        s.Mix(Noise(0.16, 3881, 0.6).LowPass(1100, 2).Fade(0.001, 0.14), 0, 1.3);
        s.Mix(Noise(0.07, 3882, 0.9).BandPass(1500, 1.2).Fade(0.001, 0.06), 0, 1.2);
        s.Mix(Noise(0.45, 3883, 0.4).BandPass(560, 0.8).Fade(0.01, 0.4), 0.02, 0.8);
        s.Mix(Noise(0.4, 3884, 0.4).BandPass(2200, 1.4).Tremolo(33, 0.8).Fade(0.005, 0.3), 0.03);
        // The cutoff of 40 Hz sits below the 48 Hz where the sine drop ends, so the weight of the
        // blow is kept.
        return s.HighPass(40).Normalize(0.88);
    }},
    {"rift.sweep", [] {
        auto s = Silence(1.2);
        s.Mix(RisingWhoosh(0.45, 3891, {300, 1900}, 0.5));
        // Despite the function's name, a falling pair makes this sweep go down. It begins at 1900,
        // where the first one ends, and overlaps it by 0.05 s, so the two join into one swing with
        // the thud at 0.42 inside the join.
        s.Mix(RisingWhoosh(0.55, 3892, {1900, 380}, 0.5), 0.4);
        s.Mix(Pluck(Sine, 0.5, {110, 62}, 0.75, 0.12), 0.42);
        s.Mix(Pluck(Triangle, 0.2, {220, 130}, 0.3, 0.05), 0.42);
        s.Mix(Noise(0.5, 3893, 0.35).LowPass(1000, 2).Fade(0.01, 0.45), 0.43, 0.8);
        return s.HighPass(40).Normalize(0.82);
    }},
    {"rift.stun", [] {
        auto s = Silence(1.7);
        s.Mix(Pluck(Triangle, 0.25, {250, 110}, 0.7, 0.07));
        s.Mix(Noise(0.05, 3901, 0.5).LowPass(1300, 2).Fade(0.001, 0.04));
        s.Mix(Tone(Sine, 0.45, {300, 640}, 0.3, {0.005, 0.15}, {11, 0.07}), 0.07);
        // Chirps come every 0.22 s but last only 0.11, leaving equal gaps. Their pitches alternate
        // low and high, and each bends up by a fifth of its value, such as 2600 to 3120.
        for (auto [t, hz] : Rows<2>{{0.5, 2600}, {0.72, 3000}, {0.94, 2700}, {1.16, 3100}, {1.38, 2800}})
            s.Mix(Tone(Sine, 0.11, {hz, 1.2 * hz}, 0.18, {0.01, 0.05}), t);
        return s.Normalize(0.7);
    }},
    {"rift.crystal", [] {
        auto s = Silence(1.5);
        s.Mix(Noise(0.05, 3911, 1).BandPass(3200, 1).Fade(0.0005, 0.04));
        Ring(s, 1318.5, 0, 0.7);
        Dice dice(3912);
        for (int n = 0; n < 14; ++n)
        {
            const auto [u1, u2, u3, u4] = dice.Roll<4>();
            const double t = 0.02 + 0.45 * u1;
            // Pitch, loudness and decay each get their own roll, so the 14 splinters differ in all
            // three: 1800 to 4400 Hz, 0.1 to 0.18 and 0.05 to 0.11.
            s.Mix(Pluck(Sine, 0.25, 1800 + 2600 * u2, 0.1 + 0.08 * u3, 0.05 + 0.06 * u4), t);
        }
        s.Mix(Tone(Sine, 0.6, {240, 120}, 0.3, {0.02, 0.4}), 0.04);
        return s.Normalize(0.75).Echo(0.2, 0.3, 0.3, 0.4);
    }},
    {"rift.limb", [] {
        auto s = Silence(2);
        s.Mix(Noise(0.09, 3921, 0.9).BandPass(850, 1.2).Fade(0.001, 0.08));
        s.Mix(Pluck(Triangle, 0.25, {150, 80}, 0.5, 0.07));
        s.Mix(Noise(0.35, 3922, 0.4).BandPass(650, 1.5).Tremolo(30, 0.6).Fade(0.02, 0.2), 0.03, 0.6);
        for (int i = 0; i < 6; ++i)
            s.Mix(Pluck(Sine, 0.12, 2400 + 310 * i, 0.08, 0.03), 0.02 + 0.035 * i);
        s.Mix(Voice(0.45, {150, 118}, {{0, 0.45, 560, 1050}}, 3923).Fade(0.02, 0.2), 0.12, 0.6);
        // The fall: a downward whoosh from 0.42 to 1.02, then a short gap before the landing. The
        // landing layers share the start 1.1, with debris at 1.12, and have to move as one.
        s.Mix(RisingWhoosh(0.6, 3925, {1300, 300}, 0.35), 0.42);
        s.Mix(Pluck(Sine, 0.5, {84, 46}, 0.85, 0.12), 1.1);
        s.Mix(Pluck(Triangle, 0.2, {170, 100}, 0.3, 0.05), 1.1);
        s.Mix(Noise(0.4, 3926, 0.4).LowPass(900, 2).Fade(0.003, 0.35), 1.1, 0.9);
        s.Mix(Noise(0.3, 3927, 0.25).BandPass(2000, 1.4).Tremolo(31, 0.8).Fade(0.005, 0.25), 1.12);
        return s.HighPass(40).Normalize(0.85);
    }},
    {"rift.won", [] {
        auto s = Silence(3.6);
        s.Mix(Noise(0.12, 3931, 0.8).BandPass(2400, 0.8).Fade(0.0005, 0.1));
        s.Mix(Pluck(Sine, 0.4, {130, 70}, 0.6, 0.1));
        s.Mix(RisingWhoosh(0.6, 3932, {400, 3200}, 0.4), 0, 0.7);
        Dice dice(3933);
        for (int n = 0; n < 12; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Pluck(Sine, 0.4, 1800 + 2400 * u1, 0.08, 0.1, 0.3), 0.05 + 0.6 * u2);
        }
        // The brass notes start at 0.45, 0.58, 0.71 and 0.84. The chord and bass at 0.97 are the
        // next 0.13 s step, so a new tempo means recomputing 0.97 as well.
        for (auto [i, m] : Numbered({60, 64, 67, 72}))
            s.Mix(Brass(0.16, Note(m), 0.16), 0.45 + 0.13 * i);
        for (int m : {72, 76, 79})
            s.Mix(Brass(1.3, Note(m), 0.13), 0.97);
        s.Mix(Tone(Triangle, 1.4, Note(48), 0.22, {0.02, 0.6}), 0.97);
        Ring(s, 1046.5, 1, 0.5);
        Ring(s, 1568, 1.15, 0.5);
        Ring(s, 2093, 1.3, 0.5);
        // The downward whoosh lasts from 2.45 to 2.9 and the pop starts exactly as it ends.
        s.Mix(RisingWhoosh(0.45, 3934, {3000, 300}, 0.3), 2.45);
        s.Mix(Pluck(Sine, 0.2, {520, 1300}, 0.4, 0.05), 2.9);
        return s.LowPass(6000).Normalize(0.78).Echo(0.22, 0.3, 0.32, 0.5);
    }},
    {"rift.failed", [] {
        auto s = Silence(3);
        const Vowels v{{0, 0.7, 600, 1100}, {0.6, 1.5, 380, 800}};
        s.Mix(Voice(1.5, {112, 66}, v, 3941).Mix(Voice(1.5, {114, 64}, v, 3943), 0, 0.5).Fade(0.1, 0.6), 0, 0.8);
        s.Mix(Noise(1.8, 3944, 0.5).BandPass(160, 0.8).HighPass(60).HighPass(60).Fade(0.3, 1).Normalize(0.3), 0.1);
        s.Mix(RisingWhoosh(0.5, 3945, {2400, 300}, 0.35), 1.5);
        // The whoosh above ends at 2, where this slide begins. It lasts 0.32 s, so the second
        // slide at 2.33 follows almost at once and finishes at 2.93, inside the 3 s buffer.
        s.Mix(Tone(Triangle, 0.32, {Note(55), Note(54)}, 0.3, {0.02, 0.1}), 2);
        s.Mix(Tone(Triangle, 0.6, {Note(52), Note(47)}, 0.3, {0.02, 0.35}, {5, 0.012}), 2.33);
        return s.HighPass(40).LowPass(3000).Normalize(0.68);
    }},
    {"sling.twang", [] {
        auto s = Silence(0.3);
        s.Mix(Pluck(Triangle, 0.22, {440, 250}, 0.6, 0.06));
        s.Mix(Tone(Sine, 0.09, {760, 420}, 0.3, {0.003, 0.05}));
        s.Mix(Noise(0.1, 3951, 0.4).BandPass(2100, 1.5).Fade(0.01, 0.08), 0.03, 0.7);
        return s.Normalize(0.55);
    }},
    {"sling.splat", [] {
        auto s = Silence(0.45);
        s.Mix(Noise(0.12, 3961, 0.6).LowPass(1600, 2).Fade(0.001, 0.1));
        s.Mix(Pluck(Sine, 0.14, {300, 140}, 0.45, 0.04));
        s.Mix(Noise(0.22, 3962, 0.3).BandPass(700, 1.6).Tremolo(24, 0.7).Fade(0.01, 0.15), 0.08);
        return s.Normalize(0.55);
    }},
    {"sling.hit", [] {
        auto s = Silence(0.5);
        s.Mix(Noise(0.11, 3971, 0.7).LowPass(2100, 2).Fade(0.001, 0.09));
        s.Mix(Pluck(Sine, 0.15, {360, 160}, 0.5, 0.045));
        s.Mix(Pluck(Sine, 0.18, 1760, 0.28, 0.05, 0.3), 0.015);
        s.Mix(Noise(0.25, 3972, 0.3).BandPass(800, 1.8).Tremolo(19, 0.7).Fade(0.02, 0.18), 0.1);
        // A small upward blip at 0.32, late enough to stand apart from the impact layers at the
        // start.
        s.Mix(Pluck(Sine, 0.08, {900, 1600}, 0.15, 0.02), 0.32);
        return s.Normalize(0.62);
    }},
};

// Nothing reads Joined; it exists so that its initializer makes the Register call during static
// initialization, without any function here having to be called.
const bool Joined = Register(Recipes, 31);

}

}
