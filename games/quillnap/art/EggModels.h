#pragma once

#include <span>
#include <string>
#include <string_view>

#include "games/quillnap/art/PaletteMesh.h"

/// The small models of the game, drawn in `eggs/`: eggs, gems, items, nests, numbers. Those that fill a mesh draw into the
/// scenery; those that return one are kept by the kit. Metres; an egg's origin is its middle.
namespace Zuvo::Games::Quillnap::EggModels
{

// Eggs. All have one shape, blunt end down; a species' look is its skin.
inline constexpr Vec3 EggSize{0.35f, 0.45f, 0.35f};
inline constexpr float NestEggHeight = 0.36f, IncubatorEggHeight = 0.5f;    ///< Height of an egg's middle above the nest's foot.
/// From the unit sphere to an egg.
Vec3 EggShape(const Vec3& point);
/// Without skin it is the shell that outlines rare eggs.
MeshPtr BuildEgg(int species, float scale, bool skin);
struct SurfacePoint
{
    Vec3 Position, Normal;
};
/// Where an egg's surface lies in a direction, to stick things on.
SurfacePoint EggSurface(const Vec3& direction, float scale);
/// The i-th of n directions, evenly spread.
Vec3 Spiral(int i, int n, float turn);
/// A belt around an egg: `at` and `height` are slopes of the direction it lies in.
void EggBand(PaletteMesh& mesh, float scale, float at, float height, float lift, Paint colour, int slot, int sides);

// Small shapes
/// On a circle about the y axis, counted from +x toward +z.
inline Vec3 Around(float radians, float radius, float y = 0.0f) { return {radius * std::cos(radians), y, radius * std::sin(radians)}; }
/// Eight faces, as tall as its size.
void Gem(PaletteMesh& mesh, const Vec3& centre, float size, Paint colour, int slot = PaletteMesh::Lit);
/// Flat; its back has a colour of its own, or none.
void Diamond(PaletteMesh& mesh, const Vec3& centre, float halfWidth, float halfHeight, const Quat& rotation, Paint front, Paint back,
             int slot, bool bothSides);
void Shard(PaletteMesh& mesh, const Vec3& base, float radius, float height, const Quat& rotation, Paint colour, int slot);
/// A bar from one point to another; chained ones meet without gaps.
void Stick(PaletteMesh& mesh, const Vec3& from, const Vec3& to, float thickness, Paint colour, int slot = PaletteMesh::Lit);
// The same as parts of a model
inline void Gem(const ModelFrame& model, const Vec3& centre, float size, Paint colour, int slot = PaletteMesh::Lit)
{
    Gem(model.Mesh, model.Point(centre), size * model.Scale, colour, slot);
}
inline void Stick(const ModelFrame& model, const Vec3& from, const Vec3& to, float thickness, Paint colour, int slot = PaletteMesh::Lit)
{
    Stick(model.Mesh, model.Point(from), model.Point(to), thickness * model.Scale, colour, slot);
}

// Writing: digits of both scripts and a few signs, as flat pixels seven high
inline constexpr std::string_view Bolt = "⚡", EggGlyph = "◯", Star = "★", Rune = "ᛉ", Moon = "☾", Candy = "▲";
int TextWidth(std::string_view text);
/// Centred; `right` is where the reader's right is, `pixel` in metres.
void Text(PaletteMesh& mesh, std::string_view text, const Vec3& centre, const Vec3& right, const Vec3& up, float pixel, Paint colour,
          int slot = PaletteMesh::Lit);
/// In groups of three.
std::string Number(int64_t n, bool persian);
/// What a gate asks for, from the speed stat that opens it.
std::string GateLabel(double gate, bool persian);

// Items and effects
inline constexpr int RingSteps = 12;             ///< Marks around an incubator that count the hatching down.
inline constexpr float RingRadius = 0.98f;
inline constexpr Vec3 ChestHinge{0.0f, 0.5f, -0.3f};    ///< Where the lid's origin lies on the chest.
PaletteMesh BuildTrap(EggArtKit& kit);
PaletteMesh BuildJam(EggArtKit& kit);
PaletteMesh BuildRingStep(EggArtKit& kit, Paint colour, int slot);
PaletteMesh BuildHourglass(EggArtKit& kit);
PaletteMesh BuildPuff(EggArtKit& kit);
PaletteMesh BuildCrystal(EggArtKit& kit);
PaletteMesh BuildGlint(EggArtKit& kit);
PaletteMesh BuildPetal(EggArtKit& kit);
PaletteMesh BuildQuad(EggArtKit& kit);
PaletteMesh BuildChest(EggArtKit& kit);
PaletteMesh BuildChestLid(EggArtKit& kit);
PaletteMesh BuildKoi(EggArtKit& kit);
PaletteMesh BuildBubble(EggArtKit& kit);
PaletteMesh BuildHalo(EggArtKit& kit);
PaletteMesh BuildJamBlob(EggArtKit& kit);
PaletteMesh BuildSplat(EggArtKit& kit);
PaletteMesh BuildShard(EggArtKit& kit);
PaletteMesh BuildAbyssCrystal(EggArtKit& kit);

// Eggs that no species lays, and what goes over an ordinary one
PaletteMesh BuildInfestSpots(EggArtKit& kit);
PaletteMesh BuildMonsterEgg(EggArtKit& kit);
PaletteMesh BuildRiftEgg(EggArtKit& kit);
PaletteMesh BuildLabEgg(EggArtKit& kit);
PaletteMesh BuildExperimentCage(EggArtKit& kit);
PaletteMesh BuildExtinctEgg(EggArtKit& kit);

// Plain meshes with uvs of their own, for materials that fade along them
/// An open tube of radius 0.5 and height 1.
MeshPtr BuildBeam(int sides);
/// A ring of radius 1. With `inner` 0 it is a disc.
MeshPtr BuildFlatRing(int sides, float inner);
/// A wavering crack in the air, one high.
MeshPtr BuildTear();

// Into the scenery; `at` lies on the ground
/// `look` tells the hill's light nests (0) from its shadow nests (1).
void Nest(PaletteMesh& mesh, const Vec3& at, int biome, int seed, int look);
/// Not bought: the mark of a free place.
void IncubatorBase(PaletteMesh& mesh, const Vec3& at, bool bought, Paint trim);
void Dome(PaletteMesh& glass, const Vec3& at);
/// The branch that grows over a sakura incubator.
void SakuraDressing(PaletteMesh& mesh, const Vec3& at, const Quat& facing);

}
