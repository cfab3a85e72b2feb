#include "games/mystery/logic/StationPlan.h"

#include <algorithm>
#include <limits>
#include <stdexcept>

#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

#include "games/mystery/logic/StationMap.h"
#include "games/mystery/logic/StationPlans.h"

namespace Zuvo::Games::Mystery::Logic
{

using Platform::Logic::Flat::DistanceXZ;

namespace
{

constexpr float SameLine = 0.01f;
constexpr float SeatRadius = 3.1f, SeatHeight = 0.1f;

/// The index-th of eight directions, from +x to +z.
Vec3 Eighth(int index)
{
    const double angle = index * 2 * std::numbers::pi * 0.125;
    return {static_cast<float>(std::cos(angle)), 0.0f, static_cast<float>(std::sin(angle))};
}

}

StationPlan::StationPlan(std::string_view id, std::vector<Room> rooms, const std::vector<Int2>& links, const Vec3& table, const Vec3& spawnCenter,
                         std::vector<Spot> spots, const StationLook& look)
    : Id(id), Rooms(std::move(rooms)), Table(table), SpawnCenter(spawnCenter), Spots(std::move(spots)), Look(look)
{
    for (const Int2& link : links)
        Corridors.push_back(Link(link.x, link.y));
    constexpr float Far = std::numeric_limits<float>::max();
    Bounds = {Far, -Far, Far, -Far};
    for (const Room& room : Rooms)
        Bounds = {std::min(Bounds.MinX, room.Area.MinX), std::max(Bounds.MaxX, room.Area.MaxX), std::min(Bounds.MinZ, room.Area.MinZ),
                  std::max(Bounds.MaxZ, room.Area.MaxZ)};
}

Corridor StationPlan::Link(int a, int b) const
{
    const Area &from = RoomOf(a).Area, &to = RoomOf(b).Area;
    const Vec3 ca = from.Center(), cb = to.Center();
    constexpr float Half = StationMap::CorridorWidth / 2;
    if (std::abs(ca.x - cb.x) < SameLine)
        return {a, b, {ca.x - Half, ca.x + Half, ca.z < cb.z ? from.MaxZ : to.MaxZ, ca.z < cb.z ? to.MinZ : from.MinZ}, true};
    if (std::abs(ca.z - cb.z) < SameLine)
        return {a, b, {ca.x < cb.x ? from.MaxX : to.MaxX, ca.x < cb.x ? to.MinX : from.MinX, ca.z - Half, ca.z + Half}, false};
    throw std::invalid_argument(fmt::format("rooms {} and {} do not share a centre line", a, b));
}

const Room& StationPlan::RoomOf(int zone) const
{
    const auto room = std::ranges::find(Rooms, zone, &Room::Zone);
    if (room == Rooms.end())
        throw std::out_of_range("zone");
    return *room;
}

const Room& StationPlan::BusiestRoom() const
{
    return *std::ranges::max_element(Rooms, {}, [this](const Room& room) { return Neighbours(room.Zone).size(); });
}

const Spot* StationPlan::Find(SpotKind kind, std::string_view id) const
{
    const auto spot = std::ranges::find_if(Spots, [&](const Spot& s) { return s.Kind == kind && s.Id == id; });
    return spot == Spots.end() ? nullptr : &*spot;
}

const Spot* StationPlan::FixFor(SabotageKind kind) const
{
    return Find(SpotKind::Fix, boost::describe::enum_to_string(kind, ""));
}

Vec3 StationPlan::Spawn(int index) const
{
    return SpawnCenter + StationMap::SpawnRadius * Eighth(index);
}

Vec3 StationPlan::Seat(int index, float& facingDegrees) const
{
    Vec3 seat = Table + SeatRadius * Eighth(index);
    seat.y = SeatHeight;
    facingDegrees = HeadingOf(Table - seat);
    return seat;
}

int StationPlan::RoomContaining(const Vec3& p) const
{
    const auto room = std::ranges::find_if(Rooms, [&](const Room& r) { return r.Area.Contains(p); });
    return room == Rooms.end() ? -1 : room->Zone;
}

int StationPlan::ZoneAt(const Vec3& p) const
{
    if (const int zone = RoomContaining(p); zone >= 0)
        return zone;
    const auto c = std::ranges::find_if(Corridors, [&](const Corridor& corridor) { return corridor.Area.Contains(p); });
    if (c == Corridors.end())
        return -1;
    return DistanceXZ(p, RoomOf(c->B).Area.Center()) < DistanceXZ(p, RoomOf(c->A).Area.Center()) ? c->B : c->A;
}

bool StationPlan::Inside(const Vec3& p, float margin) const
{
    const auto holds = [&](const auto& part) { return part.Area.Contains(p, margin); };
    return std::ranges::any_of(Rooms, holds) || std::ranges::any_of(Corridors, holds);
}

// The station in play

namespace
{

const StationPlan*& CurrentPlan()
{
    static const StationPlan* current = &StationPlans::All().front();
    return current;
}

}

const StationPlan& StationMap::Current()
{
    return *CurrentPlan();
}

bool StationMap::Select(std::string_view mapId)
{
    const StationPlan* plan = StationPlans::ById(mapId);
    CurrentPlan() = plan ? plan : &StationPlans::All().front();
    return plan != nullptr;
}

}
