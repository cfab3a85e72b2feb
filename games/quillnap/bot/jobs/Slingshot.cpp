/*
 * Turns the bot to a target, sends shots and books their answers. AimAndFire and FireOnTheWay
 * decide whether a shot makes sense now, and both go through Fire, which notes what was shot at.
 * OnFire takes these notes in the same order to count hits and events. One shared time for the
 * next shot keeps the pace, whichever way the bot shoots.
 */
#include "games/quillnap/bot/jobs/Slingshot.h"

#include "games/quillnap/bot/EggBotBrain.h"
#include "games/quillnap/logic/events/Sling.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

// Degrees off the aim
constexpr float AimWithin = 8.0f, ServerAimWithin = 15.0f, WalkingAimWithin = 14.0f;
constexpr double ServerWait = 0.25;        ///< Seconds in which the server hears of a turn.
constexpr double PaceForPeople = 1.5;
constexpr size_t ShotsAtMost = 16;

}

void Slingshot::AimAndFire(int target, const Vec3& aim)
{
    const float yaw = HeadingOf(aim - _view.Position);
    const PredictedMotor& motor = *_view.Me->Motor();
    _self.Look = yaw;
    if (std::abs(DeltaAngle(motor.Facing(), yaw)) > AimWithin)
    {
        _aimedSince.reset();
        return _self.Head(HeadingVector(yaw));    // a step that way turns it
    }
    _self.Stand();
    if (!_aimedSince)
        _aimedSince = _self.Clock;
    // The local facing runs ahead of the one in the motor's state. The shot waits until that state
    // is within 15 degrees, or until the aim has been held for 0.25 s.
    const bool serverSees = std::abs(DeltaAngle(motor.State().Facing, yaw)) <= ServerAimWithin || _self.Clock - *_aimedSince >= ServerWait;
    if (_self.Clock >= _nextShot && serverSees)
        Fire(target);
}

void Slingshot::FireOnTheWay(int target, const Vec3& aim, float nearest, float farthest)
{
    // A fast runner is soon in a better place.
    const float onTheWay = 25.0f - 0.25f * SpeedCurve::MetresPerSecond(_view.SpeedStat);
    // Does not turn the bot, so both facings must already be within 14 degrees. At 20 m/s the
    // farthest shot is 25 - 5 = 20 m, or less if `farthest` is lower.
    const float yaw = HeadingOf(aim - _view.Position), distance = _self.DistanceTo(aim);
    const PredictedMotor& motor = *_view.Me->Motor();
    if (_self.Clock >= _nextShot && distance >= nearest && distance <= std::min(farthest, onTheWay) &&
        std::abs(DeltaAngle(motor.Facing(), yaw)) <= WalkingAimWithin && std::abs(DeltaAngle(motor.State().Facing, yaw)) <= WalkingAimWithin)
        Fire(target);
}

void Slingshot::Fire(int target)
{
    if (!_self.Ask(EggRequest::Fire, target))
        return;
    const bool isAtBoss = SlingTargets::IsPart(target);
    // The event's number is stored with the shot, because another rift or raid may be on when the
    // answer comes.
    _shots.push_back({target, isAtBoss ? _view.Room.Rift->Number : _view.Room.Raid->Number, isAtBoss && _view.Room.Rift->Mech()});
    if (_shots.size() > ShotsAtMost)
        _shots.pop_front();
    _nextShot = _self.Clock + Pace();
}

double Slingshot::Pace() const
{
    return _self.Skill.ShotPace * (_self.Options.PoolBot && _view.PeopleHere() ? PaceForPeople : 1.0);
}

double Slingshot::SecondsToDown(double share, double fullHp) const
{
    // Shots are whole: half of 100 health at 15 damage takes 4 shots, not 3.33, which is 4.8 s at
    // a pace of 1.2 s.
    return std::ceil(share * fullHp / std::max(1.0, _view.Farm.SlingDamage())) * Pace();
}

void Slingshot::OnFire(ActionResult result)
{
    std::optional<Shot> shot;
    // Taken off for refusals too, or later answers would be matched with the wrong shots.
    if (!_shots.empty())
    {
        shot = _shots.front();
        _shots.pop_front();
    }
    if (result == ActionResult::NotInArena || result == ActionResult::HandsFull)
        _self.PlanNow();
    // The maximum means that a refusal can lengthen the wait but not shorten it.
    if (result == ActionResult::NotInArena)
        _nextShot = std::max(_nextShot, _self.Clock + 0.5);
    else if (result == ActionResult::Reloading)
        _nextShot = std::max(_nextShot, _self.Clock + 0.15);
    if (result != ActionResult::Ok)
        return;

    EggBotTally& tally = _self.Tally;
    ++tally.Shots;
    if (!shot)
        return;
    // The exchange stores the new number and returns the old one, so a rift is counted at its
    // first accepted shot only. Raids are counted the same way below.
    if (SlingTargets::IsPart(shot->Target) && std::exchange(_lastRift, shot->Event) != shot->Event)
    {
        ++tally.Rifts;
        tally.MechFought += shot->AtMech;
    }
    else if (SlingTargets::IsDrone(shot->Target))
    {
        ++tally.DroneShots;
        tally.RaidsShot += std::exchange(_lastRaid, shot->Event) != shot->Event;
    }
    CrateHits += SlingTargets::IsCrate(shot->Target);
    tally.HeadShots += SlingTargets::IsHead(shot->Target);
}

}
