#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "base/Math.h"
#include "engine/device/Keys.h"

namespace Zuvo
{

enum class DeviceKind : uint8_t
{
    Keyboard,
    Mouse,
    Gamepad,
    Touchscreen
};

/// One thing on a device that a binding can name: "<Keyboard>/space", "<Mouse>/delta", "<Gamepad>/leftStick".
struct Control
{
    DeviceKind Device = DeviceKind::Keyboard;
    uint8_t Index = 0;

    bool operator==(const Control&) const = default;
};

/// What every control of every device does in this frame. Gamepads act as one.
///
/// Buttons are 0 or 1 in x, triggers 0..1; sticks −1..1 and the mouse's motion in pixels, both with y up; the wheel in
/// steps, up positive. Motion and wheel hold what came in since the last frame, so they fall back to zero by themselves. A
/// button tapped within one frame is held for that frame, so no tap is ever missed.
namespace Controls
{

std::optional<Control> Find(std::string_view path);
std::string_view PathOf(Control control);

Vec2 Value(Control control);
/// Buttons and triggers only.
bool IsHeld(Control control);
/// Went down since the last frame.
bool WasPressed(Control control);
/// The player did something with it just now. A stick that is merely held, trembles or never quite rests says no.
bool WasUsed(Control control);

/// The button that went down first in this frame, on the keyboard or mouse: what a rebinding waits for.
std::optional<Control> PressedKeyOrMouseButton();

/// Begins to listen, if nobody has asked yet: for those that must hear of a new frame later than the controls do.
void Listen();

}

/// Keys read directly, by the few places that need no action for them.
namespace Keyboard
{

/// A phone has one as soon as its first key has come in.
bool IsPresent();
bool WasPressed(Key key);
bool IsHeld(Key key);

}

}
