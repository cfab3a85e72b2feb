#pragma once

#include <span>

#include "engine/physics/Collider.h"

namespace Zuvo
{

/// The body of a walker and what it can walk on. Feet at its object's place.
struct CharacterBody
{
    float Radius = 0.35f;        ///< Metres. Passages are 1 m wide.
    float Height = 1.8f;         ///< With the round ends.
    float SlopeLimit = 45.0f;    ///< Degrees. Stairs are ramps of 38°: below that, nobody gets up the first flight.
    float StepOffset = 0.3f;     ///< Walks over edges up to this height. Blocks of 1 m and low walls have to be jumped.
};

/// One move of an upright capsule among solids: as far as it gets, sliding along what is in the way. Nothing is remembered
/// from one move to the next, and the order of the solids makes no difference to a single bit.
///
/// On the ground a body keeps its speed up and down slopes and is lifted over low edges, but only as far as they reach: at
/// the end it comes down again to where the displacement would have it, if nothing is there. In the air it moves in a
/// straight line and slides off what is too steep to stand on.
class CapsuleMove
{
public:
    /// The body stands at the solids' origin.
    CapsuleMove(const CharacterBody& body, std::span<const NearSolid> solids);

    /// Where solids can matter to a move, relative to where it starts.
    static Bounds Reach(const CharacterBody& body, const Vec3& displacement);

    /// Whether it ended on walkable ground; an upward displacement never does.
    bool Run(const Vec3& displacement);
    const Vec3& Feet() const { return _feet; }

private:
    enum class Flight
    {
        Goes,
        HasLanded,
        IsHeld    ///< Wedged between steep sides: a body that can't fall counts as standing, or it would never get away.
    };

    std::optional<Impact> FindFirst(const Vec3& way) const;
    float FindLevel(const Vec3& low, const Nearness& touched) const;
    /// Moves until something is in the way; what is left of the way stays in it.
    std::optional<Nearness> Advance(Vec3& way);
    void LeaveOverlaps();
    bool IsStanding() const;
    bool IsGround(const Nearness& touched) const;
    /// Through the air until there is ground to walk on; what is left of the way stays in it.
    Flight Fly(Vec3& way);
    void Walk(const Vec3& displacement);
    void ComeDown(float height);
    bool StepOnto(float edge, float floor);
    Vec3 Low() const { return {_feet.x, _feet.y + _line.Radius, _feet.z}; }

    const CharacterBody& _body;
    MovingBody _line;
    float _walkable;    // the least upward part of a walkable surface's normal
    std::span<const NearSolid> _solids;
    Vec3 _feet = Zero;
};

}
