#pragma once

#include <cstdint>
#include <initializer_list>

/// The only chance in static art: a hash of numbers that name a part, so that every phone draws the same valley.
namespace Zuvo::Games::Quillnap::ArtHash
{

constexpr uint32_t Of(int a, int b, int c)
{
    uint32_t x = 0x811C9DC5u;
    for (const int value : {a, b, c})
        x = (x ^ static_cast<uint32_t>(value)) * 16777619u;
    x = (x ^ (x >> 13)) * 0x5BD1E995u;
    return x ^ (x >> 15);
}

/// 0 to below 1, from the low 24 bits. Shift a hash to get another number out of it.
constexpr float Unit(uint32_t hash) { return static_cast<float>(hash & 0xFFFFFF) / 16777216.0f; }
/// −1 to below 1.
constexpr float Signed(uint32_t hash) { return Unit(hash) * 2.0f - 1.0f; }

// The n-th number out of a hash, over the whole range and independent of the others
/// 0 to below 1.
constexpr float Chance(uint32_t hash, int n) { return Unit(Of(static_cast<int>(hash), n, 5153)); }
/// −1 to below 1.
constexpr float Sway(uint32_t hash, int n) { return Chance(hash, n) * 2.0f - 1.0f; }

}
