/*
 * Runs the town's jobs and its lantern festival on the server. Tick moves the festival on and ends
 * overdue jobs, while Use takes a player's station number and hands it to the right handler. The
 * handlers change the record in `_jobs` and the job shown on the agent together, so that the two
 * agree. Finished jobs and a fully lit festival both end in Pay, which starts a coroutine that
 * asks the backend for coins. A player needs a record from PlayerJoined before Use does anything
 * for them.
 */
#include "games/townlife/session/server/TownRoom.h"

#include <chrono>

#include <fmt/format.h>

#include "engine/world/Tasks.h"
#include "games/townlife/logic/TownLayout.h"
#include "games/townlife/session/TownAgent.h"
#include "games/townlife/session/TownRunner.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Log.h"
#include "platform/logic/Flat.h"
#include "platform/net/server/BackendWorkerClient.h"
#include "platform/net/server/Retry.h"

namespace Zuvo::Games::TownLife
{

using namespace Platform;
using Platform::Logic::Flat::DistanceXZ;

namespace
{

constexpr double FirstFestival = 120.0, FirstFestivalFast = 25.0;
// How long Send waits before it asks again for a payment that was held up and then met the
// cooldown.
constexpr std::chrono::seconds CooldownPause(3);

}

TownRoom::TownRoom(TownRunner& runner)
    : Runner(runner), _random(static_cast<uint64_t>(std::chrono::system_clock::now().time_since_epoch().count())),
      _festival(runner.ServerTime(), LaunchArgs::Has("-zuvo-fast") ? FirstFestivalFast : FirstFestival)
{
    // EnterPhase writes the festival fields only when a phase begins, so the first start time has
    // to be set here for clients to count down to it.
    Runner.ClockStart = Runner.ServerTime();
    Runner.FestivalNextAt = _festival.NextStart();
}

void TownRoom::Tick()
{
    // Read once, so that the festival and the deadlines are judged by the same moment.
    const double now = Runner.ServerTime();
    if (const auto phase = _festival.Tick(now, Runner.ServerPeople()))
        EnterPhase(*phase, now);
    ExpireJobs(now);
}

void TownRoom::PlayerJoined(const std::string& userId)
{
    // An existing record stays as it is, which keeps the payment number that PlayerLeft saved.
    _jobs.try_emplace(userId);
}

void TownRoom::PlayerLeft(const std::string& userId)
{
    // A returning player begins anew, but goes on counting payments: the backend takes a number it knows for a repeat and pays nothing.
    if (const auto found = _jobs.find(userId); found != _jobs.end())
    {
        // Copied before the erase, which destroys the record. Somebody who leaves after payment 4
        // comes back with no job and no previous door, and their next payment is number 5.
        const int seq = found->second.Seq;
        _jobs.erase(found);
        _jobs[userId].Seq = seq;
    }
}

void TownRoom::Use(TownAgent& agent, int station)
{
    // Unknown players and numbers outside the layout are dropped without a message, before the
    // number is used to look up a place.
    const auto found = _jobs.find(agent.UserId());
    if (station < 0 || station >= TownLayout::StationCount || found == _jobs.end())
        return;
    if (DistanceXZ(agent.Owner().Position(), TownLayout::Station(station)) > Reach)
        return agent.ServerMessage(TownMessage::TooFar);

    // A reference into the map, so what the handlers change is kept. Adding other players to a
    // std::map does not move it.
    JobState& state = found->second;
    const double now = Runner.ServerTime();
    using namespace TownLayout;
    // Most branches test only the upper end of a range, so they depend on the stations' ascending
    // order: doors, café counter, café stations, lantern crate, hooks, homes door. A new kind of
    // station needs its branch at the matching place. The homes door and whatever follows it do
    // nothing here.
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

void TownRoom::DropJob(TownAgent& agent, JobState& state)
{
    // The optionals and the agent's job are cleared together: Deliver and StepCafe look at the
    // optionals, but TakeParcel and ExpireJobs look at the agent.
    state.Delivery.reset();
    state.Cafe.reset();
    agent.ServerSetJob({});
}

void TownRoom::ExpireJobs(double now)
{
    for (TownAgent* agent : TownAgent::All())
    {
        // A job still counts at exactly its deadline and ends only after it.
        if (agent->Job == JobKind::None || now <= agent->JobEndsAt)
            continue;
        DropJob(*agent, _jobs[agent->UserId()]);
        agent->ServerMessage(TownMessage::TooLate);
    }
}

void TownRoom::TakeParcel(TownAgent& agent, JobState& state, double now)
{
    // One job at a time: a café order also blocks the parcel, with another message.
    if (agent.Job != JobKind::None)
        return agent.ServerMessage(agent.Job == JobKind::Delivery ? TownMessage::Carrying : TownMessage::Busy);
    // The previous door goes into the choice and is then replaced by the new one, ready for the
    // next parcel.
    const int door = state.LastDoor = DeliveryJob::PickDoor(TownLayout::Doors, state.LastDoor, _random);
    // Measured from counter to door and not from the player, so a door gives the same distance
    // whoever takes the parcel.
    const float distance =
        DistanceXZ(TownLayout::Station(TownLayout::PostCounter), TownLayout::Station(TownLayout::FirstDoor + door));
    state.Delivery.emplace(door, now, distance);
    // ExpireJobs compares with this copy of the deadline, not with the one in the record.
    agent.ServerSetJob({.Kind = JobKind::Delivery, .Door = door, .EndsAt = state.Delivery->Deadline()});
    // Doors count from 0 here but from 1 in messages: door 0 is sent as 1.
    agent.ServerMessage(TownMessage::JobTaken, door + 1);
}

void TownRoom::Deliver(TownAgent& agent, JobState& state, int door, double now)
{
    if (!state.Delivery)
        return agent.ServerMessage(TownMessage::NoJob);
    // A copy, which stays whole when DropJob resets the record.
    const DeliveryJob job = *state.Delivery;
    // Too early or at the wrong house, the player keeps the parcel and can try again. Steps
    // without a case of their own fall through to the end, where the job is lost.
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

void TownRoom::UseCafeCounter(TownAgent& agent, JobState& state, double now)
{
    // The counter has two uses: with an order under way it is one of the drink's stations,
    // otherwise it hands out a new order.
    if (state.Cafe)
        return StepCafe(agent, state, CafeStation::Counter, now);
    if (agent.Job != JobKind::None)
        return agent.ServerMessage(TownMessage::Busy);
    const int recipe = _random.Range(0, static_cast<int>(Drinks().size()));
    state.Cafe.emplace(recipe, now);
    agent.ServerSetJob({.Kind = JobKind::Cafe, .Recipe = recipe, .EndsAt = state.Cafe->Deadline()});
    agent.ServerMessage(TownMessage::JobTaken, recipe);
}

void TownRoom::StepCafe(TownAgent& agent, JobState& state, CafeStation station, double now)
{
    if (!state.Cafe)
        return agent.ServerMessage(TownMessage::NoJob);
    const JobStep step = state.Cafe->Try(station, now);
    // Published after each try, whatever came of it, so that the agent's step never lags behind
    // the order.
    agent.Step = static_cast<uint8_t>(state.Cafe->StepIndex());
    switch (step)
    {
    case JobStep::Ok: return agent.ServerMessage(TownMessage::StepDone, agent.Step);
    // The seconds are worked out before the call, since FinishJob destroys the order they come
    // from.
    case JobStep::Done: return FinishJob(agent, state, "cafe", now - state.Cafe->StartedAt());
    case JobStep::TooFast: return agent.ServerMessage(TownMessage::TooFast);
    case JobStep::Spoiled: return agent.ServerMessage(TownMessage::Spoiled);
    // Shares its message with the parcels, but without a number; Deliver sends the right house,
    // which is at least 1.
    case JobStep::WrongPlace: return agent.ServerMessage(TownMessage::WrongHouse);
    default: break;
    }
    DropJob(agent, state);
    agent.ServerMessage(TownMessage::TooLate);
}

void TownRoom::FinishJob(TownAgent& agent, JobState& state, const char* kind, double seconds)
{
    // Dropping the job leaves `Seq` alone, so Pay can go on counting from it. The job counts as
    // done even if the backend then pays nothing.
    DropJob(agent, state);
    agent.JobsDone = agent.JobsDone + 1;
    Pay(agent, state, kind, seconds);
}

// Payment

void TownRoom::Pay(TownAgent& agent, JobState& state, const char* kind, double seconds)
{
    // Without a backend no number is used up. Everything Send needs from the record is copied into
    // the payment, because the coroutine can outlast it. `Assignment` has to be set whenever
    // `Backend` is.
    if (Runner.Backend)
        Start(Send(*Runner.Backend, agent, {Runner.Assignment->SessionId, agent.UserId(), kind, seconds, ++state.Seq}));
}

Task<> TownRoom::Send(BackendWorkerClient& backend, Ref<TownAgent> agent, Payment payment)
{
    // The player may leave while the backend is being asked, so the agent is looked at anew before
    // each message.
    const auto tell = [&agent](TownMessage message, int coins = 0)
    {
        if (agent && agent->IsSpawned())
            agent->ServerMessage(message, coins);
    };
    int tries = 0;
    const auto call = [&]
    {
        ++tries;
        return backend.Activity(payment.SessionId, payment.UserId, payment.Kind, payment.Seconds, payment.Seq);
    };
    try
    {
        ActivityPaid paid = co_await RetryForever(call, "[townlife] payment");
        // Payments that were held up reach the backend together, however far apart they were earned.
        while (tries > 1 && paid.Reason == "cooldown")
        {
            // Only a payment that needed more than one call waits here. If two calls fail and the
            // third answers "cooldown", `tries` is 3 and it asks again after the pause with the
            // same number. A "cooldown" at the first call goes straight to the player.
            co_await Delay(CooldownPause);
            paid = co_await RetryForever(call, "[townlife] payment");
        }
        // Checked again after the waiting, because `Earned` is written below.
        if (!agent || !agent->IsSpawned())
            co_return;
        if (!paid.Granted)
            co_return tell(paid.Reason == "cooldown" ? TownMessage::Cooldown : TownMessage::NotPaid);
        const int coins = paid.Coins.value_or(0);
        agent->Earned = agent->Earned + coins;
        tell(paid.Capped.value_or(false) ? TownMessage::Capped : TownMessage::Paid, coins);
    }
    catch (const ApiException& refusal)
    {
        Log::Warn("Activity not paid (" + refusal.Code + ").");
        tell(TownMessage::NotPaid);
    }
}

// The festival

void TownRoom::EnterPhase(FestivalPhase phase, double now)
{
    Runner.FestivalNow = phase;
    Runner.FestivalEndsAt = _festival.PhaseEndsAt();
    Runner.FestivalNextAt = _festival.NextStart();
    // Lit keeps the hooks full for everybody to see; the other phases begin with empty ones.
    if (phase == FestivalPhase::Lit)
        return;
    Runner.Hooks = 0;
    if (phase == FestivalPhase::Active)
    {
        // CelebrateFestival counts the festival's seconds from here.
        _festivalStartedAt = now;
        Log::Info("Lantern festival started.");
        return;
    }
    // Neither Lit nor Active gets this far: lanterns still in hand are taken back once the
    // festival is over.
    for (TownAgent* agent : TownAgent::All())
        agent->CarryingLantern = false;
}

void TownRoom::TakeLantern(TownAgent& agent)
{
    if (_festival.Phase() != FestivalPhase::Active)
        return agent.ServerMessage(TownMessage::NoFestival);
    // Needs no free hands: a job does not prevent it, and taking a second lantern changes nothing.
    agent.CarryingLantern = true;
}

void TownRoom::HangLantern(TownAgent& agent, int hook, double now)
{
    if (_festival.Phase() != FestivalPhase::Active)
        return agent.ServerMessage(TownMessage::NoFestival);
    if (!agent.CarryingLantern)
        return agent.ServerMessage(TownMessage::NeedLantern);
    const Festival::Hanging hanging = _festival.Hang(hook, agent.UserId(), now);
    if (hanging == Festival::Hanging::Refused)
        return agent.ServerMessage(TownMessage::HookTaken);
    // Given up only now, so a player whose hook was refused can carry the lantern to another.
    agent.CarryingLantern = false;
    // One bit per hook: with hooks 0 and 2 lit the value is 5, and hook 1 makes it 7. Eight hooks
    // are the most that fit.
    Runner.Hooks = static_cast<uint8_t>(Runner.Hooks | 1 << hook);
    agent.ServerMessage(TownMessage::Hung, _festival.Lit());
    if (hanging == Festival::Hanging::LitAll)
        CelebrateFestival(now);
}

void TownRoom::CelebrateFestival(double now)
{
    // Shown at once, in the same call as the last lantern, without waiting for Tick.
    EnterPhase(FestivalPhase::Lit, now);
    const double seconds = now - _festivalStartedAt;
    Log::Info(fmt::format("Lantern festival lit by {} neighbor(s) in {:.0f} s.", _festival.Hangers().size(), seconds));
    for (TownAgent* agent : TownAgent::All())
    {
        agent->ServerMessage(TownMessage::FestivalLit);
        // Everybody gets the message, but only those who hung a lantern are paid, and once per
        // agent however many they hung.
        if (_festival.Hangers().contains(agent->UserId()))
            Pay(*agent, _jobs[agent->UserId()], "festival", seconds);
    }
}

}
