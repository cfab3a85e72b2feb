/*
 * Pins the numbers that StageSpec::For works out for a stage to two tables written by hand, so a
 * change to a formula shows up as a changed row. The first table holds what shapes a stage as a
 * whole, the second a flat list of finer numbers compared by position. The other tests cover stage
 * names, the limits of stage and night numbers, and when and how BeaconWay gives its hint.
 */
#include <gtest/gtest.h>

#include "games/gloamforge/logic/rules/BeaconWay.h"
#include "games/gloamforge/logic/rules/StageSpec.h"

using namespace Zuvo::Games::Gloamforge::Logic;

namespace
{

// Stages where some rule has just changed. Sizes are cells, times seconds.
struct Row
{
    int Stage;
    StageKind Kind;
    // The full name is needed because the member has the same name as its type, and a short name
    // may not change its meaning within a struct.
    Zuvo::Games::Gloamforge::Logic::Realm Realm;
    Zuvo::Games::Gloamforge::Logic::Biome Biome;
    int Size, Height, Nights;
    // The first day has its own length, then come the length of a later day and that of a night.
    std::array<float, 3> FirstDayDayNight;
    // One entry a night here and in Fog. Nights the stage does not have stay at 0.
    std::array<int, 3> Zombies;
    std::array<float, 3> Fog;
    // SilentNights is no count: a stage of two nights can hold 3 and one of three nights 7, which
    // fits one bit a night.
    int SilentNights, Crystals, Ores;
};
// Many values run straight from stage 1 to 50 and then change pace. Nights grow from 100 to 160
// seconds over 49 stages, so stage 2 has 100 + 60/49 = 101.22. From there each stage adds 0.4,
// which gives 160.4 at 51 and 180 at 100.
constexpr Row Rows[] = {
    {1, StageKind::Normal, Realm::Overworld, Biome::Meadow, 350, 28, 1, {120.0f, 90.0f, 100.0f}, {2, 0, 0}, {0.1f, 0.0f, 0.0f}, 0, 3, 900},
    {2, StageKind::Normal, Realm::Overworld, Biome::Birch, 350, 28, 1, {119.18f, 89.39f, 101.22f}, {2, 0, 0}, {0.1f, 0.0f, 0.0f}, 1, 3, 900},
    {5, StageKind::Silent, Realm::Overworld, Biome::Desert, 350, 28, 2, {116.73f, 87.55f, 104.9f}, {3, 5, 0}, {0.12f, 0.24f, 0.0f}, 3, 3, 900},
    {6, StageKind::Fog, Realm::Overworld, Biome::Swamp, 360, 28, 2, {115.92f, 86.94f, 106.12f}, {3, 5, 0}, {0.65f, 0.77f, 0.0f}, 2, 4, 1050},
    {10, StageKind::Horde, Realm::Overworld, Biome::Meadow, 380, 28, 2, {112.65f, 84.49f, 111.02f}, {6, 9, 0}, {0.14f, 0.26f, 0.0f}, 2, 4, 1050},
    {16, StageKind::Normal, Realm::Overworld, Biome::Mesa, 400, 28, 3, {107.76f, 80.82f, 118.37f}, {6, 8, 10}, {0.16f, 0.28f, 0.4f}, 7, 5, 1125},
    {19, StageKind::Deep, Realm::Overworld, Biome::Meadow, 420, 28, 3, {105.31f, 78.98f, 122.04f}, {6, 8, 10}, {0.17f, 0.29f, 0.41f}, 7, 6, 1275},
    {21, StageKind::Normal, Realm::Overworld, Biome::Autumn, 420, 28, 3, {128.67f, 77.76f, 124.49f}, {7, 9, 11}, {0.18f, 0.3f, 0.42f}, 7, 6, 1275},
    {31, StageKind::DeepDark, Realm::Overworld, Biome::Taiga, 470, 32, 3, {120.51f, 71.63f, 136.73f}, {9, 11, 13}, {0.22f, 0.34f, 0.46f}, 7, 8, 1500},
    {35, StageKind::Silent, Realm::Overworld, Biome::PaleGarden, 480, 32, 3, {117.24f, 69.18f, 141.63f}, {10, 12, 14}, {0.24f, 0.36f, 0.48f}, 7, 9, 1650},
    {50, StageKind::Horde, Realm::Overworld, Biome::Desert, 550, 32, 3, {130.0f, 60.0f, 160.0f}, {14, 14, 14}, {0.3f, 0.42f, 0.54f}, 7, 12, 2025},
    {51, StageKind::Deep, Realm::EmberDeep, Biome::EmberWastes, 550, 40, 3, {130.0f, 60.0f, 160.4f}, {14, 14, 14}, {0.3f, 0.42f, 0.54f}, 7, 12, 2025},
    {76, StageKind::Fog, Realm::FarIsles, Biome::PaleIsles, 550, 48, 3, {130.0f, 60.0f, 170.4f}, {14, 14, 14}, {0.65f, 0.77f, 0.85f}, 7, 14, 2250},
    {99, StageKind::Normal, Realm::FarIsles, Biome::Shards, 550, 48, 3, {130.0f, 60.0f, 179.6f}, {14, 14, 14}, {0.3f, 0.42f, 0.54f}, 7, 15, 2325},
    {100, StageKind::Finale, Realm::FarIsles, Biome::LastIsle, 110, 48, 3, {130.0f, 60.0f, 180.0f}, {9, 11, 13}, {0.3f, 0.42f, 0.54f}, 0, 8, 60},
};
struct Numbers
{
    int Stage;
    // Values are matched by position alone, so this order, the list in the comment below and the
    // array built in the test must change together.
    std::array<double, 24> All;
};
// Hills, caves, trees; coal, iron, diamonds; animals, dungeons, crystal depth, torches; zombies' speed, damage, health; shares
// of archers, hissers, weavers, black-bones; watchers by night and day, flyers, wailers; the Silent's seconds and metres; torch scale.
constexpr Numbers MoreRows[] = {
    {1, {2.5, 225, 1200, 900, 450, 150, 525, 0, 0.3, 6, 2.3, 10, 100, 0, 0, 0, 0, 0, 0, 0, 0, 5.5, 5, 1}},
    {12, {3.173, 450, 1350, 1200, 600, 150, 525, 75, 0.457, 4, 2.502, 11.347, 113.47, 0.2, 0.2, 0.15, 0, 1, 0, 0, 0, 4.939, 5.898, 0.944}},
    {19, {3.602, 825, 1425, 1350, 675, 225, 600, 75, 0.857, 4, 2.631, 12.204, 122.04, 0.2, 0.2, 0.15, 0, 1, 0, 2, 0, 4.582, 6.469, 0.908}},
    {25, {3.969, 675, 1575, 1500, 750, 225, 600, 150, 0.643, 3, 2.741, 12.939, 129.39, 0.2, 0.2, 0.15, 0, 1, 0, 2, 0, 3.207, 6.959, 0.878}},
    {50, {5.5, 1125, 1950, 2100, 1050, 375, 675, 225, 1, 3, 3.2, 16, 160, 0.2, 0.2, 0.15, 0, 2, 0, 3, 0, 3, 9, 0.75}},
    {61, {5.5, 1125, 1950, 2100, 1200, 450, 675, 225, 1, 3, 3.266, 16.66, 166.6, 0.2, 0, 0, 0.15, 2, 0, 0, 2, 2.89, 9, 0.728}},
    {75, {5.5, 1125, 1950, 2100, 1350, 525, 675, 300, 1, 3, 3.35, 17.5, 175, 0.2, 0.2, 0.15, 0, 2, 0, 4, 0, 2.062, 9, 0.7}},
    {88, {5.5, 2, 1950, 2100, 1500, 525, 0, 0, 0, 3, 3.428, 18.28, 182.8, 0.2, 0.15, 0, 0, 4, 2, 4, 0, 2.62, 9, 0.674}},
    {99, {5.5, 2, 1950, 2100, 1500, 600, 0, 0, 0, 3, 3.494, 18.94, 189.4, 0.2, 0.15, 0, 0, 6, 2, 5, 0, 2.51, 9, 0.652}},
    {100, {5.5, 2, 78, 84, 60, 24, 0, 0, 0, 3, 3.5, 19, 190, 0.2, 0.15, 0, 0, 2, 0, 3, 0, 2.5, 9, 0.65}},
};
}

TEST(WorldStages, FollowTheirTable)
{
    for (const Row& row : Rows)
    {
        SCOPED_TRACE(row.Stage);
        const StageSpec s = StageSpec::For(row.Stage);
        EXPECT_EQ(s.Kind, row.Kind);
        EXPECT_EQ(s.Realm, row.Realm);
        EXPECT_EQ(s.Biome, row.Biome);
        // A biome also knows its realm by itself, and the two answers must agree.
        EXPECT_EQ(Biomes::RealmOf(s.Biome), row.Realm);
        EXPECT_EQ(s.SizeX, row.Size);
        EXPECT_EQ(s.SizeZ, row.Size);
        EXPECT_EQ(s.SizeY, row.Height);
        EXPECT_EQ(s.Nights, row.Nights);
        // The table is rounded to two decimals, which can be off by 0.005. The margin is just
        // above that.
        EXPECT_NEAR(s.FirstDaySeconds, row.FirstDayDayNight[0], 0.006);
        EXPECT_NEAR(s.DaySeconds, row.FirstDayDayNight[1], 0.006);
        EXPECT_NEAR(s.NightSeconds, row.FirstDayDayNight[2], 0.006);
        EXPECT_EQ(s.ZombiesPerNight, row.Zombies);
        for (int night = 0; night < 3; ++night)
            EXPECT_NEAR(s.FogPerNight[night], row.Fog[night], 0.006);
        EXPECT_EQ(s.SilentNights, row.SilentNights);
        EXPECT_EQ(s.CrystalsNeeded, row.Crystals);
        EXPECT_EQ(s.CrystalOres, row.Ores);
    }
    for (const Numbers& row : MoreRows)
    {
        SCOPED_TRACE(row.Stage);
        const StageSpec s = StageSpec::For(row.Stage);
        // Counts are cast because braces do not allow a variable int to turn into a double by
        // itself. Floats widen without help.
        const std::array<double, 24> all{
            s.Hills, double(s.Caves), double(s.Trees), double(s.CoalVeins), double(s.IronVeins), double(s.DiamondVeins),
            double(s.Animals), double(s.Dungeons), s.CrystalDepth, double(s.StartTorches), s.ZombieSpeed, s.ZombieDamage, s.ZombieHealth,
            s.ArcherShare, s.HisserShare, s.WeaverShare, s.BlackBoneShare, double(s.WatchersPerNight), double(s.DayWatchers),
            double(s.FlyersLastNight), double(s.WailersPerNight), s.SilentStepSeconds, s.SilentStepMeters, s.LastNightTorchScale};
        // The number in the message is the place in the array, counted from 0, and the only hint
        // at which value failed.
        for (size_t i = 0; i < all.size(); ++i)
            EXPECT_NEAR(all[i], row.All[i], 0.006) << "number " << i;
    }
}

TEST(WorldStages, AreNamedByTheirMap)
{
    for (int stage = 1; stage <= StageSpec::MaxStage; ++stage)
        EXPECT_EQ(StageSpec::StageOfMap(StageSpec::MapIdFor(stage)), stage);
    // Stage numbers out of range are moved to the nearest end, 1 or 100, instead of being refused.
    EXPECT_EQ(StageSpec::For(-5).Stage, 1);
    EXPECT_EQ(StageSpec::For(250).Stage, 100);
    // Only the exact spelling that MapIdFor writes is taken: no leading zero, sign, space,
    // trailing letter or other case. 0 can stand for "no stage" because stages begin at 1.
    for (const char* id : {"", "gloamforge.stage.", "gloamforge.stage.0", "gloamforge.stage.101", "gloamforge.stage.07", "gloamforge.stage.+5",
                           "gloamforge.stage. 5", "gloamforge.stage.5x", "Gloamforge.stage.5", "quillnap.valley.1"})
        EXPECT_EQ(StageSpec::StageOfMap(id), 0) << id;
}

TEST(WorldStages, CountNightsFromOne)
{
    const StageSpec s = StageSpec::For(50);
    EXPECT_EQ(s.NeededFor(0), 12);
    EXPECT_EQ(s.NeededFor(7), 15);
    // Stage 50 has the nights 1 to 3, so 0 and 4 lie just outside and must give nothing rather
    // than read past the array.
    EXPECT_EQ(s.ZombiesOn(0), 0);
    EXPECT_EQ(s.ZombiesOn(4), 0);
    EXPECT_FALSE(s.SilentOn(32));
    // Flyers come on the last night only, with the 3 that the second table gives for this stage.
    EXPECT_EQ(s.FlyersOn(2), 0);
    EXPECT_EQ(s.FlyersOn(3), 3);
    EXPECT_FLOAT_EQ(s.TorchScaleOn(1), 1.0f);
    // The scale goes evenly from 1 on the first night to the table's 0.75 on the last, so the
    // middle night gets 0.875.
    EXPECT_FLOAT_EQ(s.TorchScaleOn(2), 0.875f);
    EXPECT_FLOAT_EQ(s.TorchScaleOn(3), 0.75f);
    // The first day, two later days with 8 seconds added to each, and three nights with 12 added
    // to each: 130 + 136 + 516 = 782.
    EXPECT_FLOAT_EQ(s.TotalSeconds(), 130 + 2 * (60 + 8) + 3 * (12 + 160));
}

TEST(WorldStages, ShowTheWayToTheBeacon)
{
    EXPECT_FALSE(BeaconWay::Says(45, false, false, false));
    EXPECT_TRUE(BeaconWay::Says(45, false, false, true));
    EXPECT_TRUE(BeaconWay::Says(7, true, false, false));
    // At 5 nothing is said even with every flag set, while 7 with the first flag alone is enough,
    // so the near limit lies between them.
    EXPECT_FALSE(BeaconWay::Says(5, true, true, true));
    // Large distances go to the nearest ten, small ones to a whole metre, where 2.5 becomes 2 and
    // not 3.
    EXPECT_EQ(BeaconWay::Metres(102.5f), 100);
    EXPECT_EQ(BeaconWay::Metres(107.5f), 110);
    EXPECT_EQ(BeaconWay::Metres(2.5f), 2);
}
