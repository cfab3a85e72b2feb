#pragma once

#include <optional>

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
    Platform::WayFinder::Way WayTo(const Vec3& place) const;
    /// That way in a few words, for the end of a line; nothing without a place.
    std::string Towards(const std::optional<Vec3>& place) const;
    float Depth() const { return DepthOf(Feet); }
    /// Flights of stairs from the top.
    float DepthOf(const Vec3& place) const { return Map.Stairwell() ? Map.Stairs->Depth(Map, place) : 0.0f; }
    bool OnRoad() const { return Map.OnRoad(Floor, RoadEdge); }
    bool InDarkCell() const;
    /// The cell that the yarn has darkened; −1 for none.
    int DarkenedCell() const;
    bool InCorrosion() const;
    bool IsWarm() const;                     ///< A flare burns beside the player.
    bool ChalkNear(float within) const;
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
    /// The lever of the nearest room that can be flooded now.
    std::optional<Vec3> NearestAcid() const;
    /// Lies where the player lost it.
    std::optional<Vec3> LostFuse() const;
    /// The others carry as many fuses as are still needed.
    bool FriendsHaveTheRest() const;
    std::optional<AcidNet> AcidOf(int room) const;

    // Anomalies, as they look
    int Count(AnomalyKind kind) const;
    bool NearAnomaly(float within) const;
    bool FacesMe(const AnomalyNet& by, float halfAngle) const;
    float VaseStir() const;                      ///< The vase's, 0..1.
    int YarnNotes() const;                       ///< That the yarn has played.
    bool BirthdayTune() const;
    bool VolgaSilent() const;
    bool MaloInView() const;
    /// The middle of the one that the doorman holds before the player.
    std::optional<Vec3> HeldDoorAhead() const;
    bool WatchedByCamera() const;

    // Others
    bool IsOther(const ScpAgent* player) const { return player != Me && player->Player(); }
    bool AloneHere() const;
    bool AloneOnRoad() const;
    std::vector<ShadowLight> LitFlashlights() const;
    /// The player's own light throws that one's shadow.
    std::optional<CastShadow> ShadowByMe(const ScpAgent& of) const;

    // The screen
    static bool OnScreen(const Vec3& point) { return IsWithin(point, 0, 1, 0, 1); }
    static bool MiddleOfView(const Vec3& point) { return IsWithin(point, 0.36f, 0.64f, 0.2f, 0.85f); }

private:
    static constexpr float Nowhere = 1e9f, RoadEdge = 0.8f;

    std::optional<Vec3> ItemOnFoot(ItemKind kind, bool spotted) const;
    static bool IsWithin(const Vec3& point, float left, float right, float bottom, float top);
    const AnomalyNet* PlayingYarn() const;
};

}
