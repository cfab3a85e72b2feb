/*
 * Checks the rules of the timed events against the clock, the map and the random stream: blooms,
 * raids, the rift fight, the train, the race, pumpkin heads, the mushroom melody and the quests.
 * Times are plain seconds handed to the rules, so nothing waits for a real clock. Edges are tested
 * on both sides, as most events include their first moment and exclude their last. Where things
 * are placed at random, the tests look at the ground beneath them and at how many numbers were
 * drawn, so that the stream stays in step whatever was placed.
 */
#include <gtest/gtest.h>

#include <set>

#include "games/quillnap/logic/events/BloodMoon.h"
#include "games/quillnap/logic/events/ButterflyBloom.h"
#include "games/quillnap/logic/events/ChompyRules.h"
#include "games/quillnap/logic/events/DroneRaid.h"
#include "games/quillnap/logic/events/EchoRules.h"
#include "games/quillnap/logic/events/EggClock.h"
#include "games/quillnap/logic/events/ForestQuests.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/logic/events/GreatBloom.h"
#include "games/quillnap/logic/events/MechRules.h"
#include "games/quillnap/logic/events/MushroomGame.h"
#include "games/quillnap/logic/events/NitroRace.h"
#include "games/quillnap/logic/events/PhantomExpress.h"
#include "games/quillnap/logic/events/PumpkinCollection.h"
#include "games/quillnap/logic/events/PumpkinHead.h"
#include "games/quillnap/logic/events/RiftRules.h"
#include "games/quillnap/logic/events/ShootingStars.h"
#include "games/quillnap/logic/events/Sling.h"
#include "games/quillnap/logic/events/VaultRules.h"
#include "games/quillnap/logic/farm/FarmState.h"
#include "games/quillnap/logic/map/Spaces.h"
#include "platform/logic/Flat.h"

using namespace Zuvo;
using namespace Zuvo::Games::Quillnap::Logic;
using Platform::Logic::SimRandom;
using Platform::Logic::Flat::DistanceXZ;

namespace
{
// Stands for a broken clock value. The timetables must answer it as they answer the time before
// the first event.
constexpr double NotANumber = std::numeric_limits<double>::quiet_NaN();
// The answer to "when" if a thing does not happen at all; it is later than any real time.
constexpr double Never = std::numeric_limits<double>::infinity();
}

TEST(Timetables, BeginAndEndToTheSecond)
{
    // Each row holds the two functions of one timetable, with its first start, its length and the
    // distance between starts. Five events thus share the same checks.
    const struct
    {
        const char* What;
        int (*OnAt)(double);
        double (*UntilNext)(double);
        double First, Lasts, Every;
    } Events[] = {
        {"great bloom", &GreatBloom::OnAt, &GreatBloom::UntilNext, 360, 90, 600},
        {"rift", &RiftSchedule::OnAt, &RiftSchedule::UntilNext, 510, 274, 600},
        {"drone raid", &RaidSchedule::OnAt, &RaidSchedule::UntilNext, 225, 105, 600},
        {"pumpkins", &PumpkinCollection::OnAt, &PumpkinCollection::UntilNext, 45, 90, 600},
        {"butterflies", &ButterflyBloom::OnAt, &ButterflyBloom::UntilNext, 1335, 90, 1800},
    };
    for (const auto& [what, onAt, untilNext, first, lasts, every] : Events)
    {
        SCOPED_TRACE(what);
        EXPECT_EQ(untilNext(NotANumber), first);
        // Time before the room began counts as second 0, so the wait is the whole time to the
        // first start and not 7 seconds more.
        EXPECT_EQ(untilNext(-7), first);
        EXPECT_EQ(onAt(NotANumber), -1);
        for (int k : {0, 1, 13})
        {
            // For the great bloom and k = 13 this is 360 + 13 × 600 = 8160. Such a late round
            // shows errors that would add up from round to round.
            const double start = first + k * every;
            EXPECT_EQ(onAt(start - 0.1), -1);
            EXPECT_NEAR(untilNext(start - 0.1), 0.1, 1e-9);
            EXPECT_EQ(onAt(start), k);
            // At the very start the wait is 0, and the event counts as on in the same moment, so
            // there is no gap between the two functions.
            EXPECT_EQ(untilNext(start), 0);
            EXPECT_EQ(onAt(start + lasts - 0.1), k);
            // The end no longer belongs to the event. From there the wait is the pause alone, for
            // the great bloom 600 - 90 = 510 seconds.
            EXPECT_EQ(onAt(start + lasts), -1);
            EXPECT_NEAR(untilNext(start + lasts), every - lasts, 1e-9);
        }
    }
    // The raid begins at 225, but its drones come 15 seconds later.
    EXPECT_FALSE(RaidSchedule::DronesOutAt(239));
    EXPECT_TRUE(RaidSchedule::DronesOutAt(240));
    // Ties the butterflies to the day: they start as dawn breaks, 15 seconds before a cycle of 450
    // ends. The first start, 1335, is 3 × 450 - 15.
    EXPECT_EQ(ButterflyBloom::StartOf(1), ButterflyBloom::DawnOf(1) * EggClock::CycleSeconds - EggClock::DawnSeconds);
}

TEST(EggClock, RunsThroughTheDay)
{
    // Dusk lasts from 285 to 300 and dawn from 435 to 450, and daylight changes evenly within
    // them, so it is half in the middle of each. Dawn still counts as night, dusk does not yet.
    const struct
    {
        double At;
        EggPhase Phase;
        bool Night;
        float Daylight;
        double UntilNight, UntilDay;
    } Cases[] = {
        {0, EggPhase::Day, false, 1, 300, 450},          {284.5, EggPhase::Day, false, 1, 15.5, 165.5},
        {285, EggPhase::Dusk, false, 1, 15, 165},        {292.5, EggPhase::Dusk, false, 0.5f, 7.5, 157.5},
        {300, EggPhase::Night, true, 0, 0, 150},         {435, EggPhase::Dawn, true, 0, 0, 15},
        {442.5, EggPhase::Dawn, true, 0.5f, 0, 7.5},     {450, EggPhase::Day, false, 1, 300, 450},
        {NotANumber, EggPhase::Day, false, 1, 300, 450}, {-5, EggPhase::Day, false, 1, 300, 450},
    };
    // The same moments are tried again twenty days later, where the answers must be the same.
    for (const auto& [at, phase, night, daylight, untilNight, untilDay] : Cases)
        for (double day : {0.0, 450.0 * 20})
        {
            // NaN and negative times count as second 0. With twenty days added, -5 would be an
            // ordinary moment of another day, so these rows run just once. The negated comparison
            // catches NaN as well.
            if (!(at >= 0) && day > 0)
                continue;
            const double t = at + day;
            EXPECT_EQ(EggClock::Phase(t), phase) << t;
            EXPECT_EQ(EggClock::IsNight(t), night) << t;
            EXPECT_FLOAT_EQ(EggClock::Daylight(t), daylight) << t;
            EXPECT_DOUBLE_EQ(EggClock::UntilNight(t), untilNight) << t;
            EXPECT_DOUBLE_EQ(EggClock::UntilDay(t), untilDay) << t;
        }
    // At exactly half daylight the lanterns are still dark.
    EXPECT_FALSE(EggClock::LanternsLit(292.5));
    EXPECT_TRUE(EggClock::LanternsLit(293));
    EXPECT_EQ(EggClock::Cycle(900), 2);
    EXPECT_EQ(EggClock::Cycle(-1), 0);
}

TEST(PhantomExpress, KeepsItsTimetable)
{
    // A round lasts 240 seconds: boarding at 60, departure at 80, arrival at 120, the way back
    // from 140 and home at 180. Boundaries counts the stage changes so far, five a round. At the
    // moment of departure the wait is already that for the next train, 240 seconds.
    const struct
    {
        double At;
        TrainStage Stage;
        int Boundaries;
        double UntilDeparture, BackHomeAt;
    } Cases[] = {
        {59.9, TrainStage::Idle, 0, 20.1, 180},  {60, TrainStage::Boarding, 1, 20, 180},
        {80, TrainStage::Out, 2, 240, 180},      {120, TrainStage::AtHollow, 3, 200, 180},
        {140, TrainStage::Back, 4, 180, 180},    {179.9, TrainStage::Back, 4, 140.1, 180},
        {180, TrainStage::Idle, 5, 140, 420},    {299.9, TrainStage::Idle, 5, 20.1, 420},
        {300, TrainStage::Boarding, 6, 20, 420},
    };
    for (const auto& [at, stage, boundaries, untilDeparture, backHomeAt] : Cases)
    {
        EXPECT_EQ(TrainSchedule::StageAt(at), stage) << at;
        EXPECT_EQ(TrainSchedule::Boundaries(at), boundaries) << at;
        EXPECT_NEAR(TrainSchedule::UntilDeparture(at), untilDeparture, 1e-9) << at;
        EXPECT_EQ(TrainSchedule::BackHomeAt(at), backHomeAt) << at;
    }
    EXPECT_EQ(TrainSchedule::Boundaries(NotANumber), 0);
    // BoundaryAt and Boundaries undo each other: at boundary i exactly i + 1 have passed, and just
    // before it i. Forty boundaries cover eight rounds.
    for (int i = 0; i < 40; ++i)
    {
        EXPECT_EQ(TrainSchedule::Boundaries(TrainSchedule::BoundaryAt(i)), i + 1);
        EXPECT_EQ(TrainSchedule::Boundaries(TrainSchedule::BoundaryAt(i) - 0.01), i);
    }
    EXPECT_EQ(TrainSchedule::BoardingLeft(65), 15);
    // Boarding is also possible at the far end, where the train stands until 140.
    EXPECT_EQ(TrainSchedule::BoardingLeft(125), 15);
}

TEST(PhantomExpress, RidesWithoutAJolt)
{
    EXPECT_NEAR(ExpressTrack::Length, 341.60681f, 1e-3f);
    // The ride takes 40 seconds, so after 20 the train is halfway along the track.
    EXPECT_FLOAT_EQ(TrainSchedule::RideMetres(20), ExpressTrack::Length / 2);
    Vec3 before = TrainSchedule::PositionAt(0);
    // Ten steps a second over two and a half rounds. At most 1 m a step means no jump where one
    // stage passes into the next, even when the train turns back.
    for (double t = 0; t < 600; t += 0.1)
    {
        const Vec3 now = TrainSchedule::PositionAt(t);
        ASSERT_LE(DistanceXZ(before, now), 1.0f) << t;
        for (int seat : {0, 7})
            ASSERT_LE(DistanceXZ(TrainSchedule::SeatAt(seat, t), now), 2.2f);
        before = now;
    }
    EXPECT_EQ(TrainSchedule::PositionAt(130), Vec3(2578, 0, 45));
    EXPECT_FLOAT_EQ(TrainSchedule::YawAt(70), 90);
    // At the far end the train may face either way along its track, so only the size of the angle
    // counts.
    EXPECT_FLOAT_EQ(std::abs(TrainSchedule::YawAt(130)), 90);
    EXPECT_EQ(TrainRules::SetDownAt(0, 5), Vec3(2236, 0, 40.5f));
    EXPECT_EQ(TrainRules::SetDownAt(1, 5), Vec3(2593, 0, 46));

    PhantomExpress train;
    EXPECT_EQ(train.FreeSeat(), 0);
    // An empty name marks a free seat. A search for the empty name must therefore not find that
    // seat as if somebody sat there.
    train.Riders = {"a", "", "c"};
    EXPECT_EQ(train.FreeSeat(), 1);
    EXPECT_EQ(train.SeatOf("c"), 2);
    EXPECT_EQ(train.SeatOf(""), -1) << "nobody sits nowhere";
    EXPECT_EQ(train.RiderCount(), 2);
}

TEST(ExpressWarning, TellsWhatARiderWouldMiss)
{
    // From second 200 the rider is back at 420. The raid at 225 and the bloom at 360 both begin
    // before that, and the earlier one sets FirstAt. A rider at 70 is back at 180, before either.
    const auto both = ExpressWarning::Misses(200, 0);
    EXPECT_EQ(both.Missed, ExpressMiss::Raid | ExpressMiss::Bloom);
    EXPECT_EQ(both.FirstAt, 225);
    EXPECT_EQ(both.BackAt, 420);
    const auto none = ExpressWarning::Misses(70, 0);
    EXPECT_EQ(none.Missed, ExpressMiss::None);
    EXPECT_EQ(none.FirstAt, Never);
    // The raid has been on since 225, so the first thing missed begins now, not in the past.
    EXPECT_EQ(ExpressWarning::Misses(230, -170).FirstAt, 230) << "one that is on already";
    // Against the timetables themselves, second by second
    for (double t = 0; t < 3000; t += 7)
    {
        // Walks in half seconds from boarding to the return and asks the timetables directly. The
        // warning must name exactly the events that such a walk meets.
        const auto told = ExpressWarning::Misses(t, 0);
        bool raid = false, bloom = false;
        for (double s = t; s < told.BackAt; s += 0.5)
        {
            raid = raid || RaidSchedule::OnAt(s) >= 0;
            bloom = bloom || GreatBloom::IsOn(s);
        }
        ASSERT_EQ(told.Missed & ExpressMiss::Raid, raid) << t;
        ASSERT_EQ(told.Missed & ExpressMiss::Bloom, bloom) << t;
    }
}

namespace
{

// Expects each thing to lie in the biome it names, clear of roads, lava, the arena and obstacles,
// and at least apart metres from the others. The place may be a pointer to a member or a function,
// since std::invoke takes both.
template <typename Things, typename Place>
void ExpectFreeGround(const Things& things, Place place, float apart)
{
    const ValleyLayout& v = ValleyLayout::Current();
    for (const auto& thing : things)
    {
        const Vec3 p = std::invoke(place, thing);
        EXPECT_EQ(ValleyLayout::BiomeAt(p), thing.Biome);
        EXPECT_FALSE(ValleyLayout::OnRoad(p) || v.InLava(p, 1) || v.InArena(p, 2) || v.Grid.AnyNear(p, 1));
        // A thing is told from the others by its address, so both loops must go by reference;
        // copies would be compared with themselves and fail.
        for (const auto& other : things)
            EXPECT_TRUE(&other == &thing || DistanceXZ(p, std::invoke(place, other)) >= apart);
    }
}

}

TEST(Events, PutThingsOnFreeGroundAndKeepTheirStreamInStep)
{
    const ValleyLayout& v = ValleyLayout::Current();
    const DimensionLayout& d = DimensionLayout::Current();
    // Skips the stated number of draws on a fresh generator and compares the next value. That also
    // takes one value from the generator under test, so this must be its last use.
    const auto inStep = [](uint64_t seed, int draws, SimRandom& used) {
        SimRandom counted(seed);
        for (int i = 0; i < draws; ++i)
            counted.NextULong();
        EXPECT_EQ(counted.NextULong(), used.NextULong());
    };
    // An open biome of 50 lies far beyond the last one, so the placing must limit it by itself.
    for (uint64_t seed = 1; seed <= 25; ++seed)
        for (int open : {0, 3, 9, 50})
        {
            // One generator for each kind, all from the same seed, so a wrong count in one cannot
            // hide or cause an error in another.
            SimRandom bloom(seed), butterflies(seed), stars(seed), pumpkins(seed), heads(seed);
            const std::vector<Crystal> crystals = GreatBloom::Place(v, bloom, open);
            ExpectFreeGround(crystals, &Crystal::Position, 4);
            EXPECT_GE(crystals.size(), 15u);
            for (int i = 0; i < int(crystals.size()); ++i)
                EXPECT_TRUE(crystals[i].Index == i && crystals[i].Biome <= open);
            // 600 draws, however many biomes are open and however many crystals found room. A
            // place that is refused must use up its draws all the same.
            inStep(seed, 24 * 25, bloom);

            ExpectFreeGround(ButterflyBloom::Place(v, butterflies, open), &Butterfly::Spot, 5);
            inStep(seed, 30 * 27, butterflies);

            const std::vector<ShootingStar> night = ShootingStars::Plan(v, stars, open, 300);
            ExpectFreeGround(night, &ShootingStar::Position, 8);
            // The stars must come in the order in which they land, between 8 and 138 seconds after
            // the night begins at 300.
            EXPECT_TRUE(std::ranges::is_sorted(night, {}, &ShootingStar::LandsAt));
            for (const ShootingStar& star : night)
                EXPECT_TRUE(star.LandsAt >= 308 && star.LandsAt <= 438);
            inStep(seed, 4 * 26, stars);

            // Pumpkins lie in the dimensions and not in the valley, so the helper above does not
            // fit: their biome comes from Spaces and their obstacles from the other layout.
            for (const Pumpkin& pumpkin : PumpkinCollection::Place(d, pumpkins, open + 10))
                EXPECT_TRUE(Spaces::BiomeAt(pumpkin.Position) == pumpkin.Biome && pumpkin.Biome <= open + 10 &&
                            !d.InBlocker(pumpkin.Position, 1));
            inStep(seed, 30 * 25, pumpkins);

            const Vec3 player{2180, 0, 150};
            // There may be no place far enough from the player. WanderFrom is then called from the
            // player's place instead, so that the 25 + 8 draws are the same in both cases.
            if (const auto spawn = HeadRules::SpawnAt(d, heads, 10, std::span(&player, 1)))
            {
                EXPECT_GE(DistanceXZ(spawn->At, player), 15);
                const Vec3 goal = HeadRules::WanderFrom(d, heads, spawn->At, spawn->At, spawn->Biome);
                // A walk is at most 14 m long; the hundredth allows for rounding in the float
                // arithmetic.
                EXPECT_LE(DistanceXZ(goal, spawn->At), 14.01f);
                EXPECT_TRUE(d.ClearWay(spawn->At, goal, 0.5f));
            }
            else
                HeadRules::WanderFrom(d, heads, player, player, 10);
            inStep(seed, 25 + 8, heads);
        }
}

TEST(Events, FartherBiomesGetMore)
{
    for (int open : {0, 2, 9})
    {
        double bloom = 0, butterflies = 0;
        for (int biome = 0; biome <= open; ++biome)
        {
            bloom += GreatBloom::Chance(biome, open);
            butterflies += ButterflyBloom::Chance(biome, open);
            // The middle of a biome's share
            double u = GreatBloom::Chance(biome, open) / 2;
            // Adds the shares of all nearer biomes to half of this one, which lands in the middle
            // of its own range. Rounding at the borders cannot then change the answer.
            for (int before = 0; before < biome; ++before)
                u += GreatBloom::Chance(before, open);
            EXPECT_EQ(GreatBloom::BiomeFor(u, open), biome);
        }
        // The shares of the open biomes must fill the whole range, otherwise some random number
        // would belong to no biome.
        EXPECT_NEAR(bloom, 1, 1e-12);
        EXPECT_NEAR(butterflies, 1, 1e-12);
    }
    EXPECT_EQ(GreatBloom::BiomeFor(0.999999, 2), 2);
    // Biome 9 takes the top 0.4 of the range when all are open: 0.6 is its first number, and 0.59
    // falls to biome 8.
    EXPECT_EQ(ButterflyBloom::BiomeFor(0.6, 9), 9);
    EXPECT_EQ(ButterflyBloom::BiomeFor(0.59, 9), 8);
    EXPECT_EQ(PumpkinCollection::BiomeFor(0.99, 12), 12);
    // Pumpkins begin at biome 10, so a lower limit still gives 10.
    EXPECT_EQ(PumpkinCollection::BiomeFor(0.99, 3), 10);
}

TEST(DroneRaid, EverybodyMeetsDronesInReach)
{
    // The first six drones open at the lowest biome in the list, 2, where -1 does not count. The
    // rest go round the list as 4, 2, 2, with the -1 replaced by that lowest biome.
    EXPECT_EQ(DroneRules::Opens(std::vector{4, 2, -1}, {}), (std::vector{2, 2, 2, 2, 2, 2, 4, 2, 2, 4, 2, 2}));
    // With the first list empty, the second one decides, again by its lowest value. With both
    // empty, six drones open at 0.
    EXPECT_EQ(DroneRules::Opens({}, std::vector{5, 3}), std::vector(6, 3));
    EXPECT_EQ(DroneRules::Opens(std::vector(8, 1), {}).size(), 16u);
    EXPECT_EQ(DroneRules::Opens({}, {}), std::vector(6, 0));

    SimRandom rng(3), counted(3);
    DroneRaid raid;
    // 99 drones are asked for and 16 are made, so the limit holds inside Place too.
    raid.Drones = DroneRules::Place(rng, 9, 99, 240);
    ASSERT_EQ(raid.Drones.size(), 16u);
    for (int i = 0; i < 16 * 30; ++i)
        counted.NextULong();
    EXPECT_EQ(rng.NextULong(), counted.NextULong());
    for (const Drone& drone : raid.Drones)
    {
        EXPECT_TRUE(drone.Height >= 3 && drone.Height <= 5 && drone.Samples >= 4 && drone.Samples <= 8);
        // The first zap comes 3 to 7 seconds after the start at 240, which gives people time to
        // see the drone.
        EXPECT_TRUE(drone.NextZapAt >= 243 && drone.NextZapAt < 247);
        EXPECT_NEAR(DistanceXZ(drone.Position, drone.Spot), 4, 1e-3);
        EXPECT_TRUE(DroneRules::InZap(drone, drone.Ground()));
    }
    // A sliver of health must not round to 0, because 0 in the byte means that the drone is down.
    // That is also the answer for an index past the end.
    raid.Drones[2].Hp = 0.01;
    EXPECT_EQ(raid.HpByte(2), 1) << "still flies";
    raid.Drones[2].State = DroneState::Down;
    EXPECT_EQ(raid.HpByte(2), 0);
    EXPECT_EQ(raid.HpByte(16), 0);
    EXPECT_EQ(raid.Left(), 15);
}

TEST(RiftFight, PaysAndGrowsByTheRules)
{
    // Tokens fit 8 + 40 × share with a limit of 30, so 0.0625 gives 10.5, rounded to 11. Samples
    // fit 20 + 120 × share with a limit of 100. A share of 7 counts as the whole, and NaN as none.
    const struct
    {
        double Share;
        int Tokens, Samples;
    } Shares[] = {{0, 8, 20}, {0.0625, 11, 28}, {0.5, 28, 80}, {1, 30, 100}, {7, 30, 100}, {NotANumber, 8, 20}};
    for (const auto& [share, tokens, samples] : Shares)
    {
        EXPECT_EQ(RiftRules::Tokens(share), tokens) << share;
        EXPECT_EQ(MechRules::Samples(share), samples) << share;
    }
    // The level is the whole part of the square root of the points: 3 points give 1 and 100 give
    // 10. Each level adds 0.5 damage, and the bonus ends at 15, so level 20 hits no harder than
    // level 10.
    const struct
    {
        int Points, Level;
        double Damage;
    } Mastery[] = {{0, 0, 10}, {3, 1, 10.5}, {4, 2, 11}, {100, 10, 15}, {400, 20, 15}};
    for (const auto& [points, level, damage] : Mastery)
    {
        EXPECT_EQ(RiftRules::MasteryLevel(points), level);
        EXPECT_DOUBLE_EQ(RiftRules::SlingDamage(0, points), damage);
    }
    // Counts the milestones above the old value and up to the new one: from 9 to 25 these are 10
    // and 25. From 10 the first is already behind, so it cannot be paid twice.
    EXPECT_EQ(RiftRules::MilestonesPassed(9, 25), 2);
    EXPECT_EQ(RiftRules::MilestonesPassed(10, 24), 0);
    EXPECT_EQ(MechRules::MilestoneIndex(50), 2);
    EXPECT_EQ(MechRules::MilestoneIndex(51), -1);

    RiftFight fight;
    fight.Stage = RiftStage::Fight;
    fight.Phase = 2;
    fight.Boss = BossRules::Of(1);
    fight.Fighters = 1;
    // Health and maximum begin equal for every part, so the byte and rescaling checks below start
    // from full health.
    for (int part = 0; part < RiftFight::PartCount; ++part)
        fight.Hp[part] = fight.MaxHp[part] = BossRules::BaseHp(fight.Boss, part);
    EXPECT_EQ(fight.PartsLeft(), 2) << "the mech has two arms";
    EXPECT_TRUE(fight.PartOpen(4));
    // Parts can be hit only in their own phase, and this boss has fewer of them in phase 2, so
    // parts 6 and 8 stay closed.
    EXPECT_FALSE(fight.PartOpen(6));
    EXPECT_FALSE(fight.PartOpen(8));
    fight.Hp[4] = fight.MaxHp[4] / 2;
    // Half of 255 is 127.5, rounded up to 128. The next case, 0.002 of full health, comes to 0.51
    // and must still show as 1.
    EXPECT_EQ(fight.HpByte(4), 128);
    fight.Hp[5] = 0.002 * fight.MaxHp[5];
    EXPECT_EQ(fight.HpByte(5), 1);
    // Four fighters raise the maximum by the factor 2.2. When two of them leave, it stays there.
    fight.Rescale(4);
    EXPECT_DOUBLE_EQ(fight.MaxHp[8], 1500 * 2.2);
    fight.Rescale(2);
    EXPECT_DOUBLE_EQ(fight.MaxHp[8], 1500 * 2.2) << "never weaker";

    const auto anyone = [](const std::string&) { return true; };
    // The last number is the time of the hit. "b" and "a" did equal damage, and "a" wins although
    // it came later, so the name settles a tie.
    fight.Record("b", 10, 100);
    fight.Record("a", 10, 100);
    fight.Record("c", 5, 105);
    fight.Join("late");
    EXPECT_EQ(fight.TopRecent(110, anyone), "a");
    EXPECT_EQ(fight.TopRecent(110, [](const std::string& id) { return id != "a"; }), "b");
    // Hits count for 10 seconds including the last moment. Just after 110 those from second 100
    // are gone and "c" leads with its hit at 105. The total damage still keeps them all.
    EXPECT_EQ(fight.TopRecent(110.01, anyone), "c");
    EXPECT_EQ(fight.TopRecent(200, anyone), "");
    EXPECT_EQ(fight.TotalDamage(), 25);
    // Joining is enough to have taken part, even without a hit. Reset forgets the people but keeps
    // the number of the fight.
    EXPECT_TRUE(fight.TookPart("late"));
    fight.Number = 3;
    fight.Reset();
    EXPECT_FALSE(fight.TookPart("late"));
    EXPECT_EQ(fight.Number, 3);
}

TEST(RiftRules, HitsNeverThrowAPlayerIntoAFarm)
{
    // Height is ignored: the player stands 2 m above the strike, yet the push is 5 m along the
    // ground.
    EXPECT_EQ(RiftRules::KnockAway({0, 2, 100}, {0, 0, 98}, {}, 5), Vec3(0, 0, 5));
    // With no direction from the strike itself, the player is pushed away from the third place
    // instead.
    EXPECT_EQ(RiftRules::KnockAway({0, 0, 100}, {0, 0, 100}, {3, 0, 100}, 4), Vec3(-4, 0, 0)) << "right under the strike";
    const Vec3 beside{-18, 0, -80};    // 2 m before the fence of a farm
    const Vec3 knock = RiftRules::KnockAway(beside, beside + Vec3(3, 0, 0), {}, 5);
    // The full push of 5 m would cross the fence 2 m away, so it is cut to 1.25 m. From inside a
    // farm, below, there is no push at all.
    EXPECT_EQ(knock, Vec3(-1.25f, 0, 0));
    const Vec3 inside = ValleyLayout::Plot(1).Spawn;
    EXPECT_EQ(RiftRules::KnockAway(inside, inside + Vec3(1, 0, 0), {}, 5), Zero);
}

TEST(MechRules, ABeamHitsEachPointAsItPasses)
{
    // The beam starts at angle 0 at second 10 and has turned by 90 degrees at second 11, with a
    // reach of 19 m.
    Telegraph beam{TelegraphKind::Beam, {0, 0, 200}, 19, 10, "", 0, 90, 11, 1};
    const auto at = [&](float degrees, float metres) { return beam.Middle + RiftRules::Forward(degrees) * metres; };
    for (float turn : {90.0f, -90.0f})
    {
        // Both directions of turn run through the same checks, with the angles mirrored by the
        // sign.
        beam.Turn = turn;
        const float way = turn > 0 ? 1.0f : -1.0f;
        const Vec3 middle = at(45 * way, 10);
        EXPECT_FALSE(MechRules::BeamPasses(beam, middle, 10, 10.4));
        // The beam moves from 36 to 45 degrees between 10.4 and 10.5 and so meets the point at 45.
        // Each stretch of time must hit a point only while the beam crosses it, otherwise one pass
        // would hit several times.
        EXPECT_TRUE(MechRules::BeamPasses(beam, middle, 10.4, 10.5));
        EXPECT_FALSE(MechRules::BeamPasses(beam, middle, 10.6, 10.7));
        EXPECT_FALSE(MechRules::BeamPasses(beam, at(-45 * way, 10), 9, 12)) << "the other way";
        EXPECT_FALSE(MechRules::BeamPasses(beam, at(45 * way, 19.5f), 9, 12)) << "out of reach";
        EXPECT_TRUE(MechRules::BeamPasses(beam, at(170, 0.3f), 10, 10.1)) << "under the mech";
        // At 10.3 the beam stands at 27 degrees with the point still ahead; at 10.7 it is past it
        // and is no threat any more.
        EXPECT_TRUE(MechRules::BeamThreatens(beam, middle, 10.3, 0));
        EXPECT_FALSE(MechRules::BeamThreatens(beam, middle, 10.7, 0));
        EXPECT_FLOAT_EQ(MechRules::BeamYawAt(beam, 10.5), 45 * way);
    }
}

TEST(Sling, HitsWhatIsLeastOffTheAim)
{
    const auto at = [](float degrees, float metres) { return RiftRules::Forward(degrees) * metres; };
    // The sling reaches 26 m, that distance included, and 20 degrees to either side. Something 0.4
    // m away is hit at any angle, since a direction means little so close.
    EXPECT_TRUE(Sling::Passes({}, 0, at(0, 26), nullptr));
    EXPECT_FALSE(Sling::Passes({}, 0, at(0, 26.01f), nullptr));
    EXPECT_TRUE(Sling::Passes({}, 0, at(19.99f, 10), nullptr));
    EXPECT_FALSE(Sling::Passes({}, 0, at(20.01f, 10), nullptr));
    EXPECT_TRUE(Sling::Passes({}, 0, at(180, 0.4f), nullptr));

    // The first two are off the aim by almost the same angle, 3 and 3.00005 degrees. So small a
    // difference must count as equal, and then the distance decides for the second.
    const SlingTarget targets[] = {
        {SlingTargets::Drone(1), at(3, 20)}, {SlingTargets::Head(2), at(3.00005f, 10)}, {8, at(12, 5)}, {7, at(50, 5)}};
    // Pick returns a position in the list, not the id of the target; the marked target is given by
    // its id.
    EXPECT_EQ(Sling::Pick({}, 0, targets, -1, nullptr), 1) << "the nearer of two in line";
    EXPECT_EQ(Sling::Pick({}, 0, targets, 8, nullptr), 2) << "the player marked it";
    EXPECT_EQ(Sling::Pick({}, 0, targets, 7, nullptr), 1) << "the mark is out of aim";
    EXPECT_EQ(Sling::Pick({}, 180, targets, 8, nullptr), -1);

    // Sees only what lies less than 9 m ahead, which hides the two best targets and leaves the one
    // 5 m away at 12 degrees.
    struct Blind : ISightCheck
    {
        bool Clear(const Vec3&, const Vec3& to) const override { return to.z < 9; }
    } blind;
    EXPECT_EQ(Sling::Pick({}, 0, targets, -1, &blind), 2);

    // Id 116 no longer names a drone, while 315 still names head 15, so the ranges of ids do not
    // run into each other.
    EXPECT_EQ(SlingTargets::DroneOf(116), -1);
    EXPECT_EQ(SlingTargets::HeadOf(315), 15);
    EXPECT_FALSE(SlingTargets::IsCrate(203));
}

TEST(NitroRace, CoursesCanBeWonAndFinishersAreOrdered)
{
    // Each name builds another valley, so the course must suit the layouts that different rooms
    // get and not just the current one.
    for (const char* id : {"quillnap.darudove", "one", "two", "three"})
    {
        const ValleyLayout v = ValleyLayout::Build(id);
        EXPECT_NEAR(RaceRules::CourseLength(v), 1000, 101) << id;
        int last = -1;
        for (int pad = 0; pad < RaceRules::PadCount; ++pad)
        {
            const int leg = RaceRules::LegOf(v, pad);
            // Each pad must lie on a later leg than the one before, so no leg has two.
            EXPECT_GT(leg, last) << "one pad a leg, in their order";
            last = leg;
        }
        EXPECT_FALSE(RaceRules::CanFinish(v, 0, 1.1f)) << id;
        EXPECT_TRUE(RaceRules::CanFinish(v, 40'000, 1.1f)) << id;
    }
    EXPECT_EQ(RaceRules::BestSeconds(ValleyLayout::Current(), 0), Never);

    // The result is the part of the step that was done when the ring was reached. Starting inside
    // gives 0, and from 8 m to the middle of a ring of 4 m gives 0.5. A miss gives 1, but a step
    // straight away from the ring gives 0, so 0 alone does not prove that the racer is in the
    // ring.
    EXPECT_EQ(RaceRules::CrossingFraction({0, 0, 3}, {0, 0, 9}, {}, 4), 0);
    EXPECT_EQ(RaceRules::CrossingFraction({0, 0, 8}, {0, 0, 8}, {}, 4), 1);
    EXPECT_FLOAT_EQ(RaceRules::CrossingFraction({0, 0, 8}, {0, 0, 0}, {}, 4), 0.5f);
    EXPECT_EQ(RaceRules::CrossingFraction({0, 0, 8}, {0, 0, 16}, {}, 4), 0) << "away from the ring, as its line crosses behind";
    EXPECT_EQ(RaceRules::CrossingFraction({5, 0, 8}, {5, 0, -8}, {}, 4), 1);

    // Place 0 stands for no finish and earns nothing. Without a podium even the first place gets
    // only the 5 samples.
    const struct
    {
        int Place;
        bool Podium;
        int Samples, Tokens;
    } Places[] = {{0, true, 0, 0}, {1, true, 30, 10}, {3, true, 10, 4}, {4, true, 5, 0}, {1, false, 5, 0}};
    for (const auto& [place, podium, samples, tokens] : Places)
    {
        EXPECT_EQ(RaceRules::SamplesFor(place, podium), samples) << place;
        EXPECT_EQ(RaceRules::TokensFor(place, podium), tokens) << place;
    }

    NitroRace race;
    race.Stage = RaceStage::Joining;
    race.Racers = {{"a", true}, {"b", false}};
    EXPECT_TRUE(race.InIt("a"));
    race.Of("a")->Out = true;
    EXPECT_FALSE(race.InIt("a"));
    // "a" is out, and "b" has the flag that marks a person unset, so nobody is left who counts.
    EXPECT_EQ(race.PeopleRunning(), 0);
    EXPECT_EQ(race.Of("nobody"), nullptr);
}

TEST(BloodMoon, ComesOnceInFourDays)
{
    int third = 0;
    for (uint64_t seed = 1; seed <= 500; ++seed)
        for (int block = 0; block < 6; ++block)
        {
            // Days go in blocks of four. Each block has exactly one blood moon, on its third or
            // fourth day, so two moons can follow each other after three, four or five days.
            int moons = 0;
            for (int day = 0; day < 4; ++day)
                moons += BloodMoon::ForCycle(seed, block * 4 + day);
            ASSERT_EQ(moons, 1);
            ASSERT_FALSE(BloodMoon::ForCycle(seed, block * 4) || BloodMoon::ForCycle(seed, block * 4 + 1));
            third += BloodMoon::ForCycle(seed, block * 4 + 2);
        }
    // 3000 blocks should split evenly between the two days. The deviation is about 27, so 150
    // leaves ample room for chance.
    EXPECT_NEAR(third, 1500, 150);

    const int cycle = BloodMoon::NextCycle(9, 0);
    EXPECT_FALSE(BloodMoon::On(9, BloodMoon::RisesAt(cycle) - 1));
    EXPECT_TRUE(BloodMoon::On(9, BloodMoon::RisesAt(cycle)));
    EXPECT_TRUE(BloodMoon::On(9, BloodMoon::SetsAt(cycle) - 1));
    EXPECT_FALSE(BloodMoon::On(9, BloodMoon::SetsAt(cycle)));
    // While a moon is up, the next cycle is still the present one.
    EXPECT_EQ(BloodMoon::NextCycle(9, BloodMoon::RisesAt(cycle) + 1), cycle);
}

TEST(PumpkinHeads, ComeByTheNumberOfPeople)
{
    // With nobody about, there are no heads, whatever the first number says. Otherwise their
    // number grows with the people up to 12, or up to 16 under a blood moon.
    const struct
    {
        int People;
        bool Anyone, BloodMoon;
        int Heads;
    } Cases[] = {{0, true, false, 4},  {5, false, true, 0}, {4, true, false, 12},
                 {9, true, false, 12}, {4, true, true, 16}, {3, true, true, 15}};
    for (const auto& [people, anyone, moon, heads] : Cases)
        EXPECT_EQ(HeadRules::CountFor(people, anyone, moon), heads) << people;
    EXPECT_EQ(HeadRules::Candy(12, true), 20);
    EXPECT_EQ(HeadRules::Candy(3, false), 5);
    EXPECT_EQ(CandyRules::PerEgg(12), 30);
    EXPECT_EQ(CandyRules::PerEgg(9), 0);

    PumpkinHead head;
    head.State = HeadState::Lunge;
    head.LungeFrom = {2180, 0, 150};
    // A lunge covers at most 7 m, so from 150 towards 170 it ends at 157.
    head.LungeTo = HeadRules::LungeEnd(head.LungeFrom, {2180, 0, 170}, 10);
    head.Until = 50;
    EXPECT_FLOAT_EQ(head.LungeTo.z, 157);
    // Until is the end of the lunge, which lasts 0.35 seconds. Half of that before the end, the
    // head is halfway, at 153.5; afterwards it stays at the end.
    EXPECT_FLOAT_EQ(head.PositionAt(50 - 0.35 / 2).z, 153.5f);
    EXPECT_EQ(head.PositionAt(60), head.LungeTo);
    // The full 7 m would end at 87, outside the biome, so the lunge stops at 92.
    EXPECT_EQ(HeadRules::LungeEnd({2180, 0, 94}, {2180, 0, 80}, 10).z, 92) << "stays in its biome";
}

TEST(MushroomRing, PlaysAFairMelody)
{
    SimRandom rng(5);
    std::set<int> heard;
    for (int i = 0; i < 300; ++i)
    {
        const MushroomRing::Melody melody = MushroomRing::Sequence(rng);
        for (int note = 0; note < MushroomRing::SequenceLength; ++note)
        {
            heard.insert(melody[note]);
            // Two equal notes in a row would look like one long light, so neighbours must differ.
            ASSERT_TRUE(melody[note] >= 0 && melody[note] < 5 && (note == 0 || melody[note] != melody[note - 1]));
        }
    }
    EXPECT_EQ(heard.size(), 5u);

    const MushroomRing::Melody melody{3, 1, 4, 1, 0, 2, 3};
    // Round 1 plays the first three notes, 3, 1 and 4, from second 10. Each takes 0.8 seconds and
    // is lit for the first 0.6, so a dark gap follows it. The players' turn begins after the last
    // gap, at 10 + 3 × 0.8 = 12.4.
    const struct
    {
        double Now;
        int Lit;
    } Cases[] = {{9.9, -1}, {10, 3}, {10.59, 3}, {10.61, -1}, {10.81, 1}, {12.3, -1}, {12.45, -1}, {50, -1}};
    for (const auto& [now, lit] : Cases)
        EXPECT_EQ(MushroomRing::LitAt(melody, 1, 10, now), lit) << now;
    EXPECT_EQ(MushroomRing::LitAt({}, 1, 10, 10), -1);
    EXPECT_DOUBLE_EQ(MushroomRing::InputAt(1, 10), 12.4);
    // The length of a round is held between 3 and 7 notes, and 7 is all that a melody has.
    EXPECT_EQ(MushroomRing::LengthOf(0), 3);
    EXPECT_EQ(MushroomRing::LengthOf(9), 7);

    const Vec3 middle{100, 0, 1600};
    for (int i = 0; i < 5; ++i)
        EXPECT_EQ(MushroomRing::Beside(middle, MushroomRing::MushroomAt(middle, i) + Vec3(0.5f, 0, 0), 1.2f), i);
    EXPECT_EQ(MushroomRing::Beside(middle, middle, 1.2f), -1);
    // The mushrooms stand in a ring, so an index of -1 goes round to the last one.
    EXPECT_EQ(MushroomRing::MushroomAt(middle, -1), MushroomRing::MushroomAt(middle, 4));

    MushroomGame game;
    game.Round = 1;
    game.Sequence = melody;
    game.Step = 2;
    EXPECT_EQ(game.Wanted(), 4);
    // After the three notes of round 1 no note is wanted, although the melody goes on.
    game.Step = 3;
    EXPECT_EQ(game.Wanted(), -1);

    FarmState farm;
    // Eight owed eggs fill the farm's list. Then -1 as the first argument means no room, while 0
    // still finds room.
    farm.Owed.assign(8, "ghost.echo");
    EXPECT_FALSE(MushroomRing::HasRoom(-1, farm));
    EXPECT_TRUE(MushroomRing::HasRoom(0, farm));
}

TEST(Quests, CountWhatAFarmHolds)
{
    FarmState farm;
    EXPECT_FALSE(WispTrail::Shows(farm));
    farm.Speed = WispTrail::SpeedNeeded;
    EXPECT_TRUE(WispTrail::Shows(farm));
    farm.Forest = true;
    EXPECT_FALSE(WispTrail::Shows(farm));
    // A step past the end stays at the last spot.
    EXPECT_EQ(WispTrail::SpotOf(ValleyLayout::Current(), 9), ValleyLayout::Current().WispSpots[6]);

    // Lost parts are a bit mask and drone parts a number: 3 has two bits set, so 2 + 2 = 4 parts
    // are held. One more drone part makes the five that open the vault.
    farm.LostParts = 3;
    farm.Items.DroneParts = 2;
    EXPECT_EQ(VaultRules::PartsHeld(farm), 4);
    EXPECT_FALSE(VaultRules::CanOpen(farm));
    farm.Items.DroneParts = 3;
    EXPECT_TRUE(VaultRules::CanOpen(farm));
    // Who has the blaster cannot open the vault again and needs no more parts.
    farm.Blaster = true;
    EXPECT_FALSE(VaultRules::CanOpen(farm));
    EXPECT_FALSE(VaultRules::WantsDronePart(farm));
    EXPECT_DOUBLE_EQ(VaultRules::SlingDamage(farm), 15);

    // Bits 0 to 2 stand for the crates, and bit 3 shows that the debt is settled. So 7 is owed
    // something and 15 is not, and bit 3 must not count as a fourth crate.
    const struct
    {
        int Mask;
        bool Owed;
        int Opened;
    } Crates[] = {{3, false, 2}, {7, true, 3}, {15, false, 3}};
    for (const auto& [mask, owed, opened] : Crates)
    {
        EXPECT_EQ(ChompyRules::Owed(mask), owed);
        EXPECT_EQ(ChompyRules::OpenedCount(mask), opened);
    }
    EXPECT_FALSE(ChompyRules::Opened(15, 3));

    // The five memories use bits 0 to 4, and bit 5 marks the egg as given: 31 is due an egg, 63 no
    // longer. Next finds the lowest one missing, so 0b1011 gives 2.
    EXPECT_TRUE(EchoRules::EggDue(31));
    EXPECT_FALSE(EchoRules::EggDue(63));
    EXPECT_EQ(EchoRules::Next(31), -1);
    EXPECT_EQ(EchoRules::Next(0b1011), 2);
    EXPECT_EQ(EchoRules::Count(63), 5);
    EXPECT_FALSE(EchoRules::Has(63, 5));
    for (int memory = 0; memory < 5; ++memory)
        EXPECT_EQ(EchoRules::SpaceOf(memory), Spaces::Of(DimensionLayout::Current().MemorySpots[memory])) << "where it lies";

    ShootingStar star;
    // The star falls for the last 2.5 seconds before it lands. After 44.9 seconds on the ground it
    // is still left for people, and after 60 it is gone.
    star.LandsAt = 100;
    EXPECT_EQ(star.StateAt(97.4), StarState::Coming);
    EXPECT_EQ(star.StateAt(97.5), StarState::Falling);
    EXPECT_TRUE(star.Lying(100));
    EXPECT_TRUE(star.LeftForPeople(144.9));
    EXPECT_FALSE(star.Lying(160));
    // A night can still be planned at the very second it begins, but a moment later the next one
    // is meant.
    EXPECT_EQ(ShootingStars::NextNight(300), 0);
    EXPECT_EQ(ShootingStars::NextNight(300.1), 1);
}
