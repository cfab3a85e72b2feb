#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// Never strikes: the pack keeps close and drains players' rest until they drop.
class SleepKillerAnomaly final : public Anomaly, public SleepKillerTraits
{
public:
    static constexpr float DrainFar = 7.5f;
    static constexpr float SenseRange = 16.0f;
    static constexpr float Keep = 2.4f;    ///< from its prey

    static int PackSize(const SiteSpec& spec) { return SiteSpec::ByWalk(std::min(4, spec.Stage / 8 + 1)); }
    static float Speed(const SiteSpec& spec) { return 1.7f + 1.1f * spec.T; }
    // Points of rest a second, up to either distance.
    static float NearDrain(const SiteSpec& spec) { return 6.0f + 8.0f * spec.T; }
    static float FarDrain(const SiteSpec& spec) { return 2.0f + 3.0f * spec.T; }

    SleepKillerAnomaly() : Anomaly(AnomalyKind::SleepKiller) {}
    void Tick(SiteMatch& m, float dt) override;
    bool OpensDoors() const override { return true; }

private:
    static bool Exposed(const SiteMatch& m, const SitePlayer& p);
    void Drain(SiteMatch& m, float dt);

    SitePlayer* _prey = nullptr;
    std::optional<Vec3> _goal;
    float _retarget = 0.0f;    ///< match `Time`
};

}
