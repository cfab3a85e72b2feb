#pragma once

#include <array>
#include <span>

#include "games/quillnap/art/PaletteMesh.h"
#include "games/quillnap/logic/map/MapRecords.h"

/// What grows and happens in the enchanted forest, and the race that starts at the plaza. Drawn in `forest/`.
namespace Zuvo::Games::Quillnap::ForestModels
{

// Kept by the kit
inline constexpr std::array<uint32_t, 7> NoteHex{0xFF7AA8, 0xFFB347, 0xB8F06A, 0x6AC8FF, 0xB57CFF, 0x9CF0C8, 0xFFE38A};
inline constexpr std::array<uint32_t, 3> LampHex{0xFF4F4F, 0xFFB347, 0x7CFF8A};
inline constexpr int RingMushrooms = 5;    ///< Each in the colour of the note that it plays.
PaletteMesh BuildSecretEgg(EggArtKit& kit);
PaletteMesh BuildLute(EggArtKit& kit);
PaletteMesh BuildNet(EggArtKit& kit);
PaletteMesh BuildWisp(EggArtKit& kit);
PaletteMesh BuildStar(EggArtKit& kit);
PaletteMesh BuildButterfly(EggArtKit& kit, int kind);
PaletteMesh BuildNote(EggArtKit& kit, int colour);
/// A star's trail: one wide and one high, seen from both sides.
MeshPtr BuildStreak();

// What lights up on something in the scenery, drawn at its place
PaletteMesh BuildPodLit(EggArtKit& kit);
PaletteMesh BuildTreeBloom(EggArtKit& kit);
PaletteMesh BuildShrineOpen(EggArtKit& kit);
PaletteMesh BuildMushroomLit(EggArtKit& kit, int index);
/// Place of one of the enchanted tree's three pods, from its foot.
Vec3 PodAt(int pod);
/// Place of one of its eight masses of leaves: the middle one, then four around it, then those on top.
Vec3 CanopyAt(int mass);
/// Where the shrine's water lies, from its foot.
inline constexpr Vec3 ShrineBowl{0, 1.2f, 0.05f};

// The race
enum HoopLook : int { Next, Idle, Passed };
inline constexpr float HoopCentre = 3.3f, HoopRadius = 4;    ///< The middle's height, and how wide it is open.
PaletteMesh BuildHoop(EggArtKit& kit, int look);
PaletteMesh BuildNitroPad(EggArtKit& kit);
PaletteMesh BuildChevron(EggArtKit& kit);
PaletteMesh BuildLamp(EggArtKit& kit, int colour);
struct GateFrame
{
    Vec3 At;
    Quat Rotation;
};
GateFrame RaceGateFrame();
/// Place of a start lamp in the gate's frame.
Vec3 RaceLampLocal(int lamp);
void RaceGateBase(PaletteMesh& mesh, const Vec3& at, const Quat& rotation);
void StartLine(PaletteMesh& mesh, const Vec3& at, const Vec3& along);

// Into the scenery
/// Where the forest lights itself up at night.
void ForestLights(const Logic::Prop& prop, const Vec3& at, const LanternSpot& lantern);
void GlowTree(PaletteMesh& mesh, const Vec3& at, float scale, const Quat& yaw, uint32_t hash);
void CrystalTree(PaletteMesh& mesh, const Vec3& at, float scale, const Quat& yaw, uint32_t hash);
void GlowFern(PaletteMesh& mesh, const Vec3& at, float scale, float yawDegrees, uint32_t hash);
void Toadstool(PaletteMesh& mesh, const Vec3& at, float scale, int index, uint32_t hash);
void MossBoulder(PaletteMesh& mesh, const Vec3& at, float scale, const Quat& yaw, uint32_t hash);
void EnchantedTreeBase(PaletteMesh& mesh, const Vec3& at);
void EnchantShrineBase(PaletteMesh& mesh, const Vec3& at, const Quat& rotation);
/// Which of the five ring mushrooms stands at a prop's yaw.
int MushroomIndexOf(float yawDegrees);
void RingMushroom(PaletteMesh& mesh, const Vec3& at, int index);
void LuteRoot(PaletteMesh& mesh, const Vec3& at, const Quat& yaw, uint32_t hash);
void BrookStrip(PaletteMesh& mesh, std::span<const Vec3> points, float halfWidth, float height);
void BrookBank(PaletteMesh& mesh, const Vec3& at, const Vec3& direction, float halfWidth, int index);

}
