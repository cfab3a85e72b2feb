/*
 * Builds a second table of named effects: one-shot cues, creature voices, machine noises and a few
 * endless loops. One-shots layer sounds into a silent buffer at fixed times, so many layers are
 * tied together by matching start times. Loops start from a drone or a long buffer and finish with
 * MakeLoop, which ties their pitches and modulation rates to the loop length. The whisk recipes
 * chain phrases through the end time each phrase returns. Random details come from Dice with fixed
 * seeds, drawn in a set order, and the closing initializer registers the table.
 */
#include "platform/audio/bank/Notation.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

using namespace Platform;
using namespace SoundBank;

/// Shrine and hill, Whisk and the drones, the mech, the lab and its vault.
constexpr Recipe Recipes[] = {
    {"altar.chime", [] {
        auto s = Silence(2.4);
        Ring(s, 784, 0, 0.55);
        Ring(s, 987.8, 0.2, 0.55);
        Ring(s, 1174.7, 0.4, 0.55);
        // The two tones are mixed together first and so share the start 0.45, swelling under the
        // third ring while the whoosh leads up to the high ring at 1.25.
        s.Mix(Tone(Sine, 1.5, 196, 0.14, {0.4, 0.8}, {4, 0.004}).Mix(Tone(Sine, 1.5, 293.7, 0.1, {0.4, 0.8})), 0.45);
        s.Mix(RisingWhoosh(0.8, 3981, {600, 3200}, 0.25), 0.5, 0.8);
        Ring(s, 1568, 1.25, 0.8);
        s.Mix(Tone(Sine, 0.7, 3136, 0.05, {0.05, 0.5}).Tremolo(12, 0.7), 1.3);
        return s.Normalize(0.66).Echo(0.24, 0.3, 0.3, 0.5);
    }},
    {"shrine.hum", [] {
        // The loop works out at 3, the 4.5 length less the 1.5 given to MakeLoop, and the parts
        // complete whole cycles in that time: 110 Hz makes 330, 110.333336 makes 331 and the
        // tremolo makes one. A new pitch or length should keep to this, or the seam can be heard.
        auto s = Drone(4.5, {{Sine, 220, 0.09},
                             {Sine, 330, 0.06},
                             {Sine, 440, 0.045},
                             {Sine, 660, 0.02},
                             {Triangle, 110, 0.06},
                             {Triangle, 110.333336, 0.06}});
        s.Mix(Noise(4.5, 3991, 0.05).BandPass(1500, 0.9).Tremolo(0.33333334, 0.6));
        return s.Normalize(0.3).MakeLoop(1.5);
    }},
    {"shrine.fuse", [] {
        auto s = Silence(3.6);
        Ring(s, 1046.5, 0, 0.45);
        Ring(s, 1318.5, 0.12, 0.45);
        Ring(s, 1568, 0.24, 0.45);
        s.Mix(FarDrum(90, 4001), 0.05, 0.8);
        s.Mix(FarDrum(90, 4002), 0.33, 0.55);
        s.Mix(Noise(0.6, 4003, 0.4).BandPass(900, 0.9).Fade(0.2, 0.35), 0.1, 0.6);
        // The upper tone falls from 784 to 523.3 while the lower one rises from 196 to 261.6. They
        // start two octaves apart and close to one, so the two lines draw together before the
        // choir enters at 1.45.
        s.Mix(Tone(Sine, 1.2, {784, 523.3}, 0.14, {0.1, 0.2}, {5, 0.006}), 0.4);
        s.Mix(Tone(Triangle, 1.2, {196, 261.6}, 0.16, {0.1, 0.2}, {5, 0.006}), 0.4);
        for (double hz : {261.6, 329.6, 392.0, 493.9, 587.3})
            s.Mix(Choir(1.9, hz, 0.05, {0.4, 1.1}, 850), 1.45);
        for (auto [hz, t] : Rows<2>{{2093, 1.55}, {2637, 1.7}, {3136, 1.85}})
            s.Mix(Pluck(Sine, 0.8, hz, 0.1, 0.3, 0.3), t);
        return s.Normalize(0.75).Echo(0.28, 0.32, 0.32, 0.7);
    }},
    {"hill.light", [] {
        auto s = Silence(2.4);
        for (double hz : {392.0, 493.9, 587.3})
            s.Mix(Choir(1.9, hz, 0.07, {0.45, 0.9}, 850));
        // The rings repeat chord notes higher up: 784 and 1568 are 2 and 4 times 392, and 1174.7
        // is twice 587.3. A change to the chord calls for new ring pitches.
        Ring(s, 784, 0.3, 0.55);
        Ring(s, 1174.7, 0.45, 0.55);
        Ring(s, 1568, 0.6, 0.55);
        return s.Normalize(0.62).Echo(0.26, 0.3, 0.3, 0.6);
    }},
    {"hill.shadow", [] {
        auto s = Silence(2.4);
        s.Mix(FarDrum(92, 4011), 0, 0.6);
        s.Mix(FarDrum(92, 4012), 0.28, 0.45);
        s.Mix(RisingWhoosh(0.7, 4013, {400, 2000}, 0.3), 0.1, 0.7);
        Dice dice(4014);
        for (int n = 0; n < 7; ++n)
        {
            // Seed first, then roll, in separate statements, so each spark draws its numbers in a
            // fixed order. For rolls from 0 to 1 the sparks start between 0.3 and 1.5.
            const int seed = dice.Seed();
            const double u1 = dice.Roll();
            s.Mix(Spark(seed), 0.3 + 1.2 * u1, 0.9);
        }
        for (double hz : {110.0, 130.8, 164.8})
            s.Mix(Tone(Saw, 1.6, hz, 0.12, {0.15, 0.7}, {5, 0.004}, 0.006).LowPass(1600, 2), 0.35);
        return s.HighPass(45).Normalize(0.62).Echo(0.28, 0.3, 0.3, 0.6);
    }},
    {"guardian.alert.seraph", [] {
        auto s = Silence(1.6);
        s.Mix(Voice(0.7, {640, 780}, {{0, 0.25, 950, 2100}, {0.2, 0.7, 1100, 2300}}, 4021).Tremolo(6, 0.15).Fade(0.03, 0.3));
        // This glide is twice the voice's 640 to 780 at both ends, so it follows an octave above,
        // entering 0.02 later.
        s.Mix(Tone(Sine, 0.7, {1280, 1560}, 0.12, {0.05, 0.3}, {6, 0.006}), 0.02);
        s.Mix(Noise(0.65, 4022, 0.4).BandPass(1100, 0.9).Tremolo(9, 0.9).Fade(0.05, 0.3), 0.35, 0.6);
        Ring(s, 1568, 0.72, 0.4);
        Ring(s, 2093, 0.8, 0.4);
        Ring(s, 2637, 0.88, 0.4);
        return s.HighPass(250).Normalize(0.8).Echo(0.15, 0.25, 0.25, 0.3);
    }},
    {"guardian.alert.seraph.shadow", [] {
        auto s = Silence(1.7);
        // The spans share 0.3 to 0.35, so the vowel passes from one to the next without a hole,
        // and both voices use the one list to stay aligned.
        const Vowels v{{0, 0.35, 520, 1000}, {0.3, 0.9, 680, 1200}};
        // The second voice begins 3 Hz above the first and ends 2 Hz below it, which roughens the
        // growl. Tremolo and fade are applied to the pair after mixing, so both voices pulse
        // together.
        s.Mix(
            Voice(0.9, {150, 122}, v, 4031).Mix(Voice(0.9, {153, 120}, v, 4033), 0, 0.5).Tremolo(21, 0.35).Fade(0.04, 0.35));
        s.Mix(Noise(0.8, 4034, 0.3).BandPass(1000, 1.3).Tremolo(21, 0.6).Fade(0.05, 0.3), 0.02, 0.5);
        s.Mix(Noise(0.5, 4035, 0.4).BandPass(600, 1).Tremolo(6, 0.9).Fade(0.03, 0.25), 0.55, 0.6);
        s.Mix(Noise(0.45, 4036, 0.4).BandPass(1800, 0.9).Fade(0.05, 0.3), 0.95, 0.6);
        Dice dice(4037);
        for (int n = 0; n < 5; ++n)
        {
            const int seed = dice.Seed();
            const double u1 = dice.Roll();
            s.Mix(Spark(seed), 1 + 0.5 * u1, 0.6);
        }
        return s.HighPass(60).Normalize(0.82);
    }},
    {"guardian.idle.seraph", [] {
        auto s = Silence(1);
        s.Mix(Noise(0.45, 4041, 0.3).BandPass(1200, 0.9).Tremolo(7, 0.85).Fade(0.05, 0.2), 0, 0.6);
        s.Mix(Voice(0.42, {560, 540}, {{0, 0.42, 420, 950}}, 4043).Fade(0.06, 0.18), 0.28, 0.7);
        s.Mix(Pluck(Sine, 0.35, 2637, 0.1, 0.14, 0.4), 0.66);
        return s.HighPass(200).Normalize(0.55);
    }},
    {"guardian.idle.seraph.shadow", [] {
        auto s = Silence(1);
        s.Mix(Voice(0.5, {138, 124}, {{0, 0.5, 500, 980}}, 4051).Tremolo(19, 0.4).Fade(0.05, 0.2));
        s.Mix(Noise(0.3, 4052, 0.35).BandPass(1700, 1).Fade(0.02, 0.25), 0.55, 0.7);
        s.Mix(Spark(4053), 0.62, 0.6);
        s.Mix(Spark(4054), 0.74, 0.5);
        return s.HighPass(60).Normalize(0.55);
    }},
    {"hatch.fractured", [] {
        auto s = Silence(1.3);
        // Rows are time, pitch and seed here, with the time first. The pluck sits at 0.7 of the
        // noise centre, so 3000 gives 2100 Hz and each crack has a body that moves with it.
        for (auto [t, hz, seed] : Rows<3>{{0, 3000, 4061}, {0.09, 3400, 4062}, {0.17, 2700, 4063}})
        {
            s.Mix(Noise(0.04, seed, 0.8).BandPass(hz, 1.6).Fade(0.0005, 0.03), t);
            s.Mix(Pluck(Sine, 0.2, 0.7 * hz, 0.12, 0.06), t);
        }
        s.Mix(RisingWhoosh(0.55, 4064, {500, 3000}, 0.3), 0.2);
        s.Mix(Tone(Saw, 0.7, {110, 230}, 0.2, {0.05, 0.35}).LowPass(950, 2), 0.25);
        return s.HighPass(50).Normalize(0.6).Echo(0.18, 0.3, 0.3, 0.3);
    }},
    {"hatch.luminous", [] {
        auto s = Silence(1.5);
        s.Mix(Tone(Sine, 1, 2093, 0.06, {0.3, 0.5}).Mix(Tone(Sine, 1, 2637, 0.05, {0.3, 0.5})).Tremolo(10, 0.6));
        for (auto [i, m] : Numbered({72, 76, 79, 84, 88}))
            s.Mix(Pluck(Sine, 0.6, Note(m), 0.16, 0.22, 0.4), 0.1 + 0.07 * i);
        for (double hz : {261.6, 392.0, 523.3})
            s.Mix(Tone(Sine, 1.1, hz, 0.08, {0.3, 0.6}), 0.25);
        return s.Normalize(0.6).Echo(0.2, 0.3, 0.3, 0.4);
    }},
    {"charm.on", [] {
        auto s = Silence(1.3);
        Ring(s, 1568, 0, 0.55);
        Ring(s, 2093, 0.12, 0.5);
        Dice dice(4071);
        for (int i = 0; i < 7; ++i)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // The shift of up to 0.02 is less than the 0.06 step, so the order holds. The last
            // sparkle, i = 6, starts between 0.56 and 0.58.
            s.Mix(Pluck(Sine, 0.12, 2600 + 1500 * u1, 0.12, 0.03, 0.5), 0.2 + 0.06 * i + 0.02 * u2);
        }
        s.Mix(Tone(Sine, 0.9, 523.3, 0.1, {0.25, 0.5}).Mix(Tone(Sine, 0.9, 784, 0.07, {0.25, 0.5})), 0.15);
        return s.Normalize(0.6);
    }},
    {"charm.off", [] {
        auto s = Silence(1);
        // Starts on the same 1568 as charm.on but steps down to 1174.7 where that one steps up to
        // 2093, so on and off are told apart by direction.
        s.Mix(Pluck(Sine, 0.6, 1568, 0.25, 0.22, 0.3));
        s.Mix(Pluck(Sine, 0.7, 1174.7, 0.25, 0.28, 0.3), 0.2);
        return s.Normalize(0.45);
    }},
    {"whisk.babble", [] {
        auto s = Silence(2.7);
        // WhiskPhrase mixes into s and returns the time at which the phrase ends. Later parts
        // start from that value, so a longer phrase pushes them back, but the 2.7 buffer is a
        // fixed number and has to be checked by hand.
        double end = WhiskPhrase(s, 0.02, 7, 290, 350, 4101, 1);
        end = WhiskPhrase(s, end + 0.12, 6, 320, 430, 4103, 1);
        s.Mix(WhiskSyllable(0.09, {540, 480}, 2, 0, 0.18, 4105), end + 0.06, 0.8);
        s.Mix(WhiskSyllable(0.11, {510, 440}, 2, 0, 0.18, 4107), end + 0.2, 0.75);
        return s.HighPass(150).Fade(0.002, 0.05).Normalize(0.75);
    }},
    {"whisk.babble.2", [] {
        auto s = Silence(2.6);
        double end = WhiskPhrase(s, 0.02, 5, 320, 270, 4171, 1);
        end = WhiskPhrase(s, end + 0.16, 6, 280, 470, 4173, 1);
        for (int k = 0; k < 2; ++k)
            s.Mix(WhiskSyllable(0.1, {270 + 30 * k, 250 + 30 * k}, 4, 0, 0, 4175 + 2 * k), end + 0.1 + 0.16 * k, 0.7);
        return s.HighPass(150).Fade(0.002, 0.05).Normalize(0.75);
    }},
    {"whisk.babble.3", [] {
        auto s = Silence(2.4);
        double end = 0.02;
        // Each phrase starts higher than the last, at 300, 345 and 390. The 0.08 pause is stored
        // in end, also after the third phrase, so the closing syllable begins 0.12 after the last
        // phrase stops.
        for (int k = 0; k < 3; ++k)
            end = WhiskPhrase(s, end, 4, 300 + 45 * k, 340 + 60 * k, 4181 + 2 * k, 1) + 0.08;
        s.Mix(WhiskSyllable(0.22, {470, 540}, 0, 1, 0.1, 4187), end + 0.04);
        return s.HighPass(150).Fade(0.002, 0.05).Normalize(0.75);
    }},
    {"whisk.cackle", [] {
        auto s = Silence(2.1);
        s.Mix(Voice(0.22, {250, 300}, {{0, 0.08, 400, 920}, {0.06, 0.22, 900, 1450}}, 4111).Fade(0.02, 0.05), 0, 0.85);
        double t = 0.26;
        for (int i = 0; i < 5; ++i)
        {
            const double hz = 360 - 18 * i;
            s.Mix(WhiskSyllable(0.1, {hz, 0.9 * hz}, 0, 0, 0.22, 4113 + 3 * i), t, 0.9 - 0.05 * i);
            // The steps shrink from 0.135 to 0.111, so the laugh speeds up while the 0.1 syllables
            // still never overlap. After five of them t is 0.26 + 0.615 = 0.875.
            t += 0.135 - 0.006 * i;
        }
        s.Mix(Voice(0.55, {300, 430}, {{0, 0.55, 900, 1450}}, 4131).Tremolo(9, 0.35).Fade(0.02, 0.18), t + 0.05);
        // The final voice starts at t + 0.05 and is 0.55 long, so it ends at t + 0.6; this breath
        // follows 0.02 later. Changing the length of the voice means changing 0.62.
        s.Mix(Noise(0.18, 4133, 0.25).BandPass(2600, 2).Fade(0.02, 0.12), t + 0.62, 0.6);
        return s.HighPass(150).Normalize(0.78).Echo(0.14, 0.2, 0.2, 0.25);
    }},
    {"whisk.huff", [] {
        auto s = Silence(1.7);
        s.Mix(Voice(0.18, {210, 190}, {{0, 0.18, 300, 1000}}, 4141).Fade(0.02, 0.03), 0, 0.8);
        s.Mix(Noise(0.12, 4142, 0.5).BandPass(1600, 1.1).Fade(0.003, 0.09), 0.17, 0.8);
        // The phrase sinks from 220 to 200 at a level of 0.75, and the syllable after it rises
        // from 300 to 380, so the grumble ends on an upward snap timed from end.
        const double end = WhiskPhrase(s, 0.42, 4, 220, 200, 4143, 0.75);
        s.Mix(WhiskSyllable(0.16, {300, 380}, 0, 0, 0.12, 4147), end + 0.1, 0.95);
        return s.HighPass(130).Fade(0.002, 0.04).Normalize(0.72);
    }},
    {"whisk.pod", [] {
        // The loop is 4.5 - 1.5 = 3 long. In that time 392 and 394 Hz make 1176 and 1182 cycles
        // and their 2 Hz beat makes 6, so the beat comes round exactly at the seam.
        auto s = Drone(4.5, {{Sine, 392, 0.1}, {Sine, 394, 0.1}, {Triangle, 588, 0.035}, {Triangle, 196, 0.05}});
        s.Mix(Noise(4.5, 4151, 0.14).BandPass(1100, 1.3).Tremolo(8, 0.55));
        // The empty braces leave the fades unset, since a loop must not dip at its ends. The
        // wobble of 0.6666667 makes two turns in the loop of 3.
        s.Mix(Tone(Sine, 4.5, 1176, 0.012, {}, {0.6666667, 0.01}));
        return s.Normalize(0.4).MakeLoop(1.5);
    }},
    {"raid.alarm", [] {
        auto s = Silence(2.4);
        for (double t : {0.0, 0.75})
        {
            // Join puts the two sweeps end to end: up from 660 to 1050, then down to 640. They
            // meet at 1050, so the pitch does not jump. Together they last 0.68, which leaves a
            // gap of 0.07 before the second wail at 0.75.
            s.Mix(Join({Tone(Triangle, 0.32, {660, 1050}, 0.22, {0.01, 0.03}),
                        Tone(Triangle, 0.36, {1050, 640}, 0.22, {0.01, 0.08})}),
                  t);
            s.Mix(Tone(Square, 0.22, {233, 220}, 0.14, {0.01, 0.06}).LowPass(1500), t);
            s.Mix(Tone(Square, 0.22, {466, 440}, 0.06, {0.01, 0.06}), t);
        }
        Ring(s, 1568, 1.55, 0.6);
        Ring(s, 1568, 1.75, 0.55);
        return s.LowPass(5000).Normalize(0.72).Echo(0.15, 0.25, 0.25, 0.3);
    }},
    {"raid.start", [] {
        auto s = Silence(1.8);
        s.Mix(Pluck(Sine, 0.5, {130, 65}, 0.6, 0.12));
        s.Mix(Pluck(Triangle, 0.25, {260, 130}, 0.25, 0.06));
        s.Mix(RisingWhoosh(0.7, 4211, {500, 4200}, 0.35), 0, 0.8);
        Dice dice(4212);
        for (int i = 0; i < 9; ++i)
        {
            const auto [u1, u2] = dice.Roll<2>();
            const double hz = 800 + 500 * u2;
            // Each zip sweeps up to 2.6 times its start, so 800 Hz ends at 2080. Levels drop from
            // 1 to 0.52 over the nine, which lets the opening whoosh and thump lead.
            s.Mix(Tone(Sine, 0.08, {hz, 2.6 * hz}, 0.18, {0.004, 0.03}), 0.25 + 0.09 * i + 0.04 * u1, 1 - 0.06 * i);
        }
        for (auto [hz, t] : Rows<2>{{1318.5, 1.1}, {1760, 1.18}})
            s.Mix(Pluck(Sine, 0.5, hz, 0.14, 0.15, 0.3), t);
        return s.HighPass(45).Normalize(0.72).Echo(0.16, 0.25, 0.25, 0.4);
    }},
    {"raid.end", [] {
        auto s = Silence(2.4);
        s.Mix(RisingWhoosh(0.9, 4221, {400, 3000}, 0.35), 0, 0.8);
        s.Mix(RisingWhoosh(0.8, 4222, {600, 3600}, 0.3), 0.25, 0.6);
        for (auto [i, m] : Numbered({72, 76, 79, 84}))
            s.Mix(Pluck(Triangle, i < 3 ? 0.35 : 0.9, Note(m), 0.24, i < 3 ? 0.12 : 0.35, 0.35), 0.95 + 0.11 * i);
        for (int m : {60, 64, 67})
            s.Mix(Tone(Sine, 0.9, Note(m), 0.08, {0.05, 0.5}), 1.28);
        return s.Normalize(0.62).Echo(0.18, 0.28, 0.28, 0.4);
    }},
    {"drone.whine", [] {
        // The loop is 3 - 1 = 2 long, and the rates are chosen to fit: 330 and 333.5 Hz beat 7
        // times, the noise tremolo at 3.5 turns 7 times and the overall tremolo at 7 turns 14
        // times.
        auto s = Drone(3, {{Saw, 330, 0.12}, {Saw, 333.5, 0.1}, {Triangle, 165, 0.06}}).LowPass(2600, 2).HighPass(180);
        s.Mix(Noise(3, 4161, 0.1).BandPass(1500, 1).Tremolo(3.5, 0.4));
        return s.Tremolo(7, 0.15).Normalize(0.45).MakeLoop(1);
    }},
    {"drone.zap", [] {
        auto s = Silence(0.5);
        s.Mix(Noise(0.02, 4171, 0.9).BandPass(3400, 1.2).Fade(0.0005, 0.015));
        s.Mix(Tone(Square, 0.38, {150, 110}, 0.22, {0.002, 0.25}).LowPass(3500).HighPass(200).Tremolo(37, 0.6), 0.005);
        Dice dice(4172);
        for (int n = 0; n < 10; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            const int seed = dice.Seed();
            const double u3 = dice.Roll();
            const double t = 0.3 * u1;
            // Crackles thin out in level as they come later: at t = 0 the level is 1 and at 0.3 it
            // is 0.4. Even the shortest, 0.006, has room for its 0.0045 of fades.
            s.Mix(Noise(0.006 + 0.008 * u2, seed, 0.6).BandPass(2500 + 3000 * u3, 2).Fade(0.0005, 0.004), t, 1 - 2 * t);
        }
        s.Mix(Pluck(Sine, 0.12, {1800, 900}, 0.2, 0.03), 0.01);
        return s.Normalize(0.75);
    }},
    {"drone.zapped", [] {
        auto s = Silence(1.2);
        s.Mix(Noise(0.02, 4181, 0.8).BandPass(3000, 1.2).Fade(0.0005, 0.015));
        s.Mix(Tone(Square, 0.75, {120, 130}, 0.2, {0.005, 0.2}, {9, 0.08}).LowPass(2800).HighPass(200).Tremolo(23, 0.7),
              0.01);
        s.Mix(Tone(Triangle, 0.6, {520, 480}, 0.12, {0.01, 0.2}, {17, 0.06}), 0.05);
        s.Mix(Tone(Sine, 0.35, {300, 640}, 0.22, {0.005, 0.12}, {11, 0.07}), 0.72);
        s.Mix(Noise(0.25, 4182, 0.3).BandPass(1800, 1).Fade(0.02, 0.2), 0.85, 0.6);
        return s.Normalize(0.7);
    }},
    {"drone.down", [] {
        auto s = Silence(1.5);
        s.Mix(Noise(0.03, 4191, 0.9).BandPass(2200, 1).Fade(0.0005, 0.025));
        s.Mix(Pluck(Sine, 0.1, {700, 350}, 0.4, 0.03));
        Dice dice(4192);
        for (int n = 0; n < 9; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Pluck(Sine, 0.1, 2400 + 2200 * u1, 0.12, 0.025), 0.02 + 0.3 * u2);
        }
        const Sound dive = Tone(Saw, 0.85, {330, 95}, 0.16, {0.01, 0.2}).LowPass(2200).HighPass(120);
        // The t squared term makes the flutter speed up: its rate is 11 + 18t, so 11 per second at
        // the start and about 26 at 0.85. The gain swings between 0.1 and 1, so the engine never
        // cuts out completely or goes above its own level.
        s.Mix(Shaped(dive, [](double t) { return 0.55 + 0.45 * sin(2 * Pi * (11 * t + 9 * t * t)); }), 0.04);
        s.Mix(Tone(Sine, 0.8, {1500, 650}, 0.06, {0.05, 0.1}), 0.08);
        // The dive starts at 0.04 and lasts 0.85, ending at 0.89, so the crash falls right after
        // it. The thump shares the 0.9 start and the hiss trails at 0.98.
        Clank(s, 420, 0.9, 0.7, 4193);
        s.Mix(Pluck(Sine, 0.25, {120, 70}, 0.5, 0.06), 0.9);
        s.Mix(Noise(0.45, 4194, 0.25).HighPass(3000).Tremolo(13, 0.6).Fade(0.01, 0.4), 0.98, 0.7);
        return s.HighPass(50).Normalize(0.8);
    }},
    {"samples", [] {
        auto s = Silence(1);
        s.Mix(Bloop(520, 0.4));
        for (auto [hz, t] : Rows<2>{{1568, 0.1}, {2093, 0.18}, {2637, 0.26}})
        {
            s.Mix(Pluck(Sine, 0.5, hz, 0.22, 0.12), t);
            // A quieter, shorter partial at 2.76 times the pitch, about 4328 Hz for 1568. It is
            // not a whole multiple, which makes the pluck sound like glass or metal.
            s.Mix(Pluck(Sine, 0.3, 2.76 * hz, 0.06, 0.05), t);
        }
        s.Mix(Bloop(780, 0.25), 0.3);
        s.Mix(Tone(Sine, 0.4, 3520, 0.04, {0.02, 0.3}).Tremolo(18, 0.8), 0.32);
        return s.Normalize(0.6).Echo(0.12, 0.25, 0.25, 0.25);
    }},
    {"part.get", [] {
        auto s = Silence(1);
        Clank(s, 1250, 0, 0.6, 4201);
        for (int i = 0; i < 3; ++i)
            s.Mix(Noise(0.012, 4202 + i, 0.5).BandPass(3600, 2.5).Fade(0.0005, 0.01), 0.14 + 0.05 * i);
        Ring(s, 1174.7, 0.32, 0.6);
        Ring(s, 1568, 0.44, 0.65);
        return s.Normalize(0.62).Echo(0.13, 0.25, 0.25, 0.3);
    }},
    {"lostpart.twinkle", [] {
        auto s = Silence(0.7);
        for (auto [hz, t] : Rows<2>{{2637, 0}, {3520, 0.05}, {3136, 0.1}})
            s.Mix(Pluck(Sine, 0.5, hz, 0.16, 0.12, 0.2), t);
        s.Mix(Tone(Sine, 0.4, 4186, 0.03, {0.05, 0.3}).Tremolo(14, 0.8), 0.06);
        return s.Normalize(0.4).Echo(0.11, 0.25, 0.25, 0.2);
    }},
    {"mech.warn", [] {
        auto s = Silence(2.8);
        for (int k = 0; k < 2; ++k)
            s.Mix(Klaxon(4231 + k), 0.7 * k, 0.9);
        for (double t : {1.45, 1.95})
            s.Mix(Pluck(Sine, 0.25, 1480, 0.3, 0.08, 0.2).Echo(0.2, 0.4, 0.4, 0.5), t);
        for (double t : {1.6, 1.85, 2.1, 2.35})
            s.Mix(Tone(Square, 0.06, 988, 0.06, {0.003, 0.02}), t);
        return s.LowPass(5000).HighPass(60).Normalize(0.74);
    }},
    {"mech.hum", [] {
        // The pitches and tremolo rates fit a loop of 4.5 - 1.5 = 3: 663 Hz makes 1989 cycles, the
        // tremolo at 1 makes three and the slow one makes one.
        auto s = Drone(4.5, {{Triangle, 220, 0.1}, {Sine, 330, 0.07}, {Sine, 440, 0.035}, {Sine, 663, 0.02}});
        s.Mix(Tone(Square, 4.5, 110, 0.035).LowPass(900, 2));
        s.Mix(Tone(Sine, 4.5, 880, 0.04).Tremolo(1, 0.9));
        s.Mix(Noise(4.5, 4241, 0.08).BandPass(900, 1.2).Tremolo(0.33333334, 0.6));
        return s.Normalize(0.42).MakeLoop(1.5);
    }},
    {"mech.land", [] {
        auto s = Silence(3.8);
        // The gain rises from 0.45 to 1 at t = 1 and the minimum holds it there. Without it the
        // curve would reach about 1.74 by the end of the 2.35 noise.
        const auto nearing = [](double t) { return 0.45 + 0.55 * std::min(t, 1.0); };
        // The fade follows the shaping, so it still brings both ends to silence. The roar ends at
        // 2.35, a little past the impact at 2.25, which hides its cut-off.
        s.Mix(Shaped(Noise(2.35, 4251, 0.6).BandPass(520, 0.7).Tremolo(17, 0.25), nearing).Fade(0.25, 0.06), 0, 0.8);
        s.Mix(Shaped(Noise(2.35, 4252, 0.25).HighPass(2500), nearing).Fade(0.25, 0.06), 0, 0.6);
        // The impact is spread over several layers that share 2.25, with a second clank 0.04 later
        // so that it sounds like more than one part hitting. Move them together.
        s.Mix(Pluck(Sine, 0.7, {88, 46}, 0.9, 0.16), 2.25);
        s.Mix(Pluck(Triangle, 0.3, {176, 100}, 0.4, 0.06), 2.25);
        Clank(s, 190, 2.25, 1, 4253);
        Clank(s, 233, 2.29, 0.8, 4254);
        s.Mix(Noise(0.25, 4255, 0.6).LowPass(1200, 2).Fade(0.001, 0.2), 2.25, 1.1);
        s.Mix(Noise(0.6, 4256, 0.35).HighPass(2200).Fade(0.02, 0.45), 2.37, 0.8);
        s.Mix(Servo(0.5, {300, 560}, 4257, 0.6), 2.7);
        s.Mix(Tone(Square, 0.09, 880, 0.08, {0.003, 0.03}), 3.25);
        s.Mix(Tone(Square, 0.12, 1318.5, 0.08, {0.003, 0.04}), 3.38);
        return s.HighPass(40).Normalize(0.86);
    }},
    {"mech.step", [] {
        auto s = Silence(0.55);
        s.Mix(Pluck(Sine, 0.4, {100, 55}, 0.6, 0.08));
        s.Mix(Pluck(Triangle, 0.16, {200, 120}, 0.3, 0.04));
        Clank(s, 270, 0, 0.7, 4261);
        s.Mix(Noise(0.2, 4262, 0.2).HighPass(2800).Fade(0.02, 0.15), 0.08, 0.6);
        return s.HighPass(45).Normalize(0.7);
    }},
    {"mech.servo", [] {
        auto s = Silence(0.75);
        s.Mix(Servo(0.32, {360, 640}, 4271, 0.7));
        // Starts at 640, the pitch the first servo ends on, and overlaps it by 0.02, so the motor
        // seems to turn round and not to stop.
        s.Mix(Servo(0.28, {640, 420}, 4272, 0.6), 0.3);
        s.Mix(Noise(0.015, 4273, 0.5).BandPass(3000, 2).Fade(0.0005, 0.012), 0.6);
        return s.Normalize(0.55);
    }},
    {"mech.launch", [] {
        auto s = Silence(1.2);
        for (int i = 0; i < 3; ++i)
        {
            const double t = 0.09 * i;
            s.Mix(Noise(0.28, 4281 + i, 0.6).BandPass(650, 0.9).Fade(0.003, 0.24), t, 0.9);
            s.Mix(Pluck(Sine, 0.2, {160, 90}, 0.45, 0.05), t);
            // Both ends of the whistle rise per rocket, 900 to 1900, 980 to 2020 and 1060 to 2140,
            // so the three launches can be told apart although they are only 0.09 apart.
            s.Mix(Tone(Sine, 0.75, {900 + 80 * i, 1900 + 120 * i}, 0.06, {0.05, 0.4}), t + 0.05);
        }
        return s.HighPass(50).Normalize(0.72);
    }},
    {"mech.boom", [] {
        auto s = Silence(1);
        s.Mix(Pluck(Sine, 0.6, {95, 45}, 0.85, 0.14));
        s.Mix(Pluck(Triangle, 0.25, {190, 100}, 0.35, 0.05));
        s.Mix(Noise(0.4, 4291, 0.7).LowPass(1600, 2).Fade(0.001, 0.36), 0, 1.2);
        Dice dice(4292);
        for (int n = 0; n < 10; ++n)
        {
            const double u1 = dice.Roll();
            const int seed = dice.Seed();
            const double u2 = dice.Roll();
            const double t = 0.08 + 0.55 * u1;
            // The debris gets quieter with time: a level of 1 at t = 0.08 and 0.34 at the latest
            // start, 0.63. The seed is drawn between the two rolls, and moving it would change the
            // numbers that follow.
            s.Mix(Noise(0.01, seed, 0.5).BandPass(1600 + 2000 * u2, 2).Fade(0.0005, 0.008), t, 1 - 1.2 * (t - 0.08));
        }
        s.Mix(Noise(0.4, 4293, 0.25).BandPass(500, 0.9).Fade(0.08, 0.3), 0.25, 0.6);
        return s.HighPass(40).Normalize(0.85);
    }},
    {"mech.charge", [] {
        auto s = Silence(1.8);
        // The fade-in takes 1.62 of the 1.8, so the tone keeps growing almost to the end and then
        // stops short with a 0.01 fade. The sine below runs an octave higher with the same fades.
        s.Mix(Tone(Saw, 1.8, {220, 880}, 0.18, {1.62, 0.01}).LowPass(2600, 2).HighPass(160));
        s.Mix(Tone(Sine, 1.8, {440, 1760}, 0.12, {1.62, 0.01}, {9, 0.01}));
        Dice dice(4301);
        for (double t = 0.2; t < 1.75;)
        {
            const int seed = dice.Seed();
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Noise(0.008, seed, 0.6).BandPass(3000 + 2500 * u1, 2).Fade(0.0005, 0.006), t, 0.3 + 0.7 * t / 1.8);
            // The gap shrinks from about 0.15 near the start to about 0.09 near the end, plus up
            // to 0.04 at random, so the crackle quickens. It stays above zero for rolls from 0 to
            // 1, which is what ends the loop.
            t += 0.16 - 0.07 * t / 1.8 + 0.04 * u2;
        }
        return s.Normalize(0.7);
    }},
    {"mech.beam", [] {
        auto s = Silence(1.45);
        // The second saw is 1.5 times the first at both ends, 165 to 110 and 147 to 98, so the
        // interval holds as the beam sags. Filters and tremolo come after the mix and treat the
        // pair as one.
        s.Mix(Tone(Saw, 1.15, {110, 98}, 0.22, {0.02, 0.25})
                  .Mix(Tone(Saw, 1.15, {165, 147}, 0.16, {0.02, 0.25}))
                  .LowPass(2400, 2)
                  .HighPass(150)
                  .Tremolo(29, 0.35));
        s.Mix(Noise(1.15, 4311, 0.4).BandPass(2600, 1).Tremolo(17, 0.5).Fade(0.02, 0.3), 0, 0.7);
        s.Mix(RisingWhoosh(1, 4312, {700, 2400}, 0.3), 0.02, 0.7);
        s.Mix(Noise(0.03, 4313, 0.8).BandPass(3200, 1.2).Fade(0.0005, 0.025));
        return s.HighPass(60).Normalize(0.8);
    }},
    {"mech.phase", [] {
        auto s = Silence(2.2);
        s.Mix(Klaxon(4321), 0, 0.9);
        s.Mix(Klaxon(4322), 0.65, 0.8);
        s.Mix(Noise(0.8, 4323, 0.4).HighPass(2000).Fade(0.01, 0.6), 0.15, 0.8);
        Dice dice(4324);
        for (int n = 0; n < 6; ++n)
        {
            const int seed = dice.Seed();
            const double u1 = dice.Roll();
            s.Mix(Spark(seed), 0.2 + 0.9 * u1, 0.8);
        }
        s.Mix(Servo(0.6, {260, 520}, 4325, 0.6), 1.35);
        return s.HighPass(60).Normalize(0.8);
    }},
    {"mech.cell", [] {
        auto s = Silence(1.6);
        s.Mix(Noise(0.03, 4331, 1).BandPass(3200, 1).Fade(0.0005, 0.025));
        Ring(s, 1760, 0, 0.5);
        s.Mix(Tone(Square, 0.5, {900, 200}, 0.1, {0.005, 0.2}).LowPass(3000).Tremolo(31, 0.6), 0.02);
        Dice dice(4332);
        for (int n = 0; n < 8; ++n)
        {
            const int seed = dice.Seed();
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Noise(0.008, seed, 0.5).BandPass(3500 + 2000 * u1, 2).Fade(0.0005, 0.006), 0.03 + 0.4 * u2, 0.8);
        }
        // The pair runs from high to low, so the whoosh falls. It ends at 1.05, just before the
        // clank and thump that share 1.1.
        s.Mix(RisingWhoosh(0.6, 4333, {1400, 350}, 0.3), 0.45);
        Clank(s, 330, 1.1, 0.8, 4334);
        s.Mix(Pluck(Sine, 0.3, {110, 60}, 0.6, 0.07), 1.1);
        return s.HighPass(45).Normalize(0.8);
    }},
    {"mech.arm", [] {
        auto s = Silence(2);
        s.Mix(Tone(Saw, 0.5, {950, 520}, 0.18, {0.01, 0.15}, {31, 0.03}).BandPass(1500, 2.5), 0.02);
        for (double t : {0.0, 0.12, 0.21})
        {
            // Taking the seed from the start time gives each of the three snaps its own noise
            // without a separate counter.
            s.Mix(Noise(0.02, SeedAt(4341, 100, t), 0.8).BandPass(2600, 1.4).Fade(0.0005, 0.015), t);
            s.Mix(Pluck(Triangle, 0.08, {1400, 900}, 0.2, 0.02), t);
        }
        Dice dice(4345);
        for (int n = 0; n < 8; ++n)
        {
            const int seed = dice.Seed();
            const double u1 = dice.Roll();
            s.Mix(Spark(seed), 0.05 + 0.5 * u1, 0.9);
        }
        // Falls from 1100 to 280 and ends at 0.4 + 0.7 = 1.1, exactly when the arm hits the ground
        // in the lines below. A new length or start here means moving the impact layers.
        s.Mix(RisingWhoosh(0.7, 4346, {1100, 280}, 0.32), 0.4);
        s.Mix(Pluck(Sine, 0.6, {82, 45}, 0.85, 0.13), 1.1);
        Clank(s, 150, 1.1, 1, 4347);
        Clank(s, 205, 1.13, 0.7, 4348);
        s.Mix(Noise(0.35, 4349, 0.4).LowPass(1000, 2).Fade(0.003, 0.3), 1.1, 0.9);
        return s.HighPass(40).Normalize(0.85);
    }},
    {"mech.won", [] {
        auto s = Silence(5);
        s.Mix(Tone(Saw, 1.25, {520, 120}, 0.16, {0.02, 0.2}).LowPass(2000, 2).HighPass(120));
        s.Mix(Tone(Saw, 1.1, {150, 105}, 0.12, {0.15, 0.2}, {7, 0.03}).BandPass(700, 2.5), 0.1);
        s.Mix(Pluck(Sine, 0.6, {80, 44}, 0.55, 0.14), 1.3);
        Clank(s, 160, 1.3, 0.7, 4351);
        Clank(s, 215, 1.33, 0.55, 4352);
        s.Mix(Noise(0.3, 4353, 0.5).LowPass(1400, 2).Fade(0.002, 0.25), 1.3, 0.65);
        s.Mix(Pluck(Sine, 0.7, {100, 46}, 0.6, 0.16), 1.5);
        s.Mix(Noise(0.45, 4354, 0.7).LowPass(2200, 2).Fade(0.001, 0.4), 1.5, 0.75);
        Dice dice(4355);
        for (int n = 0; n < 14; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            const double t = 1.55 + 0.7 * u1;
            const double hz = 700 + 1600 * u2;
            s.Mix(Pluck(Triangle, 0.12, {hz, 0.8 * hz}, 0.16, 0.03), t);
        }
        // These sparks keep drawing from the dice used by the debris above, so changing the number
        // of debris pieces alters the sparks as well.
        for (int n = 0; n < 8; ++n)
        {
            const int seed = dice.Seed();
            const double u1 = dice.Roll();
            s.Mix(Spark(seed), 1.5 + 0.6 * u1, 0.8);
        }
        for (auto [i, m] : Numbered({60, 64, 67, 72}))
            s.Mix(Brass(0.16, Note(m), 0.16), 2.05 + 0.13 * i);
        for (int m : {72, 76, 79})
            s.Mix(Brass(1.5, Note(m), 0.13), 2.57);
        s.Mix(Tone(Triangle, 1.6, Note(48), 0.22, {0.02, 0.7}), 2.57);
        for (auto [i, m] : Numbered({72, 74, 76, 79, 81, 84}))
            s.Mix(Pluck(Sine, 0.25, Note(m), 0.14, 0.06, 0.6), 2.15 + 0.06 * i);
        Ring(s, 1046.5, 2.6, 0.5);
        Ring(s, 1568, 2.75, 0.5);
        Ring(s, 2093, 2.9, 0.5);
        return s.HighPass(40).LowPass(6500).Normalize(0.8).Echo(0.22, 0.3, 0.3, 0.5);
    }},
    {"mech.failed", [] {
        auto s = Silence(4.8);
        // The saw lasts 1.8 and the clank and thump start at 1.8, so the power-down runs straight
        // into the fall. The sine below glides an octave above it.
        s.Mix(Tone(Saw, 1.8, {640, 70}, 0.18, {0.02, 0.4}).LowPass(1600, 2).HighPass(60));
        s.Mix(Tone(Sine, 1.6, {1280, 140}, 0.05, {0.02, 0.4}), 0.05);
        Clank(s, 180, 1.8, 0.7, 4361);
        s.Mix(Pluck(Sine, 0.4, {95, 50}, 0.6, 0.1), 1.8);
        s.Mix(Noise(0.5, 4362, 0.25).HighPass(2400).Fade(0.02, 0.4), 1.85, 0.6);
        s.Mix(Tone(Sine, 1.1, {300, 2400}, 0.2, {0.05, 0.2}, {7, 0.01}), 2.5);
        s.Mix(RisingWhoosh(1.1, 4363, {500, 5000}, 0.3), 2.5, 0.8);
        Dice dice(4364);
        for (int n = 0; n < 8; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Pluck(Sine, 0.4, 2000 + 2000 * u1, 0.08, 0.1, 0.3), 2.8 + 0.7 * u2);
        }
        s.Mix(Tone(Triangle, 0.32, {Note(55), Note(54)}, 0.28, {0.02, 0.1}), 3.75);
        // Follows the previous tone, which ends at 3.75 + 0.32 = 4.07. Both slide down, the second
        // further and for longer, and it ends at 4.68, inside the 4.8 buffer.
        s.Mix(Tone(Triangle, 0.6, {Note(52), Note(47)}, 0.28, {0.02, 0.35}, {5, 0.012}), 4.08);
        return s.HighPass(40).LowPass(5000).Normalize(0.7);
    }},
    {"lab.bubble", [] {
        auto s = Silence(6);
        Dice dice(4371);
        // Bubbles start before 5.85 and last at most 0.12, so even the latest ends inside the 6
        // buffer. A longer bubble needs an earlier limit.
        for (double t = 0.03; t < 5.85;)
        {
            // All five numbers are drawn at once so that their order is fixed: pitch, length,
            // sweep, level and the gap to the next bubble. The gap is 0.08 to 0.3, so time moves
            // on in each pass.
            const auto [u1, u2, u3, u4, u5] = dice.Roll<5>();
            const double hz = 260 + 420 * u1;
            s.Mix(Tone(Sine, 0.07 + 0.05 * u2, {hz, hz * (1.7 + 0.6 * u3)}, 0.18, {0.004, 0.04}), t, 0.5 + 0.5 * u4);
            t += 0.08 + 0.22 * u5;
        }
        // The steady tones fit the loop of 6 - 1.5 = 4.5 in whole cycles: 220 Hz makes 990, 330
        // makes 1485 and 120 makes 540.
        s.Mix(Tone(Triangle, 6, 220, 0.035));
        s.Mix(Tone(Sine, 6, 330, 0.02));
        s.Mix(Tone(Square, 6, 120, 0.025).LowPass(1400, 2));
        return s.HighPass(120).Normalize(0.35).MakeLoop(1.5);
    }},
    {"lab.offer", [] {
        auto s = Silence(2.3);
        s.Mix(Servo(0.7, {180, 620}, 4381, 0.6));
        Ring(s, 1568, 0.12, 0.45);
        Ring(s, 1760, 0.32, 0.45);
        Ring(s, 2093, 0.52, 0.45);
        Dice dice(4382);
        for (double t = 0.6; t < 1.35;)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // The level climbs from 0.5 at t = 0.6 toward 1 at 1.35, with 0.75 halfway at 0.975.
            // The 0.75 in the formula is the length of that span and has to change with the loop
            // limits.
            s.Mix(Bloop(300 + 500 * u1, 0.2), t, 0.5 + 0.5 * (t - 0.6) / 0.75);
            t += 0.03 + 0.05 * u2;
        }
        s.Mix(Noise(0.02, 4383, 0.8).BandPass(3200, 1.2).Fade(0.0005, 0.015), 1.4);
        s.Mix(Tone(Square, 0.2, {140, 110}, 0.15, {0.002, 0.15}).LowPass(3000).HighPass(200), 1.4);
        s.Mix(Pluck(Sine, 0.2, {520, 1040}, 0.5, 0.05), 1.58);
        for (auto [hz, t] : Rows<2>{{1318.5, 1.65}, {1975.5, 1.72}})
            s.Mix(Pluck(Triangle, 0.5, hz, 0.2, 0.14, 0.35), t);
        return s.HighPass(80).Normalize(0.7).Echo(0.15, 0.25, 0.25, 0.3);
    }},
    {"shop.chime", [] {
        auto s = Silence(1.3);
        Ring(s, 1318.5, 0, 0.7);
        Ring(s, 1046.5, 0.2, 0.7);
        s.Mix(Tone(Sine, 0.3, {600, 1500}, 0.12, {0.02, 0.1}, {12, 0.03}), 0.05);
        s.Mix(Bloop(700, 0.18), 0.32);
        s.Mix(Tone(Sine, 0.4, 3136, 0.04, {0.02, 0.3}).Tremolo(15, 0.8), 0.25);
        return s.Normalize(0.6).Echo(0.14, 0.25, 0.25, 0.3);
    }},
    {"pity.top", [] {
        auto s = Silence(3);
        Dice dice(4391);
        for (double t = 0; t < 0.8; t += 0.035)
        {
            // The seed is the one draw in this loop, so it can stay inside the call. The loop
            // makes 23 ticks, the last at 0.77, and the sparkles further down use the same dice,
            // so a different tick count changes them too.
            const Sound tick = Noise(0.05, dice.Seed(), 0.5)
                                   .BandPass(1800, 0.9)
                                   .Fade(0.001, 0.04)
                                   .Mix(Pluck(Sine, 0.05, {210, 150}, 0.2, 0.02));
            // The roll grows louder as it goes, from 0.3 at the start to about 0.88 on the last
            // tick, leading into the brass at 0.82.
            s.Mix(tick, t, 0.3 + 0.6 * t / 0.8);
        }
        for (auto [i, m] : Numbered({67, 72, 76}))
            s.Mix(Brass(0.14, Note(m), 0.16), 0.82 + 0.12 * i);
        for (int m : {72, 76, 79, 84})
            s.Mix(Brass(1.3, Note(m), 0.11), 1.2);
        s.Mix(Tone(Triangle, 1.4, Note(48), 0.2, {0.02, 0.6}), 1.2);
        Ring(s, 1568, 1.22, 0.45);
        Ring(s, 2093, 1.36, 0.45);
        Ring(s, 2637, 1.5, 0.45);
        for (int n = 0; n < 8; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Pluck(Sine, 0.4, 2400 + 1800 * u1, 0.07, 0.1, 0.3), 1.3 + 0.9 * u2);
        }
        return s.LowPass(6500).Normalize(0.75).Echo(0.2, 0.3, 0.3, 0.5);
    }},
    {"vault.clank", [] {
        auto s = Silence(0.4);
        s.Mix(Noise(0.012, 4401, 0.6).BandPass(3800, 2).Fade(0.0005, 0.01));
        Clank(s, 520, 0.015, 0.8, 4402);
        s.Mix(Pluck(Sine, 0.15, {150, 90}, 0.4, 0.04), 0.015);
        return s.HighPass(60).Normalize(0.6);
    }},
    {"vault.open", [] {
        auto s = Silence(3.4);
        for (int i = 0; i < 3; ++i)
        {
            s.Mix(Noise(0.12, 4411 + i, 0.3).BandPass(1700, 2).Fade(0.01, 0.05), 0.2 * i);
            // Each clank falls 0.11 into its 0.12 ratchet noise, so the bolt lands as the noise
            // dies away. The pitches step up through 300, 340 and 380.
            Clank(s, 300 + 40 * i, 0.2 * i + 0.11, 0.8, 4414 + i);
        }
        s.Mix(Tone(Saw, 0.85, {150, 115}, 0.22, {0.08, 0.25}, {9, 0.03}).BandPass(760, 2.8), 0.62);
        for (double hz : {1046.5, 1318.5, 1568.0, 2093.0})
            s.Mix(Tone(Sine, 1.4, hz, 0.05, {0.5, 0.6}).Tremolo(7 + hz / 1000.0, 0.4), 1);
        s.Mix(RisingWhoosh(0.7, 4418, {600, 4000}, 0.22), 1, 0.7);
        s.Mix(Brass(0.18, Note(72), 0.16), 1.75);
        for (int m : {79, 76, 72})
            s.Mix(Brass(0.9, Note(m), 0.12), 1.95);
        Ring(s, 2093, 1.95, 0.5);
        return s.HighPass(50).LowPass(6500).Normalize(0.74).Echo(0.2, 0.3, 0.3, 0.5);
    }},
};

// Recipes and Joined sit in an unnamed namespace, so the forest effects can use the same two names
// without a clash at link time. The constexpr table is ready before this run-time call reads it.
const bool Joined = Register(Recipes, 32);

}

}
