/*
 * Runs a session and joins the network to the rules in MysteryMatch. On the server ServerLoad
 * builds the station and ServerBegin creates the match, without which joining does nothing; Update
 * then steps the lobby or the match, sends each connected player their own view and reports one
 * outcome. _seats ties a match player's number to connection, agent and statue, and _viewsDirty
 * asks for views ahead of their timer. On clients the station is built once its id is known, and
 * views, events and chat are handed on to MysteryClient.
 */
#include "games/mystery/MysteryRunner.h"

#include <algorithm>

#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

#include "engine/net/NetManager.h"
#include "engine/world/World.h"
#include "games/mystery/MysteryAgent.h"
#include "games/mystery/MysteryClient.h"
#include "games/mystery/MysteryStatue.h"
#include "games/mystery/bot/MysteryBotPilot.h"
#include "games/mystery/logic/StationMap.h"
#include "games/mystery/world/MysteryWorld.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Log.h"
#include "platform/logic/GameIds.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Games::Mystery
{

using namespace Platform;

namespace
{

constexpr int MostPlayers = 8;
// Bytes, not letters: names outside ASCII are cut after fewer characters.
constexpr size_t NameBytes = 60;
constexpr float ReconnectSlack = 10.0f;    // seconds: the worker gives a seat up first
constexpr int ShortestReconnect = 30;

/// For trying the game out.
MysteryConfig FastConfig()
{
    return {.MatchSeconds = 420, .FirstFreezeDelay = 30, .FreezeCooldown = 40, .SabotageCooldown = 40, .DiscussSeconds = 10, .VoteSeconds = 15,
            .ResultSeconds = 4};
}

}

std::string MysteryRunner::GameId() const
{
    return std::string(Platform::Logic::GameIds::Mystery);
}

std::unique_ptr<IBotPilot> MysteryRunner::CreateBotPilot()
{
    return std::make_unique<MysteryBotPilot>();
}

void MysteryRunner::Created()
{
    GameRunner::Created();
    WorldSlot<MysteryRunner>::Set(*this);
}

// The pointer leads into Directory, so use it before the list changes again.
const SeatInfo* MysteryRunner::SeatInfoOf(int seat) const
{
    const auto found = std::ranges::find(Directory, seat, &SeatInfo::Seat);
    return found == Directory.end() ? nullptr : &*found;
}

// The station

const StationPlan& MysteryRunner::SelectStation(std::string_view mapId)
{
    // An unknown id is not fatal: whatever station is current is played instead.
    if (!StationMap::Select(mapId))
        Log::Warn(fmt::format("[mystery] map '{}' is no station of this build; playing {}.", mapId, StationMap::Current().Id));
    return StationMap::Current();
}

Task<> MysteryRunner::ServerLoad(const SessionAssignment& assignment)
{
    const StationPlan& plan = SelectStation(assignment.MapId);
    // Clients build from this id, so it must be the station really chosen, not the one asked for.
    MapId = plan.Id;
    _world = InWorld().FindFirst<MysteryWorld>();
    if (_world)
        _world->Build(plan);
    Log::Info(fmt::format("[mystery] station {} for map '{}'.", plan.Id, assignment.MapId));
    co_return;
}

// Players

void MysteryRunner::ServerBegin(const SessionAssignment& assignment)
{
    _gate = assignment.Gate();
    MysteryConfig config = LaunchArgs::Has("-zuvo-fast") ? FastConfig() : MysteryConfig();
    // A capacity of 12 becomes 8, and one below MinPlayers is raised to it.
    config.MaxPlayers = std::clamp(assignment.Capacity, config.MinPlayers, MostPlayers);
    // Outlasts the assigned wait so that the match is not first to drop a player: 90 seconds give
    // 100, and 20 give 30 + 10 = 40.
    config.DisconnectGrace = static_cast<float>(std::max(assignment.ReconnectSeconds, ShortestReconnect)) + ReconnectSlack;
    _match = std::make_unique<MysteryMatch>(config, Platform::Logic::SimRandom::SeedFrom(assignment.SessionId));
    _match->Events.Always([this](const MysteryEvent& event) { OnMatchEvent(event); });
}

bool MysteryRunner::ServerAcceptsNewPlayers() const
{
    return !_finished && _match && _match->Phase() == MysteryPhase::Lobby && static_cast<int>(_match->Players().size()) < _match->Config.MaxPlayers;
}

// 0 stands for no seat, and callers test for it, so no real player may have the number 0.
int MysteryRunner::SeatOf(std::string_view userId) const
{
    const MysteryAgent* agent = _players.Find(userId);
    return agent ? agent->Seat : 0;
}

const MysteryPlayer* MysteryRunner::PlayerOf(std::string_view userId) const
{
    return _match ? std::as_const(*_match).Find(SeatOf(userId)) : nullptr;
}

void MysteryRunner::ServerPlayerJoined(const PlayerIdentity& player)
{
    if (!_match)
        return;
    MysteryAgent* const agent = _players.Find(player.UserId);
    // A known user comes back to the old agent and seat; anybody else goes through the match's own
    // check for joining.
    if (!agent)
        return TakeSeat(player);
    agent->Net().Show(player.ClientId);    // nobody can own what they don't see
    _players.Return(player);
    _match->Reconnect(agent->Seat);
    _viewsDirty = true;
}

void MysteryRunner::TakeSeat(const PlayerIdentity& player)
{
    int seat;
    if (_match->Join(player.UserId, seat) != MysteryResult::Ok)
        return NetManager::In(InWorld())->DisconnectClient(player.ClientId, "LATE_JOIN_CLOSED");
    // Kept from the first join onward, as the lobby's time limit for giving up counts from here.
    if (!_firstJoinAt)
        _firstJoinAt = InWorld().Time();

    _players.Join(InWorld(), player, {PlayerTemplate, StationMap::Current().Spawn(_spawnIndex++)}, [&](MysteryAgent& agent)
    {
        agent.Seat = static_cast<uint8_t>(seat);
        agent.Net().VisibilityCheck = [this, &agent](uint64_t client) { return CanSee(client, agent); };
        // Keeps the address of the identity, which must therefore outlive this entry.
        _seats[seat] = {&player, agent};
    });

    const std::string name = player.ClanTag.empty() ? player.DisplayName : "[" + player.ClanTag + "] " + player.DisplayName;
    Directory.Add({static_cast<uint8_t>(seat), player.UserId, CutUtf8(name, NameBytes), player.Avatar.Pack()});
    _viewsDirty = true;
}

/// In the lobby nothing stays of who goes.
void MysteryRunner::RemoveSeat(int seat)
{
    _match->Leave(seat);
    // Reads the user id from the entry, so the erase has to come after.
    _players.Leave(_seats[seat].Who->UserId);
    _seats.erase(seat);
    // Runs backwards, since removing an entry moves the later ones down.
    for (int i = Directory.Count() - 1; i >= 0; --i)
        if (Directory[i].Seat == seat)
            Directory.RemoveAt(i);
    _viewsDirty = true;
}

void MysteryRunner::ServerPlayerDisconnected(const PlayerIdentity& player)
{
    const int seat = SeatOf(player.UserId);
    if (!_match || !seat)
        return;
    // In the lobby a lost connection frees the seat; later the seat and agent stay for a return.
    if (_match->Phase() == MysteryPhase::Lobby)
        return RemoveSeat(seat);
    _match->Disconnect(seat);
    if (MysteryAgent* agent = _seats[seat].Agent.Get())
        agent->StopWork();
    _viewsDirty = true;
}

void MysteryRunner::ServerPlayerLeft(const PlayerIdentity& player)
{
    const int seat = SeatOf(player.UserId);
    if (!_match || !seat)
        return;
    if (_match->Phase() == MysteryPhase::Lobby)
        return RemoveSeat(seat);
    _match->Leave(seat);
    _players.Leave(player.UserId);
    // The entry itself stays, as it may still hold a statue that others can report; loops that
    // need an agent skip it.
    _seats[seat].Agent = nullptr;
    _viewsDirty = true;
}

Platform::Logic::CheatFlags MysteryRunner::SupportedCheats() const
{
    return Platform::Logic::CheatFlags::God | Platform::Logic::CheatFlags::Speed;
}

void MysteryRunner::ServerCheatGod(const PlayerIdentity& player, bool on)
{
    if (MysteryPlayer* cheater = _match ? _match->Find(SeatOf(player.UserId)) : nullptr)
        cheater->Invulnerable = on;
}

// Voices: at the table everybody hears everybody; between meetings only spirits talk, among themselves

bool MysteryRunner::VoiceCanHear(const std::string& speakerUserId, const std::string& listenerUserId) const
{
    if (!_match || _match->Phase() == MysteryPhase::Lobby || _match->Phase() == MysteryPhase::Ended)
        return true;
    const MysteryPlayer *speaker = PlayerOf(speakerUserId), *listener = PlayerOf(listenerUserId);
    if (!speaker || !listener)
        return false;
    // A spirit is heard by spirits alone, also during meetings. A living speaker is heard by all,
    // spirits included, except while roaming, when nobody hears them.
    return speaker->IsSpirit() ? listener->IsSpirit() : _match->Phase() != MysteryPhase::Roam;
}

bool MysteryRunner::ClientVoiceOpen() const
{
    const MysteryClient* client = MysteryClient::Instance();
    return !client || !client->HasView() || client->View().Phase != MysteryPhase::Roam || client->View().IsSpirit();
}

// The match

void MysteryRunner::Update()
{
    if (!IsSpawned() || !IsServer() || !_match || _finished)
        return;
    const float dt = Clock::Delta();
    // Outside the lobby, frame time is spent in steps of SimStep, so the rules advance by equal
    // amounts at any frame rate. The phase is tested before each step, so none runs after the end.
    if (_match->Phase() == MysteryPhase::Lobby)
        LobbyTick();
    else
        for (_steps.Add(dt); _match->Phase() != MysteryPhase::Ended && _steps.Take();)
        {
            _match->Tick(SimStep);
            for (const auto& [seat, entry] : _seats)
                if (entry.Agent)
                    entry.Agent->ServerTick(SimStep);
        }
    if (_finished)
        return;
    // Compared after all steps, so work is stopped and views are marked before anything is sent in
    // this frame.
    if (_match->Phase() != _lastPhase)
        PhaseChanged();

    _visibilityTimer -= dt;
    if (_visibilityTimer <= 0.0f)
    {
        _visibilityTimer = VisibilityInterval;
        RefreshVisibility();
    }
    _viewTimer -= dt;
    if (_viewTimer <= 0.0f || _viewsDirty)
        SendViews();
    // Comes after SendViews: reaching the end marked the views as stale, so players get the final
    // one before the outcome is reported.
    if (_match->Phase() == MysteryPhase::Ended)
        FinishMatch();
}

void MysteryRunner::LobbyTick()
{
    if (!_firstJoinAt)
        return;
    const double now = InWorld().Time();
    const int seated = static_cast<int>(_match->Players().size());
    const bool isEnough = seated >= _match->Config.MinPlayers;
    // The time of being enough must be unbroken: falling below the minimum starts it anew.
    if (!isEnough)
        _minimumSince.reset();
    else if (!_minimumSince)
        _minimumSince = now;

    const int missing = _gate.Missing([this](const std::string& userId) { return SeatOf(userId) != 0; }, now);
    if (isEnough)
    {
        // Starts when nobody expected is missing, the room is full or the waiting time is over; if
        // Start refuses, the next frame tries again.
        if ((missing == 0 || seated >= _match->Config.MaxPlayers || now - *_minimumSince >= LobbyFillSeconds) && _match->Start() == MysteryResult::Ok)
            MarkStarted();
        return;
    }
    // With too few players the lobby gives up, measured from the first join and not from the last
    // departure.
    if (now - *_firstJoinAt <= LobbyGiveUpSeconds)
        return;
    _finished = true;
    LobbyFailedRpc.ToAll();
    Finish({.Outcome = "aborted"});
}

float MysteryRunner::LobbyTimeLeft() const
{
    if (_match->Phase() != MysteryPhase::Lobby || !_firstJoinAt)
        return 0.0f;
    // Mirrors the two deadlines of LobbyTick, so change them together.
    const double end = _minimumSince ? *_minimumSince + LobbyFillSeconds : *_firstJoinAt + LobbyGiveUpSeconds;
    return static_cast<float>(std::max(0.0, end - InWorld().Time()));
}

void MysteryRunner::PhaseChanged()
{
    _lastPhase = _match->Phase();
    // Work begun in one phase must not run on into the next.
    for (const auto& [seat, entry] : _seats)
        if (entry.Agent)
            entry.Agent->StopWork();
    if (_lastPhase == MysteryPhase::Discuss)
        GatherAtTable();
    RefreshVisibility();
    _viewsDirty = true;
}

void MysteryRunner::GatherAtTable()
{
    for (auto& [seat, entry] : _seats)
        if (entry.Statue)
            entry.Statue->Net().Despawn();
    // Chairs are counted apart from seats, so no gaps appear: if the second of four players is
    // frozen, the third gets place 1.
    int place = 0;
    for (const MysteryPlayer& p : _match->Players())
        if (MysteryAgent* agent = p.State == PlayerState::Active ? _seats[p.Id].Agent.Get() : nullptr)
        {
            float facing;
            const Vec3 chair = StationMap::Current().Seat(place++, facing);
            agent->Motor()->ServerTeleport(chair, facing);
        }
}

void MysteryRunner::OnMatchEvent(const MysteryEvent& event)
{
    using enum MysteryEventKind;
    if (event.Kind != RoleAssigned && event.Kind != VoteCast && event.Kind != TaskProgress)
        Log::Info(fmt::format("[mystery] t={:.0f} {} subject={} value={}", _match->Elapsed(), boost::describe::enum_to_string(event.Kind, "?"),
                              event.Subject, event.Value));
    for (const auto& [seat, entry] : _seats)
    {
        // IsFor filters by reader, so whatever an event gives away reaches only those it is meant
        // for.
        const MysteryPlayer* p = _match->Find(seat);
        if (entry.Who->Connected && p && p->State != PlayerState::Left && event.IsFor(*p))
            EventRpc.To(entry.Who->ClientId, event.Kind, static_cast<int16_t>(event.Subject), static_cast<int16_t>(event.Value));
    }
    _viewsDirty = true;
}

void MysteryRunner::SendViews()
{
    _viewsDirty = false;
    _viewTimer = ViewInterval;
    const float lobbyTimeLeft = LobbyTimeLeft();
    for (const auto& [seat, entry] : _seats)
        if (entry.Who->Connected && entry.Agent)
            ViewRpc.To(entry.Who->ClientId, MysteryViewNet::From(_match->ViewFor(seat), lobbyTimeLeft, static_cast<int>(_match->Players().size())));
}

void MysteryRunner::FinishMatch()
{
    _finished = true;
    GameOutcome outcome{.Outcome = MysteryMatch::OutcomeCode(_match->Outcome()), .DurationSeconds = _match->Elapsed()};
    // Active time is capped at the match's length: 430 seconds in a match of 420 are reported as
    // 420.
    for (const MysteryPlayerResult& r : _match->Results())
        outcome.Players.push_back({.UserId = r.UserId,
                                   .Completed = r.Won,
                                   .ActiveSeconds = std::min(r.ActiveSeconds, _match->Elapsed()),
                                   .Placement = r.Placement,
                                   .Stats = {{"tasksDone", r.TasksDone},
                                             {"correctVotes", r.CorrectVotes},
                                             {"spiritPoints", r.SpiritPoints},
                                             {"freezes", r.Freezes}}});
    Finish(outcome);
}

// On clients

void MysteryRunner::Spawned()
{
    if (IsServer())
        return;
    _world = InWorld().FindFirst<MysteryWorld>();
    if (!Owner().Get<MysteryClient>())
        Owner().Add<MysteryClient>(*this);
    // The id may be here already or arrive later, so both ways are covered; the flag in
    // BuildForClient lets only the first non-empty id build.
    BuildForClient(MapId->View());
    _mapChanged = MapId.Changed.Subscribe([this](const auto&, const auto& now) { BuildForClient(now.View()); });
}

void MysteryRunner::BuildForClient(std::string_view mapId)
{
    if (_clientBuilt || mapId.empty())
        return;
    _clientBuilt = true;
    const StationPlan& plan = SelectStation(mapId);
    if (_world)
        _world->Build(plan);
    if (MysteryClient* client = MysteryClient::Instance())
        client->OnWorldBuilt(plan);
}

bool MysteryRunner::ClientWorldReady() const
{
    // The server builds in ServerLoad and never sets the flag, so being spawned is enough there.
    return _clientBuilt || (IsSpawned() && IsServer());
}

void MysteryRunner::OnView(const MysteryViewNet& view)
{
    // This and the handlers below drop what arrives while there is no client.
    if (MysteryClient* client = MysteryClient::Instance())
        client->OnView(view);
}

void MysteryRunner::OnEvent(MysteryEventKind kind, int16_t subject, int16_t value)
{
    if (MysteryClient* client = MysteryClient::Instance())
        client->OnEvent(kind, subject, value);
}

void MysteryRunner::OnChatLine(ChatChannel channel, uint8_t seat, const ChatLine& text)
{
    if (MysteryClient* client = MysteryClient::Instance())
        client->OnChat(channel, seat, text.ToString());
}

void MysteryRunner::OnLobbyFailed()
{
    if (MysteryClient* client = MysteryClient::Instance())
        client->OnLobbyFailed();
}

}
