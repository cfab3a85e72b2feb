// Whole stages, played by players who keep to the rules.

#include <gtest/gtest.h>

#include "games/gloamforge/logic/StageParty.h"
#include "games/gloamforge/logic/generation/WorldGen.h"
#include "games/gloamforge/logic/stage/ServerStage.h"
#include "games/gloamforge/logic/world/ServersIsland.h"

using namespace Zuvo;
using namespace Zuvo::Games::Gloamforge::Logic;

namespace
{

Job PlayAll(StageBot& bot)
{
    co_await bot.GetReady();
    co_await bot.BringCrystals();
}

Job BreakHearts(StageBot& bot)
{
    co_await bot.GetReady();
    while (bot.Stage.Finale.HeartsLeft() > 0 && bot.Stage.Running())
        for (const Cell heart : bot.Stage.Gen.FinaleHearts)
        {
            co_await bot.WaitFor([&] { return bot.Me.Alive(); });
            bot.Tried.clear();
            if (bot.Stage.World().Get(heart) == Block::Heart)
                co_await bot.BreakHeart(heart);
        }
}

/// A party of bots that plays until the stage is over.
struct Played
{
    Played(int stage, int bots, uint64_t seed = 7) : Stage(StageSpec::For(stage), bots, seed), Party(Stage)
    {
        std::deque<Job> jobs;
        for (int i = 0; i < bots; ++i)
            jobs.push_back(PlayAll(Party.Join("player" + std::to_string(i))));
        Run(jobs);
    }

    void Run(std::deque<Job>& jobs)
    {
        Stage.Start();
        for (Job& job : jobs)
            job.Begin();
        while (Stage.Running())
            Party.Step();
        Party.Step();
        for (Job& job : jobs)
            job.Check();
    }

    CraftStage Stage;
    StageParty Party;
};

}

TEST(StagePlay, APartyGathersCraftsSmeltsAndLightsTheBeacon)
{
    const Played p(47, 2);
    EXPECT_EQ(p.Stage.Outcome, StageOutcome::Victory);
    EXPECT_GE(p.Stage.Delivered, p.Stage.Needed);
    EXPECT_EQ(p.Party.Count(CraftEventKind::Smelted), 6) << "An iron pickaxe each";
    EXPECT_GT(p.Party.Count(CraftEventKind::ZombieCrumbles), 0) << "They had to fight";
    EXPECT_EQ(p.Party.Count(CraftEventKind::BeaconLit), 1);
    EXPECT_EQ(p.Party.Count(CraftEventKind::Defeat), 0);
}

TEST(StagePlay, TheEmberDeepAndTheFarIslesCanBeWon)
{
    const Played ember(54, 2), isles(78, 2, 1);
    EXPECT_EQ(ember.Stage.Outcome, StageOutcome::Victory);
    EXPECT_EQ(isles.Stage.Outcome, StageOutcome::Victory);
    EXPECT_GT(isles.Party.Count(CraftEventKind::DawnBreaks), 0) << "This took them more than a night";
}

TEST(StagePlay, WhoWaitsLoses)
{
    CraftStage stage(StageSpec::For(2), 1, 3);
    StageParty party(stage);
    StageBot& bot = party.Join("idle");
    party.Run(1.0f);
    EXPECT_EQ(stage.Elapsed, 0.0f);
    stage.Start();
    party.Run(stage.Spec.TotalSeconds() + 5.0f);
    EXPECT_EQ(stage.Outcome, StageOutcome::Defeat);
    EXPECT_EQ(party.Count(CraftEventKind::Defeat), 1);
    EXPECT_EQ(party.Count(CraftEventKind::NightFalls), 1);
    EXPECT_EQ(party.Count(CraftEventKind::DawnBreaks), 0) << "There is none after the last night";
    EXPECT_LE(bot.Me.ActiveSeconds, stage.Elapsed);
    EXPECT_FALSE(stage.CheatWin());
    stage.Win();
    EXPECT_EQ(stage.Outcome, StageOutcome::Defeat);
}

TEST(StagePlay, AnEmptyStageIsAborted)
{
    CraftStage stage(StageSpec::For(2), 2, 3);
    CraftPlayer& a = stage.AddPlayer("a");
    stage.AddPlayer("b");
    a.Items.Add(Item::Diamond, 3);
    stage.SetPresent("a", false);
    stage.SetPresent("b", false);
    EXPECT_EQ(stage.Outcome, StageOutcome::Playing) << "Not before the start";
    EXPECT_EQ(&stage.AddPlayer("a"), &a);
    EXPECT_EQ(a.Items.Count(Item::Diamond), 3);
    stage.Start();
    stage.Tick(0.1f);
    stage.SetPresent("a", false);
    EXPECT_EQ(stage.Outcome, StageOutcome::Aborted);
}

TEST(StagePlay, TheSameSeedAndInputsGiveTheSameStage)
{
    const Played first(25, 2), second(25, 2), other(25, 2, 8);
    EXPECT_EQ(first.Party.Hash, second.Party.Hash);
    EXPECT_EQ(first.Party.Told, second.Party.Told);
    EXPECT_NE(first.Party.Hash, other.Party.Hash);
}

TEST(StagePlay, TheFinaleIsWonByBreakingItsHearts)
{
    CraftStage stage(StageSpec::For(100), 2, 7);
    StageParty party(stage);
    StageBot &miner = party.Join("miner"), &breaker = party.Join("breaker");
    EXPECT_TRUE(miner.Me.Items.Has(Item::CarvedPumpkin));
    const Job crystals = PlayAll(miner), hearts = BreakHearts(breaker);
    stage.Start();
    party.Play({&crystals, &hearts});
    EXPECT_EQ(stage.Outcome, StageOutcome::Victory);
    EXPECT_EQ(party.Count(CraftEventKind::HeartBroken), 4);
    EXPECT_EQ(party.Count(CraftEventKind::ElderRoars), 4);
    EXPECT_GE(party.Count(CraftEventKind::ElderRises), 1);
    EXPECT_EQ(party.Count(CraftEventKind::ElderFalls), 1);
    EXPECT_EQ(breaker.Me.HeartsBroken, 4);
    EXPECT_FALSE(stage.Elder.Out());
}

TEST(StagePlay, TheServersIslandReplacesOneThatDiffers)
{
    const StageSpec spec = StageSpec::For(78);
    const ServerStage made = ServerStage::Make(spec, 2, 9);
    StageWorld phone = WorldGen::Build(spec);
    EXPECT_EQ(made.Hash, WorldCodec::Hash(phone.World.RawCells()));
    const std::vector<GatewayPair> gates = phone.Gateways;
    phone.World.SetQuiet(gates[0].A, Block::Stone);
    phone.Gateways.clear();

    WorldCodec::Bytes cut = made.Wire;
    cut.resize(cut.size() / 2);
    EXPECT_FALSE(ServersIsland::Lay(cut, phone, made.Hash));
    EXPECT_FALSE(ServersIsland::Lay(made.Wire, phone, made.Hash + 1));
    EXPECT_EQ(phone.World.Get(gates[0].A), Block::Stone);
    EXPECT_TRUE(ServersIsland::Lay(made.Wire, phone, made.Hash));
    EXPECT_EQ(made.Hash, WorldCodec::Hash(phone.World.RawCells()));
    EXPECT_EQ(phone.Gateways, gates);
}
