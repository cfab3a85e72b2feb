#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/anomalies/PerPlayer.h"

namespace Zuvo::Games::Scp::Logic
{

/// Harmless and everywhere. It looks where players look, until one bumps into it or stares at it through the specs.
class OnlookerAnomaly final : public Anomaly, public OnlookerTraits
{
public:
    static constexpr float TouchReach = 0.8f;
    static constexpr float StareRange = 7.0f, StareHalfAngle = 12.0f;
    static constexpr float Shoulder = 1.5f;    ///< how close it keeps to whoever it follows
    static constexpr float TakeReach = 1.2f;
    static constexpr float WanderSpeed = 1.0f, CuriousSpeed = 2.4f;
    static constexpr float CalmAfter = 14.0f;
    static constexpr float SeenHeight = 1.9f;
    static constexpr float NoticeRange = 9.0f;

    static int Count(const SiteSpec& spec) { return SiteSpec::ByArea(std::min(10, spec.Stage / 4 + 3)); }
    static float StareSeconds(const SiteSpec& spec) { return 1.5f - 0.6f * spec.T; }
    static float ChaseSpeed(const SiteSpec& spec) { return 4.3f + 1.2f * spec.T; }

    OnlookerAnomaly() : Anomaly(AnomalyKind::Onlooker) {}
    void Tick(SiteMatch& m, float dt) override;
    bool OpensDoors() const override { return State == Hostile; }

private:
    SitePlayer* Offender(SiteMatch& m, float dt);
    bool Stares(const SiteMatch& m, const SitePlayer& p) const;
    void Wander(SiteMatch& m, float dt);
    void Follow(SiteMatch& m, float dt);
    void Chase(SiteMatch& m, float dt);
    void WanderOff(const SiteMatch& m, float seconds);

    SitePlayer* _target = nullptr;    ///< followed or chased
    float _until = 0.0f;              ///< match `Time` that ends that
    float _curiousAgain = 0.0f;       ///< match `Time`
    std::optional<Vec3> _goal;
    PerPlayer<float> _stare;    ///< seconds without a break
};

}
