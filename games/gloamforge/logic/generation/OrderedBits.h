#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

/// Millions of candidates of which any can be drawn with equal chance, and which come and go: lines of bits with a tree of
/// their counts, so the k-th one is found without a walk over all.
class OrderedBits
{
public:
    struct Place
    {
        int Line, Bit;
    };

    OrderedBits(int lines, int bitsPerLine);

    /// Fills without counting; `Build` must follow.
    void Put(int line, int bit) { Word(line, bit) |= Mask(bit); }
    void Build();

    void Set(int line, int bit, bool on);
    int Count() const { return _count; }
    /// The k-th from 0, line by line. std::out_of_range beyond `Count`.
    Place Find(int k) const;

private:
    static uint64_t Mask(int bit) { return uint64_t(1) << (bit & 63); }
    uint64_t& Word(int line, int bit) { return _bits[static_cast<size_t>(line) * _words + (bit >> 6)]; }

    int _lines, _words;
    std::vector<uint64_t> _bits;
    std::vector<int> _tree;    ///< a binary indexed tree over the lines' counts, from 1
    int _step = 1;             ///< the largest power of two not above the lines
    int _count = 0;
};

}
