/*
 * Turns pets, tokens and items of a farm into rift goods. Each method first goes through its
 * refusals, and only then takes the price and sends its event, so a refused request costs the
 * player nothing. The altar and the shop both need a free incubator slot for a rift egg, while the
 * shrine puts its new pet straight into the farm.
 */
#include "games/quillnap/logic/room/features/RiftMarketFeature.h"

#include "games/quillnap/logic/economy/Shrine.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

ActionResult RiftMarketFeature::Offer(SimPlayer& p, int petA, int petB, int petC)
{
    FarmState& farm = p.Farm;
    const int ids[] = {petA, petB, petC};
    if (!ValleyLayout::AtStall(p.Position, StallKind::RiftAltar, ReachSlack))
        return NotHere;
    if (p.Loading)
        return FarmLoading;
    // A pet named twice would otherwise count as two of the three.
    if (petA == petB || petA == petC || petB == petC)
        return SamePet;
    // All three are looked up before the rest, because the code below uses them without another
    // null check.
    for (const int id : ids)
        if (const PetRecord* pet = farm.Pet(id); !pet || !pet->Species())
            return Unknown;
    int equipped = farm.EquippedCount();
    int biome = farm.Pet(petA)->B;
    for (const int id : ids)
    {
        const PetRecord& pet = *farm.Pet(id);
        if (!RiftAltar::Offerable(pet))
            return TooCommon;
        // Counts down to what would still be equipped after the offer: of 2 equipped, offering one
        // leaves 1, which passes, and offering both leaves 0, which is refused.
        equipped -= pet.Eq;
        biome = FarmFeature::Poorer(biome, pet.B);
    }
    // Three pets go, so four are needed for one to remain, and one of those that remain must be
    // equipped.
    if (farm.Pets.size() < 4 || equipped < 1)
        return LastPet;
    // The slot is found before the pets are removed, so full incubators cost no pets.
    const int slot = Room.Incubators.FreeSlot(p);
    if (slot < 0)
        return NoIncubator;

    for (const int id : ids)
        FarmFeature::RemovePet(farm, id);
    const Species& species = Room.Incubators.MakeRiftEgg(p, slot, biome);
    p.Recount();
    ++Room.Totals.AltarOffers;
    Room.Emit<SimEventKind::AltarOffered>(p.UserId, {.Egg = species.Index, .At = {p.Plot, slot}, .Drawn = SpeciesCatalog::BannerOf(&species)});
    return Ok;
}

ActionResult RiftMarketFeature::Buy(SimPlayer& p, BossItem item)
{
    FarmState& farm = p.Farm;
    FarmItems& items = farm.Items;
    const double price = BossShop::Price(item);
    // A price that is not finite marks an item that the shop does not sell.
    if (!std::isfinite(price))
        return Unknown;
    if (!ValleyLayout::AtStall(p.Position, StallKind::BossShop, ReachSlack))
        return NotHere;
    if (p.Loading)
        return FarmLoading;
    if (items.Tokens < price)
    {
        Room.Emit<SimEventKind::NotEnoughTokens>(p.UserId, {.Ware = item, .Cost = price});
        return NoTokens;
    }
    // The goods are handed over before the tokens are taken, so an item already at its limit or a
    // lack of incubators returns without payment.
    switch (item)
    {
    case BossItem::FracturedPotion:
        if (!TakeOne(items.Potions))
            return Max;
        break;
    case BossItem::RiftEgg:
        if (const int slot = Room.Incubators.FreeSlot(p); slot >= 0)
            Room.Incubators.MakeRiftEgg(p, slot, IncubatorFeature::FarthestBiome(farm));
        else
            return NoIncubator;
        break;
    case BossItem::IncomeCharm:
        if (!TakeOne(items.Charms))
            return Max;
        break;
    case BossItem::JamTraps:
        if (farm.Traps >= Economy::MaxTraps)
            return Max;
        // The limit cuts off what is too much, so a purchase just below it adds fewer traps for
        // the same price.
        farm.Traps = std::min(Economy::MaxTraps, farm.Traps + BossShop::TrapsPerBuy);
        break;
    case BossItem::LuminousEgg:
        if (!TakeOne(items.Luminous))
            return Max;
        break;
    }
    ++Room.Totals.BossBuys;
    items.Tokens -= static_cast<int>(price);
    p.Dirty = true;
    Room.Emit<SimEventKind::BossBought>(p.UserId, {.Ware = item, .Cost = price, .TokensLeft = items.Tokens});
    return Ok;
}

ActionResult RiftMarketFeature::UseLuminous(SimPlayer& p, int slot)
{
    if (slot < 0 || slot >= PlotSpec::IncubatorSpots)
        return Unknown;
    if (!p.AtHome())
        return NotHere;
    if (p.Loading)
        return FarmLoading;
    if (p.Farm.Items.Luminous < 1)
        return NoItem;
    EggRecord* egg = p.Farm.EggIn(slot);
    // An egg whose spot is marked as taken counts as no egg, even though its record is still in
    // the farm.
    if (!egg || Room.Plots[p.Plot].Taken[slot])
        return Empty;
    // Refused so that a second item is not spent on an egg that gains nothing by it.
    if (egg->Lum)
        return AlreadyLuminous;
    egg->Lum = true;
    --p.Farm.Items.Luminous;
    p.Dirty = true;
    Room.Emit<SimEventKind::LuminousUsed>(p.UserId, {.Egg = SpeciesCatalog::Index(egg->S), .At = {p.Plot, slot}, .Luminous = p.Farm.Items.Luminous});
    return Ok;
}

ActionResult RiftMarketFeature::UseCharm(SimPlayer& p)
{
    if (!p.AtHome())
        return NotHere;
    if (p.Loading)
        return FarmLoading;
    if (p.Farm.Items.Charms < 1)
        return NoItem;
    --p.Farm.Items.Charms;
    // Charms add up: with 20 seconds left the new time is 20 plus CharmSeconds. A value below zero
    // counts as zero, so that the new charm is not cut short.
    p.CharmLeft = std::max(0.0, p.CharmLeft) + BossShop::CharmSeconds;
    ++Room.Totals.CharmsUsed;
    p.Dirty = true;
    Room.Emit<SimEventKind::CharmOn>(p.UserId, {.Charms = p.Farm.Items.Charms, .Left = p.CharmLeft});
    return Ok;
}

ActionResult RiftMarketFeature::FuseShrine(SimPlayer& p)
{
    FarmState& farm = p.Farm;
    if (!InReach(p.Position, Layout.ShrineSpot, Shrine::Reach))
        return TooFar;
    if (Room.GivesWay(p))
        return NotAllowed;
    if (p.Loading)
        return FarmLoading;
    const Shrine::Pair pair = Shrine::Pick(farm);
    if (!pair)
        return NoDivines;
    // Asked before the id is handed out below, since the fused pet uses up NextPetId.
    if (farm.NextPetId >= FarmRules::MaxPetId)
        return Full;

    // The fused pet is made and both ids are read before the first removal, because removing pets
    // can leave the pair's pointers stale.
    PetRecord fused = Shrine::Fuse(*pair.Archon, *pair.Burner, farm.NextPetId++);
    const int archon = pair.Archon->Id, burner = pair.Burner->Id;
    FarmFeature::RemovePet(farm, archon);
    FarmFeature::RemovePet(farm, burner);
    // Both parents are gone by now, so the places they held are free again. The new pet stays
    // equipped only if one is left.
    fused.Eq = fused.Eq && farm.EquippedCount() < farm.Capacity();
    farm.Pets.push_back(fused);
    const std::optional<double> reward = HatchFeature::Discover(farm, fused);
    p.Recount();
    ++Room.Totals.ShrineFusions;
    p.Dirty = true;
    Room.Emit<SimEventKind::ShrineFused>(p.UserId,
                                         {.Animal = {SpeciesCatalog::Aetheron.Index, fused.Mutation(), reward.has_value()}, .Id = fused.Id});
    return Ok;
}

}
