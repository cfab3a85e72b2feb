/*
 * The displacement runs through CapsuleMove in coordinates whose origin is the object's position,
 * so the feet it ends with are the offset to add to that position.
 */
#include "engine/physics/CharacterController.h"

#include "engine/physics/Physics.h"

namespace Zuvo
{

void CharacterController::Move(const Vec3& displacement)
{
    if (!IsLive())
        return;
    const Vec3 start = Owner().Position();
    const Bounds reach = CapsuleMove::Reach(_body, displacement);
    const Bounds region{reach.Min + start, reach.Max + start};
    CapsuleMove move(_body, Physics::In(InWorld()).FindSolids(region, start, *this));
    _grounded = move.Run(displacement);
    if (move.Feet() != Zero)
        Owner().SetPosition(start + move.Feet());
}

}
