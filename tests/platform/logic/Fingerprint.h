#pragma once

#include <bit>
#include <cstdint>
#include <vector>

#include "base/Math.h"

namespace Zuvo::Platform::Testing
{

/// Of what server and phones build alike, to the last bit.
class Fingerprint
{
public:
    template <typename... T>
    void Add(const T&... values)
    {
        (Mix(values), ...);
    }
    uint64_t Value = 0xCBF29CE484222325u;

private:
    void Mix(float v)
    {
        for (uint32_t bits = std::bit_cast<uint32_t>(v == 0.0f ? 0.0f : v), i = 0; i < 4; ++i, bits >>= 8)
            Value = (Value ^ (bits & 255)) * 0x100000001B3u;
    }
    void Mix(const Vec3& v) { Add(v.x, v.y, v.z); }
};

}
