#pragma once

#include <array>
#include <string_view>

#include <boost/describe/enum.hpp>
#include <boost/describe/enum_to_string.hpp>

#include "base/Math.h"
#include "games/survival/logic/forest/Polar.h"
#include "platform/logic/Flat.h"
#include "platform/logic/MapScale.h"

namespace Zuvo::Games::Survival::Logic
{

using Platform::Logic::Flat::DistanceXZ;

enum class BuildingKind : uint8_t { Shed, Cabin, BigCabin, Barn, MetalShed };
BOOST_DESCRIBE_ENUM(BuildingKind, Shed, Cabin, BigCabin, Barn, MetalShed)
inline std::string_view NameOf(BuildingKind kind) { return boost::describe::enum_to_string(kind, "?"); }

/// A building with its door toward the camp. Metres.
struct BuildingSpec
{
    BuildingKind Kind;
    Vec3 Center;
    float Yaw;             ///< degrees
    float Width, Depth;    ///< across and along
    float Height;
    float Door;    ///< width

    /// A point across and along the building.
    Vec3 Local(float x, float z) const { return Center + Polar::Turned(Yaw, x, z); }
    bool Contains(const Vec3& p, float margin) const;
};

/// The forest as everybody knows it: the camp in the middle, ten landmarks, seven buildings, and a wall of fog that stands
/// back as the fire grows. What the seed adds is in `ForestScatter.h` and the plans beside it. Metres, x east, z north.
namespace ForestLayout
{

/// A length of the map's design, enlarged like every map.
constexpr float S(float metres) { return Platform::Logic::MapScale::M(metres); }
constexpr Vec3 At(float x, float z) { return {S(x), 0.0f, S(z)}; }

inline constexpr float HalfSize = S(120);

inline constexpr Vec3 CampCenter = Zero;
inline constexpr Vec3 Fire = CampCenter;
inline constexpr Vec3 Workbench{-5, 0, -3};
inline constexpr Vec3 Grinder{-8.2f, 0, -1.2f};
inline constexpr Vec3 Stash{5, 0, -3};
inline constexpr float BarricadeRingRadius = 12;

inline constexpr Vec3 AbandonedCamp = At(26, 21);
inline constexpr Vec3 RadioTower = At(33, 37);
inline constexpr Vec3 LakeCabin = At(-40, 27);
inline constexpr Vec3 OldTruck = At(-29, -38);
inline constexpr Vec3 RangerCamp = At(13, -47);
inline constexpr Vec3 RangerTower = At(55, -24);
inline constexpr Vec3 AbandonedBus = At(6, 61);
inline constexpr Vec3 Graveyard = At(-26, -52);
inline constexpr Vec3 Lake = At(-56, 42);
inline constexpr Vec3 CoalPit = At(74, -26);

const std::array<BuildingSpec, 7>& Buildings();
inline const BuildingSpec& ShedA() { return Buildings()[0]; }
inline const BuildingSpec& ShedB() { return Buildings()[1]; }
inline const BuildingSpec& LakeCabinHouse() { return Buildings()[2]; }
inline const BuildingSpec& MediumCabin() { return Buildings()[3]; }
inline const BuildingSpec& BigCabin() { return Buildings()[4]; }
inline const BuildingSpec& Barn() { return Buildings()[5]; }
inline const BuildingSpec& MetalShed() { return Buildings()[6]; }

/// The yaw that turns something toward the camp.
inline float FacingCamp(const Vec3& p) { return Polar::YawOf(CampCenter - p); }
BuildingSpec Facing(BuildingKind kind, const Vec3& center, float width, float depth, float height, float door);

// The fog wall
float FogWall(int fireLevel);
/// At the highest level there is none.
bool WallDown(int fireLevel);
/// The fire level that opens the ground under a point.
int RingOf(const Vec3& p);
/// How far the wall pushes a survivor back within dt.
Vec3 FogPush(const Vec3& position, int fireLevel, float dt, float maxRunSpeed);
/// The point, or the nearest to it that is open and at least `margin` inside the wall.
Vec3 Inside(const Vec3& p, int fireLevel, float margin);

// Where they come from
inline constexpr std::array<Vec3, 4> PlayerSpawns{{{-2, 0.1f, -5}, {2, 0.1f, -5}, {-2, 0.1f, -7}, {2, 0.1f, -7}}};
std::array<Vec3, 8> BarricadeSockets();
inline float NightSpawnRadius(int fireLevel) { return fireLevel < 2 ? 47.0f : 60.0f; }
float DaySpawnRadius(int fireLevel);
std::array<Vec3, 14> ZombieSpawns(int fireLevel, bool night);
/// Where a zombie of the night waits, some way out of the light.
Vec3 NightHome(const Vec3& spawn, float lightRadius);
float SecondsToLight(const Vec3& p, float light, float walkSpeed);

}

}
