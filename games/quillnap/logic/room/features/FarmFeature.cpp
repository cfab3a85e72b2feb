/*
 * Runs a farm's economy: which pets earn, selling and fusing them, paying for upgrades, and the
 * fresh start of a rebirth. An action checks its refusals first and returns the reason with the
 * farm untouched. Once it has changed the farm it marks the player Dirty, and where pets or
 * upgrades changed, Recount comes after the change so that it sees the new state. Pointers from
 * Farm.Pet lead into the Pets vector, so they must be used up before anything is removed.
 */
#include "games/quillnap/logic/room/features/FarmFeature.h"

#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

namespace
{

// Equal incomes fall back to the lower id, because std::sort doesn't keep the order of equals: ids
// 3 and 8 with the same income come out as 3, 8 each time.
bool EarnsMore(const PetRecord& a, const PetRecord& b)
{
    const double incomeA = Economy::PetIncome(a), incomeB = Economy::PetIncome(b);
    return incomeA != incomeB ? incomeA > incomeB : a.Id < b.Id;
}

int IndexOf(const PetRecord& pet)
{
    const Species* species = pet.Species();
    return species ? species->Index : -1;
}

}

/// The pets that earn most go into the pen's free places.
void FarmFeature::FillPen(FarmState& farm)
{
    // Pets already in the pen stay, and each round adds one. With two free places and idle pets
    // earning 5, 9 and 7, the first round takes 9 and the second 7. An overfull pen gives a
    // negative count, and nothing happens.
    for (int room = farm.Capacity() - farm.EquippedCount(); room > 0; --room)
    {
        PetRecord* best = nullptr;
        for (PetRecord& pet : farm.Pets)
            if (!pet.Eq && (!best || Economy::PetIncome(pet) > Economy::PetIncome(*best)))
                best = &pet;
        if (!best)
            return;
        best->Eq = true;
    }
}

void FarmFeature::RemovePet(FarmState& farm, int id)
{
    std::erase_if(farm.Pets, [&](const PetRecord& pet) { return pet.Id == id; });
}

ActionResult FarmFeature::Equip(SimPlayer& p, int petId, bool on)
{
    PetRecord* pet = p.Farm.Pet(petId);
    if (!pet)
        return Unknown;
    // Asked before the capacity, so that equipping a pet that already stands in a full pen gives
    // Ok instead of Full.
    if (pet->Eq == on)
        return Ok;
    if (on && p.Farm.EquippedCount() >= p.Farm.Capacity())
        return Full;
    pet->Eq = on;
    p.Recount();
    p.Dirty = true;
    return Ok;
}

ActionResult FarmFeature::EquipBest(SimPlayer& p)
{
    std::vector<PetRecord*> best;
    for (PetRecord& pet : p.Farm.Pets)
        best.push_back(&pet);
    std::sort(best.begin(), best.end(), [](const PetRecord* a, const PetRecord* b) { return EarnsMore(*a, *b); });
    bool changed = false;
    for (int i = 0; i < static_cast<int>(best.size()); ++i)
    {
        const bool on = i < p.Farm.Capacity();
        // std::exchange hands back the old flag, so only a real flip counts as a change. With
        // capacity 3 and five pets, places 0 to 2 turn on and 3 and 4 off.
        changed |= std::exchange(best[i]->Eq, on) != on;
    }
    if (changed)
    {
        p.Recount();
        p.Dirty = true;
    }
    return Ok;
}

ActionResult FarmFeature::Sell(SimPlayer& p, int petId)
{
    if (!p.AtHome() && !ValleyLayout::AtStall(p.Position, StallKind::SellStand, ReachSlack))
        return NotHere;
    const PetRecord* pet = p.Farm.Pet(petId);
    if (!pet)
        return Unknown;
    if (p.Farm.Pets.size() < 2)
        return LastPet;
    // Value and event both read the record, so they come before RemovePet, which shifts the vector
    // under the pointer.
    const double value = Economy::SellValue(*pet);
    Room.Emit<SimEventKind::Sold>(p.UserId, {.Animal = IndexOf(*pet), .Id = petId});
    RemovePet(p.Farm, petId);
    FarmRules::Add(p.Farm.Money, value);
    p.Recount();
    p.Dirty = true;
    return Ok;
}

/// Three of a kind make one with a star more and the best of each quality.
ActionResult FarmFeature::Fuse(SimPlayer& p, int petId)
{
    FarmState& farm = p.Farm;
    if (!ValleyLayout::AtStall(p.Position, StallKind::FuseMachine, ReachSlack))
        return NotHere;
    const PetRecord* found = farm.Pet(petId);
    if (!found)
        return Unknown;
    // A copy, since the removals below move the records that `found` points into.
    const PetRecord chosen = *found;
    if (chosen.St >= FarmRules::MaxStar)
        return Max;
    std::vector<PetRecord> matches;
    for (const PetRecord& pet : farm.Pets)
        if (pet.Id != petId && pet.S == chosen.S && pet.St == chosen.St)
            matches.push_back(pet);
    if (matches.size() < 2)
        return NoMatch;
    if (farm.NextPetId >= FarmRules::MaxPetId)
        return Full;

    std::sort(matches.begin(), matches.end(), EarnsMore);
    PetRecord fused = chosen;
    fused.Id = farm.NextPetId++;
    ++fused.St;
    for (const PetRecord& pet : {matches[0], matches[1]})
    {
        // Keeps the biome with the higher base income. On equal income the higher number wins,
        // since Poorer names the lower one.
        if (Poorer(pet.B, fused.B) == fused.B)
            fused.B = pet.B;
        if (Mutations::Better(pet.Mutation(), fused.Mutation()))
            fused.M = pet.M;
        fused.Z = std::max(fused.Z, pet.Z);
        // The new pet stands in the pen if one of the three did, so it never takes a place that
        // they didn't have.
        fused.Eq |= pet.Eq;
        RemovePet(farm, pet.Id);
    }
    RemovePet(farm, petId);
    farm.Pets.push_back(fused);
    p.Recount();
    p.Dirty = true;
    Room.Emit<SimEventKind::Fused>(p.UserId, {.Animal = {IndexOf(fused), fused.St, fused.Mutation()}, .Id = fused.Id});
    return Ok;
}

ActionResult FarmFeature::Buy(SimPlayer& p, BuyItem item)
{
    if (item == BuyItem::Sakura)
        return BuySakura(p);
    FarmState& farm = p.Farm;
    const double price = Economy::Price(farm, item);
    // A price that isn't finite means that there is nothing further to buy.
    if (!std::isfinite(price))
        return Max;
    if (price > farm.Money)
    {
        Room.Emit<SimEventKind::NotEnoughMoney>(p.UserId, {.Ware = item});
        return NoMoney;
    }
    // Read before the switch, which raises the counts that the next level depends on.
    const int level = Economy::NextLevel(farm, item);
    farm.Money -= price;
    switch (item)
    {
    case BuyItem::Treadmill: ++farm.Treadmill; break;
    // One bit for each trail: with Trails at 3 and trail 2 next, 1 << 2 adds 4 and makes 7.
    case BuyItem::Trail: farm.Trails |= 1 << Economy::NextTrail(farm.Trails); break;
    case BuyItem::Pen:
        ++farm.Pen;
        FillPen(farm);
        break;
    case BuyItem::Incubator: ++farm.Incubators; break;
    case BuyItem::Trap: ++farm.Traps; break;
    case BuyItem::LockLevel: ++farm.Lock; break;
    case BuyItem::Sakura: break;
    }
    p.Recount();
    p.Dirty = true;
    Room.Emit<SimEventKind::Bought>(p.UserId, {.Ware = item, .Reached = level});
    return Ok;
}

/// Costs crystals. An egg that already lies in its slot gains as well.
ActionResult FarmFeature::BuySakura(SimPlayer& p)
{
    FarmState& farm = p.Farm;
    const double price = Economy::CrystalPrice(farm, BuyItem::Sakura);
    if (!std::isfinite(price))
        return Max;
    if (price > farm.Items.Crystals)
    {
        Room.Emit<SimEventKind::NotEnoughCrystals>(p.UserId, {.Ware = BuyItem::Sakura, .Cost = Economy::SakuraCrystals});
        return NoCrystals;
    }
    farm.Sakura = true;
    farm.Items.Crystals -= Economy::SakuraCrystals;
    // An egg in a thief's hands is left alone: its time travels with the carried egg and
    // overwrites Ready when it comes back.
    if (EggRecord* egg = farm.EggIn(Economy::SakuraSlot); egg && !Room.Plots[p.Plot].Taken[Economy::SakuraSlot])
        if (const double left = static_cast<double>(egg->Ready) - Room.UtcNow; left > 0.0)
            egg->Ready = Room.Incubators.ReadyAt(left * Economy::SakuraTimeFactor);
    p.Dirty = true;
    Room.Emit<SimEventKind::Bought>(p.UserId, {.Ware = BuyItem::Sakura, .Reached = 1});
    return Ok;
}

ActionResult FarmFeature::Rebirth(SimPlayer& p)
{
    FarmState& farm = p.Farm;
    if (!InReach(p.Position, Room.Plots[p.Plot].Spec->LockPost, HandRules::RebirthReach) && !ValleyLayout::InPlaza(p.Position))
        return NotHere;
    if (farm.Rebirths >= Economy::MaxRebirths)
        return Max;
    if (farm.BestBiome < Economy::RebirthNeedsBiome(farm.Rebirths))
        return Gate;
    if (!Economy::CanRebirth(farm))
    {
        Room.Emit<SimEventKind::NotEnoughMoney>(p.UserId);
        return NoMoney;
    }
    // Money and speed go to zero, while pets, pen and trails stay. The treadmill keeps its level
    // but is at least 1 afterwards.
    farm.Money = farm.Speed = 0.0;
    ++farm.Rebirths;
    farm.Treadmill = std::max(1, farm.Treadmill);
    p.Recount();
    p.Dirty = true;
    Room.Emit<SimEventKind::Reborn>(p.UserId, {.Times = farm.Rebirths});
    return Ok;
}

// On equal income the lower number wins, so the order of the arguments doesn't matter.
int FarmFeature::Poorer(int a, int b)
{
    const double incomeA = Economy::BaseIncome(a), incomeB = Economy::BaseIncome(b);
    return incomeA == incomeB ? std::min(a, b) : incomeA < incomeB ? a : b;
}

}
