#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "games/survival/logic/items/ItemId.h"

namespace Zuvo::Games::Survival::Logic
{

/// Travels.
enum class ClassId : uint8_t { None, Camper, Lumberjack, Scavenger, Medic, Hunter, Builder, Fisher, Ranger, Farmer };

/// What survivors do and what is counted for their class. The values are saved.
enum class Deed : uint8_t
{
    None, MealsCooked, LogsBurned, TreesFelled, LogsPickedUp, ScrapGround, ChestsOpened, Revives, MedsUsed, BunniesKilled,
    WolvesKilled, BarricadesBuilt, TrapsSet, FishCaught, BigFishCaught, ArrowKills, NightsSurvived, CropsHarvested, PlotsWatered,
};

/// A survivor's class and its level, 1 to 3. Both are bought and earned outside the mission.
struct ClassKit
{
    constexpr ClassKit() = default;
    /// Empty for anything that is no class or has no level.
    constexpr ClassKit(ClassId id, int level)
    {
        if (id < ClassId::Camper || id > ClassId::Farmer || level < 1)
            return;
        Id = id;
        Level = static_cast<uint8_t>(level < 3 ? level : 3);
    }

    ClassId Id = ClassId::None;
    uint8_t Level = 0;

    constexpr bool Is(ClassId id, int minLevel) const { return Id == id && id != ClassId::None && Level >= minLevel; }
    bool operator==(const ClassKit&) const = default;
    std::string ToString() const;
};

/// A class levels up with two deeds; both have to reach the level's count.
struct ClassSpec
{
    ClassId Id;
    std::string_view Name;
    std::string_view Key;    ///< in texts and records
    int Price;               ///< gems
    Deed DeedA;
    int A2, A3;    ///< for level 2 and 3
    Deed DeedB;
    int B2, B3;
};

namespace Classes
{

inline constexpr int MaxLevel = 3;

inline constexpr ClassSpec All[] = {
    {ClassId::Camper, "Camper", "camper", 10, Deed::MealsCooked, 25, 70, Deed::LogsBurned, 150, 400},
    {ClassId::Lumberjack, "Lumberjack", "lumberjack", 25, Deed::TreesFelled, 120, 350, Deed::LogsPickedUp, 250, 700},
    {ClassId::Scavenger, "Scavenger", "scavenger", 25, Deed::ScrapGround, 120, 350, Deed::ChestsOpened, 25, 70},
    {ClassId::Medic, "Medic", "medic", 40, Deed::Revives, 10, 30, Deed::MedsUsed, 20, 60},
    {ClassId::Hunter, "Hunter", "hunter", 40, Deed::BunniesKilled, 50, 140, Deed::WolvesKilled, 30, 100},
    {ClassId::Builder, "Builder", "builder", 40, Deed::BarricadesBuilt, 20, 60, Deed::TrapsSet, 15, 50},
    {ClassId::Fisher, "Fisher", "fisher", 50, Deed::FishCaught, 40, 150, Deed::BigFishCaught, 5, 20},
    {ClassId::Ranger, "Ranger", "ranger", 70, Deed::ArrowKills, 40, 150, Deed::NightsSurvived, 15, 50},
    {ClassId::Farmer, "Farmer", "farmer", 70, Deed::CropsHarvested, 30, 100, Deed::PlotsWatered, 25, 80},
};

/// Null for no class.
const ClassSpec* Get(ClassId id);
/// The level that these counts of both deeds are worth.
int Level(const ClassSpec& spec, int a, int b);
/// The deed's name in texts and records.
std::string DeedKey(Deed deed);
/// A bot's class depends on its user id: the same bot always plays the same.
ClassKit ForBot(std::string_view userId);
/// What a survivor of that class brings along.
std::vector<ItemStack> StartKit(ClassKit kit);

}

}
