/*
 * Checks what clients see of objects that a server spawns, changes, hides and destroys, and who
 * may write or call. A test typically joins clients to a Party, acts on the server's Hero, lets
 * frames pass and then looks at the client's copy. Writes and calls need those frames to travel,
 * so a check made without them sees the old state. Much of the checking compares Hero's notes,
 * which show the order of events as well as the values.
 */
#include <gtest/gtest.h>

#include "HeardLog.h"
#include "Party.h"

using namespace Zuvo;
using namespace Zuvo::NetTest;

using Notes = std::vector<std::string>;

TEST(Replication, JoinersGetTheSceneThenEverythingAsItIsNow)
{
    Party party("NetTest/Valley");
    Runner& runner = *party.Server->Here.FindFirst<Runner>();
    EXPECT_TRUE(runner.IsSpawned());
    runner.Round = 3;
    runner.Seats.Add(11);

    Object* object = Templates::Create(party.Server->Here, "NetTest/Hero", Vec3(1, 0, 0));
    Hero& hero = *object->Get<Hero>();
    hero.Name = "Sara";
    hero.Coins = 5;
    hero.Plots.Add({1, 0.5f});
    hero.Net().Spawn();
    // Moved and changed after the spawn but before anyone joins: a joiner must get the present
    // state, not the one at the spawn.
    object->SetPosition({4, 0, 2});
    hero.Coins = 6;
    hero.Plots.Add({2, 0.5f});

    // Asked in the middle of a tick: the plot above must not arrive twice.
    Machine& client = party.Join();
    party.Settle();
    Hero* copy = client.FindHero();
    ASSERT_TRUE(copy);
    // A single note means that the first values came without change events. It also names round 3,
    // so the scene's Runner was spawned, with its values, before the Hero.
    EXPECT_EQ(copy->Notes, (Notes{"spawned Sara coins 6 round 3"}));
    EXPECT_EQ(copy->Plots.Count(), 2);
    EXPECT_EQ(copy->Owner().Position(), Vec3(4, 0, 2));
    EXPECT_EQ(copy->ObjectId(), hero.ObjectId());
    EXPECT_EQ(copy->Level, 1);

    // A call made while spawning is answered: the server knows the client by then.
    Runner* runnerCopy = client.Here.FindFirst<Runner>();
    // Told adds up the answers, so 14 would mean that the client asked twice.
    EXPECT_EQ(runnerCopy->Told, 7);
    EXPECT_EQ(runnerCopy->Seats[0], 11);
    EXPECT_EQ(client.Here.SceneName(), "NetTest/Valley");
}

TEST(Replication, JoinersGetLongLists)
{
    Party party;
    Hero& hero = party.Server->Spawn(0);
    for (int i = 0; i < 30000; ++i)    // Far more than a server takes in one message.
        hero.Plots.Add({static_cast<uint8_t>(i), 0});
    const Machine& client = party.Join();
    ASSERT_TRUE(party.Until([&] { return client.FindHero(); }));
    // Checked without settling first: the list must be whole as soon as the copy can be found.
    EXPECT_EQ(client.FindHero()->Plots.Count(), 30000);
}

TEST(Replication, ChangesArriveInOrderWithTheirEvents)
{
    Party party;
    Machine& client = party.Join();
    Hero& hero = party.Server->Spawn(0);
    ASSERT_TRUE(party.Until([&] { return client.FindHero(); }));
    Hero& copy = *client.FindHero();
    // Drops the note of the spawn, so that the list below holds changes alone.
    copy.Notes.clear();

    hero.Coins = 1;
    // Writing the value it already has must raise no event, and the same goes for the repeated Set
    // below.
    hero.Coins = 1;
    hero.Coins = 2;
    hero.Plots.Add({1, 0});
    hero.Plots.Add({2, 0});
    hero.Plots.Set(0, {3, 0});
    hero.Plots.Set(0, {3, 0});
    hero.Plots.RemoveAt(1);
    hero.Plots.Clear();
    hero.Plots.Add({4, 0});
    party.Settle();
    // One event for the last value; a list's one by one, with the removed element, and before the variables'.
    EXPECT_EQ(copy.Notes, (Notes{"add 0=1", "add 1=2", "set 0=3", "remove 1=2", "clear 0=0", "add 0=4", "coins 0>2"}));

    // Calls don't overtake a spawn made before them, nor a despawn calls.
    Hero& second = party.Server->Spawn(client.Net.LocalClientId());
    second.AnswerRpc.ToOwner(1);
    second.AnswerRpc.ToAll(2);
    second.Net().Despawn();
    party.Settle();
    // Read from the static LastWords because the copy is gone by now. The two spaces stand around
    // an empty name, and no round is noted since this party has no scene with a Runner.
    EXPECT_EQ(Hero::LastWords, (Notes{"spawned  coins 0 own", "answer 1", "answer 2", "despawned"}));
    EXPECT_EQ(client.Net.SpawnedObjects().size(), 1u);
}

TEST(Replication, OwnersAloneReadTheirSecrets)
{
    Party party;
    Machine& a = party.Join();
    Machine& b = party.Join();
    Hero& hero = party.Server->Spawn(a.Net.LocalClientId());
    hero.Secret = {9, 1.5f};
    hero.Hints.Add(4);
    hero.Coins = 3;
    party.Settle();
    // These references stay in use to the end of the test, so the change of owner must keep both
    // copies alive.
    Hero &onA = *a.FindHero(), &onB = *b.FindHero();
    EXPECT_EQ(onA.Secret->Kind, 9);
    EXPECT_EQ(onA.Hints.Count(), 1);
    EXPECT_EQ(onA.Coins, 3);
    EXPECT_EQ(onB.Secret->Kind, 0);
    EXPECT_EQ(onB.Hints.Count(), 0);
    EXPECT_EQ(onB.Coins, 3);

    // The new owner has them before it hears of it; a late change isn't lost on the way.
    hero.Secret = {10, 1.5f};
    // Placed between two changes: the secret written before it and the hint added after it must
    // both reach the new owner.
    hero.Net().ChangeOwnership(b.Net.LocalClientId());
    hero.Hints.Add(5);
    party.Settle();
    const std::string toB = "owner " + std::to_string(b.Net.LocalClientId());
    // Reading 10 in the last note proves that the secret was in place when GainedOwnership ran.
    EXPECT_EQ(onB.Notes, (Notes{"spawned  coins 0", "coins 0>3", toB, "gained, secret 10"}));
    EXPECT_EQ(onB.Hints.Count(), 2);
    EXPECT_EQ(onA.Notes.back(), toB);
    // Still 1: the hint added after the change no longer goes to the former owner.
    EXPECT_EQ(onA.Hints.Count(), 1);
    EXPECT_TRUE(onB.IsOwner());
    EXPECT_FALSE(onA.IsOwner());
}

TEST(Replication, HiddenObjectsAreNotSent)
{
    Party party;
    Machine& a = party.Join();
    Hero& ghost = *Templates::Create(party.Server->Here, "NetTest/Hero")->Get<Hero>();
    uint64_t seer = 0;
    // The seer stays 0, so this check turns down both clients throughout. Show has to work in
    // spite of it.
    ghost.Net().VisibilityCheck = [&](uint64_t client) { return client == seer; };
    ghost.Net().Spawn();
    ghost.Coins = 1;
    ghost.AnswerRpc.ToAll(1);
    Machine& b = party.Join();
    party.Settle();
    EXPECT_FALSE(a.FindHero());
    EXPECT_FALSE(b.FindHero());

    // Shown and given away in one frame, as to a player who has just come back.
    ghost.Net().Show(b.Net.LocalClientId());
    ghost.Net().ChangeOwnership(b.Net.LocalClientId());
    // Sent in the same frame as Show, so the call must wait for the spawn to arrive on the client.
    ghost.AnswerRpc.ToAll(2);
    party.Settle();
    EXPECT_FALSE(a.FindHero());
    ASSERT_TRUE(b.FindHero());
    EXPECT_EQ(b.FindHero()->Coins, 1);
    EXPECT_EQ(b.FindHero()->Notes.back(), "answer 2");
    EXPECT_TRUE(ghost.Net().IsVisibleTo(b.Net.LocalClientId()));

    ghost.Net().Hide(b.Net.LocalClientId());
    party.Settle();
    EXPECT_FALSE(b.FindHero());
    EXPECT_TRUE(ghost.IsSpawned());

    // What is simply destroyed on the server goes everywhere.
    ghost.Net().Show(b.Net.LocalClientId());
    party.Settle();
    EXPECT_TRUE(b.FindHero());
    ghost.Owner().Destroy();
    party.Settle();
    EXPECT_FALSE(b.FindHero());
}

TEST(Replication, OnlyTheRightOnesMayWriteAndCall)
{
    Party party;
    Machine& a = party.Join();
    Machine& b = party.Join();
    Hero& hero = party.Server->Spawn(a.Net.LocalClientId());
    party.Settle();
    // Made after the setup and before the refused attempts, whose errors it has to hear.
    const HeardLog log;

    b.FindHero()->Coins = 1000;
    b.FindHero()->BuyRpc(1, "!");
    a.FindHero()->AnswerRpc.ToAll(1);
    hero.BuyRpc(2, "!");
    // Adds no error to the four below, and must leave the copy in place: the next line reads
    // through it.
    b.FindHero()->Net().Despawn();
    EXPECT_EQ(b.FindHero()->Coins, 0);
    EXPECT_EQ(log.Lines(LogLevel::Error), (Notes{"Hero.Coins is written by the server only.", "Hero.BuyRpc was not sent: only the owner may.",
                             "Hero.AnswerRpc was not sent: only the server may.", "Hero.BuyRpc was not sent: this is the server."}));

    a.FindHero()->BuyRpc(-3, " apples");
    a.FindHero()->PlantRpc({5, 2.0f});
    b.FindHero()->WaveRpc();
    party.Settle();
    EXPECT_EQ(hero.Count("buy -3 apples"), 1);
    EXPECT_EQ(hero.Count("wave from " + std::to_string(b.Net.LocalClientId())), 1);
    EXPECT_EQ(hero.Plots[0].Kind, 5);
    // Spawned, the planted plot, the purchase and the wave make four, so none of the refused calls
    // left a note.
    EXPECT_EQ(hero.Notes.size(), 4u);
}

TEST(Replication, BadMembersAreHardErrors)
{
    // The members clash by name here and by explicit Id in SameIds, where the names differ. Either
    // clash must throw from the constructor.
    struct Twins : NetComponent
    {
        NetVar<int> A{*this, "Coins"};
        NetVar<int> B{*this, "Coins"};
    };
    struct SameIds : NetComponent
    {
        void On() {}
        ServerCall<> A{*this, "A", &SameIds::On, {.Id = 5}};
        ServerCall<> B{*this, "B", &SameIds::On, {.Id = 5}};
    };
    EXPECT_THROW(Twins(), std::logic_error);
    EXPECT_THROW(SameIds(), std::logic_error);

    World world;
    Object& object = world.Create("Fox");
    object.Add<Runner>();
    // Without a NetObject beside it there is no Net() to return, and adding one after the
    // component is refused too. The NetObject has to come first.
    EXPECT_THROW(object.Get<Runner>()->Net(), std::logic_error);
    EXPECT_THROW(object.Add<NetObject>(), std::logic_error);
}

TEST(Replication, TheLastOfFastValuesArrivesOverABadNetwork)
{
    Party party;
    Machine& client = party.Join(NetConditions{20, 15, 30});
    Hero& hero = party.Server->Spawn(0);
    ASSERT_TRUE(party.Until([&] { return client.FindHero(); }));
    for (int i = 1; i <= 20; ++i)
    {
        hero.Move = {Vec3(i, 0, 0), Clock::Real()};
        party.For(0.03);
    }
    // Earlier positions may get lost, as a newer one replaces them. Nothing follows 20, so it has
    // to arrive by itself.
    EXPECT_TRUE(party.Until([&] { return client.FindHero()->Move->Position.x == 20; }));
}

TEST(Replication, MemoryBetweenMembersStaysAtHome)
{
    struct Gapped
    {
        uint8_t Kind;
        uint32_t Amount;
    };
    Gapped value;
    // Fills the three padding bytes with something other than 0. It must come before the members
    // are set, or it would overwrite them.
    std::memset(static_cast<void*>(&value), 0x55, sizeof value);
    value.Kind = 1;
    value.Amount = 2;
    std::vector<uint8_t> bytes;
    NetStream(bytes).Fields(value);
    // Kind, three zeros for the padding, then Amount with its lowest byte first.
    EXPECT_EQ(bytes, (std::vector<uint8_t>{1, 0, 0, 0, 2, 0, 0, 0}));
}
