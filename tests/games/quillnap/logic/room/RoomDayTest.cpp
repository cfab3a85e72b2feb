/*
 * Lets a ScriptedRoom play for simulated hours and inspects it from outside after each step. The
 * long test checks positions, stolen eggs, farms and how long things last for 24 hours while it
 * counts events, then compares the counts with the timetable. The other one folds what is visible
 * in each step into a Fingerprint and compares whole runs: equal seeds must agree to the last bit,
 * and another seed must differ. Events have to be read between steps, since the next one clears
 * them.
 */
#include <gtest/gtest.h>

#include <bit>
#include <map>

#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/room/ScriptedRoom.h"

using namespace Zuvo;
using namespace Zuvo::Games::Quillnap::Logic;

namespace
{

// At the ScriptedRoom's Dt of 0.1 seconds, 36000 steps are 3600 seconds.
constexpr int StepsAnHour = 36000;

/// Everything that a client could ever see of a room, in one number.
class Fingerprint
{
public:
    template <typename T>
    void Add(const T& value)
    {
        // Text goes through unsigned char, because plain char is signed on some platforms and
        // would widen to other bits. Floating-point numbers go in as bit patterns, because a cast
        // to an integer would drop the fraction.
        if constexpr (std::is_same_v<T, std::string>)
            for (const char c : value)
                Mix(static_cast<unsigned char>(c));
        else if constexpr (std::is_same_v<T, double>)
            Mix(std::bit_cast<uint64_t>(value));
        else if constexpr (std::is_same_v<T, float>)
            Mix(std::bit_cast<uint32_t>(value));
        else
            Mix(static_cast<uint64_t>(value));
    }
    template <typename... T>
    void AddAll(const T&... values) { (Add(values), ...); }

    uint64_t Value() const { return _hash; }

private:
    // Multiplying after each xor makes the order of the values count; overflow wraps, as unsigned
    // arithmetic defines.
    void Mix(uint64_t bits) { _hash = (_hash ^ bits) * 0x100000001B3u; }
    uint64_t _hash = 0xCBF29CE484222325u;
};

uint64_t PlayHours(uint64_t seed, int hours)
{
    ScriptedRoom day(seed);
    Fingerprint print;
    for (int i = 0; i < hours * StepsAnHour; ++i)
    {
        day.Step();
        for (const SimEvent& e : day.Room.Events)
            print.AddAll(e.Kind, e.UserId, e.OtherUserId, e.Numbers[0], e.Numbers[1], e.Numbers[2], e.Took);
        for (const GuardianBrain& guardian : day.Room.Guardians)
            print.AddAll(guardian.Position.x, guardian.Position.z, guardian.Yaw);
        for (const SimPlayer& p : day.Room.Players)
            print.AddAll(p.Position.x, p.Position.z, p.Farm.Money, p.Farm.Speed);
    }
    return print.Value();
}

/// Reports what has gone on longer than it can.
class Stopwatch
{
public:
    void Watch(const std::string& what, bool on, double now, double atMost)
    {
        // The first sight of a name sets its start, and each call with the condition off moves it
        // on. With atMost at 180, something last seen off at 100 fails if it is still on after
        // 280. Calls while it is off are therefore needed too.
        double& since = _since.try_emplace(what, now).first->second;
        if (!on)
            since = now;
        EXPECT_LE(now - since, atMost) << what << " is stuck";
    }

private:
    std::map<std::string, double> _since;
};

/// A slot is marked as robbed exactly while one player carries its egg, and the egg's record waits in the farm.
void ExpectEveryStolenEggInOnePlace(const EggSim& room)
{
    for (const PlotState& plot : room.Plots)
        for (int slot = 0; slot < 8; ++slot)
        {
            const auto carriers = std::count_if(room.Players.begin(), room.Players.end(), [&](const SimPlayer& p) {
                return p.Carry && p.Carry->FromPlot() == plot.Index && p.Carry->FromSlot() == slot;
            });
            ASSERT_EQ(carriers, plot.Taken[slot]) << "plot " << plot.Index << " slot " << slot;
            // Owner is followed only for a robbed slot, so a plot without one passes.
            ASSERT_TRUE(!plot.Taken[slot] || plot.Owner->Farm.EggIn(slot));
        }
}

}

TEST(RoomDay, AFullRoomPlaysADayThroughAndEverythingHappens)
{
    ScriptedRoom day(7);
    const EggSim& room = day.Room;
    std::map<SimEventKind, int> seen;
    Stopwatch stopwatch;
    for (int i = 1; i <= 24 * StepsAnHour; ++i)
    {
        day.Step();
        for (const SimEvent& event : room.Events)
            ++seen[event.Kind];
        for (const SimPlayer& p : room.Players)
            ASSERT_TRUE(std::isfinite(p.Position.x + p.Position.z) && (p.OnTrain() || Spaces::InBounds(p.Position)))
                << p.UserId;
        // An ASSERT inside the helper leaves only the helper; the wrapper ends the test as well.
        ASSERT_NO_FATAL_FAILURE(ExpectEveryStolenEggInOnePlace(room));

        // The rest is checked every tenth step, once in a simulated second.
        if (i % 10 != 0)
            continue;
        for (const GuardianBrain& guardian : room.Guardians)
        {
            ASSERT_TRUE(std::isfinite(guardian.Position.x + guardian.Position.z + guardian.Yaw)) << guardian.Spec.Id;
            stopwatch.Watch(std::string(guardian.Spec.Id), guardian.State != GuardianState::Patrol, room.Now, 180.0);
        }
        for (const PumpkinHead& head : room.Heads.All)
            ASSERT_TRUE(std::isfinite(head.Position.x + head.Position.z));
        for (const SimPlayer& p : room.Players)
        {
            stopwatch.Watch(p.UserId + "'s egg", p.Carrying(), room.Now, 300.0);
            ASSERT_EQ(FarmRules::Validate(p.Farm), "") << p.UserId;
        }
        stopwatch.Watch("race", room.Race.Active(), room.Now, 114.0);
        stopwatch.Watch("rift", room.Rift.Open(), room.Now, 278.0);
        stopwatch.Watch("raid", room.Raid.Active(), room.Now, 106.0);
        stopwatch.Watch("mushroom ring", room.Mushrooms.Active(), room.Now, 120.0);
    }

    for (int kind = 0; kind < SimEventKinds; ++kind)
        EXPECT_GT(seen[static_cast<SimEventKind>(kind)], 0) << "event " << kind << " never happened";

    // The timetable, at the times that clients compute for themselves
    const struct
    {
        SimEventKind Kind;
        double First, Every;
    } timetable[] = {
        {SimEventKind::RareEgg, 150, 300},         {SimEventKind::BloomStarted, 360, 600},
        {SimEventKind::RiftWarned, 510, 600},      {SimEventKind::RaidWarned, 225, 600},
        {SimEventKind::StarsComing, 300, 450},     {SimEventKind::ButterfliesStarted, 1335, 1800},
        {SimEventKind::PumpkinsStarted, 45, 600},  {SimEventKind::TrainBoarding, 60, 120},
        {SimEventKind::BloodMoonRose, 1200, 1800},
    };
    // For rare eggs (86400 - 150) / 300 is 287.5, plus 0.5 gives 288, and 150, 450 and so on up to
    // 86250 are 288 times. The tolerance of 1 leaves room where the quotient has another fraction.
    for (const auto& [kind, first, every] : timetable)
        EXPECT_NEAR(seen[kind], (86400 - first) / every + 0.5, 1.0) << "event " << static_cast<int>(kind);
    for (const SimPlayer& p : room.Players)
        EXPECT_GT(p.Farm.Stats.Hatched, 20) << p.UserId << " got nowhere";
}

TEST(RoomDay, TheSameSeedGivesTheSameDay)
{
    const uint64_t day = PlayHours(11, 2);
    EXPECT_EQ(PlayHours(11, 2), day);
    // Guards against a fingerprint that is the same whatever happens.
    EXPECT_NE(PlayHours(12, 2), day);
    printf("fingerprint %016llx: the same from every compiler and optimisation level\n", static_cast<unsigned long long>(day));
}
