#pragma once

#include <optional>

#include "games/quillnap/art/PaletteMesh.h"
#include "games/quillnap/logic/map/ValleySides.h"
#include "games/quillnap/valley/ValleyColours.h"

/// What the wide land beside the valley is made of.
namespace Zuvo::Games::Quillnap::SidesModels
{

/// Landforms are put together from copies of these, each about 1 high and 2 across before it is stretched.
enum class PartLook : uint8_t
{
    RockGrey, RockMossy, RockBlue, RockPale, RockTan, RockHillLight, RockHillShadow, RockForest, RockSnow, RockRed, MesaRed, MesaBasalt, GroveOak,
    GrovePine, GroveWillow, GroveCherry, GroveGlow, SpireIce, SpireEmber, SpireHillLight, SpireHillShadow, TarnIce, Ruin,
};
inline constexpr int PartLooks = 23;

/// `band` is a biome, or −1 for the farms.
PartLook LookOf(LandformKind kind, int band);
/// What takes its place where the hill lies in shadow.
std::optional<PartLook> HillTwin(PartLook look);
void Part(PaletteMesh& mesh, PartLook look);

// Built where they stand, out of a hash of their place: the same whenever it is done
/// Across the ground from x0 to x1, in strips of `step` metres, with posts.
void GateLine(PaletteMesh& mesh, float x0, float x1, float z, Paint line, Paint trim, Paint glow, float step);
/// The world's outer edge. `side` is −1 in the west and 1 in the east.
void EdgeCliff(PaletteMesh& mesh, int side, float z, HillLook look);

enum class MouthKind : uint8_t { Barn, Silos, Windmill, Farmhouse };
struct MouthPlace
{
    MouthKind Kind;
    Vec3 At;
    uint32_t Hash;
};
/// Which farm building stands at this x of the southern edge.
MouthPlace MouthAt(float x);
void MouthBuilding(PaletteMesh& mesh, float x);
inline Vec3 MouthLantern(const MouthPlace& farmhouse) { return farmhouse.At + Vec3(0, 3, 5); }

}
