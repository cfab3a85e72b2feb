#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// Out of the yarn ball: stings one player and flies away.
class BeeAnomaly final : public Anomaly, public BeeTraits
{
public:
    static constexpr float Speed = 4.6f;
    static constexpr float StingReach = 0.7f;
    static constexpr float StingSeconds = 6.0f;
    static constexpr float LifeSeconds = 20.0f;
    static constexpr float LeaveSeconds = 2.5f;

    /// Born at that moment of the match's `Elapsed`.
    explicit BeeAnomaly(float bornAt) : Anomaly(AnomalyKind::Bee), _bornAt(bornAt) {}
    void Tick(SiteMatch& m, float dt) override;
    bool Absent() const override { return State == Gone; }

private:
    /// Whether it goes on; false when there is nothing left to do here.
    bool Chase(SiteMatch& m, float dt);

    float _bornAt;
    SitePlayer* _target = nullptr;
    float _goneAt = 0.0f;    ///< match `Elapsed`
    Vec3 _away{};
};

}
