#include <gtest/gtest.h>

#include "games/quillnap/hud/Layout.h"
#include "games/quillnap/hud/Watcher.h"
#include "games/quillnap/panels/Farms.h"

// Races, raids and both bosses on a phone, from the warning to the reward, by day and by night. What threatens, where to shoot
// and what to do next has to be seen at a glance: ZUVO_PICTURES=/tmp test-games-quillnap-hud --gtest_filter='*Fights*'
using namespace Zuvo;
using namespace Zuvo::Games::Quillnap;
using namespace Zuvo::Games::Quillnap::Testing;

namespace
{

struct Hour
{
    const char* Name;
    double Clock;    ///< Seconds since the room's first morning.
    const char* Language;
};

void MakeFighter(SimPlayer& p)
{
    MakeRich(p);
    p.Farm.Speed = 4e4;    // the rift opens nearby
    p.Invulnerable = true;
}

}

class Fights : public testing::TestWithParam<Hour>
{
protected:
    void Take(const std::string& name)
    {
        W.Pass(0.1);
        for (const std::string& fault : FaultsOf(*UiRoot::Instance()))
            ADD_FAILURE() << name << ": " << fault;
        W.Draw(name + "-" + GetParam().Name);
    }

    void Invite(const Vec3& middle, float metres)
    {
        int n = 0;
        for (const char* name : {"Ada", "Bo", "Cy", "Dee", "Eli", "Fay", "Gus"})
        {
            W.Room.Identity(name).Avatar = {.Skin = n % 5, .HairColor = n, .TopColor = n * 3 % 10};
            EggAgent* body = W.Room.Join(name);
            ASSERT_TRUE(body);
            MakeFighter(*W.Sim().Find(name));
            const float angle = 50.0f * static_cast<float>(n++) + 200;
            body->Motor()->ServerTeleport(middle + HeadingVector(angle) * metres, angle + 180);
        }
        W.Pass(0.5);
    }

    /// As soon as the player's farm is there.
    bool Warn(RiftBoss boss)
    {
        bool warned = false;
        return W.Until([&] { return warned || (warned = W.Sim().Rift.DebugNow(boss)); }, 20);
    }
    /// The boss comes now, as soon as the news of it has been read.
    void Rise()
    {
        W.Pass(7);
        RiftFight& rift = W.Sim().Rift;
        rift.FightFrom = (rift.RisesAt = W.Sim().Now + 0.1) + 3;
        W.Pass(1.2);
    }
    /// What can be hit now has little left, so that a phase takes moments.
    void Weaken()
    {
        RiftFight& rift = W.Sim().Rift;
        for (int part = 0; part < RiftFight::PartCount; ++part)
            if (rift.PartOpen(part))
                rift.Hp[part] = std::min(rift.Hp[part], 15.0);
    }
    /// Everybody shoots.
    bool ShootUntil(const std::function<bool()>& done, double seconds)
    {
        for (double left = seconds; left > 0 && !done(); left -= 0.2)
        {
            W.Hands().TryFire();
            for (SimPlayer& p : W.Sim().Players)
                if (p.UserId != "Nika")
                    W.Sim().Slingshot.Fire(p, -1);
            W.Pass(0.2);
        }
        return done();
    }

    Watcher W{{"phone", GetParam().Language}, MakeFighter, GetParam().Clock};
};

TEST_P(Fights, WithTheOverlord)
{
    ASSERT_TRUE(Warn(RiftBoss::Overlord));
    W.Pass(0.3);
    const Vec3 arena = W.Seen().Rift->ArenaCentre();
    W.GoTo(arena + Vec3(0, 0, -13), 0);
    Invite(arena, 12);
    Take("overlord-1-warned");
    Rise();
    Take("overlord-2-rises");
    ASSERT_TRUE(W.Until([&] { return W.Seen().Rift->T0.Active(); }, 10));
    W.Hands().TryFire();
    W.Pass(0.15);
    Take("overlord-3-slams");
    Weaken();
    ASSERT_TRUE(ShootUntil([&] { return W.Seen().Rift->Phase == 2; }, 20));
    Take("overlord-4-crystals-gone");
    ASSERT_TRUE(
        W.Until([&] { return W.Seen().Rift->T0.Strike() == Games::Quillnap::Logic::TelegraphKind::Sweep && W.Seen().Rift->T0.Active(); }, 12));
    W.Pass(0.3);
    Take("overlord-5-sweeps");
    Weaken();
    ASSERT_TRUE(ShootUntil([&] { return W.Seen().Rift->Phase == 3; }, 20));
    W.Pass(1.3);
    Take("overlord-6-limbs-gone");
    Weaken();
    ASSERT_TRUE(ShootUntil([&] { return W.Seen().Rift->Won(); }, 20));
    Take("overlord-7-won");
    W.Pass(2);
    Take("overlord-8-reward");
}

TEST_P(Fights, WithTheMech)
{
    ASSERT_TRUE(Warn(RiftBoss::Mech));
    W.Pass(0.3);
    const Vec3 arena = W.Seen().Rift->ArenaCentre();
    W.GoTo(arena + Vec3(0, 0, -13), 0);
    Invite(arena, 12);
    Take("mech-1-warned");
    Rise();
    Take("mech-2-lands");
    ASSERT_TRUE(W.Until([&] { return W.Seen().Rift->T0.Active(); }, 10));
    W.Hands().TryFire();
    W.Pass(0.3);
    Take("mech-3-rockets");
    Weaken();
    ASSERT_TRUE(ShootUntil([&] { return W.Seen().Rift->Phase == 2; }, 20));
    Take("mech-4-cells-gone");
    ASSERT_TRUE(W.Until([&] { return W.Seen().Rift->Beam.Active(); }, 15));
    W.Pass(0.5);
    Take("mech-5-beam-comes");
    ASSERT_TRUE(W.Until([&] { return W.Seen().Rift->Beam.Firing(W.Seen().ServerNow()); }, 3));
    Take("mech-6-beam");
    Weaken();
    ASSERT_TRUE(ShootUntil([&] { return W.Seen().Rift->Phase == 3; }, 20));
    W.Pass(1.3);
    Take("mech-7-arms-gone");
    Weaken();
    ASSERT_TRUE(ShootUntil([&] { return W.Seen().Rift->Won(); }, 20));
    W.Pass(1.6);
    Take("mech-8-won");
    W.Pass(2);
    Take("mech-9-reward");
}

TEST_P(Fights, ThatAreLost)
{
    W.Pass(3);
    for (const auto& [boss, name] : {std::pair(RiftBoss::Overlord, "overlord"), std::pair(RiftBoss::Mech, "mech")})
    {
        ASSERT_TRUE(Warn(boss));
        W.Pass(0.3);
        W.GoTo(W.Seen().Rift->ArenaCentre() + Vec3(0, 0, -13), 0);
        Rise();
        ASSERT_TRUE(W.Until([&] { return W.Seen().Rift->Fighting(); }, 40));
        W.Sim().Rift.EndsBy = W.Sim().Now + 1;
        ASSERT_TRUE(W.Until([&] { return W.Seen().Rift->Failed(); }, 3));
        Take(std::string(name) + "-lost-1");
        W.Pass(0.3);
        Take(std::string(name) + "-lost-2");
        ASSERT_TRUE(W.Until([&] { return !W.Seen().Rift->Open(); }, 6));
    }
}

TEST_P(Fights, WithDrones)
{
    W.Pass(3);
    W.GoTo({0, 0, 30}, 0);
    ASSERT_TRUE(W.Sim().Raid.DebugNow(true));
    W.Pass(5);
    Take("raid-1-warned");
    ASSERT_TRUE(W.Until([&] { return W.Seen().Raid->On(); }, 15));
    const DroneNet drone = W.Seen().Drones[0];
    W.GoTo(drone.Spot() + Vec3(0, 0, -9), 0);
    ASSERT_TRUE(W.Until([&] { return W.Seen().Drones[0].Charging(); }, 10));
    Take("raid-2-charges");
    ASSERT_TRUE(W.Until([&] { return W.Seen().Drones[0].Charging(); }, 10));
    W.Until([&] { return !W.Seen().Drones[0].Charging(); }, 10);
    Take("raid-3-zaps");
    for (Drone& d : W.Sim().Raid.Drones)
        d.Hp = d.MaxHp * 0.5;
    W.Hands().TryFire();
    W.Pass(0.3);
    Take("raid-4-shot");
    for (Drone& d : W.Sim().Raid.Drones)
        d.Hp = 5;
    ASSERT_TRUE(ShootUntil([&] { return W.Seen().Raid->Downed > 0; }, 10));
    W.Pass(0.6);
    Take("raid-5-down");
    W.Pass(1.5);
    Take("raid-6-reward");
}

TEST_P(Fights, ForTheFirstPlace)
{
    W.Pass(3);
    W.GoTo(RaceRules::Gate() + Vec3(0, 0, -3), 0);
    W.Hands().TryMount();
    W.Pass(0.5);
    Take("race-1-mount");
    W.Hands().TryRace();
    W.Pass(1);
    Take("race-2-gathering");
    ASSERT_TRUE(W.Until([&] { return W.Seen().Race->SecondsLeft(W.Seen().ServerNow()) < 1.5; }, 20));
    Take("race-3-countdown");
    ASSERT_TRUE(W.Until([&] { return W.Seen().Race->Running(); }, 5));
    W.Pass(0.5);
    Take("race-4-start");
    const ValleyLayout& valley = ValleyLayout::Current();
    Vec3 from = valley.RaceStart;
    for (int ring = 0; ring < RaceRules::RingCount; ++ring)
    {
        const Vec3 at = valley.RaceRings[ring];
        const float heading = HeadingOf(at - from);
        if (ring == 1)
        {
            W.GoTo(at - HeadingVector(heading) * 12.0f, heading);
            Take("race-5-ring");
            W.GoTo(valley.RacePads[0], heading);
            Take("race-6-nitro");
        }
        for (int step = 0; step < 3; ++step)
        {
            W.Room.Room().AgentOf("Nika")->Motor()->ServerTeleport(at + HeadingVector(heading) * (2.0f * step - 2), heading);
            W.Pass(0.25);
        }
        from = at;
    }
    EXPECT_TRUE(W.Until([&] { return W.Seen().Race->Finishers > 0; }, 3));
    Take("race-7-finish");
    W.Pass(2.5);
    Take("race-8-reward");
}

// Only to be looked at
static std::vector<Hour> Hours()
{
    return std::getenv("ZUVO_PICTURES") ? std::vector<Hour>{{"day", 60, "fa"}, {"night", 340, "en"}} : std::vector<Hour>();
}
GTEST_ALLOW_UNINSTANTIATED_PARAMETERIZED_TEST(Fights);
INSTANTIATE_TEST_SUITE_P(By, Fights, testing::ValuesIn(Hours()), [](const auto& info) { return std::string(info.param.Name); });
