#pragma once

#include <string>

#include "engine/audio/AudioSource.h"
#include "engine/world/Object.h"

namespace Zuvo::Games::Quillnap
{

/// A sound without end, such as a brook's. It follows its place and fades from volume to volume; its source is made when it is
/// first wanted.
class Loop
{
public:
    struct Nature
    {
        const char* Id;
        float Near, Far;            ///< Metres: full up to the first, no quieter beyond the second.
        float Fade = 0.5f;          ///< Volume a second.
    };

    /// The source hangs below `home` and goes with it.
    Loop(Object& home, const Nature& nature) : _home(home), _nature(nature) {}

    /// Each frame. `volume`: a part of the player's volume for effects; 0 lets it fade out where it was.
    void Play(const Vec3& at, float volume, float pitch = 1);
    void Fade() { Play(_at, 0, _pitch); }
    bool Silent() const { return _volume <= 0.001f; }

private:
    Object& _home;
    const Nature _nature;
    AudioSource* _source = nullptr;
    Vec3 _at{0.0f};
    float _volume = 0, _pitch = 1;
};

}
