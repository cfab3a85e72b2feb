#pragma once

#include <cstdint>
#include <limits>
#include <span>
#include <string>
#include <string_view>

#include <boost/describe/enum.hpp>

#include "games/quillnap/logic/economy/Mutations.h"
#include "games/quillnap/logic/economy/Species.h"

namespace Zuvo::Games::Quillnap::Logic
{

struct FarmState;
struct PetRecord;

enum class BuyItem : uint8_t { Treadmill, Trail, Pen, Incubator, Trap, LockLevel, Sakura };
BOOST_DESCRIBE_ENUM(BuyItem, Treadmill, Trail, Pen, Incubator, Trap, LockLevel, Sakura)

/// Where an egg came from: decides how long it incubates and what may hatch.
enum class EggKind : uint8_t { Nest, Monster, Rift, Lab, Experiment, Extinct, Secret, Pumpkin };

/// What things cost and pay. Money and speed are doubles; what can't be bought costs infinitely much. Where any `Farm` will do, it is
/// the room's or what clients know of it.
namespace Economy
{

inline constexpr double NotForSale = std::numeric_limits<double>::infinity();

inline constexpr float CarryFactor = 0.92f;    ///< of running speed, with an egg in hand
inline constexpr double StunSeconds = 1.5;

inline constexpr int MaxTreadmill = 12;
inline constexpr double TreadmillBaseCost = 300, TreadmillCostGrowth = 9;
inline constexpr double TreadmillBaseGain = 3, TreadmillGainGrowth = 3.2;
inline constexpr int TreadmillCurveTop = 9;    ///< levels beyond gain less each, or the last gates would open in an evening
inline constexpr double TreadmillTopGainStep = 2.2;

inline constexpr int BasePen = 4, MaxPen = 13;
inline constexpr double PenBaseCost = 800, PenCostGrowth = 2.8;

inline constexpr int StartIncubators = 2, MaxIncubators = 8;
inline constexpr double IncubatorBaseCost = 2000, IncubatorCostGrowth = 6;

inline constexpr double TrapCost = 150;
inline constexpr int MaxTraps = 10, StartTraps = 3;
inline constexpr int MaxTrapsOut = 3;    ///< of one player in the valley at once
inline constexpr double TrapSeconds = 40;
inline constexpr float TrapReach = 1.6f;    ///< a guardian this near springs it
inline constexpr double TrapStuckSeconds = 2.5;

inline constexpr int MaxLock = 2;
inline constexpr double LockCooldown = 30;

inline constexpr int MaxRebirths = 10;
inline constexpr double RebirthBaseCost = 1'000'000, RebirthCostGrowth = 12, RebirthBonusPer = 0.25;

inline constexpr double BaseIncomeGrowth = 7;
inline constexpr double IndexRewardSeconds = 300;    ///< of income, for a species' first entry in the album
inline constexpr double SellSeconds = 120;           ///< of income, for a sold pet
inline constexpr double IndexBonusPerBiome = 0.1;

inline constexpr int SakuraCrystals = 30, SakuraSlot = 0;
inline constexpr double SakuraTimeFactor = 0.6;
inline constexpr int FrogFeed = 5;    ///< parasites for one chest

inline constexpr double MonsterHatchSeconds = 600, RiftHatchSeconds = 900, LabHatchSeconds = 1200, ExtinctHatchSeconds = 900,
                        SecretHatchSeconds = 2400;

struct Trail
{
    std::string_view Id;
    double Cost, Mult;    ///< of trained speed
    std::string_view En, Fa;
};
inline constexpr int TrailCount = 12;
inline constexpr Trail Trails[TrailCount] = {
    {"none", 0, 1, "No trail", "بی‌رد"},
    {"grass", 2'000, 1.3, "Grass Trail", "ردّ علف"},
    {"leaf", 15'000, 1.6, "Leaf Trail", "برگ"},
    {"bubble", 100'000, 2, "Bubble Trail", "حباب"},
    {"sand", 700'000, 2.6, "Sand Trail", "شن"},
    {"frost", 5'000'000, 3.4, "Frost Trail", "یخ"},
    {"ember", 35'000'000, 4.5, "Ember Trail", "اخگر"},
    {"star", 250'000'000, 6, "Star Trail", "ستاره"},
    {"aurora", 1'800'000'000, 8, "Aurora Trail", "شفق"},
    {"comet", 12'000'000'000, 11, "Comet Trail", "دنباله‌دار"},
    {"light", 80'000'000'000, 14, "Light Trail", "ردّ نور"},
    {"shadow", 550'000'000'000, 18, "Shadow Trail", "ردّ سایه"},
};

// Training
double TreadmillCost(int level);
/// Speed stat a second on the belt.
double TreadmillGain(int level);
double SpeedGain(int treadmill, int trailsMask, int rebirths);
/// The highest trail owned, whatever is missing below it.
int BestTrail(int mask);
/// The lowest trail not owned; 12 when all are.
int NextTrail(int mask);
double TrailMult(int trail);
double TrailCost(int trail);

// Upgrades
int PenCapacity(int pen);
double PenCost(int level);
/// The price of one more for a farm that has this many.
double IncubatorCost(int count);
double LockCost(int level);
double LockSeconds(int level);
double RebirthCost(int rebirths);
/// The best biome that a farm must have reached.
int RebirthNeedsBiome(int rebirths);
template <typename Farm>
bool CanRebirth(const Farm& farm)
{
    return farm.Rebirths < MaxRebirths && farm.Money >= RebirthCost(farm.Rebirths) &&
           farm.BestBiome >= RebirthNeedsBiome(farm.Rebirths);
}
double RebirthBonus(int rebirths);

// Income, a second
double BaseIncome(int biome);
/// Which valley biome a dimension biome pays like.
int DimensionTier(int biome);
/// The biome is where the egg was taken, not where the species lives.
double PetIncome(const Species* species, int biome, Mutation mutation, double size, int star);
double PetIncome(const PetRecord& pet);
double FarmIncome(const FarmState& farm);
double IndexBonus(int completedBiomes);
/// Biomes of which the album holds every species.
int CompletedBiomes(std::span<const std::string> index);
/// Paid once.
double IndexReward(const PetRecord& pet);
double SellValue(const PetRecord& pet);

// Incubation
double ExperimentHatchSeconds(Rarity rarity);
double IncubationSeconds(EggKind kind, Rarity rarity, bool sakuraSlot);
/// The whole time of an egg in one of a farm's incubators, or of one that no incubator has yet (slot below 0). Farms store only when an
/// egg is ready.
template <typename Farm>
double IncubationSeconds(const Farm& farm, int slot, EggKind kind, Rarity rarity)
{
    return IncubationSeconds(kind, rarity, farm.IsSakuraSlot(slot));
}

// Shop: the farm's next one of an item
template <typename Farm>
double Price(const Farm& farm, BuyItem item)
{
    switch (item)
    {
        case BuyItem::Treadmill: return TreadmillCost(farm.Treadmill + 1);
        case BuyItem::Trail: return TrailCost(NextTrail(farm.Trails));
        case BuyItem::Pen: return PenCost(farm.Pen + 1);
        case BuyItem::Incubator: return IncubatorCost(farm.Incubators);
        case BuyItem::Trap: return farm.Traps < MaxTraps ? TrapCost : NotForSale;
        case BuyItem::LockLevel: return LockCost(farm.Lock + 1);
        case BuyItem::Sakura: return farm.Sakura ? NotForSale : 0.0;
    }
    return NotForSale;
}

/// The sakura incubator costs crystals and no money.
template <typename Farm>
double CrystalPrice(const Farm& farm, BuyItem item)
{
    if (item != BuyItem::Sakura)
        return 0.0;
    return farm.Sakura ? NotForSale : SakuraCrystals;
}

int NextLevel(const FarmState& farm, BuyItem item);

/// Metres a second. An egg in hand takes the boost away and most of a mount's help.
float RunSpeed(double speedStat, bool carrying, bool stunned);
float RunSpeed(double speedStat, bool carrying, bool stunned, float mountFactor, bool nitro, bool boost = false);

}

}
