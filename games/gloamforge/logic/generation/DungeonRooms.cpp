/*
 * Rates places for a dungeon room and digs the chosen one. RoomFits rules a place out, RoomScore
 * ranks it by the ways in that FindWaysIn and BestStair find, and DigDungeon makes the same choice
 * again before it lays the shell and opens a wall, the roof or a stair. Reached then tests whether
 * the room joins a cave or the surface, and a second stair is tried if not. The cage and the
 * chests come last. DigDungeon only returns the dungeon: RoomFits keeps clear of it once it is in
 * World.Dungeons.
 */
#include "games/gloamforge/logic/generation/DungeonRooms.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

constexpr int DungeonSize = DungeonRooms::DungeonSize, DungeonHeight = DungeonRooms::DungeonHeight;
constexpr int DungeonGap = 2;          ///< cells between rooms
// Counts air cells in walls and roof alike, whether or not they lead anywhere.
constexpr int DungeonMostOpen = 40;    ///< A room with more holes would be a ruin.
constexpr int StairMost = 40;
constexpr int StairBeaconGap = 8;
constexpr float FloorMoss = 0.6f, WallMoss = 0.25f;

/// The wall cell of a side, `along` cells from its corner.
Cell WallCell(const Cell& corner, int side, int along, int up)
{
    // Sides 0 and 1 are the two ends of x, 2 and 3 those of z. The order has to agree with Sides,
    // since Outward moves along the entry of the same number.
    const int x = side == 0 ? 0 : side == 1 ? DungeonSize - 1 : along;
    const int z = side == 2 ? 0 : side == 3 ? DungeonSize - 1 : along;
    return corner.Offset(x, up, z);
}

Cell Outward(const Cell& c, int side)
{
    return c.Offset(Sides[side].X, 0, Sides[side].Z);
}

/// Where the stair's step stands: one out and one up each, from the middle of the wall.
Cell StairStep(const Cell& corner, int side, int step)
{
    // Step 0 is the floor cell of the wall itself. Step 1 lies one out and one up, level with the
    // room's inside, and step 3 is three out and three up.
    const Cell door = WallCell(corner, side, DungeonSize / 2, 0);
    return door.Offset(step * Sides[side].X, step, step * Sides[side].Z);
}

// The shell belongs to the room here, not just the hollow inside.
bool InRoom(const Cell& corner, const Cell& c)
{
    const int x = c.X - corner.X, y = c.Y - corner.Y, z = c.Z - corner.Z;
    return x >= 0 && y >= 0 && z >= 0 && x < DungeonSize && y < DungeonHeight && z < DungeonSize;
}

bool IsShell(int x, int y, int z)
{
    return x == 0 || z == 0 || y == 0 || x == DungeonSize - 1 || z == DungeonSize - 1 || y == DungeonHeight - 1;
}

}

bool DungeonRooms::RoomFits(const Cell& corner) const
{
    for (int y = 0; y < DungeonHeight; ++y)
        for (int z = 0; z < DungeonSize; ++z)
            for (int x = 0; x < DungeonSize; ++x)
            {
                const Block b = _site.Grid.Get(corner.X + x, corner.Y + y, corner.Z + z);
                // Anything else, such as soil, ore other than coal or the cobblestone of another
                // room, refuses the place.
                if (b != Block::Air && b != Block::Stone && b != Block::CoalOre)
                    return false;
            }

    const Cell lo = corner.Offset(-DungeonGap, -DungeonGap, -DungeonGap);
    const Cell hi = corner.Offset(DungeonSize - 1 + DungeonGap, DungeonHeight - 1 + DungeonGap, DungeonSize - 1 + DungeonGap);
    for (const Dungeon& other : _site.World.Dungeons)
    {
        // Far from its room no stair of it is near either.
        if (std::abs(other.Min.X - corner.X) > 2 * DungeonSize + StairMost ||
            std::abs(other.Min.Z - corner.Z) > 2 * DungeonSize + StairMost)
            continue;
        // The box has grown by the gap, so touching counts as a hit. Another room that ends at x
        // 10 refuses a corner at 12, where lo.X is 10, and allows one at 13, with two cells
        // between.
        if (other.Min.X <= hi.X && other.Max.X >= lo.X && other.Min.Y <= hi.Y && other.Max.Y >= lo.Y && other.Min.Z <= hi.Z &&
            other.Max.Z >= lo.Z)
            return false;
        for (const Cell& c : other.Tunnel)
            if (c.X >= lo.X && c.X <= hi.X && c.Y >= lo.Y && c.Y <= hi.Y && c.Z >= lo.Z && c.Z <= hi.Z)
                return false;
    }
    return true;
}

// Sorts the cells of walls and roof by what is there now. An air cell counts as open, and as a
// door too if there is air beyond it; a closed cell with air beyond could be opened. Edges and
// corners are left out.
DungeonRooms::WaysIn DungeonRooms::FindWaysIn(const Cell& corner) const
{
    const VoxelGrid& grid = _site.Grid;
    WaysIn ways;
    const auto door = [&](int worth) {
        ++ways.Doors;
        ways.DoorWorth = std::max(ways.DoorWorth, worth);
    };
    for (int up = 1; up < DungeonHeight - 1; ++up)
        for (int along = 1; along < DungeonSize - 1; ++along)
            for (int side = 0; side < 4; ++side)
            {
                const Cell wall = WallCell(corner, side, along, up), outside = Outward(wall, side);
                const bool open = grid.Get(wall) == Block::Air, air = grid.Get(outside) == Block::Air;
                ways.Open += open;
                if (!air)
                    continue;
                const int worth = _air.Worth(outside);
                if (open)
                    door(worth);
                // Walls come lowest first, so a later one must be better, not just as good.
                else if (++ways.Walls == 1 || worth > ways.WallWorth)
                {
                    ways.WallWorth = worth;
                    ways.Wall = wall;
                }
            }
    for (int dz = 1; dz < DungeonSize - 1; ++dz)
        for (int dx = 1; dx < DungeonSize - 1; ++dx)
        {
            const Cell roof = corner.Offset(dx, DungeonHeight - 1, dz), above = roof.Offset(0, 1, 0);
            const bool open = grid.Get(roof) == Block::Air, air = grid.Get(above) == Block::Air;
            ways.Open += open;
            if (!air)
                continue;
            const int worth = _air.Worth(above);
            if (open)
                door(worth);
            else if (++ways.Roofs == 1 || worth > ways.RoofWorth)
            {
                ways.RoofWorth = worth;
                ways.Roof = roof;
            }
        }
    return ways;
}

// A higher score is better and -1 refuses. Ways of real worth start at 1000, a stair lies below
// 500, and 100 is left for a place whose ways lead to nothing of worth. `beat` is the score to
// pass.
float DungeonRooms::RoomScore(const Cell& corner, float beat)
{
    const WaysIn ways = FindWaysIn(corner);
    if (ways.Open > DungeonMostOpen)
        return -1.0f;
    // The shape adds 20 to 60, less than the 100 that one more of worth brings, so worth decides
    // first. Worth 1 with 4 open cells gives 60 + 100 + 1000 = 1160; with 13 open it is 33.5 +
    // 1100 = 1133.5.
    if (ways.HasDoor())
    {
        // Four open cells look best: an entrance, not a breach.
        const float shape = ways.Open > 12 ? 40.0f - 0.5f * static_cast<float>(ways.Open)
                                           : 60.0f - 2.0f * static_cast<float>(std::abs(ways.Open - 4));
        return shape + static_cast<float>(ways.DoorWorth * 100 + 1000);
    }
    // Walls add 31 to 36 and a roof 15, so at the same worth a wall is preferred to a roof.
    if (ways.HasWall())
        return static_cast<float>(std::min(ways.Walls, 6) + 30 + ways.WallWorth * 100 + 1000);
    if (ways.HasRoof())
        return static_cast<float>(15 + ways.RoofWorth * 100 + 1000);
    // A stair scores 499 at best and can't pass this, so its costly search is saved.
    if (beat >= 1000.0f)
        return -1.0f;
    if (const int steps = BestStair(corner).Steps; steps > 0)
        return static_cast<float>(500 - steps);
    return ways.Doors > 0 || ways.Walls > 0 || ways.Roofs > 0 ? 100.0f : -1.0f;
}

// Climbs outward from the middle of the wall and returns the first step that touches air of some
// worth, or -1 if it leaves the allowed area, hits something it may not dig, or is still closed in
// after StairMost steps.
int DungeonRooms::StairSteps(const Cell& corner, int side) const
{
    const StageSpec& s = _site.Spec;
    const auto diggable = [&](const Cell& c) {
        const Block b = _site.Grid.Get(c);
        return (b == Block::Air || IsSoil(b) || b == Block::CoalOre) && !_animals.Holds(c);
    };
    // Neighbours inside the room don't count, or the first steps would take the room itself for
    // the way out.
    const auto leadsOut = [&](const Cell& c) {
        return _air.Worth(c) > 0 || std::any_of(Sides6.begin(), Sides6.end(), [&](const Cell& side6) {
                   return !InRoom(corner, c + side6) && _air.Worth(c + side6) > 0;
               });
    };
    for (int step = 1; step <= StairMost; ++step)
    {
        const Cell foot = StairStep(corner, side, step);
        // Measured from the middle of the cell, so the stair keeps its distance equally on all
        // sides of the center.
        const float dx = static_cast<float>(foot.X) + 0.5f - static_cast<float>(_site.CenterX);
        const float dz = static_cast<float>(foot.Z) + 0.5f - static_cast<float>(_site.CenterZ);
        if (foot.X < 2 || foot.Z < 2 || foot.X >= s.SizeX - 2 || foot.Z >= s.SizeZ - 2 || foot.Y + 3 >= s.SizeY ||
            dx * dx + dz * dz < static_cast<float>(StairBeaconGap * StairBeaconGap))
            return -1;
        bool through = false;
        // Every step is three cells high, which leaves headroom for the one below it.
        for (int up = 0; up < 3; ++up)
        {
            const Cell c = foot.Offset(0, up, 0);
            if (!diggable(c))
                return -1;
            through = through || leadsOut(c);
        }
        if (through)
            return step;
    }
    return -1;
}

// The shortest stair wins, and on a tie the lower side, as only a strictly smaller count replaces
// it. If no side leads out, the default Stair comes back and its Steps are not above 0.
DungeonRooms::Stair DungeonRooms::BestStair(const Cell& corner) const
{
    Stair best;
    for (int side = 0; side < 4; ++side)
        if (const int steps = StairSteps(corner, side); steps > 0 && (best.Steps < 0 || steps < best.Steps))
            best = {side, steps};
    return best;
}

void DungeonRooms::DigStair(const Cell& corner, const Stair& stair, std::vector<Cell>& dug)
{
    // Opens the wall two high above the floor. These cells belong to the room and are not added to
    // `dug`, which lists only what lies outside.
    const Cell door = StairStep(corner, stair.Side, 0);
    _site.Grid.SetQuiet(door.Offset(0, 1, 0), Block::Air);
    _site.Grid.SetQuiet(door.Offset(0, 2, 0), Block::Air);
    for (int step = 1; step <= stair.Steps; ++step)
        for (int up = 0; up < 3; ++up)
        {
            dug.push_back(StairStep(corner, stair.Side, step).Offset(0, up, 0));
            _site.Grid.SetQuiet(dug.back(), Block::Air);
        }
}

Dungeon DungeonRooms::DigDungeon(const Cell& corner, SimRandom& rng)
{
    Dungeon dungeon;
    dungeon.Min = corner;
    dungeon.Max = corner.Offset(DungeonSize - 1, DungeonHeight - 1, DungeonSize - 1);

    // What leads in is chosen while the rock still stands.
    const WaysIn ways = FindWaysIn(corner);
    bool openWall = false, openRoof = false;
    Stair stair;
    // Follows the order of RoomScore: door, wall, roof, stair. If there is no door at all and no
    // stair either, a wall or roof without worth is opened all the same.
    if (!ways.HasDoor())
    {
        openWall = ways.HasWall();
        openRoof = !openWall && ways.HasRoof();
        if (!openWall && !openRoof)
        {
            stair = BestStair(corner);
            if (ways.Doors == 0 && stair.Steps <= 0)
            {
                openWall = ways.Walls > 0;
                openRoof = !openWall && ways.Roofs > 0;
            }
        }
    }

    LayShell(corner, rng);
    if (openWall)
    {
        // The opening is two high. It goes upward from the chosen cell, but from corner.Y + 3
        // downward, to take + 2 and not the roof.
        const int beside = ways.Wall.Y == corner.Y + 3 ? -1 : 1;
        _site.Grid.SetQuiet(ways.Wall, Block::Air);
        _site.Grid.SetQuiet(ways.Wall.Offset(0, beside, 0), Block::Air);
    }
    if (openRoof)
        _site.Grid.SetQuiet(ways.Roof, Block::Air);
    if (stair.Steps > 0)
        DigStair(corner, stair, dungeon.Tunnel);

    // A dug stair is known to lead out, so only rooms without one are tested.
    if (dungeon.Tunnel.empty() && !Reached(dungeon))
    {
        // Except applies to this one search, with the piece of air at the room's inner corner. It
        // is put back afterwards because `_air` is shared with the rating of later rooms.
        _air.Except = _air.PieceOf(corner.Offset(1, 1, 1));
        if (const Stair second = BestStair(corner); second.Steps > 0)
            DigStair(corner, second, dungeon.Tunnel);
        _air.Except = AirPieces::Worthless;
    }

    // Set after LayShell, which clears the inside, and before PlaceChests, which keeps out of the
    // cage's column.
    dungeon.Spawner = corner.Offset(3, 1, 3);
    _site.Grid.SetQuiet(dungeon.Spawner, Block::Spawner);
    dungeon.Kind = CageKind(rng);
    PlaceChests(dungeon, rng);
    return dungeon;
}

// The floor is laid even over air, so nobody falls through. Walls and roof stay open where there
// was air, which is what keeps the doors that FindWaysIn counted.
void DungeonRooms::LayShell(const Cell& corner, SimRandom& rng)
{
    for (int y = 0; y < DungeonHeight; ++y)
        for (int z = 0; z < DungeonSize; ++z)
            for (int x = 0; x < DungeonSize; ++x)
            {
                const Cell c = corner.Offset(x, y, z);
                if (!IsShell(x, y, z))
                    _site.Grid.SetQuiet(c, Block::Air);
                else if (y == 0 || _site.Grid.Get(c) != Block::Air)
                    _site.Grid.SetQuiet(c,
                                        rng.Chance(y == 0 ? FloorMoss : WallMoss) ? Block::MossyCobblestone : Block::Cobblestone);
            }
}

// Floods the air from the inside of the room. It succeeds at the first cell outside at or above
// the surface, or once RealCave cells outside are found; a smaller pocket is no way out.
bool DungeonRooms::Reached(const Dungeon& dungeon) const
{
    const VoxelGrid& grid = _site.Grid;
    CellMap seen;
    std::vector<Cell> queue;
    // Marked when queued, so each cell is looked at once. Cells off the grid are dropped before
    // their index is used.
    const auto visit = [&](const Cell& c) {
        if (!grid.In(c) || grid.Get(c) != Block::Air || seen.Has(grid.Index(c)))
            return;
        seen.Set(grid.Index(c), 0);
        queue.push_back(c);
    };
    for (int y = 1; y < DungeonHeight - 1; ++y)
        for (int z = 1; z < DungeonSize - 1; ++z)
            for (int x = 1; x < DungeonSize - 1; ++x)
                visit(dungeon.Min.Offset(x, y, z));

    int outside = 0;
    for (size_t next = 0; next < queue.size(); ++next)
    {
        const Cell at = queue[next];
        if (!dungeon.Contains(at))
        {
            if (at.Y >= _site.HeightAt(at.X, at.Z))
                return true;
            // Cells of the room's own stair don't count as cave, or a long stair would prove
            // itself: ten steps are already 30 cells.
            const bool dug = std::find(dungeon.Tunnel.begin(), dungeon.Tunnel.end(), at) != dungeon.Tunnel.end();
            if (!dug && ++outside >= AirPieces::RealCave)
                return true;
        }
        for (const Cell& side : Sides6)
            visit(at + side);
    }
    return false;
}

MobKind DungeonRooms::CageKind(SimRandom& rng) const
{
    const int stage = _site.Spec.Stage;
    // In this realm three of five cages hold a FlameSpirit and two a BlackBone.
    if (StageSpec::RealmOf(stage) == Realm::EmberDeep)
        return rng.Range(0, 5) < 3 ? MobKind::FlameSpirit : MobKind::BlackBone;
    // The upper end is left out. Early stages draw 0 or 1, both a Zombie; the next add 2, so one
    // in three is a BoneArcher; later ones draw from four, with half Zombie and a quarter each for
    // the others.
    switch (rng.Range(0, stage < StageSpec::ArchersFrom ? 2 : stage < StageSpec::WeaversFrom ? 3 : 4))
    {
    case 2: return MobKind::BoneArcher;
    case 3: return MobKind::Weaver;
    default: return MobKind::Zombie;
    }
}

void DungeonRooms::PlaceChests(Dungeon& dungeon, SimRandom& rng)
{
    // On the inner ring, with its back to the wall of that side.
    const auto place = [&](int side, int along) {
        const Cell wall = WallCell(dungeon.Min, side, along, 1);
        return wall.Offset(-Sides[side].X, 0, -Sides[side].Z);
    };
    const auto put = [&](const Cell& at) {
        _site.Grid.SetQuiet(at, Block::Chest);
        dungeon.Chests.push_back(at);
    };
    // One or two chests.
    const size_t wanted = rng.Range(1, 3);
    for (int tries = 0; tries < 40 && dungeon.Chests.size() < wanted; ++tries)
    {
        const int side = rng.Range(0, 4);
        const int along = rng.Range(1, 6);
        if (const Cell at = place(side, along); ChestFits(dungeon, at, side, true))
            put(at);
    }
    // If no random try succeeded, goes along all walls with the looser test and stops at the first
    // fit. If even that finds none, the dungeon has no chest.
    for (int side = 0; side < 4 && dungeon.Chests.empty(); ++side)
        for (int along = 1; along < DungeonSize - 1 && dungeon.Chests.empty(); ++along)
            if (const Cell at = place(side, along); ChestFits(dungeon, at, side, false))
                put(at);
}

bool DungeonRooms::ChestFits(const Dungeon& dungeon, const Cell& at, int side, bool strict) const
{
    const VoxelGrid& grid = _site.Grid;
    if (grid.Get(at) != Block::Air || (at.X == dungeon.Spawner.X && at.Z == dungeon.Spawner.Z))
        return false;
    // Refuses the same cell and one that touches by a side; chests that meet at a corner are
    // allowed.
    for (const Cell& chest : dungeon.Chests)
        if (std::abs(chest.X - at.X) + std::abs(chest.Z - at.Z) <= 1)
            return false;
    if (!strict)
        return true;
    // Strict also wants something solid behind the chest, so that it doesn't stand in front of a
    // hole.
    if (!grid.IsSolid(Outward(at, side)))
        return false;
    // Not beside an opening: it would be walked around, or stand in the way.
    for (const Side& step : Sides)
    {
        const Cell beside = at.Offset(step.X, 0, step.Z);
        const bool wall =
            beside.X == dungeon.Min.X || beside.X == dungeon.Max.X || beside.Z == dungeon.Min.Z || beside.Z == dungeon.Max.Z;
        if (wall && (grid.Get(beside) == Block::Air || grid.Get(beside.Offset(0, 1, 0)) == Block::Air))
            return false;
    }
    return true;
}

}
