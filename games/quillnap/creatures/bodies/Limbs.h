#pragma once

#include "games/quillnap/creatures/GuardianSpecies.h"

/// Skeletons that several guardians share.
namespace Zuvo::Games::Quillnap
{

/// The legs of an animal on four feet, in the order of its bones.
struct Corner
{
    const char* Name;
    float Side;       ///< −1 left.
    float Way;        ///< −1 behind.
    float Trot;       ///< Phase when diagonal legs go together...
    float Bound;      ///< ...and when the front feet land soon after each other, then the hind ones.

    bool Front() const { return Way > 0; }
    /// Forelegs bend forward, hind legs backward.
    Vec3 KneeGoes() const { return Forward * Way; }
};
inline constexpr std::array<Corner, 4> Corners{
    {{"LegFL", -1, 1, 0, 0}, {"LegFR", 1, 1, Pi, 0.5f}, {"LegBL", -1, -1, Pi, 2.1f}, {"LegBR", 1, -1, 0, 2.6f}}};

/// Everything that walks upright.
namespace Giant
{

enum { Hips = 1, Chest, Head, ArmL, ArmR, LegL, LegR };

/// Joints; for the limbs, the right ones.
struct Joints
{
    Vec3 Hips, Chest, Head, Arm, Leg;
};
void AddBones(RigBuilder& b, const Joints& joints);

/// `reach` forward and `open` to the sides, in degrees. `apart` swings one arm back and the other forward.
void PoseArms(const Creature& body, float reach, float open, float apart);

}

}
