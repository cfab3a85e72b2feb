#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// A dark dot in a mirror that wants to be looked at. It slides and jumps to where players look, and whoever looks too long
/// has it in the eye, spreads more of them and goes blind. It flees from screams and dies with its mirror.
class ReflectionAnomaly final : public Anomaly, public ReflectionTraits
{
public:
    static constexpr float CornerRange = 2.5f;    ///< jumps this short need no line of sight
    static constexpr float GazeHalfAngle = 22.0f;
    static constexpr float GlanceFade = 70.0f;    ///< a second, while a player looks elsewhere
    static constexpr float SpreadReach = 3.0f;
    static constexpr float ScreamReach = 10.0f;    ///< half of it through walls
    static constexpr float ThreatReach = 2.5f;     ///< of a player who comes to smash its mirror

    static float CreepSpeed(const SiteSpec& spec) { return 0.5f + 0.7f * spec.T; }
    static float JumpRange(const SiteSpec& spec) { return 5.0f + 4.0f * spec.T; }
    static float JumpEvery(const SiteSpec& spec) { return 6.0f - 3.5f * spec.T; }
    static float SeekRange(const SiteSpec& spec) { return 10.0f + 6.0f * spec.T; }
    static float FleeSeconds(const SiteSpec& spec) { return 6.0f - 2.5f * spec.T; }
    static float WanderEvery(const SiteSpec& spec) { return 10.0f - 4.0f * spec.T; }
    static float GlanceSeconds(const SiteSpec& spec) { return 1.6f - 0.7f * spec.T; }    ///< until it is in the eye,
    static float DotsSeconds(const SiteSpec& spec) { return 80.0f - 40.0f * spec.T; }    ///< and from then until blindness
    static float SpreadEvery(const SiteSpec& spec) { return 15.0f - 8.0f * spec.T; }
    static int DotCap(const SiteSpec& spec) { return SiteSpec::ByWalk(spec.Stage / 5 + 3); }
    static int StartDots(const SiteSpec& spec) { return SiteSpec::ByWalk((spec.Stage + 2) / 5) + 1; }

    /// One of them, the keeper, minds players' eyes for all, even when it is gone itself.
    ReflectionAnomaly(const SiteMirror& mirror, float offset, bool keeper);
    /// At the place where dots rest.
    explicit ReflectionAnomaly(const SiteMirror& mirror, bool keeper = false) : ReflectionAnomaly(mirror, RestAt(mirror), keeper)
    {
    }

    void Tick(SiteMatch& m, float dt) override;
    void Screamed(SiteMatch& m, SitePlayer& p) override;
    bool Absent() const override { return State == Gone; }
    bool MirrorShattered(SiteMatch& m, SitePlayer* by, int mirror) override;

    static int Count(const SiteMatch& m);

private:
    // Offsets along a mirror are metres from its middle.
    static float RestAt(const SiteMirror& mirror) { return std::max(0.0f, mirror.HalfWidth - 0.12f); }
    /// Where the player's gaze meets the mirror.
    static std::optional<float> GazeOn(const SiteMirror& mirror, const SitePlayer& p, float reach);
    /// Whether another dot is in the mirror.
    bool Taken(const SiteMatch& m, int mirror) const;
    bool CanReach(const SiteMatch& m, const SiteMirror& to, const Vec3& landing) const;

    bool FleesThreat(SiteMatch& m);
    const SiteMirror* FarthestFrom(const SiteMatch& m, const Vec3& from) const;
    bool JumpsIntoSight(SiteMatch& m);
    bool JumpsToward(SiteMatch& m, const SitePlayer& p);
    const SitePlayer* Seek(const SiteMatch& m) const;
    void Pursue(SiteMatch& m, const SitePlayer& p, float dt);
    void Rest(SiteMatch& m, float dt);
    void Wander(SiteMatch& m);
    void JumpTo(SiteMatch& m, const SiteMirror& to, float offset);
    void Creep(const SiteMirror& mirror, float offset, float meters);
    void Put(const SiteMirror& mirror, float offset);

    // The keeper's part.
    void Eyes(SiteMatch& m, float dt);
    void DotsGrow(SiteMatch& m, SitePlayer& p, float dt);
    static ReflectionAnomaly* Gazed(const SiteMatch& m, const SitePlayer& p);
    static void Infect(SiteMatch& m, SitePlayer& p, ReflectionAnomaly& dot);
    void Spread(SiteMatch& m, SitePlayer& p);

    float _offset = 0.0f;
    bool _keeper;
    // Moments of the match's `Elapsed`.
    float _jumpReadyAt = 0.0f, _fleeUntil = -1.0f;
    float _wanderAt = 0.0f;    ///< 0 before its first step
};

}
