/*
 * Moves a living fire through a cycle of burning, going out and flaring up elsewhere. While it
 * burns, `Tick` holds its room open, lets `Spread` feed it and light its surroundings, and then
 * chases prey. A catch or enough spray leads to `GoOut`, whose timer ends in `Flare`. `Size` ties
 * this together, as it sets speed, reach and how long the floor burns.
 */
#include "games/scp/logic/anomalies/BurningAnomaly.h"

#include <algorithm>

namespace Zuvo::Games::Scp::Logic
{

void BurningAnomaly::Tick(SiteMatch& m, float dt)
{
    // Scales size to a byte, before any early return so that it stays current: size 1 gives 85,
    // the maximum 255.
    Param = static_cast<uint8_t>(std::min(255.0f, Size / MaxSize * 255.0f));
    if (!m.Clock.Breached)
        return;
    if (State == Out)
    {
        if (m.Time >= _until)
            Flare(m);
        return;
    }

    m.OpenRoom(_room < 0 ? m.Map.ChamberCell : _room);
    Spread(m, dt);
    if (!m.CanTake(_prey))
        _prey = m.NearestPrey(Position, 35.0f);
    if (_prey == nullptr)
        return;
    if (DistanceXZ(_prey->Position, Position) > TakeReach())
    {
        Walk(m, _prey->Position, Speed(m.Spec, Size) * dt, m.OpenDoors(), TakeReach() / 2.0f);
        return;
    }
    m.Take(*_prey, this);
    _prey = nullptr;
    GoOut(m);
}

/// Feeds on the fires around it and lights the floor under it and the furniture beside it.
void BurningAnomaly::Spread(SiteMatch& m, float dt)
{
    const int x = SiteMap::TileOf(Position.x), z = SiteMap::TileOf(Position.z);
    int fires = 0;
    for (int tz = z - 2; tz <= z + 2; ++tz)
        for (int tx = x - 2; tx <= x + 2; ++tx)
            fires += m.Map.InBounds(tx, tz) && m.Burning(m.Map.Index(tx, tz));
    // Counts burning tiles in a 5 by 5 square. Ten of them give 0.03 + 0.12 = 0.15 of growth a
    // second.
    Size = std::min(MaxSize, Size + (0.03f + 0.012f * static_cast<float>(fires)) * dt);

    const int tile = m.Map.TileIndexAt(Position);
    // Floor is lit only on entering another tile, so standing still doesn't renew the fire.
    if (tile >= 0 && tile != _lastTile)
    {
        _lastTile = tile;
        m.Ignite(tile, 5.0f + 2.0f * Size);
    }
    for (int tz = z - 1; tz <= z + 1; ++tz)
        for (int tx = x - 1; tx <= x + 1; ++tx)
            if (m.Map.At(tx, tz) == Tile::Prop)
                m.Ignite(m.Map.Index(tx, tz), 26.0f);
}

/// In a room far from everybody.
void BurningAnomaly::Flare(SiteMatch& m)
{
    float highest = 0.0f;
    for (const SiteCell& cell : m.Map.Cells)
    {
        if (cell.Kind != RoomKind::Room && cell.Kind != RoomKind::Chamber)
            continue;
        // Distances stop counting at 40 m, so all rooms beyond that differ only by the random
        // part, which can also lift a room 35 m away above them.
        float away = 40.0f;
        for (const SitePlayer& p : m.Players)
            if (p.Alive())
                away = std::min(away, DistanceXZ(p.Position, cell.Center()));
        if (const float score = away + 10.0f * m.Rng().NextFloat(); score > highest)
        {
            highest = score;
            Position = cell.Center();
            _room = cell.Index;
        }
    }
    // The position has just jumped, so a route from the old place no longer applies.
    ForgetRoute();
    Size = 1.0f;
    _lastTile = -1;
    State = Burning;
    Tell(m, Event::AnomalyMoved, 3);
}

void BurningAnomaly::Sprayed(SiteMatch& m, SitePlayer& p, float dt)
{
    if (State != Burning || !m.InSpray(p, Above(1.0f)))
        return;
    // Growth in `Spread` works against this. Without it, size 1 would take 1.25 seconds of spray
    // to reach 0.25.
    Size -= ShrinkPerSecond * dt;
    if (Size > OutSize)
        return;
    GoOut(m);
    Tell(m, Event::Extinguished, p);
}

void BurningAnomaly::GoOut(const SiteMatch& m)
{
    State = Out;
    Size = OutSize;
    _until = m.Time + OutSeconds(m.Spec);
}

}
