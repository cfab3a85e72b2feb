/*
 * Places dungeons underground, mostly against caves, then sees to ways out of them. PlaceDungeons
 * has the air classified first, since DungeonCaves indexes cells by their worth, and then draws,
 * rates and digs one room after another. FindPlace takes candidates from DrawCorner and judges
 * them through DungeonRooms; Refresh updates the cave index after each dig for the next draw. Ways
 * out come last, because DungeonWalks records the room boxes when it is constructed.
 */
#include "games/gloamforge/logic/generation/Dungeons.h"

#include <limits>

#include "games/gloamforge/logic/generation/DungeonRooms.h"
#include "games/gloamforge/logic/generation/DungeonWalks.h"
#include "games/gloamforge/logic/generation/OrderedBits.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

constexpr uint64_t DungeonStream = 0xBB67AE8584CAA73B;
constexpr int DungeonTries = 400, DungeonEnough = 120;    ///< After enough tries an ideal place ends the search.
constexpr float IdealRoom = 1352.0f;
constexpr int DungeonFloorMin = 3;      ///< the lowest floor
constexpr int DungeonCover = 6;         ///< cells of ground above a room
constexpr int DungeonEdge = 3;          ///< cells from the sides of the grid
constexpr int DungeonBeaconGap = 12;    ///< from a room's middle to the beacon's column
constexpr int WayOutPasses = 3;         ///< One room's passage may open or close another's way.

constexpr int DungeonSize = DungeonRooms::DungeonSize, DungeonHeight = DungeonRooms::DungeonHeight;

/// The cave cells that rooms can lean on.
class DungeonCaves
{
public:
    DungeonCaves(const Site& site, const AirPieces& air)
        : _site(site), _air(air), _across(std::max(0, site.Spec.SizeX - 2 * DungeonEdge)),
          _bits(_across * std::max(0, site.Spec.SizeZ - 2 * DungeonEdge), site.Spec.SizeY)
    {
        for (int y = Lowest; y < site.Spec.SizeY; ++y)
            for (int z = DungeonEdge; z < site.Spec.SizeZ - DungeonEdge; ++z)
                for (int x = DungeonEdge; x < site.Spec.SizeX - DungeonEdge; ++x)
                    if (IsCave({x, y, z}))
                        _bits.Put(Line(x, z), y - Lowest);
        _bits.Build();
    }

    int Count() const { return _bits.Count(); }

    Cell At(int k) const
    {
        const OrderedBits::Place place = _bits.Find(k);
        return {place.Line % _across + DungeonEdge, place.Bit + Lowest, place.Line / _across + DungeonEdge};
    }

    /// After something was dug between two corners.
    void Refresh(const Cell& lo, const Cell& hi)
    {
        // Clamped to the range the constructor filled: an x beyond it would make Line name a
        // column in another row.
        for (int y = std::max(Lowest, lo.Y); y <= std::min(_site.Spec.SizeY - 1, hi.Y); ++y)
            for (int z = std::max(DungeonEdge, lo.Z); z <= std::min(_site.Spec.SizeZ - DungeonEdge - 1, hi.Z); ++z)
                for (int x = std::max(DungeonEdge, lo.X); x <= std::min(_site.Spec.SizeX - DungeonEdge - 1, hi.X); ++x)
                    _bits.Set(Line(x, z), y - Lowest, IsCave({x, y, z}));
    }

private:
    // The lowest floor is 3, and BesideCave puts the cave cell at least one above it.
    static constexpr int Lowest = 4;

    int Line(int x, int z) const { return (z - DungeonEdge) * _across + x - DungeonEdge; }
    // BesideCave sets the corner at most 3 below the cave cell, and DrawCorner wants it 10 or more
    // below the lowest ground. On level ground no cell higher than 7 below the surface could
    // serve.
    bool IsCave(const Cell& c) const { return c.Y <= _site.HeightAt(c.X, c.Z) - 7 && _air.Worth(c) > 0; }

    const Site& _site;
    const AirPieces& _air;
    int _across;
    OrderedBits _bits;
};

/// A corner whose room has a cave cell in one of its walls, or right outside it.
Cell BesideCave(const Cell& cave, SimRandom& rng)
{
    const int side = rng.Range(0, 4);
    // 1 to 5 along and 1 to 3 up keep the cave cell off the room's edges, where it would touch
    // only a corner, the floor or the ceiling.
    const int along = rng.Range(1, 6);
    const int up = rng.Range(1, 4);
    // 0 puts the cave cell in the wall itself, 1 right outside. On side 1 a cave at x 20 gives
    // corner 14 or 13, so the far wall is at 20 or 19.
    const int in = rng.Range(0, 2);
    switch (side)
    {
    case 0: return cave.Offset(in, -up, -along);
    case 1: return cave.Offset(-in - (DungeonSize - 1), -up, -along);
    case 2: return cave.Offset(-along, -up, in);
    default: return cave.Offset(-along, -up, -in - (DungeonSize - 1));
    }
}

int LowestGround(const Site& site, const Cell& corner)
{
    int lowest = site.HeightAt(corner.X, corner.Z);
    for (int z = corner.Z; z < corner.Z + DungeonSize; ++z)
        for (int x = corner.X; x < corner.X + DungeonSize; ++x)
            lowest = std::min(lowest, site.HeightAt(x, z));
    return lowest;
}

/// Draws a place for a room, or none when this draw won't do.
std::optional<Cell> DrawCorner(const Site& site, const DungeonCaves& caves, int tries, SimRandom& rng)
{
    const StageSpec& s = site.Spec;
    // Three draws in four lean on a cave; the fourth, or each one when there are no caves, is
    // free.
    const bool leaning = tries % 4 != 3 && caves.Count() > 0;
    Cell corner;
    if (leaning)
        corner = BesideCave(caves.At(rng.Range(0, caves.Count())), rng);
    else
    {
        corner.X = rng.Range(DungeonEdge, s.SizeX - 9);
        corner.Z = rng.Range(DungeonEdge, s.SizeZ - 9);
    }
    if (corner.X < DungeonEdge || corner.Z < DungeonEdge || corner.X + DungeonSize > s.SizeX - DungeonEdge ||
        corner.Z + DungeonSize > s.SizeZ - DungeonEdge ||
        site.SquaredFromCenter(corner.X + DungeonSize / 2, corner.Z + DungeonSize / 2) < DungeonBeaconGap * DungeonBeaconGap)
        return std::nullopt;
    // The highest corner allowed. With the lowest ground at 30 it is 30 - 6 - 5 + 1 = 20: the room
    // fills 20 to 24 and 25 to 30 stay as cover.
    const int top = LowestGround(site, corner) - DungeonCover - DungeonHeight + 1;
    if (top < DungeonFloorMin)
        return std::nullopt;
    if (!leaning)
        corner.Y = rng.Range(DungeonFloorMin, top + 1);
    // A leaning corner got its height from the cave, so it may still lie too low or too high.
    return corner.Y >= DungeonFloorMin && corner.Y <= top ? std::optional(corner) : std::nullopt;
}

// Keeps the best of up to 400 draws. Draws that fail still count as tries, and nothing is returned
// if none scored zero or more.
std::optional<Cell> FindPlace(const Site& site, const DungeonCaves& caves, DungeonRooms& rooms, SimRandom& rng)
{
    std::optional<Cell> best;
    float bestScore = -std::numeric_limits<float>::infinity();
    for (int tries = 0; tries < DungeonTries && (tries < DungeonEnough || bestScore < IdealRoom); ++tries)
    {
        const std::optional<Cell> corner = DrawCorner(site, caves, tries, rng);
        if (!corner || !rooms.RoomFits(*corner))
            continue;
        float score = rooms.RoomScore(*corner, bestScore);
        if (score < 0.0f)
            continue;
        // Added after the test for negative scores, so chance shifts the choice between usable
        // places but can't rescue a bad one.
        score += rng.NextFloat() * 10.0f;
        if (score > bestScore)
        {
            best = corner;
            bestScore = score;
        }
    }
    return best;
}

}

void PlaceDungeons(Site& site, AirPieces& air)
{
    if (site.Spec.Dungeons < 1)
        return;
    SimRandom rng = site.Stream(DungeonStream);
    const AnimalColumns animals(site.Grid, site.World.AnimalSpots);
    air.Find(site);
    DungeonCaves caves(site, air);
    DungeonRooms rooms(site, air, animals);
    std::vector<Dungeon>& dungeons = site.World.Dungeons;
    for (int i = 0; i < site.Spec.Dungeons; ++i)
    {
        const std::optional<Cell> corner = FindPlace(site, caves, rooms, rng);
        // A room without a place is skipped, so the world may end up with fewer than asked for.
        if (!corner)
            continue;
        const Dungeon& dug = dungeons.emplace_back(rooms.DigDungeon(*corner, rng));
        // The tunnel can run beyond the room's box, so the box to refresh is stretched over its
        // cells.
        Cell lo = dug.Min, hi = dug.Max;
        for (const Cell& c : dug.Tunnel)
        {
            lo = {std::min(lo.X, c.X), std::min(lo.Y, c.Y), std::min(lo.Z, c.Z)};
            hi = {std::max(hi.X, c.X), std::max(hi.Y, c.Y), std::max(hi.Z, c.Z)};
        }
        caves.Refresh(lo, hi);
    }

    // Only now are all the room boxes known, which no passage may cut through.
    DungeonWalks walks(site, animals);
    bool dug = true;
    for (int pass = 0; pass < WayOutPasses && dug; ++pass)
    {
        dug = false;
        // The |= still calls OpenWayOut when dug is already true, so each pass visits every room.
        // A pass without digging ends the loop.
        for (Dungeon& dungeon : dungeons)
            dug |= walks.OpenWayOut(dungeon);
    }
}

}
