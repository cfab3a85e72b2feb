/*
 * Assembles what is seen of one cell as a mesh. Cell picks a village, facility or open builder by
 * zone, and each puts its faces into the shared _faces. Finish then hands them over under a name,
 * or returns null if there are none. Whatever adds faces must therefore run before Finish, or it
 * would miss its mesh. PocketDimension gathers and finishes its own square of tiles in the same
 * way.
 */
#include "games/scp/site/looks/CellBuilder.h"

#include <algorithm>

#include <fmt/format.h>

namespace Zuvo::Games::Scp
{

using namespace Logic;

CellBuilder::CellBuilder(const SiteMap& map) : _map(map), _look(SiteLooks::For(map.Spec.Zone)), _faces(map.Spec.Zone, map.Ceiling)
{
}

std::shared_ptr<Mesh> CellBuilder::Cell(const SiteCell& cell)
{
    if (_map.Rural())
        VillageCell(cell);
    else if (SiteZones::IsSite(_map.Spec.Zone))
        FacilityCell(cell);
    else
        OpenCell(cell);
    // Only the door's CellA draws the lintel, so that the cell on its other side doesn't draw it a
    // second time.
    if (!_map.Rural() && !_map.Cabinet())
        for (const SiteDoor& door : _map.Doors)
            if (door.CellA == cell.Index)
                Lintel(door);
    return Finish(fmt::format("Cell {},{}", cell.X, cell.Z));
}

void CellBuilder::FacilityCell(const SiteCell& cell)
{
    ForTiles(cell, [&](int x, int z, Tile tile)
    {
        if (tile == Tile::Wall)
            return;
        _faces.FloorTile(x, z, 0.0f, FloorOf(cell, x, z, tile));
        _faces.CeilingTile(x, z, Height(), _look.Ceiling);
        // Walls are drawn from the floor tile that faces them, which is why wall tiles themselves
        // were skipped above.
        for (const Edge& edge : TileEdges)
            if (!Walkable(x + edge.X, z + edge.Z))
                FacilityWall(cell, x, z, edge);
        if (tile == Tile::Prop && !_map.OnPot(x, z))
            Furniture(x, z);
    });
    // A cell is nine tiles wide, so this is its lowest corner in tiles.
    if (cell.Kind == RoomKind::Room && _look.HasRug())
        Rug(9 * cell.X, 9 * cell.Z);
    if (cell.Kind == RoomKind::Corridor && _look.Pipes)
        CorridorPipes(cell);
    for (const SiteLamp& lamp : _map.Lamps)
        if (lamp.Cell == cell.Index)
            Fixture(lamp.Position);
}

/// Store, forest and cabinet maze.
void CellBuilder::OpenCell(const SiteCell& cell)
{
    ForTiles(cell, [&](int x, int z, Tile tile)
    {
        if (tile == Tile::Wall)
        {
            // In the forest, wall tiles are ground with a tree on it, except where the map has
            // concrete.
            if (_map.Forest() && !_map.Concrete(x, z))
            {
                _faces.FloorTile(x, z, 0.0f, SiteSurface::ForestFloor);
                Tree(x, z);
            }
            return;
        }
        _faces.FloorTile(x, z, 0.0f, FloorOf(cell, x, z, tile));
        // The forest is open to the sky apart from its escape; the other places have a ceiling
        // throughout.
        if (!_map.Forest() || _map.InEscape(SiteMap::Center(x, z)))
            _faces.CeilingTile(x, z, Height(),
                               _map.Cabinet() && !_map.BeyondCabinet(x, z) ? SiteSurface::RustCeiling : SiteSurface::Ceiling);
        for (const Edge& edge : TileEdges)
            if (!Walkable(x + edge.X, z + edge.Z))
                OpenWall(cell, x, z, edge);
        if (tile == Tile::Prop && !_map.OnPot(x, z))
            Furniture(x, z);
    });
    if (_map.Cabinet())
        for (const SiteLamp& lamp : _map.Lamps)
            if (lamp.Cell == cell.Index)
                Cord(lamp.Position);
}

SiteSurface CellBuilder::FloorOf(const SiteCell& cell, int x, int z, Tile tile) const
{
    using enum SiteSurface;
    // The first match wins, so the maze and the escape come before doors and rooms: a door tile in
    // there gets no stripe.
    if (_map.Cabinet())
        return _map.BeyondCabinet(x, z) ? Floor : SafetyFloor;
    if (_map.InEscape(SiteMap::Center(x, z)))
        return _map.Forest() ? Floor : LiftFloor;

    // The middle three of a cell's nine tiles. For cell 2, which covers 18 to 26, these are 21 to
    // 23.
    const auto inMiddle = [](int v, int cellAt) { return v - 9 * cellAt >= 3 && v - 9 * cellAt <= 5; };
    const bool chamber = cell.Kind == RoomKind::Chamber && inMiddle(x, cell.X) && inMiddle(z, cell.Z);
    // Places that don't take their floors from the zone's look: those that are no facility, and
    // looks with TallQuad set.
    const bool plain = !SiteZones::IsSite(_map.Spec.Zone) || _look.TallQuad;
    // The gate's tiles are striped in every zone that gets this far, other doors only in plain
    // ones.
    if (tile == Tile::Door)
        return plain || _map.DoorAt[static_cast<size_t>(_map.Index(x, z))] == _map.GateDoor ? Stripe : _look.Doorway;
    if (!plain)
        return cell.Kind == RoomKind::Exit ? Floor : chamber ? ChamberFloor : _look.Floor;
    if (_map.Store)
        return cell.Kind == RoomKind::Exit ? Floor : StoreFloor;
    if (_map.Forest())
        return _map.Trail[static_cast<size_t>(_map.Index(x, z))] ? Trail : ForestFloor;
    return cell.Kind == RoomKind::Spawn ? SpawnFloor : chamber ? ChamberFloor : Floor;
}

/// From the door's top to the ceiling.
void CellBuilder::Lintel(const SiteDoor& door)
{
    // Reaches 0.1 past the opening on both sides: a door 2 wide gets a lintel from -1.1 to 1.1.
    const float along = (door.Width + 0.2f) / 2;
    const Vec3 half = door.AcrossX ? Vec3(along, 0.0f, 0.25f) : Vec3(0.25f, 0.0f, along),
               center(door.Center.x, 0.0f, door.Center.z);
    // The top meets the ceiling and can't be seen, so only the underside gets a cap.
    _faces.Cuboid(center - half + Up * DoorHeight, center + half + Up * Height(),
                  SiteZones::IsSite(_map.Spec.Zone) ? _look.Lintel : SiteSurface::DarkWall, FaceMesh::Caps::Bottom);
}

std::shared_ptr<Mesh> CellBuilder::PocketDimension()
{
    for (int z = _map.PocketZ0; z < _map.PocketZ0 + SiteSpec::PocketSize; ++z)
        for (int x = _map.PocketX0; x < _map.PocketX0 + SiteSpec::PocketSize; ++x)
        {
            // The square may contain walls. These get no faces of their own; their walkable
            // neighbours draw them below.
            if (!Walkable(x, z))
                continue;
            _faces.FloorTile(x, z, 0.0f, SiteSurface::Ooze);
            _faces.CeilingTile(x, z, Height(), SiteSurface::Rot);
            for (const Edge& edge : TileEdges)
                if (!Walkable(x + edge.X, z + edge.Z))
                    _faces.Wall(Vec3(x, 0, z) + edge.A, Vec3(x, 0, z) + edge.B, edge.Normal, 0.0f, Height(), SiteSurface::Rot);
        }
    return Finish("Pocket");
}

}
