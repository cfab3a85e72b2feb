/*
 * Keeps an agent in the crowd of the mesh it stands on. Warp puts it in, whether called directly
 * or by LiveChanged when the mesh is underfoot; it is taken out when it stops being live or is
 * destroyed. SetDestination only notes the goal, which the crowd takes up in its next update.
 */
#include "engine/navigation/NavigationAgent.h"

#include "engine/navigation/AgentCrowd.h"

namespace Zuvo
{

bool NavigationAgent::IsOnMesh() const
{
    return _index >= 0;
}

bool NavigationAgent::Warp(const Vec3& position)
{
    constexpr float Nearby = 2.0f;
    NavigationMesh* mesh = NavigationMesh::In(InWorld());
    const std::optional<Vec3> place = mesh && IsLive() ? mesh->FindNearest(position, Nearby) : std::nullopt;
    if (!place)
        return false;
    if (IsOnMesh())
        _mesh->Agents().Remove(*this);
    if (!mesh->Agents().Add(*this, *place))
        return false;
    _mesh = mesh;
    // The former goal is dropped, so the agent stands here until the next SetDestination.
    _goal = *place;
    _goalIsNew = false;
    Owner().SetPosition(*place);
    return true;
}

void NavigationAgent::SetDestination(const Vec3& goal)
{
    if (!IsOnMesh())
        return;
    _goal = goal;
    _goalIsNew = true;
}

bool NavigationAgent::HasPath() const
{
    return IsOnMesh() && _mesh->Agents().StateOf(*this).ncorners > 0;
}

Vec3 NavigationAgent::SteeringTarget() const
{
    if (!HasPath())
        return Owner().Position();
    const float* corner = _mesh->Agents().StateOf(*this).cornerVerts;
    return {corner[0], corner[1], corner[2]};
}

Vec3 NavigationAgent::Velocity() const
{
    if (!IsOnMesh())
        return Zero;
    const float* velocity = _mesh->Agents().StateOf(*this).vel;
    return {velocity[0], velocity[1], velocity[2]};
}

void NavigationAgent::LiveChanged()
{
    if (!IsLive())
    {
        if (IsOnMesh())
            _mesh->Agents().Remove(*this);
        return;
    }
    // Warp by itself reaches 2 m, which would pull an agent aside when it is merely enabled.
    constexpr float UnderFoot = 0.5f;
    NavigationMesh* mesh = NavigationMesh::In(InWorld());
    const Vec3 place = Owner().Position();
    if (mesh && mesh->FindNearest(place, UnderFoot))
        Warp(place);
}

void NavigationAgent::Destroyed()
{
    if (IsOnMesh())
        _mesh->Agents().Remove(*this);
}

}
