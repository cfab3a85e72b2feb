#pragma once

#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/anomalies/BruteAnomaly.h"

namespace Zuvo::Games::Scp::Logic
{

/// A brute that hunts by sight and by players' noise, and falls asleep in every blackout until somebody touches it.
class SkeletonAnomaly final : public BruteAnomaly, public SkeletonTraits
{
public:
    static constexpr float TakeReach = 1.8f;
    static constexpr float SightRange = 16.0f;
    static constexpr float DarkSight = 5.0f;    ///< farther off it sees only players who are lit
    static constexpr float WakeReach = 1.1f;
    static constexpr float RoamSpeed = 1.6f;
    static constexpr float FeedSeconds = 4.0f;
    static constexpr float RousedSeconds = 10.0f;    ///< no blackout puts it to sleep again this soon

    static float Speed(const SiteSpec& spec) { return 4.2f + 2.4f * spec.T; }
    static float BashSeconds(const SiteSpec& spec) { return 1.8f - 0.8f * spec.T; }

    SkeletonAnomaly() : BruteAnomaly(AnomalyKind::Skeleton) {}
    void Tick(SiteMatch& m, float dt) override;

private:
    std::optional<Vec3> Sense(SiteMatch& m) override;
    void Doze(SiteMatch& m);

    float _rousedUntil = -1.0f;    ///< match `Time`
};

}
