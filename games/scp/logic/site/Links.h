#pragma once

#include <array>
#include <bit>
#include <cstdint>

namespace Zuvo::Games::Scp::Logic
{

/// Sides of a cell or a maze node that are open towards the neighbour there.
enum class Links : uint8_t
{
    None = 0,
    North = 1,    ///< +z
    East = 2,     ///< +x
    South = 4,
    West = 8,
};
constexpr Links operator|(Links a, Links b) { return Links(uint8_t(a) | uint8_t(b)); }
constexpr Links operator&(Links a, Links b) { return Links(uint8_t(a) & uint8_t(b)); }
constexpr Links operator~(Links a) { return Links(~uint8_t(a) & 15); }
constexpr Links& operator|=(Links& a, Links b) { return a = a | b; }
constexpr Links& operator&=(Links& a, Links b) { return a = a & b; }

constexpr bool Has(Links links, Links side) { return (links & side) != Links::None; }
constexpr int Degree(Links links) { return std::popcount(uint8_t(links)); }

/// The order in which everything tries sides: sites depend on it.
inline constexpr std::array<Links, 4> Sides{Links::North, Links::East, Links::South, Links::West};

constexpr Links Opposite(Links side)
{
    switch (side)
    {
    case Links::North: return Links::South;
    case Links::East: return Links::West;
    case Links::South: return Links::North;
    default: return Links::East;
    }
}

/// One step to that side; nothing for anything but a single side.
constexpr int StepX(Links side) { return side == Links::East ? 1 : side == Links::West ? -1 : 0; }
constexpr int StepZ(Links side) { return side == Links::North ? 1 : side == Links::South ? -1 : 0; }

}
