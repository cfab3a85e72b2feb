#pragma once

#include "games/parkour/logic/course/Surfaces.h"
#include "platform/net/BotPilot.h"

namespace Zuvo::Games::Parkour
{

using namespace Logic;

/// How a bot gets across a surface on foot: round the post of an arm, and only when the arm won't sweep it off. Distances are
/// those on the ground.
class BotLegs
{
public:
    /// The margin is what this bot keeps from arms, in metres: careful ones wait longer.
    BotLegs(const Logic::Course& course, const Surfaces& surfaces, float margin)
        : _course(*course), _surfaces(surfaces), _margin(margin)
    {
    }

    int Surface = -1;        ///< What it stands on, or none.
    bool Waiting = false;    ///< For an arm, in this frame.

    static void Steer(Platform::BotHands& hands, const Vec3& from, const Vec3& to, float stopWithin);
    void WalkTo(Platform::BotHands& hands, const Vec3& from, const Vec3& to, double t, float stopWithin);
    /// Metres a second that arms would push a body there.
    Vec3 Push(const Vec3& p, double t) const;

private:
    /// The first arm's circle on the way.
    struct Crossing
    {
        float Entry;
        float Length;
    };

    bool IsInBand(const Sweeper& arm, const Vec3& p) const;
    float DangerRadius(const Sweeper& arm) const;
    bool InSweep(const Vec3& p) const;
    Vec3 LaneAim(const Vec3& from, const Vec3& to, double t, const Vec3& way) const;
    Crossing NextSweep(const Vec3& from, const Vec3& way, float atMost) const;
    bool WalkSafe(const Vec3& from, const Vec3& way, float length, double t) const;
    float RoomBeside(const Vec3& p, const Vec3& way, double t) const;

    const CourseLayout& _course;
    const Surfaces& _surfaces;
    const float _margin;
    std::optional<double> _waitingSince;    ///< World time.
};

}
