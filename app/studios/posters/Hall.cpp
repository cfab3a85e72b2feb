/*
 * Finds a corridor for a scene and sets up the site around it. The constructor generates stages,
 * measures the longest straight way in each, builds the chosen map's view and opens the doors
 * along that way. Photograph later completes a Shot with the zone's colours and hands it a share
 * of the site.
 */
#include "app/studios/posters/Hall.h"

#include "games/scp/site/looks/ZoneLook.h"

namespace Zuvo::Shell
{

using namespace Games::Scp;
using namespace Games::Scp::Logic;

namespace
{

constexpr int StageCount = 30;

struct Corridor
{
    int Length = 0;    ///< Tiles.
    Vec3 Start{0.0f}, Along = Forward;
};

/// The longest free way from the middle of a lit corridor cell.
Corridor Longest(const SiteMap& map)
{
    Corridor best;
    for (const SiteCell& cell : map.Cells)
    {
        if (cell.IsRoom() || cell.Dark)
            continue;
        const Vec3 middle = cell.Center();
        for (const Vec3& way : {Right, -Right, Forward, -Forward})
        {
            int length = 0;
            const auto isFree = [&](int tiles)
            {
                const Vec3 at = middle + way * static_cast<float>(tiles);
                const Tile tile = map.At(SiteMap::TileOf(at.x), SiteMap::TileOf(at.z));
                return tile == Tile::Floor || tile == Tile::Door;
            };
            // Looks one tile ahead, so length is the last free tile reached. Doors count as free,
            // and the walk ends only at a tile that is neither floor nor door.
            while (isFree(length + 1))
                ++length;
            // On a tie the earlier cell and direction stay.
            if (length > best.Length)
                best = {length, middle, way};
        }
    }
    return best;
}

}

StagedSite::StagedSite(Object& root, SiteMap map, float light, bool blackout)
    : Map(std::make_shared<SiteMap>(std::move(map))), View(&root.AddChild("Site").Add<SiteView>())
{
    View->Build(*Map, false);
    SiteClockReading now;
    now.Light = light;
    now.Blackout = blackout;
    now.Breached = true;
    View->SetClock(now, false);
}

Hall::Hall(Object& root, const Wanted& wanted) : _blackout(wanted.Blackout)
{
    const ScpGame* game = ScpGames::Find(wanted.Game);
    if (!game)
        throw std::invalid_argument("There is no game " + std::string(wanted.Game));
    const ZoneKind zone = SiteZones::Route(*game).front();
    std::optional<SiteMap> chosen;
    Corridor corridor;
    // Goes on until a corridor is long enough or the stages run out, keeping the longest. With 11
    // wanted and lengths 7, 9, 12 it stops at the third; with 0 wanted the first stage of the
    // right zone ends it.
    for (int stage = wanted.Stage; stage <= StageCount && (!chosen || corridor.Length < wanted.Length); ++stage)
    {
        if (SiteZones::For(*game, stage) != zone)
            continue;
        SiteMap map = SiteGen::Build(SiteSpec::For(*game, stage));
        const Corridor found = Longest(map);
        if (chosen && found.Length <= corridor.Length)
            continue;
        corridor = found;
        chosen.emplace(std::move(map));
    }
    if (!chosen)
        throw std::runtime_error("No stage from there on shows the game's first zone");

    _site = std::make_shared<StagedSite>(root, std::move(*chosen), _blackout ? 0.0f : 1.0f, _blackout);
    _start = corridor.Start;
    _along = corridor.Along;
    _right = {_along.z, 0, -_along.x};
    // Positions are capped at 16 m, but the door loop below uses the full corridor, so doors in
    // the distance are open too.
    Length = static_cast<float>(std::min(corridor.Length, 16));
    // At, Map and View depend on _site, _start and _along, so this has to follow their assignment.
    // A negative entry in DoorAt means that the tile has no door.
    for (int tiles = 0; tiles <= corridor.Length; ++tiles)
        if (const int tile = Map().TileIndexAt(At(static_cast<float>(tiles))); tile >= 0 && Map().DoorAt[static_cast<size_t>(tile)] >= 0)
            View().SetDoor(Map().DoorAt[static_cast<size_t>(tile)], DoorState::Open);
    View().SnapDoors();
}

Shot Hall::Photograph(const Vec3& eye, const Vec3& target, float fieldOfView, Shot rest) const
{
    const ZoneLook& look = SiteLooks::For(Map().Spec.Zone);
    // A focus that is already set is kept, so a scene can choose its own before the picture is
    // taken.
    if (!View().LightFocus)
        View().LightFocus = eye;
    rest.Eye = eye;
    rest.Target = target;
    rest.Fov = fieldOfView;
    // The Shot now co-owns the site, which keeps the map alive after the scene's local Hall is
    // destroyed.
    rest.Keeps = _site;
    if (!rest.Ambient)
        rest.Ambient = look.AmbientLit * (_blackout ? 1.1f : 1.4f);
    if (!rest.FogTint)
        rest.FogTint = look.Fog;
    if (!rest.FogDensity)
        rest.FogDensity = 0.035f;
    // Replaces any background the caller gave, and must come after the fog tint has been filled
    // in, as it reads that value.
    rest.Background = *rest.FogTint;
    return rest;
}

}
