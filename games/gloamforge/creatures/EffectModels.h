#pragma once

#include "engine/graphics/Renderer.h"
#include "games/gloamforge/logic/rules/Biomes.h"
#include "games/gloamforge/logic/world/Block.h"

/// What shows around creatures and players: a block that is carried, rings in the air, a halo.
namespace Zuvo::Games::Gloamforge::EffectModels
{

/// One block around its middle, side 1, drawn with the pictures of its land.
const std::shared_ptr<Mesh>& BlockMesh(Logic::Block block);
/// A carved one as players wear it: only its +z side has a face.
const std::shared_ptr<Mesh>& PumpkinMesh();
const std::shared_ptr<Material>& AtlasMaterial(Logic::Biome biome);

/// A flat band of radius 1 that looks along +z.
const std::shared_ptr<Mesh>& RingMesh();
const std::shared_ptr<Material>& RingMaterial();
Picture RingPicture();

/// A soft round spot: a square of side 1, seen from −z.
const std::shared_ptr<Material>& HaloMaterial();

}
