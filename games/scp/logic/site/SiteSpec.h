#pragma once

#include <cstdint>

#include "games/scp/logic/ScpGames.h"
#include "games/scp/logic/site/SiteZones.h"
#include "platform/logic/MapScale.h"

namespace Zuvo::Games::Scp::Logic
{

enum class StageFlavor : uint8_t
{
    Normal,
    Emergency,    ///< dim lights
    Long,         ///< a wider site, one fuse more
};

/// Everything that tells one stage from another, worked out from game and stage alone: server and clients build the same
/// site from it. Times are seconds, lengths metres, sites are counted in cells of 9 × 9 one-metre tiles.
struct SiteSpec
{
    static constexpr int CellSize = 9;
    static constexpr float CeilingHeight = 3.4f;
    static constexpr float FlightSeconds = 6.0f;    ///< of the time limit for each flight of stairs
    static constexpr int PocketSize = 27;           ///< tiles along a side of the pocket dimension
    static constexpr float TimeScale = 1.7320507764816284f;

    const ScpGame* Game = nullptr;
    int Stage = 0;
    float T = 0.0f;    ///< difficulty: 0 on the first stage, 1 on the last
    StageFlavor Flavor = StageFlavor::Normal;
    uint64_t Seed = 0;
    ZoneKind Zone = ZoneKind::Containment;
    int ZoneVisit = 0;
    int CellsX = 0, CellsZ = 0;
    int Loops = 0;
    float DarkCells = 0.0f;        ///< share of cells without working lights
    float CorridorDoors = 0.0f;    ///< chance of a door between two corridor cells
    int Fuses = 0;                 ///< before the bonus for many players: see `NeededFor`
    int Batteries = 0;
    float TimeLimit = 0.0f;
    int Lives = 0;                ///< before the players' own: see `LivesFor`
    float PhaseSeconds = 0.0f;    ///< each phase has at most one blackout
    int FirstBlackoutPhase = 0;
    float BlackoutSeconds = 0.0f;
    float BlackoutGrowth = 0.0f;    ///< seconds more in every later phase
    float MaxBlackout = 0.0f;
    float Power = 0.0f;           ///< light of lit cells, 0..1
    float NightLight = 0.0f;      ///< what is left of it in a blackout
    float ReleaseAfter = 0.0f;    ///< the anomaly breaks out
    float GateSeconds = 0.0f;     ///< the gate charges this long
    bool ChargeDark = true;       ///< and takes the lights meanwhile
    float ThreatSpeed = 0.0f;     ///< metres a second, the base of what anomalies run
    float BlinkSeconds = 0.0f;
    float FlashlightDrain = 0.0f;    ///< battery points a second
    int Extinguishers = 0;
    int Cures = 0;
    float InfectionSeconds = 0.0f;
    int Flights = 0;             ///< stairwell only
    int Leds = 0;                ///< stairwell only
    float BeamRange = 14.0f;     ///< as far as a flashlight is drawn
    int MazeX = 0, MazeZ = 0;      ///< cabinet maze only: its nodes
    float FlickerCells = 0.0f;     ///< cabinet maze only
    float GlassCells = 0.0f;       ///< cabinet maze only
    int Chalk = 0;                 ///< cabinet maze only
    int Flares = 0;

    static SiteSpec For(const ScpGame& game, int stage);
    static StageFlavor FlavorOf(int stage);
    static StageFlavor FlavorOf(const ScpGame& game, int stage);

    /// Counts that grow with the way to walk, and with the area to search.
    static int ByWalk(int count) { return Platform::Logic::MapScale::Cells(count); }
    static int ScaleCells(int cells) { return Platform::Logic::MapScale::Cells(cells); }
    static constexpr int ByArea(int count) { return Platform::Logic::MapScale::ByArea(count); }
    static float ByWalkTime(float seconds);
    static constexpr float Slower(float growth) { return growth / 1.7320508f; }
    static constexpr int MazeNodes(int cells) { return 3 * cells - 3; }
    static constexpr int MazeCells(int passages) { return (3 * passages + 7) / 9 + 1; }

    AnomalyKind Kind() const { return Game->Kind; }
    int MaxStage() const { return Game->Stages; }
    int NeededFor(int players) const { return Fuses + (players > 2) + (players > 3); }
    int LivesFor(int players) const { return Lives + (players > 1 ? players : 1); }

    int AcidRoomCount() const;
    float CameraShare() const;    ///< of the cells
    float MirrorShare() const;
    int TeslaCount() const;
    int Cases() const;

    int Width() const { return CellsX * CellSize; }    ///< tiles, without the pocket
    int Depth() const { return CellsZ * CellSize; }
    int PocketOffset() const { return Kind() == AnomalyKind::OldMan ? Width() + 3 : -1; }
    bool HasPocket() const { return PocketOffset() >= 0; }
    int MapWidth() const { return HasPocket() ? Width() + 3 + PocketSize : Width(); }
    int MapDepth() const { return HasPocket() && Depth() < PocketSize ? PocketSize : Depth(); }
};

}
