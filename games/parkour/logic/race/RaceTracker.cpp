/*
 * Judges the positions of runners step by step and keeps their progress, penalties and times.
 * `Observe` is the centre: it first rejects places and moves that can't be, then looks for an open
 * shortcut, the next checkpoint or the finish, and reports at most one event. `PressSwitch` opens
 * the shortcuts that `Observe` looks at, so both must be given times of the same clock. `Start`
 * has to run before the race is observed, because finish times count from it.
 */
#include "games/parkour/logic/race/RaceTracker.h"

#include <algorithm>
#include <tuple>

#include "platform/logic/Flat.h"

namespace Zuvo::Games::Parkour::Logic
{

using Platform::Logic::Flat::DistanceXZ;

namespace
{

constexpr float SpeedMargin = 1.25f;          ///< Positions are seen in steps, not as they were run.
constexpr double ForgetMoveAfter = 1.0;       ///< Seconds. Whoever wasn't seen for this long may be anywhere.
constexpr float GateHeight = 4.0f;

// A flat circle with extra room in height: with a radius of 3, up to 5 above or below the centre
// still counts.
bool Reached(const Vec3& p, const Vec3& center, float radius)
{
    return DistanceXZ(p, center) <= radius && std::abs(p.y - center.y) <= radius + 2.0f;
}

}

Runner* RaceTracker::Get(std::string_view userId)
{
    const auto found = std::find_if(_runners.begin(), _runners.end(), [&](const Runner& r) { return r.UserId == userId; });
    return found == _runners.end() ? nullptr : &*found;
}

Runner& RaceTracker::AddRunner(const std::string& userId, const Vec3& spawn, double now)
{
    // Whoever comes back keeps their progress and times; `spawn` and `now` are used for new
    // runners only.
    if (Runner* back = Get(userId))
    {
        back->Connected = true;
        return *back;
    }
    const auto factor = _speedFactors.find(userId);
    return _runners.emplace_back(Runner{.UserId = userId, .LastCheckpointTime = now, .LastValidPosition = spawn, .LastValidTime = now,
                                        .LastInputTime = now, .SpeedFactor = factor == _speedFactors.end() ? 1.0f : factor->second});
}

void RaceTracker::SetSpeedFactor(const std::string& userId, float factor)
{
    // Kept by user id as well, so that a factor set before the runner joins is picked up by
    // `AddRunner`. Factors below 1 are raised to 1.
    const float allowed = _speedFactors[userId] = std::max(1.0f, factor);
    if (Runner* runner = Get(userId))
        runner->SpeedFactor = allowed;
}

void RaceTracker::Start(double now)
{
    _startTime = now;
    _started = true;
    for (Runner& runner : _runners)
    {
        runner.LastCheckpointTime = now;
        // Two seconds back is beyond `ForgetMoveAfter`, so the first position after the start
        // isn't measured against an old one.
        runner.LastValidTime = now - 2.0 * ForgetMoveAfter;    // they may have walked about behind the gate
    }
}

void RaceTracker::NoteInput(std::string_view userId, double now, float dt)
{
    Runner* runner = Get(userId);
    if (!runner || runner->Finished)
        return;
    runner->LastInputTime = now;
    // Time in the lobby doesn't count as active, though the input itself is noted there too.
    if (_started)
        runner->ActiveSeconds += dt;
}

const Vec3& RaceTracker::RespawnPointFor(const Runner& runner) const
{
    // The last checkpoint reached is one before the next: with 3 as the next, it is index 2. The
    // lower bound of 1 gives the first one to a runner who has reached none. The course needs at
    // least one checkpoint.
    const auto last = std::clamp<size_t>(static_cast<size_t>(runner.NextCheckpoint), 1, _course.Checkpoints.size()) - 1;
    return _course.Checkpoints[last].RespawnPoint;
}

RunnerEvent RaceTracker::Respawn(Runner& runner, double stepTime) const
{
    ++runner.Respawns;
    // The respawn point becomes the last valid place, so that being put back there doesn't look
    // like an impossible move.
    runner.LastValidPosition = RespawnPointFor(runner);
    runner.LastValidTime = stepTime;
    return {RunnerEventKind::FellOut, runner.NextCheckpoint - 1, runner.LastValidPosition};
}

RunnerEvent RaceTracker::Violate(Runner& runner) const
{
    ++runner.Violations;
    return {RunnerEventKind::SpeedViolation, 0, runner.LastValidPosition};
}

// Sideways, upward and downward speed have separate limits, and the factor widens only the first.
// With a plausible speed of 10 and a factor of 1.2 the limit is 10 × 1.25 × 1.2 = 15. `dt` must be
// above zero.
bool RaceTracker::PlausibleMove(const Vec3& way, float dt, float speedFactor) const
{
    const float speed = std::sqrt(way.x * way.x + way.z * way.z) / dt;
    return speed <= _course.MaxPlausibleSpeed * SpeedMargin * std::max(1.0f, speedFactor) &&
           way.y / dt <= _course.MaxPlausibleRiseSpeed * SpeedMargin && -way.y / dt <= _course.MaxPlausibleFallSpeed;
}

bool RaceTracker::InBounds(const Vec3& p) const
{
    return Bounds{_course.BoundsMin, _course.BoundsMax}.Contains(p);
}

void RaceTracker::ForgiveHitch(std::string_view userId, double stepTime, double passed, double step)
{
    // Takes effect when `Observe` follows with the same `stepTime`. With steps of 0.05 and 0.2
    // passed, a runner last seen at 9.95 is set to 9.8 at time 10, so the move is measured over
    // 0.2 seconds. One seen at 9.97 is set to 10, and a `dt` of zero skips the check. `min` keeps
    // a longer gap from being shortened.
    if (Runner* runner = Get(userId))
        runner->LastValidTime = stepTime - runner->LastValidTime < 0.9 * step ? stepTime : std::min(runner->LastValidTime, stepTime - passed);
}

RunnerEvent RaceTracker::Observe(std::string_view userId, const Vec3& position, double stepTime, int64_t tick)
{
    Runner* const found = Get(userId);
    if (!found || found->Finished)
        return {};
    Runner& runner = *found;
    if (position.y < _course.KillHeight || !InBounds(position))
        return Respawn(runner, stepTime);
    // Moves are measured from the last accepted position. Without time between the two, or after a
    // second or more, there is no speed to judge and the position is taken as it is.
    if (const double dt = stepTime - runner.LastValidTime; dt > 0.0 && dt < ForgetMoveAfter &&
        !PlausibleMove(position - runner.LastValidPosition, static_cast<float>(dt), runner.SpeedFactor))
        return Violate(runner);
    runner.LastValidPosition = position;
    runner.LastValidTime = stepTime;

    // `_shortcuts` holds the state and `_course.Shortcuts` the definition under the same index.
    for (size_t i = 0; i < _shortcuts.size(); ++i)
    {
        const ShortcutDef& shortcut = _course.Shortcuts[i];
        // The gate works only for those who have got far enough and would still gain by it. If it
        // is available from 2 and skips to 5, runners whose next checkpoint is 3 or 4 may take it.
        if (stepTime < _shortcuts[i].OpenUntil && runner.NextCheckpoint - 1 >= shortcut.AvailableFromCheckpoint &&
            runner.NextCheckpoint < shortcut.SkipsTo && DistanceXZ(position, shortcut.GatePosition) <= shortcut.GateRadius &&
            std::abs(position.y - shortcut.GatePosition.y) < GateHeight)
        {
            runner.NextCheckpoint = shortcut.SkipsTo;
            // The shortest allowed time to the next checkpoint now counts from the gate.
            runner.LastCheckpointTime = stepTime;
            return {RunnerEventKind::ShortcutTaken, shortcut.SkipsTo - 1};
        }
    }

    if (runner.NextCheckpoint < static_cast<int>(_course.Checkpoints.size()))
    {
        const CheckpointDef& next = _course.Checkpoints[static_cast<size_t>(runner.NextCheckpoint)];
        if (!Reached(position, next.Position, next.Radius))
            return {};
        if (stepTime - runner.LastCheckpointTime < next.MinSecondsFromPrevious)
        {
            // Set before `Violate`, which copies this place into its event. `NextCheckpoint` isn't
            // raised, so the checkpoint has to be reached again.
            runner.LastValidPosition = RespawnPointFor(runner);
            return Violate(runner);
        }
        runner.LastCheckpointTime = stepTime;
        ++runner.NextCheckpoint;
        return {RunnerEventKind::Checkpoint, next.Index};
    }

    // Reached only once no checkpoint is left, so the finish doesn't count before that.
    if (!Reached(position, _course.FinishPosition, _course.FinishRadius))
        return {};
    runner.Finished = true;
    runner.FinishTime = stepTime - _startTime;
    runner.FinishTick = tick;
    return {RunnerEventKind::Finished};
}

void RaceTracker::NotePlace(std::string_view userId, const Vec3& place)
{
    // The time stays as it was, so the next move is still measured from the last accepted time.
    if (Runner* runner = Get(userId))
        runner->LastValidPosition = place;
}

bool RaceTracker::PressSwitch(int shortcutId, bool switchA, std::string_view userId, const Vec3& position, double now)
{
    for (size_t i = 0; i < _shortcuts.size(); ++i)
    {
        const ShortcutDef& shortcut = _course.Shortcuts[i];
        if (shortcut.Id != shortcutId)
            continue;
        if (!Get(userId) || DistanceXZ(position, switchA ? shortcut.SwitchA : shortcut.SwitchB) > shortcut.SwitchRadius)
            return false;
        // Binds by position, so it depends on the order of members in the shortcut's state. A new
        // press replaces the older one on that switch.
        auto& [a, b, openUntil] = _shortcuts[i];
        (switchA ? a : b) = {std::string(userId), now};
        // Two different runners are needed. With a window of 2 seconds, presses at 10 and 11.5
        // open the gate; at 10 and 12.5 they don't, but the later one stays and can pair with a
        // new press on the other switch.
        if (a.User.empty() || b.User.empty() || a.User == b.User || std::abs(a.Time - b.Time) > shortcut.PairWindowSeconds)
            return false;
        // Both presses are used up, so opening the gate again takes two new ones.
        a.User.clear();
        b.User.clear();
        openUntil = now + shortcut.OpenSeconds;
        return true;
    }
    return false;
}

bool RaceTracker::IsShortcutOpen(int shortcutId, double now) const
{
    for (size_t i = 0; i < _shortcuts.size(); ++i)
        if (_course.Shortcuts[i].Id == shortcutId)
            return now < _shortcuts[i].OpenUntil;
    return false;
}

std::vector<Standing> RaceTracker::Standings() const
{
    std::vector<const Runner*> order;
    for (const Runner& runner : _runners)
        order.push_back(&runner);
    // Swapping a and b for `NextCheckpoint` puts the higher number first, while the other keys
    // rise. The user id comes last to settle ties, so the order doesn't depend on who joined
    // first.
    std::sort(order.begin(), order.end(), [](const Runner* a, const Runner* b)
    {
        if (a->Finished != b->Finished)
            return a->Finished;
        // The fastest finisher first; then those who got further, and who got there first.
        return a->Finished ? std::tie(a->FinishTime, a->FinishTick, a->Respawns, a->UserId) <
                                 std::tie(b->FinishTime, b->FinishTick, b->Respawns, b->UserId)
                           : std::tie(b->NextCheckpoint, a->LastCheckpointTime, a->UserId) <
                                 std::tie(a->NextCheckpoint, b->LastCheckpointTime, b->UserId);
    });

    std::vector<Standing> standings;
    // The place is the number already listed plus one, so equal times still get different places.
    for (const Runner* r : order)
        standings.push_back({static_cast<int>(standings.size()) + 1, r->UserId, r->Finished, r->Finished ? r->FinishTime : 0.0,
                             r->NextCheckpoint - 1, r->Respawns, r->ActiveSeconds});
    return standings;
}

}
