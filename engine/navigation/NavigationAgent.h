#pragma once

#include "engine/navigation/NavigationMesh.h"

namespace Zuvo
{

/// How hard an agent looks for a way around others.
enum class AvoidanceQuality : uint8_t
{
    None,
    Low,
    High
};

/// Walks its object over the world's NavigationMesh, around corners and other agents, and turns it the way it goes.
/// Colliders mean nothing to it.
///
/// An agent that is not on the mesh stands still and ignores every order until it is warped onto it. When it is enabled near
/// enough to the mesh it steps onto it by itself.
class NavigationAgent final : public Component
{
public:
    float Speed = 3.5f;               ///< m/s at most.
    float Acceleration = 8.0f;        ///< m/s².
    float AngularSpeed = 120.0f;      ///< Degrees a second.
    float StoppingDistance = 0.0f;    ///< Metres from the goal at which it stops.
    float Radius = 0.5f;              ///< Others keep out of it. The ground it can use is baked for one size.
    float Height = 2.0f;
    AvoidanceQuality Avoidance = AvoidanceQuality::High;
    bool SlipsThrough = false;        ///< Obstacles that don't carve don't hold it up.
    bool AutoBraking = true;          ///< Slows down before the goal; without it, it runs past and comes back.

    bool IsOnMesh() const;
    /// Puts it down there, or nearby on the mesh; false, and no change, when there is none.
    bool Warp(const Vec3& position);

    /// Where to go, until there is another goal. The way may end early: see `NavigationPath`.
    void SetDestination(const Vec3& goal);
    const Vec3& Destination() const { return _goal; }
    /// Stops where it is and keeps its goal.
    void Stop() { _stopped = true; }
    void Resume() { _stopped = false; }
    bool IsStopped() const { return _stopped; }

    bool HasPath() const;
    /// The next corner of its path, or its own place without one.
    Vec3 SteeringTarget() const;
    Vec3 Velocity() const;

    void Created() override { LiveChanged(); }
    void LiveChanged() override;
    void Destroyed() override;

private:
    friend class AgentCrowd;

    Ref<NavigationMesh> _mesh;    // that it stands on
    int _index = -1;              // in its crowd
    Vec3 _goal = Zero;
    bool _goalIsNew = false;
    bool _stopped = false;
};

}
