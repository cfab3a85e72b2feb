#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// Follows those who heard the bell. It stands behind them, out of sight, vanishes when a haunted player sees it, and closes
/// in on whoever is alone.
class HauntAnomaly final : public Anomaly, public HauntTraits
{
public:
    static constexpr float RingReach = 1.8f, HearReach = 16.0f;    ///< from the bell
    static constexpr float Company = 7.0f;                         ///< with nobody this near a player is alone
    static constexpr float TakeReach = 1.25f;
    // Levels of `SitePlayer::Haunt`.
    static constexpr float ComesAt = 30.0f, BellHaunt = 20.0f;
    static constexpr float Fade = 4.0f;    ///< a second, in company

    static int Count(const SiteSpec& spec) { return std::min(3, spec.Stage / 12 + 1); }
    static float Growth(const SiteSpec& spec) { return 2.2f + 2.2f * spec.T; }    ///< a second, alone
    static float Speed(const SiteSpec& spec) { return 1.5f + 1.5f * spec.T; }

    /// One of them, the keeper, rings the bell and haunts players for all.
    HauntAnomaly(const Vec3& bell, bool keeper) : Anomaly(AnomalyKind::Haunt), _keeper(keeper), _bell(bell) {}
    void Tick(SiteMatch& m, float dt) override;
    bool OpensDoors() const override { return true; }
    bool Absent() const override { return State == Away; }

private:
    void Bells(SiteMatch& m);
    void Ring(SiteMatch& m, float reach);
    static void Haunting(SiteMatch& m, float dt);
    static bool Alone(const SiteMatch& m, const SitePlayer& p);
    static bool SeenByHaunted(const SiteMatch& m, const Vec3& feet);

    SitePlayer* Pick(SiteMatch& m) const;
    bool Appear(SiteMatch& m);
    void Hunt(SiteMatch& m, float dt);
    void Leave(const SiteMatch& m, float seconds);

    bool _keeper;
    Vec3 _bell;
    float _ringAt = -100.0f;    ///< match `Time`
    bool _wasBlackout = false;
    SitePlayer* _prey = nullptr;
    float _until = 0.0f;    ///< match `Time` from which it may appear
};

}
