#include "games/vantorbel/session/ClashRunner.h"

#include <algorithm>

#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

#include "base/Random.h"
#include "engine/world/World.h"
#include "games/vantorbel/world/ClashWorld.h"
#include "platform/audio/AudioDirector.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Log.h"
#include "platform/logic/GameIds.h"

namespace Zuvo::Games::Vantorbel
{

using namespace Platform;
using Platform::Logic::CheatFlags;

namespace
{

template <typename Enum>
const char* NameOf(Enum value)
{
    return boost::describe::enum_to_string(value, "?");
}

/// Each team looks at the other's core.
float FacingOf(int team)
{
    return team == 0 ? 90.0f : -90.0f;
}

bool IsFast()
{
    return LaunchArgs::Has("-zuvo-fast");
}

uint8_t PackLevels(const ClashMatch& match, int team)
{
    return static_cast<uint8_t>(match.Level(team, Upgrade::Sparks) | match.Level(team, Upgrade::Ward) << 2 | match.Level(team, Upgrade::Boots) << 3);
}

uint8_t ToByte(float value)
{
    return static_cast<uint8_t>(std::clamp(value, 0.0f, 255.0f));
}

}

std::string ClashRunner::GameId() const
{
    return std::string(Platform::Logic::GameIds::Vantorbel);
}

void ClashRunner::Created()
{
    GameRunner::Created();
    WorldSlot<ClashRunner>::Set(*this);
}

void ClashRunner::Enter(ClashAgent& fighter)
{
    Exit(fighter);
    _present.push_back(&fighter);
}

// The arena, everywhere

void ClashRunner::Spawned()
{
    _listening = Barriers.Changed.Subscribe([this](const ListChange<BarrierNet>& change) { OnBarriers(change); });
}

void ClashRunner::UseArena(std::string_view mapId)
{
    _arena = &ClashMap::Select(mapId);
    _world = InWorld().FindFirst<ClashWorld>();
    if (_world)
        _world->Build(*_arena);
}

bool ClashRunner::ClientWorldReady() const
{
    return IsServer() || (_world && _world->IsBuilt());
}

void ClashRunner::OnBarriers(const ListChange<BarrierNet>& change)
{
    using Kind = ListChange<BarrierNet>::Kind;
    _barriersChanged = true;
    if (!IsServer() && change.What == Kind::Add)
        AudioDirector::Hit("barrier", change.Value.Position(), 0.7f);
    if (!IsServer() && change.What == Kind::RemoveAt)
        AudioDirector::Hit("break", change.Value.Position(), 0.6f);
}

void ClashRunner::OnBolt(Vec3 from, Vec3 to, uint8_t team)
{
    if (_world)
        _world->Bolt(from, to, team % 2);
    AudioDirector::Hit("shot", from, 0.5f, Random::Shared().Range(0.94f, 1.06f));
}

void ClashRunner::LateUpdate()
{
    if (!_world)
        return;
    if (std::exchange(_barriersChanged, false))
        _world->SyncBarriers({Barriers.begin(), Barriers.end()});
    if (IsSpawned())
        _world->ShowState(CoreFraction(0), CoreFraction(1), WellOpen);
}

float ClashRunner::CoreFraction(int team) const
{
    return team == 0 ? CoreA / std::max(1.0f, CoreMaxA.Value()) : CoreB / std::max(1.0f, CoreMaxB.Value());
}

int ClashRunner::LevelOf(int team, Upgrade u) const
{
    const int levels = team == 0 ? LevelsA : LevelsB;
    return u == Upgrade::Sparks ? levels & 3 : levels >> (u == Upgrade::Ward ? 2 : 3) & 1;
}

// Players, on the server

Task<> ClashRunner::ServerLoad(const SessionAssignment& assignment)
{
    UseArena(assignment.MapId);
    MapId = _arena->Id;
    Log::Info(fmt::format("Vantorbel arena {} ({}): {:.0f}x{:.0f} m, cores {:.0f} m apart.", _arena->Id, NameOf(_arena->Look.Props),
                          2 * _arena->HalfX, 2 * _arena->HalfZ, 2 * _arena->CoreX));
    co_return;
}

void ClashRunner::ServerBegin(const SessionAssignment& assignment)
{
    _gate = assignment.Gate();
    _capacity = std::max(2, assignment.Capacity);
    _match = std::make_unique<ClashMatch>(IsFast());
}

bool ClashRunner::ServerAcceptsNewPlayers() const
{
    return _fighters.Count() < _capacity && (!_match || _match->Phase() != ClashPhase::Over);
}

void ClashRunner::ServerPlayerJoined(const PlayerIdentity& player)
{
    const int team = _match->AddPlayer(player.UserId, player.PartyId, _capacity);
    if (_fighters.Return(player))
        return;
    const auto mates = std::ranges::count_if(_fighters.All(), [&](const auto& seat) { return seat.second.Team == team; });
    const int place = static_cast<int>(mates);
    _fighters.Join(InWorld(), player, {PlayerTemplate, _arena->Spawn(team, place), AngleAxis(FacingOf(team), Up)}, [&](ClashAgent& fighter)
    {
        fighter.Team = static_cast<uint8_t>(team);
        fighter.SpawnPlace = place;
    });
    if (_match->Phase() == ClashPhase::Lobby && _lobbyEndsAt <= 0.0)
        _lobbyEndsAt = ServerTime() + (IsFast() ? LobbySecondsFast : LobbySeconds);
    PhaseEndsAt = _match->Phase() == ClashPhase::Lobby ? _lobbyEndsAt : _match->EndsAt();
    Mirror();
}

void ClashRunner::ServerPlayerLeft(const PlayerIdentity& player)
{
    _match->SetPresent(player.UserId, false);
    if (!_isOver)    // the results name everybody who fought to the end
        _fighters.Leave(player.UserId);
}

CheatFlags ClashRunner::SupportedCheats() const
{
    return CheatFlags::God | CheatFlags::Speed;
}

void ClashRunner::ServerCheatGod(const PlayerIdentity& player, bool on)
{
    if (ClashPlayer* known = _match ? _match->Get(player.UserId) : nullptr)
        known->Invulnerable = on;
}

/// Teams talk among themselves.
bool ClashRunner::VoiceCanHear(const std::string& speaker, const std::string& listener) const
{
    const ClashAgent *from = _fighters.Find(speaker), *to = _fighters.Find(listener);
    return from && to && from->Team == to->Team;
}

// The match, on the server

void ClashRunner::Update()
{
    if (!IsSpawned())
        return;
    if (!IsServer())
    {
        if (!_world && !MapId->IsEmpty())
            UseArena(MapId->View());
        return;
    }
    if (!_match || _isOver)
        return;
    const double now = ServerTime();
    if (_match->Phase() == ClashPhase::Lobby)
        StepLobby(now);
    else
        StepMatch(now);
    Mirror();
    if (_match->Phase() == ClashPhase::Over)
        FinishMatch(now);
}

bool ClashRunner::IsLobbyReady(double now)
{
    const auto isHere = [this](const std::string& userId) { return _fighters.Find(userId) != nullptr; };
    const bool isComplete = _fighters.Count() >= 2 && _gate.Missing(isHere, now) == 0;
    return isComplete || (_lobbyEndsAt > 0.0 && now >= _lobbyEndsAt);
}

void ClashRunner::StepLobby(double now)
{
    if (!IsLobbyReady(now))
        return;
    EvenTeams();
    const int a = _match->CountOn(0, true), b = _match->CountOn(1, true);
    if (a == 0 || b == 0)
        return;
    _match->Start(now);
    for (const auto& [userId, fighter] : _fighters.All())
        ToSpawn(fighter);
    MarkStarted();
    Log::Info(fmt::format("Vantorbel started: {} vs {}.", a, b));
}

void ClashRunner::EvenTeams()
{
    const std::vector<std::string> moved = _match->EvenTeams();
    if (moved.empty())
        return;
    int places[2] = {};
    for (const ClashPlayer& player : _match->Players())
        if (ClashAgent* fighter = _fighters.Find(player.Id))
        {
            fighter->Team = static_cast<uint8_t>(player.Team);
            fighter->SpawnPlace = places[player.Team]++;
        }
    Log::Info(fmt::format("Vantorbel: {} player(s) changed sides to even the teams.", moved.size()));
}

void ClashRunner::StepMatch(double now)
{
    const auto zoneOf = [this](const std::string& userId)
    {
        const ClashAgent* fighter = _fighters.Find(userId);
        return fighter ? _arena->ZoneAt(fighter->Owner().Position(), fighter->Team) : Zone::None;
    };
    for (const ClashEvent& event : _match->Tick(now, static_cast<float>(InWorld().FrameSeconds()), zoneOf))
        OnEvent(event);
}

void ClashRunner::OnEvent(const ClashEvent& event)
{
    if (event.Kind == ClashEvent::Captured)
        for (const auto& [userId, fighter] : _fighters.All())
            if (fighter.Team == event.Team)
                fighter.ServerNote(ClashNote::WellCaptured);
    ClashAgent* const fighter = _fighters.Find(event.Player);
    if (!fighter)
        return;
    if (event.Kind == ClashEvent::Down)
        fighter->ServerNote(ClashNote::EnemySpawn);
    if (event.Kind != ClashEvent::Respawn)
        return;
    ToSpawn(*fighter);
    fighter->ServerNote(ClashNote::Respawned);
}

void ClashRunner::ToSpawn(const ClashAgent& fighter) const
{
    fighter.Motor()->ServerTeleport(_arena->Spawn(fighter.Team, fighter.SpawnPlace), FacingOf(fighter.Team));
}

/// What the rules know, for everybody to see.
void ClashRunner::Mirror()
{
    const ClashMatch& match = *_match;
    const ClashTeam &a = match.Team(0), &b = match.Team(1);
    Phase = match.Phase();
    if (match.Phase() == ClashPhase::Playing)
        PhaseEndsAt = match.EndsAt();
    CoreA = a.CoreHpNow;
    CoreB = b.CoreHpNow;
    CoreMaxA = a.CoreMax;
    CoreMaxB = b.CoreMax;
    WellOpen = match.WellOpen();
    WellChangesAt = match.WellChangesAt();
    CaptureA = static_cast<float>(a.Capture);
    CaptureB = static_cast<float>(b.Capture);
    OverchargeA = a.OverchargeUntil;
    OverchargeB = b.OverchargeUntil;
    LevelsA = PackLevels(match, 0);
    LevelsB = PackLevels(match, 1);
    for (const ClashPlayer& player : match.Players())
    {
        ClashAgent* const fighter = _fighters.Find(player.Id);
        if (!fighter)
            continue;
        fighter->Hp = ToByte(std::ceil(player.Hp));
        fighter->Energy = ToByte(player.Energy);
        fighter->Down = player.Down;
        fighter->Out = player.Out;
        fighter->RespawnAt = player.RespawnAt;
        fighter->ProtectedUntil = player.ProtectedUntil;
        fighter->Kills = static_cast<int16_t>(player.Kills);
    }
}

void ClashRunner::FinishMatch(double now)
{
    _isOver = true;
    Outcome = _match->Outcome();
    EndReason = _match->EndReason();
    const int winner = _match->Winner();
    GameOutcome outcome{Outcome == ClashOutcome::Aborted ? "aborted" : "completed", static_cast<float>(now - _match->StartedAt()), {}};
    for (const ClashPlayer& p : _match->Players())
    {
        PlayerOutcome player{.UserId = p.Id, .Completed = p.Team == winner, .ActiveSeconds = p.ActiveSeconds};
        if (winner >= 0)
            player.Placement = p.Team == winner ? 1 : 2;
        player.Stats = {{"kills", p.Kills}, {"coreDamage", p.CoreDamage}, {"captures", p.Captures}, {"built", p.Built}};
        if (Outcome == ClashOutcome::Draw)
            player.Stats["draw"] = 1;
        if (EndReason == ClashEnd::Forfeit)
            player.Stats["forfeit"] = 1;
        outcome.Players.push_back(std::move(player));
    }
    const ClashTeam &a = _match->Team(0), &b = _match->Team(1);
    Log::Info(fmt::format("Vantorbel over: {} ({}); cores {:.0f}/{:.0f} vs {:.0f}/{:.0f}.", NameOf(Outcome.Value()), NameOf(EndReason.Value()),
                          a.CoreHpNow, a.CoreMax, b.CoreHpNow, b.CoreMax));
    Finish(outcome);
}

}
