#pragma once

#include "games/scp/logic/site/SiteMap.h"
#include "games/scp/site/PropShape.h"
#include "games/scp/site/looks/FaceMesh.h"
#include "games/scp/site/looks/ZoneLook.h"

namespace Zuvo::Games::Scp
{

/// Makes the meshes that a site is seen as, one cell or a few flights of stairs at a time. All that is chosen follows from place
/// and stage, so everybody sees the same. The first sub-mesh is lit, the second glows; both show the atlas.
///
/// CellBuilder.cpp says what a cell consists of. Its other files are the kinds of places and of things.
class CellBuilder
{
public:
    static constexpr float DoorHeight = 2.7f;
    static constexpr float ConcreteHeight = 14.0f;                 ///< Height of the walls at the forest's ends.
    static constexpr float HouseWall = 2.6f, HouseDoor = 2.15f;    ///< Heights in the village's houses.
    static constexpr int FlightsAtOnce = 6;

    /// The map must outlive it.
    explicit CellBuilder(const Logic::SiteMap& map);

    // None where there is nothing to see
    std::shared_ptr<Mesh> Cell(const Logic::SiteCell& cell);
    std::shared_ptr<Mesh> PocketDimension();
    /// The top of a stairwell, without its flights.
    std::shared_ptr<Mesh> StairTop();
    /// Those flights, `to` not included, each with the landing at its foot.
    std::shared_ptr<Mesh> Stairs(int from, int to);
    /// What shines of the cell's lamps.
    std::shared_ptr<Mesh> LampBodies(int cell);
    std::shared_ptr<Mesh> MazePipes();

    FaceMesh& Faces() { return _faces; }
    const Logic::SiteMap& Map() const { return _map; }
    const ZoneLook& Look() const { return _look; }
    float Height() const { return _map.Ceiling; }

private:
    using Edge = TileEdge;

    template <typename Each>
    void ForTiles(const Logic::SiteCell& cell, const Each& each)
    {
        for (int z = 9 * cell.Z; z < 9 * cell.Z + 9; ++z)
            for (int x = 9 * cell.X; x < 9 * cell.X + 9; ++x)
                each(x, z, _map.At(x, z));
    }
    bool Walkable(int x, int z) const { return _map.At(x, z) != Logic::Tile::Wall; }
    std::shared_ptr<Mesh> Finish(std::string name) { return _faces.IsEmpty() ? nullptr : _faces.Take(std::move(name)); }

    void FacilityCell(const Logic::SiteCell& cell);
    void OpenCell(const Logic::SiteCell& cell);
    SiteSurface FloorOf(const Logic::SiteCell& cell, int x, int z, Logic::Tile tile) const;
    void Lintel(const Logic::SiteDoor& door);

    // CellWalls.cpp. A wall stands over an edge of the floor tile (x, z)
    void Stack(const Vec3& a, const Vec3& b, const Vec3& normal, SiteSurface surface, SiteSurface low, float from, float to);
    void FacilityWall(const Logic::SiteCell& cell, int x, int z, const Edge& edge);
    void TallPiece(Logic::FurnitureKind kind, const Vec3& a, const Vec3& b, const Vec3& normal);
    /// The lowest rows of a picture.
    struct Foot
    {
        float Height = 0.7f;
        int Rows = 9;
    };
    /// One foot, then panels up to the ceiling.
    void Painted(const Vec3& a, const Vec3& b, const Vec3& normal, float height, SiteSurface surface, const Foot& foot);
    void OpenWall(const Logic::SiteCell& cell, int x, int z, const Edge& edge);
    void Decorate(int x, int z, const Edge& edge);
    void Decal(const Vec3& a, const Vec3& b, const Vec3& normal, SiteSurface surface, bool glows);

    // CellFittings.cpp
    void Rug(int x, int z);
    void CorridorPipes(const Logic::SiteCell& cell);
    void Fixture(const Vec3& lamp);
    void Cord(const Vec3& lamp);
    void Tree(int x, int z);

    // Furniture.cpp
    void Furniture(int x, int z);
    void Furniture(int x, int z, const PropShape& shape);
    void PlainBox(int x, int z, float width, float height, SiteSurface surface);

    // VillageCells.cpp
    void VillageCell(const Logic::SiteCell& cell);
    void Lake(int x, int z);
    bool HouseWallAt(int x, int z) const;
    void VillageProp(int x, int z, Logic::Ground ground);
    void Roof(const Logic::VillageHouse& house, SiteSurface wall);
    void Windows(const Logic::VillageHouse& house, bool lit);
    void LampPost(int x, int z);

    // StairMeshes.cpp
    template <typename Mine>
    void StairTiles(const Mine& mine);
    void Steps(int flight);
    void GougeMark();

    const Logic::SiteMap& _map;
    const ZoneLook& _look;
    FaceMesh _faces;
};

}
