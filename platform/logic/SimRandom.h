#pragma once

#include <cstdint>
#include <string_view>

#include "base/Math.h"

namespace Zuvo::Platform::Logic
{

/// The deterministic generator of every simulation and world: the same seed and calls give the same draws, bit for bit, on
/// every machine. Each draw takes one step of the state, `InsideCircleXZ` two, an empty integer range none; whoever must
/// stay in step with another machine makes the same calls in the same order.
class SimRandom
{
public:
    explicit SimRandom(uint64_t seed) : _state(seed != 0 ? seed : 0x9E3779B97F4A7C15u) {}

    uint64_t NextULong()
    {
        _state ^= _state >> 12;
        _state ^= _state << 25;
        _state ^= _state >> 27;
        return _state * 0x2545F4914F6CDD1Du;
    }

    /// 0 up to but not including 1.
    float NextFloat() { return static_cast<float>(NextULong() >> 40) * 0x1p-24f; }

    float Range(float min, float max) { return (max - min) * NextFloat() + min; }

    int Range(int min, int maxExclusive)
    {
        if (maxExclusive <= min)
            return min;
        return min + static_cast<int>(NextULong() % static_cast<uint64_t>(int64_t(maxExclusive) - min));
    }

    bool Chance(float p) { return NextFloat() < p; }

    /// A uniform point of the disc around center, at its height.
    Vec3 InsideCircleXZ(const Vec3& center, float radius);

    /// 64-bit FNV-1a over the text's UTF-16 units.
    static uint64_t SeedFrom(std::string_view text);

private:
    uint64_t _state;
};

}
