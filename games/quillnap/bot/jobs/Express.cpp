/*
 * Sends a bot by ghost train to the hollow and brings it back. ExpressNow starts a trip when there
 * is a reason and a boarding it can reach soon; ExpressAct then picks the next step from where the
 * bot is: ticket, door, or the errands in the hollow. Requests are only asked for there, and their
 * results come back through the On... methods, which allow another try or set a time before which
 * that step is not repeated. Those times steer the later choices, so a refusal also ends or
 * redirects the trip.
 */
#include "games/quillnap/bot/jobs/Express.h"

#include "games/quillnap/bot/EggBotBrain.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/logic/map/PortalRules.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform::Logic::Flat;

namespace
{

// The photo is memory 4; the value 15 is the mask of bits 0 to 3, the four memories before it.
constexpr int PhotoMemory = 4, OtherMemories = 15;

// Metres from where it asks
constexpr float DoorStand = 1.8f, CloserDoorStand = 0.99f, BoothStand = 4.3f, PumpkinStand = 4.7f;

// Seconds
constexpr double WaitToStart = 30.0, WaitAtMost = 45.0;      ///< At the door.
constexpr double BuyTicket = 4.0, BuyEgg = 2.5, Spare = 1.5, DoorsClose = 2.0;

}

// Whether to go

bool Express::WantsPumpkinEgg(bool ticketToo) const
{
    // On the way out the money must cover the ticket as well, unless one is held. In the hollow
    // only the egg's price counts.
    const int ticket = ticketToo && !_view.Farm.HasTicket() ? TrainRules::TicketPrice : 0;
    return _self.Clock >= _pumpkinAt && _brain.HomeChores.FreeSlots() > 0 && _view.Farm.Candy - ticket >= GiantPumpkin::Price;
}

bool Express::WantsPhoto(bool isHere) const
{
    const FarmNet& farm = _view.Farm;
    // A pool bot leaves the photo alone while people are here.
    if ((_self.Options.PoolBot && _view.PeopleHere()) || farm.HasMemory(PhotoMemory) || farm.EchoEggGiven() || _self.Clock < _photoAt)
        return false;
    // For the photo alone it travels only once the other four memories are found, but when it is
    // in the hollow anyway it takes it without them.
    return isHere || (_self.Options.Qa & EggBotQa::Echo) || (farm.Echo & OtherMemories) == OtherMemories;
}

Express::Reason Express::WhyGo() const
{
    const bool canPay = _view.Farm.HasTicket() || _view.Farm.CanBuyTicket();
    if (_self.Options.Qa & EggBotQa::Train)
        return canPay ? Reason::Test : Reason::None;
    // Needs no look at canPay: the ticket's price is already part of the sum. The egg goes before
    // the photo.
    if (WantsPumpkinEgg(true))
        return Reason::PumpkinEgg;
    return canPay && WantsPhoto(false) ? Reason::Photo : Reason::None;
}

std::optional<double> Express::NextBoarding() const
{
    const float trip = _self.TripTo(TrainRules::DimensionDoor);
    if (!_view.Room.HasBegun() || trip >= BotGround::NoWay)
        return {};
    // On the train's own clock: the way, 4 s more if a ticket must be bought, and a second to
    // spare.
    const double now = _view.Room.TrainElapsed(), arrives = now + trip / _self.TripSpeed() + (_view.Farm.HasTicket() ? 0.0 : BuyTicket) + 1.0;
    double boards = TrainSchedule::NextBoardingAt(now);
    // It must be there 2 s before the doors close. Say boarding starts at 100 and lasts 20 s:
    // arriving at 110 gives -10, which means the train is already boarding, while 119 is too late
    // and counts towards the next one, a period later.
    if (arrives > boards + TrainSchedule::BoardSeconds - DoorsClose)
        boards += TrainSchedule::Period;
    return boards - arrives;
}

void Express::Start(std::string why)
{
    // Only a new trip starts afresh. Called during a trip, this changes just the reason shown.
    if (!_self.Is(Job::Express))
    {
        _place = Place::None;
        _closer = _wasInHollow = false;
        _onPhotoSince.reset();
    }
    _self.Set(Job::Express, std::move(why));
}

void Express::GoOn()
{
    Start(_view.OnTrain() ? "aboard the Phantom Express" : "at the Hollow Station");
}

bool Express::ExpressNow()
{
    if (_self.Is(Job::Express) || _view.Carrying() || _self.Clock < _tripAt || _self.Engaged() || _view.Racing() || _brain.BossFight.InArena(2.0f))
        return false;
    const Reason why = WhyGo();
    if (why == Reason::None)
        return false;
    // A pool bot doesn't take a ride that would make it miss something.
    const bool misses = _self.Options.PoolBot && _view.Room.HasBegun() &&
                        ExpressWarning::Misses(_view.Room.Elapsed(), _view.Room.TrainShift()).Missed != ExpressMiss::None;
    const auto wait = NextBoarding();
    if (misses || !wait || *wait > WaitToStart)
        return false;
    Start(why == Reason::PumpkinEgg ? fmt::format("{} Candy Corn: the Giant Pumpkin's egg (the Phantom Express)", _view.Farm.Candy)
          : why == Reason::Photo    ? "Echo's photo at the Hollow Station (the Phantom Express)"
                                    : "a test ride on the Phantom Express");
    return true;
}

bool Express::ExpressStill() const
{
    if (OnItsWay())
        return true;
    const auto wait = NextBoarding();
    // It waits up to 45 s here but starts only for 30, so a small delay on the way doesn't end the
    // trip. Having been in the hollow ends it, or the bot would ride again at once.
    return !_wasInHollow && !_view.Carrying() && !_view.Racing() && _self.Clock >= _boardAt && WhyGo() != Reason::None && wait && *wait <= WaitAtMost;
}

// There

bool Express::GoTo(Place place)
{
    // The stand is worked out only when the place changes. Setting _place to None elsewhere forces
    // a new one.
    if (std::exchange(_place, place) != place)
    {
        const float fromDoor = _closer ? CloserDoorStand : DoorStand;
        switch (place)
        {
        case Place::None: break;
        case Place::Booth:
            _stand = BotGround::StandNear(DimensionLayout::StallOf(StallKind::TicketBooth).Position, BoothStand, TrainRules::DimensionDoor);
            break;
        case Place::Door:
            _stand = TrainRules::DimensionDoor +
                     DirectionXZ(TrainRules::DimensionDoor, TrainRules::SetDownAt(TrainRules::DimensionStation, 0)) * fromDoor;
            break;
        case Place::HollowDoor: _stand = TrainRules::HollowDoor + Right * fromDoor; break;
        case Place::Pumpkin: _stand = BotGround::StandNear(GiantPumpkin::Position(), PumpkinStand, TrainRules::HollowDoor); break;
        }
    }
    if (_self.Walk(_stand, 0.5f))
        return true;
    // In the hollow a blocked way doesn't end the job, since the bot still has to get home from
    // there.
    if (_self.Nav.Blocked() && _view.Space != EggSpace::Hollow)
    {
        _tripAt = _self.Clock + 120.0;
        _self.Finish(Job::Express, "no way to the Phantom Express");
    }
    return false;
}

void Express::Board(int station)
{
    if (!GoTo(station == TrainRules::HollowStation ? Place::HollowDoor : Place::Door))
        return;
    _self.LookAt(TrainRules::DoorOf(station));
    // It may stand at the door long before the train comes; it asks only while the train boards at
    // this station.
    if (_view.Room.TrainBoardingStation() == station && _self.AskErrand(EggRequest::Board, 1))
        _self.Say("board the Phantom Express at station {} ({} ticket(s))", station, _view.Farm.Tickets);
}

void Express::ExpressAct()
{
    if (_view.Held())
    {
        _self.Stand();
        return _self.Glance();
    }
    if (_view.Space == EggSpace::Hollow)
        return ActInHollow();
    if (!ExpressStill())
    {
        // A minute's rest after a trip, without shortening a longer pause that is already set.
        if (_wasInHollow)
            _tripAt = std::max(_tripAt, _self.Clock + 60.0);
        return _self.Finish(Job::Express, _wasInHollow ? "back from the Hollow Station" : "no ride now");
    }
    if (_view.Farm.HasTicket())
        return Board(TrainRules::DimensionStation);
    // A refused purchase ends the trip here too, through the pause that OnTicket sets.
    if (!_view.Farm.CanBuyTicket() || _self.Clock < _ticketAt)
    {
        _tripAt = _self.Clock + 60.0;
        return _self.Finish(Job::Express, "no ticket, and no Candy Corn for one");
    }
    if (!GoTo(Place::Booth))
        return;
    _self.LookAt(DimensionLayout::StallOf(StallKind::TicketBooth).Position);
    if (_self.AskErrand(EggRequest::BuyTicket))
        _self.Say("buy a Phantom Express ticket ({} Candy Corn)", _view.Farm.Candy);
}

bool Express::HasTimeFor(const Vec3& place, double seconds, double left) const
{
    // The way there, the way on to the door, the errand and 1.5 s to spare. With 20 m and 30 m at
    // 10 m/s and 2.5 s for the egg, more than 9 s must be left.
    return left > (_self.DistanceTo(place) + DistanceXZ(place, TrainRules::HollowDoor)) / _self.TripSpeed() + seconds + Spare;
}

void Express::ActInHollow()
{
    _wasInHollow = true;
    const bool trainIsHere = _view.Room.TrainBoardingStation() == TrainRules::HollowStation;
    // Without a train at the station nothing presses, and an infinite time lets each errand pass
    // the test.
    const double left = trainIsHere ? _view.Room.Train->BoardingLeft(_view.Now) : std::numeric_limits<double>::infinity();
    if (WantsPumpkinEgg(false) && HasTimeFor(GiantPumpkin::Position(), BuyEgg, left))
    {
        if (GoTo(Place::Pumpkin))
        {
            _self.LookAt(GiantPumpkin::Position());
            if (_self.AskErrand(EggRequest::PumpkinBuy))
                _self.Say("buy the Halloween Dimension Egg at the Giant Pumpkin ({} Candy Corn)", _view.Farm.Candy);
        }
        return;
    }
    const Vec3& photo = DimensionLayout::Current().MemorySpots[PhotoMemory];
    if (WantsPhoto(true) && HasTimeFor(photo, 0.0, left))
    {
        // This walk doesn't go through GoTo, so the stand kept there is dropped.
        _place = Place::None;
        // Stepping off the spot starts the count again.
        if (!_self.Walk(photo, 0.4f))
            return _onPhotoSince.reset();
        _self.Glance();
        if (!_onPhotoSince)
            _onPhotoSince = _self.Clock;
        // If 2.5 s on the spot brought no photo, it is let be for ten minutes, and the next call
        // moves on to the way home.
        if (_self.Clock - *_onPhotoSince > 2.5)
            _photoAt = _self.Clock + 600.0;
        return;
    }
    // After a refused boarding _boardAt lies ahead, and the bot walks instead of asking again.
    if (trainIsHere && left >= 0.5 && _self.Clock >= _boardAt)
        Board(TrainRules::HollowStation);
    else
        WalkHome();
}

void Express::WalkHome()
{
    _place = Place::None;
    if (_self.Clock < _walkAt)
    {
        _self.Stand();
        return _self.Glance();
    }
    _self.Walk(PortalRules::IntoStation, 0.5f);
    // No way to the portal: it stands for 30 s, then looks for a path anew.
    if (_self.Nav.Blocked())
    {
        _walkAt = _self.Clock + 30.0;
        _self.Nav.Clear();
    }
}

// Answers

void Express::OnTicket(ActionResult result)
{
    _self.Tally.TicketsBought += result == ActionResult::Ok;
    // These two can come from a position that is slightly off, so they are worth another try;
    // other refusals pause the purchase at once.
    const bool mayPass = result == ActionResult::TooFar || result == ActionResult::NotHere;
    if (result != ActionResult::Ok && !(mayPass && _self.TryAgain(3)))
        _ticketAt = _self.Clock + 30.0;
}

void Express::OnBoard(ActionResult result)
{
    if (result == ActionResult::Ok)
    {
        ++_self.Tally.TrainRides;
        _closer = false;
        return _self.ForgetErrand();
    }
    // The first refusal for distance moves the stand from 1.8 m to 0.99 m from the door. Clearing
    // the place makes GoTo work it out again.
    if (result == ActionResult::TooFar && !std::exchange(_closer, true))
        _place = Place::None;
    const bool mayPass =
        result == ActionResult::TooFar || result == ActionResult::Stunned || result == ActionResult::NotBoarding || result == ActionResult::NoTicket;
    if (mayPass && _self.TryAgain(6))
        return;
    _self.ForgetErrand();
    // In the hollow this pause sends the bot home on foot. Elsewhere the trip ends, and the next
    // is two minutes off.
    _boardAt = _self.Clock + 22.0;
    if (_view.Space == EggSpace::Hollow)
        return;
    _tripAt = _self.Clock + 120.0;
    _self.Finish(Job::Express, Refusal("board", result));
}

void Express::OnPumpkinEgg(ActionResult result)
{
    const bool mayPass = result == ActionResult::TooFar || result == ActionResult::NotHere;
    _self.Tally.PumpkinEggs += result == ActionResult::Ok;
    // A missing incubator may be put right sooner than other refusals, so its pause is shorter.
    if (result != ActionResult::Ok && !(mayPass && _self.TryAgain(3)))
        _pumpkinAt = _self.Clock + (result == ActionResult::NoIncubator ? 120.0 : 300.0);
}

}
