#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/anomalies/PerPlayer.h"

namespace Zuvo::Games::Scp::Logic
{

/// Stands still and lets potlings out: the more commotion around it, the faster, and at its worst a flood of them.
class VaseAnomaly final : public Anomaly, public VaseTraits
{
public:
    static constexpr float Height = 2.4f, Radius = 1.05f;
    static constexpr float RunReach = 14.0f, WalkReach = 4.0f, TouchReach = 2.0f;
    // Agitation a second, by what players do, and by itself.
    static constexpr float RunStir = 0.35f, WalkStir = 0.08f, NearStir = 0.04f, TouchStir = 0.15f;
    static constexpr float DarkStir = 0.025f, WarmStir = 0.003f;
    // At once, for a noise close by and for a flashlight switched on in its room.
    static constexpr float BangStir = 0.06f, LightStir = 0.1f;
    static constexpr float AfterFlood = 0.3f;
    static constexpr float BoilSeconds = 2.5f;

    static float BirthEvery(const SiteSpec& spec) { return 20.0f - 8.0f * spec.T; }    ///< seconds, while calm
    static int BreachBrood(const SiteSpec& spec) { return spec.Stage / 5 + 1; }
    static int FloodCount(const SiteSpec& spec) { return spec.Stage / 8 + 3; }
    static int Cap(const SiteSpec& spec) { return SiteSpec::ByWalk(spec.Stage / 3 + 4); }    ///< potlings at a time

    VaseAnomaly() : Anomaly(AnomalyKind::Vase) {}
    void Tick(SiteMatch& m, float dt) override;
    void Flashed(SiteMatch& m, SitePlayer& p) override;
    /// A swat at a potling.
    bool Crush(SiteMatch& m, SitePlayer& p) override;

    float Agitation = 0.0f;    ///< 0..1

private:
    /// Agitation a second from players; noises add to `_impulse`.
    float Stir(const SiteMatch& m);
    float StirBy(const SiteMatch& m, const SitePlayer& p) const;
    void Emerge(SiteMatch& m, float angle);
    /// `count` of them at once, all around.
    void Brood(SiteMatch& m, int count);
    void BoilOver(SiteMatch& m, int count);

    float _pressure = -1.0f;    ///< 1 lets the next potling out; -1 before the first ones
    float _impulse = 0.0f;      ///< agitation of single events since the last step
    float _boilUntil = 0.0f;             ///< match `Elapsed`
    PerPlayer<float> _swatAt{-10.0f};    ///< match `Elapsed`
};

}
