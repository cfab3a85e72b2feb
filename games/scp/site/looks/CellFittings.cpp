/*
 * Adds the smaller things of a cell to its mesh: rug, pipes, lamp holders, cords and trees. What
 * shines of a lamp is built apart from its holder, by LampBodies, so the measures of each style in
 * Fixture and LampBodies have to fit together. Heights given to Post count from the point passed
 * in, so parts hanging below a lamp have negative ones. LampBodies and MazePipes finish meshes of
 * their own, while the other methods leave their faces for the caller to finish.
 */
#include <algorithm>

#include <fmt/format.h>

#include "games/scp/site/looks/CellBuilder.h"

// Lamps, pipes, rugs and trees.
namespace Zuvo::Games::Scp
{

using namespace Logic;
using Caps = FaceMesh::Caps;

void CellBuilder::Rug(int x, int z)
{
    const float x0 = static_cast<float>(x), z0 = static_cast<float>(z);
    // A rug of 4.6 by 3.8 around the cell's middle at 4.5. It lies 6 mm above the floor, as two
    // faces at the same height would flicker.
    _faces.Floor(x0 + 2.2f, z0 + 2.6f, x0 + 6.8f, z0 + 6.4f, 0.006f, SiteSurface::Rug);
}

void CellBuilder::CorridorPipes(const SiteCell& cell)
{
    const CarveStyle carve = SiteZones::Layout(_map.Spec.Zone).Carve;
    if (carve == CarveStyle::Halls)
        return;
    const float top = Height() - 0.22f, x0 = static_cast<float>(9 * cell.X), z0 = static_cast<float>(9 * cell.Z);
    const bool wide = carve == CarveStyle::Wide;
    const auto linked = [&](Links side) { return Has(cell.Links, side); };
    // Pipes run to the cell's edge on a linked side and stop three tiles short of it on the other.
    // Linked to the south but not to the north, they go from 0 to 6.
    const auto from = [&](Links side) { return linked(side) ? 0.0f : 3.0f; };
    const auto to = [&](Links side) { return linked(side) ? 9.0f : 6.0f; };
    if (linked(Links::North) || linked(Links::South))
    {
        // Starts 0.12 inside the tile line at 3, or at 2 in a wide corridor. The thinner second
        // pipe follows after a gap of 0.1.
        const float p = x0 + (wide ? 2.12f : 3.12f), begin = z0 + from(Links::South), end = z0 + to(Links::North);
        _faces.Cuboid({p, top - 0.09f, begin}, {p + 0.16f, top + 0.07f, end}, SiteSurface::Pipe, Caps::Bottom);
        _faces.Cuboid({p + 0.26f, top - 0.06f, begin}, {p + 0.36f, top + 0.04f, end}, SiteSurface::Pipe, Caps::Bottom);
    }
    if (linked(Links::West) || linked(Links::East))
    {
        // The pipe is 0.16 thick, so it ends 0.12 before the line at 6, or at 7 in a wide
        // corridor.
        const float q = z0 + (wide ? 6.72f : 5.72f);
        _faces.Cuboid({x0 + from(Links::West), top - 0.09f, q}, {x0 + to(Links::East), top + 0.07f, q + 0.16f}, SiteSurface::Pipe,
                      Caps::Bottom);
    }
}

/// All of a lamp that never shines.
void CellBuilder::Fixture(const Vec3& lamp)
{
    const auto rod = [&](float from, float half, SiteSurface metal)
    {
        // Leaves the rod out where the lamp hangs so close to the ceiling that 3 cm or less would
        // remain, or where the length would be negative.
        if (Height() - lamp.y - from > 0.03f)
            _faces.Post(lamp, half, from, Height() - lamp.y, metal, Caps::None);
    };
    const auto corners = [&](float out, float half, float from, float to)
    {
        for (const float x : {-out, out})
            for (const float z : {-out, out})
                _faces.Post(lamp + Vec3(x, 0.0f, z), half, from, to, SiteSurface::Iron, Caps::None);
    };
    switch (_look.Lamp)
    {
        using enum SiteSurface;
    // A panel needs no holder: all of it is drawn by LampBodies.
    case LampStyle::Panel: break;
    case LampStyle::Cage:
        _faces.Post(lamp, 0.14f, -0.02f, 0.03f, Iron, Caps::Both);
        // Four bars around the body, which hangs from -0.25 to -0.05. They run into the lower
        // plate, so no gap shows.
        corners(0.12f, 0.008f, -0.28f, 0.0f);
        _faces.Post(lamp, 0.13f, -0.3f, -0.27f, Iron, Caps::Both);
        rod(0.03f, 0.025f, Iron);
        break;
    case LampStyle::Pendant:
        // The shade is open below; the shining disc of LampBodies starts at its lower edge, at
        // -0.24.
        _faces.Post(lamp, 0.34f, -0.24f, -0.04f, Iron, Caps::Top);
        _faces.Post(lamp, 0.16f, -0.04f, 0.06f, Iron, Caps::Top);
        rod(0.06f, 0.025f, Iron);
        break;
    case LampStyle::Chandelier:
        // These are the lower edges of bars 0.05 thick: -0.46 to -0.41 and 0.41 to 0.46. Together
        // the four make a square frame that is even on all sides.
        for (const float side : {-0.46f, 0.41f})
        {
            _faces.Cuboid(lamp + Vec3(-0.46f, -0.37f, side), lamp + Vec3(0.46f, -0.32f, side + 0.05f), Brass, Caps::Both);
            _faces.Cuboid(lamp + Vec3(side, -0.37f, -0.46f), lamp + Vec3(side + 0.05f, -0.32f, 0.46f), Brass, Caps::Both);
        }
        _faces.Post(lamp, 0.06f, -0.56f, 0.0f, Brass, Caps::Both);
        rod(0.0f, 0.018f, Iron);
        break;
    case LampStyle::Lantern:
        _faces.Post(lamp, 0.16f, -0.1f, -0.04f, Iron, Caps::Both);
        _faces.Post(lamp, 0.14f, -0.5f, -0.46f, Iron, Caps::Both);
        // The body hangs from -0.43 to -0.13, between the two plates; the bars reach slightly into
        // both.
        corners(0.13f, 0.012f, -0.48f, -0.08f);
        rod(-0.04f, 0.015f, Iron);
        break;
    case LampStyle::Globe:
        // Sits right on the globe, whose body ends at -0.04.
        _faces.Post(lamp, 0.08f, -0.04f, 0.02f, Brass, Caps::Both);
        rod(0.02f, 0.015f, Brass);
        break;
    }
}

/// The cord of a bulb in the maze.
void CellBuilder::Cord(const Vec3& lamp)
{
    _faces.Post(lamp, 0.01f, 0.0f, Height() - lamp.y, SiteSurface::Ooze, Caps::None);
    // The socket starts 5 mm below the lamp's point, where the bulb's neck ends, so that the two
    // overlap.
    _faces.Post(lamp, 0.03f, -0.005f, 0.04f, SiteSurface::Ooze, Caps::Bottom);
}

std::shared_ptr<Mesh> CellBuilder::LampBodies(int cell)
{
    // In a village cell with a house, lit windows take the place of lamp bodies. A negative
    // HouseAt means no house, and the village is read only after Rural has been checked.
    if (const VillageHouse* house =
            _map.Rural() && _map.Village->HouseAt[static_cast<size_t>(cell)] >= 0
                ? &_map.Village->Houses[static_cast<size_t>(_map.Village->HouseAt[static_cast<size_t>(cell)])]
                : nullptr)
        Windows(*house, true);
    else
        for (const SiteLamp& lamp : _map.Lamps)
        {
            if (lamp.Cell != cell)
                continue;
            const auto body = [&](const Vec3& size, const Vec3& off)
            {
                const Vec3 at = lamp.Position + off;
                _faces.Cuboid(at - size * 0.5f, at + size * 0.5f, SiteSurface::Pipe, Caps::Both);
            };
            if (_map.Cabinet())
            {
                // The bulb and, above it, a narrower neck that ends at the lamp's point, where the
                // cord begins.
                _faces.Post(lamp.Position, 0.055f, -0.17f, -0.04f, SiteSurface::Pipe, Caps::Both);
                _faces.Post(lamp.Position, 0.035f, -0.04f, 0.0f, SiteSurface::Pipe, Caps::None);
            }
            else if (_map.Rural())
                body(cell == _map.Village->Start ? Vec3(0.3f, 0.16f, 0.16f) : Vec3(0.46f, 0.12f, 0.3f), Zero);
            else
                switch (_look.Lamp)
                {
                case LampStyle::Panel: body({1.3f, 0.07f, 0.42f}, Zero); break;
                case LampStyle::Cage: body({0.14f, 0.2f, 0.14f}, {0.0f, -0.15f, 0.0f}); break;
                case LampStyle::Pendant: body({0.5f, 0.04f, 0.5f}, {0.0f, -0.26f, 0.0f}); break;
                case LampStyle::Chandelier:
                    // Six candles, 60 degrees apart on a circle of 0.42. Their feet are at -0.33,
                    // just under the top of the frame at -0.32.
                    for (int k = 0; k < 6; ++k)
                        body({0.07f, 0.14f, 0.07f}, HeadingVector(90.0f - 60.0f * static_cast<float>(k)) * 0.42f - Up * 0.26f);
                    break;
                case LampStyle::Lantern: body({0.17f, 0.3f, 0.17f}, {0.0f, -0.28f, 0.0f}); break;
                case LampStyle::Globe: body({0.36f, 0.32f, 0.36f}, {0.0f, -0.2f, 0.0f}); break;
                }
        }
    return Finish(fmt::format("Lamps {}", cell));
}

/// Two, one above the other, along the walls that the plan names.
std::shared_ptr<Mesh> CellBuilder::MazePipes()
{
    for (const MazePipe& run : _map.Maze->Pipes)
        for (int z = run.Z0; z <= run.Z1; ++z)
            for (int x = run.X0; x <= run.X1; ++x)
            {
                // A run may pass openings and wall tiles. Pieces are made only where a walkable
                // tile has the wall beside it, so no pipe hangs across a doorway.
                if (!Walkable(x, z) || Walkable(x + StepX(run.Wall), z + StepZ(run.Wall)))
                    continue;
                // A wall to the north or south is reached by a step in z, so the pipe along it
                // runs in x.
                const bool alongX = StepZ(run.Wall) != 0;
                // Keeps 0.03 clear of the wall on either side: at the far edge, 0.73 plus the
                // thickness of 0.24 gives 0.97.
                const float off = run.Wall == Links::North || run.Wall == Links::East ? 0.73f : 0.03f;
                const Vec3 low = Vec3(x, 0, z) + (alongX ? Vec3(0, 0, off) : Vec3(off, 0, 0));
                const Vec3 size = alongX ? Vec3(1.0f, 0.24f, 0.24f) : Vec3(0.24f, 0.24f, 1.0f);
                for (const float y : {0.42f, 0.9f})
                    _faces.Cuboid(low + Up * y, low + Up * y + size, SiteSurface::Pipe, Caps::Both);
            }
    return Finish("Pipes");
}

void CellBuilder::Tree(int x, int z)
{
    // Mixes seed and place into one number, so a tree looks the same each time its cell is built.
    // The unsigned factors let the products wrap.
    const uint32_t h =
        static_cast<uint32_t>(_map.Spec.Seed) ^ static_cast<uint32_t>(x) * 73856093u ^ static_cast<uint32_t>(z) * 19349663u;
    // Takes five bits of the hash for each k and maps them to 0 to 1, both included. For h = 53,
    // chance(0) is 21 / 31 and chance(1) is 1 / 31. A k above 5 would run out of bits.
    const auto chance = [h](int k) { return static_cast<float>(h >> (5 * k) & 31) / 31.0f; };
    const Vec3 foot = SiteMap::Center(x, z) + Vec3(chance(0) - 0.5f, 0.0f, chance(1) - 0.5f) * 0.3f;
    // The trunk is 0.38 to 0.56 thick, its crown starts at 3.4 to 5.6 and is 1.2 to 2.4 high.
    const float half = (0.38f + 0.18f * chance(2)) / 2, top = 3.4f + 2.2f * chance(3), crown = 1.2f + 1.2f * chance(5);
    if (_map.Spec.Zone == ZoneKind::ForestDead)
    {
        // Without leaves the trunk itself goes up to where the crown would end, and its top needs
        // a cap.
        _faces.Post(foot, half, 0.0f, top + crown, SiteSurface::Bark, Caps::Top);
        const float reach = chance(1) > 0.5f ? 1.1f : -1.1f;
        // The branch points either way, and min and max keep the low corner low: a reach of -1.1
        // spans -1.1 to 0.
        _faces.Cuboid(foot + Vec3(std::min(0.0f, reach), top - 0.6f, -0.06f),
                      foot + Vec3(std::max(0.0f, reach), top - 0.45f, 0.06f), SiteSurface::Bark, Caps::Both);
        return;
    }
    const float leaves = (0.9f + 0.6f * chance(4)) / 2;
    // Ends 0.4 inside the leaves, which are at least 1.2 high, so it needs no cap.
    _faces.Post(foot, half, 0.0f, top + 0.4f, SiteSurface::Bark, Caps::None);
    _faces.Post(foot, leaves, top, top + crown, SiteSurface::Leaves, Caps::Both);
    // A narrower tier on top of the first: with top 4 and crown 2, the leaves span 4 to 6 and then
    // 6 to 7.4. Its underside rests on the lower tier and is left out.
    _faces.Post(foot, leaves * 0.6f, top + crown, top + 1.7f * crown, SiteSurface::Leaves, Caps::Top);
}

}
