/*
 * Turns a game and a stage number into the numbers a stage is built and played from. `For` first
 * fixes the stage, its flavor and `T`, then fills in the common values, and last lets `Specialise`
 * replace or extend them by anomaly kind. That order matters, because the seconds added there come
 * on top of the common time limit. The member functions at the end work out further counts and
 * shares on demand from the stored stage, `T` and kind, and give 0 for kinds they do not concern.
 */
#include "games/scp/logic/site/SiteSpec.h"

#include <algorithm>
#include <cmath>

#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Scp::Logic
{

namespace
{

/// What a game's own rules or its own site change about the common numbers.
void Specialise(SiteSpec& s, bool isLong)
{
    const float t = s.T;
    const int wider = isLong ? 1 : 0;
    switch (s.Kind())
    {
    case AnomalyKind::Staff:
        s.PhaseSeconds = 60.0f;
        s.FirstBlackoutPhase = 0;
        s.MaxBlackout = 55.0f;
        s.DarkCells = 0.0f;
        s.NightLight = 0.12f;
        s.BlackoutSeconds = 22.0f + 18.0f * t;
        s.BlackoutGrowth = SiteSpec::Slower(3.0f + 3.0f * t);
        break;

    case AnomalyKind::Woods:
        s.DarkCells = 0.0f;
        s.PhaseSeconds = 60.0f;
        s.FirstBlackoutPhase = 0;
        s.BlackoutGrowth = SiteSpec::Slower(3.0f);
        s.MaxBlackout = 40.0f;
        s.Power = 0.62f;
        s.NightLight = 0.24f;
        s.BlackoutSeconds = 14.0f + 12.0f * t;
        break;

    case AnomalyKind::Face:
    {
        // Stage 1 has 12 storeys and so 36 flights, which add 216 seconds to the time limit; a
        // long stage 10 has 36 storeys and 108 flights.
        const int storeys = 10 + 2 * s.Stage + 6 * wider;
        s.DarkCells = 1.0f;
        s.Power = 0.0f;
        s.NightLight = 0.0f;
        s.Flights = 3 * storeys;
        s.Leds = 18 - 3 * (s.Stage / 8);
        s.BeamRange = 6.5f;
        // Wide enough for three tiles a flight: 12 storeys give 124 / 9 = 13 cells, or 117 tiles,
        // and the last of their 36 lanes begins at tile 110.
        s.CellsX = (9 * storeys + 16) / 9;
        s.CellsZ = 2;
        s.FirstBlackoutPhase = 1000;    // it is always dark
        s.TimeLimit += static_cast<float>(s.Flights) * SiteSpec::FlightSeconds;
        break;
    }

    case AnomalyKind::Prowler:
    {
        // Four cells on the first stage and seven on the last. Before scaling, 4 cells make 9
        // nodes, which `MazeCells` would turn back into 4. `CellsX`, `CellsZ` and the extra time
        // are taken from the scaled nodes, so they have to be set after them.
        const int cells = static_cast<int>(3.5f * t) + 4;
        s.MazeX = SiteSpec::ScaleCells(SiteSpec::MazeNodes(cells + wider));
        s.MazeZ = SiteSpec::ScaleCells(SiteSpec::MazeNodes(cells));
        s.DarkCells = 0.12f + 0.2f * t;
        s.MaxBlackout = 30.0f;
        s.CellsX = SiteSpec::MazeCells(s.MazeX);
        s.CellsZ = SiteSpec::MazeCells(s.MazeZ);
        s.FlickerCells = 0.25f + 0.15f * t;
        s.GlassCells = 0.05f + 0.15f * t;
        s.GateSeconds = 10.0f + 10.0f * t;
        s.BlackoutSeconds = 8.0f + 10.0f * t;
        s.BlackoutGrowth = SiteSpec::Slower(2.0f + 3.0f * t);
        s.Chalk = SiteSpec::ScaleCells(12 - static_cast<int>(6.0f * t));
        s.TimeLimit += static_cast<float>(s.MazeX) * 6.0f;
        break;
    }

    case AnomalyKind::Volga:
    {
        // Scaled here already, so the extra cell of a long stage is scaled on its own below.
        const int cells = SiteSpec::ScaleCells(static_cast<int>(3.5f * t) + 5);
        s.NightLight = 0.0f;
        s.ChargeDark = false;
        s.CellsX = cells + SiteSpec::ScaleCells(wider);
        s.CellsZ = cells;
        s.BlackoutSeconds = 8.0f + 10.0f * t;
        s.MaxBlackout = 30.0f;
        s.DarkCells = 0.2f + 0.35f * t;
        s.GateSeconds = 12.0f + 8.0f * t;
        s.TimeLimit += static_cast<float>(s.CellsX) * 12.0f;
        s.BlackoutGrowth = SiteSpec::Slower(2.0f + 3.0f * t);
        break;
    }

    case AnomalyKind::Jar:
        // Three flares up to stage 14 and two from stage 15 on, before scaling.
        s.Flares = SiteSpec::ScaleCells(std::max(2, 3 - s.Stage / 15));
        break;

    case AnomalyKind::Skeleton:
        s.PhaseSeconds = 55.0f;
        s.FirstBlackoutPhase = 0;
        // Without growth the length depends on the stage alone: 24 seconds on the first, falling
        // to 16 on the last, so it stays within `MaxBlackout`.
        s.BlackoutGrowth = 0.0f;
        s.MaxBlackout = 24.0f;
        s.BlackoutSeconds = 24.0f - 8.0f * t;
        break;

    default:
        break;
    }
}

}

SiteSpec SiteSpec::For(const ScpGame& game, int stage)
{
    SiteSpec s;
    s.Game = &game;
    // Clamped before anything is derived from it, so a stage past the end gets the last stage's
    // seed, zone and numbers.
    s.Stage = std::clamp(stage, 1, game.Stages);
    s.Flavor = FlavorOf(game, s.Stage);
    const bool isLong = s.Flavor == StageFlavor::Long;
    // A game with a single stage would divide by zero here; it stays at the easiest setting.
    s.T = game.Stages < 2 ? 0.0f : static_cast<float>(s.Stage - 1) / static_cast<float>(game.Stages - 1);
    const float t = s.T;

    s.Seed = Platform::Logic::SimRandom::SeedFrom(game.MapIdFor(s.Stage));
    s.Zone = SiteZones::For(game, s.Stage);
    s.ZoneVisit = SiteZones::VisitOf(game, s.Stage);

    s.CellsZ = ScaleCells(static_cast<int>(4.5f * t) + 5);
    s.CellsX = s.CellsZ + (isLong ? ScaleCells(1) : 0);
    s.Loops = ByArea(static_cast<int>(6.0f * t) + 2);
    s.DarkCells = 0.08f + 0.32f * t;
    s.CorridorDoors = 0.15f + 0.2f * t;

    s.Fuses = s.Stage / 8 + (isLong ? 1 : 0) + 3;
    s.Batteries = ScaleCells(s.Stage / 6 + 3);
    s.Extinguishers = ByArea(s.Stage / 8 + 4);
    s.Cures = ByArea(s.Stage / 10 + 3);
    // Needs `Fuses`. Stage 1 has three of them: 105 + 240 = 345 seconds, which `ByWalkTime`
    // stretches to 598.
    s.TimeLimit = ByWalkTime((isLong ? 60.0f : 0.0f) + static_cast<float>(s.Fuses) * 35.0f + 240.0f);
    s.Lives = s.Stage <= 10 ? 3 : s.Stage <= 20 ? 2 : 1;

    s.PhaseSeconds = 70.0f;
    s.FirstBlackoutPhase = s.Stage <= 2 ? 2 : 1;
    s.BlackoutSeconds = 10.0f + 12.0f * t;
    s.BlackoutGrowth = Slower(3.0f + 4.0f * t);
    s.MaxBlackout = 45.0f;
    s.Power = s.Flavor == StageFlavor::Emergency ? 0.42f : 1.0f;

    s.ReleaseAfter = 4.0f;
    s.GateSeconds = 20.0f + 20.0f * t;
    s.ThreatSpeed = 9.0f + 6.0f * t;
    s.BlinkSeconds = 5.6f - 1.6f * t;
    s.FlashlightDrain = 0.5f + 0.25f * t;
    s.InfectionSeconds = 50.0f - 20.0f * t;

    Specialise(s, isLong);
    return s;
}

StageFlavor SiteSpec::FlavorOf(int stage)
{
    // Ten is tested first because its multiples are multiples of five too: stage 20 is Long, stage
    // 15 Emergency.
    return stage % 10 == 0 ? StageFlavor::Long : stage % 5 == 0 ? StageFlavor::Emergency : StageFlavor::Normal;
}

/// The forest and the stairwell have lights of their own to dim.
StageFlavor SiteSpec::FlavorOf(const ScpGame& game, int stage)
{
    const StageFlavor flavor = FlavorOf(stage);
    const bool ownLight = game.Kind == AnomalyKind::Woods || game.Kind == AnomalyKind::Face;
    return ownLight && flavor == StageFlavor::Emergency ? StageFlavor::Normal : flavor;
}

float SiteSpec::ByWalkTime(float seconds)
{
    // Worked out in double and rounded to whole seconds.
    return static_cast<float>(std::round(static_cast<double>(seconds) * TimeScale));
}

int SiteSpec::AcidRoomCount() const
{
    // Before scaling, the reptile gets two rooms and the AI one up to stage 7, then one more for
    // every eight stages until both reach their cap at stage 24. For other kinds the early 0 also
    // keeps the formula from going negative.
    const int most = Kind() == AnomalyKind::Reptile ? 5 : Kind() == AnomalyKind::Ai ? 4 : 0;
    return most == 0 ? 0 : ByArea(std::min(most, most - 3 + Stage / 8));
}

float SiteSpec::CameraShare() const
{
    return Kind() == AnomalyKind::Ai ? 0.45f + 0.3f * T : 0.0f;
}

float SiteSpec::MirrorShare() const
{
    return Kind() == AnomalyKind::Reflection ? 0.22f + 0.2f * T : 0.0f;
}

int SiteSpec::TeslaCount() const
{
    // Two at first and six from stage 24 on, before scaling.
    return Kind() == AnomalyKind::Ai ? ScaleCells(std::min(6, Stage / 6 + 2)) : 0;
}

int SiteSpec::Cases() const
{
    return Kind() == AnomalyKind::Mask ? ByArea(Stage / 10 + 3) : 0;
}

}
