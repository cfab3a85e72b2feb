/*
 * Runs the train by the clock: each step finds the timetable boundaries that have passed since
 * Origin, acts on them in order, then puts the riders where their seats are at that moment. A
 * rider is recorded twice, as a user id in `Riders` and as `TrainSeat` on the player; Board and
 * Leave change both. `Cursor` is the next boundary to handle and `Shift` moves the whole
 * timetable, so whoever changes one must bring the other along.
 */
#include "games/quillnap/logic/room/features/TrainFeature.h"

#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/map/PortalRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

bool TrainFeature::OtherPeopleHere(std::string_view userId) const
{
    return std::any_of(Room.Players.begin(), Room.Players.end(),
                       [&](const SimPlayer& p) { return p.IsPerson && !p.IsBot && p.UserId != userId; });
}

double TrainFeature::Origin() const { return Room.RoomStart + Shift; }

double TrainFeature::Elapsed() const { return Room.Started ? Room.Now - Origin() : 0.0; }

void TrainFeature::Tick()
{
    const double elapsed = Elapsed();
    // Boundaries come before the seats. An arrival empties the seats, so the loop below does not
    // pull riders who were just set down back onto the train.
    for (const int passed = TrainSchedule::Boundaries(elapsed); Cursor < passed; ++Cursor)
        PassBoundary(Cursor);
    Stage = TrainSchedule::StageAt(elapsed);

    for (int seat = 0; seat < TrainRules::Seats; ++seat)
    {
        if (Riders[seat].empty())
            continue;
        SimPlayer* rider = Room.Find(Riders[seat]);
        if (!rider)
        {
            // The player is not in the room any more, so there is no `TrainSeat` to reset and
            // freeing the seat is enough.
            Free(seat);
            continue;
        }
        if (rider->Carrying())
        {
            ++Room.Totals.TrainCarriesDropped;
            Room.Hands.Drop(*rider);
        }
        // The place comes from the timetable and not from the rider's last position, so a late
        // step leaves no drift.
        Room.MoveBody(*rider, TrainSchedule::SeatAt(seat, elapsed), TrainSchedule::YawAt(elapsed), TrainRules::HoldSeconds);
    }
}

/// The five moments of a round, in their order. A late step goes through all that it missed.
void TrainFeature::PassBoundary(int i)
{
    using namespace TrainSchedule;
    // When the boundary was due, not when it is handled. With 30 seconds to board and a step that
    // comes 2 seconds late, `Left` is 28.
    const double at = Origin() + BoundaryAt(i);
    const auto tellBoarding = [&](int station, double seconds) {
        Room.Emit<SimEventKind::TrainBoarding>({.At = station, .Left = at + seconds - Room.Now});
    };
    const auto depart = [&](int from) {
        const int riders = RiderCount();
        // Adds one for a departure with riders, however many they are, and nothing for an empty
        // train.
        Rides += riders > 0;
        Room.Emit<SimEventKind::TrainDeparted>({.From = from, .Riders = riders, .UntilArrival = at + RideSeconds - Room.Now});
    };
    const auto arrive = [&](int station) {
        const int riders = SetDownAll(station);
        Room.Emit<SimEventKind::TrainArrived>({.At = station, .Riders = riders});
    };
    switch (i % BoundariesPerRound)
    {
    case 0: return tellBoarding(TrainRules::DimensionStation, BoardSeconds);
    case 1: return depart(TrainRules::DimensionStation);
    // Riders are set down before boarding is announced, so the way back begins with free seats.
    case 2: arrive(TrainRules::HollowStation); return tellBoarding(TrainRules::HollowStation, WaitSeconds);
    case 3: return depart(TrainRules::HollowStation);
    case 4: return arrive(TrainRules::DimensionStation);
    }
}

ActionResult TrainFeature::Board(SimPlayer& p, bool on)
{
    const int station = BoardingStation();
    // Asking for what is already so succeeds and changes nothing, even while the train is under
    // way, because this comes before the check of the station.
    if (p.OnTrain() == on)
        return Ok;
    if (station < 0)
        return NotBoarding;
    if (!on)
    {
        // A ticket comes back only for a seat that was paid for, and only at the station where it
        // was paid. `Ticketed` has to be read before SetDown, which frees the seat and clears it.
        SetDown(p, station, Ticketed[p.TrainSeat] && station == TrainRules::DimensionStation);
        return Ok;
    }

    if (p.Loading)
        return FarmLoading;
    if (p.Carrying())
        return HandsFull;
    if (p.Stunned(Room.Now))
        return Stunned;
    if (!InReach(p.Position, TrainRules::DoorOf(station), TrainRules::BoardReach))
        return TooFar;
    const int seat = FreeSeat();
    if (seat < 0)
        return NoSeat;
    const bool pays = station == TrainRules::DimensionStation;    // the way back is free
    if (pays && p.Farm.Items.Tickets < 1)
        return NoTicket;
    // Nothing below refuses any more, so a ticket is not taken from a player who then stays
    // behind.
    if (pays)
    {
        --p.Farm.Items.Tickets;
        p.Dirty = true;
    }
    Room.Riding.Dismount(p);
    Room.Totals.BoostsEndedByTrain += Room.Boosts.End(p);
    Riders[seat] = p.UserId;
    Ticketed[seat] = pays;
    p.TrainSeat = seat;
    Room.MoveBody(p, TrainSchedule::SeatAt(seat, Elapsed()), TrainSchedule::YawAt(Elapsed()), TrainRules::HoldSeconds);
    ++Room.Totals.Boardings;
    Room.Emit<SimEventKind::Boarded>(p.UserId, {.At = station, .Taken = RoomEvent::PackSeat(seat, pays), .Tickets = p.Farm.Items.Tickets});
    return Ok;
}

void TrainFeature::Free(int seat)
{
    Riders[seat].clear();
    Ticketed[seat] = false;
}

void TrainFeature::Leave(SimPlayer& p)
{
    // The seat is freed only if it is still in this player's name; `TrainSeat` is reset either
    // way.
    if (p.OnTrain() && Riders[p.TrainSeat] == p.UserId)
        Free(p.TrainSeat);
    p.TrainSeat = -1;
}

void TrainFeature::SetDown(SimPlayer& p, int station, bool refund)
{
    // Kept here because Leave resets `TrainSeat` to -1, while the event at the end still needs the
    // number.
    const int seat = p.TrainSeat;
    const Vec3 to = TrainRules::SetDownAt(station, seat);
    Leave(p);
    Room.MoveBody(p, to, TrainRules::SetDownYaw(station), TrainRules::HoldSeconds);
    if (refund)
    {
        FarmRules::Add(p.Farm.Items.Tickets, 1);
        p.Dirty = true;
    }
    Room.Emit<SimEventKind::LeftTrain>(p.UserId, {.At = station, .Free = RoomEvent::PackSeat(seat, refund), .Spot = to});
}

int TrainFeature::SetDownAll(int station)
{
    int count = 0;
    for (int seat = 0; seat < TrainRules::Seats; ++seat)
        if (SimPlayer* rider = Room.Find(Riders[seat]))
        {
            SetDown(*rider, station, false);
            ++count;
        }
        else
            Free(seat);
    return count;
}

ActionResult TrainFeature::DebugNow(SimPlayer& asker)
{
    if (!Room.Started)
        return Unknown;
    if (OtherPeopleHere(asker.UserId))
        return NotAllowed;
    if (RiderCount() > 0 || std::any_of(Room.Players.begin(), Room.Players.end(),
                                        [](const SimPlayer& p) { return p.OnTrain() || p.Space() == EggSpace::Hollow; }))
        return Busy;
    if (asker.Carrying())
        return HandsFull;
    if (Room.Race.InIt(asker.UserId))
        return Racing;

    constexpr double Lead = 0.001;    // boarding has just begun, whatever rounding says
    const int round = std::max(0, TrainSchedule::Round(Elapsed()) + 1);
    // Solves Elapsed() = BoardingAt(round) + Lead for Shift. If the room has run for 100 seconds
    // and that boarding is due at 240, Shift becomes -140.001 and Elapsed() gives 240.001.
    Shift = Room.Now - Room.RoomStart - TrainSchedule::BoardingAt(round) - Lead;
    // Skips the boundaries of the time jumped over, so Tick announces no rides or arrivals that
    // did not take place.
    Cursor = round * TrainSchedule::BoundariesPerRound;
    ++Room.Totals.TrainShifts;
    Tick();
    if (asker.Farm.Items.Tickets < 1)
    {
        asker.Farm.Items.Tickets = 1;
        asker.Dirty = true;
    }
    Room.MoveBody(asker, TrainRules::DimensionDoor - Vec3(0.0f, 0.0f, 1.5f), 0.0f, TrainRules::HoldSeconds);
    // The max keeps a later time that is already set.
    asker.PortalReadyAt = std::max(asker.PortalReadyAt, Room.Now + PortalRules::RearmSeconds);
    return Ok;
}

}
