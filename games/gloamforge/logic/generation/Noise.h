#pragma once

#include <cmath>
#include <cstdint>

#include "base/Math.h"

/// Numbers that every machine works out alike: no generator, no state, single precision in a fixed order.
namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

/// A column's own number in 0..1, 1 excluded.
inline float Hash(int x, int z, uint64_t seed)
{
    uint64_t v = seed ^ static_cast<uint32_t>(x) * 0x9E3779B97F4A7C15u ^ static_cast<uint32_t>(z) * 0xC2B2AE3D27D4EB4Fu;
    v ^= v >> 33;
    v *= 0xFF51AFD7ED558CCDu;
    v ^= v >> 33;
    v *= 0xC4CEB9FE1A85EC53u;
    v ^= v >> 33;
    return static_cast<float>(v >> 40) * 0x1p-24f;
}

/// 0 to 1 with soft ends.
constexpr float Smooth(float t)
{
    const float c = Clamp01(t);
    return c * c * (3.0f - (c + c));
}

/// Unlike Zuvo::Lerp it also goes beyond its ends.
constexpr float Lerp(float a, float b, float t)
{
    return (b - a) * t + a;
}

/// Hills of the plane: hashes at every `scale` cells and smooth slopes between them.
inline float Noise(float x, float z, float scale, uint64_t seed)
{
    const float gx = x / scale, gz = z / scale;
    const float floorX = std::floor(gx), floorZ = std::floor(gz);
    const int ix = static_cast<int>(floorX), iz = static_cast<int>(floorZ);
    const float tx = Smooth(gx - floorX), tz = Smooth(gz - floorZ);
    const float near = Lerp(Hash(ix, iz, seed), Hash(ix + 1, iz, seed), tx);
    const float far = Lerp(Hash(ix, iz + 1, seed), Hash(ix + 1, iz + 1, seed), tx);
    return Lerp(near, far, tz);
}
inline float Noise(int x, int z, float scale, uint64_t seed)
{
    return Noise(static_cast<float>(x), static_cast<float>(z), scale, seed);
}

/// Rolling land, −1..1: wide hills with smaller ones on them.
struct HillNoise
{
    uint64_t Wide, Middle, Fine;

    template <typename Generator>
    static HillNoise Draw(Generator& rng)
    {
        const uint64_t wide = rng.NextULong(), middle = rng.NextULong(), fine = rng.NextULong();
        return {wide, middle, fine};
    }
    float At(int x, int z) const
    {
        const float a = Noise(x, z, 12.0f, Wide), b = Noise(x, z, 6.0f, Middle), c = Noise(x, z, 3.0f, Fine);
        return (a + b * 0.5f + c * 0.2f) / 1.7f * 2.0f - 1.0f;
    }
};

// Math libraries differ in the last bit of a float's sine, but not in a double's first 24.
inline float Sin(float radians) { return static_cast<float>(std::sin(static_cast<double>(radians))); }
inline float Cos(float radians) { return static_cast<float>(std::cos(static_cast<double>(radians))); }

inline constexpr float FullTurn = 6.2831855f;
inline constexpr float HalfTurn = 3.1415927f;

}
