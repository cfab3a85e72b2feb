#include <gtest/gtest.h>

#include "engine/graphics/Renderer.h"
#include "games/survival/forest/looks/ForestScenery.h"

namespace Zuvo::Games::Survival::Testing
{

namespace Map = SurvivalLayout;

TEST(ForestScenery, OpensTheRoofOverWhoeverIsInside)
{
    constexpr uint64_t Seed = 3;
    const auto dens = ScoutPlan::For(Seed);
    World world;
    SurvivalWorldBuilder& forest = world.Create("Forest").Add<SurvivalWorldBuilder>();
    forest.Build(Seed, dens);
    ForestScenery& scenery = world.Create("Scenery").Add<ForestScenery>(forest);
    const auto closed = [&](const Vec3& place)
    {
        scenery.OpenRoofOver(place);
        std::vector<Vec3> roofs;
        for (size_t i = 0; i < scenery.Owner().ChildCount(); ++i)
            if (const Object& child = scenery.Owner().Child(i); child.Name == "Roof" && child.IsActive())
                roofs.push_back(child.Position());
        return roofs;
    };
    const size_t all = Map::Buildings().size() + dens.size();
    EXPECT_EQ(closed(Zero).size(), all);
    for (const Vec3& inside : {Map::ShedA().Center, Map::Barn().Local(1, 1), dens[2].Center})
    {
        const auto roofs = closed(inside);
        EXPECT_EQ(roofs.size(), all - 1);
        EXPECT_TRUE(std::ranges::none_of(roofs, [&](const Vec3& roof) { return glm::distance(roof, inside) < 2; }));
    }
    EXPECT_EQ(closed(Map::ShedA().Local(0, 5)).size(), all);
}

}
