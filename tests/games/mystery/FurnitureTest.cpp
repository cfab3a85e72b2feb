#include <gtest/gtest.h>

#include "games/mystery/logic/StationMap.h"
#include "games/mystery/logic/StationPlans.h"
#include "games/mystery/world/Furniture.h"

using namespace Zuvo;
using namespace Zuvo::Games::Mystery;
using namespace Zuvo::Games::Mystery::Logic;
using Zuvo::Platform::Logic::Flat::DistanceXZ;

/// Ways know walls and the table, and nothing of what stands about.
TEST(FurnitureTest, StandsInNobodysWay)
{
    constexpr float Shoulder = 0.4f;
    for (const StationPlan& plan : StationPlans::All())
    {
        std::vector<Bounds> solids;
        for (const Room& room : plan.Rooms)
            for (const Furniture::Piece& piece : Furniture::Of(plan, room))
                solids.push_back(Bounds::FromCenter(piece.Center(), piece.Size() + 2 * Shoulder));
        EXPECT_GT(solids.size(), 40u) << plan.Id;
        for (const Spot& from : plan.Spots)
            for (const Spot& to : plan.Spots)
            {
                Vec3 at = from.Position;
                for (const Vec3& stop : plan.Route(from.Position, to.Position))
                {
                    const float length = std::max(0.25f, DistanceXZ(at, stop));
                    for (float t = 0; t <= 1; t += 0.25f / length)
                    {
                        const Vec3 p = Lerp(at, stop, t) + Up * 0.5f;
                        ASSERT_TRUE(std::ranges::none_of(solids, [&](const Bounds& solid) { return solid.Contains(p); }))
                            << plan.Id << ": from " << from.Id << " to " << to.Id << " at " << p.x << ", " << p.z;
                    }
                    at = stop;
                }
            }
    }
}
