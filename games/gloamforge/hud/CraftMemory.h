#pragma once

#include <array>

#include "games/gloamforge/logic/stage/shared/Bodies.h"
#include "games/gloamforge/session/CraftNet.h"

namespace Zuvo::Games::Gloamforge
{

/// What the HUD remembers of events, for warnings and effects that come later. Moments are seconds of the world's time; one long past
/// means never.
struct CraftMemory
{
    static constexpr double Never = -100.0;

    /// A creature that is after the player here.
    struct Chase
    {
        int Mob = -1;
        double At = Never;

        explicit operator bool() const { return Mob >= 0; }
        /// Ends it when nobody has seen the creature at it for `patience` seconds.
        void Fade(bool isSeen, double now, double patience)
        {
            if (!isSeen && now - At > patience)
                Mob = -1;
        }
    };
    Chase Watcher, Wailer, Boar, Roar;
    Vec3 RoarFrom{0.0f}, RoarTo{0.0f};    ///< The listener's mouth, and what it aims at.
    /// Whether the roar will hit a player with these feet.
    bool IsInRoar(const Vec3& feet) const { return Logic::Bodies::DistanceToSegment(feet + Up, RoarFrom, RoarTo) <= 2.0f; }

    // The deep dark
    int Screams = 0;                  ///< 0..3
    double ScreamAt = Never;
    float ScreamStrength = 0.0f;
    double ListenerSince = Never;
    double EarHeardAt = Never;

    struct Spot
    {
        Vec3 At{0.0f};
        double When = Never;
    };
    Spot Icicle;
    std::array<Spot, 6> LitTnt;
    size_t NextTnt = 0;

    void ListenerLeft()
    {
        Screams = 0;
        Roar.Mob = -1;
        ListenerSince = Never;
    }
};

}
