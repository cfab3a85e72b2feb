#pragma once

#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/anomalies/BruteAnomaly.h"

namespace Zuvo::Games::Scp::Logic
{

/// A brute that multiplies: it lays eggs while there is room for more of its kind, and knows who comes near one. Spray
/// slows it.
class BreederAnomaly final : public BruteAnomaly, public BreederTraits
{
public:
    static constexpr uint8_t Adult = 255, Young = 140;    ///< `Param`

    static constexpr float TakeReach = 1.3f;
    static constexpr float SightRange = 11.0f, DarkSight = 5.0f;
    static constexpr float EatSeconds = 4.0f, LayingSeconds = 2.5f;
    static constexpr float GrowSeconds = 60.0f;
    static constexpr float NestReach = 6.0f;      ///< players this close to an egg are noticed,
    static constexpr float GuardReach = 25.0f;    ///< by a breeder this close to it
    static constexpr float RoamSpeed = 1.8f;
    static constexpr float SlowSeconds = 1.5f, SlowFactor = 0.45f;    ///< after spray

    static float Speed(const SiteSpec& spec) { return 3.6f + 2.6f * spec.T; }
    static float BashSeconds(const SiteSpec& spec) { return 2.2f - spec.T; }
    static float EggEvery(const SiteSpec& spec) { return 60.0f - 25.0f * spec.T; }
    static int StartCount(const SiteSpec& spec) { return spec.Stage / 10 + 1; }
    static int StartEggs(const SiteSpec& spec) { return SiteSpec::ByWalk(spec.Stage / 8 + 1); }
    /// Breeders and eggs up to which more eggs are laid.
    static int Cap(const SiteSpec& spec) { return SiteSpec::ByWalk(spec.Stage / 4 + 2); }

    BreederAnomaly() : BruteAnomaly(AnomalyKind::Breeder) { Param = Adult; }
    /// One that has just hatched, at that moment of the match's `Time`.
    static std::unique_ptr<BreederAnomaly> Hatchling(const Vec3& at, float now);

    void Tick(SiteMatch& m, float dt) override;
    void Sprayed(SiteMatch& m, SitePlayer& p, float dt) override;

private:
    std::optional<Vec3> Sense(SiteMatch& m) override;
    SitePlayer* AtNest(SiteMatch& m) const;
    bool Pauses(SiteMatch& m) override;
    void Lay(SiteMatch& m);

    // Moments of the match's `Time`.
    float _bornAt = 0.0f;
    float _nextEgg = -1.0f;    ///< -1 before its first step
    float _slowUntil = 0.0f;
};

}
