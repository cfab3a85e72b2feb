#pragma once

/// What a runner's legs can do: the motor moves by it, courses are laid out for it, and bots trust it.
namespace Zuvo::Games::Parkour::Logic::RunnerMoves
{

// Metres and seconds
inline constexpr float Speed = 6.5f;
inline constexpr float SprintSpeed = 8.5f;
inline constexpr float JumpSpeed = 8.6f;    ///< Upward: a jump rises 1.54 m.
inline constexpr float Gravity = 24.0f;

inline constexpr float ReachShare = 0.88f;     ///< Share of the perfect jump: nobody leaves from the very edge.
inline constexpr float HighestLanding = 1.45f;

/// Seconds in the air of a jump that lands `rise` metres above its take-off.
inline float FlightTime(float rise)
{
    const float left = JumpSpeed * JumpSpeed - 2.0f * Gravity * std::min(rise, HighestLanding);
    return (JumpSpeed + std::sqrt(std::max(0.0f, left))) / Gravity;
}

/// Metres over the ground that such a jump covers without luck.
inline float Reach(float rise)
{
    return FlightTime(rise) * SprintSpeed * ReachShare;
}

}
