/*
 * Computes the fixed geometry of the map: the buildings, the fog wall for each fire level, and the
 * places where zombies rise and wait. WallDown, FogPush, Inside and DaySpawnRadius all take the
 * wall from FogWall, so a change there moves them together.
 */
#include "games/survival/logic/forest/ForestLayout.h"

#include <algorithm>

#include "games/survival/logic/camp/Campfire.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Survival::Logic
{

using Platform::Logic::Flat::DirectionXZ;

bool BuildingSpec::Contains(const Vec3& p, float margin) const
{
    // Turns the offset into the building's own axes. The margin shrinks the box: a width of 3.6 m
    // with 0.3 m leaves x under 1.5 m to either side. Height doesn't count.
    const Vec3 d = p - Center, forward = Polar::Heading(Yaw);
    const float x = d.x * forward.z - d.z * forward.x, z = d.z * forward.z + d.x * forward.x;
    return std::abs(x) < Width * 0.5f - margin && std::abs(z) < Depth * 0.5f - margin;
}

BuildingSpec ForestLayout::Facing(BuildingKind kind, const Vec3& center, float width, float depth, float height, float door)
{
    return {kind, center, FacingCamp(center), width, depth, height, door};
}

const std::array<BuildingSpec, 7>& ForestLayout::Buildings()
{
    // kind, place, width, depth, height, door
    static const std::array<BuildingSpec, 7> all{{
        Facing(BuildingKind::Shed, At(-26, 19), 3.6f, 3.2f, 3, 1.8f),
        Facing(BuildingKind::Shed, At(21, -26), 3.6f, 3.2f, 3, 1.8f),
        Facing(BuildingKind::Cabin, LakeCabin, 7, 5.6f, 3.1f, 1.9f),
        Facing(BuildingKind::Cabin, At(57, 21), 7, 5.6f, 3.1f, 1.9f),
        Facing(BuildingKind::BigCabin, At(-75, -20), 9, 7, 3.4f, 2),
        Facing(BuildingKind::Barn, At(36, 67), 11, 8, 4.6f, 3),
        Facing(BuildingKind::MetalShed, At(-20, 75), 5.6f, 4.4f, 3, 1.9f),
    }};
    return all;
}

float ForestLayout::FogWall(int fireLevel) { return std::min(Campfire::Spec(fireLevel).RevealRadius, HalfSize - 1.0f); }

// FogWall is capped 1 m before the edge, so a test against HalfSize itself would never pass.
bool ForestLayout::WallDown(int fireLevel) { return FogWall(fireLevel) >= HalfSize - 1.5f; }

int ForestLayout::RingOf(const Vec3& p)
{
    const float distance = DistanceXZ(p, CampCenter);
    int ring = 1;
    // Ends at the highest level for whatever lies beyond all radii.
    while (ring < Campfire::MaxLevel && distance > Campfire::Spec(ring).RevealRadius)
        ++ring;
    return ring;
}

Vec3 ForestLayout::FogPush(const Vec3& position, int fireLevel, float dt, float maxRunSpeed)
{
    const float beyond = DistanceXZ(position, CampCenter) - FogWall(fireLevel);
    if (WallDown(fireLevel) || beyond <= 0)
        return Zero;
    // The 2 cm carry the survivor just inside, and 2 m/s over running speed keep a runner from
    // outpacing the wall: 6 m/s and 0.05 s allow 0.4 m.
    return DirectionXZ(position, CampCenter) * std::min(beyond + 0.02f, (maxRunSpeed + 2.0f) * dt);
}

Vec3 ForestLayout::Inside(const Vec3& p, int fireLevel, float margin)
{
    constexpr float Edge = HalfSize - 1.5f;
    const Vec3 onMap{std::clamp(p.x, -Edge, Edge), p.y, std::clamp(p.z, -Edge, Edge)};
    const float most = FogWall(fireLevel) - margin, distance = DistanceXZ(onMap, CampCenter);
    if (WallDown(fireLevel) || distance <= most || distance < 0.01f)
        return onMap;
    // Scaling the place itself works only because the camp's center is the origin.
    return {onMap.x / distance * most, p.y, onMap.z / distance * most};
}

std::array<Vec3, 8> ForestLayout::BarricadeSockets()
{
    std::array<Vec3, 8> sockets;
    for (size_t i = 0; i < sockets.size(); ++i)
        sockets[i] = Polar::OnCircle((static_cast<double>(i) * 45.0 + 22.5) * std::numbers::pi / 180.0, BarricadeRingRadius);
    return sockets;
}

float ForestLayout::DaySpawnRadius(int fireLevel) { return std::min(FogWall(fireLevel) + 7.0f, HalfSize - 3.0f); }

std::array<Vec3, 14> ForestLayout::ZombieSpawns(int fireLevel, bool night)
{
    constexpr size_t Around = 12;
    const float radius = night ? NightSpawnRadius(fireLevel) : DaySpawnRadius(fireLevel);
    std::array<Vec3, 14> spawns;
    for (size_t i = 0; i < Around; ++i)
        spawns[i] = Polar::OnCircle(static_cast<double>(i) * 2.0 * std::numbers::pi / Around + 0.13, radius);

    // Two more rise from the graveyard, or at night from its side.
    const double graves = std::atan2(double(Graveyard.z), double(Graveyard.x));
    // By night both lie on the ring like the others, a few degrees to either side of the
    // graveyard's bearing.
    spawns[Around] = night ? Polar::OnCircle(graves + 0.07, radius) : Graveyard + Vec3(4, 0, -4);
    spawns[Around + 1] = night ? Polar::OnCircle(graves - 0.09, radius) : Graveyard + Vec3(-5, 0, -2);
    return spawns;
}

Vec3 ForestLayout::NightHome(const Vec3& spawn, float lightRadius)
{
    // Not farther out than the spawn: from 60 m with a light of 20 m it waits at 34 m.
    const float distance = DistanceXZ(spawn, CampCenter), most = lightRadius + 14.0f;
    if (distance < 0.01f)
        return {most, 0, 0};
    return DirectionXZ(CampCenter, spawn) * std::min(distance, most);
}

float ForestLayout::SecondsToLight(const Vec3& p, float light, float walkSpeed)
{
    // The floor on the speed keeps a standstill from dividing by zero.
    return std::max(0.0f, DistanceXZ(p, Fire) - light) / std::max(0.5f, walkSpeed);
}

}
