/*
 * Counts requests for memory by sending both operator new and Bullet's allocator through one
 * wrapper around malloc. Freeing leaves the count as it is.
 */
#include "engine/physics/Allocations.h"

#include <atomic>
#include <cstdlib>
#include <new>

#include <LinearMath/btAlignedAllocator.h>

namespace
{

std::atomic<int> Count;

void* Allocate(size_t size)
{
    ++Count;
    return std::malloc(size);
}

// The collision trees don't ask operator new.
const bool Counted = (btAlignedAllocSetCustom(Allocate, std::free), true);

}

int Zuvo::AllocationCount()
{
    return Count;
}

void* operator new(size_t size)
{
    if (void* memory = Allocate(size))
        return memory;
    throw std::bad_alloc();
}
// The memory came from malloc, so free has to take it back.
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
