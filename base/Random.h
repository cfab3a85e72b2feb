#pragma once

#include <cstdint>

#include "base/Math.h"

namespace Zuvo
{

/// Chance for what players see but rules never read: effects, decoration, posters. The same seed gives the same sequence
/// on every machine. Game rules draw from SimRandom, whose sequence is fixed for ever.
class Random
{
public:
    explicit Random(uint64_t seed = 0x5DEECE66D) : _state(seed) {}

    /// The one that effects share.
    static Random& Shared();

    uint64_t Next();
    /// 0 up to but not including 1.
    double NextDouble() { return static_cast<double>(Next() >> 11) * 0x1p-53; }
    float NextFloat() { return static_cast<float>(Next() >> 40) * 0x1p-24f; }
    /// 0 up to but not including n; 0 for an n below 1.
    int Below(int n) { return n <= 0 ? 0 : static_cast<int>(Next() % static_cast<uint64_t>(n)); }
    float Range(float min, float max) { return min + (max - min) * NextFloat(); }
    int Range(int min, int maxExclusive) { return min + Below(maxExclusive - min); }
    Vec3 InsideUnitBall();
    Vec2 InsideUnitDisc();
    Quat Rotation();

private:
    uint64_t _state;
};

/// Smooth noise over the plane, about 0..1 around 0.5, which it is at every whole-numbered point. For flicker and backdrops:
/// one coordinate runs with time, the other is a seed.
float Noise(float x, float y);

}
