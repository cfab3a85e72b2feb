/*
 * Keeps int keys and values in one flat hash table with linear probing. A slot is taken only while
 * its stamp equals the map's, so Clear just moves on to the next stamp and leaves old data lying.
 * Set keeps at least half the slots free, which is what ends the probing loops.
 */
#pragma once

#include <cstdint>
#include <utility>
#include <vector>

namespace Zuvo::Games::Gloamforge::Logic
{

/// Cell indices to numbers. Emptying it is free, so one map serves thousands of searches.
class CellMap
{
public:
    int Count() const { return _count; }

    void Clear()
    {
        _count = 0;
        // When the stamp wraps to 0, the mark of a fresh slot, old stamps would come round again
        // and revive dead entries, so the slots are wiped.
        if (++_stamp != 0)
            return;
        for (Slot& slot : _slots)
            slot.Stamp = 0;
        _stamp = 1;
    }

    /// The number kept for a cell, or none.
    const int* Find(int cell) const
    {
        for (uint32_t i = Home(cell); _slots[i].Stamp == _stamp; i = (i + 1) & Mask())
            if (_slots[i].Key == cell)
                return &_slots[i].Value;
        return nullptr;
    }
    int* Find(int cell) { return const_cast<int*>(std::as_const(*this).Find(cell)); }
    bool Has(int cell) const { return Find(cell) != nullptr; }

    void Set(int cell, int value)
    {
        uint32_t i = Home(cell);
        for (; _slots[i].Stamp == _stamp; i = (i + 1) & Mask())
            if (_slots[i].Key == cell)
            {
                _slots[i].Value = value;
                return;
            }
        _slots[i] = {cell, value, _stamp};
        if (2 * ++_count > static_cast<int>(_slots.size()))
            Grow();
    }

private:
    struct Slot
    {
        int Key = 0, Value = 0;
        uint32_t Stamp = 0;    ///< Taken when it is the map's own.
    };

    uint32_t Mask() const { return static_cast<uint32_t>(_slots.size()) - 1; }
    uint32_t Home(int cell) const { return (static_cast<uint32_t>(cell) * 0x9E3779B9u) >> _shift; }

    void Grow()
    {
        std::vector<Slot> old(_slots.size() * 2);
        old.swap(_slots);
        // Home keeps the top 32 - _shift bits, 10 for 1024 slots, so each doubling needs one more.
        --_shift;
        _count = 0;
        const uint32_t taken = std::exchange(_stamp, 1);
        for (const Slot& slot : old)
            if (slot.Stamp == taken)
                Set(slot.Key, slot.Value);
    }

    std::vector<Slot> _slots = std::vector<Slot>(1024);
    int _shift = 22;
    uint32_t _stamp = 1;
    int _count = 0;
};

}
