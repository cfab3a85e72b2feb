#pragma once

#include <cstdint>

#include "games/vantorbel/world/ClashMap.h"

namespace Zuvo::Games::Vantorbel
{

/// A standing barrier, as it travels.
struct BarrierNet
{
    int32_t Id = 0;        ///< From 1 on, never used twice in a session.
    int16_t X = 0;         ///< Its middle, in decimetres.
    int16_t Z = 0;         ///< Its middle, in decimetres.
    uint8_t Rot = 0;       ///< Quarter turns about the vertical, 0 to 3.
    uint8_t Team = 0;
    uint8_t Hp = 0;        ///< Rounded up.

    Vec3 Position() const { return {static_cast<float>(X) / 10.0f, ClashMap::BarrierSize.y / 2, static_cast<float>(Z) / 10.0f}; }
    /// It stands along the axes, whatever its turn.
    Platform::Logic::FlatBox Footprint() const
    {
        const Vec3& size = ClashMap::BarrierSize;
        return Platform::Logic::FlatBox::Around(Position(), Rot % 2 == 1 ? size.z : size.x, Rot % 2 == 1 ? size.x : size.z);
    }
    float Heading() const { return static_cast<float>(Rot) * 90.0f; }
    bool IsAtPlaceOf(const BarrierNet& other) const { return X == other.X && Z == other.Z && Rot == other.Rot; }
    bool operator==(const BarrierNet&) const = default;
};
static_assert(sizeof(BarrierNet) == 12);

}
