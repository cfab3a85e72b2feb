#pragma once

#include <map>
#include <memory>

#include "engine/graphics/Texture.h"
#include "games/gloamforge/logic/rules/Biomes.h"
#include "games/gloamforge/logic/rules/Item.h"

namespace Zuvo::Games::Gloamforge
{

/// Small pictures of what players carry. Blocks are cubes with the very faces they have in that land; other things are drawn in few
/// pixels with the land's colours.
class ItemPictures
{
public:
    explicit ItemPictures(Logic::Biome biome) : _biome(biome) {}

    /// Made when first asked for.
    const std::shared_ptr<Texture>& Of(Logic::Item item);

private:
    Picture Cube(Logic::Item item);

    const Logic::Biome _biome;
    Picture _atlas;
    std::map<Logic::Item, std::shared_ptr<Texture>> _made;
};

namespace ItemSprites
{

/// Things that aren't cubes.
bool Has(Logic::Item item);
Picture Draw(Logic::Item item, const Color& color);

}

}
