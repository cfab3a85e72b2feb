/*
 * Turns the one long species table into the lists and lookups that the rules ask for. A biome,
 * hill pool or banner is a first row and a length, and the public functions hand out spans or
 * pointers into the table itself, so nothing is copied. The reverse questions, which slot or
 * banner a species has, subtract the same first row from its `Index`. Both directions therefore
 * rest on each row's `Index` being its place in the table, and on the row numbers here matching
 * the blocks there.
 */
#include "games/quillnap/logic/economy/SpeciesCatalog.h"

#include <algorithm>
#include <stdexcept>
#include <unordered_map>

namespace Zuvo::Games::Quillnap::Logic::SpeciesCatalog
{

namespace
{

/// Where a block of the table begins. Every list of species is a stretch of it.
struct Stretch
{
    // Both count rows of `All`, not bytes. `Of` hands them to `subspan`, which has the
    // precondition that the stretch lies within the table.
    int First, Count;
};
// The place in this list is the biome's number, and each `First` must be the row where that
// biome's block starts. Blocks need not touch: biome 5 ends at row 47, rows 48 to 50 belong to the
// rare egg, and biome 6 starts at 51.
constexpr Stretch Biomes[AllBiomeCount] = {
    {0, PerBiome},
    {8, PerBiome},
    {16, PerBiome},
    {24, PerBiome},
    {32, PerBiome},
    {40, PerBiome},
    {51, PerBiome},
    {59, PerBiome},
    {82, HillSlots},
    {125, PerBiome},
    {134, PerDimensionBiome},
    {140, PerDimensionBiome},
    {146, PerDimensionBiome},
};
// Three banners of five fill rows 67 to 81 and 101 to 115. `BannerFrom` multiplies from these
// starts and the reverse lookups divide from them, so a banner's rows must stay together.
constexpr int FirstBanner = 67, FirstLabBanner = 101;
constexpr Stretch RareDivine{48, 2}, RareSecret{50, 1};

// The span points into `All`, which lives as long as the program, so callers may keep it.
std::span<const Species> Of(const Stretch& stretch) { return std::span(All).subspan(stretch.First, stretch.Count); }

const Stretch& BiomeStretch(int biome)
{
    // Every lookup by biome number passes through here, which is why `FirstOf`, `SlotsOf`, `Slot`
    // and `OfBiome` throw alike. `SpecialBiome`, 255, is refused too.
    if (biome < 0 || biome >= AllBiomeCount)
        throw std::out_of_range("biome");
    return Biomes[biome];
}

std::span<const Species> BannerFrom(int first, int banner)
{
    // `BannerCount` bounds rift and lab banners alike, so the two kinds need equal counts. Rift
    // banner 2 starts at 67 + 2 * 5 = 77 and ends at row 81.
    if (banner < 0 || banner >= BannerCount)
        throw std::out_of_range("banner");
    return Of({first + banner * PerBanner, PerBanner});
}

}

// These names are bound to row numbers, not ids: if a row moves, its number here must move with
// it. `constinit` makes the compiler reject a binding that would need code at startup, so static
// initializers in other files can use the names whatever order they run in.
constinit const Species& Archon = All[98];
constinit const Species& Burner = All[99];
constinit const Species& Aetheron = All[100];
constinit const Species& StormGolem = All[115];
constinit const Species& Chompy = All[116];
constinit const Species& Prototype = All[117];
constinit const Species& WhiskEternal = All[124];
constinit const Species& GlimmerCricket = All[133];
constinit const Species& Echo = All[157];
// The extent is part of the type, and the length passed must equal it. Rows 118 to 123 are the six
// extinct ones, and rows 152 to 156 the five of `Hollow`.
constinit const std::span<const Species, ExtinctCount> Extinct(&All[118], ExtinctCount);
constinit const std::span<const Species, HollowCount> Hollow(&All[152], HollowCount);

const Species* ById(std::string_view id)
{
    // Built once, on the first call; the language makes later and concurrent calls wait for that
    // and share it. The keys view the table's own id literals, so they stay valid. `emplace` keeps
    // the first row if two share an id, so ids must be unique.
    static const std::unordered_map<std::string_view, const Species*> byId = [] {
        std::unordered_map<std::string_view, const Species*> map;
        for (const Species& species : All)
            map.emplace(species.Id, &species);
        return map;
    }();
    const auto found = byId.find(id);
    return found == byId.end() ? nullptr : found->second;
}

// Checks both ends before taking an address, so -1 from `Index` and the 65535 of `None` both give
// null.
const Species* At(int index) { return index >= 0 && index < Count ? &All[index] : nullptr; }

int Index(std::string_view id)
{
    const Species* species = ById(id);
    return species ? species->Index : -1;
}

int FirstOf(int biome) { return BiomeStretch(biome).First; }
int SlotsOf(int biome) { return BiomeStretch(biome).Count; }
// `at` checks against the whole table, not the biome: slot 8 of biome 0 is row 8, the first of
// biome 1. A caller that wants the biome's own species keeps the slot from 0 to below `SlotsOf`.
const Species& Slot(int biome, int slot) { return All.at(FirstOf(biome) + slot); }
std::span<const Species> OfBiome(int biome) { return Of(BiomeStretch(biome)); }

// The `Special` test comes first because `FirstOf` throws for biome 255. Row 90 in the hill gives
// 90 - 82 = 8.
int SlotOf(const Species* species) { return species && !species->Special() ? species->Index - FirstOf(species->Biome) : -1; }

std::span<const Species> HillPool(HillForm form)
{
    const std::span<const Species> hill = OfBiome(8);
    // The hill's 16 rows hold the light pool first and the shadow pool last, so the two halves
    // don't overlap. Any other form gets all 16.
    return form == HillForm::Light ? hill.first(PerBiome) : form == HillForm::Shadow ? hill.last(PerBiome) : hill;
}

std::optional<HillForm> PoolOf(const Species* species)
{
    // Biome 8 is the hill. `Archon` and `Burner` carry `SpecialBiome`, so they have no pool here
    // although `HillDivine` ties them to a form.
    if (!species || species->Biome != 8)
        return std::nullopt;
    // Slots 0 to 7 are light: row 89 is slot 7 and light, row 90 is slot 8 and shadow.
    return SlotOf(species) >= PerBiome ? HillForm::Shadow : HillForm::Light;
}

const Species* HillDivine(HillForm form)
{
    return form == HillForm::Light ? &Archon : form == HillForm::Shadow ? &Burner : nullptr;
}

std::span<const Species> Specials(Rarity rarity)
{
    // A rarity other than these two gets an empty span, so callers must check before they pick
    // from it.
    return rarity == Rarity::Divine ? Of(RareDivine) : rarity == Rarity::Secret ? Of(RareSecret) : std::span<const Species>();
}

std::span<const Species> Banner(int banner) { return BannerFrom(FirstBanner, banner); }
std::span<const Species> LabBanner(int banner) { return BannerFrom(FirstLabBanner, banner); }

// Division gives the banner and the remainder in `BannerSlotOf` the place: row 73 is 6 past 67, so
// banner 1, slot 1. The `Rift` test keeps out other rows, whose distance from 67 would mean
// nothing.
int BannerOf(const Species* species) { return species && species->Rift() ? (species->Index - FirstBanner) / PerBanner : -1; }
int BannerSlotOf(const Species* species)
{
    return species && species->Rift() ? (species->Index - FirstBanner) % PerBanner : -1;
}
int LabBannerOf(const Species* species)
{
    // Works as for rift banners, from row 101: row 113 is 12 past it, so banner 2, slot 2.
    return species && species->Lab() ? (species->Index - FirstLabBanner) / PerBanner : -1;
}
int LabBannerSlotOf(const Species* species)
{
    return species && species->Lab() ? (species->Index - FirstLabBanner) % PerBanner : -1;
}

}
