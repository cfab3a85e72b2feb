#pragma once

#include <string_view>

#include "games/quillnap/logic/map/Spaces.h"

/// Five things that a lost dog remembers. Whoever finds all gets its egg. A farm holds them as bits of a mask.
namespace Zuvo::Games::Quillnap::Logic::EchoRules
{

inline constexpr int MemoryCount = 5, AllMemories = 31, EggBit = 32, MaxMask = 63;
inline constexpr float PickupReach = 1.5f;

struct Memory
{
    std::string_view Id;
    EggSpace Space;
    std::string_view En, Fa;
};
inline constexpr Memory Memories[MemoryCount] = {
    {"ball", EggSpace::Main, "Ball", "توپ"},
    {"bone", EggSpace::Dimension, "Bone", "استخوان"},
    {"collar", EggSpace::Dimension, "Collar", "قلاده"},
    {"blanket", EggSpace::Dimension, "Little blanket", "پتوی کوچک"},
    {"photo", EggSpace::Hollow, "Photo", "عکس"},
};

constexpr bool Has(int mask, int memory) { return memory >= 0 && memory < MemoryCount && (mask >> memory & 1) != 0; }
int Count(int mask);
/// The first one missing, or -1.
int Next(int mask);
constexpr bool EggGiven(int mask) { return (mask & EggBit) != 0; }
constexpr bool EggDue(int mask) { return (mask & AllMemories) == AllMemories && !EggGiven(mask); }
EggSpace SpaceOf(int memory);

}
