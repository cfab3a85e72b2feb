/*
 * Runs a match from lobby to result and tells each connected player what their own seat may know.
 * Tick drives it: in the lobby it waits for enough players and starts the match, later it takes
 * fixed steps; then it handles a phase change, refreshes visibility, sends views and finally
 * reports the results. Joins and departures arrive as separate calls and must keep three records
 * in agreement: the rules' players, the roster of agents and the seats, linked by the seat number.
 * What changes a view sets _viewsDirty, so that Tick sends views without waiting for the timer.
 */
#include "games/mystery/session/server/MysteryRoom.h"

#include <algorithm>

#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

#include "engine/net/NetManager.h"
#include "engine/world/World.h"
#include "games/mystery/logic/StationMap.h"
#include "games/mystery/session/MysteryAgent.h"
#include "games/mystery/session/MysteryRunner.h"
#include "games/mystery/session/MysteryStatue.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Log.h"
#include "platform/net/DisconnectReasons.h"

namespace Zuvo::Games::Mystery
{

using namespace Platform;

namespace
{

constexpr int MostPlayers = 8;
constexpr size_t NameBytes = 60;
constexpr float ReconnectSlack = 10.0f;    // seconds: the worker gives a seat up first
constexpr int ShortestReconnect = 30;

/// For trying the game out.
MysteryConfig FastConfig()
{
    return {.MatchSeconds = 420, .FirstFreezeDelay = 30, .FreezeCooldown = 40, .SabotageCooldown = 40, .DiscussSeconds = 10, .VoteSeconds = 15,
            .ResultSeconds = 4};
}

MysteryConfig ConfigFor(const SessionAssignment& assignment)
{
    // The capacity is held between the rules' minimum and 8, so an assignment for 12 gives 8. The
    // reconnect time is raised to at least 30 seconds before the slack is added: 20 becomes 40,
    // and 60 becomes 70.
    MysteryConfig config = LaunchArgs::Has("-zuvo-fast") ? FastConfig() : MysteryConfig();
    config.MaxPlayers = std::clamp(assignment.Capacity, config.MinPlayers, MostPlayers);
    config.DisconnectGrace = static_cast<float>(std::max(assignment.ReconnectSeconds, ShortestReconnect)) + ReconnectSlack;
    return config;
}

}

MysteryRoom::MysteryRoom(MysteryRunner& runner, const SessionAssignment& assignment)
    : Runner(runner), Match(ConfigFor(assignment), Platform::Logic::SimRandom::SeedFrom(assignment.SessionId)), _gate(assignment.Gate())
{
    Match.Events.Always([this](const MysteryEvent& event) { OnMatchEvent(event); });
}

double MysteryRoom::Now() const
{
    return Runner.InWorld().Time();
}

// Players

bool MysteryRoom::HasSeat() const
{
    return !_finished && Match.Phase() == MysteryPhase::Lobby && static_cast<int>(Match.Players().size()) < Match.Config.MaxPlayers;
}

int MysteryRoom::SeatOf(std::string_view userId) const
{
    // Seat numbers start at 1, so 0 stands for no seat and callers can test the result as a
    // condition.
    const MysteryAgent* agent = _players.Find(userId);
    return agent ? agent->Seat : 0;
}

void MysteryRoom::PlayerApproved(const PlayerIdentity& player)
{
    // Bots aren't noted, so the lobby never counts one as still loading.
    if (!player.IsBot)
        _loading.insert(player.UserId);
}

void MysteryRoom::PlayerJoined(const PlayerIdentity& player)
{
    _loading.erase(player.UserId);
    // An agent in the roster means that this player is coming back: they keep their seat, and only
    // a player without one goes through TakeSeat.
    MysteryAgent* const agent = _players.Find(player.UserId);
    if (!agent)
        return TakeSeat(player);
    agent->Net().Show(player.ClientId);    // nobody can own what they don't see
    _players.Return(player);
    Match.Reconnect(agent->Seat);
    _viewsDirty = true;
}

void MysteryRoom::TakeSeat(const PlayerIdentity& player)
{
    int seat;
    // The rules decide first. Nothing has been recorded yet, so a refused client leaves no agent,
    // seat or directory entry to clear away.
    if (Match.Join(player.UserId, seat) != MysteryResult::Ok)
        return NetManager::In(Runner.InWorld())->DisconnectClient(player.ClientId, std::string(DisconnectReasons::LateJoinClosed));
    // Set by the first join and not moved afterwards, even if that player leaves, so the time for
    // giving up runs on.
    if (!_firstJoinAt)
        _firstJoinAt = Now();

    const Vec3 place = StationMap::Current().Spawn(_spawnIndex++);
    _players.Join(Runner.InWorld(), player, {MysteryRunner::PlayerTemplate, place}, [&](MysteryAgent& agent)
    {
        agent.Seat = static_cast<uint8_t>(seat);
        // CanSee looks the target up by its seat number, which is why Seat is filled in before
        // this check is set.
        agent.Net().VisibilityCheck = [this, &agent](uint64_t client) { return CanSee(client, agent); };
        // The seat keeps the address of the caller's identity, not a copy. The identity must
        // outlive the entry, and changes to its ClientId or Connected show here at once.
        _seats[seat] = {&player, agent};
    });

    // A player Mia with the tag ABC is listed as "[ABC] Mia". The tag counts towards the 60 bytes,
    // so a long name loses its end, not the tag.
    const std::string name = player.ClanTag.empty() ? player.DisplayName : "[" + player.ClanTag + "] " + player.DisplayName;
    Runner.Directory.Add({static_cast<uint8_t>(seat), player.UserId, CutUtf8(name, NameBytes), player.Avatar.Pack()});
    _viewsDirty = true;
}

/// Players who leave the lobby leave nothing behind.
void MysteryRoom::RemoveSeat(int seat)
{
    // The user id is read through the seat's entry, so the entry is erased only after the roster
    // has let the player go.
    Match.Leave(seat);
    _players.Leave(_seats[seat].Who->UserId);
    _seats.erase(seat);
    // Counting down keeps the index right: removing entry 2 moves entry 3 into its place, and that
    // one has already been checked.
    for (int i = Runner.Directory.Count() - 1; i >= 0; --i)
        if (Runner.Directory[i].Seat == seat)
            Runner.Directory.RemoveAt(i);
    _viewsDirty = true;
}

void MysteryRoom::PlayerDisconnected(const PlayerIdentity& player)
{
    _loading.erase(player.UserId);
    // A player who drops out while still loading has no seat, and forgetting that they were
    // loading is all there is to do. In the lobby a lost connection gives the seat up; in a match
    // the seat and agent stay for their return.
    const int seat = SeatOf(player.UserId);
    if (!seat)
        return;
    if (Match.Phase() == MysteryPhase::Lobby)
        return RemoveSeat(seat);
    Match.Disconnect(seat);
    if (MysteryAgent* agent = _seats[seat].Agent.Get())
        StopWork(*agent);
    _viewsDirty = true;
}

void MysteryRoom::PlayerLeft(const PlayerIdentity& player)
{
    _loading.erase(player.UserId);
    const int seat = SeatOf(player.UserId);
    if (!seat)
        return;
    if (Match.Phase() == MysteryPhase::Lobby)
        return RemoveSeat(seat);
    Match.Leave(seat);
    _players.Leave(player.UserId);
    // The entry stays without an agent, since InSight expects to find each player's number in
    // _seats. Loops that need an agent pass over it.
    _seats[seat].Agent = nullptr;
    _viewsDirty = true;
}

void MysteryRoom::CheatGod(const PlayerIdentity& player, bool on)
{
    if (MysteryPlayer* cheater = Match.Find(SeatOf(player.UserId)))
        cheater->Invulnerable = on;
}

/// At the table everybody hears everybody; between meetings only spirits talk, among themselves.
bool MysteryRoom::CanHear(std::string_view speakerUserId, std::string_view listenerUserId) const
{
    if (Match.Phase() == MysteryPhase::Lobby || Match.Phase() == MysteryPhase::Ended)
        return true;
    const MysteryPlayer *speaker = Match.Find(SeatOf(speakerUserId)), *listener = Match.Find(SeatOf(listenerUserId));
    if (!speaker || !listener)
        return false;
    // A spirit is heard only by spirits, during meetings too. Anyone else is heard by all players,
    // spirits included, while there is a meeting, and by nobody while the phase is Roam.
    return speaker->IsSpirit() ? listener->IsSpirit() : Match.Phase() != MysteryPhase::Roam;
}

// The match

void MysteryRoom::Tick()
{
    if (_finished)
        return;
    const float dt = Clock::Delta();
    // The phase is tested before each step is taken, so when one step ends the match, the time
    // left in this frame isn't played.
    if (Match.Phase() == MysteryPhase::Lobby)
        LobbyTick();
    else
        for (_steps.Add(dt); Match.Phase() != MysteryPhase::Ended && _steps.Take();)
            Step();
    // LobbyTick may just have given up, and then no more views go out.
    if (_finished)
        return;
    // Comparing with the last phase also catches changes that requests made since the previous
    // frame, such as a report. Several changes within one frame are handled once, for the phase
    // they led to.
    if (Match.Phase() != _lastPhase)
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
    // This comes after the views: PhaseChanged has marked them dirty, so players get the final
    // state before the room closes.
    if (Match.Phase() == MysteryPhase::Ended)
        FinishMatch();
}

void MysteryRoom::LobbyTick()
{
    if (!_firstJoinAt)
        return;
    const double now = Now();
    const int seated = static_cast<int>(Match.Players().size());
    const bool isEnough = seated >= Match.Config.MinPlayers;
    // Falling below the minimum clears the time, so the wait for more players starts afresh when
    // there are enough again.
    if (!isEnough)
        _minimumSince.reset();
    else if (!_minimumSince)
        _minimumSince = now;

    const int missing = _gate.Missing([this](const std::string& userId) { return SeatOf(userId) != 0; }, now);
    if (isEnough)
    {
        // With the minimum reached at second 10 and somebody still missing, the match starts at
        // second 35, or sooner if all arrive or the seats are full. If the rules refuse to start,
        // the next frame tries again.
        const bool isComplete = missing == 0 && _loading.empty();
        if ((isComplete || seated >= Match.Config.MaxPlayers || now - *_minimumSince >= LobbyFillSeconds) && Match.Start() == MysteryResult::Ok)
            Runner.MarkStarted();
        return;
    }
    // Reached only with too few players. If somebody leaves when the first join is already more
    // than 60 seconds past, the lobby gives up in that same frame.
    if (now - *_firstJoinAt <= LobbyGiveUpSeconds)
        return;
    _finished = true;
    Runner.LobbyFailedRpc.ToAll();
    Runner.Finish({.Outcome = "aborted"});
}

float MysteryRoom::LobbyTimeLeft() const
{
    if (Match.Phase() != MysteryPhase::Lobby || !_firstJoinAt)
        return 0.0f;
    // The countdown shown follows whichever limit applies: with enough players since second 10,
    // second 20 shows 15 seconds left.
    const double end = _minimumSince ? *_minimumSince + LobbyFillSeconds : *_firstJoinAt + LobbyGiveUpSeconds;
    return static_cast<float>(std::max(0.0, end - Now()));
}

void MysteryRoom::Step()
{
    // The rules go first, so work is judged by the phase and states that this step has brought.
    Match.Tick(SimStep);
    for (auto& [number, seat] : _seats)
        if (seat.Agent)
            StepWork(seat);
}

void MysteryRoom::PhaseChanged()
{
    _lastPhase = Match.Phase();
    for (const auto& [number, seat] : _seats)
        if (seat.Agent)
            StopWork(*seat.Agent);
    if (_lastPhase == MysteryPhase::Discuss)
        GatherAtTable();
    // Done after the move to the table and without waiting for the timer, so nobody is shown by
    // the rules of the phase before.
    RefreshVisibility();
    _viewsDirty = true;
}

void MysteryRoom::GatherAtTable()
{
    for (auto& [number, seat] : _seats)
        if (seat.Statue)
            seat.Statue->Net().Despawn();
    // Chairs are dealt without gaps, in the order of the rules' players: if seats 1, 2 and 4 are
    // active, they get places 0, 1 and 2.
    int place = 0;
    for (const MysteryPlayer& p : Match.Players())
        if (MysteryAgent* agent = p.State == PlayerState::Active ? _seats[p.Id].Agent.Get() : nullptr)
        {
            float facing;
            const Vec3 chair = StationMap::Current().Seat(place++, facing);
            agent->Motor()->ServerTeleport(chair, facing);
        }
}

void MysteryRoom::FinishMatch()
{
    _finished = true;
    GameOutcome outcome{.Outcome = MysteryMatch::OutcomeCode(Match.Outcome()), .DurationSeconds = Match.Elapsed()};
    // A player's active time is capped at the match's length, so no result can claim more than was
    // played.
    for (const MysteryPlayerResult& r : Match.Results())
        outcome.Players.push_back({.UserId = r.UserId,
                                   .Completed = r.Won,
                                   .ActiveSeconds = std::min(r.ActiveSeconds, Match.Elapsed()),
                                   .Placement = r.Placement,
                                   .Stats = {{"tasksDone", r.TasksDone},
                                             {"correctVotes", r.CorrectVotes},
                                             {"spiritPoints", r.SpiritPoints},
                                             {"freezes", r.Freezes}}});
    Runner.Finish(outcome);
}

// What players are told

void MysteryRoom::OnMatchEvent(const MysteryEvent& event)
{
    using enum MysteryEventKind;
    if (event.Kind != RoleAssigned && event.Kind != VoteCast && event.Kind != TaskProgress)
        Log::Info(fmt::format("[mystery] t={:.0f} {} subject={} value={}", Match.Elapsed(), boost::describe::enum_to_string(event.Kind, "?"),
                              event.Subject, event.Value));
    // Seats of players who left a match are still in the list, hence the test of their state. Of
    // the rest, only those the event is meant for hear of it.
    for (const auto& [number, seat] : _seats)
    {
        const MysteryPlayer* p = Match.Find(number);
        if (seat.Who->Connected && p && p->State != PlayerState::Left && event.IsFor(*p))
            Runner.EventRpc.To(seat.Who->ClientId, event.Kind, static_cast<int16_t>(event.Subject), static_cast<int16_t>(event.Value));
    }
    _viewsDirty = true;
}

void MysteryRoom::SendViews()
{
    // The timer restarts here as well, so views sent early for a change push the next regular ones
    // back by a full interval.
    _viewsDirty = false;
    _viewTimer = ViewInterval;
    const float lobbyTimeLeft = LobbyTimeLeft();
    const int players = static_cast<int>(Match.Players().size());
    for (const auto& [number, seat] : _seats)
        if (seat.Who->Connected && seat.Agent)
            Runner.ViewRpc.To(seat.Who->ClientId, MysteryViewNet::From(Match.ViewFor(number), lobbyTimeLeft, players));
}

}
