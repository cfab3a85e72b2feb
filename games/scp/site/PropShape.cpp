/*
 * Decides the size and surface of whatever stands on a furnished tile. At first asks Standard for
 * a shape, which the map alone settles, and then lets the zone swap the surface. If the surface
 * changes, the size of a furniture kind with the new surface replaces the first one. No state is
 * kept: the same map and tile give the same shape, so callers that ask separately agree with each
 * other.
 */
#include "games/scp/site/PropShape.h"

#include "games/scp/site/looks/ZoneLook.h"

namespace Zuvo::Games::Scp
{

using namespace Logic;

// A kind without a case, None included, gets the member defaults: 0.95 high, 0.8 wide, with the
// Cabinet surface.
PropShape PropShape::Of(FurnitureKind kind)
{
    using enum FurnitureKind;
    switch (kind)
    {
    case Wardrobe: return {2.05f, 0.92f, SiteSurface::Wardrobe};
    case Bed: return {0.6f, 0.96f, SiteSurface::Bed};
    case Sofa: return {0.8f, 0.92f, SiteSurface::Sofa};
    case Table: return {0.75f, 0.8f, SiteSurface::Desk};
    case Counter: return {0.95f, 0.95f, SiteSurface::CounterTop};
    case Bunk: return {0.55f, 0.92f, SiteSurface::Bunk};
    case Locker: return {1.95f, 0.8f, SiteSurface::Locker};
    case Console: return {1.05f, 0.9f, SiteSurface::Console};
    case Trolley: return {0.95f, 0.7f, SiteSurface::Trolley};
    case Bench: return {0.92f, 0.95f, SiteSurface::Bench};
    case Desk: return {0.76f, 0.94f, SiteSurface::Desk};
    case Crate: return {0.9f, 0.9f, SiteSurface::Crate};
    case Barrel: return {0.95f, 0.66f, SiteSurface::Barrel};
    case Machine: return {1.3f, 0.92f, SiteSurface::Machine};
    case Rubble: return {0.45f, 0.95f, SiteSurface::Rubble};
    case Stalagmite: return {1.45f, 0.56f, SiteSurface::Stalagmite};
    case Armchair: return {0.95f, 0.84f, SiteSurface::Armchair};
    case Piano: return {1.2f, 0.95f, SiteSurface::Piano};
    case Cabinet: return {1.9f, 0.86f, SiteSurface::Cabinet};
    case Boxes: return {1.25f, 0.9f, SiteSurface::Boxes};
    case Trunk: return {0.6f, 0.84f, SiteSurface::Trunk};
    case Seat: return {0.95f, 1.0f, SiteSurface::Seat};
    case Spotlight: return {2.1f, 0.5f, SiteSurface::Spotlight};
    case Case: return {1.3f, 0.86f, SiteSurface::Case};
    case Plinth: return {1.15f, 0.72f, SiteSurface::Plinth};
    case Pots: return {0.85f, 0.9f, SiteSurface::Pots};
    case Sarcophagus: return {0.9f, 0.95f, SiteSurface::Sarcophagus};
    case Crib: return {1.0f, 0.95f, SiteSurface::Crib};
    case Toys: return {0.5f, 0.9f, SiteSurface::Toys};
    case Nest: return {0.5f, 0.96f, SiteSurface::Nest};
    case Rail: return {1.7f, 0.9f, SiteSurface::Rail};
    case Vanity: return {1.6f, 0.9f, SiteSurface::Vanity};
    case Pew: return {0.9f, 1.0f, SiteSurface::Pew};
    case Candles: return {1.5f, 0.5f, SiteSurface::Candles};
    case Oven: return {0.95f, 0.9f, SiteSurface::Oven};
    case Car: return {1.4f, 0.98f, SiteSurface::Car};
    default: return {};
    }
}

unsigned PropShape::Variant(const SiteMap& map, int x, int z)
{
    // Multiplies as unsigned, so that large products wrap instead of overflowing a signed int.
    const auto spread = [](int place, uint32_t prime) { return static_cast<uint32_t>(place) * prime; };
    // The result is 0, 1 or 2. With seed 0, tile (0, 0) gives 0 and tile (1, 0) gives 73856093 % 3
    // = 2.
    return (spread(x, 73856093) ^ spread(z, 19349663) ^ static_cast<uint32_t>(map.Spec.Seed)) % 3;
}

/// What stands on a tile before the zone has its say.
static PropShape Standard(const SiteMap& map, int x, int z)
{
    // The first match wins from here on, so a bell or terminal tile keeps its shape whatever else
    // the map has there.
    const int tile = map.Index(x, z);
    if (map.HasBell && tile == map.BellTile)
        return {1.0f, 0.5f, SiteSurface::Panel};
    if (map.HasTerminal && tile == map.TerminalTile)
        return {0.78f, 0.94f, SiteSurface::Desk};
    // Every branch of this switch returns, so pieces, spawn rooms and plain shapes below are never
    // reached in a village.
    if (map.Rural())
        switch (map.Village->GroundAt(x, z))
        {
        case Ground::Water: return {1.2f, 1.0f, SiteSurface::Water};
        case Ground::Hay: return {0.92f, 0.9f, SiteSurface::Hay};
        case Ground::Fence: return {1.05f, 1.0f, SiteSurface::Fence};
        default: return {0.8f, 0.9f, SiteSurface::Desk};
        }
    // Cabinets alternate like a chessboard: (4, 6) gives 2, which is even, and becomes a low one,
    // while (4, 7) gives 3 and stays 1.9 high. The surface is left out and so stays Cabinet.
    if (const FurnitureKind kind = map.PieceAt(x, z); kind == FurnitureKind::Cabinet && (x ^ z) % 2 == 0)
        return {0.95f, 0.8f};
    else if (kind != FurnitureKind::None)
        return PropShape::Of(kind);
    if (const SiteCell* cell = map.CellAt(SiteMap::Center(x, z)); cell && cell->Kind == RoomKind::Spawn)
        return PropShape::Of(FurnitureKind::Bunk);
    // Must hold as many entries as Variant has results, since that number is used as the index
    // unchecked.
    constexpr PropShape Plain[] = {{1.9f, 0.86f}, {0.78f, 0.94f, SiteSurface::Desk}, {0.95f, 0.8f}};
    return Plain[PropShape::Variant(map, x, z)];
}

PropShape PropShape::At(const SiteMap& map, int x, int z)
{
    PropShape shape = Standard(map, x, z);
    const SiteSurface look = SiteLooks::Swap(map.Spec.Zone, shape.Surface);
    // Needed before the search: a low cabinet that keeps its surface would otherwise find the
    // Cabinet kind and grow from 0.95 to 1.9.
    if (look == shape.Surface)
        return shape;
    // Kinds numbered above Car are not searched. Table and Desk share a surface but not a size, so
    // the one with the lower number is found.
    for (int kind = 1; kind <= static_cast<int>(FurnitureKind::Car); ++kind)
        if (const PropShape other = Of(static_cast<FurnitureKind>(kind)); other.Surface == look)
            return other;
    // No kind has this surface, so only the picture changes and the standard size stays.
    shape.Surface = look;
    return shape;
}

}
