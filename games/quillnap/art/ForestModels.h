#pragma once

#include <array>
#include <span>

#include "games/quillnap/art/PaletteMesh.h"

/// What grows and happens in the enchanted forest, and the race that starts at the plaza.
namespace Zuvo::Games::Quillnap::ForestModels
{

// Kept by the kit
inline constexpr std::array<uint32_t, 7> NoteHex{0xFF7AA8, 0xFFB347, 0xB8F06A, 0x6AC8FF, 0xB57CFF, 0x9CF0C8, 0xFFE38A};
inline constexpr std::array<uint32_t, 3> LampHex{0xFF4F4F, 0xFFB347, 0x7CFF8A};
PaletteMesh BuildSecretEgg(EggArtKit& kit);
PaletteMesh BuildPodLit(EggArtKit& kit);
PaletteMesh BuildTreeBloom(EggArtKit& kit);
PaletteMesh BuildShrineOpen(EggArtKit& kit);
PaletteMesh BuildLute(EggArtKit& kit);
PaletteMesh BuildNet(EggArtKit& kit);
PaletteMesh BuildWisp(EggArtKit& kit);
PaletteMesh BuildStar(EggArtKit& kit);
PaletteMesh BuildNitroPad(EggArtKit& kit);
PaletteMesh BuildChevron(EggArtKit& kit);
PaletteMesh BuildButterfly(EggArtKit& kit, int kind);
PaletteMesh BuildMushroomLit(EggArtKit& kit, int index);
PaletteMesh BuildNote(EggArtKit& kit, int colour);
PaletteMesh BuildHoop(EggArtKit& kit, int look);
PaletteMesh BuildLamp(EggArtKit& kit, int colour);
MeshPtr BuildStreak();

// Into the scenery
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
struct GateFrame
{
    Vec3 At;
    Quat Rotation;
};
GateFrame RaceGateFrame();
void RaceGateBase(PaletteMesh& mesh, const Vec3& at, const Quat& rotation);
void StartLine(PaletteMesh& mesh, const Vec3& at, const Vec3& along);

}
