/*
 * Measures ellipses of water and finds room for them among what the seed has scattered. The lake
 * has a fixed place; the pond and the ice hole are searched for once the nodes and ground items
 * are built, so a change in that scatter can move or remove them. The shape methods work from the
 * centre outward: EdgeDistance and EdgeToward share RadiusAlong, and CastPoint starts from
 * EdgeToward.
 */
#include "games/survival/logic/forest/PondPlan.h"

#include <algorithm>

#include "games/survival/logic/forest/ForestPlacement.h"
#include "games/survival/logic/forest/ScoutPlan.h"
#include "games/survival/logic/forest/SnowPlan.h"

namespace Zuvo::Games::Survival::Logic
{

namespace
{

// Nearer to the centre than this, a point gives no direction that could be divided out.
constexpr float Nowhere = 0.0001f;

/// From the centre to the shore along a flat direction.
float RadiusAlong(const PondSpec& pond, const Vec3& direction)
{
    // Needs a direction of length 1. Scaled by the radii, the ellipse becomes a unit circle, and
    // the inverse length is the way to it: on the lake, 11 by 9, the diagonal gives about 9.85.
    const float x = direction.x / pond.RadiusX, z = direction.z / pond.RadiusZ;
    return 1.0f / std::sqrt(x * x + z * z);
}

}

float PondSpec::EdgeDistance(const Vec3& p) const
{
    // Measured on the line through the centre, so beside an ellipse it can exceed the shortest way
    // to the shore. On the lake, 15 m out along x gives 15 - 11 = 4.
    const float distance = DistanceXZ(p, Center);
    if (distance < Nowhere)
        return -std::min(RadiusX, RadiusZ);
    return distance - RadiusAlong(*this, (p - Center) / distance);
}

Vec3 PondSpec::EdgeToward(const Vec3& from) const
{
    const float distance = DistanceXZ(from, Center);
    if (distance < Nowhere)
        return Center + Vec3(RadiusX, 0, 0);
    const Vec3 direction{(from.x - Center.x) / distance, 0, (from.z - Center.z) / distance};
    return Center + direction * RadiusAlong(*this, direction);
}

Vec3 PondSpec::CastPoint(const Vec3& from, float inward) const
{
    const Vec3 edge = EdgeToward(from);
    const float distance = DistanceXZ(edge, Center);
    // At most 80% of the way to the centre: with the shore 11 m from it, a cast of 10 lands 8.8 m
    // in.
    return distance < 0.001f ? edge : edge + (Center - edge) / distance * std::min(inward, 0.8f * distance);
}

std::vector<PondSpec> PondPlan::For(uint64_t seed)
{
    const auto nodes = ForestLayout::Nodes(seed);
    const auto ground = ForestLayout::GroundStart(seed);
    std::vector<PondSpec> ponds{{0, PondKind::Lake, ForestLayout::Lake, LakeRadiusX, LakeRadiusZ}};

    SimRandom pondRng(seed ^ 0x9E3779B97F4A7C15u);
    const auto pond = ForestLayout::FirstFitting(
        Candidates, [&] { return ForestLayout::Ring(pondRng, PondMin, PondMax); },
        [&](const Vec3& p) { return Clear(p, nodes, ground, PondRadius); });
    if (pond.Fits)
        ponds.push_back({1, PondKind::Pond, pond.Place, PondRadius, PondRadius});

    // Near adds the shrine's Clearing to it: 8 + 13 = 21 m from the shrine's centre.
    constexpr float FromOthers = 8;
    SimRandom iceRng(seed ^ 0x1CE90AD);
    const ShrineSpec shrine = ShrinePlan::For(seed);
    const auto dens = ForestLayout::DenCenters(seed);
    const auto ice = ForestLayout::FirstFitting(
        Candidates,
        [&] {
            // Drawn in a statement of its own, because C++ leaves open in which order call
            // arguments are evaluated, and the two draws must not swap.
            const float off = iceRng.Range(-20.9f, 20.9f);
            return SnowPlan::At(off, iceRng.Range(IceMin, IceMax));
        },
        [&](const Vec3& p) {
            return Clear(p, nodes, ground, IceRadius) && !ShrinePlan::Near(shrine, p, FromOthers) &&
                   !ForestLayout::NearDen(p, dens, FromOthers);
        });
    // The search tested IceRadius, the longer half-axis, so the circle around the whole ellipse is
    // free. The id is 2 even when there is no pond.
    if (ice.Fits)
        ponds.push_back({2, PondKind::Ice, ice.Place, IceRadius, IceRadiusZ});
    return ponds;
}

bool PondPlan::Near(std::span<const PondSpec> ponds, const Vec3& p, float margin)
{
    return std::any_of(ponds.begin(), ponds.end(), [&](const PondSpec& pond) { return pond.EdgeDistance(p) < margin; });
}

std::optional<PondSpec> PondPlan::ShoreOf(std::span<const PondSpec> ponds, const Vec3& p, float reach)
{
    std::optional<PondSpec> nearest;
    float best = 0;
    for (const PondSpec& pond : ponds)
    {
        const float distance = pond.EdgeDistance(p);
        // Half a metre into the water still counts as shore. At equal distance the earlier water
        // stays.
        if (distance < -0.5f || distance > reach || (nearest && distance >= best))
            continue;
        nearest = pond;
        best = distance;
    }
    return nearest;
}

bool PondPlan::Clear(const Vec3& p, std::span<const NodeSpec> nodes, std::span<const GroundSpot> keepClear, float radius)
{
    const float r = radius + PondClear;
    const auto tooNear = [&](const auto& thing) { return DistanceXZ(thing.Position, p) < r; };
    return !ForestLayout::NearLandmark(p, r) && std::none_of(nodes.begin(), nodes.end(), tooNear) &&
           std::none_of(keepClear.begin(), keepClear.end(), tooNear);
}

}
