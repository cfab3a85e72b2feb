#include <gtest/gtest.h>

#include <set>

#include "games/quillnap/logic/room/ScriptedRoom.h"
#include "games/quillnap/session/wire/EggEvent.h"
#include "games/quillnap/session/wire/EventLog.h"

using namespace Zuvo;
using namespace Zuvo::Games::Quillnap;
using namespace Zuvo::Games::Quillnap::Logic;

namespace
{

EggEvent Told(const SimEvent& event, double now = 100.0)
{
    return EggEvent::Of(event, now, [](const std::string& userId) { return userId.empty() ? 0 : static_cast<uint64_t>(userId.back()); });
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

TEST(Events, SayWhatHappenedToThoseWhomItConcerns)
{
    const Vec3 at{12.5f, 0, 400};
    const EggEvent lab = Told({.Kind = SimEventKind::LabEggGiven, .UserId = "s", .Species = 9, .Slot = -1, .Level = 3, .Item = 1, .First = false});
    EXPECT_EQ(lab.Who(), uint64_t('s'));
    EXPECT_TRUE(lab.Eternal() && lab.GiftOwed() && !lab.ByPity());
    EXPECT_EQ(lab.Species(), 9);
    const EggEvent none = Told({.Kind = SimEventKind::LabEggGiven, .Item = 1, .First = true});
    EXPECT_TRUE(!none.ByPity() && !none.Eternal() && none.Species() == -1);

    const EggEvent mech = Told({.Kind = SimEventKind::RiftWarned, .Biome = 4, .Level = 2, .Item = 1, .Amount = 129.2});
    EXPECT_EQ(mech.Boss(), RiftBoss::Mech);
    EXPECT_EQ(mech.Seconds(), 30);

    const EggEvent head = Told({.Kind = SimEventKind::HeadDown, .Level = 5, .Amount = 40, .First = true, .Point = at});
    EXPECT_TRUE(head.HeadCandy() == 40 && head.UnderBloodMoon() && head.Head() == 5);
    EXPECT_EQ(head.Point(), at);

    const EggEvent theft = Told({.Kind = SimEventKind::Stolen, .UserId = "a", .OtherUserId = "b", .Species = 1, .Plot = 2, .Slot = 3});
    EXPECT_EQ(theft.Incubator(), 19);
    EXPECT_EQ(theft.Other(), uint64_t('b'));
    EXPECT_EQ(Told({.Kind = SimEventKind::PortalHome, .Species = 4, .Biome = 11}).Species(), -1) << "no egg in hand";
    EXPECT_EQ(Told({.Kind = SimEventKind::TokensWon, .Amount = NAN, .Seconds = 1e12}).DamageShare(), std::numeric_limits<int>::max());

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
            const EggEvent told = Told(e, day.Room.Now);
            if (e.Kind == SimEventKind::Hatched || e.Kind == SimEventKind::Deposited)
            {
                ASSERT_EQ(told.Species(), e.Species);
            }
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
