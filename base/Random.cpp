#include "base/Random.h"

namespace Zuvo
{

Random& Random::Shared()
{
    static Random random;
    return random;
}

uint64_t Random::Next()
{
    // SplitMix64.
    uint64_t z = _state += 0x9E3779B97F4A7C15u;
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9u;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EBu;
    return z ^ (z >> 31);
}

Vec3 Random::InsideUnitBall()
{
    for (;;)
        if (const Vec3 p{Range(-1.0f, 1.0f), Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)}; glm::dot(p, p) <= 1.0f)
            return p;
}

Vec2 Random::InsideUnitDisc()
{
    const float angle = NextFloat() * 2.0f * Pi, distance = std::sqrt(NextFloat());
    return {std::cos(angle) * distance, std::sin(angle) * distance};
}

Quat Random::Rotation()
{
    const float u = NextFloat(), a = NextFloat() * 2.0f * Pi, b = NextFloat() * 2.0f * Pi;
    const float near = std::sqrt(1.0f - u), far = std::sqrt(u);
    return Quat(near * std::sin(a), near * std::cos(a), far * std::sin(b), far * std::cos(b));
}

float Noise(float x, float y)
{
    const auto corner = [](int ix, int iy, float dx, float dy)
    {
        const uint64_t hash = Random((static_cast<uint64_t>(static_cast<uint32_t>(ix)) << 32) | static_cast<uint32_t>(iy)).Next();
        const float angle = static_cast<float>(hash >> 40) * (0x1p-24f * 2.0f * Pi);
        return std::cos(angle) * dx + std::sin(angle) * dy;
    };
    const float fx = std::floor(x), fy = std::floor(y);
    const int ix = static_cast<int>(fx), iy = static_cast<int>(fy);
    const float dx = x - fx, dy = y - fy;
    const auto fade = [](float t) { return t * t * t * (t * (t * 6.0f - 15.0f) + 10.0f); };
    const float u = fade(dx), v = fade(dy);
    const float low = corner(ix, iy, dx, dy) * (1.0f - u) + corner(ix + 1, iy, dx - 1.0f, dy) * u;
    const float high = corner(ix, iy + 1, dx, dy - 1.0f) * (1.0f - u) + corner(ix + 1, iy + 1, dx - 1.0f, dy - 1.0f) * u;
    return 0.5f + (low * (1.0f - v) + high * v) * 0.7071f;
}

}
