#include "games/survival/logic/camp/Fishing.h"

#include <algorithm>

namespace Zuvo::Games::Survival::Logic
{

namespace
{

using enum ItemId;

constexpr Fishing::Entry LakeCatch[] = {
    {RawFish, 1, 48}, {BigFish, 1, 28}, {Bolts, 1, 5}, {Tire, 1, 4}, {OldPhone, 1, 3}, {Bandage, 1, 5}, {Arrows, 4, 7},
};
constexpr Fishing::Entry PondCatch[] = {
    {RawFish, 1, 64}, {BigFish, 1, 12}, {Bolts, 1, 6}, {SheetMetal, 1, 4}, {Tire, 1, 3}, {Bandage, 1, 5}, {Arrows, 3, 6},
};
constexpr Fishing::Entry IceCatch[] = {
    {RawFish, 1, 40}, {BigFish, 1, 40}, {Coal, 1, 8}, {Bolts, 1, 5}, {Bandage, 1, 4}, {Arrows, 4, 3},
};

/// A good rod holds big fish.
float Weight(const Fishing::Entry& entry, RodGrade rod)
{
    return entry.Item == BigFish && rod == RodGrade::Good ? entry.Weight * 1.8f : entry.Weight;
}

}

std::span<const Fishing::Entry> Fishing::TableOf(PondKind pond)
{
    if (pond == PondKind::Lake)
        return LakeCatch;
    return pond == PondKind::Ice ? std::span<const Entry>(IceCatch) : PondCatch;
}

RodGrade Fishing::RodOn(const Inventory& inventory)
{
    return inventory.Count(GoodRod) > 0 ? RodGrade::Good : inventory.Count(OldRod) > 0 ? RodGrade::Old : RodGrade::None;
}

float Fishing::BiteWait(SimRandom& rng, PondKind pond, RodGrade rod, float classFactor)
{
    float wait = rng.Range(WaitMin, WaitMax);
    if (rod == RodGrade::Good)
        wait *= 0.75f;
    if (pond != PondKind::Pond)
        wait *= 0.9f;
    return wait * std::max(0.2f, classFactor);
}

float Fishing::WindowFor(int missed, float classFactor)
{
    return std::max(0.5f, classFactor) * (Window + WindowPerMiss * static_cast<float>(std::clamp(missed, 0, 3)));
}

ItemStack Fishing::Catch(SimRandom& rng, PondKind pond, RodGrade rod)
{
    const std::span<const Entry> table = TableOf(pond);
    float total = 0.0f;
    for (const Entry& entry : table)
        total += Weight(entry, rod);
    float left = rng.NextFloat() * total;
    for (const Entry& entry : table)
    {
        if (Weight(entry, rod) > left)
            return {entry.Item, entry.Count};
        left -= Weight(entry, rod);
    }
    return {table.back().Item, table.back().Count};
}

}
