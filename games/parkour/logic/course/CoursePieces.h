#pragma once

#include "base/Math.h"

namespace Zuvo::Games::Parkour::Logic
{

// What courses are made of. Pieces that move are functions of the session's clock: server, phones and bots each work out where
// they are, and nothing of it is ever sent.
//
// Lengths are metres, y is up, and a course runs along +z. Boxes are told by their centre and full size, angles in degrees.

struct StaticBlock
{
    Vec3 Center{0.0f};
    Vec3 Size{0.0f};
    bool Decor = false;    ///< Solid like any other, but drawn as the course's own kind of thing: a container, a tower, a ruin.

    float Top() const { return Center.y + Size.y * 0.5f; }
    /// The point lies above or below the box, no further than `margin` outside.
    bool IsUnder(const Vec3& p, float margin = 0.0f) const;
};

/// Slides to and fro between two places, and rests for a moment at both.
struct MovingPlatform
{
    Vec3 A{0.0f};
    Vec3 B{0.0f};
    Vec3 Size{0.0f};
    float Period = 1.0f;    ///< Seconds from A to B and back.
    float Phase = 0.0f;     ///< Share of the period by which it is ahead.

    /// Its centre.
    Vec3 At(double t) const;
};

/// An arm that turns about an upright post. Nothing stops at it: it shoves whoever stands in its way.
struct Sweeper
{
    Vec3 Pivot{0.0f};
    float Length = 0.0f;
    float DegreesPerSecond = 0.0f;    ///< Negative turns the other way.
    float StartAngle = 0.0f;

    static constexpr float BodyReach = 0.75f;    ///< From the arm's line to the middle of a body that it still hits.

    float Angle(double t) const;
    /// Where the arm points, on the ground.
    Vec3 Direction(double t) const;
    /// The height at which feet stand fully in its way.
    float FeetHeight() const { return Pivot.y - 0.8f; }
    /// The speed that it gives a body whose feet are about that high: metres a second, zero for one farther than `margin` out of reach.
    Vec3 Shove(const Vec3& p, double t, float margin = 0.0f) const;
};

/// There for a part of each period, then gone.
struct TimedPlatform
{
    Vec3 Center{0.0f};
    Vec3 Size{0.0f};
    float Period = 1.0f;
    float Phase = 0.0f;
    float OnFraction = 0.0f;    ///< The share of each period, from its start, in which it carries.

    bool Solid(double t) const;
};

}
