/*
 * Answers questions about a site from its tile grid: a point is floored to a tile, and the tile
 * says what stands there, what can be walked and what can be seen through. The constructor leaves
 * solid wall without doors, to be carved out afterwards. The line tests take the state of the
 * doors from the caller, since the map doesn't hold it. ActivateEntrance rewrites the gate, panel,
 * escape area and spawns in place, so what EntryYaw, InEscape and EscapeCenter return depends on
 * the entrance opened last.
 */
#include "games/scp/logic/site/SiteMap.h"

#include <algorithm>
#include <limits>

#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp::Logic
{

using Platform::Logic::Flat::DistanceXZ;

// Spec, W and D are declared before the lists sized from them, and members are initialised in that
// order, so they must stay first.
SiteMap::SiteMap(const SiteSpec& spec)
    : Spec(spec), W(spec.MapWidth()), D(spec.MapDepth()), Tiles(W * D, Tile::Wall), DoorAt(W * D, -1),
      Cells(spec.CellsX * spec.CellsZ), Pieces(W * D, FurnitureKind::None)
{
}

int SiteMap::TileIndexAt(const Vec3& p) const
{
    const int x = TileOf(p.x), z = TileOf(p.z);
    return InBounds(x, z) ? Index(x, z) : -1;
}

const SiteCell* SiteMap::CellAt(const Vec3& p) const
{
    return Cell(TileOf(p.x) / SiteSpec::CellSize, TileOf(p.z) / SiteSpec::CellSize);
}

const SiteCell* SiteMap::Cell(int cx, int cz) const
{
    return cx < 0 || cz < 0 || cx >= CellsX() || cz >= CellsZ() ? nullptr : &Cells[cx + cz * CellsX()];
}

bool SiteMap::Passable(int index, DoorTest doorOpen) const
{
    if (index < 0 || index >= static_cast<int>(Tiles.size()))
        return false;
    const Tile tile = Tiles[index];
    // The door test is asked only on door tiles, so it isn't handed the -1 that DoorAt holds
    // elsewhere.
    return tile == Tile::Floor || (tile == Tile::Door && doorOpen(DoorAt[index]));
}

bool SiteMap::ClearLine(const Vec3& a, const Vec3& b, DoorTest doorOpen, bool walk) const
{
    constexpr float Never = std::numeric_limits<float>::max();

    int x = TileOf(a.x), z = TileOf(a.z);
    const int endX = TileOf(b.x), endZ = TileOf(b.z);
    const float dx = b.x - a.x, dz = b.z - a.z;

    // Fractions of the line: from tile to tile, and until it first leaves a tile on either axis.
    const float perX = dx != 0.0f ? std::abs(1.0f / dx) : Never, perZ = dz != 0.0f ? std::abs(1.0f / dz) : Never;
    // Example: from x = 2.25 to 6.25 perX is 0.25 and the first border is crossed at 0.1875, then
    // at 0.4375, 0.6875 and 0.9375. The next, 1.1875, lies past the end.
    float nextX = dx > 0.0f ? (static_cast<float>(x + 1) - a.x) * perX : dx < 0.0f ? (a.x - static_cast<float>(x)) * perX : Never;
    float nextZ = dz > 0.0f ? (static_cast<float>(z + 1) - a.z) * perZ : dz < 0.0f ? (a.z - static_cast<float>(z)) * perZ : Never;

    for (int steps = 0; steps < 4096; ++steps)
    {
        // Walls and shut doors stop both kinds of line. Furniture fails Passable too, so sight
        // needs the exception. Outside the map At gives a wall, which ends the line.
        if (!Passable(x, z, doorOpen) && (walk || At(x, z) != Tile::Prop))
            return false;
        if (x == endX && z == endZ)
            return true;
        // On a tie z goes first: a line from (0.5, 0.5) to (2.5, 2.5) tests tile (0, 1) on its way
        // to (1, 1), but not (1, 0).
        if (nextX < nextZ)
        {
            // The next border lies beyond b, so the line ends in this tile even if rounding kept
            // it from matching the end tile.
            if (nextX > 1.0f)
                return true;
            x += dx > 0.0f ? 1 : -1;
            nextX += perX;
        }
        else
        {
            if (nextZ > 1.0f)
                return true;
            z += dz > 0.0f ? 1 : -1;
            nextZ += perZ;
        }
    }
    return true;
}

bool SiteMap::ClearWalk(const Vec3& a, const Vec3& b, float radius, DoorTest doorOpen) const
{
    const float dx = b.x - a.x, dz = b.z - a.z;
    const float length = std::sqrt(dx * dx + dz * dz);
    // Too short to give a direction, and dividing by it would spoil the side vector; the tile
    // under a decides.
    if (length < 0.0001f)
        return Passable(TileOf(a.x), TileOf(a.z), doorOpen);
    // At right angles to the line and as long as the radius, so that the middle and both flanks of
    // the body are tested.
    const Vec3 side = Vec3(-dz / length, 0.0f, dx / length) * radius;
    return ClearLine(a, b, doorOpen, true) && ClearLine(a + side, b + side, doorOpen, true) &&
           ClearLine(a - side, b - side, doorOpen, true);
}

std::optional<Vec3> SiteMap::BehindNearestDoorway(const Vec3& from) const
{
    const SiteCell* cell = CellAt(from);
    if (cell == nullptr || Cabinet() || Rural() || Stairwell() || Forest())
        return std::nullopt;
    std::optional<Vec3> behind;
    float nearest = std::numeric_limits<float>::max();
    for (const Links side : Sides)
    {
        const Vec3 way = Vec3(StepX(side), 0.0f, StepZ(side)) * static_cast<float>(SiteSpec::CellSize);
        // Half a step from the middle is the border between the two cells: in cell (0, 0) the
        // doorway toward larger x is at (9, 4.5), and the middle beyond it at (13.5, 4.5).
        const float away = DistanceXZ(from, cell->Center() + way * 0.5f);
        if (!Has(cell->Links, side) || away >= nearest)
            continue;
        nearest = away;
        behind = cell->Center() + way;
    }
    return behind;
}

float SiteMap::EntryYaw(const Vec3& at) const
{
    if (Rural())
        return 90.0f;
    // While no entrance is open a maze falls through to the last line and faces Panel.
    if (Cabinet() && ActiveEntrance >= 0)
        return Maze->Entrances[static_cast<size_t>(ActiveEntrance)].Yaw;
    return HeadingOf(Platform::Logic::Flat::DirectionXZ(at, Stairwell() ? Stairs->PointAt(0.5f) : Panel));
}

bool SiteMap::InEscape(const Vec3& p) const
{
    const int x = TileOf(p.x), z = TileOf(p.z);
    return x >= EscapeX0 && x <= EscapeX1 && z >= EscapeZ0 && z <= EscapeZ1;
}

Vec3 SiteMap::EscapeCenter() const
{
    // Both end tiles are included, hence the 1: tiles 4 to 6 cover metres 4 to 7, with their
    // middle at 5.5.
    return {static_cast<float>(EscapeX0 + EscapeX1 + 1) / 2.0f, 0.0f, static_cast<float>(EscapeZ0 + EscapeZ1 + 1) / 2.0f};
}

Vec3 SiteMap::NearestFloor(const Vec3& p) const
{
    const int x = TileOf(p.x), z = TileOf(p.z);
    // Square rings of growing size, so r = 0 tries the point's own tile first. Within a ring the
    // first match in row order wins, even if another lies closer in a straight line. Floor behind
    // a maze entrance is passed over.
    for (int r = 0; r <= 5; ++r)
        for (int dz = -r; dz <= r; ++dz)
            for (int dx = -r; dx <= r; ++dx)
                if (std::max(std::abs(dx), std::abs(dz)) == r && At(x + dx, z + dz) == Tile::Floor &&
                    !BeyondCabinet(x + dx, z + dz))
                    return Center(x + dx, z + dz);
    return p;
}

bool SiteMap::InPocket(const Vec3& p) const
{
    const float x = p.x - static_cast<float>(PocketX0), z = p.z - static_cast<float>(PocketZ0);
    // Without HasPocket the origin stays at 0, and the corner of the map would count as the
    // pocket.
    return HasPocket && x >= 0.0f && z >= 0.0f && x < SiteSpec::PocketSize && z < SiteSpec::PocketSize;
}

bool SiteMap::OnPot(int x, int z) const
{
    return HasPot && std::abs(x - PotTile % W) <= 1 && std::abs(z - PotTile / W) <= 1;
}

bool SiteMap::OnRoad(const Vec3& p, float slack) const
{
    if (Road.empty())
        return false;
    const int x = TileOf(p.x), z = TileOf(p.z);
    for (int tz = z - 1; tz <= z + 1; ++tz)
        for (int tx = x - 1; tx <= x + 1; ++tx)
        {
            if (!InBounds(tx, tz) || !Road[Index(tx, tz)])
                continue;
            // Distance to the nearest edge of the tile's square, 0 within its span: from 5.3 to
            // tile 6 it is 0.7. Only adjacent tiles are looked at, so slack should stay below 1.
            const float dx = p.x - std::clamp(p.x, static_cast<float>(tx), static_cast<float>(tx + 1));
            const float dz = p.z - std::clamp(p.z, static_cast<float>(tz), static_cast<float>(tz + 1));
            if ((tx == x && tz == z) || std::sqrt(dx * dx + dz * dz) <= slack)
                return true;
        }
    return false;
}

bool SiteMap::OnTrail(const Vec3& p) const
{
    if (!Forest())
        return true;
    const int x = TileOf(p.x), z = TileOf(p.z);
    for (int tz = z - 1; tz <= z + 1; ++tz)
        for (int tx = x - 1; tx <= x + 1; ++tx)
        {
            if (!InBounds(tx, tz) || !Trail[Index(tx, tz)])
                continue;
            const float dx = p.x - (static_cast<float>(tx) + 0.5f), dz = p.z - (static_cast<float>(tz) + 0.5f);
            // The radius about a tile's middle exceeds its half diagonal of 0.71, so a trail tile
            // counts in full, with 0.35 beyond its edges.
            if (dx * dx + dz * dz <= TrailSlack * TrailSlack)
                return true;
        }
    return false;
}

bool SiteMap::BeyondCabinet(int x, int z) const
{
    return Maze && std::ranges::any_of(Maze->Entrances, [&](const MazeEntrance& e) {
        return x >= e.EscapeX0 && x <= e.EscapeX1 && z >= e.EscapeZ0 && z <= e.EscapeZ1;
    });
}

void SiteMap::ActivateEntrance(int id)
{
    if (!Maze || id >= static_cast<int>(Maze->Entrances.size()))
        return;
    ActiveEntrance = id;
    // Closing changes nothing but ActiveEntrance: gate, panel, escape area and spawns keep the
    // values of the entrance opened before.
    if (id < 0)
        return;
    const MazeEntrance& entrance = Maze->Entrances[id];
    GateDoor = entrance.Door;
    Panel = entrance.Panel;
    EscapeX0 = entrance.EscapeX0;
    EscapeZ0 = entrance.EscapeZ0;
    EscapeX1 = entrance.EscapeX1;
    EscapeZ1 = entrance.EscapeZ1;
    Spawns.assign(entrance.Spawns.begin(), entrance.Spawns.end());
}

bool SiteMap::FlickerOff(int cell, float elapsed)
{
    // The rhythm is computed from the cell's number alone, so everyone who passes the same time
    // sees the same light without exchanging anything. The 1 keeps cell 0 from hashing to 0.
    const uint32_t h = static_cast<uint32_t>(cell + 1) * 0x9E3779B1u;
    const uint32_t b = h ^ (h >> 15);
    const auto share = [b](int shift) { return static_cast<float>((b >> shift) & 0xFF) / 255.0f; };

    // Periods run from 2.6 to 5.4, and the dark part from 0.15 to 0.6. The third share shifts the
    // start, so that cells don't blink together.
    const float period = share(0) * 2.8f + 2.6f;
    const float off = share(8) * 0.45f + 0.15f;
    const float t = std::fmod(share(16) * period + elapsed, period);
    const bool blinksTwice = (h >> 24 & 1) != 0;
    // With off = 0.3 the light is out from 0 to 0.3 and, in cells that blink twice, again from
    // 0.66 to 0.87. The second blink ends by 1.74 at the latest, well within the shortest period.
    return t < off || (blinksTwice && t >= 2.2f * off && t < 2.9f * off);
}

}
