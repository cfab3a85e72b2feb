#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// One whom the doctor has cured: slow, and stopped by any shut door.
class PatientAnomaly final : public Anomaly, public PatientTraits
{
public:
    static constexpr float SightRange = 11.0f;
    static constexpr float TakeReach = 1.2f;

    static float Speed(const SiteSpec& spec) { return 1.7f + 0.9f * spec.T; }

    PatientAnomaly() : Anomaly(AnomalyKind::Patient) {}
    void Tick(SiteMatch& m, float dt) override;

private:
    std::optional<Vec3> _wander;
};

}
