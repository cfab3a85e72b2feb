#pragma once

#include <optional>
#include <ranges>

#include "games/scp/controls/ScpReach.h"
#include "games/scp/hud/ScpMemory.h"
#include "games/scp/hud/ScpWords.h"
#include "games/scp/logic/match/SiteRules.h"
#include "games/scp/logic/site/Shadows.h"
#include "games/scp/session/ScpAgent.h"
#include "games/scp/session/ScpRunner.h"

namespace Zuvo::Games::Scp
{

/// What the HUD speaks about: the session and the player at this device, as they are now, and what can be said of the two.
/// Distances are metres, over ground where they say so. Without a body the player is nowhere near anything.
class ScpMoment
{
public:
    static constexpr float Nowhere = 1e9f;        ///< Farther than anything.
    static constexpr float BlinkRange = 14.0f;    ///< Nobody should blink who has the statue that near.

    /// `view`: the heading that the player looks along. The site must stand.
    ScpMoment(const ScpWords& say, const ScpRunner& session, const ScpAgent* me, const ScpMemory& memory, float view);

    const ScpWords& Say;
    const ScpRunner& Session;
    const ScpAgent* const Me;
    const ScpMemory& Memory;
    const float View;
    const double Now;              ///< Seconds of real time, as in `Memory`.
    const SiteMap& Map;
    const SiteSpec& Spec;
    const AnomalyKind Kind;        ///< What the game is about.
    const SiteStateNet State;
    const SiteClockReading Lights;
    const float Elapsed;
    const ScpPlayerNet Body;
    const Vec3 Feet, Floor;        ///< The second at height 0, where everything in a map but stairs lies.
    const std::optional<ScpReach> Reach;

    bool Offers(ScpTools tool) const { return Session.Game().Offers(tool); }
    bool IsRunning() const { return State.Running(); }
    bool IsSprinting() const;
    bool HasTiredEyes() const;
    bool IsNightOut() const { return Lights.Blackout && !State.Charging(); }
    bool IsDoorOpen(int door) const { return Session.DoorOpen(door); }

    // Time
    /// Whole seconds until then, for texts; 0 when it is over.
    int SecondsTo(double moment) const;
    int ChargeLeft() const;

    // Places
    Vec3 Eyes() const { return Feet + Up * Logic::SiteRules::EyeHeight; }
    float DistanceTo(const Vec3& place) const { return Me ? glm::distance(Feet, place) : Nowhere; }
    float GroundTo(const Vec3& place) const;
    /// "↗", as the player looks.
    std::string_view ArrowTo(const Vec3& place) const;
    /// Through the doors; straight where the HUD knows no way.
    Platform::WayFinder::Onward WayTo(const Vec3& place) const;
    /// That way in a few words, for the end of a line; nothing without a place.
    std::string Towards(const std::optional<Vec3>& place) const;
    float Depth() const { return DepthOf(Feet); }
    /// Flights of stairs from the top.
    float DepthOf(const Vec3& place) const { return Map.Stairwell() ? Map.Stairs->Depth(Map, place) : 0.0f; }
    bool OnRoad() const { return Map.OnRoad(Floor, RoadEdge); }
    bool IsDark() const { return Lights.Blackout || InDarkCell(); }
    bool SeesAhead() const { return !IsDark() || Body.Light(); }
    /// The cell that the yarn has darkened; −1 for none.
    int DarkenedCell() const;
    /// The nearest of the places that `placeOf` finds, if it finds any.
    template <typename Things, typename PlaceOf>
    std::optional<Vec3> Nearest(const Things& things, const PlaceOf& placeOf) const
    {
        std::optional<Vec3> nearest;
        for (const auto& thing : things)
            if (const std::optional<Vec3> place = placeOf(thing); place && (!nearest || GroundTo(*place) < GroundTo(*nearest)))
                nearest = place;
        return nearest;
    }
    /// The nearest on foot that somebody has spotted. In a straight line, one behind a wall could become the nearest halfway there.
    std::optional<Vec3> Known(ItemKind kind) const { return ItemOnFoot(kind, true); }
    /// Spotted or not.
    std::optional<Vec3> Any(ItemKind kind) const { return ItemOnFoot(kind, false); }
    /// Lies where the player lost it.
    std::optional<Vec3> LostFuse() const;
    /// The others carry as many fuses as are still needed.
    bool FriendsHaveTheRest() const;
    std::optional<AcidNet> AcidOf(int room) const;

    // Anomalies, as they look
    auto All(AnomalyKind kind) const
    {
        return Session.Anomalies | std::views::filter([kind](const AnomalyNet& a) { return a.Kind == kind; });
    }
    int Count(AnomalyKind kind) const;
    /// Of any kind.
    bool NearAnomaly(float within) const;
    bool HasNear(AnomalyKind kind, int state, float within) const;
    /// What there is to tell of one that is `away` metres from the player.
    using Tell = std::string (*)(const ScpMoment& m, const AnomalyNet& a, float away);
    /// The first text that `tell` has for any of that kind.
    std::string FirstOf(AnomalyKind kind, Tell tell) const;
    /// Where to run: away from all of that kind, and past none of them. In the dark nobody sees the gaps between the shelves.
    Vec3 AwayFrom(AnomalyKind kind) const;
    static Vec3 ChestOf(const AnomalyNet& a);
    /// No wall or door hides its chest from the player.
    bool IsInTheOpen(const AnomalyNet& a) const;
    bool FacesMe(const AnomalyNet& by, float halfAngle) const;
    float VaseStir() const;                      ///< The vase's, 0..1.
    bool VolgaSilent() const;

    // Others
    bool IsOther(const ScpAgent* player) const { return player != Me && player->Player(); }
    std::optional<Vec3> NearestMate() const;
    bool AloneOnRoad() const;
    /// The player's own light throws that one's shadow.
    std::optional<CastShadow> ShadowByMe(const ScpAgent& of) const;

    // The screen
    static bool OnScreen(const Vec3& point) { return IsWithin(point, 0, 1, 0, 1); }
    static bool MiddleOfView(const Vec3& point) { return IsWithin(point, 0.36f, 0.64f, 0.2f, 0.85f); }

private:
    static constexpr float RoadEdge = 0.8f;

    bool InDarkCell() const;
    std::optional<Vec3> ItemOnFoot(ItemKind kind, bool spotted) const;
    static bool IsWithin(const Vec3& point, float left, float right, float bottom, float top);
};

}
