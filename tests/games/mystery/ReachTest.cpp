#include <gtest/gtest.h>

#include "games/mystery/controls/Reach.h"
#include "games/mystery/logic/Station.h"
#include "games/mystery/logic/StationMap.h"

using namespace Zuvo;
using namespace Zuvo::Games::Mystery;

namespace
{

/// Seat 1 stands at the console of its task, with seat 2 beside it.
struct Scene
{
    const StationPlan& Plan = StationMap::Current();
    const Spot& Console = *Plan.Find(SpotKind::Console, Station::Tasks[0].Id);
    const Vec3 Here = Console.Position + Vec3(1, 0, 0);
    std::vector<Figure> People{{2, Here + Vec3(1.5f, 0, 0)}};
    std::vector<Figure> Statues;
    MysteryViewNet View{
        .You = 1, .Role = MysteryRole::Saboteur, .Phase = MysteryPhase::Roam, .Seats = {{.Seat = 1}, {.Seat = 2}, {.Seat = 3}}, .Tasks = {{}}};

    Reach Now() const { return Reach::From(Here, View, People, Statues); }
    const Spot* Work() const { return Now().Spot < 0 ? nullptr : &Plan.Spots[static_cast<size_t>(Now().Spot)]; }
};

}

TEST(ReachTest, ASaboteurCanFreezeWhateverElseIsInReach)
{
    Scene s;
    EXPECT_EQ(s.Now().Victim, 2);
    EXPECT_EQ(s.Work(), &s.Console);
    s.Statues = {{3, s.Here}};
    EXPECT_EQ(s.Now().Victim, 2);
    EXPECT_EQ(s.Now().Statue, 3);

    const std::pair<const char*, std::function<void(Scene&)>> refusals[] = {
        {"a moment after the last", [](Scene& t) { t.View.FreezeCooldown = 1; }},
        {"a fellow", [](Scene& t) { t.View.Partners = {2}; }},
        {"one of the crew", [](Scene& t) { t.View.Role = MysteryRole::Crew; }},
        {"too far", [](Scene& t) { t.People[0].Position.x += 1; }},
        {"in a meeting", [](Scene& t) { t.View.Phase = MysteryPhase::Vote; }},
    };
    for (const auto& [why, change] : refusals)
    {
        Scene t;
        change(t);
        EXPECT_EQ(t.Now().Victim, -1) << why;
    }
}

TEST(ReachTest, SpiritsDoChoresAndNothingElse)
{
    Scene s;
    s.View.State = PlayerState::Frozen;
    EXPECT_EQ(s.Work(), nullptr);
    const Vec3 chore = s.Plan.Find(SpotKind::Chore, Station::Chores[0])->Position;
    EXPECT_GE(Reach::From(chore, s.View, {}, {}).Spot, 0);
    s.View.State = PlayerState::Active;
    EXPECT_LT(Reach::From(chore, s.View, {}, {}).Spot, 0);
}
