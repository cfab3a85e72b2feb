/*
 * Builds the faces of one village cell at a time from the map's plan. Each open tile lays its own
 * floor and draws the house walls it touches, so wall tiles add nothing themselves except trees
 * and the ground below trees and trucks. After the tiles, the cell's house gets its roof and,
 * unless it is a barn, its windows, and road cells get a lamp post. Everything goes into the
 * shared `_faces`, which a lake tile has to switch back to 0 before anything else is added.
 */
#include <algorithm>

#include "games/scp/site/looks/CellBuilder.h"

// The village: ground, houses, fields and lamp posts.
namespace Zuvo::Games::Scp
{

using namespace Logic;
using Caps = FaceMesh::Caps;

namespace
{

constexpr float RoofRise = 1.5f, Eaves = 0.35f;
// Both parts of a normal tilted by 45 degrees: twice 0.7071 squared is 1, so the normal has unit
// length. It is the same for every roof, however wide the house.
constexpr float Slope = 0.7071f;

SiteSurface WallOf(const VillageHouse* house)
{
    // The null test has to come first, as it guards the reads after it. Id 4 gives plaster and Id
    // 5 planks; a barn is planks whatever its Id.
    return !house || house->Barn || house->Id % 2 != 0 ? SiteSurface::Planks : SiteSurface::Plaster;
}

SiteSurface GroundOf(Ground ground, int z)
{
    switch (ground)
    {
    case Ground::Asphalt: return SiteSurface::Asphalt;
    // Cells are nine tiles wide, so a remainder of 4 is the middle row of a cell: at z = 4, 13 or
    // 22 the line runs along x, in the other rows along z.
    case Ground::RoadLine: return z % 9 == 4 ? SiteSurface::RoadLineX : SiteSurface::RoadLineZ;
    case Ground::Earth: return SiteSurface::Trail;
    case Ground::Boards:
    case Ground::Furniture: return SiteSurface::Desk;
    case Ground::Truck:
    case Ground::TruckFloor: return SiteSurface::LiftFloor;
    case Ground::Furrows: return SiteSurface::Furrows;
    default: return SiteSurface::Grass;
    }
}

/// How far a window moves along its wall to make room for a door.
float Shift(const Vec3& a, const Vec3& b, const std::vector<Vec3>& doors)
{
    // The first door within 1.4 m of the wall's middle decides. A door towards b, or exactly in
    // the middle, pushes the window towards a: on a wall from 0 to 10 with a door at 5.5 the
    // result is -1.7, and the window sits at 3.3.
    const Vec3 middle = (a + b) * 0.5f;
    for (const Vec3& door : doors)
        if (glm::distance(door, middle) < 1.4f)
            return glm::dot(door - middle, b - a) >= 0.0f ? -1.7f : 1.7f;
    return 0.0f;
}

}

void CellBuilder::VillageCell(const SiteCell& cell)
{
    const VillagePlan& village = *_map.Village;
    const int at = village.HouseAt[static_cast<size_t>(cell.Index)];
    // An index below zero or past the end of the list means a cell without a house, so later uses
    // of `house` have to allow for null.
    const VillageHouse* house = at >= 0 && at < std::ssize(village.Houses) ? &village.Houses[static_cast<size_t>(at)] : nullptr;
    const SiteSurface wall = WallOf(house);

    ForTiles(cell, [&](int x, int z, Tile tile)
    {
        const Ground ground = village.GroundAt(x, z);
        if (tile == Tile::Wall)
        {
            if (ground == Ground::Tree || ground == Ground::Truck)
                _faces.FloorTile(x, z, 0.0f, ground == Ground::Tree ? SiteSurface::Grass : SiteSurface::Asphalt);
            if (ground == Ground::Tree)
                Tree(x, z);
            return;
        }
        // Leaves before the usual floor is laid; at height 0 that floor would cover the sunken
        // water.
        if (ground == Ground::Water)
            return Lake(x, z);
        _faces.FloorTile(x, z, 0.0f, GroundOf(ground, z));
        if (house && house->Inside(SiteMap::Center(x, z)))
            _faces.CeilingTile(x, z, HouseWall, SiteSurface::Planks);
        const Vec3 corner(x, 0, z);
        for (const Edge& edge : TileEdges)
            if (HouseWallAt(x + edge.X, z + edge.Z))
                _faces.Wall(corner + edge.A, corner + edge.B, edge.Normal, 0.0f, HouseWall, wall);
        // The piece of wall above the opening, from the door's height up to the ceiling. It has
        // caps at both ends because its underside is seen when walking through.
        if (tile == Tile::Door && house)
            _faces.Cuboid(corner + Up * HouseDoor, corner + Vec3(1, HouseWall, 1), wall, Caps::Both);
        else if (tile == Tile::Prop)
            VillageProp(x, z, ground);
    });
    if (house)
    {
        Roof(*house, wall);
        if (!house->Barn)
            Windows(*house, false);
    }
    if (village.IsRoad(cell.Index) && cell.Index != village.Start)
        LampPost(9 * cell.X, 9 * cell.Z);
}

/// A little below the meadow; it keeps the last light of the sky.
void CellBuilder::Lake(int x, int z)
{
    constexpr float Depth = 0.08f;
    // Only the water goes in between the two `Use` calls. The banks, and whatever is built after
    // this tile, rely on the switch back to 0.
    _faces.Use(1);
    _faces.FloorTile(x, z, -Depth, SiteSurface::Water);
    _faces.Use(0);
    const Vec3 corner(x, -Depth, z);
    for (const Edge& edge : TileEdges)
        if (_map.Village->GroundAt(x + edge.X, z + edge.Z) != Ground::Water)
            _faces.Wall(corner + edge.A, corner + edge.B, edge.Normal, 0.0f, Depth, SiteSurface::Trail, 0.1f);
}

bool CellBuilder::HouseWallAt(int x, int z) const
{
    // The ground alone doesn't decide: a tile with wall ground that can be walked on gets no face,
    // which keeps openings free.
    const Ground ground = _map.Village->GroundAt(x, z);
    return !Walkable(x, z) && (ground == Ground::HouseWall || ground == Ground::BarnWall);
}

void CellBuilder::VillageProp(int x, int z, Ground ground)
{
    const Vec3 corner(x, 0, z);
    const auto fence = [&](int dx, int dz) { return _map.Village->GroundAt(x + dx, z + dz) == Ground::Fence; };
    if (ground == Ground::Hay)
        return _faces.Cuboid(corner + Vec3(0.06f, 0.0f, 0.06f), corner + Vec3(0.94f, 0.92f, 0.94f), SiteSurface::Hay, Caps::Top);
    if (ground == Ground::Fence)
    {
        // Runs along z only with a fence neighbour in z and none in x. A lone piece, a corner and
        // a crossing therefore all run along x.
        const bool alongZ = !fence(-1, 0) && !fence(1, 0) && (fence(0, 1) || fence(0, -1));
        return _faces.Cuboid(corner + (alongZ ? Vec3(0.45f, 0, 0) : Vec3(0, 0, 0.45f)),
                             corner + (alongZ ? Vec3(0.55f, 1.05f, 1) : Vec3(1, 1.05f, 0.55f)), SiteSurface::Fence, Caps::Top);
    }
    // Picks furniture from the position alone, so a tile gets the same piece at each build.
    // Unsigned arithmetic lets the products wrap without undefined behaviour. Tile (0, 0) gives 0,
    // a table; tile (1, 0) gives 2, a bed.
    switch ((static_cast<uint32_t>(x) * 73856093u ^ static_cast<uint32_t>(z) * 19349663u) % 3)
    {
    case 1: return Furniture(x, z, PropShape::Of(FurnitureKind::Oven));
    case 2: return Furniture(x, z, PropShape::Of(FurnitureKind::Bed));
    default: return Furniture(x, z, PropShape::Of(FurnitureKind::Table));
    }
}

/// The ridge runs along the longer side. Described as if that were x; for other houses the two are exchanged.
void CellBuilder::Roof(const VillageHouse& house, SiteSurface wall)
{
    const bool alongZ = house.X1 - house.X0 < house.Z1 - house.Z0;
    const auto turn = [alongZ](float along, float y, float across)
    { return alongZ ? Vec3(across, y, along) : Vec3(along, y, across); };
    // X1 and Z1 are the last tiles inside the house, hence the 1 added for the outer edge: tiles 2
    // to 7 span 2 to 8.
    const float x0 = static_cast<float>(house.X0), x1 = static_cast<float>(house.X1 + 1);
    const float z0 = static_cast<float>(house.Z0), z1 = static_cast<float>(house.Z1 + 1);
    const float from = alongZ ? z0 : x0, to = alongZ ? z1 : x1, near = alongZ ? x0 : z0, far = alongZ ? x1 : z1;
    const float middle = (near + far) / 2, ridge = HouseWall + RoofRise;
    const Vec4& tiles = _faces.Rect(SiteSurface::RoofTiles);

    for (const float side : {-1.0f, 1.0f})
    {
        const float eave = side < 0.0f ? near - Eaves : far + Eaves;
        // Left and right are as seen from outside, so they change places between the two slopes.
        // Exchanging x and z mirrors the shape, which would turn the faces inside out; comparing
        // with `alongZ` swaps them once more.
        const float left = (side < 0.0f) != alongZ ? from - Eaves : to + Eaves,
                    right = (side < 0.0f) != alongZ ? to + Eaves : from - Eaves;
        _faces.Sheet(turn(left, HouseWall, eave), turn(right, HouseWall, eave), turn(right, ridge, middle),
                     turn(left, ridge, middle), turn(0.0f, Slope, side * Slope), tiles);

        const float end = side < 0.0f ? from : to, a = (side < 0.0f) != alongZ ? far : near,
                    b = (side < 0.0f) != alongZ ? near : far;
        const Vec3 top = turn(end, ridge, middle);
        // The gable is a triangle, given as a quad whose last two corners are both the ridge's
        // end.
        _faces.Quad(turn(end, HouseWall, a), turn(end, HouseWall, b), top, top, turn(side, 0.0f, 0.0f), wall);
    }
}

/// One in each wall. Lit ones lie a little before the others, and are the house's lamp.
void CellBuilder::Windows(const VillageHouse& house, bool lit)
{
    std::vector<Vec3> doors;
    for (const int id : {house.Front, house.Back})
        if (id >= 0)
            doors.push_back({_map.Doors[static_cast<size_t>(id)].Center.x, 0.0f, _map.Doors[static_cast<size_t>(id)].Center.z});

    const float off = lit ? 0.035f : 0.02f;
    const Vec3 sw(house.X0, 0, house.Z0), se(house.X1 + 1, 0, house.Z0), nw(house.X0, 0, house.Z1 + 1),
        ne(house.X1 + 1, 0, house.Z1 + 1);
    const auto window = [&](const Vec3& a, const Vec3& b, const Vec3& normal)
    {
        const Vec3 along = Normalize(b - a), foot = (a + b) * 0.5f + along * Shift(a, b, doors) + normal * off;
        // Seen from outside, the left is where the normal turned about up points
        _faces.Plate(foot, glm::cross(normal, Up), normal, 0.42f, 1.0f, 1.8f, SiteSurface::Window);
    };
    window(sw, se, -Forward);
    window(nw, ne, Forward);
    window(sw, nw, -Right);
    window(se, ne, Right);
}

void CellBuilder::LampPost(int x, int z)
{
    const Vec3 foot(static_cast<float>(x) + 6.38f, 0.0f, static_cast<float>(z) + 6.38f);
    _faces.Post(foot, 0.07f, 0.0f, 4.4f, SiteSurface::DarkWall, Caps::Top);

    const Vec3 a = foot + Up * 4.34f, b(static_cast<float>(x) + 5.3f, 4.34f, static_cast<float>(z) + 5.3f);
    // Level and at right angles to the arm. The arm runs from the post towards the cell's middle,
    // 1.08 m in x and in z, and is a bar 10 cm wide made of a top and two sides.
    const Vec3 side = Normalize(Vec3(a.z - b.z, 0.0f, b.x - a.x)), half = side * 0.05f, up = Up * 0.05f;
    const Vec4& iron = _faces.Rect(SiteSurface::DarkWall);
    _faces.Sheet(a - half + up, b - half + up, b + half + up, a + half + up, Up, iron);
    _faces.Sheet(a - half - up, b - half - up, b - half + up, a - half + up, -side, iron);
    _faces.Sheet(a + half - up, b + half - up, b + half + up, a + half + up, side, iron);
}

}
