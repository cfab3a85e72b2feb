/*
 * Fixed data of the dimension, which placement, gates and stall lookups read. Biome rows and prop
 * tables are found by biome number less `FirstBiome`, so both must stay in the order 10, 11, 12.
 */
#include "games/quillnap/logic/map/DimensionLayout.h"

namespace Zuvo::Games::Quillnap::Logic
{

// Gates must not fall from row to row, since they are tried in order and the first one too high
// ends the search. The 10 m between one row's far and the next one's near belong to no biome.
constexpr std::array<BiomeSpec, DimensionLayout::BiomeCount> DimensionLayout::Biomes{{
    // id, near, far, gate, guardian and its speed, ground, fog, road, names of both
    {10, "graveyard", 90, 280, 0, "bonehound", 12, 0x3B4038, 0x5A4A7A, RoadX, "Graveyard", "Bone Hound", "قبرستان", "سگ استخوانی"},
    {11, "swamp", 290, 480, 5'000'000, "boglurker", 19, 0x2F4535, 0x46586E, RoadX, "Haunted Swamp", "Bog Lurker", "مرداب جن‌زده", "کمینگر مرداب"},
    {12, "manor", 490, 680, 500'000'000, "butler", 25, 0x3A3138, 0x4E3F5E, RoadX, "Abandoned Manor", "Phantom Butler", "عمارت متروک", "پیشخدمت شبح"},
}};

constexpr std::array<Stall, 4> DimensionLayout::Stalls{{
    {StallKind::HomePortal, {2150, 0, 25}, 3.5, 1},
    {StallKind::TicketBooth, {2222, 0, 37}, 4, 3},
    {StallKind::GiantPumpkin, {2615, 0, 45}, 7, 7},
    {StallKind::HollowPortal, {2600, 0, 21}, 3.5, 1},
}};

// 40 m east of the road and halfway through the last biome: (490 + 680) / 2 = 585.
constexpr Vec3 DimensionLayout::ManorSpot{2190, 0, 585};
constexpr Vec3 DimensionLayout::EchoSpot{2145.5, 0, 26.5};

std::span<const PropShare> DimensionLayout::PropTable(int biome)
{
    using enum PropKind;
    // The numbers are running totals up to 100, set against a roll of 0 to 99. Crypt's 36 after
    // Gravestone's 30 is a share of 6, so changing one share means moving the totals after it.
    static constexpr PropShare Graveyard[] = {{Gravestone, 30},   {Crypt, 36},    {CrookedFence, 50}, {DeadTree, 64},
                                              {GraveLantern, 74}, {OldBones, 84}, {JackOLantern, 100}};
    static constexpr PropShare Swamp[] = {{BogTree, 24}, {SwampReed, 48}, {MurkyWater, 62}, {MossLog, 76}, {DeadTree, 86}, {JackOLantern, 100}};
    static constexpr PropShare Manor[] = {{RuinedWall, 16}, {BrokenStatue, 30}, {Hedge, 46},    {Candelabra, 60},
                                          {Gravestone, 72}, {JackOLantern, 88}, {DeadTree, 100}};
    static constexpr std::array<std::span<const PropShare>, BiomeCount> Tables{Graveyard, Swamp, Manor};
    return Tables.at(biome - FirstBiome);
}

}
