#include <gtest/gtest.h>

#include <algorithm>
#include <future>
#include <numeric>

#include "platform/audio/MusicStyles.h"

using namespace Zuvo::Platform;

namespace
{

constexpr MusicLayer AllLayers[] = {MusicLayer::Calm, MusicLayer::Tense, MusicLayer::Chase, MusicLayer::Raid};

float Loudness(const Sound& sound, float from, float to)
{
    Sound part;
    part.Samples.assign(sound.Samples.begin() + Synth::Samples(from), sound.Samples.begin() + Synth::Samples(to));
    return part.Rms();
}

/// What a listener would call broken, or nothing.
std::string Faults(const Sound& loop)
{
    if (loop.Peak() < 0.69f || loop.Peak() > 0.81f)
        return "its peak is " + std::to_string(loop.Peak());
    float quietFor = 0.0f;
    for (float t = 0.0f; t + 0.1f < loop.Seconds(); t += 0.1f)
    {
        quietFor = Loudness(loop, t, t + 0.1f) < 0.001f ? quietFor + 0.1f : 0.0f;
        if (quietFor > 2.0f)
            return "silence at " + std::to_string(t);
    }
    // The join may move no further than the music does around it.
    float around = 0.02f;
    for (size_t i = 1; i < 400; ++i)
        for (const size_t at : {i, loop.Size() - i})
            around = std::max(around, std::abs(loop.Samples[at] - loop.Samples[at - 1]));
    const float join = std::abs(loop.Samples.front() - loop.Samples.back());
    return join > around ? "a click of " + std::to_string(join) : "";
}

}

TEST(Music, EveryStyleSoundsWhole)
{
    std::vector<std::pair<std::string_view, int>> songs;
    for (const std::string_view style : MusicStyles::Names())
        songs.emplace_back(style, 1);
    for (const int place : {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 101, 208})
        songs.emplace_back("quillnap", MusicStyles::QuillnapSeed + place);

    std::vector<std::future<std::string>> faults;
    for (const auto& [style, seed] : songs)
        faults.push_back(std::async([style = style, seed = seed]
        {
            Song song = MusicStyles::Song(style, seed);
            song.Bars = 4;
            const std::string calm = Faults(Music::Render(song, MusicLayer::Calm));
            song.Bars = 2;
            for (const MusicLayer layer : {MusicLayer::Tense, MusicLayer::Chase, MusicLayer::Raid})
                if (const std::string fault = Faults(Music::Render(song, layer)); !fault.empty())
                    return fault + " in layer " + std::to_string(static_cast<int>(layer));
            return calm;
        }));
    for (size_t i = 0; i < songs.size(); ++i)
        EXPECT_EQ(faults[i].get(), "") << songs[i].first << ' ' << songs[i].second;
}

TEST(Music, LayersOfASongAreEquallyLong)
{
    for (const auto& [song, samples] : {std::pair{Song{}, 464888u}, {Song{.Bpm = 150, .BeatsPerBar = 3}, 207270u}})
        for (const MusicLayer layer : AllLayers)
            EXPECT_EQ(Music::Render(song, layer).Size(), samples);
    EXPECT_EQ(Music::Render({}, MusicLayer::Calm).Peak(), 0.0f) << "nobody plays";
}

// Every beat of a drum must be as loud as any other, also where the end of the loop meets its beginning.
TEST(Music, TheBeatGoesOnOverTheJoin)
{
    const Song song{.Bpm = 120, .Bars = 2, .Drums = 2};
    const Sound loop = Music::Render(song, MusicLayer::Calm);
    const float beat = loop.Seconds() / 8;
    for (int kick = 2; kick < 8; kick += 2)
        EXPECT_NEAR(Loudness(loop, beat * kick, beat * kick + 0.1f), Loudness(loop, 0, 0.1f), 0.02f) << kick;
}

TEST(Music, NotesLastAsLongAsWritten)
{
    // One note of half a beat in each bar, then rests.
    const Song song{.Bpm = 60, .Bars = 2, .Lead = Instrument{.Release = 0.02f}, .Density = 0, .LeadHold = 1};
    const Sound loop = Music::Render(song, MusicLayer::Calm);
    const float beat = loop.Seconds() / 8;
    for (int bar = 0; bar < 2; ++bar)
    {
        EXPECT_GT(Loudness(loop, beat * (4 * bar + 0.3f), beat * (4 * bar + 0.4f)), 0.2f);
        EXPECT_LT(Loudness(loop, beat * (4 * bar + 0.55f), beat * (4 * bar + 3.95f)), 0.001f);
    }
}

TEST(Music, AMarchEndsInARoll)
{
    // Eight snares fill the last beat of the fourth bar; in the bars before, a flam comes half a beat later.
    const Sound march = Music::Render({.Bpm = 60, .Bars = 4}, MusicLayer::Raid);
    Sound snares = march;
    snares.HighPass(5000);
    const float beat = march.Seconds() / 16;
    EXPECT_GT(Loudness(snares, beat * 15.1f, beat * 15.4f), 4 * Loudness(snares, beat * 11.1f, beat * 11.4f));
    EXPECT_GT(Loudness(snares, beat * 11.5f, beat * 11.8f), 4 * Loudness(snares, beat * 11.1f, beat * 11.4f));
}

TEST(Music, DegreesFollowTheScale)
{
    const Song major, minor{.Minor = true}, own{.Scale = MusicScale{0, 2, 4, 4, 7, 9, 9}};
    struct
    {
        const Song& Of;
        int Degree, Octave, Midi;
    } const cases[] = {{major, -1, 0, 59}, {major, 7, 0, 72}, {major, 11, 1, 91}, {minor, 2, 0, 63}, {own, 3, -2, 40}};
    for (const auto& c : cases)
        EXPECT_EQ(Music::PitchOf(c.Of, c.Degree, c.Octave), c.Midi) << c.Degree;
}

TEST(Music, SongsNeedChords)
{
    EXPECT_THROW(Music::Render({.Progression = {}}, MusicLayer::Tense), std::invalid_argument);
}

TEST(MusicStyles, ASeedAlwaysPicksTheSameSong)
{
    EXPECT_EQ(MusicStyles::Names().size(), 52u);
    EXPECT_EQ(MusicStyles::Names().front(), "facility");
    EXPECT_EQ(MusicStyles::Names().back(), "quillnap");
    Song song = MusicStyles::Song("facility", 1);
    song.Bars = 1;
    EXPECT_EQ(Music::Render(song, MusicLayer::Calm).Samples, Music::Render(song, MusicLayer::Calm).Samples);

    std::vector<int> roots;
    for (int seed = -50; seed < 200; ++seed)
    {
        const Song facility = MusicStyles::Song("facility", seed);
        EXPECT_TRUE(facility.Bpm >= 64 && facility.Bpm <= 80 && facility.Bpm == std::floor(facility.Bpm)) << facility.Bpm;
        EXPECT_NEAR(facility.Density, 0.2f, 0.0601f);
        EXPECT_TRUE(facility.Minor);
        roots.push_back(facility.Root);
    }
    EXPECT_EQ(std::ranges::min(roots), 40);
    EXPECT_EQ(std::ranges::max(roots), 48);
    EXPECT_FALSE(MusicStyles::Has("Facility"));
    EXPECT_THROW(MusicStyles::Song("nowhere", 1), std::invalid_argument);
}

TEST(MusicStyles, SomePlacesHaveMusicOfTheirOwn)
{
    const Song forest = MusicStyles::Song("quillnap", MusicStyles::QuillnapSeed + 9), farm = MusicStyles::Song("quillnap", 930100);
    EXPECT_EQ(forest.BeatsPerBar, 3);
    EXPECT_EQ(forest.Bars, 16);
    EXPECT_TRUE(forest.Arpeggio);
    EXPECT_FALSE(forest.Minor);
    EXPECT_TRUE(farm.Stabs && farm.Bpm >= 100 && farm.Bpm <= 108);
    for (const Song& song : {forest, farm})
        EXPECT_TRUE(song.Tense == 4 && song.Chase == 3 && song.Raid == 1);
}
