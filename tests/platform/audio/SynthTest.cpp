#include <gtest/gtest.h>

#include <cmath>
#include <complex>
#include <numbers>

#include "platform/audio/Synth.h"

using namespace Zuvo::Platform;
using namespace Zuvo::Platform::Synth;

namespace
{

/// Share of one frequency in a sound: 1 for a sine of amplitude 1.
double Share(const Sound& sound, double hz)
{
    std::complex<double> sum = 0.0;
    for (size_t i = 0; i < sound.Size(); ++i)
    {
        const double angle = 2.0 * std::numbers::pi * static_cast<double>(i);
        const double window = 1.0 - std::cos(angle / static_cast<double>(sound.Size()));
        sum += window * sound.Samples[i] * std::polar(1.0, angle * hz / Rate);
    }
    return 2.0 * std::abs(sum) / static_cast<double>(sound.Size());
}

Sound Impulse(size_t size)
{
    Sound sound{std::vector<float>(size)};
    sound.Samples[0] = 1.0f;
    return sound;
}

}

TEST(Synth, DurationsRoundToWholeSamples)
{
    const std::pair<float, int> cases[] = {{0.0f, 1},      {-1.0f, 1},      {0.5f, 11025},  {1.5f / Rate, 2}, {2.5f / Rate, 2},
                                           {0.05f, 1102},  {0.13f, 2866},   {0.15f, 3308},  {0.09f, 1985},    {NAN, 1}};
    for (const auto& [seconds, samples] : cases)
        EXPECT_EQ(Samples(seconds), samples) << seconds;
    EXPECT_EQ(Tone(0.25f, 440).Size(), 5512u);
}

TEST(Synth, NotesHaveTheirPitchAndGlideToTheNext)
{
    EXPECT_FLOAT_EQ(NoteHz(69), 440.0f);
    EXPECT_FLOAT_EQ(NoteHz(81), 880.0f);
    EXPECT_GT(Share(Tone(1, 440, Wave::Sine, 0.5f), 440), 0.45);
    const Sound glide = Tone(1, 300, Wave::Sine, 0.5f, 0, 0, 600);
    Sound end;
    end.Samples.assign(glide.Samples.end() - 1000, glide.Samples.end());
    EXPECT_GT(Share(end, 593), 0.4);
    const Sound pluck = Pluck(0.5f, 440);
    EXPECT_EQ(pluck.Samples.front(), 0.0f);
    EXPECT_NEAR(pluck.Samples.back(), 0.0f, 1e-3f);
}

// What lies above half the sample rate folds back between the partials. A plain saw would have it at full strength.
TEST(Synth, HighNotesRingNoFalseTones)
{
    const double hz = 2500.0;
    for (const Wave wave : {Wave::Saw, Wave::Square, Wave::Pulse})
    {
        const Sound note = Tone(1, static_cast<float>(hz), wave, 1, 0, 0);
        for (int partial = 5; partial <= 7; ++partial)
            EXPECT_LT(Share(note, std::abs(Rate - partial * hz)), 0.4 / partial * Share(note, hz)) << partial;
    }
}

TEST(Synth, FiltersKeepTheirBand)
{
    const auto gain = [](auto treat, float hz)
    {
        Sound tone = Tone(0.5f, hz, Wave::Sine, 0.5f);
        const float before = tone.Rms();
        treat(tone);
        return tone.Rms() / before;
    };
    const auto low = [](Sound& s) { s.LowPass(1000, 2); };
    const auto high = [](Sound& s) { s.HighPass(1000); };
    const auto band = [](Sound& s) { s.BandPass(1000, 4); };
    EXPECT_GT(gain(low, 100), 0.95f);
    EXPECT_LT(gain(low, 8000), 0.06f);
    EXPECT_GT(gain(high, 8000), 0.7f);
    EXPECT_LT(gain(high, 100), 0.15f);
    EXPECT_NEAR(gain(band, 1000), 1.0f, 0.03f);
    EXPECT_LT(gain(band, 250), 0.1f);

    Sound silenced = Tone(0.1f, 440);
    EXPECT_EQ(silenced.LowPass(0).Peak(), 0.0f);
}

TEST(Synth, MixingNeverLengthens)
{
    Sound into = Silence(10.0f / Rate);
    const Sound ones{std::vector<float>(6, 1.0f)};
    into.Mix(ones, -4.0f / Rate).Mix(ones, 8.0f / Rate, 0.5f).Mix(ones, 1000);
    EXPECT_EQ(into.Samples, (std::vector<float>{1, 1, 0, 0, 0, 0, 0, 0, 0.5f, 0.5f}));
}

TEST(Synth, EchoesRepeatEachOther)
{
    const Sound echo = Impulse(1).Echo(100.0f / Rate, 1, 0.5f);
    EXPECT_EQ(echo.Size(), 1u + 13230u);
    for (const auto& [at, gain] : {std::pair{0, 1.0f}, {100, 0.5f}, {200, 0.25f}, {150, 0.0f}})
        EXPECT_EQ(echo.Samples[at], gain) << at;
}

TEST(Synth, LoopsJoinWithoutAStep)
{
    const Sound loop = Tone(1, 437.3f, Wave::Sine, 0.5f, 0, 0).MakeLoop(0.2f);
    EXPECT_EQ(loop.Size(), 22050u - 4410u);
    EXPECT_LT(std::abs(loop.Samples.front() - loop.Samples.back()), 0.07f);
    EXPECT_EQ(Impulse(100).MakeLoop(1).Size(), 50u);
    EXPECT_EQ(Impulse(1).MakeLoop(1).Samples, Impulse(1).Samples);
}

TEST(Synth, LoudnessIsBounded)
{
    Sound loud{{0.7f, 1.0f, -2.0f}};
    loud.Soften();
    EXPECT_FLOAT_EQ(loud.Samples[0], 0.7f);
    EXPECT_NEAR(loud.Samples[1], 0.8662f, 1e-4f);
    EXPECT_NEAR(loud.Samples[2], -0.9743f, 1e-4f);
    EXPECT_FLOAT_EQ(loud.Normalize(0.5f).Peak(), 0.5f);
    EXPECT_EQ(Silence(0.1f).Normalize().Peak(), 0.0f);

    Sound faded{std::vector<float>(5, 1.0f)};
    EXPECT_EQ(faded.Fade(0, 0).Samples, (std::vector<float>{0, 1, 1, 1, 0}));
    EXPECT_EQ(Sound().Peak() + Sound().Rms(), 0.0f);
}

TEST(Synth, NoiseFollowsItsSeed)
{
    EXPECT_EQ(Noise(0.1f, 7).Samples, Noise(0.1f, 7).Samples);
    EXPECT_NE(Noise(0.1f, 7).Samples, Noise(0.1f, 8).Samples);
    EXPECT_NEAR(Noise(1, 7, 0.5f).Rms(), 0.5f / std::sqrt(3.0f), 0.01f);
}
