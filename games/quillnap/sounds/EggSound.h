#pragma once

#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/EggRunner.h"
#include "games/quillnap/sounds/Loop.h"
#include "games/quillnap/sounds/Speaker.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

/// The listener and their place, as every sound gets them.
struct Hearing
{
    /// Where no biome is: at home, and in the hollow.
    static constexpr int Home = -1, Hollow = -2;

    EggAgent* Me = nullptr;           ///< The player at this device; none before there is a body.
    const FarmNet* Farm = nullptr;    ///< Theirs; none before they have one.
    Vec3 Ears{0.0f}, Feet{0.0f};      ///< The camera, and the player.
    double Now = 0.0;                 ///< Server's clock.
    float Time = 0.0f;                ///< This device's clock, from when it entered the room.
    EggSpace Space{};
    int Zone = Home;                  ///< A biome, or one of the above.

    bool InValley() const { return Space == EggSpace::Main; }
    uint64_t MyId() const { return Me ? Me->ObjectId() : 0; }
    bool IsMe(uint64_t agent) const { return agent != 0 && agent == MyId(); }
    /// Metres over the ground to the player.
    float FromFeet(const Vec3& at) const { return Platform::Logic::Flat::DistanceXZ(at, Feet); }
};

/// One kind of thing that is heard: follows what the room tells and plays each cue once, at its moment. Sounds keep no state of
/// the game, ask for nothing and change nothing.
///
/// It joins by itself, from its own .cpp: `const bool Joined = EggSounds::Join<FrogSound>();`
class EggSound
{
public:
    struct Means
    {
        EggRunner& Room;
        Speaker& Out;
        Object& Home;    ///< Loops hang below it.
    };

    explicit EggSound(const Means& means) : Room(means.Room), Out(means.Out), Home(means.Home) {}
    virtual ~EggSound() = default;
    EggSound(const EggSound&) = delete;
    EggSound& operator=(const EggSound&) = delete;

    /// Each frame.
    virtual void Listen(const Hearing&) {}
    /// Something has happened in the room. `now` is the last frame's.
    virtual void OnEvent(const EggEvent&, const Hearing&) {}
    /// Another place is heard now, or the room is gone: loops fade.
    virtual void Quiet() {}

protected:
    EggRunner& Room;
    Speaker& Out;
    Object& Home;
};

}
