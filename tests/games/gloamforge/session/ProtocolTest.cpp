#include <gtest/gtest.h>

#include "base/Allowance.h"
#include "games/gloamforge/logic/stage/ServerStage.h"
#include "games/gloamforge/session/CraftNet.h"
#include "games/gloamforge/session/Gateways.h"
#include "games/gloamforge/session/EditGuesses.h"
#include "games/gloamforge/session/IslandTransfer.h"
#include "games/gloamforge/session/PlayerRequest.h"
#include "games/gloamforge/session/SignsOfLife.h"
#include "games/gloamforge/session/server/IslandCopies.h"

using namespace Zuvo;
using namespace Zuvo::Games::Gloamforge;
using namespace Zuvo::Games::Gloamforge::Logic;
using Platform::InputButtons;
using Platform::InputCmd;

TEST(Protocol, CreaturesAndJobsTravelRounded)
{
    Mob mob;
    mob.Position = {1.234f, -0.5f, 1023.999f};
    mob.Yaw = -90.0f;
    EXPECT_EQ(MobNet::From(mob).Yaw, 192);
    EXPECT_LT(glm::distance(MobNet::From(mob).Position(), mob.Position), 0.01f);
    EXPECT_EQ(MobNet::From(mob).Health, 255) << "one without a maximum";
    mob.Yaw = 359.9f;
    EXPECT_EQ(MobNet::From(mob).Yaw, 0);

    CraftPlayer player;
    EXPECT_EQ(SmeltNet::From(player, 5.0f), SmeltNet());
    player.SmeltStatus = SmeltStatus::NoInput;
    player.SmeltEndedAt = 5.0f;
    EXPECT_EQ(SmeltNet::From(player, 7.9f).Status, SmeltStatus::NoInput) << "why it ended shows for a moment";
    EXPECT_EQ(SmeltNet::From(player, 8.1f), SmeltNet());
    player.SmeltRecipe = Recipe::SmeltIron;
    player.SmeltLeft = 300;
    player.SmeltProgress = 1.0f;
    const SmeltNet job = SmeltNet::From(player, 9.0f);
    EXPECT_TRUE(job.Busy());
    EXPECT_EQ(job.Left, 255);
    EXPECT_EQ(job.Progress, 128);
}

TEST(Protocol, RequestsRunOnceInOrderAndAtTheirStep)
{
    RequestInbox inbox;
    const auto ask = [](uint32_t number, uint32_t step) { return PlayerRequest{.Number = number, .Step = step}; };
    const auto runs = [&](uint32_t step, double now)
    {
        std::string run;
        while (const auto request = inbox.Next(step, now))
            run += std::to_string(request->Number) + " ";
        return run;
    };
    inbox.Receive(ask(2, 10), 0.0);
    EXPECT_EQ(runs(20, 0.0), "") << "the first is still on its way";
    inbox.Receive(ask(1, 10), 0.0);
    inbox.Receive(ask(2, 10), 0.0);
    EXPECT_EQ(runs(9, 0.0), "") << "the body isn't there yet";
    EXPECT_EQ(runs(10, 0.0), "1 2 ");
    inbox.Receive(ask(1, 10), 0.1);
    EXPECT_EQ(runs(20, 0.1), "") << "a copy";
    inbox.Receive(ask(3, 4000000), 0.1);
    EXPECT_EQ(runs(20, 0.2), "");
    EXPECT_EQ(runs(20, 0.5), "3 ") << "nobody waits for steps that never come";
    inbox.Receive(ask(4000000, 1), 0.5);
    inbox.Receive(ask(4, 1), 0.5);
    EXPECT_EQ(runs(20, 9.0), "4 ") << "a made-up number holds nothing up";
}

TEST(Protocol, GuessesYieldToTheServer)
{
    VoxelGrid world(8, 8, 8);
    EditGuesses guesses;
    const Cell cell{3, 3, 3};
    const auto guess = [&](Block block, uint32_t request) { return guesses.Guess(world, cell, block, request, 0.0f); };
    EXPECT_FALSE(guess(Block::Air, 1)) << "it is there already";
    EXPECT_TRUE(guess(Block::Stone, 2));
    guesses.Refused(world, 2);
    EXPECT_EQ(world.Get(cell), Block::Air);

    EXPECT_TRUE(guess(Block::Stone, 4));
    guesses.Apply(world, cell, Block::Stone);
    guesses.Refused(world, 4);
    EXPECT_EQ(world.Get(cell), Block::Stone) << "the server's word stands";

    EXPECT_TRUE(guess(Block::Air, 5));
    guesses.Expire(world, EditGuesses::SilenceSeconds - 0.1f);
    EXPECT_EQ(world.Get(cell), Block::Air);
    guesses.Expire(world, EditGuesses::SilenceSeconds);
    EXPECT_EQ(world.Get(cell), Block::Stone) << "no answer at all";
}

/// Broken, filled and broken again before the first answer is there.
TEST(Protocol, GuessesOfOneCellAreSettledInOrder)
{
    VoxelGrid world(8, 8, 8);
    EditGuesses guesses;
    const Cell cell{3, 3, 3};
    world.Set(cell, Block::Stone);
    const auto begin = [&]
    {
        guesses.Guess(world, cell, Block::Air, 1, 0.0f);
        guesses.Guess(world, cell, Block::Dirt, 2, 0.0f);
        guesses.Guess(world, cell, Block::Air, 3, 0.0f);
    };
    begin();
    for (const Block block : {Block::Air, Block::Dirt, Block::Air})
    {
        guesses.Apply(world, cell, block);
        EXPECT_EQ(world.Get(cell), Block::Air) << "nothing flickers";
    }
    EXPECT_EQ(guesses.Count(), 0);

    world.Set(cell, Block::Stone);
    begin();
    guesses.Apply(world, cell, Block::Air);
    guesses.Refused(world, 2);
    EXPECT_EQ(world.Get(cell), Block::Air);
    guesses.Refused(world, 3);
    EXPECT_EQ(world.Get(cell), Block::Air) << "as the server left it";

    guesses.Guess(world, cell, Block::Dirt, 4, 0.0f);
    guesses.Apply(world, cell, Block::Planks);
    EXPECT_EQ(world.Get(cell), Block::Planks) << "somebody else was faster";
    EXPECT_EQ(guesses.Count(), 0);
}

TEST(Protocol, AnIslandIsSentThriceAtMost)
{
    IslandCopies copies;
    EXPECT_EQ(copies.Serve(1, false, 0.0), nullptr) << "no stage yet";
    ServerStage made;
    made.Packed = WorldCodec::Pack(std::vector<uint8_t>(5000, 3));
    made.Wire = WorldCodec::ForWire(made.Packed);
    copies.Keep(made);
    EXPECT_NE(copies.Serve(1, false, 0.0), nullptr);
    EXPECT_EQ(copies.Serve(1, false, 2.0), nullptr) << "too soon";
    ASSERT_NE(copies.Serve(2, true, 2.0), nullptr);
    EXPECT_FALSE(WorldCodec::IsDeflated(*copies.Serve(2, true, 6.0)));
    EXPECT_NE(copies.Serve(1, false, 3.0), nullptr);
    EXPECT_NE(copies.Serve(1, false, 6.0), nullptr);
    EXPECT_EQ(copies.Serve(1, false, 60.0), nullptr) << "enough";
    copies.Done(2);
    EXPECT_EQ(copies.Serve(2, false, 60.0), nullptr) << "has one";

    IslandParts parts;
    parts.Take(0, 2, {1, 2}, 0.0);
    EXPECT_EQ(parts.Here(), 0u) << "nobody asked";
    parts.Expect(0.0);
    parts.Take(1, 2, {3}, 1.0);
    parts.Take(1, 2, {3}, 2.0);
    parts.Take(7, 2, {9}, 3.0);
    EXPECT_FALSE(parts.IsWhole());
    EXPECT_EQ(parts.HeardAt(), 2.0);
    parts.Take(0, 2, {1, 2}, 4.0);
    ASSERT_TRUE(parts.IsWhole());
    EXPECT_EQ(parts.Join(), (WorldCodec::Bytes{1, 2, 3}));
}

TEST(Protocol, StepsTellWhoPlaysAndWhoJumps)
{
    SignsOfLife signs;
    const auto step = [&](float yaw, bool jump, float height, uint8_t teleports = 0)
    { return signs.Observe(InputCmd::Create(1, {}, yaw, jump ? InputButtons::Jump : InputButtons::None), height, teleports); };
    EXPECT_FALSE(step(10, false, 5.0f).Active);
    EXPECT_FALSE(step(13, false, 5.0f).Active);
    EXPECT_TRUE(step(10, false, 5.0f).Active) << "turns add up";
    EXPECT_FALSE(step(10, true, 5.0f).Jumped) << "pressed, and under a roof";
    EXPECT_TRUE(step(10, false, 5.2f).Jumped);
    EXPECT_FALSE(step(10, false, 5.4f).Jumped) << "the same jump";
    step(10, true, 5.4f);
    EXPECT_FALSE(step(10, false, 9.0f, 1).Jumped) << "teleported";
    for (int i = 0; i < 4; ++i)
        step(10, false, 9.0f, 1);
    EXPECT_FALSE(step(10, false, 9.3f, 1).Jumped) << "lifted without a press";
}

TEST(Protocol, TravellersLookAwayFromTheirGate)
{
    const std::vector<GatewayPair> gates{{{10, 5, 10}, {40, 5, 40}, {10, 5, 12}, {38, 5, 40}}};
    EXPECT_FLOAT_EQ(Gateways::AwayFromGate(gates, {10.5f, 5, 12.5f}).value(), 0.0f);
    EXPECT_FLOAT_EQ(Gateways::AwayFromGate(gates, {38.5f, 5, 40.5f}).value(), -90.0f);
    EXPECT_FALSE(Gateways::AwayFromGate(gates, {20, 5, 20}));
}

TEST(Protocol, TenRequestsAtOnceThenEightASecond)
{
    Allowance budget(PlayerRequest::Burst, PlayerRequest::PerSecond);
    int taken = 0;
    for (int i = 0; i < 12; ++i)
        taken += budget.Take(5.0);
    EXPECT_EQ(taken, 10);
    EXPECT_FALSE(budget.Take(5.1));
    EXPECT_TRUE(budget.Take(5.13));
    EXPECT_FALSE(budget.Take(5.13));
}
