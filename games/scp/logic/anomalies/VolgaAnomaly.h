#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/anomalies/PerPlayer.h"
#include "games/scp/logic/anomalies/RoadCar.h"

namespace Zuvo::Games::Scp::Logic
{

/// The black car. It cruises the village, follows whoever is alone on a road and runs them over; at houses it waits with an
/// open door that players want to get in by.
class VolgaAnomaly final : public Anomaly, public VolgaTraits
{
public:
    static constexpr float HalfLength = 2.4f, HalfWidth = 0.9f;
    static constexpr float HitSide = 1.35f, HitFront = 2.9f;          ///< from its middle
    static constexpr float FollowGap = 7.0f, FollowCatch = 6.5f;      ///< metres behind its prey, and its top speed there
    static constexpr float NoticeRange = 30.0f;                       ///< of players who can be seen
    static constexpr float HeadlightRange = 30.0f, HeadlightHalfAngle = 22.0f;
    static constexpr float Accel = 5.0f, ChargeAccel = 9.0f;
    static constexpr float LureReach = 9.0f, CloseReach = 3.5f;    ///< of the open door, for players who look and for anybody
    static constexpr float LureLook = 16.0f, LureNear = 7.0f, UrgeFade = 10.0f;    ///< urge a second
    static constexpr int LureFrom = 4;                                             ///< stage
    static constexpr float SinkSpeed = 3.0f, SinkSeconds = 2.4f;
    static constexpr float ChargeMax = 5.0f;
    static constexpr float BlockedSeconds = 3.0f;
    static constexpr float FirstComing = 6.0f;
    static constexpr float IdleStrike = 12.0f;
    static constexpr float WatchSeconds = 6.0f;    ///< for a followed player who left the road
    static constexpr float LeaveAfterMiss = 0.4f, LeaveAfterIdle = 0.35f;

    static float CruiseSpeed(const SiteSpec& spec) { return 8.0f + 3.0f * spec.T; }
    static float ChargeSpeed(const SiteSpec& spec) { return 14.0f + 5.0f * spec.T; }
    static float FollowSeconds(const SiteSpec& spec) { return 6.0f - 2.5f * spec.T; }    ///< close behind, until it charges
    static float IdleSeconds(const SiteSpec& spec) { return 14.0f - 5.0f * spec.T; }
    static float GoneSeconds(const SiteSpec& spec) { return 15.0f - 7.0f * spec.T; }
    static float CruiseLimit(const SiteSpec& spec)
    {
        return static_cast<float>((55.0f - 20.0f * spec.T) * Platform::Logic::MapScale::Linear);
    }
    static float LostInterest(const SiteSpec& spec) { return 14.0f - 6.0f * spec.T; }
    static float LureRate(const SiteSpec& spec) { return 1.0f + 0.6f * spec.T; }
    static bool Lures(const SiteSpec& spec) { return spec.Stage >= LureFrom; }

    VolgaAnomaly() : Anomaly(AnomalyKind::Volga) {}
    void Tick(SiteMatch& m, float dt) override;
    bool Absent() const override { return State == Away; }

private:
    // Ways into its states, and their steps.
    void Reappear(SiteMatch& m);
    void Resume(const SiteMatch& m);
    void StartFollowing(SiteMatch& m, SitePlayer& p);
    void StartCharging(SiteMatch& m);
    void StartIdling(SiteMatch& m, const VillageHouse& house);
    void StartLeaving(SiteMatch& m);
    void Vanish(SiteMatch& m, bool sunk);
    void Cruise(SiteMatch& m, float dt);
    void Follow(SiteMatch& m, float dt);
    void Charge(SiteMatch& m, float dt);
    void Idle(SiteMatch& m, float dt);
    void Leave(SiteMatch& m, float dt);
    void Sink(SiteMatch& m, float dt);

    // Players.
    static bool InTruck(const SiteMatch& m, const SitePlayer& p);
    static bool Huntable(const SiteMatch& m, const SitePlayer& p);
    /// Alone on a road, and not one whom it has lost lately.
    bool Prey(const SiteMatch& m, const SitePlayer& p);
    SitePlayer* Notice(SiteMatch& m);
    bool Hit(SiteMatch& m);
    bool Lure(SiteMatch& m, float dt);
    static void Fade(SitePlayer& p, float dt);
    void Spare(const SiteMatch& m);
    /// Whether somebody stands in its lane ahead.
    bool InWay(const SiteMatch& m, const SitePlayer* except = nullptr) const;
    /// The same, counting `_blockedFor`.
    bool Blocked(const SiteMatch& m, float dt);

    void PickCruise(SiteMatch& m);
    void ShowDoor(SiteMatch& m);
    /// Whether the route runs close by anybody on the road.
    bool Crosses(const SiteMatch& m, const std::vector<int>& route) const;

    RoadCar _car{Position, Yaw};
    SitePlayer* _prey = nullptr;
    PerPlayer<float> _sparedUntil;           ///< match `Time`
    float _until = 0.0f;                     ///< match `Time` that ends being away, idling or sinking
    float _since = 0.0f;                     ///< match `Time` that began cruising, charging or idling
    float _offSince = -1.0f;                 ///< match `Time` at which its prey left the road; -1 while on it
    float _closeFor = 0.0f;                  ///< seconds close behind its prey
    float _blockedFor = 0.0f;                ///< seconds
    const VillageHouse* _house = nullptr;    ///< where it waits
    bool _arrived = false;
    bool _toLake = false;      ///< its way out ends in the lake
    bool _doorOpen = false;    ///< as clients know
    Vec3 _sinkTo{};
};

}
