#pragma once

#include "games/quillnap/creatures/Creature.h"

namespace Zuvo::Games::Quillnap
{

/// How the mech stands in one frame. Shares run from 0 to 1.
struct MechPose
{
    float Rise = 1;      ///< Falls from the sky until 0.75, then lands.
    float Fall = 0;      ///< Beaten: tips over backward...
    float Burst = 0;     ///< ...and bursts.
    float Power = 1;     ///< 0 is switched off.
    float Recall = 0;    ///< Pulled thin and upward while it is taken away.
    float Yaw = 0;       ///< Degrees.
    float Time = 0;      ///< Seconds.
    float Walk = 0;      ///< Treads on the spot.
    float Recoil = 0, Charge = 0;
    float Twist = 0;        ///< Turn of its head, in degrees.
    uint32_t Broken = 0;    ///< Parts by bit: 0 to 3 cells, 4 and 5 arms. Whoever breaks one draws it from there on.
    int Phase = 1;
    float Hurt = 0;
};

/// The Giant Mech: eight and a half metres, a pilot in its head, four cells on its back. Side 0 is the left.
class MechRig final : public Creature
{
public:
    MechRig(Object& parent, EggArtKit& kit);

    void Pose(const MechPose& pose);

    // In the world
    Vec3 Core() const;
    Vec3 Pod(int side) const;
    Vec3 Foot(int side) const;
    Vec3 Muzzle(int side) const;
    Mat4 CellMatrix(int cell) const;
    Mat4 ArmMatrix(int side) const;

    // What breaks off, to be drawn at those matrices
    MeshPtr CellMesh;
    std::array<MeshPtr, 2> ArmMesh;

private:
    struct Drive;
    void Place(const MechPose& pose, const Drive& drive) const;
    void Tread(const Drive& drive) const;
    void Shine(const MechPose& pose, const Drive& drive) const;

    MaterialPtr _lights, _cellLight;
};

}
