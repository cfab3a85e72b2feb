/*
 * Builds the props of a tile out of blocks, drums and flat pictures. Furniture sets up a
 * Workbench, which finds out where the back of the piece is and whether the same piece goes on
 * beside it; BuildPiece then picks the parts by the surface of the shape, and PlainBox takes over
 * for surfaces it has no parts for. The parts are given in the tile's own measures from 0 to 1,
 * which Workbench::Place turns to the right side, so one description serves all four directions.
 * Variation comes from Chance, a hash of the tile, and thus stays the same when a mesh is built
 * again.
 */
#include <algorithm>

#include "games/scp/site/looks/CellBuilder.h"

// What stands about on the floor. Each piece fills the box that players bump into.
namespace Zuvo::Games::Scp
{

using namespace Logic;

namespace
{

/// A tile to build on, as if one stood before it: x from the left, z from the back, which is where a wall is.
class Workbench
{
public:
    Workbench(FaceMesh& faces, const SiteMap& map, int x, int z) : _faces(faces), _corner(x, 0, z)
    {
        const auto hash = [](int a, int b)
        { return static_cast<uint32_t>(a) * 73856093u ^ static_cast<uint32_t>(b) * 19349663u; };
        // Dividing by 9 gives tiles in the same 9 by 9 block the same direction: x = 9 to 17 all
        // count as 1.
        _back = hash(x / 9, z / 9) >> 1 & 3;    // what stands free in a room faces one way
        Chance = hash(x, z) >> 3;
        HoldsTerminal = map.HasTerminal && map.Index(x, z) == map.TerminalTile;
        // A wall beside the tile overrides the direction from the hash. In a corner the last match
        // in the order of TileEdges wins: with walls at 0 and 2 the back is 2.
        for (size_t i = 0; i < TileEdges.size(); ++i)
            if (map.At(x + TileEdges[i].X, z + TileEdges[i].Z) == Tile::Wall)
                _back = i;
        const auto same = [&](const Vec3& way)
        {
            const int nx = x + RoundToInt(way.x), nz = z + RoundToInt(way.z);
            return map.At(nx, nz) == Tile::Prop && map.PieceAt(nx, nz) == map.PieceAt(x, z);
        };
        // Place depends on _back, so these two must come after the loop. The difference of two
        // places is the step to the neighbour in the map: with the wall at edge 1, left leads to x
        // - 1.
        JoinsLeft = same(Place(0, 0, 0) - Place(1, 0, 0));
        JoinsRight = same(Place(1, 0, 0) - Place(0, 0, 0));
    }

    void Block(float x0, float x1, float y0, float y1, float z0, float z1, SiteSurface surface) const
    {
        const Vec3 a = Place(x0, y0, z0), b = Place(x1, y1, z1);
        // Turning the tile can exchange the lower and the higher corner, so they are sorted again
        // before the mesh gets them.
        _faces.Block(glm::min(a, b), glm::max(a, b), surface);
    }
    void Drum(float x, float z, float radius, float topRadius, float y0, float y1, SiteSurface surface) const
    {
        // Only the middle is turned; a drum looks the same from all four sides. The mesh wants a
        // height, not an upper end.
        _faces.Drum(Place(x, y0, z), radius, topRadius, y1 - y0, surface);
    }
    // The inset is kept on both sides: with 0.13 and a thickness of 0.06 the legs start at 0.13
    // and 0.81, and the far ones end at 0.87.
    void Legs(float inset, float thick, float y0, float y1, SiteSurface surface) const
    {
        for (const float x : {inset, 1.0f - inset - thick})
            for (const float z : {inset, 1.0f - inset - thick})
                Block(x, x + thick, y0, y1, z, z + thick, surface);
    }
    /// Faces the front; shines by itself if told so.
    void Picture(float x0, float x1, float y0, float y1, float z, SiteSurface surface, bool shines) const
    {
        _faces.Use(shines ? 1 : 0);
        // Begins with x1, because seen from the front the higher x lies on the left, and Quad
        // wants the lower left corner first.
        _faces.Quad(Place(x1, y0, z), Place(x0, y0, z), Place(x0, y1, z), Place(x1, y1, z), TileEdges[_back].Normal, surface);
        _faces.Use(0);
    }
    /// Lies on top and shines.
    void Screen(float x0, float x1, float y, float z0, float z1, SiteSurface surface) const
    {
        // Turning keeps the order of the corners, so the screen faces up for any back, as long as
        // x0 < x1 and z0 < z1.
        _faces.Glow(Place(x0, y, z0), Place(x1, y, z0), Place(x1, y, z1), Place(x0, y, z1), Up, surface);
    }
    void Flame(float x, float y, float z) const
    {
        const Vec3 at = Place(x, y, z);
        _faces.Use(1);
        // Two upright sheets that cross, 6 cm wide and 10 cm high, so that the flame has some
        // width from whichever side one looks.
        for (const Vec3& side : {Right * 0.03f, Forward * 0.03f})
            _faces.Sheet(at - side, at + side, at + side + Up * 0.1f, at - side + Up * 0.1f, glm::cross(side, Up),
                         _faces.Rect(SiteSurface::GlowFlame));
        _faces.Use(0);
    }

    // Pieces take remainders of it by small numbers to choose between variants.
    uint32_t Chance;
    bool JoinsLeft, JoinsRight;    ///< Another piece of its kind goes on there.
    bool HoldsTerminal;            ///< Its own screen stands there.

private:
    Vec3 Place(float x, float y, float z) const
    {
        // The cases must stay in the order of TileEdges: z = 0 has to land on the edge whose index
        // is _back. For 0 the wall lies at z + 1, hence 1 - z. All four are pure turns, without
        // mirroring, which the winding of pictures and screens needs.
        switch (_back)    // by TileEdges
        {
        case 0: return _corner + Vec3(1.0f - x, y, 1.0f - z);
        case 1: return _corner + Vec3(x, y, z);
        case 2: return _corner + Vec3(1.0f - z, y, x);
        default: return _corner + Vec3(z, y, 1.0f - x);
        }
    }

    FaceMesh& _faces;
    Vec3 _corner;
    size_t _back;
};

/// A seat with a back, and arms where it ends.
void Seating(const Workbench& on, SiteSurface cloth, float seat, float back, float arms)
{
    // Where the piece goes on, the seat reaches the edge of the tile, so that two tiles of a sofa
    // meet without a gap; a free end stops 6 cm short.
    const float left = on.JoinsLeft ? 0.0f : 0.06f, right = on.JoinsRight ? 1.0f : 0.94f;
    on.Block(left, right, 0.06f, seat, 0.08f, 0.94f, cloth);
    on.Block(left, right, seat, back, 0.04f, 0.24f, cloth);
    // Arms belong to the ends of a row only, so a sofa over three tiles has one on each outer tile
    // and none in the middle.
    if (arms > seat && !on.JoinsLeft)
        on.Block(0.02f, 0.16f, 0.04f, arms, 0.06f, 0.96f, cloth);
    if (arms > seat && !on.JoinsRight)
        on.Block(0.84f, 0.98f, 0.04f, arms, 0.06f, 0.96f, cloth);
}

/// Slept in, and left in a hurry.
void Sleeping(const Workbench& on, SiteSurface frame, SiteSurface blanket, float head)
{
    on.Block(0.04f, 0.96f, 0.0f, 0.26f, 0.02f, 0.98f, frame);
    on.Block(0.07f, 0.93f, 0.26f, 0.42f, 0.05f, 0.95f, SiteSurface::WhiteWall);
    on.Block(0.2f, 0.8f, 0.42f, 0.5f, 0.08f, 0.32f, SiteSurface::WhiteLow);
    // For one remainder in three the blanket is pushed down towards the foot and bares more of the
    // mattress.
    const float from = on.Chance % 3 == 0 ? 0.62f : 0.42f;
    // Wider than the mattress by 2 cm on each side, and from below its lower edge to 4 cm above
    // it, so that it wraps around and doesn't share a plane with it.
    on.Block(0.05f, 0.95f, 0.24f, 0.46f, from, 0.97f, blanket);
    on.Block(0.04f, 0.96f, 0.26f, head, 0.0f, 0.05f, frame);
}

// The height is that of the upper side of the top; legs, screen and paper are all placed from it.
void OfficeDesk(const Workbench& on, float height, SiteSurface wood)
{
    const float top = height - 0.05f;
    on.Block(0.02f, 0.98f, top, height, 0.03f, 0.97f, wood);
    // Only the free end gets a support of its own; where desks join, the neighbour's cabinet is
    // near enough to carry the top.
    if (!on.JoinsLeft)
        on.Block(0.06f, 0.1f, 0.0f, top, 0.08f, 0.92f, SiteSurface::Iron);
    on.Block(0.62f, 0.94f, 0.0f, top, 0.08f, 0.9f, SiteSurface::Cabinet);
    // A terminal brings its own screen, which would stand inside this one.
    if (on.Chance % 2 == 0 && !on.HoldsTerminal)
    {
        on.Block(0.22f, 0.78f, height + 0.07f, height + 0.43f, 0.3f, 0.34f, SiteSurface::Iron);
        on.Block(0.45f, 0.55f, height, height + 0.08f, 0.26f, 0.38f, SiteSurface::Iron);
        // Lies 6 mm in front of the casing, which ends at 0.34, to be seen clear of it.
        on.Picture(0.25f, 0.75f, height + 0.1f, height + 0.4f, 0.346f, SiteSurface::GlowScreen, true);
    }
    // Independent of the screen: a Chance of 4 gives a screen without paper, 3 gives paper without
    // a screen, and 6 gives both.
    if (on.Chance % 3 != 1)
        on.Block(0.12f, 0.34f, height, height + 0.02f, 0.55f, 0.86f, SiteSurface::WhiteLow);
}

void Showpiece(const Workbench& on)
{
    on.Block(0.12f, 0.88f, 0.0f, 0.08f, 0.12f, 0.88f, SiteSurface::Plinth);
    on.Block(0.2f, 0.8f, 0.08f, 0.74f, 0.2f, 0.8f, SiteSurface::Plinth);
    on.Block(0.14f, 0.86f, 0.74f, 0.8f, 0.14f, 0.86f, SiteSurface::Plinth);
    if (on.Chance % 2 == 0)    // a head on its neck
    {
        // Each drum starts with the radius at which the one below ended, 0.1 and then 0.15, so the
        // outline has no steps. Change such a pair together.
        on.Drum(0.5f, 0.5f, 0.2f, 0.1f, 0.8f, 0.94f, SiteSurface::Marble);
        on.Drum(0.5f, 0.5f, 0.1f, 0.15f, 0.94f, 1.04f, SiteSurface::Marble);
        on.Drum(0.5f, 0.5f, 0.15f, 0.1f, 1.04f, 1.26f, SiteSurface::Marble);
    }
    else    // a vase
    {
        on.Drum(0.5f, 0.5f, 0.08f, 0.19f, 0.8f, 0.98f, SiteSurface::Pots);
        on.Drum(0.5f, 0.5f, 0.19f, 0.07f, 0.98f, 1.14f, SiteSurface::Pots);
        on.Drum(0.5f, 0.5f, 0.07f, 0.12f, 1.14f, 1.24f, SiteSurface::Pots);
    }
}

void ParkedCar(const Workbench& on)
{
    // The parts of a car over several tiles meet at the joined edges, as with seats.
    const float left = on.JoinsLeft ? 0.0f : 0.04f, right = on.JoinsRight ? 1.0f : 0.96f;
    on.Block(left, right, 0.24f, 0.8f, 0.02f, 0.98f, SiteSurface::Car);
    on.Block(left + 0.06f, right - 0.06f, 0.8f, 1.32f, 0.14f, 0.86f, SiteSurface::Pod);
    on.Block(left + 0.04f, right - 0.04f, 1.32f, 1.4f, 0.12f, 0.88f, SiteSurface::Car);
    // The wheels stick out 2 cm beyond the body at the front and the back, and reach up into it,
    // so no gap shows between them.
    for (const float z : {0.0f, 0.88f})
        on.Block(0.25f, 0.75f, 0.0f, 0.5f, z, z + 0.12f, SiteSurface::BlackWall);
}

/// False for what is a plain box.
bool BuildPiece(const Workbench& on, const PropShape& shape)
{
    switch (shape.Surface)
    {
        using enum SiteSurface;
    case Bunk: Sleeping(on, Bunk, PaintBlueLow, 0.55f); return true;
    case Bed: Sleeping(on, Boards, Carpet, 0.8f); return true;
    case Sofa: Seating(on, Sofa, 0.42f, 0.8f, 0.58f); return true;
    case Armchair: Seating(on, Armchair, 0.44f, 0.95f, 0.62f); return true;
    case Seat: Seating(on, Seat, 0.45f, 0.95f, 0.6f); return true;
    case Pew:
        on.Block(0.0f, 1.0f, 0.38f, 0.45f, 0.12f, 0.8f, Pew);
        on.Block(0.0f, 1.0f, 0.1f, 0.9f, 0.06f, 0.14f, Pew);
        if (!on.JoinsLeft)
            on.Block(0.0f, 0.06f, 0.0f, 0.66f, 0.06f, 0.84f, Pew);
        if (!on.JoinsRight)
            on.Block(0.94f, 1.0f, 0.0f, 0.66f, 0.06f, 0.84f, Pew);
        return true;
    case Desk:
        // Wide desks are office desks that can join into rows; a narrower one is a small table on
        // four legs that stands alone.
        if (shape.Width > 0.85f)
            OfficeDesk(on, shape.Height, Desk);
        else
        {
            on.Block(0.08f, 0.92f, shape.Height - 0.05f, shape.Height, 0.08f, 0.92f, Desk);
            on.Legs(0.13f, 0.06f, 0.0f, shape.Height - 0.05f, Desk);
        }
        return true;
    case Trolley:
        on.Legs(0.16f, 0.03f, 0.0f, 0.95f, Steel);
        // The lower board; the box on it starts at 0.29 and the things on the upper one at 0.85,
        // where the boards end. Move them together.
        on.Block(0.16f, 0.84f, 0.26f, 0.29f, 0.16f, 0.84f, Steel);
        on.Block(0.16f, 0.84f, 0.82f, 0.85f, 0.16f, 0.84f, Steel);
        on.Block(0.24f, 0.5f, 0.29f, 0.46f, 0.26f, 0.7f, MintTile);
        on.Drum(0.62f, 0.4f, 0.07f, 0.05f, 0.85f, 1.02f, Pod);
        on.Block(0.26f, 0.46f, 0.85f, 0.89f, 0.3f, 0.6f, WhiteLow);
        return true;
    case Crib:
        on.Legs(0.03f, 0.05f, 0.0f, 1.0f, PastelLow);
        on.Block(0.05f, 0.95f, 0.3f, 0.48f, 0.05f, 0.95f, SoftCarpet);
        // Each value serves twice, as a depth for the rails along x and as an x for those along z,
        // so two rounds build all four sides.
        for (const float side : {0.03f, 0.94f})
        {
            on.Block(0.03f, 0.97f, 0.92f, 0.97f, side, side + 0.03f, PastelLow);
            on.Block(side, side + 0.03f, 0.92f, 0.97f, 0.03f, 0.97f, PastelLow);
            // Gives five bars on each side, at 0.18, 0.34, 0.5, 0.66 and 0.82; the next would be
            // at 0.98, beyond the limit.
            for (float bar = 0.18f; bar < 0.9f; bar += 0.16f)
            {
                on.Block(bar, bar + 0.03f, 0.48f, 0.92f, side, side + 0.03f, WhiteLow);
                on.Block(side, side + 0.03f, 0.48f, 0.92f, bar, bar + 0.03f, WhiteLow);
            }
        }
        return true;
    case Candles:
        on.Drum(0.5f, 0.5f, 0.2f, 0.05f, 0.0f, 0.08f, Iron);
        on.Drum(0.5f, 0.5f, 0.03f, 0.03f, 0.08f, 1.24f, Iron);
        // The arm overlaps the top of the pole by 2 cm, and the candles stand on it at 1.26.
        on.Block(0.32f, 0.68f, 1.22f, 1.26f, 0.44f, 0.56f, Iron);
        for (const float x : {0.38f, 0.5f, 0.62f})
        {
            on.Block(x - 0.025f, x + 0.025f, 1.26f, 1.5f, 0.475f, 0.525f, Candles);
            // Starts where the candle ends, at 1.5.
            on.Flame(x, 1.5f, 0.5f);
        }
        return true;
    case Spotlight:
        on.Drum(0.5f, 0.5f, 0.24f, 0.03f, 0.0f, 0.3f, Iron);
        on.Drum(0.5f, 0.5f, 0.03f, 0.03f, 0.3f, 1.7f, Iron);
        on.Block(0.3f, 0.7f, 1.68f, 2.1f, 0.28f, 0.74f, Spotlight);
        // The lamp ends at 0.74, so the shining picture lies 6 mm before it.
        on.Picture(0.33f, 0.67f, 1.72f, 2.06f, 0.746f, GlowWindow, true);
        return true;
    case Rail:
        for (const float x : {0.04f, 0.93f})
            on.Block(x, x + 0.03f, 0.0f, 1.7f, 0.48f, 0.52f, Steel);
        on.Block(0.04f, 0.96f, 1.62f, 1.65f, 0.485f, 0.515f, Steel);
        // Hangs just below the bar at 1.62 and ends at one of two heights, so that neighbouring
        // rails differ.
        on.Block(0.1f, 0.9f, on.Chance % 2 == 0 ? 0.5f : 0.72f, 1.6f, 0.28f, 0.72f, Rail);
        return true;
    case Vanity:
        on.Block(0.05f, 0.95f, 0.0f, 0.74f, 0.08f, 0.7f, Vanity);
        on.Block(0.03f, 0.97f, 0.74f, 0.78f, 0.05f, 0.74f, Marble);
        on.Block(0.14f, 0.86f, 0.84f, 1.6f, 0.06f, 0.11f, MirrorFrame);
        // The layers need their order from the back: the frame ends at 0.11, the mirror lies at
        // 0.116 and the lights at 0.118.
        on.Picture(0.2f, 0.8f, 0.9f, 1.54f, 0.116f, Mirror, false);
        for (const float y : {0.94f, 1.14f, 1.34f, 1.5f})
            for (const float x : {0.15f, 0.81f})
                on.Picture(x, x + 0.04f, y, y + 0.04f, 0.118f, GlowFlame, true);
        return true;
    case Plinth: Showpiece(on); return true;
    case Case:
        on.Block(0.07f, 0.93f, 0.0f, 0.62f, 0.07f, 0.93f, Vanity);
        on.Block(0.1f, 0.9f, 0.62f, 1.24f, 0.1f, 0.9f, Pod);
        on.Block(0.07f, 0.93f, 1.24f, 1.3f, 0.07f, 0.93f, Brass);
        return true;
    case Pots:
        // Three pots, each a chain of drums around one middle, where a radius goes on from the
        // drum below.
        on.Drum(0.32f, 0.34f, 0.12f, 0.24f, 0.0f, 0.4f, Pots);
        on.Drum(0.32f, 0.34f, 0.24f, 0.1f, 0.4f, 0.72f, Pots);
        on.Drum(0.32f, 0.34f, 0.1f, 0.14f, 0.72f, 0.85f, Pots);
        on.Drum(0.7f, 0.62f, 0.12f, 0.2f, 0.0f, 0.26f, Pots);
        on.Drum(0.7f, 0.62f, 0.2f, 0.09f, 0.26f, 0.5f, Pots);
        on.Drum(0.3f, 0.76f, 0.14f, 0.1f, 0.0f, 0.3f, Terracotta);
        return true;
    case Toys:
        on.Block(0.08f, 0.5f, 0.0f, 0.34f, 0.1f, 0.5f, Toys);
        on.Block(0.56f, 0.86f, 0.0f, 0.28f, 0.3f, 0.6f, Toys);
        on.Block(0.2f, 0.44f, 0.34f, 0.5f, 0.16f, 0.4f, Toys);
        on.Drum(0.4f, 0.76f, 0.14f, 0.14f, 0.0f, 0.2f, PastelLow);
        return true;
    case Rubble:
        on.Block(0.04f, 0.62f, 0.0f, 0.24f, 0.1f, 0.7f, Rubble);
        on.Block(0.4f, 0.96f, 0.0f, 0.18f, 0.38f, 0.94f, Rubble);
        // Starts at 0.2, a little below the top of the first lump at 0.24, so that it rests in the
        // heap and doesn't float.
        on.Block(0.26f, 0.6f, 0.2f, 0.45f, 0.28f, 0.62f, Concrete);
        on.Block(0.66f, 0.9f, 0.0f, 0.32f, 0.08f, 0.34f, Rubble);
        return true;
    case Stalagmite:
    {
        // One of five places from 0.4 to 0.6. The small one below takes 1 - x and so moves the
        // opposite way: 0.4 puts it at 0.6.
        const float x = 0.4f + 0.05f * static_cast<float>(on.Chance % 5);
        on.Drum(x, 0.5f, 0.28f, 0.2f, 0.0f, 0.4f, Stalagmite);
        on.Drum(x, 0.5f, 0.2f, 0.12f, 0.4f, 0.9f, Stalagmite);
        on.Drum(x, 0.5f, 0.12f, 0.03f, 0.9f, 1.45f, Stalagmite);
        on.Drum(1.0f - x, 0.2f, 0.14f, 0.03f, 0.0f, 0.5f, Stalagmite);
        return true;
    }
    case Nest:
        on.Drum(0.5f, 0.5f, 0.48f, 0.42f, 0.0f, 0.3f, Nest);
        // The outer two lie at a depth of 0.42 and the middle one at 0.64, which makes a triangle.
        // They start at 0.26, sunk 4 cm into the nest, whose top is at 0.3.
        for (const float x : {0.34f, 0.5f, 0.68f})
            on.Drum(x, x < 0.4f || x > 0.6f ? 0.42f : 0.64f, 0.09f, 0.05f, 0.26f, 0.46f, WhiteWall);
        return true;
    case Barrel:
        on.Drum(0.5f, 0.5f, 0.33f, 0.33f, 0.0f, 0.95f, Barrel);
        return true;
    case Sarcophagus:
        on.Block(0.03f, 0.97f, 0.0f, 0.56f, 0.03f, 0.97f, Sandstone);
        on.Block(0.08f, 0.92f, 0.56f, 0.74f, 0.08f, 0.92f, Sarcophagus);
        on.Block(0.2f, 0.8f, 0.74f, 0.9f, 0.14f, 0.86f, Sarcophagus);
        return true;
    case Piano:
        on.Block(0.02f, 0.98f, 0.0f, 1.2f, 0.04f, 0.5f, StageWood);
        on.Block(0.02f, 0.98f, 0.6f, 0.72f, 0.5f, 0.86f, StageWood);
        // The keys are a thin layer, 1.5 cm high, on the board that ends at 0.72.
        on.Block(0.08f, 0.92f, 0.72f, 0.735f, 0.56f, 0.82f, WhiteLow);
        on.Legs(0.06f, 0.06f, 0.0f, 0.6f, StageWood);
        return true;
    case Boxes:
        on.Block(0.05f, 0.95f, 0.0f, 0.66f, 0.05f, 0.95f, Boxes);
        on.Block(0.12f, 0.74f, 0.66f, 1.25f, 0.1f, 0.8f, Boxes);
        return true;
    case Car: ParkedCar(on); return true;
    default: return false;
    }
}

}

void CellBuilder::Furniture(int x, int z)
{
    if (_map.HasBell && _map.Index(x, z) == _map.BellTile)
        return;    // it has a stand of its own
    Furniture(x, z, PropShape::At(_map, x, z));
}

// Takes the shape from the caller, so the piece needn't be the one that the map tells for this
// tile; direction and joins still come from the map.
void CellBuilder::Furniture(int x, int z, const PropShape& shape)
{
    const Workbench on(_faces, _map, x, z);
    if (BuildPiece(on, shape))
        return;
    PlainBox(x, z, shape.Width, shape.Height, shape.Surface);
    // Only reached by plain boxes. The screen lies 6 mm above the lid so that the two don't
    // flicker.
    if (shape.Surface == SiteSurface::Console)
        on.Screen(0.18f, 0.82f, shape.Height + 0.006f, 0.28f, 0.72f, SiteSurface::GlowScreen);
}

/// Its sides show as much of the picture as it is high: all of it at 1.9 m.
void CellBuilder::PlainBox(int x, int z, float width, float height, SiteSurface surface)
{
    const Vec3 middle = SiteMap::Center(x, z);
    // Centered on the tile and not turned by the back, since the box is as wide as it is deep.
    const Vec3 low = middle - Vec3(width / 2, 0.0f, width / 2), high = middle + Vec3(width / 2, height, width / 2);
    for (const TileEdge& edge : TileEdges)
    {
        // The tile's edges look inward; a box is seen from outside
        const auto at = [&](const Vec3& corner)
        { return Vec3(corner.x > 0.5f ? high.x : low.x, 0.0f, corner.z > 0.5f ? high.z : low.z); };
        // B comes before A and the normal is negated, which turns the face outwards; changing only
        // one of the two would leave winding and light at odds.
        _faces.Wall(at(edge.B), at(edge.A), -edge.Normal, 0.0f, height, surface, Clamp01(height / 1.9f));
    }
    // The lid shows the lower 40 percent of the picture. There is no underside, as the box stands
    // on the floor.
    _faces.Quad({low.x, height, low.z}, {high.x, height, low.z}, {high.x, height, high.z}, {low.x, height, high.z}, Up, surface,
                0.4f);
}

}
