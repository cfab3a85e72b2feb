#include <gtest/gtest.h>

#include "games/survival/logic/creatures/AnimalBrain.h"
#include "games/survival/logic/creatures/CultBrain.h"
#include "games/survival/logic/creatures/CultRaids.h"
#include "games/survival/logic/creatures/Nightwalker.h"
#include "games/survival/logic/creatures/SpawnDirector.h"
#include "games/survival/logic/creatures/ZombieBrain.h"
#include "games/survival/logic/creatures/ZombieSenses.h"

using namespace Zuvo;
using namespace Zuvo::Games::Survival::Logic;

namespace
{

constexpr float Think = 0.2f;

template <typename Command>
void ExpectMove(const Command& command, const Vec3& to, float speed)
{
    EXPECT_EQ(command.Move, AnimalMove::MoveTo);
    EXPECT_NEAR(DistanceXZ(command.Destination, to), 0, 0.01f);
    EXPECT_NEAR(command.Speed, speed, 0.001f);
}

}

TEST(Animals, WolvesBiteWhomTheySee)
{
    AnimalBrain wolf(AnimalKind::Wolf, Zero, SimRandom(1));
    AnimalSenses s{.HasTarget = true, .TargetId = 4, .TargetPosition = {14, 0, 0}};
    ExpectMove(wolf.Think(s, Think), s.TargetPosition, 5.4f);
    s.TargetPosition.x = 1.5f;
    AnimalCommand command = wolf.Think(s, Think);
    ExpectMove(command, s.TargetPosition, 5.4f);
    EXPECT_EQ(command.AttackId, 4);
    s.TargetPosition.x = 1.3f;
    float since = 0;
    do
    {
        command = wolf.Think(s, Think);
        since += Think;
        EXPECT_EQ(command.Move, AnimalMove::Stop);
    } while (command.AttackId == 0);
    EXPECT_NEAR(since, 1.5f, Think);

    // Out of reach: in the fire's light, too far from home, or not seen by day.
    s = {.HasTarget = true,
         .TargetId = 4,
         .TargetPosition = {15, 0, 0},
         .FireLit = true,
         .FireCenter = {25, 0, 0},
         .FireLight = 10};
    EXPECT_EQ(wolf.Think(s, Think).Move, AnimalMove::Stop);
    s = {.Position = {20, 0, 0}, .HasTarget = true, .TargetId = 4, .TargetPosition = {34.1f, 0, 0}};
    EXPECT_NE(wolf.Think(s, Think).Destination, s.TargetPosition);
    s = {.HasTarget = true, .TargetId = 4, .TargetPosition = {20, 0, 0}};
    EXPECT_EQ(wolf.Think(s, Think).Move, AnimalMove::Stop);
    s.Dark = true;
    EXPECT_EQ(wolf.Think(s, Think).Move, AnimalMove::MoveTo);
}

TEST(Animals, HuntTheirAttackerBlindButOnlyBiteWhomTheySee)
{
    AnimalBrain bear(AnimalKind::Bear, Zero, SimRandom(1));
    bear.TakeDamage(10, 0, 3, {1, 0, 0});
    EXPECT_EQ(bear.LastHitBy, 3);
    for (float t = 0; t < 7.7f; t += Think)
    {
        EXPECT_EQ(bear.Think({}, Think).AttackId, 0);
        EXPECT_EQ(bear.State, AnimalState::Chase);
    }
    bear.Think({}, Think);
    bear.Think({}, Think);
    EXPECT_EQ(bear.State, AnimalState::Idle);

    bear.TakeDamage(1, 3, 3, Zero);
    bear.TakeDamage(1, 2, 3, Zero);
    for (float t = 0; t < 2.7f; t += Think)
        EXPECT_EQ(bear.Think({}, Think).Move, AnimalMove::Stop);
    EXPECT_EQ(bear.State, AnimalState::Stunned);
    bear.TakeDamage(500, 0, 5, Zero);
    bear.TakeDamage(500, 0, 6, Zero);
    EXPECT_TRUE(bear.IsDead());
    EXPECT_EQ(bear.Health, 0);
    EXPECT_EQ(bear.LastHitBy, 5);
}

TEST(Animals, BunniesFleeAndSleepAtHome)
{
    AnimalBrain bunny(AnimalKind::Bunny, Zero, SimRandom(1));
    AnimalSenses s{.HasTarget = true, .TargetId = 1, .TargetPosition = {-6, 0, 0}};
    ExpectMove(bunny.Think(s, Think), {8, 0, 0}, 5);
    s.Position = {28, 0, 0};
    s.TargetPosition = {22, 0, 0};
    ExpectMove(bunny.Think(s, Think), {30, 0, 0}, 5);    // as far as it knows the forest
    s.HasTarget = false;
    s.Dark = true;
    for (float t = 0; t < 3; t += Think)
        bunny.Think(s, Think);
    ExpectMove(bunny.Think(s, Think), Zero, 1.6f * 1.3f);
    // A fire over its home: it runs out of the light.
    s = {.Position = {3, 0, 0}, .FireLit = true, .FireLight = 14};
    ExpectMove(bunny.Think(s, Think), {16, 0, 0}, 5);
    EXPECT_EQ(&AnimalSpec::Of(AnimalKind::None), &bunny.Spec);
}

TEST(Zombies, ComeWithTheNight)
{
    SurvivalConfig config;
    SpawnDirector director(config);
    const struct
    {
        ClockReading Now;
        int Alive;
    } cases[] = {
        {{1, DayPhase::Day}, 0},       {{2, DayPhase::Day}, 3},        {{1, DayPhase::Dusk}, 2},
        {{1, DayPhase::Night, 0}, 1},  {{1, DayPhase::Dawn}, 0},       {{1, DayPhase::Night, 15.0f}, 4},
        {{1, DayPhase::Night, 60}, 7}, {{9, DayPhase::Night, 60}, 14},
    };
    for (const auto& [now, alive] : cases)
        EXPECT_EQ(director.DesiredAlive(now, 3), alive) << now.ToString();
    const ClockReading night{1, DayPhase::Night, 60};
    EXPECT_TRUE(director.ShouldSpawn(5, night, 0, 3));
    EXPECT_FALSE(director.ShouldSpawn(13.9, night, 0, 3));
    EXPECT_FALSE(director.ShouldSpawn(14, night, 7, 3));
    EXPECT_TRUE(director.ShouldSpawn(14, night, 6, 3));

    EXPECT_FLOAT_EQ(ZombieSenses::SightRange(config, 1, 1, false, false), 5.76f);
    EXPECT_FLOAT_EQ(ZombieSenses::SightRange(config, 0, 1, true, false), 28);
    EXPECT_FLOAT_EQ(ZombieSenses::SightRange(config, 0, 0, true, true), 18);
}

TEST(Zombies, LurkAtTheLightAndGiveUp)
{
    SurvivalConfig config;
    ZombieBrain zombie(config, SimRandom(1), {40, 0, 0}, 6);
    ZombiePerception p{.Position = {20, 0, 0},
                       .HasTarget = true,
                       .TargetId = 2,
                       .TargetPosition = {5, 0, 0},
                       .CampLightOn = true,
                       .CampLightRadius = 14};
    float waited = 0;
    do
    {
        ExpectMove(zombie.Think(p, Think), {15.5f, 0, 0}, config.ZombieWanderSpeed);
        waited += Think;
    } while (zombie.State == ZombieState::Lurk && waited < 10.1f);
    ExpectMove(zombie.Think(p, Think), {40, 0, 0}, config.ZombieWanderSpeed);
    EXPECT_EQ(zombie.State, ZombieState::Return);
    for (float t = 0; t < 5; t += Think)
        zombie.Think(p, Think);
    EXPECT_EQ(zombie.State, ZombieState::Return);    // ignores the one in the light ...
    p.TargetPosition = {16, 0, 0};
    ExpectMove(zombie.Think(p, Think), p.TargetPosition, config.ZombieChaseSpeed);    // ... until it steps out

    p.Position = {15.0f, 0, 0};
    EXPECT_EQ(zombie.Think(p, Think).AttackPlayerId, 2);
    EXPECT_EQ(zombie.Think(p, Think).AttackPlayerId, 0);
    p.Position = {0, 0, 3};
    ExpectMove(zombie.Think(p, Think), {0, 0, 16}, 3.1f * 0.55f);
}

TEST(Zombies, LookIntoNoisesBeatBarricadesAndLeaveAtDawn)
{
    SurvivalConfig config;
    ZombieBrain zombie(config, SimRandom(1), Zero, 6, {2, 3, 1.5f}, Vec3(50, 0, 0), true);
    EXPECT_EQ(zombie.Health, 120);
    ZombiePerception p{.HeardNoise = true, .NoisePosition = {10, 0, 0}};
    ExpectMove(zombie.Think(p, Think), {10, 0, 0}, 1.2f * 1.6f * 1.5f);
    p.HeardNoise = false;
    p.BlockingBarricadeId = 6;
    EXPECT_EQ(zombie.Think(p, Think).AttackBarricadeId, 6);
    EXPECT_EQ(zombie.Think(p, Think).AttackBarricadeId, 0);
    p.BlockingBarricadeId = 0;
    p.Position = {9, 0, 0};
    zombie.Think(p, Think);
    EXPECT_EQ(zombie.State, ZombieState::Return);

    // A stun that ends without anybody in sight
    zombie.TakeDamage(1, 0.5f);
    for (float t = 0; t < 0.5f; t += Think)
        zombie.Think(p, Think);
    EXPECT_EQ(zombie.State, ZombieState::Return);

    p.IsDawnOrDay = true;
    ExpectMove(zombie.Think(p, Think), {50, 0, 0}, 1.2f * 1.3f * 1.5f);
    EXPECT_EQ(zombie.State, ZombieState::Retreat);
    EXPECT_TRUE(zombie.ArrivedHome({48, 0, 0}));
    ZombieBrain wanderer(config, SimRandom(1), Zero, 6);
    wanderer.Think(p, Think);
    EXPECT_EQ(wanderer.State, ZombieState::Idle);
}

TEST(Cultists, GuardTheirPost)
{
    SimRandom rng(1);
    CultBrain caster(CultKind::Caster, Zero, false, rng);
    CultSenses s{.HasTarget = true, .TargetId = 3, .TargetPosition = {5, 0, 0}};
    int orbs = 0;
    for (float t = 0; t < 10; t += Think)
    {
        const CultCommand command = caster.Think(s, Think);
        ExpectMove(command, {-4, 0, 0}, 4.4f);
        orbs += command.Cast;
    }
    EXPECT_NEAR(orbs, 3, 1);
    s.TargetPosition = {8, 0, 0};
    EXPECT_EQ(caster.Think(s, Think).Move, AnimalMove::Stop);
    s.TargetPosition = {1.5f, 0, 0};
    EXPECT_EQ(caster.Think(s, Think).AttackId, 3);

    // Shot from afar: it goes there only within its leash.
    CultBrain brute(CultKind::Brute, Zero, false, rng);
    brute.TakeDamage(5, 0, 3, {40, 0, 0});
    EXPECT_EQ(brute.Think({}, Think).Move, AnimalMove::Stop);
    brute.TakeDamage(5, 0, 3, {25, 0, 0});
    ExpectMove(brute.Think({}, Think), {25, 0, 0}, 4.6f);
}

TEST(Cultists, RaidUntilDawn)
{
    SimRandom rng(1);
    CultBrain raider(CultKind::Brute, {70, 0, 0}, true, rng);
    CultSenses s{.Position = {30, 0, 0}};
    ExpectMove(raider.Think(s, Think), Zero, 2.3f);
    s.BarricadeId = 2;
    s.BarricadePosition = {27.5f, 0, 0};
    CultCommand command = raider.Think(s, Think);
    EXPECT_EQ(command.AttackBarricade, 2);
    ExpectMove(command, s.BarricadePosition, 2.3f);
    s.Retreat = true;
    ExpectMove(raider.Think(s, Think), {70, 0, 0}, 4.6f);
    s.Position = {69, 0, 0};
    EXPECT_TRUE(raider.Think(s, Think).Vanish);

    // Shut in by barricades it gets nowhere, and is gone all the same.
    CultBrain captive(CultKind::Brute, {70, 0, 0}, true, rng);
    s.Position = {12, 0, 0};
    float seconds = 0;
    while (!captive.Think(s, Think).Vanish && seconds < 60)
        seconds += Think;
    EXPECT_NEAR(seconds, CultBrain::RetreatSeconds, 1);

    for (int night = 0; night < 10; ++night)
    {
        EXPECT_EQ(CultRaids::IsRaidNight(night, false, Difficulty::Hard), night == 4);
        EXPECT_EQ(CultRaids::IsRaidNight(night, true, Difficulty::Hard), night == 3 || night == 6 || night == 9);
        EXPECT_EQ(CultRaids::IsRaidNight(night, true, Difficulty::Nightmare), night == 4 || night == 6 || night == 8);
    }
    EXPECT_EQ(CultRaids::Size(17, Difficulty::Hard), 5);
    EXPECT_EQ(CultRaids::Size(40, Difficulty::Nightmare), 8);
    EXPECT_EQ(CultRaids::Casters(8), 2);
    EXPECT_EQ(CultRaids::SpawnRadius(150), 105);
    EXPECT_EQ(CultRaids::SpawnRadius(10), 76.25f);
}

namespace
{

struct Dusk
{
    explicit Dusk(int night, uint64_t seed = 9) : Walker(seed), Night(night) {}

    WalkerEvent Step()
    {
        const WalkerSight all[] = {Wanderer};
        return Walker.Tick(0.1f, true, 69, FireLit, all, Night, 14);
    }
    /// Until it is told something, for that many seconds at most.
    WalkerEvent Until(float seconds)
    {
        for (float t = 0; t < seconds; t += 0.1f)
            if (const WalkerEvent event = Step(); event != WalkerEvent::None)
                return event;
        return WalkerEvent::None;
    }

    Nightwalker Walker;
    int Night;
    bool FireLit = true;
    WalkerSight Wanderer{1, {40, 0, 0}, true};
};

}

TEST(Nightwalker, TakesTheLonelyFromTheSecondNightOn)
{
    Dusk first(1);
    EXPECT_EQ(first.Until(300), WalkerEvent::None);
    EXPECT_EQ(first.Walker.State, NightwalkerState::Watching);
    EXPECT_NEAR(DistanceXZ(first.Walker.Position, Zero), 71.5f, 0.1f);
    first.FireLit = first.Wanderer.Alive = false;
    first.Until(30);
    EXPECT_NEAR(DistanceXZ(first.Walker.Position, Zero), 9, 0.1f);    // no fire, nobody there: it comes close

    Dusk second(2);
    EXPECT_EQ(second.Until(60), WalkerEvent::HuntStarted);
    EXPECT_EQ(second.Walker.Quarry, 1);
    EXPECT_EQ(second.Until(20), WalkerEvent::Took);
    EXPECT_FLOAT_EQ(second.Walker.LastTake, 60);
    second.Wanderer.Alive = false;
    float gone = 0;
    for (; second.Walker.State != NightwalkerState::Watching; gone += 0.1f)
        second.Step();
    EXPECT_GT(gone, 40);
    EXPECT_FLOAT_EQ(Nightwalker::HuntSpeed(30), 5.4f);
    EXPECT_FLOAT_EQ(Nightwalker::TakeDamage(99), 85);
}

TEST(Nightwalker, FleesLightAndWaitsAtTheFire)
{
    Dusk held(5);
    ASSERT_EQ(held.Until(80), WalkerEvent::HuntStarted);
    held.Wanderer.Lit = true;
    held.Wanderer.Facing = HeadingOf(held.Walker.Position - held.Wanderer.Position) + 44;
    EXPECT_EQ(held.Until(20), WalkerEvent::Frozen);
    held.Step();
    held.Wanderer.Lit = false;
    held.Step();
    EXPECT_EQ(held.Walker.State, NightwalkerState::Hunting);
    held.Wanderer.Lit = true;
    EXPECT_EQ(held.Step(), WalkerEvent::Frozen);
    EXPECT_EQ(held.Until(2.4f), WalkerEvent::Repelled);    // in pieces, too
    EXPECT_EQ(held.Walker.Scared, 1);

    Dusk home(5);
    ASSERT_EQ(home.Until(80), WalkerEvent::HuntStarted);
    home.Wanderer.Position = {3, 0, 0};
    while (DistanceXZ(home.Walker.Position, Zero) > 15.01f)
        home.Step();
    EXPECT_EQ(home.Until(3.8f), WalkerEvent::None);
    EXPECT_EQ(home.Walker.State, NightwalkerState::Hunting);
    home.Until(0.3f);
    EXPECT_EQ(home.Walker.State, NightwalkerState::Leaving);

    const struct
    {
        float Distance;
        bool Lit, Leaves;
    } visits[] = {{11, false, true}, {15, true, true}, {15, false, false}};
    for (const auto& [distance, lit, leaves] : visits)
    {
        Dusk watched(1);
        while (watched.Walker.State != NightwalkerState::Watching)
            watched.Step();
        watched.Wanderer.Position = watched.Walker.Position + Vec3(distance, 0, 0);
        watched.Wanderer.Lit = lit;
        watched.Step();
        EXPECT_EQ(watched.Walker.State == NightwalkerState::Leaving, leaves);
    }
}
