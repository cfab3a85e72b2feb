#pragma once

#include <span>

#include "engine/graphics/Renderer.h"

/// Many small parts become one mesh with a sub-mesh for each material, so that a model built of fifty boxes draws as one thing.
namespace Zuvo::Platform::MeshMerge
{

struct Part
{
    std::shared_ptr<Zuvo::Mesh> Mesh;                ///< Its first sub-mesh.
    std::shared_ptr<Zuvo::Material> Material;
    Mat4 Transform{1.0f};                            ///< From the part's space into that of the merged object.
    bool Shadows = true;
};
using MaterialList = std::vector<std::shared_ptr<Material>>;

/// Fills `materials` with one per sub-mesh. None when no part has both mesh and material.
std::shared_ptr<Mesh> Combine(std::span<const Part> parts, MaterialList& materials, std::string name);
/// Merges the direct children that only show something, and destroys them. Leaves everything alone, and returns none, when
/// there is just one, unless `evenOne`.
std::shared_ptr<Mesh> Collapse(Object& root, bool evenOne = false);
/// Shows it on that object, or on a new child "Merged" when the object shows something already.
MeshRenderer& Place(Object& root, std::shared_ptr<Mesh> mesh, MaterialList materials, bool shadows);

}
