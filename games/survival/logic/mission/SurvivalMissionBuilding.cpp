// What the camp's store pays for: crafted, traded and built.

#include <algorithm>

#include "games/survival/logic/items/ItemRules.h"
#include "games/survival/logic/mission/SurvivalMission.h"

namespace Zuvo::Games::Survival::Logic
{

using Kind = MissionEventKind;

CraftResult SurvivalMission::Craft(Survivor& s, RecipeId recipe)
{
    if (!s.Vitals.CanAct())
        return CraftResult::NotAtWorkbench;
    // What stands in the camp is built there: here it would only cost.
    if (const Recipe* known = Crafting::Get(recipe); known && known->PlacesStructure())
        return CraftResult::UnknownRecipe;
    return Crafting::TryCraft(recipe, s.Kit, Stock, s.Inventory, BenchLevel);
}

ActionResult SurvivalMission::UpgradeBench(Survivor& s)
{
    if (!s.Vitals.CanAct())
        return ActionResult::NotAllowed;
    const ItemCost* cost = Crafting::UpgradeCost(BenchLevel + 1);
    if (!cost)
        return ActionResult::AlreadyDone;
    if (!Stock.TrySpend(*cost))
        return ActionResult::MissingMaterials;
    Events.Raise({.Kind = Kind::BenchUpgraded, .SurvivorId = s.Id, .Level = ++BenchLevel});
    return ActionResult::Ok;
}

ActionResult SurvivalMission::Trade(Survivor& s, int offerId, const Vec3& feet)
{
    const TradeOffer* offer = Peddler::Get(offerId);
    if (!s.Vitals.CanAct() || !PeddlerHere() || !offer)
        return ActionResult::NotAllowed;
    const bool sack = ItemRules::IsSack(offer->Output);
    if (sack && s.Inventory.BaseSack() >= ItemRules::SackSize(offer->Output))
        return ActionResult::AlreadyDone;
    if (!Stock.TrySpend(Peddler::CostFor(*offer, s.Kit)))
        return ActionResult::MissingMaterials;

    ++Trades;
    if (offer->ToStore)
        Stock.Add(offer->Output, offer->Count);
    else if (sack)
        s.Inventory.UpgradeSack(ItemRules::SackSize(offer->Output));
    else
        Give(s, {offer->Output, offer->Count}, feet);
    Events.Raise({.Kind = Kind::Traded, .SurvivorId = s.Id, .Offer = offerId});
    return ActionResult::Ok;
}

// Barricades and traps

BarricadeSocket* SurvivalMission::SocketById(int id)
{
    const auto found = std::find_if(Sockets.begin(), Sockets.end(), [&](const BarricadeSocket& it) { return it.Id == id; });
    return found == Sockets.end() ? nullptr : &*found;
}

CraftResult SurvivalMission::BuildBarricade(Survivor& s, int socketId)
{
    if (!s.Vitals.CanAct())
        return CraftResult::NotAtWorkbench;
    BarricadeSocket* socket = SocketById(socketId);
    if (!socket || socket->Built)
        return CraftResult::NoFreeSocket;
    if (!Stock.TrySpend(Crafting::CostFor(*Crafting::Get(RecipeId::Barricade), s.Kit)))
        return CraftResult::MissingMaterials;
    socket->Built = true;
    socket->Health = Config.BarricadeHealth;
    CountDeed(s, Deed::BarricadesBuilt, 1);
    Events.Raise({.Kind = Kind::BarricadeBuilt, .SurvivorId = s.Id, .Socket = socketId});
    return CraftResult::Ok;
}

ActionResult SurvivalMission::RepairBarricade(Survivor& s, int socketId)
{
    constexpr ItemStack Log{ItemId::Wood, 1};
    BarricadeSocket* socket = SocketById(socketId);
    if (!s.Vitals.CanAct() || !socket || !socket->Built)
        return ActionResult::NotAllowed;
    if (socket->Health >= Config.BarricadeHealth)
        return ActionResult::AlreadyDone;
    if (!Stock.TrySpend({&Log, 1}))
        return ActionResult::MissingMaterials;
    socket->Health = std::min(Config.BarricadeHealth, socket->Health + ClassPerks::RepairFactor(s.Kit) * BarricadeRepair);
    return ActionResult::Ok;
}

void SurvivalMission::DamageBarricade(int socketId, float amount)
{
    BarricadeSocket* socket = SocketById(socketId);
    if (!socket || !socket->Built || !(amount > 0))
        return;
    socket->Health -= amount;
    if (socket->Health > 0)
        return;
    socket->Built = false;
    socket->Health = 0;
    Events.Raise({.Kind = Kind::BarricadeDestroyed, .Socket = socketId});
}

ActionResult SurvivalMission::PlaceTrap(Survivor& s, const Vec3& position)
{
    if (!s.Vitals.CanAct())
        return ActionResult::NotAllowed;
    if (!s.Inventory.TryRemove(ItemId::Trap, 1))
        return ActionResult::MissingItem;
    Traps.push_back({.Id = _nextTrapId++, .Position = position, .DamageFactor = ClassPerks::TrapDamageFactor(s.Kit)});
    CountDeed(s, Deed::TrapsSet, 1);
    return ActionResult::Ok;
}

// Beds

CraftResult SurvivalMission::BuildBed(Survivor& s, int bed)
{
    const Recipe& recipe = *Crafting::Get(RecipeId::Bed);
    if (!s.Vitals.CanAct())
        return CraftResult::NotAtWorkbench;
    if (bed < 0 || bed >= static_cast<int>(ScoutPlan::BedSpots.size()) || (BedMask >> bed & 1))
        return CraftResult::NoFreeSocket;
    if (BenchLevel < recipe.MinBench)
        return CraftResult::BenchTooLow;
    if (!Stock.TrySpend(Crafting::CostFor(recipe, s.Kit)))
        return CraftResult::MissingMaterials;
    BedMask |= 1 << bed;
    Events.Raise({.Kind = Kind::BedBuilt, .SurvivorId = s.Id, .Bed = bed});
    for (Scout& scout : Scouts)
        if (scout.State == ScoutState::WaitingForBed)
            PutToBed(scout, 0);
    return CraftResult::Ok;
}

}
