/*
 * Puts furniture, lamps and item spots into carved cells. Furniture lines closed walls first, then
 * Fills places a pattern in the middle and takes it back if part of the cell could no longer be
 * reached. Both mark tiles as blocked and note the piece in map.Pieces. Doorways must already be
 * open, because lanes and reachability are judged with them. Spots then numbers the places for
 * items and sorts them into an order for fuses and one for batteries.
 */
#include <span>

#include "games/scp/logic/gen/FacilitySteps.h"

namespace Zuvo::Games::Scp::Logic::SiteGen
{

namespace
{

// Where each pattern puts its pieces, in tiles of the cell.
constexpr Spot PillarTiles[]{{3, 3}, {5, 3}, {3, 5}, {5, 5}};
constexpr Spot RackZTiles[]{{3, 3}, {3, 4}, {3, 5}, {5, 3}, {5, 4}, {5, 5}};
constexpr Spot RackXTiles[]{{3, 3}, {4, 3}, {5, 3}, {3, 5}, {4, 5}, {5, 5}};
constexpr Spot RowTiles[]{{2, 3}, {3, 3}, {5, 3}, {6, 3}, {2, 5}, {3, 5}, {5, 5}, {6, 5}};
constexpr Spot OuterCornerTiles[]{{1, 1}, {7, 1}, {1, 7}, {7, 7}};

// Pillars and corners share their tiles and differ only in the piece that the fill names. The
// spans point at the constant tables above, so they stay valid; without a pattern the span is
// empty and nothing is placed.
std::span<const Spot> PatternTiles(RoomPattern pattern)
{
    switch (pattern)
    {
    case RoomPattern::Pillars:
    case RoomPattern::Corners: return PillarTiles;
    case RoomPattern::RacksZ: return RackZTiles;
    case RoomPattern::RacksX: return RackXTiles;
    case RoomPattern::Rows: return RowTiles;
    case RoomPattern::OuterCorners: return OuterCornerTiles;
    case RoomPattern::None: break;
    }
    return {};
}

/// Kept free for items and for whoever starts in the middle.
constexpr bool Reserved(int lx, int lz)
{
    // These include every tile where Spots lays items: the middle in corridors, and the four
    // combinations of 2 and 6 elsewhere. A new spot there has to be kept free here too.
    return (lx == 4 && lz == 4) || ((lx == 2 || lx == 4 || lx == 6) && (lz == 2 || lz == 6));
}

/// On the way from the cell's middle to an open side.
bool InLane(const SiteCell& cell, int lx, int lz)
{
    // Lanes are as wide as the doorways, tiles 3 to 5. With the west side open, Rows loses its
    // pieces at (2, 3) and (2, 5); with it closed they stay.
    const bool midX = lx >= 3 && lx <= 5, midZ = lz >= 3 && lz <= 5;
    return (lz >= 6 && midX && Has(cell.Links, Links::North)) || (lz <= 2 && midX && Has(cell.Links, Links::South)) ||
           (lx >= 6 && midZ && Has(cell.Links, Links::East)) || (lx <= 2 && midZ && Has(cell.Links, Links::West));
}

// A flood fill from the middle that never leaves the cell. Doorway tiles in the outer ring count
// as open, so a blocked way out fails as well as a walled-off corner. The middle itself must be
// open: every style carves it and Reserved keeps it free.
bool CellInOnePiece(const SiteMap& map, const SiteCell& cell)
{
    const int x0 = Corner(cell).X, z0 = Corner(cell).Z;
    const auto open = [&](int lx, int lz) {
        const Tile tile = map.At(x0 + lx, z0 + lz);
        return tile == Tile::Floor || tile == Tile::Door;
    };

    bool reached[N][N]{};
    std::vector<Spot> found{{4, 4}};
    reached[4][4] = true;
    // The list grows while it is read, so it is walked by index; push_back would invalidate the
    // iterators of a range loop.
    for (size_t i = 0; i < found.size(); ++i)
        for (Links side : Sides)
        {
            const int lx = found[i].X + StepX(side), lz = found[i].Z + StepZ(side);
            if (lx < 0 || lz < 0 || lx >= N || lz >= N || reached[lz][lx] || !open(lx, lz))
                continue;
            reached[lz][lx] = true;
            found.push_back({lx, lz});
        }
    for (int lz = 0; lz < N; ++lz)
        for (int lx = 0; lx < N; ++lx)
            if (open(lx, lz) && !reached[lz][lx])
                return false;
    return true;
}

/// All of the pattern that finds room, or nothing when it would cut the cell in two.
void Fill(SiteMap& map, const SiteCell& cell, const ZoneFill& fill)
{
    const auto [x0, z0] = Corner(cell);
    std::vector<int> placed;
    for (const Spot& s : PatternTiles(fill.Pattern))
    {
        if (Reserved(s.X, s.Z) || InLane(cell, s.X, s.Z) || map.At(x0 + s.X, z0 + s.Z) != Tile::Floor)
            continue;
        // The tiles are changed right away because the check below reads the map. Only floor is
        // ever replaced, so going back to Floor undoes it exactly.
        placed.push_back(map.Index(x0 + s.X, z0 + s.Z));
        map.Tiles[placed.back()] = fill.Tall() ? Tile::Wall : Tile::Prop;
    }

    const bool keep = CellInOnePiece(map, cell);
    for (int tile : placed)
    {
        // Pieces are noted only once the pattern stays, so a pattern that is taken back leaves
        // none behind.
        if (keep)
            map.Pieces[tile] = fill.Piece;
        else
            map.Tiles[tile] = Tile::Floor;
    }
}

const ZoneFill& Pick(const std::vector<ZoneFill>& fills, float share)
{
    float sum = 0.0f;
    for (const ZoneFill& fill : fills)
        sum += fill.Weight;
    // With weights 2, 1 and 1 and a share of 0.6, left starts at 2.4; the first fill takes 2, and
    // the 0.4 that remains is below 1, so the second is picked.
    float left = share * sum;
    for (const ZoneFill& fill : fills)
    {
        if (left < fill.Weight)
            return fill;
        left -= fill.Weight;
    }
    // Reached when rounding leaves a rest after the last fill. The list must not be empty, which
    // Fills checks before it calls.
    return fills.back();
}

}

/// Lines the closed walls.
void Furniture(SiteMap& map, SimRandom& rng, const ZoneLayout& layout)
{
    struct FurnitureWall
    {
        Links Side;
        Spot First, Step;
    };
    // Three tiles in the middle of each wall, starting at First. They are the ones a doorway would
    // lead to, so walls with a link are skipped.
    constexpr FurnitureWall Walls[]{{Links::North, {3, 7}, {1, 0}},
                                    {Links::South, {3, 1}, {1, 0}},
                                    {Links::East, {7, 3}, {0, 1}},
                                    {Links::West, {1, 3}, {0, 1}}};

    for (const SiteCell& cell : map.Cells)
    {
        const bool spawn = cell.Kind == RoomKind::Spawn;
        if (cell.Kind != RoomKind::Room && !spawn)
            continue;
        const auto [x0, z0] = Corner(cell);
        for (const FurnitureWall& wall : Walls)
        {
            // In the start cell every closed wall is lined and nothing is drawn; elsewhere about
            // two in three are.
            if (Has(cell.Links, wall.Side) || (!spawn && !rng.Chance(0.65f)))
                continue;
            FurnitureKind piece = layout.Spawn;
            // A layout without pieces for walls still blocks the tiles, with None as their piece.
            if (!spawn)
                piece = layout.AlongWalls.empty() ? FurnitureKind::None
                                                  : layout.AlongWalls[rng.Range(0, static_cast<int>(layout.AlongWalls.size()))];
            for (int i = 0; i < 3; ++i)
            {
                const int x = x0 + wall.First.X + i * wall.Step.X, z = z0 + wall.First.Z + i * wall.Step.Z;
                if (map.At(x, z) != Tile::Floor)
                    continue;
                Set(map, x, z, Tile::Prop);
                map.Pieces[map.Index(x, z)] = piece;
            }
        }
    }
}

/// Fills the middle of rooms and, in halls, of corridors.
void Fills(SiteMap& map, SimRandom& rng, const ZoneLayout& layout)
{
    static const std::vector<ZoneFill> Nothing;
    for (const SiteCell& cell : map.Cells)
    {
        // Drawn for every cell, used or not, so that neither the kind of a cell nor the outcome of
        // its fill shifts the numbers of the next.
        const float chance = rng.NextFloat(), share = rng.NextFloat();
        const bool room = cell.Kind == RoomKind::Room;
        const bool hall = cell.Kind == RoomKind::Corridor && layout.Carve == CarveStyle::Halls;
        const std::vector<ZoneFill>& fills = room ? layout.Rooms : hall ? layout.Halls : Nothing;
        if (!fills.empty() && chance < (room ? layout.RoomFill : layout.HallFill))
            Fill(map, cell, Pick(fills, share));
    }
}

void Lamps(SiteMap& map)
{
    for (const SiteCell& cell : map.Cells)
        AddLamps(map, cell, cell.IsRoom());
}

/// Where items can lie. Fuses go to the farthest rooms first, one to each; everything else is spread at random.
void Spots(SiteMap& map, SimRandom& rng)
{
    std::vector<int> roomSpots, corridorSpots;
    const auto add = [&](const SiteCell& cell, const Spot& s, std::vector<int>& list) {
        // The index that the new spot is about to get, so it has to be read before AddSpot.
        list.push_back(static_cast<int>(map.Spots.size()));
        AddSpot(map, SiteMap::Center(Corner(cell).X + s.X, Corner(cell).Z + s.Z), cell.Index);
    };
    for (const SiteCell& cell : map.Cells)
    {
        if (cell.Kind == RoomKind::Spawn || cell.Kind == RoomKind::Exit)
            continue;
        if (cell.Kind == RoomKind::Corridor)
            add(cell, {4, 4}, corridorSpots);
        else
            for (const Spot& s : {Spot{2, 2}, Spot{6, 2}, Spot{2, 6}, Spot{6, 6}})
                add(cell, s, roomSpots);
    }

    // Shuffled so that the first spot met in each room, which is the one it keeps, is a random one
    // of its four.
    Shuffle(roomSpots, rng);
    std::vector<int> picks;
    // Sized from map.Spots, so this must follow the loop that adds them.
    std::vector<bool> cellPicked(map.Cells.size()), spotPicked(map.Spots.size());
    for (int spot : roomSpots)
        if (const int cell = map.Spots[spot].Cell; !cellPicked[cell])
        {
            cellPicked[cell] = spotPicked[spot] = true;
            picks.push_back(spot);
        }
    const auto distance = [&](int spot) { return map.Cells[map.Spots[spot].Cell].Distance; };
    Shuffle(picks, rng);
    // The jitter is given the spot and the seed instead of rng, so the sort itself takes no draws
    // from the stream.
    SortDown(picks, [&](int spot) { return distance(spot) + Jitter(spot, map.Spec.Seed); });
    SortDown(corridorSpots, distance);
    // Corridors come after all rooms, however far away they are.
    map.FuseOrder = picks;
    map.FuseOrder.insert(map.FuseOrder.end(), corridorSpots.begin(), corridorSpots.end());

    for (int spot = 0; spot < static_cast<int>(map.Spots.size()); ++spot)
        if (!spotPicked[spot])
            map.BatteryOrder.push_back(spot);
    Shuffle(map.BatteryOrder, rng);
}

}
