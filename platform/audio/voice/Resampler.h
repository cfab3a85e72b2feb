#pragma once

#include <cstdint>
#include <span>

namespace Zuvo::Platform
{

/// Brings a stream of samples to another rate, in straight lines between them. Blocks join without a seam.
class Resampler
{
public:
    /// Rates below 1 throw.
    Resampler(int fromRate, int toRate);

    /// The room that a block of `count` samples may need.
    int MaxOutput(int count) const;
    /// How many it wrote.
    int Push(std::span<const int16_t> in, std::span<int16_t> out);
    /// The next block begins a new stream.
    void Reset();

private:
    int _fromRate, _toRate;
    double _step;
    /// In the next block. The stream runs one sample late: 0 is the last one of the block before.
    double _pos = 0.0;
    int16_t _last = 0;
    bool _primed = false;
};

}
