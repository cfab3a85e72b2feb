/*
 * Moves one body over the navigation mesh and times its thinking, its fall and its disappearance.
 * The owner calls NextThought each step and answers a returned time with Go or Stop.
 */
#include "games/survival/session/server/Creature.h"

namespace Zuvo::Games::Survival
{

// Id 7 starts at 2 * 0.04 = 0.08 s, so its first thought is due 0.12 s later.
Creature::Creature(Object& body, const Gait& gait, int id)
    : _agent(body.Add<NavigationAgent>()), _sinceThought(static_cast<float>(id % 5) * 0.04f)
{
    SetGait(gait);
    _agent->Warp(body.Position());
}

void Creature::SetGait(const Gait& gait)
{
    _agent->Radius = gait.Radius;
    _agent->Height = gait.Height;
    _agent->AngularSpeed = gait.AngularSpeed;
    _agent->Acceleration = gait.Acceleration;
    _agent->StoppingDistance = gait.StoppingDistance;
    _agent->Avoidance = gait.Avoidance;
    _agent->SlipsThrough = gait.SlipsThrough;
}

float Creature::Yaw() const
{
    return HeadingOf(Body().ForwardAxis());
}

std::optional<Vec3> Creature::Way() const
{
    const Vec3 corner = _agent->HasPath() ? _agent->SteeringTarget() : Position();
    if (DistanceXZ(Position(), corner) < 0.1f)
        return std::nullopt;
    return Platform::Logic::Flat::DirectionXZ(Position(), corner);
}

std::optional<float> Creature::NextThought(float dt)
{
    if (_gone)
        return std::nullopt;
    if (_falling)
    {
        *_falling -= dt;
        if (*_falling < 0)
            Vanish();
        return std::nullopt;
    }
    _sinceThought += dt;
    if (_sinceThought < ThinkSeconds)
        return std::nullopt;
    // Hands out the whole time gathered: steps of 0.03 s give 0.21 on the seventh.
    return std::exchange(_sinceThought, 0.0f);
}

void Creature::Go(const Vec3& goal, float speed, float sameGoal)
{
    if (!_agent->IsOnMesh())
        return;
    _agent->Resume();
    _agent->Speed = speed;
    // Measured from the last goal sent, so small moves add up: two of 0.5 m make 1.0, which is a
    // new way.
    if (_goal && glm::distance(*_goal, goal) <= sameGoal)
        return;
    _goal = goal;
    _agent->SetDestination(goal);
}

void Creature::Stop()
{
    _agent->Stop();
}

void Creature::Die()
{
    Stop();
    _falling = FallSeconds;
}

void Creature::Vanish()
{
    _gone = true;
    Body().SetActive(false);
}

void Creature::ComeBack(const Vec3& place)
{
    _gone = false;
    // Left in place, the spent countdown would make it vanish again at the next step.
    _falling.reset();
    _goal.reset();
    Body().SetActive(true);
    _agent->Warp(place);
}

}
