/*
 * Writes the floor of single cells, then joins neighboring cells through their shared border.
 * Carve keeps to tiles 1 to 7 of a cell, so its outer ring stays wall until Doorways opens it
 * where there is a link. Both rely on links and room kinds being settled beforehand, since these
 * decide the shape of a cell and whether a passage gets a door.
 */
#include "games/scp/logic/gen/FacilitySteps.h"

// From a plan of cells to tiles: rooms, corridors and the doorways between them.
namespace Zuvo::Games::Scp::Logic::SiteGen
{

namespace
{

/// Rounds a cave's corners.
void Bite(SiteMap& map, const SiteCell& cell, SimRandom& rng)
{
    struct Edge
    {
        int X, Z, DX, DZ;
    };
    const auto [x0, z0] = Corner(cell);
    // DX and DZ point inward along the two walls. The corner (7, 1) is always closed, and (6, 1)
    // and (7, 2) may follow; tiles 3 to 5 of each side stay clear for the doorways.
    for (const Edge& e : {Edge{1, 1, 1, 1}, Edge{7, 1, -1, 1}, Edge{1, 7, 1, -1}, Edge{7, 7, -1, -1}})
    {
        Set(map, x0 + e.X, z0 + e.Z, Tile::Wall);
        if (rng.Chance(0.55f))
            Set(map, x0 + e.X + e.DX, z0 + e.Z, Tile::Wall);
        if (rng.Chance(0.55f))
            Set(map, x0 + e.X, z0 + e.Z + e.DZ, Tile::Wall);
    }
}

/// Roughens the walls of a cave's corridor.
void Bulge(SiteMap& map, const SiteCell& cell, SimRandom& rng)
{
    const auto [x0, z0] = Corner(cell);
    // Collected first and opened afterwards: otherwise new floor would count as a neighbor for the
    // next tile, and the bulges would spread in the direction of the scan.
    std::vector<Spot> chosen;
    for (int z = z0 + 1; z <= z0 + 7; ++z)
        for (int x = x0 + 1; x <= x0 + 7; ++x)
        {
            const bool besideFloor = map.At(x + 1, z) == Tile::Floor || map.At(x - 1, z) == Tile::Floor ||
                                     map.At(x, z + 1) == Tile::Floor || map.At(x, z - 1) == Tile::Floor;
            if (map.At(x, z) == Tile::Wall && besideFloor && rng.Chance(0.2f))
                chosen.push_back({x, z});
        }
    for (const Spot& s : chosen)
        Set(map, s.X, s.Z, Tile::Floor);
}

}

void Carve(SiteMap& map, const SiteCell& cell, CarveStyle style, SimRandom& rng)
{
    const int x0 = Corner(cell).X, z0 = Corner(cell).Z;
    const auto floor = [&](int fromX, int toX, int fromZ, int toZ) {
        SetRect(map, x0 + fromX, z0 + fromZ, x0 + toX, z0 + toZ, Tile::Floor);
    };

    if (style == CarveStyle::Halls || cell.IsRoom())
    {
        floor(1, 7, 1, 7);
        if (style == CarveStyle::Caves && cell.Kind == RoomKind::Room)
            Bite(map, cell, rng);
        return;
    }

    // With cells of 9 tiles, a normal corridor covers 3 to 5 and a wide one 2 to 6. The arms below
    // then fill the rest up to tile 1 or 7 on linked sides.
    const int from = style == CarveStyle::Wide ? 2 : 3, to = N - 1 - from;
    floor(from, to, from, to);
    if (Has(cell.Links, Links::North))
        floor(from, to, to + 1, 7);
    if (Has(cell.Links, Links::South))
        floor(from, to, 1, from - 1);
    if (Has(cell.Links, Links::East))
        floor(to + 1, 7, from, to);
    if (Has(cell.Links, Links::West))
        floor(1, from - 1, from, to);
    if (style == CarveStyle::Caves)
        Bulge(map, cell, rng);
}

void Doorways(SiteMap& map, SimRandom& rng)
{
    // Each border belongs to the cell south or west of it, so looking north and east handles it
    // once. CellA of a door is therefore that cell, which AcidRooms uses to tell which side is
    // outside.
    for (const SiteCell& cell : map.Cells)
        for (Links side : {Links::North, Links::East})
        {
            const int next = Beside(map, cell.Index, side);
            if (!Has(cell.Links, side) || next < 0)
                continue;
            const SiteCell& other = map.Cells[next];
            const bool north = side == Links::North;
            const auto [x0, z0] = Corner(cell);

            SiteDoor* door = nullptr;
            if (cell.IsRoom() || other.IsRoom() || rng.Chance(map.Spec.CorridorDoors))
            {
                door = &AddDoor(map, cell.Index, next, north, 3.0f);
                door->Chamber = cell.Kind == RoomKind::Chamber || other.Kind == RoomKind::Chamber;
                door->Center = Vec3(static_cast<float>(x0), 0.0f, static_cast<float>(z0)) +
                               (north ? Vec3(4.5f, 0.0f, 9.0f) : Vec3(9.0f, 0.0f, 4.5f));
            }
            // Tile 8 is the last of this cell and 9 the first of the next, so both outer walls are
            // opened. The door's center at 9.0 lies on the line between them.
            for (int j = 3; j <= 5; ++j)
                for (int depth : {8, 9})
                {
                    const int x = x0 + (north ? j : depth), z = z0 + (north ? depth : j);
                    if (door != nullptr)
                        AddDoorTile(map, *door, x, z);
                    else
                        Set(map, x, z, Tile::Floor);
                }
        }
}

}
