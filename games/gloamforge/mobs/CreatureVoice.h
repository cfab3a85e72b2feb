#pragma once

#include <string>

#include "engine/audio/AudioSource.h"
#include "engine/graphics/Particles.h"

namespace Zuvo::Games::Gloamforge
{

/// A source that a creature carries along. It is made when it is first needed, and silent where there is no sound.
class CreatureVoice
{
public:
    struct Range
    {
        float Near, Far;     ///< Metres: as loud as it gets, and no quieter any more.
    };

    /// From the start, and instead of whatever it said before.
    void Cry(Object& from, const char* id, float volume, const FloatRange& pitch, const Range& range);
    /// The same over what still sounds.
    void Beat(Object& from, const char* id, float volume, const FloatRange& pitch, const Range& range);
    /// On and on until it is stopped, from a random place in it, so that two of them never sound as one.
    void Hum(Object& from, const char* id, float volume, float pitch, const Range& range);
    void Stop();

    bool IsPlaying() const { return _source && _source->IsPlaying(); }
    double Seconds() const { return _source && _source->Clip ? _source->Clip->Seconds() : 0.0; }
    /// 0..1 of what it began with.
    void Fade(float share);

private:
    bool Prepare(Object& from, const char* id, float volume, float pitch, const Range& range);

    Ref<AudioSource> _source;
    std::string _id;
    float _volume = 0.0f;
    bool _failed = false;
};

}
