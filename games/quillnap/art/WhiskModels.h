#pragma once

#include <array>

#include "games/quillnap/art/PaletteMesh.h"

namespace Zuvo::Games::Quillnap::Logic
{
struct ValleyLayout;
}

/// Machines: the raid's drones, the mech's weapons, the stolen vault and what belongs into it, drawn in `machines/`. Fronts
/// face +z.
namespace Zuvo::Games::Quillnap::WhiskModels
{

// The drone is body, rotors, eye and cone; once down it is a wreck.
inline constexpr std::array<Vec3, 4> RotorHubs{{{0.44f, 0.1f, 0.44f}, {-0.44f, 0.1f, 0.44f}, {0.44f, 0.1f, -0.44f}, {-0.44f, 0.1f, -0.44f}}};
PaletteMesh BuildDroneBody(EggArtKit& kit);
PaletteMesh BuildDroneRotor(EggArtKit& kit);
/// In the body's frame. Hot: it is about to strike.
PaletteMesh BuildDroneEye(EggArtKit& kit, bool hot);
PaletteMesh BuildDroneWreck(EggArtKit& kit);

// Effects
PaletteMesh BuildRocket(EggArtKit& kit);
PaletteMesh BuildLandingPad(EggArtKit& kit);
PaletteMesh BuildSmoke(EggArtKit& kit);
PaletteMesh BuildGearBit(EggArtKit& kit);
PaletteMesh BuildFlame(EggArtKit& kit);
PaletteMesh BuildBeamFire(EggArtKit& kit);
PaletteMesh BuildBeamCore(EggArtKit& kit);
PaletteMesh BuildBar(EggArtKit& kit, bool fill);
PaletteMesh BuildSoldOut(EggArtKit& kit);
PaletteMesh BuildBolt(EggArtKit& kit);

// Plain meshes for see-through materials: v runs from the root to the tip
MeshPtr BuildCone(int sides);
/// 1 × 1 on the ground, from its origin along +z.
MeshPtr BuildStrip();
/// From +z toward +x.
MeshPtr BuildFan(float degrees, int steps);

// The vault: its body stands in the scenery, its door turns about the hinge and holds five sockets.
inline constexpr float DoorWidth = 1.2f, DoorHeight = 1.4f;
inline constexpr Vec3 DoorHinge{-0.6f, 0.92f, 0.58f};
struct Frame
{
    Vec3 At;
    Quat Rotation;
};
Frame VaultFrame(const Logic::ValleyLayout& layout);
void BuildVaultBody(PaletteMesh& mesh, const Vec3& at, const Quat& rotation);
PaletteMesh BuildVaultDoor(EggArtKit& kit);
/// A socket's place on the door, 0 to 4.
Vec3 Socket(int i);
PaletteMesh BuildSocket(EggArtKit& kit, bool lit);
/// 0 the gear, 1 the pipe.
PaletteMesh BuildLostPart(EggArtKit& kit, int part);

// Snack crates: the lid's origin lies on the hinge
inline constexpr Vec3 CrateSize{0.9f, 0.76f, 0.72f};
inline constexpr Vec3 CrateHinge{0.0f, 0.76f, -0.36f};
PaletteMesh BuildCrate(EggArtKit& kit);
PaletteMesh BuildCrateLid(EggArtKit& kit);
PaletteMesh BuildSnacks(EggArtKit& kit);

}
