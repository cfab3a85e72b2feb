/*
 * Packs one flag per cell into 64-bit words; nothing checks the range, so an index must lie within
 * the constructed size.
 */
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

/// One bit a cell of a grid.
class CellSet
{
public:
    explicit CellSet(int cells) : _words((static_cast<size_t>(cells) + 63) / 64) {}

    void Add(int cell) { _words[cell >> 6] |= uint64_t(1) << (cell & 63); }
    bool Has(int cell) const { return _words[cell >> 6] >> (cell & 63) & 1; }

private:
    std::vector<uint64_t> _words;
};

}
