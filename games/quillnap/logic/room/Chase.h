#pragma once

#include "base/Math.h"

/// Whether a thief outruns a guardian: what bots and the balance runs ask before they grab.
namespace Zuvo::Games::Quillnap::Logic::Chase
{

/// Below this z a thief is beyond the reach of the biome's guardian.
float SafeZ(int biome);

/// A carrier who runs straight towards a point, against a guardian who wakes now.
struct Run
{
    Vec3 From;
    Vec3 Toward;
    float CarrierSpeed;
    Vec3 Guardian;
    float GuardianSpeed;
    float SafeZ;
    float Margin;    ///< metres to keep beyond the catch radius
    // What the carrier would use against a guardian close behind, and the seconds it takes to do so; below 0 for nothing
    float TrapAfter = -1.0f, LuteAfter = -1.0f;
};
inline constexpr float TrapRange = 9.0f;     ///< a jam trap is laid for a guardian this near
inline constexpr float LuteRange = 15.5f;    ///< the lute is played for one this near: it reaches a little farther

bool Escapes(const Run& run);

}
