#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// Blind: the pack runs to whatever it hears and takes whoever it finds there. Now and then it speaks in a player's voice.
class VoicesAnomaly final : public Anomaly, public VoicesTraits
{
public:
    static constexpr float TakeReach = 1.35f;
    static constexpr float RoamSpeed = 1.5f;

    static int PackSize(const SiteSpec& spec) { return SiteSpec::ByWalk(std::min(4, spec.Stage / 12 + 2)); }
    static float HuntSpeed(const SiteSpec& spec) { return 4.4f + 1.4f * spec.T; }

    VoicesAnomaly() : Anomaly(AnomalyKind::Voices) {}
    void Tick(SiteMatch& m, float dt) override;
    bool OpensDoors() const override { return true; }

private:
    void Search(const SiteMatch& m, float seconds);
    void Roam(SiteMatch& m, float dt);
    void Voice(SiteMatch& m);

    std::optional<Vec3> _goal;    ///< a noise, or somewhere to roam to
    float _until = 0.0f;          ///< match `Time` that ends a search
    float _nextVoice = -1.0f;     ///< match `Time`; -1 before its first step
};

}
