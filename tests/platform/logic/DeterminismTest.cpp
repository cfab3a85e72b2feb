#include <gtest/gtest.h>

#include "platform/logic/Backoff.h"
#include "platform/logic/Flat.h"
#include "platform/logic/MapScale.h"
#include "platform/logic/SimRandom.h"

using namespace Zuvo;
using namespace Zuvo::Platform::Logic;

TEST(SimRandom, DrawsAreFixedForEverBecauseEveryWorldIsBuiltFromThem)
{
    SimRandom one(1), zero(0);
    for (uint64_t expected : {0x47E4CE4B896CDD1Du, 0xABCFA6A8E079651Du, 0xB9D10D8FEB731F57u})
        EXPECT_EQ(one.NextULong(), expected);
    for (uint64_t expected : {0x0D83B3E29A21487Au, 0x54C44C79F1FE9D67u, 0xA845F342007A0E78u})
        EXPECT_EQ(zero.NextULong(), expected);

    EXPECT_EQ(SimRandom(1).NextFloat(), 4711630 * 0x1p-24f);
    EXPECT_EQ(SimRandom(1).Range(0, 10), 5);
    EXPECT_FLOAT_EQ(SimRandom(1).Range(10.0f, 20.0f), 12.808351f);
    const Vec3 point = SimRandom(1).InsideCircleXZ(Zero, 1.0f);
    EXPECT_NEAR(point.x, -0.157728f, 1e-5f);
    EXPECT_NEAR(point.z, 0.803902f, 1e-5f);
}

TEST(SimRandom, AnEmptyRangeLeavesTheStateAlone)
{
    SimRandom random(1);
    EXPECT_EQ(random.Range(7, 7), 7);
    EXPECT_EQ(random.Range(7, 3), 7);
    EXPECT_EQ(random.NextULong(), 0x47E4CE4B896CDD1Du);
}

TEST(SimRandom, SeedsCountUtf16Units)
{
    EXPECT_EQ(SimRandom::SeedFrom(""), 0xCBF29CE484222325u);
    EXPECT_EQ(SimRandom::SeedFrom("abc"), 0xE71FA2190541574Bu);
    uint64_t lantern = 0xCBF29CE484222325u;
    for (uint64_t unit : {0xD83Cu, 0xDFEEu})
        lantern = (lantern ^ unit) * 0x100000001B3u;
    EXPECT_EQ(SimRandom::SeedFrom("🏮"), lantern);
}

TEST(MapScale, EnlargesOnAQuarterMetreGrid)
{
    constexpr float Lengths[][2] = {{18, 31.25f}, {13.5f, 23.5f}, {32, 55.5f}, {9, 15.5f}, {2, 3.5f}, {10, 17.25f}, {1, 1.75f}, {-1, -1.75f}};
    for (const auto& [design, enlarged] : Lengths)
        EXPECT_EQ(MapScale::M(design), enlarged) << design;
    constexpr int Cells[][2] = {{1, 2}, {3, 5}, {8, 14}, {10, 17}};
    for (const auto& [design, enlarged] : Cells)
        EXPECT_EQ(MapScale::Cells(design), enlarged) << design;
}

TEST(Flat, PointsAboveEachOtherHaveNoDirection)
{
    EXPECT_EQ(Flat::DirectionXZ({1, 0, 1}, {1, 9, 1}), Zero);
    EXPECT_EQ(Flat::DirectionXZ({0, 0, 0}, {0, 5, 3}), Vec3(0, 0, 1));
    EXPECT_EQ(Flat::DistanceXZ({0, 9, 0}, {3, 0, 4}), 5.0f);
}

TEST(Backoff, DoublesUpToItsCapWithinItsJitter)
{
    EXPECT_EQ(Backoff::Delay(0, 1, 20, 0), 0.75f);
    EXPECT_EQ(Backoff::Delay(3, 1, 20, 1), 10.0f);
    EXPECT_EQ(Backoff::Delay(20, 0.5, 15, 0.5f), 15.0f);
    EXPECT_EQ(Backoff::Delay(-5, 2, 60, 0.5f), 2.0f);
    EXPECT_EQ(Backoff::Delay(0, 1, 20, 7), 1.25f);
}
