/*
 * Creates and poses the skeleton of upright guardians, with joints given for the right side and
 * mirrored for the left.
 */
#include "games/quillnap/creatures/bodies/Limbs.h"

namespace Zuvo::Games::Quillnap::Giant
{

void AddBones(RigBuilder& b, const Joints& joints)
{
    const auto left = [](const Vec3& right) { return Vec3(-right.x, right.y, right.z); };
    // These calls must keep the order of the enum in Giant, since parents are named by those
    // numbers.
    b.AddBone("Hips", 0, joints.Hips);
    b.AddBone("Chest", Hips, joints.Chest);
    b.AddBone("Head", Chest, joints.Head);
    b.AddBone("ArmL", Chest, left(joints.Arm));
    b.AddBone("ArmR", Chest, joints.Arm);
    b.AddBone("LegL", 0, left(joints.Leg));
    b.AddBone("LegR", 0, joints.Leg);
}

void PoseArms(const Creature& body, float reach, float open, float apart)
{
    body.Turn(ArmL, reach + apart, 0, -open);
    body.Turn(ArmR, reach - apart, 0, open);
}

}
