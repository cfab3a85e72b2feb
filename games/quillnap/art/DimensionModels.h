#pragma once

#include <array>

#include "games/quillnap/art/PaletteMesh.h"
#include "games/quillnap/logic/map/MapRecords.h"

/// The haunted dimension, its train and the hollow.
namespace Zuvo::Games::Quillnap::DimensionModels
{

// Kept by the kit
PaletteMesh BuildHeadBody(EggArtKit& kit);
PaletteMesh BuildHeadTop(EggArtKit& kit, uint32_t face);
PaletteMesh BuildSmallPumpkin(EggArtKit& kit);
PaletteMesh BuildEchoBody(EggArtKit& kit);
PaletteMesh BuildEchoHead(EggArtKit& kit);
PaletteMesh BuildEchoTail(EggArtKit& kit);
PaletteMesh BuildCar(EggArtKit& kit);
PaletteMesh BuildLoco(EggArtKit& kit);
PaletteMesh BuildWheel(EggArtKit& kit);
PaletteMesh BuildGiantPumpkin(EggArtKit& kit);
PaletteMesh BuildPumpkinEgg(EggArtKit& kit);
PaletteMesh BuildGhostEgg(EggArtKit& kit);
PaletteMesh BuildMemory(EggArtKit& kit, int memory);
PaletteMesh BuildSwirl(EggArtKit& kit, uint32_t outer, uint32_t inner);
std::shared_ptr<Texture> MoonTexture(int side);

// The dimension's own landscape
inline constexpr std::array<uint32_t, 3> GateGlow{0x9CFFC8, 0xC8FF6A, 0xC77DFF};    ///< Of biomes 10 to 12.
Color32 GroundAt(float x, float z);
Color32 HollowGroundAt(float x, float z);
void Ridge(const MeshAt& into, const LanternSpot& lantern);
void GateArch(const MeshAt& into, int biome, const std::string& label, const LanternSpot& lantern);
void Plaza(const MeshAt& into, const LanternSpot& lantern);
void Station(const MeshAt& into, const LanternSpot& lantern);
void Track(const MeshAt& into, const LanternSpot& lantern);
void Hollow(const MeshAt& into, const LanternSpot& lantern, bool persian);
void Prop(PaletteMesh& mesh, const Logic::Prop& prop, int index, const LanternSpot& lantern);
void Nest(PaletteMesh& mesh, const Vec3& at, int biome, int seed);
/// In the valley's plaza.
void MainPortal(PaletteMesh& mesh, const Vec3& at, const LanternSpot& lantern);

}
