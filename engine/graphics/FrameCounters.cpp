#include "engine/graphics/FrameCounters.h"

#include <algorithm>
#include <array>

namespace Zuvo::FrameCounters
{

namespace
{

constexpr size_t Kept = 120;

struct Track
{
    std::array<int64_t, Kept> Frames{};
    int64_t Sum = 0;
    bool Known = false;
};

std::array<Track, static_cast<size_t>(FrameCounter::Count)> Tracks;
size_t Ended = 0;

Track& TrackOf(FrameCounter counter)
{
    return Tracks[static_cast<size_t>(counter)];
}

}

void Add(FrameCounter counter, int64_t amount)
{
    TrackOf(counter).Sum += amount;
    TrackOf(counter).Known = true;
}

void EndFrame()
{
    for (Track& track : Tracks)
    {
        track.Frames[Ended % Kept] = track.Sum;
        track.Sum = 0;
    }
    ++Ended;
}

std::optional<Reading> Read(FrameCounter counter)
{
    const Track& track = TrackOf(counter);
    const size_t count = std::min(Ended, Kept);
    if (!track.Known || count == 0)
        return std::nullopt;
    Reading reading;
    for (size_t i = 0; i < count; ++i)
    {
        const auto value = static_cast<double>(track.Frames[i]);
        reading.Average += value / static_cast<double>(count);
        reading.Highest = std::max(reading.Highest, value);
    }
    return reading;
}

}
