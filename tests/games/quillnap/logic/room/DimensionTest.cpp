/*
 * Plays the dimension's rules through a TestRoom: portals, the train to the hollow, pumpkin heads,
 * candy, memories and the blood moon. Each test joins players, sets their positions and items
 * directly instead of walking or earning them, lets the room step, and then reads the farm, the
 * returned results or the recorded events. Time moves only through the room's Step, Pass and
 * Until, so the order of these calls decides what has happened by each check.
 */
#include "games/quillnap/logic/events/EchoRules.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/logic/map/PortalRules.h"
#include "games/quillnap/logic/room/TestRoom.h"

using namespace Zuvo;
using namespace Zuvo::Games::Quillnap::Logic;

namespace
{

/// Walks through a portal in one step.
void Pass(TestRoom& room, SimPlayer& p)
{
    // Portal and direction are taken before the first step, so both halves of the walk use the
    // portal of the space where it began.
    const Vec3& portal = PortalRules::PortalOf(p.Space());
    const Vec3 ahead = HeadingVector(PortalRules::FacingOf(p.Space())) * 2.0f;
    p.Position = portal + ahead;
    // Forgets how the player got here, so that the jump to the front of the portal is not taken
    // for a walk. Only the second move, from 2 m before to 2 m behind, crosses the opening.
    p.Trail.Restart();
    room.Step(0.1);
    p.Position = portal - ahead;
    room.Step(0.1);
}

}

TEST(Portals, LeadThereWithEmptyHandsAndBackWithAnEgg)
{
    TestRoom room;
    SimPlayer& p = room.Join("p");
    // With an egg in hand both passes are refused, and the player stays in the main space.
    room.Grab(p, 0);
    Pass(room, p);
    Pass(room, p);
    EXPECT_EQ(p.Space(), EggSpace::Main);
    EXPECT_EQ(room.Count(SimEventKind::PortalRefused), 1);    // told once in three seconds
    EXPECT_EQ(room.Last(SimEventKind::PortalRefused).PortalWhy(), ActionResult::HandsFull);

    room.Room.Hands.Drop(p);
    Pass(room, p);
    EXPECT_EQ(p.Position, PortalRules::IntoDimension);
    // The portal has to announce its own move and hold the player for a moment; the 2 s below let
    // that run out before the next walk.
    ASSERT_TRUE(p.TakeMove());
    EXPECT_TRUE(p.Held(room.Room.Now));
    room.Pass(2.0);
    // Coming back is allowed with an egg, and the event then carries its species, which is not
    // negative.
    room.Grab(p, DimensionLayout::FirstBiome);
    Pass(room, p);
    EXPECT_EQ(p.Position, PortalRules::IntoMain);
    EXPECT_GE(room.Last(SimEventKind::PortalHome).Species(), 0);

    // At home the egg pays candy.
    room.GoHome(p);
    room.Step(0.1);
    EXPECT_EQ(p.Farm.Items.Candy, 10);
}

TEST(Train, CarriesRidersToTheHollowAndBack)
{
    TestRoom room;
    SimPlayer &p = room.Join("p"), &q = room.Join("q");
    p.Farm.Items.Tickets = q.Farm.Items.Tickets = 1;
    p.Position = q.Position = TrainRules::DimensionDoor;
    // Times are absolute: at 59 s the doors are still closed, and at 61 s they are open.
    room.Until(59.0);
    EXPECT_EQ(room.Room.Train.Board(p, true), ActionResult::NotBoarding);
    room.Until(61.0);
    for (SimPlayer* rider : {&p, &q})
        ASSERT_EQ(room.Room.Train.Board(*rider, true), ActionResult::Ok);
    EXPECT_EQ(p.Farm.Items.Tickets, 0);
    // Passing false gets off again, which works only while the train is boarding.
    EXPECT_EQ(room.Room.Train.Board(q, false), ActionResult::Ok);
    EXPECT_EQ(q.Farm.Items.Tickets, 1);    // paid back
    room.Until(100.0);
    // On the way at 100 s: well past the door, and too late to get off.
    EXPECT_GT(p.Position.x, 2300.0f);
    EXPECT_EQ(room.Room.Train.Board(p, false), ActionResult::NotBoarding);
    room.Until(121.0);
    EXPECT_EQ(p.Space(), EggSpace::Hollow);
    EXPECT_FALSE(p.OnTrain());
    p.Position = TrainRules::HollowDoor;
    EXPECT_EQ(room.Room.Train.Board(p, true), ActionResult::Ok);    // free
    // This player never left the dimension's door, so the train in the hollow is out of reach.
    EXPECT_EQ(room.Room.Train.Board(q, true), ActionResult::TooFar);
    room.Until(181.0);
    EXPECT_EQ(p.Space(), EggSpace::Dimension);
    // One ride there and one back. The boarding that was cancelled adds none.
    EXPECT_EQ(room.Room.Train.Rides, 2);

    // One late step goes through departure and arrival in order.
    p.Farm.Items.Tickets = 1;
    p.Position = TrainRules::DimensionDoor;
    // Boarding in the dimension comes round again 240 s after the first time at 61 s.
    room.Until(301.0);
    ASSERT_EQ(room.Room.Train.Board(p, true), ActionResult::Ok);
    room.Until(361.0);
    EXPECT_EQ(p.Space(), EggSpace::Hollow);
}

TEST(PumpkinHeads, JumpAtWhereAPlayerStood)
{
    // Both runs are the same up to the warning. In one the player stays and is hit, in the other
    // the head lands on the empty spot.
    for (const bool stepsAway : {false, true})
    {
        TestRoom room;
        SimPlayer& p = room.Join("p");
        // The mount is there to be lost: a hit throws the rider off as well as stunning.
        p.Farm.Mounts.push_back({.Id = 9, .S = "meadow.chick"});
        room.Room.Riding.Mount(p, true);
        p.Position = room.Room.Dimension.HomeOf(10);
        room.Step(0.1);
        EXPECT_EQ(room.Room.Heads.Alive(), 6);
        const PumpkinHead& head = room.Room.Heads.All[0];
        p.Position = head.Position + Vec3(0.0f, 0.0f, 3.0f);
        room.Step(0.1);
        // The head must have chosen its target by now, or stepping away below would prove nothing.
        ASSERT_EQ(head.State, HeadState::Telegraph);
        if (stepsAway)
            p.Position += Vec3(0.0f, 0.0f, 20.0f);
        room.Pass(1.1);
        EXPECT_EQ(room.Count(SimEventKind::HeadStunned), stepsAway ? 0 : 1);
        EXPECT_EQ(p.Riding(), stepsAway);
        EXPECT_EQ(p.Stunned(room.Room.Now), !stepsAway);

        p.Position = {};
        room.Step(0.1);
        EXPECT_EQ(room.Room.Heads.Alive(), 0);    // nobody there
    }
}

TEST(PumpkinHeads, PayTwiceUnderABloodMoon)
{
    for (const bool moon : {false, true})
    {
        TestRoom room;
        SimPlayer& p = room.Join("p");
        p.Position = room.Room.Dimension.HomeOf(10);
        // Keeps the heads from stunning the player while they are shot one after the other.
        p.Invulnerable = true;
        room.Room.Moon.Debug(moon);
        room.Step(0.1);
        EXPECT_EQ(room.Room.Heads.Alive(), moon ? 9 : 6);
        for (PumpkinHead& head : room.Room.Heads.All)
        {
            if (!head.Alive())
                continue;
            p.Position = head.Position + Vec3(0.0f, 0.0f, 2.0f);
            // The player stands 2 m from the head on the positive z side, so a half turn faces it.
            p.Yaw = 180.0f;
            while (head.Alive())
            {
                // Clears the wait between shots, so a head that takes several hits goes down
                // without any time passing in the room.
                p.SlingReadyAt = 0.0;
                ASSERT_EQ(room.Room.Slingshot.Fire(p, SlingTargets::Head(head.Index)), ActionResult::Ok);
            }
        }
        const int downed = room.Count(SimEventKind::HeadDown);
        EXPECT_EQ(downed, moon ? 9 : 6);
        // A head pays 5 to 10 candy, doubled under the moon: 6 heads give 30 to 60, and 9 heads
        // give 90 to 180.
        EXPECT_GE(p.Farm.Items.Candy, downed * (moon ? 10 : 5));
        EXPECT_LE(p.Farm.Items.Candy, downed * (moon ? 20 : 10));
        // With the moon off, new heads come back after more than 29 and at most 34 s, and as 6
        // even where 9 were shot.
        room.Room.Moon.Debug(false);
        room.Pass(29.0);
        EXPECT_EQ(room.Room.Heads.Alive(), 0);
        room.Pass(5.0);
        EXPECT_EQ(room.Room.Heads.Alive(), 6);
    }
}

TEST(Candy, BuysTicketsAndPumpkinEggs)
{
    TestRoom room;
    SimPlayer& p = room.Join("p");
    // Exactly enough for both: 2290 less 40 for the ticket leaves the 2250 of the egg. The refused
    // purchase in between must therefore cost nothing.
    p.Farm.Items.Candy = 2290;
    p.Position = DimensionLayout::StallOf(StallKind::TicketBooth).Position;
    EXPECT_EQ(room.Room.Candy.BuyTicket(p), ActionResult::Ok);
    EXPECT_EQ(room.Room.Candy.BuyEgg(p), ActionResult::NotHere);
    p.Position = GiantPumpkin::Position();
    EXPECT_EQ(room.Room.Candy.BuyEgg(p), ActionResult::Ok);
    EXPECT_EQ(p.Farm.Eggs[0].Kind(), EggKind::Pumpkin);
    EXPECT_EQ(p.Farm.Items.Candy, 0);
    EXPECT_EQ(room.Room.Candy.BuyEgg(p), ActionResult::NoCandy);
    EXPECT_EQ(room.Last(SimEventKind::NotEnoughCandy).Price(), 2250);
}

TEST(Memories, TheFifthGivesTheEchoEggEvenWhenThereIsNoRoomYet)
{
    TestRoom room;
    SimPlayer& p = room.Join("p");
    // Fills the eight slots and the eight places for owed gifts, so that the echo egg has nowhere
    // to go when the fifth memory is found.
    for (int slot = 0; slot < 8; ++slot)
        room.Lay(p, slot);
    p.Farm.Owed.assign(8, "meadow.chick");
    for (const Vec3& spot : room.Room.Dimension.MemorySpots)
    {
        p.Position = spot;
        room.Step(0.1);
    }
    EXPECT_EQ(p.Farm.Memories(), 5);
    // The egg stays due instead of being lost.
    EXPECT_TRUE(EchoRules::EggDue(p.Farm.Echo));
    room.GoHome(p);
    // Hatching frees a slot, an owed gift moves into it, and that opens a place at the end of the
    // queue for the echo egg.
    room.Room.Hatching.Hatch(p, 0);
    room.Pass(0.2);
    EXPECT_EQ(p.Farm.Owed.back(), SpeciesCatalog::Echo.Id);    // one gift moved up, the echo egg took its place
    EXPECT_EQ(room.Count(SimEventKind::EchoEgg), 1);
}

TEST(BloodMoon, RisesAtTheSameNightsAsTheRulesSay)
{
    TestRoom room;
    room.Join("p");
    room.Pass(4 * 450.0);
    // Stops here unless exactly one moon rose in these 1800 s, as the lines below read its event.
    ASSERT_EQ(room.Count(SimEventKind::BloodMoonRose), 1);
    const SimEvent rose = room.Last(SimEventKind::BloodMoonRose);
    EXPECT_TRUE(rose.Number() == 2 || rose.Number() == 3);
    EXPECT_EQ(rose.Seconds(), 150);
}
