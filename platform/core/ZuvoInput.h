#pragma once

#include <optional>
#include <span>
#include <string_view>

#include "engine/input/InputActions.h"

namespace Zuvo::Platform
{

enum class ActiveInput
{
    KeyboardMouse,
    Touch,
    Gamepad
};

/// What the player wants, whatever they hold: keys, mouse and gamepad through the actions, fingers through what the touch
/// controls feed in. Each press is consumed once. While the player types into the chat, nothing here happens.
class ZuvoInput
{
public:
    static constexpr std::string_view OverridesKey = "zuvo.input.overrides";
    static constexpr double TapSeconds = 0.5;    ///< An older tap meant something that is gone.

    /// All actions begin disabled. Throws when their definition is missing or lacks one of them.
    ZuvoInput();
    ~ZuvoInput() { Dispose(); }
    ZuvoInput(const ZuvoInput&) = delete;
    ZuvoInput& operator=(const ZuvoInput&) = delete;
    void Dispose();

    InputActions Asset;
    InputMap& Player;
    InputAction &Move, &Look, &Jump, &Sprint, &Interact, &UseItem, &Inventory, &Ping, &Chat, &PushToTalk, &Menu, &AltUse, &Rotate, &Undo,
        &Redo, &Cycle;

    // Which device
    ActiveInput Active() const { return _active; }
    void SetActive(ActiveInput kind);
    Event<ActiveInput> ActiveChanged;
    /// As the backend calls it: "touch", "gamepad" or "keyboard_mouse".
    std::string_view BackendInputType() const;

    // Which actions
    /// These, and always Menu and Chat.
    void EnableOnly(std::span<const std::string_view> actionNames);
    /// Leaves Menu alone.
    void DisableGameplay();
    void SetTypingInChat(bool typing) { _typing = typing; }
    bool TypingInChat() const { return _typing; }
    /// The mouse acts in the game. While it is free, its buttons and wheel are for the interface, and nothing below hears of them.
    bool PointerIsGame() const { return !_pointerFree || _active != ActiveInput::KeyboardMouse; }
    /// The gameplay camera says so.
    void SetPointerFree(bool isFree) { _pointerFree = isFree; }
    /// Until then (`Clock::Real`) the mouse's buttons are the interface's, as while the pointer is free.
    void SetClicksFrom(double time) { _clicksFrom = time; }

    // Held
    /// Right and forward, at most 1 long.
    Vec2 MoveValue() const;
    /// Degrees to turn since the last call, right and up.
    Vec2 LookDelta(float mouseSensitivity, float touchSensitivity);
    bool SprintHeld() const;
    bool InteractHeld() const;
    bool UseHeld() const;

    // Pressed: true once for each press
    bool ConsumeJump() { return Consume(Jump, _touchJump); }
    bool ConsumeInteract() { return Consume(Interact, _touchInteractPressed); }
    /// The touch button for it was let go, after a press as short as a tap: it means what a tap on the thing in focus means. Such a
    /// press may begin and end between two frames, and then it's never held.
    bool ConsumeInteractTap() { return std::exchange(_touchInteractTapped, false) && !_typing; }
    bool ConsumeUse() { return Consume(UseItem, _touchUse); }
    bool ConsumeAltUse() { return Consume(AltUse, _touchAltUse); }
    bool ConsumeRotate() { return Consume(Rotate, _touchRotate); }
    bool ConsumeUndo() { return Consume(Undo, _touchUndo); }
    bool ConsumeRedo() { return Consume(Redo, _touchRedo); }
    /// A step through the slots: −1, 0 or 1.
    int ConsumeCycle();
    /// Where the screen was tapped, in pixels from the bottom left, once and for half a second.
    std::optional<Vec2> TryTakeTap();

    // What the touch controls feed in
    Vec2 TouchMove{0.0f};           ///< The stick: right and forward.
    Vec2 TouchLookDelta{0.0f};      ///< Pixels dragged since the last LookDelta.
    bool TouchSprint = false;       ///< The stick is pushed far.
    bool TouchSprintButton = false;
    void TouchJump() { _touchJump = true; }
    void TouchUse() { _touchUse = true; }
    void TouchUseHeld(bool held) { _touchUseHeld = held; }
    void TouchAltUse() { _touchAltUse = true; }
    void TouchRotate() { _touchRotate = true; }
    void TouchUndo() { _touchUndo = true; }
    void TouchRedo() { _touchRedo = true; }
    void TouchInteract(bool held);
    void TouchTap(const Vec2& screenPosition);

    // The player's own keys
    void SaveOverrides() const;
    void ResetOverrides();
    /// Waits for a key or mouse button and gives it to the action. `done` hears false when the player changed their mind, or
    /// the action has no binding that could change.
    void Rebind(InputAction& action, std::function<void(bool)> done);

private:
    bool Consume(const InputAction& action, bool& touched);
    bool IsForInterface(const InputAction& action) const;

    ActiveInput _active = ActiveInput::KeyboardMouse;
    Subscription _performed;
    bool _typing = false;
    bool _pointerFree = false;
    double _clicksFrom = 0.0;
    bool _touchJump = false, _touchUse = false, _touchAltUse = false, _touchRotate = false, _touchUndo = false, _touchRedo = false;
    bool _touchInteractHeld = false, _touchInteractPressed = false, _touchUseHeld = false;
    bool _touchInteractTapped = false;
    double _touchInteractSince = 0.0;
    bool _cycleHeld = false;    ///< This push of the axis has already made its step.

    std::optional<Vec2> _tap;
    double _tapAt = 0.0;
};

}
