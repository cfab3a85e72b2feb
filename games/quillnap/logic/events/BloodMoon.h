#pragma once

#include <cstdint>

/// One night in four days the moon is red: more pumpkin heads and twice the candy. All machines know it from the room's seed.
namespace Zuvo::Games::Quillnap::Logic::BloodMoon
{

inline constexpr int Every = 4;
inline constexpr int Candidates[] = {2, 3};    ///< which day of the four
inline constexpr double HeadFactor = 1.5;
inline constexpr int CandyFactor = 2;

/// The day within a block of four.
int PickIn(uint64_t seed, int block);
bool ForCycle(uint64_t seed, int cycle);
// These take elapsed room time.
bool On(uint64_t seed, double elapsed);
/// This day's or the next one that has it.
int NextCycle(uint64_t seed, double elapsed);
double RisesAt(int cycle);
double SetsAt(int cycle);

}
