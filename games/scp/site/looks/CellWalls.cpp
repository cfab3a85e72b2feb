/*
 * Turns the edges of open tiles into upright faces, with pictures or lights hung on some of them.
 * FacilityWall and OpenWall take the tile one stands in, find what lies beyond through edge.X and
 * edge.Z, and pick a look; Painted and Stack then divide the height into pieces and pass them to
 * _faces. FacilityWall yields to TallPiece where a tall piece stands beyond the edge, and
 * otherwise ends in Decorate, which may hang something through Decal. Shining faces go to sub-mesh
 * 1, and the selection is set back to 0 afterwards because the wall calls rely on it.
 */
#include <cmath>

#include "games/scp/site/looks/CellBuilder.h"

// Walls, the furniture that is one with them, and what hangs on them.
namespace Zuvo::Games::Scp
{

using namespace Logic;

namespace
{

constexpr float TallestPicture = 3.4f;    // metres; above it walls go on in bands
// Without this gap the two faces would share a plane and flicker against each other.
constexpr float Off = 0.012f;             // metres from a wall to what hangs on it

// Gives each of the four faces of one wall tile a hash of its own, so that opposite sides of a
// wall are decorated independently.
uint32_t FaceHash(int x, int z, const Vec3& normal)
{
    // The offset keeps the number positive before the cast to unsigned: -1, 0 and 1 become 4, 7
    // and 10.
    const auto side = [](float n) { return static_cast<uint32_t>(static_cast<int>(n * 3.0f + 7.0f)); };
    return static_cast<uint32_t>(x) * 73856093u ^ static_cast<uint32_t>(z) * 19349663u ^ side(normal.x) * 83492791u ^
           side(normal.z) * static_cast<uint32_t>(-1640531535);
}

struct DecalSize
{
    float Width, Height, Center;    ///< The last above the floor.
};

DecalSize SizeOf(SiteSurface surface, float ceiling)
{
    switch (surface)
    {
        using enum SiteSurface;
    case Painting:
    case Portrait: return {0.7f, 0.56f, 1.65f};
    case Poster: return {0.46f, 0.62f, 1.55f};
    case Chalkboard: return {0.94f, 0.62f, 1.45f};
    case Sign: return {0.5f, 0.3f, 1.95f};
    // Hangs from the top instead of standing off the floor: under a 3 m ceiling the center is
    // 2.45, so it spans 2.3 to 2.6.
    case Vent: return {0.46f, 0.3f, std::min(ceiling, TallestPicture) - 0.55f};
    case GlowScreen: return {0.52f, 0.36f, 1.5f};
    case GlowLeds: return {0.6f, 0.4f, 1.2f};
    // At 1.4 m high it ends 0.3 m below a low ceiling; from 3.6 m upwards the center stays at 2.6.
    case GlowStained: return {0.56f, 1.4f, std::min(ceiling - 1.0f, 2.6f)};
    case GlowWindow: return {0.62f, 0.92f, 1.75f};
    case GlowNeon: return {0.8f, 0.06f, 2.25f};
    case GlowExit: return {0.42f, 0.2f, 2.45f};
    default: return {0.5f, 0.5f, 1.5f};
    }
}

}

/// Bands of about 1.13 m, so that pictures keep their proportions under any ceiling.
void CellBuilder::Stack(const Vec3& a, const Vec3& b, const Vec3& normal, SiteSurface surface, SiteSurface low, float from,
                        float to)
{
    // TallPiece asks for an empty range when the ceiling is no higher than its picture.
    if (to - from < 0.01f)
        return;
    // A height of 3.4 gives 3 bands of 1.13 m, one of 2.8 gives 2 bands of 1.4 m.
    const int bands = std::max(1, RoundToInt((to - from) / 1.13f));
    const float height = (to - from) / static_cast<float>(bands);
    for (int i = 0; i < bands; ++i)
    {
        const float y = from + static_cast<float>(i) * height;
        // The low surface is only for the band that touches the floor; a stack that starts higher
        // up has none.
        _faces.Wall(a, b, normal, y, y + height, i == 0 && from < 0.01f && low != SiteSurface::None ? low : surface);
    }
}

// Shows the lowest rows of the picture once, as a strip at the floor, and repeats the rest above
// it in panels of about a metre.
void CellBuilder::Painted(const Vec3& a, const Vec3& b, const Vec3& normal, float height, SiteSurface surface, const Foot& foot)
{
    const float footShare = static_cast<float>(foot.Rows) / SiteAtlas::Px;
    Vec4 panel = _faces.Rect(surface);
    // Cuts the foot's rows off the panel, or they would reappear at the bottom of each repeat.
    panel.y += (panel.w - panel.y) * footShare;
    _faces.Wall(a, b, normal, 0.0f, foot.Height, surface, footShare);
    // With a height of 3 and a foot of 0.12 the remaining 2.88 m become 3 panels of 0.96 m.
    const int panels = std::max(1, RoundToInt(height - foot.Height));
    for (int i = 0; i < panels; ++i)
        _faces.Wall(a, b, normal, foot.Height + (height - foot.Height) * static_cast<float>(i) / static_cast<float>(panels),
                    foot.Height + (height - foot.Height) * static_cast<float>(i + 1) / static_cast<float>(panels), panel);
}

void CellBuilder::FacilityWall(const SiteCell& cell, int x, int z, const Edge& edge)
{
    const Vec3 corner(x, 0, z), a = corner + edge.A, b = corner + edge.B;
    const FurnitureKind kind = _map.PieceAt(x + edge.X, z + edge.Z);
    // Returns before Decorate, so nothing is hung on a tall piece.
    if (SiteLooks::Tall(kind) != SiteSurface::None)
        return TallPiece(kind, a, b, edge.Normal);
    if (_look.TallQuad)
        Painted(a, b, edge.Normal, Height(), cell.Dark ? SiteSurface::DarkWall : _look.Wall, {});
    else
        Stack(a, b, edge.Normal, _look.Wall, _look.WallLow, 0.0f, Height());
    Decorate(x, z, edge);
}

void CellBuilder::TallPiece(FurnitureKind kind, const Vec3& a, const Vec3& b, const Vec3& normal)
{
    const SiteSurface surface = SiteLooks::Tall(kind);
    const float top = std::min(Height(), TallestPicture);
    switch (kind)
    {
        using enum FurnitureKind;
    case Pillar:
        // Outside a garage a pillar looks like the wall around it, and leaves here without
        // reaching the glow below.
        if (_map.Spec.Zone != ZoneKind::Garage)
            return Stack(a, b, normal, _look.Wall, _look.WallLow, 0.0f, Height());
        [[fallthrough]];
    case Beam:
    case Pod:
    case Curtain:
    case Column: _faces.Wall(a, b, normal, 0.0f, Height(), surface); break;
    case Server:
    case Partition:
    case Bookcase:
    case PalletRack:
    case Rock:
    case Freezer:
    case Growth: Stack(a, b, normal, surface, SiteSurface::None, 0.0f, Height()); break;
    default:
        // One picture up to 3.4 m at most; what remains under a higher ceiling is filled with wall
        // or pipes.
        _faces.Wall(a, b, normal, 0.0f, top, surface);
        Stack(a, b, normal, kind == Flat ? _look.Wall : SiteSurface::Pipe, SiteSurface::None, top, Height());
    }

    const SiteSurface glow = SiteLooks::TallGlow(kind);
    if (glow == SiteSurface::None)
        return;
    const bool furnace = kind == FurnitureKind::Furnace;
    const float side = furnace ? 0.28f : 0.18f, low = furnace ? 0.45f : 0.35f;
    const float high = furnace ? 1.05f : kind == FurnitureKind::Tank ? top - 0.45f : 2.1f;
    // Insets both ends by the same share of the edge: 0.18 leaves a glowing field 0.64 m wide on a
    // tile.
    const Vec3 from = a + (b - a) * side + normal * Off, to = b - (b - a) * side + normal * Off;
    _faces.Glow(from + Up * low, to + Up * low, to + Up * high, from + Up * high, normal, glow);
}

void CellBuilder::OpenWall(const SiteCell& cell, int x, int z, const Edge& edge)
{
    const Vec3 corner(x, 0, z), a = corner + edge.A, b = corner + edge.B;
    const int wx = x + edge.X, wz = z + edge.Z;
    if (_map.Forest())
    {
        if (!_map.Concrete(wx, wz))
            return;
        const SiteSurface wall = cell.Dark ? SiteSurface::DarkWall : SiteSurface::Wall;
        Vec4 upper = _faces.Rect(wall);
        // Drops the lowest 40 percent of the picture, so that the upper part of the concrete
        // doesn't repeat the foot of the wall.
        upper.y += 0.4f * (upper.w - upper.y);
        _faces.Wall(a, b, edge.Normal, 0.0f, Height(), wall);
        _faces.Wall(a, b, edge.Normal, Height(), ConcreteHeight, upper);
    }
    else if (_map.Cabinet() && !_map.BeyondCabinet(x, z))
        for (int band = 0; band < 3; ++band)
            _faces.Wall(a, b, edge.Normal, Height() / 3 * static_cast<float>(band), Height() / 3 * static_cast<float>(band + 1),
                        SiteSurface::RustWall);
    else if (_map.Store)
    {
        // Inside, the store's walls are its shelves
        const SiteCell* behind = _map.CellAt(SiteMap::Center(wx, wz));
        // The rim of the map and the walls towards an exit room are real walls; the others become
        // shelves.
        const bool outer =
            wx <= 0 || wz <= 0 || wx >= _map.W - 1 || wz >= _map.D - 1 || (behind && behind->Kind == RoomKind::Exit);
        if (outer)
            Painted(a, b, edge.Normal, Height(), SiteSurface::StoreWall, {.Height = 0.12f, .Rows = 3});
        else
            Stack(a, b, edge.Normal, SiteSurface::Shelf, SiteSurface::None, 0.0f, Height());
    }
    else
        Painted(a, b, edge.Normal, Height(), SiteSurface::Wall, {});
}

void CellBuilder::Decorate(int x, int z, const Edge& edge)
{
    const Tile tile = _map.At(x, z);
    // A door or a prop higher than 1.2 m would cover the picture.
    if (tile == Tile::Door || (tile == Tile::Prop && PropShape::At(_map, x, z).Height > 1.2f))
        return;
    const Vec3 wall = SiteMap::Center(x, z) - edge.Normal * 0.5f;
    // Only mirrors that face the same way count, so one on the other side of the wall doesn't
    // clear this face.
    for (const SiteMirror& mirror : _map.Mirrors)
        if (glm::distance(mirror.Center, wall) < mirror.HalfWidth + 0.6f && glm::dot(mirror.Normal, edge.Normal) > 0.5f)
            return;    // it hangs there already
    // Depends only on the seed and the face, so building the same map again hangs the same things.
    uint32_t h = static_cast<uint32_t>(_map.Spec.Seed) ^ FaceHash(x + edge.X, z + edge.Z, edge.Normal);
    h ^= h >> 13;
    h *= 1540483477u;
    h ^= h >> 15;
    // One roll decides both: with shares of 0.1 and 0.2, below 0.1 something glows, from there to
    // 0.3 a plain decal hangs, and above that the wall stays bare. The choice of picture uses
    // higher bits, to be independent of the roll.
    const float g = static_cast<float>(h & 1023) / 1023.0f;
    const Vec3 corner(x, 0, z), a = corner + edge.A, b = corner + edge.B;
    if (!_look.GlowDecals.empty() && g < _look.GlowShare)
        Decal(a, b, edge.Normal, _look.GlowDecals[(h >> 10) % _look.GlowDecals.size()], true);
    else if (!_look.Decals.empty() && g < _look.GlowShare + _look.DecalShare)
        Decal(a, b, edge.Normal, _look.Decals[(h >> 12) % _look.Decals.size()], false);
}

void CellBuilder::Decal(const Vec3& a, const Vec3& b, const Vec3& normal, SiteSurface surface, bool glows)
{
    const auto [width, height, center] = SizeOf(surface, Height());
    _faces.Use(glows ? 1 : 0);
    _faces.Plate((a + b) * 0.5f + normal * Off, Normalize(b - a), normal, width / 2, center - height / 2, center + height / 2,
                 surface);
    _faces.Use(0);
}

}
