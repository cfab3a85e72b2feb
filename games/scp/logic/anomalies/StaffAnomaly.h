#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// Stares by day and hunts by night. It pulls players out of the wardrobe that it saw them enter.
class StaffAnomaly final : public Anomaly, public StaffTraits
{
public:
    static constexpr float Height = 2.3f;
    static constexpr float WalkSpeed = 1.1f;    ///< by day
    static constexpr float StareReach = 2.6f;
    static constexpr float TakeReach = 1.0f;
    static constexpr float DarkSight = 6.0f, LitSight = 18.0f;    ///< of players without and with a flashlight
    static constexpr float Feel = 2.2f;                           ///< also behind its back
    static constexpr float SightHalfAngle = 70.0f;
    static constexpr float LoseAfter = 5.0f;
    static constexpr float CallEvery = 9.0f;
    static constexpr int Lines = 6;

    static int Count(const SiteSpec& spec) { return SiteSpec::ByArea(std::min(12, spec.Stage / 3 + 3)); }
    static float HuntSpeed(const SiteSpec& spec) { return 3.2f + 1.6f * spec.T; }
    /// The gate takes the lights while it charges, but that is no night.
    static bool IsNight(const SiteMatch& m) { return m.Clock.Blackout && !m.GateCharging(); }

    StaffAnomaly() : Anomaly(AnomalyKind::Staff) {}
    void Tick(SiteMatch& m, float dt) override;
    bool SawHiding(SiteMatch& m, SitePlayer& p) override { return IsNight(m) && Sees(m, p); }

private:
    void NightFalls(SiteMatch& m, bool night);
    void Day(SiteMatch& m, float dt);
    void Night(SiteMatch& m, float dt);
    /// Drags out a player whom it saw hide; false when there is none.
    bool PullOut(SiteMatch& m, float dt);
    /// Goes after its prey or the last news of anybody; false when it gives up.
    bool Follow(SiteMatch& m, float dt);
    void Wander(SiteMatch& m, float dt, float speed);
    Vec3 SomewhereElse(SiteMatch& m) const;
    bool Sees(const SiteMatch& m, const SitePlayer& p) const;
    void Call(SiteMatch& m);

    SitePlayer* _prey = nullptr;
    std::optional<Vec3> _goal;
    float _goalUntil = 0.0f;        ///< match `Time`
    Vec3 _lastSeen{};               ///< or heard
    float _lastSeenAt = -100.0f;    ///< match `Time`
    bool _wasNight = false;
    float _nextCall = 0.0f;         ///< match `Time`
};

}
