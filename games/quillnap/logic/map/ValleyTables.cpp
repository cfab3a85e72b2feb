/*
 * Defines the valley's fixed data: its biomes, stalls, water, landmarks and prop mixes. Positions
 * are in metres, with z running from the stalls through the biomes in order. The parts depend on
 * each other only by these numbers, so moving a biome means moving the landmarks that lie in its
 * range as well.
 */
#include "games/quillnap/logic/map/ValleyGround.h"
#include "games/quillnap/logic/map/ValleyLayout.h"

namespace Zuvo::Games::Quillnap::Logic
{

namespace
{
// Infinity lies above any finite amount, so none can reach a gate with this value.
constexpr double Trail = std::numeric_limits<double>::infinity();
}

// Rows must stay in the order of their ids, from 0. Each biome is 150 m long and 10 m from the
// next: the meadow ends at 240 and the woods begin at 250. The near edges also decide where
// ValleySides::Build turns candidates down, so changing one can alter the land beside the valley.
constexpr std::array<BiomeSpec, ValleyLayout::BiomeCount> ValleyLayout::Biomes{{
    // id, near, far, gate, guardian and its speed, ground, fog, road, names of both
    {0, "meadow", 90, 240, 0, "hen", 6, 0x7FB34A, 0xCFE8C0, 0, "Meadow", "Broody Hen", "چمنزار", "مرغ کُرچ"},
    {1, "woods", 250, 400, 300, "boar", 9, 0x3F6B35, 0x9DB59A, 0, "Pine Woods", "Old Boar", "کاجزار", "گراز پیر"},
    {2, "lake", 410, 560, 3'000, "swan", 11.5, 0x6FA88A, 0xBFD9D6, 0, "Lake Shore", "Angry Swan", "کنار دریاچه", "قوی خشمگین"},
    {3, "desert", 570, 720, 40'000, "scorpion", 14.5, 0xC8693F, 0xE8B48A, 0, "Red Desert", "Giant Scorpion", "بیابان سرخ", "عقرب غول"},
    {4, "snow", 730, 880, 600'000, "yeti", 17.5, 0xE8EEF2, 0xDCE6EE, 0, "Snow Peaks", "Yeti", "قله‌های برفی", "یتی"},
    {5, "crater", 890, 1040, 10'000'000, "salamander", 20.5, 0x3A302C, 0x5A3A30, 0, "Ember Crater", "Lava Salamander", "دهانهٔ اخگر", "سمندر گدازه"},
    {6, "blossom", 1050, 1200, 200'000'000, "kitsune", 23.5, 0x93C47D, 0xF6DCE6, 0, "Blossom Garden", "Nine-Tail Fox", "باغ شکوفه", "روباه نُه‌دم"},
    {7, "temple", 1210, 1360, 7'000'000'000, "golem", 26, 0x7E8560, 0xC8C3A4, 0, "Giants' Temple", "Stone Golem", "معبد غول‌ها", "غول سنگی"},
    {8, "hill", 1370, 1520, 100'000'000'000, "seraph", 28.5, 0xC9B98A, 0xE6DCEB, 0, "Hill of Light and Shadow", "Two-Faced Warden", "تپهٔ نور و سایه", "نگهبان دو رو"},
    {9, "forest", 1530, 1680, Trail, "treant", 31, 0x3F7F5C, 0xBFD3EC, 0, "Enchanted Forest", "Moss Treant", "جنگل جادو", "درخت‌مرد خزه"},
}};

// All of them stand at z 24 to 66, before the meadow begins at 90. The array size must follow the
// list: with too few entries the rest would be zeroed stalls, and with too many it wouldn't
// compile.
constexpr std::array<Stall, 12> ValleyLayout::Stalls{{
    {StallKind::TrailShop, {-40, 0, 45}, 8, 5},
    {StallKind::SellStand, {40, 0, 45}, 8, 5},
    {StallKind::FuseMachine, {-22, 0, 62}, 4, 4},
    {StallKind::IndexBoard, {22, 0, 62}, 6, 1},
    {StallKind::TrapStall, {-11, 0, 35}, 3, 3},
    {StallKind::Frog, {51, 0, 46}, 3, 3},
    {StallKind::RiftAltar, {-36, 0, 66}, 4, 4},
    {StallKind::BossShop, {36, 0, 66}, 6, 4},
    {StallKind::ExperimentShop, {50, 0, 62}, 6, 4},
    {StallKind::Laboratory, {-50, 0, 62}, 6, 4},
    {StallKind::RaceGate, {30, 0, 26}, 6, 4},
    {StallKind::Portal, {-57, 0, 24}, 1, 3.5},
}};

// Centred in the z range of the lake, 410 to 560, while the koi pond below is centred in that of
// the blossom, 1050 to 1200.
constexpr Pool ValleyLayout::Pond{{100, 0, 480}, 40, 40};
constexpr Pool ValleyLayout::KoiPond{{-100, 0, 1125}, 26, 20};

// Converted from BrookCm at compile time, so the metre and centimetre points can't drift apart.
constexpr std::array<Vec3, 7> ValleyLayout::Brook = [] {
    std::array<Vec3, 7> points;
    for (size_t i = 0; i < points.size(); ++i)
        points[i] = BrookCm[i].ToMetres();
    return points;
}();

// Spaced 8 m apart, within the blossom's range.
constexpr std::array<float, 7> ValleyLayout::SpiritArchZ{1062, 1070, 1078, 1086, 1094, 1102, 1110};
// A mirrored pair, 8 m before the temple's far edge at 1360.
constexpr std::array<Vec3, 2> ValleyLayout::StatuePositions{{{-26, 0, 1352}, {26, 0, 1352}}};
// In the 10 m between the temple's end at 1360 and the hill's start at 1370.
constexpr Vec3 ValleyLayout::TempleStairCentre{0, 0, 1365};
// The middle of the forest's range: (1530 + 1680) / 2 = 1605.
constexpr Vec3 ValleyLayout::TreeSpot{0, 0, 1605};
constexpr Vec3 ValleyLayout::EnchantShrineSpot{11.5, 0, 1601};

// The view points at static tables and may be kept. A biome outside 0 to 9 makes at() throw
// std::out_of_range.
std::span<const PropShare> ValleyLayout::PropTable(int biome)
{
    using enum PropKind;
    // Running totals in percent, so a kind's own share is the difference from the one before: oak
    // 25, bush 20, flower 30, rock 15, stump 10. Inserting a kind means raising the totals after
    // it.
    static constexpr PropShare Meadow[] = {{Oak, 25}, {Bush, 45}, {Flower, 75}, {Rock, 90}, {Stump, 100}};
    static constexpr PropShare Woods[] = {{Pine, 45}, {Fern, 65}, {Stump, 75}, {Boulder, 85}, {Mushroom, 100}};
    static constexpr PropShare Lake[] = {{Willow, 20}, {Reed, 55}, {Rock, 70}, {Bush, 85}, {Flower, 100}};
    static constexpr PropShare Desert[] = {{Cactus, 30}, {DesertRock, 50}, {Dune, 80}, {DeadBush, 100}};
    static constexpr PropShare Snow[] = {{SnowPine, 40}, {Drift, 70}, {IceRock, 90}, {Stump, 100}};
    static constexpr PropShare Crater[] = {{LavaRock, 35}, {Basalt, 60}, {AshMound, 85}, {EmberVent, 100}};
    static constexpr PropShare Blossom[] = {{CherryTree, 30}, {StoneLantern, 42}, {PetalBush, 62}, {PetalPatch, 88}, {Rock, 100}};
    static constexpr PropShare Temple[] = {{Column, 22}, {Rubble, 38}, {Terrace, 58}, {Vines, 82}, {Brazier, 100}};
    static constexpr PropShare Hill[] = {{TwinTree, 28}, {HillStone, 50}, {GlowTuft, 85}, {Obelisk, 100}};
    static constexpr PropShare Forest[] = {{GlowTree, 26}, {CrystalTree, 42}, {GlowFern, 72}, {Toadstool, 86}, {MossBoulder, 100}};
    static constexpr std::array<std::span<const PropShare>, BiomeCount> Tables{Meadow, Woods,  Lake, Desert, Snow, Crater,
                                                                               Blossom, Temple, Hill, Forest};
    return Tables.at(biome);
}

}
