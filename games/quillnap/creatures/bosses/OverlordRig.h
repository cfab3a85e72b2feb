#pragma once

#include "games/quillnap/creatures/Creature.h"

namespace Zuvo::Games::Quillnap
{

/// How the overlord stands in one frame. Shares run from 0 to 1.
struct OverlordPose
{
    float Rise = 1, Sink = 0;    ///< Out of the ground and back into it.
    float Burst = 0;             ///< Beaten.
    float Yaw = 0;               ///< Degrees.
    float Time = 0;              ///< Seconds.
    int SlamArm = -1;            ///< 0 left, 1 right, −1 its whole body.
    float SlamWindup = 0, SlamStrike = 0;
    float SweepWindup = 0, SweepSpin = 0;    ///< It turns once around.
    uint32_t Broken = 0;         ///< Limbs by bit: left arm, right arm, left leg, right leg.
    int Phase = 1;
};

/// The Abyss Overlord: ten metres of stone around a burning heart.
class OverlordRig final : public Creature
{
public:
    static constexpr int Limbs = 4;

    OverlordRig(Object& parent, EggArtKit& kit);

    void Pose(const OverlordPose& pose);

    // In the world
    Vec3 Heart() const;
    Vec3 HeadPoint() const;
    Mat4 LimbMatrix(int limb) const;
    /// Where the limb hangs on a body that stands still.
    Vec3 LimbRestPoint(int limb) const;

    std::array<MeshPtr, Limbs> LimbMesh;    ///< Drawn at its matrix once it is off.

private:
    MaterialPtr _eyes;
};

}
