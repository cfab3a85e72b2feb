#pragma once

#include <array>
#include <optional>
#include <span>
#include <string_view>

#include "games/quillnap/logic/economy/HillForms.h"
#include "games/quillnap/logic/economy/Species.h"

/// All species. Their order is part of the protocol: new ones go to the end.
namespace Zuvo::Games::Quillnap::Logic::SpeciesCatalog
{

inline constexpr int Count = 158;
inline constexpr uint16_t None = 65535;    ///< travels where there is no species
inline constexpr int BiomeCount = 10;      ///< of the valley
inline constexpr int AllBiomeCount = 13;
inline constexpr int PerBiome = 8, HillSlots = 16, PerDimensionBiome = 6;
inline constexpr int PerBanner = 5, BannerCount = 3, LabBannerCount = 3;
inline constexpr int ExtinctCount = 6, HollowCount = 5;

extern const std::array<Species, Count> All;

/// Null for an id or index that names none.
const Species* ById(std::string_view id);
const Species* At(int index);
/// -1 for an id that names none.
int Index(std::string_view id);

// What the nests of a biome lay. The hill has 16 slots: 0 to 7 are its light pool, 8 to 15 its shadow pool. These throw
// `std::out_of_range` for anything that isn't a biome.
int FirstOf(int biome);
int SlotsOf(int biome);
const Species& Slot(int biome, int slot);
std::span<const Species> OfBiome(int biome);
/// -1 for a species without a biome.
int SlotOf(const Species* species);
std::span<const Species> HillPool(HillForm form);
/// Which half of the hill a species belongs to; none for all others.
std::optional<HillForm> PoolOf(const Species* species);
/// Null for the merged form.
const Species* HillDivine(HillForm form);

/// What the rare egg of a cycle may hold besides the biome's own: divine and secret ones.
std::span<const Species> Specials(Rarity rarity);

// Banners of rift eggs and of lab eggs: five species each, the rarest last. A banner beyond 0..2 throws `std::out_of_range`.
std::span<const Species> Banner(int banner);
std::span<const Species> LabBanner(int banner);
/// The banner that lists a species and its place there, or -1.
int BannerOf(const Species* species);
int BannerSlotOf(const Species* species);
int LabBannerOf(const Species* species);
int LabBannerSlotOf(const Species* species);

// Species that the rules speak of by name
extern const Species& Archon;
extern const Species& Burner;
extern const Species& Aetheron;
extern const Species& StormGolem;
extern const Species& Chompy;
extern const Species& Prototype;
extern const Species& WhiskEternal;
extern const Species& GlimmerCricket;
extern const Species& Echo;
extern const std::span<const Species, ExtinctCount> Extinct;
extern const std::span<const Species, HollowCount> Hollow;    ///< of the giant pumpkin's egg

}
