#pragma once

#include <string>

#include "engine/audio/AudioSource.h"
#include "games/gloamforge/views/Every.h"
#include "games/gloamforge/views/SpecialCells.h"

namespace Zuvo::Games::Gloamforge
{

/// The island's sounds, by their ids. One that can't be made costs a line in the log and is then left out for good.
namespace CraftSounds
{

/// Once, at some pitch between the two.
void At(const std::string& id, const Vec3& at, float volume, const FloatRange& pitch = 1.0f);
/// Made at once when it must be.
SoundClipPtr Clip(const std::string& id);
/// A loop below that object, silent until it is given a volume and played. None without sound.
AudioSource* Attach(const std::string& id, Object& parent);

}

/// A loop that is heard around one place at a time, such as the nearest fire.
class NearLoop
{
public:
    struct Range
    {
        float Reach, Full;    ///< Metres: silent from there on, loudest within.
    };

    NearLoop(Object& root, std::string id, Range range) : _root(root), _id(std::move(id)), _range(range) {}
    ~NearLoop();
    NearLoop(const NearLoop&) = delete;
    NearLoop& operator=(const NearLoop&) = delete;

    /// Each frame. Without a place it stops.
    void Play(const std::optional<Vec3>& at, const Vec3& ear, float volume, float pitch = 1.0f);
    /// The same, around the nearest of these.
    void PlayNearest(std::span<const Logic::Cell> cells, const Vec3& ear, double now, float volume);
    void Stop();
    /// None until it was first heard.
    const AudioSource* Source() const { return _source.Get(); }

private:
    Object& _root;
    std::string _id;
    Range _range;
    Ref<AudioSource> _source;
    bool _tried = false;
    std::optional<Logic::Cell> _nearest;
    Every _look;
};

}
