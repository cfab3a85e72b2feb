#pragma once

#include <array>
#include <optional>
#include <span>
#include <vector>

#include "games/gloamforge/logic/world/VoxelGrid.h"

namespace Zuvo::Games::Gloamforge
{

/// Where to find the blocks that have a model, a light or a sound of their own: by kind, in the order they came.
class SpecialCells
{
public:
    static bool Holds(Logic::Block block);

    const std::vector<Logic::Cell>& Of(Logic::Block block) const { return _cells[static_cast<size_t>(block)]; }
    /// Each must be new, and have been there.
    void Add(const Logic::Cell& cell, Logic::Block block) { _cells[static_cast<size_t>(block)].push_back(cell); }
    void Remove(const Logic::Cell& cell, Logic::Block block) { std::erase(_cells[static_cast<size_t>(block)], cell); }

private:
    std::array<std::vector<Logic::Cell>, Logic::Blocks::Count> _cells;
};

/// The one whose middle is nearest to a point, and nearer than that.
std::optional<Logic::Cell> NearestOf(std::span<const Logic::Cell> cells, const Vec3& point, float within);
/// Any of those whose middle is that near.
std::optional<Logic::Cell> RandomNear(std::span<const Logic::Cell> cells, const Vec3& point, float within);

/// A cell's neighbours: east, west, north, south, above, below.
inline constexpr Logic::Cell Sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {0, 1, 0}, {0, -1, 0}};
inline constexpr std::span<const Logic::Cell> FlatSides{Sides, 4};
inline Vec3 WayOf(const Logic::Cell& side) { return Vec3(side.X, side.Y, side.Z); }

}
