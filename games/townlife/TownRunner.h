#pragma once

#include <map>
#include <optional>

#include "engine/net/NetVar.h"
#include "games/social/SocialSpaceRunner.h"
#include "games/townlife/logic/Festival.h"
#include "games/townlife/logic/Jobs.h"

namespace Zuvo::Games::TownLife
{

using namespace Logic;

class TownAgent;
class TownWorld;

/// The session of the town: a social space with a day clock, small jobs that the backend pays, and a lantern festival. On the
/// server it decides what a player's use of a station does. On clients it offers the stations, and shows the hour and the lanterns.
class TownRunner final : public Social::SocialSpaceRunner
{
public:
    static constexpr std::string_view TownspersonTemplate = "Zuvo/Prefabs/Townsperson";
    static constexpr float ServerReach = 3.0f;    ///< Metres on the ground: clients offer stations a little nearer.

    /// The session of the scene now loaded, or none.
    static TownRunner* Town() { return Platform::WorldSlot<TownRunner>::Current(); }

    // Written by the server. The order is part of the protocol
    NetVar<double> ClockStart{*this, "ClockStart"};
    NetVar<FestivalPhase> FestivalNow{*this, "FestivalNow"};
    NetVar<double> FestivalEndsAt{*this, "FestivalEndsAt"};    ///< While there is one.
    NetVar<double> FestivalNextAt{*this, "FestivalNextAt"};    ///< At the earliest.
    NetVar<uint8_t> Hooks{*this, "Hooks"};                     ///< A bit each: it holds a lantern.

    bool IsHung(int hook) const { return Hooks >> hook & 1; }
    /// Seconds since the town's first morning, which TownClock asks for.
    double DayTime() const { return ServerTime() - ClockStart; }

    /// On the server: somebody uses a station of TownLayout.
    void ServerUse(TownAgent& agent, int station);

    std::string GameId() const override;
    std::string Title() const override;
    const std::vector<Social::SeatSpot>& Seats() const override { return _seats; }
    const std::vector<Social::SpaceInteraction>& Interactions() const override { return _interactions; }
    std::unique_ptr<Platform::IBotPilot> CreateBotPilot() override;
    void ServerBegin(const Platform::SessionAssignment& assignment) override;
    void ServerPlayerLeft(const Platform::PlayerIdentity& player) override;

    void Created() override;
    void Spawned() override;
    void Update() override;
    void LateUpdate() override;

protected:
    std::string_view PlayerTemplate() const override { return TownspersonTemplate; }
    Vec3 SpawnPoint(int index) const override;
    void BuildWorld() override;
    void ServerSpawned(const Platform::PlayerIdentity& player, Social::SocialAgent& agent) override;

private:
    /// What a player is at.
    struct JobState
    {
        std::optional<DeliveryJob> Delivery;
        std::optional<CafeOrder> Cafe;
        int LastDoor = -1;    ///< The parcel before's door.
        int Seq = 0;          ///< The latest payment's number.
    };

    // The festival
    void EnterPhase(FestivalPhase phase, double now);
    void TakeLantern(TownAgent& agent);
    void HangLantern(TownAgent& agent, int hook, double now);
    void CelebrateFestival(double now);

    // Jobs
    void ExpireJobs(double now);
    void TakeParcel(TownAgent& agent, JobState& state, double now);
    void Deliver(TownAgent& agent, JobState& state, int door, double now);
    void UseCafeCounter(TownAgent& agent, JobState& state, double now);
    void StepCafe(TownAgent& agent, JobState& state, CafeStation station, double now);
    void DropJob(TownAgent& agent, JobState& state);
    void FinishJob(TownAgent& agent, JobState& state, const char* kind, double seconds);

    struct Payment
    {
        std::string SessionId, UserId, Kind;
        double Seconds;
        int Seq;    ///< Each retry repeats it, so that the backend pays once.
    };
    void Pay(TownAgent& agent, JobState& state, const char* kind, double seconds);
    static Task<> Send(Platform::BackendWorkerClient& backend, Ref<TownAgent> agent, Payment payment);

    Ref<TownWorld> _world;
    std::vector<Social::SeatSpot> _seats;
    std::vector<Social::SpaceInteraction> _interactions;    ///< On clients.

    // On the server
    std::map<std::string, JobState, std::less<>> _jobs;    ///< By user id.
    Platform::Logic::SimRandom _random{1};
    std::optional<Festival> _festival;
    double _festivalStartedAt = 0.0;
};

}
