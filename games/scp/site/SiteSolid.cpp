/*
 * Builds the box colliders of a site and switches those of its doors. Build runs once, makes
 * either a hall or a stairwell, and then adds one panel for each door in the order of the map, so
 * a door's id is also its index in _doors. SetDoor stores the state that it is given and OpenAhead
 * a local guess; both end in Settle, which alone decides whether a panel blocks. IsOpen reads the
 * answer back from the panel itself.
 */
#include "games/scp/site/SiteSolid.h"

#include <algorithm>

#include "games/scp/site/PropShape.h"
#include "games/scp/site/StairShape.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp
{

using namespace Logic;

namespace
{

/// A box from its lowest corner to its highest.
void AddBox(Object& group, const Vec3& low, const Vec3& high)
{
    // The collider wants a size and a centre: corners (0, 0, 0) and (2, 4, 2) become size (2, 4,
    // 2) around (1, 2, 1).
    group.Add<BoxCollider>(high - low, (low + high) * 0.5f);
}

/// A wall tile that somebody could touch: those within thick walls need no collider.
bool IsBoundary(const SiteMap& map, int x, int z)
{
    if (map.At(x, z) != Tile::Wall)
        return false;
    // Diagonal neighbours count too, so the corner piece between two walls is solid as well. At is
    // asked for tiles one step outside the map here.
    for (int nz = z - 1; nz <= z + 1; ++nz)
        for (int nx = x - 1; nx <= x + 1; ++nx)
            if (map.At(nx, nz) != Tile::Wall)
                return true;
    return false;
}

/// Tiles side by side, both ends included, and the row where this run began.
struct Run
{
    int X0, X1, Z0;
};

std::vector<Run> BoundaryRuns(const SiteMap& map, int z)
{
    std::vector<Run> runs;
    for (int x = 0; x < map.W; ++x)
    {
        if (!IsBoundary(map, x, z))
            continue;
        // Boundary tiles at x = 2, 3, 4 and 7 give the runs 2 to 4 and 7 to 7.
        if (!runs.empty() && runs.back().X1 == x - 1)
            runs.back().X1 = x;
        else
            runs.push_back({x, x, z});
    }
    return runs;
}

}

Object& SiteSolid::Group(const char* name)
{
    Object& group = Owner().AddChild(name);
    group.SetLayer(Platform::ZuvoLayers::World());
    return group;
}

void SiteSolid::Build(const SiteMap& map)
{
    // A second call does nothing, even with another map. Without this, colliders would be doubled
    // and the new doors would get ids after the old ones.
    if (_map)
        return;
    // Set before anything is built, because all the builders read the map from here.
    _map = &map;
    map.Stairwell() ? BuildStairwell() : BuildHall();
    BuildDoors();
}

void SiteSolid::BuildHall()
{
    const float w = static_cast<float>(_map->W), d = static_cast<float>(_map->D), ceiling = _map->Ceiling;
    Object& ground = Group("Ground");
    // Floor and ceiling are slabs a metre thick, with their inner faces at 0 and at the ceiling.
    // They reach a metre past the map to meet the four side walls, which stand just outside it.
    AddBox(ground, {-1.0f, -1.0f, -1.0f}, {w + 1.0f, 0.0f, d + 1.0f});
    AddBox(ground, {-1.0f, ceiling, -1.0f}, {w + 1.0f, ceiling + 1.0f, d + 1.0f});
    // Roads lead out of a village: nobody follows them to where there is no ground
    AddBox(ground, {-1.0f, 0.0f, -1.0f}, {w + 1.0f, ceiling, 0.0f});
    AddBox(ground, {-1.0f, 0.0f, d}, {w + 1.0f, ceiling, d + 1.0f});
    AddBox(ground, {-1.0f, 0.0f, 0.0f}, {0.0f, ceiling, d});
    AddBox(ground, {w, 0.0f, 0.0f}, {w + 1.0f, ceiling, d});
    BuildWalls(Group("Walls"));

    Object& props = Group("Props");
    // Tiles of the pot are skipped, since it gets one box of its own below. The others are raised
    // by half their height to stand on the floor.
    for (int z = 0; z < _map->D; ++z)
        for (int x = 0; x < _map->W; ++x)
            if (_map->At(x, z) == Tile::Prop && !_map->OnPot(x, z))
            {
                const PropShape shape = PropShape::At(*_map, x, z);
                props.Add<BoxCollider>(Vec3(shape.Width, shape.Height, shape.Width), SiteMap::Center(x, z) + Up * (shape.Height / 2));
            }
    if (_map->HasPot)
        props.Add<BoxCollider>(Vec3(2.1f, 2.4f, 2.1f), Vec3(_map->Pot.x, 1.2f, _map->Pot.z));
}

/// A run that the next row repeats makes its box longer; one that it doesn't is done.
void SiteSolid::BuildWalls(Object& walls)
{
    std::vector<Run> open;
    // A box is added only when the next row lacks its run, so the loop goes one row past the map
    // to close those that reach the last row.
    for (int z = 0; z <= _map->D; ++z)
    {
        std::vector<Run> runs = BoundaryRuns(*_map, z);
        for (const Run& above : open)
        {
            // Both ends must match. A run that grows or shrinks by a tile is closed, and the new
            // one starts its own box.
            const auto same = std::ranges::find_if(runs, [&](const Run& r) { return r.X0 == above.X0 && r.X1 == above.X1; });
            // Hands the first row down, so the box can start there later. A run from x = 2 to 5 in
            // rows 3, 4 and 5 is closed at row 6 as one box from (2, 3) to (6, 6).
            if (same != runs.end())
                same->Z0 = above.Z0;
            else
                AddBox(walls, Vec3(above.X0, 0, above.Z0), Vec3(above.X1 + 1, _map->Ceiling, z));
        }
        open = std::move(runs);
    }
}

void SiteSolid::BuildStairwell()
{
    const StairPlan& stairs = *_map->Stairs;
    Object& ground = Group("Ground");
    // The escape's tile bounds include their last tile, hence the + 1 for the far edge.
    const Vec3 closetLow(_map->EscapeX0, -1, _map->EscapeZ0), closetHigh(_map->EscapeX1 + 1, 0, _map->EscapeZ1 + 1);
    AddBox(ground, closetLow, closetHigh);
    // The same slab serves as ceiling: raised by the ceiling plus its own thickness, its underside
    // lies exactly at ceiling height.
    AddBox(ground, closetLow + Up * (_map->Ceiling + 1.0f), closetHigh + Up * (_map->Ceiling + 1.0f));
    // A piece of floor under the gate, a little wider than it. Half a metre down, the box has its
    // top at the height of the gate's centre point.
    const SiteDoor& gate = _map->Doors[static_cast<size_t>(_map->GateDoor)];
    ground.Add<BoxCollider>(Vec3(gate.Width + 0.2f, 1.0f, 1.2f), gate.Center - Up * 0.5f);

    // Each row of a landing is cut into boxes between its holes. For x from 2 to 8 with a hole at
    // 5, the first box spans 2 to 5, x moves on to 6, and the second spans 6 to 9. If x itself is
    // a hole, end stays at x and no box is made.
    for (const StairLanding& landing : stairs.Landings)
        for (int z = landing.Z0; z <= landing.Z1; ++z)
            for (int x = landing.X0, end; x <= landing.X1; x = end + 1)
            {
                for (end = x; end <= landing.X1 && !stairs.Hole[static_cast<size_t>(_map->Index(end, z))];)
                    ++end;
                if (end > x)
                    AddBox(ground, Vec3(x, landing.Y - 1.0f, z), Vec3(end, landing.Y, z + 1));
            }

    for (int flight = 0; flight < stairs.Flights; ++flight)
    {
        // A ramp through the edges of the steps
        const auto [top, foot] = StairShape::FlightEnds(flight);
        // Turns the box so that its z axis runs down the flight; its length below is therefore
        // given as z.
        const Quat slope = LookRotation(Normalize(foot - top));
        Object& ramp = Group("Flight");
        // The box is half a metre thick. Moving it down by a quarter along its own up axis brings
        // the upper face onto the line from top to foot.
        ramp.SetLocalPose((top + foot) * 0.5f - slope * Up * 0.25f, slope);
        // The extra 0.3 pushes each end 0.15 past the edge, into the landings, so that no gap is
        // left at the joints.
        ramp.Add<BoxCollider>(Vec3(2.0f, 0.5f, glm::distance(top, foot) + 0.3f));
    }
    BuildShaft(Group("Walls"));
}

/// From below the lowest floor beside it to above the highest.
void SiteSolid::BuildShaft(Object& walls)
{
    for (int z = 0; z < _map->D; ++z)
        for (int x = 0; x < _map->W; ++x)
        {
            if (!IsBoundary(*_map, x, z))
                continue;
            // Both start values are always replaced, because a boundary tile has at least one
            // neighbour that isn't wall.
            float low = std::numeric_limits<float>::max(), high = std::numeric_limits<float>::lowest();
            for (int nz = z - 1; nz <= z + 1; ++nz)
                for (int nx = x - 1; nx <= x + 1; ++nx)
                    if (_map->At(nx, nz) != Tile::Wall)
                    {
                        const auto [lowest, highest] = StairShape::TileHeights(*_map, nx, nz);
                        low = std::min(low, lowest);
                        high = std::max(high, highest);
                    }
            // Heights differ from tile to tile, so each gets its own box. With floors beside it
            // from -6 to -3 and a ceiling of 3, it reaches from -8 to 0.6.
            AddBox(walls, Vec3(x, low - 2.0f, z), Vec3(x + 1, high + _map->Ceiling + 0.6f, z + 1));
        }
}

// Doors

void SiteSolid::BuildDoors()
{
    // Keep the order of the map: the index serves as the id, and OpenAhead uses it to look up the
    // door's centre.
    for (const SiteDoor& door : _map->Doors)
    {
        Object& place = Group(door.Gate ? "Gate" : "Door");
        place.SetLocalPosition({door.Center.x, 0.0f, door.Center.z});
        const Vec3 size = door.AcrossX ? Vec3(door.Width, _map->Ceiling, DoorThickness) : Vec3(DoorThickness, _map->Ceiling, door.Width);
        _doors.push_back({place.Add<BoxCollider>(size, Up * (_map->Ceiling / 2))});
    }
}

void SiteSolid::Settle(Door& door) const
{
    // Every state but Open and Broken blocks, unless the door was opened ahead.
    if (door.Panel)
        door.Panel->SetEnabled(door.State != DoorState::Open && door.State != DoorState::Broken && !door.Ahead);
}

void SiteSolid::SetDoor(int id, DoorState state)
{
    // Ids out of range are ignored, which covers any call before Build, when there are no doors
    // yet.
    if (id < 0 || id >= std::ssize(_doors))
        return;
    Door& door = _doors[static_cast<size_t>(id)];
    door.State = state;
    Settle(door);
}

void SiteSolid::OpenAhead(const Vec3& feet, float reach, DoorTest opens)
{
    for (size_t i = 0; i < _doors.size(); ++i)
    {
        Door& door = _doors[i];
        // The guess applies to Closed doors only, and height plays no part in the distance. The
        // caller's test comes last, so it runs just for doors that pass the other two.
        const bool ahead = door.State == DoorState::Closed && Platform::Logic::Flat::DistanceXZ(feet, _map->Doors[i].Center) <= reach &&
                           opens(static_cast<int>(i));
        // Stores the new guess and compares it with the old one, so a panel is touched only on a
        // change. Once the player is out of reach or the test fails, a closed door blocks again.
        if (std::exchange(door.Ahead, ahead) != ahead)
            Settle(door);
    }
}

bool SiteSolid::IsOpen(int id) const
{
    // An unknown id or a missing panel counts as not open.
    return id >= 0 && id < std::ssize(_doors) && _doors[static_cast<size_t>(id)].Panel && !_doors[static_cast<size_t>(id)].Panel->IsEnabled();
}

}
