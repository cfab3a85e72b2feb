#pragma once

#include "base/Math.h"
#include "games/gloamforge/logic/rules/StageSpec.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// How far one sees in fog that thins with the square of the depth. Depths run along the view's axis, distances from the eye.
namespace FogCull
{

inline constexpr float Faint = 2.146f;    ///< Density × depth where about one percent is left to see.

/// The share that still shows at a depth.
float Left(float density, float depth);
/// How deep one sees at all; infinite without fog.
float Reach(float density, float least);
float DistanceReach(float density, float cornerCos, float least);
/// How deep in the fog the nearest point of a box with these half sizes lies.
float NearestDepth(const Vec3& center, const Vec3& extents, const Vec3& eye, const Vec3& ahead);
/// The cosine between the view's axis and its corners.
float CornerCos(float verticalFovDegrees, float aspect);

}

/// The fog to draw: exponential (squared), or linear from a start to an end.
struct FogSetting
{
    bool Linear = false;
    float Density = 0.0f;    ///< a metre
    float Start = 0.0f, End = 0.0f;

    static FogSetting Exp2(float density) { return {.Density = density}; }
    static FogSetting Lin(float density, float start, float end) { return {true, density, start, end}; }

    float Left(float depth) const;
    float Reach() const;
    float DistanceReach(float cornerCos, float least) const;
};

/// How thick the air of a land is, and which fog shows that within a view of 120 m.
namespace CraftFog
{

inline constexpr float Half = 0.8325546f;    ///< Density × depth where half is left.
inline constexpr float ViewEdge = 120.0f;

float Haze(Biome biome);
/// `nightFog`: as `CraftWeather::FogOn` says.
float Density(Realm realm, float haze, float darkness, float nightFog);
float Density(const StageSpec& spec, float darkness, float nightFog);
/// How deep the edge of the view lies.
float EdgeDepth(float cornerCos);
/// Fog that would still show the edge ends there instead: the world must not stop in sight.
FogSetting For(float density, float edgeDepth);
float DepthReach(bool fogOn, bool linear, float density, float end);

}

}
