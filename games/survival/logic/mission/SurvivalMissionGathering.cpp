// What lies and grows in the forest: felled, picked, opened, taken and put down.

#include <algorithm>

#include "games/survival/logic/items/ItemRules.h"
#include "games/survival/logic/mission/SurvivalMission.h"

namespace Zuvo::Games::Survival::Logic
{

using enum ActionResult;
using Kind = MissionEventKind;

ActionResult SurvivalMission::Harvest(Survivor& s, int nodeId)
{
    if (!s.Vitals.CanAct())
        return NotAllowed;
    ResourceNode* node = Resources.Get(nodeId);
    if (!node || !node->Active || node->Remaining < 1)
        return Empty;
    if (BeyondWall(node->Spec.Position))
        return NotAllowed;
    if (node->Spec.Kind == NodeKind::Chest)
        return OpenChest(s, *node);
    if (node->Spec.Kind == NodeKind::Tree)
        return FellTree(s, *node);

    const bool single = node->Loot == ItemId::FuelCan || ItemRules::IsRadioPart(node->Loot);
    const int all = single ? 1 : ResourceField::YieldPerHarvest(node->Spec.Kind);
    const int taken = std::min(all, s.Inventory.SpaceFor(node->Loot));
    if (taken < 1)
        return InventoryFull;
    s.Inventory.TryAdd(node->Loot, taken);
    Ground.Scatter(node->Spec.Position, node->Loot, all - taken, Random);
    node->Active = --node->Remaining > 0;
    Events.Raise({.Kind = Kind::Harvested, .SurvivorId = s.Id, .Item = node->Loot, .Node = nodeId});
    return Ok;
}

ActionResult SurvivalMission::OpenChest(Survivor& s, ResourceNode& node)
{
    Ground.Spill(node.Spec.Position, node.Spec.Yaw, node.Contents, Random);
    if (Random.Chance(ClassPerks::ExtraChestChance(s.Kit)))
    {
        const ItemStack extra = Loot::One(node.Tier, Random, node.Contents);
        Ground.Spill(node.Spec.Position, node.Spec.Yaw, {&extra, 1}, Random);
    }
    node.Remaining = 0;
    node.Active = false;
    ++ChestsOpened;
    CountDeed(s, Deed::ChestsOpened, 1);
    Events.Raise({.Kind = Kind::ChestOpened, .SurvivorId = s.Id, .Node = node.Spec.Id, .Tier = node.Tier});
    if (node.Tier == ChestTier::Shrine)
        AwardGems(ShrineChestGems, GemReason::Shrine);
    return Ok;
}

/// Logs always fall on the ground. A strong axe needs one blow.
ActionResult SurvivalMission::FellTree(Survivor& s, ResourceNode& node)
{
    const int chops = s.Inventory.AxeGrade() > 1 ? node.Remaining : 1;
    int logs = ResourceField::YieldPerHarvest(NodeKind::Tree) * chops;
    node.Remaining -= chops;
    node.Active = node.Remaining > 0;
    if (!node.Active)
    {
        const float roll = Random.NextFloat();
        logs += ClassPerks::BonusLogs(s.Kit, roll, Random.NextFloat());
        CountDeed(s, Deed::TreesFelled, 1);
    }
    Ground.Scatter(node.Spec.Position, ItemId::Wood, logs, Random);
    TreesChopped += chops;
    Events.Raise({.Kind = Kind::Harvested, .SurvivorId = s.Id, .Item = node.Loot, .Node = node.Spec.Id});
    return Ok;
}

ActionResult SurvivalMission::PickUp(Survivor& s, int groundId)
{
    if (!s.Vitals.CanAct())
        return NotAllowed;
    const GroundItem* found = Ground.Get(groundId);
    if (!found)
        return Empty;
    const GroundItem item = *found;
    if (BeyondWall(item.Position))
        return NotAllowed;

    if (ItemRules::IsKeepsake(item.Item))
    {
        const int scout = ItemRules::KeepsakeScout(item.Item);
        Ground.Remove(groundId);
        CluesFound |= 1 << scout;
        Events.Raise({.Kind = Kind::ClueFound, .SurvivorId = s.Id, .Scout = scout});
    }
    else if (ItemRules::IsSack(item.Item))
    {
        const ActionResult result = PickUpSack(s, item);
        if (result != Ok)
            return result;
    }
    else
    {
        if (!s.Inventory.TryAdd(item.Item, 1))
            return InventoryFull;
        Ground.Remove(groundId);
        if (item.Item == ItemId::Wood)
        {
            ++LogsPickedUp;
            CountDeed(s, Deed::LogsPickedUp, 1);
        }
    }
    ++PickedUp;
    Events.Raise({.Kind = Kind::PickedUp, .SurvivorId = s.Id, .Item = item.Item, .Ground = groundId});
    return Ok;
}

/// Put on at once; the old one stays behind for somebody else.
ActionResult SurvivalMission::PickUpSack(Survivor& s, const GroundItem& sack)
{
    const int before = s.Inventory.BaseSack(), size = ItemRules::SackSize(sack.Item);
    if (before >= size)
        return AlreadyDone;
    s.Inventory.UpgradeSack(size);
    Ground.Remove(sack.Id);
    if (before > Inventory::StartSack)
        Ground.Add(before < ItemRules::SackSize(ItemId::BigSack) ? ItemId::GoodSack : ItemId::BigSack, sack.Position, true);
    Events.Raise({.Kind = Kind::BagGrew, .SurvivorId = s.Id, .Count = s.Inventory.SackCapacity});
    return Ok;
}

ActionResult SurvivalMission::Drop(Survivor& s, ItemId item, const Vec3& position)
{
    if (item == ItemId::None || s.Vitals.State != LifeState::Alive)
        return NotAllowed;
    if (!s.Inventory.TryRemove(item, 1))
        return MissingItem;
    const GroundItem dropped = Ground.Add(item, position, true);
    ++Dropped;
    Events.Raise({.Kind = Kind::Dropped, .SurvivorId = s.Id, .Item = item, .Ground = dropped.Id});
    return Ok;
}

void SurvivalMission::Give(Survivor& s, const ItemStack& stack, const Vec3& feet)
{
    if (stack.IsEmpty())
        return;
    const int fits = std::min(stack.Count, s.Inventory.SpaceFor(stack.Item));
    s.Inventory.TryAdd(stack.Item, fits);
    for (int i = fits; i < stack.Count; ++i)
        Ground.Add(stack.Item, feet, true);
}

// What lies there from the start

bool SurvivalMission::StillLying(size_t spot) const
{
    const GroundItem* item = _spotIds[spot] != 0 ? Ground.Get(_spotIds[spot]) : nullptr;
    return item && item->Item == _groundSpots[spot].Item && DistanceXZ(item->Position, _groundSpots[spot].Position) < 0.01f;
}

/// Logs always, the rest only with `all`, unless `skip` names the spot. Later than the start only where the place is free.
void SurvivalMission::LitterGround(bool all, std::span<const int> skip, bool start)
{
    for (size_t i = 0; i < _groundSpots.size(); ++i)
    {
        const GroundSpot& spot = _groundSpots[i];
        const bool skipped = std::find(skip.begin(), skip.end(), static_cast<int>(i)) != skip.end();
        if ((spot.Item != ItemId::Wood && (!all || skipped)) || StillLying(i) || (!start && Ground.Nearest(spot.Position, 1)))
            continue;
        _spotIds[i] = Ground.Add(spot.Item, spot.Position, false).Id;
    }
}

void SurvivalMission::LayKeepsakes()
{
    for (const ScoutDen& den : Dens)
        if (!(CluesFound >> den.Scout & 1) && !Scouts[den.Scout].AtCamp())
            Ground.Add(den.KeepsakeItem, den.Keepsake, false);
}

}
