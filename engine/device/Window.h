#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "base/Event.h"
#include "base/Math.h"
#include "engine/device/DeviceEvents.h"

struct SDL_Window;
union SDL_Event;

namespace Zuvo
{

class Gamepads;
class World;

struct WindowSettings
{
    std::string Title = "Zuvo";
    int Width = 1600;         ///< Pixels; less on a smaller screen. Phones ignore both: the window is the whole screen.
    int Height = 900;
    bool OffScreen = false;    ///< No window even where there is a display: for tools that draw pictures.
};

/// The client's window and everything that comes in through it. Each frame of its world begins with its events: they fill
/// DeviceEvents and Screen, quit the world when the window closes and pause it when a phone puts the app aside.
///
/// Without a display it is a window all the same, of a size that stands for the screen; only its `Handle` is null.
class Window
{
public:
    explicit Window(World& world, const WindowSettings& settings = {});
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    /// The process's window; none on a worker.
    static Window* Current();

    /// For the graphics layer: made for OpenGL ES 3.0 with depth and stencil, ready for SDL_GL_CreateContext and
    /// SDL_GL_SwapWindow. None without a display: draw off-screen at Screen's size.
    SDL_Window* Handle() const { return _handle; }
    bool HasFocus() const { return _focused; }
    /// Put away on a computer: the game goes on, and nobody sees it.
    bool IsMinimised() const;

    /// Hides the mouse pointer and keeps it in place, so that only its motion is reported. A window without the focus frees
    /// it and takes it back later. Cheap enough to say again every frame.
    void HoldPointer(bool hold);
    bool IsPointerHeld() const { return _holdWanted && _focused; }

    /// Reads what came in since the last time. The world's frames do this.
    void Pump();

private:
    struct Finger
    {
        int Pointer;
        Vec2 Position;
    };

    void Take(const SDL_Event& event);
    void TakeWindowEvent(uint8_t what);
    void TakeMouseButton(int button, bool down);
    void TakeKey(Key key, bool down);
    void TakeFinger(const SDL_Event& event);
    /// Focus or screen are gone: nothing will tell when keys, buttons and fingers go up.
    void ReleaseEverything();
    void ApplyHold();
    void ReadSize();
    /// From the window system's units, which are larger on dense screens.
    Vec2 ToPixels(int x, int y) const;

    World& _world;
    Subscription _frames;
    uint32_t _parts = 0;    ///< Parts of SDL that were begun here.
    SDL_Window* _handle = nullptr;
    std::unique_ptr<Gamepads> _gamepads;
    bool _focused = true;
    bool _holdWanted = false;
    bool _held = false;

    std::unordered_map<int64_t, Finger> _fingers;
    Vec2 _mouse{0.0f};
    bool _mouseDown = false;    ///< The mouse's pointer is down: an Up or a Cancel has to follow.
    bool _mouseButtons[3] = {};
    bool _keys[static_cast<int>(Key::Count)] = {};
};

}
