#include "games/scp/logic/anomalies/Senses.h"

#include <algorithm>

namespace Zuvo::Games::Scp::Logic
{

using Platform::Logic::Flat::DistanceXZ;

SitePlayer* FirstInReach(SiteMatch& m, const Vec3& from, float reach)
{
    const auto first = std::ranges::find_if(
        m.Players, [&](const SitePlayer& p) { return m.CanTake(p) && DistanceXZ(p.Position, from) <= reach; });
    return first == m.Players.end() ? nullptr : &*first;
}

bool MadeOut(const SiteMatch& m, const SitePlayer& p, float away, float darkSight)
{
    return away <= darkSight || p.LightOn() || m.LightAt(p.Eye()) >= SiteMatch::SeeLight;
}

bool LooksAt(const SitePlayer& p, const Vec3& at, float halfAngle)
{
    const Vec3 way = at - p.Position;
    const float away = LengthXZ(way);
    return away < 0.5f || glm::dot(way, HeadingVector(p.Yaw)) / away >= std::cos(halfAngle * DegToRad);
}

bool InSpawnRoom(const SiteMap& map, const Vec3& p)
{
    const SiteCell* cell = map.CellAt(p);
    return cell != nullptr && cell->Kind == RoomKind::Spawn;
}

const SiteDoor* DoorAhead(const SiteMatch& m, const Vec3& from, const Vec3& next, float reach, bool alsoLocked)
{
    const auto ahead = std::ranges::find_if(m.Map.Doors, [&](const SiteDoor& door) {
        const DoorState state = m.Doors[door.Id];
        const Vec3 way = door.Center - from;
        return !door.Gate && (state == DoorState::Closed || (alsoLocked && state == DoorState::Locked)) && DistanceXZ(door.Center, from) <= reach &&
               way.x * (next.x - from.x) + way.z * (next.z - from.z) > 0.0f;
    });
    return ahead == m.Map.Doors.end() ? nullptr : &*ahead;
}

}
