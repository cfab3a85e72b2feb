#include "games/quillnap/logic/economy/Economy.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "games/quillnap/logic/economy/BoostRules.h"
#include "games/quillnap/logic/economy/MountRules.h"
#include "games/quillnap/logic/economy/Rarities.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/economy/SpeedCurve.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/logic/events/NitroRace.h"
#include "games/quillnap/logic/farm/FarmState.h"

namespace Zuvo::Games::Quillnap::Logic::Economy
{

namespace
{

/// A price that grows by a factor with each step, for steps that exist.
double Growing(double base, double growth, int step, int steps)
{
    return step >= 0 && step < steps ? base * std::pow(growth, step) : NotForSale;
}

}

double TreadmillCost(int level) { return Growing(TreadmillBaseCost, TreadmillCostGrowth, level - 1, MaxTreadmill); }

double TreadmillGain(int level)
{
    if (level < 1)
        return 0.0;
    level = std::min(level, MaxTreadmill);
    const int steep = std::min(level, TreadmillCurveTop);
    return TreadmillBaseGain * std::pow(TreadmillGainGrowth, steep - 1) * std::pow(TreadmillTopGainStep, level - steep);
}

double SpeedGain(int treadmill, int trailsMask, int rebirths)
{
    return TreadmillGain(treadmill) * TrailMult(BestTrail(trailsMask)) * RebirthBonus(rebirths);
}

int BestTrail(int mask)
{
    for (int trail = TrailCount - 1; trail > 0; --trail)
        if (mask >> trail & 1)
            return trail;
    return 0;
}

int NextTrail(int mask)
{
    int trail = 0;
    while (trail < TrailCount && (mask >> trail & 1))
        ++trail;
    return trail;
}

double TrailMult(int trail) { return trail >= 0 && trail < TrailCount ? Trails[trail].Mult : 1.0; }
double TrailCost(int trail) { return trail >= 0 && trail < TrailCount ? Trails[trail].Cost : NotForSale; }

int PenCapacity(int pen) { return BasePen + std::max(0, pen); }
double PenCost(int level) { return Growing(PenBaseCost, PenCostGrowth, level - 1, MaxPen); }

double IncubatorCost(int count)
{
    return Growing(IncubatorBaseCost, IncubatorCostGrowth, count - StartIncubators, MaxIncubators - StartIncubators);
}

double LockCost(int level) { return level == 1 ? 50'000.0 : level == 2 ? 2'000'000.0 : NotForSale; }
double LockSeconds(int level) { return 60.0 + 30.0 * std::clamp(level, 0, MaxLock); }
double RebirthCost(int rebirths) { return RebirthBaseCost * std::pow(RebirthCostGrowth, rebirths); }
int RebirthNeedsBiome(int rebirths) { return std::min(5, rebirths + 2); }

double RebirthBonus(int rebirths) { return 1.0 + RebirthBonusPer * std::max(0, rebirths); }

double BaseIncome(int biome) { return biome < 1 ? 1.0 : std::pow(BaseIncomeGrowth, std::min(63, DimensionTier(biome))); }

int DimensionTier(int biome)
{
    switch (biome)
    {
        case 10: return 0;
        case 11: return 4;
        case 12: return 6;
        default: return std::max(0, biome);
    }
}

double PetIncome(const Species* species, int biome, Mutation mutation, double size, int star)
{
    if (!species)
        return 0.0;
    return BaseIncome(biome) * Rarities::Income(species->Rarity) * size * Mutations::Income(mutation) *
           std::pow(2.0, std::max(0, star));
}

double PetIncome(const PetRecord& pet)
{
    return PetIncome(SpeciesCatalog::ById(pet.S), pet.B, static_cast<Mutation>(pet.M & 255), pet.Z, pet.St);
}

double FarmIncome(const FarmState& farm)
{
    double sum = 0.0;
    for (const PetRecord& pet : farm.Pets)
        if (pet.Eq)
            sum += PetIncome(pet);
    return sum * RebirthBonus(farm.Rebirths) * IndexBonus(CompletedBiomes(farm.Index));
}

double IndexBonus(int completedBiomes) { return 1.0 + IndexBonusPerBiome * std::max(0, completedBiomes); }

int CompletedBiomes(std::span<const std::string> index)
{
    int completed = 0;
    for (int biome = 0; biome < SpeciesCatalog::AllBiomeCount; ++biome)
    {
        const std::span<const Species> nests = SpeciesCatalog::OfBiome(biome);
        completed += std::all_of(nests.begin(), nests.end(), [&](const Species& species) {
            return std::find(index.begin(), index.end(), species.Id) != index.end();
        });
    }
    return completed;
}

double IndexReward(const PetRecord& pet) { return IndexRewardSeconds * PetIncome(pet); }
double SellValue(const PetRecord& pet) { return SellSeconds * PetIncome(pet); }

double ExperimentHatchSeconds(Rarity rarity)
{
    if (rarity == Rarity::Eternal)
        return Rarities::HatchSeconds(rarity);
    return rarity == Rarity::Divine ? 1800.0 : 1200.0;
}

double IncubationSeconds(EggKind kind, Rarity rarity, bool sakuraSlot)
{
    const auto seconds = [&]() -> double {
        switch (kind)
        {
            case EggKind::Monster: return MonsterHatchSeconds;
            case EggKind::Rift: return RiftHatchSeconds;
            case EggKind::Lab: return LabHatchSeconds;
            case EggKind::Experiment: return ExperimentHatchSeconds(rarity);
            case EggKind::Extinct: return ExtinctHatchSeconds;
            case EggKind::Secret: return SecretHatchSeconds;
            case EggKind::Pumpkin: return GiantPumpkin::HatchSeconds;
            default: return Rarities::HatchSeconds(rarity);
        }
    };
    return seconds() * (sakuraSlot ? SakuraTimeFactor : 1.0);
}

int NextLevel(const FarmState& farm, BuyItem item)
{
    switch (item)
    {
        case BuyItem::Treadmill: return farm.Treadmill + 1;
        case BuyItem::Trail: return NextTrail(farm.Trails);
        case BuyItem::Pen: return farm.Pen + 1;
        case BuyItem::Incubator: return farm.Incubators + 1;
        case BuyItem::Trap: return farm.Traps + 1;
        case BuyItem::LockLevel: return farm.Lock + 1;
        case BuyItem::Sakura: return 1;
    }
    return 0;
}

float RunSpeed(double speedStat, bool carrying, bool stunned) { return RunSpeed(speedStat, carrying, stunned, 1.0f, false); }

float RunSpeed(double speedStat, bool carrying, bool stunned, float mountFactor, bool nitro, bool boost)
{
    if (stunned)
        return 0.0f;
    float speed = SpeedCurve::MetresPerSecond(speedStat);
    if (carrying)
        speed *= CarryFactor;
    speed *= MountRules::FactorNow(mountFactor, carrying);
    if (nitro)
        speed *= RaceRules::NitroFactor;
    if (boost && !carrying)
        speed *= BoostRules::Factor;
    return speed;
}

}
