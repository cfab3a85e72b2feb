#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/anomalies/PerPlayer.h"

namespace Zuvo::Games::Scp::Logic
{

class MannequinAnomaly;

/// Lies about and makes players want to put it on. For a while it walks on a mannequin, which is spent by that. A case
/// seals it.
class MaskAnomaly final : public Anomaly, public MaskTraits
{
public:
    static constexpr float LureReach = 8.0f, CloseReach = 3.5f;    ///< for players who look at it, and for anybody
    static constexpr float LureLook = 14.0f, LureNear = 6.0f;      ///< urge a second
    static constexpr float UrgeFade = 8.0f;
    static constexpr float CompanyReach = 6.0f;    ///< with nobody this near it feels alone
    static constexpr float SealReach = 1.6f;
    static constexpr float JumpReach = 22.0f;    ///< to a mannequin
    static constexpr float WhisperEvery = 6.0f;
    static constexpr int Lines = 6;

    static float LureRate(const SiteSpec& spec) { return 1.0f + 0.6f * spec.T; }
    static float HostSeconds(const SiteSpec& spec) { return 60.0f - 20.0f * spec.T; }
    static float SealSeconds(const SiteSpec& spec) { return 60.0f - 25.0f * spec.T; }
    static float IdleJump(const SiteSpec& spec) { return 12.0f - 4.0f * spec.T; }    ///< seconds alone
    static int MannequinCount(const SiteSpec& spec) { return SiteSpec::ByArea(std::min(10, spec.Stage / 4 + 4)); }

    MaskAnomaly() : Anomaly(AnomalyKind::Mask) {}
    void Tick(SiteMatch& m, float dt) override;
    bool Absent() const override { return State == Worn; }
    bool Seal(SiteMatch& m, SitePlayer& p) override;

private:
    void Lure(SiteMatch& m, float dt);
    /// Urge a second for this player; 0 out of its reach.
    float Pull(const SiteMatch& m, const SitePlayer& p) const;
    void Whisper(SiteMatch& m, const SitePlayer& p);
    static void Fade(SitePlayer& p, float dt);
    void Ride(SiteMatch& m);
    void Jump(SiteMatch& m);
    void Drop(SiteMatch& m);

    MannequinAnomaly* _body = nullptr;    ///< while it is worn
    float _hostUntil = 0.0f;              ///< match `Time`
    float _sealUntil = 0.0f;              ///< match `Elapsed`
    float _aloneSince = -1.0f;            ///< match `Time`; -1 in company
    bool _out = false;                    ///< the breach has happened
    PerPlayer<float> _whispered{-WhisperEvery};
};

}
