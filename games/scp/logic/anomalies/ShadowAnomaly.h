#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// Lives in the dark: it never walks into light, and light that falls on it dispels it for some seconds.
class ShadowAnomaly final : public Anomaly, public ShadowTraits
{
public:
    static constexpr float TakeReach = 1.15f;
    static constexpr float SenseRange = 22.0f;

    static int Count(const SiteSpec& spec) { return SiteSpec::ByWalk(spec.Stage < 10 ? 1 : spec.Stage < 20 ? 2 : 3); }
    static float Speed(const SiteSpec& spec) { return 2.1f + 1.3f * spec.T; }

    ShadowAnomaly() : Anomaly(AnomalyKind::Shadow) {}
    void Tick(SiteMatch& m, float dt) override;

private:
    /// Whether light falls on the chest of somebody standing there.
    static bool Lit(const SiteMatch& m, const Vec3& feet);
    void Vanish(SiteMatch& m);
    bool Reappear(SiteMatch& m);

    float _until = 0.0f;    ///< match `Time` of the next try to come back
};

}
