#include "games/scp/bot/BotLegs.h"

#include <fmt/format.h>

#include "games/scp/logic/site/SitePath.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;
using namespace Platform::Logic::Flat;

namespace
{

// Metres
constexpr float BodyRadius = 0.4f, SlimRadius = 0.3f, PointReached = 0.35f, GoalMoved = 1.0f, Progress = 0.6f, StepLength = 1.6f, LooksAhead = 12.0f,
                StandsOn = 1.0f;
// Seconds
constexpr double StuckAfter = 4.0, CheckEvery = 0.3, PanelAgainAfter = 1.0, TryAgainAfter = 20.0, SearchAgainAfter = 6.0;
constexpr float MostBacking = 4.0f;

constexpr int MostReplans = 3;

/// The first that is free, in degrees.
constexpr float Turns[] = {0, 30, -30, 60, -60, 90, -90, 125, -125};

/// Metres from its goal at which a bot with this job stays where it is; 0 when it goes right there.
float StandsWithin(Job job)
{
    using enum Job;
    switch (job)
    {
    case Panel: return 2.0f;    // one could walk right into it
    case Wait:
    case Reboot:
    case Still:
    case Hold:
    case Lie:
    case Indoors:
    case Warm: return 1.2f;
    default: return 0.0f;
    }
}

/// Away from something, or back to the others. Beside people a bot runs for nothing else before the gate charges: it would be everywhere
/// first, and be heard.
bool IsEscape(Job job)
{
    using enum Job;
    for (const Job escape : {Flee, Escape, Pocket, Path, Indoors, Verge, Warm, Cure, Rest, Regroup})
        if (job == escape)
            return true;
    return false;
}

}

void BotLegs::Walk(const std::optional<Vec3>& obstacle)
{
    if (_bot.Is(Job::None))
        return;
    if (std::exchange(_job, _bot.Begun) != _bot.Begun)
    {
        _planned = false;
        _replans = 0;
        _backing = 0.0f;
        MarkProgress();
    }
    if (!_planned && !Plan())
        return NoRoute();
    if (_bot.DistanceTo(_bot.Goal) < StandsWithin(_bot.Task))
        return MarkProgress();

    // To pass over a point is no progress: a bot before a doorway that something fills has to notice that it is stuck
    for (; _step < _route.size(); ++_step)
        if (_bot.DistanceTo(_route[_step]) < PointReached)
            MarkProgress();
        else if (!IsBlocked(obstacle))
            break;
    if (_step == _route.size())
    {
        _planned = _bot.DistanceTo(_bot.Goal) <= GoalMoved;
        return;
    }
    if (NoticeLostRoute())
    {
        _planned = false;
        return;
    }
    _bot.Hands->Move = DirectionXZ(_bot.Feet, _route[_step]);
    const bool isLeaving = _bot.State.Charging() || _bot.State.GateOpen;
    _bot.Hands->Sprint = !_bot.Company.HasPeople() || IsEscape(_bot.Task) || isLeaving;
    if (!NoticeStuck())
        return;
    _bot.Log(fmt::format("stuck at ({:.1f}, {:.1f}) on the way to ({:.1f}, {:.1f})", _bot.Feet.x, _bot.Feet.z, _route[_step].x,
                         _route[_step].z));
    _bot.Hands->Jump = true;
    _planned = false;
    if (++_replans > MostReplans)
        _bot.GiveUp(TryAgainAfter);
}

bool BotLegs::Plan()
{
    const bool toPanel = _bot.Is(Job::Panel);
    if (toPanel && _bot.Now < _panelAgainAt)
        return false;
    const auto planned = [this](int door) { return _bot.Session.LeadsThrough(door); };
    _planned = _bot.Session.Paths()->Find(_bot.Feet, _bot.Goal, planned, SitePath::WholeMap, BodyRadius, _route);
    _step = 1;
    if (toPanel && !_planned)
        _panelAgainAt = _bot.Now + PanelAgainAfter;
    return _planned;
}

bool BotLegs::CanWalk(const Vec3& from, const Vec3& to) const
{
    return _bot.Map().ClearWalk(from, to, SlimRadius, [this](int door) { return _bot.Session.LeadsThrough(door); });
}

bool BotLegs::IsBlocked(const std::optional<Vec3>& obstacle) const
{
    return obstacle && _step + 1 < _route.size() && DistanceXZ(*obstacle, _route[_step]) < StandsOn && CanWalk(_bot.Feet, _route[_step + 1]);
}

/// It was pushed aside, or what lies ahead has been shut since.
bool BotLegs::NoticeLostRoute()
{
    if (_bot.Now < _checkAt)
        return false;
    _checkAt = _bot.Now + CheckEvery;
    Vec3 from = _bot.Feet;
    for (size_t i = _step; i < _route.size() && _bot.DistanceTo(from) < LooksAhead; from = _route[i++])
        if (!CanWalk(from, _route[i]))
            return true;
    return false;
}

void BotLegs::NoRoute()
{
    _bot.Log(fmt::format("no route to ({:.1f}, {:.1f}) from ({:.1f}, {:.1f})", _bot.Goal.x, _bot.Goal.z, _bot.Feet.x, _bot.Feet.z));
    _bot.LostWay = _bot.Task;
    _bot.LostWayAt = _bot.Now;
    _bot.GiveUp(_bot.Is(Job::Search) ? SearchAgainAfter : TryAgainAfter);
}

void BotLegs::MarkProgress()
{
    _progressAt = _bot.Now;
    _progressFrom = _bot.Feet;
}

bool BotLegs::NoticeStuck()
{
    if (_bot.Now - _progressAt <= StuckAfter)
        return false;
    const bool stuck = _bot.DistanceTo(_progressFrom) < Progress;
    MarkProgress();
    return stuck;
}

void BotLegs::Steer(const std::optional<Vec3>& obstacle, float dt)
{
    // Whatever keeps it off its way for this long won't let it through
    if (_bot.SneakFrom && (_backing += dt) > MostBacking)
        _bot.GiveUp(TryAgainAfter);
    BotHands& hands = *_bot.Hands;
    hands.Sprint &= !_bot.Hush;
    if (_bot.SneakFrom || _bot.Freeze)
    {
        if (!_bot.SneakFrom)
            hands.Move = Zero;
        else if (const Vec3 away = DirectionXZ(*_bot.SneakFrom, _bot.Feet); away != Zero)    // right under its feet: it keeps its way
            hands.Move = Unblocked(away);
        hands.Sprint = _bot.RunFrom;
        hands.Jump = false;
        return MarkProgress();
    }
    if (!obstacle || hands.Move == Zero)
        return;
    // Round it on the side to which it walks already, the wider the nearer it is
    const Vec3 way = DirectionXZ(_bot.Feet, *obstacle);
    const Vec3 right(way.z, 0.0f, -way.x);
    const float near = Clamp01((DodgeReach - _bot.DistanceTo(*obstacle)) * 0.5f);
    hands.Move = Normalize(hands.Move + right * (glm::dot(right, hands.Move) < 0.0f ? -1.6f : 1.6f) * near - way * near);
    hands.Sprint |= !_bot.Company.HasPeople();
}

Vec3 BotLegs::Unblocked(const Vec3& way) const
{
    const auto open = [this](int door) { return _bot.DoorOpen(door); };
    for (const float turn : Turns)
    {
        const Vec3 turned = HeadingVector(HeadingOf(way) + turn);
        if (_bot.Map().ClearWalk(_bot.Feet, _bot.Feet + turned * StepLength, SlimRadius, open))
            return turned;
    }
    return way;
}

}
