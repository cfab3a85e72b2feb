/*
 * Shows one piece of the island and hides it while it lies wholly behind the fog. Show supplies
 * the mesh, and Cull, given a FogReach made from the camera, switches the renderer on or off and
 * decides on shadows. Hide drops the mesh but keeps the renderer, so Cull skips the part until
 * Show fills it again.
 */
#include "games/gloamforge/blocks/DrawnPart.h"

#include "engine/graphics/Environment.h"
#include "engine/graphics/Quality.h"
#include "games/gloamforge/logic/stage/sky/CraftFog.h"

namespace Zuvo::Games::Gloamforge
{

FogReach::FogReach(const Camera& camera) : Eye(camera.Owner().Position()), Ahead(camera.Owner().ForwardAxis())
{
    const FogSettings& fog = Environment::Fog;
    const float seen = Logic::CraftFog::DepthReach(fog.Enabled, fog.Mode == FogMode::Linear, fog.Density, fog.End);
    // At the lowest quality a reach of 100 becomes 85, and one of 20 is raised to 32; the near
    // distance is added after that.
    Depth = std::max(seen * (Quality::Index() == 0 ? Phones : 1.0f), Least) + camera.Near;
}

namespace
{

/// Sub-meshes without faces go, and their materials with them: the rest can be drawn at once.
std::vector<std::shared_ptr<Material>> DropEmpty(std::vector<std::shared_ptr<Material>> materials, MeshData& mesh)
{
    // Backwards, so that erasing leaves the indices still to come valid. Materials must match the
    // sub-meshes one to one in order.
    for (size_t i = mesh.Triangles.size(); i-- > 0;)
        if (mesh.Triangles[i].empty())
        {
            mesh.Triangles.erase(mesh.Triangles.begin() + static_cast<ptrdiff_t>(i));
            materials.erase(materials.begin() + static_cast<ptrdiff_t>(i));
        }
    return materials;
}

}

void DrawnPart::Show(Object& island, const Look& look, const Bounds& box, MeshData mesh, bool buried)
{
    if (mesh.Positions.empty())
        return Hide();
    // Name, shadow receiving and box are taken once, so a part must stay at the same place.
    if (!_renderer)
    {
        _renderer = &island.AddChild(look.Name).Add<MeshRenderer>();
        _renderer->ReceivesShadows = look.Shadows;
        _renderer->IsScenery = true;
        _box = box;
    }
    _casts = look.Shadows && !buried;
    _renderer->Casting = _casts ? ShadowCasting::On : ShadowCasting::Off;
    // A part that comes back shows until the next picture judges it.
    _near |= !_renderer->Mesh;
    _renderer->Materials = DropEmpty(look.Materials, mesh);
    _renderer->Mesh = MakeMesh(look.Name, std::move(mesh));
    _renderer->Mesh->Release();
    _renderer->SetEnabled(_near);
}

void DrawnPart::Hide()
{
    if (!_renderer)
        return;
    _renderer->Mesh = nullptr;
    _renderer->SetEnabled(false);
}

void DrawnPart::Cull(const FogReach& reach)
{
    if (!HasFaces())
        return;
    const float depth = Logic::FogCull::NearestDepth(_box.Center(), _box.Size() * 0.5f, reach.Eye, reach.Ahead);
    const bool isShaded = glm::distance(reach.Eye, glm::clamp(reach.Eye, _box.Min, _box.Max)) < FogReach::Shadows;
    _renderer->Casting = _casts && isShaded ? ShadowCasting::On : ShadowCasting::Off;
    // With a depth of 100, a hidden part appears at 100 and a shown one goes only beyond 106.
    const bool near = depth <= reach.Depth + (_near ? FogReach::Slack : 0.0f);
    if (std::exchange(_near, near) != near)
        _renderer->SetEnabled(near);
}

}
