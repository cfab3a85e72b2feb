#pragma once

/// Found in the forest. Whoever plays it puts the guardians around to sleep.
namespace Zuvo::Games::Quillnap::Logic::ForestLute
{

inline constexpr float PickupReach = 1.5f;
inline constexpr float LullRadius = 18.0f;
inline constexpr double SleepSeconds = 6;
inline constexpr double CooldownSeconds = 90;

}
