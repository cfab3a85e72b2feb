/*
 * Holds the numbers of an acid-averse brute and its two extra states, of which only Submerged
 * counts as absent. Speeds and times are functions of the match's spec, so they follow its T.
 */
#pragma once

#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/anomalies/BruteAnomaly.h"

namespace Zuvo::Games::Scp::Logic
{

/// A brute that can't be killed. Acid sends it down for a while, a shorter one each time.
class ReptileAnomaly final : public BruteAnomaly, public ReptileTraits
{
public:
    static constexpr float TakeReach = 1.7f;
    static constexpr float SightRange = 15.0f, SmellRange = 5.0f;    ///< smell needs no light
    static constexpr float EatSeconds = 6.0f, DissolveSeconds = 2.2f;
    static constexpr float RoamSpeed = 1.6f;

    static float HuntSpeed(const SiteSpec& spec) { return 2.8f + 1.8f * spec.T; }
    static float BashSeconds(const SiteSpec& spec) { return 1.6f - 0.8f * spec.T; }
    static float DownSeconds(const SiteSpec& spec, int doses)
    {
        // Each dose leaves 70% of the time before: at T 0 it is 50 s, then 35 s, then 24.5 s. No
        // dose counts like the first.
        return (50.0f - 20.0f * spec.T) * std::pow(0.7f, static_cast<float>(std::max(0, doses - 1)));
    }

    ReptileAnomaly() : BruteAnomaly(AnomalyKind::Reptile) {}
    void Tick(SiteMatch& m, float dt) override;
    void Acid(SiteMatch& m, const AcidRoom& room) override;
    bool Absent() const override { return State == Submerged; }

    // Raised by Acid before the car of events reaches Sink, which reads it for the length of the
    // absence.
    int Doses = 0;

private:
    std::optional<Vec3> Sense(SiteMatch& m) override;
    void Sink(SiteMatch& m);
};

}
