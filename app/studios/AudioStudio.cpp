/*
 * Writes the sounds that AudioDirector lists as WAV files, mixes previews of places and Quillnap
 * scenes from the same sounds, and judges how each came out. A start flag leads to Run, which
 * hands the coroutine Go to Studio::Work. Go passes every finished sound through Keep, which
 * writes the file and adds to the shared summary text and fault count. The picture of the loops
 * and the summary come last, and only then does a fault count above zero turn into an exception.
 */
#include "app/studios/AudioStudio.h"

#include <map>

#include <fmt/format.h>

#include "app/StartTools.h"
#include "app/studios/Studio.h"
#include "base/LogOutput.h"
#include "engine/world/Files.h"
#include "engine/world/Tasks.h"
#include "engine/world/World.h"
#include "platform/audio/AudioDirector.h"
#include "platform/audio/bank/SoundBank.h"

namespace Zuvo::Shell
{

namespace
{

using Platform::Sound;
namespace Synth = Platform::Synth;

constexpr float PreviewSeconds = 20.0f;

// The constant exists for its initialiser, which registers the flag while the program's static
// objects are set up.
const bool Registered = StartTools::Register("-zuvo-audio-studio", [](const ToolStart& start)
{ start.Root.Add<AudioStudio>().Run(start.Folder); });

/// Previews share most of what they are made of.
const Sound& Render(const std::string& id)
{
    // The map's nodes stay where they are when others are added, so a returned reference remains
    // valid while later sounds are rendered. If rendering throws, nothing is stored, and the next
    // call for that id tries again.
    static std::map<std::string, Sound> rendered;
    const auto found = rendered.find(id);
    return found != rendered.end() ? found->second : rendered.emplace(id, Platform::SoundBank::Render(id)).first->second;
}

bool IsLoop(std::string_view id)
{
    // The prefix of the id decides, nothing in the sound itself. Only what matches is drawn into
    // loops.png.
    return id.starts_with("amb.") || id.starts_with("song.");
}

float Smooth(float from, float to, float value)
{
    // The fraction is 0 at `from` and 1 at `to`: with 0.18, 0.55 and a value of 0.365 it is 0.185
    // / 0.37 = 0.5. The two bounds must differ, since their distance is the divisor.
    return SmoothStep(0.0f, 1.0f, (value - from) / (to - from));
}

}

void AudioStudio::Run(const std::filesystem::path& folder)
{
    _folder = folder;
    Studio::Work(InWorld(), folder, Go());
}

Task<> AudioStudio::Go()
{
    std::vector<Loop> loops;
    for (const std::string& id : Platform::AudioDirector::AllSounds())
    {
        // A pointer, because the sound is found inside the try block and used after it. It points
        // into the cache of Render, which outlives the loop.
        const Sound* sound = nullptr;
        try
        {
            sound = &Render(id);
        }
        catch (const std::exception& failure)
        {
            // A sound that can't be rendered gets a line in the summary and counts as a fault, but
            // the others are still made.
            _summary += id + "\tFAILED\t" + failure.what() + "\n";
            LogLine(LogLevel::Error, "[zuvo] sound " + id + " failed: " + failure.what());
            ++_faults;
            continue;
        }
        Keep(id, *sound, false);
        if (IsLoop(id))
            loops.push_back({id, *sound});
        co_await NextFrame();
    }
    for (const AudioScenes::PlaceScene& scene : AudioScenes::OfPlaces())
    {
        Keep("preview-" + std::string(scene.Name), Mix(scene), true);
        co_await NextFrame();
    }
    for (const AudioScenes::EggScene& scene : AudioScenes::OfEggs())
    {
        Keep("preview-quillnap-" + std::string(scene.Name), Mix(scene), true);
        co_await NextFrame();
    }
    Studio::SavePng(_folder / "loops.png", Waveforms(loops));
    // Written before the throw below, whose message sends the reader to this file.
    WriteFile(_folder / "summary.txt", _summary);
    if (_faults > 0)
        throw std::runtime_error(fmt::format("{} sounds have faults, see summary.txt", _faults));
    LogLine(LogLevel::Info, "[zuvo] audio studio done: " + _folder.string());
}

void AudioStudio::Keep(const std::string& name, const Sound& sound, bool isCut)
{
    WriteFile(_folder / (name + ".wav"), EncodeWav(sound));
    // The text begins with a tab when there is a fault, so it can be appended as further columns.
    // A sound counts once, even if it both clips and clicks.
    const std::string faults = FaultsOf(sound, isCut);
    _faults += faults.empty() ? 0 : 1;
    _summary += fmt::format("{}\t{:.2f}s\tpeak {:.2f}\trms {:.3f}{}\n", name, sound.Seconds(), sound.Peak(), sound.Rms(), faults);
}

std::string AudioStudio::FaultsOf(const Sound& sound, bool isCut)
{
    constexpr float Quietest = 0.02f, Loudest = 1.0f, Unheard = 0.03f;
    // The samples of a fiftieth of a second, 20 ms.
    constexpr size_t Near = Synth::Rate / 50;
    const std::vector<float>& samples = sound.Samples;
    if (sound.Peak() < Quietest)
        return "\tSILENT";
    std::string faults = sound.Peak() > Loudest ? "\tCLIPS" : "";
    // A cut preview is still checked for silence and clipping, but not for what happens at its
    // ends.
    if (isCut)
        return faults;
    // Its ends meet silence or, in a loop, each other. A step that it takes near them too is part of the sound
    const float first = samples.front(), last = samples.back(), step = std::min(std::abs(first - last), std::max(std::abs(first), std::abs(last)));
    // The smaller of two jumps counts: from last sample to first, as in a loop, or from silence to
    // the louder end. Ends of 0.30 and 0.28 repeat with a step of 0.02, which is below 0.03 and
    // passes. Ends of 0.3 and -0.1 give min(0.4, 0.3) = 0.3, a click unless neighbouring samples
    // near the ends differ as much.
    float usual = Unheard;
    // Walks inwards from both ends at once. As i stays below the number of samples,
    // `samples.size() - i` is at least 1 and `at - 1` stays in range.
    for (size_t i = 1; i < std::min(samples.size(), Near); ++i)
        for (const size_t at : {i, samples.size() - i})
            usual = std::max(usual, std::abs(samples[at] - samples[at - 1]));
    if (step > usual)
        faults += fmt::format("\tCLICKS {:.2f}", step);
    return faults;
}

// How places sound

void AudioStudio::Tile(Sound& into, const Sound& loop, float gain, float from)
{
    // At least 1, or an empty loop would give the clamp crossed bounds and keep `start` from
    // advancing. The inner loop uses the true size, so an empty loop adds nothing.
    const int length = std::max(static_cast<int>(loop.Size()), 1), size = static_cast<int>(into.Size());
    // An offset past the end is held at the last sample and doesn't wrap around.
    const int offset = std::clamp(RoundToInt(from * Synth::Rate), 0, length - 1);
    // The first round begins before the target, and its part below zero is skipped. With a loop of
    // 100 samples, an offset of 30 and a target of 250, `start` is -30, 70 and 170, which fills
    // 0–69, 70–169 and 170–249. Samples are added, so layers pile up.
    for (int start = -offset; start < size; start += length)
        for (int i = std::max(0, -start); i < static_cast<int>(loop.Size()) && start + i < size; ++i)
            into.Samples[static_cast<size_t>(start + i)] += gain * loop.Samples[static_cast<size_t>(i)];
}

Sound AudioStudio::Mix(const AudioScenes::PlaceScene& scene)
{
    Sound mix = Synth::Silence(PreviewSeconds);
    // A negative Dread is a marker, not an amount: the ambience drops to a tenth of its gain, and
    // "amb.silence" takes the place of the song.
    const bool isSilent = scene.Dread < 0.0f;
    Tile(mix, Render(std::string(scene.Ambience)), isSilent ? 0.07f : 0.7f);
    // The song is named by the part of the scene's name before the first dash, or by the whole
    // name if it has none. Dread pushes the song back while its own loop rises: at 0.5 the song's
    // gain is 0.55 × 0.775 ≈ 0.43, and that of "amb.dread" is 0.4.
    if (isSilent)
        Tile(mix, Render("amb.silence"), 0.6f);
    else
        Tile(mix, Render("song." + std::string(scene.Name.substr(0, scene.Name.find('-')))), 0.55f * (1 - 0.45f * scene.Dread));
    if (scene.Dread > 0.0f)
        Tile(mix, Render("amb.dread"), 0.8f * scene.Dread);
    mix.Soften();
    return mix;
}

Sound AudioStudio::Mix(const AudioScenes::EggScene& scene)
{
    // The second ramp starts at 0.55, where the first is complete, so as Danger grows the tense
    // layer is fully in before the chase begins.
    const float tense = Smooth(0.18f, 0.55f, std::max(0.75f * scene.Tension, scene.Danger)), chase = Smooth(0.55f, 0.92f, scene.Danger);
    const float raid = scene.Raid * (1 - 0.6f * chase);
    Sound mix = Synth::Silence(PreviewSeconds);
    // A layer without gain is never rendered, so a song needs only those variants that its scenes
    // let sound.
    const auto add = [&](const std::string& id, float gain, float from = 0.0f)
    {
        if (gain > 0.0f)
            Tile(mix, Render(id), gain, from);
    };
    const std::string song = "song.quillnap." + std::string(scene.Song);
    add("amb." + std::string(scene.Ambience), 0.63f);
    // The calmer layers give way to the more urgent ones. With tense and chase at 1 and no raid,
    // the gains are 0.33 × 0.35 ≈ 0.12 for the song, 0.33 × 0.65 ≈ 0.21 for tense and 0.33 for
    // chase.
    add(song, 0.33f * (1 - 0.35f * tense - 0.3f * chase - 0.2f * raid));
    add(song + ".tense", 0.33f * tense * (1 - 0.35f * chase) * (1 - 0.4f * raid));
    add(song + ".chase", 0.33f * chase);
    add(song + ".raid", 0.264f * raid);
    add("amb.dread", 0.495f * scene.DreadScale * std::max(scene.Tension, 0.7f * scene.Danger));
    for (const AudioScenes::ExtraLoop& extra : scene.Extra)
        add(std::string(extra.Id), extra.Gain, extra.From);
    mix.Soften();
    return mix;
}

// Files

std::string AudioStudio::EncodeWav(const Sound& sound)
{
    std::string file;
    // Lowest byte first, the order that WAV files use for their numbers.
    const auto put = [&file](uint32_t value, int bytes)
    {
        for (int i = 0; i < bytes; ++i)
            file += static_cast<char>(value >> (8 * i) & 255);
    };
    constexpr uint32_t BytesEach = 2, Rate = Synth::Rate;
    const uint32_t size = static_cast<uint32_t>(sound.Size()) * BytesEach;
    file += "RIFF";
    // Counts what follows this field: the header's 44 bytes less the first 8, and the samples.
    put(36 + size, 4);
    file += "WAVEfmt ";
    put(16, 4);
    put(1, 2);    // plain samples
    put(1, 2);    // of one channel
    put(Rate, 4);
    put(Rate * BytesEach, 4);
    put(BytesEach, 2);
    put(8 * BytesEach, 2);
    file += "data";
    put(size, 4);
    // Clamping keeps loud samples from wrapping round to the other sign. A negative number turns
    // into its two's complement, whose low two bytes are the 16-bit sample: -1 gives -32767,
    // stored as 01 80.
    for (const float sample : sound.Samples)
        put(static_cast<uint32_t>(RoundToInt(std::clamp(sample, -1.0f, 1.0f) * 32767)), BytesEach);
    return file;
}

Picture AudioStudio::Waveforms(std::span<const Loop> loops)
{
    // Half a band is 32 rows and a wave reaches at most 30 from the middle, so it touches neither
    // its neighbours nor the dividing line at the band's bottom row.
    constexpr int Width = 1000, Band = 64, Half = 30;
    constexpr Color Ground{0.08f, 0.09f, 0.12f}, Line{0.2f, 0.2f, 0.25f}, Songs{1, 0.78f, 0.34f}, Ambiences{0.49f, 0.78f, 0.86f};
    Picture picture(Width, Band * std::max(1, static_cast<int>(loops.size())), Ground);
    // Rows count from the bottom, so starting at the full height and stepping down puts the first
    // loop on top.
    int bottom = picture.Height;
    for (const Loop& loop : loops)
    {
        bottom -= Band;
        const std::vector<float>& samples = loop.Samples.Samples;
        for (int x = 0; x < Width; ++x)
        {
            // Both start at 0, so each column's bar includes the middle line. A column that gets
            // no samples, as when a loop has fewer than 1000, shows a single dot there.
            float low = 0.0f, high = 0.0f;
            for (size_t i = static_cast<size_t>(x) * samples.size() / Width; i < static_cast<size_t>(x + 1) * samples.size() / Width; ++i)
            {
                low = std::min(low, samples[i]);
                high = std::max(high, samples[i]);
            }
            for (int y = RoundToInt(Half * std::max(low, -1.0f)); y <= RoundToInt(Half * std::min(high, 1.0f)); ++y)
                picture.At(x, bottom + Band / 2 + y) = loop.Id.starts_with("song.") ? Songs : Ambiences;
            picture.At(x, bottom) = Line;
        }
    }
    return picture;
}

}
