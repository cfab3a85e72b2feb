#include "games/survival/logic/camp/SurvivalCamp.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>

#include "base/Text.h"
#include "games/survival/logic/camp/CampSave.h"
#include "games/survival/logic/forest/ScoutPlan.h"
#include "games/survival/logic/items/Crafting.h"
#include "games/survival/logic/items/ItemRules.h"
#include "games/survival/logic/mission/DifficultyRules.h"

namespace Zuvo::Games::Survival::Logic
{

namespace
{

constexpr bool IsHorde(int night) { return night >= SurvivalCamp::MaxNights || night % 10 == 0; }

constexpr bool In(int value, int least, int most) { return value >= least && value <= most; }

/// Whether all entries are fine and no two have the same key.
template <typename List, typename Key, typename Fine>
bool Distinct(const List& list, Key key, Fine fine)
{
    for (auto it = list.begin(); it != list.end(); ++it)
        if (!fine(*it) ||
            std::any_of(list.begin(), it, [&](const auto& other) { return std::invoke(key, other) == std::invoke(key, *it); }))
            return false;
    return true;
}

bool StockFine(const ItemCounts& stock)
{
    return std::all_of(stock.begin(), stock.end(), [](const auto& entry) {
        return ItemRules::IsCampMaterial(entry.first) && In(entry.second, 0, SurvivalCamp::StockCap);
    });
}

bool BarricadesFine(const CampSave& save)
{
    const float most = Campfire::Spec(save.Level).BarricadeHealth + 0.001f;
    const auto fine = [&](const CampBarricade& b) {
        return In(b.Socket, 1, SurvivalCamp::Sockets) && b.Health > 0 && b.Health <= most;
    };
    return save.Barricades.size() <= SurvivalCamp::Sockets && Distinct(save.Barricades, &CampBarricade::Socket, fine);
}

bool KitsFine(const std::vector<CampKit>& kits)
{
    const auto fine = [](const CampKit& kit) {
        const bool sack = kit.Sack == Inventory::StartSack || kit.Sack == ItemRules::SackSize(ItemId::GoodSack) ||
                          kit.Sack == ItemRules::SackSize(ItemId::BigSack);
        return sack && !kit.UserId.empty() && Utf16Length(kit.UserId) <= 32 &&
               In(kit.Axe, 0, ItemRules::AxeGrade(ItemId::StrongAxe));
    };
    return kits.size() <= SurvivalCamp::MaxKits && Distinct(kits, &CampKit::UserId, fine);
}

bool PlotsFine(const std::vector<CampPlot>& plots)
{
    const auto fine = [](const CampPlot& plot) {
        const bool grows = plot.Growth != 0 || plot.Watered;
        return In(plot.Plot, 0, Farming::Plots - 1) && plot.Crop <= CropKind::Pumpkin && In(plot.Growth, 0, 100) &&
               !(grows && plot.Crop == CropKind::None);
    };
    return plots.size() <= Farming::Plots && Distinct(plots, &CampPlot::Plot, fine);
}

}

CampSave SurvivalCamp::NewCamp() { return {.Fire = Campfire::StartFraction, .Stock = {{ItemId::Wood, 4}, {ItemId::Food, 2}}}; }

SurvivalConfig SurvivalCamp::Config(const CampSave* save, bool fast)
{
    SurvivalConfig c;
    c.DaySeconds = CampDaySeconds;
    c.NightSeconds = CampNightSeconds;
    if (fast)
    {
        c.BriefingSeconds = 5;
        c.DaySeconds = FastDaySeconds;
        c.DuskSeconds = 4;
        c.NightSeconds = 25;
        c.DawnSeconds = 4;
    }
    c.DayWanderersPerPlayer = 0;
    c.Camp = true;
    c.Cycles = MaxNights;
    c.FirstCycle = save ? std::clamp(save->Night, 0, MaxNights - 1) + 1 : 1;
    c.RadioPartsRequired = 0;
    c.TransmitFromCycle = std::numeric_limits<int>::max();
    c.FogSchedule = FogSchedule(c, c.FirstCycle, MaxNights);
    c.OutageSchedule = Gusts(c, c.FirstCycle, MaxNights);
    c.Scouts = true;
    c.FireStartLevel = save ? std::clamp(save->Level, 1, MaxLevel) : 1;
    c.Difficulty = DifficultyRules::Of(save ? save->Difficulty : 0);
    c.HungerDrainPerSecond *= DifficultyRules::Hunger(c.Difficulty);
    c.FireBurnDayPerSecond *= DifficultyRules::FireBurn(c.Difficulty);
    c.FireBurnNightPerSecond *= DifficultyRules::FireBurn(c.Difficulty);
    ApplyLevel(c, c.FireStartLevel);
    return c;
}

void SurvivalCamp::ApplyLevel(SurvivalConfig& config, int level)
{
    config.CampLightRadius = Level(level).LightRadius;
    config.BarricadeHealth = Level(level).BarricadeHealth;
}

CampNightKind SurvivalCamp::KindOf(int night)
{
    if (IsHorde(night))
        return CampNightKind::Horde;
    if (night % 5 == 4)
        return CampNightKind::HeavyFog;
    if (night % 7 == 2)
        return CampNightKind::Gust;
    return night % 3 == 0 ? CampNightKind::LightFog : CampNightKind::Calm;
}

int SurvivalCamp::ZombieCount(const SurvivalConfig& config, int players, int night)
{
    if (night < 2)
        return 0;
    int count = config.NightZombiesBase + std::max(0, players - 1) * config.NightZombiesPerExtraPlayer + (night - 1) / 3;
    if (IsHorde(night))
        count = static_cast<int>(std::ceil(1.5f * static_cast<float>(count)));
    count = static_cast<int>(std::ceil(DifficultyRules::ZombieCount(config.Difficulty) * static_cast<float>(count)));
    return std::min(count, config.MaxZombiesAlive);
}

ZombieStrength SurvivalCamp::Strength(int night)
{
    const auto past = static_cast<float>(std::max(0, std::min(MaxNights, night) - 1));
    return {(1 + 0.02f * past) * (IsHorde(night) ? 1.1f : 1.0f), 1 + 0.008f * past, 1 + 0.0025f * past};
}

std::vector<FogWindow> SurvivalCamp::FogSchedule(const SurvivalConfig& config, int from, int to)
{
    const float day = config.DaySeconds, night = config.NightSeconds;
    std::vector<FogWindow> windows;
    for (int n = std::max(from, config.FogFromCycle); n <= to; ++n)
    {
        const CampNightKind kind = KindOf(n);
        if (kind == CampNightKind::HeavyFog)
        {
            windows.push_back({n, DayPhase::Day, 0.77f * day, 0.23f * day, FogLevel::Light});
            windows.push_back({n, DayPhase::Night, 0.12f * night, 0.56f * night, FogLevel::Heavy});
        }
        if (kind == CampNightKind::LightFog)
            windows.push_back({n, DayPhase::Night, 0.19f * night, 0.5f * night, FogLevel::Light});
    }
    return windows;
}

std::vector<OutageEvent> SurvivalCamp::Gusts(const SurvivalConfig& config, int from, int to)
{
    std::vector<OutageEvent> gusts;
    for (int n = from; n <= to; ++n)
        if (KindOf(n) == CampNightKind::Gust)
            gusts.push_back({n, DayPhase::Night, 0.375f * config.NightSeconds});
    return gusts;
}

bool SurvivalCamp::UniqueIds(std::span<const int> ids, int max, int min, int top)
{
    return ids.size() <= static_cast<size_t>(max) && Distinct(ids, std::identity(), [&](int id) { return In(id, min, top); });
}

std::string_view SurvivalCamp::Validate(const CampSave* save)
{
    if (!save || !In(save->Night, 0, MaxNights))
        return "night";
    if (!In(save->Level, 1, MaxLevel))
        return "level";
    if (!(save->Fire >= 0 && save->Fire <= 1))
        return "fire";
    if (!StockFine(save->Stock))
        return "stock";
    if (!BarricadesFine(*save))
        return "barricades";
    if (!KitsFine(save->Kits))
        return "kits";
    if (save->Seed < 0)
        return "seed";
    if (!In(save->Epoch, 0, MaxEpoch))
        return "epoch";
    if (!UniqueIds(save->Looted, MaxLooted, 1, 9999))
        return "looted";
    if (!UniqueIds(save->Taken, MaxTaken, 0, 999))
        return "taken";
    if (!In(save->Bench, 1, Crafting::MaxBench))
        return "bench";
    if (!In(save->Rescued, 0, ScoutPlan::AllScouts) || !In(save->Clues, 0, ScoutPlan::AllScouts) || !In(save->Beds, 0, ScoutPlan::AllBeds) ||
        !In(save->ScoutNights, 0, MaxScoutNights))
        return "scouts";
    return PlotsFine(save->Plots) ? std::string_view() : "plots";
}

}
