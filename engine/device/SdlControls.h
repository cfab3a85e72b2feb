#pragma once

#include <map>

#include <SDL_events.h>
#include <SDL_gamecontroller.h>

#include "engine/device/DeviceEvents.h"

namespace Zuvo
{

/// None for keys that no part of the program asks for. A phone's back key is Escape.
Key KeyOf(SDL_Scancode code);

/// All gamepads of the machine, as they come and go. They act as one.
class Gamepads
{
public:
    ~Gamepads();

    /// Pushes a GamepadEvent when it is news of a gamepad.
    void Take(const SDL_Event& event);
    /// Lets go of everything that is held.
    void Release();

private:
    void Set(GamepadControl control, float value);

    std::map<SDL_JoystickID, SDL_GameController*> _open;
    float _values[static_cast<int>(GamepadControl::Count)] = {};
};

}
