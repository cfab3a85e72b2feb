#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "games/vantorbel/logic/ClashArena.h"

namespace Zuvo::Games::Vantorbel::Logic
{

/// Where one gets on foot when some barriers can't be shot down: nobody may be walled in by their own team.
class OpenGround
{
public:
    /// As seen from that place. Bodies are round, `radius` metres wide to each side.
    OpenGround(const ClashArena& arena, std::span<const Platform::Logic::FlatBox> barriers, float radius, const Vec3& from);

    bool Reaches(const Vec3& place) const;

private:
    enum class Ground : uint8_t
    {
        Free,
        Blocked,
        Reached
    };

    int Column(float x) const;
    int Row(float z) const;
    Vec3 Middle(int column, int row) const;
    Ground& At(int column, int row) { return _cells[static_cast<size_t>(row * _columns + column)]; }
    /// What lies that near to the box.
    void Block(const Platform::Logic::FlatBox& box, float near);
    void Flood(int column, int row);

    float _halfX, _halfZ;
    int _columns, _rows;
    std::vector<Ground> _cells;
};

}
