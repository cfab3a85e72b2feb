#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/site/Shadows.h"

namespace Zuvo::Games::Scp::Logic
{

/// Drifts into the shadows that players cast and leaps at whoever casts the one it lies in. Two flashlights from opposite
/// sides pin it down.
class ShroudAnomaly final : public Anomaly, public ShroudTraits
{
public:
    static constexpr float TakeReach = 0.8f;
    static constexpr float LeapSpeed = 10.0f;
    static constexpr float WrapSeconds = 3.0f;
    static constexpr float HoldAngle = 100.0f;    ///< at least, between two beams that hold it
    static constexpr float Keep = 1.4f;           ///< metres behind a player without a shadow

    static int Count(const SiteSpec& spec) { return SiteSpec::ByWalk(spec.Stage < 15 ? 1 : 2); }
    static float Speed(const SiteSpec& spec) { return 1.3f + 1.4f * spec.T; }
    /// Seconds for which a player may let it lie in their shadow.
    static float TouchGrace(const SiteSpec& spec) { return 0.45f - 0.25f * spec.T; }

    ShroudAnomaly() : Anomaly(AnomalyKind::Shroud) {}
    void Tick(SiteMatch& m, float dt) override;

private:
    bool HeldByBeams(const SiteMatch& m) const;
    /// The player in whose shadow it lies, and the one whose flashlight throws that shadow, if any.
    struct Cast
    {
        SitePlayer* Player = nullptr;
        const SitePlayer* By = nullptr;
    };
    Cast Shadowed(SiteMatch& m);
    /// Fills `_shadows`.
    void CastShadows(const SiteMatch& m, const SitePlayer& p);
    void Touch(const SiteMatch& m, float seconds);
    void Drift(SiteMatch& m, float dt);
    void Leap(SiteMatch& m, float dt);

    std::vector<CastShadow> _shadows;    ///< of the player looked at last
    std::vector<ShadowLight> _lights;    ///< flashlights of this step
    SitePlayer* _prey = nullptr;
    float _touch = 0.0f;    ///< seconds in players' shadows
    float _until = 0.0f;    ///< match `Time` that ends the wrapping
};

}
