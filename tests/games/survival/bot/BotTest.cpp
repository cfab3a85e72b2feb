#include <gmock/gmock.h>

#include "games/survival/bot/BotCamp.h"
#include "platform/core/LaunchArgs.h"

namespace Zuvo::Games::Survival::Testing
{

using namespace Platform;
using testing::HasSubstr;
using testing::StartsWith;

namespace
{

bool IsUp(const SurvivorAgent& agent) { return agent.Vitals->Life == LifeState::Alive; }

}

TEST(SurvivalBot, LearnsTheGameByItsTutorial)
{
    BotCamp camp(std::string(SurvivalTutorial::MapId), 1);
    ASSERT_TRUE(camp.Until([&] { return camp.AllDone(); }, 300)) << "stuck at step " << int(camp.Session->TutorialStep);
    EXPECT_THAT(camp.Outcome(0), StartsWith("survival:victory,nights=1,tutorial=True,fire=level2/fill"));
    EXPECT_THAT(camp.Outcome(0), Not(HasSubstr("camp=")));
}

/// Two bots, days and nights as long as people's: one falls, and something comes into the camp.
TEST(SurvivalBot, LivesThroughNightsOfACamp)
{
    LaunchArgs::Set({"-zuvo-bot-camp-nights", "2"});
    BotCamp camp("camp.bots", 2);
    LaunchArgs::Set({});
    SurvivalMission& mission = camp.Mission();
    const auto isNight = [&] { return mission.Now().Phase == DayPhase::Night; };

    ASSERT_TRUE(camp.Until(isNight, 300));
    EXPECT_GT(mission.TreesChopped, 5);
    EXPECT_GT(mission.FireFed, 20);
    EXPECT_GT(mission.Fire.Level, 1);
    for (size_t i = 0; i < 2; ++i)
        EXPECT_LT(DistanceXZ(camp.Agent(i).Position(), SurvivalLayout::Fire), 12) << "out at night";

    SurvivorAgent& fallen = camp.Agent(0);
    mission.DamageSurvivor(fallen.Survivor(), 1000);
    ASSERT_TRUE(camp.Until([&] { return !IsUp(fallen); }, 1));
    EXPECT_TRUE(camp.Until([&] { return IsUp(fallen); }, 15)) << "nobody helped";

    camp.AddZombie({9, 0, 0});
    EXPECT_TRUE(camp.Until([&] { return camp.Session->Zombies().empty(); }, 15)) << "nobody fought";

    ASSERT_TRUE(camp.Until([&] { return camp.AllDone(); }, 500));
    for (size_t i = 0; i < 2; ++i)
    {
        EXPECT_TRUE(IsUp(camp.Agent(i)));
        EXPECT_THAT(camp.Outcome(i), StartsWith("survival:camp-day-done,nights=2,fire=level"));
        EXPECT_THAT(camp.Outcome(i), HasSubstr(",camp=night2/start1,forest=bench"));
    }
}

/// Beside a person who does nothing at all.
TEST(SurvivalBot, LeavesFireBarricadesAndKeysToPeople)
{
    LaunchArgs::Set({"-zuvo-bot-standby"});
    BotCamp camp("camp.bots", 2);
    LaunchArgs::Set({});
    camp.Session->PeopleHere = 1;
    SurvivalMission& mission = camp.Mission();
    mission.Ground.Add(ItemId::OldKey, {9, 0, 9}, true);
    float lowest = 1;
    ASSERT_TRUE(camp.Until([&]
    {
        lowest = std::min(lowest, mission.Fire.Fill());
        return mission.Now().Phase == DayPhase::Dawn;
    }, 500));
    EXPECT_LT(lowest, Campfire::LowFraction) << "nobody was asked for wood";
    EXPECT_GT(lowest, 0) << "they let it go out";
    EXPECT_EQ(std::ranges::count(mission.Sockets, true, &BarricadeSocket::Built), 3);
    EXPECT_EQ(mission.Ground.CountOf(ItemId::OldKey), 1) << "they open no den, and nobody else can";
}

/// Somebody who can't fight walks to the wolves that guard a lost child. Alone they would be dead there.
TEST(SurvivalBot, GoesWithPeopleToAGuardedDen)
{
    LaunchArgs::Set({"-zuvo-bot-standby"});
    BotCamp camp("camp.bots", 3);
    LaunchArgs::Set({});
    SurvivorAgent& person = camp.Join("person");
    person.Owner().Get<Platform::NetPlayer>()->Input = Platform::InputKind::Touch;
    SurvivalMission& mission = camp.Mission();
    mission.Fire.Restore(6, 1);
    mission.Fire.Fuel = 500;    // for days
    mission.Clock.Elapsed = MissionClock::PhaseStart(mission.Config, 2, DayPhase::Day);
    const ScoutDen& den = *std::ranges::find(mission.Dens, AnimalKind::Wolf, &ScoutDen::Guard);
    const auto isGuard = [&](const std::unique_ptr<Beast>& beast) { return beast->IsLiving() && beast->Spawn.Guards == den.Scout; };
    const auto legs = camp.Walk(person, den.Door);
    EXPECT_TRUE(camp.Until([&] { return std::ranges::none_of(camp.Room().Life->Beasts(), isGuard); }, 90)) << "nobody fought";
    EXPECT_TRUE(camp.Until([&] { return IsUp(person); }, 15)) << "nobody helped";
}

/// Five nights at normal difficulty. The radio is mended on the third day or the fourth.
TEST(SurvivalBot, IsRescued)
{
    BotCamp camp("survival.forest", 3);
    ASSERT_TRUE(camp.Until([&] { return camp.AllDone(); }, 1300));
    for (size_t i = 0; i < 3; ++i)
        EXPECT_THAT(camp.Outcome(i), StartsWith("survival:victory,nights=5,tutorial=False,fire=level"));
}

}
