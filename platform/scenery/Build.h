#pragma once

#include "engine/graphics/Renderer.h"
#include "platform/scenery/PrimitiveMeshes.h"

/// How every world in the app is made: part by part, in code.
namespace Zuvo::Platform::Build
{

/// A new child that shows a mesh. Its layer is the parent's business.
Object& Part(Object& parent, std::string name, std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material,
             const Vec3& localPosition, const Vec3& localScale = One, const Quat& localRotation = NoRotation);
Object& Part(Object& parent, std::string name, PrimitiveType type, std::shared_ptr<Material> material, const Vec3& localPosition,
             const Vec3& localScale = One, const Quat& localRotation = NoRotation);

/// Nobody looks at this process: views and world builders skip everything that is only seen.
bool Headless();
/// A debug build told to show no worlds. Its UI still works.
bool NoWorldVisuals();

}
