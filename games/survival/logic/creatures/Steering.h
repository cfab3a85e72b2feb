#pragma once

#include "platform/logic/Flat.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Survival::Logic
{

using Platform::Logic::SimRandom;
using Platform::Logic::Flat::DistanceXZ;

/// How the server moves a creature until it has thought again.
enum class AnimalMove : uint8_t { Stop, MoveTo };

/// The flat direction from one place to another; `otherwise` for two that are nearly one.
inline Vec3 DirectionOr(const Vec3& from, const Vec3& to, const Vec3& otherwise, float same = 0.1f)
{
    return DistanceXZ(from, to) < same ? otherwise : Platform::Logic::Flat::DirectionXZ(from, to);
}

/// Whoever hit a creature: it goes there for a while, even without seeing anybody.
struct Grudge
{
    static constexpr float Lasts = 8.0f;    ///< seconds

    float Left = 0;
    int Id = 0;
    Vec3 At = Zero;    ///< where the attacker stood

    void Cool(float dt) { Left = Left > dt ? Left - dt : 0.0f; }
};

}
