#include <gtest/gtest.h>

#include <map>

#include "games/survival/logic/Campers.h"

using namespace Zuvo;
using namespace Zuvo::Games::Survival::Logic;

TEST(Rescue, FourCampersLiveThroughFiveNightsAndAreFetched)
{
    HeadlessForest forest({}, 11);
    Campers campers(forest);
    SurvivalMission& m = forest.Mission;
    std::map<MissionEventKind, int> told;
    m.Events.Always([&](const MissionEvent& e) { ++told[e.Kind]; });
    float thickest = 0, hungriest = 100;
    int mostZombies = 0;
    while (m.Outcome == MissionOutcome::Running)
    {
        campers.Step();
        thickest = std::max(thickest, m.Fog.Density);
        mostZombies = std::max(mostZombies, static_cast<int>(forest.Zombies.size()));
        for (const auto& player : forest.Players)
            hungriest = std::min(hungriest, player.Body.Vitals.Hunger);
    }

    EXPECT_EQ(m.Outcome, MissionOutcome::Victory);
    EXPECT_GE(m.Clock.Elapsed, m.Config.MissionSeconds());
    EXPECT_EQ(told[MissionEventKind::SignalSent], 1);
    EXPECT_EQ(told[MissionEventKind::RadioPartInstalled], 3);
    EXPECT_GE(m.FireLevel(), 3);
    EXPECT_EQ(told[MissionEventKind::Gust], 1);
    EXPECT_FLOAT_EQ(thickest, m.Config.HeavyFogDensity);
    EXPECT_GT(hungriest, 20);    // without a meal it would be empty
    EXPECT_GE(m.BenchLevel, 2);
    EXPECT_EQ(told[MissionEventKind::BarricadeBuilt], 8);
    EXPECT_GE(m.FishCaught, 2);
    EXPECT_GE(m.CropsHarvested, 1);
    EXPECT_EQ(m.RaidsRepelled, 1);
    EXPECT_GT(mostZombies, 8);
    for (const SurvivorResult& result : m.Results())
    {
        EXPECT_TRUE(result.Completed);
        EXPECT_EQ(result.NightsSurvived, 5);
        EXPECT_GT(result.DeedA + result.DeedB, 0) << result.Class.ToString();
    }
}

TEST(Rescue, OneDiesByEachWayOfDying)
{
    const Vec3 outside{45, 0, 0};
    struct Lab
    {
        HeadlessForest& Forest;
        HeadlessForest::Player& Victim;
    };
    const struct
    {
        const char* Way;
        int Cycle;
        DayPhase Phase;
        std::function<void(Lab)> Prepare;
    } ways[] = {
        {"zombie", 1, DayPhase::Night, [](Lab lab) { lab.Forest.AddZombie(lab.Victim.Position + Vec3(5, 0, 0)); }},
        {"bear", 1, DayPhase::Day,
         [](Lab lab) {
             lab.Forest.Animals.emplace_back(AnimalSpawn{AnimalKind::Bear, lab.Victim.Position + Vec3(8, 0, 0)}, 1);
         }},
        {"cultist", 1, DayPhase::Night,
         [](Lab lab) {
             const Vec3 at = lab.Victim.Position + Vec3(9, 0, 0);
             lab.Forest.Cultists.emplace_back(at, CultKind::Caster, at, true, lab.Forest.Mission.Random);
         }},
        {"nightwalker", 2, DayPhase::Night, [](Lab lab) { lab.Victim.Body.Vitals.Health = 60; }},
        {"lightning", 1, DayPhase::Day, [](Lab lab) { lab.Forest.Mission.ForceWeather(WeatherKind::Storm); }},
        {"hunger", 1, DayPhase::Day,
         [](Lab lab) {
             lab.Victim.Body.Vitals.Hunger = 0;
             lab.Victim.Body.Vitals.Health = 20;
         }},
        {"cold", 1, DayPhase::Day, [](Lab lab) { lab.Victim.Position = SnowPlan::At(0, 150); }},
    };
    for (const auto& [way, cycle, phase, prepare] : ways)
        for (bool alone : {true, false})
        {
            SCOPED_TRACE(way);
            SurvivalConfig config;
            config.MaxZombiesAlive = 0;
            config.Raids = phase == DayPhase::Night && cycle == 2;    // and with them the nightwalker's hunts
            HeadlessForest forest(config, 3);
            SurvivalMission& m = forest.Mission;
            forest.Animals.clear();
            forest.Join("victim", {});
            if (!alone)
                forest.Join("friend", {});
            HeadlessForest::Player& victim = forest.Players.front();
            victim.Position = outside;
            m.Clock.Elapsed = MissionClock::PhaseStart(m.Config, cycle, phase);
            forest.Step();
            prepare({forest, victim});

            while (victim.Body.Vitals.State == LifeState::Alive && m.Now().Cycle == cycle)
                forest.Step();
            ASSERT_EQ(victim.Body.Vitals.State, LifeState::Downed);
            if (alone)
            {
                // Nobody is left to help.
                for (int i = 0; i < 51; ++i)
                    forest.Step();
                EXPECT_EQ(m.Outcome, MissionOutcome::Defeat);
                EXPECT_EQ(m.Defeat, DefeatReason::Overrun);
                continue;
            }
            // The friend doesn't come: it bleeds out, and is back at dawn.
            forest.Players.back().Body.Vitals.SetInvulnerable(true);
            while (m.Now().Phase != DayPhase::Dawn && victim.Body.Vitals.State != LifeState::Out)
                forest.Step();
            while (m.Now().Phase != DayPhase::Dawn)
                forest.Step();
            EXPECT_EQ(victim.Body.Vitals.State, LifeState::Alive);
            EXPECT_EQ(victim.Body.NightsSurvived, 1);
        }
}
