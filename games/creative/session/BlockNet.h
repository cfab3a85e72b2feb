#pragma once

#include <cstdint>

#include "base/Math.h"
#include "games/creative/logic/PlotOp.h"

namespace Zuvo::Games::Creative
{

/// A block on its way to the clients. It travels byte by byte.
struct BlockNet
{
    int32_t Id = 0;
    uint8_t X = 0, Y = 0, Z = 0;
    uint8_t Kind = 0;    ///< Its place in PlotRules::Kinds.
    uint8_t Rot = 0;     ///< Quarter turns.

    static BlockNet From(const Logic::PlotBlock& block);
    Int3 Cell() const { return {X, Y, Z}; }

    bool operator==(const BlockNet&) const = default;
};
static_assert(sizeof(BlockNet) == 12);

}
