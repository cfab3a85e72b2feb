#include <gtest/gtest.h>

#include <limits>

#include "games/survival/logic/Campers.h"
#include "games/survival/logic/camp/SurvivalCamp.h"

using namespace Zuvo;
using namespace Zuvo::Games::Survival::Logic;

namespace
{

constexpr uint64_t Seed = 7;

/// What a save comes back as: after every fifth night chests and start items are new, except the chests by the camp.
CampSave NextMorning(CampSave save, const SurvivalMission& loaded)
{
    if (save.Night % ResourceField::ChestRefillNights != 0 || save.Night == 0)
        return save;
    ++save.Epoch;
    save.Taken.clear();
    std::erase_if(save.Looted, [&](int id) {
        const auto& nodes = loaded.Resources.Nodes();
        const auto node = std::find_if(nodes.begin(), nodes.end(), [&](const ResourceNode& it) { return it.Spec.Id == id; });
        return ForestLayout::RingOf(node->Spec.Position) != 1;
    });
    return save;
}

}

TEST(Camp, LivesThroughNinetyNineNightsSavedAndLoadedEachMorning)
{
    CampSave save = SurvivalCamp::NewCamp();
    save.Seed = Seed;
    size_t mostLooted = 0;
    int raids = 0;
    while (save.Night < SurvivalCamp::MaxNights)
    {
        SCOPED_TRACE(save.Night);
        HeadlessForest forest(SurvivalCamp::Config(&save), Seed, &save);
        SurvivalMission& m = forest.Mission;
        ASSERT_EQ(m.ExportCamp(), NextMorning(save, m));

        Campers campers(forest);
        const int night = save.Night;
        while (m.CampNightsDone == night && m.Outcome == MissionOutcome::Running)
            campers.Step();
        ASSERT_EQ(m.Outcome, MissionOutcome::Running);
        save = m.ExportCamp();
        ASSERT_EQ(save.Night, night + 1);
        ASSERT_EQ(SurvivalCamp::Validate(&save), "");
        mostLooted = std::max(mostLooted, save.Looted.size());
        raids += m.RaidsRepelled;
    }
    EXPECT_GT(mostLooted, 10u);
    EXPECT_GT(raids, 3);
    EXPECT_EQ(save.Kits.size(), 4u);
    EXPECT_EQ(save.Epoch, SurvivalCamp::MaxEpoch);
}

TEST(Camp, KeepsCropsScoutsAndBarricades)
{
    for (int growth = 0; growth <= 100; ++growth)
    {
        CampSave save{.Level = 2, .Bench = 3, .Rescued = 0b1011, .Clues = 0b1111, .Beds = 0b1010, .ScoutNights = 12};
        save.Plots = {{2, CropKind::Carrot, growth, true}, {5, CropKind::None}};
        save.Barricades = {{3, 17.5f}, {8, 180}};
        save.Kits = {{"a", 15, 2}};
        HeadlessForest forest(SurvivalCamp::Config(&save), Seed, &save);
        SurvivalMission& m = forest.Mission;
        ASSERT_EQ(m.ExportCamp(), save) << growth;
        if (growth > 0)
            continue;

        // Two beds for three scouts: the last one waits, until somebody builds a third.
        EXPECT_EQ(m.Scouts[0].Bed, 1);
        EXPECT_EQ(m.Scouts[1].Bed, 3);
        EXPECT_EQ(m.Scouts[2].State, ScoutState::Lost);
        EXPECT_EQ(m.Scouts[3].State, ScoutState::WaitingForBed);
        forest.Join("a", {});
        EXPECT_EQ(forest.Players[0].Body.Inventory.BaseSack(), 15);
        EXPECT_EQ(forest.Players[0].Body.Inventory.AxeGrade(), 2);
        m.Stock.Add(ItemId::Wood, 6);
        m.Stock.Add(ItemId::Cloth, 3);
        EXPECT_EQ(m.BuildBed(forest.Players[0].Body, 1), CraftResult::NoFreeSocket);
        EXPECT_EQ(m.BuildBed(forest.Players[0].Body, 0), CraftResult::Ok);
        EXPECT_EQ(m.Scouts[3].Bed, 0);
        EXPECT_EQ(m.RescuedCount(), 3);
        EXPECT_EQ(forest.Players[0].Body.Gems, SurvivalMission::ScoutGems);
    }
}

TEST(Camp, BringsBackWhoLeft)
{
    CampSave save = SurvivalCamp::NewCamp();
    HeadlessForest forest(SurvivalCamp::Config(&save), Seed, &save);
    SurvivalMission& m = forest.Mission;
    {
        Survivor& ranger = m.AddSurvivor("r", {ClassId::Ranger, 2}, false);
        EXPECT_EQ(&m.AddSurvivor("r", {ClassId::Medic, 1}, false), &ranger);
        EXPECT_EQ(ranger.Inventory.Count(ItemId::Arrows), 20);
        ranger.Inventory.TryAdd(ItemId::StrongAxe, 1);
        ranger.Inventory.UpgradeSack(15);
        ranger.Gems = 4;
        ranger.DeedA = 9;
        m.RemoveSurvivor(ranger.Id);
    }
    EXPECT_EQ(m.Results().size(), 1u);
    Survivor& back = m.AddSurvivor("r", {ClassId::Medic, 1}, false);
    EXPECT_EQ(back.Id, 1);
    EXPECT_EQ(back.Kit, ClassKit(ClassId::Ranger, 2));
    EXPECT_EQ(back.Gems, 4);
    EXPECT_EQ(back.DeedA, 9);
    EXPECT_EQ(back.Inventory.SackCapacity, 15);
    EXPECT_EQ(back.Inventory.AxeGrade(), 2);
    EXPECT_EQ(back.Inventory.Count(ItemId::StrongAxe), 1);
    EXPECT_EQ(back.Inventory.Count(ItemId::Arrows), 20);    // what it left with, and no second start kit

    // The kits of the longest gone make room; survivors who are here keep theirs.
    for (int i = 0; i < SurvivalCamp::MaxKits; ++i)
        m.RemoveSurvivor(m.AddSurvivor("guest" + std::to_string(i), {}, false).Id);
    const auto kits = m.ExportCamp().Kits;
    ASSERT_EQ(kits.size(), 16u);
    EXPECT_EQ(kits.front().UserId, "guest1");
    EXPECT_EQ(kits.back(), (CampKit{"r", 15, 2}));
}

TEST(Camp, RefusesSavesThatCannotBe)
{
    const struct
    {
        const char* Part;
        std::function<void(CampSave&)> Break;
    } cases[] = {
        {"", [](CampSave&) {}},
        {"night", [](CampSave& s) { s.Night = 100; }},
        {"level", [](CampSave& s) { s.Level = 0; }},
        {"fire", [](CampSave& s) { s.Fire = std::numeric_limits<float>::quiet_NaN(); }},
        {"stock", [](CampSave& s) { s.Stock[ItemId::Lantern] = 1; }},
        {"stock", [](CampSave& s) { s.Stock[ItemId::Wood] = 1000; }},
        {"barricades",
         [](CampSave& s) {
             s.Barricades = {{1, 151}};
         }},
        {"barricades",
         [](CampSave& s) {
             s.Barricades = {{1, 5}, {1, 5}};
         }},
        {"kits",
         [](CampSave& s) {
             s.Kits = {{"a", 20, 0}};
         }},
        {"kits",
         [](CampSave& s) {
             s.Kits = {{"a", 5, 0}, {"a", 15, 0}};
         }},
        {"seed", [](CampSave& s) { s.Seed = -1; }},
        {"epoch", [](CampSave& s) { s.Epoch = 20; }},
        {"looted",
         [](CampSave& s) {
             s.Looted = {4, 4};
         }},
        {"taken", [](CampSave& s) { s.Taken = {1000}; }},
        {"bench", [](CampSave& s) { s.Bench = 5; }},
        {"scouts", [](CampSave& s) { s.Beds = 16; }},
        {"plots",
         [](CampSave& s) {
             s.Plots = {{0, CropKind::None, 0, true}};
         }},
        {"plots",
         [](CampSave& s) {
             s.Plots = {{6, CropKind::Carrot, 5}};
         }},
    };
    for (const auto& [part, breakIt] : cases)
    {
        CampSave save;
        breakIt(save);
        EXPECT_EQ(SurvivalCamp::Validate(&save), part);
    }
    EXPECT_EQ(SurvivalCamp::Validate(nullptr), "night");
}

TEST(Camp, PlansItsNights)
{
    using enum CampNightKind;
    const struct
    {
        int Night;
        CampNightKind Kind;
        int Zombies;    ///< for one player on `Normal`
    } nights[] = {
        {1, Calm, 0},   {2, Gust, 3},  {3, LightFog, 3},   {4, HeavyFog, 4}, {6, LightFog, 4}, {9, HeavyFog, 5},
        {10, Horde, 9}, {16, Gust, 8}, {24, HeavyFog, 10}, {30, Horde, 14},  {99, Horde, 14},
    };
    SurvivalConfig config = SurvivalCamp::Config(nullptr);
    for (const auto& [night, kind, zombies] : nights)
    {
        EXPECT_EQ(SurvivalCamp::KindOf(night), kind) << night;
        EXPECT_EQ(config.NightZombieCount(1, night), zombies) << night;
    }
    EXPECT_EQ(config.NightZombieCount(2, 10), 12);
    config.Difficulty = Difficulty::Hard;
    EXPECT_EQ(config.NightZombieCount(1, 4), 6);

    const auto fog = SurvivalCamp::FogSchedule(config, 1, 10);
    ASSERT_EQ(fog.size(), 6u);
    EXPECT_EQ(fog[0].Cycle, 3);
    EXPECT_FLOAT_EQ(fog[0].StartOffset, 17.1f);
    EXPECT_FLOAT_EQ(fog[1].StartOffset, 169.4f);
    EXPECT_FLOAT_EQ(fog[2].Duration, 50.4f);
    const auto gusts = SurvivalCamp::Gusts(config, 1, 20);
    ASSERT_EQ(gusts.size(), 2u);
    EXPECT_EQ(gusts[1].Cycle, 16);
    EXPECT_FLOAT_EQ(SurvivalCamp::Strength(20).Health, 1.38f * 1.1f);
    EXPECT_FLOAT_EQ(SurvivalCamp::Strength(11).Damage, 1.08f);

    const CampSave late{.Night = 99, .Level = 9, .Difficulty = 2};
    config = SurvivalCamp::Config(&late);
    EXPECT_EQ(config.FirstCycle, 99);
    EXPECT_EQ(config.FireStartLevel, 6);
    EXPECT_FLOAT_EQ(config.BarricadeHealth, 320);
    EXPECT_FLOAT_EQ(config.FireBurnNightPerSecond, 0.065f);
}
