#pragma once

#include <cstdint>
#include <string_view>

namespace Zuvo::Games::Quillnap::Logic
{

enum class Rarity : uint8_t { Common, Uncommon, Rare, Epic, Legendary, Mythic, Divine, Secret, Eternal };

/// How a pet is built and sounds.
enum class Family : uint8_t { Bird, Small, Hoofed, Big, Reptile, Bug, Spirit, Fish };

/// Where its eggs come from.
enum class SpeciesSource : uint8_t
{
    Nest, RareCycle, Rift, HillDivine, Shrine, LabBanner, Experiment, Extinct, MechMastery, MushroomRing, GiantPumpkin, Echo,
};

/// One kind of pet.
struct Species
{
    static constexpr uint8_t SpecialBiome = 255;

    uint16_t Index;         ///< place in the catalogue: what travels and what the album counts
    std::string_view Id;    ///< what a saved farm holds
    uint8_t Biome;          ///< whose nests lay it; `SpecialBiome` for none
    Logic::Rarity Rarity;
    Logic::Family Family;
    SpeciesSource Source;
    uint32_t Colour, Accent;    ///< 0xRRGGBB
    std::string_view En, Fa;

    constexpr bool Special() const { return Biome == SpecialBiome; }
    constexpr bool Rift() const { return Source == SpeciesSource::Rift; }
    constexpr bool Lab() const { return Source == SpeciesSource::LabBanner; }
};

}
