#include "games/scp/session/ScpRunner.h"

#include <algorithm>

#include <fmt/format.h>

#include "games/scp/session/EventNames.h"
#include "games/scp/session/ScpAgent.h"
#include "platform/core/Log.h"
#include "platform/logic/Flat.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

/// Above the floor: who is put right onto it could sink in.
constexpr float SpawnHeight = 0.05f;

std::string_view NameOf(SiteOutcome outcome)
{
    return outcome == SiteOutcome::Victory ? "victory" : outcome == SiteOutcome::Defeat ? "defeat" : "aborted";
}

std::string_view NameOf(StageFlavor flavor)
{
    constexpr std::string_view names[] = {"Normal", "Emergency", "Long"};
    return names[static_cast<size_t>(flavor)];
}

PlayerOutcome OutcomeOf(const SitePlayer& p, const SiteMatch& match)
{
    PlayerOutcome player{.UserId = p.Id,
                         .Completed = match.Outcome == SiteOutcome::Victory && p.Present,
                         .ActiveSeconds = std::min(p.ActiveSeconds, match.Elapsed)};
    if (player.Completed)
        player.Score = match.Spec.Stage;
    player.Stats = {{"fusesFound", p.FusesFound},
                    {"fusesDelivered", p.FusesDelivered},
                    {"timesTaken", p.TimesTaken},
                    {"escaped", p.Escaped},
                    {"timesPulled", p.TimesPulled}};
    return player;
}

}

void ScpRunner::Created()
{
    GameRunner::Created();
    WorldSlot<ScpRunner>::Set(*this);
    Doors.Changed.Always([this](const ListChange<DoorState>& change)
    {
        if (_solid && change.What != ListChange<DoorState>::Kind::Clear)
            _solid->SetDoor(change.Index, change.Value);
    });
    State.Changed.Always([this](const SiteStateNet&, const SiteStateNet&) { FollowState(); });
    Smashed.Changed.Always([this](const ListChange<uint16_t>&) { DarkenSmashed(); });
}

void ScpRunner::UseSite(const SiteMap& map, SitePath& paths)
{
    _map = &map;
    _paths = &paths;
    _solid = InWorld().FindFirst<SiteSolid>();
    if (!_solid)
        return;
    _solid->Build(map);
    for (int door = 0; door < Doors.Count(); ++door)
        _solid->SetDoor(door, Doors[door]);
}

// The server

void ScpRunner::ServerBegin(const SessionAssignment& assignment)
{
    _gate = assignment.Gate();
    _capacity = std::max(1, assignment.Capacity);
    if (const ScpGame* game = ScpGames::Find(assignment.GameId))
        _game = game;
    int stage = _game->StageOfMap(assignment.MapId);
    if (stage == 0)
    {
        Log::Warn(fmt::format("SCP: map {} is no stage of {}; playing stage 1.", assignment.MapId, _game->Id));
        stage = 1;
    }

    // Chance differs from session to session; the site doesn't, or clients couldn't build it.
    const int expected = std::max(1, static_cast<int>(assignment.ExpectedPlayers.size()));
    _sim = std::make_unique<SiteMatch>(SiteSpec::For(*_game, stage), expected, Platform::Logic::SimRandom::SeedFrom(assignment.SessionId));
    _mirror.emplace(*this, *_sim).Begin();
    UseSite(_sim->Map, _sim->Paths);
    const SiteSpec& spec = _sim->Spec;
    Log::Info(fmt::format("SCP {} stage {} ({}): {}x{} cells, {} fuses, {} lives for {} player(s).", _game->Id, stage, NameOf(spec.Flavor),
                          spec.CellsX, spec.CellsZ, _sim->Needed, _sim->Lives, expected));
}

bool ScpRunner::ServerAcceptsNewPlayers() const
{
    return _sim && _sim->Outcome == SiteOutcome::Playing && _agents.Count() < _capacity;
}

/// Toward the panel that takes the fuses, or out of the place where they come in.
float ScpRunner::FacingAt(const Vec3& spawn) const
{
    if (_map->Rural())
        return 90.0f;
    if (_map->Cabinet() && _map->ActiveEntrance >= 0)
        return _map->Maze->Entrances[static_cast<size_t>(_map->ActiveEntrance)].Yaw;
    return HeadingOf(Platform::Logic::Flat::DirectionXZ(spawn, _map->Panel));
}

void ScpRunner::ServerPlayerJoined(const PlayerIdentity& player)
{
    if (!_firstJoinAt)
        _firstJoinAt = InWorld().Time();
    const SitePlayer& joined = _sim->AddPlayer(player.UserId, player.IsBot);
    if (_agents.Return(player))
        return;

    const Vec3 spawn = _sim->SpawnOf(joined);
    _agents.Join(InWorld(), player, {PlayerTemplate, {spawn.x, SpawnHeight, spawn.z}, AngleAxis(FacingAt(spawn), Up)},
                 [&](ScpAgent& agent) { agent.Status = ScpPlayerNet::From(joined, _sim->Elapsed); });
}

void ScpRunner::ServerPlayerLeft(const PlayerIdentity& player)
{
    _sim->SetPresent(player.UserId, false);
    _agents.Leave(player.UserId);
}

Platform::Logic::CheatFlags ScpRunner::SupportedCheats() const
{
    using enum Platform::Logic::CheatFlags;
    return God | Speed | Items | Stages;
}

void ScpRunner::ServerCheatGod(const PlayerIdentity& player, bool on)
{
    if (SitePlayer* p = _sim ? _sim->Player(player.UserId) : nullptr)
        p->Invulnerable = on;
}

bool ScpRunner::ServerCheatItems(const PlayerIdentity& player)
{
    return _sim && _sim->CheatSupplies(player.UserId);
}

bool ScpRunner::ServerCheatFinish(const PlayerIdentity& player)
{
    if (!_sim || !_sim->CheatWin())
        return false;
    Log::Info(fmt::format("[scp] {}: the stages cheat ends {} stage {} as won (the session pays nobody).", player.DisplayName, _game->Id,
                          _sim->Spec.Stage));
    return true;
}

void ScpRunner::ServerAct(ScpAgent& agent, Answer answer, const Action& action)
{
    const SiteResult result = _sim ? action(*_sim, agent.UserId()) : SiteResult::NotNow;
    if (answer == Answer::Always || result != SiteResult::Ok)
        agent.ServerResult(result);
    if (result == SiteResult::Ok)
        Publish();
}

void ScpRunner::Publish()
{
    _mirror->Copy(_startedAt);
    for (const auto& [userId, agent] : _agents.All())
        if (const SitePlayer* p = _sim->Player(userId))
            agent.Status = ScpPlayerNet::From(*p, _sim->Elapsed);
}

void ScpRunner::Update()
{
    if (!IsSpawned() || !IsServer() || !_sim)
        return;
    StartWhenReady();
    for (_steps.Add(InWorld().FrameSeconds()); _steps.Take();)
        Step();
}

void ScpRunner::StartWhenReady()
{
    if (_sim->Started || !_firstJoinAt)
        return;
    const double now = InWorld().Time(), waited = now - *_firstJoinAt;
    if (_gate.Missing([this](const std::string& userId) { return _agents.Find(userId) != nullptr; }, now) > 0 && waited < StartAfterFirst)
        return;
    _sim->Start();
    _startedAt = Now();
    MarkStarted();
    Log::Info(fmt::format("SCP {} stage {} started with {} player(s) {:.1f} s after the first came.", _game->Id, _sim->Spec.Stage,
                          _agents.Count(), waited));
}

void ScpRunner::Step()
{
    for (const auto& [userId, agent] : _agents.All())
        _sim->SetPose(userId, agent.Owner().Position(), agent.ServerYaw, agent.ServerMoving, agent.ServerSprinting,
                      InWorld().Time() - agent.LastActiveAt < ActiveSeconds, SimStep);
    _sim->Tick(SimStep);
    for (const SiteEvent& event : _sim->Events)
        Tell(event);
    _sim->Events.clear();
    Publish();
    if (_sim->Outcome != SiteOutcome::Playing && !std::exchange(_reported, true))
        Report();
}

void ScpRunner::Tell(const SiteEvent& event)
{
    ScpAgent* const who = _agents.Find(event.Player);
    if (event.Kind >= SiteEventKind::DoorBroken)
        ++_counts[event.Kind];
    Act(event, who);
    EventRpc.ToAll({.Kind = event.Kind,
                    .Who = who ? who->ObjectId() : 0,
                    .At = event.At,
                    .Value = event.Value,
                    .Anomaly = static_cast<uint16_t>(std::clamp(event.Anomaly, 0, 65535))});
}

/// What an event means for the session itself.
void ScpRunner::Act(const SiteEvent& event, ScpAgent* who)
{
    const auto name = [this] { return fmt::format("SCP {}", _game->Id); };
    const auto stage = [this] { return fmt::format("SCP {} stage {}", _game->Id, _sim->Spec.Stage); };
    switch (event.Kind)
    {
    case SiteEventKind::PlayerBack:
    case SiteEventKind::PlayerPulled:
    case SiteEventKind::PlayerReturned:
        if (who)
            who->Motor()->ServerTeleport({event.At.x, SpawnHeight, event.At.z}, who->Motor()->Facing());
        break;
    case SiteEventKind::PlayerTaken: Log::Info(fmt::format("{}: a player was taken ({} lives left).", name(), event.Value)); break;
    case SiteEventKind::Froze:
        Log::Info(fmt::format("{}: a player froze {} (fog there {:.2f}).", name(), event.Value == 1 ? "in a cloud" : "in the fog",
                              _sim->FogAt(event.At)));
        break;
    case SiteEventKind::Victory: Log::Info(fmt::format("{}: {} player(s) rode the lift out.", stage(), event.Value)); break;
    case SiteEventKind::Defeat:
        Log::Info(fmt::format("{}: lost ({}).", stage(), event.Value != 0 ? "nobody left" : "the sector was sealed"));
        break;
    default: break;
    }
}

void ScpRunner::Report()
{
    GameOutcome outcome{std::string(NameOf(_sim->Outcome)), _sim->Elapsed, {}};
    int taken = 0;
    for (const SitePlayer& p : _sim->Players)
    {
        outcome.Players.push_back(OutcomeOf(p, *_sim));
        taken += p.TimesTaken;
    }
    Log::Info(fmt::format("SCP {} stage {} over: {} after {:.0f} s, {}/{} fuses, {} lives left, {} taken ({} players, {} bots).", _game->Id,
                          _sim->Spec.Stage, outcome.Outcome, _sim->Elapsed, _sim->Delivered, _sim->Needed, _sim->Lives, taken,
                          _sim->Players.size(), std::ranges::count(_sim->Players, true, &SitePlayer::Bot)));
    std::string counts;
    for (const auto& [kind, count] : _counts)
        counts += fmt::format("{}{} {}", counts.empty() ? "" : ", ", Scp::NameOf(kind), count);
    if (!counts.empty())
        Log::Info(fmt::format("SCP {} stage {} events: {}.", _game->Id, _sim->Spec.Stage, counts));
    Finish(outcome);
}

}
