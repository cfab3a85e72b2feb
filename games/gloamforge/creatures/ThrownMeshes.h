#pragma once

#include "engine/graphics/Mesh.h"

/// What flies through the air, with its tip at +z. Arrows are drawn with the creatures' plain material, all others with the
/// glowing one.
namespace Zuvo::Games::Gloamforge::ThrownMeshes
{

const std::shared_ptr<Mesh>& ArrowMesh(bool byPlayer);
const std::shared_ptr<Mesh>& FireballMesh();
const std::shared_ptr<Mesh>& FireBoltMesh();
const std::shared_ptr<Mesh>& OrbMesh();
/// A watcher's, as players throw it.
const std::shared_ptr<Mesh>& EyeMesh();

}
