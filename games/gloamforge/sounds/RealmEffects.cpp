/*
 * Fills a table of named sound recipes and registers it with the sound bank while its constants
 * are initialized. The functions capture nothing and keep no state between calls, so a recipe can
 * be changed without touching its neighbours. Single events are built on silence or a decaying
 * layer, while steady ones are made of long, level layers and finish with MakeLoop. Recipes,
 * Joined and the rest sit in an unnamed namespace, so another source file can use the same names.
 */
#include "platform/audio/bank/Notation.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

using namespace Platform;
using namespace SoundBank;

/// The ember deep, the far isles, the elder and the ending.
constexpr Recipe Recipes[] = {
    {"wailer.wail", [] {
        // The vowels overlap by 0.2 s, from 1.1 to 1.3 and from 2.2 to 2.4 s, and the last ends
        // with the voices at 3.4 s. A longer wail needs a longer last row.
        const Vowels v{{0, 1.3, 340, 820}, {1.1, 2.4, 520, 960}, {2.2, 3.4, 360, 760}};
        // The second voice starts 6 Hz above the first and ends 6 Hz below, so the two drift
        // through unison halfway and sound like more than one throat.
        auto s = Voice(3.4, {300, 190}, v, 2101)
                     .Mix(Voice(3.4, {306, 184}, v, 2103), 0, 0.55)
                     .Tremolo(4.3, 0.35)
                     .Tremolo(0.7, 0.25, 0.9)
                     .Fade(0.6, 1.1);
        s.Mix(Noise(3.4, 2105, 0.3).BandPass(900, 1.1).Fade(0.6, 1.2), 0, 0.25);
        return s.LowPass(2200).Normalize(0.75).Echo(0.34, 0.4, 0.45, 0.9);
    }},
    {"wailer.aim", [] {
        auto s = Silence(1);
        // Three layers grow together and stop between 0.85 and 0.9 s, so the tension breaks off
        // just before the sound ends.
        s.Mix(Rising(Noise(0.85, 2111, 0.6).BandPass(700, 1.2)).Fade(0.05, 0.04), 0, 0.6);
        s.Mix(Tone(Saw, 0.9, {70, 150}, 0.5, {0.2, 0.03}, {7, 0.04}).LowPass(520, 2));
        s.Mix(Rising(Brown(0.9, 2112, 0.6).BandPass(420, 0.9)).Normalize(0.4).Fade(0.05, 0.03));
        return s.Fade(0.02, 0.06).Normalize(0.6);
    }},
    {"fireball.shoot", [] {
        auto s = Silence(0.9);
        s.Mix(Decaying(Noise(0.35, 2121, 0.9).LowPass(900, 2), 0.09).Normalize(0.8));
        s.Mix(Pluck(Sine, 0.5, {110, 55}, 0.7, 0.14));
        s.Mix(Noise(0.7, 2122, 0.5).BandPass(600, 1.1).Fade(0.05, 0.5), 0.05, 0.5);
        Dice dice(2123);
        for (int k = 0; k < 14; ++k)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // Sparks start between 0.05 and 0.75 s, after the opening thump, and are at most 0.016
            // s long, so they finish inside the 0.9 s.
            s.Mix(Noise(0.006 + 0.01 * u1, 2124 + k, 1).HighPass(1800).Fade(0.0005, 0.005), 0.05 + 0.7 * u2, 0.35);
        }
        return s.Normalize(0.7);
    }},
    {"fireball.fly", [] {
        auto s = Brown(2, 2131, 0.7).LowPass(700, 2).Normalize(0.8);
        s.Mix(Noise(2, 2132, 0.3).BandPass(1500, 0.8).Tremolo(11, 0.6), 0, 0.4);
        // The pulsing is applied to the roar before the sparks are mixed in. Moved below the loop,
        // it would make the sparks louder and softer as well.
        s.Tremolo(5, 0.25);
        Dice dice(2133);
        for (int k = 0; k < 10; ++k)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // The latest spark ends at 1.95 + 0.014 = 1.964 s, short of the 2 s at which the
            // loop's material stops.
            s.Mix(Noise(0.006 + 0.008 * u1, 2134 + k, 1).HighPass(2000).Fade(0.0005, 0.004), 1.95 * u2, 0.4);
        }
        return s.Normalize(0.55).MakeLoop(0.3);
    }},
    {"fireball.burst", [] {
        auto s = Silence(1.8);
        s.Mix(Pluck(Sine, 1, {72, 30}, 1, 0.3));
        // The time is in seconds, so the blast is down to about 0.14 of its strength after half a
        // second. The fade then takes the small remainder to zero at 1.1 s.
        s.Mix(Shaped(Noise(1.1, 2141, 0.9).BandPass(700, 0.7), [](double t) { return exp(-4 * t); })
                  .Fade(0.002, 0.2)
                  .Normalize(0.8));
        s.Mix(Noise(0.06, 2142, 1).BandPass(2200, 0.8).Fade(0.001, 0.05), 0, 0.6);
        Dice dice(2143);
        for (int k = 0; k < 30; ++k)
        {
            const auto [u1, u2, u3] = dice.Roll<3>();
            // Embers crowd towards the blast: a roll of 0.5 gives 0.15 + 1.5 * 0.354 = 0.68 s with
            // a gain of about 0.31. The latest start is 1.65 s, where the gain is still above
            // zero.
            const double t = 0.15 + 1.5 * pow(u1, 1.5);
            s.Mix(Noise(0.006 + 0.012 * u2, 2144 + k, 1).HighPass(1600 + 2000 * u3).Fade(0.0005, 0.005), t,
                  0.5 * (1 - t / 1.8));
        }
        // Driving a sound already levelled to 1 keeps the amount of distortion the same when a
        // layer's gain is changed. The second levelling sets the loudness after the drive has
        // altered it.
        return Driven(s.Normalize(1), 1.5).Normalize(0.85).Echo(0.24, 0.3, 0.3, 0.6);
    }},
    {"fireball.return", [] {
        auto s = Silence(0.9);
        s.Mix(Noise(0.05, 2151, 1).BandPass(1400, 0.9).Fade(0.0005, 0.045));
        s.Mix(Pluck(Triangle, 0.2, {160, 90}, 0.6, 0.05));
        // After the blow, seven bands rise by a factor of 1.3 from 380 Hz to about 1830 Hz. Their
        // gain falls from 0.75 to 0.27, so the sound seems to move away.
        for (int p = 0; p < 7; ++p)
            s.Mix(Noise(0.2, 2152 + p, 0.7).BandPass(380 * pow(1.3, p), 1.2).Fade(0.04, 0.12), 0.04 + 0.09 * p,
                  0.75 - 0.08 * p);
        return s.Fade(0.001, 0.2).Normalize(0.7);
    }},
    {"spirit.breath", [] {
        auto s = Noise(3, 2161, 0.6).BandPass(520, 0.9).Tremolo(0.8, 0.75).Normalize(0.8);
        // The buzz is levelled to 0.2 by itself before it is mixed in, so its share beside the
        // breath stays put if its filter or pulsing is changed.
        s.Mix(Tone(Square, 3, 180, 0.12, {0, 0}, {}, 0.01).BandPass(1300, 3).Tremolo(9, 0.85).Normalize(0.2));
        s.Mix(Tone(Sine, 3, 98, 0.2));
        return s.Normalize(0.45).MakeLoop(0.5);
    }},
    {"spirit.flare", [] {
        auto s = Silence(1.1);
        // Eight bands climb from 400 Hz to about 1900 Hz and grow from 0.4 to 0.96. A band lasts
        // 0.25 s and the next starts after 0.1 s, so they merge into one flare.
        for (int p = 0; p < 8; ++p)
            s.Mix(Noise(0.25, 2171 + p, 0.6).BandPass(400 * pow(1.25, p), 1.1).Fade(0.06, 0.12), 0.1 * p, 0.4 + 0.08 * p);
        s.Mix(Tone(Saw, 0.9, {90, 140}, 0.3, {0.3, 0.2}).LowPass(400, 2), 0, 0.7);
        Dice dice(2179);
        for (int k = 0; k < 16; ++k)
        {
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Noise(0.006 + 0.01 * u1, 2180 + k, 1).HighPass(2200).Fade(0.0005, 0.005), 0.2 + 0.85 * u2, 0.35);
        }
        return s.LowPass(6000).Fade(0.03, 0.12).Normalize(0.65);
    }},
    {"spirit.bolt", [] {
        auto s = Decaying(Noise(0.4, 2201, 0.8).HighPass(1800), 0.08).Fade(0.002, 0.1);
        s.Mix(Tone(Saw, 0.3, {900, 280}, 0.25, {0.003, 0.2}).BandPass(1100, 1.5));
        return s.Normalize(0.6);
    }},
    {"blackbone.rattle", [] {
        auto s = Silence(0.7);
        Dice dice(2211);
        for (int i = 0; i < 9; ++i)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // Nine rattles fall into three groups of three by integer division and remainder: i =
            // 7 gives 0.2 * 2 + 0.035 * 1 = 0.435 s plus up to 0.015. A group is done starting its
            // rattles within 0.085 s, so a pause is heard before the next.
            const double t = 0.2 * (i / 3) + 0.035 * (i % 3) + 0.015 * u1;
            s.Mix(Pluck(Triangle, 0.08, 380 + 320 * u2, 0.35, 0.025), t);
            s.Mix(Noise(0.012, 2212 + i, 0.6).BandPass(1800, 2).Fade(0.0005, 0.01), t, 0.6);
        }
        return s.LowPass(4000).Normalize(0.55);
    }},
    {"blackbone.strike", [] {
        auto s = Silence(0.9);
        // The swing swells and fades as half a sine wave, with its peak at 0.14 s. The blow at
        // 0.22 s falls in its tail, and the ring follows 0.01 s later.
        s.Mix(Swelling(Noise(0.28, 2221, 0.7).BandPass(700, 1.3), [](double p) { return sin(Pi * p); }));
        s.Mix(Pluck(Sine, 0.3, {105, 60}, 0.8, 0.07), 0.22);
        s.Mix(Noise(0.06, 2222, 0.9).LowPass(900, 2).Fade(0.001, 0.05), 0.22);
        // The two ringing notes, 523 and 554 Hz, are about a semitone apart, so the metal sounds
        // sour instead of tuned.
        s.Mix(Pluck(Sine, 0.6, 523, 0.12, 0.25, 0.4), 0.23);
        s.Mix(Pluck(Sine, 0.6, 554, 0.08, 0.22), 0.23);
        return s.Normalize(0.7);
    }},
    {"wither.hit", [] {
        // Both tones fall by about the same ratio, 392 to 233 and 415 to 247 Hz, so they keep
        // their clash of a semitone all the way down.
        auto s = Tone(Triangle, 1.4, {392, 233}, 0.3, {0.02, 0.6}, {5, 0.01})
                     .Mix(Tone(Triangle, 1.4, {415, 247}, 0.25, {0.02, 0.6}, {5.5, 0.01}))
                     .LowPass(1800);
        s.Mix(Noise(0.8, 2231, 0.4).BandPass(3000, 1).Tremolo(23, 0.6).Fade(0.01, 0.5), 0, 0.4);
        s.Mix(Noise(0.9, 2232, 0.4).BandPass(900, 1.1).Fade(0.1, 0.6), 0.35, 0.4);
        return s.Normalize(0.6).Echo(0.17, 0.3, 0.3, 0.4);
    }},
    {"boar.grunt", [] {
        auto s = Silence(0.9);
        // The second grunt is longer and deeper: 0.32 s against 0.26, and 94 to 74 Hz against 104
        // to 82. The vowel row ends at 0.32 s to cover it.
        for (int i = 0; i < 2; ++i)
            s.Mix(Voice(0.26 + 0.06 * i, {104 - 10 * i, 82 - 8 * i}, {{0, 0.32, 430, 900}}, 2241 + 2 * i)
                      .Tremolo(31, 0.7)
                      .Mix(Noise(0.22, 2246 + i, 0.3).BandPass(650, 1.4).Fade(0.01, 0.15))
                      .Fade(0.015, 0.1),
                  0.36 * i);
        return s.LowPass(2000).Normalize(0.8);
    }},
    {"boar.rush", [] {
        auto s = Silence(1.2);
        s.Mix(Voice(0.7, {130, 170}, {{0, 0.7, 520, 1100}}, 2251).Tremolo(27, 0.5).Fade(0.03, 0.25));
        // Six hoofbeats, a thud and a scuff at the same offset, run from 0.25 s to 1 s. They start
        // under the voice and go on after it ends at 0.7 s.
        for (int i = 0; i < 6; ++i)
        {
            s.Mix(Pluck(Sine, 0.12, {78, 45}, 0.7, 0.035), 0.25 + 0.15 * i, 0.8);
            s.Mix(Noise(0.04, 2252 + i, 0.5).LowPass(1200).Fade(0.001, 0.03), 0.25 + 0.15 * i, 0.5);
        }
        return s.Normalize(0.8);
    }},
    {"soulsand.step", [] {
        auto s = Silence(0.3);
        s.Mix(Noise(0.16, 2261, 0.5).LowPass(700, 2).Fade(0.01, 0.12));
        s.Mix(Noise(0.14, 2262, 0.25).BandPass(2400, 1.2).Fade(0.02, 0.1), 0.02, 0.6);
        s.Mix(Pluck(Sine, 0.08, {110, 60}, 0.25, 0.03));
        s.Mix(Tone(Sine, 0.22, {620, 560}, 0.04, {0.05, 0.15}), 0.05);
        return s.Normalize(0.45);
    }},
    {"soulflame.crackle", [] {
        auto s = Noise(2.5, 2271, 0.3).BandPass(1100, 0.8).Tremolo(0.8, 0.4);
        Dice dice(2272);
        // The loop has no step of its own because the gap is rolled at the end of the body, from
        // 0.08 to 0.3 s. That gives roughly 8 to 30 crackles. Stopping at 2.45 s leaves room for
        // the longest, 0.023 s, before the end at 2.5.
        for (double t = 0.05; t < 2.45;)
        {
            const double u1 = dice.Roll();
            // With no counter to build a noise seed from, the seed is drawn from the dice. The
            // order of the draws is part of the sound: moving this line would change the values
            // that follow.
            const int seed = dice.Seed();
            const auto [u2, u3] = dice.Roll<2>();
            s.Mix(Noise(0.008 + 0.015 * u1, seed, 0.8).HighPass(1500).Fade(0.0005, 0.008), t, 0.3 + 0.4 * u2);
            t += 0.08 + 0.22 * u3;
        }
        s.Mix(Tone(Sine, 2.5, 196, 0.05));
        return s.Normalize(0.4).MakeLoop(0.3);
    }},
    {"glow.hum", [] {
        // The first two tones differ by 0.8 Hz and so swell and fade slowly against each other.
        // The third, at 1320 Hz, is a fifth above 880.
        auto s = Tone(Sine, 3, 880, 0.12).Mix(Tone(Sine, 3, 880.8, 0.12)).Mix(Tone(Sine, 3, 1320, 0.05));
        s.Mix(Noise(3, 2281, 0.06).HighPass(5000).Tremolo(0.4, 0.7));
        return s.Normalize(0.25).MakeLoop(0.5);
    }},
    {"void.fall", [] {
        auto s = Silence(3.6);
        // Nine gusts climb from 260 Hz to about 1280 Hz, starting 0.25 s apart. The cap on p stops
        // the gain at 0.75 from the sixth gust on, where it would otherwise reach 0.99.
        for (int p = 0; p < 9; ++p)
            s.Mix(Noise(0.9, 2401 + p, 0.7).BandPass(260 * pow(1.22, p), 0.9).Fade(0.3, 0.45), 0.25 * p,
                  0.35 + 0.08 * min(p, 5));
        // The position runs from 0 to 1, so the rumble is at full strength after 0.625 of its
        // length, 2.25 s, and then holds. The fade on the whole mix ends it.
        s.Mix(Swelling(Brown(3.6, 2411, 0.8).LowPass(240, 2), [](double p) { return Clamp01(1.6 * p); }), 0, 0.6);
        s.Mix(Tone(Triangle, 3.6, {110, 38}, 0.3, {0.2, 1.4}, {3, 0.01}).LowPass(400));
        return s.Tremolo(9, 0.18).Fade(0.15, 1.2).Normalize(0.75);
    }},
    {"void.wind", [] {
        auto s = Brown(5, 2421, 0.8).LowPass(260, 2).Tremolo(0.4, 0.55).Normalize(0.7);
        // The layers pulse at different rates, 0.4, 0.2 and 0.6, so the wind does not rise and
        // fall as one.
        s.Mix(Noise(5, 2422, 0.4).BandPass(420, 3).Tremolo(0.2, 0.7, 1.3).Normalize(0.25));
        s.Mix(Tone(Sine, 5, 1480, 0.03, {0, 0}, {0.6, 0.01}).Tremolo(0.6, 0.9, 2));
        return s.Normalize(0.45).MakeLoop(0.6);
    }},
    {"gate.hum", [] {
        auto s = Tone(Sine, 4, 98, 0.3).Mix(Tone(Sine, 4, 98.5, 0.3));
        s.Mix(Tone(Triangle, 4, 138.6, 0.12, {0, 0}, {0.25, 0.004}).Tremolo(0.25, 0.8));
        Dice dice(2431);
        for (int n = 0; n < 10; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // A glint starts by 3.1 s and lasts 0.9 s, so the latest ends exactly at the 4 s of
            // the hum. Lengthen one only by shortening the other.
            s.Mix(Pluck(Sine, 0.9, 1800 + 1600 * u1, 0.03, 0.35), 3.1 * u2);
        }
        return s.LowPass(4000).Normalize(0.35).MakeLoop(0.5);
    }},
    {"gate.through", [] {
        auto s = Silence(1.6);
        // The reversed decay is a pull that grows until 0.55 s, where the thud answers it. The
        // noise's length and the thud's offset belong together.
        s.Mix(Reversed(Decaying(Noise(0.55, 2441, 0.7).BandPass(900, 1.1), 0.14)));
        s.Mix(Pluck(Sine, 0.25, {120, 60}, 0.6, 0.06), 0.55);
        // Pitch and start time of four falling notes. The gaps widen from 0.1 to 0.12 and 0.14 s,
        // so the fall slows down.
        for (auto [hz, t] : Rows<2>{{1568, 0.58}, {1175, 0.68}, {880, 0.8}, {659, 0.94}})
            s.Mix(Pluck(Sine, 0.6, hz, 0.12, 0.25, 0.3), t);
        return s.Fade(0.01, 0.3).Normalize(0.6).Echo(0.23, 0.35, 0.4, 0.5);
    }},
    {"echo.blink", [] {
        auto s = Silence(0.5);
        // As the reversed noise peaks at 0.3 s, the pluck comes in 0.01 s early to cover the
        // sudden stop.
        s.Mix(Reversed(Decaying(Noise(0.3, 2451, 0.6).BandPass(1600, 1.3), 0.08)));
        s.Mix(Pluck(Sine, 0.15, {520, 260}, 0.5, 0.04), 0.29);
        s.Mix(Pluck(Sine, 0.2, 1040, 0.15, 0.06), 0.3);
        return s.Fade(0.005, 0.06).Normalize(0.55).Echo(0.16, 0.55, 0.55, 0.9);
    }},
    {"eye.throw", [] {
        auto s = Silence(0.6);
        s.Mix(Noise(0.25, 2461, 0.6).BandPass(1400, 1.2).Fade(0.01, 0.2));
        s.Mix(Tone(Sine, 0.55, {1250, 820}, 0.12, {0.03, 0.35}, {9, 0.02}), 0.03);
        return s.Normalize(0.5);
    }},
    {"eye.land", [] {
        auto s = Silence(1);
        s.Mix(Pluck(Triangle, 0.12, {180, 110}, 0.5, 0.03));
        s.Mix(Noise(0.05, 2471, 0.6).BandPass(1100, 1.5).Fade(0.001, 0.04));
        // This inward pull runs from 0.08 to 0.58 s and overlaps the note at 0.55 s, which seems
        // to grow out of it.
        s.Mix(Reversed(Decaying(Noise(0.5, 2472, 0.5).BandPass(700, 1.1), 0.12)), 0.08, 0.7);
        s.Mix(Pluck(Sine, 0.5, 330, 0.25, 0.2, 0.4), 0.55);
        return s.Fade(0.003, 0.2).Normalize(0.55);
    }},
    {"shell.open", [] {
        auto s = Silence(0.8);
        s.Mix(Tone(Saw, 0.55, {70, 95}, 0.4, {0.04, 0.1}, {21, 0.08}).BandPass(520, 2.2));
        s.Mix(Noise(0.55, 2481, 0.4).BandPass(1900, 2).Tremolo(31, 0.7).Fade(0.03, 0.1), 0, 0.5);
        s.Mix(Noise(0.4, 2482, 0.3).BandPass(600, 1.2).Fade(0.05, 0.25), 0.25, 0.6);
        // The knock comes at 0.56 s, just after the scrape has stopped at 0.55 s, as the shell
        // reaches the end of its travel.
        s.Mix(Pluck(Triangle, 0.12, {260, 180}, 0.4, 0.025), 0.56);
        return s.Normalize(0.6);
    }},
    {"shell.shut", [] {
        auto s = Silence(0.6);
        s.Mix(Noise(0.16, 2491, 0.5).BandPass(1500, 1.8).Fade(0.01, 0.05));
        // The low thud, the knock and the dull noise share the offset of 0.14 s and are heard as
        // one impact. It lands inside the last 0.02 s of the scrape.
        s.Mix(Pluck(Sine, 0.35, {110, 70}, 0.8, 0.07), 0.14);
        s.Mix(Pluck(Triangle, 0.25, {220, 150}, 0.35, 0.05), 0.14);
        s.Mix(Noise(0.06, 2492, 0.7).LowPass(900, 2).Fade(0.001, 0.05), 0.14);
        return s.Normalize(0.7).Echo(0.13, 0.25, 0.25, 0.3);
    }},
    {"shell.clunk", [] {
        auto s = Silence(0.45);
        s.Mix(Noise(0.04, 2501, 0.9).BandPass(1300, 1.2).Fade(0.0005, 0.035));
        s.Mix(Pluck(Triangle, 0.3, {300, 240}, 0.45, 0.06));
        s.Mix(Pluck(Sine, 0.4, 742, 0.12, 0.12));
        return s.Normalize(0.65);
    }},
    {"orb.fly", [] {
        // The two tones waver at slightly different rates, 2 and 2.4, so their sway keeps shifting
        // between them.
        auto s = Tone(Sine, 2.5, 932, 0.25, {0, 0}, {2, 0.018}).Mix(Tone(Sine, 2.5, 1318, 0.1, {0, 0}, {2.4, 0.02}));
        s.Mix(Noise(2.5, 2511, 0.1).BandPass(2600, 1.5).Tremolo(0.8, 0.5));
        return s.Normalize(0.4).MakeLoop(0.3);
    }},
    {"orb.hit", [] {
        auto s = Silence(1.2);
        s.Mix(Noise(0.12, 2521, 0.6).HighPass(2200).Fade(0.001, 0.1));
        s.Mix(Pluck(Sine, 0.4, 1568, 0.2, 0.12, 0.3));
        s.Mix(Tone(Triangle, 1, {330, 700}, 0.2, {0.05, 0.4}, {5, 0.01}).LowPass(2000), 0.1);
        s.Mix(Noise(0.9, 2522, 0.3).BandPass(1100, 1).Fade(0.2, 0.5), 0.15, 0.5);
        return s.Normalize(0.6);
    }},
    {"orb.break", [] {
        auto s = Silence(1);
        s.Mix(Noise(0.06, 2531, 1).BandPass(2800, 1).Fade(0.0005, 0.05));
        Dice dice(2532);
        for (int k = 0; k < 9; ++k)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // The base pitch drops 160 Hz per shard, but the roll adds up to 200, so a shard can
            // sound higher than the one before. The start shift of 0.03 s is less than the 0.06 s
            // spacing and keeps them in order. The 10.0 makes the division fractional; an integer
            // 10 would leave the gain at 0.12 throughout.
            s.Mix(Pluck(Sine, 0.3, 2400 - 160 * k + 200 * u2, 0.12 * (1 - k / 10.0), 0.08), 0.02 + 0.06 * k + 0.03 * u1);
        }
        return s.Normalize(0.6).Echo(0.12, 0.3, 0.3, 0.3);
    }},
    {"float.lift", [] {
        // Both tones rise by a fifth, from 262 to 392 and from 393 to 588 Hz, so the upper stays a
        // fifth above the lower.
        auto s = Tone(Sine, 2.6, {262, 392}, 0.25, {0.3, 0.8}, {4, 0.012})
                     .Mix(Tone(Sine, 2.6, {393, 588}, 0.1, {0.4, 0.9}, {4.5, 0.012}));
        s.Mix(Noise(2.6, 2541, 0.25).BandPass(1500, 0.9).Tremolo(0.7, 0.5).Fade(0.3, 0.9), 0, 0.6);
        return s.Normalize(0.45).Echo(0.27, 0.3, 0.3, 0.6);
    }},
    {"elder.rise", [] {
        // The rumble eases in until 2.2 s, holds, and falls from 3.3 s to nothing at 4.5 s. The
        // 4.5 inside the function repeats the length of the noise and must match it.
        auto s = Shaped(Brown(4.5, 2551, 0.9).LowPass(150, 2), [](double t) {
                     return Clamp01((4.5 - t) / 1.2) * SmoothStep(0, 1, t / 2.2);
                 }).Normalize(0.8);
        s.Mix(Tone(Saw, 4.5, {41, 46}, 0.35, {1.6, 1.2}, {0.3, 0.01}, 0.01).LowPass(220, 2));
        Dice dice(2552);
        for (int k = 0; k < 14; ++k)
        {
            const auto [u1, u2, u3, u4] = dice.Roll<4>();
            // Falling stones start between 0.6 and 3.8 s, so the latest, at most 0.2 s long, is
            // over by 4 s, while the rumble is still fading.
            const double t = 0.6 + 3.2 * u1;
            s.Mix(Noise(0.05 + 0.06 * u2, 2553 + k, 0.8).BandPass(700 + 900 * u3, 1.3).Fade(0.001, 0.04), t, 0.35);
            s.Mix(Pluck(Sine, 0.2, {80 + 50 * u4, 50}, 0.25, 0.06), t);
        }
        return s.Normalize(0.85).Echo(0.35, 0.35, 0.35, 1);
    }},
    {"elder.step", [] {
        auto s = Silence(1.3);
        s.Mix(Pluck(Sine, 0.9, {44, 27}, 1, 0.25));
        s.Mix(Brown(0.5, 2571, 0.8).LowPass(120, 2).Fade(0.005, 0.4), 0, 0.8);
        s.Mix(Noise(0.25, 2572, 0.2).LowPass(700, 2).Fade(0.01, 0.2), 0.02, 0.3);
        // Filtering and levelling happen before the knock is added, so that it keeps what it has
        // above 500 Hz and the step can be heard where deep tones are weak.
        s.LowPass(500).Normalize(0.85);
        Knock(s, 0.13, 0.55, 2573);
        return s;
    }},
    {"elder.roar", [] {
        const Vowels v{{0, 1.6, 260, 620}, {1.4, 3, 380, 780}, {2.8, 4.2, 300, 600}};
        // The second voice runs a hertz or two below the first and roughens it, while the third
        // keeps 1.5 times its pitch, a fifth above. They share the vowels, so the mouth seems to
        // be one.
        auto s = Voice(4.2, {62, 48}, v, 2581)
                     .Mix(Voice(4.2, {61, 46}, v, 2583), 0, 0.6)
                     .Mix(Voice(4.2, {93, 72}, v, 2585), 0, 0.3)
                     .Tremolo(7, 0.25);
        s.Mix(Brown(4.2, 2587, 0.8).LowPass(110, 2), 0, 0.6);
        return s.LowPass(1400).Fade(0.5, 1.6).Normalize(0.85).Echo(0.42, 0.4, 0.45, 1.4);
    }},
    {"elder.fall", [] {
        auto s = Silence(5.5);
        Dice dice(2591);
        for (int k = 0; k < 22; ++k)
        {
            const auto [u1, u2, u3, u4] = dice.Roll<4>();
            // Debris is dense at first and thins out: a roll of 0.5 gives 4 * 0.379 = 1.52 s and a
            // gain of 0.72. At the latest start, 4 s, the gain is about 0.27, and the longest
            // piece, 0.8 s, still fits in 5.5 s.
            const double t = 4 * pow(u1, 1.4), gain = 1 - t / 5.5;
            s.Mix(Noise(0.3 + 0.5 * u2, 2592 + k, 0.7).LowPass(500 + 900 * u3, 2).Fade(0.01, 0.25), t, 0.5 * gain);
            s.Mix(Pluck(Sine, 0.35, {60 + 60 * u4, 35}, 0.4, 0.1), t, gain);
        }
        s.Mix(Tone(Saw, 3.6, {98, 41}, 0.25, {0.4, 1.8}, {2.5, 0.01}).LowPass(480, 2), 0.5);
        s.Mix(Noise(3.4, 2621, 0.4).BandPass(500, 0.9).Fade(0.6, 2), 0.6, 0.5);
        return s.Normalize(0.85).Echo(0.38, 0.35, 0.35, 1.2);
    }},
    {"heart.beat", [] {
        auto s = Silence(1.3);
        s.Mix(Pluck(Sine, 0.4, {58, 40}, 0.9, 0.1, 0.45), 0.06);
        s.Mix(Pluck(Sine, 0.34, {52, 37}, 0.6, 0.08, 0.45), 0.3);
        s.Mix(Brown(0.28, 2631, 0.5).LowPass(200, 2).Fade(0.004, 0.22), 0.06, 0.55);
        s.Mix(Brown(0.28, 2632, 0.5).LowPass(200, 2).Fade(0.004, 0.22), 0.3, 0.35);
        s.Mix(Noise(0.12, 2633, 0.2).BandPass(380, 1.5).Fade(0.005, 0.1), 0.07, 0.4);
        s.LowPass(480).Normalize(0.8);
        // The knocks follow the beats at 0.06 and 0.3 s by 0.05 s and are added after the
        // low-pass, which would dull them.
        Knock(s, 0.11, 0.4, 2634);
        Knock(s, 0.35, 0.28, 2635);
        // The first beat waits until 0.06 s, which leaves a silent start slightly longer than the
        // 0.05 s given here. A longer value would reach into the beat.
        return s.MakeLoop(0.05);
    }},
    {"lightrod.hum", [] {
        // The first two tones differ by 0.5 Hz, one slow swell in two seconds; the third is an
        // octave below the first.
        auto s = Tone(Sine, 4, 1046.5, 0.1).Mix(Tone(Sine, 4, 1047, 0.1)).Mix(Tone(Sine, 4, 523.25, 0.06));
        s.Mix(Noise(4, 2641, 0.05).HighPass(6000).Tremolo(0.5, 0.6));
        return s.Normalize(0.22).MakeLoop(0.5);
    }},
    {"beacon.chime", [] {
        auto s = Silence(5);
        s.Mix(Tone(Sine, 5, 130.8, 0.18, {0.4, 2.5}));
        // Pitch and start time of a rising chord whose gaps grow from 0.35 to 0.5 s. The last note
        // starts at 1.6 s and lasts 3.2 s, so it ends at 4.8 s, inside the 5 s. The drone before
        // it is an octave below the first note.
        for (auto [hz, t] : Rows<2>{{261.6, 0}, {329.6, 0.35}, {392, 0.7}, {523.3, 1.1}, {659.3, 1.6}})
        {
            s.Mix(Pluck(Sine, 3.2, hz, 0.35, 1.3, 0.25), t);
            // An overtone at 2.76 times the pitch is not a whole multiple, which makes the note
            // ring like a bell. It dies away sooner than the note itself.
            s.Mix(Pluck(Sine, 2, 2.76 * hz, 0.08, 0.6), t);
        }
        return s.Fade(0.002, 1.2).Normalize(0.7).Echo(0.45, 0.4, 0.4, 1.6);
    }},
};

// The result is kept because a constant's initializer is a way to run a call outside any function.
// A recipe added to the array goes in with the rest, without a change to this call.
const bool Joined = Register(Recipes, 21);

}

}
