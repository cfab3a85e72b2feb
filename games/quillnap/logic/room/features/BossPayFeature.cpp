/*
 * Credits a player's part of a won boss fight to the farm and announces the gains. `Pay` passes
 * winnings to the mech or the rift branch, or queues them under the user id while the farm loads;
 * `PayHeld` has to be called after loading to empty that queue. Both branches raise a lasting
 * count of wins, and certain counts bring extra gifts. A gift that finds no incubator is kept on
 * the farm in another form instead of being lost.
 */
#include "games/quillnap/logic/room/features/BossPayFeature.h"

#include "games/quillnap/logic/economy/Gifts.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/events/MechRules.h"
#include "games/quillnap/logic/events/RiftRules.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

void BossPayFeature::PayMech(SimPlayer& p, const Winnings& pay)
{
    FarmState& farm = p.Farm;
    FarmRules::Add(farm.Items.Samples, pay.Samples);
    Room.Totals.MechSamples += pay.Samples;
    Room.Emit<SimEventKind::SamplesWon>(p.UserId, {.Samples = farm.Items.Samples, .Won = pay.Samples, .OfDamage = pay.Share});
    const int before = farm.MechPoints;
    FarmRules::Add(farm.MechPoints, 1);
    ++Room.Totals.MechPointsGiven;
    // The comparison with `before` matters when `Add` leaves the count unchanged: without it, a
    // count resting on a milestone would pay that milestone again after each win.
    const bool milestone = farm.MechPoints > before && MechRules::MilestoneIndex(farm.MechPoints) >= 0;
    Room.Emit<SimEventKind::MechPoint>(p.UserId, {.Points = farm.MechPoints, .Reached = milestone ? farm.MechPoints : -1});
    if (milestone)
        GiveMilestone(p, MechRules::MilestoneIndex(farm.MechPoints));
    if (pay.Divine)
        GiveDivine(p);
    p.Dirty = true;
}

void BossPayFeature::GiveMilestone(SimPlayer& p, int milestone)
{
    FarmItems& items = p.Farm.Items;
    // Returning the call's void result ends each case, so no break is needed. An index above 3
    // gives nothing; a further milestone needs its own case here.
    switch (milestone)
    {
    case 0: return FarmRules::Add(items.SpeedBoosts, MechRules::BoostersPerMilestone);
    case 1: return FarmRules::Add(items.LuckBoosts, MechRules::BoostersPerMilestone);
    case 2: return GiveLabEgg(p);
    case 3: return GiveGift<SimEventKind::LabEggGiven>(p, SpeciesCatalog::WhiskEternal, true);
    }
}

void BossPayFeature::GiveDivine(SimPlayer& p)
{
    ++Room.Totals.DivineDrops;
    GiveGift<SimEventKind::DivineDrop>(p, SpeciesCatalog::StormGolem, false);
}

/// When neither an incubator nor the owed eggs have room, a lab ticket takes the gift's place.
template <SimEventKind News>
void BossPayFeature::GiveGift(SimPlayer& p, const Species& species, bool isLast)
{
    const std::optional<int> given = Room.Incubators.Give(p, species);
    if (!given)
    {
        FarmRules::Add(p.Farm.Items.LabTickets, 1);
        p.Dirty = true;
        ++Room.Totals.GiftTickets;
    }
    // The slot in the event tells where the gift went: an incubator, the owed eggs or a ticket.
    // `More` follows it, giving the number of owed eggs for `OwedSlot` and the number of lab
    // tickets otherwise.
    const int slot = given.value_or(Gifts::TicketSlot);
    const int waiting = slot == Gifts::OwedSlot ? p.Farm.OwedCount() : p.Farm.Items.LabTickets;
    Room.Emit<News>(p.UserId, {.Egg = {species.Index, isLast}, .At = {p.Plot, slot}, .More = waiting});
}

void BossPayFeature::GiveLabEgg(SimPlayer& p)
{
    // Unlike `GiveGift`, this does not try the owed eggs: without a free incubator the player gets
    // a ticket straight away.
    if (const int slot = Room.Incubators.FreeSlot(p); slot >= 0)
        return Room.Incubators.PlaceLabEgg(p, slot);
    FarmRules::Add(p.Farm.Items.LabTickets, 1);
    Room.Emit<SimEventKind::LabEggGiven>(p.UserId, {.At = Gifts::TicketSlot, .More = p.Farm.Items.LabTickets});
}

/// While a farm loads, its pay waits.
void BossPayFeature::Pay(SimPlayer& p, const Winnings& pay)
{
    if (!p.Loading)
        return pay.Mech ? PayMech(p, pay) : PayRift(p, pay);
    // Crediting the pay now would change a farm that the saved one is about to replace. The queue
    // belongs to the feature, not to the player object.
    _held[p.UserId].push_back(pay);
    ++(pay.Mech ? Room.Totals.MechPaysHeld : Room.Totals.RiftPaysHeld);
}

void BossPayFeature::PayRift(SimPlayer& p, const Winnings& pay)
{
    FarmState& farm = p.Farm;
    FarmRules::Add(farm.Items.Tokens, pay.Tokens);
    Room.Totals.TokensGiven += pay.Tokens;
    Room.Emit<SimEventKind::TokensWon>(p.UserId, {.Tokens = farm.Items.Tokens, .Won = pay.Tokens, .OfDamage = pay.Share});
    const int before = farm.Mastery;
    FarmRules::Add(farm.Mastery, 1);
    // Both levels come from the win count, before and after, so the event is sent only by the win
    // that crosses into a new level.
    if (farm.MasteryLevel() > RiftRules::MasteryLevel(before))
        Room.Emit<SimEventKind::MasteryUp>(p.UserId, {.Reached = farm.MasteryLevel(), .Wins = farm.Mastery});
    // One egg is given for each milestone between the two counts; if the count did not move or
    // passed none, the loop does not run.
    for (int gifts = RiftRules::MilestonesPassed(before, farm.Mastery); gifts > 0; --gifts)
        GiveRiftEgg(p);
    p.Dirty = true;
}

void BossPayFeature::GiveRiftEgg(SimPlayer& p)
{
    if (const int slot = Room.Incubators.FreeSlot(p); slot >= 0)
        return Room.Incubators.PlaceRiftEgg(p, slot);
    FarmRules::Add(p.Farm.Items.RiftEggs, 1);
    Room.Emit<SimEventKind::RiftEggGiven>(p.UserId, {.More = p.Farm.Items.RiftEggs});
}

BossPayFeature::HeldSum BossPayFeature::HeldRiftPay(std::string_view userId) const { return HeldPayOf(userId, false); }
BossPayFeature::HeldSum BossPayFeature::HeldMechPay(std::string_view userId) const { return HeldPayOf(userId, true); }

// Adds up the waiting pay of one kind without handing it out; `Count` is the number of fights. A
// user with nothing queued gets zeros. The map's transparent comparison lets the lookup use the
// view without building a string.
BossPayFeature::HeldSum BossPayFeature::HeldPayOf(std::string_view userId, bool mech) const
{
    HeldSum sum;
    if (const auto held = _held.find(userId); held != _held.end())
        for (const Winnings& pay : held->second)
            if (pay.Mech == mech)
            {
                sum.Amount += mech ? pay.Samples : pay.Tokens;
                ++sum.Count;
            }
    return sum;
}

void BossPayFeature::PayHeld(SimPlayer& p)
{
    if (p.Loading)
        return;
    // Taking the entry out of the map first means that each pay is handed over once, and that the
    // list being walked no longer belongs to the map. The pays go out in the order in which they
    // were won.
    const auto held = _held.extract(p.UserId);
    if (held.empty())
        return;
    for (const Winnings& pay : held.mapped())
        Pay(p, pay);
}

}
