#pragma once

#include "games/quillnap/logic/events/VaultRules.h"

/// How near players must be to take things, how long they must hold on, and how long a robbery counts. Phones ask this too: they
/// offer what the room would allow.
namespace Zuvo::Games::Quillnap::Logic::HandRules
{

// Metres on the ground. Requests travel while people walk, so the room tests each reach with slack.
inline constexpr float ReachSlack = 0.5f;
inline constexpr float GrabReach = 2.2f;
inline constexpr float SnatchReach = 1.8f;
inline constexpr float TheftReach = 1.8f;
inline constexpr float LockReach = 2.5f;
inline constexpr float RebirthReach = 6.0f;

// Seconds beside it until a player has it
inline constexpr float GrabHold = 0.4f, TheftHold = 1.0f, VaultHold = VaultRules::HoldSeconds;

// Seconds
inline constexpr double LagWindow = 0.6;              ///< a thief may reach where the victim was this long ago
inline constexpr double SnatchImmuneSeconds = 3.0;    ///< or an egg would change hands all the time
inline constexpr double SnatchBlockSeconds = 1.0;     ///< for the robbed
inline constexpr double FarmCarrySeconds = 90.0;      ///< then a stolen egg flies home

}
