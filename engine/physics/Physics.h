#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/physics/Collider.h"
#include "engine/physics/Layers.h"
#include "engine/world/World.h"

namespace Zuvo
{

enum class Triggers : uint8_t
{
    Ignore,
    Include
};

/// What is solid in a world, to be asked by anybody at any time. Nothing here moves by itself: there is no step.
///
/// Masks say which layers count. A cast that starts inside a collider passes out of it unseen, as eyes sit inside bodies.
/// Directions need no length of 1; one of length 0 hits nothing.
class Physics
{
public:
    ~Physics();

    static Physics& In(World& world = World::Current());

    /// The nearest hit.
    std::optional<RayHit> Ray(const Vec3& origin, const Vec3& direction, float length, LayerMask mask,
                              Triggers triggers = Triggers::Ignore);
    /// Whether anything stands between two points.
    bool IsBlocked(const Vec3& from, const Vec3& to, LayerMask mask, Triggers triggers = Triggers::Ignore);
    /// Every collider along the ray, in no order. The list is emptied first: keep it, and nothing is allocated.
    void RayAll(const Vec3& origin, const Vec3& direction, float length, LayerMask mask, std::vector<RayHit>& hits,
                Triggers triggers = Triggers::Ignore);
    /// The nearest hit of a moving ball. `Distance` is how far the ball gets, `Point` where it touches.
    std::optional<RayHit> SweepSphere(const Vec3& origin, float radius, const Vec3& direction, float length, LayerMask mask,
                                      Triggers triggers = Triggers::Ignore);

    /// For characters: what a body of that layer can bump into near a place, with `origin` as the new origin. Valid until the
    /// next call.
    const std::vector<NearSolid>& FindSolids(const Bounds& region, const Vec3& origin, const Collider& body);

private:
    friend class Collider;
    struct Tree;

    Physics();
    void Refresh();
    void Refresh(Collider& collider);
    void Forget(Collider& collider);
    template <typename Counts>
    const std::vector<NearSolid>& Collect(const Bounds& region, const Vec3& origin, const Counts& counts);
    /// Calls it for colliders whose bounds the ray touches: (collider) → whether to go on.
    template <typename Visit>
    void AlongRay(const Vec3& origin, const Vec3& way, LayerMask mask, Triggers triggers, const Visit& visit);

    std::unique_ptr<Tree> _tree;
    std::vector<Collider*> _changed;
    std::vector<NearSolid> _near;
};

}
