// The garden, the waters, and what survivors eat.

#include <algorithm>

#include "games/survival/logic/items/ItemRules.h"
#include "games/survival/logic/mission/SurvivalMission.h"

namespace Zuvo::Games::Survival::Logic
{

using Kind = MissionEventKind;

// Garden

CraftResult SurvivalMission::BuildPlot(Survivor& s, int plot)
{
    const Recipe& recipe = *Crafting::Get(RecipeId::FarmPlot);
    if (!s.Vitals.CanAct())
        return CraftResult::NotAtWorkbench;
    if (plot < 0 || plot >= Farming::Plots || Plots[plot].Built)
        return CraftResult::NoFreeSocket;
    if (BenchLevel < recipe.MinBench)
        return CraftResult::BenchTooLow;
    if (!Stock.TrySpend(Crafting::CostFor(recipe, s.Kit)))
        return CraftResult::MissingMaterials;
    Plots[plot].Built = true;
    ++PlotsVersion;
    Events.Raise({.Kind = Kind::PlotBuilt, .SurvivorId = s.Id, .Plot = plot});
    return CraftResult::Ok;
}

TendResult SurvivalMission::Tend(Survivor& s, int plotId, const Vec3& feet, ItemStack& harvest)
{
    harvest = {};
    if (!s.Vitals.CanAct())
        return TendResult::CannotAct;
    if (plotId < 0 || plotId >= Farming::Plots || !Plots[plotId].Built)
        return TendResult::NotBuilt;
    FarmPlot& plot = Plots[plotId];

    if (plot.Ripe())
    {
        const int extra = Random.Chance(ClassPerks::ExtraCropChance(s.Kit)) ? 1 : 0;
        harvest = {Farming::ProduceOf(plot.Crop), Farming::Yield(plot.Crop) + extra};
        Give(s, harvest, feet);
        if (plot.Pumpkin)
            Give(s, {ItemId::Pumpkin, 1}, feet);
        ++CropsHarvested;
        CountDeed(s, Deed::CropsHarvested, 1);
        plot.Plant(CropKind::None);
        ++PlotsVersion;
        return TendResult::Harvested;
    }
    if (plot.Crop != CropKind::None)
    {
        if (plot.Watered || s.Inventory.Count(ItemId::WateringCan) < 1)
            return TendResult::Growing;
        plot.Watered = true;
        plot.Boost = ClassPerks::WateredGrowthFactor(s.Kit);
        plot.Pumpkin = ClassPerks::WateredPumpkin(s.Kit);
        ++PlotsWatered;
        CountDeed(s, Deed::PlotsWatered, 1);
        ++PlotsVersion;
        return TendResult::Watered;
    }
    const CropKind crop = Farming::SeedIn(s.Inventory);
    if (!s.Inventory.TryRemove(Farming::SeedOf(crop), 1))
        return TendResult::NoSeeds;
    plot.Plant(crop);
    ++PlotsVersion;
    return TendResult::Planted;
}

// Waters

FishOutcome SurvivalMission::Fish(Survivor& s, int pondId, float edge, float lag, const Vec3& feet, ItemStack& caught)
{
    caught = {};
    if (!s.Vitals.CanAct())
        return FishOutcome::NotHere;
    const RodGrade rod = Fishing::RodOn(s.Inventory);
    if (rod == RodGrade::None)
        return FishOutcome::NoRod;
    const PondSpec* pond = PondById(pondId);
    if (!pond || !(edge >= -Fishing::WadeReach && edge <= Fishing::CastReach))
        return FishOutcome::NotHere;

    const double now = Clock.Elapsed;
    if (!s.Line || s.Line->Pond != pondId)
    {
        FishingLine line{.Pond = pondId, .Kind = pond->Kind};
        line.WaitFactor = ClassPerks::BiteWaitFactor(s.Kit);
        line.WindowFactor = ClassPerks::BiteWindowFactor(s.Kit);
        line.BiteAt = now + Fishing::BiteWait(Random, line.Kind, rod, line.WaitFactor);
        s.Line = line;
        return FishOutcome::Cast;
    }

    FishingLine& line = *s.Line;
    const bool inTime = line.Biting && now <= line.WindowEnd + std::clamp(lag, 0.0f, Fishing::MaxLagAllowance);
    line.Biting = false;
    if (!inTime)
    {
        line.BiteAt = now + Fishing::BiteWait(Random, line.Kind, rod, line.WaitFactor) + Fishing::ScarePenalty;
        return FishOutcome::TooEarly;
    }

    caught = Fishing::Catch(Random, line.Kind, rod);
    if (ItemRules::IsRawFish(caught.Item))
    {
        caught.Count += Random.Chance(ClassPerks::SecondFishChance(s.Kit));
        FishCaught += caught.Count;
        CountDeed(s, Deed::FishCaught, caught.Count);
    }
    if (caught.Item == ItemId::BigFish)
    {
        BigFishCaught += caught.Count;
        CountDeed(s, Deed::BigFishCaught, caught.Count);
    }
    Give(s, caught, feet);
    line.Missed = 0;
    line.BiteAt = now + Fishing::BiteWait(Random, line.Kind, rod, line.WaitFactor);
    Events.Raise({.Kind = Kind::FishCaught, .SurvivorId = s.Id, .Count = caught.Count, .Item = caught.Item});
    return FishOutcome::Caught;
}

// Meals

ActionResult SurvivalMission::Eat(Survivor& s, ItemId item)
{
    if (s.Vitals.State != LifeState::Alive || !ItemRules::IsFood(item))
        return ActionResult::NotAllowed;
    constexpr float Crumb = 1;    // less than anybody sees is missing
    if (s.Vitals.Hunger > Config.MaxHunger - Crumb)
        return ActionResult::AlreadyDone;
    if (!s.Inventory.TryRemove(item, 1))
        return ActionResult::MissingItem;
    s.Vitals.Eat(ItemRules::HungerValue(item));
    return ActionResult::Ok;
}

}
