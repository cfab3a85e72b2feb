#pragma once

#include "games/scp/logic/site/SiteMap.h"
#include "games/scp/site/looks/SiteSurface.h"

namespace Zuvo::Games::Scp
{

/// The box that a piece of furniture fills on its tile, standing in the middle of it. Players bump into what they see, so the
/// picture takes its sizes from here as well.
struct PropShape
{
    float Height = 0.95f;    ///< Metres.
    float Width = 0.8f;      ///< Share of the tile.
    SiteSurface Surface = SiteSurface::Cabinet;

    static PropShape Of(Logic::FurnitureKind kind);
    /// The shape on a `Prop` tile, as its zone furnishes it.
    static PropShape At(const Logic::SiteMap& map, int x, int z);
    /// Evenly spread by place and stage, so that plain tiles differ from each other.
    static unsigned Variant(const Logic::SiteMap& map, int x, int z);
};

}
