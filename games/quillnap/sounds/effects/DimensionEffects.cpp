/*
 * Builds sound effects from waves, noise and voices instead of recordings. A table pairs ids with
 * small functions; most start from silence of the full length, mix layers in at given seconds, and
 * finish with filters, fades, a peak level and perhaps an echo or a loop. The functions capture
 * nothing and their seeds are written out, so they don't draw on the shared random source.
 * Registering the table at start-up hands it to the sound bank, and the ids must match those in
 * SoundIds and in the code that plays them.
 */
#include "platform/audio/bank/Notation.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

using namespace Platform;
using namespace SoundBank;

/// Two notes under a faint shimmer.
struct TwinkleNote
{
    double Seconds, Hz, Decay;
};
struct TwinkleShape
{
    double Base;
    TwinkleNote First, Second;
    // SecondAt and ShimmerAt are seconds from the start, and Partial2 is shared by both notes.
    // Base must be long enough for the later of the layers.
    double Partial2, SecondAt, ShimmerAt, Peak, Delay;
};

// The first note starts at 0 and the second at SecondAt, so they overlap if the first is longer
// than that. For egg.boost.ready the second runs from 0.13 to 0.93 s, inside the base of 1 s. Peak
// is set before the echo is added.
Sound Twinkle(const TwinkleShape& shape)
{
    Sound s = Silence(shape.Base);
    s.Mix(Pluck(Sine, shape.First.Seconds, shape.First.Hz, 0.2, shape.First.Decay, shape.Partial2));
    s.Mix(Pluck(Sine, shape.Second.Seconds, shape.Second.Hz, 0.18, shape.Second.Decay, shape.Partial2), shape.SecondAt);
    s.Mix(Tone(Sine, 0.5, 3136, 0.02, {0.1, 0.3}).Tremolo(12, 0.8), shape.ShimmerAt);
    return s.Normalize(shape.Peak).Echo(shape.Delay, 0.25, 0.25, 0.25);
}

/// Races, portals and what waits behind them, pumpkins, the blood moon, the phantom train, memories.
constexpr Recipe Recipes[] = {
    {"race.call", [] {
        auto s = Silence(2.6);
        // Rows hold note, start and length. The first call climbs to a long 79 that ends at 0.97
        // s; the second takes fewer steps and holds its 79 from 1.33 s.
        for (auto [m, t, len] : Rows<3>{{67, 0, 0.12},
                                        {72, 0.14, 0.12},
                                        {76, 0.28, 0.12},
                                        {79, 0.42, 0.55},
                                        {76, 1.05, 0.12},
                                        {72, 1.19, 0.12},
                                        {79, 1.33, 0.7}})
            s.Mix(Brass(len, Note(m), 0.2), t);
        // Bridges the two calls: it begins at 0.95 s, just before the first long note ends, and
        // leads up to the last note, where the far drum falls.
        RaceRoll(s, 0.95, 0.4, 5351, 0.25);
        s.Mix(FarDrum(130, 5352), 1.33, 0.5);
        return s.Normalize(0.72).Echo(0.18, 0.25, 0.25, 0.4);
    }},
    {"race.join", [] {
        auto s = Silence(1.4);
        s.Mix(Brass(0.14, 587.3, 0.2));
        s.Mix(Brass(0.2, 880, 0.2), 0.15);
        // An octave above the second brass note, and struck 0.15 s after it.
        Ring(s, 1760, 0.3, 0.4);
        return s.Fade(0.001, 0.2).Normalize(0.55);
    }},
    {"race.beep", [] {
        auto s = Silence(0.3);
        // The square gives the beep its edge and the sine an octave higher its clear top. At 0.22
        // s both leave room at the end of the 0.3 s.
        s.Mix(Tone(Square, 0.22, 880, 0.15, {0.005, 0.03}).LowPass(3500));
        s.Mix(Tone(Sine, 0.22, 1760, 0.05, {0.005, 0.03}));
        return s.Normalize(0.42);
    }},
    {"race.go", [] {
        auto s = Silence(1.2);
        // Twice the pitch of race.beep and held for 0.5 s instead of 0.22, so the start can't be
        // taken for one more beep.
        s.Mix(Tone(Square, 0.5, 1760, 0.14, {0.005, 0.1}).LowPass(4000));
        Sound chord = Tone(Saw, 0.6, {233.1, 220}, 0.2, {0.02, 0.15}).Mix(Tone(Saw, 0.6, {349.2, 330}, 0.15, {0.02, 0.15}));
        // The copy is made before the low-pass, so that the band-pass around 1200 Hz works on the
        // full saws and not on what the low-pass leaves. Both saws slide down by about a semitone.
        Sound horn = chord;
        chord.LowPass(1800, 2).Mix(horn.BandPass(1200, 1.5), 0, 1.1);
        s.Mix(chord, 0.05, 0.8);
        s.Mix(RisingWhoosh(0.6, 5361, {400, 2800}, 0.3), 0.3, 0.8);
        return s.Normalize(0.75);
    }},
    {"race.ring", [] {
        auto s = Silence(1.2);
        Ring(s, 1318.5, 0, 0.7);
        s.Mix(Pluck(Sine, 0.3, 2637, 0.1, 0.08), 0.02);
        s.Mix(RisingWhoosh(0.25, 5371, {900, 2600}, 0.2));
        return s.Fade(0.001, 0.3).Normalize(0.6);
    }},
    {"race.nitro", [] {
        auto s = Silence(1.5);
        s.Mix(Noise(0.25, 5381, 0.6).BandPass(700, 0.8).Fade(0.002, 0.22));
        // A thump from 140 down to 80 Hz under the burst gives the kick, while the whoosh and the
        // saw climb from almost the same moment.
        s.Mix(Pluck(Sine, 0.3, {140, 80}, 0.45, 0.07));
        s.Mix(RisingWhoosh(0.9, 5382, {300, 3500}, 0.5), 0.02);
        s.Mix(Tone(Saw, 1, {400, 1200}, 0.08, {0.05, 0.3}).LowPass(2500), 0.05);
        s.Mix(Noise(1.2, 5383, 0.25).BandPass(1500, 0.7).Fade(0.1, 0.6), 0.2, 0.6);
        return s.HighPass(60).Normalize(0.78);
    }},
    {"race.finish", [] {
        auto s = Silence(3);
        RaceRoll(s, 0, 0.45, 5392, 0.18);
        // The run starts at 0.05, 0.17, 0.29 and 0.41 s and leads into the chord at 0.55 s, where
        // the bass and the drum join. Moving the chord means moving all three.
        for (auto [i, m] : Numbered({67, 72, 76, 79}))
            s.Mix(Brass(0.16, Note(m), 0.16), 0.05 + 0.12 * i);
        for (int m : {72, 76, 79, 84})
            s.Mix(Brass(1.3, Note(m), 0.12), 0.55);
        s.Mix(Tone(Triangle, 1.4, Note(48), 0.22, {0.02, 0.6}), 0.55);
        s.Mix(FarDrum(130, 5391), 0.55, 0.6);
        for (auto [hz, t] : Rows<2>{{1568, 0.6}, {2093, 0.75}, {2637, 0.9}})
            Ring(s, hz, t, 0.45);
        Dice dice(5393);
        for (int n = 0; n < 9; ++n)
        {
            // Two rolls for each spark: the first sets the pitch, the second the start. Rolls of
            // 0.5 and 0.5 give 2300 Hz gliding to 3450 Hz at 1.1 s.
            const auto [u1, u2] = dice.Roll<2>();
            const double f = 1600 + 1400 * u1;
            s.Mix(Pluck(Sine, 0.08, {f, 1.5 * f}, 0.12, 0.02), 0.6 + u2);
        }
        return s.LowPass(6000).Fade(0.001, 0.3).Normalize(0.78).Echo(0.2, 0.28, 0.3, 0.5);
    }},
    {"race.out", [] {
        auto s = Silence(0.95);
        s.Mix(Tone(Sine, 0.55, {1200, 420}, 0.18, {0.02, 0.2}, {8, 0.02}));
        // Comes in as the falling sine ends at 0.55 s and sinks once more, from note 55 to 52.
        s.Mix(Tone(Triangle, 0.32, {Note(55), Note(52)}, 0.25, {0.02, 0.15}), 0.55);
        return s.LowPass(2500).Normalize(0.5);
    }},
    {"brook.flow", [] {
        auto s = Silence(4.5);
        Trickle(s, 4.5, 5401, 0.05);
        // The tremolo rates suit the loop: 4.5 s less the 1.5 s given to MakeLoop is 3 s, in which
        // 2/3 a second makes two whole swings and 4/3 makes four. Another rate could jump at the
        // seam.
        s.Mix(Noise(4.5, 5402, 0.14).BandPass(620, 0.9).Tremolo(2 / 3.0, 0.5));
        s.Mix(Noise(4.5, 5403, 0.05).BandPass(2600, 1).Tremolo(4 / 3.0, 0.6, 0.7));
        return s.Normalize(0.4).MakeLoop(1.5);
    }},
    {"portal.whoosh", [] {
        auto s = Silence(1.8);
        // Despite the helper's name this sweep falls, from 2800 to 380 Hz, and the tone below it
        // drops an octave. The way home turns both round and climbs.
        s.Mix(RisingWhoosh(0.7, 5701, {2800, 380}, 0.45));
        s.Mix(Tone(Triangle, 0.9, {196, 98}, 0.35, {0.08, 0.5}, {7, 0.03}).LowPass(900), 0.15);
        // Two sines a semitone apart rub against each other and sound uneasy; portal.whoosh.home
        // uses a major third in the same place.
        s.Mix(Tone(Sine, 1.1, 1318.5, 0.06, {0.2, 0.6}).Mix(Tone(Sine, 1.1, 1396.9, 0.05, {0.2, 0.6})).Tremolo(7, 0.6), 0.1);
        Ring(s, 622.3, 0.75, 0.35);
        return s.HighPass(60).Fade(0.002, 0.3).Normalize(0.7).Echo(0.22, 0.3, 0.3, 0.5);
    }},
    {"portal.whoosh.home", [] {
        auto s = Silence(1.7);
        s.Mix(RisingWhoosh(0.7, 5711, {380, 3200}, 0.45));
        s.Mix(Tone(Triangle, 0.6, {392, 784}, 0.2, {0.05, 0.3}, {6, 0.02}).LowPass(2200), 0.1);
        s.Mix(Tone(Sine, 1, 2093, 0.05, {0.2, 0.5}).Mix(Tone(Sine, 1, 2637, 0.04, {0.2, 0.5})).Tremolo(9, 0.6), 0.3);
        for (auto [hz, t] : Rows<2>{{1046.5, 0.6}, {1318.5, 0.7}, {1568, 0.8}})
            Ring(s, hz, t, 0.35);
        return s.Fade(0.002, 0.3).Normalize(0.68).Echo(0.2, 0.3, 0.3, 0.4);
    }},
    {"portal.hum", [] {
        auto s = Silence(4.5);
        // 440 and 442 Hz together swell twice a second. As in brook.flow, the tremolos make whole
        // swings in 3 s: two here and one in the noise below.
        s.Mix(
            Tone(Sine, 4.5, 440, 0.12).Mix(Tone(Sine, 4.5, 442, 0.1)).Mix(Tone(Sine, 4.5, 660, 0.05)).Tremolo(2 / 3.0, 0.4));
        s.Mix(Noise(4.5, 5721, 0.12).BandPass(1100, 1.2).Tremolo(1 / 3.0, 0.7));
        return s.Normalize(0.4).MakeLoop(1.5);
    }},
    {"guardian.alert.bonehound", [] {
        auto s = Silence(1.65);
        Dice dice(5731);
        for (int i = 0; i < 14; ++i)
        {
            // Rattling bones, 0.03 s apart. The random shift is scaled by only half that spacing,
            // which makes the rattle uneven without breaking it up. A roll of 0.5 gives 1350 Hz.
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Pluck(Triangle, 0.04, 900 + 900 * u1, 0.3, 0.01, 0.4), 0.03 * i + 0.015 * u2, 0.6);
        }
        // Two barks, at 0.45 and 0.69 s. The second is 20 Hz lower and has a gain of 0.8.
        for (auto [i, gain] : Numbered({1, 0.8}))
            s.Mix(Voice(0.17, {300 - 20 * i, 220 - 20 * i}, {{0, 0.17, 620, 1150}}, 5733 + 2 * i, 0).Fade(0.006, 0.07),
                  0.45 + 0.24 * i, gain);
        s.Mix(Voice(0.6, {380, 520}, {{0, 0.6, 520, 1000}}, 5737).Tremolo(7, 0.25).Fade(0.05, 0.25), 0.98, 0.7);
        // A filtered copy is laid over the whole sound, so rattle and voice seem to come out of
        // the same hollow chest. It has to be taken after the last layer.
        Sound ribs = s;
        s.Mix(ribs.BandPass(700, 3), 0, 0.5);
        return s.HighPass(120).Normalize(0.8);
    }},
    {"guardian.idle.bonehound", [] {
        auto s = Silence(1.1);
        // Three sniffs with a seed each, so that they aren't the same noise repeated. The clicks
        // start at 0.4 s, when the sniffs are over, and a single bark closes at 0.85 s.
        for (int i = 0; i < 3; ++i)
            s.Mix(Noise(0.07, 5741 + i, 0.3).BandPass(2400, 1.5).Fade(0.01, 0.05), 0.11 * i, 0.7);
        Dice dice(5744);
        for (int i = 0; i < 6; ++i)
            s.Mix(Pluck(Triangle, 0.04, 1000 + 700 * dice.Roll(), 0.25, 0.01, 0.4), 0.4 + 0.07 * i, 0.6);
        s.Mix(Voice(0.15, {280, 230}, {{0, 0.15, 600, 1100}}, 5745, 0).Fade(0.006, 0.07), 0.85, 0.8);
        return s.HighPass(120).Normalize(0.58);
    }},
    {"guardian.alert.boglurker", [] {
        auto s = Silence(1.8);
        Dice dice(5751);
        for (int i = 0; i < 10; ++i)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // The bubbles climb with i: for rolls of 0.5 the first starts at 160 Hz and the last
            // at 385 Hz, and each glides up to 2.4 times its pitch.
            const double f = 140 + 25 * i + 40 * u1;
            s.Mix(Tone(Sine, 0.1, {f, 2.4 * f}, 0.35, {0.004, 0.05}), 0.045 * i + 0.02 * u2);
        }
        s.Mix(Noise(0.8, 5752, 0.3).BandPass(1500, 0.9).Tremolo(11, 0.5).Fade(0.1, 0.4), 0.3, 0.5);
        // Two vowels that overlap from 0.25 to 0.3 s, so the mouth seems to open rather than to
        // switch.
        s.Mix(Voice(0.8, {120, 150}, {{0, 0.3, 480, 950}, {0.25, 0.8, 620, 1100}}, 5753).Tremolo(24, 0.6).Fade(0.08, 0.3),
              0.62);
        return s.HighPass(70).Normalize(0.8);
    }},
    {"guardian.idle.boglurker", [] {
        auto s = Silence(1.2);
        Dice dice(5761);
        for (int i = 0; i < 5; ++i)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // Without the climb of the alert: the pitch depends on the roll alone, 260 Hz for 0.5.
            // The bubbles are also spaced more widely, 0.12 s instead of 0.045.
            const double f = 180 + 160 * u1;
            s.Mix(Tone(Sine, 0.09, {f, 2.3 * f}, 0.3, {0.004, 0.045}), 0.12 * i + 0.05 * u2);
        }
        s.Mix(Tone(Square, 0.35, {130, 112}, 0.2, {0.02, 0.12}).LowPass(1000).Tremolo(22, 0.85), 0.7);
        return s.HighPass(70).Normalize(0.58);
    }},
    {"guardian.alert.butler", [] {
        auto s = Silence(1.6);
        // Two syllables close together, the second longer and falling. The two bell strokes follow
        // once the voice has ended at 0.43 s.
        s.Mix(Voice(0.12, {200, 220}, {{0, 0.12, 700, 1200}}, 5771).Fade(0.01, 0.04), 0, 0.8);
        s.Mix(Voice(0.3, {240, 190}, {{0, 0.3, 460, 1700}}, 5773).Fade(0.01, 0.12), 0.13);
        Ring(s, 2349.3, 0.5, 0.6);
        Ring(s, 2349.3, 0.66, 0.55);
        s.Mix(Tone(Sine, 0.7, {520, 390}, 0.2, {0.1, 0.3}, {6, 0.02}).Mix(Tone(Sine, 0.7, {1040, 780}, 0.04, {0.1, 0.3})),
              0.85);
        s.Mix(RisingWhoosh(0.5, 5775, {600, 2400}, 0.15), 0.85, 0.6);
        return s.HighPass(120).Normalize(0.78).Echo(0.18, 0.25, 0.3, 0.4);
    }},
    {"guardian.idle.butler", [] {
        auto s = Silence(1.3);
        // A short hummed tune. Each note sags by one percent, and its start goes into the seed so
        // that the notes don't share their breath noise. The last note runs on to 1.08 s, under
        // the first clink at 1 s.
        for (auto [hz, t, len] : Rows<3>{{392, 0, 0.22}, {440, 0.24, 0.22}, {392, 0.48, 0.22}, {349.2, 0.72, 0.36}})
            s.Mix(Voice(len, {hz, 0.99 * hz}, {{0, len, 300, 1000}}, SeedAt(5781, 100, t)).Fade(0.03, 0.08), t, 0.6);
        s.Mix(Pluck(Sine, 0.3, 3136, 0.1, 0.06, 0.3), 1);
        s.Mix(Pluck(Sine, 0.25, 2637, 0.08, 0.05), 1.08);
        return s.HighPass(120).Normalize(0.55).Echo(0.16, 0.25, 0.3, 0.3);
    }},
    {"head.giggle", [] {
        auto s = Silence(0.75);
        for (auto [i, len] : Numbered({0.09, 0.09, 0.14}))
        {
            // Pitches of 520, 475 and 430 Hz, each falling by 12 percent, with gains of 0.9, 0.78
            // and 0.66: the giggle runs down and the last laugh is the longest.
            const double f = 520 - 45 * i;
            s.Mix(Voice(len, {f, 0.88 * f}, {{0, len, 330, 2300}}, 5791 + 2 * i).Fade(0.008, 0.04), 0.13 * i,
                  0.9 - 0.12 * i);
        }
        Sound hollow = s;
        s.Mix(hollow.BandPass(900, 2), 0, 0.8);
        return s.HighPass(180).Normalize(0.55).Echo(0.05, 0.25, 0.3, 0.15);
    }},
    {"head.windup", [] {
        auto s = Silence(0.56);
        for (int i = 0; i < 3; ++i)
        {
            // Rises where the giggle falls: 480, 550 and 620 Hz, louder each time, and then a
            // longer call from 700 to 980 Hz at 0.3 s.
            const double f = 480 + 70 * i;
            s.Mix(Voice(0.08, {f, 1.05 * f}, {{0, 0.08, 420, 2100}}, 5801 + 2 * i).Fade(0.006, 0.03), 0.1 * i,
                  0.7 + 0.1 * i);
        }
        s.Mix(Voice(0.2, {700, 980}, {{0, 0.2, 360, 2600}}, 5807).Fade(0.01, 0.06), 0.3);
        s.Mix(Noise(0.3, 5808, 0.3).BandPass(800, 0.9).Fade(0.12, 0.12), 0.2, 0.6);
        return s.HighPass(150).Normalize(0.62);
    }},
    {"head.lunge", [] {
        auto s = Silence(0.95);
        s.Mix(RisingWhoosh(0.35, 5811, {500, 1900}, 0.35));
        // The blow lands at 0.35 s, exactly when the whoosh ends. The noise at the same moment is
        // its impact, and the wobbling tone follows 0.05 s later.
        s.Mix(Pluck(Triangle, 0.3, {190, 120}, 0.75, 0.07, 0.4), 0.35);
        s.Mix(Noise(0.05, 5812, 0.6).BandPass(900, 1.4).Fade(0.001, 0.04), 0.35);
        s.Mix(Tone(Sine, 0.35, {260, 520}, 0.28, {0.005, 0.15}, {12, 0.06}), 0.4);
        s.Mix(Noise(0.25, 5813, 0.3).LowPass(1200, 2).Fade(0.005, 0.2), 0.35, 0.5);
        return s.HighPass(60).Normalize(0.72);
    }},
    {"head.down", [] {
        auto s = Silence(1.5);
        s.Mix(Pluck(Triangle, 0.3, {210, 130}, 0.7, 0.07, 0.4));
        s.Mix(Noise(0.05, 5821, 0.6).BandPass(1000, 1.4).Fade(0.001, 0.04));
        s.Mix(Tone(Sine, 0.3, {300, 220}, 0.22, {0.01, 0.12}, {9, 0.05}), 0.08);
        s.Mix(Noise(0.22, 5822, 0.3).BandPass(2200, 1).Fade(0.01, 0.18), 0.3, 0.6);
        s.Mix(Voice(0.32, {520, 330}, {{0, 0.32, 380, 900}}, 5823).Fade(0.03, 0.12), 0.42, 0.45);
        Dice dice(5824);
        for (int i = 0; i < 9; ++i)
        {
            // Sparks 0.05 s apart from 0.75 s on, after the sighing voice has ended at 0.74 s.
            const auto [u1, u2] = dice.Roll<2>();
            const double f = 1800 + 1600 * u1;
            s.Mix(Pluck(Sine, 0.1, {f, 1.3 * f}, 0.1, 0.025), 0.75 + 0.05 * i + 0.03 * u2);
        }
        return s.HighPass(60).Normalize(0.68);
    }},
    {"head.rise", [] {
        auto s = Silence(0.7);
        s.Mix(Noise(0.3, 5831, 0.45).BandPass(600, 0.9).Fade(0.03, 0.22));
        s.Mix(Pluck(Sine, 0.2, {160, 220}, 0.35, 0.06), 0.02);
        s.Mix(Voice(0.14, {560, 640}, {{0, 0.14, 320, 2300}}, 5832).Fade(0.01, 0.05), 0.3, 0.6);
        s.Mix(Pluck(Sine, 0.25, 2093, 0.08, 0.06), 0.32);
        return s.HighPass(60).Normalize(0.5);
    }},
    {"candy.get", [] {
        auto s = Silence(0.8);
        Dice dice(5841);
        for (int i = 0; i < 8; ++i)
        {
            // The seed is drawn before the two rolls. Changing the order would hand other numbers
            // to every crackle and so change the sound.
            const int seed = dice.Seed();
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Noise(0.012, seed, 0.4).BandPass(3000 + 2500 * u1, 2).Fade(0.0005, 0.01), 0.025 * i + 0.015 * u2);
        }
        for (auto [hz, t] : Rows<2>{{1568, 0.12}, {1975.5, 0.2}, {2349.3, 0.28}})
            s.Mix(Pluck(Sine, 0.4, hz, 0.25, 0.1, 0.35), t);
        return s.Normalize(0.6).Echo(0.12, 0.25, 0.25, 0.2);
    }},
    {"pumpkins.start", [] {
        auto s = Silence(2.6);
        for (auto [i, m] : Numbered({69, 72, 76, 81, 84, 88}))
            s.Mix(Pluck(Triangle, 0.25, Note(m), 0.22, 0.05, 0.5), 0.07 * i);
        Dice dice(5851);
        for (int i = 0; i < 10; ++i)
        {
            const auto [u1, u2] = dice.Roll<2>();
            const double f = 500 + 500 * u1;
            s.Mix(Tone(Sine, 0.07, {f, 2.2 * f}, 0.15, {0.004, 0.03}), 0.4 + 0.07 * i + 0.03 * u2);
        }
        // The first chord ends at 1.43 s, just before the second. They differ only in the middle
        // note, 60 and then 61, and the second is held for 0.9 s instead of 0.28.
        for (int m : {57, 60, 64})
            s.Mix(Tone(Square, 0.28, Note(m), 0.06, {0.02, 0.05}).LowPass(1800), 1.15);
        for (int m : {57, 61, 64})
            s.Mix(Tone(Square, 0.9, Note(m), 0.06, {0.02, 0.4}).LowPass(1800), 1.45);
        s.Mix(Voice(0.3, {560, 700}, {{0, 0.3, 330, 2300}}, 5852).Tremolo(9, 0.5).Fade(0.02, 0.1), 2, 0.5);
        return s.Normalize(0.68).Echo(0.2, 0.28, 0.3, 0.4);
    }},
    {"pumpkins.end", [] {
        auto s = Silence(1.5);
        // The run of pumpkins.start backwards without its lowest note, and slower: 0.11 s between
        // notes instead of 0.07.
        for (auto [i, m] : Numbered({88, 84, 81, 76, 72}))
            s.Mix(Pluck(Triangle, 0.3, Note(m), 0.18, 0.06, 0.5), 0.11 * i);
        s.Mix(Noise(0.5, 5855, 0.2).BandPass(900, 0.9).Fade(0.1, 0.35), 0.55);
        return s.Normalize(0.5).Echo(0.18, 0.25, 0.25, 0.4);
    }},
    {"pumpkin.pick", [] {
        auto s = Silence(0.65);
        // The band-pass takes away much of the pluck, and the gain of 1.5 lifts what is left.
        s.Mix(Pluck(Triangle, 0.2, {330, 280}, 0.5, 0.05, 0.4).BandPass(650, 1.4), 0, 1.5);
        s.Mix(Tone(Sine, 0.08, {600, 1400}, 0.3, {0.004, 0.04}), 0.08);
        s.Mix(Pluck(Sine, 0.35, 1760, 0.22, 0.09, 0.3), 0.15);
        s.Mix(Pluck(Sine, 0.35, 2349.3, 0.2, 0.09, 0.3), 0.22);
        return s.Normalize(0.58);
    }},
    {"bloodmoon.toll", [] {
        auto s = Silence(4.6);
        // The bell has a sound of its own so that its echo doesn't touch the choir and the wind,
        // which are mixed into s afterwards.
        Sound bell = Silence(4.6);
        for (double t : {0.0, 1.25, 2.5})
            for (auto [len, hz, amp, decay] : Rows<4>{{2.2, 146.8, 0.3, 0.9},
                                                      {1.8, 174.69202, 0.12, 0.7},
                                                      {1.8, 293.6, 0.2, 0.6},
                                                      {1.6, 405.168, 0.18, 0.45},
                                                      {1.1, 616.56, 0.1, 0.25},
                                                      {0.9, 792.72, 0.08, 0.2}})
                bell.Mix(Pluck(Sine, len, hz, amp, decay), t);
        s.Mix(bell.Echo(0.42, 0.35, 0.4, 0));
        for (double hz : {146.8, 174.6, 220.0, 293.7})
            s.Mix(Choir(3.4, hz, 0.05, {1.2, 1.4}, 560), 0.4);
        s.Mix(Breeze(4.4, 5861, 0.15, 200, 1200).Fade(1, 1.2), 0.1);
        return s.HighPass(50).Fade(0.002, 0.6).Normalize(0.72);
    }},
    {"bloodmoon.set", [] {
        auto s = Silence(2);
        Ring(s, 880, 0, 0.35);
        s.Mix(Tone(Sine, 1.2, {1318.5, 988}, 0.06, {0.1, 0.7}), 0.2);
        s.Mix(Noise(1.3, 5865, 0.15).BandPass(900, 0.8).Fade(0.4, 0.8), 0.4);
        return s.Normalize(0.45).Echo(0.3, 0.3, 0.3, 0.5);
    }},
    {"train.whistle", [] {
        auto s = Silence(2.3);
        for (auto [t, len] : Rows<2>{{0, 0.45}, {0.62, 1.3}})
        {
            // Each pipe slides up from 0.94 to 0.985 of its pitch and stays a little flat: 440
            // becomes 413.6 to 433.4 Hz. The release grows with the blast, 0.18 s for the short
            // one and 0.52 s for the long one.
            for (double hz : {440.0, 523.3, 659.3})
                s.Mix(Tone(Triangle, len, {0.94 * hz, 0.985 * hz}, 0.12, {0.06, 0.4 * len}, {5.5, 0.006}), t);
            s.Mix(Noise(len, SeedAt(5871, 10, t), 0.25).BandPass(1600, 1.4).Fade(0.05, 0.45 * len), t, 0.6);
        }
        return s.LowPass(4000).Normalize(0.72).Echo(0.3, 0.3, 0.35, 0.6);
    }},
    {"train.bell", [] {
        auto s = Silence(1.5);
        Ring(s, 1661.2, 0, 0.6);
        Ring(s, 1661.2, 0.32, 0.55);
        return s.Fade(0.001, 0.3).Normalize(0.55).Echo(0.18, 0.25, 0.25, 0.3);
    }},
    {"train.chug", [] {
        auto s = Silence(2);
        for (int i = 0; i < 10; ++i)
            s.Mix(Noise(0.16, 5881 + (i % 8), 0.5).BandPass(1000, 1.1).Fade(0.004, 0.13), 0.2 * i, i % 2 == 0 ? 0.55 : 0.35);
        // The ticks at 1.7 and 1.78 s are those at 0.1 and 0.18 s again, 1.6 s later, for the same
        // seam.
        for (double t : {0.1, 0.18, 0.9, 0.98, 1.7, 1.78})
            s.Mix(Pluck(Triangle, 0.05, {1400, 1100}, 0.25, 0.01), t);
        s.Mix(Noise(2, 5891, 0.12).BandPass(220, 0.8).HighPass(70));
        return s.Normalize(0.5).MakeLoop(0.4);
    }},
    {"train.brakes", [] {
        auto s = Silence(3.6);
        // The two squealing sines keep 30 Hz apart as they rise, and end at 2.1 s together with
        // the stop.
        s.Mix(Tone(Sine, 2, {2350, 2500}, 0.08, {0.3, 0.6}, {7, 0.004}).Mix(Tone(Sine, 2, {2380, 2530}, 0.06, {0.3, 0.6})),
              0.1);
        double t = 0;
        for (int i = 0; i < 5; ++i)
        {
            // The puffs get slower and weaker: they start at 0, 0.22, 0.51, 0.87 and 1.3 s, with
            // gains from 0.5 down to 0.22.
            s.Mix(Noise(0.18, 5895 + i, 0.45).BandPass(950, 1.1).Fade(0.004, 0.15), t, 0.5 - 0.07 * i);
            t += 0.22 + 0.07 * i;
        }
        // The train stops here. BrakeLead in TrainSounds.cpp is the same 2.1 s, so the two must be
        // changed together.
        s.Mix(Pluck(Triangle, 0.3, {180, 140}, 0.6, 0.07), 2.1);
        s.Mix(Noise(0.05, 5901, 0.6).BandPass(1200, 1.5).Fade(0.001, 0.04), 2.1);
        s.Mix(Noise(1.4, 5902, 0.35).HighPass(2500).BandPass(4200, 0.8).Fade(0.05, 1), 2.15, 0.5);
        return s.HighPass(60).Normalize(0.6);
    }},
    {"train.board", [] {
        auto s = Silence(0.95);
        // The creak of the step comes first and a second knock follows at 0.5 s, with the bright
        // pluck almost on top of it.
        s.Mix(Tone(Saw, 0.22, {150, 120}, 0.22, {0.02, 0.1}, {15, 0.04}).BandPass(900, 3));
        s.Mix(Pluck(Triangle, 0.12, {220, 170}, 0.35, 0.03), 0.05);
        s.Mix(Noise(0.3, 5905, 0.25).BandPass(1400, 1.5).Fade(0.05, 0.2), 0.22, 0.6);
        s.Mix(Pluck(Triangle, 0.15, {260, 200}, 0.3, 0.04), 0.5);
        s.Mix(Pluck(Sine, 0.4, 1318.5, 0.15, 0.1, 0.3), 0.55);
        return s.HighPass(60).Normalize(0.55);
    }},
    {"ticket.buy", [] {
        auto s = Silence(0.9);
        for (double t : {0.0, 0.13})
        {
            s.Mix(Noise(0.03, SeedAt(5911, 100, t), 0.6).BandPass(2600, 2).Fade(0.0005, 0.025), t);
            s.Mix(Pluck(Triangle, 0.06, 900, 0.25, 0.015), t);
        }
        Ring(s, 2093, 0.28, 0.5);
        s.Mix(Noise(0.15, 5925, 0.15).BandPass(3500, 1.2).Fade(0.03, 0.1), 0.5);
        return s.Normalize(0.55);
    }},
    {"pumpkin.thud", [] {
        auto s = Silence(1.5);
        s.Mix(Pluck(Sine, 0.6, {92, 66}, 0.4, 0.16));
        s.Mix(Pluck(Triangle, 0.5, {184, 140}, 0.35, 0.12));
        s.Mix(Pluck(Triangle, 0.45, {330, 260}, 0.55, 0.1, 0.35).BandPass(560, 1.2), 0, 2);
        s.Mix(Noise(0.04, 5926, 0.5).BandPass(900, 1.4).Fade(0.001, 0.03));
        // Starts at 0 and bounces about every 0.22 s, weaker each time: roughly 0.64 at 0.11 s and
        // 0.26 at 0.34 s.
        const auto wobble = [](double t) { return exp(-4 * t) * std::abs(sin(14 * t)); };
        s.Mix(Shaped(Tone(Triangle, 1.2, {260, 220}, 0.35, {0.01, 0.4}), wobble).LowPass(1500), 0.05);
        s.Mix(Tone(Saw, 0.3, {240, 200}, 0.18, {0.02, 0.12}, {18, 0.04}).BandPass(1100, 3), 0.25);
        return s.HighPass(50).Normalize(0.75);
    }},
    {"pumpkin.egg", [] {
        auto s = Silence(2.3);
        // Two chords: the second changes the middle note from 58 to 59 and adds 67 on top. The
        // release is 0.4 of the length, so the long chord also fades for longer.
        for (auto [m, t, len] : Rows<3>{{55, 0, 0.3},
                                        {58, 0, 0.3},
                                        {62, 0, 0.3},
                                        {55, 0.34, 1.1},
                                        {59, 0.34, 1.1},
                                        {62, 0.34, 1.1},
                                        {67, 0.34, 1.1}})
            s.Mix(Tone(Square, len, Note(m), 0.055, {0.02, 0.4 * len}, {5, 0.003}, 0.004).LowPass(2000), t);
        Dice dice(5931);
        for (int n = 0; n < 10; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Pluck(Sine, 0.3, 1800 + 2200 * u1, 0.08, 0.07, 0.3), 0.4 + 0.9 * u2);
        }
        s.Mix(Voice(0.35, {600, 760}, {{0, 0.35, 330, 2300}}, 5932).Tremolo(10, 0.5).Fade(0.02, 0.1), 1.5, 0.45);
        return s.Normalize(0.68).Echo(0.2, 0.28, 0.3, 0.4);
    }},
    {"echo.whimper", [] {
        auto s = Silence(1.4);
        // Rows hold start, first pitch, last pitch and length. The second whimper starts lower and
        // lasts longer. The overtone has the same vibrato as the main tone, so the two move as one
        // voice.
        for (auto [t, hz, end, len] : Rows<4>{{0, 1250, 950, 0.42}, {0.55, 1150, 820, 0.55}})
            s.Mix(Tone(Sine, len, {hz, end}, 0.25, {0.05, 0.5 * len}, {6.5, 0.012})
                      .Mix(Tone(Sine, len, {2 * hz, 2 * end}, 0.05, {0.05, 0.5 * len}, {6.5, 0.012}))
                      .Mix(Noise(len, SeedAt(5941, 10, t), 0.08).BandPass(1800, 1).Fade(0.05, 0.5 * len)),
                  t);
        s.Mix(Noise(0.12, 5948, 0.2).BandPass(2600, 1.5).Fade(0.02, 0.08), 1.15, 0.6);
        return s.Normalize(0.42).Echo(0.24, 0.35, 0.4, 0.6);
    }},
    {"echo.howl", [] {
        auto s = Silence(3.2);
        s.Mix(Voice(0.28, {420, 520}, {{0, 0.28, 700, 1200}}, 5951).Fade(0.02, 0.08), 0, 0.7);
        // The vowel closes while the pitch climbs to 820 Hz, with 0.05 s of overlap between its
        // two parts.
        s.Mix(Voice(1.3, {560, 820}, {{0, 0.4, 450, 950}, {0.35, 1.3, 400, 800}}, 5953).Tremolo(5.5, 0.2).Fade(0.08, 0.45),
              0.3);
        for (int i = 0; i < 2; ++i)
            s.Mix(Voice(0.28, {760 - 60 * i, 600 - 50 * i}, {{0, 0.28, 420, 850}}, 5955 + 2 * i).Fade(0.02, 0.12),
                  1.75 + 0.34 * i, 0.6);
        s.Mix(Yip(5959), 2.55, 0.5);
        s.Mix(Yip(5961), 2.78, 0.5);
        // A faint sine from 1640 Hz, an octave above the howl's top, gives it a ghostly edge.
        s.Mix(Tone(Sine, 1.6, {1640, 1700}, 0.025, {0.4, 0.8}, {5, 0.01}), 0.4);
        return s.HighPass(150).Normalize(0.62).Echo(0.28, 0.35, 0.4, 0.8);
    }},
    {"echo.yip", [] {
        auto s = Silence(0.6);
        s.Mix(Yip(5965));
        return s.Normalize(0.5).Echo(0.2, 0.3, 0.35, 0.4);
    }},
    {"memory.twinkle", [] {
        // Falls from 1318.5 to 1046.5 Hz, where egg.boost.ready rises, so the two stay easy to
        // tell apart.
        return Twinkle({.Base = 0.95,
                        .First = {0.6, 1318.5, 0.18},
                        .Second = {0.6, 1046.5, 0.18},
                        .Partial2 = 0.4,
                        .SecondAt = 0.18,
                        .ShimmerAt = 0.1,
                        .Peak = 0.4,
                        .Delay = 0.16});
    }},
    {"memory.found", [] {
        auto s = Silence(2.3);
        for (auto [m, t] : Rows<2>{{76, 0}, {79, 0.2}, {84, 0.4}, {83, 0.6}, {79, 0.8}, {81, 1.05}})
            s.Mix(Pluck(Sine, 0.8, Note(m), 0.18, 0.3, 0.45), t);
        // A soft chord swells under the tune from 0.2 s on, with an attack of half a second so
        // that it doesn't cover the first notes.
        for (double hz : {261.6, 329.6, 392.0})
            s.Mix(Tone(Sine, 1.6, hz, 0.06, {0.5, 0.8}), 0.2);
        return s.Normalize(0.58).Echo(0.2, 0.3, 0.3, 0.5);
    }},
    {"hatch.spectral", [] {
        auto s = Silence(2);
        s.Mix(Tone(Sine, 1.3, {520, 780}, 0.25, {0.2, 0.5}, {6, 0.03})
                  .Mix(Tone(Sine, 1.3, {1040, 1560}, 0.05, {0.2, 0.5}, {6, 0.03})),
              0.1);
        // Takes over at 780 Hz, the pitch that the first glide has just reached, and begins 0.05 s
        // before that glide ends, so the call bends down without a gap.
        s.Mix(Tone(Sine, 0.6, {780, 600}, 0.18, {0.05, 0.4}, {6, 0.03}), 1.35);
        for (auto [hz, t] : Rows<2>{{1318.5, 0.25}, {1661.2, 0.45}, {1975.5, 0.65}})
            s.Mix(Tone(Sine, 0.9, hz, 0.06, {0.15, 0.5}).Tremolo(5, 0.3), t);
        s.Mix(RisingWhoosh(0.8, 5971, {2200, 700}, 0.12), 0, 0.6);
        return s.Normalize(0.58).Echo(0.25, 0.3, 0.35, 0.5);
    }},
    {"hatch.zombified", [] {
        auto s = Silence(2.1);
        s.Mix(Voice(0.75, {180, 130}, {{0, 0.75, 380, 820}}, 5981).Tremolo(6, 0.25).Fade(0.05, 0.25), 0, 0.8);
        for (auto [t, len] : Rows<2>{{0.85, 0.12}, {1.02, 0.08}})
            s.Mix(Noise(len, SeedAt(5982, 100, t), 0.4).BandPass(2500, 2).Tremolo(60, 0.8).Fade(0.005, 0.02), t);
        // Three low notes once the groan and the two crackles are over, the last one higher and
        // longer. It ends at 2.04 s, just inside the 2.1 s.
        for (auto [m, t, len] : Rows<3>{{50, 1.3, 0.15}, {50, 1.48, 0.15}, {53, 1.66, 0.38}})
            s.Mix(Tone(Square, len, Note(m), 0.08, {0.01, 0.08}, {6, 0.02}).LowPass(1600), t);
        return s.HighPass(90).Normalize(0.6);
    }},
    {"egg.boost", [] {
        auto s = Silence(1.05);
        s.Mix(RisingWhoosh(0.45, 6001, {450, 4200}, 0.45));
        s.Mix(Tone(Sine, 0.42, {330, 1320}, 0.15, {0.01, 0.12}), 0.02);
        Dice dice(6011);
        for (int n = 0; n < 7; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            const double f = 2600 + 1800 * u1;
            // Sparks scattered along the whoosh: a second roll of 0.5 puts one at 0.26 s. The
            // closing ring comes at 0.36 s, before the whoosh has run out.
            s.Mix(Pluck(Sine, 0.05, {f, 1.3 * f}, 0.1, 0.012), 0.08 + 0.36 * u2);
        }
        Ring(s, 1568, 0.36, 0.3);
        return s.HighPass(60).Fade(0.002, 0.3).Normalize(0.6);
    }},
    {"egg.boost.ready", [] {
        return Twinkle({.Base = 1,
                        .First = {0.7, 1046.5, 0.22},
                        .Second = {0.8, 1568, 0.28},
                        .Partial2 = 0.35,
                        .SecondAt = 0.13,
                        .ShimmerAt = 0.12,
                        .Peak = 0.42,
                        .Delay = 0.14});
    }},
};

const bool Joined = Register(Recipes, 34);

}

}
