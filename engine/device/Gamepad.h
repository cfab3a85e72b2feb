#pragma once

#include <cstdint>

namespace Zuvo
{

/// What a gamepad has. Buttons go by their place, since makers disagree about the letters on them.
enum class GamepadControl : uint8_t
{
    South, East, West, North,
    DpadUp, DpadDown, DpadLeft, DpadRight,
    LeftShoulder, RightShoulder, LeftStickPress, RightStickPress, Select, Start,
    LeftTrigger, RightTrigger,
    LeftStickX, LeftStickY, RightStickX, RightStickY,
    Count
};

}
