#include "games/survival/logic/items/Crafting.h"

#include <algorithm>

#include "games/survival/logic/items/ItemRules.h"
#include "games/survival/logic/survivors/ClassPerks.h"

namespace Zuvo::Games::Survival::Logic
{

namespace
{

constexpr auto Recipes = [] {
    using enum ItemId;
    return std::to_array<Recipe>({
        // recipe, cost, bench, what it gives
        {RecipeId::Barricade, {{Wood, 4}}, 1},
        {RecipeId::Lantern, {{Scrap, 2}, {FuelCan, 1}}, 1, Lantern, 1},
        {RecipeId::Trap, {{Scrap, 2}, {Wood, 1}}, 1, Trap, 1},
        {RecipeId::Bandage, {{Cloth, 2}}, 1, Bandage, 1},
        {RecipeId::Bed, {{Wood, 6}, {Cloth, 3}}, 2},
        {RecipeId::Medkit, {{Cloth, 3}, {Scrap, 1}}, 2, Medkit, 1},
        {RecipeId::GoodSack, {{Cloth, 6}, {BunnyPelt, 2}}, 3, GoodSack, 1},
        {RecipeId::GoodAxe, {{Scrap, 6}, {Wood, 4}}, 3, GoodAxe, 1},
        {RecipeId::BigSack, {{Cloth, 10}, {WolfPelt, 2}}, 4, BigSack, 1},
        {RecipeId::StrongAxe, {{Scrap, 15}, {Wood, 6}, {AlphaPelt, 1}}, 4, StrongAxe, 1},
        {RecipeId::Arrows, {{Wood, 2}, {Scrap, 1}}, 1, Arrows, 6},
        {RecipeId::Bow, {{Wood, 5}, {Cloth, 2}}, 2, Bow, 1},
        {RecipeId::Crossbow, {{Scrap, 12}, {Wood, 4}, {WolfPelt, 1}}, 4, Crossbow, 1},
        {RecipeId::OldRod, {{Wood, 3}, {Cloth, 1}}, 1, OldRod, 1},
        {RecipeId::GoodRod, {{Wood, 4}, {Scrap, 4}, {Cloth, 2}}, 3, GoodRod, 1},
        {RecipeId::FarmPlot, {{Wood, 4}}, 2},
        {RecipeId::WateringCan, {{Scrap, 3}}, 2, WateringCan, 1},
    });
}();

constexpr ItemCost Upgrades[] = {
    {{ItemId::Wood, 20}, {ItemId::Scrap, 8}},
    {{ItemId::Wood, 40}, {ItemId::Scrap, 20}, {ItemId::WolfPelt, 2}},
    {{ItemId::Wood, 80}, {ItemId::Scrap, 40}, {ItemId::AlphaPelt, 1}},
};

}

std::span<const Recipe> Crafting::All() { return Recipes; }

const Recipe* Crafting::Get(RecipeId id)
{
    const auto found = std::find_if(Recipes.begin(), Recipes.end(), [&](const Recipe& recipe) { return recipe.Id == id; });
    return found == Recipes.end() ? nullptr : &*found;
}

ItemCost Crafting::CostFor(const Recipe& recipe, ClassKit kit)
{
    ItemCost cost = recipe.Cost;
    if (recipe.Id == RecipeId::Barricade)
        for (ItemStack& stack : cost)
            if (stack.Item == ItemId::Wood)
                stack.Count = std::max(1, stack.Count - ClassPerks::BarricadeWoodSaved(kit));
    return cost;
}

const ItemCost* Crafting::UpgradeCost(int level) { return level >= 2 && level <= MaxBench ? &Upgrades[level - 2] : nullptr; }

CraftResult Crafting::TryCraft(RecipeId id, ClassKit kit, CampStock& stock, Inventory& inventory, int bench)
{
    const Recipe* recipe = Get(id);
    if (!recipe)
        return CraftResult::UnknownRecipe;
    if (bench < recipe->MinBench)
        return CraftResult::BenchTooLow;
    const ItemCost cost = CostFor(*recipe, kit);
    if (!stock.Has(cost))
        return CraftResult::MissingMaterials;

    if (ItemRules::IsSack(recipe->Output))
    {
        const int size = ItemRules::SackSize(recipe->Output);
        if (inventory.BaseSack() >= size)
            return CraftResult::NotNeeded;
        stock.TrySpend(cost);
        inventory.UpgradeSack(size);
        return CraftResult::Ok;
    }
    if (!recipe->PlacesStructure() && inventory.SpaceFor(recipe->Output) < recipe->OutputCount)
        return CraftResult::InventoryFull;
    stock.TrySpend(cost);
    inventory.TryAdd(recipe->Output, recipe->OutputCount);
    return CraftResult::Ok;
}

}
