#pragma once

#include <cstdint>

// The words of a race that clients know. Their values travel: never renumber them.
namespace Zuvo::Games::Parkour::Logic
{

enum class RacePhase : uint8_t
{
    WaitingForPlayers,
    Countdown,
    Racing,
    Results,
    Closed
};

/// What the referee has seen, for the runner's own player.
enum class RunnerEventKind : uint8_t
{
    None,
    Checkpoint,
    Finished,
    FellOut,           ///< Or left the bounds.
    SpeedViolation,    ///< Moved faster than anybody can.
    ShortcutTaken
};

}
