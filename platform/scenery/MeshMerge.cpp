/*
 * Bakes the geometry of several parts into one mesh, where parts of equal material share a
 * sub-mesh. Collapse gathers the childless children that have a mesh and a first material, lets
 * Combine build the mesh with its material list, and gives both to Place for showing. The children
 * go only after the new mesh is in place.
 */
#include "platform/scenery/MeshMerge.h"

#include <algorithm>

namespace Zuvo::Platform
{

std::shared_ptr<Mesh> MeshMerge::Combine(std::span<const Part> parts, MaterialList& materials, std::string name)
{
    materials.clear();
    MeshData data;
    data.Clear(0);
    for (const Part& part : parts)
    {
        if (!part.Mesh || !part.Material || part.Mesh->Data().Positions.empty())
            continue;
        // Triangle lists and materials grow together, so a material's index is also its sub-mesh:
        // parts in materials A, B, A go to 0, 1, 0.
        const auto known = std::find(materials.begin(), materials.end(), part.Material);
        const int subMesh = static_cast<int>(known - materials.begin());
        if (known == materials.end())
        {
            materials.push_back(part.Material);
            data.Triangles.emplace_back();
        }
        data.Append(part.Mesh->Data(), 0, part.Transform, subMesh);
    }
    return materials.empty() ? nullptr : MakeMesh(std::move(name), std::move(data));
}

std::shared_ptr<Mesh> MeshMerge::Collapse(Object& root, bool evenOne)
{
    std::vector<Part> parts;
    std::vector<Object*> merged;
    const Mat4 toRoot = root.WorldToLocal();
    for (size_t i = 0; i < root.ChildCount(); ++i)
    {
        Object& child = root.Child(i);
        const MeshRenderer* shown = child.Get<MeshRenderer>();
        if (child.ChildCount() > 0 || !shown || !shown->Mesh || shown->Materials.empty() || !shown->Materials[0])
            continue;
        // Through the world and back into the root's space, so the vertices keep their place.
        parts.push_back({shown->Mesh, shown->Materials[0], toRoot * child.LocalToWorld(), shown->Casting != ShadowCasting::Off});
        merged.push_back(&child);
    }
    if (parts.size() < (evenOne ? 1u : 2u))
        return nullptr;

    MaterialList materials;
    auto mesh = Combine(parts, materials, root.Name);
    // Returns before the children are touched, so nothing vanishes without a replacement.
    if (!mesh)
        return nullptr;
    // One part that casts shadows makes the whole merged mesh cast them.
    Place(root, mesh, std::move(materials), std::any_of(parts.begin(), parts.end(), [](const Part& part) { return part.Shadows; }));
    for (Object* child : merged)
    {
        child->SetActive(false);
        child->Destroy();
    }
    return mesh;
}

MeshRenderer& MeshMerge::Place(Object& root, std::shared_ptr<Mesh> mesh, MaterialList materials, bool shadows)
{
    Object& target = root.Get<Renderer>() ? root.AddChild("Merged") : root;
    auto& renderer = target.Add<MeshRenderer>();
    renderer.Mesh = std::move(mesh);
    renderer.Materials = std::move(materials);
    renderer.Casting = shadows ? ShadowCasting::On : ShadowCasting::Off;
    return renderer;
}

}
