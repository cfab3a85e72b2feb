#include <gtest/gtest.h>

#include "platform/audio/MusicStyles.h"
#include "platform/audio/bank/SoundBank.h"

namespace Zuvo::Platform
{

TEST(BankSongs, EveryNameHasOne)
{
    struct Case
    {
        std::string_view Name;
        float Bpm;
        int Root, Seed;
        std::vector<int> Progression;
    };
    const Case cases[] = {
        {"home", 76, 57, 1, {0, 5, 3, 4}},
        {"", 76, 57, 1, {0, 5, 3, 4}},
        {"Parkour", 76, 57, 1, {0, 5, 3, 4}},
        {"facility", 76, 57, 1, {0, 5, 3, 4}},
        {"facility.x", 76, 57, 1, {0, 5, 3, 4}},
        {"facility.99999999999", 76, 57, 1, {0, 5, 3, 4}},
        {"nosuchstyle.3", 76, 57, 1, {0, 5, 3, 4}},
        {".3", 76, 57, 1, {0, 5, 3, 4}},
        {"parkour", 150, 60, 3, {0, 0, 4, 4, 0, 3, 4, 0}},
        {"scp173", 76, 42, 273, {0, 6, 5, 6}},
        {"scp3008", 76, 42, 3108, {0, 5, 3, 4}},
        {"scp096", 68, 46, 196, {0, 5, 3, 4}},
        {"scp244", 58, 52, 244, {0, 6, 5, 4, 0, 3, 5, 6}},
    };
    for (const Case& c : cases)
    {
        const Song song = SoundBank::SongOf(c.Name);
        EXPECT_EQ(song.Bpm, c.Bpm) << c.Name;
        EXPECT_EQ(song.Root, c.Root) << c.Name;
        EXPECT_EQ(song.Seed, c.Seed) << c.Name;
        EXPECT_EQ(song.Progression, c.Progression) << c.Name;
    }
}

TEST(BankSongs, OfAStyleFollowTheirSeed)
{
    for (const auto& [name, seed] : {std::pair("facility.1", 1), {"facility.-3", -3}, {"facility. 7", 7}, {"facility.+12", 12}})
    {
        const Song song = SoundBank::SongOf(name), same = MusicStyles::Song("facility", seed);
        EXPECT_EQ(song.Bpm, same.Bpm) << name;
        EXPECT_EQ(song.Root, same.Root) << name;
        EXPECT_EQ(song.Seed, same.Seed) << name;
    }
}

TEST(BankSongs, HaveFourLayers)
{
    const Song home = SoundBank::SongOf("home");
    for (const auto& [id, layer] : {std::pair("song.home", MusicLayer::Calm),
                                    {"song.home.tense", MusicLayer::Tense},
                                    {"song.home.chase", MusicLayer::Chase},
                                    {"song.home.raid", MusicLayer::Raid}})
    {
        EXPECT_EQ(SoundBank::LayerOf("song.home", layer), id);
        EXPECT_EQ(SoundBank::Render(id).Samples, Music::Render(home, layer).Samples) << id;
    }
}

}
