#pragma once

#include "engine/world/Ref.h"

namespace Zuvo
{

class Object;
class World;

/// What an object does. Override the hooks you need, as public members; the ones you leave cost nothing.
///
/// A hook may destroy its own object (`Object::Destroy` waits for the end of the frame). Work that waits longer is a
/// `Task`, which outlives the component: it holds a `Ref` and asks it after each wait.
class Component : public Tracked
{
public:
    virtual ~Component() = default;

    Object& Owner() const { return *_owner; }
    World& InWorld() const;

    /// Off: no per-frame calls, not drawn, no collision. The object's own flag and its parents' count as well.
    void SetEnabled(bool enabled);
    bool IsEnabled() const { return _enabled; }
    /// Enabled, on an object that is active with all its parents.
    bool IsLive() const;

    /// Inside the add, the template copy or the scene load. It may not assume an identity: servers fill objects in later.
    virtual void Created() {}
    /// Before the first `Update`.
    virtual void Started() {}
    /// Once a frame. The frame time arrives as it is, seconds after a scene was built: clamp for yourself.
    virtual void Update() {}
    /// After every `Update` and all tasks of the frame, lowest `LateOrder` first.
    virtual void LateUpdate() {}
    virtual int LateOrder() const { return 0; }
    /// Before the component goes, also when its scene is left. Everything on the object still exists.
    virtual void Destroyed() {}

    /// `IsLive` has changed: colliders leave their world, sounds fall silent.
    virtual void LiveChanged() {}
    /// The object's place in the world has changed since its matrix was last read. Mark yourself dirty, no more.
    virtual void PoseChanged() {}
    /// The app went to the background, or came back.
    virtual void Paused(bool) {}
    virtual void Quitting() {}

private:
    friend class Object;
    friend class World;

    Object* _owner = nullptr;
    bool _enabled = true;
    bool _live = false;
    uint8_t _hooks = 0;
};

/// Late orders that others rely on: the camera is placed before figures are posed, and both before any view reads them.
inline constexpr int LateOrderCamera = -100;
inline constexpr int LateOrderAnimator = -50;

}
