#pragma once

#include <string>
#include <variant>
#include <vector>

#include "base/Event.h"
#include "base/Math.h"
#include "engine/device/Gamepad.h"
#include "engine/device/Keys.h"

namespace Zuvo
{

/// A finger, or the mouse with its left button. Positions are pixels from the top left of the window.
struct PointerEvent
{
    enum class Phase : uint8_t
    {
        Down,
        Move,
        Up,
        Cancel
    };

    Phase What = Phase::Move;
    int Pointer = 0;    ///< 0 is the mouse, fingers count from 1 and keep their number from down to up.
    Vec2 Position{0.0f};
};

/// Every mouse button by itself, the left one too: 0 left, 1 right, 2 middle.
struct MouseButtonEvent
{
    int Button = 0;
    bool Down = false;
};

/// How far the mouse moved, y down, and no farther on an enlarged screen: arrives also while the pointer is held in place.
struct MouseMoveEvent
{
    Vec2 Delta{0.0f};
};

struct WheelEvent
{
    Vec2 Position{0.0f};
    float Steps = 0.0f;    ///< Up is positive.
};

struct KeyEvent
{
    Key Which = Key::None;
    bool Down = false;
    bool Repeat = false;
};

/// Text typed into whatever has the focus, as the keyboard layout or input method gives it.
struct TextEvent
{
    std::string Text;
};

/// A control of any gamepad has changed: buttons are 0 or 1, triggers 0..1, sticks −1..1 with y up.
struct GamepadEvent
{
    GamepadControl Which = GamepadControl::South;
    float Value = 0.0f;
};

using DeviceEvent =
    std::variant<PointerEvent, MouseButtonEvent, MouseMoveEvent, WheelEvent, KeyEvent, TextEvent, GamepadEvent>;

/// What came in since the last frame, in order. The window fills it; tests and bots push into the next frame's list. The
/// UI and the input actions both read it.
namespace DeviceEvents
{

const std::vector<DeviceEvent>& ThisFrame();
void Push(DeviceEvent event);
/// Turns what was pushed into this frame's events. The window calls it first thing in a frame; tests without one by themselves.
void Advance();
/// After each Advance: for those that keep track of what is held.
Event<>& Advanced();

}

}
