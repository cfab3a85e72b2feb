#pragma once

#include <array>
#include <memory>
#include <string>

#include "engine/graphics/Mesh.h"
#include "games/scp/logic/site/SiteZones.h"
#include "games/scp/site/looks/SiteAtlas.h"

namespace Zuvo::Games::Scp
{

/// Collects faces with pictures of the atlas, to become one mesh. Everything of a site is made with it. Reused from mesh to
/// mesh, it allocates next to nothing.
class FaceMesh
{
public:
    /// Surfaces are those of the zone.
    explicit FaceMesh(Logic::ZoneKind zone, float ceiling);

    /// What is added from now on goes there. The second sub-mesh has a material of its own: glowing, glass or mist.
    void Use(int subMesh) { _subMesh = subMesh; }
    const Vec4& Rect(SiteSurface surface) const { return _rects[static_cast<size_t>(surface)]; }

    /// Seen from the side that its normal points to, where `bl` lies at the lower left. `share` of the picture's height is shown.
    void Quad(const Vec3& bl, const Vec3& br, const Vec3& tr, const Vec3& tl, const Vec3& normal, const Vec4& picture,
              float share = 1.0f);
    void Quad(const Vec3& bl, const Vec3& br, const Vec3& tr, const Vec3& tl, const Vec3& normal, SiteSurface surface,
              float share = 1.0f)
    {
        Quad(bl, br, tr, tl, normal, Rect(surface), share);
    }
    /// Into the second sub-mesh.
    void Glow(const Vec3& bl, const Vec3& br, const Vec3& tr, const Vec3& tl, const Vec3& normal, SiteSurface surface);
    /// Seen from both sides.
    void Sheet(const Vec3& bl, const Vec3& br, const Vec3& tr, const Vec3& tl, const Vec3& normal, const Vec4& picture);

    // Flat faces
    void Floor(float x0, float z0, float x1, float z1, float y, SiteSurface surface);
    void FloorTile(int x, int z, float y, SiteSurface surface);
    void CeilingTile(int x, int z, float y, SiteSurface surface);
    /// Over an edge on the ground, between two heights above it.
    void Wall(const Vec3& a, const Vec3& b, const Vec3& normal, float from, float to, const Vec4& picture, float share = 1.0f);
    void Wall(const Vec3& a, const Vec3& b, const Vec3& normal, float from, float to, SiteSurface surface, float share = 1.0f)
    {
        Wall(a, b, normal, from, to, Rect(surface), share);
    }
    /// An upright rectangle around a point at its foot.
    void Plate(const Vec3& foot, const Vec3& along, const Vec3& normal, float halfWidth, float from, float to,
               SiteSurface surface);

    // Bodies
    enum class Caps : uint8_t
    {
        None,
        Top,
        Bottom,
        Both
    };
    /// Its sides show the picture as a wall of that height would.
    void Cuboid(const Vec3& low, const Vec3& high, SiteSurface surface, Caps caps);
    /// The same around a point: half as wide as told each way, between two heights above it.
    void Post(const Vec3& at, float half, float from, float to, SiteSurface surface, Caps caps);
    /// Each side shows as much of the picture as it measures, a metre all of it: for furniture.
    void Block(const Vec3& low, const Vec3& high, SiteSurface surface);
    /// Each side shows the whole picture.
    void Box(const Vec3& center, const Vec3& size, SiteSurface surface);
    /// Eight-sided, upright, with a lid.
    void Drum(const Vec3& foot, float radius, float height, SiteSurface surface) { Drum(foot, radius, radius, height, surface); }
    /// A drum with another radius at the top.
    void Drum(const Vec3& foot, float radius, float topRadius, float height, SiteSurface surface);
    /// A low hill.
    void Dome(const Vec3& center, float rx, float rz, float height, SiteSurface surface);

    bool IsEmpty() const { return _data.Positions.empty(); }
    bool HasSecond() const { return !_data.Triangles[1].empty(); }
    int TriangleCount() const;
    /// Leaves this empty. A second sub-mesh only where something is in it, unless `both`.
    std::shared_ptr<Mesh> Take(std::string name, bool both = false);

    float Ceiling;

private:
    uint32_t Corner(const Vec3& at, const Vec3& normal, const Vec2& uv);

    std::array<Vec4, SurfaceCount> _rects;
    MeshData _data;
    int _subMesh = 0;
};

/// The four edges of a tile, each with the way into the tile. The order is that in which walls are built.
struct TileEdge
{
    int X, Z;          ///< Where the neighbour lies.
    Vec3 A, B;         ///< From the tile's corner.
    Vec3 Normal;
};
inline constexpr std::array<TileEdge, 4> TileEdges{{
    {0, 1, {0, 0, 1}, {1, 0, 1}, {0, 0, -1}},
    {0, -1, {1, 0, 0}, {0, 0, 0}, {0, 0, 1}},
    {1, 0, {1, 0, 1}, {1, 0, 0}, {-1, 0, 0}},
    {-1, 0, {0, 0, 0}, {0, 0, 1}, {1, 0, 0}},
}};

}
