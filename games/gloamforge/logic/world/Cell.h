#pragma once

#include <functional>
#include <string>

#include "base/Math.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// One cubic metre of a stage: x east, y up, z north.
struct Cell
{
    int X = 0, Y = 0, Z = 0;

    /// The cell that a point lies in. A point that isn't a number lies in a cell that no stage has.
    static Cell Of(const Vec3& point) { return {Floor(point.x), Floor(point.y), Floor(point.z)}; }

    constexpr Cell Offset(int dx, int dy, int dz) const { return {X + dx, Y + dy, Z + dz}; }
    Vec3 Center() const { return Vec3(X + 0.5f, Y + 0.5f, Z + 0.5f); }
    /// Where a body stands in it: the middle of its floor.
    Vec3 Feet() const { return Vec3(X + 0.5f, static_cast<float>(Y), Z + 0.5f); }

    friend constexpr bool operator==(const Cell&, const Cell&) = default;
    friend constexpr Cell operator+(const Cell& a, const Cell& b) { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z}; }

private:
    static int Floor(float v) { return static_cast<int>(std::floor(std::max(-1e9f, std::min(1e9f, v)))); }
};

constexpr int SquaredDistance(const Cell& a, const Cell& b)
{
    const int x = a.X - b.X, y = a.Y - b.Y, z = a.Z - b.Z;
    return x * x + y * y + z * z;
}

/// "(3,40,-2)"
inline std::string ToText(const Cell& c)
{
    return "(" + std::to_string(c.X) + "," + std::to_string(c.Y) + "," + std::to_string(c.Z) + ")";
}

}

template <>
struct std::hash<Zuvo::Games::Gloamforge::Logic::Cell>
{
    size_t operator()(const Zuvo::Games::Gloamforge::Logic::Cell& c) const noexcept
    {
        return static_cast<uint32_t>(c.X) * 73856093u ^ static_cast<uint32_t>(c.Y) * 19349663u ^
               static_cast<uint32_t>(c.Z) * 83492791u;
    }
};
