#pragma once

#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "base/Math.h"
#include "engine/world/Component.h"

namespace Zuvo
{

/// A thing in the world: a name, a layer, a place, components, and children in the order they were made. Its parent owns
/// it, the scene owns those without one. Names are data: tools and animations find parts by them.
class Object final : public Tracked
{
public:
    ~Object();

    std::string Name;
    /// Found as the main camera's object; the gameplay camera sets it.
    bool IsMainCamera = false;

    World& InWorld() const { return *_world; }

    // Tree
    Object& AddChild(std::string name);
    Object* Parent() const { return _parent; }
    /// Moves it below another parent, or to the top of the scene: its local place is kept, its place in the world is not.
    void SetParent(Object* parent);
    size_t ChildCount() const { return _children.size(); }
    Object& Child(size_t index) const { return *_children[index]; }
    /// The first of that name in the whole subtree, itself included.
    Object* Find(std::string_view name);

    // Activity
    void SetActive(bool active);
    bool IsActiveSelf() const { return _activeSelf; }
    /// Active together with all its parents.
    bool IsActive() const { return _active; }

    /// Index from Layers (engine/physics); 0 is the default layer, which counts as solid.
    int Layer() const { return _layer; }
    void SetLayer(int layer) { _layer = layer; }

    // Place, relative to the parent
    const Vec3& LocalPosition() const { return _localPosition; }
    const Quat& LocalRotation() const { return _localRotation; }
    const Vec3& LocalScale() const { return _localScale; }
    void SetLocalPosition(const Vec3& position);
    void SetLocalRotation(const Quat& rotation);
    void SetLocalScale(const Vec3& scale);
    void SetLocalPose(const Vec3& position, const Quat& rotation);

    // Place in the world
    Vec3 Position() const { return Vec3(LocalToWorld()[3]); }
    Quat Rotation() const;
    void SetPosition(const Vec3& position);
    void SetRotation(const Quat& rotation);
    void SetPose(const Vec3& position, const Quat& rotation);
    const Mat4& LocalToWorld() const;
    Mat4 WorldToLocal() const;
    Vec3 ForwardAxis() const { return Rotation() * Forward; }

    // Components
    template <typename T, typename... Args>
    T& Add(Args&&... args)
    {
        auto component = std::make_unique<T>(std::forward<Args>(args)...);
        T& added = *component;
        Attach(std::move(component), HooksOf<T>());
        return added;
    }
    /// The first component of that kind on this object, or none.
    template <typename T>
    T* Get() const
    {
        for (const auto& component : _components)
            if (T* found = dynamic_cast<T*>(component.get()))
                return found;
        return nullptr;
    }
    /// On this object or the nearest parent that has one.
    template <typename T>
    T* GetInParents() const
    {
        for (const Object* at = this; at; at = at->_parent)
            if (T* found = at->Get<T>())
                return found;
        return nullptr;
    }
    /// Calls it for every component of that kind in the subtree, inactive objects included.
    template <typename T, typename Call>
    void ForEach(const Call& call) const
    {
        for (size_t i = 0; i < _components.size(); ++i)
            if (T* found = dynamic_cast<T*>(_components[i].get()))
                call(*found);
        for (size_t i = 0; i < _children.size(); ++i)
            _children[i]->template ForEach<T>(call);
    }
    template <typename T>
    T* GetBelow() const
    {
        if (T* found = Get<T>())
            return found;
        for (const auto& child : _children)
            if (T* found = child->template GetBelow<T>())
                return found;
        return nullptr;
    }
    void Remove(Component& component);

    /// At the end of the frame, with its children. Until then it is still found, counted and drawn: deactivate it first
    /// where that matters.
    void Destroy();
    void DestroyNow();

private:
    friend class World;
    friend class Component;

    enum Hook : uint8_t
    {
        HookStart = 1,
        HookUpdate = 2,
        HookLate = 4,
        HookPose = 8
    };

    /// Which hooks a component's type has of its own, so that the others are never called.
    template <typename T>
    static constexpr uint8_t HooksOf()
    {
        using Plain = void (Component::*)();
        return (std::is_same_v<decltype(&T::Started), Plain> ? 0 : HookStart) |
               (std::is_same_v<decltype(&T::Update), Plain> ? 0 : HookUpdate) |
               (std::is_same_v<decltype(&T::LateUpdate), Plain> ? 0 : HookLate) |
               (std::is_same_v<decltype(&T::PoseChanged), Plain> ? 0 : HookPose);
    }

    Object(World& world, std::string name, Object* parent);
    void Attach(std::unique_ptr<Component> component, uint8_t hooks);
    void MarkMoved();
    void RefreshActive();
    void EndComponents();

    World* _world;
    Object* _parent;
    std::vector<std::unique_ptr<Object>> _children;
    std::vector<std::unique_ptr<Component>> _components;

    Vec3 _localPosition = Zero;
    Quat _localRotation = NoRotation;
    Vec3 _localScale = One;
    mutable Mat4 _localToWorld{1.0f};
    /// True for all below as well, so that marking stops at the first that is.
    mutable bool _moved = true;

    int _layer = 0;
    bool _activeSelf = true;
    bool _active = true;
    bool _kept = false;
    bool _dying = false;
};

}
