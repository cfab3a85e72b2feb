/*
 * Runs a memory game for one player at a time. Tick starts it for a player near the middle of the
 * ring, waits while the sequence is shown, then feeds the player's path to StepOn piece by piece.
 * StepOn compares arrivals with the wanted mushroom and leads to the next round, to Lose or to
 * Win, which both end in Reset.
 */
#include "games/quillnap/logic/room/features/MushroomFeature.h"

#include "games/quillnap/logic/economy/Gifts.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

void MushroomFeature::Tick()
{
    const Vec3& middle = Layout.MushroomRingSpot;
    if (!Active())
    {
        // The first player in list order who may start gets the ring; the return keeps a second
        // one from replacing the game in the same tick.
        for (SimPlayer& p : Room.Players)
            if (Flat::DistanceXZ(p.Position, middle) <= MushroomRing::StartReach && MayStart(p))
                return Start(p);
        return;
    }

    SimPlayer* p = Room.Find(UserId);
    // Leaving the room, being away or reloading ends the game without a mistake or a retry delay.
    // Walking out of the ring, below, is a loss, with -1 for no wrong mushroom.
    if (!p || p->Away || p->Loading)
        return Reset();
    if (Flat::DistanceXZ(p->Position, middle) > MushroomRing::LeaveRadius)
        return Lose(*p, -1);

    if (Phase == MushroomPhase::Show)
    {
        // Tracked during the show as well, so a mushroom the player already stands at when input
        // opens is not taken for a new arrival.
        Beside = MushroomRing::Beside(middle, p->Position, MushroomRing::StepReach);
        if (Room.Now < InputFrom)
            return;
        LastStepAt = Room.Now;
        Phase = MushroomPhase::Input;
        if (Beside >= 0 && Beside == Wanted())
        {
            // StepOn ignores a mushroom equal to Beside, so it is cleared first to make this one
            // count.
            Beside = -1;
            StepOn(*p, p->Position);    // already there: that counts
        }
        return;
    }

    const Vec3 from = SweptFrom(*p, FastSweepMax);
    // A fast step is cut up so that mushrooms on the way are not jumped over. A path of 2.5 times
    // SweepStep gives 3 pieces, tested at 1/3, 2/3 and the end.
    const int pieces = std::max(1, static_cast<int>(std::ceil(Flat::DistanceXZ(from, p->Position) / MushroomRing::SweepStep)));
    // StepOn can finish the round or the game, and the rest of the path must not count towards
    // what follows.
    for (int i = 1; i <= pieces && Phase == MushroomPhase::Input; ++i)
        StepOn(*p, Lerp(from, p->Position, static_cast<float>(i) / static_cast<float>(pieces)));
    if (Phase == MushroomPhase::Input && Room.Now - LastStepAt > MushroomRing::StepTimeout)
        Lose(*p, -1);
}

bool MushroomFeature::MayStart(const SimPlayer& p) const
{
    return !p.Away && !p.Loading && !p.Farm.Mushrooms && Room.Now >= p.MushroomRetryAt && !Room.GivesWay(p) &&
           MushroomRing::HasRoom(Room.Incubators.FreeSlot(p), p.Farm) && !Room.Race.InIt(p.UserId);
}

void MushroomFeature::Start(SimPlayer& p)
{
    Reset();
    UserId = p.UserId;
    Sequence = MushroomRing::Sequence(_rng);
    ++Games;
    ++Room.Totals.MushroomGames;
    Room.Emit<SimEventKind::MushroomStarted>(p.UserId, {.Round = 1, .Spot = Layout.MushroomRingSpot});
    ShowRound(MushroomRing::ShowLead);
}

/// The next round, longer by one. The first mushroom lights up after a moment.
void MushroomFeature::ShowRound(double lead)
{
    Phase = MushroomPhase::Show;
    ++Round;
    Step = 0;
    ShowAt = Room.Now + lead;
    // The timeout runs from the moment input opens, not from the start of the show.
    InputFrom = LastStepAt = MushroomRing::InputAt(Round, ShowAt);
    Room.Emit<SimEventKind::MushroomShow>(UserId, {.Round = Round, .Steps = Length()});
}

/// The player is at a point of the ring. Arriving at a mushroom is a step; the last right one may be touched again.
void MushroomFeature::StepOn(SimPlayer& p, const Vec3& at)
{
    const Vec3& middle = Layout.MushroomRingSpot;
    const int mushroom = MushroomRing::Beside(middle, at, MushroomRing::StepReach);
    if (mushroom < 0)
    {
        // Until the player is farther than StepLeave from the mushroom it stays in Beside, and
        // touching it again is no new arrival.
        if (Beside >= 0 && Flat::DistanceXZ(at, MushroomRing::MushroomAt(middle, Beside)) > MushroomRing::StepLeave)
            Beside = -1;
        return;
    }
    if (mushroom == std::exchange(Beside, mushroom))
        return;
    if (mushroom != Wanted())
    {
        if (mushroom != LastStepped)
            Lose(p, mushroom);
        return;
    }
    LastStepped = mushroom;
    LastStepAt = Room.Now;
    ++Step;
    Room.Emit<SimEventKind::MushroomStep>(p.UserId, {.Mushroom = mushroom, .Steps = Step});
    if (Step < Length())
        return;
    if (Round >= MushroomRing::Rounds)
        return Win(p);
    Room.Emit<SimEventKind::MushroomRound>(p.UserId, {.Round = Round, .Rounds = MushroomRing::Rounds});
    ShowRound(MushroomRing::RoundPause);
}

void MushroomFeature::Lose(SimPlayer& p, int wrong)
{
    ++Room.Totals.MushroomMistakes;
    p.MushroomRetryAt = Room.Now + MushroomRing::RetrySeconds;
    Room.Emit<SimEventKind::MushroomMistake>(p.UserId, {.Round = Round, .Mushroom = wrong, .UntilRetry = p.MushroomRetryAt - Room.Now});
    // Last, because the event above still needs Round.
    Reset();
}

/// Once for each farm. Without room for the egg the farm keeps its chance.
void MushroomFeature::Win(SimPlayer& p)
{
    ++Room.Totals.MushroomWins;
    Room.Emit<SimEventKind::MushroomWon>(p.UserId, {.Rounds = MushroomRing::Rounds, .Spot = Layout.MushroomRingSpot});
    const Species& prize = SpeciesCatalog::GlimmerCricket;
    const std::optional<int> slot = Room.Incubators.Give(p, prize);
    // An egg without an incubator slot of its own, with a negative slot, also uses up the farm's
    // one chance. When nothing came back, the event uses TicketSlot instead.
    if (slot)
    {
        p.Farm.Mushrooms = true;
        ++Room.Totals.SecretEggs;
    }
    Room.Emit<SimEventKind::SecretEgg>(p.UserId, {.Egg = prize.Index,
                                                  .At = {p.Plot, slot.value_or(Gifts::TicketSlot)},
                                                  .More = slot && *slot >= 0 ? 0 : p.Farm.OwedCount()});
    Reset();
}

}
