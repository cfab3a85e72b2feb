#pragma once

#include <deque>
#include <limits>
#include <map>
#include <string>
#include <string_view>

#include "games/parkour/logic/course/CourseDefinition.h"
#include "games/parkour/logic/race/RaceTypes.h"

namespace Zuvo::Games::Parkour::Logic
{

struct RunnerEvent
{
    RunnerEventKind Kind = RunnerEventKind::None;
    int Checkpoint = 0;                  ///< The last one passed; 0 when finished or too fast.
    Vec3 CorrectedPosition{0.0f};        ///< Where to put a runner who fell or was too fast.
};

/// One runner as the referee knows them.
struct Runner
{
    std::string UserId;
    int NextCheckpoint = 1;              ///< The count of checkpoints when only the finish is left.
    double LastCheckpointTime = 0.0;
    bool Finished = false;
    double FinishTime = 0.0;             ///< Seconds of the race.
    int64_t FinishTick = 0;
    int Respawns = 0;
    Vec3 LastValidPosition{0.0f};
    double LastValidTime = 0.0;
    bool Connected = true;
    float ActiveSeconds = 0.0f;          ///< With hands on the controls, during the race.
    double LastInputTime = 0.0;
    int Violations = 0;
    float SpeedFactor = 1.0f;
};

/// One line of the results.
struct Standing
{
    int Place = 0;                       ///< 1 is first.
    std::string UserId;
    bool Finished = false;
    double TimeSeconds = 0.0;            ///< 0 for runners who haven't finished.
    int Checkpoints = 0;                 ///< Passed, or skipped by a shortcut.
    int Respawns = 0;
    float ActiveSeconds = 0.0f;
};

/// The referee: watches where everybody is and says who passed, fell, cheated or finished. It moves nobody itself. Runners are never
/// forgotten, so that those who drop find their progress again.
///
/// It goes by two clocks, both in seconds of the session: `now` is the server's, `stepTime` that of the runner's own steps. A bad network
/// has steps played late or in heaps, and by their own clock nobody seems too fast for that.
class RaceTracker
{
public:
    explicit RaceTracker(const CourseDefinition& course) : _course(course), _shortcuts(course.Shortcuts.size()) {}

    // Runners
    /// Adds a runner. One who was here before goes on where they were.
    Runner& AddRunner(const std::string& userId, const Vec3& spawn, double now);
    /// In the order they came.
    const std::deque<Runner>& Runners() const { return _runners; }
    Runner* Get(std::string_view userId);
    /// For cheats that the session allows: that much faster is still plausible. Never below 1.
    void SetSpeedFactor(const std::string& userId, float factor);

    // The race
    void Start(double now);
    /// Before each `Observe`. After a hitch `stepTime` leaps back, and would show several steps in the time of one; the server's clock knows
    /// better. `passed`: its seconds since the last look. `step`: seconds that a step takes.
    void ForgiveHitch(std::string_view userId, double stepTime, double passed, double step);
    /// At most one event an observation.
    RunnerEvent Observe(std::string_view userId, const Vec3& position, double stepTime, int64_t tick);
    /// A runner who fell was put there, a step aside of where `Observe` said: without a word that would look like cheating.
    void NotePlace(std::string_view userId, const Vec3& place);
    void NoteInput(std::string_view userId, double now, float dt);
    std::vector<Standing> Standings() const;

    // The shortcut
    /// True when this press opened it: two different runners, one a switch.
    bool PressSwitch(int shortcutId, bool switchA, std::string_view userId, const Vec3& position, double now);
    bool IsShortcutOpen(int shortcutId, double now) const;

private:
    struct Press
    {
        std::string User;
        double Time = 0.0;
    };
    struct ShortcutState
    {
        Press A, B;
        double OpenUntil = -std::numeric_limits<double>::infinity();
    };

    const Vec3& RespawnPointFor(const Runner& runner) const;
    RunnerEvent Respawn(Runner& runner, double stepTime) const;
    RunnerEvent Violate(Runner& runner) const;
    bool PlausibleMove(const Vec3& way, float dt, float speedFactor) const;
    bool InBounds(const Vec3& p) const;

    const CourseDefinition& _course;
    std::deque<Runner> _runners;
    std::vector<ShortcutState> _shortcuts;    ///< As in the course's list.
    std::map<std::string, float, std::less<>> _speedFactors;
    double _startTime = 0.0;
    bool _started = false;
};

}
