/*
 * Runs a timed event in which butterflies are caught on request, and turns the catch first into
 * essences and then into a pet's enchantment. `Tick` starts and ends blooms by the room's clock.
 * Positions are not stored but computed from the time since `From`, so catching and reporting
 * agree within a step. `Catch`, `Trade` and `UseEssence` return at the first check that fails and
 * leave the farm as it was.
 */
#include "games/quillnap/logic/room/features/ButterflyFeature.h"

#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/events/EggClock.h"
#include "games/quillnap/logic/events/ForestQuests.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

void ButterflyFeature::Tick()
{
    const auto endIfOver = [&] {
        if (Until > 0.0 && Room.Now >= Until)
            End();
    };
    // The running bloom has to end before `Start` clears the list, or its closing event with the
    // number left would never be sent.
    endIfOver();
    for (; Room.Now >= NextAt; NextAt += ButterflyBloom::EverySeconds)
    {
        // Fifteen seconds before a morning: which one.
        const double morning = NextAt - Room.RoomStart + EggClock::DawnSeconds;
        // Floating-point sums can land just beside a whole number of cycles: 3.9999 has to become
        // 4, and cutting off the fraction would give 3.
        Start(NextAt, RoundToInt(morning / EggClock::CycleSeconds));
        endIfOver();
    }
}

void ButterflyFeature::Start(double at, int dawn)
{
    // Clearing comes before the test for an empty room, so a skipped bloom leaves neither
    // butterflies nor an end time behind. `Tick` moves on to the next due time all the same.
    All.clear();
    Until = 0.0;
    _caughtByBots = 0;
    if (Room.Players.empty())
        return;
    All = ButterflyBloom::Place(Layout, _rng, Room.BestOpen());
    // The flight counts from the due time, not from the step that noticed it, so a late step finds
    // the butterflies further along their paths.
    From = at;
    Until = at + ButterflyBloom::LastsSeconds;
    const int placed = static_cast<int>(All.size());
    ++Room.Totals.ButterflyBlooms;
    Room.Totals.ButterfliesPlaced += placed;
    Room.Emit<SimEventKind::ButterfliesStarted>({.Butterflies = placed, .Left = Until - Room.Now, .Dawn = dawn});
}

int ButterflyFeature::Left() const { return static_cast<int>(std::ranges::count(All, false, &Butterfly::Caught)); }

void ButterflyFeature::End()
{
    Room.Emit<SimEventKind::ButterfliesEnded>({.ButterfliesLeft = Left()});
    All.clear();
    Until = 0.0;
}

/// The one that the player aimed at, else the nearest.
Butterfly* ButterflyFeature::Nearest(const SimPlayer& p, int hint)
{
    Butterfly* nearest = nullptr;
    const auto distance = [&](const Butterfly& b) { return Flat::DistanceXZ(p.Position, PositionOf(b)); };
    for (Butterfly& b : All)
    {
        if (b.Caught || distance(b) > ButterflyBloom::CatchReach + ReachSlack)
            continue;
        // The hint beats a nearer butterfly, but only after the tests above. If the hinted one is
        // caught or out of reach, the nearest is taken instead.
        if (b.Index == hint)
            return &b;
        if (!nearest || distance(b) < distance(*nearest))
            nearest = &b;
    }
    return nearest;
}

ActionResult ButterflyFeature::Catch(SimPlayer& p, int hint)
{
    if (!On())
        return NoBloom;
    if (p.Loading)
        return FarmLoading;
    if (!p.Farm.Net)
        return NoNet;
    if (p.Carrying())
        return HandsFull;
    if (p.Stunned(Room.Now))
        return Stunned;
    // Only bots' catches use up this budget, and it starts afresh with each bloom. Whoever has to
    // give way is refused once it is spent, while others may go on catching.
    if (Room.GivesWay(p) && _caughtByBots >= ButterflyBloom::PoolBotBudget)
        return LeftForPeople;
    Butterfly* butterfly = Nearest(p, hint);
    if (!butterfly)
        return TooFar;
    // The butterfly is marked, not erased, so the pointer stays valid for the event below and
    // `Left` can still count the rest.
    butterfly->Caught = true;
    butterfly->CaughtBy = p.UserId;
    FarmRules::Add(p.Farm.Items.Butterflies, 1);
    p.Dirty = true;
    _caughtByBots += p.IsBot;
    ++Room.Totals.ButterfliesCaught;
    Room.Emit<SimEventKind::ButterflyCaught>(p.UserId, {.Butterfly = butterfly->Index,
                                                        .Butterflies = p.Farm.Items.Butterflies,
                                                        .Spot = PositionOf(*butterfly)});
    return Ok;
}

ActionResult ButterflyFeature::Trade(SimPlayer& p)
{
    FarmItems& items = p.Farm.Items;
    if (!InReach(p.Position, ValleyLayout::EnchantShrineSpot, EnchantRules::ShrineReach))
        return TooFar;
    if (p.Loading)
        return FarmLoading;
    if (!EnchantRules::ShrineOpen(p.Farm))
        return ShrineShut;
    if (items.Butterflies < EnchantRules::ButterfliesPerEssence)
        return NoButterflies;
    // This has to be the last check, because on success it has already added the essence; a
    // refusal after it would give the essence away. The butterflies are deducted only afterwards,
    // so a full stock costs the player nothing.
    if (!TakeOne(items.Essences))
        return Max;
    items.Butterflies -= EnchantRules::ButterfliesPerEssence;
    p.Dirty = true;
    ++Room.Totals.EssencesMade;
    Room.Emit<SimEventKind::EssenceMade>(p.UserId, {.Essences = items.Essences, .ButterfliesLeft = items.Butterflies});
    return Ok;
}

ActionResult ButterflyFeature::UseEssence(SimPlayer& p, int petId)
{
    if (!p.AtHome())
        return NotHere;
    if (p.Loading)
        return FarmLoading;
    if (p.Farm.Items.Essences < 1)
        return NoEssence;
    PetRecord* pet = p.Farm.Pet(petId);
    if (!pet)
        return Unknown;
    if (!EnchantRules::Changes(*pet))
        return AlreadyEnchanted;
    // The former value is saved while the new one is written, since the event reports both.
    const int former = std::exchange(pet->M, static_cast<int>(EnchantRules::Enchanted));
    --p.Farm.Items.Essences;
    p.Recount();
    p.Dirty = true;
    ++Room.Totals.PetsEnchanted;
    // A pet without a known species is enchanted all the same, and the event then carries -1 for
    // it.
    const Species* species = pet->Species();
    Room.Emit<SimEventKind::PetEnchanted>(p.UserId, {.Animal = {species ? species->Index : -1, EnchantRules::Enchanted, former},
                                                     .Id = petId,
                                                     .Essences = p.Farm.Items.Essences});
    return Ok;
}

bool ButterflyFeature::DebugNow()
{
    if (!Room.Started || On() || Room.Players.empty())
        return false;
    // `NextAt` is left alone, so the regular schedule goes on unchanged. The -1 says that this
    // bloom belongs to no dawn.
    Start(Room.Now, -1);
    return On();
}

bool ButterflyFeature::On() const { return Until > 0.0 && Room.Now < Until; }

Vec3 ButterflyFeature::PositionOf(const Butterfly& b) const { return b.PositionAt(Room.Now - From); }

}
