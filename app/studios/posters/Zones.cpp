#include <deque>
#include <ranges>

#include "app/studios/Studio.h"
#include "app/studios/posters/Hall.h"
#include "base/EnumNames.h"
#include "base/Text.h"
#include "games/scp/site/looks/ZoneLook.h"

namespace Zuvo::Shell
{

using namespace Games::Scp;
using namespace Games::Scp::Logic;

namespace
{

constexpr float EyeHeight = 1.65f;
constexpr int CellTiles = 9;

/// A game's first stage if one begins there; else the first stage of any that shows it.
SiteSpec SpecOf(ZoneKind zone)
{
    for (const ScpGame& game : ScpGames::All | std::views::reverse)
        if (SiteZones::Route(game).front() == zone)
            return SiteSpec::For(game, 1);
    for (const ScpGame& game : ScpGames::All)
        for (int stage = 1; stage <= game.Stages; ++stage)
            if (SiteZones::For(game, stage) == zone)
                return SiteSpec::For(game, stage);
    throw std::runtime_error("No game leads there");
}

/// The lit cell with the most furniture.
const SiteCell& BestFurnished(const SiteMap& map)
{
    const SiteCell* best = nullptr;
    int most = -1;
    for (const SiteCell& cell : map.Cells)
    {
        if (cell.Dark || cell.Kind == RoomKind::Spawn || cell.Kind == RoomKind::Exit)
            continue;
        int pieces = cell.Kind == RoomKind::Room ? 2 : 0;
        for (int x = 1; x < CellTiles - 1; ++x)
            for (int z = 1; z < CellTiles - 1; ++z)
                pieces += map.PieceAt(cell.X * CellTiles + x, cell.Z * CellTiles + z) != FurnitureKind::None;
        if (pieces > most)
        {
            most = pieces;
            best = &cell;
        }
    }
    if (!best)
        throw std::runtime_error("No cell has any light");
    return *best;
}

/// From a free corner across the room.
Shot ShootRoom(const SiteMap& map)
{
    const Vec3 middle = BestFurnished(map).Center();
    Vec3 corner(-3, 0, -3);
    for (const Vec3& other : {Vec3(-3, 0, -3), Vec3(3, 0, -3), Vec3(-3, 0, 3), Vec3(3, 0, 3), Vec3(-2, 0, -2), Vec3(2, 0, -2)})
        if (map.OnFloor(middle + other))
        {
            corner = other;
            break;
        }
    return {.Eye = middle + corner + Up * EyeHeight, .Target = middle - corner + Up * 1.25f, .Background = SiteLooks::For(map.Spec.Zone).Fog};
}

/// Along a maze's longest passage from there.
Vec3 AlongPassage(const SiteMap& map, const Vec3& from)
{
    constexpr float Farthest = 24;
    Vec3 best = Forward;
    float bestReach = 0;
    for (const Vec3& way : {Forward, Right, -Forward, -Right})
    {
        float reach = 0;
        while (reach < Farthest && map.OnFloor(from + way * (reach + 1)))
            ++reach;
        if (reach > bestReach)
        {
            bestReach = reach;
            best = way;
        }
    }
    return best;
}

/// From the top, down the first flight.
Shot ShootStairs()
{
    const float middle = StairPlan::LaneX(0) + 0.5f * StairPlan::LaneWidth;
    return {.Eye = {middle, EyeHeight, StairPlan::SouthZ0 + 0.6f}, .Target = {middle, StairPlan::LandingY(1) + 0.9f, StairPlan::NorthZ1}};
}

/// From where players arrive, toward the middle.
Shot ShootLand(const SiteMap& map)
{
    if (map.Stairs)
        return ShootStairs();
    const Vec3& arrival = map.Spawns.front();
    const Vec3 eye(arrival.x, map.HeightAt(arrival) + EyeHeight, arrival.z);
    const Vec3 middle(static_cast<float>(map.W) * 0.5f, eye.y - 0.4f, static_cast<float>(map.D) * 0.5f);
    const Vec3 way = map.Maze ? AlongPassage(map, arrival) : Normalize(middle - eye);
    return {.Eye = eye, .Target = eye + way * 6.0f - Up * 0.5f};
}

Shot ZoneShot(Object& root, ZoneKind zone, bool blackout)
{
    const auto site = std::make_shared<StagedSite>(root, SiteGen::Build(SpecOf(zone)), blackout ? 0.0f : 1.0f, blackout);
    const bool isFacility = SiteZones::IsSite(zone);
    for (const SiteDoor& door : site->Map->Doors)
        if (!(isFacility && door.Gate))
            site->View->SetDoor(door.Id, DoorState::Open);
    site->View->SnapDoors();
    Shot shot = isFacility ? ShootRoom(*site->Map) : ShootLand(*site->Map);
    site->View->LightFocus = isFacility ? shot.Eye : Lerp(shot.Eye, shot.Target, 0.65f);
    if (site->Map->Stairs || (site->Map->Maze && blackout))    // pitch dark, but for the flashlights that people carry
        Staging::Spot(root, shot.Eye, shot.Target, Color::Hex(0xFFF1D6), 1.2f, 110);
    shot.Fov = 72;
    shot.Glow = 0.4f;
    shot.Vignette = 0.3f;
    shot.Keeps = site;
    return shot;
}

}

std::span<const Poster> ZonePosters(bool facilities)
{
    struct Pictures
    {
        std::deque<std::string> Ids;
        std::vector<Poster> Posters;
    };
    static const std::array<Pictures, 2> all = []
    {
        constexpr auto Names = NamesOf<ZoneKind, ZoneKindCount>();
        std::array<Pictures, 2> made;
        for (size_t i = 0; i < Names.size(); ++i)
            for (const bool blackout : {false, true})
            {
                const auto zone = static_cast<ZoneKind>(i);
                auto& [ids, posters] = made[SiteZones::IsSite(zone)];
                ids.push_back("zone-" + ToLowerAscii(Names[i]) + (blackout ? "-dark" : ""));
                posters.push_back({ids.back(), [=](Object& root) { return ZoneShot(root, zone, blackout); }});
            }
        return made;
    }();
    return all[facilities].Posters;
}

}
