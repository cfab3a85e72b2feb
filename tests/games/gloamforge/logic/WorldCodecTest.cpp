/*
 * Pins down how island cells become bytes and come back: they are packed into runs, a leading byte
 * tells whether the runs follow plain (0) or deflated (1), and a hash stands for the cells. Fixed
 * bytes settle the format, malformed input must be refused, and a random world then makes the
 * whole trip, intact and damaged.
 */
#include <gtest/gtest.h>

#include "base/Random.h"
#include "games/gloamforge/logic/world/WorldCodec.h"

using namespace Zuvo;
using namespace Zuvo::Games::Gloamforge::Logic;
using WorldCodec::Bytes;

TEST(WorldCodec, PacksRuns)
{
    EXPECT_EQ(WorldCodec::Pack(Bytes{3, 3, 3, 0}), (Bytes{3, 3, 0, 1}));
    // A run is its value, then its length in groups of seven bits, lowest first, with the high bit
    // set while more follow: 200 is 72 + 128, so 72 | 0x80 gives 0xC8, then 1.
    EXPECT_EQ(WorldCodec::Pack(Bytes(200, 3)), (Bytes{3, 0xC8, 1}));
    EXPECT_EQ(WorldCodec::Pack(Bytes(128, 0)), (Bytes{0, 0x80, 1}));
    EXPECT_EQ(WorldCodec::Pack({}), Bytes{});
    EXPECT_EQ(WorldCodec::PlainWire(Bytes{3, 3, 0, 1}), (Bytes{0, 3, 3, 0, 1}));
    EXPECT_EQ(WorldCodec::ForWire(Bytes{3, 3}).front(), 0);
    EXPECT_EQ(WorldCodec::Hash({}), 0xCBF29CE484222325);
    EXPECT_EQ(WorldCodec::Hash(Bytes{1, 2}), 0x082F2407B4E8902A);
}

TEST(WorldCodec, TakesNothingBroken)
{
    struct Case
    {
        Bytes Packed;
        size_t Cells;
        bool Fits;
    };
    // Runs must fill the cells exactly, and a zero, missing, unfinished or overlong length is
    // refused. Padding is not: 0x81, 0x80, 0x80, 0x80, 0 still reads as 1.
    for (const Case& c : {Case{{}, 0, true},
                          {{3, 2}, 2, true},
                          {{3, 1, 3, 1}, 2, true},
                          {{3, 2}, 3, false},
                          {{3, 4}, 3, false},
                          {{50, 1}, 1, false},
                          {{3, 0}, 0, false},
                          {{3}, 1, false},
                          {{3, 0x80}, 1, false},
                          {{3, 0x81, 0x80, 0x80, 0x80, 0}, 1, true},
                          {{3, 0x80, 0x80, 0x80, 0x80, 0x80, 1}, 1, false},
                          {{3, 0x80, 0x80, 0x80, 0x80, 0x7F}, 9, false}})
    {
        Bytes cells(c.Cells);
        EXPECT_EQ(WorldCodec::Unpack(c.Packed, cells), c.Fits) << testing::PrintToString(c.Packed);
        EXPECT_EQ(WorldCodec::FromWire(WorldCodec::PlainWire(c.Packed), cells), c.Fits);
    }
    Bytes none;
    EXPECT_FALSE(WorldCodec::FromWire({}, none));
    EXPECT_FALSE(WorldCodec::FromWire(Bytes{2, 0, 0}, none));

    // A stream that would grow beyond what any island needs.
    Bytes bomb = WorldCodec::Deflate(Bytes(2 * 1000 + 17, 3));
    bomb.insert(bomb.begin(), 1);
    Bytes cells(1000);
    EXPECT_FALSE(WorldCodec::FromWire(bomb, cells));
}

TEST(WorldCodec, BringsIslandsBack)
{
    EXPECT_TRUE(WorldCodec::InflatesHere());
    Random random(3);
    Bytes cells(100000);
    for (size_t i = 0; i < cells.size(); ++i)
        cells[i] = i > 0 && random.Below(9) != 0 ? cells[i - 1] : static_cast<uint8_t>(random.Below(50));
    const Bytes wire = WorldCodec::ForWire(WorldCodec::Pack(cells));
    ASSERT_TRUE(WorldCodec::IsDeflated(wire));
    Bytes back(cells.size());
    ASSERT_TRUE(WorldCodec::FromWire(wire, back));
    EXPECT_EQ(back, cells);

    // Whatever happens to it on the way, it is refused, or its hash tells.
    for (int i = 0; i < 300; ++i)
    {
        Bytes damaged = wire;
        damaged[random.Below(static_cast<int>(damaged.size()))] ^= 1 << random.Below(8);
        if (i % 3 == 0)
            damaged.resize(random.Below(static_cast<int>(wire.size())));
        if (WorldCodec::FromWire(damaged, back))
        {
            // A flipped bit can leave the cells as they were, so both sides may be true; equal
            // hashes over different cells may not happen.
            EXPECT_EQ(WorldCodec::Hash(back) == WorldCodec::Hash(cells), back == cells);
        }
    }
}
