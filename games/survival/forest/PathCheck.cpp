/*
 * Looks for a complete path from a spot near the camp's centre to each building, radio cache,
 * chest and pond shore, and logs a warning for each place without one. The mesh must be baked
 * before.
 */
#include "games/survival/forest/PathCheck.h"

#include <fmt/format.h>

#include "games/survival/forest/SurvivalLayout.h"
#include "games/survival/logic/forest/PondPlan.h"
#include "platform/core/Log.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

int CheckPaths(NavigationMesh& ground, uint64_t seed)
{
    const auto start = ground.FindNearest(SurvivalLayout::CampCenter - Forward * 5.0f, 3);
    // Without ground near the camp there is nothing to measure from, so no place is checked and
    // the closing log line is left out.
    if (!start)
        return 0;
    int total = 0, bad = 0;
    const auto check = [&](const std::string& name, const Vec3& place, float reach)
    {
        ++total;
        const auto end = ground.FindNearest(place, reach);
        // A path that ends part of the way counts as none. The end is tested first, as it is empty
        // when no ground lies within reach.
        if (end && ground.FindPath(*start, *end).Status == PathStatus::Complete)
            return;
        ++bad;
        Log::Warn(fmt::format("[survival] no walkable way to {} at ({:.1f},{:.1f})", name, place.x, place.z));
    };
    for (const BuildingSpec& building : SurvivalLayout::Buildings())
        check(std::string(NameOf(building.Kind)) + " inside", building.Center, 1.5f);
    for (const NodeSpec& node : SurvivalLayout::Nodes(seed))
        if (node.Kind == NodeKind::RadioCache || node.Kind == NodeKind::Chest)
            check(fmt::format("node {}", node.Id), node.Position, 2.4f);
    for (const PondSpec& pond : PondPlan::For(seed))
    {
        // Goes 1.5 beyond the rim towards the camp, as the water itself can't be walked on.
        const Vec3 ashore = Platform::Logic::Flat::DirectionXZ(pond.Center, SurvivalLayout::CampCenter) * 1.5f;
        check(fmt::format("pond {} shore", pond.Id), pond.EdgeToward(SurvivalLayout::CampCenter) + ashore, 2);
    }
    Log::Info(fmt::format("[survival] path check: {}/{} places reachable from the fire", total - bad, total));
    return bad;
}

}
