#pragma once

#include <string>

#include <gtest/gtest.h>

#include "engine/graphics/FrameCounters.h"

namespace Zuvo::Testing
{

/// What was drawn last shows a world, and costs no more than a cheap phone can do. `least` is about half of the triangles that it
/// takes: with fewer, something that everybody would miss isn't drawn.
inline void ExpectWorldDrawn(const std::string& picture, double least)
{
    const double triangles = FrameCounters::Read(FrameCounter::Triangles)->Highest;
    EXPECT_LE(FrameCounters::Read(FrameCounter::Batches)->Highest, 350) << picture;
    EXPECT_LE(triangles, 150000) << picture;
    EXPECT_GE(triangles, least) << picture;
}

}
