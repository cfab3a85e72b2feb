#pragma once

#include <cstdint>
#include <string>

namespace Zuvo::Games::Quillnap::Logic
{

enum class EggKind : uint8_t;
enum class Rarity : uint8_t;

/// An egg in a player's hands: out of a nest, or stolen from a farm's incubator.
struct CarriedEgg
{
    int Species = -1;    ///< catalogue index
    Logic::Rarity Rarity{};
    int Biome = 0;
    int From = 0;              ///< nest index, or what `FarmFrom` made of a plot and a slot
    float Remaining = 0.0f;    ///< seconds of incubation left; they stand still while it is carried
    bool Rare = false;         ///< the room's rare egg
    std::string Owner;         ///< user whose farm it was taken from; empty for a nest egg
    double TakenAt = 0.0;      ///< room time of the theft
    EggKind Kind{};
    bool Infested = false;
    bool Luminous = false;

    static constexpr int FarmFrom(int plot, int slot) { return ~(plot * 8 + slot); }

    bool FromNest() const { return From >= 0; }
    int FromPlot() const { return FromNest() ? -1 : ~From >> 3; }
    int FromSlot() const { return FromNest() ? -1 : ~From & 7; }
};

}
