#include "games/townlife/TownRunner.h"

#include <chrono>

#include <fmt/format.h>

#include "engine/world/Tasks.h"
#include "engine/world/World.h"
#include "games/social/hud/SocialHud.h"
#include "games/townlife/TownAgent.h"
#include "games/townlife/TownStations.h"
#include "games/townlife/bot/TownBotPilot.h"
#include "games/townlife/hud/TownHud.h"
#include "games/townlife/logic/TownClock.h"
#include "games/townlife/logic/TownLayout.h"
#include "games/townlife/world/TownWorld.h"
#include "platform/core/App.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Loc.h"
#include "platform/core/Log.h"
#include "platform/logic/Flat.h"
#include "platform/logic/GameIds.h"
#include "platform/net/GameModule.h"
#include "platform/net/server/BackendWorkerClient.h"

namespace Zuvo::Games::TownLife
{

using namespace Platform;
using Platform::Logic::Flat::DistanceXZ;

namespace
{

constexpr std::string_view Scene = "TownLife";
constexpr double FirstFestival = 120.0, FirstFestivalFast = 25.0;
constexpr int PayAttempts = 3;

const bool Registered = GameModuleRegistry::Register({
    .GameId = std::string(Platform::Logic::GameIds::TownLife),
    .ProtocolVersion = Platform::Logic::ProtocolVersions::TownLife,
    .SceneName = std::string(Scene),
    .MinPlayers = 1,
    .MaxPlayers = 8,
    .LateJoinPolicy = LateJoin::Open,
    .ReconnectSeconds = 120.0f,
    .InputActions = {"Move", "Look", "Jump", "Sprint", "Interact", "Chat", "PushToTalk"},
});

const bool SceneRegistered = Scenes::Register(std::string(Scene), [](World& world)
{
    world.Create("Town").Add<TownWorld>();
    Object& session = world.Create("Session");
    session.Add<NetObject>();
    session.Add<TownRunner>();
});

}

std::string TownRunner::GameId() const
{
    return std::string(Platform::Logic::GameIds::TownLife);
}

std::string TownRunner::Title() const
{
    const App* app = App::Instance();
    return app ? app->Loc.T("town.title") : "Videzarodo";
}

std::unique_ptr<IBotPilot> TownRunner::CreateBotPilot()
{
    return std::make_unique<TownBotPilot>(*this);
}

Vec3 TownRunner::SpawnPoint(int index) const
{
    return TownLayout::Spawn(index);
}

void TownRunner::Created()
{
    SocialSpaceRunner::Created();
    WorldSlot<TownRunner>::Set(*this);
    _random = Platform::Logic::SimRandom(static_cast<uint64_t>(std::chrono::system_clock::now().time_since_epoch().count()));
}

void TownRunner::BuildWorld()
{
    _world = InWorld().FindFirst<TownWorld>();
    if (_world)
        _world->Build();
    _seats.clear();
    for (const TownLayout::Seat& seat : TownLayout::SeatSpots())
        _seats.push_back({seat.Position, seat.Facing});
    if (IsClient())
        _interactions = TownStations(*this);
}

void TownRunner::Spawned()
{
    SocialSpaceRunner::Spawned();
    if (Social::SocialHud* hud = Owner().Get<Social::SocialHud>(); hud && !Owner().Get<TownHud>())
        Owner().Add<TownHud>(*this, *hud, *App::Instance());
}

// Each frame

void TownRunner::Update()
{
    if (!IsSpawned() || !IsServer() || !_festival)
        return;
    const double now = ServerTime();
    if (const auto phase = _festival->Tick(now, ServerPeople()))
        EnterPhase(*phase, now);
    ExpireJobs(now);
}

void TownRunner::LateUpdate()
{
    if (!IsSpawned() || !IsClient() || !_world)
        return;
    _world->ApplyDarkness(static_cast<float>(TownClock::Darkness(DayTime())));
    _world->ShowFestival(Hooks, FestivalNow == FestivalPhase::Lit);
}

// Players, on the server

void TownRunner::ServerBegin(const SessionAssignment& assignment)
{
    SocialSpaceRunner::ServerBegin(assignment);
    const double now = ServerTime();
    ClockStart = now;
    _festival.emplace(now, LaunchArgs::Has("-zuvo-fast") ? FirstFestivalFast : FirstFestival);
    FestivalNextAt = _festival->NextStart();
}

void TownRunner::ServerSpawned(const PlayerIdentity& player, Social::SocialAgent&)
{
    _jobs.try_emplace(player.UserId);
}

void TownRunner::ServerPlayerLeft(const PlayerIdentity& player)
{
    // A returning player begins anew, but goes on counting payments: the backend takes a number it knows for a repeat and pays nothing.
    if (const auto found = _jobs.find(player.UserId); found != _jobs.end())
    {
        const int seq = found->second.Seq;
        _jobs.erase(found);
        _jobs[player.UserId].Seq = seq;
    }
    SocialSpaceRunner::ServerPlayerLeft(player);
}

void TownRunner::ServerUse(TownAgent& agent, int station)
{
    const auto found = _jobs.find(agent.UserId());
    if (station < 0 || station >= TownLayout::StationCount || found == _jobs.end())
        return;
    if (DistanceXZ(agent.Owner().Position(), TownLayout::Station(station)) > ServerReach)
        return agent.ServerMessage(TownMessage::TooFar);

    JobState& state = found->second;
    const double now = ServerTime();
    using namespace TownLayout;
    if (station == PostCounter)
        TakeParcel(agent, state, now);
    else if (station < FirstDoor + Doors)
        Deliver(agent, state, station - FirstDoor, now);
    else if (station == CafeCounter)
        UseCafeCounter(agent, state, now);
    else if (station < FirstCafeStation + CafeStations)
        StepCafe(agent, state, CafeStationOf(station), now);
    else if (station == LanternCrateStation)
        TakeLantern(agent);
    else if (station < HomesDoor)
        HangLantern(agent, station - FirstHook, now);
}

// Jobs

void TownRunner::DropJob(TownAgent& agent, JobState& state)
{
    state.Delivery.reset();
    state.Cafe.reset();
    agent.ServerSetJob({});
}

void TownRunner::ExpireJobs(double now)
{
    for (TownAgent* agent : TownAgent::All())
    {
        if (agent->Job == JobKind::None || now <= agent->JobEndsAt)
            continue;
        DropJob(*agent, _jobs[agent->UserId()]);
        agent->ServerMessage(TownMessage::TooLate);
    }
}

void TownRunner::TakeParcel(TownAgent& agent, JobState& state, double now)
{
    if (agent.Job != JobKind::None)
        return agent.ServerMessage(agent.Job == JobKind::Delivery ? TownMessage::Carrying : TownMessage::Busy);
    const int door = state.LastDoor = DeliveryJob::PickDoor(TownLayout::Doors, state.LastDoor, _random);
    const float distance =
        DistanceXZ(TownLayout::Station(TownLayout::PostCounter), TownLayout::Station(TownLayout::FirstDoor + door));
    state.Delivery.emplace(door, now, distance);
    agent.ServerSetJob({.Kind = JobKind::Delivery, .Door = door, .EndsAt = state.Delivery->Deadline()});
    agent.ServerMessage(TownMessage::JobTaken, door + 1);
}

void TownRunner::Deliver(TownAgent& agent, JobState& state, int door, double now)
{
    if (!state.Delivery)
        return agent.ServerMessage(TownMessage::NoJob);
    const DeliveryJob job = *state.Delivery;
    switch (job.TryDeliver(door, now))
    {
    case JobStep::TooFast: return agent.ServerMessage(TownMessage::TooFast);
    case JobStep::WrongPlace: return agent.ServerMessage(TownMessage::WrongHouse, job.Door + 1);
    case JobStep::Done: return FinishJob(agent, state, "delivery", now - job.StartedAt);
    default: break;
    }
    DropJob(agent, state);
    agent.ServerMessage(TownMessage::TooLate);
}

void TownRunner::UseCafeCounter(TownAgent& agent, JobState& state, double now)
{
    if (state.Cafe)
        return StepCafe(agent, state, CafeStation::Counter, now);
    if (agent.Job != JobKind::None)
        return agent.ServerMessage(TownMessage::Busy);
    const int recipe = _random.Range(0, static_cast<int>(CafeOrder::Recipes().size()));
    state.Cafe.emplace(recipe, now);
    agent.ServerSetJob({.Kind = JobKind::Cafe, .Recipe = recipe, .EndsAt = state.Cafe->Deadline()});
    agent.ServerMessage(TownMessage::JobTaken, recipe);
}

void TownRunner::StepCafe(TownAgent& agent, JobState& state, CafeStation station, double now)
{
    if (!state.Cafe)
        return agent.ServerMessage(TownMessage::NoJob);
    const JobStep step = state.Cafe->Try(station, now);
    agent.Step = static_cast<uint8_t>(state.Cafe->StepIndex());
    switch (step)
    {
    case JobStep::Ok: return agent.ServerMessage(TownMessage::StepDone, agent.Step);
    case JobStep::Done: return FinishJob(agent, state, "cafe", now - state.Cafe->StartedAt());
    case JobStep::TooFast: return agent.ServerMessage(TownMessage::TooFast);
    case JobStep::Spoiled: return agent.ServerMessage(TownMessage::Spoiled);
    case JobStep::WrongPlace: return agent.ServerMessage(TownMessage::WrongHouse);
    default: break;
    }
    DropJob(agent, state);
    agent.ServerMessage(TownMessage::TooLate);
}

void TownRunner::FinishJob(TownAgent& agent, JobState& state, const char* kind, double seconds)
{
    DropJob(agent, state);
    agent.JobsDone = agent.JobsDone + 1;
    Pay(agent, state, kind, seconds);
}

// Payment

void TownRunner::Pay(TownAgent& agent, JobState& state, const char* kind, double seconds)
{
    if (Backend && Assignment)
        Start(Send(*Backend, agent, {Assignment->SessionId, agent.UserId(), kind, seconds, ++state.Seq}));
}

Task<> TownRunner::Send(BackendWorkerClient& backend, Ref<TownAgent> agent, Payment payment)
{
    const auto tell = [&agent](TownMessage message, int coins = 0)
    {
        if (agent && agent->IsSpawned())
            agent->ServerMessage(message, coins);
    };
    for (int attempt = 1; attempt <= PayAttempts; ++attempt)
    {
        try
        {
            const Json answer =
                co_await backend.Activity(payment.SessionId, payment.UserId, payment.Kind, payment.Seconds, payment.Seq);
            if (!agent || !agent->IsSpawned())
                co_return;
            const JsonView paid = answer;
            if (!paid["granted"].Bool())
                co_return tell(paid["reason"].Text() == "cooldown" ? TownMessage::Cooldown : TownMessage::NotPaid);
            const int coins = paid["coins"].Int();
            agent->Earned = agent->Earned + coins;
            co_return tell(paid["capped"].Bool() ? TownMessage::Capped : TownMessage::Paid, coins);
        }
        catch (const ApiException& failure)
        {
            if (!failure.IsNetwork() && failure.Status < 500)
            {
                Log::Warn("Activity not paid (" + failure.Code + ").");
                tell(TownMessage::NotPaid);
                co_return;
            }
        }
        co_await Delay(std::chrono::seconds(attempt));
    }
}

// The festival

void TownRunner::EnterPhase(FestivalPhase phase, double now)
{
    FestivalNow = phase;
    FestivalEndsAt = _festival->PhaseEndsAt();
    FestivalNextAt = _festival->NextStart();
    if (phase == FestivalPhase::Lit)
        return;
    Hooks = 0;
    if (phase == FestivalPhase::Active)
    {
        _festivalStartedAt = now;
        Log::Info("Lantern festival started.");
        return;
    }
    for (TownAgent* agent : TownAgent::All())
        agent->CarryingLantern = false;
}

void TownRunner::TakeLantern(TownAgent& agent)
{
    if (_festival->Phase() != FestivalPhase::Active)
        return agent.ServerMessage(TownMessage::NoFestival);
    agent.CarryingLantern = true;
}

void TownRunner::HangLantern(TownAgent& agent, int hook, double now)
{
    if (_festival->Phase() != FestivalPhase::Active)
        return agent.ServerMessage(TownMessage::NoFestival);
    if (!agent.CarryingLantern)
        return agent.ServerMessage(TownMessage::NeedLantern);
    const Festival::Hanging hanging = _festival->Hang(hook, agent.UserId(), now);
    if (hanging == Festival::Hanging::Refused)
        return agent.ServerMessage(TownMessage::HookTaken);
    agent.CarryingLantern = false;
    Hooks = static_cast<uint8_t>(Hooks | 1 << hook);
    agent.ServerMessage(TownMessage::Hung, _festival->Lit());
    if (hanging == Festival::Hanging::LitAll)
        CelebrateFestival(now);
}

void TownRunner::CelebrateFestival(double now)
{
    EnterPhase(FestivalPhase::Lit, now);
    const double seconds = now - _festivalStartedAt;
    Log::Info(fmt::format("Lantern festival lit by {} neighbor(s) in {:.0f} s.", _festival->Hangers().size(), seconds));
    for (TownAgent* agent : TownAgent::All())
    {
        agent->ServerMessage(TownMessage::FestivalLit);
        if (_festival->Hangers().contains(agent->UserId()))
            Pay(*agent, _jobs[agent->UserId()], "festival", seconds);
    }
}

}
