#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/Texture.h"
#include "engine/net/NetList.h"
#include "games/scp/logic/site/SiteMap.h"

namespace Zuvo::Games::Scp
{

using namespace Logic;

/// A site from above, one pixel a tile.
class MapPicture
{
public:
    static constexpr double FogEvery = 0.5;    ///< Seconds between two changes.

    explicit MapPicture(const SiteMap& map);

    const std::shared_ptr<Texture>& Shown() const { return _texture; }
    /// Whitens cells by how dense the fog is there: 0..255 by cell.
    void ShowFog(const NetList<uint8_t>& fog);

private:
    static Color32 ColorOf(const SiteMap& map, int x, int z);

    const SiteMap& _map;
    Picture _clear;
    std::shared_ptr<Texture> _texture;
    std::vector<uint8_t> _levels;    ///< By cell, as painted last.
    double _nextFog = 0;
};

}
