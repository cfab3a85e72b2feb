/*
 * Checks how eggs change hands: out of nests, from player to player, out of another farm's
 * incubator, and back to where they came from. Tests build fresh rooms, put players where they
 * want them and let time pass, since grace periods, locks, refills and chases depend on the room's
 * clock. Theft sets up the common case, an egg already taken from the owner's first slot, so that
 * a test only has to say how it ends. The Guardians tests watch a biome's guardian chase a thief,
 * be stopped or give up.
 */
#include "games/quillnap/logic/room/TestRoom.h"

#include <functional>

using namespace Zuvo;
using namespace Zuvo::Games::Quillnap::Logic;

TEST(Stealing, AnEggIsGrabbedWithinReachAndByWhoMay)
{
    TestRoom room;
    SimPlayer& p = room.Join("p");
    NestState& nest = room.Nest(3);
    p.Position = nest.Nest.Position + Vec3(2.71f, 0.0f, 0.0f);
    EXPECT_EQ(room.Room.Hands.Grab(p, nest.Index()), ActionResult::TooFar);
    // Still out of reach at this point, yet the answer changes to Gate, so the gate is judged
    // before the distance.
    p.Farm.Speed = 0.0;
    EXPECT_EQ(room.Room.Hands.Grab(p, nest.Index()), ActionResult::Gate);
    p.Farm.Speed = 2e11;
    p.Position = nest.Nest.Position + Vec3(2.69f, 0.0f, 0.0f);
    const int species = nest.Species;
    EXPECT_EQ(room.Room.Hands.Grab(p, nest.Index()), ActionResult::Ok);
    EXPECT_EQ(p.Carry->Species, species);
    EXPECT_EQ(room.Room.Hands.Grab(p, nest.Index()), ActionResult::Busy);
    EXPECT_EQ(room.Room.Guardians[3].State, GuardianState::Alert);

    SimPlayer& bot = room.Join("bot", TestRoom::Rich(), true);
    NestState& rare = room.Nest(3, 1);
    bot.Position = rare.Nest.Position;
    rare.Rarity = Rarity::Legendary;
    EXPECT_EQ(room.Room.Hands.Grab(bot, rare.Index()), ActionResult::LeftForPeople);
    rare.Rarity = Rarity::Epic;
    EXPECT_EQ(room.Room.Hands.Grab(bot, rare.Index()), ActionResult::Ok);
}

TEST(Stealing, ARobbedNestFillsAgainAfterTwentyToFortySeconds)
{
    TestRoom room;
    SimPlayer& p = room.Join("p");
    for (int i = 0; i < 8; ++i)
    {
        room.Grab(p, 0, i);
        // Taken out of the hand rather than dropped, because a dropped egg would go back to a nest
        // and spoil the count.
        p.Carry.reset();
    }
    room.Pass(19.9);
    for (int i = 0; i < 8; ++i)
        EXPECT_FALSE(room.Nest(0, i).HasEgg());
    room.Pass(20.2);
    for (int i = 0; i < 8; ++i)
        EXPECT_TRUE(room.Nest(0, i).HasEgg());
}

TEST(Stealing, ADroppedEggWaitsForItsNestAndTheBetterOneWins)
{
    TestRoom room;
    SimPlayer& p = room.Join("p");
    NestState& nest = room.Nest(0);
    const auto dropAs = [&](int species, Rarity rarity) {
        p.Carry = CarriedEgg{.Species = species, .Rarity = rarity, .From = nest.Index()};
        room.Room.Hands.Drop(p);
    };
    dropAs(1, Rarity::Rare);
    dropAs(2, Rarity::Epic);    // takes the place; the first finds no empty nest
    // Equal rarity does not displace the waiting egg, so species 2 stays.
    dropAs(3, Rarity::Epic);
    EXPECT_EQ(nest.Pending->Species, 2);
    room.Grab(p, 0, 1);
    p.Carry.reset();
    // The Common egg cannot displace the Epic that waits for nest 0, so it goes to the empty
    // neighbour, nest 1, at once.
    dropAs(4, Rarity::Common);
    EXPECT_EQ(room.Nest(0, 1).Species, 4);

    room.Grab(p, 0);
    p.Carry.reset();
    // Past the longest refill time of 40 seconds, when the waiting egg fills the nest instead of a
    // new one.
    room.Pass(41.0);
    EXPECT_EQ(nest.Species, 2);
}

TEST(Stealing, SnatchingForgivesTheNetworkButNoMore)
{
    // The victim jumps 10 units away and the thief asks afterwards. Without extra lag 0.3 seconds
    // are forgiven and 0.7 are not; 0.2 more covers the 0.7. A claim of 3.0 is cut: it covers 1.0
    // but not 1.3. A NaN adds nothing.
    const struct
    {
        double SecondsAgo, ExtraLag;
        ActionResult Result;
    } cases[] = {
        {0.3, 0.0, ActionResult::Ok},     {0.7, 0.0, ActionResult::TooFar},           {0.7, 0.2, ActionResult::Ok},
        {1.0, 3.0, ActionResult::Ok},     {1.3, 3.0, ActionResult::TooFar},           {0.7, std::nan(""), ActionResult::TooFar},
    };
    for (const auto& [secondsAgo, extraLag, result] : cases)
    {
        TestRoom room;
        SimPlayer &thief = room.Join("thief"), &victim = room.Join("victim");
        room.Grab(victim, 0);
        thief.Position = victim.Position;
        room.Pass(0.1);
        victim.Position.x += 10.0f;
        room.Pass(secondsAgo);
        EXPECT_EQ(room.Room.Hands.Snatch(thief, victim, extraLag), result) << secondsAgo << " " << extraLag;
    }
}

TEST(Stealing, ASnatchedEggStaysWithItsThiefForAMoment)
{
    TestRoom room;
    SimPlayer &thief = room.Join("thief"), &victim = room.Join("victim"), &third = room.Join("third");
    room.Grab(victim, 0);
    thief.Position = third.Position = victim.Position;
    room.Pass(0.1);
    ASSERT_EQ(room.Room.Hands.Snatch(thief, victim), ActionResult::Ok);
    EXPECT_FALSE(victim.Carrying());
    // All three still stand together, so the refusals are about time: the robbed player has to
    // wait before snatching, and the new carrier is out of bounds for others until the 3.1 seconds
    // below have passed.
    EXPECT_EQ(room.Room.Hands.Snatch(victim, thief), ActionResult::Cooldown);
    EXPECT_EQ(room.Room.Hands.Snatch(third, thief), ActionResult::Immune);
    room.Pass(3.1);
    thief.Position = third.Position;
    EXPECT_EQ(room.Room.Hands.Snatch(third, thief), ActionResult::Ok);
}

namespace
{

/// A thief with an egg out of somebody's first incubator.
struct Theft : TestRoom
{
    // Members are built in this order after the TestRoom, so the room is ready and the owner joins
    // before the thief.
    SimPlayer& Owner = Join("owner");
    SimPlayer& Thief = Join("thief");

    Theft()
    {
        Lay(Owner, 0).Ready = static_cast<int64_t>(Utc0) + 100;
        Thief.Position = HomeOf(Owner).Incubators[0];
        EXPECT_EQ(Room.Hands.TakeEgg(Thief, Owner.Plot, 0), ActionResult::Ok);
    }
    bool Taken() const { return Room.Plots[Owner.Plot].Taken[0]; }
    double SecondsLeft() { return static_cast<double>(Owner.Farm.EggIn(0)->Ready) - Room.UtcNow; }
};

}

TEST(Stealing, AStolenEggMovesToTheThiefsFarmWithTheTimeItHadLeft)
{
    Theft room;
    EXPECT_TRUE(room.Taken());
    EXPECT_EQ(room.Room.Hatching.Hatch(room.Owner, 0), ActionResult::Empty);
    room.Pass(30.0);
    EXPECT_TRUE(room.Owner.Farm.EggIn(0));    // until it has arrived
    room.GoHome(room.Thief);
    room.Step(0.1);
    EXPECT_FALSE(room.Taken());
    EXPECT_FALSE(room.Owner.Farm.EggIn(0));
    ASSERT_TRUE(room.Thief.Farm.EggIn(0));
    // The 30 seconds in the thief's hands do not count: the time left is carried over, not the
    // moment it was due.
    EXPECT_NEAR(static_cast<double>(room.Thief.Farm.EggIn(0)->Ready) - room.Room.UtcNow, 100.0, 1.0);
    EXPECT_EQ(room.Owner.Farm.Stats.Lost, 1);
    EXPECT_EQ(room.Thief.Farm.Stats.Stolen, 1);
}

TEST(Stealing, EveryOtherWayEndsWithTheEggBackAtHome)
{
    // Each way runs on a fresh Theft and ends in the same state: slot no longer marked, record
    // still there with its 100 seconds, nothing with the thief.
    const std::pair<const char*, std::function<void(Theft&)>> ways[] = {
        {"it flies home after 90 seconds", [](Theft& r) { r.Pass(90.1); }},
        {"the thief leaves", [](Theft& r) { r.Room.RemovePlayer("thief"); }},
        {"the thief can't be saved", [](Theft& r) { r.Thief.Unsaved = true, r.GoHome(r.Thief), r.Step(0.1); }},
        {"the owner's farm is loaded anew", [](Theft& r) { r.Room.AttachFarm(r.Owner, FarmState(r.Owner.Farm)); }},
        {"the owner takes it back at the gate",
         [](Theft& r) {
             r.Thief.Position = r.Owner.Position = r.HomeOf(r.Owner).Gate;
             r.Step(0.1);
             EXPECT_EQ(r.Room.Hands.Snatch(r.Owner, r.Thief), ActionResult::Ok);
         }},
    };
    for (const auto& [name, end] : ways)
    {
        Theft room;
        end(room);
        EXPECT_FALSE(room.Taken()) << name;
        ASSERT_TRUE(room.Owner.Farm.EggIn(0)) << name;
        EXPECT_NEAR(room.SecondsLeft(), 100.0, 1.1) << name;
        EXPECT_EQ(room.Owner.Farm.Eggs.size(), 1u) << name;
        // Find gives null for the thief who has left, which counts as empty-handed.
        const SimPlayer* thief = room.Room.Find("thief");
        EXPECT_TRUE(!thief || (!thief->Carrying() && thief->Farm.Eggs.empty())) << name;
    }
}

TEST(Stealing, OnlyItsOwnerTakesAStolenEggBackAndOnlyNearHome)
{
    Theft room;
    SimPlayer& third = room.Join("third");
    // All three share one spot far from the farm, so the distance between them cannot be the
    // reason for a refusal.
    room.Thief.Position = third.Position = room.Owner.Position = {0.0f, 0.0f, 300.0f};
    room.Pass(1.0);
    EXPECT_EQ(room.Room.Hands.Snatch(third, room.Thief), ActionResult::NotOwner);
    EXPECT_EQ(room.Room.Hands.Snatch(room.Owner, room.Thief), ActionResult::NotHere);
}

TEST(Stealing, ALockedFarmIsSafeAndCanSoonBeLockedAgain)
{
    TestRoom room;
    SimPlayer &owner = room.Join("owner"), &thief = room.Join("thief");
    room.Lay(owner, 0);
    owner.Position = room.HomeOf(owner).LockPost;
    thief.Position = room.HomeOf(owner).Incubators[0];
    EXPECT_EQ(room.Room.Guards.Lock(owner), ActionResult::Ok);
    EXPECT_EQ(room.Room.Hands.TakeEgg(thief, owner.Plot, 0), ActionResult::Locked);
    EXPECT_TRUE(room.Room.Guards.LockedAgainst(owner.Plot, thief));
    room.Pass(60.1);
    // After 60.1 seconds the lock is open but cannot be set again; after 90.1 it can.
    EXPECT_EQ(room.Room.Guards.Lock(owner), ActionResult::NotReady);
    EXPECT_EQ(room.Room.Hands.TakeEgg(thief, owner.Plot, 0), ActionResult::Ok);
    room.Pass(30.0);
    EXPECT_EQ(room.Room.Guards.Lock(owner), ActionResult::Ok);
}

TEST(Stealing, AFullFarmSaysSoOnceAVisit)
{
    TestRoom room;
    SimPlayer& p = room.Join("p");
    for (int slot = 0; slot < 8; ++slot)
        room.Lay(p, slot);
    room.Grab(p, 0);
    // The count runs on across visits: a whole second at home adds one event, and leaving the farm
    // in between allows the second.
    for (const int told : {1, 2})
    {
        room.GoHome(p);
        room.Pass(1.0);
        EXPECT_EQ(room.Count(SimEventKind::IncubatorsFull), told);
        EXPECT_TRUE(p.Carrying());
        p.Position = {};
        room.Pass(0.1);
    }
}

TEST(Guardians, CatchASlowThiefStunAndKnockItAndPutTheEggBack)
{
    TestRoom room;
    SimPlayer& thief = room.Join("thief");
    thief.Farm.Mounts.push_back({.Id = 9, .S = "meadow.chick"});
    room.Room.Riding.Mount(thief, true);
    room.Grab(thief, 2);
    const int species = thief.Carry->Species;
    room.Pass(20.0);
    ASSERT_EQ(room.Count(SimEventKind::Caught), 1);
    EXPECT_EQ(room.Last(SimEventKind::Caught).Species(), species);
    EXPECT_EQ(room.Nest(2).Species, species);
    EXPECT_TRUE(thief.TakeKnock());
    EXPECT_FALSE(thief.Carrying() || thief.Riding());
    EXPECT_EQ(thief.Farm.Stats.Caught, 1);
    EXPECT_EQ(room.Room.Guardians[2].TargetUserId, "");

    // One that has run into a tree, with a fast guardian after it
    room.Grab(thief, 4);
    std::vector<Blocker> trees;
    room.Room.Layout.BlockersNear(thief.Position, 12.0f, trees);
    // The call at(0) throws if no tree is near, and braces evaluate from left to right, so
    // trees[0] is read only after that check. The thief stands 0.4 beyond the blocker's edge.
    thief.Position = {trees.at(0).X, 0.0f, trees[0].Z + trees[0].Radius + 0.4f};
    room.Pass(20.0);
    EXPECT_EQ(room.Count(SimEventKind::Caught), 2);
}

TEST(Guardians, GiveUpAfterHalfAMinuteOrWhenTheThiefIsSafe)
{
    for (const bool safe : {false, true})
    {
        TestRoom room;
        SimPlayer& thief = room.Join("thief");
        room.Grab(thief, 2);
        GuardianBrain& guardian = room.Room.Guardians[2];
        // 299 steps are 29.9 seconds, so the chase must still be on; the 0.2 after the loop pass
        // the half minute. In the plaza eight steps are enough.
        for (int i = 0; i < 299; ++i)
        {
            // Always just ahead of it, or in the plaza
            thief.Position = safe ? Vec3(0.0f, 0.0f, 50.0f)
                                  : guardian.Position + Vec3(guardian.Position.x > 0.0f ? -8.0f : 8.0f, 0.0f, 0.0f);
            room.Step(0.1);
            if (safe && i > 6)
                break;
        }
        EXPECT_EQ(room.Count(SimEventKind::ChaseOver), safe) << safe;
        room.Pass(0.2);
        EXPECT_EQ(room.Count(SimEventKind::ChaseOver), 1) << safe;
        EXPECT_NE(guardian.State, GuardianState::Chase);
    }
}

TEST(Guardians, AreHeldByTrapsAndPutToSleepByTheLute)
{
    TestRoom room;
    SimPlayer& p = room.Join("p");
    GuardianBrain& guardian = room.Room.Guardians[1];
    p.Position = guardian.Position;
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(room.Room.Guards.PlaceTrap(p), ActionResult::Ok);
    // Three lying out are the limit, so one more in stock is refused as TrapsOut.
    p.Farm.Traps = 1;
    EXPECT_EQ(room.Room.Guards.PlaceTrap(p), ActionResult::TrapsOut);
    const Vec3 held = guardian.Position;
    room.Pass(7.5);    // three traps, one after the other
    EXPECT_EQ(room.Count(SimEventKind::Trapped), 3);
    EXPECT_EQ(guardian.Position, held);

    p.Farm.Lute = true;
    room.Pass(0.2);
    p.Position = guardian.Position;
    EXPECT_EQ(room.Room.Forest.PlayLute(p), ActionResult::Ok);
    EXPECT_FALSE(guardian.Wake("p", room.Room.Now));
    const Vec3 asleep = guardian.Position;
    // Still asleep after 5.9 seconds and moving by 6.4, while the lute needs longer than that to
    // be ready.
    room.Pass(5.9);
    EXPECT_EQ(guardian.Position, asleep);
    room.Pass(0.5);
    EXPECT_NE(guardian.Position, asleep);
    EXPECT_EQ(room.Room.Forest.PlayLute(p), ActionResult::LuteCooldown);

    // A trap at the edge of a fast one's way
    GuardianBrain& fast = room.Room.Guardians[8];
    room.Grab(p, 8);
    fast.Position = {0.0f, 0.0f, fast.Spec.Far - 10.0f};
    // The trap will lie 10 ahead and 1.5 beside the straight way to the thief, who then moves to
    // 40 ahead.
    p.Position = fast.Position + Vec3(1.5f, 0.0f, -10.0f);
    EXPECT_EQ(room.Room.Guards.PlaceTrap(p), ActionResult::Ok);
    p.Position = fast.Position + Vec3(0.0f, 0.0f, -40.0f);
    room.Pass(1.5);
    EXPECT_EQ(room.Count(SimEventKind::Trapped), 4);
}

/// Behind any landform of the valley's sides: a thief who hides there is found.
TEST(Guardians, FindThievesBehindTheRocksOfTheSides)
{
    TestRoom room;
    SimPlayer& thief = room.Join("thief");
    thief.Farm.Forest = true;
    int tried = 0, caught = 0;
    const ValleyLayout& valley = room.Room.Layout;
    for (const Landform& rock : valley.Sides.Landforms)
    {
        const int biome = ValleyLayout::BiomeAt(rock.Centre);
        const Vec3 outward{rock.Centre.x > 0.0f ? 1.0f : -1.0f, 0.0f, 0.0f};
        Vec3 hiding = rock.Centre;
        // Moves out from the centre in half units, away from the valley's middle, until nothing is
        // within 0.5.
        while (valley.Grid.AnyNear(hiding, 0.5f))
            hiding += outward * 0.5f;
        if (biome < 1 || Flat::DistanceXZ(hiding, rock.Centre) < 2.0f)
            continue;
        GuardianBrain& guardian = room.Room.Guardians[biome];
        // One room serves all the rocks, so the chase, stun and egg of the last try are cleared
        // first. The guardian then starts opposite the hiding place, with the rock between the
        // two.
        guardian.GoHome(room.Room.Now);
        guardian.Position = rock.Centre - outward * (rock.Radius + 4.0f);
        thief.StunnedUntil = 0.0;
        thief.Carry.reset();
        const int before = guardian.Catches;
        // Going through the eight nests in turn, with 45 seconds after each try against a refill
        // of at most 40, leaves an egg to grab each time.
        room.Grab(thief, biome, tried % 8);
        thief.Position = hiding;
        for (int i = 0; i < 300 && guardian.Catches == before; ++i)
            room.Step(0.1);
        ++tried;
        caught += guardian.Catches > before;
        room.Pass(45.0);
    }
    // Without this, a valley where each rock was skipped would pass with 0 equal to 0.
    EXPECT_GT(tried, 20);
    EXPECT_EQ(caught, tried);
}
