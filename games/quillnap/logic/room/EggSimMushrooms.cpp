// The memory game at the mushroom ring: watch the mushrooms light up, then step on them in the same order.

#include "games/quillnap/logic/economy/Gifts.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

// Runs a memory game for one player at a time, with its whole state in Mushrooms. Without a game,
// the first player within reach who may play starts one. Each round goes from Show, where the
// player only watches, to Input, where the way walked in a step is cut into points and handed to
// MushroomStep. That method counts a right step, ignores a harmless one or loses the game, and
// calls ShowRound or WinMushrooms when the sequence is done. Losing and winning both end in a
// Reset, after their events have read the state.
void EggSim::StepMushrooms()
{
    const Vec3& middle = Layout.MushroomRingSpot;
    MushroomGame& game = Mushrooms;
    if (!game.Active())
    {
        for (SimPlayer& p : Players)
            if (Flat::DistanceXZ(p.Position, middle) <= MushroomRing::StartReach && MayStartMushrooms(p))
                return StartMushrooms(p);
        return;
    }

    SimPlayer* p = Find(game.UserId);
    // Whoever is gone, away or loading ends the game without a mistake and without a wait before
    // the next try. Walking out of the ring, below, costs both.
    if (!p || p->Away || p->Loading)
        return game.Reset();
    if (Flat::DistanceXZ(p->Position, middle) > MushroomRing::LeaveRadius)
        return LoseMushrooms(*p, -1);

    if (game.Phase == MushroomPhase::Show)
    {
        // Followed during the show as well, so that the mushroom a player already stands at when
        // input opens is not taken for a new arrival.
        game.Beside = MushroomRing::Beside(middle, p->Position, MushroomRing::StepReach);
        if (Now < game.InputFrom)
            return;
        game.LastStepAt = Now;
        game.Phase = MushroomPhase::Input;
        // Beside has to be cleared first, or MushroomStep would see no arrival and drop the step.
        // Standing at a wrong mushroom at this moment costs nothing.
        if (game.Beside >= 0 && game.Beside == game.Wanted())
        {
            game.Beside = -1;
            MushroomStep(*p, p->Position);  // already there: that counts
        }
        return;
    }

    const Vec3 from = SweptFrom(*p, FastSweepMax);
    // A way of 2.5 sweep steps gives 3 pieces, checked at 1/3, 2/3 and the end. Who stands still
    // has a way of 0 and gets one check where they are.
    const int pieces = std::max(1, static_cast<int>(std::ceil(Flat::DistanceXZ(from, p->Position) / MushroomRing::SweepStep)));
    // A step that completes a round puts the game back to Show, and the rest of the way must not
    // count for the next round.
    for (int i = 1; i <= pieces && game.Phase == MushroomPhase::Input; ++i)
        MushroomStep(*p, Lerp(from, p->Position, static_cast<float>(i) / static_cast<float>(pieces)));
    if (game.Phase == MushroomPhase::Input && Now - game.LastStepAt > MushroomRing::StepTimeout)
        LoseMushrooms(*p, -1);
}

// The farm's Mushrooms flag is set only when the prize found a place, so a farm that won without
// room may play again.
bool EggSim::MayStartMushrooms(const SimPlayer& p) const
{
    return !p.Away && !p.Loading && !p.Farm.Mushrooms && Now >= p.MushroomRetryAt && !GivesWay(p) &&
           MushroomRing::HasRoom(FreeSlot(p), p.Farm) && !Race.InIt(p.UserId);
}

void EggSim::StartMushrooms(SimPlayer& p)
{
    Mushrooms.Reset();
    Mushrooms.UserId = p.UserId;
    // The sequence is rolled once per game, before the first round is shown.
    Mushrooms.Sequence = MushroomRing::Sequence(_mushroomRng);
    ++Mushrooms.Games;
    ++Totals.MushroomGames;
    Emit(SimEventKind::MushroomStarted, {.UserId = p.UserId,
                                         .Biome = ValleyLayout::ForestBiome,
                                         .Level = 1,
                                         .Amount = Now + MushroomRing::ShowLead,
                                         .Point = Layout.MushroomRingSpot});
    ShowRound(MushroomRing::ShowLead);
}

/// The next round, longer by one. The first mushroom lights up after a moment.
void EggSim::ShowRound(double lead)
{
    MushroomGame& game = Mushrooms;
    game.Phase = MushroomPhase::Show;
    ++game.Round;
    game.Step = 0;
    game.ShowAt = Now + lead;
    // LastStepAt is set again when StepMushrooms opens the input, so the time allowed for a step
    // runs from there and not from the show.
    game.InputFrom = game.LastStepAt = MushroomRing::InputAt(game.Round, game.ShowAt);
    Emit(SimEventKind::MushroomShow,
         {.UserId = game.UserId, .Level = game.Round, .Item = game.Length(), .Amount = game.ShowAt});
}

/// The player is at a point of the ring. Arriving at a mushroom is a step; the last right one may be touched again.
void EggSim::MushroomStep(SimPlayer& p, const Vec3& at)
{
    const Vec3& middle = Layout.MushroomRingSpot;
    MushroomGame& game = Mushrooms;
    const int mushroom = MushroomRing::Beside(middle, at, MushroomRing::StepReach);
    if (mushroom < 0)
    {
        // Beside is kept until the player is farther than StepLeave from that mushroom, so
        // wavering at the edge of its reach is not a second arrival.
        if (game.Beside >= 0 && Flat::DistanceXZ(at, MushroomRing::MushroomAt(middle, game.Beside)) > MushroomRing::StepLeave)
            game.Beside = -1;
        return;
    }
    // The exchange notes the new mushroom in any case. Only a change is an arrival, also when it
    // goes straight from one mushroom to another.
    if (mushroom == std::exchange(game.Beside, mushroom))
        return;
    if (mushroom != game.Wanted())
    {
        // With 2 done and 5 wanted, stepping off 2 and onto it again is ignored, while 3 loses the
        // game. Wanted is tested first, so a mushroom that comes twice in a row still counts the
        // second time.
        if (mushroom != game.LastStepped)
            LoseMushrooms(p, mushroom);
        return;
    }
    game.LastStepped = mushroom;
    game.LastStepAt = Now;
    ++game.Step;
    Emit(SimEventKind::MushroomStep, {.UserId = p.UserId, .Level = game.Step, .Item = mushroom});
    if (game.Step < game.Length())
        return;
    if (game.Round >= MushroomRing::Rounds)
        return WinMushrooms(p);
    Emit(SimEventKind::MushroomRound, {.UserId = p.UserId, .Level = game.Round, .Item = MushroomRing::Rounds});
    ShowRound(MushroomRing::RoundPause);
}

// A `wrong` of -1 means that no mushroom was to blame: the player left the ring or took too long.
void EggSim::LoseMushrooms(SimPlayer& p, int wrong)
{
    ++Totals.MushroomMistakes;
    p.MushroomRetryAt = Now + MushroomRing::RetrySeconds;
    Emit(SimEventKind::MushroomMistake,
         {.UserId = p.UserId, .Level = Mushrooms.Round, .Item = wrong, .Amount = p.MushroomRetryAt});
    // Comes last because the event above still reads the round.
    Mushrooms.Reset();
}

/// Once for each farm. Without room for the egg the farm keeps its chance.
void EggSim::WinMushrooms(SimPlayer& p)
{
    ++Totals.MushroomWins;
    Emit(SimEventKind::MushroomWon, {.UserId = p.UserId,
                                     .Biome = ValleyLayout::ForestBiome,
                                     .Level = MushroomRing::Rounds,
                                     .Point = Layout.MushroomRingSpot});
    const Species& prize = SpeciesCatalog::GlimmerCricket;
    // No value means that the egg found no place at all. A slot below zero means that it was given
    // but is owed, not in an incubator.
    const std::optional<int> slot = GiveSpecies(p, prize);
    if (slot)
    {
        p.Farm.Mushrooms = true;
        ++Totals.SecretEggs;
    }
    // Sent in all three cases. In an incubator Level is 0; otherwise it tells how many eggs the
    // farm is owed, and without a slot the event carries TicketSlot.
    Emit(SimEventKind::SecretEgg, {.UserId = p.UserId,
                                   .Species = prize.Index,
                                   .Rarity = prize.Rarity,
                                   .Plot = p.Plot,
                                   .Slot = slot.value_or(Gifts::TicketSlot),
                                   .Level = slot && *slot >= 0 ? 0 : p.Farm.OwedCount()});
    Mushrooms.Reset();
}

}
