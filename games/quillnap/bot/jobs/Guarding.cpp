/*
 * Guards the bot's own eggs and, for a bot with the thief option, takes those of others. The Now
 * methods look at the room, pick a target and set the job; the Still methods tell whether going on
 * makes sense; the Act methods walk there and ask; the On methods take the answer and finish or
 * try again. Defending and snatching share one chase, kept in _chased and run by ChaseAct, while
 * theft keeps its target in _theftAt. Snatching and theft both wait on _nextMischief, and a
 * refused attempt puts that player or farm off for a while.
 */
#include "games/quillnap/bot/jobs/Guarding.h"

#include "games/quillnap/bot/EggBotBrain.h"
#include "games/quillnap/logic/economy/Rarities.h"
#include "games/quillnap/logic/map/Plots.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform::Logic::Flat;

namespace
{

// Metres
constexpr float ThreatRange = 25.0f, DefendRange = 30.0f;
// A snatch starts below 25 m but is followed up to 30 m, so a target that hovers at the edge
// doesn't make the job start and stop.
constexpr float SnatchSees = 25.0f, SnatchFollows = 30.0f, SnatchReach = 1.4f;
constexpr float NearGate = 12.0f;
constexpr float PostDepth = 2.6f, PostAcross = -3.8f;          ///< Where it stands beside its post.
constexpr float TheftDepth = 16.8f;                            ///< In front of somebody's incubators.

constexpr double MischiefPause = 60.0, TheftLookEvery = 5.0;    ///< Seconds.

}

// Its farm

bool Guarding::LockReady() const
{
    // A lock in force counts as not ready too, so LockStill turns false by itself once the farm
    // shows as locked.
    const PlotNet& plot = _view.Room.Plots[_view.Plot];
    return _view.Now >= plot.LockReadyAt && _view.Now >= plot.LockedUntil;
}

bool Guarding::Threatened() const
{
    // Measures to the nearest point of the farm's rectangle, not to its middle: someone 10 m
    // outside the fence counts as 10 m away, someone inside as 0. Players with an egg in hand and
    // players on their own farm are no threat, or a neighbour at home would set it off.
    const PlotSpec& home = _view.Home();
    return std::ranges::any_of(_view.Others, [&](const EggAgent* other)
    {
        const Vec3 at = other->Feet();
        // Without the test for a negative index, a player who has no farm and stands on none could
        // compare equal and pass for one at home.
        const bool isAtOwn = other->PlotIndex() >= 0 && ValleyLayout::PlotAt(at) == other->PlotIndex();
        const Vec3 nearest(std::clamp(at.x, home.MinX, home.MaxX), 0.0f, std::clamp(at.z, home.MinZ, home.MaxZ));
        return !other->Carrying() && !isAtOwn && DistanceXZ(at, nearest) <= ThreatRange;
    });
}

bool Guarding::LockNow()
{
    // Any failed condition clears the timer, so the threat must last unbroken for LockReaction
    // seconds. With a reaction of 2 s, a threat first seen at 10.0 sets the job at 12.0; a gap at
    // 11.0 starts the count again.
    if (!_view.AtHome() || !LockReady() || _brain.HomeChores.EggsIncubating() == 0 || !Threatened())
    {
        _threatSince.reset();
        return false;
    }
    if (!_threatSince)
        _threatSince = _self.Clock;
    if (_self.Clock - *_threatSince < _self.Skill.LockReaction)
        return false;
    _self.Set(Job::Lock, "someone near the farm");
    return true;
}

bool Guarding::LockStill() const
{
    // Doesn't ask whether the threat is still there: once under way, the bot locks even if the
    // visitor has left.
    return LockReady() && (Plots::NearFarm(_view.Position, _view.Plot) || _self.DistanceTo(_view.Home().Gate) < NearGate);
}

void Guarding::PostAct(EggRequest request)
{
    // Serves both the lock and the rebirth, so on failure it finishes whatever job is current
    // instead of naming one.
    if (_self.Walk(_view.Home().Local(PostDepth, PostAcross), 0.6f))
    {
        _self.LookAt(_view.Home().LockPost);
        if (_self.AskErrand(request))
            _self.Say("{}", request == EggRequest::Lock ? "lock the farm" : fmt::format("rebirth {}", _view.Farm.Rebirths + 1));
    }
    else if (_self.Nav.Blocked())
        _self.Finish(_self.Current(), "no way to the lock post");
}

void Guarding::OnPost(EggRequest request, ActionResult result)
{
    const bool isLock = request == EggRequest::Lock, isOk = result == ActionResult::Ok;
    (isLock ? _self.Tally.Locks : _self.Tally.Reborn) += isOk;
    // Being out of place can be mended by walking on, so these two answers leave the job running
    // while TryAgain allows it; other refusals end it.
    if ((result == ActionResult::TooFar || result == ActionResult::NotHere) && _self.TryAgain(3))
        return;
    const Job job = isLock ? Job::Lock : Job::Rebirth;
    _self.Finish(job, !isOk ? Refusal(isLock ? "lock" : "rebirth", result) : isLock ? "locked" : "reborn");
}

// After thieves

bool Guarding::IsLeftAlone(const EggAgent& other) const
{
    // Entries are never erased; a past time simply no longer counts, and a player without an entry
    // is fair game.
    const auto found = _leaveAloneUntil.find(other.OwnerClientId());
    return found != _leaveAloneUntil.end() && _self.Clock < found->second;
}

bool Guarding::RobsUs(const EggAgent& other) const
{
    // Carrying must be tested first, since Carry is read after it. A thief who gets away from the
    // farm no longer counts, which ends the chase.
    return other.Carrying() && !other.Carry->FromNest() && other.Carry->FromPlot() == _view.Plot && Plots::NearFarm(other.Feet(), _view.Plot);
}

bool Guarding::DefendNow()
{
    if (_self.Options.PoolBot)
        return false;
    const EggAgent* thief = nullptr;
    // The 30 m limit holds only for starting. A bot that already defends looks without it, so it
    // doesn't drop a thief who runs further, though it turns to a nearer one.
    float nearest = _self.Is(Job::Defend) ? BotGround::NoWay : DefendRange;
    for (const EggAgent* other : _view.Others)
        if (const float distance = _self.DistanceTo(other->Feet()); distance < nearest && RobsUs(*other) && !IsLeftAlone(*other))
        {
            thief = other;
            nearest = distance;
        }
    if (!thief)
        return false;
    _chased = thief->OwnerClientId();
    _self.Set(Job::Defend, "someone carries off one of our eggs");
    return true;
}

bool Guarding::SnatchNow()
{
    if (!_self.Options.Thief || _self.Clock < _nextMischief)
        return false;
    const EggAgent* victim = nullptr;
    float nearest = SnatchSees;
    for (const EggAgent* other : _view.Others)
    {
        const float distance = _self.DistanceTo(other->Feet());
        const bool isFair = other->Carry->FromNest() && _view.Now >= other->StunnedUntil && BotGround::InStripBounds(other->Feet());
        if (distance < nearest && isFair && !IsLeftAlone(*other))
        {
            victim = other;
            nearest = distance;
        }
    }
    if (!victim)
        return false;
    _chased = victim->OwnerClientId();
    _self.Set(Job::Snatch, "an egg to snatch");
    return true;
}

const EggAgent* Guarding::ChaseTarget() const
{
    // Looks the player up by client id each time instead of keeping a pointer, so one who has left
    // gives null. The current job decides which rules hold, so the job must be set before this is
    // asked.
    const EggAgent* who = _view.PlayerOf(_chased);
    if (!who || !who->Carrying())
        return nullptr;
    if (_self.Is(Job::Defend))
        return RobsUs(*who) ? who : nullptr;
    const bool isInReach = _self.DistanceTo(who->Feet()) <= SnatchFollows && BotGround::InStripBounds(who->Feet());
    return who->Carry->FromNest() && isInReach ? who : nullptr;
}

void Guarding::ChaseAct()
{
    const EggAgent* who = ChaseTarget();
    if (!who)
        return _self.Finish(_self.Current(), "they are gone");
    const Vec3 at = who->Feet();
    const float distance = _self.DistanceTo(at);
    _self.LookAt(at);
    if (distance > SnatchReach)
    {
        if (!_self.Walk(at, 0.3f) && _self.Nav.Blocked())
            _self.Finish(_self.Current(), "cannot get to them");
        return;
    }
    // Within reach it steers straight at them without path finding. Below 0.4 m it stops, as the
    // direction between two nearly equal points would jump about.
    _self.Head(distance > 0.4f ? DirectionXZ(_view.Position, at) : Zero);
    if (_self.Clock >= _nextSnatch && _self.Ask(EggRequest::Snatch, static_cast<int>(_chased)))
        _nextSnatch = _self.Clock + 0.5;
}

void Guarding::OnSnatch(ActionResult result)
{
    // The target moved off before the request was judged: the chase goes on, and ChaseAct asks
    // again after its half second.
    if (result == ActionResult::TooFar)
        return;
    const Job job = _self.Is(Job::Snatch) ? Job::Snatch : Job::Defend;
    if (result == ActionResult::Ok)
    {
        ++_self.Tally.Snatched;
        if (job == Job::Snatch)
            _nextMischief = _self.Clock + MischiefPause;
        return _self.Finish(job, "snatched");
    }
    // Immunity and cooldown pass quickly, so the player is left alone for 3 s; after other
    // refusals for 30 s. A refusal at 100 thus lasts until 103 or 130, for DefendNow as well as
    // SnatchNow.
    const bool isSoonOver = result == ActionResult::Immune || result == ActionResult::Cooldown;
    _leaveAloneUntil[_chased] = _self.Clock + (isSoonOver ? 3.0 : 30.0);
    _self.Finish(job, Refusal("snatch", result));
}

// In other farms

bool Guarding::TheftNow()
{
    // A stolen egg needs a free incubator at home. The next look is set only past this test, so
    // waiting for a slot doesn't use up a look.
    if (!_self.Options.Thief || _self.Clock < _nextMischief || _self.Clock < _nextTheftLook || _brain.HomeChores.FreeSlots() == 0)
        return false;
    _nextTheftLook = _self.Clock + TheftLookEvery;
    const float speed = _self.TripSpeed();
    double best = 0.0;
    _theftAt = -1;
    for (int plot = 0; plot < _view.Room.Plots.Count(); ++plot)
    {
        const PlotNet& farm = _view.Room.Plots[plot];
        if (plot == _view.Plot || _self.Clock < _avoidFarm[plot] || farm.Free() || farm.Loaded == PlotNet::Loading || farm.LockedAt(_view.Now))
            continue;
        for (int slot = 0; slot < std::min<int>(farm.Incubators, PlotSpec::IncubatorSpots); ++slot)
        {
            const int at = plot * PlotSpec::IncubatorSpots + slot;
            const IncubatorNet& egg = _view.Room.Incubators[at];
            if (!egg.HasEgg() || egg.Taken)
                continue;
            // Worth is income per second of trip. An egg of 120 at 10 s gives 120 / 12 = 10, one
            // of 60 at 3 s gives 60 / 5 = 12 and wins. The added 2 s also keep the divisor away
            // from zero.
            const float seconds = _self.TripTo(ValleyLayout::Plot(plot).Incubators[slot]) / speed + 2.0f;
            const double value = Rarities::Income(static_cast<Rarity>(egg.Rarity)) * Economy::BaseIncome(egg.Biome) / seconds;
            if (value > best)
            {
                best = value;
                _theftAt = at;
            }
        }
    }
    if (_theftAt < 0)
        return false;
    _self.Set(Job::Theft, "an unlocked farm");
    return true;
}

bool Guarding::TheftStill() const
{
    if (_theftAt < 0)
        return false;
    // Undoes the index of TheftNow: with 8 incubators to a farm, 26 is farm 3, slot 2. The owner
    // may lock or the egg may go while the bot walks, so all of it is read afresh.
    const PlotNet& farm = _view.Room.Plots[_theftAt / PlotSpec::IncubatorSpots];
    const IncubatorNet& egg = _view.Room.Incubators[_theftAt];
    return !farm.Free() && !farm.LockedAt(_view.Now) && egg.HasEgg() && !egg.Taken;
}

void Guarding::TheftAct()
{
    if (_theftAt < 0)
        return _self.Finish(Job::Theft, "nothing to take");
    const int plot = _theftAt / PlotSpec::IncubatorSpots, slot = _theftAt % PlotSpec::IncubatorSpots;
    const PlotSpec& farm = ValleyLayout::Plot(plot);
    if (!_self.Walk(farm.Local(TheftDepth, PlotSpec::IncubatorFirstX + PlotSpec::IncubatorSpacing * static_cast<float>(slot)), 0.5f))
    {
        if (!_self.Nav.Blocked())
            return;
        AvoidFarm(plot);
        return _self.Finish(Job::Theft, "no way in");
    }
    _self.LookAt(farm.Incubators[slot]);
    // Reaching the spot isn't enough: the bot must also stand on that farm's ground before it
    // asks.
    if (ValleyLayout::PlotAt(_view.Position) == plot && _self.AskErrand(EggRequest::TakeEgg, _theftAt, 3.0))
        _self.Say("take the egg of farm {} slot {}", plot, slot);
}

void Guarding::OnTakeEgg(ActionResult result)
{
    if (result == ActionResult::Ok)
    {
        _nextMischief = _self.Clock + MischiefPause;
        return _self.Finish(Job::Theft, "took an egg");
    }
    // The whole farm is avoided for a minute, not just this slot, so the next look turns to other
    // farms.
    if (_theftAt >= 0)
        AvoidFarm(_theftAt / PlotSpec::IncubatorSpots);
    _self.Finish(Job::Theft, Refusal("theft", result));
}

}
