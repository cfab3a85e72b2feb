#pragma once

#include <filesystem>
#include <span>
#include <string>
#include <vector>

#include "app/Names.h"
#include "app/studios/AudioScenes.h"
#include "base/Task.h"
#include "engine/graphics/Picture.h"
#include "engine/world/Component.h"
#include "platform/audio/Synth.h"

namespace Zuvo::Shell
{

/// Writes every sound that there is as a file, and how places sound when all of theirs play together. Its summary says how long and
/// how loud each is, and what is wrong with it.
class AudioStudio final : public Component
{
public:
    void Run(const std::filesystem::path& folder);

    using Sound = Platform::Sound;
    struct Loop
    {
        std::string Id;
        Sound Samples;
    };

    static Sound Mix(const AudioScenes::PlaceScene& scene);
    static Sound Mix(const AudioScenes::EggScene& scene);
    /// Repeats the loop to the end of `into`, beginning `from` seconds into it.
    static void Tile(Sound& into, const Sound& loop, float gain, float from = 0.0f);
    /// One channel of 16 bits.
    static std::string EncodeWav(const Sound& sound);
    /// One above the other, the first on top.
    static Picture Waveforms(std::span<const Loop> loops);
    /// What players would take for a fault: nothing to hear, clipped tops, or a click where it begins, ends or repeats. Empty when
    /// all is well. A preview's end is cut off, which doesn't count.
    static std::string FaultsOf(const Sound& sound, bool isCut = false);

private:
    Task<> Go();
    void Keep(const std::string& name, const Sound& sound, bool isCut);

    std::filesystem::path _folder;
    std::string _summary;
    int _faults = 0;
};

}
