/*
 * Drives races and speed boosts by placing players by hand and letting the room step, then reads
 * the placings, the reasons for dropping out and the boost times that the room settled on.
 * RaceRoom takes its riders through the order that a race needs: stand at the gate, mount, start
 * or join, go to the start line. The race runs only after the 15 seconds that the tests let pass
 * first. The boost tests need no race and use a plain TestRoom.
 */
#include "games/quillnap/logic/room/TestRoom.h"

using namespace Zuvo;
using namespace Zuvo::Games::Quillnap::Logic;

namespace
{

/// Riders at the start of a race that is about to begin. Each ring is one step.
struct RaceRoom : TestRoom
{
    std::vector<SimPlayer*> Riders;

    RaceRoom(int people, int bots)
    {
        for (int i = 0; i < people + bots; ++i)
        {
            // People come first and bots after them, so Riders[0] opens the race and the rest join
            // it in index order.
            SimPlayer& p = Join("rider" + std::to_string(i), Rich(), i >= people);
            p.Farm.Mounts.push_back({.Id = 9, .S = "meadow.chick"});
            p.Position = RaceRules::Gate();
            EXPECT_EQ(Room.Race.Start(p), ActionResult::NotMounted);
            Room.Riding.Mount(p, true);
            EXPECT_EQ(Riders.empty() ? Room.Race.Start(p) : Room.Race.Join(p), ActionResult::Ok);
            p.Position = Room.Layout.RaceStart;
            Riders.push_back(&p);
        }
    }
    void Ride(SimPlayer& p, int ring) { p.Position = Room.Layout.RaceRings[ring]; }
};

}

TEST(Race, TwoPeopleWinThePodiumAndBotsWaitForThem)
{
    RaceRoom room(2, 1);
    SimPlayer &first = *room.Riders[0], &second = *room.Riders[1], &bot = *room.Riders[2];
    room.Pass(15.1);
    ASSERT_TRUE(room.Room.Race.Running());
    for (int ring = 0; ring < 10; ++ring)
    {
        // The bot is at each ring in the same step as the winner, so its third place shows that it
        // is kept behind the second person.
        room.Ride(bot, ring);
        room.Ride(first, ring);
        room.Step(1.0);
    }
    EXPECT_EQ(room.Count(SimEventKind::RaceFinished), 1);
    EXPECT_EQ(room.Last(SimEventKind::RaceFinished).UserId, first.UserId);
    for (int ring = 0; ring < 10; ++ring)
    {
        room.Ride(second, ring);
        room.Step(1.0);
    }
    const struct
    {
        SimPlayer& Rider;
        int Place, Samples, Tokens;
    } podium[] = {{first, 1, 30, 10}, {second, 2, 20, 6}, {bot, 3, 10, 4}};
    for (const auto& [rider, place, samples, tokens] : podium)
    {
        EXPECT_EQ(room.Room.Race.Of(rider.UserId)->Place, place);
        EXPECT_EQ(rider.Farm.Items.Samples, samples);
        EXPECT_EQ(rider.Farm.Items.Tokens, tokens);
    }
    EXPECT_GE(room.Room.Race.Of(bot.UserId)->Seconds, room.Room.Race.Of(second.UserId)->Seconds);
    room.Pass(8.1);
    EXPECT_FALSE(room.Room.Race.Active());
    first.Position = RaceRules::Gate();
    EXPECT_EQ(room.Room.Race.Start(first), ActionResult::RaceCooldown);
}

TEST(Race, WhoeverIsFartherAtTheLineWhenAStepEndsCameFirst)
{
    RaceRoom room(2, 0);
    room.Pass(15.1);
    for (int ring = 0; ring < 9; ++ring)
    {
        for (SimPlayer* p : room.Riders)
            room.Ride(*p, ring);
        room.Step(0.1);
    }
    // Both cross in one step: the one who joined last is nearer.
    const Vec3 line = room.Room.Layout.RaceRings[9];
    // In the coming step one covers 30 units and the other 10, and both end on ring 9. Neither the
    // step nor the join order separates them, so the expected places and seconds follow from the
    // distance left before it.
    room.Riders[0]->Position = line + Vec3(30.0f, 0.0f, 0.0f);
    room.Riders[1]->Position = line + Vec3(10.0f, 0.0f, 0.0f);
    room.Step(0.1);
    for (SimPlayer* p : room.Riders)
        p->Position = line;
    room.Step(0.1);
    EXPECT_EQ(room.Room.Race.Of("rider1")->Place, 1);
    EXPECT_EQ(room.Room.Race.Of("rider0")->Place, 2);
    EXPECT_GT(room.Room.Race.Of("rider0")->Seconds, room.Room.Race.Of("rider1")->Seconds);
}

TEST(Race, WhoIsNotThereDropsOut)
{
    RaceRoom room(4, 0);
    room.Riders[0]->Position = room.Room.Layout.RaceStart + Vec3(13.0f, 0.0f, 0.0f);
    room.Riders[1]->Away = true;
    room.Room.BeginReload(*room.Riders[2]);
    room.Pass(15.1);
    // Riders who drop out keep their entry, so Racers can still be indexed in join order.
    const RaceOut why[] = {RaceOut::NotAtStart, RaceOut::Left, RaceOut::FarmLoading};
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(room.Room.Race.Racers[i].OutWhy, why[i]);
    EXPECT_EQ(room.Room.Race.PeopleRunning(), 1);
    room.Pass(90.0);
    EXPECT_EQ(room.Room.Race.Racers[3].OutWhy, RaceOut::TimeUp);
    EXPECT_EQ(room.Room.Race.Stage, RaceStage::Over);
}

TEST(Boost, StartsWhenThePhoneSaidWithinReason)
{
    // Offsets in seconds from the room's clock. A start may lie at most 0.15 back: asking for -1.0
    // gives -0.15. Forward it is held to the given now, which itself counts for 0.2 at most: 5.0
    // gives 0.1 with now at 0.1, and 0.2 with now at 9.0.
    const struct
    {
        double Asked, Now, Start;
    } cases[] = {{0.0, 0.0, 0.0}, {-0.1, 0.1, -0.1}, {-1.0, 0.1, -0.15},
                 {5.0, 0.1, 0.1}, {5.0, 9.0, 0.2},   {std::nan(""), -3.0, 0.0}};
    for (const auto& [asked, now, start] : cases)
    {
        TestRoom room;
        SimPlayer& p = room.Join("p");
        room.Pass(10.0);
        const double base = room.Room.Now;
        EXPECT_EQ(room.Room.Boosts.Start(p, base + asked, base + now), ActionResult::Ok);
        EXPECT_NEAR(p.BoostUntil, base + start + 10.0, 1e-9);
        EXPECT_NEAR(p.BoostReadyAt, base + start + 40.0, 1e-9);
    }
}

TEST(Boost, EndsWithAnEggInHandAndThenRests)
{
    TestRoom room;
    SimPlayer& p = room.Join("p");
    ASSERT_EQ(room.Room.Boosts.Start(p, 0.0), ActionResult::Ok);
    const float boosted = p.RunSpeed(0.0);
    room.Grab(p, 0);
    EXPECT_FALSE(p.Boosting(room.Room.Now));
    EXPECT_LT(p.RunSpeed(0.0), boosted / 2.0f);
    EXPECT_EQ(room.Room.Boosts.Start(p, 0.0), ActionResult::HandsFull);
    room.Room.Hands.Drop(p);
    room.Pass(29.0);
    EXPECT_EQ(room.Room.Boosts.Start(p, room.Room.Now), ActionResult::BoostResting);
    // Ready again within 29.8 seconds of the drop, where a boost that runs its course is ready 40
    // seconds after its start.
    room.Pass(0.8);
    EXPECT_EQ(room.Room.Boosts.Start(p, room.Room.Now), ActionResult::Ok);
}
