/*
 * Builds the stairwell's meshes: `StairTop` for the entrance level and `Stairs` for a range of
 * flights with the landings below them. Both pass `StairTiles` a test that picks their tiles for
 * floors, ceilings and walls. `Steps` then adds the treads that `StairTiles` leaves out, and
 * `GougeMark` the mark on one landing. The pieces gather in the builder's faces until `Finish`
 * turns them into a mesh, so each one must be finished before the next begins.
 */
#include <algorithm>

#include <fmt/format.h>

#include "games/scp/site/StairShape.h"
#include "games/scp/site/looks/CellBuilder.h"

// The stairwell, a few flights at a time.
namespace Zuvo::Games::Scp
{

using namespace Logic;
using Caps = FaceMesh::Caps;

namespace
{

constexpr float StepHeight = StairPlan::Rise / StairPlan::Steps, StepDepth = StairPlan::Run / StairPlan::Steps;

}

/// Floor, ceiling and walls of the tiles for which `mine` says so, given flight and landing.
template <typename Mine>
void CellBuilder::StairTiles(const Mine& mine)
{
    const StairPlan& stairs = *_map.Stairs;
    // Painted concrete has a foot: one picture from floor to ceiling. Bricks and tiles keep their size
    const bool painted = SiteLooks::Swap(_map.Spec.Zone, SiteSurface::DarkWall) == SiteSurface::DarkWall;
    for (int z = 0; z < _map.D; ++z)
        for (int x = 0; x < _map.W; ++x)
        {
            const size_t tile = static_cast<size_t>(_map.Index(x, z));
            if (!Walkable(x, z) || !mine(stairs.FlightOf[tile], stairs.LandingOf[tile]))
                continue;
            const auto [low, high] = StairShape::TileHeights(_map, x, z);
            // Tiles of a flight get their floor from `Steps`, and holes stay open. Among the rest,
            // sticky wins over a door, and a door over the closet.
            if (stairs.FlightOf[tile] < 0 && !stairs.Hole[tile])
            {
                using enum SiteSurface;
                const bool closet = _map.InEscape(SiteMap::Center(x, z));
                _faces.FloorTile(x, z, low,
                                 stairs.Sticky[tile]           ? Ooze
                                 : _map.At(x, z) == Tile::Door ? Stripe
                                 : closet                      ? LiftFloor
                                                               : Floor);
            }
            _faces.CeilingTile(x, z, high + Height(), SiteSurface::Ceiling);
            const Vec3 corner(x, 0, z);
            for (const Edge& edge : TileEdges)
                if (Walkable(x + edge.X, z + edge.Z))
                {
                    // The ceiling goes down in steps, too
                    const float next = StairShape::TileHeights(_map, x + edge.X, z + edge.Z).second;
                    // Only the tile with the higher ceiling closes the gap, so the band is not
                    // drawn twice. With `Height()` 3, `high` 0 and `next` -1.5, it reaches from
                    // 1.5 to 3.
                    if (next < high)
                        _faces.Wall(corner + edge.A, corner + edge.B, edge.Normal, next + Height(), high + Height(), SiteSurface::Ceiling, 0.3f);
                }
                else
                {
                    // Walls start 0.6 below the lowest floor of the tile, and the height adds the
                    // same 0.6 so that they still end at the ceiling. For `low` -2, `high` 0 and
                    // `Height()` 3, the foot is at -2.6, the height 5.6 and the top 3.
                    const Vec3 foot = corner + Up * (low - 0.6f);
                    const float height = high - low + Height() + 0.6f;
                    if (painted)
                        Painted(foot + edge.A, foot + edge.B, edge.Normal, height, SiteSurface::DarkWall, {});
                    else
                        Stack(foot + edge.A, foot + edge.B, edge.Normal, SiteSurface::DarkWall, SiteSurface::None, 0.0f, height);
                }
        }
}

std::shared_ptr<Mesh> CellBuilder::StairTop()
{
    // Takes landing 0 and walkable tiles that belong to no flight or landing; `Stairs` starts with
    // landing 1.
    StairTiles([](int flight, int landing) { return flight < 0 && landing < 1; });
    for (const SiteDoor& door : _map.Doors)
        Lintel(door);
    return Finish("StairTop");
}

// Flights count from `from` up to but without `to`, landings from after `from` up to and with
// `to`. So 0 to 4 takes flights 0-3 and landings 1-4, and the next piece goes on with flight 4 and
// landing 5: nothing is missing or drawn twice.
std::shared_ptr<Mesh> CellBuilder::Stairs(int from, int to)
{
    StairTiles([=](int flight, int landing)
               { return (flight >= from && flight < to) || (flight < 0 && landing > from && landing <= to); });
    for (int flight = from; flight < to; ++flight)
        Steps(flight);
    // The same range as for landings, so the mark comes with its own landing. If that is the last
    // of this piece, the torn step belongs to the next one.
    if (const int gouge = _map.Stairs->GougeLanding; gouge > from && gouge <= to)
        GougeMark();
    return Finish(fmt::format("Stairs {}-{}", from, to));
}

void CellBuilder::Steps(int flight)
{
    const auto [start, end] = StairShape::FlightEnds(flight);
    const float x0 = static_cast<float>(StairPlan::LaneX(flight)), x1 = x0 + StairPlan::LaneWidth,
                way = end.z >= start.z ? 1.0f : -1.0f;
    // The sides change places with the direction, so that the riser's corners keep their order as
    // seen from its front.
    const float left = way > 0.0f ? x1 : x0, right = way > 0.0f ? x0 : x1;
    const auto riser = [&](float z, float low, float high)
    { _faces.Wall({left, 0.0f, z}, {right, 0.0f, z}, Forward * way, low, high, SiteSurface::DarkWall, 0.08f); };
    // Treads lie half a step off the landings. With steps of 0.2, this riser drops 0.1, the first
    // tread is at -0.1 and the second at -0.3.
    riser(start.z, start.y - StepHeight * 0.5f, start.y);
    for (int i = 0; i < StairPlan::Steps; ++i)
    {
        const float y = start.y - StepHeight * (static_cast<float>(i) + 0.5f);
        const float za = start.z + way * StepDepth * static_cast<float>(i), zb = za + way * StepDepth;
        if (flight == _map.Stairs->GougeLanding && i == 0)
        {
            // Something tore this step out
            for (int j = 0; j < 4; ++j)
            {
                // Four stubs remain, 0.4 apart and alternating in depth. Their tops rise from 0.15
                // below the old tread to level with it.
                const float x = x0 + 0.3f + 0.4f * static_cast<float>(j),
                            zc = za + (zb - za) * (0.3f + 0.1f * static_cast<float>(j % 2));
                _faces.Cuboid({x, y - 0.25f, zc - 0.09f}, {x + 0.22f, y - 0.15f + 0.05f * static_cast<float>(j), zc + 0.09f},
                              SiteSurface::Floor, Caps::Top);
            }
            // This also skips the step's light edge and the riser behind it, which leaves a gap.
            continue;
        }
        const float near = std::min(za, zb), far = std::max(za, zb);
        _faces.Quad({x0, y, near}, {x1, y, near}, {x1, y, far}, {x0, y, far}, Up, SiteSurface::Floor, 0.25f);
        // A light edge, for feet and eyes to find in the dark
        const float edge = zb - way * 0.05f;
        // The strip covers the last 5 cm before the drop, whichever way the flight runs. It floats
        // 4 mm above the tread, as two faces at one height would flicker.
        _faces.Floor(x0, std::min(edge, zb), x1, std::max(edge, zb), y + 0.004f, SiteSurface::StoreWall);
        riser(zb, y - StepHeight, y);
    }
}

// A slanting scratch, half a metre long, that climbs 8 cm. Both branches use the same four
// corners, in opposite order to suit their opposite normals.
void CellBuilder::GougeMark()
{
    const StairLanding& landing = _map.Stairs->Landings[static_cast<size_t>(_map.Stairs->GougeLanding)];
    const bool north = landing.OuterZ == StairPlan::NorthZ1;
    const float z = north ? 16.99f : static_cast<float>(landing.OuterZ) + 0.01f;
    const auto at = [&](float x, float y) { return Vec3(static_cast<float>(landing.X0) + x, landing.Y + y, z); };
    if (north)
        _faces.Quad(at(1.2f, 1.1f), at(1.7f, 1.18f), at(1.7f, 1.28f), at(1.2f, 1.2f), -Forward, SiteSurface::Rot, 0.05f);
    else
        _faces.Quad(at(1.7f, 1.18f), at(1.2f, 1.1f), at(1.2f, 1.2f), at(1.7f, 1.28f), Forward, SiteSurface::Rot, 0.05f);
}

}
