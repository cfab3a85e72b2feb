#include "games/vantorbel/logic/OpenGround.h"

#include <algorithm>
#include <cmath>

#include "games/vantorbel/logic/ClashArenas.h"

namespace Zuvo::Games::Vantorbel::Logic
{

using Platform::Logic::FlatBox;

namespace
{

// Metres
constexpr float Cell = 0.25f;
constexpr float Slack = 0.05f;    ///< Bodies that touch something stand free.

}

OpenGround::OpenGround(const ClashArena& arena, std::span<const FlatBox> barriers, float radius, const Vec3& from)
    : _halfX(arena.HalfX), _halfZ(arena.HalfZ), _columns(static_cast<int>(std::ceil(2 * _halfX / Cell))),
      _rows(static_cast<int>(std::ceil(2 * _halfZ / Cell))), _cells(static_cast<size_t>(_columns * _rows))
{
    const float near = radius - Slack;
    for (const ArenaBox& box : arena.AllCover())
        Block(box.Footprint(), near);
    for (const FlatBox& barrier : barriers)
        Block(barrier, near);
    for (const int team : {0, 1})
        Block(FlatBox::Around(arena.Core(team), 0, 0), ClashArenas::CoreRadius + near);
    Flood(Column(from.x), Row(from.z));
}

int OpenGround::Column(float x) const
{
    return std::clamp(static_cast<int>((x + _halfX) / Cell), 0, _columns - 1);
}

int OpenGround::Row(float z) const
{
    return std::clamp(static_cast<int>((z + _halfZ) / Cell), 0, _rows - 1);
}

Vec3 OpenGround::Middle(int column, int row) const
{
    return {(static_cast<float>(column) + 0.5f) * Cell - _halfX, 0.0f, (static_cast<float>(row) + 0.5f) * Cell - _halfZ};
}

void OpenGround::Block(const FlatBox& box, float near)
{
    for (int row = Row(box.MinZ - near); row <= Row(box.MaxZ + near); ++row)
        for (int column = Column(box.MinX - near); column <= Column(box.MaxX + near); ++column)
            if (box.DistanceTo(Middle(column, row)) < near)
                At(column, row) = Ground::Blocked;
}

void OpenGround::Flood(int column, int row)
{
    std::vector<std::pair<int, int>> open;
    const auto reach = [&](int x, int z)
    {
        if (x < 0 || z < 0 || x >= _columns || z >= _rows || At(x, z) != Ground::Free)
            return;
        At(x, z) = Ground::Reached;
        open.emplace_back(x, z);
    };
    reach(column, row);
    while (!open.empty())
    {
        const auto [x, z] = open.back();
        open.pop_back();
        reach(x + 1, z);
        reach(x - 1, z);
        reach(x, z + 1);
        reach(x, z - 1);
    }
}

bool OpenGround::Reaches(const Vec3& place) const
{
    // Whoever leans on something may stand in a cell whose middle is too near to it.
    for (int row = Row(place.z - Cell); row <= Row(place.z + Cell); ++row)
        for (int column = Column(place.x - Cell); column <= Column(place.x + Cell); ++column)
            if (_cells[static_cast<size_t>(row * _columns + column)] == Ground::Reached)
                return true;
    return false;
}

}
