/*
 * Walks the bot over the surface it stands on, past rotating arms. WalkTo bends the way into a
 * lane beside a post, finds the first arm's circle ahead, plays the crossing through at sprint
 * speed, and stands still while the knocks would be too much. The caller sets Surface, and each
 * frame clears Waiting and sets Sprint before calling. Push also serves to judge flights, so
 * walking and jumping share one idea of what an arm does.
 */
#include "games/parkour/bot/BotLegs.h"

#include <limits>

#include "engine/world/World.h"
#include "games/parkour/logic/course/RunnerMoves.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Parkour
{

using namespace Platform;
using namespace Platform::Logic::Flat;
using Platform::BotHands;

namespace
{

constexpr float Band = 1.6f;                       ///< Metres: feet this much above or below an arm's way keep clear of it.
constexpr float Lane = 2.2f;                       ///< From the post: there an arm is met soon and left soon.
constexpr float LaneInset = 0.6f;
constexpr double LongestWait = 12.0;               ///< Seconds.
constexpr float SprintStep = 0.3f;                 ///< Metres that a motor's step covers.

/// How far q lies to one side of a way along the ground.
float Across(const Vec3& way, const Vec3& q)
{
    // Signed, and positive on the side that Beside points to: for the way (1, 0, 0), a q of (0, 0,
    // 2) gives 2.
    return way.x * q.z - way.z * q.x;
}

Vec3 Beside(const Vec3& way)
{
    return {-way.z, 0.0f, way.x};
}

}

bool BotLegs::IsInBand(const Sweeper& arm, const Vec3& p) const
{
    return std::abs(p.y - arm.FeetHeight()) <= Band;
}

float BotLegs::DangerRadius(const Sweeper& arm) const
{
    return arm.Length + Sweeper::BodyReach + _margin;
}

bool BotLegs::InSweep(const Vec3& p) const
{
    for (const Sweeper& arm : _course.Sweepers)
        if (IsInBand(arm, p) && DistanceXZ(p, arm.Pivot) <= DangerRadius(arm))
            return true;
    return false;
}

void BotLegs::Steer(BotHands& hands, const Vec3& from, const Vec3& to, float stopWithin)
{
    const float left = DistanceXZ(from, to);
    hands.Move = left <= stopWithin ? Zero : DirectionXZ(from, to);
    // Can clear Sprint but not set it, so the caller has to ask for it anew each frame.
    hands.Sprint &= left > SprintStep;    // or it would run past the spot and back, over and over
}

void BotLegs::WalkTo(BotHands& hands, const Vec3& from, const Vec3& to, double t, float stopWithin)
{
    const float distance = DistanceXZ(from, to);
    if (distance <= stopWithin)
        return Steer(hands, from, to, stopWithin);
    const Vec3 aim = LaneAim(from, to, t, DirectionXZ(from, to));
    if (InSweep(from))
    {
        // Nobody waits within an arm's reach
        _waitingSince.reset();
        // Stopping here would only give the arm more time to hit, so it goes on without testing
        // the way.
        return Steer(hands, from, aim, 0.05f);
    }
    // Taken anew, because the lane may lead away from the straight line to the goal.
    const Vec3 way = DirectionXZ(from, aim);
    const Crossing next = NextSweep(from, way, std::max(distance, DistanceXZ(from, aim)));
    hands.Move = way;
    // An arm matters from 1 m before its circle. With an entry at 0.8 and 4 m inside, 5.4 m are
    // tested, so the bot also gets clear on the far side. No arm gives a huge entry and passes
    // here.
    if (next.Entry > 1.0f || WalkSafe(from, way, next.Entry + next.Length + 0.6f, t))
        return _waitingSince.reset();
    const double now = Clock::Time();
    if (!_waitingSince)
        _waitingSince = now;
    // Move still points along the way, so after twelve seconds it risks the crossing.
    if (now - *_waitingSince >= LongestWait)
        return;
    hands.Move = Zero;
    Waiting = true;
}

Vec3 BotLegs::LaneAim(const Vec3& from, const Vec3& to, double t, const Vec3& way) const
{
    if (Surface < 0)
        return to;
    const Logic::Surface& floor = _surfaces[Surface];
    const float distance = DistanceXZ(from, to);
    // The first arm in course order that offers a point decides, even if another is nearer.
    for (const Sweeper& arm : _course.Sweepers)
    {
        const Vec3 toPost = OnGround(arm.Pivot - from);
        const float along = glm::dot(way, toPost);
        // How far the bot's line passes to one side of the post, with the sign that Beside uses.
        // That makes the lane on its own side the first choice below.
        const float aside = -Across(way, toPost);
        if (!IsInBand(arm, from) || along < -(arm.Length + 1.0f) || along > distance + arm.Length || std::abs(aside) > 2.8f)
            continue;
        const float nearSide = aside >= 0.0f ? Lane : -Lane;
        for (const float side : {nearSide, -nearSide})
        {
            const Vec3 middle = Vec3(arm.Pivot.x, from.y, arm.Pivot.z) + Beside(way) * side;
            const float reach = DangerRadius(arm) + 0.4f;
            const Vec3 entry = middle - way * reach, exit = middle + way * reach;
            // A lane is usable if its middle and end are on the floor, 0.6 m from the edge.
            // Otherwise the other side of the post is tried.
            if (!_surfaces.Contains(floor, middle, t, LaneInset) || !_surfaces.Contains(floor, exit, t, LaneInset))
                continue;
            // First to the start of the lane, until the bot is within 0.4 m of its line or nearly
            // level with the start; then to its end.
            if (glm::dot(way, entry - from) > 0.3f && std::abs(Across(way, from - entry)) > 0.4f)
                return entry;
            if (glm::dot(way, exit - from) > 0.0f)
                return exit;
            // Leaves only the choice of side; the next arm still gets its turn.
            break;    // this one is behind us
        }
    }
    return to;
}

BotLegs::Crossing BotLegs::NextSweep(const Vec3& from, const Vec3& way, float atMost) const
{
    Crossing next{std::numeric_limits<float>::max(), 0.0f};
    for (const Sweeper& arm : _course.Sweepers)
    {
        const Vec3 toPost = OnGround(arm.Pivot - from);
        const float along = glm::dot(way, toPost), radius = DangerRadius(arm);
        const float aside2 = glm::dot(toPost, toPost) - along * along;
        if (!IsInBand(arm, from) || aside2 > radius * radius)
            continue;
        // Half the chord that the way cuts from the circle. With a radius of 5 and the post 10 m
        // ahead and 3 aside, half is 4, so the entry is at 6 and the length 8.
        const float half = std::sqrt(radius * radius - aside2), entry = along - half;
        // A circle entered already has a negative entry and is passed over; WalkTo deals with that
        // case beforehand.
        if (entry >= 0.0f && entry <= atMost && entry < next.Entry)
            next = {entry, 2.0f * half};
    }
    return next;
}

/// Runs the way in thought: are the knocks on it bearable?
bool BotLegs::WalkSafe(const Vec3& from, const Vec3& way, float length, double t) const
{
    const float seconds = length / RunnerMoves::SprintSpeed;
    const int steps = std::max(2, static_cast<int>(std::ceil(seconds * 30.0f)));
    const float dt = seconds / static_cast<float>(steps);
    float drift = 0.0f;
    for (int i = 0; i < steps; ++i)
    {
        const float after = dt * (static_cast<float>(i) + 0.5f);
        const Vec3 p = from + way * (after * RunnerMoves::SprintSpeed);
        const Vec3 push = Push(p, t + after);
        // A push of more than 5 m/s against the way counts as a block, however much room there is.
        if (glm::dot(way, push) < -5.0f)
            return false;
        drift += dt * Across(way, push);
        // Drift may use three quarters of the room on the side it goes to: with 0.4 m left, 0.3 is
        // bearable. Up to 5 cm is ignored, even at the very edge.
        if (std::abs(drift) > 0.05f && std::abs(drift) > 0.75f * RoomBeside(p, Beside(way) * (drift >= 0.0f ? 1.0f : -1.0f), t + after))
            return false;
    }
    return true;
}

Vec3 BotLegs::Push(const Vec3& p, double t) const
{
    Vec3 push(0.0f);
    for (const Sweeper& arm : _course.Sweepers)
        if (IsInBand(arm, p))
            push += arm.Shove(p, t, _margin);
    return push;
}

/// How far one can be pushed that way without falling off.
float BotLegs::RoomBeside(const Vec3& p, const Vec3& way, double t) const
{
    // Without a floor under p there is no edge to measure, so a modest room is assumed.
    if (Surface < 0 || !_surfaces.Contains(_surfaces[Surface], p, t, 0.0f))
        return 0.6f;
    const Logic::Surface& floor = _surfaces[Surface];
    const Vec3 center = _surfaces.CenterAt(floor, t);
    float room = std::numeric_limits<float>::max();
    // The edge met first decides. Two metres from the x edge with a way of 0.5 along x makes 4 m.
    // Near-zero parts are skipped, as dividing by them would say nothing useful.
    for (const int axis : {0, 2})
        if (std::abs(way[axis]) > 0.001f)
            room = std::min(room, (center[axis] + std::copysign(floor.Size[axis] * 0.5f, way[axis]) - p[axis]) / way[axis]);
    return std::max(0.0f, room - 0.35f);
}

}
