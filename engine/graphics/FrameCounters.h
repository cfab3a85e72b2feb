#pragma once

#include <cstdint>
#include <optional>

namespace Zuvo
{

enum class FrameCounter : uint8_t
{
    DrawCalls,         ///< Materials of renderers that were drawn.
    Batches,           ///< What they were joined to: the calls the GPU got.
    StateChanges,      ///< Changes of shader, texture or faces between draws.
    Triangles,
    ShadowCasters,
    AllocatedBytes,
    Allocations,
    MainThreadTime,    ///< Nanoseconds, from the frame's first event to its last draw call.
    Count
};

/// What frames cost, over the last 120 of them.
namespace FrameCounters
{

struct Reading
{
    double Average = 0.0;
    double Highest = 0.0;
};

/// None for what can't be measured here, and before the first frame.
std::optional<Reading> Read(FrameCounter counter);

/// While the frame runs, for those who do what is counted. A counter nobody ever added to reads as none.
void Add(FrameCounter counter, int64_t amount);
/// The frame is over: its sums join the last 120.
void EndFrame();

}

}
