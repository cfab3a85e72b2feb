/*
 * Sets up the frame, hash and lantern for one placed prop and hands them to the drawing function
 * for its kind.
 */
#include "games/quillnap/art/dimension/DimensionParts.h"

namespace Zuvo::Games::Quillnap::DimensionModels
{

void Prop(PaletteMesh& mesh, const Logic::Prop& prop, int index, const LanternSpot& lantern)
{
    // Height is dropped so that the prop stands on the floor. The hash comes from index and kind,
    // not position: moving a prop keeps its look, but a change of index alters it.
    const PropSite site{{mesh, Vec3(prop.Position.x, 0, prop.Position.z), Euler(0, prop.Yaw, 0), prop.Scale}, index,
                        ArtHash::Of(index, static_cast<int>(prop.Kind), 5151), lantern};
    switch (prop.Kind)
    {
    case PropKind::Gravestone: return Gravestone(site);
    case PropKind::Crypt: return Crypt(site);
    case PropKind::CrookedFence: return CrookedFence(site);
    case PropKind::DeadTree: return DeadTree(site);
    case PropKind::GraveLantern: return GraveLantern(site);
    case PropKind::OldBones: return OldBones(site);
    case PropKind::BogTree: return BogTree(site);
    case PropKind::SwampReed: return SwampReed(site);
    case PropKind::MurkyWater: return MurkyWater(site);
    case PropKind::MossLog: return MossLog(site);
    case PropKind::RuinedWall: return RuinedWall(site);
    case PropKind::BrokenStatue: return BrokenStatue(site);
    case PropKind::Hedge: return Hedge(site);
    case PropKind::Candelabra: return Candelabra(site);
    case PropKind::JackOLantern: return JackOLanterns(site);
    case PropKind::ManorHouse: return ManorHouse(site);
    // A kind without a case still shows up, as a grey ball resting on the floor.
    default: return site.Own.Ball({0, 0.3f, 0}, Vec3(0.6f), 0x666666);
    }
}

}
