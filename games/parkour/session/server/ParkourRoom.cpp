#include "games/parkour/session/server/ParkourRoom.h"

#include <algorithm>

#include "engine/physics/Physics.h"
#include "engine/world/World.h"
#include "games/parkour/session/ParkourRunner.h"
#include "games/parkour/session/RunnerAgent.h"
#include "platform/core/Log.h"
#include "platform/core/ZuvoLayers.h"

namespace Zuvo::Games::Parkour
{

using namespace Platform;

ParkourRoom::ParkourRoom(ParkourRunner& session, const SessionAssignment& assignment)
    : Session(session), _layout(session.Layout()), _tracker(_layout->Definition), _round(_layout->Definition, session.ServerTime()),
      _gate(assignment.Gate()), _capacity(std::max(1, assignment.Capacity))
{
    for (const std::string& problem : _layout->Definition.Validate())
        Log::Error("[parkour] Course invalid: " + problem);
    Session.PhaseStartedAt = Session.ServerTime();
}

void ParkourRoom::Tick()
{
    _steps.Add(Session.InWorld().FrameSeconds());
    while (!_over && _steps.Take())
    {
        ++_tick;
        Referee();
    }
}

// Players

bool ParkourRoom::HasSeat() const
{
    return !_over && Session.Phase < RacePhase::Racing && _runners.Count() < _capacity;
}

const Vec3& ParkourRoom::SpawnPoint(int index) const
{
    return _layout->SpawnPoints[static_cast<size_t>(index) % _layout->SpawnPoints.size()];
}

void ParkourRoom::PlayerJoined(const PlayerIdentity& player)
{
    RunnerAgent* const back = _runners.Return(player);
    const Vec3 place = back ? back->Owner().Position() : SpawnPoint(_spawned);
    const Runner& runner = _tracker.AddRunner(player.UserId, place, Session.ServerTime());
    if (!back)
        _runners.Join(Session.InWorld(), player, {ParkourRunner::PlayerTemplate, place},
                      [this](RunnerAgent& agent) { agent.RunnerIndex = _spawned++; });
    else if (runner.NextCheckpoint > 1)    // perhaps in another process, which knows nothing of the race so far
        back->Notify(RunnerEventKind::Checkpoint, runner.NextCheckpoint - 1);
}

void ParkourRoom::PlayerDisconnected(const PlayerIdentity& player)
{
    if (Runner* runner = _tracker.Get(player.UserId))
        runner->Connected = false;
}

void ParkourRoom::PlayerLeft(const PlayerIdentity& player)
{
    PlayerDisconnected(player);
    if (!_runners.Leave(player.UserId) || _runners.Count() > 0 || _over || Session.Phase < RacePhase::Racing)
        return;
    // Whoever has won may go home at once, and bots follow: it was a race all the same.
    if (std::ranges::any_of(_tracker.Runners(), &Runner::Finished))
        FinishRace();
    else
        AbortRace();
}

void ParkourRoom::CheatSpeed(const PlayerIdentity& player, bool on)
{
    _tracker.SetSpeedFactor(player.UserId, on ? Platform::Logic::CheatRules::SpeedFactor : 1.0f);
}

void ParkourRoom::NoteInput(const std::string& userId, float dt)
{
    _tracker.NoteInput(userId, Session.ServerTime(), dt);
}

// The race

int ParkourRoom::ReadyRunners()
{
    return static_cast<int>(std::ranges::count_if(_runners.All(), [this](const auto& entry)
    {
        const auto& [userId, agent] = entry;
        const Runner* runner = _tracker.Get(userId);
        return runner && runner->Connected && agent.Motor()->LastPlayedSeq() >= ReadyInputs;
    }));
}

bool ParkourRoom::EveryoneDone(double now) const
{
    const auto& runners = _tracker.Runners();
    const auto isBot = [this](const Runner& r)
    {
        const RunnerAgent* const agent = _runners.Find(r.UserId);
        return agent && agent->Player()->IsBot();
    };
    // People who have finished don't wait for bots.
    const bool personWaits = std::ranges::any_of(runners, [&](const Runner& r) { return r.Finished && !isBot(r); });
    // Runners who have lost the line keep their seat for a while, and may be back at any moment.
    const auto stillRuns = [&](const Runner& r)
    { return _runners.Find(r.UserId) && !r.Finished && now - r.LastInputTime < AfkSeconds && !(personWaits && isBot(r)); };
    return std::ranges::any_of(runners, &Runner::Finished) && std::ranges::none_of(runners, stillRuns);
}

void ParkourRoom::Referee()
{
    const double now = Session.ServerTime();
    const int connected = static_cast<int>(std::ranges::count_if(_tracker.Runners(), &Runner::Connected));
    const auto isHere = [this](const std::string& userId)
    {
        const Runner* runner = _tracker.Get(userId);
        return runner && runner->Connected;
    };
    const int expected = std::max(1, connected + _gate.Missing(isHere, now));
    const bool inLobby = _round.Phase() == RacePhase::WaitingForPlayers;
    if (_round.Update(now, inLobby ? ReadyRunners() : _runners.Count(), expected, EveryoneDone(now)) && !EnterPhase(now))
        return;
    const double passed = now - std::exchange(_judgedAt, now);
    for (const auto& [userId, agent] : _runners.All())
        Judge(agent, userId, now, passed);
}

bool ParkourRoom::EnterPhase(double now)
{
    Session.Phase = _round.Phase();
    Session.PhaseStartedAt = now;
    if (Session.Phase == RacePhase::Racing)
    {
        _tracker.Start(now);
        Session.RaceStartedAt = now;
        Session.MarkStarted();
    }
    if (Session.Phase != RacePhase::Results)
        return true;
    PublishStandings();
    LineUpFinishers();
    FinishRace();
    return false;
}

void ParkourRoom::Judge(RunnerAgent& agent, const std::string& userId, double now, double passed)
{
    const Vec3 position = agent.Owner().Position();
    if (Session.Phase != RacePhase::Racing)
    {
        if (position.y < _layout->KillHeight())
            agent.Motor()->ServerTeleport(SpawnPoint(agent.RunnerIndex), 0.0f);
        return;
    }
    if (_layout->HasShortcut)
        PressSwitches(userId, position, now);

    const double stepTime = agent.Motor()->State().Time;
    _tracker.ForgiveHitch(userId, stepTime, passed, PredictedMotor::Step);
    RunnerEvent event = _tracker.Observe(userId, position, stepTime, _tick);
    // The referee is done with whoever has finished: should they hop off the last deck, they cheer on from there, not from the start.
    if (const Runner* runner = _tracker.Get(userId); runner && runner->Finished && position.y < _layout->KillHeight())
        return agent.Motor()->ServerTeleport(FreePlace(_layout->Finish(), agent), 0.0f);
    switch (event.Kind)
    {
    case RunnerEventKind::None: return;
    case RunnerEventKind::Finished:
        PublishStandings();
        return Session.FinishedRpc.ToAll(agent.RunnerIndex);
    case RunnerEventKind::FellOut:
        event.CorrectedPosition = FreePlace(event.CorrectedPosition, agent);
        _tracker.NotePlace(userId, event.CorrectedPosition);
        [[fallthrough]];
    case RunnerEventKind::SpeedViolation: agent.Motor()->ServerTeleport(event.CorrectedPosition, 0.0f); break;
    case RunnerEventKind::Checkpoint:
    case RunnerEventKind::ShortcutTaken: break;
    }
    agent.Notify(event.Kind, event.Checkpoint);
}

Vec3 ParkourRoom::FreePlace(const Vec3& wanted, const RunnerAgent& comer) const
{
    constexpr float Apart = 1.0f;    // metres
    const auto isFree = [&](const Vec3& place)
    {
        const auto standsThere = [&](const auto& entry)
        { return &entry.second != &comer && glm::distance(entry.second.Owner().Position(), place) < 0.9f * Apart; };
        return std::ranges::none_of(_runners.All(), standsThere) &&
               Physics::In(Session.InWorld()).IsBlocked(place + Up * 0.5f, place - Up * 0.5f, ZuvoLayers::SolidMask());
    };
    for (const Vec3& aside : {Zero, Right, -Right, -Forward, Right - Forward, -Right - Forward, Forward})
        if (isFree(wanted + aside * Apart))
            return wanted + aside * Apart;
    return wanted;
}

void ParkourRoom::PressSwitches(const std::string& userId, const Vec3& position, double now)
{
    const ShortcutDef& shortcut = _layout->Definition.Shortcuts.front();
    for (const bool isA : {true, false})
    {
        if (glm::distance(position, isA ? _layout->SwitchA : _layout->SwitchB) >= shortcut.SwitchRadius ||
            !_tracker.PressSwitch(shortcut.Id, isA, userId, position, now))
            continue;
        // Two who stay on their switches press them anew in each step: it stays open, and is news only once.
        const bool isNews = now >= Session.ShortcutOpenUntil;
        Session.ShortcutOpenUntil = now + shortcut.OpenSeconds;
        if (isNews)
            Session.ShortcutRpc.ToAll();
    }
}

void ParkourRoom::PublishStandings()
{
    Session.Standings.Clear();
    for (const Standing& s : _tracker.Standings())
        if (const RunnerAgent* agent = _runners.Find(s.UserId))
            Session.Standings.Add({static_cast<uint8_t>(s.Place), s.Finished, static_cast<float>(s.TimeSeconds),
                                   static_cast<uint8_t>(s.Checkpoints), agent->OwnerClientId(), agent->RunnerIndex});
}

/// Left and right of the results, with their faces to the players.
void ParkourRoom::LineUpFinishers()
{
    constexpr Vec3 Spots[] = {{-3.2f, 0, -3.6f}, {3.2f, 0, -3.6f}, {-4.7f, 0, -4.2f}, {4.7f, 0, -4.2f},
                              {-2.9f, 0, -5.2f}, {2.9f, 0, -5.2f}, {-5.3f, 0, -5.4f}, {5.3f, 0, -5.4f}};
    if (_layout->UserMade)
        return;    // nobody knows how much room there is
    for (size_t i = 0; const Standing& s : _tracker.Standings())
        if (const RunnerAgent* agent = _runners.Find(s.UserId); s.Finished && agent)
            agent->Motor()->ServerTeleport(_layout->Finish() + Spots[i++ % std::size(Spots)], 0.0f);
}

void ParkourRoom::FinishRace()
{
    _over = true;
    GameOutcome outcome{"completed", static_cast<float>(Session.ServerTime() - Session.RaceStartedAt), {}};
    for (const Standing& s : _tracker.Standings())
    {
        PlayerOutcome player{.UserId = s.UserId, .Completed = s.Finished, .ActiveSeconds = s.ActiveSeconds, .Placement = s.Place};
        player.Stats = {{"respawns", s.Respawns}, {"checkpoints", s.Checkpoints}};
        if (s.Finished)
            player.Stats["finishTimeMs"] = RoundToInt(s.TimeSeconds * 1000.0);
        outcome.Players.push_back(std::move(player));
    }
    Session.Finish(outcome);
}

void ParkourRoom::AbortRace()
{
    _over = true;
    Session.Finish({"aborted", static_cast<float>(Session.ServerTime() - Session.RaceStartedAt), {}});
}

}
