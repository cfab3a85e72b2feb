#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "base/Math.h"
#include "games/scp/logic/site/Links.h"

namespace Zuvo::Games::Scp::Logic
{

enum class PlotKind : uint8_t
{
    Road,
    House,
    Barn,
    Field,
    Woods,
    Lake,
    Truck,
};

/// What a village tile is made of: drawn, and read by the HUD's map.
enum class Ground : uint8_t
{
    Grass,
    Asphalt,
    RoadLine,
    Earth,
    Boards,
    Water,
    Fence,
    Hay,
    Tree,
    HouseWall,
    BarnWall,
    Truck,
    TruckFloor,
    Furniture,
    Furrows,
};

struct VillageHouse
{
    int Id = 0;
    int Cell = 0;
    int Road = 0;                          ///< the road cell that it faces
    Links Facing = Links::None;            ///< its cell's side towards that road
    int X0 = 0, Z0 = 0, X1 = 0, Z1 = 0;    ///< tiles with the walls, both ends included
    int Front = -1, Back = -1;             ///< doors; barns have no back door
    Vec3 Driveway{};
    float DrivewayYaw = 0.0f;
    bool Barn = false;
    bool Lit = false;

    /// Within the walls.
    bool Inside(const Vec3& p) const
    {
        return p.x > static_cast<float>(X0 + 1) && p.x < static_cast<float>(X1) && p.z > static_cast<float>(Z0 + 1) &&
               p.z < static_cast<float>(Z1);
    }
};

/// The village's roads and plots, cell by cell. The truck's cell is road, but nobody drives there.
struct VillagePlan
{
    static constexpr int N = 9;    ///< tiles along a cell
    static constexpr float RoadHalfWidth = 1.5f;

    VillagePlan(int cellsX, int cellsZ);

    int CellsX, CellsZ;
    std::vector<Links> Roads;    ///< by cell; at the village's edge a link may lead out
    std::vector<PlotKind> Plots;
    std::vector<int> HouseAt;    ///< by cell, -1 where none stands
    std::vector<VillageHouse> Houses;
    std::vector<int> Exits;    ///< cells whose road leaves the village
    int Start = -1;            ///< the truck's cell
    int Lake = -1;
    int LakeShore = -1;             ///< a road cell beside the lake
    std::vector<Ground> Grounds;    ///< by tile

    Ground GroundAt(int x, int z) const;
    int Count() const { return CellsX * CellsZ; }
    bool IsRoad(int cell) const { return cell >= 0 && cell < Count() && Roads[cell] != Links::None; }
    bool Drivable(int cell) const { return IsRoad(cell) && cell != Start; }
    int Index(int cx, int cz) const { return cx + cz * CellsX; }
    Vec3 Center(int cell) const;
    // -1 for a cell outside
    int Cell(int cx, int cz) const { return cx < 0 || cz < 0 || cx >= CellsX || cz >= CellsZ ? -1 : Index(cx, cz); }
    int CellAt(const Vec3& p) const;
    int Neighbor(int cell, Links side) const;

    static Vec3 Step(Links side);
    static float Yaw(Links side);
    /// The side on which the cell's road leaves the village, or none.
    Links Outward(int cell) const;
    /// Where the road of an exit cell ends.
    Vec3 Edge(int exit) const;

    /// Drives from a cell to every other; the largest int where no road leads.
    std::vector<int> Steps(int from) const;
    /// Cells from one to the other, both included.
    std::optional<std::vector<int>> Route(int from, int to) const;

    struct RoadPoint
    {
        Vec3 Point{};
        int Cell = -1;
        float Distance = 3.4028235e38f;
    };
    /// The nearest point of the roads that can be driven; the point itself and cell -1 when there are none.
    RoadPoint Nearest(const Vec3& p) const;
    /// The point of a segment nearest to p, on the ground.
    static Vec3 Closest(const Vec3& a, const Vec3& b, const Vec3& p);

    /// The house whose rooms hold the point; null outside.
    const VillageHouse* HouseIn(const Vec3& p) const;
    /// The house on the point's cell, indoors or not.
    const VillageHouse* PlotOf(const Vec3& p) const;
};

}
