#pragma once

#include <array>

#include "games/quillnap/art/PaletteMesh.h"
#include "games/quillnap/logic/map/MapRecords.h"

/// The haunted dimension, its train and the hollow. Drawn in `dimension/`.
namespace Zuvo::Games::Quillnap::DimensionModels
{

/// A jack-o'-lantern shows its face along +z.
struct PumpkinLook
{
    bool Carved = false;
    bool Round = false;    ///< Without ribs.
    uint32_t Skin = 0xF28A2E, Face = 0xFFC24A;
    int FaceSlot = PaletteMesh::Glow;
};
inline constexpr PumpkinLook JackOLantern{.Carved = true};
/// `size` wide, and stands on `at`.
void Pumpkin(PaletteMesh& mesh, const Vec3& at, float size, const Quat& turn = NoRotation, const PumpkinLook& look = {});

// Creatures: a view joins their parts and moves them.
inline constexpr std::array<uint32_t, 3> HeadFaces{0xFFC24A, 0xFFF0A0, 0x3A2418};    ///< Calm, angry, knocked out.
inline constexpr Vec3 HeadAt{0, 1.26f, 0.02f};    ///< Where a pumpkin head's head sits on its body.
inline constexpr Vec3 EchoHeadAt{0, 0.72f, 0.08f}, EchoTailAt{0, 0.22f, -0.42f};
PaletteMesh BuildHeadBody(EggArtKit& kit);
PaletteMesh BuildHeadTop(EggArtKit& kit, uint32_t face);
PaletteMesh BuildSmallPumpkin(EggArtKit& kit);
PaletteMesh BuildEchoBody(EggArtKit& kit);
PaletteMesh BuildEchoHead(EggArtKit& kit);
PaletteMesh BuildEchoTail(EggArtKit& kit);
PaletteMesh BuildMemory(EggArtKit& kit, int memory);
PaletteMesh BuildPumpkinEgg(EggArtKit& kit);
PaletteMesh BuildGhostEgg(EggArtKit& kit);
PaletteMesh BuildGiantPumpkin(EggArtKit& kit);

// The phantom express lies along x, its engine's front at −x. Wheels have radius 1 and turn about z.
inline constexpr float CarHalfLength = 2.6f, CarHalfWidth = 1.25f, LocoLength = 4.4f;
inline constexpr std::array<float, 4> CarWheelX{-1.75f, -0.6f, 0.6f, 1.75f};
inline constexpr std::array<float, 2> LocoWheelX{-1.1f, 0.4f};
inline constexpr float CarWheelRadius = 0.3f, LocoWheelRadius = 0.5f;
inline constexpr float Gauge = 2.7f, RailTop = 0.1f;
inline constexpr float SeatSquash = 0.78f;    ///< Benches stand closer than the places where riders get in.
inline constexpr float BenchTop = 0.26f;
PaletteMesh BuildCar(EggArtKit& kit);
PaletteMesh BuildLoco(EggArtKit& kit);
PaletteMesh BuildWheel(EggArtKit& kit);

// What turns inside a portal: a disc one wide that faces ±z, drawn this high and this large.
inline constexpr float SwirlHeight = 2.6f, SwirlRadius = 1.6f;
PaletteMesh BuildSwirl(EggArtKit& kit, uint32_t outer, uint32_t inner);
std::shared_ptr<Texture> MoonTexture(int side);

// The dimension's own landscape
inline constexpr std::array<uint32_t, 3> GateGlow{0x9CFFC8, 0xC8FF6A, 0xC77DFF};    ///< Colours of the gates to biomes 10 to 12.
Color32 GroundAt(float x, float z);
Color32 HollowGroundAt(float x, float z);
void Ridge(const MeshAt& into, const LanternSpot& lantern);
void Undergrowth(const MeshAt& into);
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
