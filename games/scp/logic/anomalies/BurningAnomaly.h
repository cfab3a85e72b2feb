#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// Sets fire to what it passes and grows from it. Spray shrinks it until it goes out; a catch burns it out at once. Then it
/// flares up somewhere else, in a room that stands open as long as it burns.
class BurningAnomaly final : public Anomaly, public BurningTraits
{
public:
    static constexpr float MaxSize = 3.0f, OutSize = 0.25f;
    static constexpr float ShrinkPerSecond = 0.6f;    ///< of spray

    static float Speed(const SiteSpec& spec, float size) { return 1.6f + 0.55f * size + 0.7f * spec.T; }
    static float OutSeconds(const SiteSpec& spec) { return 42.0f - 16.0f * spec.T; }

    BurningAnomaly() : Anomaly(AnomalyKind::Burning) {}
    void Tick(SiteMatch& m, float dt) override;
    void Sprayed(SiteMatch& m, SitePlayer& p, float dt) override;

    float TakeReach() const { return 0.9f + 0.35f * Size; }

    float Size = 1.0f;

private:
    void Spread(SiteMatch& m, float dt);
    void GoOut(const SiteMatch& m);
    void Flare(SiteMatch& m);

    SitePlayer* _prey = nullptr;
    float _until = 0.0f;    ///< match `Time` at which it flares up
    int _room = -1;         ///< cell where it last flared up; -1: still the first fire
    int _lastTile = -1;     ///< that it set on fire
};

}
