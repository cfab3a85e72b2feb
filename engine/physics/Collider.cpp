/*
 * Keeps each collider's shape in world space and hands it out as solids for moves, ray hits and
 * triangles for baking. A change only flags the collider and queues it with Physics; Settle later
 * works out the shape and its box from the object's place. Ray and Triangulate therefore call
 * WorldBounds before they read the shape, since that is what brings it up to date. Solids are
 * given relative to the asker's origin, while rays and triangles stay in world coordinates.
 */
#include "engine/physics/Collider.h"

#include <array>

#include "engine/physics/Physics.h"

namespace Zuvo
{

namespace
{

/// What a matrix scales each of the object's axes by.
Vec3 ScaleOf(const Mat4& place)
{
    // Lengths have no sign, so a mirrored axis counts like a plain one: a scale of -2 gives 2.
    return {glm::length(Vec3(place[0])), glm::length(Vec3(place[1])), glm::length(Vec3(place[2]))};
}

Bounds BoundsOf(const SolidCapsule& capsule)
{
    return {glm::min(capsule.A, capsule.B) - Vec3(capsule.Radius), glm::max(capsule.A, capsule.B) + Vec3(capsule.Radius)};
}

Bounds Moved(const Bounds& box, const Vec3& way)
{
    return {box.Min + way, box.Max + way};
}

NearSolid Seen(const SolidCapsule& capsule, const Bounds& bounds, const Vec3& origin, Collider& collider)
{
    return {SolidCapsule{capsule.A - origin, capsule.B - origin, capsule.Radius}, Moved(bounds, -origin), &collider};
}

/// Eight corners around, half-way rings on the caps.
void TriangulateCapsule(const SolidCapsule& capsule, std::vector<Vec3>& corners)
{
    constexpr int Around = 8;
    const Vec3 axis = capsule.A == capsule.B ? Up : glm::normalize(capsule.B - capsule.A);
    // The cross product of parallel vectors is zero and can't be normalized, so an axis close to
    // vertical is crossed with Right instead of Up.
    const Vec3 side = glm::normalize(glm::cross(axis, std::abs(axis.y) < 0.9f ? Up : Right));
    const Vec3 front = glm::cross(axis, side);

    struct Ring
    {
        Vec3 Center;
        float Radius;
    };
    // The 45° point of the cap is as far out as it is along the axis: for a radius of 0.5 both are
    // 0.354, which puts the ring on the round surface.
    const float half = capsule.Radius * std::numbers::sqrt2_v<float> / 2.0f;
    const std::array<Ring, 6> rings{{{capsule.A - axis * capsule.Radius, 0.0f},
                                     {capsule.A - axis * half, half},
                                     {capsule.A, capsule.Radius},
                                     {capsule.B, capsule.Radius},
                                     {capsule.B + axis * half, half},
                                     {capsule.B + axis * capsule.Radius, 0.0f}}};
    const auto at = [&](const Ring& ring, int i)
    {
        // The remainder brings the ninth corner back to angle 0, so the seam closes on exactly the
        // same point.
        const float angle = 2.0f * Pi * static_cast<float>(i % Around) / Around;
        return ring.Center + (side * std::cos(angle) + front * std::sin(angle)) * ring.Radius;
    };
    // Six rings make five bands of 16 triangles, 240 corners in all, wound so that cross(b - a, c
    // - a) points outwards. At the tips, and between the middle rings of a sphere, some triangles
    // have no area.
    for (size_t r = 0; r + 1 < rings.size(); ++r)
        for (int i = 0; i < Around; ++i)
        {
            const Vec3 a = at(rings[r], i), b = at(rings[r], i + 1), c = at(rings[r + 1], i), d = at(rings[r + 1], i + 1);
            corners.insert(corners.end(), {a, b, c, b, d, c});
        }
}

}

const Bounds& Collider::WorldBounds() const
{
    Collider& self = const_cast<Collider&>(*this);
    if (_changed)
        Physics::In(InWorld()).Refresh(self);
    // While the collider is off, shape and box are worked out again on every call, whatever the
    // flag says.
    if (!IsLive())
        self._bounds = self.Settle();
    return _bounds;
}

std::optional<RayHit> Collider::Ray(const Vec3& origin, const Vec3& direction, float length) const
{
    if (!IsLive())
        return std::nullopt;
    WorldBounds();
    const Vec3 along = Normalize(direction);
    // What comes back is a fraction of the whole way: 0.25 of a length of 20 is a hit at distance
    // 5.
    const std::optional<float> fraction = FindRayHit(origin, along * length);
    if (!fraction)
        return std::nullopt;
    return RayHit{const_cast<Collider*>(this), origin + along * (length * *fraction), length * *fraction};
}

void Collider::Destroyed()
{
    Physics::In(InWorld()).Forget(*this);
}

void Collider::MarkChanged()
{
    // The flag also means "already queued", so several changes before the next refresh add a
    // single entry to the list.
    if (std::exchange(_changed, true))
        return;
    Physics::In(InWorld())._changed.push_back(this);
}

void BoxCollider::Set(const Vec3& size, const Vec3& center)
{
    _size = size;
    _center = center;
    MarkChanged();
}

Bounds BoxCollider::Settle()
{
    const Mat4& place = Owner().LocalToWorld();
    const glm::mat3 axes = glm::mat3_cast(Owner().Rotation());
    // The scale goes into the half sizes and the axes keep unit length: a size of 2 at scale 3
    // gives a half size of 3. A negative size counts as positive.
    _solid = {TransformPoint(place, _center), axes, glm::abs(_size) * ScaleOf(place) * 0.5f};
    // Each axis adds its share to the reach in x, y and z. A cube with half size 1, turned 45°
    // about y, reaches 0.707 + 0.707 = 1.414 in x.
    const Vec3 reach = glm::abs(axes[0]) * _solid.Half.x + glm::abs(axes[1]) * _solid.Half.y + glm::abs(axes[2]) * _solid.Half.z;
    return {_solid.Center - reach, _solid.Center + reach};
}

void BoxCollider::Collect(const Bounds&, const Vec3& origin, std::vector<NearSolid>& solids)
{
    solids.push_back({SolidBox{_solid.Center - origin, _solid.Axes, _solid.Half}, Moved(WorldBounds(), -origin), this});
}

std::optional<float> BoxCollider::FindRayHit(const Vec3& origin, const Vec3& way) const
{
    // The member hides the free function of the same name, so the namespace has to be spelled out.
    return Zuvo::FindRayHit(origin, way, _solid);
}

void BoxCollider::Triangulate(std::vector<Vec3>& corners) const
{
    WorldBounds();
    for (int axis = 0; axis < 3; ++axis)
        for (const float side : {-1.0f, 1.0f})
        {
            const Vec3 out = _solid.Axes[axis] * (_solid.Half[axis] * side);
            const Vec3 u = _solid.Axes[(axis + 1) % 3] * _solid.Half[(axis + 1) % 3];
            // Turning v with the side keeps both opposite faces wound outwards; with v fixed, one
            // of them would face inwards.
            const Vec3 v = _solid.Axes[(axis + 2) % 3] * (_solid.Half[(axis + 2) % 3] * side);
            const Vec3 middle = _solid.Center + out;
            const Vec3 a = middle - u - v, b = middle + u - v, c = middle + u + v, d = middle - u + v;
            corners.insert(corners.end(), {a, b, c, a, c, d});
        }
}

void CapsuleCollider::Set(float radius, float height, const Vec3& center)
{
    _radius = radius;
    _height = height;
    _center = center;
    MarkChanged();
}

Bounds CapsuleCollider::Settle()
{
    const Mat4& place = Owner().LocalToWorld();
    const Vec3 scale = ScaleOf(place);
    const float radius = _radius * std::max(scale.x, scale.z);
    const Vec3 center = TransformPoint(place, _center);
    // From the center to the middle of a cap: a height of 1.8 and a radius of 0.35 give 0.55. When
    // the scaled height is less than the diameter this stops at 0, and the capsule becomes a
    // sphere.
    const Vec3 toEnd = Owner().Rotation() * Up * std::max(_height * scale.y * 0.5f - radius, 0.0f);
    _solid = {center - toEnd, center + toEnd, radius};
    return BoundsOf(_solid);
}

void CapsuleCollider::Collect(const Bounds&, const Vec3& origin, std::vector<NearSolid>& solids)
{
    solids.push_back(Seen(_solid, WorldBounds(), origin, *this));
}

std::optional<float> CapsuleCollider::FindRayHit(const Vec3& origin, const Vec3& way) const
{
    return Zuvo::FindRayHit(origin, way, _solid);
}

void CapsuleCollider::Triangulate(std::vector<Vec3>& corners) const
{
    WorldBounds();
    TriangulateCapsule(_solid, corners);
}

void SphereCollider::Set(float radius, const Vec3& center)
{
    _radius = radius;
    _center = center;
    MarkChanged();
}

Bounds SphereCollider::Settle()
{
    const Mat4& place = Owner().LocalToWorld();
    const Vec3 scale = ScaleOf(place), center = TransformPoint(place, _center);
    // A sphere is a capsule with both ends in one place, so it shares the capsule's bounds, ray
    // and triangle code.
    _solid = {center, center, _radius * std::max({scale.x, scale.y, scale.z})};
    return BoundsOf(_solid);
}

void SphereCollider::Collect(const Bounds&, const Vec3& origin, std::vector<NearSolid>& solids)
{
    solids.push_back(Seen(_solid, WorldBounds(), origin, *this));
}

std::optional<float> SphereCollider::FindRayHit(const Vec3& origin, const Vec3& way) const
{
    return Zuvo::FindRayHit(origin, way, _solid);
}

void SphereCollider::Triangulate(std::vector<Vec3>& corners) const
{
    WorldBounds();
    TriangulateCapsule(_solid, corners);
}

void MeshCollider::SetMesh(std::shared_ptr<const CollisionMesh> mesh)
{
    _mesh = std::move(mesh);
    MarkChanged();
}

Bounds MeshCollider::Settle()
{
    _toWorld = Owner().LocalToWorld();
    _toLocal = glm::inverse(_toWorld);
    const float volume = glm::determinant(_toWorld);
    // An odd number of negative scales turns triangles inside out: (-1, 1, 1) has a negative
    // determinant, (-1, -1, 1) has not.
    _mirrored = volume < 0.0f;
    return _mesh && !_mesh->Indices().empty() && volume != 0.0f ? _mesh->LocalBounds().Transformed(_toWorld) : Bounds{};
}

void MeshCollider::Collect(const Bounds& region, const Vec3& origin, std::vector<NearSolid>& solids)
{
    // All mesh colliders share this list, so Collect must not run on two threads at once. A mesh
    // has to be set before it is called.
    static std::vector<uint32_t> triangles;    // kept, so that moves allocate nothing
    triangles.clear();
    // The tree lies in the mesh's own space, so the region is taken there first.
    _mesh->FindNear(region.Transformed(_toLocal), triangles);
    const auto corner = [&](uint32_t index) { return TransformPoint(_toWorld, _mesh->Positions()[index]) - origin; };
    const std::vector<uint32_t>& indices = _mesh->Indices();
    for (const uint32_t first : triangles)
    {
        const Vec3 a = corner(indices[first]);
        // Swapping two corners of a mirrored triangle makes its normal point out of the surface
        // again.
        const Vec3 b = corner(indices[first + (_mirrored ? 2 : 1)]), c = corner(indices[first + (_mirrored ? 1 : 2)]);
        Bounds box;
        box.Grow(a);
        box.Grow(b);
        box.Grow(c);
        solids.push_back({SolidTriangle{a, b, c, glm::normalize(glm::cross(b - a, c - a))}, box, this});
    }
}

std::optional<float> MeshCollider::FindRayHit(const Vec3& origin, const Vec3& way) const
{
    // The way is not normalized after the transform, so the fraction holds in both spaces: at
    // scale 2 a way of 10 becomes 5, and a hit at 2 of those is 0.4, or 4 in the world.
    return _mesh ? _mesh->FindRayHit(TransformPoint(_toLocal, origin), TransformVector(_toLocal, way)) : std::nullopt;
}

void MeshCollider::Triangulate(std::vector<Vec3>& corners) const
{
    WorldBounds();
    if (!_mesh)
        return;
    // The list may already hold triangles of other colliders; only those added from here on may be
    // swapped.
    const size_t start = corners.size();
    for (const uint32_t index : _mesh->Indices())
        corners.push_back(TransformPoint(_toWorld, _mesh->Positions()[index]));
    if (_mirrored)
        for (size_t i = start; i < corners.size(); i += 3)
            std::swap(corners[i + 1], corners[i + 2]);
}

}
