/*
 * Names the one thing that makes a place hard for a runner. Arms near the feet are looked at
 * first; otherwise the first jump on the route to the goal decides, by the kinds of its two
 * surfaces and then by its length. Nothing is kept between calls, and the Surfaces must have been
 * built from the same course, since indices and positions are matched between them.
 */
#include "games/parkour/logic/course/Hurdle.h"

#include <algorithm>

#include "games/parkour/logic/course/RunnerMoves.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Parkour::Logic
{

namespace
{

constexpr float ArmSlack = 1.5f, ArmHeight = 2.5f;    ///< Metres: runners who were swept off last stood a little beside it.

bool IsSwept(const CourseLayout& course, const Vec3& feet)
{
    // The arm's angle at the moment plays no part: an arm 3.4 m long claims everything within 4.9
    // m of its pivot.
    return std::ranges::any_of(course.Sweepers, [&](const Sweeper& arm)
    {
        return Platform::Logic::Flat::DistanceXZ(arm.Pivot, feet) < arm.Length + ArmSlack && std::abs(arm.Pivot.y - feet.y) < ArmHeight;
    });
}

bool NeedsRun(const Surface& from, const Surface& to)
{
    const float rise = (to.Center.y + to.Size.y * 0.5f) - (from.Center.y + from.Size.y * 0.5f);
    // On level ground this is 0.717 s * 6.5 * 0.88 = 4.1 m; the two insets take 0.9 m of it, so
    // gaps above some 3.2 m need a run.
    const float walked = RunnerMoves::FlightTime(rise) * RunnerMoves::Speed * RunnerMoves::ReachShare;
    return Gap(from.Center, from.Size, to.Center, to.Size) + 2.0f * Surfaces::Inset > walked;
}

}

Hurdle HurdleAt(const CourseLayout& course, const Surfaces& surfaces, int surface, const Vec3& feet, const Vec3& goal)
{
    if (IsSwept(course, feet))
        return Hurdle::Sweeper;
    // The route is empty if either end is unknown and has one entry if the runner is already on
    // the goal's surface; neither has a jump to judge, so both give Narrow.
    const std::vector<int> way = surfaces.Route(surface, surfaces.SurfaceOf(goal));
    if (way.size() < 2)
        return Hurdle::Narrow;
    const Surface &from = surfaces[way[0]], &to = surfaces[way[1]];
    const auto either = [&](SurfaceKind kind) { return from.Kind == kind || to.Kind == kind; };
    // Only the game's own rows keep a rhythm that one can count on
    if (from.Kind == SurfaceKind::Blinker && to.Kind == SurfaceKind::Blinker && !course.UserMade)
        return Hurdle::BlinkerRow;
    // Tested before Mover, so a hop between a blinker and a mover counts as Blinker.
    if (either(SurfaceKind::Blinker))
        return Hurdle::Blinker;
    if (either(SurfaceKind::Mover))
        return Hurdle::Mover;
    return NeedsRun(from, to) ? Hurdle::LongGap : Hurdle::Narrow;
}

}
