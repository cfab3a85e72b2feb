/*
 * Turns the device events of a frame into a table with the state of each control, which the query
 * functions then read. The one `Devices` object is made by the first call that needs it and
 * listens for new frames from then on. In each frame `Read` first ends what lasts one frame only,
 * then passes the events through the `Take` overloads to `SetButton`, `SetStick` or straight into
 * the table. A control's index is its place in the list of its device, so enums and name lists
 * must keep the same order.
 */
#include "engine/input/Controls.h"

#include <array>
#include <string>
#include <utility>
#include <vector>

#include "engine/device/Device.h"
#include "engine/device/DeviceEvents.h"

namespace Zuvo
{

namespace
{

// The order is that of `MouseNames`. The first three also follow `MouseButtonEvent::Button`, which
// is added to `MouseLeft`.
enum MouseControl : uint8_t
{
    MouseLeft,
    MouseRight,
    MouseMiddle,
    MouseDelta,
    MouseScroll,
    MouseControls
};

/// Buttons and triggers in the order of GamepadControl, then both sticks, each as a whole.
constexpr uint8_t LeftStick = static_cast<uint8_t>(GamepadControl::LeftStickX);

constexpr std::string_view MouseNames[] = {"leftButton", "rightButton", "middleButton", "delta", "scroll"};
constexpr std::string_view GamepadNames[] = {
    "buttonSouth", "buttonEast", "buttonWest", "buttonNorth", "dpad/up", "dpad/down", "dpad/left", "dpad/right",
    "leftShoulder", "rightShoulder", "leftStickPress", "rightStickPress", "select", "start", "leftTrigger", "rightTrigger",
    "leftStick", "rightStick"};
static_assert(std::size(MouseNames) == MouseControls && std::size(GamepadNames) == LeftStick + 2);

constexpr float PressPoint = 0.5f, ReleasePoint = 0.35f;    ///< Apart, so that a trigger held halfway is pressed once.
/// Sticks never rest at zero, and worn ones never reach their end.
constexpr float StickRest = 0.15f, StickEnd = 0.95f;
constexpr float UsedStick = 0.25f;    ///< A push this far from the last one is the player's doing, less is a tremble.
constexpr float UsedPixels = 3.0f;    ///< A table that shakes moves a mouse by one or two.

struct State
{
    std::string Path;
    Vec2 Value{0.0f};
    // Where the stick was when it last counted as used or came to rest.
    Vec2 UsedAt{0.0f};
    bool Held = false;
    bool Pressed = false;
    bool Used = false;
    bool UpAgain = false;    ///< Let go in the frame it was pressed in.
};

class Devices
{
public:
    std::array<std::vector<State>, 4> All;
    std::optional<Control> FirstPressed;
    bool HasKeyboard = !Device::IsMobile();

    Devices()
    {
        auto& keys = All[static_cast<int>(DeviceKind::Keyboard)];
        for (int key = 0; key < static_cast<int>(Key::Count); ++key)
            keys.push_back({"<Keyboard>/" + std::string(NameOf(static_cast<Key>(key)))});
        for (const std::string_view name : MouseNames)
            All[static_cast<int>(DeviceKind::Mouse)].push_back({"<Mouse>/" + std::string(name)});
        for (const std::string_view name : GamepadNames)
            All[static_cast<int>(DeviceKind::Gamepad)].push_back({"<Gamepad>/" + std::string(name)});
        All[static_cast<int>(DeviceKind::Touchscreen)].push_back({"<Touchscreen>/press"});

        // The frame under way counts too, for whoever asks first in the middle of it.
        Read();
        DeviceEvents::Advanced().Always([this] { Read(); });
    }

    State& Of(Control control) { return All[static_cast<int>(control.Device)][control.Index]; }

private:
    void Read()
    {
        FirstPressed.reset();
        for (auto& device : All)
            for (State& state : device)
            {
                state.Pressed = state.Used = false;
                // A button tapped within the last frame is let go now, before the new events, so
                // that another tap counts as a new press.
                if (std::exchange(state.UpAgain, false))
                    state.Value.x = 0.0f, state.Held = false;
            }
        Of({DeviceKind::Mouse, MouseDelta}).Value = Of({DeviceKind::Mouse, MouseScroll}).Value = Vec2(0.0f);

        for (const DeviceEvent& event : DeviceEvents::ThisFrame())
            std::visit([this](const auto& what) { Take(what); }, event);
        // Judged on the sum, once all events are in: three moves of one pixel the same way count,
        // 2 right and 2 up (2.8) don't.
        State& motion = Of({DeviceKind::Mouse, MouseDelta});
        motion.Used = glm::length(motion.Value) >= UsedPixels;
    }

    void Take(const KeyEvent& event)
    {
        HasKeyboard = true;
        if (!event.Repeat)
            SetButton({DeviceKind::Keyboard, static_cast<uint8_t>(event.Which)}, event.Down ? 1.0f : 0.0f);
    }
    void Take(const MouseButtonEvent& event)
    {
        SetButton({DeviceKind::Mouse, static_cast<uint8_t>(MouseLeft + event.Button)}, event.Down ? 1.0f : 0.0f);
    }
    void Take(const MouseMoveEvent& event) { Of({DeviceKind::Mouse, MouseDelta}).Value += event.Delta * Vec2(1.0f, -1.0f); }
    void Take(const WheelEvent& event)
    {
        State& wheel = Of({DeviceKind::Mouse, MouseScroll});
        wheel.Value.x += event.Steps;
        wheel.Used = true;
    }
    void Take(const PointerEvent& event)
    {
        if (event.Pointer == 0 || event.What == PointerEvent::Phase::Move)
            return;
        // Touch is one button, held from the first finger down to the last one up.
        _fingers += event.What == PointerEvent::Phase::Down ? 1 : -1;
        SetButton({DeviceKind::Touchscreen, 0}, _fingers > 0 ? 1.0f : 0.0f);
    }
    // Empty, but `std::visit` needs an overload for each kind of event.
    void Take(const TextEvent&) {}
    void Take(const GamepadEvent& event)
    {
        const int axis = static_cast<int>(event.Which) - LeftStick;
        if (axis < 0)
            return SetButton({DeviceKind::Gamepad, static_cast<uint8_t>(event.Which)}, event.Value);
        // An event brings one axis, so the other is remembered here. Axis 3 is y of stick 1, the
        // right one.
        _sticks[axis / 2][axis % 2] = event.Value;
        SetStick({DeviceKind::Gamepad, static_cast<uint8_t>(LeftStick + axis / 2)}, _sticks[axis / 2]);
    }

    void SetButton(Control control, float value)
    {
        State& state = Of(control);
        // A trigger at 0.4 on its way up is not held; once it has reached 0.5 it stays held at 0.4
        // and lets go below 0.35.
        const bool held = value >= (state.Held ? ReleasePoint : PressPoint);
        // Let go in the frame of its press: value and hold stay until the next `Read`. Going down
        // again in the same frame clears the flag, and it stays held as one press.
        state.UpAgain = state.Pressed && !held;
        if (state.UpAgain)
            return;
        if (held && !state.Held)
        {
            state.Pressed = state.Used = true;
            if (!FirstPressed && (control.Device == DeviceKind::Keyboard || control.Device == DeviceKind::Mouse))
                FirstPressed = control;
        }
        state.Held = held;
        state.Value.x = value;
    }

    void SetStick(Control control, Vec2 raw)
    {
        State& state = Of(control);
        const float length = glm::length(raw);
        // The range between rest and end is stretched, so the value starts from 0 without a jump:
        // a length of 0.55 becomes 0.5. The first case also avoids dividing by 0.
        state.Value = length <= StickRest ? Vec2(0.0f) : raw / length * InverseLerp(StickRest, StickEnd, length);
        // Compared with the last use, not the last event, so a slow push adds up: 0.1 and 0.2
        // don't count, 0.3 does. A return to 0 goes on, to let the next push start from there, but
        // is no use itself.
        if (glm::length(state.Value - state.UsedAt) < UsedStick && state.Value != Vec2(0.0f))
            return;
        state.Used |= state.Value != Vec2(0.0f);
        state.UsedAt = state.Value;
    }

    Vec2 _sticks[2];
    int _fingers = 0;
};

Devices& Now()
{
    static Devices devices;
    return devices;
}

}

// Goes through the paths one by one, so callers that ask often should keep the result. It stays
// valid, as the lists don't change once made.
std::optional<Control> Controls::Find(std::string_view path)
{
    for (size_t device = 0; device < Now().All.size(); ++device)
        for (size_t i = 0; i < Now().All[device].size(); ++i)
            if (Now().All[device][i].Path == path)
                return Control{static_cast<DeviceKind>(device), static_cast<uint8_t>(i)};
    return std::nullopt;
}

std::string_view Controls::PathOf(Control control) { return Now().Of(control).Path; }

Vec2 Controls::Value(Control control) { return Now().Of(control).Value; }
bool Controls::IsHeld(Control control) { return Now().Of(control).Held; }
bool Controls::WasPressed(Control control) { return Now().Of(control).Pressed; }
bool Controls::WasUsed(Control control) { return Now().Of(control).Used; }
std::optional<Control> Controls::PressedKeyOrMouseButton() { return Now().FirstPressed; }
void Controls::Listen() { Now(); }

bool Keyboard::IsPresent() { return Now().HasKeyboard; }
bool Keyboard::WasPressed(Key key) { return Controls::WasPressed({DeviceKind::Keyboard, static_cast<uint8_t>(key)}); }
bool Keyboard::IsHeld(Key key) { return Controls::IsHeld({DeviceKind::Keyboard, static_cast<uint8_t>(key)}); }

}
