#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/anomalies/PerPlayer.h"

namespace Zuvo::Games::Scp::Logic
{

/// The forest itself. Footsteps come closer behind whoever leaves the trail, and the last one takes them.
class WoodsAnomaly final : public Anomaly, public WoodsTraits
{
public:
    static constexpr float FallBack = 1.5f;        ///< times longer until one is undone on the trail
    static constexpr float MurmurEvery = 26.0f;    ///< about, in seconds

    WoodsAnomaly() : Anomaly(AnomalyKind::Woods) {}
    void Tick(SiteMatch& m, float dt) override;
    bool Absent() const override { return true; }

private:
    void Stalk(SiteMatch& m, SitePlayer& p, float dt);
    static Vec3 Behind(const SitePlayer& p, int stepsLeft);
    /// Something calls players off the trail.
    void Murmurs(SiteMatch& m);

    PerPlayer<float> _timer;      ///< seconds towards the next step, or towards one less
    float _nextMurmur = -1.0f;    ///< match `Time`; -1 before the first step
};

}
