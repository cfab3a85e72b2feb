#include <gtest/gtest.h>

#include <set>

#include "games/quillnap/logic/economy/Gifts.h"
#include "games/quillnap/logic/room/ScriptedRoom.h"
#include "games/quillnap/session/wire/EggEvent.h"
#include "games/quillnap/session/wire/EventLog.h"

using namespace Zuvo;
using namespace Zuvo::Games::Quillnap;
using namespace Zuvo::Games::Quillnap::Logic;

namespace
{

using enum SimEventKind;

uint64_t AgentOf(const std::string& userId)
{
    return userId.empty() ? 0 : static_cast<uint64_t>(userId.back());
}

template <SimEventKind Kind>
EggEvent Told(const EventTable::Of<Kind>& values, const std::string& who = {}, const std::string& other = {})
{
    return EggEvent::Of(EventTable::Told<Kind>(values, who, other), AgentOf);
}
}

TEST(Events, PackedNumbersKeepWhatFitsAndCutTheRest)
{
    EXPECT_EQ(EggEvent::PackPoint(Zero), 134234728);
    EXPECT_EQ(EggEvent::PackPoint({0.25f, 0, 0.75f}), 134759018);
    EXPECT_EQ(EggEvent::PackPoint({5000, 0, 7000}), -1);
    for (const Vec3& point : {Zero, Vec3(-1650, 0, 1700), Vec3(2585, 0, 45.3f)})
        EXPECT_LT(glm::distance(EggEvent::UnpackPoint(EggEvent::PackPoint(point)), point), 0.051f);
    EXPECT_EQ(EggEvent::UnpackPoint(EggEvent::PackPoint({-1700.04f, 0, 0})).x, -1700.0f);

    const EggEvent hatched{EggEventKind::Hatched, 0, 0, EggEvent::Pack(37, 3, 1)};
    EXPECT_EQ(hatched.Species(), 37);
    EXPECT_EQ(hatched.Mutated(), static_cast<Mutation>(3));
    EXPECT_TRUE(hatched.NewSpecies());

    const auto shot = [](int damage, int others) { return EggEvent(EggEventKind::SlingShot, 0, 0, 102, EggEvent::PackShot(damage, others)); };
    EXPECT_EQ(shot(70000, -1).ShotDamage(), 65535);
    EXPECT_FALSE(shot(70000, -1).Splashed());
    EXPECT_TRUE(shot(10, 0).Splashed());
    EXPECT_EQ(shot(10, 0).SplashedOthers(), 0);
    EXPECT_EQ(shot(10, 300).SplashedOthers(), 254);
    EXPECT_EQ(shot(10, 0).Drone(), 2);
    EXPECT_EQ(shot(10, 0).Head(), -1);

    EXPECT_EQ(EggEvent::PackCandy(CandySource::Pumpkin, -1), 2);
    EXPECT_EQ(EggEvent::PackCandy(CandySource::Head, 3), 1025);
    EXPECT_EQ(EggEvent::PackSeat(-5, true), 256);
    EXPECT_EQ(EggEvent::PackPumpkin(300, -2), 255);
}

/// Phones that haven't been updated yet read the numbers by their places.
TEST(Events, KeepTheirNumbersInTheirPlaces)
{
    using enum EventValue;
    const std::array<EventValue, 4> places[] = {
        // Eggs, farms, guardians
        {Species, Nest},
        {Species, Biome},
        {Species, Biome},
        {Species, Incubator},
        {Species, Pet, EggKind},
        {Species, Nest},
        {None, Biome},
        {Level},
        {Species, Pet},
        {None, Biome},
        {Species},
        {Item},
        {Plot, Level},
        {None, Biome},
        {Species, Incubator},
        {Species, Incubator},
        {Species, Incubator},
        {Item, Level},
        {Species, Pet},
        {},
        {None, Biome},
        {Species, Incubator},
        // Great bloom, frog
        {Count, Seconds},
        {Count},
        {Which, Owned, Biome},
        {Owned, Purse},
        {Species, Incubator, Owned},
        {Species, Owned, Incubator},
        {Item, Price},
        // Rifts and what they pay for
        {Biome, Number, Seconds, Boss},
        {Biome, Count, Seconds, Boss},
        {Biome, Phase, None, Boss},
        {Biome, Which, Point, Boss},
        {Target, Shot, Point},
        {Biome, Strike, Point},
        {Biome, Count, Damage},
        {Biome, None, Damage},
        {Purse, Earned, Share},
        {Level, Progress},
        {Hill, Number, Biome},
        {Species, Incubator, Banner},
        {Species, Pet},
        {Species, Incubator, Owned},
        {Owned, Seconds},
        {},
        {Item, Price, Purse},
        {Item, Price},
        {Species, Incubator, Waiting},
        // Drone raids, vault, crates
        {Number, Seconds},
        {Count, Seconds},
        {Which, Earned, Point},
        {Which, Biome, Point},
        {Owned},
        {Which, FoundBits, Point},
        {Count, Downed},
        {None, None, Point},
        {Which, Progress, Point},
        {Species, Incubator},
        // Laboratory and mech
        {Species, Incubator, Progress},
        {Banner, Progress},
        {Biome, Count, Damage},
        {Biome, None, Damage},
        {Purse, Earned, Share},
        {Owned, Milestone},
        {Species, Incubator, Waiting},
        {Item, Seconds, Owned},
        {Item},
        {Item, Seconds},
        {Species, Item, Purse},
        {Item, Price},
        {Species, Incubator, Waiting},
        {Species, Incubator, Waiting},
        // Forest, butterflies, mushrooms, lute
        {Progress, Biome, Point},
        {Progress, Biome, Point},
        {Progress, Biome, Point},
        {Biome, Plot, Point},
        {Species, Progress, Incubator},
        {None, Plot, Point},
        {Count, Seconds, Number},
        {Count},
        {Which, Owned, Point},
        {Owned, Purse},
        {Species, Pet, Owned},
        {Progress, None, Point},
        {Progress, Count},
        {Which, Progress},
        {Progress, OutOf},
        {Progress, Which, Seconds},
        {Progress, None, Point},
        {Species, Incubator, Waiting},
        {None, None, Point},
        {Count, Seconds, Point},
        // Stars, mounts, race
        {Count},
        {Which, Biome, Point},
        {Which, Owned, Point},
        {Species, Pet, Owned},
        {Species, Pet, PetRarity},
        {Species, Pet},
        {Species, UnseatCause, Pet},
        {Number, Seconds, Point},
        {Count},
        {Count, Seconds, Point},
        {Which, None, Point},
        {Which, None, Point},
        {Place, Earned, Tokens},
        {RaceOut},
        {Count, OutOf, Seconds},
        // Dimension
        {None, None, Point},
        {Species, Biome, Point},
        {Refusal, None, Point},
        {Purse, Earned, Candy},
        {Which, Biome, Point},
        {Which, Riding, Point},
        {Which, HeadCandy, Point},
        {Number, Seconds},
        {Number},
        {Count, Seconds, Number},
        {Count},
        {Pumpkin, Purse, Point},
        {Owned, Price, Purse},
        {Item, Price},
        {Station, Seconds},
        {Station, Count, Seconds},
        {Station, Count},
        {Station, Seat, Owned},
        {Station, Seat, Point},
        {Species, Incubator, Purse},
        {Which, FoundBits, Progress},
        {Species, Incubator, Waiting},
        {Species, Biome, Point},
    };
    ASSERT_EQ(std::size(places), SimEventKinds);
    for (int kind = 0; kind < SimEventKinds; ++kind)
        EXPECT_EQ(RoomEvent::ValuesOf(static_cast<SimEventKind>(kind)), places[kind]) << "event " << kind;
}

TEST(Events, SayWhatHappenedToThoseWhomItConcerns)
{
    const Vec3 at{12.5f, 0, 400};
    const EggEvent lab = Told<LabEggGiven>({.Egg = {9, true}, .At = Gifts::OwedSlot, .More = 3}, "s");
    EXPECT_EQ(lab.Who(), uint64_t('s'));
    EXPECT_TRUE(lab.Eternal() && lab.GiftOwed() && !lab.ByPity());
    EXPECT_EQ(lab.Species(), 9);
    const EggEvent none = Told<LabEggGiven>({.Egg = {-1, true, true}});
    EXPECT_TRUE(!none.ByPity() && !none.Eternal() && none.Species() == -1);

    const EggEvent mech = Told<RiftWarned>({.At = 4, .Rift = 2, .UntilRise = 29.2, .Who = RiftBoss::Mech}, {}, "b");
    EXPECT_EQ(mech.Boss(), RiftBoss::Mech);
    EXPECT_EQ(mech.Other(), 0u);
    EXPECT_EQ(mech.Seconds(), 30);

    const EggEvent head = Told<HeadDown>({.Head = 5, .Won = RoomEvent::PackHeadCandy(40, true), .Spot = at});
    EXPECT_TRUE(head.HeadCandy() == 40 && head.UnderBloodMoon() && head.Head() == 5);
    EXPECT_EQ(head.Point(), at);

    const EggEvent theft = Told<Stolen>({.Egg = 1, .At = {2, 3}}, "a", "b");
    EXPECT_EQ(theft.Incubator(), 19);
    EXPECT_EQ(theft.Other(), uint64_t('b'));
    EXPECT_EQ(Told<TokensWon>({.Won = NAN, .OfDamage = 1e12}).DamageShare(), std::numeric_limits<int>::max());

    int personal = 0;
    for (int kind = 0; kind < 256; ++kind)
        personal += EggEvent::IsPersonal(static_cast<EggEventKind>(kind));
    EXPECT_EQ(personal, 49);
}

TEST(Events, APlayedDayIsToldAndPaid)
{
    ScriptedRoom day(11);
    std::set<SimEventKind> logged;
    std::map<std::string_view, int> paid;
    std::string log;
    for (int i = 0; i < 36000; ++i)
    {
        day.Step();
        for (const SimEvent& e : day.Room.Events)
        {
            if (const std::string line = EventLine(day.Room, e); !line.empty() && logged.insert(e.Kind).second)
                log += line + "\n";
            if (const auto done = ActivityOf(day.Room, e, 60.0))
            {
                ++paid[done->Kind];
                ASSERT_TRUE(done->Seconds >= 0.0 && done->Seconds < 3600.0) << done->Kind;
            }
        }
    }
    EXPECT_GT(logged.size(), 25u) << log;
    for (const std::string_view kind : {"hatch", "hatch_epic", "biome", "rift", "race"})
        EXPECT_GT(paid[kind], 0) << kind;
    if (std::getenv("ZUVO_SHOW_LOG"))
        puts(log.c_str());
}
