/*
 * Gets the bot into a mounted race and steers it to the finish. RaceNow takes or keeps the job and
 * clears the per-ring state when the race number changes. RaceAct then reads the room's race
 * afresh at each call and passes control to Join before the start or to Run once the race is
 * running. The answer to a join request comes back through OnJoin, which on refusal sets the pause
 * that RaceNow respects.
 */
#include "games/quillnap/bot/jobs/Racing.h"

#include "games/quillnap/bot/EggBotBrain.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform::Logic::Flat;

namespace
{

constexpr float GateStand = 5.0f, RingPass = 2.6f, EaseOff = 10.0f;    ///< Metres.
constexpr double RingHold = 0.9, Settle = 2.0, MountBefore = 3.0;      ///< Seconds.
constexpr int LastRing = RaceRules::RingCount - 1;

}

Vec3 Racing::Stand()
{
    return OnGround(RaceRules::Gate() + DirectionXZ(RaceRules::Gate(), ValleyLayout::Current().RaceStart) * GateStand);
}

int Racing::PadOfLeg(int leg)
{
    for (int pad = 0; pad < RaceRules::PadCount; ++pad)
        if (RaceRules::LegOf(ValleyLayout::Current(), pad) == leg)
            return pad;
    return -1;
}

bool Racing::RaceNow()
{
    const RaceNet& race = _view.Room.Race;
    if (!race.Active())
        return false;
    const auto start = [&](std::string_view why)
    {
        // When the job isn't Race the short circuit skips the exchange, so _race is set again
        // inside the block. Without that a fresh entry would keep the old number, and RaceAct
        // would end the job at once.
        if (!_self.Is(Job::Race) || std::exchange(_race, race.Number) != race.Number)
        {
            _race = race.Number;
            _ring = -1;
            _inRingSince.reset();
            _self.ForgetErrand();
        }
        _self.Set(Job::Race, std::string(why));
        return true;
    };
    if (_view.Racing())
        return start(race.Running() ? "the Nitro Race is on" : "in the Nitro Race: the start");

    // A mount still resting counts if it is ready 3 s before the start: for a start at 100 it must
    // be ready by 97.
    const bool hasMount = _view.Riding() || (_view.Farm.MountCount > 0 && _view.Me->Mount->ReadyAt <= race.StartsAt - MountBefore);
    // The last test asks whether the walk fits. With the start 20 s away 18 s are left after
    // Settle: 90 m at 6 m/s takes 15 s and passes, at 4 m/s it takes 22.5 s and the race is
    // declined.
    if (!race.Joining() || race.IndexOf(_view.MyId()) >= 0 || _view.Carrying() || _self.Clock < _notBefore || _self.Engaged() || !hasMount ||
        race.Count >= RaceRules::MaxRacers || !RaceRules::CanFinish(ValleyLayout::Current(), _view.SpeedStat, _self.PlannedRideFactor()) ||
        race.StartsAt - _view.Now - Settle < _self.TripTo(Stand()) / _self.TripSpeed())
        return false;
    return start("a Nitro Race is called");
}

void Racing::RaceAct()
{
    const RaceNet& race = _view.Room.Race;
    const int index = race.IndexOf(_view.MyId());
    const bool isOn = race.Active() && race.Number == _race && !race.Over();
    const RacerNet racer = race.Racer(index);
    if (index >= 0 && racer.Finished())
        return _self.Finish(Job::Race, fmt::format("finished the race in place {}", racer.Place));
    if (!isOn || (race.Running() && index < 0) || racer.IsOut())
        return _self.Finish(Job::Race, "the race is over for it");
    if (race.Running())
        return Run(racer);
    if (index < 0)
        return Join();
    if (_self.Walk(Stand(), 0.8f))
        _self.LookAt(RaceNet::RingAt(0));
}

void Racing::Join()
{
    if (_view.Carrying())
        return _self.Finish(Job::Race, "carrying: no race");
    if (_self.Walk(Stand(), 0.6f))
    {
        _self.LookAt(RaceRules::Gate());
        // It asks only from the saddle and otherwise just stands here. Riding::ShouldGetOn accepts
        // the Race job as a reason to mount.
        if (_view.Riding() && _self.AskErrand(EggRequest::JoinRace))
            _self.Say("join Nitro Race {} ({} racer(s) in it)", _race, _view.Room.Race->Count);
    }
    else if (_self.Nav.Blocked())
    {
        _notBefore = _self.Clock + 60.0;
        _self.Finish(Job::Race, "no way to the Race Gate");
    }
}

void Racing::Run(const RacerNet& racer)
{
    // The comparison adds 1 on the first call for a race number and 0 after that, since _counted
    // then equals _race.
    _self.Tally.RacesRun += std::exchange(_counted, _race) != _race;
    const int ring = std::min<int>(racer.NextRing, LastRing);
    // A new ring needs its own waiting time, so the old one is dropped.
    if (std::exchange(_ring, ring) != ring)
        _inRingSince.reset();
    if (RingIn(ring) || LetsPeopleIn(ring))
        return;
    Vec3 target = RaceNet::RingAt(ring);
    if (const int pad = PadOfLeg(ring); pad >= 0)
    {
        const Vec3& nitro = ValleyLayout::Current().RacePads[pad];
        // The pad is a detour only while it lies ahead and nearer to the ring than the bot is.
        // With the ring 40 m off and the pad 15 m along the same line, 25 < 40 sends it to the
        // pad; once past it, the dot product turns negative and the ring is the target again.
        const bool isAhead = glm::dot(nitro - _view.Position, target - _view.Position) > 0.0f;
        if (isAhead && _self.DistanceTo(nitro) > 2.0f && DistanceXZ(nitro, target) < _self.DistanceTo(target))
            target = nitro;
    }
    _self.Walk(target, ring == LastRing ? 0.8f : 1.0f, {.Direct = true});
}

/// Waits for the server to count the ring, and if that takes too long goes right into its middle.
bool Racing::RingIn(int ring)
{
    const Vec3 middle = RaceNet::RingAt(ring);
    // The last ring is left out because there is no ring + 1 to look at.
    if (ring == LastRing || _self.DistanceTo(middle) > RingPass)
        return false;
    if (!_inRingSince)
        _inRingSince = _self.Clock;
    if (_self.Clock - *_inRingSince < RingHold)
    {
        _self.Stand();
        _self.LookAt(RaceNet::RingAt(ring + 1));
        return true;
    }
    if (_self.DistanceTo(middle) <= 0.8f)
        return false;
    _self.Walk(middle, 0.5f, {.Direct = true});
    return true;
}

bool Racing::LetsPeopleIn(int ring)
{
    const RaceNet& race = _view.Room.Race;
    const auto isPerson = [this](const RacerNet& racer) { return racer.Person && racer.Running() && racer.Agent != _view.MyId(); };
    if (ring != LastRing || !_self.Options.PoolBot || std::none_of(race.Racers.begin(), race.Racers.begin() + race.Count, isPerson))
        return false;
    const Vec3 finish = RaceNet::RingAt(LastRing);
    // A pool bot holds 10 m short of the finish, on the side of the ring before it, as long as
    // another racer who is a person is still running.
    if (_self.Walk(finish + DirectionXZ(finish, RaceNet::RingAt(LastRing - 1)) * EaseOff, 1.0f, {.Direct = true}))
        _self.LookAt(finish);
    return true;
}

bool Racing::TestDue()
{
    if (!(_self.Options.Qa & EggBotQa::Race) || !_view.Room.Race->MayCall(_view.Now) || _view.Carrying() || !_view.Farm.HasMount())
        return false;
    if (RaceRules::CanFinish(ValleyLayout::Current(), _view.SpeedStat, _self.PlannedRideFactor()))
        return true;
    if (!std::exchange(_saidTooSlow, true))
        _self.Say("too slow for a test race at Speed {:.0f} (the room would refuse TooSlow)", _view.SpeedStat);
    return false;
}

void Racing::OnJoin(ActionResult result)
{
    const bool mayPass = result == ActionResult::NotHere || result == ActionResult::NotMounted;
    if (result == ActionResult::Ok || (mayPass && _self.TryAgain(4)))
        return;
    // RaceNow refuses to start until this time has passed.
    _notBefore = _self.Clock + (result == ActionResult::TooSlow ? 300.0 : 30.0);
    _self.Finish(Job::Race, Refusal("race", result));
}

}
