#pragma once

#include <algorithm>
#include <cstdint>

#include "games/quillnap/logic/map/MapRecords.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// Three grounds side by side on one plane, told apart by x alone.
enum class EggSpace : uint8_t { Main, Dimension, Hollow };

/// A rectangle of ground, edges included.
struct SpaceBounds
{
    float MinX, MaxX, MinZ, MaxZ;

    constexpr bool Contains(const Vec3& p) const { return p.x >= MinX && p.x <= MaxX && p.z >= MinZ && p.z <= MaxZ; }
    constexpr Vec3 Clamp(const Vec3& p) const { return {std::clamp(p.x, MinX, MaxX), p.y, std::clamp(p.z, MinZ, MaxZ)}; }
};

/// Where a point lies and how far a player may go there.
namespace Spaces
{
inline constexpr float DimensionFromX = 1800.0f, HollowFromX = 2440.0f;

constexpr EggSpace Of(float x)
{
    return x >= HollowFromX ? EggSpace::Hollow : x >= DimensionFromX ? EggSpace::Dimension : EggSpace::Main;
}
constexpr EggSpace Of(const Vec3& p) { return Of(p.x); }

/// The ground that a body may stand on.
SpaceBounds Bounds(EggSpace space);
inline SpaceBounds BoundsAt(const Vec3& p) { return Bounds(Of(p)); }
inline bool InBounds(const Vec3& p) { return BoundsAt(p).Contains(p); }

/// How far north the closed gates let a player go. `forest`: the wisps have led them to the end.
float MaxZ(EggSpace space, double speedStat, bool forest);
inline float MaxZAt(const Vec3& p, double speedStat, bool forest) { return MaxZ(Of(p), speedStat, forest); }
/// Into the bounds of its own space and before the first closed gate.
Vec3 Clamp(const Vec3& p, double speedStat, bool forest);

/// The biome under a point, or -1.
int BiomeAt(const Vec3& p);
/// Null for anything that isn't a biome.
const BiomeSpec* Spec(int biome);
EggSpace SpaceOf(int biome);

/// The nests of both maps under one number: the valley's, then the dimension's.
int NestCount();
const Nest& NestAt(int index);
}

}
