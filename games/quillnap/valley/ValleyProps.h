#pragma once

#include "games/quillnap/art/PaletteMesh.h"
#include "games/quillnap/logic/map/MapRecords.h"
#include "games/quillnap/valley/ValleyColours.h"

/// Everything that stands about in the valley. The same prop and index always give the same model. Models on the map get its
/// lantern register; shared models, at the origin, none.
namespace Zuvo::Games::Quillnap::ValleyProps
{

void PropInto(PaletteMesh& mesh, const Prop& prop, int index, const Vec3& at, const LanternSpot& lantern = {});
/// Kinds that only the hill has, in one of its two looks.
constexpr bool HillKind(PropKind kind) { return kind >= PropKind::TwinTree && kind <= PropKind::ShrineRock; }
void HillPropInto(PaletteMesh& mesh, const Prop& prop, int index, HillLook look, const Vec3& at, const LanternSpot& lantern = {});

// Single pieces, for scenery that is not on the map
void TreeOn(PaletteMesh& mesh, const Vec3& at, float scale, uint32_t hash);
void BarnInto(PaletteMesh& mesh, const Vec3& at, float yaw);
void GiantStatue(PaletteMesh& mesh, const Vec3& at, const Quat& rotation);

// Farms and orchards
void Barn(PaletteMesh& mesh, const Vec3& at, float scale, const Quat& rotation, uint32_t hash);
void Haystack(PaletteMesh& mesh, const Vec3& at, float scale, const Quat& rotation, uint32_t hash);
void FruitTree(PaletteMesh& mesh, const Vec3& at, float scale, const Quat& rotation, uint32_t hash);
void CropField(PaletteMesh& mesh, const Vec3& at, float scale, const Quat& rotation, uint32_t hash);

}
