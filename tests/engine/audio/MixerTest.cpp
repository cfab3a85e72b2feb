#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>
#include <new>
#include <numeric>

#include "base/Math.h"
#include "engine/audio/Mixer.h"

using namespace Zuvo;

namespace
{

thread_local int Allocations = -1;    ///< Counted from 0 on, where a test asks for it.

SoundClipPtr MakeClip(int rate, size_t count, const std::function<double(size_t)>& sample)
{
    auto clip = std::make_shared<SoundClip>();
    clip->Rate = rate;
    for (size_t i = 0; i < count; ++i)
        clip->Samples.push_back(static_cast<float>(sample(i)));
    return clip;
}

/// A tone that loops without a seam.
SoundClipPtr Tone(int rate, double hertz, double level = 0.5)
{
    return MakeClip(rate, static_cast<size_t>(rate),
                    [=](size_t i) { return level * std::sin(2 * Pi * hertz * static_cast<double>(i) / rate); });
}

std::shared_ptr<VoiceControls> Gains(float left, float right)
{
    auto controls = std::make_shared<VoiceControls>();
    controls->Left = left;
    controls->Right = right;
    return controls;
}

std::vector<float> Left(Mixer& mixer, size_t frames)
{
    std::vector<float> stereo(2 * frames), left(frames);
    mixer.Render(stereo);
    for (size_t i = 0; i < frames; ++i)
        left[i] = stereo[2 * i];
    return left;
}

}

// Not inlined: the compiler would take the pairs for a mistake.
[[gnu::noinline]] void* operator new(size_t size, const std::nothrow_t&) noexcept
{
    Allocations += Allocations >= 0;
    return std::malloc(size);
}
[[gnu::noinline]] void* operator new(size_t size)
{
    if (void* memory = operator new(size, std::nothrow))
        return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept
{
    Allocations += Allocations >= 0;
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { operator delete(memory); }

TEST(Mixer, LayersOfASongStayInPhaseForAnHour)
{
    // Both climb from sample to sample, so the difference of the channels is how far the layers lie apart.
    constexpr int Rate = 22050, Size = 22057;
    const SoundClipPtr ramp = MakeClip(Rate, Size, [](size_t i) { return static_cast<double>(i) / Size; });
    Mixer mixer(48000);
    const double started = mixer.Clock() + 0.08;
    const auto calm = mixer.Start({.Clip = ramp, .Controls = Gains(1, 0), .Loops = true, .At = started});

    std::vector<float> buffer(2 * 1024);
    std::shared_ptr<Voice> tense;
    float first = 0.0f, least = 1.0f, most = -1.0f;
    while (mixer.Clock() < 3600.0)
    {
        if (!tense && mixer.Clock() > 47.0)
        {
            const double t = mixer.Clock() + 0.08;
            tense = mixer.Start({.Clip = ramp, .Controls = Gains(0, 1), .Loops = true,
                                 .Position = static_cast<int64_t>((t - started) * Rate) % Size, .At = t});
        }
        mixer.Render(buffer);
        if (mixer.Clock() < 48.0)
            continue;
        for (size_t i = 256; i < buffer.size(); i += 512)
        {
            // Around the seam the wave overshoots.
            if (buffer[i - 64] > buffer[i + 64])
                continue;
            const float apart = (buffer[i] - buffer[i + 1]) * Size;
            first = first == 0.0f ? apart : first;
            least = std::min(least, apart);
            most = std::max(most, apart);
        }
    }
    EXPECT_LE(std::abs(first), 1.05f) << "joined within a sample";
    EXPECT_LT(most - least, 0.1f) << "and never moved";
    const auto expected = static_cast<int64_t>(std::floor((mixer.Clock() - started) * Rate)) % Size;
    EXPECT_LE(std::abs(calm->Position() - expected), 1);
}

TEST(Mixer, StartsToTheSampleAndALateStartJoinsWhereItWouldBe)
{
    for (const int rate : {44100, 48000})
    {
        Mixer mixer(rate);
        const SoundClipPtr count = MakeClip(rate, 5000, [](size_t i) { return 0.1 + 0.0001 * static_cast<double>(i); });
        Left(mixer, 333);
        mixer.Start({.Clip = count, .Controls = Gains(1, 1), .At = 1000.0 / rate});
        std::vector<float> heard;
        for (const size_t frames : {100, 500, 67, 1024})
            for (const float v : Left(mixer, frames))
                heard.push_back(v);
        EXPECT_EQ(heard[666], 0.0f);
        EXPECT_EQ(heard[667], 0.1f);
        EXPECT_EQ(heard[668], 0.1001f);

        const auto late = mixer.Start({.Clip = count, .Controls = Gains(1, 1), .At = 2000.0 / rate});
        Left(mixer, 100);
        EXPECT_EQ(late->Position(), 333 + 1691 - 2000 + 100);
    }
}

TEST(Mixer, ClipsLoopWithoutASeamAndEndOnTime)
{
    Mixer mixer(48000);
    const SoundClipPtr tone = Tone(22050, 441);
    const auto endless = mixer.Start({.Clip = tone, .Controls = Gains(1, 1), .Loops = true});
    const std::vector<float> heard = Left(mixer, 48000 * 3);
    double worst = 0.0;
    for (size_t i = 10; i < heard.size(); ++i)
        worst = std::max(worst, std::abs(heard[i] - 0.5 * std::sin(2 * Pi * 441 * static_cast<double>(i) / 48000)));
    EXPECT_LT(worst, 0.0005) << "as clean as a tone at another rate can be, over two seams";

    endless->SetLooping(false);
    Left(mixer, 47990);
    EXPECT_TRUE(endless->IsPlaying());
    Left(mixer, 20);
    EXPECT_FALSE(endless->IsPlaying());
}

TEST(Mixer, NothingClicks)
{
    struct Case
    {
        const char* What;
        std::function<void(Voice&, VoiceControls&)> Do;
    };
    const Case cases[] = {
        {"stop", [](Voice& voice, VoiceControls&) { voice.Stop(); }},
        {"quiet", [](Voice&, VoiceControls& controls) { controls.Left = 0.0f; }},
        {"loud", [](Voice&, VoiceControls& controls) { controls.Left = 1.5f; }},
        {"pitch", [](Voice&, VoiceControls& controls) { controls.Pitch = 1.7f; }},
        {"end in the middle of the wave", [](Voice& voice, VoiceControls&) { voice.SetLooping(false); }},
    };
    // Its wave is highest at the start and the end of the clip.
    const SoundClipPtr tone =
        MakeClip(22050, 22050, [](size_t i) { return 0.5 * std::cos(2 * Pi * 200 * static_cast<double>(i) / 22050); });
    for (const Case& c : cases)
        for (size_t wait = 1000; wait < 1240; wait += 24)
        {
            SCOPED_TRACE(c.What);
            Mixer mixer(48000);
            const auto controls = Gains(1, 1);
            // It begins in the middle of the wave as well.
            const auto voice = mixer.Start({.Clip = tone, .Controls = controls, .Loops = true, .Position = 22050 - 2205});
            std::vector<float> heard = Left(mixer, wait);
            c.Do(*voice, *controls);
            for (const float v : Left(mixer, 9000))
                heard.push_back(v);
            float last = 0.0f, jump = 0.0f;
            for (const float v : heard)
                jump = std::max(jump, std::abs(v - std::exchange(last, v)));
            EXPECT_LT(jump, 0.035f);
        }
}

TEST(Mixer, OneVoiceNeverCutsAnotherAndOnlyTheMixIsClamped)
{
    Mixer mixer(48000);
    const SoundClipPtr loud = MakeClip(48000, 1000, [](size_t) { return 3.0; });
    const auto controls = Gains(0.25f, 0.1f);
    for (int i = 0; i < 2; ++i)
        mixer.Start({.Clip = loud, .Controls = controls, .Scale = 0.5f});
    EXPECT_NEAR(Left(mixer, 100).back(), 0.75f, 1e-6f);
    mixer.Start({.Clip = loud, .Controls = controls});
    EXPECT_EQ(Left(mixer, 100).back(), 1.0f);
    mixer.Stop(*controls);
    Left(mixer, 2000);
    EXPECT_EQ(Left(mixer, 100).back(), 0.0f);
}

TEST(Mixer, AnotherRateGoesOnFromTheSamePlace)
{
    Mixer mixer(48000);
    const auto voice = mixer.Start({.Clip = Tone(22050, 441), .Controls = Gains(1, 1), .Loops = true});
    Left(mixer, 12345);
    const double clock = mixer.Clock();
    const int64_t position = voice->Position();
    mixer.SetRate(16000);
    EXPECT_EQ(mixer.Clock(), clock);
    const std::vector<float> heard = Left(mixer, 16000);
    EXPECT_EQ(voice->Position(), position);
    double worst = 0.0;
    for (size_t i = 0; i < heard.size(); ++i)
        worst = std::max(worst, std::abs(heard[i] - 0.5 * std::sin(2 * Pi * 441 * (clock + static_cast<double>(i) / 16000))));
    EXPECT_LT(worst, 0.002);
}

TEST(Mixer, TheAudioThreadNeitherAllocatesNorFrees)
{
    Mixer mixer(48000);
    const auto controls = Gains(1, 1);
    auto tone = Tone(22050, 100);
    const std::weak_ptr<const SoundClip> held = tone;
    for (int i = 0; i < 40; ++i)
        mixer.Start({.Clip = tone, .Controls = controls, .Loops = i % 2 == 0, .Filter = [tone](std::span<float>) {}});
    tone.reset();

    std::vector<float> buffer(2 * 1024);
    const auto render = [&]
    {
        Allocations = 0;
        for (int i = 0; i < 60; ++i)
            mixer.Render(buffer);
        EXPECT_EQ(std::exchange(Allocations, -1), 0);
    };
    render();
    mixer.Stop(*controls);
    render();
    EXPECT_FALSE(held.expired());
    mixer.Collect();
    EXPECT_TRUE(held.expired()) << "the main thread lets go of what has ended";
}
