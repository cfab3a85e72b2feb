#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// Shambles about and infects by touch; whoever isn't cured in time becomes one more. A shut door keeps it busy, a locked
/// one keeps it out.
class PlagueAnomaly final : public Anomaly, public PlagueTraits
{
public:
    static constexpr float SightRange = 10.0f;
    static constexpr float TouchReach = 1.25f, TouchEvery = 1.5f;
    static constexpr float ForceSeconds = 3.0f;    ///< for a door

    static int StartCount(const SiteSpec& spec) { return SiteSpec::ByArea(std::min(8, spec.Stage / 6 + 2)); }
    static float Speed(const SiteSpec& spec) { return 1.9f + spec.T; }

    PlagueAnomaly() : Anomaly(AnomalyKind::Plague) {}
    void Tick(SiteMatch& m, float dt) override;

private:
    void Chase(SiteMatch& m, SitePlayer& prey, float dt);
    void Shamble(SiteMatch& m, float dt);

    std::optional<Vec3> _wander;
    float _touchAt = -10.0f;     ///< match `Time`
    float _forceUntil = 0.0f;    ///< match `Time`
    int _forcing = -1;    ///< door
};

}
