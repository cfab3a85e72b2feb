#include <gtest/gtest.h>

#include "engine/world/Tasks.h"
#include "games/gloamforge/session/Crafter.h"
#include "platform/core/LaunchArgs.h"

// Whole stages in one process: the server's rules, real connections, and players who do what people do.
using namespace Zuvo;
using namespace Zuvo::Games::Gloamforge;
using namespace Zuvo::Games::Gloamforge::Logic;
using namespace Zuvo::Games::Gloamforge::Testing;
using namespace Zuvo::Platform;

namespace
{

SessionAssignment Stage(int stage, std::vector<std::string> players)
{
    return {.SessionId = "session", .MapId = StageSpec::MapIdFor(stage), .Capacity = 4, .ExpectedPlayers = std::move(players)};
}

/// From bare hands to a pickaxe, a pillar and a tunnel.
Task<> Day(Crafter& crafter, int& done)
{
    co_await crafter.Gather(Block::Log, Item::Log, 3);
    for (int i = 0; i < 3; ++i)
        co_await crafter.Craft(Recipe::Planks);
    co_await crafter.Craft(Recipe::Sticks);
    co_await crafter.Craft(Recipe::CraftingTable);
    co_await crafter.Put(Item::CraftingTable);
    co_await crafter.Craft(Recipe::WoodPickaxe);
    co_await crafter.Gather(Block::Grass, Item::Dirt, 3);
    co_await crafter.GoOutside();
    co_await crafter.BuildUp(Item::Dirt, 3);
    for (int i = 0; i < 5; ++i)
    {
        co_await crafter.Dig(crafter.At().Offset(0, -1, 0));
        co_await crafter.Wait(0.5);
    }
    co_await crafter.Tunnel({1, 0}, 4);
    co_await crafter.Tunnel({0, 1}, 4);
    ++done;
}

Task<> Night(Crafter& crafter, int& done)
{
    co_await crafter.Fight(15.0);
    ++done;
}

/// Runs it for everybody, each in their own world.
void Begin(std::deque<Crafter>& crafters, Task<> (*what)(Crafter&, int&), int& done)
{
    for (Crafter& crafter : crafters)
    {
        auto once = std::make_shared<Subscription>();
        *once = crafter.Here.Here.Receiving.Subscribe([&crafter, &done, what, once]
        {
            once->Reset();
            Zuvo::Start(what(crafter, done));
        });
    }
}

void ExpectSameIslands(const CraftParty& party)
{
    const auto cells = [](const VoxelGrid& grid) { return std::vector<uint8_t>(grid.RawCells().begin(), grid.RawCells().end()); };
    const std::vector<uint8_t> servers = cells(party.Server.Grid());
    for (const Machine& client : party.Clients)
        EXPECT_TRUE(cells(client.Grid()) == servers);
}

}

/// They look past the beacon, each at their own side of it.
TEST(Arrival, PutsNobodysCameraIntoAnother)
{
    constexpr float Behind = 4.2f, Aside = 1.0f;    // metres
    const std::vector<std::string> names{"a", "b", "c", "d"};
    CraftParty party(Stage(1, names));
    for (const std::string& name : names)
        party.Connect(name);
    ASSERT_TRUE(party.Until([&] { return party.Runner().Agents().size() == names.size(); }));
    for (const CraftAgent* one : party.Runner().Agents())
        for (const CraftAgent* other : party.Runner().Agents())
            EXPECT_GT(Platform::Logic::Flat::DistanceXZ(one->Owner().Position() - one->Owner().ForwardAxis() * Behind, other->Owner().Position()),
                      Aside);
}

/// 150 ms each way, give or take 30, and one packet in twenty lost: what players do is still what they see.
TEST(Party, DigsBuildsAndFightsOverABadNetwork)
{
    const std::vector<std::string> names{"ana", "bo", "cyrus"};
    CraftParty party(Stage(1, names));
    std::deque<Crafter> crafters;
    for (const std::string& name : names)
        crafters.emplace_back(party.Join(name, NetConditions{150, 30, 5}), static_cast<int>(crafters.size()));
    ASSERT_TRUE(party.Until([&] { return party.Sim().Started; }));
    party.Hurries = true;

    int done = 0;
    Begin(crafters, Day, done);
    ASSERT_TRUE(party.Until([&] { return done == 3; }, 100)) << crafters[0].Doing << ", " << crafters[1].Doing << ", " << crafters[2].Doing;
    party.Sim().SkipTo(CraftClock::DuskOf(party.Sim().Spec, 1) + party.Sim().Spec.DuskSeconds - 1.0f);
    for (const Crafter& crafter : crafters)
        party.Sim().Creatures.SpawnForTest(MobKind::Zombie, crafter.Behind().Feet(), &party.Player(crafter.Me().UserId()));
    Begin(crafters, Night, done);
    ASSERT_TRUE(party.Until([&] { return done == 6; }, 60));
    party.For(1.0);

    const MotorDiagnostics& motor = PredictedMotor::Stats();
    EXPECT_LT(motor.MaxCorrection, 0.05f) << motor.Mispredictions << " corrections";
    EXPECT_EQ(motor.HardSnaps, 0);
    for (const Crafter& crafter : crafters)
    {
        const CraftPlayer& player = party.Player(crafter.Me().UserId());
        EXPECT_EQ(crafter.Flickers, 0);
        EXPECT_EQ(player.Crafted, 6);
        EXPECT_GE(player.Placed, 4);
        EXPECT_GE(player.Mined, 11) << "and the tunnels, which may come out into the open";
        EXPECT_GT(player.Hits, 0) << player.Id;
    }
    ExpectSameIslands(party);
}

TEST(Party, LateComersGetTheIslandAsItIs)
{
    CraftParty party(Stage(4, {"ana"}));
    Crafter ana(party.Join("ana"), 0);
    ASSERT_TRUE(party.Until([&] { return party.Sim().Started; }));
    const Cell ground = ana.At().Offset(2, -1, 0);
    VoxelGrid& island = party.Sim().World();
    island.Set(ground, Block::Air);
    island.Set(ground, Block::Planks);
    island.Set(ground.Offset(0, 1, 0), Block::Torch);
    party.For(0.3);
    EXPECT_EQ(party.Runner().Edits.Count(), 2) << "one entry for each cell";

    party.Join("bo");
    EXPECT_EQ(party.Clients[1].Grid().Get(ground), Block::Planks);
    // One whose own island can't be trusted fetches the server's first
    LaunchArgs::Set({"-zuvo-craft-world-sync"});
    party.Join("cyrus");
    LaunchArgs::Set({});
    ExpectSameIslands(party);
    EXPECT_EQ(party.Clients[2].Runner().Agents().size(), 3u);

    // The same seat again, from another connection
    const Vec3 feet = party.Clients[1].Agent()->Owner().Position();
    party.Clients[1].Net.Shutdown();
    party.For(0.3);
    PlayerIdentity& bo = party.Players[1];
    party.Runner().ServerPlayerDisconnected(bo);
    Machine& back = party.Clients.emplace_back();
    back.Net.Port = party.Server.Net.Port;
    back.Net.StartClient();
    ASSERT_TRUE(party.Until([&] { return back.Net.IsConnectedClient(); }));
    party.For(0.2);
    bo.ClientId = back.Net.LocalClientId();
    party.Runner().ServerPlayerJoined(bo);
    ASSERT_TRUE(party.Until([&] { return back.Runner().ClientWorldReady() && back.Agent(); }));
    EXPECT_LT(glm::distance(back.Agent()->Owner().Position(), feet), 0.1f);
    EXPECT_EQ(party.Runner().Agents().size(), 3u);
    back.Agent()->Break(ground);
    EXPECT_TRUE(party.Until([&] { return back.Agent()->ResultCount == 1; }, 2)) << "requests are counted anew";

    // Whoever leaves for good and returns has the way home still before them
    party.Runner().ServerPlayerLeft(bo);
    ASSERT_TRUE(party.Until([&] { return !back.Agent(); }));
    const Vec3 away = ana.At().Offset(-5, 0, 0).Feet();
    party.Player("bo").Position = away;
    party.Runner().ServerPlayerJoined(bo);
    ASSERT_TRUE(party.Until([&] { return back.Agent() != nullptr; }));
    EXPECT_LT(Platform::Logic::Flat::DistanceXZ(back.Agent()->Owner().Position(), away), 0.5f);
}

/// Or a crystal that is awake on their phone would still sleep when they dig it.
TEST(Party, NoPhoneIsAheadOfTheRules)
{
    CraftParty party(Stage(3, {"ana"}));
    const Machine& ana = party.Join("ana");
    ASSERT_TRUE(party.Until([&] { return ana.Runner().Elapsed() > 0.0f; }));
    EXPECT_FALSE(party.Until([&] { return ana.Runner().Elapsed() > party.Sim().Elapsed; }, 1));
}

TEST(Party, AWonStageIsReportedOnce)
{
    CraftParty party(Stage(3, {"ana", "bo"}));
    Machine& ana = party.Join("ana");
    party.Join("bo");
    ASSERT_TRUE(party.Until([&] { return party.Sim().Started; }));
    std::vector<CraftEventKind> told;
    ana.Runner().EventReceived.Always([&](const StageEventNet& event) { told.push_back(event.Kind); });

    party.Runner().ServerPlayerLeft(party.Players[1]);
    party.Player("ana").Food = 7.0f;
    EXPECT_TRUE(party.Until([&] { return ana.Agent()->Food == 7; }, 3)) << "she sees that she is hungry";
    const Vec3 start = ana.Agent()->Owner().Position();
    for (CraftAgent* agent : party.Runner().Agents())
        if (agent->UserId() == "ana")
            agent->ServerPut(start + Vec3(6, 1, 0));
    party.For(0.3);
    party.Sim().Harm.Hurt(party.Player("ana"), 1000.0f, 0);
    ASSERT_TRUE(party.Until([&] { return ana.Agent()->Down.Value(); }, 3) && party.Until([&] { return !ana.Agent()->Down.Value(); }, 30));
    party.For(0.3);
    EXPECT_LT(Platform::Logic::Flat::DistanceXZ(ana.Agent()->Owner().Position(), start), 1.5f) << "back at the beacon, not where she fell";
    party.Player("ana").Items.Add(Item::Crystal, party.Sim().Needed);
    ana.Agent()->DepositRpc();
    ASSERT_TRUE(party.Until([&] { return !party.Outcomes.empty(); }, 3));
    party.For(0.5);

    ASSERT_EQ(party.Outcomes.size(), 1u);
    const GameOutcome& outcome = party.Outcomes[0];
    EXPECT_EQ(outcome.Outcome, "victory");
    ASSERT_EQ(outcome.Players.size(), 2u);
    EXPECT_TRUE(outcome.Players[0].Completed);
    EXPECT_EQ(outcome.Players[0].Score, 3);
    EXPECT_EQ(outcome.Players[0].Stats.at("crystalsDelivered"), party.Sim().Needed);
    EXPECT_FALSE(outcome.Players[1].Completed) << "who has left wins nothing";
    EXPECT_FALSE(outcome.Players[1].Score);

    EXPECT_EQ(std::ranges::count(told, CraftEventKind::Victory), 1);
    EXPECT_TRUE(ana.Runner().Look().BeaconLit);
    const float ended = ana.Runner().Elapsed();
    party.For(0.3);
    EXPECT_EQ(ana.Runner().Elapsed(), ended);
    EXPECT_FALSE(party.Runner().ServerAcceptsNewPlayers());
}
