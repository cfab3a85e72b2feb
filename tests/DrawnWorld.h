#pragma once

#include <algorithm>
#include <string>

#include <gtest/gtest.h>

#include "engine/graphics/FrameCounters.h"
#include "engine/graphics/Renderer.h"
#include "engine/world/World.h"

namespace Zuvo::Testing
{

/// What was drawn since the picture before shows a world, and costs no more than a cheap phone can do. `least` is for its triangles:
/// fewer are drawn once something that everybody would miss is gone.
inline void ExpectWorldDrawn(const std::string& picture, double least)
{
    const double triangles = FrameCounters::Read(FrameCounter::Triangles)->Highest;
    EXPECT_LE(FrameCounters::Read(FrameCounter::Batches)->Highest, 350) << picture;
    EXPECT_LE(triangles, 150000) << picture;
    EXPECT_GE(triangles, least) << picture;
    // Counters remember many frames: this picture must not hide that the next one is empty.
    while (FrameCounters::Read(FrameCounter::Triangles)->Highest > 0.0)
        FrameCounters::EndFrame();
}

/// The top of whatever is seen there. Neither figures count, nor scenery that only the GPU still knows.
inline float HeightAt(const World& world, const Vec3& place, float within = 0.7f)
{
    float top = 0;
    world.ForEach<MeshRenderer>([&](const MeshRenderer& shown)
    {
        if (!shown.IsLive() || !shown.Mesh || !shown.Mesh->IsReadable())
            return;
        for (const Vec3& corner : shown.Mesh->Data().Positions)
        {
            const Vec3 at = TransformPoint(shown.Owner().LocalToWorld(), corner);
            if (glm::distance(Vec2(at.x, at.z), Vec2(place.x, place.z)) < within)
                top = std::max(top, at.y);
        }
    });
    return top;
}

}
