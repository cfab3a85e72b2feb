#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Event.h"
#include "engine/input/Controls.h"

namespace Zuvo
{

/// What drives an action: one control, or a few buttons that together make an axis or a direction.
struct InputBinding
{
    /// "<Keyboard>/space" as the program ships it; empty for a composite. The player's own choice stands in Override.
    std::string Path;
    std::string Override;

    struct Part
    {
        Control Button;
        Vec2 Direction;    ///< What the value becomes while the button is held.
    };
    /// Parts of a composite, which are never rebound.
    std::vector<Part> Parts;

    bool IsComposite() const { return !Parts.empty(); }
    const std::string& EffectivePath() const { return Override.empty() ? Path : Override; }
};

/// Something the player can do, whichever device they do it with. Disabled, as it begins, it reads as untouched.
class InputAction
{
public:
    const std::string& Name() const { return _name; }
    const std::vector<InputBinding>& Bindings() const { return _bindings; }

    void SetEnabled(bool enabled);
    bool IsEnabled() const { return _enabled; }

    /// Buttons and axes use x alone. The strongest control counts; where two tie, the one used last.
    Vec2 Value() const { return _value; }
    bool IsHeld() const { return _held; }
    /// For the whole frame in which the press came.
    bool WasPressed() const { return _pressed; }
    /// What drove it last, if anything ever did. It tells pixels of a mouse from the rate of a stick.
    std::optional<Control> ActiveControl() const { return _active; }

private:
    friend class InputActions;

    /// True when the player did it just now.
    bool Evaluate(bool pressesCount);
    void Resolve();

    std::string _name;
    std::vector<InputBinding> _bindings;
    std::vector<std::optional<Control>> _controls;    ///< The controls behind the bindings' effective paths.
    bool _enabled = false;
    bool _held = false;
    bool _pressed = false;
    Vec2 _value{0.0f};
    std::optional<Control> _active;
};

/// Actions that belong together, such as all of the player's.
class InputMap
{
public:
    const std::string& Name() const { return _name; }
    const std::vector<std::unique_ptr<InputAction>>& Actions() const { return _actions; }
    InputAction* Find(std::string_view action) const;
    void SetEnabled(bool enabled);

private:
    friend class InputActions;

    std::string _name;
    std::vector<std::unique_ptr<InputAction>> _actions;
};

/// All actions of the program, read from their definition. They follow the devices first thing in each frame.
///
///     {"maps": [{"name": "Player", "actions": [
///         {"name": "Jump", "bindings": ["<Keyboard>/space", "<Gamepad>/buttonSouth"]},
///         {"name": "Cycle", "bindings": [{"negative": "<Gamepad>/leftShoulder", "positive": "<Gamepad>/rightShoulder"}]}]}]}
///
/// A composite may also have up, down, left and right.
class InputActions
{
public:
    /// Throws std::runtime_error, with what is wrong, for a text that isn't such a definition.
    explicit InputActions(std::string_view definition);

    InputMap* Find(std::string_view map) const;

    /// The player did something, once for each time: a key held down or a stick held aside says nothing more.
    Event<const InputAction&> Performed;

    // The player's own bindings
    /// Those that differ from the definition, as a JSON text.
    std::string SaveOverrides() const;
    /// Replaces all of them. Throws std::runtime_error for a text it can't read, and changes nothing then.
    void LoadOverrides(std::string_view json);
    void RemoveOverrides();

    /// Waits for the next key or mouse button and gives it to that binding of the action: then `done` hears true. Escape
    /// leaves things as they are: false. Meanwhile no press reaches any action. Asking again ends the earlier wait.
    void Rebind(InputAction& action, size_t binding, std::function<void(bool)> done);
    bool IsRebinding() const { return _rebound != nullptr; }

private:
    void Frame();
    void FinishRebinding(bool taken);

    std::vector<std::unique_ptr<InputMap>> _maps;
    std::vector<const InputAction*> _performed;    ///< In this frame.
    Subscription _frames;
    InputAction* _rebound = nullptr;
    size_t _reboundBinding = 0;
    std::function<void(bool)> _done;
};

}
