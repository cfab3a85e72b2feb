#pragma once

#include <memory>
#include <string>
#include <vector>

#include "games/parkour/logic/course/CourseDefinition.h"
#include "games/parkour/logic/course/CourseLook.h"
#include "games/parkour/logic/course/CoursePieces.h"

namespace Zuvo::Games::Parkour::Logic
{

/// A whole course: what it is made of, where to run, how it looks. The five of the game and those of players come to the same
/// form, and nothing asks later which it was. Once made it never changes.
struct CourseLayout
{
    CourseDefinition Definition;
    CourseLook Look;

    std::vector<StaticBlock> Blocks;
    std::vector<MovingPlatform> Movers;
    std::vector<Sweeper> Sweepers;
    std::vector<TimedPlatform> Blinkers;
    std::vector<StaticBlock> StartGates;     ///< Closed until the race begins.
    std::vector<Vec3> CheckpointMarkers;     ///< Levels of players only: elsewhere the beam over the next one says it.
    std::vector<Vec3> SpawnPoints;           ///< One a runner.
    float FinishArchHalfWidth = 4.0f;

    // Two switches and a bridge that stands while the shortcut is open
    bool HasShortcut = false;
    Vec3 SwitchA{0.0f}, SwitchB{0.0f}, ShortcutGate{0.0f};
    StaticBlock ShortcutBridge, ShortcutBridgeEnd;

    int Legs = 1;             ///< How many times the course's section comes, one behind the other,
    float LegPitch = 0.0f;    ///< and how far apart.

    bool UserMade = false;
    std::string Name;         ///< The name of a player's level. The others have theirs in the catalogue.

    float KillHeight() const { return Definition.KillHeight; }
    const Vec3& Finish() const { return Definition.FinishPosition; }
    /// Besides the start.
    int CheckpointCount() const { return static_cast<int>(Definition.Checkpoints.size()) - 1; }
    /// Where to run from this checkpoint: to the next, in the end to the finish.
    const Vec3& GoalAfter(int checkpoint) const;
    /// The leg that begins with this checkpoint, from 1; 0 for one in the middle of a leg, and on courses without legs.
    int LegStartedAt(int checkpoint) const;

    /// How far the pieces move a body during the step that ends at that time: platforms carry, arms shove.
    Vec3 Displacement(const Vec3& p, double t, float dt) const;
    /// The platform that carries a body there, or none.
    const MovingPlatform* RiddenAt(const Vec3& p, double t) const;
    /// The plain deck closest below a point; the first block when there is none.
    const StaticBlock& DeckUnder(const Vec3& p) const;
};

using Course = std::shared_ptr<const CourseLayout>;

}
