#include "games/quillnap/controls/EggLocalControls.h"
#include "games/quillnap/session/LocalShots.h"
#include "games/quillnap/sounds/Ear.h"

namespace Zuvo::Games::Quillnap::Testing
{

/// Sounds come when it helps: before a blow, not after it, and only to those whom it concerns.
class SoundMoments : public Ear
{
protected:
    static constexpr double Slack = 0.6;    // seconds: a busy machine draws few frames

    void SetUp() override
    {
        Room.Prepare = [](SimPlayer& p) { p.Farm.Speed = 10; };
        Friend("ada");
        Begin();
    }
    EggSim& Sim() { return Room.Sim(); }
};

TEST_F(SoundMoments, AGuardianIsHeardAsItWakes)
{
    const Vec3 nest = ValleyLayout::Current().NestAt(0).Position;
    GoTo(nest + Vec3(0, 0, -1), 1);
    const double grabbed = Clock::Time();
    ASSERT_EQ(Sim().Hands.Grab(Player("me"), 0), ActionResult::Ok);
    Pass(0.4);
    const double heard = HeardAfter(grabbed, "guardian.alert.hen");
    EXPECT_GE(heard, 0);
    EXPECT_LE(heard, GuardianBrain::AlertSeconds) << "by then it is running";
}

TEST_F(SoundMoments, BlowsAreAnnouncedAndLandOnTime)
{
    ASSERT_TRUE(Sim().Rift.DebugNow(RiftBoss::Overlord));
    RiftFight& rift = Sim().Rift;
    GoTo(rift.Position + Vec3(0, 0, -12), 1);
    Player("me").Invulnerable = true;
    rift.FightFrom = (rift.RisesAt = Sim().Now + 0.1) + 1;
    Pass(1.5);
    const double fired = Clock::Time();
    ASSERT_TRUE(EggLocalControls::Active()->TryFire());
    Pass(1.2);
    EXPECT_NEAR(HeardAfter(fired, "sling.hit"), LocalShots::FlightSeconds(12), Slack);
    rift.NextSlamAt = Sim().Now;
    const double warned = Clock::Time();
    Pass(2);
    EXPECT_NEAR(HeardAfter(warned, "rift.windup"), 0, Slack);
    EXPECT_NEAR(HeardAfter(warned, "rift.slam"), Logic::RiftRules::SlamWarning, Slack);
}

TEST_F(SoundMoments, RacersHearThreeBeepsAndTheStart)
{
    Player("me").Farm.Mounts = {{.Id = 9, .S = std::string(SpeciesCatalog::StormGolem.Id)}};
    Player("me").Farm.Speed = 1e12;
    GoTo(RaceRules::Gate() + Vec3(0, 0, -3), 1);
    ASSERT_EQ(Sim().Riding.Mount(Player("me"), true, 9), ActionResult::Ok);
    ASSERT_EQ(Sim().Race.Start(Player("me")), ActionResult::Ok);
    const double called = Clock::Time();
    Sim().Race.StartsAt = Sim().Now + 5;
    Pass(6);
    EXPECT_GE(Tally()["race.beep"], 2);    // one that would come late is left out
    EXPECT_NEAR(HeardAfter(called, "race.beep"), 2, Slack);
    EXPECT_NEAR(HeardAfter(called, "race.go"), 5, Slack);
}

TEST_F(SoundMoments, OthersAreHeardNearby)
{
    GoTo({0, 0, 30}, 0.5);
    Put("ada", {0, 0, 60});
    Pass(0.5);
    Happens<Kind::Reborn>({}, "ada");
    Pass(0.3);
    EXPECT_EQ(Tally()["rebirth"], 1);
    Put("ada", {0, 0, 90});
    Pass(0.5);
    Happens<Kind::Reborn>({}, "ada");
    Pass(0.3);
    EXPECT_EQ(Tally()["rebirth"], 1) << "from sixty metres away";
}

}
