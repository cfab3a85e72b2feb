/*
 * Keeps a way search out of places the bot should not cross. Prepare fixes the zones before a
 * search, and AlsoAvoid tests cells against them. After a failure, Blame hands the target to the
 * creatures that may have been in the way.
 */
#include "games/gloamforge/bot/dangers/BotZones.h"

#include "games/gloamforge/bot/BotMind.h"

namespace Zuvo::Games::Gloamforge
{

bool BotZones::Zone::InZone(const Cell& c) const
{
    constexpr float Rise = 4.0f;
    return std::abs(static_cast<float>(c.Y) - Center.y) < Rise && Flat::DistanceXZ(c.Center(), Center) < Radius;
}

/// Zones end short of the bot's own feet, or it would find no way out.
void BotZones::Prepare(const Moment& m, const Cell& start)
{
    constexpr float ListenerZone = 8.0f, ElderLeast = 4.7f, ElderZone = 5.5f, Off = 1.5f;
    _listener = {};
    // At 6 m the radius is 4.5; at 2 m only 0.5 would be left, so there is no zone.
    if (const std::optional<Vec3> at = _bot.Listener.At())
        if (const float radius = std::min(Flat::DistanceXZ(m.Feet, *at) - Off, ListenerZone); radius >= 1.0f)
            _listener = {*at, radius};
    _elder = {};
    if (const std::optional<Vec3> at = _bot.Stalkers.ElderAt())
        _elder = {*at, std::clamp(Flat::DistanceXZ(m.Feet, *at) - Off, ElderLeast, ElderZone)};
    _elderHits = 0;
    _avoidRooms = _bot.Rooms.RoomsToAvoid(start);
    _avoidTowers = _bot.Towers.TowersToAvoid(start);
}

bool BotZones::AlsoAvoid(const Cell& c) const
{
    if (_bot.Rooms.InRooms(c, _avoidRooms) || _bot.Towers.InTowers(c, _avoidTowers))
        return true;
    // A shut cell also bars the one right below it.
    if (std::ranges::any_of(_shut, [&](const Cell& shut) { return shut == c || shut == c.Offset(0, 1, 0); }))
        return true;
    if (_elder.InZone(c))
    {
        // Counted so that Blame names the Elder only when the search ran into its zone.
        ++_elderHits;
        return true;
    }
    return _listener.InZone(c);
}

void BotZones::Blame(int cell) const
{
    if (_listener.Radius > 0.0f)
        _bot.Listener.Blame(cell);
    if (_elderHits > 0)
        _bot.Stalkers.Blame(cell);
}

}
