#pragma once

#include <array>
#include <string_view>

#include "base/Event.h"
#include "base/Math.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

/// How high a sound is played, as a factor: always the same, or anywhere between two.
struct Tone
{
    float Low = 1, High = 1;

    constexpr Tone(float exactly = 1) : Low(exactly), High(exactly) {}
    constexpr Tone(float low, float high) : Low(low), High(high) {}
    float Draw() const;
};

/// A sound that is played once.
struct Cue
{
    std::string_view Id;       ///< An id of the sound bank. It must last: cues may wait.
    float Volume = 1;
    Zuvo::Games::Quillnap::Tone Tone;
    float Delay = 0;           ///< Seconds.
    bool Stinger = false;      ///< Music makes room for it.
};

/// Plays cues where they belong: everywhere, at their place, or pulled close to the player's ears, because they concern the player.
class Speaker
{
public:
    static constexpr float Carries = 45;             ///< Metres on the ground: nothing farther is played.
    static constexpr float Close = 6, Far = 10;      ///< Metres from the ears to which something is pulled.
    static constexpr size_t MostWaiting = 32;
    static constexpr float TooLate = 1;              ///< Seconds. After a hitch, old sounds would all come at once.

    /// Every sound as it is played: for tests and tools that write down a day.
    inline static Event<const Cue&> Heard;

    /// Each frame. `open`: this game is what the player hears now; anything else is dropped.
    void Listen(const Vec3& ears, float time, bool open);
    bool Open() const { return _open; }

    /// From everywhere.
    void Play(const Cue& cue);
    /// From exactly there, however far. One that waits varies in tone.
    void At(const Vec3& at, const Cue& cue);
    /// What others do: as loud as it is far away, and never twice the same.
    void Here(const Vec3& at, const Cue& cue);
    /// What is done to the player: loud, and from the right side.
    void Near(const Vec3& at, const Cue& cue) { At(Pulled(at, Close), cue); }

    Vec3 Pulled(const Vec3& at, float metres) const;
    /// Metres over the ground.
    float Distance(const Vec3& at) const { return Platform::Logic::Flat::DistanceXZ(at, _ears); }
    const Vec3& Ears() const { return _ears; }

private:
    struct Waiting
    {
        Cue What;
        float At;
        bool Placed;
        Vec3 Where;
    };
    void Wait(const Cue& cue, bool placed, const Vec3& where);
    void PlayNow(const Cue& cue, bool placed, const Vec3& where) const;

    Vec3 _ears{0.0f};
    float _time = 0;
    bool _open = false;
    std::array<Waiting, MostWaiting> _waiting;
    size_t _count = 0;
};

}
