#include "engine/device/SdlControls.h"

#include <algorithm>

namespace Zuvo
{

namespace
{

struct KeyRun
{
    SDL_Scancode First, Last;
    Key Begin;
};

/// Neighbours there are neighbours here.
constexpr KeyRun KeyRuns[] = {
    {SDL_SCANCODE_A, SDL_SCANCODE_Z, Key::A},
    {SDL_SCANCODE_1, SDL_SCANCODE_9, Key::Digit1},
    {SDL_SCANCODE_0, SDL_SCANCODE_0, Key::Digit0},
    {SDL_SCANCODE_F1, SDL_SCANCODE_F12, Key::F1},
    {SDL_SCANCODE_SPACE, SDL_SCANCODE_SPACE, Key::Space},
    {SDL_SCANCODE_RETURN, SDL_SCANCODE_RETURN, Key::Enter},
    {SDL_SCANCODE_KP_ENTER, SDL_SCANCODE_KP_ENTER, Key::NumpadEnter},
    {SDL_SCANCODE_ESCAPE, SDL_SCANCODE_ESCAPE, Key::Escape},
    {SDL_SCANCODE_AC_BACK, SDL_SCANCODE_AC_BACK, Key::Escape},
    {SDL_SCANCODE_TAB, SDL_SCANCODE_TAB, Key::Tab},
    {SDL_SCANCODE_BACKSPACE, SDL_SCANCODE_BACKSPACE, Key::Backspace},
    {SDL_SCANCODE_DELETE, SDL_SCANCODE_DELETE, Key::Delete},
    {SDL_SCANCODE_HOME, SDL_SCANCODE_HOME, Key::Home},
    {SDL_SCANCODE_END, SDL_SCANCODE_END, Key::End},
    {SDL_SCANCODE_PAGEUP, SDL_SCANCODE_PAGEUP, Key::PageUp},
    {SDL_SCANCODE_PAGEDOWN, SDL_SCANCODE_PAGEDOWN, Key::PageDown},
    {SDL_SCANCODE_LEFT, SDL_SCANCODE_LEFT, Key::Left},
    {SDL_SCANCODE_RIGHT, SDL_SCANCODE_RIGHT, Key::Right},
    {SDL_SCANCODE_UP, SDL_SCANCODE_UP, Key::Up},
    {SDL_SCANCODE_DOWN, SDL_SCANCODE_DOWN, Key::Down},
    {SDL_SCANCODE_LSHIFT, SDL_SCANCODE_LSHIFT, Key::LeftShift},
    {SDL_SCANCODE_RSHIFT, SDL_SCANCODE_RSHIFT, Key::RightShift},
    {SDL_SCANCODE_LCTRL, SDL_SCANCODE_LCTRL, Key::LeftCtrl},
    {SDL_SCANCODE_RCTRL, SDL_SCANCODE_RCTRL, Key::RightCtrl},
    {SDL_SCANCODE_LALT, SDL_SCANCODE_LALT, Key::LeftAlt},
    {SDL_SCANCODE_RALT, SDL_SCANCODE_RALT, Key::RightAlt},
    {SDL_SCANCODE_MINUS, SDL_SCANCODE_MINUS, Key::Minus},
    {SDL_SCANCODE_EQUALS, SDL_SCANCODE_EQUALS, Key::Equals},
    {SDL_SCANCODE_COMMA, SDL_SCANCODE_COMMA, Key::Comma},
    {SDL_SCANCODE_PERIOD, SDL_SCANCODE_PERIOD, Key::Period},
    {SDL_SCANCODE_SLASH, SDL_SCANCODE_SLASH, Key::Slash},
    {SDL_SCANCODE_SEMICOLON, SDL_SCANCODE_SEMICOLON, Key::Semicolon},
    {SDL_SCANCODE_APOSTROPHE, SDL_SCANCODE_APOSTROPHE, Key::Quote},
    {SDL_SCANCODE_GRAVE, SDL_SCANCODE_GRAVE, Key::Backquote},
    {SDL_SCANCODE_LEFTBRACKET, SDL_SCANCODE_LEFTBRACKET, Key::LeftBracket},
    {SDL_SCANCODE_RIGHTBRACKET, SDL_SCANCODE_RIGHTBRACKET, Key::RightBracket},
    {SDL_SCANCODE_BACKSLASH, SDL_SCANCODE_BACKSLASH, Key::Backslash},
};

/// In the order of SDL_GameControllerButton; the guide button belongs to the system.
constexpr GamepadControl Buttons[] = {
    GamepadControl::South, GamepadControl::East, GamepadControl::West, GamepadControl::North, GamepadControl::Select,
    GamepadControl::Count, GamepadControl::Start, GamepadControl::LeftStickPress, GamepadControl::RightStickPress,
    GamepadControl::LeftShoulder, GamepadControl::RightShoulder, GamepadControl::DpadUp, GamepadControl::DpadDown,
    GamepadControl::DpadLeft, GamepadControl::DpadRight};

struct Axis
{
    GamepadControl Control;
    float Sign;    ///< SDL's sticks have y down.
};
/// In the order of SDL_GameControllerAxis.
constexpr Axis Axes[] = {{GamepadControl::LeftStickX, 1.0f},  {GamepadControl::LeftStickY, -1.0f},
                         {GamepadControl::RightStickX, 1.0f}, {GamepadControl::RightStickY, -1.0f},
                         {GamepadControl::LeftTrigger, 1.0f}, {GamepadControl::RightTrigger, 1.0f}};

}

Key KeyOf(SDL_Scancode code)
{
    for (const KeyRun& run : KeyRuns)
        if (code >= run.First && code <= run.Last)
            return static_cast<Key>(static_cast<int>(run.Begin) + code - run.First);
    return Key::None;
}

Gamepads::~Gamepads()
{
    for (const auto& [id, pad] : _open)
        SDL_GameControllerClose(pad);
}

void Gamepads::Take(const SDL_Event& event)
{
    switch (event.type)
    {
    case SDL_CONTROLLERDEVICEADDED:
        if (SDL_GameController* pad = SDL_GameControllerOpen(event.cdevice.which))
            _open[SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(pad))] = pad;
        break;
    case SDL_CONTROLLERDEVICEREMOVED:
        if (const auto gone = _open.find(event.cdevice.which); gone != _open.end())
        {
            SDL_GameControllerClose(gone->second);
            _open.erase(gone);
            Release();
        }
        break;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
        if (event.cbutton.button < std::size(Buttons))
            Set(Buttons[event.cbutton.button], event.cbutton.state == SDL_PRESSED ? 1.0f : 0.0f);
        break;
    case SDL_CONTROLLERAXISMOTION:
        if (event.caxis.axis < std::size(Axes))
            Set(Axes[event.caxis.axis].Control,
                Axes[event.caxis.axis].Sign * std::max(static_cast<float>(event.caxis.value) / 32767.0f, -1.0f));
        break;
    default:
        break;
    }
}

void Gamepads::Release()
{
    for (int control = 0; control < static_cast<int>(GamepadControl::Count); ++control)
        Set(static_cast<GamepadControl>(control), 0.0f);
}

void Gamepads::Set(GamepadControl control, float value)
{
    if (control == GamepadControl::Count || _values[static_cast<int>(control)] == value)
        return;
    _values[static_cast<int>(control)] = value;
    DeviceEvents::Push(GamepadEvent{control, value});
}

}
