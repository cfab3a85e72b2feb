#pragma once

#include <cstdint>

namespace Zuvo::Games::Quillnap::Logic
{

/// A number that a room's seed fixes for each night or block of days, so that every machine knows what comes without being
/// told. The key keeps one use apart from another.
constexpr uint64_t RoomDice(uint64_t seed, uint64_t key, int number)
{
    uint64_t x = (seed ^ key) + static_cast<uint64_t>(number > 0 ? number : 0) * 0x9E3779B97F4A7C15;
    x = (x ^ (x >> 30)) * 0xBF58476D1CE4E5B9;
    x = (x ^ (x >> 27)) * 0x94D049BB133111EB;
    return x ^ (x >> 31);
}

}
