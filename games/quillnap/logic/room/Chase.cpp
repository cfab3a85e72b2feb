/*
 * Plays a chase forward in steps of 0.05 seconds to tell whether the carrier gets away. In each
 * step the carrier moves, a catch is tested, a trap or lute may be started, and the guardian
 * follows unless paused. Crossing SafeZ or lasting the whole chase time counts as an escape.
 */
#include "games/quillnap/logic/room/Chase.h"

#include "games/quillnap/logic/economy/Economy.h"
#include "games/quillnap/logic/events/ForestLute.h"
#include "games/quillnap/logic/room/GuardianBrain.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap::Logic::Chase
{

namespace Flat = Platform::Logic::Flat;

float SafeZ(int biome) { return Spaces::Spec(biome)->Near - GuardianBrain::EscapeMargin; }

bool Escapes(const Run& run)
{
    constexpr float Tick = 0.05f;
    const Vec3 way = Flat::DirectionXZ(run.From, run.Toward);
    // A carrier already at the target has no direction, so it runs along -Forward instead of
    // standing still.
    const Vec3 stride = (way == Zero ? -Forward : way) * run.CarrierSpeed * Tick;
    const float reach = run.Margin + GuardianBrain::CatchRadius;

    /// A time in which the guardian doesn't move.
    struct Pause
    {
        float From = -1.0f, Seconds = 0.0f;

        bool Used() const { return From >= 0.0f; }
        bool Covers(float t) const { return Used() && t >= From && t < From + Seconds; }
    };
    Pause trap, lute;
    Vec3 carrier = run.From, guardian = run.Guardian;
    if (carrier.z < run.SafeZ)
        return true;
    for (float t = 0.0f; t < GuardianBrain::ChaseSeconds; t += Tick)
    {
        carrier += stride;
        const float distance = Flat::DistanceXZ(carrier, guardian);
        if (distance <= reach)
            return false;
        const bool awake = t >= GuardianBrain::AlertSeconds;
        // Compares the cosine with 0.7: the guardian must follow within about 45 degrees of
        // straight behind.
        const bool isBehind = glm::dot(carrier - guardian, stride) > 0.7f * distance * glm::length(stride);
        // The pause starts after the laying time plus the time the guardian needs to come within
        // the trap's reach. Setting From marks the trap as used, so there is one for each run.
        if (awake && run.TrapAfter >= 0.0f && !trap.Used() && distance <= TrapRange && isBehind)
            trap = {t + run.TrapAfter + std::max(0.0f, distance - Economy::TrapReach) / std::max(0.1f, run.GuardianSpeed),
                    static_cast<float>(Economy::TrapStuckSeconds)};
        if (awake && run.LuteAfter >= 0.0f && !lute.Used() && distance <= LuteRange)
            lute = {t + run.LuteAfter, static_cast<float>(ForestLute::SleepSeconds)};
        if (awake && !trap.Covers(t) && !lute.Covers(t))
            guardian += Flat::DirectionXZ(guardian, carrier) * std::min(run.GuardianSpeed * Tick, distance);
        if (carrier.z < run.SafeZ)
            return true;
    }
    return true;
}

}
