#pragma once

#include <array>

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/anomalies/PerPlayer.h"

namespace Zuvo::Games::Scp::Logic
{

/// Sends players photos of itself, ever closer to them, until it stands behind the most exposed one. A phone that is off
/// gets none.
class MaloAnomaly final : public Anomaly, public MaloTraits
{
public:
    static constexpr float Height = 2.2f;
    static constexpr std::array BehindTurns{180.0f, 150.0f, 210.0f, 120.0f, 240.0f, 90.0f, 270.0f};
    static constexpr std::array BehindGaps{3.2f, 1.92f, 1.12f};
    static constexpr float FollowSpeed = 6.0f;
    // Levels of `SitePlayer::Exposure`, and what adds to it.
    static constexpr float RecentFrom = 35.0f, LiveFrom = 70.0f;
    static constexpr float OftenGain = 12.0f, RecentGain = 15.0f, LiveGain = 18.0f;
    static constexpr float SightGain = 3.0f;    ///< a second, for a player who has visions and looks at it
    static constexpr float SightRange = 14.0f;
    static constexpr float RecentSeconds = 40.0f;

    static float PhotoEvery(const SiteSpec& spec) { return 15.0f - 6.0f * spec.T; }    ///< about
    static float Recovery(const SiteSpec& spec) { return 1.2f - 0.5f * spec.T; }       ///< exposure a second, with the phone off

    MaloAnomaly() : Anomaly(AnomalyKind::Malo) {}
    void Tick(SiteMatch& m, float dt) override;
    bool Absent() const override { return State == Away; }

private:
    struct Visit
    {
        int Cell = -1;
        float LeftAt = 0.0f;    ///< match `Elapsed`
    };
    struct Track
    {
        float NextPhoto = -1.0f;       ///< match `Elapsed`; -1 before the player's first step
        float Was = 0.0f;              ///< exposure after the last step
        int Cell = -1;                 ///< where the player is
        std::vector<float> Seconds;    ///< spent in each cell
        std::array<Visit, 12> Left;    ///< cells left last, the newest first
    };

    void Follow(SiteMatch& m, float dt);
    bool InSight(const SiteMatch& m, const SitePlayer& p) const;
    void Expose(SiteMatch& m, SitePlayer& p, float dt);
    void Snap(SiteMatch& m, SitePlayer& p);
    static Vec3 Behind(const SiteMatch& m, const SitePlayer& p);
    static void Where(const SiteMatch& m, const SitePlayer& p, Track& track, float dt);
    static int OftenCell(const Track& track);
    static int RecentCell(const SiteMatch& m, const Track& track);

    PerPlayer<Track> _tracks;
    SitePlayer* _target = nullptr;
};

}
