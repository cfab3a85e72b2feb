#pragma once

#include <string>
#include <vector>

#include "base/Math.h"

namespace Zuvo::Games::Parkour::Logic
{

struct CheckpointDef
{
    int Index = 0;                          ///< Its place in the list. 0 is the start.
    Vec3 Position{0.0f};
    float Radius = 0.0f;                    ///< On the ground. Heights may differ by 2 m more.
    Vec3 RespawnPoint{0.0f};                ///< Where a runner who falls after it begins again.
    float MinSecondsFromPrevious = 0.0f;    ///< Anybody faster cheats.
};

/// A gate that two runners open together, each on a switch of their own.
struct ShortcutDef
{
    int Id = 0;
    Vec3 SwitchA{0.0f};
    Vec3 SwitchB{0.0f};
    float SwitchRadius = 0.0f;
    float PairWindowSeconds = 0.0f;    ///< Between the two presses, at most.
    float OpenSeconds = 0.0f;
    Vec3 GatePosition{0.0f};
    float GateRadius = 0.0f;
    int AvailableFromCheckpoint = 0;
    int SkipsTo = 0;                   ///< The next checkpoint of runners who take it.
};

/// The rules of one course, by which the referee judges.
struct CourseDefinition
{
    std::string MapId = "parkour.lantern-carnival";
    std::vector<CheckpointDef> Checkpoints;
    std::vector<ShortcutDef> Shortcuts;
    Vec3 FinishPosition{0.0f};
    float FinishRadius = 3.0f;

    // A runner who leaves the box or falls below the height is put back
    Vec3 BoundsMin{-80.0f, -10.0f, -40.0f};
    Vec3 BoundsMax{80.0f, 60.0f, 260.0f};
    float KillHeight = -8.0f;

    // Metres a second, with room for platforms and arms. Faster is refused
    float MaxPlausibleSpeed = 16.0f;
    float MaxPlausibleRiseSpeed = 12.0f;
    float MaxPlausibleFallSpeed = 60.0f;

    float TimeLimitSeconds = 240.0f;
    float CountdownSeconds = 3.0f;
    float LobbyWaitSeconds = 20.0f;    ///< For players who are late.
    float ResultsSeconds = 12.0f;

    /// What is wrong with it, a line each.
    std::vector<std::string> Validate() const;
};

}
