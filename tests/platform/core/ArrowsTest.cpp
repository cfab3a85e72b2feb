#include "platform/core/Arrows.h"

#include <gtest/gtest.h>

#include "engine/graphics/Camera.h"
#include "engine/world/World.h"
#include "platform/core/Loc.h"

using namespace Zuvo;
using namespace Zuvo::Platform;

TEST(ArrowsTest, PointTheWayAsThePlayerLooks)
{
    for (const auto& [degrees, arrow] : {std::pair(0.0f, "↑"), {22.5f, "↑"}, {90.0f, "→"}, {-45.0f, "↖"}, {180.0f, "↓"}, {359.0f, "↑"}})
        EXPECT_EQ(Arrows[ArrowSector(degrees)], arrow) << degrees;

    World world;
    Object& eye = world.Create("Eye");
    const Camera& camera = eye.Add<Camera>();
    const auto arrow = [&](const Vec3& way) { return Arrows[ArrowSector(&camera, way)]; };
    eye.SetRotation(LookRotation({1, -0.3f, 0}));
    EXPECT_EQ(arrow({5, 9, 0}), "↑") << "heights don't matter";
    EXPECT_EQ(arrow({0, 0, -5}), "→");
    EXPECT_EQ(arrow({-5, 0, 0}), "↓");
    EXPECT_EQ(arrow({5, 0, 5}), "↖");
    EXPECT_EQ(arrow({0, 4, 0}), "↑") << "right here";
    eye.SetRotation(Euler(90, 90, 0));
    EXPECT_EQ(arrow({5, 0, 0}), "↑") << "looking straight down";
    EXPECT_EQ(ArrowSector(nullptr, {5, 0, 0}), 2) << "ahead is north";
}

TEST(ArrowsTest, AWayFillsALine)
{
    const Loc english("en");
    EXPECT_EQ(Way::Along(nullptr, {5, 0, 0}, 12.4f).Text(english, "town.way"), "→ 12\u00a0m");
    EXPECT_EQ(Way().Text(english, "town.way"), "") << "nowhere to go";
}
