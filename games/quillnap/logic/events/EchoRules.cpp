/*
 * Reads from a farm's mask which memories are found and which is next.
 */
#include "games/quillnap/logic/events/EchoRules.h"

#include <bit>

namespace Zuvo::Games::Quillnap::Logic::EchoRules
{

int Count(int mask) { return std::popcount(static_cast<unsigned>(mask & AllMemories)); }

int Next(int mask)
{
    // Mask 5 leaves 26, whose lowest set bit is 1: the bone.
    const int missing = AllMemories & ~mask;
    return missing == 0 ? -1 : std::countr_zero(static_cast<unsigned>(missing));
}

EggSpace SpaceOf(int memory) { return memory >= 0 && memory < MemoryCount ? Memories[memory].Space : EggSpace::Dimension; }

}
