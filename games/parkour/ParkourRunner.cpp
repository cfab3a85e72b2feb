/*
 * Runs a parkour race on the server. ServerBegin sets up the layout, the RaceTracker with each
 * runner's progress and the RaceRound with the phases, and has to come before players join. Update
 * cuts frame time into steps; in each, Referee lets the round decide the phase and then has Judge
 * compare every agent with the tracker. FinishRace and AbortRace both set _over, which stops the
 * steps and keeps new players out.
 */
#include "games/parkour/ParkourRunner.h"

#include <algorithm>

#include "engine/world/World.h"
#include "games/parkour/RunnerAgent.h"
#include "games/parkour/logic/course/BuiltinCourses.h"
#include "platform/core/Log.h"
#include "platform/logic/GameIds.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Games::Parkour
{

using namespace Platform;

std::string ParkourRunner::GameId() const
{
    return std::string(Platform::Logic::GameIds::Parkour);
}

void ParkourRunner::Created()
{
    GameRunner::Created();
    WorldSlot<ParkourRunner>::Set(*this);
}

// Players

void ParkourRunner::ServerBegin(const SessionAssignment& assignment)
{
    _gate = assignment.Gate();
    _capacity = std::max(1, assignment.Capacity);
    // A layout that is already set is kept; the default course is just the fallback.
    if (!_layout)
        UseLayout(BuiltinCourses::Default());
    const CourseDefinition& rules = _layout->Definition;
    // Problems are logged and the race goes on with the course as it is.
    for (const std::string& problem : rules.Validate())
        Log::Error("[parkour] Course invalid: " + problem);
    _tracker = std::make_unique<RaceTracker>(rules);
    _round = std::make_unique<RaceRound>(rules, ServerTime());
    PhaseStartedAt = ServerTime();
}

bool ParkourRunner::ServerAcceptsNewPlayers() const
{
    // Relies on the order of RacePhase: waiting and countdown come before Racing, the results
    // after it.
    return !_over && Phase < RacePhase::Racing && _runners.Count() < _capacity;
}

const Vec3& ParkourRunner::SpawnPoint(int index) const
{
    // Wraps round when there are more runners than points: with 8 points, index 9 gets point 1.
    // The list must not be empty, or this divides by zero.
    return _layout->SpawnPoints[static_cast<size_t>(index) % _layout->SpawnPoints.size()];
}

void ParkourRunner::ServerPlayerJoined(const PlayerIdentity& player)
{
    // A returning player still has an agent and keeps its position and index. A new one is placed
    // by _spawned, and the callback gives the agent that same number before counting on.
    RunnerAgent* const back = _runners.Return(player);
    const Vec3 place = back ? back->Owner().Position() : SpawnPoint(_spawned);
    const Runner& runner = _tracker->AddRunner(player.UserId, place, ServerTime());
    if (!back)
        _runners.Join(InWorld(), player, {PlayerTemplate, place}, [this](RunnerAgent& agent) { agent.RunnerIndex = _spawned++; });
    else if (runner.NextCheckpoint > 1)    // perhaps in another process, which knows nothing of the race so far
        back->Notify(RunnerEventKind::Checkpoint, runner.NextCheckpoint - 1);
}

void ParkourRunner::ServerPlayerDisconnected(const PlayerIdentity& player)
{
    // The runner is marked and not removed, so its progress is there for a return and for the
    // results.
    if (Runner* runner = _tracker->Get(player.UserId))
        runner->Connected = false;
}

void ParkourRunner::ServerPlayerLeft(const PlayerIdentity& player)
{
    ServerPlayerDisconnected(player);
    // Aborts when the last runner leaves during the race. Before the race an empty session simply
    // goes on waiting, and after its end _over prevents a second Finish.
    if (_runners.Leave(player.UserId) && _runners.Count() == 0 && !_over && Phase >= RacePhase::Racing)
        AbortRace();
}

void ParkourRunner::ServerCheatSpeed(const PlayerIdentity& player, bool on)
{
    if (_tracker)
        _tracker->SetSpeedFactor(player.UserId, on ? Platform::Logic::CheatRules::SpeedFactor : 1.0f);
}

void ParkourRunner::ServerNoteInput(const std::string& userId, float dt)
{
    if (_tracker)
        _tracker->NoteInput(userId, ServerTime(), dt);
}

// The race

int ParkourRunner::ReadyRunners()
{
    return static_cast<int>(std::ranges::count_if(_runners.All(), [this](const auto& entry)
    {
        const auto& [userId, agent] = entry;
        const Runner* runner = _tracker->Get(userId);
        // Being connected is not enough: the motor must have played ReadyInputs inputs, which
        // shows that the player's game is up and sending.
        return runner && runner->Connected && agent.Motor()->LastPlayedSeq() >= ReadyInputs;
    }));
}

bool ParkourRunner::EveryoneDone(double now) const
{
    const auto& runners = _tracker->Runners();
    // Whoever gave no input for AfkSeconds does not hold up the end. Still, at least one must have
    // finished: with one finisher and two idle runners the race is done, with three idle ones it
    // is not.
    const auto stillRuns = [now](const Runner& r) { return r.Connected && !r.Finished && now - r.LastInputTime < AfkSeconds; };
    return std::ranges::any_of(runners, &Runner::Finished) && std::ranges::none_of(runners, stillRuns);
}

void ParkourRunner::Referee()
{
    const double now = ServerTime();
    const int connected = static_cast<int>(std::ranges::count_if(_tracker->Runners(), &Runner::Connected));
    const auto isHere = [this](const std::string& userId)
    {
        const Runner* runner = _tracker->Get(userId);
        return runner && runner->Connected;
    };
    // Counts those here and those the gate still waits for, and at least one, so an empty session
    // does not pass for a complete one.
    const int expected = std::max(1, connected + _gate.Missing(isHere, now));
    const bool inLobby = _round->Phase() == RacePhase::WaitingForPlayers;
    // In the lobby the runners that are ready count, later those connected. EnterPhase returns
    // false once the race is over, and then there is nothing left to judge.
    if (_round->Update(now, inLobby ? ReadyRunners() : connected, expected, EveryoneDone(now)) && !EnterPhase(now))
        return;
    for (const auto& [userId, agent] : _runners.All())
        Judge(agent, userId, now);
}

// Copies the round's new phase to the shared fields and does what belongs to it. Returns false for
// the results, which end the game.
bool ParkourRunner::EnterPhase(double now)
{
    Phase = _round->Phase();
    PhaseStartedAt = now;
    if (Phase == RacePhase::Racing)
    {
        _tracker->Start(now);
        RaceStartedAt = now;
        MarkStarted();
    }
    if (Phase != RacePhase::Results)
        return true;
    PublishStandings();
    LineUpFinishers();
    FinishRace();
    return false;
}

void ParkourRunner::Judge(RunnerAgent& agent, const std::string& userId, double now)
{
    const Vec3 position = agent.Owner().Position();
    // Outside the race there are no checkpoints or violations; whoever falls below the course is
    // just put back on the own spawn point.
    if (Phase != RacePhase::Racing)
    {
        if (position.y < _layout->KillHeight())
            agent.Motor()->ServerTeleport(SpawnPoint(agent.RunnerIndex), 0.0f);
        return;
    }
    if (_layout->HasShortcut)
        PressSwitches(userId, position, now);

    // By the clock of the runner's own steps, which a bad network plays late or in heaps: nobody seems too fast for that.
    const RunnerEvent event = _tracker->Observe(userId, position, agent.Motor()->State().Time, _tick);
    switch (event.Kind)
    {
    case RunnerEventKind::None: return;
    case RunnerEventKind::Finished:
        PublishStandings();
        // A finish is told to everyone and skips the Notify below, which reaches just the runner's
        // owner.
        return FinishedRpc.ToAll(agent.RunnerIndex);
    case RunnerEventKind::FellOut:
    case RunnerEventKind::SpeedViolation: agent.Motor()->ServerTeleport(event.CorrectedPosition, 0.0f); break;
    case RunnerEventKind::Checkpoint:
    case RunnerEventKind::ShortcutTaken: break;
    }
    agent.Notify(event.Kind, event.Checkpoint);
}

void ParkourRunner::PressSwitches(const std::string& userId, const Vec3& position, double now)
{
    // Needs at least one shortcut; Judge checks HasShortcut before it calls this.
    const ShortcutDef& shortcut = _layout->Definition.Shortcuts.front();
    for (const bool isA : {true, false})
    {
        if (glm::distance(position, isA ? _layout->SwitchA : _layout->SwitchB) >= shortcut.SwitchRadius ||
            !_tracker->PressSwitch(shortcut.Id, isA, userId, position, now))
            continue;
        // Two who stay on their switches press them anew in each step: it stays open, and is news only once.
        const bool isNews = now >= ShortcutOpenUntil;
        ShortcutOpenUntil = now + shortcut.OpenSeconds;
        if (isNews)
            ShortcutRpc.ToAll();
    }
}

bool ParkourRunner::GateClosed(double time) const
{
    // In the countdown the answer depends on the time asked about: with a countdown of 3 seconds
    // begun at 50, 52.9 is closed and 53 is open, even if Phase has not changed yet.
    if (Phase == RacePhase::Countdown && _layout)
        return time < PhaseStartedAt + _layout->Definition.CountdownSeconds;
    return Phase < RacePhase::Racing;
}

void ParkourRunner::PublishStandings()
{
    Standings.Clear();
    // Runners whose agent is gone are left out here, while FinishRace still reports them.
    for (const Standing& s : _tracker->Standings())
        if (const RunnerAgent* agent = _runners.Find(s.UserId))
            Standings.Add({static_cast<uint8_t>(s.Place), s.Finished, static_cast<float>(s.TimeSeconds), static_cast<uint8_t>(s.Checkpoints),
                           agent->OwnerClientId(), agent->RunnerIndex});
}

/// Left and right of the results, with their faces to the players.
void ParkourRunner::LineUpFinishers()
{
    constexpr Vec3 spots[] = {{-3.2f, 0, -3.6f}, {3.2f, 0, -3.6f}, {-4.7f, 0, -4.2f}, {4.7f, 0, -4.2f},
                              {-2.9f, 0, -5.2f}, {2.9f, 0, -5.2f}, {-5.3f, 0, -5.4f}, {5.3f, 0, -5.4f}};
    if (_layout->UserMade)
        return;    // nobody knows how much room there is
    for (size_t i = 0; const Standing& s : _tracker->Standings())
        if (const RunnerAgent* agent = _runners.Find(s.UserId); s.Finished && agent)
            agent->Motor()->ServerTeleport(_layout->Finish() + spots[i++ % std::size(spots)], 0.0f);
}

void ParkourRunner::FinishRace()
{
    _over = true;
    GameOutcome outcome{"completed", static_cast<float>(ServerTime() - RaceStartedAt), {}};
    for (const Standing& s : _tracker->Standings())
    {
        PlayerOutcome player{.UserId = s.UserId, .Completed = s.Finished, .ActiveSeconds = s.ActiveSeconds, .Placement = s.Place};
        player.Stats = {{"respawns", s.Respawns}, {"checkpoints", s.Checkpoints}};
        // Without a finish there is no finish time in the stats, rather than a zero that would
        // look like a record.
        if (s.Finished)
            player.Stats["finishTimeMs"] = RoundToInt(s.TimeSeconds * 1000.0);
        outcome.Players.push_back(std::move(player));
    }
    Finish(outcome);
}

void ParkourRunner::AbortRace()
{
    _over = true;
    Finish({"aborted", static_cast<float>(ServerTime() - RaceStartedAt), {}});
}

// Gives null for a runner who is not listed. The pointer leads into Standings, so it must not be
// kept past the next PublishStandings.
const StandingNet* ParkourRunner::StandingOf(int runnerIndex) const
{
    const auto found = std::ranges::find(Standings, runnerIndex, &StandingNet::RunnerIndex);
    return found == Standings.end() ? nullptr : &*found;
}

// Each frame

void ParkourRunner::Update()
{
    if (!IsSpawned())
        return;
    // Stands before the server check, so clients also fall back to a built-in course when the
    // deadline passes.
    if (_mapDeadline && InWorld().Time() >= *_mapDeadline)
        UseBuiltin(MapId->View());
    if (!IsServer() || !_round)
        return;
    _steps.Add(InWorld().FrameSeconds());
    // One frame may hold several steps or none. _over is tested before each, so a race that ends
    // in mid-frame gets no further step.
    while (!_over && _steps.Take())
    {
        ++_tick;
        Referee();
    }
}

}
