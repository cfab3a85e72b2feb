/*
 * Keeps a table of bits and finds its k-th set one in line order without counting through every
 * line. Beside the raw words stands a tree of partial sums over the lines: Build makes it anew
 * from the words, Set keeps both in step, and Find descends it and then reads a single line.
 */
#include "games/gloamforge/logic/generation/OrderedBits.h"

#include <algorithm>
#include <bit>
#include <stdexcept>

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

OrderedBits::OrderedBits(int lines, int bitsPerLine)
    : _lines(std::max(0, lines)), _words(std::max(1, (bitsPerLine + 63) / 64)), _bits(static_cast<size_t>(_lines) * _words),
      _tree(static_cast<size_t>(_lines) + 1),
      _step(_lines < 2 ? 1 : static_cast<int>(std::bit_floor(static_cast<unsigned>(_lines))))
{
}

void OrderedBits::Build()
{
    std::fill(_tree.begin(), _tree.end(), 0);
    _count = 0;
    for (int line = 0; line < _lines; ++line)
    {
        for (int word = 0; word < _words; ++word)
            _tree[line + 1] += std::popcount(_bits[static_cast<size_t>(line) * _words + word]);
        _count += _tree[line + 1];
    }
    // In rising order each finished sum is passed on once, so one pass is enough. The total is
    // taken earlier, while an entry still holds one line alone.
    for (int i = 1; i <= _lines; ++i)
        if (const int above = i + (i & -i); above <= _lines)
            _tree[above] += _tree[i];
}

void OrderedBits::Set(int line, int bit, bool on)
{
    uint64_t& word = Word(line, bit);
    if (((word & Mask(bit)) != 0) == on)
        return;
    word ^= Mask(bit);
    const int change = on ? 1 : -1;
    _count += change;
    for (int i = line + 1; i <= _lines; i += i & -i)
        _tree[i] += change;
}

OrderedBits::Place OrderedBits::Find(int k) const
{
    // k counts from 0. With 2, 0 and 3 bits in three lines, k = 2 skips two lines at once, as
    // _tree[2] is 2, and ends at the first bit of the third.
    int line = 0;
    for (int step = _step; step > 0; step >>= 1)
        if (line + step <= _lines && _tree[line + step] <= k)
        {
            line += step;
            k -= _tree[line];
        }
    for (int word = 0; word < _words && line < _lines; ++word)
    {
        uint64_t bits = _bits[static_cast<size_t>(line) * _words + word];
        if (const int here = std::popcount(bits); here <= k)
        {
            k -= here;
            continue;
        }
        for (; k > 0; --k)
            bits &= bits - 1;
        return {line, word * 64 + std::countr_zero(bits)};
    }
    throw std::out_of_range("k");
}

}
