#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/physics/CollisionMesh.h"
#include "engine/physics/Solid.h"
#include "engine/world/Component.h"
#include "engine/world/Object.h"

struct btDbvtNode;

namespace Zuvo
{

class Collider;

struct RayHit
{
    Collider* Target;
    Vec3 Point;
    float Distance;
};

/// One of the solids near a body, with the place it was asked from as the origin.
struct NearSolid
{
    SolidShape Shape;
    Bounds Box;
    Collider* Of;
};

/// Something solid, at its object's place and scale. What was made, moved, switched or reshaped counts in the very next
/// query or character move.
class Collider : public Component
{
public:
    /// Stops nobody, and is found only by rays that ask for triggers.
    bool IsTrigger = false;

    /// The box around it in the world.
    const Bounds& WorldBounds() const;
    /// Against this collider alone, whatever its layer; none while it is off. The direction needs no length.
    std::optional<RayHit> Ray(const Vec3& origin, const Vec3& direction, float length) const;

    /// Triangles of its surface in the world, three corners each, for baking: round shapes come with few corners.
    virtual void Triangulate(std::vector<Vec3>& corners) const = 0;
    /// Has no dents, so that between two of its points all is solid.
    virtual bool IsConvex() const { return true; }

    void Created() override { MarkChanged(); }
    void LiveChanged() override { MarkChanged(); }
    void PoseChanged() override { MarkChanged(); }
    void Destroyed() override;

protected:
    void MarkChanged();

private:
    friend class Physics;

    /// Finds its shape at the object's present place; returns the box around it.
    virtual Bounds Settle() = 0;
    virtual void Collect(const Bounds& region, const Vec3& origin, std::vector<NearSolid>& solids) = 0;
    virtual std::optional<float> FindRayHit(const Vec3& origin, const Vec3& way) const = 0;

    Bounds _bounds;
    btDbvtNode* _leaf = nullptr;
    bool _changed = false;
};

class BoxCollider final : public Collider
{
public:
    explicit BoxCollider(const Vec3& size = One, const Vec3& center = Zero) : _size(size), _center(center) {}

    const Vec3& Size() const { return _size; }
    const Vec3& Center() const { return _center; }
    void Set(const Vec3& size, const Vec3& center = Zero);

    void Triangulate(std::vector<Vec3>& corners) const override;

private:
    Bounds Settle() override;
    void Collect(const Bounds& region, const Vec3& origin, std::vector<NearSolid>& solids) override;
    std::optional<float> FindRayHit(const Vec3& origin, const Vec3& way) const override;

    Vec3 _size, _center;
    SolidBox _solid{};
};

/// Along the object's y axis. The height includes the caps and is never less than the diameter.
class CapsuleCollider : public Collider
{
public:
    explicit CapsuleCollider(float radius = 0.5f, float height = 2.0f, const Vec3& center = Zero)
        : _radius(radius), _height(height), _center(center)
    {
    }

    float Radius() const { return _radius; }
    float Height() const { return _height; }
    const Vec3& Center() const { return _center; }
    void Set(float radius, float height, const Vec3& center = Zero);

    void Triangulate(std::vector<Vec3>& corners) const override;

private:
    Bounds Settle() override;
    void Collect(const Bounds& region, const Vec3& origin, std::vector<NearSolid>& solids) override;
    std::optional<float> FindRayHit(const Vec3& origin, const Vec3& way) const override;

    float _radius, _height;
    Vec3 _center;
    SolidCapsule _solid{};
};

/// Uneven scale makes it as large as its largest side: give uneven rocks a mesh.
class SphereCollider final : public Collider
{
public:
    explicit SphereCollider(float radius = 0.5f, const Vec3& center = Zero) : _radius(radius), _center(center) {}

    float Radius() const { return _radius; }
    const Vec3& Center() const { return _center; }
    void Set(float radius, const Vec3& center = Zero);

    void Triangulate(std::vector<Vec3>& corners) const override;

private:
    Bounds Settle() override;
    void Collect(const Bounds& region, const Vec3& origin, std::vector<NearSolid>& solids) override;
    std::optional<float> FindRayHit(const Vec3& origin, const Vec3& way) const override;

    float _radius;
    Vec3 _center;
    SolidCapsule _solid{};
};

/// Any shape: prisms, rocks, terrain. Uneven scale is exact. Without a mesh it is nowhere.
class MeshCollider final : public Collider
{
public:
    explicit MeshCollider(std::shared_ptr<const CollisionMesh> mesh = nullptr) : _mesh(std::move(mesh)) {}

    const std::shared_ptr<const CollisionMesh>& Mesh() const { return _mesh; }
    void SetMesh(std::shared_ptr<const CollisionMesh> mesh);

    void Triangulate(std::vector<Vec3>& corners) const override;
    bool IsConvex() const override { return _mesh && _mesh->IsConvex(); }

private:
    Bounds Settle() override;
    void Collect(const Bounds& region, const Vec3& origin, std::vector<NearSolid>& solids) override;
    std::optional<float> FindRayHit(const Vec3& origin, const Vec3& way) const override;

    std::shared_ptr<const CollisionMesh> _mesh;
    Mat4 _toWorld{1.0f}, _toLocal{1.0f};
    bool _mirrored = false;
};

}
