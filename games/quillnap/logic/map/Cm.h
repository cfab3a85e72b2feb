#pragma once

#include <cstdint>
#include <span>

#include "base/Math.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// A point or circle in whole centimetres. Maps are generated in these alone: integers come out the same on every machine.
struct Cm
{
    int X = 0, Z = 0, R = 0;

    constexpr Vec3 ToMetres() const { return {static_cast<float>(X) / 100.0f, 0.0f, static_cast<float>(Z) / 100.0f}; }
    constexpr float Radius() const { return static_cast<float>(R) / 100.0f; }
    bool operator==(const Cm&) const = default;
};

constexpr int64_t Sq(int64_t v) { return v * v; }
constexpr int64_t DistSq(int x0, int z0, int x1, int z1) { return Sq(int64_t(x1) - x0) + Sq(int64_t(z1) - z0); }
constexpr int64_t DistSq(const Cm& a, const Cm& b) { return DistSq(a.X, a.Z, b.X, b.Z); }

/// The largest whole number whose square is not above n.
int IntSqrt(int64_t n);
/// Whether a point lies nearer than r to the segment from a to b.
bool SegmentWithin(const Cm& a, const Cm& b, const Cm& p, int r);

/// Whether a point lies at least `gap` from the rim of every circle.
bool ClearOf(std::span<const Cm> circles, int x, int z, int gap);
inline bool ClearOf(const Cm& circle, int x, int z, int gap) { return ClearOf(std::span(&circle, 1), x, z, gap); }

/// The middle of them all.
Cm Centroid(std::span<const Cm> points);

/// Metres of a float to centimetres, halves to the even one.
inline int ToCm(float metres) { return RoundToInt(metres * 100.0f); }

/// Ground distance from a point to the segment from a to b, in metres.
float SegmentDistance(const Vec3& a, const Vec3& b, const Vec3& point);

}
