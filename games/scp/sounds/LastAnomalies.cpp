/*
 * Defines a second table of synthesised effects and registers it with the sound bank during static
 * initialisation. Beyond layering tones, plucks and noise, some rows shape speech with Voice, play
 * a small score from note numbers, or compute a waveform sample by sample through Sampled. A body
 * runs from raw layers through filters to final levelling, and the order matters, because a filter
 * or drive affects only what has been mixed in before it. Rows that end in MakeLoop are prepared
 * for continuous playback. Random choices come from a Dice local to the body, so a recipe gives
 * repeatable results and depends on no other row.
 */
#include "platform/audio/bank/Notation.h"

namespace Zuvo::Games::Scp
{

namespace
{

using namespace Platform;
using namespace SoundBank;

/// From scp019 to scp125.
constexpr Recipe Recipes[] = {
    {"scp019.rattle", [] {
        auto s = Silence(0.9);
        // Kept as a const value so that the same rattle can be mixed in twice, at 0 and at 0.16
        // seconds, as an exact repeat.
        const Sound rattle =
            Pluck(Sine, 0.25, {120, 80}, 0.7, 0.08).Mix(Noise(0.05, 461, 0.5).BandPass(900, 1.4).Fade(0.001, 0.04));
        s.Mix(rattle);
        s.Mix(rattle, 0.16);
        s.Mix(Pluck(Sine, 0.6, 1240, 0.12, 0.2, 0.3), 0.02);
        Dice dice(462);
        for (int k = 0; k < 7; ++k)
        {
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Pluck(Triangle, 0.05, 1800 + 1400 * u1, 0.1, 0.02), 0.2 + 0.07 * k + 0.04 * u2);
        }
        return s.Normalize(0.8).Echo(0.17, 0.25, 0.35, 0.5);
    }},
    {"scp019.chatter", [] {
        auto s = Silence(1.3);
        Dice dice(471);
        // The loop variable is both the counter and the noise number: 472 to 487 gives 16 chirps,
        // each with its own click. Changing either bound changes how many chirps there are.
        for (int seed = 472; seed <= 487; ++seed)
        {
            const auto [u1, u2, u3, u4, u5, u6] = dice.Roll<6>();
            const double hz = 330 + 260 * u1;
            const Sound chirp = Tone(Saw, 0.06 + 0.09 * u2, {hz, hz * (0.8 + 0.45 * u3)}, 0.2, {0.01, 0.03})
                                    .BandPass(900 + 900 * u4, 1.6)
                                    .Mix(Noise(0.015, seed, 0.25).HighPass(2500));
            // The factor 1.15 is the total of 1.3 seconds less the longest chirp, 0.06 + 0.09 =
            // 0.15, so even the latest chirp can finish. The gain varies between 0.5 and 1, as if
            // some were farther away.
            s.Mix(chirp, 1.15 * u5, 0.5 + 0.5 * u6);
        }
        return s.LowPass(3200).Normalize(0.5);
    }},
    {"scp019.climb", [] {
        auto s = Silence(0.8);
        Dice dice(481);
        for (int k = 0; k < 12; ++k)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // The jitter of 0.02 is smaller than the 0.055 step, so the twelve ticks keep their
            // order and the scurrying stays even.
            s.Mix(Noise(0.012, 482 + k, 0.6).HighPass(3000).Fade(0.001, 0.01), 0.055 * k + 0.02 * u1, 0.5 + 0.5 * u2);
        }
        s.Mix(Pluck(Sine, 0.5, 1480, 0.06, 0.18), 0.05);
        return s.Normalize(0.55);
    }},
    {"scp019.bite", [] {
        auto s = Silence(0.5);
        // The noise is mixed in after the tone's BandPass, so it keeps its own band around 3000
        // instead of being narrowed to 1400 as well.
        s.Mix(Tone(Saw, 0.28, {420, 300}, 0.4, {0.01, 0.12}, {28, 0.06})
                  .BandPass(1400, 1.2)
                  .Mix(Noise(0.28, 491, 0.3).BandPass(3000, 1.5).Fade(0.01, 0.15)));
        // The snap starts at 0.26 seconds, just before the 0.28 second snarl ends, and so closes
        // it.
        s.Mix(Noise(0.02, 492, 0.9).BandPass(2200, 2).Fade(0.001, 0.015), 0.26);
        return s.Normalize(0.8);
    }},
    {"scp019.crumble", [] {
        auto s = Silence(0.8);
        s.Mix(Noise(0.06, 501, 0.9).BandPass(1500, 1.2).Fade(0.001, 0.05));
        s.Mix(Pluck(Sine, 0.2, {160, 90}, 0.5, 0.06), 0.01);
        Dice dice(502);
        for (int seed = 503; seed <= 516; ++seed)
        {
            const auto [u1, u2] = dice.Roll<2>();
            // Fourteen grains of 0.01 seconds, numbered 503 to 516, scatter between 0.08 and 0.68
            // seconds at gains from 0.3 to 0.9, after the initial crack.
            s.Mix(Noise(0.01, seed, 0.4).HighPass(2200), 0.08 + 0.6 * u1, 0.3 + 0.6 * u2);
        }
        return s.Normalize(0.8);
    }},
    {"scp019.flood", [] {
        auto s = Silence(2.6);
        s.Mix(Pluck(Sine, 1.2, {70, 45}, 0.9, 0.5, 0.3));
        s.Mix(Pluck(Sine, 1.5, 610, 0.12, 0.6, 0.4), 0.02);
        Dice dice(511);
        for (int n = 0; n < 40; ++n)
        {
            const auto [u1, u2, u3, u4, u5] = dice.Roll<5>();
            const double t = 0.25 + 2 * u1, hz = 300 + 330 * u2;
            // Voices are loudest in the middle of the sound. At t = 1.25 the clamped value is 0.5,
            // the sine is 1 and the gain is 1; at the earliest t, 0.25, the gain is only about
            // 0.35. The constant 0.3 keeps the edges audible.
            const double crowd = 0.3 + 0.7 * sin(Pi * Clamp01((t - 0.2) / 2.1));
            s.Mix(Tone(Saw, 0.07 + 0.1 * u3, {hz, hz * (0.75 + 0.5 * u4)}, 0.2, {0.01, 0.04}).BandPass(1000 + 900 * u5, 1.5),
                  t, crowd);
        }
        for (int seed = 512; seed <= 535; ++seed)
            s.Mix(Noise(0.012, seed, 0.5).HighPass(3000), 0.3 + 1.8 * dice.Roll(), 0.6);
        return s.Normalize(0.95).Echo(0.19, 0.3, 0.35, 0.6);
    }},
    {"scp019.swarm", [] {
        auto s = Silence(2);
        Dice dice(521);
        for (int n = 0; n < 34; ++n)
        {
            const auto [u1, u2, u3, u4, u5] = dice.Roll<5>();
            const double hz = 340 + 300 * u1;
            s.Mix(
                Tone(Saw, 0.06 + 0.08 * u2, {hz, hz * (0.7 + 0.6 * u3)}, 0.25, {0.005, 0.03}).BandPass(1300 + 900 * u4, 1.4),
                1.3 * u5);
        }
        for (int seed = 522; seed <= 551; ++seed)
            s.Mix(Noise(0.015, seed, 0.7).HighPass(2600), 1.3 * dice.Roll());
        // The thud falls at 1.35 seconds, just after the last voice or click can start at 1.3, so
        // the swarm appears to end in it.
        s.Mix(Pluck(Sine, 0.5, {75, 42}, 0.9, 0.2), 1.35);
        return s.Normalize(0.95);
    }},
    {"scp019.scratch", [] {
        auto s = Silence(0.7);
        for (int k = 0; k < 3; ++k)
            s.Mix(Noise(0.16, 531 + k, 0.6).BandPass(2600 + 400 * k, 2.2).Tremolo(60, 0.7).Fade(0.01, 0.08), 0.19 * k);
        return s.Normalize(0.6);
    }},
    {"scp1471.ding", [] {
        auto s = Silence(0.9);
        s.Mix(Pluck(Sine, 0.35, 1318.5, 0.5, 0.16, 0.25));
        // The second, higher note enters at 0.13 seconds while the first is still ringing, so the
        // two join into one chime.
        s.Mix(Pluck(Sine, 0.55, 1939.941, 0.45, 0.28, 0.2), 0.13);
        return s.Normalize(0.7).Echo(0.11, 0.2, 0.2, 0.3);
    }},
    {"scp1471.glitch", [] {
        auto s = Noise(0.8, 541, 0.6).HighPass(900).Tremolo(23, 0.95).Fade(0.003, 0.3);
        s.Mix(Tone(Square, 0.7, 100, 0.12, {0.005, 0.25}));
        return s.Normalize(0.75);
    }},
    {"scp1471.presence", [] {
        auto s = Silence(3.6);
        // The lower two pitches lie a semitone apart, which makes a slow, uneasy beating; the
        // third is a fifth above the lowest.
        for (double hz : {55.0, 58.3, 82.4})
            s.Mix(Tone(Saw, 3.4, hz, 0.25, {1.4, 1.6}, {0.3, 0.01}).LowPass(420, 2), 0.1);
        s.Mix(Noise(1.6, 551, 0.25).BandPass(700, 0.8).Fade(0.7, 0.8), 1.3);
        return s.Normalize(0.85).Echo(0.3, 0.3, 0.3, 0.8);
    }},
    {"scp1471.static", [] {
        auto s = Noise(1.6, 561, 0.8).HighPass(600).Tremolo(31, 0.5).Fade(0.004, 0.6);
        s.Mix(Tone(Saw, 1.4, {70, 52}, 0.7, {0.02, 0.6}, {9, 0.08}).LowPass(700, 2), 0.05);
        return s.Normalize(0.95);
    }},
    {"scp1471.hum", [] {
        auto s = Tone(Saw, 1.8, 120, 0.12, {0.4, 0.6}).LowPass(900);
        // The sine is set at 242, not 240, on purpose: the saw at 120 has a harmonic at 240, and
        // the 2 Hz difference makes the hum throb slowly.
        s.Mix(Tone(Sine, 1.8, 242, 0.06, {0.4, 0.6}));
        Dice dice(571);
        for (int seed = 572; seed <= 580; ++seed)
        {
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Noise(0.03 + 0.05 * u1, seed, 0.35).HighPass(2000), 0.2 + 1.4 * u2);
        }
        return s.Normalize(0.55);
    }},
    {"scp066.eric", [] {
        // Each row gives a start, an end and two resonance frequencies. The rows join without
        // gaps, at 0.2 and 0.3, and the closing argument equals the end of the last row, so change
        // those times together.
        return Voice(0.62, {92, 86}, {{0, 0.2, 560, 1780}, {0.2, 0.3, 460, 1300}, {0.3, 0.46, 300, 2150}}, 601, 0.46);
    }},
    {"scp066.ask", [] {
        // Begins with the same two pairs of resonances as scp066.eric, but the pitch climbs from
        // 90 to 128 instead of sinking, and the last part is stretched to 0.56, which makes it
        // sound like a question.
        return Voice(0.7, {90, 128}, {{0, 0.22, 560, 1780}, {0.22, 0.33, 460, 1300}, {0.33, 0.56, 300, 2200}}, 611, 0.56);
    }},
    {"scp066.note", [] {
        auto s = Pluck(Triangle, 1.1, 523.25, 0.6, 0.4, 0.3);
        s.Mix(Noise(0.05, 621, 0.15).BandPass(2600, 1.5).Fade(0.002, 0.04));
        return s.Normalize(0.7).Echo(0.12, 0.25, 0.25, 0.5);
    }},
    {"scp066.clash", [] {
        auto s = Silence(0.4);
        // Two pairs of notes a semitone apart make the discord.
        for (double hz : {261.6, 277.2, 370.0, 392.0})
            s.Mix(Pluck(Saw, 0.3, hz, 0.5, 0.12, 0.4));
        // Here the low pass comes before the drive, so the highest partials are removed before
        // they can be distorted. The fade comes after it and shapes the finished, driven sound.
        return Driven(s.LowPass(3800), 2.4).Fade(0.002, 0.12).Normalize(0.95);
    }},
    {"scp066.blast", [] {
        auto s = Silence(3.2);
        // Three hits given as start and length. Each stacks eight notes of a D major chord, and
        // the release is 0.4 of the length, so the last hit, 1.9 seconds long, dies away over 0.76
        // seconds. It ends at 3.15, within the 3.2 seconds.
        for (auto [t, len] : Rows<2>{{0, 0.55}, {0.62, 0.5}, {1.25, 1.9}})
            for (double hz : {73.4, 110.0, 146.8, 185.0, 220.0, 293.7, 370.0, 440.0})
                s.Mix(Tone(Saw, len, hz, 0.3, {0.006, 0.4 * len}, {5.5, 0.004}, 0.003), t);
        s.Mix(Noise(3.2, 631, 0.25).BandPass(900, 0.7).Fade(0.01, 1.6));
        // The sound is levelled twice because Echo adds delayed copies on top of it, which can
        // change the peak that the first Normalize had set.
        return Driven(s, 3.2).LowPass(6500).Normalize(1).Echo(0.22, 0.3, 0.3, 0.8).Normalize(0.98);
    }},
    {"scp066.song", [] {
        auto s = Silence(10.4);
        constexpr int Chords[][5] = {{48, 52, 55, 60, 64}, {43, 50, 55, 59, 62}, {45, 52, 57, 60, 64}, {41, 48, 53, 57, 60}};
        for (int bar = 0; bar < 8; ++bar)
            for (int half = 0; half < 2; ++half)
                for (int i = 0; i < 5; ++i)
                    s.Mix(Pluck(Triangle, 1.1, Note(Chords[bar % 4][i]), 0.16, 0.5, 0.35),
                          1.2 * bar + 0.6 * half + 0.018 * i);
        // Marks a silent slot in the melody. It must be skipped before Note is called, since it is
        // not a pitch.
        constexpr int Rest = -1;
        for (auto [j, m] : Numbered({67, 69, 67, 64, 62, 64, 67, Rest, 69, 71, 72, 71, 69, 67, 64, Rest}))
            if (m != Rest)
                s.Mix(Tone(Sine, 0.5, Note(m), 0.22, {0.03, 0.2}, {5, 0.006}), 0.6 * j);
        return s.Normalize(0.7).Echo(0.18, 0.2, 0.25, 0.8);
    }},
    {"scp066.meow", [] {
        auto s = Tone(Saw, 0.55, {620, 480}, 0.5, {0.04, 0.2}, {6, 0.02});
        s.Mix(Tone(Saw, 0.55, {900, 640}, 0.35, {0.05, 0.25}));
        // The band pass is applied to the sum, so both tones pass through one shared resonance and
        // sound like a single throat.
        return s.BandPass(1500, 1.1).Normalize(0.6);
    }},
    {"scp066.buzz", [] {
        return Tone(Saw, 1.4, {228, 236}, 0.5, {0.15, 0.3}, {3, 0.02}).Tremolo(31, 0.45).BandPass(900, 0.9).Normalize(0.5);
    }},
    {"scp066.sting", [] {
        auto s = Silence(0.5);
        s.Mix(Tone(Saw, 0.12, {340, 520}, 0.6, {0.002, 0.03}).BandPass(1400, 1.3));
        // The voice starts at 0.12 seconds, exactly when the buzz before it stops.
        s.Mix(Voice(0.3, {180, 140}, {{0, 0.3, 700, 1100}}, 641, 0.3), 0.12, 0.7);
        return s.Normalize(0.8);
    }},
    {"scp066.breath", [] {
        auto s = Silence(3.4);
        for (auto [t, len, hz] : Rows<3>{{0.1, 1.3, 900}, {1.6, 1.6, 650}})
            s.Mix(Brown(len, hz + 651, 0.7).BandPass(hz, 0.9).Fade(0.35 * len, 0.5 * len), t);
        s.Mix(Tone(Saw, 1.4, {70, 60}, 0.08, {0.4, 0.6}).LowPass(400), 1.7);
        return s.Normalize(0.8);
    }},
    {"scp650.spook", [] {
        auto s = Silence(1.6);
        for (double hz : {1046.5, 1108.7, 1568.0, 1661.2})
            s.Mix(Tone(Saw, 1.1, {hz, 0.97 * hz}, 0.22, {0.004, 0.7}, {7, 0.01}, 0.004));
        // This has to run before the two layers below are added, because a band around 2400 would
        // strip most of the low thud at 62 to 40.
        s.BandPass(2400, 0.8);
        s.Mix(Pluck(Sine, 0.6, {62, 40}, 1, 0.22));
        s.Mix(Noise(1.2, 661, 0.5).BandPass(1300, 0.7).Fade(0.003, 0.9));
        return s.Normalize(0.95);
    }},
    {"scp432.roar", [] {
        auto s = Tone(Saw, 1.9, {88, 66}, 0.6, {0.18, 0.7}, {6.5, 0.07}).LowPass(1400);
        s.Mix(Tone(Saw, 1.9, {176, 130}, 0.25, {0.25, 0.7}, {6.5, 0.06}).BandPass(650, 1.2));
        s.Mix(Noise(1.9, 4321, 0.55).BandPass(420, 0.9).Tremolo(19, 0.85).Fade(0.15, 0.7));
        // Drive and echo both reshape the level, so the sound is normalised once before the echo
        // and once more at the end.
        return Driven(s, 1.8).Normalize(0.95).Echo(0.11, 0.35, 0.35, 0.9).Normalize(0.95);
    }},
    {"scp432.step", [] {
        auto s = Silence(0.5);
        s.Mix(Pluck(Sine, 0.3, {55, 38}, 0.9, 0.1));
        s.Mix(Noise(0.12, 4331, 0.5).LowPass(420, 2).Fade(0.004, 0.1));
        s.Mix(Pluck(Triangle, 0.35, 310, 0.07, 0.18), 0.01);
        return s.Normalize(0.8);
    }},
    {"scp432.snuff", [] {
        auto s = Silence(1);
        for (int k = 0; k < 3; ++k)
            s.Mix(Noise(0.12, 4341 + k, 0.6).BandPass(1600, 1.2).Fade(0.01, 0.08), 0.05 + 0.2 * k);
        s.Mix(Brown(0.4, 4345, 0.5).BandPass(500, 0.8).Fade(0.05, 0.3), 0.62);
        return s.Normalize(0.6);
    }},
    {"scp432.growl", [] {
        auto s = Tone(Saw, 1.2, {70, 62}, 0.4, {0.2, 0.5}, {11, 0.05}).LowPass(600);
        s.Mix(Noise(1.2, 4351, 0.3).BandPass(300, 1).Tremolo(13, 0.7).Fade(0.2, 0.5));
        return s.Normalize(0.6);
    }},
    {"scp432.smash", [] {
        auto s = Silence(1.2);
        s.Mix(Pluck(Sine, 0.3, {92, 60}, 0.8, 0.12));
        for (int k = 0; k < 3; ++k)
            s.Mix(Noise(0.05, 4362 + k, 0.8).BandPass(2800, 1.1).Fade(0.001, 0.04), 0.04 + 0.11 * k);
        Dice dice(4361);
        for (int n = 0; n < 18; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            s.Mix(Pluck(Sine, 0.12, 2600 + 4000 * u1, 0.12, 0.05), 0.12 + 0.8 * u2);
        }
        return s.Normalize(0.9).Echo(0.09, 0.3, 0.3, 0.5);
    }},
    {"scp432.glass", [] {
        auto s = Silence(0.22);
        Dice dice(4371);
        for (int k = 0; k < 7; ++k)
            s.Mix(Noise(0.02, 4372 + k, 0.7).HighPass(2500).Fade(0.001, 0.015), 0.13 * dice.Roll());
        s.Mix(Pluck(Sine, 0.1, 4200, 0.08, 0.04), 0.05);
        return s.Normalize(0.7);
    }},
    {"scp432.shut", [] {
        auto s = Silence(1.4);
        s.Mix(Pluck(Sine, 0.8, {68, 50}, 0.9, 0.3));
        for (int hz : {196, 293, 415})
            s.Mix(Pluck(Saw, 1, hz, 0.2, 0.5, 0.4).BandPass(2 * hz, 1.5));
        s.Mix(Noise(0.04, 4381, 0.8).BandPass(2200, 1.5).Fade(0.001, 0.03), 0.42);
        return s.Normalize(0.9).Echo(0.14, 0.4, 0.35, 1);
    }},
    {"scp432.open", [] {
        auto s = Silence(1.3);
        s.Mix(Noise(0.05, 4391, 0.7).BandPass(1900, 1.5).Fade(0.001, 0.04));
        s.Mix(Creak(4392), 0.12, 0.5);
        s.Mix(Pluck(Triangle, 0.6, 247, 0.15, 0.3), 0.85);
        return s.Normalize(0.75).Echo(0.12, 0.3, 0.3, 0.6);
    }},
    {"scp432.chalk", [] {
        return Noise(0.38, 4401, 0.5).BandPass(3400, 1.4).Tremolo(26, 0.8).Fade(0.02, 0.12).Normalize(0.5);
    }},
    {"scp432.bang", [] {
        auto s = Silence(3.4);
        for (int k = 0; k < 5; ++k)
            s.Mix(Pluck(Triangle, 0.4, {120, 90}, 0.6, 0.15).Mix(Noise(0.06, 4411 + k, 0.6).LowPass(500).Fade(0.001, 0.05)),
                  0.1 + 0.42 * k);
        // The shout starts at 2.3 seconds, after the fifth knock at 1.78 has ended, and is mixed
        // at half strength.
        s.Mix(Voice(0.7, {150, 120}, {{0, 0.35, 650, 1150}, {0.35, 0.7, 520, 950}}, 4417), 2.3, 0.5);
        // Filtering the whole mix at 520 muffles knocks and voice alike. Both resonances in the
        // shout's first row lie above that, so its words stay indistinct.
        return s.LowPass(520, 2).Normalize(0.6).Echo(0.23, 0.4, 0.45, 1);
    }},
    {"scp265.engine", [] {
        // 27.5 pulses a second, of which every fourth is weaker.
        Dice dice(2651);
        // Carried from sample to sample by reference, so this relies on Sampled calling the lambda
        // in time order. It smooths the random values into a low rumble.
        float rough = 0;
        auto s = Sampled(2.4, [&](float t) {
            const float pulses = 27.5f * t, begun = std::floor(pulses);
            // The whole part of pulses numbers the stroke and the rest is the position within it.
            // At t = 0.12, pulses is 3.3, so stroke 3 is a weak one and its level is 0.65 *
            // exp(-2.1), about 0.08. Comparing floats with == works because begun is a whole
            // number.
            const float pulse = std::exp(-7 * (pulses - begun)) * (std::fmod(begun, 4.0f) == 3 ? 0.65f : 1);
            rough = 0.9f * rough + 0.1f * (2 * dice.Roll() - 1);
            return 0.25f * std::sin(2 * Pi * 27.5f * t) + pulse * (0.6f * std::sin(2 * Pi * 55 * t) + 1.2f * rough);
        });
        return s.LowPass(620, 2).Normalize(0.7).MakeLoop(0.3);
    }},
    {"scp265.rev", [] {
        // The engine again, from 28 up to 96 pulses a second.
        Dice dice(2653);
        float rough = 0, phase = 0;
        auto s = Sampled(1.8, [&](float t) {
            // Phase is summed one sample at a time because the rate changes. Multiplying the
            // current rate by t would apply the new rate to the time already passed and bend the
            // pitch. Halfway, at 0.9 seconds, the rate is 28 + 34 = 62.
            phase += (28 + 68 * SmoothStep(0, 1, t / 1.8f)) / Synth::Rate;
            const float pulse = std::exp(-5 * (phase - std::floor(phase)));
            rough = 0.85f * rough + 0.15f * (2 * dice.Roll() - 1);
            const float sound = 0.3f * std::sin(2 * Pi * phase) + pulse * (0.7f * Synth::Osc(Saw, 2 * phase) + 1.1f * rough);
            return sound * Synth::Env(t, 1.8f, 0.05f, 0.5f);
        });
        // Filters the engine alone, before the noise around 2600 is mixed in; run later, it would
        // dull that noise too.
        s.LowPass(1500);
        s.Mix(Noise(1.8, 2654, 0.25).BandPass(2600, 0.8).Fade(0.5, 0.4));
        return Driven(s, 1.6).Normalize(0.95);
    }},
    {"scp265.door", [] {
        auto s = Silence(1.1);
        s.Mix(Noise(0.04, 2655, 0.8).BandPass(2300, 1.5).Fade(0.001, 0.03));
        s.Mix(Creak(2656), 0.08, 0.45);
        // The closing thud comes at 0.78 seconds, after the latch click at the start and the creak
        // from 0.08.
        s.Mix(Pluck(Sine, 0.35, {110, 80}, 0.4, 0.12), 0.78);
        return s.Normalize(0.7);
    }},
    {"scp265.slam", [] {
        auto s = Silence(0.8);
        s.Mix(Pluck(Sine, 0.45, {72, 45}, 0.9, 0.14));
        s.Mix(Noise(0.1, 2657, 0.7).LowPass(900).Fade(0.001, 0.08));
        for (int hz : {640, 910})
            s.Mix(Pluck(Triangle, 0.3, hz, 0.08, 0.1), 0.01);
        return s.Normalize(0.85).Echo(0.12, 0.25, 0.25, 0.4);
    }},
    {"scp265.splash", [] {
        auto s = Silence(2.8);
        s.Mix(Noise(1.1, 2658, 0.8).BandPass(900, 0.7).Fade(0.02, 0.8));
        s.Mix(Pluck(Sine, 0.6, {60, 40}, 0.7, 0.25));
        Dice dice(2659);
        for (int n = 0; n < 14; ++n)
        {
            const auto [u1, u2] = dice.Roll<2>();
            const double hz = 280 + 320 * u2;
            // Each bubble slides up to 1.8 times its starting pitch. Bubbles start between 0.5 and
            // 2.6 seconds and last 0.07, so they trail on after the splash itself ends at 1.1.
            s.Mix(Tone(Sine, 0.07, {hz, 1.8 * hz}, 0.12, {0.005, 0.04}), 0.5 + 2.1 * u1);
        }
        return s.LowPass(2400).Normalize(0.85);
    }},
    {"scp244.pour", [] {
        auto s = Noise(3, 2441, 0.5).BandPass(2400, 0.9).Tremolo(0.7, 0.25);
        // The tone's edges are 0.3 seconds, the same length that is given to MakeLoop below. The
        // noise has no Fade, so it does not dip where the loop joins.
        s.Mix(Tone(Sine, 3, {1320, 1290}, 0.04, {0.3, 0.3}));
        for (double t : {0.6, 1.9, 2.4})
            s.Mix(Pluck(Sine, 0.05, {3600, 3000}, 0.08, 0.02), t);
        return s.Normalize(0.55).MakeLoop(0.3);
    }},
    {"scp244.chill", [] {
        // A tremolo of 0.32 over 3.2 seconds is about one swell for the whole sound, before
        // MakeLoop joins its ends.
        auto s = Noise(3.2, 2443, 0.7).LowPass(520, 2).Tremolo(0.32, 0.6);
        s.Mix(Noise(3.2, 2444, 0.25).HighPass(3500).Tremolo(5.5, 0.9), 0, 0.35);
        s.Mix(Tone(Sine, 3.2, {82, 78}, 0.12, {0.4, 0.4}));
        return s.Normalize(0.6).MakeLoop(0.4);
    }},
    {"scp244.flare", [] {
        auto s = Silence(1.6);
        s.Mix(Noise(0.12, 2445, 0.7).BandPass(3000, 1.2).Fade(0.01, 0.06));
        s.Mix(Noise(0.08, 2446, 0.9).LowPass(1800).Fade(0.001, 0.06), 0.12);
        s.Mix(Noise(1.4, 2447, 0.55).BandPass(4200, 0.7).Tremolo(13, 0.4).Fade(0.05, 0.6), 0.16);
        return s.Normalize(0.85);
    }},
    {"scp244.burst", [] {
        auto s = Silence(1.5);
        s.Mix(Pluck(Sine, 0.5, {70, 40}, 0.9, 0.18));
        s.Mix(Noise(1.3, 2448, 0.6).LowPass(1500).Fade(0.02, 1), 0.05);
        return s.Normalize(0.85).Echo(0.18, 0.25, 0.3, 0.5);
    }},
    {"scp244.freeze", [] {
        auto s = Silence(1.8);
        // The hiss builds for 0.4 seconds and is cut within the last 0.05, ending at 0.7. The
        // burst and the thud start at that moment, and the chimes at 0.78, so shift these offsets
        // together.
        s.Mix(Noise(0.7, 2449, 0.6).HighPass(2500).Tremolo(22, 0.8).Fade(0.4, 0.05));
        s.Mix(Noise(0.09, 2450, 1).BandPass(1200, 0.8).Fade(0.001, 0.08), 0.7);
        s.Mix(Pluck(Sine, 0.4, {95, 60}, 0.6, 0.15), 0.7);
        for (int hz : {2093, 2637, 3136})
            s.Mix(Pluck(Sine, 0.9, hz, 0.06, 0.5), 0.78);
        return s.Normalize(0.9).Echo(0.21, 0.3, 0.35, 0.6);
    }},
    {"scp244.form", [] {
        auto s = Noise(2.2, 2451, 0.6).LowPass(700, 2).Fade(1.2, 0.8);
        s.Mix(Tone(Sine, 2.2, {520, 880}, 0.08, {1.2, 0.6}));
        return s.Normalize(0.7).Echo(0.3, 0.3, 0.4, 0.8);
    }},
    {"scp125.creep", [] {
        auto s = Silence(2.6);
        // Higher partials are quieter, from 0.05 down to 0.02, and each sinks by half a percent,
        // which sounds slightly unsteady without a clear change of note.
        for (auto [hz, amp] : Rows<2>{{2794, 0.05}, {3729, 0.03}, {4186, 0.02}})
            s.Mix(Tone(Sine, 2.6, {hz, 0.995 * hz}, amp, {0.3, 0.3}));
        // Applied before the scratches are mixed in, so that only the drone pulses.
        s.Tremolo(0.8, 0.5);
        const Sound scratch = Noise(0.25, 1251, 0.3).BandPass(3200, 2).Fade(0.08, 0.12);
        s.Mix(scratch, 0.9);
        s.Mix(scratch, 2, 0.6);
        return s.Normalize(0.5).MakeLoop(0.3);
    }},
    {"scp125.jump", [] {
        auto s = Silence(0.7);
        // The noise swells for 0.08 of its 0.12 seconds, and both notes strike as it ends, so it
        // leads into them.
        s.Mix(Noise(0.12, 1252, 0.4).BandPass(5200, 1.2).Fade(0.08, 0.03));
        s.Mix(Pluck(Sine, 0.35, 2637, 0.4, 0.12), 0.12);
        s.Mix(Pluck(Sine, 0.3, 3951, 0.2, 0.09), 0.12);
        return s.Normalize(0.7).Echo(0.09, 0.3, 0.3, 0.4);
    }},
    {"scp125.eye", [] {
        auto s = Silence(1.6);
        // This tone and the next both fall by an octave and stay a fifth apart throughout, 1760
        // with 2640 and 880 with 1320, so they fuse into one descending cry.
        s.Mix(Tone(Sine, 1, {1760, 880}, 0.3, {0.005, 0.8}));
        s.Mix(Tone(Sine, 1, {2640, 1320}, 0.12, {0.005, 0.6}));
        s.Mix(Pluck(Sine, 0.35, {62, 45}, 0.9, 0.12), 0.05);
        // The second thud is lower and softer than the one at 0.05, so the pair is heard as a
        // heartbeat.
        s.Mix(Pluck(Sine, 0.3, {58, 42}, 0.7, 0.1), 0.38);
        return s.Normalize(0.88).Echo(0.17, 0.35, 0.35, 0.7);
    }},
    {"scp125.shatter", [] {
        auto s = Silence(1.5);
        s.Mix(Noise(0.1, 1253, 1).BandPass(2200, 0.7).Fade(0.001, 0.08));
        s.Mix(Pluck(Sine, 0.25, {90, 60}, 0.6, 0.08));
        Dice dice(1254);
        for (int n = 0; n < 16; ++n)
        {
            const auto [u1, u2, u3, u4] = dice.Roll<4>();
            // Multiplying two rolls crowds the shards towards the start: two rolls of 0.5 give
            // 0.06 + 0.275 = 0.335 seconds, where a single roll would give 0.61. A few still fall
            // as late as 1.16.
            s.Mix(Pluck(Sine, 0.12, 2200 + 3600 * u3, 0.12 + 0.12 * u4, 0.05), 0.06 + 1.1 * u1 * u2);
        }
        return s.Normalize(0.92);
    }},
    {"scp125.spread", [] {
        auto s = Silence(0.8);
        s.Mix(Pluck(Sine, 0.2, 3136, 0.3, 0.08));
        s.Mix(Pluck(Sine, 0.2, 3322, 0.25, 0.08), 0.11);
        s.Mix(Noise(0.4, 1255, 0.15).BandPass(1800, 1).Fade(0.15, 0.2), 0.05);
        return s.Normalize(0.6).Echo(0.12, 0.3, 0.3, 0.5);
    }},
    {"scp125.flee", [] {
        auto s = Silence(0.9);
        s.Mix(Noise(0.45, 1256, 0.5).HighPass(1600).Fade(0.05, 0.35));
        s.Mix(Tone(Sine, 0.4, {900, 2400}, 0.12, {0.02, 0.3}));
        // The last ping waits until 0.5 seconds, after the noise has ended at 0.45 and the rising
        // tone at 0.4.
        s.Mix(Pluck(Sine, 0.2, 4186, 0.1, 0.06), 0.5);
        return s.Normalize(0.65);
    }},
};

// Initialising this constant is what submits the table, so it has to stay even though nothing else
// here reads it.
const bool Joined = Register(Recipes, 12);

}

}
