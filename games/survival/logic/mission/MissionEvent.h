#pragma once

#include <cstdint>
#include <string>

#include "games/survival/logic/survivors/Classes.h"

namespace Zuvo::Games::Survival::Logic
{

/// Travels.
enum class MissionOutcome : uint8_t { Running, Victory, Defeat };
enum class DefeatReason : uint8_t { None, Overrun, NoSignal, Abandoned };
enum class GemReason : uint8_t { Shrine = 1, Raid, Scout };

/// What happened. The values travel: new kinds go to the end. `SurvivorId` is who did it or whom it befell; A and B stand
/// behind each kind.
enum class MissionEventKind : uint8_t
{
    PhaseChanged,        ///< A: cycle, B: `DayPhase`
    Gust,                ///< at a burning fire
    FireLit,             ///< again
    Harvested,           ///< A: node, B: `ItemId`
    BarricadeBuilt,      ///< A: socket
    BarricadeDestroyed,  ///< A: socket
    RadioPartInstalled,  ///< A: `ItemId`, B: parts so far
    SignalSent,
    Downed,
    Revived,  ///< A: whom
    Victory,
    Defeat,             ///< A: `DefeatReason`
    FireLevelUp,        ///< A: level
    CampNightSurvived,  ///< A: night
    PickedUp,           ///< A: ground item, B: `ItemId`
    Dropped,            ///< A: ground item, B: `ItemId`
    FireFed,            ///< A: fuel, rounded up, B: level
    FireLow,
    FireOut,
    ChestOpened,     ///< A: node, B: `ChestTier`
    BagGrew,         ///< A: capacity
    JunkGround,      ///< A: scrap
    Cooked,          ///< A: meals
    ClueFound,       ///< A: scout
    ScoutFollowing,  ///< A: scout
    ScoutRescued,    ///< A: scout, B: bed
    BenchUpgraded,   ///< A: level
    Traded,          ///< A: offer
    DenUnlocked,     ///< A: scout
    AnimalKilled,    ///< A: `AnimalKind`, B: scout whose den it guarded, or -1
    BedBuilt,        ///< A: bed
    GemsAwarded,     ///< A: for each, B: `GemReason`
    RaidRepelled,    ///< A: raids so far
    RarezirureKilled,
    FishBite,        ///< A: pond
    FishGotAway,     ///< A: pond
    FishCaught,      ///< A: `ItemId`, B: how many
    PlotBuilt,       ///< A: plot
    CropRipe,        ///< A: plot, B: `CropKind`
    WeatherChanged,  ///< A: `WeatherKind`, B: cycle
};

struct MissionEvent
{
    MissionEventKind Kind;
    int SurvivorId = 0;  ///< or 0
    int A = 0, B = 0;
};

/// What a session was worth to one player.
struct SurvivorResult
{
    std::string UserId;
    bool Completed = false;
    float ActiveSeconds = 0;
    int NightsSurvived = 0;
    int Gems = 0;
    ClassKit Class;
    int DeedA = 0, DeedB = 0;  ///< of its class
    bool Bot = false;
};

}
