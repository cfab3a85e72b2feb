// The ghost train between the dimension's station and the hollow. It runs by the clock alone; players board while it stands,
// and get off at each arrival.

#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/map/PortalRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

// Works off the boundaries first and holds riders in their seats afterwards, so that nobody set
// down at an arrival is pulled back to a seat in the same step.
void EggSim::StepTrain()
{
    const double elapsed = TrainElapsed();
    // Cursor is the next boundary to handle. With Cursor at 5 and 7 passed, boundaries 5 and 6 run
    // now, once each.
    for (const int passed = TrainSchedule::Boundaries(elapsed); Train.Cursor < passed; ++Train.Cursor)
        TrainBoundary(Train.Cursor);
    Train.Stage = TrainSchedule::StageAt(elapsed);

    for (int seat = 0; seat < TrainRules::Seats; ++seat)
    {
        if (Train.Riders[seat].empty())
            continue;
        SimPlayer* rider = Find(Train.Riders[seat]);
        if (!rider)
        {
            // A seat whose player can no longer be found is emptied here, or it would stay taken
            // until the next arrival.
            FreeSeat(seat);
            continue;
        }
        if (rider->Carrying())
        {
            ++Totals.TrainCarriesDropped;
            DropCarry(*rider);
        }
        MoveBody(*rider, TrainSchedule::SeatAt(seat, elapsed), TrainSchedule::YawAt(elapsed), TrainRules::HoldSeconds);
    }
}

/// The five moments of a round, in their order. A late step goes through all that it missed.
void EggSim::TrainBoundary(int i)
{
    using namespace TrainSchedule;
    // Times count from the boundary itself and not from Now, so a step that comes three seconds
    // late still tells the right end.
    const double at = TrainOrigin() + BoundaryAt(i);
    const auto tellBoarding = [&](int station, double seconds) {
        Emit(SimEventKind::TrainBoarding, {.Level = station, .Amount = at + seconds});
    };
    const auto depart = [&](int from) {
        const int riders = Train.RiderCount();
        // Adds one for a departure with anybody on board, not one for each rider.
        Train.Rides += riders > 0;
        Emit(SimEventKind::TrainDeparted, {.Level = from, .Item = riders, .Amount = at + RideSeconds});
    };
    const auto arrive = [&](int station) {
        const int riders = SetDownAll(station);
        Emit(SimEventKind::TrainArrived, {.Level = station, .Item = riders});
    };
    switch (i % BoundariesPerRound)
    {
    case 0: return tellBoarding(TrainRules::DimensionStation, BoardSeconds);
    case 1: return depart(TrainRules::DimensionStation);
    case 2:
        // Riders are set down before boarding is told, so their seats are free for the way back.
        arrive(TrainRules::HollowStation);
        return tellBoarding(TrainRules::HollowStation, WaitSeconds);
    case 3: return depart(TrainRules::HollowStation);
    case 4: return arrive(TrainRules::DimensionStation);
    }
}

// Asking for the state the player is already in changes nothing and gives Ok, even while the train
// moves. All refusals come before the ticket is taken, so a refused player loses nothing.
ActionResult EggSim::Board(SimPlayer& p, bool on)
{
    const int station = Train.BoardingStation();
    if (p.OnTrain() == on)
        return Ok;
    if (station < 0)
        return NotBoarding;
    if (!on)
    {
        // The ticket mark is read before SetDown empties the seat. A ticket comes back only while
        // the train still stands where it was paid.
        SetDown(p, station, Train.Ticketed[p.TrainSeat] && station == TrainRules::DimensionStation);
        return Ok;
    }

    if (p.Loading)
        return FarmLoading;
    if (p.Carrying())
        return HandsFull;
    if (p.Stunned(Now))
        return Stunned;
    if (!InReach(p.Position, TrainRules::DoorOf(station), TrainRules::BoardReach))
        return TooFar;
    const int seat = Train.FreeSeat();
    if (seat < 0)
        return NoSeat;
    const bool pays = station == TrainRules::DimensionStation;  // the way back is free
    if (pays && p.Farm.Items.Tickets < 1)
        return NoTicket;
    if (pays)
    {
        --p.Farm.Items.Tickets;
        p.Dirty = true;
    }
    Dismount(p);
    Totals.BoostsEndedByTrain += EndBoost(p);
    Train.Riders[seat] = p.UserId;
    Train.Ticketed[seat] = pays;
    // Seat and player point at each other: Riders holds the user and TrainSeat the seat. Both have
    // to change together.
    p.TrainSeat = seat;
    MoveBody(p, TrainSchedule::SeatAt(seat, TrainElapsed()), TrainSchedule::YawAt(TrainElapsed()), TrainRules::HoldSeconds);
    ++Totals.Boardings;
    Emit(SimEventKind::Boarded,
         {.UserId = p.UserId, .Slot = seat, .Level = station, .Item = p.Farm.Items.Tickets, .First = pays});
    return Ok;
}

// Clears the train's side only. The player's own TrainSeat is reset in LeaveTrain.
void EggSim::FreeSeat(int seat)
{
    Train.Riders[seat].clear();
    Train.Ticketed[seat] = false;
}

void EggSim::LeaveTrain(SimPlayer& p)
{
    // The seat is emptied only if it still holds this player, so another rider's seat is left
    // alone.
    if (p.OnTrain() && Train.Riders[p.TrainSeat] == p.UserId)
        FreeSeat(p.TrainSeat);
    p.TrainSeat = -1;
}

void EggSim::SetDown(SimPlayer& p, int station, bool refund)
{
    // Kept now, because LeaveTrain sets TrainSeat to -1 and both the place and the event need the
    // old seat.
    const int seat = p.TrainSeat;
    const Vec3 to = TrainRules::SetDownAt(station, seat);
    LeaveTrain(p);
    MoveBody(p, to, TrainRules::SetDownYaw(station), TrainRules::HoldSeconds);
    if (refund)
    {
        FarmRules::Add(p.Farm.Items.Tickets, 1);
        p.Dirty = true;
    }
    Emit(SimEventKind::LeftTrain, {.UserId = p.UserId, .Slot = seat, .Level = station, .First = refund, .Point = to});
}

// Empties all seats without refunds and counts only the riders it could find.
int EggSim::SetDownAll(int station)
{
    int count = 0;
    for (int seat = 0; seat < TrainRules::Seats; ++seat)
        if (SimPlayer* rider = Find(Train.Riders[seat]))
        {
            SetDown(*rider, station, false);
            ++count;
        }
        else
            FreeSeat(seat);
    return count;
}

ActionResult EggSim::DebugTrainNow(SimPlayer& asker)
{
    if (!Started)
        return Unknown;
    if (OtherPeopleHere(asker.UserId))
        return NotAllowed;
    // Moving the clock would upset a ride under way or strand somebody in the hollow.
    if (Train.RiderCount() > 0 || std::any_of(Players.begin(), Players.end(),
                                              [](const SimPlayer& p) { return p.OnTrain() || p.Space() == EggSpace::Hollow; }))
        return Busy;
    if (asker.Carrying())
        return HandsFull;
    if (Race.InIt(asker.UserId))
        return Racing;

    constexpr double Lead = 0.001;  // boarding has just begun, whatever rounding says
    const int round = std::max(0, TrainSchedule::Round(TrainElapsed()) + 1);
    // Solves Now - RoomStart - TrainShift = BoardingAt(round) + Lead. If boarding is at 600 and
    // the room is 250 seconds old, the shift is -350.001.
    TrainShift = Now - RoomStart - TrainSchedule::BoardingAt(round) - Lead;
    // Without this, StepTrain would play all the departures and arrivals that the jump skips.
    Train.Cursor = round * TrainSchedule::BoundariesPerRound;
    ++Totals.TrainShifts;
    StepTrain();
    if (asker.Farm.Items.Tickets < 1)
    {
        asker.Farm.Items.Tickets = 1;
        asker.Dirty = true;
    }
    MoveBody(asker, TrainRules::DimensionDoor - Vec3(0.0f, 0.0f, 1.5f), 0.0f, TrainRules::HoldSeconds);
    // Takes the later time, so a longer wait already set is not cut short.
    asker.PortalReadyAt = std::max(asker.PortalReadyAt, Now + PortalRules::RearmSeconds);
    return Ok;
}

}
