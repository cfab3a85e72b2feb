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
    float Margin;  ///< metres to keep beyond the catch radius
};

bool Escapes(const Run& run);

}
