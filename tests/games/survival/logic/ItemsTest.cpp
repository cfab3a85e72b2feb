#include <gtest/gtest.h>

#include <map>
#include <set>

#include "games/survival/logic/forest/Polar.h"
#include "games/survival/logic/items/Crafting.h"
#include "games/survival/logic/items/GroundField.h"
#include "games/survival/logic/items/ItemRules.h"
#include "games/survival/logic/items/Loot.h"
#include "games/survival/logic/items/Peddler.h"
#include "games/survival/logic/items/Ranged.h"
#include "platform/logic/Flat.h"

using namespace Zuvo;
using namespace Zuvo::Games::Survival::Logic;
using enum ItemId;

TEST(Inventory, BeltTopsUpFirstAndEmptiesFromTheEnd)
{
    Inventory inventory;
    ASSERT_TRUE(inventory.TryAdd(Bandage, 4));
    ASSERT_TRUE(inventory.TryAdd(Bandage, 2));
    EXPECT_EQ(inventory.Belt()[0], (ItemStack{Bandage, 3}));
    EXPECT_EQ(inventory.Belt()[1], (ItemStack{Bandage, 3}));
    ASSERT_TRUE(inventory.TryAdd(Lantern, 1));
    ASSERT_TRUE(inventory.TryAdd(Arrows, 20));
    EXPECT_EQ(inventory.SpaceFor(Trap), 0);
    EXPECT_FALSE(inventory.TryAdd(Trap, 1));
    ASSERT_TRUE(inventory.TryRemove(Bandage, 4));
    EXPECT_EQ(inventory.Belt()[0], (ItemStack{Bandage, 2}));
    EXPECT_EQ(inventory.Belt()[1], ItemStack{});
    EXPECT_FALSE(inventory.TryRemove(Bandage, 3));
    EXPECT_EQ(inventory.Count(Bandage), 2);
}

TEST(Inventory, SackCountsItemsAndGrows)
{
    Inventory inventory(5, 2);
    EXPECT_TRUE(inventory.TryAdd(Wood, 4));
    EXPECT_TRUE(inventory.TryAdd(Cloth, 2));
    EXPECT_FALSE(inventory.TryAdd(Wood, 2));
    EXPECT_TRUE(inventory.TryAdd(Wood, 1));
    EXPECT_EQ(inventory.Sack().size(), 2u);
    for (ItemId nothing : {None, GoodSack, BigSack, static_cast<ItemId>(200)})
        EXPECT_EQ(inventory.SpaceFor(nothing), 0);
    EXPECT_TRUE(inventory.UpgradeSack(15));
    EXPECT_EQ(inventory.SackCapacity, 17);
    EXPECT_FALSE(inventory.UpgradeSack(15));
    EXPECT_TRUE(inventory.UpgradeSack(25));
    EXPECT_EQ(Inventory(5, 4).BaseSack(), 5);
    EXPECT_THROW(Inventory(25, 3), std::out_of_range);

    // Put back where it stood; what can't stand there is dropped.
    ASSERT_TRUE(inventory.TryAdd(GoodAxe, 1));
    Inventory other;
    other.Restore(inventory.Snapshot(), 6);
    EXPECT_EQ(other.Snapshot(), (std::vector<ItemStack>{{GoodAxe, 1}, {}, {}, {}, {Wood, 5}, {Cloth, 1}}));
    const ItemStack wrong[] = {{Crossbow, 3}, {Wood, 1}, {}, {}, {Crossbow, 1}, {Coal, 9}};
    other.Restore(wrong, 0);
    EXPECT_EQ(other.Snapshot(), (std::vector<ItemStack>{{Crossbow, 1}, {}, {}, {}, {Coal, 5}}));
}

TEST(CampStock, SpendsAllOrNothing)
{
    CampStock stock;
    stock.Add(Wood, 5);
    EXPECT_FALSE(stock.TrySpend(ItemCost{{Wood, 5}, {Scrap, 1}}));
    EXPECT_EQ(stock.Get(Wood), 5);
    EXPECT_TRUE(stock.TrySpend(ItemCost{{Wood, 5}}));
    EXPECT_TRUE(stock.Has({}));
    try
    {
        stock.Add(Lantern, 1);
        FAIL();
    }
    catch (const std::invalid_argument& e)
    {
        EXPECT_STREQ(e.what(), "Lantern cannot be stored at camp");
    }
    stock.Restore({{Lantern, 3}, {Wood, 0}, {Coal, 4}});
    EXPECT_EQ(stock.Snapshot(), (ItemCounts{{Coal, 4}}));
}

TEST(GroundField, LogsRotFirstAndIdsComeAround)
{
    GroundField ground;
    ground.Add(Coal, Zero, false);
    const int log = ground.Add(Wood, Zero, false).Id;
    for (int i = 2; i < GroundField::MaxItems; ++i)
        ground.Add(Scrap, {0, 0, static_cast<float>(i)}, false);
    ground.Add(Cloth, Zero, false);
    EXPECT_EQ(ground.Count(), GroundField::MaxItems);
    EXPECT_EQ(ground.Get(log), nullptr);
    EXPECT_NE(ground.Get(1), nullptr);
    ground.Add(Cloth, Zero, false);
    EXPECT_EQ(ground.Get(1), nullptr);    // no log left: the oldest

    ground.Add(Food, Zero, false);
    for (int id = 0; id <= GroundField::MaxId; ++id)
        ground.Remove(ground.Add(Bolts, {9, 0, 0}, false).Id);
    std::set<int> ids;
    for (const GroundItem& item : ground.All())
        EXPECT_TRUE(ids.insert(item.Id).second && item.Id >= 1 && item.Id <= GroundField::MaxId);
    const int version = ground.Version;
    EXPECT_FALSE(ground.Remove(29999));
    EXPECT_EQ(ground.Version, version);
    EXPECT_EQ(ground.Nearest({0, 5, 0}, 0)->Item, Food);    // of three at one spot the last
    EXPECT_EQ(ground.Nearest({0, 0, 0.5f}, 0.4f), nullptr);
}

TEST(GroundField, ChestsSpillBeforeThem)
{
    GroundField ground;
    SimRandom rng(5);
    const ItemStack loot[] = {{Coal, 2}, {Bandage, 1}};
    ground.Spill({10, 0, 10}, 90, loot, rng);
    ASSERT_EQ(ground.Count(), 3);
    const float headings[] = {20, 90, 160};
    for (int i = 0; i < 3; ++i)
    {
        const Vec3 way = ground.All()[i].Position - Vec3(10, 0, 10);
        EXPECT_NEAR(HeadingOf(way), headings[i], 0.08f * RadToDeg + 0.1f);
        EXPECT_GE(glm::length(way), GroundField::SpillMin - 0.001f);
        EXPECT_LE(glm::length(way), GroundField::SpillMax);
    }
}

TEST(Loot, IsNeverTheSameToolTwice)
{
    SimRandom rng(1);
    std::vector<ItemStack> contents;
    std::map<ItemId, int> found;
    for (int i = 0; i < 3000; ++i)
    {
        Loot::Roll(ChestTier::Iron, rng, contents);
        int pieces = 0;
        for (const ItemStack& stack : contents)
        {
            ASSERT_FALSE(stack.IsEmpty());
            EXPECT_TRUE(stack.Count == 1 || !Loot::Unique(stack.Item));
            pieces += stack.Count;
            found[stack.Item] += 1;
        }
        EXPECT_GE(pieces, 3);
    }
    // Weights 20 and 5 of 147, three draws each
    EXPECT_NEAR(found[Coal] / 3000.0, 1 - std::pow(127 / 147.0, 3), 0.03);
    EXPECT_NEAR(found[WateringCan] / 3000.0, 1 - std::pow(142 / 147.0, 3), 0.02);
    EXPECT_GT(found[Bolts], found[OldFridge]);
    const ItemStack axe{GoodAxe, 1};
    for (int i = 0; i < 300; ++i)
        EXPECT_NE(Loot::One(ChestTier::Wooden, rng, {&axe, 1}).Item, GoodAxe);
}

TEST(Crafting, AsksForBenchMaterialsAndRoom)
{
    CampStock stock;
    for (const auto& [item, count] : ItemCounts{{Wood, 40}, {Scrap, 40}, {Cloth, 40}, {BunnyPelt, 9}, {WolfPelt, 9}})
        stock.Add(item, count);
    const ClassKit scavenger(ClassId::Scavenger, 1);
    Inventory inventory(5, 2);
    const struct
    {
        RecipeId Recipe;
        int Bench;
        CraftResult Result;
    } steps[] = {
        {RecipeId::None, 4, CraftResult::UnknownRecipe},
        {static_cast<RecipeId>(18), 4, CraftResult::UnknownRecipe},
        {RecipeId::GoodRod, 2, CraftResult::BenchTooLow},
        {RecipeId::StrongAxe, 4, CraftResult::MissingMaterials},
        {RecipeId::GoodSack, 3, CraftResult::Ok},
        {RecipeId::GoodSack, 3, CraftResult::NotNeeded},
        {RecipeId::BigSack, 4, CraftResult::Ok},
        {RecipeId::Arrows, 1, CraftResult::Ok},
        {RecipeId::Bow, 2, CraftResult::Ok},
        {RecipeId::OldRod, 1, CraftResult::Ok},
        {RecipeId::GoodRod, 3, CraftResult::Ok},
        {RecipeId::Trap, 1, CraftResult::InventoryFull},
    };
    for (const auto& [recipe, bench, result] : steps)
        EXPECT_EQ(Crafting::TryCraft(recipe, scavenger, stock, inventory, bench), result) << static_cast<int>(recipe);
    EXPECT_EQ(inventory.SackCapacity, 27);
    EXPECT_EQ(inventory.Count(Arrows), 6);
    EXPECT_EQ(stock.Get(Cloth), 40 - 6 - 10 - 2 - 1 - 2);

    const Recipe& barricade = *Crafting::Get(RecipeId::Barricade);
    EXPECT_EQ(Crafting::CostFor(barricade, scavenger).begin()->Count, 4);
    EXPECT_EQ(Crafting::CostFor(barricade, {ClassId::Builder, 1}).begin()->Count, 3);
    EXPECT_EQ(Crafting::UpgradeCost(1), nullptr);
    EXPECT_EQ(Crafting::UpgradeCost(5), nullptr);
    EXPECT_EQ(Crafting::All().size(), 17u);
}

TEST(Ranged, FindsWhatOneAimsAt)
{
    const Vec3 at19 = Polar::Heading(19) * 10.0f, at21 = Polar::Heading(21) * 10.0f;
    const struct
    {
        float X, Z;
        bool Hits;
        float Score;
    } targets[] = {
        {0, 28, true, 28},        {0, 28.1f, false, 0},           {0, -1, false, 0},          {1, 0, true, 1},
        {0, -0.04f, true, 0.04f}, {at19.x, at19.z, true, 13.27f}, {at21.x, at21.z, false, 0}, {0, 0, true, 0},
    };
    for (const auto& [x, z, hits, score] : targets)
    {
        const Ranged::Aim aim = Ranged::InCone(Ranged::Bow, x, z, 0);
        EXPECT_EQ(aim.Hits, hits) << x << ' ' << z;
        EXPECT_NEAR(aim.Score, hits ? score : std::numeric_limits<float>::max(), 0.01f);
    }

    Inventory inventory;
    inventory.TryAdd(Crossbow, 1);
    EXPECT_EQ(Ranged::CanShoot(inventory, Bow), ShotResult::NoWeapon);
    EXPECT_EQ(Ranged::CanShoot(inventory, Crossbow), ShotResult::NoArrows);
    inventory.TryAdd(Arrows, 2);
    EXPECT_EQ(Ranged::Loose(inventory, Crossbow, 0.5f, 1), ShotResult::Ok);
    EXPECT_EQ(inventory.Count(Arrows), 2);
    EXPECT_EQ(Ranged::Loose(inventory, Crossbow, 0.0f, 0), ShotResult::Ok);
    EXPECT_EQ(inventory.Count(Arrows), 1);
    EXPECT_FLOAT_EQ(Ranged::Damage(Ranged::Crossbow, 0), 6);
}

TEST(Peddler, ComesOnEvenDays)
{
    EXPECT_EQ(Peddler::Get(0), nullptr);
    EXPECT_EQ(Peddler::Get(17), nullptr);
    EXPECT_EQ(Peddler::Get(12)->Count, 12);
    for (int cycle = 0; cycle < 5; ++cycle)
        for (DayPhase phase : {DayPhase::Briefing, DayPhase::Day, DayPhase::Dusk, DayPhase::Night, DayPhase::Dawn})
            EXPECT_EQ(Peddler::IsHere({cycle, phase}), phase == DayPhase::Day && (cycle == 2 || cycle == 4));
}
