#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/anomalies/PerPlayer.h"

namespace Zuvo::Games::Scp::Logic
{

/// Harmless until a player sees its face. Then it wails for some seconds and runs that player down, through every door.
class ShyGuyAnomaly final : public Anomaly, public ShyGuyTraits
{
public:
    static constexpr float FaceHalfAngle = 65.0f;    ///< its face is seen from within that of where it looks
    static constexpr float GlimpseSeconds = 0.3f;
    static constexpr float TakeReach = 1.4f;
    static constexpr float WanderSpeed = 1.1f;

    static float DistressSeconds(const SiteSpec& spec) { return 6.0f - 2.5f * spec.T; }
    static float ChargeSpeed(const SiteSpec& spec) { return 7.5f + 4.5f * spec.T; }

    ShyGuyAnomaly() : Anomaly(AnomalyKind::ShyGuy) {}
    void Tick(SiteMatch& m, float dt) override;

    std::vector<SitePlayer*> Targets;    ///< who saw its face, in that order

private:
    /// Whether somebody has just seen its face for long enough.
    bool Watch(SiteMatch& m, float dt);
    void Idle(SiteMatch& m, float dt);
    static Vec3 PickRoom(SiteMatch& m);
    float WallYaw(const SiteMap& map) const;
    void Charge(SiteMatch& m, float dt);
    void Calm(SiteMatch& m);

    PerPlayer<float> _glimpse;    ///< seconds without a break
    float _until = 0.0f;          ///< match `Time` that ends a `State` with a length
    std::optional<Vec3> _wander;
    int _bashing = -1;    ///< door
    float _bashUntil = 0.0f;
    float _screamAt = -10.0f;
};

}
