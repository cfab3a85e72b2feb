#pragma once

#include <algorithm>

#include "games/gloamforge/logic/stage/items/Tools.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// The next step that the screen tells a player. Its text is found by the name: "gloamforge.hint.punchtree".
enum class CraftHint : uint8_t
{
    None, PunchTree, MakePlanks, MakeTable, PlaceTable, MakeSticks, MakeWoodPickaxe, MineStone, MakeStonePickaxe,
    FindIron, MakeFurnace, PlaceFurnace, SmeltIron, MakeIronPickaxe, MakeTorches, Eat, BackToTable,
};

/// Leads a player to the pickaxe that the stage's crystals need, then to torches.
namespace CraftHints
{

inline constexpr float HungryBelow = 8.0f;
inline constexpr float TableNearby = 24.0f;    ///< Metres; closer, one walks back to a table instead of making another.

template <IItemCounts Pack>
class Steps
{
public:
    Steps(const Pack& pack, bool nearTable, bool nearFurnace, bool tableNearby)
        : _pack(pack), _nearTable(nearTable), _nearFurnace(nearFurnace), _tableNearby(tableNearby)
    {
    }

    CraftHint Next(ToolTier crystalTier, float food) const
    {
        if (food < HungryBelow && HasFood())
            return CraftHint::Eat;
        const ToolTier pickaxe = Tools::Pickaxe(_pack);
        if (pickaxe >= crystalTier)
            return Has(Item::Torch, 2) || !Has(Item::Coal, 1) ? CraftHint::None : Torches();
        switch (pickaxe)
        {
        case ToolTier::Hand: return WoodPickaxe();
        case ToolTier::Wood: return StonePickaxe();
        case ToolTier::Stone: return IronPickaxe();
        default: return CraftHint::None;
        }
    }

private:
    bool Has(Item i, int count) const { return _pack.Count(i) >= count; }

    bool HasFood() const
    {
        for (int i = 1; i < Items::Kinds; ++i)
            if (Items::IsFood(static_cast<Item>(i)) && Has(static_cast<Item>(i), 1))
                return true;
        return false;
    }
    bool HasFuel() const
    {
        return std::any_of(Items::FuelOrder.begin(), Items::FuelOrder.end(), [&](Item i) { return Has(i, 1); });
    }

    CraftHint WoodPickaxe() const
    {
        if (!Has(Item::Stick, 2))
            return Sticks();
        if (!_nearTable && !_tableNearby)
            return Table();
        if (!Has(Item::Planks, 3))
            return Planks();
        return _nearTable ? CraftHint::MakeWoodPickaxe : CraftHint::BackToTable;
    }

    CraftHint StonePickaxe() const
    {
        return Has(Item::Stone, 3) ? AtTable(CraftHint::MakeStonePickaxe) : CraftHint::MineStone;
    }

    CraftHint IronPickaxe() const
    {
        if (Has(Item::IronIngot, 3))
            return AtTable(CraftHint::MakeIronPickaxe);
        if (_pack.Count(Item::IronIngot) + _pack.Count(Item::IronOre) < 3)
            return CraftHint::FindIron;
        if (_nearFurnace)
            return HasFuel() ? CraftHint::SmeltIron : CraftHint::PunchTree;    // wood is the fuel at hand
        if (Has(Item::Furnace, 1))
            return CraftHint::PlaceFurnace;
        if (!Has(Item::Stone, 8))
            return CraftHint::MineStone;
        return _nearTable ? CraftHint::MakeFurnace : Table();
    }

    /// The handle first, then the tool.
    CraftHint AtTable(CraftHint make) const
    {
        if (!Has(Item::Stick, 2))
            return Sticks();
        return _nearTable ? make : Table();
    }

    CraftHint Table() const
    {
        if (_tableNearby)
            return CraftHint::BackToTable;
        if (Has(Item::CraftingTable, 1))
            return CraftHint::PlaceTable;
        return Has(Item::Planks, 4) ? CraftHint::MakeTable : Planks();
    }
    /// Nobody is sent back to the trees for them.
    CraftHint Torches() const
    {
        const CraftHint next = Has(Item::Stick, 1) ? CraftHint::MakeTorches : Sticks();
        return next == CraftHint::PunchTree ? CraftHint::None : next;
    }
    CraftHint Sticks() const { return Has(Item::Planks, 2) ? CraftHint::MakeSticks : Planks(); }
    CraftHint Planks() const { return Has(Item::Log, 1) ? CraftHint::MakePlanks : CraftHint::PunchTree; }

    const Pack& _pack;
    bool _nearTable, _nearFurnace, _tableNearby;
};

CraftHint Next(const IItemCounts auto& pack, bool nearTable, bool nearFurnace, ToolTier crystalTier, float food,
               bool tableNearby)
{
    return Steps(pack, nearTable, nearFurnace, tableNearby).Next(crystalTier, food);
}

}

}
