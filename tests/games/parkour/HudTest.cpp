#include "games/parkour/FastRace.h"
#include "games/parkour/hud/ParkourHud.h"
#include "games/parkour/logic/course/BuiltinCourses.h"
#include "platform/logic/Flat.h"
#include "platform/ui/UiTest.h"

using namespace Zuvo;
using namespace Zuvo::Games::Parkour;
using namespace Zuvo::Games::Parkour::Testing;

using RaceHudTest = Platform::UiTest;

TEST_F(RaceHudTest, TheEndOfTheRaceSurprisesNobody)
{
    World.Keep(TheApp().Root);
    FastRace race(World, std::string(BuiltinCourses::Ids[0]), {"ada"});
    RunnerAgent& me = race.Agent("ada");
    me.Motor()->SetInput(std::make_shared<BotInput>());    // stands still
    race.Session->Owner().Add<ParkourHud>(*race.Session, TheApp()).Whom = me;
    ASSERT_TRUE(race.Until([&] { return race.Session->Phase == RacePhase::Racing; }, 60));

    const auto isHurried = [&]
    {
        std::vector<Label*> lines;
        Column().PinsArea.FindAll(lines, "hud-col__pin");
        const std::string hurry = TheApp().Loc.T("parkour.hurry");
        return std::ranges::any_of(lines, [&](const Label* line) { return line->Text().ends_with(hurry.substr(hurry.find('}') + 1)); });
    };
    const double limit = race.Session->Layout()->Definition.TimeLimitSeconds;
    race.Pass(limit - 35);
    EXPECT_FALSE(isHurried());
    race.Pass(10);
    EXPECT_TRUE(isHurried());
    ASSERT_TRUE(race.Until([&] { return race.Session->Phase == RacePhase::Results; }, 30));
    race.Pass(0.5);
    EXPECT_FALSE(isHurried());
}

TEST_F(RaceHudTest, TheThirdFallAtOnePlaceBringsATip)
{
    World.Keep(TheApp().Root);
    FastRace race(World, std::string(BuiltinCourses::Carnival), {"ada"});
    RunnerAgent& me = race.Agent("ada");
    const auto hands = std::make_shared<BotInput>();
    hands->Hands.Move = Forward;    // over the edge
    me.Motor()->SetInput(hands);
    race.Session->Owner().Add<ParkourHud>(*race.Session, TheApp()).Whom = me;
    ASSERT_TRUE(race.Until([&] { return race.Session->Phase == RacePhase::Racing; }, 60));

    const auto isTold = [&]
    {
        std::vector<Label*> lines;
        Column().MessagesArea.FindAll(lines);
        return std::ranges::any_of(lines, [&](const Label* line) { return line->Text() == TheApp().Loc.T("parkour.tip.narrow"); });
    };
    for (int fall = 1; fall <= 3; ++fall)
    {
        ASSERT_TRUE(race.Until([&] { return me.Owner().Position().y < 5; }, 10));
        ASSERT_TRUE(race.Until([&] { return me.Owner().Position().y > 5; }, 10)) << "back on the start";
        race.Session->LocalEvent.Raise(RunnerEventKind::FellOut, 0);
        race.Pass(0.3);
        EXPECT_EQ(isTold(), fall == 3) << fall;
    }
}

TEST_F(RaceHudTest, ABeamStandsOverTheNextCheckpoint)
{
    World.Keep(TheApp().Root);
    FastRace race(World, std::string(BuiltinCourses::Carnival), {"ada"});
    race.UseBots();
    RunnerAgent& me = race.Agent("ada");
    Object& session = race.Session->Owner();
    session.Add<ParkourHud>(*race.Session, TheApp()).Whom = me;
    const Object* beam = session.Find("NextCheckpoint");
    ASSERT_TRUE(beam);
    const Course& course = race.Session->Layout();
    for (const int passed : {0, 1, 2})
    {
        ASSERT_TRUE(race.Until([&] { return race.Session->Phase == RacePhase::Racing && me.Checkpoint() == passed; }, 120));
        race.Pass(0.2);
        const Vec3 goal = course->Definition.Checkpoints[static_cast<size_t>(passed) + 1].Position;
        EXPECT_LT(Platform::Logic::Flat::DistanceXZ(beam->Position(), goal), 0.1f) << passed;
    }
    ASSERT_TRUE(race.Until([&] { return race.Session->Phase == RacePhase::Results; }, 600));
    race.Pass(0.2);
    EXPECT_FALSE(beam->IsActiveSelf()) << "nobody has to go anywhere";
}
