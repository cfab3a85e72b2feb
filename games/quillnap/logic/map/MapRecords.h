#pragma once

#include <cstdint>
#include <limits>
#include <string_view>

#include "base/Math.h"
#include "games/quillnap/logic/map/PropKind.h"

// The ground of the game: metres, x across (west negative), z northward along the road, y 0 for everything on a map.
namespace Zuvo::Games::Quillnap::Logic
{

/// A stretch of the road with its own nests, guardian and gate. 0 to 9 lie in the valley, 10 to 12 in the dimension.
struct BiomeSpec
{
    int Index;
    std::string_view Id;
    float Near, Far;    ///< z where it begins and ends; between two biomes stands a gate, in no biome
    double Gate;        ///< speed stat that opens it; infinite for the one that opens at the end of the wisps' trail
    std::string_view GuardianId;
    float GuardianSpeed;     ///< metres a second at full chase
    uint32_t Ground, Fog;    ///< 0xRRGGBB
    float RoadX;
    std::string_view En, GuardianEn;
    std::string_view Fa, GuardianFa;

    constexpr float Middle() const { return (Near + Far) / 2.0f; }
    constexpr Vec3 GateCentre() const { return {RoadX, 0.0f, Near}; }
    constexpr bool InDimension() const { return Index >= 10 && Index <= 12; }
    constexpr bool OpensByTrail() const { return Gate == std::numeric_limits<double>::infinity(); }
};

struct Nest
{
    int Index;    ///< biome × 8 + its place in the biome
    int Biome;
    Vec3 Position;

    bool operator==(const Nest&) const = default;
};

/// Thinner things neither stop a player nor hide one.
inline constexpr int BlockingCm = 60;
inline constexpr float BlockingRadius = BlockingCm / 100.0f;

struct Prop
{
    PropKind Kind;
    int Biome;
    Vec3 Position;
    float Radius;    ///< metres; 0 for what players walk through
    float Yaw;       ///< degrees
    float Scale;

    bool Blocks() const { return Radius >= BlockingRadius; }
    bool operator==(const Prop&) const = default;
};

/// A pond or a lava pool: an ellipse along the axes.
struct Pool
{
    Vec3 Centre;
    float RadiusX, RadiusZ;
    bool Lava = false;

    constexpr bool Contains(const Vec3& p, float margin) const
    {
        const float rx = RadiusX + margin, rz = RadiusZ + margin;
        if (rx <= 0.0f || rz <= 0.0f)
            return false;
        const float x = (p.x - Centre.x) / rx, z = (p.z - Centre.z) / rz;
        return x * x + z * z < 1.0f;
    }
    bool operator==(const Pool&) const = default;
};

/// The first twelve stand in the valley, the others in the dimension.
enum class StallKind : uint8_t
{
    TrailShop, SellStand, FuseMachine, IndexBoard, TrapStall, Frog, RiftAltar, BossShop, ExperimentShop, Laboratory, RaceGate,
    Portal, HomePortal, TicketBooth, GiantPumpkin, HollowPortal,
};

/// A player this near to a stall can use it.
inline constexpr float StallReach = 6.0f;

struct Stall
{
    StallKind Kind;
    Vec3 Position;
    float Width, Depth;    ///< along x and z

    /// Portals are walked into, everything else is walked around.
    constexpr bool WalkIn() const
    {
        return Kind == StallKind::Portal || Kind == StallKind::HomePortal || Kind == StallKind::HollowPortal;
    }
};

/// Where a rift's boss rises.
struct RiftArena
{
    int Biome = -1;
    Vec3 Centre{};
    float Radius = 0.0f;

    bool Contains(const Vec3& p, float margin) const
    {
        const float x = p.x - Centre.x, z = p.z - Centre.z, reach = Radius + margin;
        return x * x + z * z <= reach * reach;
    }
    bool operator==(const RiftArena&) const = default;
};

/// A circle that bodies go around.
struct Blocker
{
    int Index;    ///< its place in the map's list
    float X, Z, Radius;
    bool Lava;    ///< burns, but hides nobody

    Vec3 Centre() const { return {X, 0.0f, Z}; }
    bool operator==(const Blocker&) const = default;
};

}
