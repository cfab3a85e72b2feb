#include <gtest/gtest.h>

#include "engine/world/World.h"
#include "games/gloamforge/hud/guide/NextCrystal.h"
#include "games/gloamforge/logic/generation/WorldGen.h"

namespace Zuvo::Games::Gloamforge::Testing
{

using namespace Logic;

/// A flat meadow by day or late at night, when all crystals are awake.
class CrystalChoice : public testing::Test
{
protected:
    static constexpr int Ground = 12;    // where one stands

    std::optional<CrystalSpot> From(const Cell& feet, const std::optional<CrystalSpot>& last = {}, float reach = 40.0f)
    {
        return NextCrystal{Island.World, Spec, Clock, Crystals, [this](const Vec3& at) { return Lit == Cell::Of(at); }}.From(feet.Feet(), reach, last);
    }
    Cell Place(const Cell& cell)
    {
        Island.World.SetQuiet(cell.X, cell.Y, cell.Z, Block::CrystalOre);
        Crystals.push_back(cell);
        return cell;
    }
    void MakeNight() { Clock = CraftClock::Read(Spec, CraftClock::DuskOf(Spec, 1) + Spec.DuskSeconds + 0.9f * Spec.NightSeconds); }

    World Here;    ///< Where the choice looks for a camera.
    StageWorld Island = WorldGen::Flat(64, 24, Ground);
    StageSpec Spec = StageSpec::For(1);
    ClockReading Clock;
    std::vector<Cell> Crystals;
    std::optional<Cell> Lit;
};

/// A newcomer gets to one that lies open sooner than to a nearer one in the ground.
TEST_F(CrystalChoice, FallsOnTheOneToGetSoonest)
{
    MakeNight();
    const Cell feet{10, Ground, 10};
    EXPECT_FALSE(From(feet));
    const Cell buried = Place({10, Ground - 5, 10});
    EXPECT_TRUE(From(feet)->IsBuried);
    const Cell open = Place({20, Ground - 1, 10});
    const std::optional<CrystalSpot> next = From(feet);
    EXPECT_EQ(next->At, open.Center());
    EXPECT_TRUE(next->IsAwake && !next->IsBuried && next->IsOpen);
    EXPECT_EQ(From(feet, {}, 5.0f)->At, buried.Center()) << "the other is too far";
    EXPECT_EQ(From(feet, CrystalSpot{buried.Center(), true, true})->At, open.Center()) << "nobody digs past one that lies open";

    const Cell cave{14, Ground - 4, 10};
    EXPECT_EQ(From(cave)->At, buried.Center());
    EXPECT_EQ(From(cave, next)->At, open.Center()) << "whoever falls into a cave on the way is led on to the same one";

    const Cell far = Place({45, Ground - 1, 10});
    Place({29, Ground - 2, 10});
    const CrystalSpot chosen{far.Center(), true};
    EXPECT_EQ(From({30, Ground, 10}, chosen)->At, far.Center()) << "nobody is called back to one that they can't see";
    EXPECT_EQ(From(feet, chosen)->At, open.Center());

    const Cell pit{30, Ground - 3, 30};
    for (int y = 0; y < 3; ++y)
        Island.World.SetQuiet(pit.X, pit.Y + y, pit.Z, Block::Air);
    const Cell inWall = Place(pit.Offset(1, 0, 0)), below = Place(pit.Offset(0, -3, 0));
    EXPECT_EQ(From(pit, CrystalSpot{below.Center(), true, true})->At, inWall.Center()) << "nobody digs on beside one that shines";
}

/// Whoever left their game and comes back is sent to the crystal that they lit, though another is nearer.
TEST_F(CrystalChoice, StaysWithTheOneThatHasATorch)
{
    const Cell feet{10, Ground, 10}, near = Place({13, Ground, 10}), far = Place({10, Ground, 15});
    for (const Cell& chosen : {near, far})
    {
        Lit = chosen;
        EXPECT_EQ(From(feet)->At, chosen.Center()) << "by day, whichever wakes first";
        EXPECT_EQ(From(feet, CrystalSpot{(chosen == near ? far : near).Center()})->At, chosen.Center());
    }
    MakeNight();
    EXPECT_EQ(From(feet)->At, far.Center());
    Lit.reset();
    EXPECT_EQ(From(feet)->At, near.Center());
}

}
