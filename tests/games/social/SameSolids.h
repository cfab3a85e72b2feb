#pragma once

#include <functional>
#include <vector>

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/physics/Collider.h"
#include "engine/world/World.h"

namespace Zuvo::Games::Social::Testing
{

/// A world must stop players at the same things where it is only played and where it is seen, too.
inline void ExpectSameSolids(const std::function<void(World&)>& build, size_t atLeast)
{
    const auto solidsOf = [&](bool headless)
    {
        Device::SetHeadless(headless);
        World world;
        build(world);
        std::vector<Bounds> solids;
        world.ForEach<Collider>([&](const Collider& collider) { solids.push_back(collider.WorldBounds()); });
        Device::SetHeadless(false);
        return solids;
    };
    const std::vector<Bounds> server = solidsOf(true), client = solidsOf(false);
    ASSERT_EQ(server.size(), client.size());
    EXPECT_GE(server.size(), atLeast);
    for (size_t i = 0; i < server.size(); ++i)
        EXPECT_TRUE(server[i].Min == client[i].Min && server[i].Max == client[i].Max) << i;
}

/// Nothing solid stands where players must be able to.
inline void ExpectRoomAt(const std::function<void(World&)>& build, const std::vector<Vec3>& places)
{
    World world;
    build(world);
    world.ForEach<Collider>([&](const Collider& collider)
    {
        const Bounds& box = collider.WorldBounds();
        for (const Vec3& place : places)
            EXPECT_FALSE(Bounds::FromCenter(box.Center(), box.Size() + 0.5f).Contains(place + Up))
                << collider.Owner().Name << " at " << place.x << ", " << place.z;
    });
}

}
