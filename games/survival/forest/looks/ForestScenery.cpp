/*
 * Builds the forest's fixed view once, when the component is created, and leaves two things to
 * change while the game runs: which roofs are hidden and how strongly the lamps shine. One Scenery
 * gathers models, is finished into cells and is then filled again, first with undergrowth, then
 * with paths and snow; grass has its own. Roofs are separate objects, since a mesh merged with its
 * neighbours could not be hidden for one house. SetLamplight works on the shine made during
 * creation, so it has to come after it.
 */
#include "games/survival/forest/looks/ForestScenery.h"

#include "engine/graphics/Particles.h"
#include "games/survival/forest/ForestColors.h"
#include "games/survival/forest/looks/ForestLooks.h"
#include "games/survival/forest/looks/TreeModels.h"
#include "games/survival/logic/forest/SnowPlan.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

constexpr Color LampShine = Color::Hex(0xFFB95A);
// Full strength gives an alpha of 0.5, and a strength of 0.4 gives 0.2.
constexpr float HouseLamp = 0.5f;    // of the shine's strength

void AddSolids(Scenery& scenery, std::span<const SolidPiece> solids)
{
    for (const SolidPiece& solid : solids)
        if (solid.Tint != Clear)
            scenery.Add(solid.Shape == PrimitiveType::Sphere ? ForestLooks::Boulder() : PrimitiveMeshes::Get(solid.Shape),
                        ZuvoMaterials::Lit(solid.Tint), solid.Position, solid.Size, solid.Rotation);
}

void AddTrees(Scenery& scenery, uint64_t seed)
{
    // ModelOf has no pieces for these two kinds, so AddProps does not draw the trees a second
    // time.
    for (const PropSpec& prop : SurvivalLayout::Props(seed))
        if (prop.Kind == PropKind::PineTree || prop.Kind == PropKind::DeadTree)
            TreeModels::Add(scenery, TreeModels::LookOf(prop.Kind == PropKind::DeadTree, SnowPlan::Contains(prop.Position)), prop.Position, prop.Yaw,
                            prop.Scale);
}

}

void ForestScenery::Created()
{
    using namespace ForestLooks;
    const uint64_t seed = _forest.Seed();
    Scenery scenery;
    AddSolids(scenery, _forest.Solids());
    AddTrees(scenery, seed);
    AddProps(scenery, seed);
    AddWaters(scenery, seed);
    AddCamp(scenery);
    AddRadioTower(scenery);
    AddShrine(scenery, ShrinePlan::For(seed));
    for (const BuildingSpec& building : SurvivalLayout::Buildings())
    {
        AddBuilding(scenery, building);
        const bool isMetal = building.Kind == BuildingKind::MetalShed;
        AddRoof(building, isMetal ? Color::Hex(0x5B6064) : ForestColors::Roof, isMetal ? 8.0f : 28.0f);
    }
    for (const ScoutDen& den : _forest.Dens())
    {
        AddDen(scenery, den);
        AddRoof(HouseOf(den), ForestColors::Roof, 26);
    }
    scenery.FinishCells(Owner(), "Scenery");
    Scenery grass;
    AddUndergrowth(scenery, grass, _forest);
    scenery.FinishCells(Owner(), "Undergrowth", false);
    grass.FinishCells(Owner(), "Grass", false);
    AddPaths(scenery);
    AddSnow(scenery);
    scenery.FinishCells(Owner(), "Paths", false);
    // Comes before ShowGround, so the ground tiles, which are made from the plane primitive, are
    // not among the renderers visited.
    Owner().ForEach<MeshRenderer>([](const MeshRenderer& shown) { shown.Mesh->Release(); });
    ShowGround(Owner());

    _shine = Halo::Add(Owner(), Lamps(seed), 3.4f, LampShine);
    SetLamplight(0);
}

void ForestScenery::AddRoof(const BuildingSpec& house, const Color& tint, float pitch)
{
    Object& roof = Owner().AddChild("Roof");
    roof.SetLocalPose(house.Center, AngleAxis(house.Yaw, Up));
    ForestLooks::ShowRoof(roof, house, tint, pitch);
    _covered.push_back({house, roof});
}

void ForestScenery::OpenRoofOver(const Vec3& place)
{
    for (const Covered& covered : _covered)
        covered.Roof->SetActive(!covered.House.Contains(place, 0));
}

void ForestScenery::SetLamplight(float strength)
{
    // At 0.01 or less the shine is switched off instead of being drawn almost invisibly.
    _shine->SetEnabled(strength > 0.01f);
    _shine->Materials[0]->BaseColor.A = HouseLamp * strength;
}

}
