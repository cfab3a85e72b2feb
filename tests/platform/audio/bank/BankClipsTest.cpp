#include <stdexcept>
#include <thread>

#include <gtest/gtest.h>

#include "HeardLog.h"
#include "platform/audio/bank/SoundBank.h"

namespace Zuvo::Platform
{

namespace
{

using namespace std::chrono_literals;

/// As the game does, frame by frame.
template <typename Done>
bool AskUntil(Done done)
{
    for (int frame = 0; frame < 5000; ++frame, std::this_thread::sleep_for(2ms))
        if (done())
            return true;
    return false;
}

}

TEST(BankClips, AreMadeInTheBackgroundAndKept)
{
    EXPECT_EQ(SoundBank::Clip("song.home"), nullptr);
    SoundClipPtr clip;
    ASSERT_TRUE(AskUntil([&] { return (clip = SoundBank::Clip("song.home")) != nullptr; }));
    EXPECT_EQ(clip->Name, "zuvo-song.home");
    EXPECT_EQ(clip->Rate, Synth::Rate);
    EXPECT_EQ(clip->Samples, SoundBank::Render("song.home").Samples);
    EXPECT_EQ(SoundBank::Clip("song.home"), clip);
    EXPECT_EQ(SoundBank::ClipNow("song.home"), clip);

    SoundBank::Release("song.home");
    EXPECT_EQ(SoundBank::Clip("song.home"), nullptr);
    SoundBank::Release("song.home");
    SoundBank::Release("song.home");
    SoundBank::Release("");
}

TEST(BankClips, ThatAreNeededNowDoNotWait)
{
    EXPECT_EQ(SoundBank::Clip("amb.forest"), nullptr);
    const SoundClipPtr clip = SoundBank::ClipNow("amb.forest");
    ASSERT_NE(clip, nullptr);
    EXPECT_EQ(SoundBank::Clip("amb.forest"), clip);
    SoundBank::Release("amb.forest");
}

TEST(BankClips, TellWhyTheyFailEachTime)
{
    const HeardLog log;
    for (const size_t times : {1u, 2u})
    {
        EXPECT_EQ(SoundBank::Clip("no.such"), nullptr);
        EXPECT_TRUE(AskUntil([&] { return SoundBank::Clip("no.such") || log.Lines().size() >= times; }));
    }
    const std::vector<std::string> lines = log.Lines();
    ASSERT_GE(lines.size(), 2u);
    EXPECT_NE(lines[1].find("[audio] no.such failed: Unknown sound no.such"), std::string::npos) << lines[1];

    for (const char* id : {"no.such", "", "Step", "amb.", "amb.Forest", "amb.amb.forest"})
        EXPECT_THROW(SoundBank::ClipNow(id), std::invalid_argument) << id;
}

}
