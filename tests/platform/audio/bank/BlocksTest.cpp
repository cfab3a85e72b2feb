#include <gtest/gtest.h>

#include "platform/audio/bank/Blocks.h"

namespace Zuvo::Platform
{

TEST(SoundBlocks, KeepTheirShape)
{
    const std::pair<Sound, size_t> lengths[] = {
        {SoundBank::Owl(), 23153}, {SoundBank::Gull(), 14774}, {SoundBank::Cuckoo(), 26901},
        {SoundBank::Woodpecker(7), 33075}, {SoundBank::BambooKnock(7), 19845}, {SoundBank::Groan(1), 35280},
    };
    for (const auto& [sound, samples] : lengths)
        EXPECT_EQ(sound.Size(), samples);

    // Any number finds a vowel.
    const auto syllable = [](int vowel, int consonant) { return SoundBank::WhiskSyllable(0.2, 300, vowel, consonant, 0, 9); };
    EXPECT_EQ(syllable(-1, 0).Samples, syllable(4, 0).Samples);
    EXPECT_EQ(syllable(7, 0).Samples, syllable(2, 0).Samples);
    EXPECT_EQ(syllable(0, 2).Size(), syllable(0, 0).Size() + 1102);

    Sound into = Synth::Silence(1);
    EXPECT_EQ(SoundBank::WhiskPhrase(into, 0.5, 0, 300, 400, 1, 1), 0.5);
    EXPECT_GT(SoundBank::WhiskPhrase(into, 0.5, 9, 300, 400, 1, 1), 1.0);
    EXPECT_EQ(into.Size(), 22050u);
}

}
