#pragma once

#include <array>
#include <list>
#include <vector>

#include "games/quillnap/logic/economy/HillForms.h"
#include "games/quillnap/logic/events/ButterflyBloom.h"
#include "games/quillnap/logic/events/DroneRaid.h"
#include "games/quillnap/logic/events/GreatBloom.h"
#include "games/quillnap/logic/events/MushroomGame.h"
#include "games/quillnap/logic/events/NitroRace.h"
#include "games/quillnap/logic/events/PhantomExpress.h"
#include "games/quillnap/logic/events/PumpkinCollection.h"
#include "games/quillnap/logic/events/PumpkinHead.h"
#include "games/quillnap/logic/events/RiftFight.h"
#include "games/quillnap/logic/events/ShootingStars.h"
#include "games/quillnap/logic/room/GuardianBrain.h"
#include "games/quillnap/logic/room/RoomRecords.h"
#include "games/quillnap/logic/room/RoomTotals.h"
#include "games/quillnap/logic/room/SimEvent.h"
#include "games/quillnap/logic/room/SimPlayer.h"

// What is true in a room at this moment, one struct for each feature. `EggSim` is all of them together and changes them;
// the room server reads them to show the room to its players. Every time is a room time unless it says otherwise.
namespace Zuvo::Games::Quillnap::Logic
{

/// Room time is the server's clock. A day of 450 seconds begins with the first step.
struct ClockState
{
    bool Started = false;
    double RoomStart = 0.0;
    double Now = 0.0;
    double UtcNow = 0.0;  ///< seconds since 1970: what saved farms count in

    double Elapsed() const { return Started ? Now - RoomStart : 0.0; }
    bool Night() const;
};

/// Eggs lie in nests, guardians watch them, players carry them to their plots.
struct ValleyState
{
    std::vector<NestState> Nests;          ///< by global index
    std::vector<GuardianBrain> Guardians;  ///< by biome
    std::array<PlotState, 8> Plots;
    std::vector<Trap> Traps;
    int RareNest = -1;  ///< where the room's rare egg lies
    double NextRareAt = 0.0;
};

/// Crystals lie about for ninety seconds, every ten minutes. They buy the sakura incubator.
struct GreatBloomState
{
    std::vector<Crystal> Crystals;
    double BloomUntil = 0.0;  ///< 0 while there is none
    double NextBloomAt = 0.0;
};

/// Butterflies circle their spots for ninety seconds, at every fourth dawn, for those who own a net.
struct ButterflyState
{
    std::vector<Butterfly> Butterflies;
    double ButterfliesFrom = 0.0;   ///< their flight's clock
    double ButterfliesUntil = 0.0;  ///< 0 while there are none
    double NextButterfliesAt = 0.0;
    int PoolBotButterflies = 0;  ///< caught by bots in this bloom
};

/// Four stars fall every night. Each turns a pet into a mount.
struct StarNightState
{
    std::vector<ShootingStar> Stars;
    int StarsCycle = -1;  ///< day of the last plan
    double NextStarsAt = 0.0;
};

/// The hill looks and lays differently each night.
struct HillState
{
    Logic::HillForm HillForm = Logic::HillForm::Light;
    int HillNight = 0;
    bool HillFormForced = false;  ///< by a test, until the next night
};

/// Bosses: a rift in the valley every ten minutes, and a raid of drones between two rifts.
struct FightState
{
    RiftFight Rift;
    double NextRiftAt = 0.0;
    DroneRaid Raid;
    double NextRaidAt = 0.0;
};

/// What lies beyond the portal: who is there, the blood moon, the train to the hollow.
struct DimensionState
{
    int PeopleInDimension = 0;
    int PlayersInDimension = 0;  ///< bots as well
    bool BloodMoonOn = false;
    int BloodMoonCycle = -1;  ///< day of the last one
    PhantomExpress Train;
    double TrainShift = 0.0;  ///< its timetable against the room's clock
};

/// Hostile pumpkins that lunge at players, and harmless ones to collect for ninety seconds, every ten minutes.
struct PumpkinState
{
    std::array<PumpkinHead, 16> Heads;
    std::vector<Pumpkin> Pumpkins;
    double PumpkinsUntil = 0.0;  ///< 0 while none lie about
    double NextPumpkinsAt = 0.0;
    int PoolBotPumpkins = 0;  ///< taken by bots in this collection
};

struct RoomState : ClockState,
                   ValleyState,
                   GreatBloomState,
                   ButterflyState,
                   StarNightState,
                   HillState,
                   FightState,
                   DimensionState,
                   PumpkinState
{
    std::list<SimPlayer> Players;  ///< in the order of joining; they keep their addresses
    int PeopleHere = 0;            ///< players that are no bots
    NitroRace Race;
    MushroomGame Mushrooms;  ///< one at a time

    std::vector<SimEvent> Events;  ///< since the room server last emptied the list, in order
    RoomTotals Totals;
};

}
