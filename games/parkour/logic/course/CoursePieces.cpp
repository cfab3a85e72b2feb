/*
 * Computes where moving pieces are, and what they do to a body, from the time alone. Nothing is
 * kept between calls, so times may be asked in any order.
 */
#include "games/parkour/logic/course/CoursePieces.h"

namespace Zuvo::Games::Parkour::Logic
{

namespace
{

/// 0..1 through the period. Doubles, since a session's clock may have run for days.
double ShareOfPeriod(double t, float period, float phase)
{
    // Whole periods drop out: 7 seconds with period 3 and phase 0.5 make 2.833, and so 0.833.
    return std::fmod(t / period + phase, 1.0);
}

}

bool StaticBlock::IsUnder(const Vec3& p, float margin) const
{
    return std::abs(p.x - Center.x) <= Size.x * 0.5f + margin && std::abs(p.z - Center.z) <= Size.z * 0.5f + margin;
}

Vec3 MovingPlatform::At(double t) const
{
    const double turn = 2.0 * std::numbers::pi * ShareOfPeriod(t, Period, Phase);
    // The cosine gives 0 at the start of a period, 1 at its half and 0 again at its end, slowing
    // towards both.
    return Lerp(A, B, static_cast<float>(0.5 - 0.5 * std::cos(turn)));
}

float Sweeper::Angle(double t) const
{
    return static_cast<float>(std::fmod(double(DegreesPerSecond) * t + StartAngle, 360.0));
}

Vec3 Sweeper::Direction(double t) const
{
    const float angle = Angle(t) * DegToRad;
    return {std::cos(angle), 0.0f, std::sin(angle)};
}

Vec3 Sweeper::Shove(const Vec3& p, double t, float margin) const
{
    constexpr float Around = 7.0f, Out = 2.0f;    // metres a second, with the arm's turn and along it
    const Vec3 way = Direction(t), from{p.x - Pivot.x, 0.0f, p.z - Pivot.z};
    const float along = glm::dot(from, way);
    // Splits the offset into a part along the arm and the rest across it, each with its own limit.
    if (along < -margin || along > Length + margin || glm::length(from - way * along) > BodyReach + margin)
        return Vec3(0.0f);
    // An arm along +x with a positive turn gives 7 along +z and 2 along +x.
    return Vec3(-way.z, 0.0f, way.x) * (DegreesPerSecond < 0.0f ? -Around : Around) + way * Out;
}

bool TimedPlatform::Solid(double t) const
{
    return OnFraction > static_cast<float>(ShareOfPeriod(t, Period, Phase));
}

}
