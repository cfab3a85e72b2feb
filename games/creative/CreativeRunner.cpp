/*
 * Runs a building session from the first player to the reported outcome: it chooses between plot
 * and challenge, keeps the roster, steps the round and has the blocks drawn. ServerBegin has to
 * precede the joins, because it creates _round for a challenge, and whether _round exists decides
 * how joins, the empty timeout and Update behave. Update advances the round and the saving on the
 * server alone, while LateUpdate brings the drawn world in line with Blocks wherever there is a
 * world. The tallies gather work by user id and become the outcome once the round is over.
 */
#include "games/creative/CreativeRunner.h"

#include <algorithm>

#include <fmt/format.h>

#include "engine/world/Tasks.h"
#include "engine/world/World.h"
#include "games/creative/CreativeAgent.h"
#include "games/creative/PlotSpace.h"
#include "games/creative/bot/CreativeBotPilot.h"
#include "games/creative/hud/CreativeHud.h"
#include "games/creative/world/CreativeWorld.h"
#include "platform/audio/AudioDirector.h"
#include "platform/core/App.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Log.h"
#include "platform/logic/GameIds.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Games::Creative
{

using namespace Platform;
using Logic::ChallengeRound;

namespace
{

constexpr int UsualCapacity = 4;
constexpr float EmptySeconds = 20.0f;

}

std::string CreativeRunner::GameId() const
{
    return std::string(Platform::Logic::GameIds::Creative);
}

std::unique_ptr<IBotPilot> CreativeRunner::CreateBotPilot()
{
    return std::make_unique<CreativeBotPilot>(*this);
}

void CreativeRunner::Created()
{
    GameRunner::Created();
    WorldSlot<CreativeRunner>::Set(*this);
    // The seed comes from the clock in nanoseconds, so sessions draw different block ids; the 1
    // added keeps it from being zero when the clock reads 0.
    _ids = Random(static_cast<uint64_t>(Clock::Real() * 1e9) + 1);
}

void CreativeRunner::Spawned()
{
    _world = InWorld().FindFirst<CreativeWorld>();
    if (_world)
        _world->BuildIsland();
    _blocksChanged = Blocks.Changed.Subscribe([this](const ListChange<BlockNet>& change) { OnBlockChanged(change); });
    App* app = App::Instance();
    if (IsClient() && app && UiRoot::Instance() && !Owner().Get<CreativeHud>())
        Owner().Add<CreativeHud>(*this, *app);
}

// What everybody may ask

CreativeRole CreativeRunner::RoleOf(std::string_view userId) const
{
    // This has to come first: while OwnerId is still empty, an empty user id would equal it and be
    // taken for the owner.
    if (userId.empty())
        return CreativeRole::Visitor;
    if (IsChallenge())
        return CreativeRole::Builder;
    if (OwnerId->View() == userId)
        return CreativeRole::Owner;
    return std::ranges::find(Editors, userId, &FixedText<64>::View) != Editors.end() ? CreativeRole::Editor : CreativeRole::Visitor;
}

bool CreativeRunner::CanBuildNow(std::string_view userId) const
{
    // Reads replicated values only, so a client can ask too. The server does not rely on it for
    // edits; Gate decides those from _round and _editorSet.
    return Mode != CreativeMode::Loading && (!IsChallenge() || Phase == ChallengePhase::Building) && RoleOf(userId) != CreativeRole::Visitor;
}

float CreativeRunner::PhaseSecondsLeft() const
{
    // With an end at 100.0 and server time 97.5 this gives 2.5; at 103.0 it gives 0, not -3.
    return PhaseEndsAt > 0.0 ? std::max(0.0f, static_cast<float>(PhaseEndsAt - ServerTime())) : 0.0f;
}

// Players

CreativeRunner::Tally& CreativeRunner::TallyOf(const std::string& userId)
{
    const auto found = std::ranges::find(_tallies, userId, &Tally::UserId);
    return found != _tallies.end() ? *found : _tallies.emplace_back(Tally{userId});
}

int CreativeRunner::Capacity() const
{
    return std::max(1, _assignment ? _assignment->Capacity : UsualCapacity);
}

void CreativeRunner::ServerBegin(const SessionAssignment& assignment)
{
    _assignment = assignment;
    // A plot stays in Loading until its loader has run, and Gate refuses edits until then. A
    // challenge has nothing to fetch and gets its mode right here.
    if (assignment.MapId.starts_with(PlotMapPrefix))
        return Start(LoadPlot(*this, assignment.SessionId));
    _round.emplace(LaunchArgs::Has("-zuvo-fast") ? ChallengeRound::FastBuildSeconds : ChallengeRound::BuildSeconds);
    Theme = ChallengeRound::ThemeFor(assignment.SessionId);
    Mode = CreativeMode::Challenge;
}

bool CreativeRunner::ServerAcceptsNewPlayers() const
{
    return _builders.Count() < Capacity() && !(IsChallenge() && Phase >= ChallengePhase::Showcase);
}

void CreativeRunner::ServerPlayerJoined(const PlayerIdentity& player)
{
    // Somebody who comes back keeps their place in the roster, so they neither use up a spawn
    // point nor count as a new arrival for the round.
    if (_builders.Return(player))
        return;
    _builders.Join(InWorld(), player, {PlayerTemplate, PlotSpace::Spawn(_spawnIndex++)});
    TallyOf(player.UserId);
    if (_round)
    {
        _round->PlayerArrived(ServerTime(), _builders.Count(), Capacity());
        PhaseEndsAt = _round->PhaseEndsAt();
    }
    else
        Begin();
}

// Zero is a time already past, so the next save need not wait out its interval.
void CreativeRunner::ServerPlayerDisconnected(const PlayerIdentity&)
{
    _nextSave = 0.0;
}

void CreativeRunner::ServerPlayerLeft(const PlayerIdentity& player)
{
    // Only the undo history goes; the tally stays, because FinishChallenge reports those who left
    // as well.
    _history.Forget(player.UserId);
    _nextSave = 0.0;
    _builders.Leave(player.UserId);
}

std::optional<float> CreativeRunner::ServerEmptyTimeout() const
{
    // Only a plot that somebody has joined closes for being empty. A challenge gives no timeout,
    // as its round brings it to an end.
    return _started && !_round ? std::optional(EmptySeconds) : std::nullopt;
}

// A challenge

void CreativeRunner::Begin()
{
    if (std::exchange(_started, true))
        return;
    _startedAt = Clock::Real();
    MarkStarted();
}

void CreativeRunner::StepChallenge()
{
    // Time is added before the tick, so the frame in which building ends still counts as building
    // time. Whoever is in the roster but disconnected gains nothing.
    if (_round->CanBuild())
        for (const auto& [userId, agent] : _builders.All())
            if (agent.Player()->Connected)
                TallyOf(userId).ActiveSeconds += Clock::Delta();
    // False means that the phase has not changed, and then there is nothing to replicate.
    if (!_round->Tick(ServerTime()))
        return;
    Phase = _round->Phase();
    PhaseEndsAt = _round->PhaseEndsAt();
    if (Phase == ChallengePhase::Building)
    {
        Begin();
        Log::Info(fmt::format("Build challenge started: {}, {} builder(s).", Theme->View(), _builders.Count()));
    }
    else if (Phase == ChallengePhase::Over && !std::exchange(_finished, true))
        FinishChallenge();
}

void CreativeRunner::FinishChallenge()
{
    GameOutcome outcome{"completed", static_cast<float>(Clock::Real() - _startedAt), {}};
    for (const Tally& tally : _tallies)
        outcome.Players.push_back({.UserId = tally.UserId,
                                   .Completed = _builders.Find(tally.UserId) && ChallengeRound::Counts(tally.Placed),
                                   .ActiveSeconds = tally.ActiveSeconds,
                                   .Stats = {{"blocksPlaced", tally.Placed}}});
    Log::Info(fmt::format("Build challenge over: {} blocks by {} builder(s).", _state.Count(), outcome.Players.size()));
    Finish(outcome);
}

// Each frame

void CreativeRunner::Update()
{
    if (!IsSpawned() || !IsServer())
        return;
    if (_round)
        StepChallenge();
    if (_sync)
        StepSaving();
}

void CreativeRunner::LateUpdate()
{
    if (!_world || !IsSpawned())
        return;
    const double now = InWorld().Time();
    // OnBlockChanged normally marks the world dirty. This check, once a second, also catches a
    // drawn world whose block count differs from the list.
    if (!_worldDirty && now >= _nextWorldCheck)
    {
        _nextWorldCheck = now + 1.0;
        _worldDirty = _world->Count() != BlockCount();
    }
    // The flag is cleared before the sync, and however many changes a frame brought, they cost one
    // sync.
    if (std::exchange(_worldDirty, false))
        _world->Sync(Blocks);
}

void CreativeRunner::OnBlockChanged(const ListChange<BlockNet>& change)
{
    _worldDirty = true;
    // A plot that arrives as a whole would be five hundred blows at once.
    if (!IsClient() || Mode == CreativeMode::Loading)
        return;
    const Vec3 place = PlotSpace::CellCenter(change.Value.Cell());
    if (change.What == ListChange<BlockNet>::Kind::Add)
        AudioDirector::Hit("place", place, 0.7f, Random::Shared().Range(0.95f, 1.05f));
    else if (change.What == ListChange<BlockNet>::Kind::RemoveAt)
        AudioDirector::Hit("break", place, 0.6f);
}

}
