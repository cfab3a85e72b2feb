/*
 * Builds the looping background sound of a place out of synthesized layers. A table maps each id
 * to a peak level and a function that mixes its layers into twelve seconds of silence; ids without
 * such a function are left to PlaceSounds. Ambience finds the entry, lets it fill the bed, then
 * turns the bed into a loop at the wanted level. Seeds are fixed numbers and a Dice hands out its
 * values in sequence, so adding, removing or reordering a draw shifts what the same Dice gives
 * afterwards.
 */
#include <stdexcept>

#include "platform/audio/PlaceSounds.h"
#include "platform/audio/bank/Notation.h"
#include "platform/audio/bank/SoundBank.h"

namespace Zuvo::Platform::SoundBank
{

namespace
{

/// Seconds of a bed before its end is blended into its beginning.
constexpr double Bed = 12;

/// A band of wind that swells and fades, as through a gap.
Sound Breath(int seed, double amp, double hz, double q, double swaysPerSecond, double phase, double peak)
{
    // Normalize comes last, so the level in the mix is set by peak and not by amp. The depth of
    // 0.85 lets the wind sink to 0.15 of its full gain but never to silence.
    return Noise(Bed, seed, amp).BandPass(hz, q).Tremolo(swaysPerSecond, 0.85, phase).Normalize(peak);
}

/// A high tone that beats slowly.
Sound Shimmer(double hz, double amp)
{
    // Two equal tones 4 Hz apart beat four times a second. The slow swing makes two whole cycles
    // in 10.5 s, the length of the finished loop (0.1904762 · 10.5 = 2), so it stands at the same
    // point on both sides of the joint.
    return Tone(Sine, Bed, hz, amp).Mix(Tone(Sine, Bed, hz + 4, amp)).Tremolo(0.1904762, 0.8);
}

/// Struck at these times: frequency, time, gain.
Sound Bells(double seconds, Rows<3> strokes)
{
    // The length is fixed here: a stroke that rings past `seconds` is cut, so leave room after the
    // last one or add an Echo with a tail.
    Sound s = Silence(seconds);
    // Rows begin with the frequency here but with the time in FarDrums. Both are plain numbers, so
    // a mix-up compiles.
    for (auto [hz, t, gain] : strokes)
        Ring(s, hz, t, gain);
    return s;
}

/// Behind the hills: time, frequency.
Sound FarDrums(int seed, Rows<2> strokes)
{
    Sound s = Silence(Bed);
    // The seed is worked out from the stroke's time, so moving a stroke can also change how it
    // sounds.
    for (auto [t, hz] : strokes)
        s.Mix(FarDrum(hz, SeedAt(seed, 10, t)), t);
    // No tail is asked for, as the result already spans the whole bed and Mix would drop what
    // comes after it.
    return s.HighPass(50).LowPass(1500).Echo(0.4, 0.35, 0.4, 0);
}

/// Without layers of their own they come from PlaceSounds.
struct Place
{
    // Has to start with the four characters "amb.", which Ambience skips when it compares. An id
    // of fewer than four characters would make substr throw.
    std::string_view Id;
    // Loudest sample of the finished loop, whatever the gains of the layers add up to; those gains
    // only set the balance between layers. Entries without AddLayers are finished with this
    // default, so a value written beside such an id is not read.
    double Peak = 0.6;
    // A plain function pointer, so the lambdas in the table cannot capture anything; what they
    // need must be a constant or be made inside. It gets a silent bed of Bed seconds and adds to
    // it.
    void (*AddLayers)(Sound& s) = nullptr;
};

// Ambiences lists the ids in this order, and for a repeated id Ambience stops at the first. The
// table holds only pointers and numbers: no sound is computed until an entry is asked for.
constexpr Place Places[] = {
    {"amb.camp", 0.2, [](Sound& s) {
        s.Mix(Breeze(Bed, 22, 0.5, 90, 450));
        // Mix takes the time before the gain, so a layer that starts at once still needs the 0
        // when it is to be made quieter.
        s.Mix(Crickets(Bed, 23, 0.1), 0, 0.4);
    }},
    {"amb.forest", 0.6, [](Sound& s) {
        s.Mix(Wind(Bed, 31, 0.5, 320));
        s.Mix(Crickets(Bed, 32, 0.16));
        s.Mix(Owl(), 3.1, 0.35);
        // The same call again; only the lower gain makes this one seem farther off.
        s.Mix(Owl(), 9.4, 0.22);
    }},
    {"amb.carnival", 0.6, [](Sound& s) {
        s.Mix(Wind(Bed, 41, 0.45, 700));
        for (double t : {1.2, 4.9, 8.6})
            s.Mix(Creak(SeedAt(42, 1, t)), t, 0.3);
        for (auto [hz, t] : Rows<2>{{1760, 2.2}, {2217, 2.5}, {1976, 7.1}, {2637, 7.35}})
            s.Mix(Pluck(Sine, 1.2, hz, 0.08, 0.4, 0.3), t);
    }},
    {"amb.station", 0.6, [](Sound& s) {
        // 60, 120 and 180 Hz are a fundamental and its next two harmonics, each weaker than the
        // one below, so the ear joins them into one hum.
        s.Mix(Tone(Sine, Bed, 60, 0.12, {0.5, 0.5}));
        s.Mix(Tone(Triangle, Bed, 120, 0.05, {0.5, 0.5}));
        s.Mix(Tone(Sine, Bed, 180, 0.03, {0.5, 0.5}));
        s.Mix(Noise(Bed, 51, 0.08).LowPass(1200, 2).Tremolo(0.1, 0.5));
        for (double t : {4.0, 4.4})
            s.Mix(Tone(Sine, 0.07, 1000, 0.08, {0.003, 0.02}), t);
        s.Mix(Creak(52), 8.3, 0.2);
    }},
    {"amb.harbor", 0.6, [](Sound& s) {
        s.Mix(Brown(Bed, 61, 0.6).BandPass(420, 0.6).Tremolo(0.14285715, 0.85), 0, 0.8);
        // Swells at the same rate as the layer above, once in 7 s, but shifted by 0.6 radians,
        // about 0.67 s (0.6 / 2π · 7). Keep the two rates equal, or the hiss drifts away from the
        // surge it belongs to.
        s.Mix(Noise(Bed, 62, 0.12).HighPass(2500).Tremolo(0.14285715, 0.95, 0.6));
        s.Mix(Gull(), 2.6, 0.2);
        s.Mix(Gull(), 8.9, 0.14);
        s.Mix(Creak(63), 5.5, 0.18);
    }},
    {"amb.town", 0.6, [](Sound& s) {
        s.Mix(Wind(Bed, 71, 0.2, 500));
        for (double t : {0.8, 1.1, 1.3, 4.2, 4.5, 7.6, 7.8, 8.1, 10.3})
            s.Mix(Chirp(SeedAt(72, 10, t)), t, 0.16);
        // Shares the bank's own bell effect, so a change to that effect is heard here too.
        s.Mix(Effect("bell"), 6.5, 0.12);
    }},
    {"amb.graveyard", 0.6, [](Sound& s) {
        s.Mix(Wind(Bed, 81, 0.5, 260));
        // The empty braces skip the vibrato, so that the last number is taken as the detune: a
        // second voice slightly higher, which beats slowly against the first.
        s.Mix(Tone(Sine, Bed, 55, 0.12, {0.5, 0.5}, {}, 0.012));
        s.Mix(Crow(82), 2.9, 0.25);
        s.Mix(Crow(83), 3.3, 0.2);
        s.Mix(Crow(84), 9.6, 0.22);
    }},
    {"amb.dread", 0.6, [](Sound& s) {
        s.Mix(Tone(Sine, Bed, 48, 0.3, {0.5, 0.5}, {}, 0.02));
        s.Mix(Noise(Bed, 91, 0.3).BandPass(1500, 1.5).Tremolo(0.17, 0.95), 0, 0.35);
        // The beats get a bed of their own so that a single gain, in the Mix after the loop, sets
        // the level of them all.
        Sound heart = Silence(Bed);
        // Ten beats of 1.05 s fill the 10.5 s loop exactly. The beat at 10.5 s, in the part that
        // is blended into the beginning, therefore falls on the beat at 0 and the pulse does not
        // stumble at the joint. Another spacing should divide 10.5 as well.
        for (double t = 0; t < Bed; t += 1.05)
        {
            heart.Mix(Pluck(Sine, 0.2, {60, 40}, 0.7, 0.07), t);
            heart.Mix(Pluck(Sine, 0.16, {55, 38}, 0.5, 0.06), t + 0.22);
        }
        s.Mix(heart, 0, 0.6);
    }},
    {"amb.cavern", 0.6, [](Sound& s) {
        s.Mix(Wind(Bed, 101, 0.4, 240));
        s.Mix(Brown(Bed, 102, 0.5).LowPass(90, 2).Tremolo(0.08, 0.7), 0, 0.6);
        Dice dice(103);
        // A roll of 0.5 puts the next drop 2.4 s later. The constant 1.3 keeps the step above 0
        // even for a roll of 0, so the loop ends. A drop with its echo lasts 0.85 s, so one that
        // starts just before 11 s still fits into the bed.
        for (double t = 0.6; t < 11; t += 2.2 * dice.Roll() + 1.3)
        {
            // Kept in a variable because both ends of the glide need the same roll: for 0.5 it
            // runs from 1750 to 2800 Hz.
            const double hz = 900 * dice.Roll() + 1300;
            s.Mix(Pluck(Sine, 0.25, {hz, 1.6 * hz}, 0.18, 0.05).Echo(0.21, 0.35, 0.5, 0.6), t);
        }
    }},
    {"amb.silence", 0.6, [](Sound& s) {
        s.Mix(Tone(Sine, Bed, 6200, 0.05, {1, 1}, {0.3, 0.002}));
        s.Mix(Tone(Sine, Bed, 3900, 0.025, {1, 1}).Tremolo(0.21, 0.8));
        Sound heart = Silence(Bed);
        // Seven beats of 1.5 s make up the 10.5 s loop, so the beat at 10.5 s meets the one at 0
        // when the end is blended in.
        for (double t = 0; t < Bed; t += 1.5)
        {
            heart.Mix(Pluck(Sine, 0.2, {52, 36}, 0.5, 0.07), t);
            heart.Mix(Pluck(Sine, 0.16, {48, 34}, 0.35, 0.06), t + 0.25);
        }
        s.Mix(heart, 0, 0.7);
    }},
    {"amb.facility", 0.6, [](Sound& s) {
        s.Mix(Tone(Sine, Bed, 50, 0.14, {0.5, 0.5}));
        s.Mix(Tone(Triangle, Bed, 100, 0.06, {0.5, 0.5}));
        s.Mix(Tone(Sine, Bed, 150, 0.03, {0.5, 0.5}, {}, 0.003));
        s.Mix(Noise(Bed, 111, 0.14).LowPass(700, 2).Tremolo(0.13, 0.5));
        Dice dice(112);
        for (double t = 1.4; t < 11; t += 2.6 * dice.Roll() + 2.4)
            s.Mix(Pluck(Triangle, 0.3, {120 * dice.Roll() + 180, 90}, 0.18, 0.07).Echo(0.19, 0.4, 0.5, 0.5), t);
        s.Mix(Creak(113), 7.7, 0.12);
    }},
    {"amb.store", 0.6, [](Sound& s) {
        s.Mix(Tone(Square, Bed, 120, 0.03, {0.5, 0.5}).LowPass(900));
        s.Mix(Tone(Sine, Bed, 7200, 0.008, {0.5, 0.5}));
        constexpr int Tune[] = {523, 659, 784, 659, 587, 698, 880, 698};
        // Plays the eight notes twice, 0.68 s apart. The last, k = 15, starts at 10.7 s and lasts
        // 0.9 s with its echo, so it ends at 11.6 s, inside the bed. A longer tune or a slower
        // beat would be cut off.
        for (int k = 0; k < 16; ++k)
            s.Mix(Pluck(Triangle, 0.5, Tune[k % 8], 0.05, 0.25).BandPass(1200, 1).Echo(0.23, 0.35, 0.5, 0.4),
                  0.5 + 0.68 * k);
        Dice dice(141);
        for (double t = 2.1; t < 11; t += 3 * dice.Roll() + 3)
            s.Mix(Tone(Sine, 0.18, {500 * dice.Roll() + 1900, 1500}, 0.04, {0.02, 0.08}), t);
    }},
    {"amb.mist", 0.6, [](Sound& s) {
        s.Mix(Wind(Bed, 311, 0.4, 420));
        s.Mix(Tone(Sine, Bed, 48, 0.08, {1, 1}).Tremolo(0.11, 0.5));
        s.Mix(Creak(312), 2.7, 0.25);
        s.Mix(Creak(313), 8.1, 0.2);
    }},
    {"amb.stairwell", 0.6, [](Sound& s) {
        // 82.5 is half a hertz above the octave of 41, so the two tones slide against each other
        // and their pattern repeats only every 2 s. The Tremolo comes after the Mix and so sways
        // both together.
        s.Mix(Tone(Sine, Bed, 41, 0.1, {1, 1}).Mix(Tone(Sine, Bed, 82.5, 0.035, {1, 1})).Tremolo(0.07, 0.4));
        s.Mix(Noise(Bed, 401, 0.06).LowPass(380, 2));
        // One Dice serves the drips and the whimpers after them, so a change to the drips' timing
        // alters the whimpers as well.
        Dice dice(402);
        for (double t = 0.8; t < 11; t += 2.5 * dice.Roll() + 1.7)
            s.Mix(Pluck(Sine, 0.12, {500 * dice.Roll() + 1300, 900}, 0.05, 0.05).Echo(0.31, 0.5, 0.6, 1.2), t);
        // Somebody whimpers, two to four times in a row.
        for (double t = 2.5; t < 10; t += 3 * dice.Roll() + 4.5)
        {
            const int times = 2 + dice.Below(3);
            for (int k = 0; k < times; ++k)
            {
                // Declared one after the other, so the pitch is always drawn before the length. As
                // two draws among the arguments of one call, their order would be up to the
                // compiler and the sound could differ between builds.
                const double hz = 120 * dice.Roll() + 470, len = 0.2 * dice.Roll() + 0.35;
                Sound whimper = Tone(Saw, len, {hz, 0.78 * hz}, 0.05, {0.05, 0.15}, {6, 0.03}).BandPass(900, 1.4);
                // The breath ends at 0.35 s, just the length of the shortest whimper. Mix never
                // lengthens, so a longer breath would lose its end there.
                whimper.Mix(Noise(0.3, 403 + k, 0.03).BandPass(1800, 1.2), 0.05);
                s.Mix(whimper.LowPass(1500).Echo(0.42, 0.45, 0.55, 1.5), t + 0.55 * k);
            }
        }
    }},
    {"amb.maze", 0.6, [](Sound& s) {
        s.Mix(
            Tone(Saw, Bed, 55, 0.05, {1, 1}).LowPass(240, 2).Mix(Tone(Sine, Bed, 110.5, 0.02, {1, 1})).Tremolo(0.09, 0.35));
        s.Mix(Noise(Bed, 451, 0.05).BandPass(700, 0.6).Tremolo(0.21, 0.5));
        Dice dice(452);
        for (double t = 1.1; t < 11; t += 3 * dice.Roll() + 2.2)
            s.Mix(Pluck(Sine, 0.1, {600 * dice.Roll() + 1500, 1000}, 0.045, 0.04).Echo(0.13, 0.4, 0.5, 0.6), t);
        // Goes on drawing from the Dice of the loop before it, so the number of plucks there
        // decides where these fall.
        for (double t = 3.3; t < 10.5; t += 4 * dice.Roll() + 5)
            s.Mix(Pluck(Triangle, 0.25, 160 * dice.Roll() + 240, 0.05, 0.15).BandPass(900, 1.2).Echo(0.09, 0.35, 0.45, 0.5),
                  t);
        s.Mix(Creak(453), 6.4, 0.12);
    }},
    {"amb.village", 0.6, [](Sound& s) {
        s.Mix(Wind(Bed, 501, 0.3, 380));
        s.Mix(Crickets(Bed, 502, 0.18));
        s.Mix(Owl(), 7.6, 0.2);
        // Computed once and mixed in twice, since Mix only reads the other sound. The barks are
        // 0.45 s apart, so the second sounds over the echo of the first.
        const Sound bark =
            Tone(Saw, 0.17, {430, 300}, 0.3, {0.01, 0.08}).BandPass(950, 1.3).LowPass(1400).Echo(0.27, 0.35, 0.45, 0.8);
        s.Mix(bark, 2.4, 0.18);
        s.Mix(bark, 2.85, 0.18);
        s.Mix(Creak(503), 10.1, 0.15);
    }},
    {"amb.frost", 0.6, [](Sound& s) {
        s.Mix(Wind(Bed, 511, 0.32, 300));
        s.Mix(Tone(Sine, Bed, 60, 0.05, {0.5, 0.5}));
        Dice dice(512);
        for (double t = 0.8; t < 11; t += 2.2 * dice.Roll() + 1.4)
            s.Mix(Pluck(Sine, 0.06, {1400 * dice.Roll() + 2600, 2100}, 0.05, 0.03).Echo(0.11, 0.35, 0.45, 0.5), t);
        s.Mix(Creak(513), 4.2, 0.12);
        s.Mix(Creak(514), 8.7, 0.1);
    }},
    {"amb.glass", 0.6, [](Sound& s) {
        s.Mix(Tone(Sine, Bed, 60, 0.05, {0.5, 0.5}));
        // 880 and 883.5 Hz are equally strong and beat 3.5 times a second; the third, at half
        // their strength, stays steady.
        for (auto [hz, amp] : Rows<2>{{880, 0.025}, {883.5, 0.025}, {1318, 0.012}})
            s.Mix(Tone(Sine, Bed, hz, amp, {1, 1}));
        s.Mix(Noise(Bed, 521, 0.06).LowPass(400, 2));
        Dice dice(522);
        for (double t = 1.2; t < 11; t += 2.6 * dice.Roll() + 2)
            s.Mix(Pluck(Sine, 0.08, 1800 * dice.Roll() + 3000, 0.04, 0.03).Echo(0.13, 0.4, 0.45, 0.6), t);
    }},
    {"amb.ward"}, {"amb.lab"}, {"amb.servers"}, {"amb.office"}, {"amb.archive"}, {"amb.warehouse"}, {"amb.boiler"},
    {"amb.power"}, {"amb.acid"}, {"amb.decay"}, {"amb.caves"}, {"amb.sewers"}, {"amb.barracks"}, {"amb.manor"},
    {"amb.attic"}, {"amb.theater"}, {"amb.studio"}, {"amb.museum"}, {"amb.gallery"}, {"amb.tomb"}, {"amb.school"},
    {"amb.nursery"}, {"amb.hotel"}, {"amb.home"}, {"amb.hive"}, {"amb.chapel"}, {"amb.kitchen"}, {"amb.garage"},
    {"amb.rain"}, {"amb.desert"}, {"amb.swamp"},
    {"amb.ember", 0.6, [](Sound& s) {
        s.Mix(Brown(Bed, 2301, 0.6).LowPass(110, 2).Tremolo(0.06, 0.5), 0, 0.8);
        s.Mix(Wind(Bed, 2302, 0.3, 280));
        Dice dice(2303);
        for (double t = 0.7; t < 11; t += 2.4 * dice.Roll() + 1.6)
            s.Mix(Tone(Sine, 0.16, {40 * dice.Roll() + 80, 210}, 0.25, {0.01, 0.05}).Echo(0.29, 0.35, 0.5, 0.6), t);
        // Scatters 24 crackles over the bed in no order of time. Each has its own seed; the seed
        // after the last must not be taken for granted as free when more are added.
        for (int seed = 2304; seed <= 2327; ++seed)
        {
            // Both values come from one draw, which fixes which is which. For 0.5 and 0.5 the
            // crackle lasts 0.011 s and starts at 5.95 s; the factor 11.9 keeps even the latest
            // inside the bed.
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Noise(0.01 * u1 + 0.006, seed, 0.5).HighPass(2200).Fade(0.0005, 0.005), 11.9 * u2, 0.12);
        }
        s.Mix(Tone(Sine, Bed, 41, 0.12, {0.5, 0.5}, {}, 0.01));
    }},
    {"amb.soul", 0.6, [](Sound& s) {
        s.Mix(Wind(Bed, 2311, 0.35, 360));
        s.Mix(Breath(2312, 0.4, 640, 4, 0.13, 0, 0.12));
        Dice dice(2313);
        for (double t = 1.2; t < 10; t += 2.5 * dice.Roll() + 2.6)
        {
            const double len = 0.6 * dice.Roll() + 0.9;
            // Length, seed and the two rolls are drawn in separate statements, as the order in
            // which a call's arguments are evaluated is not fixed.
            const int seed = dice.Seed();
            const auto [u1, u2] = dice.Roll<2>();
            // Fade has to come before Echo: after it, the fade-out would fall on the echo's tail
            // and leave the end of the noise itself abrupt.
            s.Mix(Noise(len, seed, 0.3)
                      .BandPass(900 * u1 + 2200, 2)
                      .Tremolo(4 * u2 + 7, 0.8)
                      .Fade(0.25, 0.4)
                      .Echo(0.27, 0.4, 0.5, 0.8),
                  t, 0.25);
        }
        for (double t = 0.1; t < 11.9; t += 0.5 * dice.Roll() + 0.2)
            s.Mix(Noise(0.01, dice.Seed(), 0.4).HighPass(1500).Fade(0.0005, 0.008), t, 0.15);
        s.Mix(Tone(Sine, Bed, 55, 0.1, {0.5, 0.5}, {}, 0.012));
    }},
    {"amb.deltas", 0.6, [](Sound& s) {
        s.Mix(Noise(Bed, 2321, 0.08).HighPass(4200).Tremolo(0.17, 0.6));
        s.Mix(Brown(Bed, 2322, 0.5).LowPass(80, 2).Tremolo(0.09, 0.7), 0, 0.7);
        Dice dice(2323);
        for (double t = 0.4; t < 11.4; t += 1.4 * dice.Roll() + 0.7)
        {
            // The chirp rises to 2.3 times its start, for a roll of 0.5 from 120 to 276 Hz. The
            // hiss sets in 0.1 s later, while the chirp is still dying away.
            const double hz = 60 * dice.Roll() + 90;
            s.Mix(Tone(Sine, 0.14, {hz, 2.3 * hz}, 0.22, {0.01, 0.05}), t);
            s.Mix(Noise(0.25, dice.Seed(), 0.06).HighPass(2500).Fade(0.02, 0.2), t + 0.1);
        }
        for (double t = 1.5; t < 11; t += 2.5 * dice.Roll() + 2.2)
            s.Mix(Pluck(Triangle, 0.15, 700 * dice.Roll() + 900, 0.06, 0.04).Echo(0.19, 0.35, 0.45, 0.5), t);
    }},
    {"amb.woods", 0.6, [](Sound& s) {
        // 62 and 93 Hz stand 2 to 3, a fifth. The chain refers to the temporary first tone, which
        // lives until this statement ends, so it is handed to s.Mix here and not kept by
        // reference.
        s.Mix(Tone(Sine, Bed, 62, 0.1, {0.5, 0.5}, {}, 0.01)
                  .Mix(Tone(Triangle, Bed, 93, 0.04, {0.5, 0.5}))
                  .Tremolo(0.08, 0.4));
        s.Mix(Noise(Bed, 2331, 0.08).LowPass(500, 2).Tremolo(0.12, 0.5));
        s.Mix(Noise(Bed, 2332, 0.04).HighPass(6000).Tremolo(3, 0.6));
        s.Mix(Creak(2333), 2.3, 0.22);
        s.Mix(Creak(2336), 7.9, 0.18);
        Dice dice(2334);
        for (double t = 1; t < 11; t += 2.5 * dice.Roll() + 2)
            s.Mix(Pluck(Sine, 0.2, {500 * dice.Roll() + 1100, 1500}, 0.08, 0.05).Echo(0.19, 0.35, 0.5, 0.5), t);
        const Sound call =
            Tone(Triangle, 0.5, {180, 150}, 0.12, {0.08, 0.25}, {4, 0.02}).LowPass(600).Echo(0.33, 0.4, 0.5, 1);
        s.Mix(call, 4.6, 0.6);
        s.Mix(call, 5.3, 0.6);
    }},
    {"amb.isles", 0.6, [](Sound& s) {
        s.Mix(Wind(Bed, 2701, 0.25, 900));
        s.Mix(Brown(Bed, 2702, 0.6).LowPass(90, 2).Tremolo(0.16666667, 0.6), 0, 0.45);
        s.Mix(Tone(Sine, Bed, 49, 0.08, {0.5, 0.5}, {}, 0.01));
        Dice dice(2703);
        for (double t = 1.4; t < 10.5; t += 2.6 * dice.Roll() + 2.4)
            s.Mix(Pluck(Sine, 1.1, 900 * dice.Roll() + 1320, 0.06, 0.5, 0.3).Echo(0.31, 0.4, 0.5, 1), t);
    }},
    {"amb.echo", 0.6, [](Sound& s) {
        s.Mix(Noise(Bed, 2711, 0.12).BandPass(2200, 0.9).Tremolo(0.25, 0.7));
        s.Mix(Wind(Bed, 2712, 0.25, 380));
        s.Mix(Creak(2713), 3.1, 0.18);
        s.Mix(Creak(2716), 8.6, 0.15);
        Dice dice(2714);
        for (double t = 0.8; t < 10.5; t += 2 * dice.Roll() + 1.5)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // The delay is drawn too, from 0.27 s upwards, so the repeats of successive knocks do
            // not share one rhythm. With its tail a knock lasts 1.28 s, which the limit of 10.5 s
            // leaves room for.
            s.Mix(Pluck(Triangle, 0.08, 500 * u1 + 600, 0.12, 0.02).Echo(0.1 * u2 + 0.27, 0.6, 0.65, 1.2), t);
        }
    }},
    {"amb.spires", 0.6, [](Sound& s) {
        s.Mix(Wind(Bed, 2721, 0.3, 500));
        s.Mix(Breath(2722, 0.5, 330, 5, 0.16666667, 0, 0.14));
        const Sound bell = Pluck(Sine, 0.3, {110, 70}, 0.2, 0.07)
                               .Mix(Pluck(Triangle, 0.2, {220, 150}, 0.08, 0.04))
                               .Echo(0.29, 0.4, 0.5, 0.8);
        for (double t : {2.6, 7.4, 10.1})
            s.Mix(bell, t, 0.6);
        s.Mix(Tone(Sine, Bed, 58, 0.08, {0.5, 0.5}, {}, 0.01));
    }},
    {"amb.void", 0.6, [](Sound& s) {
        s.Mix(Brown(Bed, 2731, 0.9).LowPass(130, 2).Tremolo(0.25, 0.8), 0, 0.6);
        s.Mix(Wind(Bed, 2732, 0.3, 700));
        s.Mix(Tone(Sine, Bed, 36, 0.1, {0.5, 0.5}));
        const Sound thud = Pluck(Sine, 0.8, {62, 38}, 0.55, 0.25).Echo(0.4, 0.4, 0.5, 1.2);
        s.Mix(thud, 3.3);
        s.Mix(thud, 9.2);
    }},
    {"amb.last", 0.6, [](Sound& s) {
        // The swing of 1/12 Hz makes one single swell over the twelve seconds of the bed.
        s.Mix(Tone(Sine, Bed, 55, 0.1, {0.5, 0.5}, {}, 0.008)
                  .Mix(Tone(Sine, Bed, 82.4, 0.06, {0.5, 0.5}))
                  .Tremolo(0.083333336, 0.3));
        s.Mix(Wind(Bed, 2741, 0.18, 1100));
        s.Mix(Brown(Bed, 2742, 0.5).LowPass(80, 2).Tremolo(0.16666667, 0.5), 0, 0.5);
        s.Mix(Pluck(Sine, 3, 110, 0.18, 1.2, 0.5).Echo(0.5, 0.35, 0.4, 1.5), 6.2);
    }},
    {"amb.farm", 0.22, [](Sound& s) {
        s.Mix(Breeze(Bed, 3401, 0.5, 110, 600));
        for (double t : {0.7, 0.85, 1.05, 3.6, 3.75, 6.9, 7.05, 7.3, 9.8, 10.0})
            s.Mix(Chirp(SeedAt(3402, 10, t)), t, 0.14);
        const Sound chicken = Chicken();
        s.Mix(chicken, 2.2, 0.08);
        s.Mix(chicken, 8.4, 0.06);
        s.Mix(Creak(3403), 5.1, 0.1);
        s.Mix(Bee(2.2, 3404, 0.05), 4.2);
    }},
    {"amb.meadow", 0.17, [](Sound& s) {
        s.Mix(Breeze(Bed, 3411, 0.45, 140, 900));
        s.Mix(Noise(Bed, 3412, 0.06).BandPass(3200, 0.8).Tremolo(0.23, 0.7));
        // Songbird is handed the bed and adds its notes itself, while Bee returns a sound for Mix
        // to place.
        Songbird(s, Bed, 3413, 0.12);
        s.Mix(Bee(2.2, 3414, 0.06), 2.4);
        s.Mix(Bee(1.8, 3415, 0.05), 8.1);
        s.Mix(Cuckoo(), 5.6, 0.1);
    }},
    {"amb.pinewoods", 0.125, [](Sound& s) {
        s.Mix(Breeze(Bed, 3421, 0.4, 120, 700));
        s.Mix(Noise(Bed, 3422, 0.12).BandPass(1100, 0.7).Tremolo(0.09, 0.75, 1.7));
        s.Mix(Woodpecker(3423), 3.2, 0.14);
        s.Mix(Woodpecker(3424), 9.3, 0.1);
        Songbird(s, Bed, 3425, 0.08);
        s.Mix(Creak(3426), 6.4, 0.1);
    }},
    {"amb.pinenight", 0.16, [](Sound& s) {
        s.Mix(Breeze(Bed, 3461, 0.45, 100, 550));
        s.Mix(Crickets(Bed, 3462, 0.12), 0, 0.6);
        s.Mix(Owl(), 3.4, 0.3);
        s.Mix(Owl(), 9.1, 0.2);
        s.Mix(Creak(3463), 6.6, 0.1);
    }},
    {"amb.lake", 0.155, [](Sound& s) {
        // Three bands of water, low, middle and high, each with its own rate and phase, so that
        // their swells do not rise and fall together.
        s.Mix(Noise(Bed, 3431, 0.2).BandPass(520, 0.8).Tremolo(0.42, 0.75));
        s.Mix(Noise(Bed, 3432, 0.1).BandPass(1300, 1).Tremolo(0.9, 0.7, 1.2));
        s.Mix(Noise(Bed, 3433, 0.05).BandPass(3400, 0.8).Tremolo(0.17, 0.8, 0.4));
        s.Mix(Breeze(Bed, 3434, 0.25, 120, 600));
        Dice dice(3435);
        for (double t = 0.4; t < 11.5; t += 1.4 * dice.Roll() + 0.6)
        {
            const double hz = 500 * dice.Roll() + 600;
            s.Mix(Pluck(Sine, 0.1, {hz, 1.8 * hz}, 0.08, 0.025), t);
        }
        for (double t : {2.1, 2.38, 2.62, 8.7})
            s.Mix(Quack(SeedAt(3436, 100, t)), t, 0.09);
        for (double t : {4.8, 5.25, 10.6})
            s.Mix(Tone(Square, 0.22, {190, 160}, 0.06, {0.01, 0.08}).LowPass(900).Tremolo(28, 0.8), t);
        s.Mix(Bee(1.4, 3437, 0.035), 6.6);
    }},
    {"amb.lakenight", 0.16, [](Sound& s) {
        s.Mix(Noise(Bed, 3481, 0.2).BandPass(520, 0.8).Tremolo(0.38, 0.75), 0, 0.7);
        s.Mix(Breeze(Bed, 3482, 0.2, 120, 500));
        Dice dice(3483);
        for (double t = 0.5; t < 11.2; t += 1.3 * dice.Roll() + 0.8)
        {
            const double hz = 110 * dice.Roll() + 170;
            s.Mix(Tone(Square, 0.22, {hz, 0.85 * hz}, 0.06, {0.01, 0.08}).LowPass(1100).Tremolo(28, 0.8), t);
        }
        s.Mix(Crickets(Bed, 3484, 0.1), 0, 0.5);
    }},
    {"amb.dunes", 0.15, [](Sound& s) {
        s.Mix(Breeze(Bed, 3471, 0.5, 120, 750).Tremolo(0.11, 0.5, 0.6));
        // Sways at the rate of the breeze above and only 0.3 radians apart from it, so the hiss
        // rises with the gusts. Change both rates together.
        s.Mix(Noise(Bed, 3472, 0.07).HighPass(3800).Tremolo(0.11, 0.85, 0.9));
        s.Mix(Tone(Saw, 0.7, {1750, 1250}, 0.2, {0.04, 0.4}, {14, 0.02})
                  .BandPass(1700, 2.5)
                  .LowPass(3200)
                  .Echo(0.33, 0.3, 0.35, 0.8),
              6.3, 0.25);
    }},
    {"amb.snow", 0.143, [](Sound& s) {
        s.Mix(Breeze(Bed, 3441, 0.4, 250, 2200));
        s.Mix(Breath(3442, 0.3, 1250, 9, 0.13, 0.8, 0.1));
        s.Mix(Breath(3443, 0.3, 1700, 9, 0.21, 2.1, 0.07));
        s.Mix(Noise(Bed, 3444, 0.05).HighPass(5000).Tremolo(0.31, 0.8));
        Dice dice(3445);
        for (double t = 0.6; t < 11; t += 1.8 * dice.Roll() + 1.1)
            s.Mix(Pluck(Sine, 0.3, 2400 * dice.Roll() + 2800, 0.05, 0.08, 0.4).Echo(0.17, 0.3, 0.4, 0.4), t);
        s.Mix(Creak(3446), 7.2, 0.08);
    }},
    {"amb.crater", 0.114, [](Sound& s) {
        // HighPass takes no number of passes, so it is called twice for 12 dB an octave. Normalize
        // then fixes the rumble at 0.12, however much the filters have taken away.
        s.Mix(Noise(Bed, 3451, 0.4).BandPass(140, 0.8).HighPass(60).HighPass(60).Tremolo(0.07, 0.5).Normalize(0.12));
        s.Mix(Breeze(Bed, 3452, 0.3, 120, 500));
        Dice dice(3453);
        for (double t = 0.3; t < 11.4; t += 0.9 * dice.Roll() + 0.35)
        {
            const double hz = 160 * dice.Roll() + 180, len = 0.08 * dice.Roll() + 0.12;
            s.Mix(Tone(Triangle, len, {hz, 2.2 * hz}, 0.14, {0.01, 0.05}), t);
        }
        for (double t : {2.8, 8.2})
            s.Mix(Noise(0.9, SeedAt(3454, 1, t), 0.3).BandPass(700, 0.7).Fade(0.15, 0.6), t);
        for (double t = 0.5; t < 11.7; t += 1.6 * dice.Roll() + 0.9)
            s.Mix(Pluck(Sine, 0.05, 1500 * dice.Roll() + 2000, 0.04, 0.012), t);
    }},
    {"amb.garden", 0.15, [](Sound& s) {
        s.Mix(Breeze(Bed, 3501, 0.42, 130, 800));
        s.Mix(Noise(Bed, 3502, 0.05).BandPass(3000, 0.8).Tremolo(0.21, 0.75, 0.9));
        s.Mix(Noise(Bed, 3503, 0.14).BandPass(600, 0.9).Tremolo(0.36, 0.7));
        Trickle(s, Bed, 3504, 0.035);
        for (double t : {2.3, 8.6})
            s.Mix(KoiPlop(SeedAt(3505, 1, t)), t, 0.8);
        s.Mix(BambooKnock(3508), 6.9, 0.5);
        s.Mix(Warbler(3506), 3.4, 0.12);
        s.Mix(Warbler(3507), 9.9, 0.08);
    }},
    {"amb.gardennight", 0.13, [](Sound& s) {
        s.Mix(Breeze(Bed, 3511, 0.4, 110, 600));
        BellCrickets(s, Bed, 3512, 0.06);
        s.Mix(Noise(Bed, 3513, 0.12).BandPass(560, 0.9).Tremolo(0.33, 0.7));
        Trickle(s, Bed, 3514, 0.025);
        s.Mix(KoiPlop(3515), 5.2, 0.7);
        s.Mix(BambooKnock(3516), 9.4, 0.45);
    }},
    {"amb.temple", 0.115, [](Sound& s) {
        s.Mix(Breeze(Bed, 3521, 0.42, 150, 900));
        s.Mix(Breath(3522, 0.5, 420, 5, 0.16666667, 0.4, 0.075));
        s.Mix(Breath(3523, 0.5, 630, 6, 0.25, 2.2, 0.045));
        s.Mix(Noise(Bed, 3524, 0.04).BandPass(2600, 0.8).Tremolo(0.17, 0.8, 1.3));
        // Chimes are gathered in a bed of their own so that the LowPass and the Echo act on them
        // alone and not on the wind already in s.
        Sound chimes = Silence(Bed);
        Dice dice(3525);
        for (double t = 0.6; t < 10.5; t += 1.8 * dice.Roll() + 2.2)
        {
            // Drawn before the call, because the number of strokes is drawn among its arguments
            // and the order of the two would otherwise be open.
            const int seed = dice.Seed();
            WindChimes(chimes, seed, t, t + 0.9, dice.Below(3) + 3, 0.05);
        }
        s.Mix(chimes.LowPass(4000).Echo(0.31, 0.4, 0.45, 0));
        s.Mix(Bells(1.3, {{392, 0, 0.25}}).Echo(0.45, 0.4, 0.45, 1.2), 5.6);
        for (int k = 0; k < 6; ++k)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // The knocks are 0.09 s apart and are delayed by up to 0.05 s, so they sound uneven
            // but stay in order.
            s.Mix(Pluck(Triangle, 0.05, 900 * u1 + 700, 0.04, 0.015), 8.3 + 0.09 * k + 0.05 * u2);
        }
    }},
    {"amb.templenight", 0.135, [](Sound& s) {
        s.Mix(Breeze(Bed, 3531, 0.4, 120, 700));
        s.Mix(Breath(3532, 0.5, 400, 5, 0.16666667, 1.1, 0.08));
        // The gains of the two swings multiply: 0.6 · 0.75 = 0.45 when both are at their lowest.
        s.Mix(Noise(Bed, 3533, 0.15).BandPass(520, 0.7).Tremolo(0.6, 0.4).Tremolo(2.3, 0.25, 0.7));
        s.Mix(Crickets(Bed, 3534, 0.08), 0, 0.6);
        Sound chimes = Silence(Bed);
        WindChimes(chimes, 3535, 2.4, 3.3, 4, 0.045);
        WindChimes(chimes, 3536, 8.1, 8.9, 3, 0.04);
        s.Mix(chimes.LowPass(4000).Echo(0.31, 0.4, 0.45, 0));
    }},
    {"amb.hilllight", 0.14, [](Sound& s) {
        s.Mix(Breeze(Bed, 3551, 0.42, 140, 900));
        s.Mix(Noise(Bed, 3552, 0.05).BandPass(3000, 0.8).Tremolo(0.21, 0.7, 0.5));
        Songbird(s, Bed, 3553, 0.09);
        s.Mix(Bells(Bed, {{523.3, 1.8, 0.22}, {659.3, 2.15, 0.22}, {784, 2.5, 0.22}, {659.3, 7.6, 0.22}, {523.3, 7.95, 0.22}})
                  .LowPass(3500)
                  .Echo(0.37, 0.4, 0.45, 0));
        // The three voices, G, B and D, start together as a chord and last until 8.2 s.
        for (double hz : {392.0, 493.9, 587.3})
            s.Mix(Choir(4, hz, 0.03, {1.6, 2}, 800), 4.2);
    }},
    {"amb.hilllightnight", 0.15, [](Sound& s) {
        s.Mix(Breeze(Bed, 3561, 0.38, 110, 600));
        BellCrickets(s, Bed, 3562, 0.055);
        s.Mix(Shimmer(1760, 0.012));
        s.Mix(Bells(1.3, {{440, 0, 0.22}}).Echo(0.45, 0.4, 0.45, 1.2), 6.3);
    }},
    {"amb.hillshadow", 0.14, [](Sound& s) {
        s.Mix(Breeze(Bed, 3571, 0.46, 120, 750).Tremolo(0.11, 0.5, 0.8));
        s.Mix(Noise(Bed, 3572, 0.14).BandPass(520, 0.7).Tremolo(0.6, 0.4).Tremolo(2.3, 0.25, 0.7));
        Dice dice(3573);
        for (double t = 0.6; t < 11.5; t += 1.5 * dice.Roll() + 0.7)
            s.Mix(Spark(dice.Seed()), t, 0.1);
        // The strokes carry their own times within a whole bed, so the drums are mixed in at 0;
        // another start would shift them all.
        s.Mix(FarDrums(3574, {{3.2, 96}, {3.55, 96}, {3.9, 128}, {9.1, 96}, {9.45, 128}}), 0, 0.3);
        s.Mix(Crow(3579), 6.4, 0.12);
    }},
    {"amb.hillshadownight", 0.13, [](Sound& s) {
        s.Mix(Breeze(Bed, 3581, 0.4, 110, 600));
        s.Mix(Noise(Bed, 3582, 0.16).BandPass(520, 0.7).Tremolo(0.5, 0.4, 1.1).Tremolo(2.1, 0.25));
        Dice dice(3583);
        for (double t = 0.4; t < 11.5; t += 1.2 * dice.Roll() + 0.5)
            s.Mix(Spark(dice.Seed()), t, 0.11);
        s.Mix(FarDrums(3584, {{1.9, 96}, {2.25, 96}, {5.4, 128}, {7.8, 96}, {8.15, 96}, {8.5, 128}}), 0, 0.32);
        s.Mix(Crickets(Bed, 3585, 0.08), 0, 0.5);
        s.Mix(Owl(), 6.6, 0.25);
    }},
    {"amb.enchanted", 0.13, [](Sound& s) {
        s.Mix(Breeze(Bed, 5601, 0.4, 130, 800));
        s.Mix(Noise(Bed, 5602, 0.05).BandPass(3100, 0.8).Tremolo(0.19, 0.75, 1.3));
        s.Mix(Noise(Bed, 5603, 0.09).BandPass(640, 0.9).Tremolo(0.4, 0.6));
        Trickle(s, Bed, 5604, 0.022);
        Songbird(s, Bed, 5605, 0.08);
        Sound chimes = Silence(Bed);
        Dice dice(5606);
        for (double t = 0.8; t < 10.5; t += 1.6 * dice.Roll() + 2.4)
        {
            const int seed = dice.Seed();
            GlassChimes(chimes, seed, t, t + 0.8, dice.Below(3) + 2, 0.045);
        }
        s.Mix(chimes.LowPass(4500).Echo(0.29, 0.4, 0.45, 0));
        s.Mix(Shimmer(2640, 0.008));
    }},
    {"amb.enchantednight", 0.12, [](Sound& s) {
        s.Mix(Breeze(Bed, 5611, 0.36, 110, 600));
        BellCrickets(s, Bed, 5612, 0.045);
        s.Mix(Noise(Bed, 5613, 0.08).BandPass(600, 0.9).Tremolo(0.36, 0.6));
        Trickle(s, Bed, 5614, 0.02);
        Dice dice(5615);
        for (double t = 0.3; t < 11.6; t += 0.9 * dice.Roll() + 0.35)
            s.Mix(Pluck(Sine, 0.2, 1500 * dice.Roll() + 3000, 0.022, 0.05), t);
        Sound chimes = Silence(Bed);
        GlassChimes(chimes, 5616, 2.6, 3.4, 3, 0.04);
        GlassChimes(chimes, 5617, 8.2, 8.9, 2, 0.035);
        s.Mix(chimes.LowPass(4500).Echo(0.29, 0.4, 0.45, 0));
        s.Mix(Owl(), 6.1, 0.16);
        s.Mix(Shimmer(2640, 0.007));
    }},
    {"amb.dimension.graveyard", 0.14, [](Sound& s) {
        s.Mix(Breeze(Bed, 6101, 0.4, 110, 600));
        s.Mix(Crickets(Bed, 6102, 0.09), 0, 0.6);
        s.Mix(Owl(), 1.8, 0.3);
        s.Mix(Owl(), 7.6, 0.22);
        // Times within Bells count from the start of that sound: placed at 3.9 s, its strokes fall
        // at 3.9 and 5.8 s.
        s.Mix(Bells(3.4, {{293.7, 0, 0.32}, {293.7, 1.9, 0.28}}).LowPass(3000).Echo(0.45, 0.4, 0.45, 1.2), 3.9);
        s.Mix(Creak(6104), 9.5, 0.1);
        s.Mix(Pluck(Sine, 0.5, 2637, 0.03, 0.15), 10.3);
        s.Mix(Pluck(Sine, 0.5, 3136, 0.025, 0.15), 10.42);
    }},
    {"amb.dimension.swamp", 0.15, [](Sound& s) {
        s.Mix(Breeze(Bed, 6111, 0.35, 110, 500));
        s.Mix(Noise(Bed, 6112, 0.18).BandPass(480, 0.8).Tremolo(0.35, 0.7), 0, 0.7);
        Dice dice(6113);
        for (double t = 0.5; t < 11.2; t += 1.6 * dice.Roll() + 1.1)
        {
            const double hz = 120 * dice.Roll() + 160;
            s.Mix(Tone(Square, 0.24, {hz, 0.85 * hz}, 0.06, {0.01, 0.08}).LowPass(1100).Tremolo(26, 0.8), t);
        }
        for (double t : {3.3, 9.2})
            s.Mix(Tone(Square, 0.45, {110, 96}, 0.08, {0.03, 0.18}).LowPass(700).Tremolo(18, 0.85), t);
        for (double t = 0.9; t < 11.5; t += 1.4 * dice.Roll() + 0.7)
        {
            const double hz = 900 * dice.Roll() + 2400;
            // Both chirps use the same hz, so the pair sounds like one caller; a new roll for the
            // second would break that.
            s.Mix(Tone(Sine, 0.05, {hz, 1.1 * hz}, 0.025, {0.005, 0.02}), t);
            s.Mix(Tone(Sine, 0.05, {hz, 1.1 * hz}, 0.02, {0.005, 0.02}), t + 0.11);
        }
        for (double t = 0.4; t < 11.4; t += 1.3 * dice.Roll() + 0.6)
        {
            // A roll below 0.3 gives a run of three, any other a single one. Starts are 0.09 s
            // apart and each lasts 0.08 s, so they do not overlap.
            const int peeps = dice.Roll() < 0.3 ? 3 : 1;
            for (int k = 0; k < peeps; ++k)
            {
                const double hz = 240 * dice.Roll() + 260;
                s.Mix(Tone(Sine, 0.08, {hz, 2.4 * hz}, 0.07, {0.004, 0.04}), t + 0.09 * k);
            }
        }
    }},
    {"amb.dimension.manor", 0.19, [](Sound& s) {
        s.Mix(Breeze(Bed, 6121, 0.38, 120, 650));
        s.Mix(Breath(6122, 0.5, 440, 6, 0.16666667, 0.7, 0.07));
        // The seed shares a row with fractions and is converted back to a whole number, which is
        // exact at this size.
        for (auto [t, seed, gain] : Rows<3>{{1.3, 6123, 0.11}, {5.2, 6124, 0.09}, {9.4, 6125, 0.12}})
            s.Mix(Creak(seed), t, gain);
        s.Mix(Pluck(Triangle, 0.2, {190, 150}, 0.15, 0.05).Echo(0.19, 0.35, 0.4, 0.4), 7.1);
        Sound organ = Silence(Bed);
        // Two chords of three notes: A minor from 2.6 to 6.0 s, then F major from 6.2 to 9.8 s.
        // The echo of 0.37 s fills the short gap between them.
        for (auto [hz, t, len] : Rows<3>{{220, 2.6, 3.4},
                                         {261.6, 2.6, 3.4},
                                         {329.6, 2.6, 3.4},
                                         {174.6, 6.2, 3.6},
                                         {220, 6.2, 3.6},
                                         {261.6, 6.2, 3.6}})
            organ.Mix(Tone(Square, len, hz, 0.018, {1.2, 1.4}, {5, 0.003}, 0.003), t);
        s.Mix(organ.LowPass(900, 2).Echo(0.37, 0.35, 0.4, 0));
    }},
    {"amb.dimension.hollow", 0.13, [](Sound& s) {
        s.Mix(Breeze(Bed, 6131, 0.36, 150, 900));
        s.Mix(Breath(6132, 0.3, 820, 9, 0.11, 0.4, 0.06));
        s.Mix(Breath(6133, 0.3, 1240, 9, 0.17, 2.4, 0.04));
        s.Mix(Shimmer(660, 0.01));
        Dice dice(6134);
        for (double t = 0.3; t < 11.6; t += 0.9 * dice.Roll() + 0.5)
            s.Mix(Pluck(Sine, 0.2, 1500 * dice.Roll() + 3000, 0.02, 0.05), t);
        s.Mix(Bells(1.5, {{1174.7, 0, 0.2}, {1396.9, 0.32, 0.18}}).Echo(0.4, 0.35, 0.4, 1), 6.4);
    }},
};

}

// Takes the name without its prefix: "camp" finds "amb.camp", whereas an id as Ambiences returns
// it matches nothing in the table. Each call computes the sound anew, so keep the result if it is
// needed again.
Sound Ambience(std::string_view place)
{
    // The loop is 10.5 s long: the last 1.5 s are blended into the first. Soften must come before
    // Normalize, as a bed already brought down to 0.6 would have nothing above 0.7 to bend.
    // Normalize then sets the exact peak.
    const auto finish = [](const Sound& bed, double peak) { return bed.MakeLoop(1.5).Soften().Normalize(peak); };
    for (const Place& known : Places)
    {
        if (known.Id.substr(4) != place)
            continue;
        // Leaves the search but not the function: PlaceSounds is asked next.
        if (!known.AddLayers)
            break;
        // The silence sets the length for all layers. Mix drops what lies outside, so an empty
        // sound would stay empty.
        Sound bed = Silence(Bed);
        known.AddLayers(bed);
        return finish(bed, known.Peak);
    }
    // Also reached by names that are not in the table, so a place that only PlaceSounds knows can
    // be played although Ambiences does not list it.
    if (const auto bed = PlaceSounds::Ambience(place, Bed))
        return finish(*bed, Place().Peak);
    throw std::invalid_argument("Unknown ambience " + std::string(place));
}

// Full ids with their prefix, in table order, including those that PlaceSounds provides.
const std::vector<std::string_view>& Ambiences()
{
    // Built on the first call, which the language makes safe when several threads arrive at once,
    // and kept until the program ends, so the returned reference stays valid. The views point to
    // string literals and need no owner.
    static const std::vector<std::string_view> ids = []
    {
        std::vector<std::string_view> all;
        for (const Place& place : Places)
            all.push_back(place.Id);
        return all;
    }();
    return ids;
}

}
