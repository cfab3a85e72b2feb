#pragma once

#include <span>

#include "games/survival/logic/items/CampStock.h"
#include "games/survival/logic/items/Inventory.h"
#include "games/survival/logic/survivors/Classes.h"

namespace Zuvo::Games::Survival::Logic
{

/// Travels.
enum class RecipeId : uint8_t
{
    None, Barricade, Lantern, Trap, Bandage, Bed, Medkit, GoodSack, GoodAxe, BigSack, StrongAxe, Arrows, Bow, Crossbow, OldRod,
    GoodRod, FarmPlot, WateringCan,
};

/// Travels.
enum class CraftResult : uint8_t
{
    Ok, UnknownRecipe, MissingMaterials, InventoryFull, NoFreeSocket, NotAtWorkbench, BenchTooLow, NotNeeded,
};

struct Recipe
{
    RecipeId Id;
    ItemCost Cost;    ///< out of the camp's store
    int MinBench;     ///< the lowest level of the workbench that can do it
    ItemId Output = ItemId::None;
    int OutputCount = 0;

    /// Built in the camp instead of handed over.
    constexpr bool PlacesStructure() const { return Output == ItemId::None; }
};

/// The workbench: what it makes, and what its levels cost.
namespace Crafting
{

inline constexpr int MaxBench = 4;

/// In the order in which the bench shows them.
std::span<const Recipe> All();
const Recipe* Get(RecipeId id);
/// What a survivor of that class pays.
ItemCost CostFor(const Recipe& recipe, ClassKit kit);
/// What raises the bench to a level; null where there is no such step.
const ItemCost* UpgradeCost(int level);

CraftResult TryCraft(RecipeId id, ClassKit kit, CampStock& stock, Inventory& inventory, int bench);

}

}
