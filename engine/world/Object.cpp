#include "engine/world/Object.h"

#include <algorithm>

#include "engine/world/World.h"

namespace Zuvo
{

World& Component::InWorld() const
{
    return _owner->InWorld();
}

void Component::SetEnabled(bool enabled)
{
    if (_enabled == enabled)
        return;
    _enabled = enabled;
    if (_owner && _owner->_active)
    {
        _live = enabled;
        LiveChanged();
    }
}

bool Component::IsLive() const
{
    return _live;
}

Object::Object(World& world, std::string name, Object* parent) : Name(std::move(name)), _world(&world), _parent(parent)
{
    if (parent)
    {
        _active = parent->_active;
        _layer = parent->_layer;
    }
}

Object::~Object() = default;

Object& Object::AddChild(std::string name)
{
    _children.push_back(std::unique_ptr<Object>(new Object(*_world, std::move(name), this)));
    return *_children.back();
}

void Object::SetParent(Object* parent)
{
    if (parent == _parent)
        return;
    auto& from = _parent ? _parent->_children : _world->_roots;
    auto& to = parent ? parent->_children : _world->_roots;
    const auto place = std::find_if(from.begin(), from.end(), [&](const auto& o) { return o.get() == this; });
    auto self = std::move(*place);
    from.erase(place);
    to.push_back(std::move(self));
    _parent = parent;
    MarkMoved();
    RefreshActive();
}

Object* Object::Find(std::string_view name)
{
    if (Name == name)
        return this;
    for (const auto& child : _children)
        if (Object* found = child->Find(name))
            return found;
    return nullptr;
}

void Object::SetActive(bool active)
{
    if (_activeSelf == active)
        return;
    _activeSelf = active;
    RefreshActive();
}

void Object::RefreshActive()
{
    const bool active = _activeSelf && (!_parent || _parent->_active);
    if (active == _active)
        return;
    _active = active;
    for (size_t i = 0; i < _components.size(); ++i)
    {
        Component& component = *_components[i];
        if (component._enabled && component._live != active)
        {
            component._live = active;
            component.LiveChanged();
        }
    }
    for (size_t i = 0; i < _children.size(); ++i)
        _children[i]->RefreshActive();
}

void Object::SetLocalPosition(const Vec3& position)
{
    _localPosition = position;
    MarkMoved();
}

void Object::SetLocalRotation(const Quat& rotation)
{
    _localRotation = rotation;
    MarkMoved();
}

void Object::SetLocalScale(const Vec3& scale)
{
    _localScale = scale;
    MarkMoved();
}

void Object::SetLocalPose(const Vec3& position, const Quat& rotation)
{
    _localPosition = position;
    _localRotation = rotation;
    MarkMoved();
}

void Object::MarkMoved()
{
    if (_moved)
        return;
    _moved = true;
    for (const auto& component : _components)
        if (component->_hooks & HookPose)
            component->PoseChanged();
    for (const auto& child : _children)
        child->MarkMoved();
}

const Mat4& Object::LocalToWorld() const
{
    if (_moved)
    {
        const Mat4 local = Compose(_localPosition, _localRotation, _localScale);
        _localToWorld = _parent ? _parent->LocalToWorld() * local : local;
        _moved = false;
    }
    return _localToWorld;
}

Mat4 Object::WorldToLocal() const
{
    return glm::inverse(LocalToWorld());
}

Quat Object::Rotation() const
{
    return _parent ? _parent->Rotation() * _localRotation : _localRotation;
}

void Object::SetPosition(const Vec3& position)
{
    SetLocalPosition(_parent ? TransformPoint(_parent->WorldToLocal(), position) : position);
}

void Object::SetRotation(const Quat& rotation)
{
    SetLocalRotation(_parent ? glm::inverse(_parent->Rotation()) * rotation : rotation);
}

void Object::SetPose(const Vec3& position, const Quat& rotation)
{
    SetRotation(rotation);
    SetPosition(position);
}

void Object::Attach(std::unique_ptr<Component> owned, uint8_t hooks)
{
    Component& component = *owned;
    component._owner = this;
    component._hooks = hooks;
    component._live = component._enabled && _active;
    _components.push_back(std::move(owned));
    _world->Enrol(component, (hooks & HookStart) != 0, (hooks & HookUpdate) != 0, (hooks & HookLate) != 0);
    component.Created();
}

void Object::Remove(Component& component)
{
    const auto place = std::find_if(_components.begin(), _components.end(), [&](const auto& c) { return c.get() == &component; });
    if (place == _components.end())
        return;
    component._live = false;
    component.Destroyed();
    const auto again = std::find_if(_components.begin(), _components.end(), [&](const auto& c) { return c.get() == &component; });
    _components.erase(again);
}

void Object::EndComponents()
{
    if (_dying)
        return;
    _dying = true;
    for (size_t i = 0; i < _children.size(); ++i)
        _children[i]->EndComponents();
    for (size_t i = 0; i < _components.size(); ++i)
        _components[i]->Destroyed();
}

void Object::Destroy()
{
    _world->_doomed.push_back(*this);
}

void Object::DestroyNow()
{
    if (_dying)
        return;
    EndComponents();
    auto& siblings = _parent ? _parent->_children : _world->_roots;
    const auto place = std::find_if(siblings.begin(), siblings.end(), [&](const auto& o) { return o.get() == this; });
    const auto self = std::move(*place);
    siblings.erase(place);
}

}
