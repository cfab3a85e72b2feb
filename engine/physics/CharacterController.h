#pragma once

#include "engine/physics/CapsuleMove.h"

namespace Zuvo
{

/// Moves its object as an upright body that collides. Queries find it like any other collider.
///
/// It has no speed, gravity or memory of its own: the same move from the same place among the same colliders gives the same
/// result on every machine, so steps can be replayed. To teleport, disable it, place the object and enable it again.
class CharacterController final : public CapsuleCollider
{
public:
    explicit CharacterController(const CharacterBody& body = {})
        : CapsuleCollider(body.Radius, body.Height, Up * (body.Height * 0.5f)), _body(body)
    {
    }

    /// Sweeps, slides, climbs steps, and places the object. Does nothing while disabled.
    void Move(const Vec3& displacement);
    /// Whether the last move touched walkable ground.
    bool IsGrounded() const { return _grounded; }

private:
    CharacterBody _body;
    bool _grounded = false;
};

}
