#include "games/scp/controls/ScpReach.h"

#include <algorithm>

#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/match/ScpTapRules.h"
#include "games/scp/logic/match/SiteRules.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp
{

using Platform::Logic::Flat::DistanceXZ;
using Platform::Logic::Flat::OnGround;

namespace
{

constexpr float ChestHeight = 1.0f;
constexpr int AnyState = -1;
constexpr float RiderReach = 2.5f;    ///< Potlings climb about on whoever they cling to, and both are seen a little late.

/// The id of the nearest within reach; of two as near, the later one. Those without a place don't count.
template <typename List, typename Place>
int Nearest(const Vec3& from, const List& all, float reach, const Place& placeOf)
{
    int nearest = -1;
    for (int id = 0; const auto& each : all)
    {
        if (const std::optional<Vec3> place = placeOf(each, id); place && DistanceXZ(from, *place) <= reach)
        {
            nearest = id;
            reach = DistanceXZ(from, *place);
        }
        ++id;
    }
    return nearest;
}

}

ScpReach::ScpReach(const ScpAgent& agent, float cameraYaw)
    : _agent(agent), _session(*agent.Session()), _map(*_session.Map()), _me(agent.Status), _feet(OnGround(agent.Owner().Position())),
      _yaw(cameraYaw)
{
}

float ScpReach::DistanceTo(const Vec3& place) const
{
    return DistanceXZ(_feet, place);
}

int ScpReach::AtAcidPanel() const
{
    if (!Offers(ScpTools::Acid))
        return -1;
    return Nearest(_feet, _map.AcidRooms, Panel, [](const AcidRoom& room, int) { return std::optional(room.Panel); });
}

int ScpReach::NearCamera() const
{
    if (!Offers(ScpTools::Smash))
        return -1;
    return Nearest(_feet, _map.Cameras, Camera, [this](const SiteCamera& camera, int id)
    {
        const bool works = id < _session.Cameras.Count() && _session.Cameras[id].State != CameraState::Dead;
        return works ? std::optional(camera.Position) : std::nullopt;
    });
}

int ScpReach::NearWardrobe() const
{
    if (!Offers(ScpTools::Hide))
        return -1;
    return Nearest(_feet, _map.HideSpots, Wardrobe, [](const HideSpot& spot, int) { return std::optional(spot.Position); });
}

float ScpReach::DistanceToMirror(int id) const
{
    const SiteMirror& mirror = _map.Mirrors[static_cast<size_t>(id)];
    return DistanceTo(mirror.Center + mirror.Along * mirror.Across(_feet));
}

int ScpReach::NearMirror() const
{
    return Nearest(_feet, _map.Mirrors, Mirror, [this](const SiteMirror& mirror, int id) -> std::optional<Vec3>
    {
        if (mirror.Specimen || _session.MirrorBroken(id) || !mirror.Faces(_feet, 0.05f))
            return std::nullopt;
        const Vec3 nearest = mirror.Center + mirror.Along * mirror.Across(_feet);
        return SiteRules::InCone(_feet + Up * SiteRules::EyeHeight, _yaw, nearest, 2.7f, 60.0f) ? std::optional(nearest) : std::nullopt;
    });
}

int ScpReach::NearestAnomaly(AnomalyKind kind, int state, float reach) const
{
    return Nearest(_feet, _session.Anomalies, reach, [&](const AnomalyNet& a, int)
    { return a.Kind == kind && (state == AnyState || a.State == state) ? std::optional(a.Position()) : std::nullopt; });
}

int ScpReach::NearFrozenEgg() const
{
    return NearestAnomaly(AnomalyKind::Egg, EggTraits::Frozen, Egg);
}

bool ScpReach::NearBrood() const
{
    return _session.Game().Kind == AnomalyKind::Vase && (_me.Clung > 0 || NearestAnomaly(AnomalyKind::Potling, AnyState, Brood) >= 0);
}

bool ScpReach::AtMask() const
{
    return Offers(ScpTools::Case) && _me.CarriesCase() && NearestAnomaly(AnomalyKind::Mask, MaskTraits::Lying, Mask) >= 0;
}

bool ScpReach::CanAnswer() const
{
    return Offers(ScpTools::Answer) && NearestAnomaly(AnomalyKind::Yarn, YarnTraits::Asking, Yarn) >= 0;
}

bool ScpReach::CanSmash() const
{
    return NearCamera() >= 0 || NearFrozenEgg() >= 0 || NearBrood() || NearMirror() >= 0;
}

bool ScpReach::CanPlaceLed() const
{
    if (!_map.Stairwell() || _me.Leds == 0)
        return false;
    const int landing = _map.Stairs->LandingAt(_map, _feet);
    return landing >= 1 && std::ranges::find(_session.Leds, landing) == _session.Leds.end();
}

bool ScpReach::CanChalk() const
{
    const int tile = _map.TileIndexAt(_feet);
    if (!Offers(ScpTools::Chalk) || _me.Chalk == 0 || tile < 0 || _map.Tiles[static_cast<size_t>(tile)] != Tile::Floor)
        return false;
    const auto isClose = [&](uint32_t mark)
    { return DistanceXZ(_map.CenterOf(ChalkNet::Tile(mark)), _map.CenterOf(tile)) < SiteRules::ChalkSpacing; };
    return std::ranges::none_of(_session.Chalk, isClose);
}

// Potlings

const ScpAgent* ScpReach::RiddenBy(const AnomalyNet& potling) const
{
    const ScpAgent* rider = nullptr;
    if (potling.State == PotlingTraits::Clinging)
        for (float reach = RiderReach; const ScpAgent* player : _session.Players())
            if (const float away = DistanceXZ(player->Owner().Position(), potling.Position());
                player->Status->Clung > 0 && !player->Status->Down() && away < reach)
            {
                rider = player;
                reach = away;
            }
    return rider;
}

int ScpReach::SwatTarget() const
{
    const auto open = [this](int door) { return _session.DoorOpen(door); };
    int best = -1, bestRank = -1;
    float nearest = 0.0f;
    for (int i = 0; i < _session.Anomalies.Count(); ++i)
    {
        const AnomalyNet& potling = _session.Anomalies[i];
        if (potling.Kind != AnomalyKind::Potling)
            continue;
        const Vec3 at = potling.Position();
        const float away = DistanceTo(at);
        const bool mine = RiddenBy(potling) == &_agent;
        const bool clear = mine || _map.ClearLine(_feet + Up * ChestHeight, at + Up * 0.5f, open);
        const bool inFront = SiteRules::InCone(_feet + Up * SiteRules::EyeHeight, _yaw, at, PotlingTraits::SwatReach, PotlingTraits::SwatHalfAngle);
        const int rank = ScpTapRules::SwatRank(mine, potling.State == PotlingTraits::Clinging, away, clear, inFront);
        if (!ScpTapRules::SwatBetter(rank, away, bestRank, nearest))
            continue;
        best = i;
        bestRank = rank;
        nearest = away;
    }
    return best;
}

bool ScpReach::SameBrood(int target, int other) const
{
    if (target < 0 || target == other)
        return target == other;
    const ScpAgent* rider = RiddenBy(_session.Anomalies[target]);
    return rider && rider == RiddenBy(_session.Anomalies[other]);
}

}
