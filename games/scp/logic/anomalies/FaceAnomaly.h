#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// The face in the stairwell. It waits on the landing below, or comes down behind somebody who then must not stop. Light on
/// a landing keeps it away.
class FaceAnomaly final : public Anomaly, public FaceTraits
{
public:
    static constexpr float Height = 1.5f;    ///< at which it floats
    static constexpr float LungeRange = 3.2f, LungeSpeed = 9.0f, LungeSeconds = 0.8f;
    static constexpr float TakeReach = 0.8f;
    static constexpr float FadeUnlit = 3.0f;     ///< it leaves when nobody minds it for this long,
    static constexpr float WatchMax = 14.0f;     ///< or after this
    static constexpr float CloseRange = 4.5f;    ///< company
    static constexpr float StillLimit = 1.2f;    ///< a chased player who stands this long is lunged at
    static constexpr float ChaseGap = 0.6f;      ///< flights behind that player
    static constexpr float ChaseRate = 1.6f;     ///< flights a second

    static float AppearEvery(const SiteSpec& spec) { return 30.0f - 12.0f * spec.T; }    ///< about
    static float ChaseShare(const SiteSpec& spec) { return spec.Stage < 3 ? 0.0f : 0.2f + 0.4f * spec.T; }
    /// A single player, whom nobody relieves, must gain more by climbing than a chase takes.
    static float ChaseSeconds(const SiteSpec& spec, bool solo) { return (14.0f + 10.0f * spec.T) * (solo ? 0.5f : 1.0f); }

    FaceAnomaly() : Anomaly(AnomalyKind::Face) {}
    void Tick(SiteMatch& m, float dt) override;
    bool Absent() const override { return State == Away; }

private:
    void Appear(SiteMatch& m);
    bool AppearBehind(SiteMatch& m);
    void AppearBelow(SiteMatch& m);
    void Begin(uint8_t state, SitePlayer& target);
    void Watch(SiteMatch& m, float dt);
    void Chase(SiteMatch& m, float dt);
    void Lunge(SiteMatch& m, float dt);
    void StartLunge(SiteMatch& m, SitePlayer& p);
    void Leave(SiteMatch& m);
    /// Above a point of the floor, looking at another.
    void Place(const Vec3& floor, const Vec3& lookAt);

    static float DepthOf(const SiteMatch& m, const SitePlayer& p) { return m.Map.Stairs->Depth(m.Map, p.Position); }
    static bool Lit(const SiteMatch& m, const Vec3& at) { return m.LandingLit(m.Map.Stairs->LandingAt(m.Map, at)); }

    SitePlayer* _target = nullptr;
    float _next = -1.0f;        ///< match `Elapsed` of its next coming; -1 before its first step
    float _since = 0.0f;        ///< seconds in this state
    float _unlit = 0.0f;        ///< seconds without light or company
    float _stillFor = 0.0f;     ///< seconds in which the chased player got no deeper
    float _lastDepth = 0.0f;    ///< that the chased player has reached
    float _depth = 0.0f;        ///< its own while it chases, in flights
};

}
