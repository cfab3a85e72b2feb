#pragma once

#include <cstdlib>
#include <new>

#include "base/ThreadSeconds.h"

// What one step of a simulation costs. Include it in one file of a program: it replaces the program's operator new.

static long allocations = 0;

// Not inlined, or the compiler takes the pair for a mismatch.
[[gnu::noinline]] void* operator new(size_t size)
{
    ++allocations;
    if (void* memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

using Zuvo::ThreadSeconds;    // Other programs on the machine must not count as slow steps.
