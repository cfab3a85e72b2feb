#pragma once

#include <array>
#include <set>
#include <string>
#include <vector>

#include "games/survival/logic/camp/CampSave.h"
#include "games/survival/logic/forest/ScoutPlan.h"
#include "games/survival/logic/mission/MissionEvent.h"
#include "games/survival/logic/sky/FogController.h"
#include "games/survival/logic/sky/WeatherPlan.h"
#include "games/survival/logic/survivors/SurvivorVitals.h"

namespace Zuvo::Games::Survival::Logic
{

/// A place around the fire where a barricade can stand.
struct BarricadeSocket
{
    int Id = 0;    ///< from 1
    Vec3 Position = Zero;
    bool Built = false;
    float Health = 0;
};

struct Trap
{
    int Id = 0;
    Vec3 Position = Zero;
    bool Armed = true;    ///< The server disarms it when somebody steps in; every night arms it again.
    float DamageFactor = 1;
};

/// The radio that calls for help: find its parts, install them, transmit.
struct RadioObjective
{
    std::set<ItemId> Installed;
    float InstallProgress = 0;     ///< seconds of work, whoever does it
    float TransmitProgress = 0;    ///< the same
    bool Transmitted = false;
    int Required = 0;

    bool Repaired() const { return static_cast<int>(Installed.size()) >= Required; }
};

/// What a camp keeps from one evening to the next, besides its fire, store and buildings. Masks have a bit for each.
struct CampProgress
{
    int CampNightsDone = 0;
    int CampCompletions = 0;
    int CampSeed = 0;
    int BenchLevel = 1;
    int BedMask = 0;
    int CluesFound = 0;     ///< scouts whose keepsake was found
    int ScoutNights = 0;    ///< that rescued scouts slept here
};

/// Counted over the mission.
struct MissionTotals
{
    int TreesChopped = 0, PickedUp = 0, LogsPickedUp = 0, Dropped = 0, ChestsOpened = 0;
    float FireFed = 0;    ///< fuel
    int Deposited = 0, JunkGround = 0, Cooked = 0, Trades = 0;
    int AnimalsKilled = 0, RareziruresKilled = 0, RaidsRepelled = 0;
    int ArrowsLoosed = 0, ArrowHits = 0, ArrowKills = 0;
    int FishCaught = 0, BigFishCaught = 0, CropsHarvested = 0, PlotsWatered = 0;
    int GemsAwarded = 0;
};

struct BarricadeSnapshot
{
    int SocketId = 0;
    bool Built = false;
    float Health = 0;
};

struct SurvivorSnapshot
{
    std::string UserId;
    ClassKit Class;
    float Health = 0, Stamina = 0, Hunger = 0;
    LifeState State = LifeState::Alive;
    std::vector<ItemStack> Inventory;
    int NightsSurvived = 0;
};

/// How a mission stood in the morning.
struct MissionCheckpoint
{
    double Elapsed = 0;
    Logic::FogState FogState = Logic::FogState::Clear;
    float FogDensity = 0;
    FogLevel FogTarget = FogLevel::None;
    float Fuel = 0;
    int FireLevel = 1;
    float FireFill = 0;
    ItemCounts Stock;
    std::vector<ItemId> RadioInstalled;
    bool Transmitted = false;
    std::vector<BarricadeSnapshot> Barricades;
    std::vector<SurvivorSnapshot> Survivors;
};

}
