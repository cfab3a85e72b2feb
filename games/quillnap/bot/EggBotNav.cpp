/*
 * Walks a bot along the points of its route and gives the direction for each frame. GoTo comes
 * first, since Steer stands still without a goal and a point. Steer aims at the next point not yet
 * reached, Avoid and Round bend that direction around obstacles, and Unstick has the last word
 * when the bot gets no further. Walking, holding and a new goal all restart the same watch on
 * progress.
 */
#include "games/quillnap/bot/EggBotNav.h"

#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform::Logic::Flat;

namespace
{

constexpr float SameGoal = 0.75f;          ///< Goals nearer to each other than this are one.
constexpr float WasMoved = 12.0f;          ///< Further than this from frame to frame nobody walks: a portal, or a blow.
constexpr double RelayAfter = 3.0;

constexpr float Clearance = 0.45f;         ///< Between a body and what it passes.
constexpr float LookAhead = 9.0f;
constexpr int RoundAtOnce = 3;

constexpr float Progress = 0.35f;          ///< Metres within
constexpr double ProgressWithin = 0.9;     ///< seconds, or it is stuck.
constexpr double SidestepSeconds = 0.8;

float Inflated(const Blocker& b)
{
    return b.Radius + BotGround::Body + Clearance;
}

}

void EggBotNav::GoTo(const Vec3& from, const Vec3& goal, float arrive, double clock, const BotWay& way)
{
    const bool wasMoved = _lastFrom && (DistanceXZ(*_lastFrom, from) > WasMoved || Spaces::Of(*_lastFrom) != Spaces::Of(from));
    _lastFrom = from;
    const bool isSameGoal = _goal && DistanceXZ(*_goal, goal) <= SameGoal;
    const bool isSameWay = _way.First.has_value() == way.First.has_value() && _way.Direct == way.Direct;
    // `_goal` stays as it was when the route was laid, so small shifts add up: at 0.5 m the route
    // is kept, at 1 m it is laid anew. Smaller shifts, a new `arrive` or a moved first point wait
    // for the 3 seconds to pass.
    if (isSameGoal && isSameWay && !wasMoved && clock - _laidAt < RelayAfter)
        return;
    // Laying again for the same goal keeps the count of stucks. Five of them take at least 4.5
    // seconds, so clearing it at each 3 second relay would keep it from reaching five.
    if (!isSameGoal || wasMoved)
    {
        _stucks = 0;
        _sidestepUntil = -100.0;
        WatchFrom(from, clock);
    }
    _goal = goal;
    _way = way;
    _laidAt = clock;
    Lay(from, goal, arrive, way);
}

void EggBotNav::Clear()
{
    _goal.reset();
    _route.clear();
    _step = 0;
    _stucks = 0;
    _endsInPortal = _noRoute = false;
    _way = {};
    _heading = Zero;
}

bool EggBotNav::Near(const Vec3& p, float radius) const
{
    return _goal && DistanceXZ(p, *_goal) <= radius;
}

void EggBotNav::WatchFrom(const Vec3& at, double clock)
{
    _progressFrom = at;
    _progressAt = clock;
}

void EggBotNav::Hold(const Vec3& at, double clock)
{
    WatchFrom(at, clock);
    _heading = Zero;
}

Vec3 EggBotNav::Steer(const Vec3& from, double clock, bool& jump)
{
    if (_goal && !_route.empty())
    {
        // May pass several points in one frame, but stops at the last, so the index stays valid.
        while (_step + 1 < _route.size() && DistanceXZ(from, _route[_step].At) <= ReachOf(_route[_step]))
            ++_step;
        const Point& next = _route[_step];
        const float distance = DistanceXZ(from, next.At);
        if (_step + 1 < _route.size() || distance > ReachOf(next))
            return _heading = Unstick(from, Avoid(from, DirectionXZ(from, next.At), distance), clock, jump);
    }
    Hold(from, clock);
    return Zero;
}

/// The way ahead, bent around what stands in it.
Vec3 EggBotNav::Avoid(const Vec3& from, Vec3 way, float distance)
{
    const float look = std::min(distance, LookAhead);
    BotGround::PropsNear(from, look + BotGround::Body + Clearance, _near);
    const auto consider = [&](const Blocker& b)
    {
        if (DistanceXZ(from, b.Centre()) <= look + Inflated(b))
            _near.push_back(b);
    };
    // A route that ends in a portal has to touch it; treated as an obstacle, the portal would turn
    // the bot away.
    for (const Blocker& b : BotGround::StallsAndGates(from))
        if (!_endsInPortal || !BotGround::IsPortal(b))
            consider(b);
    if (_obstacle)
        consider(*_obstacle);
    if (_near.empty())
        _rounding = -1;

    // Bending past one obstacle can point the bot at another, so the new direction is tested
    // again, three times at most.
    for (int i = 0; i < RoundAtOnce; ++i)
    {
        const Blocker* first = nullptr;
        float nearest = 0.0f;
        for (const Blocker& b : _near)
        {
            const Vec3 to = b.Centre() - OnGround(from);
            const float along = glm::dot(way, to), square = glm::dot(to, to), radius = Inflated(b);
            const bool isInside = square < radius * radius;
            // The difference of squares is the centre's squared distance from the line ahead. With
            // radius 1.5, a centre 4 m ahead and 1 m aside gives 17 - 16 = 1, under 2.25, and is
            // in the way; 2 m aside gives 4 and is passed.
            const bool isInTheWay = along > 0.0f && (isInside || (along <= look + radius && square - along * along < radius * radius));
            if (isInTheWay && (!first || along < nearest))
            {
                first = &b;
                nearest = along;
            }
        }
        if (!first)
            break;
        way = Round(from, way, *first);
    }
    return way;
}

/// Along the tangent of an obstacle, on the side that was chosen when it came up. A bot that already touches it is pushed out.
Vec3 EggBotNav::Round(const Vec3& from, const Vec3& way, const Blocker& b)
{
    const Vec3 to = b.Centre() - OnGround(from);
    const float distance = glm::length(to), radius = Inflated(b);
    if (distance < 0.0001f)
        return way;
    const bool isInside = distance <= radius;
    // Half the angle the obstacle fills, and 3 degrees to spare: radius 1.5 at 3 m gives 30 + 3.
    const float turn = isInside ? 90.0f : std::asin(radius / distance) * RadToDeg + 3.0f;
    const Vec3 left = HeadingVector(HeadingOf(to) - turn), right = HeadingVector(HeadingOf(to) + turn);
    // The side is kept while the obstacle stays the same, or the choice could flip from frame to
    // frame.
    if (std::exchange(_rounding, b.Index) != b.Index)
        _roundingSide = glm::dot(way, left) >= glm::dot(way, right) ? -1.0f : 1.0f;
    const Vec3 tangent = _roundingSide < 0.0f ? left : right;
    return isInside ? Normalize(tangent - to * (0.6f / distance)) : tangent;
}

// Each stuck swaps the side of the sidestep, so a second try goes the other way. A sidestep runs
// its full 0.8 seconds even if the bot moves on meanwhile. `jump` is set here but not cleared, so
// the caller has to pass it in as false.
Vec3 EggBotNav::Unstick(const Vec3& from, const Vec3& way, double clock, bool& jump)
{
    if (DistanceXZ(from, _progressFrom) > Progress)
        WatchFrom(from, clock);
    else if (clock - _progressAt > ProgressWithin && clock > _sidestepUntil)
    {
        ++_stucks;
        _progressAt = clock;
        _sidestepUntil = clock + SidestepSeconds;
        _sidestep = -_sidestep;
        jump = true;
    }
    return clock < _sidestepUntil ? Normalize(Vec3(-way.z, 0.0f, way.x) * _sidestep + way * 0.25f) : way;
}

}
