#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// Hatches into a breeder, unless players freeze it with spray and crush it.
class EggAnomaly final : public Anomaly, public EggTraits
{
public:
    static constexpr float FreezeSeconds = 1.2f;    ///< of spray, about
    static constexpr float FrozenSeconds = 10.0f;
    static constexpr float CrushReach = 1.6f;

    static float HatchSeconds(const SiteSpec& spec) { return 55.0f - 20.0f * spec.T; }

    EggAnomaly() : Anomaly(AnomalyKind::Egg) {}
    void Tick(SiteMatch& m, float dt) override;
    void Sprayed(SiteMatch& m, SitePlayer& p, float dt) override;
    bool Absent() const override { return State == Gone; }
    bool Crush(SiteMatch& m, SitePlayer& p) override;

private:
    void Hatch(SiteMatch& m);

    float _age = 0.0f;            ///< seconds, without those in which it was frozen
    float _cold = 0.0f;           ///< seconds of spray that still tell
    float _frozenUntil = 0.0f;    ///< match `Elapsed`
};

}
