#pragma once

#include "engine/graphics/Texture.h"
#include "games/scp/site/looks/SiteSurface.h"

/// The pictures of all surfaces in one texture, painted pixel by pixel when it is first asked for.
namespace Zuvo::Games::Scp::SiteAtlas
{

inline constexpr int Tiles = 16, Px = 32;    ///< Pictures along a side, and pixels along a side of each.

/// Empty places are magenta.
Picture Paint();
const std::shared_ptr<Texture>& Texture();

/// A surface's picture: left, lower, right and upper edge. Half a pixel inside, so that neighbours never show.
constexpr Vec4 Rect(SiteSurface surface)
{
    constexpr float Inset = 0.5f / (Tiles * Px);
    const int column = static_cast<int>(surface) % Tiles, row = static_cast<int>(surface) / Tiles;
    const auto edge = [](int tile) { return static_cast<float>(tile) / Tiles; };
    return {edge(column) + Inset, edge(row) + Inset, edge(column + 1) - Inset, edge(row + 1) - Inset};
}

}
