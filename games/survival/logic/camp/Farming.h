#pragma once

#include <array>

#include "base/Math.h"
#include "games/survival/logic/items/Inventory.h"

namespace Zuvo::Games::Survival::Logic
{

/// Travels and is saved.
enum class CropKind : uint8_t { None, Carrot, Pumpkin };

/// Travels. `Growing`: nothing to do, since it is watered or there is no can.
enum class TendResult : uint8_t { Planted, Watered, Harvested, Growing, NoSeeds, NotBuilt, CannotAct };

struct FarmPlot
{
    int Id = 0;
    bool Built = false;
    CropKind Crop = CropKind::None;
    float Growth = 0;    ///< ripe at 1
    bool Watered = false;
    float Boost = 1;         ///< what the class of whoever watered it adds
    bool Pumpkin = false;    ///< gives a pumpkin on top

    bool Ripe() const { return Crop != CropKind::None && Growth >= 1; }
    bool CanBeWatered() const { return Crop != CropKind::None && !Ripe() && !Watered; }
    /// Anew, with this crop or none.
    void Plant(CropKind crop) { *this = {.Id = Id, .Built = true, .Crop = crop}; }
};

/// The garden beside the camp.
namespace Farming
{

struct CropSpec
{
    ItemId Seed, Produce;
    int Yield;
    float Seconds;    ///< until it is ripe, if nobody waters it
};
inline constexpr CropSpec Crops[] = {
    {ItemId::None, ItemId::None, 0, 0},
    {ItemId::CarrotSeeds, ItemId::Carrot, 2, 160},
    {ItemId::PumpkinSeeds, ItemId::Pumpkin, 1, 300},
};
inline constexpr float WateredFactor = 1.4f;    ///< of growing

inline constexpr int Plots = 6;
inline constexpr float PlotWidth = 1.4f, PlotDepth = 1.6f;    ///< metres
inline constexpr Vec3 PlotSpots[Plots] = {
    {4.6f, 0, -5.6f}, {6.3f, 0, -5.6f}, {8, 0, -5.6f}, {4.6f, 0, -7.4f}, {6.3f, 0, -7.4f}, {8, 0, -7.4f},
};

constexpr const CropSpec& Of(CropKind crop) { return Crops[crop <= CropKind::Pumpkin ? static_cast<size_t>(crop) : 0]; }
constexpr ItemId SeedOf(CropKind crop) { return Of(crop).Seed; }
constexpr ItemId ProduceOf(CropKind crop) { return Of(crop).Produce; }
constexpr int Yield(CropKind crop) { return Of(crop).Yield; }
constexpr float GrowthPerSecond(CropKind crop, bool watered, float classFactor)
{
    if (Of(crop).Seconds <= 0)
        return 0.0f;
    return (watered ? WateredFactor * std::max(1.0f, classFactor) : 1.0f) / Of(crop).Seconds;
}

/// What a survivor would plant: carrots first.
inline CropKind SeedIn(const Inventory& inventory)
{
    for (CropKind crop : {CropKind::Carrot, CropKind::Pumpkin})
        if (inventory.Count(SeedOf(crop)) > 0)
            return crop;
    return CropKind::None;
}

constexpr std::array<FarmPlot, Plots> NewPlots()
{
    std::array<FarmPlot, Plots> plots;
    for (int i = 0; i < Plots; ++i)
        plots[i].Id = i;
    return plots;
}

}

}
