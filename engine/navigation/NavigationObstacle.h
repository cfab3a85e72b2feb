#pragma once

#include "base/Math.h"
#include "engine/navigation/NavigationMesh.h"

namespace Zuvo
{

/// A box in the way of agents, at its object's place and heading.
///
/// One that carves closes the ground under it: paths lead around, or end. One that doesn't is not known to paths: they lead
/// through it, and agents are held up in front of it. That is how a siege finds its barricade.
class NavigationObstacle final : public Component
{
public:
    explicit NavigationObstacle(const Vec3& size = One, const Vec3& center = Zero, bool carves = false)
        : _size(size), _center(center), _carves(carves)
    {
    }

    const Vec3& Size() const { return _size; }
    const Vec3& Center() const { return _center; }
    bool Carves() const { return _carves; }
    void Set(const Vec3& size, const Vec3& center, bool carves);

    void Created() override { MarkChanged(); }
    void LiveChanged() override { MarkChanged(); }
    void PoseChanged() override { MarkChanged(); }
    void Destroyed() override;

private:
    friend class NavigationMesh;
    friend class AgentCrowd;

    void MarkChanged();

    Vec3 _size, _center;
    bool _carves;
    unsigned _hole = 0;    // in the mesh's ground, while it carves one
};

}
