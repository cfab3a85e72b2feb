#include "games/gloamforge/session/CraftRunner.h"

#include <fmt/format.h>

#include "engine/world/Tasks.h"
#include "games/gloamforge/logic/stage/ServerStage.h"
#include "games/gloamforge/session/CraftAgent.h"
#include "platform/core/Log.h"
#include "platform/logic/GameIds.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

int StageOf(const SessionAssignment& assignment)
{
    if (const int stage = StageSpec::StageOfMap(assignment.MapId))
        return stage;
    Log::Warn("Gloamforge: map " + assignment.MapId + " is no stage; playing stage 1.");
    return 1;
}

std::shared_ptr<ServerStage> Make(const SessionAssignment& assignment)
{
    const int expected = std::max(1, static_cast<int>(assignment.ExpectedPlayers.size()));
    return std::make_shared<ServerStage>(
        ServerStage::Make(StageSpec::For(StageOf(assignment)), expected, SimRandom::SeedFrom(assignment.SessionId)));
}

}

std::string CraftRunner::GameId() const
{
    return std::string(Platform::Logic::GameIds::Gloamforge);
}

void CraftRunner::Created()
{
    GameRunner::Created();
    WorldSlot<CraftRunner>::Set(*this);
}

std::unique_ptr<IBotPilot> CraftRunner::CreateBotPilot()
{
    Piloted = true;
    return GameRunner::CreateBotPilot();
}

// Before the session

Task<> CraftRunner::ServerLoad(const SessionAssignment& assignment)
{
    const double began = Clock::Real();
    const auto build = [&assignment] { return Make(assignment); };
    const SharedTask<std::shared_ptr<ServerStage>> making(OnWorker(build));
    const std::function<bool()> done = [&making] { return making.IsDone(); };
    const bool inTime = co_await WaitUntil(done, BuildMostSeconds);
    if (!inTime)
        throw std::runtime_error(fmt::format("the island was not built within {} s", BuildMostSeconds.count()));
    _made = co_await making.Wait();

    const CraftStage& stage = *_made->Sim;
    Log::Info(fmt::format("[craft] stage {}: the island built off the main thread in {:.2f} s ({:.0f} ms the stage, {:.0f} ms its hash and packing; "
                          "{}x{}x{} cells, {} bytes packed, {} on the wire, {} creature(s), {} light(s)).",
                          stage.Spec.Stage, Clock::Real() - began, _made->BuildMs, _made->CodecMs, stage.Spec.SizeX, stage.Spec.SizeY,
                          stage.Spec.SizeZ, _made->Packed.size(), _made->Wire.size(), stage.Mobs.size(), stage.World().LightCount()));
}

void CraftRunner::ServerBegin(const SessionAssignment& assignment)
{
    _start.emplace(assignment.Gate());
    _capacity = std::max(1, assignment.Capacity);
    if (!_made)
    {
        Log::Warn("[craft] the stage was not built before the session began: building it on the main thread.");
        _made = Make(assignment);
    }
    _copies.Keep(*_made);
    _sim = std::move(_made->Sim);
    _made.reset();
    _spec = _sim->Spec;
    _edited = _sim->World().Changed.Subscribe([this](const Cell& cell, Block, Block now) { OnServerEdit(cell, now); });
    if (_island)
        _island->UseWorld({_sim, &_sim->Gen}, *_spec);
    Mirror();
    constexpr std::array Kinds{"Normal", "Fog", "Silent", "Horde", "Deep", "DeepDark", "Finale"};
    Log::Info(fmt::format("Gloamforge stage {} ({}): {} night(s), {} crystals for {} player(s).", _spec->Stage,
                          Kinds[static_cast<size_t>(_spec->Kind)], _spec->Nights, _sim->Needed, assignment.ExpectedPlayers.size()));
}

// Players

bool CraftRunner::ServerAcceptsNewPlayers() const
{
    return _sim && _sim->Outcome == StageOutcome::Playing && _agents.Count() < _capacity;
}

void CraftRunner::ServerPlayerJoined(const PlayerIdentity& player)
{
    _start->Joined(player.UserId, static_cast<float>(InWorld().Time()));
    if (_agents.Return(player))
        return _sim->SetPresent(player.UserId, true);
    constexpr float AboveGround = 0.05f;
    const Vec3 feet = _sim->SpawnOf(_sim->AddPlayer(player.UserId)).Feet();
    _agents.Join(InWorld(), player, {PlayerTemplate, feet + Up * AboveGround}, [this](CraftAgent&) { Mirror(); });
}

void CraftRunner::ServerPlayerDisconnected(const PlayerIdentity& player)
{
    if (_start)
        _start->Dropped(player.UserId);
}

void CraftRunner::ServerPlayerLeft(const PlayerIdentity& player)
{
    if (!_sim)
        return;
    _start->Left(player.UserId);
    _sim->SetPresent(player.UserId, false);
    _agents.Leave(player.UserId);
}

// The steps

void CraftRunner::Update()
{
    if (!IsSpawned() || !IsServer() || !_sim)
        return;
    StartWhenReady();
    for (_steps.Add(InWorld().FrameSeconds()); _steps.Take();)
        Step();
}

void CraftRunner::StartWhenReady()
{
    if (_sim->Started)
        return;
    const float now = static_cast<float>(InWorld().Time());
    std::string why;
    switch (_start->Check(now))
    {
    case CraftStart::Wait: return;
    case CraftStart::AllIn: why = "all in, every island ready"; break;
    case CraftStart::AfterFirst: why = "every island here ready, someone expected never came"; break;
    case CraftStart::Cap:
        why = fmt::format("{} of {} island(s) not ready ({} link(s) dropped) at the {:.0f} s cap", _start->NotReady(), _start->Present(),
                          _start->Present() - _start->Connected(), CraftStartGate::ReadyCap);
        break;
    }
    _sim->Start();
    _startedAt = ServerTime();
    MarkStarted();
    Log::Info(fmt::format("Gloamforge stage {} started with {} player(s) {:.1f} s after the first came ({}).", _spec->Stage, _agents.Count(),
                          now - _start->FirstArrivalAt().value_or(now), why));
}

void CraftRunner::WritePose(const CraftAgent& agent, bool active, float seconds)
{
    _sim->SetPose(agent.UserId(), agent.Owner().Position(), agent.ServerYaw, active, seconds, agent.ServerSprinting());
}

void CraftRunner::Step()
{
    for (const auto& [userId, agent] : _agents.All())
    {
        WritePose(agent, agent.ServerActive(), SimStep);
        _sim->SetPitch(userId, agent.ServerPitch);
    }
    _sim->Tick(SimStep);
    TellEvents();
    _sim->ClearEvents();
    _eventsTold = 0;
    Mirror();
    SyncMobs();
    ReportWhenOver();
}

void CraftRunner::OnServerEdit(const Cell& cell, Block now)
{
    const BlockEditNet edit = BlockEditNet::Of(cell, now);
    const auto [found, isNew] = _editIndex.try_emplace(_sim->World().Index(cell), Edits.Count());
    if (isNew)
        Edits.Add(edit);
    else
        Edits.Set(found->second, edit);
}

}
