#pragma once

#include "engine/graphics/Texture.h"
#include "games/gloamforge/logic/rules/Biomes.h"
#include "games/gloamforge/logic/rules/Item.h"
#include "games/gloamforge/logic/world/Block.h"

/// The pictures of all blocks, painted pixel by pixel: one texture for a land, made when first asked for and then shared.
namespace Zuvo::Games::Gloamforge::BlockAtlas
{

/// Pixels a side: 16 × 16 tiles in the order of `BlockTiles`, the first at the lower left.
inline constexpr int Size = 256;

/// A tile that no block has is magenta.
Picture Pixels(Logic::Biome biome);
const std::shared_ptr<Texture>& TextureFor(Logic::Biome biome);

/// 16 × 16, for surfaces of lava: it repeats, and may drift.
const std::shared_ptr<Texture>& LavaTexture();
/// 32 × 32: the void in the isles' gateways.
const std::shared_ptr<Texture>& GateTexture();

/// Where a pixel of a tile lies in the texture.
Vec2 TileUv(int tile, float x, float y);

/// One colour that stands for a block or an item: for crumbs, dust and swatches.
Color ColorOf(Logic::Block block, Logic::Biome biome);
/// The colour of what a hand holds; an empty one has none.
Color ColorOfItem(Logic::Item item, Logic::Biome biome);

}
