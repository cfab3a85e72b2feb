/*
 * Turns a goal into one frame of steering: it follows the corners of a path over the navigation
 * mesh, goes straight when it has none, and breaks off for a jump and a sidestep when the bot gets
 * no further. MoveTo runs the other methods and needs the same clock on each call, since the stuck
 * check, the sidestep and the next search are kept as times.
 */
#include "games/survival/bot/BotLegs.h"

#include "platform/logic/Flat.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;
using namespace Platform::Logic::Flat;
using Platform::BotHands;

namespace
{

// Metres
constexpr float Moved = 0.3f, CornerReached = 0.7f, GoalMoved = 1;
constexpr float ToGround = 3, GoalToGround = 4;
// Seconds
constexpr double Pause = 0.5, StuckAfter = 1.5, Aside = 0.8, WayLasts = 2;

}

void BotLegs::MoveTo(BotHands& hands, NavigationMesh* ground, const Vec3& from, const Vec3& goal, bool sprint, double now)
{
    if (hands.Move != Zero)
        return;
    const bool isStuck = NoticeStuck(from, now);
    if (now < _asideUntil)
    {
        hands.Move = _aside;
        return;
    }
    // This frame just jumps and picks a side; walking aside begins with the next call.
    if (isStuck)
        return StepAside(hands, goal - from, now);

    if (ground && (now >= _repathAt || !_goal || glm::distance(*_goal, goal) > GoalMoved))
        FindWay(*ground, from, goal, now);
    while (!_corners.empty() && DistanceXZ(from, _corners.front()) < CornerReached)
        _corners.erase(_corners.begin());
    const Vec3 next = _corners.empty() ? goal : _corners.front();
    if (DistanceXZ(from, next) < 0.1f)
        return;
    hands.Move = DirectionXZ(from, next);
    hands.Sprint = sprint;
}

/// A bot that has just begun to walk isn't stuck.
bool BotLegs::NoticeStuck(const Vec3& from, double now)
{
    // After a gap of over half a second between calls, the time spent standing doesn't count as
    // stuck.
    if (now - std::exchange(_walkedAt, now) > Pause)
        _movedAt = now;
    if (!_lastPlace || glm::distance(*_lastPlace, from) > Moved)
    {
        _lastPlace = from;
        _movedAt = now;
    }
    return now - _movedAt > StuckAfter;
}

void BotLegs::StepAside(BotHands& hands, const Vec3& way, double now)
{
    const float side = _random.NextDouble() < 0.5 ? 1.0f : -1.0f;
    const Vec3 aside = DirectionXZ(Zero, {way.z * side, 0, -way.x * side});
    _aside = aside == Zero ? Right : aside;
    _asideUntil = now + Aside;
    _movedAt = now;
    // Makes the first call after the sidestep search again, as the old corners began elsewhere.
    _repathAt = 0;
    hands.Jump = true;
}

/// As far as there is one.
void BotLegs::FindWay(NavigationMesh& ground, const Vec3& from, const Vec3& goal, double now)
{
    // Set before the search, so that a failed one waits two seconds, or for a goal that moves over
    // a metre.
    _goal = goal;
    _repathAt = now + WayLasts;
    _corners.clear();
    const std::optional<Vec3> start = ground.FindNearest(from, ToGround), end = ground.FindNearest(goal, GoalToGround);
    if (!start || !end)
        return;
    _corners = ground.FindPath(*start, *end).Corners;
    if (!_corners.empty())
        _corners.erase(_corners.begin());
}

}
