/*
 * Gets the bot on and off its mount and uses the speed boost on long ways. RideCheck and
 * BoostCheck test the state and send a request, after which a pause blocks the next one; OnMount
 * and OnBoost replace that pause by one that fits the answer. WatchBoost only observes, and counts
 * boosts that ended before their time.
 */
#include "games/quillnap/bot/jobs/Riding.h"

#include "games/quillnap/bot/EggBotBrain.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr float RideFar = 90.0f, BoostFar = 60.0f;     ///< Metres that are worth it.
constexpr double HomeForGood = 8.0;                    ///< Seconds at home, until it gets off.
constexpr float OffBefore = 8.0f;                      ///< Metres from a fight's arena: there nobody rides.

}

bool Riding::ShouldGetOff() const
{
    const bool isAtFight = _self.Is(Job::Rift) && _view.Room.Rift->InArena(_view.Position, OffBefore);
    return isAtFight || (_self.HomeFor() >= HomeForGood && (_self.Is(Job::Wait) || _self.Is(Job::Train)));
}

bool Riding::ShouldGetOn() const
{
    // With a FrameStep of 1 the bot mounts no nearer than 10 m from the arena but gets off at 8 m,
    // and the gap keeps it from switching at the edge.
    if (_view.Farm.MountCount == 0 || !_view.Me->Mount->Ready(_view.Now) || _self.Is(Job::Rift) ||
        _view.Room.Rift->InArena(_view.Position, OffBefore * _self.FrameStep() + 2.0f))
        return false;
    return _self.Is(Job::Race) || _brain.Racing.TestDue() || (_self.Nav.HasGoal() && _self.TripTo(_self.Nav.Goal()) >= RideFar);
}

const PetNet* Riding::BestMount() const
{
    const PetNet* best = nullptr;
    const auto rarity = [](const PetNet& pet) { return SpeciesCatalog::At(pet.Species)->Rarity; };
    // Mounts of an unknown species are passed over, so the result can be null even with mounts in
    // the list. Of equal rarities the first stays.
    for (const PetNet& mount : _view.Me->Mounts)
        if (SpeciesCatalog::At(mount.Species) && (!best || rarity(mount) > rarity(*best)))
            best = &mount;
    return best;
}

void Riding::RideCheck()
{
    if (!_view.FarmReady() || _self.Clock < _nextMount || _view.Stunned() || _view.Held())
        return;
    const bool up = !_view.Riding();
    const PetNet* mount = BestMount();
    if (up ? !mount || !ShouldGetOn() : !ShouldGetOff())
        return;
    if (!_self.Ask(EggRequest::Mount, up ? mount->Id : -1))
        return;
    // The answer doesn't say which way the request went, so OnMount needs this to count only the
    // rides that began.
    _askedUp = up;
    _nextMount = _self.Clock + 2.5;
    _self.Say("{}", up ? "on its mount" : "off its mount");
}

void Riding::OnMount(ActionResult result)
{
    const bool isOk = result == ActionResult::Ok, isSoon = result == ActionResult::Stunned || result == ActionResult::MountCooldown;
    _self.Tally.Rides += isOk && _askedUp;
    _nextMount = _self.Clock + (isOk ? 0.8 : isSoon ? 1.0 : result == ActionResult::InArena ? 5.0 : 20.0);
    if (!isOk)
        _self.Say("{}", Refusal(_askedUp ? "mount up" : "mount down", result));
}

void Riding::WatchBoost()
{
    // The exchange must run on each call, or a later comparison would use a stale end.
    const double until = _view.Me->BoostUntil, before = std::exchange(_lastBoostUntil, until);
    // Cut short means that the end moved back while it still lay ahead: from 120 to 0 at time
    // 112.5 is 7.5 s early. A boost that runs out by itself fails the second test.
    if (until >= before || _view.Now >= before)
        return;
    ++_self.Tally.BoostsCut;
    _self.Say("the boost ended {:.1f} s early ({})", before - _view.Now,
              _view.Carrying()  ? "an egg in hand"
              : _view.Racing()  ? "in the race"
              : _view.OnTrain() ? "aboard"
                                : "?");
}

void Riding::BoostCheck()
{
    const bool isFree = !_view.Carrying() && !_view.Held() && !_view.Stunned() && !_view.Racing() && _view.Now >= _view.Me->NitroUntil;
    const bool isReady = _view.FarmReady() && _view.Room.HasBegun() && _self.Clock >= _nextBoost && _view.Now >= _view.Me->BoostReadyAtNow();
    if (!(_self.Options.Qa & EggBotQa::Boost) || !isFree || !isReady || _view.Boosting() || _self.Move == Zero || _self.Is(Job::Mushroom) ||
        !_self.Nav.HasGoal())
        return;
    const float trip = _self.TripTo(_self.Nav.Goal());
    // The upper bound keeps an unreachable goal from passing as a very long trip. The request
    // stands last, so it is sent only if the distance is worth it.
    if (trip <= BoostFar || trip >= BotGround::NoWay || !_self.Ask(EggRequest::Boost))
        return;
    _nextBoost = _self.Clock + 2.5;
    _self.Say("boost: {:.0f} m to go ({}: {})", trip, NameOf(_self.Current()), _self.Why());
}

void Riding::OnBoost(ActionResult result)
{
    _self.Tally.Boosts += result == ActionResult::Ok;
    _nextBoost = _self.Clock + (result == ActionResult::Ok ? 0.8 : 3.0);
}

}
