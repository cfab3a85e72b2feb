#pragma once

#include <string>

#include "games/survival/logic/camp/Farming.h"
#include "games/survival/logic/creatures/AnimalSpec.h"
#include "games/survival/logic/items/Loot.h"
#include "games/survival/logic/mission/Outcomes.h"
#include "games/survival/logic/sky/DayPhase.h"
#include "games/survival/logic/sky/WeatherPlan.h"
#include "games/survival/logic/survivors/Classes.h"

namespace Zuvo::Games::Survival::Logic
{

/// What happened, with the values that tell more of it.
enum class MissionEventKind : uint8_t
{
    PhaseChanged,          ///< `Cycle`, `Phase`
    Gust,                  ///< at a burning fire
    FireLit,               ///< again
    Harvested,             ///< `Node`, `Item`
    BarricadeBuilt,        ///< `Socket`
    BarricadeDestroyed,    ///< `Socket`
    RadioPartInstalled,    ///< `Item`, `Count`: parts so far
    SignalSent,
    Downed,
    Revived,    ///< `OtherId`
    Victory,
    Defeat,               ///< `Reason`
    FireLevelUp,          ///< `Level`
    CampNightSurvived,    ///< `Cycle`
    PickedUp,             ///< `Ground`, `Item`
    Dropped,              ///< `Ground`, `Item`
    FireFed,              ///< `Count`: fuel, rounded up; `Level`
    FireLow,
    FireOut,
    ChestOpened,       ///< `Node`, `Tier`
    BagGrew,           ///< `Count`: what it holds now
    JunkGround,        ///< `Count`: scrap
    Cooked,            ///< `Count`: meals
    ClueFound,         ///< `Scout`
    ScoutFollowing,    ///< `Scout`
    ScoutRescued,      ///< `Scout`, `Bed`
    BenchUpgraded,     ///< `Level`
    Traded,            ///< `Offer`
    DenUnlocked,       ///< `Scout`
    AnimalKilled,      ///< `Animal`, `Scout`: whose den it guarded, or -1
    BedBuilt,          ///< `Bed`
    GemsAwarded,       ///< `Count`: for each survivor; `Source`
    RaidRepelled,      ///< `Count`: raids so far
    RarezirureKilled,
    FishBite,          ///< `Pond`
    FishGotAway,       ///< `Pond`
    FishCaught,        ///< `Item`, `Count`
    PlotBuilt,         ///< `Plot`
    CropRipe,          ///< `Plot`, `Crop`
    WeatherChanged,    ///< `Weather`, `Cycle`
};

/// One thing that happened. Each kind uses some of the fields, the rest keep these values.
struct MissionEvent
{
    MissionEventKind Kind{};
    int SurvivorId = 0;    ///< The survivor who did it or whom it befell, or 0.
    int OtherId = 0;       ///< The survivor to whom it was done.

    int Cycle = 0;
    DayPhase Phase{};
    WeatherKind Weather{};
    int Level = 0;
    int Count = 0;
    GemReason Source{};
    DefeatReason Reason{};

    // What it was done to
    ItemId Item{};
    int Ground = -1;    ///< an item on the ground
    int Node = -1;
    ChestTier Tier{};
    int Socket = -1;
    int Offer = -1;
    int Scout = -1;
    int Bed = -1;
    AnimalKind Animal{};
    int Pond = -1;
    int Plot = -1;
    CropKind Crop{};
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
    int DeedA = 0, DeedB = 0;    ///< of its class
    bool Bot = false;
};

}
