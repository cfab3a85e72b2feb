#pragma once

#include <map>
#include <optional>
#include <string>

#include "base/Task.h"
#include "engine/world/Ref.h"
#include "games/townlife/logic/Festival.h"
#include "games/townlife/logic/Jobs.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Platform
{
class BackendWorkerClient;
}

namespace Zuvo::Games::TownLife
{

using namespace Logic;

class TownAgent;
class TownRunner;

/// What there is to do in the town, as its server runs it: it decides what a player's use of a station does, keeps everybody's jobs and
/// the festival, and has the backend pay for them.
class TownRoom
{
public:
    static constexpr float Reach = 3.0f;    ///< Metres on the ground: clients offer stations a little nearer.

    explicit TownRoom(TownRunner& runner);

    TownRunner& Runner;

    /// Each frame.
    void Tick();
    void PlayerJoined(const std::string& userId);
    void PlayerLeft(const std::string& userId);
    /// Somebody uses a station of TownLayout.
    void Use(TownAgent& agent, int station);

private:
    /// What a player is at.
    struct JobState
    {
        std::optional<DeliveryJob> Delivery;
        std::optional<CafeOrder> Cafe;
        int LastDoor = -1;    ///< The previous parcel's door.
        int Seq = 0;          ///< The latest payment's number.
    };

    // Jobs
    void ExpireJobs(double now);
    void TakeParcel(TownAgent& agent, JobState& state, double now);
    void Deliver(TownAgent& agent, JobState& state, int door, double now);
    void UseCafeCounter(TownAgent& agent, JobState& state, double now);
    void StepCafe(TownAgent& agent, JobState& state, CafeStation station, double now);
    void DropJob(TownAgent& agent, JobState& state);
    void FinishJob(TownAgent& agent, JobState& state, const char* kind, double seconds);

    // Payment
    struct Payment
    {
        std::string SessionId, UserId, Kind;
        double Seconds;
        int Seq;    ///< Each retry repeats it, so that the backend pays once.
    };
    void Pay(TownAgent& agent, JobState& state, const char* kind, double seconds);
    static Task<> Send(Platform::BackendWorkerClient& backend, Ref<TownAgent> agent, Payment payment);

    // The festival
    void EnterPhase(FestivalPhase phase, double now);
    void TakeLantern(TownAgent& agent);
    void HangLantern(TownAgent& agent, int hook, double now);
    void CelebrateFestival(double now);

    std::map<std::string, JobState, std::less<>> _jobs;    ///< By user id.
    Platform::Logic::SimRandom _random;
    Festival _festival;
    double _festivalStartedAt = 0.0;
};

}
