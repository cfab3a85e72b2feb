#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "games/scp/logic/match/SiteMatch.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp::Logic
{

using Platform::Logic::Flat::DistanceXZ;
using Platform::Logic::Flat::LengthXZ;

/// Whatever hunts, lures or helps in a site. A match steps every one of its list by `Tick` and tells it by the other hooks
/// what players do; an anomaly acts on the match only through the match's operations. It is never removed: one that has
/// left play is `Absent`.
class Anomaly
{
public:
    explicit Anomaly(AnomalyKind kind) : Kind(kind) {}
    virtual ~Anomaly() = default;
    Anomaly(const Anomaly&) = delete;
    Anomaly& operator=(const Anomaly&) = delete;

    int Id = 0;    ///< from 1, given by the match; a disguise carries its host's
    const AnomalyKind Kind;
    Vec3 Position{};     ///< of the feet
    float Yaw = 0.0f;    ///< may leave 0..360

    // What clients see, besides the two above and `Shown`. Every class gives them their meaning.
    uint8_t State = 0;
    uint8_t Param = 0;       ///< one gauge
    uint16_t Ref = NoRef;    ///< a door, cell or mirror

    Anomaly* Host = nullptr;    ///< who wears this one as a disguise

    virtual void Tick(SiteMatch& m, float dt) = 0;
    /// A player has switched the flashlight on.
    virtual void Flashed(SiteMatch&, SitePlayer&) {}
    /// Doors open for it as they do for players.
    virtual bool OpensDoors() const { return false; }
    // What players and rooms do. Every anomaly is told, whether it is hit or not
    /// In every step in which a player sprays.
    virtual void Sprayed(SiteMatch&, SitePlayer&, float /*dt*/) {}
    virtual void Screamed(SiteMatch&, SitePlayer&) {}
    virtual void Acid(SiteMatch&, const AcidRoom&) {}
    virtual void Flared(SiteMatch&, const BurningFlare&, SitePlayer&) {}
    /// A disguise has caught a player, who isn't taken: the host decides.
    virtual void Intercept(SiteMatch&, SitePlayer&, Anomaly& /*shape*/) {}
    virtual AnomalyKind Shown() const { return Kind; }
    virtual bool Absent() const { return false; }
    virtual bool HoldsDoor(int /*door*/) const { return false; }
    virtual void Smashed(SiteMatch&, SitePlayer&, int /*camera*/) {}
    // The first one to say yes to these ends the asking.
    virtual bool SawHiding(SiteMatch&, SitePlayer&) { return false; }
    virtual bool Seal(SiteMatch&, SitePlayer&) { return false; }
    virtual bool Crush(SiteMatch&, SitePlayer&) { return false; }
    virtual bool Answer(SiteMatch&, SitePlayer&) { return false; }
    /// Whether it lived in the mirror. Nobody may have broken it.
    virtual bool MirrorShattered(SiteMatch&, SitePlayer* /*by*/, int /*mirror*/) { return false; }

    /// The anomalies that a stage starts with, in their places.
    static std::vector<std::unique_ptr<Anomaly>> For(const SiteSpec& spec, const SiteMap& map, Platform::Logic::SimRandom& rng);
    /// A disguise of that kind; null when nobody can wear it.
    static std::unique_ptr<Anomaly> Shape(AnomalyKind kind);

protected:
    using Event = SiteEventKind;

    static constexpr float Around = 360.0f;       ///< for `Face`: at once
    static constexpr float WalkSlack = 0.002f;    ///< `Walk` may stop this much early

    /// Moves up to `meters` along a way to the goal, and stops short of its end. Returns the metres moved, or -1 when no way
    /// leads there. Plans anew only now and then, so a goal may drift.
    float Walk(SiteMatch& m, const Vec3& goal, float meters, DoorTest doorOpen, float stopShort = 0.0f);
    /// Walks on to a goal without haste, and drops it once it is that close or no way leads there.
    void Stroll(SiteMatch& m, std::optional<Vec3>& goal, float meters, DoorTest doorOpen, float arrived);
    /// After a jump, so that the next `Walk` follows no stale way.
    void ForgetRoute() { _route.clear(); }
    /// Where `Walk` turns next on its way to a goal; the goal itself before it has planned one.
    const Vec3& NextPoint(const Vec3& goal) const { return _step < _route.size() ? _route[_step] : goal; }
    /// Turns towards a point, by `degrees` at most.
    void Face(const Vec3& at, float degrees);
    /// Turns to the player and takes them.
    void Seize(SiteMatch& m, SitePlayer& p);

    /// The middle of a random cell; nothing when players start or leave there.
    static std::optional<Vec3> SomeRoom(SiteMatch& m);

    /// A point `height` metres above its feet.
    Vec3 Above(float height) const { return Position + Vec3(0.0f, height, 0.0f); }

    // Events in its name, where it stands or at a point.
    void Tell(SiteMatch& m, Event kind, int value = 0) const { TellAt(m, Position, kind, value); }
    void Tell(SiteMatch& m, Event kind, const SitePlayer& p, int value = 0) const { TellAt(m, Position, kind, p, value); }
    void TellAt(SiteMatch& m, const Vec3& at, Event kind, int value = 0) const;
    void TellAt(SiteMatch& m, const Vec3& at, Event kind, const SitePlayer& p, int value = 0) const;

private:
    std::vector<Vec3> _route;    ///< empty: none
    size_t _step = 0;            ///< the point that it approaches
    float _routeLeft = 0.0f;     ///< metres
    Vec3 _routeGoal{};
    float _routeAt = -100.0f;    ///< match `Time`
    uint64_t _routeDoors = 0;    ///< which doors let it through then
};

}
