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
    Emit(SimEventKind::SamplesWon, {.UserId = p.UserId,
                                    .Biome = pay.Biome,
                                    .Level = farm.Items.Samples,
                                    .Amount = static_cast<double>(pay.Samples),
                                    .Seconds = pay.Share});
    const int before = farm.MechPoints;
    FarmRules::Add(farm.MechPoints, 1);
    ++Room.Totals.MechPointsGiven;
    const bool milestone = farm.MechPoints > before && MechRules::MilestoneIndex(farm.MechPoints) >= 0;
    Emit(SimEventKind::MechPoint, {.UserId = p.UserId, .Level = farm.MechPoints, .Item = milestone ? farm.MechPoints : -1});
    if (milestone)
        GiveMilestone(p, MechRules::MilestoneIndex(farm.MechPoints));
    if (pay.Divine)
        GiveDivine(p);
    p.Dirty = true;
}

void BossPayFeature::GiveMilestone(SimPlayer& p, int milestone)
{
    FarmItems& items = p.Farm.Items;
    switch (milestone)
    {
    case 0: return FarmRules::Add(items.SpeedBoosts, MechRules::BoostersPerMilestone);
    case 1: return FarmRules::Add(items.LuckBoosts, MechRules::BoostersPerMilestone);
    case 2: return GiveLabEgg(p);
    case 3: return GiveGift(p, SpeciesCatalog::WhiskEternal, {.Item = 1}, SimEventKind::LabEggGiven);
    }
}

void BossPayFeature::GiveDivine(SimPlayer& p)
{
    ++Room.Totals.DivineDrops;
    GiveGift(p, SpeciesCatalog::StormGolem, {}, SimEventKind::DivineDrop);
}

/// When neither an incubator nor the owed eggs have room, a lab ticket takes the gift's place.
void BossPayFeature::GiveGift(SimPlayer& p, const Species& species, SimEvent event, SimEventKind kind)
{
    const std::optional<int> slot = Room.Incubators.Give(p, species);
    if (!slot)
    {
        FarmRules::Add(p.Farm.Items.LabTickets, 1);
        p.Dirty = true;
        ++Room.Totals.GiftTickets;
    }
    event.UserId = p.UserId;
    event.Species = species.Index;
    event.Rarity = species.Rarity;
    event.Plot = p.Plot;
    event.Slot = slot.value_or(Gifts::TicketSlot);
    event.Level = event.Slot == Gifts::OwedSlot ? p.Farm.OwedCount() : p.Farm.Items.LabTickets;
    Emit(kind, event);
}

void BossPayFeature::GiveLabEgg(SimPlayer& p)
{
    if (const int slot = Room.Incubators.FreeSlot(p); slot >= 0)
        return Room.Incubators.PlaceLabEgg(p, slot);
    FarmRules::Add(p.Farm.Items.LabTickets, 1);
    Emit(SimEventKind::LabEggGiven,
         {.UserId = p.UserId, .Plot = p.Plot, .Slot = Gifts::TicketSlot, .Level = p.Farm.Items.LabTickets, .Item = 0});
}

/// While a farm loads, its pay waits.
void BossPayFeature::Pay(SimPlayer& p, const Winnings& pay)
{
    if (!p.Loading)
        return pay.Mech ? PayMech(p, pay) : PayRift(p, pay);
    _held[p.UserId].push_back(pay);
    ++(pay.Mech ? Room.Totals.MechPaysHeld : Room.Totals.RiftPaysHeld);
}

void BossPayFeature::PayRift(SimPlayer& p, const Winnings& pay)
{
    FarmState& farm = p.Farm;
    FarmRules::Add(farm.Items.Tokens, pay.Tokens);
    Room.Totals.TokensGiven += pay.Tokens;
    Emit(SimEventKind::TokensWon, {.UserId = p.UserId,
                                   .Biome = pay.Biome,
                                   .Level = farm.Items.Tokens,
                                   .Amount = static_cast<double>(pay.Tokens),
                                   .Seconds = pay.Share});
    const int before = farm.Mastery;
    FarmRules::Add(farm.Mastery, 1);
    if (farm.MasteryLevel() > RiftRules::MasteryLevel(before))
        Emit(SimEventKind::MasteryUp,
             {.UserId = p.UserId, .Level = farm.MasteryLevel(), .Amount = static_cast<double>(farm.Mastery)});
    for (int gifts = RiftRules::MilestonesPassed(before, farm.Mastery); gifts > 0; --gifts)
        GiveRiftEgg(p);
    p.Dirty = true;
}

void BossPayFeature::GiveRiftEgg(SimPlayer& p)
{
    if (const int slot = Room.Incubators.FreeSlot(p); slot >= 0)
        return Room.Incubators.PlaceRiftEgg(p, slot);
    FarmRules::Add(p.Farm.Items.RiftEggs, 1);
    Emit(SimEventKind::RiftEggGiven, {.UserId = p.UserId, .Plot = p.Plot, .Level = p.Farm.Items.RiftEggs});
}

BossPayFeature::HeldSum BossPayFeature::HeldRiftPay(std::string_view userId) const { return HeldPayOf(userId, false); }
BossPayFeature::HeldSum BossPayFeature::HeldMechPay(std::string_view userId) const { return HeldPayOf(userId, true); }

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
    const auto held = _held.extract(p.UserId);
    if (held.empty())
        return;
    for (const Winnings& pay : held.mapped())
        Pay(p, pay);
}

}
