#include <algorithm>
#include <map>
#include <queue>
#include <stdexcept>
#include <utility>

#include <fmt/format.h>

#include "games/mystery/logic/StationMap.h"

// Ways through a station: from room to room by their doors, and never through the table.
namespace Zuvo::Games::Mystery::Logic
{

using Platform::Logic::Flat::DistanceXZ;

namespace
{

constexpr float KeepOut = StationMap::TableRadius + StationMap::TableClearance;    ///< Metres from the middle of the table.
constexpr float AtTable = 3.0f;       ///< Where a way to the table ends.
constexpr float AroundTable = 3.4f;    ///< Where a way past it is bent to.
constexpr int MostBends = 2;           ///< Levels of halving a leg.
constexpr float Touching = 0.01f;

Vec3 FlatUnit(const Vec3& v)
{
    return Normalize(Platform::Logic::Flat::OnGround(v));
}

}

Vec3 StationMap::ClosestOnSegment(const Vec3& p, const Vec3& a, const Vec3& b)
{
    const Vec3 way{b.x - a.x, 0.0f, b.z - a.z};
    const float length2 = way.x * way.x + way.z * way.z;
    if (length2 < 1e-6f)
        return a;
    const float t = Clamp01(((p.x - a.x) * way.x + (p.z - a.z) * way.z) / length2);
    return {a.x + t * way.x, 0.0f, a.z + t * way.z};
}

std::vector<int> StationPlan::Neighbours(int zone) const
{
    std::vector<int> neighbours;
    for (const Corridor& c : Corridors)
        if (c.Joins(zone))
            neighbours.push_back(c.OtherEnd(zone));
    return neighbours;
}

std::vector<int> StationPlan::RoomPath(int start, int goal) const
{
    std::map<int, int> cameFrom{{start, -1}};
    std::queue<int> next({start});
    while (!next.empty() && next.front() != goal)
    {
        for (const int neighbour : Neighbours(next.front()))
            if (cameFrom.try_emplace(neighbour, next.front()).second)
                next.push(neighbour);
        next.pop();
    }
    std::vector<int> path;
    if (next.empty())
        return path;
    for (int zone = goal; zone >= 0; zone = cameFrom[zone])
        path.push_back(zone);
    std::ranges::reverse(path);
    return path;
}

std::vector<int> StationPlan::ZonesTouching(const Vec3& p) const
{
    if (const int room = RoomContaining(p); room >= 0)
        return {room};
    std::vector<int> zones;
    for (const Corridor& c : Corridors)
        if (c.Area.Contains(p))
            zones.insert(zones.end(), {c.A, c.B});
    return zones;
}

const Corridor& StationPlan::CorridorFrom(const Vec3& p, int room) const
{
    const auto c = std::ranges::find_if(Corridors, [&](const Corridor& each) { return each.Joins(room) && each.Area.Contains(p); });
    if (c == Corridors.end())
        throw std::invalid_argument("point is not in a corridor of that room");
    return *c;
}

const Corridor& StationPlan::Between(int a, int b) const
{
    const auto c = std::ranges::find_if(Corridors, [&](const Corridor& each) { return each.Joins(a) && each.OtherEnd(a) == b; });
    if (c == Corridors.end())
        throw std::invalid_argument(fmt::format("rooms {} and {} are not connected", a, b));
    return *c;
}

Vec3 StationPlan::Doorway(int zone, const Corridor& c) const
{
    const Area& room = RoomOf(zone).Area;
    const Vec3 middle = c.Area.Center();
    if (c.AlongZ)
        return {middle.x, 0.0f, std::abs(c.Area.MinZ - room.MaxZ) < Touching ? room.MaxZ : room.MinZ};
    return {std::abs(c.Area.MinX - room.MaxX) < Touching ? room.MaxX : room.MinX, 0.0f, middle.z};
}

std::vector<Vec3> StationPlan::Route(const Vec3& from, Vec3 to) const
{
    if (DistanceXZ(to, Table) < KeepOut)
    {
        const bool isHere = DistanceXZ(from, Table) > Touching && ZoneAt(from) == Station::Quarters;
        const Vec3 side = isHere ? from : RoomOf(Station::Quarters).Area.Center();
        to = Table + AtTable * FlatUnit(side - Table);
    }
    const int goal = ZoneAt(to);
    std::vector<int> path;
    if (goal >= 0)
        for (const int start : ZonesTouching(from))
            if (const std::vector<int> found = RoomPath(start, goal); !found.empty() && (path.empty() || found.size() < path.size()))
                path = found;
    if (path.empty())
        return {};

    std::vector<Vec3> stops;
    if (RoomContaining(from) < 0)
        stops.push_back(Doorway(path[0], CorridorFrom(from, path[0])));
    for (size_t i = 1; i < path.size(); ++i)
    {
        const Corridor& c = Between(path[i - 1], path[i]);
        stops.push_back(Doorway(path[i - 1], c));
        stops.push_back(Doorway(path[i], c));
    }
    stops.push_back(to);

    std::vector<Vec3> route;
    Vec3 previous = from;
    for (const Vec3& stop : stops)
        AddAroundTable(route, std::exchange(previous, stop), stop, 0);
    return route;
}

void StationPlan::AddAroundTable(std::vector<Vec3>& into, const Vec3& from, const Vec3& to, int depth) const
{
    if (depth > MostBends || StationMap::DistanceToSegment(Table, from, to) >= KeepOut)
        return into.push_back(to);
    const Vec3 closest = StationMap::ClosestOnSegment(Table, from, to);
    Vec3 aside{closest.x - Table.x, 0.0f, closest.z - Table.z};
    if (aside.x * aside.x + aside.z * aside.z < 1e-4f)
        aside = {-(to.z - from.z), 0.0f, to.x - from.x};    // right through the middle
    const Vec3 bend = Table + AroundTable * FlatUnit(aside);
    AddAroundTable(into, from, bend, depth + 1);
    AddAroundTable(into, bend, to, depth + 1);
}

}
