/*
 * Picks one red night in each block of four cycles from the room's seed and answers when it is.
 * `PickIn` draws the day, `ForCycle` compares a cycle with it, and the functions that take elapsed
 * time first ask `EggClock` for the cycle. Nothing is stored, so calls may come in any order.
 */
#include "games/quillnap/logic/events/BloodMoon.h"

#include <algorithm>
#include <iterator>

#include "games/quillnap/logic/events/EggClock.h"
#include "games/quillnap/logic/events/RoomDice.h"
#include "games/quillnap/logic/events/ShootingStars.h"

namespace Zuvo::Games::Quillnap::Logic::BloodMoon
{

int PickIn(uint64_t seed, int block)
{
    constexpr uint64_t Key = 0x426C6F6F644D6F6E;
    // The draw depends only on seed, key and block, so all four cycles of a block get the same
    // answer. The remainder always lands inside `Candidates`, even if that list grows.
    return Candidates[RoomDice(seed, Key, block) % std::size(Candidates)];
}

// Cycle 6 is day 2 of block 1, so it is red if that block drew 2. The sign test runs first and
// rules out negative cycles.
bool ForCycle(uint64_t seed, int cycle) { return cycle >= 0 && PickIn(seed, cycle / Every) == cycle % Every; }

// A red cycle is red only at night; by day this is false, though `ForCycle` holds for the whole
// cycle.
bool On(uint64_t seed, double elapsed) { return EggClock::IsNight(elapsed) && ForCycle(seed, EggClock::Cycle(elapsed)); }

int NextCycle(uint64_t seed, double elapsed)
{
    // The search starts with the current cycle, so that one is returned if it is red, whatever the
    // hour. From cycle 3, with 2 drawn for block 0 and 3 for block 1, it ends at 7.
    int cycle = EggClock::Cycle(elapsed);
    while (!ForCycle(seed, cycle))    // at most six more: every block has one
        ++cycle;
    return cycle;
}

// Neither this nor `SetsAt` checks that the cycle is a red one; callers pass one that is, such as
// the result of `NextCycle`.
double RisesAt(int cycle) { return ShootingStars::NightStart(cycle); }
// The moon sets when its cycle ends, at the start of the next: cycle 2 gives three times
// `CycleSeconds`. A negative cycle counts as 0.
double SetsAt(int cycle) { return EggClock::CycleSeconds * (std::max(0, cycle) + 1); }

}
