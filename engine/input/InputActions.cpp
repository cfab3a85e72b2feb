/*
 * Reads maps of actions and their bindings from JSON and works out in each frame what every action
 * does. The constructor parses the definition, looks up the controls and subscribes `Frame`.
 * `Frame` first completes a rebinding that waits for a key, then evaluates all actions, and only
 * then raises `Performed` for those whose winning control was just used. Controls are looked up
 * ahead of time by `Resolve`, so a changed `Override` has no effect until that has run again. The
 * player's own choices are saved and loaded as a JSON list.
 */
#include "engine/input/InputActions.h"

#include <stdexcept>

#include <boost/json.hpp>

#include "engine/device/DeviceEvents.h"

namespace Zuvo
{

namespace json = boost::json;

namespace
{

struct Direction
{
    std::string_view Name;
    Vec2 Value;
};
constexpr Direction Directions[] = {{"up", {0, 1}},    {"down", {0, -1}},     {"left", {-1, 0}},
                                    {"right", {1, 0}}, {"negative", {-1, 0}}, {"positive", {1, 0}}};

Control ControlNamed(std::string_view path)
{
    if (const auto control = Controls::Find(path))
        return *control;
    throw std::runtime_error("No control is called " + std::string(path));
}

InputBinding ReadBinding(const json::value& from)
{
    InputBinding binding;
    if (from.is_string())
    {
        binding.Path = from.get_string();
        // Only for the error, so that a wrong path fails on loading; `Resolve` looks it up again.
        ControlNamed(binding.Path);
        return binding;
    }
    for (const Direction& direction : Directions)
        if (const json::value* path = from.as_object().if_contains(direction.Name))
            binding.Parts.push_back({ControlNamed(path->as_string()), direction.Value});
    // A name that is no direction adds no part: "up" and "jump" make 1 part for 2 entries.
    if (binding.Parts.size() != from.as_object().size() || binding.Parts.empty())
        throw std::runtime_error("Not a composite binding: " + json::serialize(from));
    return binding;
}

/// The reader's own errors speak of its insides; callers show these messages.
template <typename Read>
void ReadJson(std::string_view text, const char* what, const Read& read)
{
    // What `ControlNamed` and `ReadBinding` throw themselves are plain runtime errors, so they
    // pass both handlers and keep their own words.
    try
    {
        read(json::parse(text));
    }
    catch (const boost::system::system_error& failure)
    {
        throw std::runtime_error(std::string(what) + ": " + failure.code().message());
    }
    catch (const std::logic_error& failure)
    {
        throw std::runtime_error(std::string(what) + ": " + failure.what());
    }
}

}

void InputAction::SetEnabled(bool enabled)
{
    if (std::exchange(_enabled, enabled) == enabled)
        return;
    _value = Vec2(0.0f);
    _held = _pressed = false;
    // A button already down is held at once, but its press is left out: the key that opened a menu
    // doesn't also act in it.
    if (enabled)
        Evaluate(false);
}

void InputAction::Resolve()
{
    _controls.clear();
    // One entry for each binding, empty for composites, so that both lists share an index.
    for (const InputBinding& binding : _bindings)
        _controls.push_back(binding.IsComposite() ? std::nullopt : Controls::Find(binding.EffectivePath()));
}

// Takes the strongest value among all bindings and tells whether the control behind it was used in
// this frame. Holds and presses are gathered from all of them, whichever wins. `_active` keeps the
// last winner while everything rests.
bool InputAction::Evaluate(bool pressesCount)
{
    _value = Vec2(0.0f);
    _held = _pressed = false;
    if (!_enabled)
        return false;

    float best = 0.0f;
    bool used = false;
    const auto consider = [&](Control control, Vec2 value)
    {
        const bool usedNow = Controls::WasUsed(control);
        _held |= Controls::IsHeld(control);
        _pressed |= pressesCount && Controls::WasPressed(control);
        const float strength = glm::length(value);
        // Of equals, the one used just now wins: a key pressed while a stick is held at length 1
        // takes over.
        if (strength <= 0.0f || strength < best || (strength == best && !usedNow))
            return;
        best = strength;
        used = usedNow;
        _value = value;
        _active = control;
    };
    for (size_t i = 0; i < _bindings.size(); ++i)
    {
        if (_controls[i])
            consider(*_controls[i], Controls::Value(*_controls[i]));
        Vec2 sum{0.0f};
        for (const InputBinding::Part& part : _bindings[i].Parts)
            sum += part.Direction * Controls::Value(part.Button).x;
        // Two keys at once lead as far as one.
        if (glm::length(sum) > 1.0f)
            sum = Normalize(sum);
        // Each held part stands for the whole sum. With up held and right pressed just now, both
        // have strength 1, and right makes the action count as used.
        for (const InputBinding::Part& part : _bindings[i].Parts)
            if (Controls::IsHeld(part.Button))
                consider(part.Button, sum);
    }
    return used;
}

InputAction* InputMap::Find(std::string_view action) const
{
    for (const auto& candidate : _actions)
        if (candidate->Name() == action)
            return candidate.get();
    return nullptr;
}

void InputMap::SetEnabled(bool enabled)
{
    for (const auto& action : _actions)
        action->SetEnabled(enabled);
}

InputActions::InputActions(std::string_view definition)
{
    ReadJson(definition, "Not a definition of input actions", [this](const json::value& root)
    {
        for (const json::value& map : root.at("maps").as_array())
        {
            _maps.push_back(std::make_unique<InputMap>());
            _maps.back()->_name = map.at("name").as_string();
            for (const json::value& action : map.at("actions").as_array())
            {
                // On the heap, so pointers to an action outlast the growth of the list.
                InputAction& added = *_maps.back()->_actions.emplace_back(std::make_unique<InputAction>());
                added._name = action.at("name").as_string();
                for (const json::value& binding : action.at("bindings").as_array())
                    added._bindings.push_back(ReadBinding(binding));
                added.Resolve();
            }
        }
    });
    // Comes first, so that the controls take in a new frame before `Frame` reads them.
    Controls::Listen();
    _frames = DeviceEvents::Advanced().Subscribe([this] { Frame(); });
}

InputMap* InputActions::Find(std::string_view map) const
{
    for (const auto& candidate : _maps)
        if (candidate->Name() == map)
            return candidate.get();
    return nullptr;
}

void InputActions::Frame()
{
    // Asked before the rebinding ends below, so that the key just chosen doesn't also press an
    // action in this frame.
    const bool pressesCount = !IsRebinding();
    if (const auto pressed = Controls::PressedKeyOrMouseButton(); pressed && IsRebinding())
    {
        // Escape gives up and leaves the binding as it was.
        const bool taken = Controls::PathOf(*pressed) != "<Keyboard>/escape";
        if (taken)
            _rebound->_bindings[_reboundBinding].Override = Controls::PathOf(*pressed);
        _rebound->Resolve();
        FinishRebinding(taken);
    }

    _performed.clear();
    for (const auto& map : _maps)
        for (const auto& action : map->_actions)
            if (action->Evaluate(pressesCount))
                _performed.push_back(action.get());
    // Handlers see the finished frame, and may enable and disable.
    for (const InputAction* action : _performed)
        Performed.Raise(*action);
}

void InputActions::Rebind(InputAction& action, size_t binding, std::function<void(bool)> done)
{
    // Tells whoever waited that nothing was taken, before `_done` is overwritten.
    FinishRebinding(false);
    _rebound = &action;
    _reboundBinding = binding;
    _done = std::move(done);
}

void InputActions::FinishRebinding(bool taken)
{
    // Both members are cleared before the call, so `done` may start the next rebinding.
    _rebound = nullptr;
    if (const auto done = std::exchange(_done, nullptr))
        done(taken);
}

// A binding is saved by its position, so reordering the bindings of an action in the definition
// gives the saved keys to others.
std::string InputActions::SaveOverrides() const
{
    json::array overrides;
    for (const auto& map : _maps)
        for (const auto& action : map->_actions)
            for (size_t i = 0; i < action->_bindings.size(); ++i)
                if (const std::string& path = action->_bindings[i].Override; !path.empty())
                    overrides.push_back({{"action", map->_name + "/" + action->_name}, {"binding", i}, {"path", path}});
    return json::serialize(overrides);
}

void InputActions::LoadOverrides(std::string_view text)
{
    struct Choice
    {
        InputBinding* Binding;
        std::string Path;
    };
    // Collected first and applied once the whole text has been read: an error leaves the present
    // bindings alone.
    std::vector<Choice> choices;
    ReadJson(text, "Not a list of key bindings", [&](const json::value& root)
    {
        for (const json::value& entry : root.as_array())
        {
            const std::string_view name = entry.at("action").as_string();
            // The first slash divides: "Play/Jump/High" is action "Jump/High" of map "Play".
            const InputMap* map = Find(name.substr(0, name.find('/')));
            InputAction* action = map ? map->Find(name.substr(name.find('/') + 1)) : nullptr;
            const size_t index = entry.at("binding").to_number<size_t>();
            // An action of an older version may be gone.
            if (!action || index >= action->_bindings.size() || action->_bindings[index].IsComposite())
                continue;
            const std::string_view path = entry.at("path").as_string();
            // Unlike a missing action, an unknown control fails the whole text.
            ControlNamed(path);
            choices.push_back({&action->_bindings[index], std::string(path)});
        }
    });
    // The text is the whole choice: what it doesn't name goes back to its default.
    RemoveOverrides();
    for (Choice& choice : choices)
        choice.Binding->Override = std::move(choice.Path);
    // `RemoveOverrides` has just resolved the defaults, so the new choices need another round.
    for (const auto& map : _maps)
        for (const auto& action : map->_actions)
            action->Resolve();
}

void InputActions::RemoveOverrides()
{
    for (const auto& map : _maps)
        for (const auto& action : map->_actions)
        {
            for (InputBinding& binding : action->_bindings)
                binding.Override.clear();
            action->Resolve();
        }
}

}
