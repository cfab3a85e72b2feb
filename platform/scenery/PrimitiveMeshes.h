#pragma once

#include "engine/graphics/Mesh.h"

namespace Zuvo::Platform
{

enum class PrimitiveType : uint8_t
{
    Sphere,
    Capsule,
    Cylinder,
    Cube,
    Plane,
    Quad
};

/// Shapes that all builders share.
namespace PrimitiveMeshes
{

/// Sizes: see UnitMesh.
const std::shared_ptr<Mesh>& Get(PrimitiveType type);
/// Ten flat sides: base of diameter 1 at the origin, tip 1 above it.
const std::shared_ptr<Mesh>& Cone();
/// Diameter 1 in a hundred triangles, for the many small round things.
const std::shared_ptr<Mesh>& LowSphere();

}

}
