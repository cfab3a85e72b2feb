#include <gtest/gtest.h>

#include "app/HudFaults.h"
#include "games/survival/hud/Player.h"

// The moments that matter, as players see them: on phone and desktop, in both languages. Nothing may be cut off or lie over
// something else, and the next thing to do is always there.
namespace Zuvo::Games::Survival::Testing
{

using namespace Platform;

namespace Map = SurvivalLayout;

class Moments : public testing::TestWithParam<Handset>
{
protected:
    static void Take(Player& p, const std::string& name)
    {
        p.Pass(0.5);
        for (const std::string& fault : Zuvo::Shell::HudFaults(*UiRoot::Instance()))
            ADD_FAILURE() << name << ": " << fault;
        p.Draw(name);
    }
};

TEST_P(Moments, OfTheFirstDay)
{
    Player p(GetParam(), "survival.tutorial");
    Take(p, "1-tutorial");
    EXPECT_NE(p.Banner(), "");
}

TEST_P(Moments, OfACampDay)
{
    Player p(GetParam(), "camp.nika");
    p.SetClock(2, DayPhase::Day, 20);
    p.Server->Session->CampOwnerName = "The Longest Name Allowed";
    SurvivalMission& mission = p.Mission();
    mission.Stock.Add(ItemId::Wood, 24);
    mission.Stock.Add(ItemId::Scrap, 9);
    mission.Stock.Add(ItemId::BunnyPelt, 5);
    mission.Stock.Add(ItemId::WolfPelt, 2);
    constexpr ItemStack Carried[] = {{ItemId::Bow, 1}, {ItemId::Arrows, 12}, {ItemId::Bandage, 2}, {ItemId::Wood, 3}, {ItemId::CookedMeat, 1}};
    for (const ItemStack& stack : Carried)
        p.Bag().TryAdd(stack.Item, stack.Count);
    p.GoTo({0, 0, -7}, 0);
    Take(p, "2-camp");
    p.GoTo({0, 0, -2.6f}, 0);
    Take(p, "3-fire");
    EXPECT_NE(p.Prompt(), "");
    p.StandBefore(Map::Workbench);
    Take(p, "4-workbench");
    p.StandBefore(Peddler::Spot);
    Take(p, "5-trade");

    p.Bag().UpgradeSack(25);
    for (int item = static_cast<int>(ItemId::Bolts); item <= static_cast<int>(ItemId::BearPelt); ++item)
        p.Bag().TryAdd(static_cast<ItemId>(item), 1);
    p.StandBefore(Map::Stash);
    Take(p, "5-full-sack");
    p.StandBefore(Map::Workbench);
    Take(p, "5-full-sack-workbench");
}

/// Children to look for, then to put to bed; and a friend to watch for whoever is out.
TEST_P(Moments, OfALaterDay)
{
    Player p(GetParam(), "camp.nika", 1);
    p.SetClock(3, DayPhase::Day, 15);
    SurvivalMission& mission = p.Mission();
    mission.Fire.Fuel = 500;    // for days
    p.GoTo({0, 0, -7}, 0);
    p.Pass(6);                  // until the news are gone
    Take(p, "10-lost-child");
    EXPECT_NE(p.Banner(), "");
    for (Scout& scout : mission.Scouts)
        scout.State = ScoutState::WaitingForBed;
    Take(p, "10-no-bed");
    EXPECT_NE(p.Banner(), "");
    p.Served().Survivor().Vitals.Restore(0, 0, 50, LifeState::Out, 0);
    Take(p, "10-out");
    EXPECT_NE(p.Prompt(), "");
}

/// Cold, dark, and not alone.
TEST_P(Moments, OfANight)
{
    Player p(GetParam(), "camp.nika", 1);
    SurvivorAgent& mate = p.Server->Agent(0);
    p.SetClock(10, DayPhase::Night, 25);
    p.Mission().Fire.Fuel = p.Mission().Fire.Bar() * 0.12f;
    p.Bag().TryAdd(ItemId::Lantern, 1);
    p.Served().Body->UseItem(ItemId::Lantern);
    p.GoTo({2, 0, 17}, 20);
    for (const Vec3& place : {Vec3(3, 0, 21), Vec3(6, 0, 22), Vec3(1, 0, 23)})
        p.Server->AddZombie(place);
    p.Server->Put(mate, {3, 0, 18});
    mate.Survivor().Vitals.ApplyDamage(500);
    p.Served().Survivor().Vitals.Warmth = 34;
    p.Served().Survivor().Vitals.Stamina = 40;
    Take(p, "6-night");
    EXPECT_NE(p.Prompt(), "");

    p.Served().Survivor().Vitals.ApplyDamage(20);
    p.Pass(0.2);
    p.Draw("6-struck");

    p.Served().Survivor().Vitals.ApplyDamage(500);
    Take(p, "7-downed");
    EXPECT_NE(p.Prompt(), "");
}

TEST_P(Moments, OfTheEnd)
{
    Player p(GetParam(), "camp.nika");
    p.Served().Survivor().Vitals.ApplyDamage(500);
    p.Served().Survivor().Vitals.BleedOutRemaining = 0.1f;
    EXPECT_TRUE(p.Until([&] { return p.Seen().Mission->Outcome != MissionOutcome::Running; }, 30));
    Take(p, "8-results-camp");
}

TEST_P(Moments, OfTheTutorialsEnd)
{
    Player p(GetParam(), "survival.tutorial");
    p.Served().Survivor().Vitals.ApplyDamage(500);
    p.Served().Survivor().Vitals.BleedOutRemaining = 0.1f;
    EXPECT_TRUE(p.Until([&] { return p.Seen().Mission->Outcome != MissionOutcome::Running; }, 30));
    Take(p, "9-results-tutorial");
}

INSTANTIATE_TEST_SUITE_P(Everywhere, Moments,
                         testing::Values(Handset{"phone", "fa"}, Handset{"phone", "en"}, Handset{"phone", "fa", 1.5f}, Handset{"desktop", "fa"},
                                         Handset{"desktop", "en"}),
                         [](const auto& sight)
{
    std::string name = sight.param.Name();
    std::ranges::replace(name, '-', '_');
    return name;
});

}
