#pragma once

#include "base/Math.h"

/// Where the plot lies in the world: one cell is one metre.
namespace Zuvo::Games::Creative::PlotSpace
{

/// The lower corner of cell (0, 0, 0).
inline constexpr Vec3 Origin{-17.5f, 0.0f, -17.5f};
/// The middle of where players arrive.
inline constexpr Vec3 Landing{-7.5f, 0.0f, -16.5f};

// People, who may be in the way of blocks
inline constexpr float EyeHeight = 1.4f;
inline constexpr float BodyHeight = 1.8f;
inline constexpr float BodyRadius = 0.36f;
inline constexpr float Sole = 0.01f;    ///< Metres that feet may lie below what they stand on: physics isn't more exact than that.
inline constexpr float Reach = 7.5f;    ///< Metres from the eye to the middle of a cell.

inline Vec3 CellCenter(const Int3& cell) { return Vec3(cell) + 0.5f + Origin; }
/// Also outside the plot.
inline Int3 CellAt(const Vec3& position) { return Int3(glm::floor(position - Origin)); }
/// Four places in a row, used in turn.
inline Vec3 Spawn(int index) { return Landing + Vec3((static_cast<float>(index % 4) - 1.5f) * 0.55f, 0.05f, 0.0f); }

inline bool InReach(const Vec3& feet, const Int3& cell)
{
    return glm::distance(feet + Up * EyeHeight, CellCenter(cell)) <= Reach;
}
/// Some part of whoever stands there is in the cell, above or below it.
inline bool IsOver(const Vec3& feet, const Int3& cell)
{
    const Vec3 center = CellCenter(cell);
    const Vec2 gap = glm::max(glm::abs(Vec2(feet.x - center.x, feet.z - center.z)) - 0.5f, Vec2(0.0f));
    return glm::dot(gap, gap) < BodyRadius * BodyRadius;
}
/// Somebody who stands there would be stuck in a block of that cell.
inline bool Touches(const Vec3& feet, const Int3& cell)
{
    const float bottom = CellCenter(cell).y - 0.5f;
    return bottom + 1.0f > feet.y + Sole && bottom < feet.y + BodyHeight && IsOver(feet, cell);
}

}
