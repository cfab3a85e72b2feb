#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// A still figure until the mask sits on it: then it hunts, and what drips from it burns. It collapses for good when the
/// mask leaves.
class MannequinAnomaly final : public Anomaly, public MannequinTraits
{
public:
    static constexpr float TakeReach = 1.1f;
    static constexpr float SightRange = 14.0f, DarkSight = 5.0f;
    static constexpr float SeenFor = 6.0f;      ///< seconds for which it remembers where a player was
    static constexpr float DripEvery = 2.4f;    ///< metres

    static float Speed(const SiteSpec& spec) { return 2.2f + 1.2f * spec.T; }
    static float PoolSeconds(const SiteSpec& spec) { return 12.0f + 8.0f * spec.T; }

    MannequinAnomaly() : Anomaly(AnomalyKind::Mannequin) {}
    void Tick(SiteMatch& m, float dt) override;
    bool OpensDoors() const override { return State == Possessed; }

    void Possess();
    void Collapse();

private:
    void Drip(SiteMatch& m, float moved);

    Vec3 _lastSeen{};
    float _lastSeenAt = -100.0f;    ///< match `Time`
    float _walked = 0.0f;           ///< metres since the last drip
    std::optional<Vec3> _goal;
};

}
