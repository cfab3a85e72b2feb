/*
 * Turns land, darkness and night fog into a density, and the density into a fog to draw and the
 * distance up to which anything shows in it. CraftFog::For picks squared exponential fog or a
 * linear one that ends within the view. FogSetting then answers for either kind, passing the
 * exponential case on to FogCull.
 */
#include "games/gloamforge/logic/stage/sky/CraftFog.h"

#include <array>
#include <limits>

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

constexpr float Unlimited = std::numeric_limits<float>::infinity();
constexpr float NoFog = 0.0001f;

}

namespace FogCull
{

float Left(float density, float depth)
{
    const double thick = static_cast<double>(std::max(0.0f, depth)) * density;
    return static_cast<float>(std::exp(-thick * thick));
}

float Reach(float density, float least)
{
    // A density of 0.03 gives 2.146 / 0.03, about 71.5 m. The threshold also keeps a zero density
    // out of the division.
    return density > NoFog ? std::max(least, Faint / density) : Unlimited;
}

float DistanceReach(float density, float cornerCos, float least)
{
    // Towards a corner the same depth lies farther from the eye, hence the division by the cosine.
    return density > NoFog ? std::max(least, Faint / (std::max(0.001f, cornerCos) * density)) : Unlimited;
}

float NearestDepth(const Vec3& center, const Vec3& extents, const Vec3& eye, const Vec3& ahead)
{
    // The box's half sizes projected onto the axis are taken off its centre's depth. The result is
    // negative once the box reaches behind the eye.
    return glm::dot(ahead, center - eye) - glm::dot(glm::abs(ahead), extents);
}

float CornerCos(float verticalFovDegrees, float aspect)
{
    // At depth 1 a corner lies `up` high and `aspect` times `up` aside. With 90 degrees and an
    // aspect of 1 the cosine is 1 / sqrt(3), about 0.577.
    const double up = std::tan(static_cast<double>(verticalFovDegrees) * 0.5 * std::numbers::pi / 180.0);
    return static_cast<float>(1.0 / std::sqrt((static_cast<double>(aspect) * aspect + 1.0) * up * up + 1.0));
}

}

float FogSetting::Left(float depth) const
{
    if (!Linear)
        return FogCull::Left(Density, depth);
    // Both ends are tested first, so the division only runs with Start below End.
    return depth <= Start ? 1.0f : depth >= End ? 0.0f : (End - depth) / (End - Start);
}

float FogSetting::Reach() const
{
    return Linear ? std::max(0.0f, End) : FogCull::Reach(Density, 0.0f);
}

float FogSetting::DistanceReach(float cornerCos, float least) const
{
    return std::max(least, Reach() / std::max(0.001f, cornerCos));
}

namespace CraftFog
{

float Haze(Biome biome)
{
    constexpr std::array<float, 21> Hazes{
        1.0f, 1.0f, 1.1f, 1.25f, 0.9f, 1.5f, 1.0f, 1.2f, 1.5f, 1.5f,    // Meadow .. PaleGarden
        1.6f, 1.7f, 1.6f, 2.0f, 2.2f,                                   // EmberWastes .. BasaltDeltas
        1.0f, 1.15f, 1.05f, 0.85f, 1.6f, 1.1f,                          // PaleIsles .. LastIsle
    };
    const size_t i = static_cast<size_t>(biome);
    return i < Hazes.size() ? Hazes[i] : 1.0f;
}

float Density(Realm realm, float haze, float darkness, float nightFog)
{
    const bool isles = realm == Realm::FarIsles;
    const float day = (isles ? 0.011f : 0.012f) * haze;
    // With a haze of 1, nights range from 0.03 to 0.105 in other realms and from 0.026 to 0.086 on
    // the far isles.
    const float night = (isles ? 0.026f + 0.06f * nightFog : 0.03f + 0.075f * nightFog) * haze;
    return Lerp(day, night, darkness);
}

float Density(const StageSpec& spec, float darkness, float nightFog)
{
    return Density(spec.Realm, Haze(spec.Biome), darkness, nightFog);
}

float EdgeDepth(float cornerCos)
{
    return std::clamp(cornerCos, 0.05f, 1.0f) * ViewEdge;
}

FogSetting For(float density, float edgeDepth)
{
    constexpr float Fit = 1.4675f, ClearShare = 0.6f;
    const float d = std::max(density, 0.0f);
    // Fog this thick hides the edge by itself. The negated test also sends a depth that is not a
    // number here.
    if (!(edgeDepth > 0.0f) || std::isinf(edgeDepth) || d * edgeDepth >= FogCull::Faint)
        return FogSetting::Exp2(d);
    // Must come before the divisions by d below.
    if (d <= NoFog)
        return FogSetting::Lin(d, ClearShare * edgeDepth, edgeDepth);
    // Half of the view is left where the exponential fog would leave half.
    const float end = std::min(edgeDepth, Fit / d);
    // Start and end lie evenly around the half depth: density 0.012 and edge 100 give 138.8 - 100
    // = 38.8, with the middle at 69.4. In thinner fog the start stops at 60 percent of the end.
    return FogSetting::Lin(d, std::max(0.0f, std::min(ClearShare * end, 2.0f * Half / d - end)), end);
}

float DepthReach(bool fogOn, bool linear, float density, float end)
{
    return !fogOn ? Unlimited : linear ? std::max(0.0f, end) : FogCull::Reach(density, 0.0f);
}

}

}
