#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// A freezing cloud that glides after warmth but never leaves the fog. It keeps off burning flares; one lit beside it
/// disperses it. The jar does the freezing.
class ChillAnomaly final : public Anomaly, public ChillTraits
{
public:
    static constexpr float FormSeconds = 2.5f;
    static constexpr float MaxSize = 2.0f, GrowStep = 0.25f;
    static constexpr float DriftSpeed = 0.4f, DriftSeconds = 6.0f;

    static float SeekSpeed(const SiteSpec& spec) { return 1.5f + 0.8f * spec.T; }
    static float SenseRange(const SiteSpec& spec) { return 10.0f + 4.0f * spec.T; }     ///< half of it through walls
    static float FreezeRate(const SiteSpec& spec) { return 45.0f + 15.0f * spec.T; }    ///< cold a second

    ChillAnomaly() : Anomaly(AnomalyKind::Chill) {}
    void Tick(SiteMatch& m, float dt) override;
    bool Absent() const override { return State == Gone; }
    void Flared(SiteMatch& m, const BurningFlare& flare, SitePlayer& p) override;

    float Reach() const { return Size * Radius; }
    /// With each player it freezes.
    void Grow() { Size = std::min(MaxSize, Size + GrowStep); }

    /// The one that the player is in, or null.
    static ChillAnomaly* Around(const SiteMatch& m, const SitePlayer& p);
    static int Count(const SiteMatch& m);

    float Size = 1.0f;

private:
    const SitePlayer* Warmth(SiteMatch& m) const;
    void Glide(SiteMatch& m, const Vec3& goal, float meters);
    static bool Foggy(const SiteMatch& m, const Vec3& at);

    // Moments of the match's `Elapsed`.
    float _bornAt = -1.0f;    ///< -1 before its first step
    float _driftUntil = 0.0f;
    Vec3 _driftTo{};
};

}
