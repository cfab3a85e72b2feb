#pragma once

#include <array>

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// Pours freezing fog that creeps from cell to cell, and forms chills where it stays thick. Players warm up in the room
/// where they start, in clear air and at flares.
class JarAnomaly final : public Anomaly, public JarTraits
{
public:
    // Densities of fog, 0..1: enough to spread, enough for chills.
    static constexpr float Seed = 0.3f, Thick = 0.75f;
    static constexpr float PourRate = 0.12f;    ///< a second
    static constexpr float UnderDoor = 0.4f;    ///< share of the flow that passes a shut door
    // Warmth a second.
    static constexpr float ClearWarm = 8.0f, BlockWarm = 20.0f, FlareWarmth = 15.0f;
    static constexpr float FormAway = 10.0f;      ///< from players
    static constexpr float FormChance = 0.12f;    ///< a second

    static float SpreadRate(const SiteSpec& spec)    ///< a second; the way is longer by the map's scale
    {
        return static_cast<float>((0.05f + 0.04f * spec.T) * 2.0 / Platform::Logic::MapScale::Linear);
    }
    /// The most that a cell passes on of its own density, so that fog thins on its way.
    static float Carry(const SiteSpec& spec) { return std::sqrt(0.84f + 0.06f * spec.T); }
    static float FormAfter(const SiteSpec& spec) { return 30.0f - 15.0f * spec.T; }
    static float FormPause(const SiteSpec& spec) { return 18.0f - 8.0f * spec.T; }
    static int CloudCap(const SiteSpec& spec) { return SiteSpec::ByWalk((spec.Stage - 1) / 10 + 1); }

    JarAnomaly() : Anomaly(AnomalyKind::Jar) {}
    void Tick(SiteMatch& m, float dt) override;

private:
    /// The way from a cell to the one on one side of it.
    struct Way
    {
        int To = -1;      ///< cell; -1: none, or one that fog never enters
        int Door = -1;    ///< in between
    };

    void Wire(const SiteMap& map);
    void Spread(SiteMatch& m, float dt);
    void Chill(SiteMatch& m, float dt);
    void Form(SiteMatch& m, float dt);
    int PickCell(const SiteMatch& m) const;

    std::vector<std::array<Way, 4>> _ways;    ///< by cell
    std::vector<float> _before;               ///< fog before this step
    std::vector<float> _thickSince;           ///< match `Elapsed`; -1 while it isn't thick
    float _nextForm = 0.0f;                   ///< match `Elapsed`
};

}
