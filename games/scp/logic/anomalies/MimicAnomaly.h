#pragma once

#include <array>

#include "games/scp/logic/anomalies/Anomaly.h"

namespace Zuvo::Games::Scp::Logic
{

/// Wears the shape of other anomalies and behaves like them, but only to frighten: instead of taking a player it jumps out
/// and waits. A scream in time pleases it.
class MimicAnomaly final : public Anomaly
{
public:
    // `State` and `Param` are those of the shape.
    static constexpr std::array Shapes{AnomalyKind::Sculpture, AnomalyKind::ShyGuy, AnomalyKind::Voices, AnomalyKind::Doctor,
                                       AnomalyKind::Shadow};

    static float ShapeSeconds(const SiteSpec& spec) { return 40.0f - 15.0f * spec.T; }    ///< about, for each shape
    static float ReactSeconds(const SiteSpec& spec) { return 2.4f - spec.T; }             ///< to scream in
    static float AwaySeconds(const SiteSpec& spec) { return 18.0f - 6.0f * spec.T; }      ///< once it is pleased

    MimicAnomaly() : Anomaly(AnomalyKind::Mimic) {}
    void Tick(SiteMatch& m, float dt) override;
    void Flashed(SiteMatch& m, SitePlayer& p) override;
    bool OpensDoors() const override { return _shape != nullptr && _shape->OpensDoors(); }
    void Screamed(SiteMatch& m, SitePlayer& p) override;
    void Intercept(SiteMatch& m, SitePlayer& p, Anomaly& shape) override;
    AnomalyKind Shown() const override { return _shape != nullptr ? _shape->Kind : Shapes.front(); }
    bool Absent() const override { return _away; }

private:
    void Become(SiteMatch& m, AnomalyKind kind);
    /// Something else than now, and tells players.
    void Change(SiteMatch& m);
    void Jump(SiteMatch& m);
    void Return(SiteMatch& m);

    std::unique_ptr<Anomaly> _shape;
    float _nextChange = 0.0f;                        ///< match `Time`
    float _scaredUntil = 0.0f, _awayUntil = 0.0f;    ///< match `Time`
    SitePlayer* _scared = nullptr;    ///< whose scream it waits for
    bool _away = false;
};

}
