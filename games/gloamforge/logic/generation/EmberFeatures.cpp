/*
 * Places coal, crystals, fungi, the ruined gate, animal spots and dungeons in an ember site whose
 * land is already laid. The placers find the ground through Height and the ceiling through Roof,
 * and crystals, animal spots and the first half of the fungi also need Home to be filled. Blocks
 * go into the grid, while crystals, gate cells and animal spots are also recorded in the world for
 * later steps. Random tries are limited in number, so a crowded map can end up with fewer features
 * than the stage asks for.
 */
#include <limits>
#include <optional>

#include "games/gloamforge/logic/generation/Dungeons.h"
#include "games/gloamforge/logic/generation/Ember.h"
#include "games/gloamforge/logic/generation/Near.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

constexpr uint64_t EmberCoalStream = 0x243185BE4EE4B28C, EmberCrystalStream = 0x550C7DC3D5FFB4E2,
                   EmberFungusStream = 0x72BE5D74F27B896F, EmberGateStream = 0x80DEB1FE3B1696B1,
                   EmberBoarStream = 0x9BDC06A725C71235;
constexpr int EmberCrystalLowest = 10, CrystalsNear = 10;
// A full cap has two layers of 21 cells, 42 in all, so 28 demands that two thirds of it be free.
// Stems are 4 to 7 cells tall.
constexpr int StemLeast = 4, StemMost = 7, CapRoomLeast = 28;
constexpr float DeadCapGaps = 0.35f;
constexpr int GateWide = 4, GateHigh = 5, GateBehind = 4;

// Spreads the crystals one by one. Each is the best of 40 random candidates, or else the first
// fitting cell of a full scan, and is filed in _placed so that the next ones keep their distance
// from it.
class Crystals
{
public:
    explicit Crystals(EmberSite& site)
        : _site(site), _rng(site.Stream(EmberCrystalStream)), _placed(site.Spec.SizeX, site.Spec.SizeZ, CrystalsNear)
    {
        // A height over 12 guarantees at least one allowed cell per column: at 13, the highest
        // allowed cell, h - 3, is just EmberCrystalLowest, 10. Lower columns would give an empty
        // range.
        for (int z = 2; z < site.Spec.SizeZ - 2; ++z)
            for (int x = 2; x < site.Spec.SizeX - 2; ++x)
                if (site.Home[site.Column(x, z)] && site.HeightAt(x, z) > 12 && site.SquaredFromCenter(x, z) > 80)
                    _columns.push_back({x, z});
    }

    void Place()
    {
        for (int i = 0; i < _site.Spec.CrystalOres && !_columns.empty(); ++i)
        {
            std::optional<Cell> at = Best();
            // The start moves on by 37 columns per crystal, so that crystals placed by this scan
            // don't all crowd into the first columns of the list.
            if (!at)
                at = EmberCrystalAnywhere(i * 37 % _columns.size());
            // The scan covered every candidate, and placing crystals frees no cell, so further
            // rounds would fail too.
            if (!at)
                return;
            _site.Grid.SetQuiet(*at, Block::CrystalOre);
            _site.World.Crystals.push_back(*at);
            _placed.Add(*at);
        }
    }

private:
    /// The distance to the nearest crystal, or none where no crystal may be.
    std::optional<float> EmberCrystalFits(const Cell& c) const
    {
        if (!IsSoil(_site.Grid.Get(c)))
            return std::nullopt;
        // Stays at the largest int when no crystal is within reach. The root of that is a huge
        // distance, which Best caps at CrystalsNear. The callback returns false so that the search
        // goes on and finds the nearest one, not just the first.
        int nearest = std::numeric_limits<int>::max();
        _placed.Any(c.X, c.Z, CrystalsNear, [&](const Cell& crystal) {
            nearest = std::min(nearest, SquaredDistance(crystal, c));
            return false;
        });
        // Squared distances of 1 to 3 are refused, which rules out touching cells, diagonals
        // included. Two cells apart gives 4 and is allowed, with a room of 2.
        return nearest < 4 ? std::nullopt : std::optional(std::sqrt(static_cast<float>(nearest)));
    }

    /// More where a cave shows it than under the open.
    float EmberShows(const Cell& c) const
    {
        float shows = 0.0f;
        for (const Cell& side : Sides6)
        {
            const Cell beside = c + side;
            if (_site.Grid.Get(beside) != Block::Air)
                continue;
            // Height is the first cell above the ground, so air below it is a cave or another
            // hollow. That is the highest value there is, and the remaining sides needn't be
            // looked at.
            if (_site.Grid.In(beside) && beside.Y < _site.HeightAt(beside.X, beside.Z))
                return 3.0f;
            shows = 1.5f;
        }
        return shows;
    }

    // Compares scores made of a random part below 1, the exposure and a quarter of the room. A
    // cell shown by a cave with no crystal near gets 3 + 2.5 plus chance, while a buried one with
    // a crystal 4 cells away gets 0 + 1 plus chance. Returns none if no draw fits.
    std::optional<Cell> Best()
    {
        std::optional<Cell> best;
        float bestScore = 0.0f;
        for (int tries = 0; tries < 40; ++tries)
        {
            const Side column = _columns[_rng.Range(0, static_cast<int>(_columns.size()))];
            const int h = _site.HeightAt(column.X, column.Z);
            const float depth = Clamp01(_site.Spec.CrystalDepth + _rng.Range(-0.25f, 0.25f));
            // Depth 0 gives h - 3 and depth 1 gives 10, whatever the height. With h at 17, a depth
            // of 0.5 gives 0.5 * -4 + 14 = 12.
            const int y = RoundToInt(depth * static_cast<float>(13 - h) + static_cast<float>(h - 3));
            const Cell at{column.X, std::max(EmberCrystalLowest, std::min(h - 3, y)), column.Z};
            const std::optional<float> room = EmberCrystalFits(at);
            if (!room)
                continue;
            const float score = _rng.NextFloat() + (EmberShows(at) + std::min(*room, static_cast<float>(CrystalsNear)) * 0.25f);
            if (!best || score > bestScore)
            {
                best = at;
                bestScore = score;
            }
        }
        return best;
    }

    // Walks the columns in a ring from the given start, and each from its lowest allowed cell
    // upwards, so it finds a place if there is one. The list must not be empty, which the loop in
    // Place ensures.
    std::optional<Cell> EmberCrystalAnywhere(size_t first) const
    {
        for (size_t i = 0; i < _columns.size(); ++i)
        {
            const Side column = _columns[(first + i) % _columns.size()];
            for (int y = EmberCrystalLowest; y <= _site.HeightAt(column.X, column.Z) - 3; ++y)
                if (const Cell at{column.X, y, column.Z}; EmberCrystalFits(at))
                    return at;
        }
        return std::nullopt;
    }

    EmberSite& _site;
    SimRandom _rng;
    Near _placed;
    std::vector<Side> _columns;
};

/// Free cells for a cap: two layers of 5 × 5 without corners, the stem's own counted as free.
int EmberCapRoom(const VoxelGrid& grid, int x, int y, int z)
{
    int room = 0;
    for (int up = 0; up < 2; ++up)
        for (int dz = -2; dz <= 2; ++dz)
            for (int dx = -2; dx <= 2; ++dx)
            {
                if (std::abs(dx) == 2 && std::abs(dz) == 2)
                    continue;
                const Block b = grid.Get(x + dx, y + up, z + dz);
                room += (dx == 0 && dz == 0) || b == Block::Air || b == Block::Leaves;
            }
    return room;
}

bool EmberColumnFree(const VoxelGrid& grid, int x, int y, int z, int cells)
{
    for (int up = 0; up < cells; ++up)
        if (grid.Get(x, y + up, z) != Block::Air)
            return false;
    return true;
}

/// Leaves that hang from a cap's rim, or that stand on it in the warped wood.
void GrowStrands(EmberSite& site, SimRandom& rng, int x, int capY, int z)
{
    // The number of strands is an upper limit: a draw on a corner, or in the crimson wood one away
    // from the rim, is dropped without a replacement.
    VoxelGrid& grid = site.Grid;
    const bool crimson = site.Spec.Biome == Biome::CrimsonWood;
    const int top = capY + 1, strands = crimson ? rng.Range(3, 7) : rng.Range(2, 5);
    for (int i = 0; i < strands; ++i)
    {
        const int dx = rng.Range(-2, 3);
        const int dz = rng.Range(-2, 3);
        const int length = rng.Range(1, 4);
        const int sx = x + dx, sz = z + dz;
        const bool rimX = std::abs(dx) == 2, rimZ = std::abs(dz) == 2;
        if ((rimX && rimZ) || (crimson && !rimX && !rimZ))
            continue;
        // Stops at the first cell that doesn't fit, so a strand has no gaps. With capY at 20,
        // crimson strands fill 19, 18 and 17 at their longest, and the others 22, 23 and 24, just
        // above the cap's upper layer.
        for (int j = 1; j <= length; ++j)
        {
            const int y = crimson ? capY - j : top + j;
            // Room to walk stays under what hangs.
            if (crimson ? !EmberColumnFree(grid, sx, y - 2, sz, 3)
                        : y >= site.RoofAt(sx, sz) - 1 || grid.Get(sx, y, sz) != Block::Air)
                break;
            grid.SetQuiet(sx, y, sz, Block::Leaves);
        }
    }
}

// The cap's lower layer surrounds the topmost log, and its upper layer lies over it. With h at 17
// and tall at 5, logs fill 17 to 21, capY is 21 and top is 22. Outside the two woods, the cap
// shrinks to a broken ring of up to eight leaves and one on top. The caller must have checked the
// room.
void GrowFungus(EmberSite& site, SimRandom& rng, int x, int h, int z, int tall)
{
    VoxelGrid& grid = site.Grid;
    for (int i = 0; i < tall; ++i)
        grid.SetQuiet(x, h + i, z, Block::Log);
    const int top = h + tall, capY = top - 1;
    if (!site.EmberWoods)
    {
        for (int dz = -1; dz <= 1; ++dz)
            for (int dx = -1; dx <= 1; ++dx)
                if ((dx != 0 || dz != 0) && !rng.Chance(DeadCapGaps))
                    Leaf(grid, x + dx, capY, z + dz);
        Leaf(grid, x, top, z);
        return;
    }
    for (int y = capY; y <= top; ++y)
        for (int dz = -2; dz <= 2; ++dz)
            for (int dx = -2; dx <= 2; ++dx)
                if (std::abs(dx) != 2 || std::abs(dz) != 2)
                    Leaf(grid, x + dx, y, z + dz);
    GrowStrands(site, rng, x, capY, z);
}

}

// Each vein is a random walk of 3 to 7 steps from a cell inside land at least 11 high. A step that
// comes back to ore, or leaves stone or land, places nothing, so a vein can be smaller than drawn.
void EmberCoal(EmberSite& site)
{
    const StageSpec& s = site.Spec;
    SimRandom rng = site.Stream(EmberCoalStream);
    for (int vein = 0; vein < s.CoalVeins; ++vein)
    {
        Cell at;
        int h = 0;
        for (int tries = 0; tries < 20 && h < 11; ++tries)
        {
            at.X = rng.Range(2, s.SizeX - 2);
            at.Z = rng.Range(2, s.SizeZ - 2);
            h = site.HeightAt(at.X, at.Z);
        }
        // After 20 failed tries h still holds the last low height, and the vein is given up.
        if (h < 11)
            continue;
        at.Y = rng.Range(2, h - 2);
        const int cells = rng.Range(3, 8);
        for (int i = 0; i < cells; ++i)
        {
            if (site.IsLand(at.X, at.Z) && site.Grid.Get(at) == Block::Stone)
                site.Grid.SetQuiet(at, Block::CoalOre);
            at = Stray(at, s, 1, 1, rng);
        }
    }
}

void EmberCrystals(EmberSite& site)
{
    Crystals(site).Place();
}

void EmberFungi(EmberSite& site)
{
    const StageSpec& s = site.Spec;
    const VoxelGrid& grid = site.Grid;
    SimRandom rng = site.Stream(EmberFungusStream);
    // The half is rounded up: of 7 fungi, the first 4 must stand on home land and the other 3 may
    // stand on any land.
    const int count = RoundToInt(Biomes::TreeScale(s.Biome) * static_cast<float>(s.Trees)), half = (count + 1) / 2;
    const Block floor = site.EmberWoods ? Block::Grass : Block::Stone;
    const int spacing = site.EmberWoods ? 4 : 5;
    Near stems(s.SizeX, s.SizeZ, EmberBucket);
    for (int i = 0; i < count; ++i)
        for (int tries = 0; tries < 30; ++tries)
        {
            const int x = rng.Range(3, s.SizeX - 3);
            const int z = rng.Range(3, s.SizeZ - 3);
            const int column = site.Column(x, z), h = site.Height[column];
            // Half of them stand where players live.
            if (!site.IsLand(column) || (i < half && !site.Home[column]) || site.SquaredFromCenter(x, z) <= 63 ||
                stems.AnyBeside(x, z, spacing - 1) || grid.Get(x, h - 1, z) != floor)
                continue;
            // Keeps the cap's top, at h + tall, three below the roof's lowest cell, so two cells
            // stay between them. With h at 17 and the roof at 25, a stem has at most 5 cells.
            // Where fewer than 4 remain, another spot is tried.
            const int tall = std::min(rng.Range(StemLeast, StemMost + 1), site.Roof[column] - h - 3);
            if (tall < StemLeast || !EmberColumnFree(grid, x, h, z, tall + 2) ||
                (site.EmberWoods && EmberCapRoom(grid, x, h + tall - 1, z) < CapRoomLeast))
                continue;
            GrowFungus(site, rng, x, h, z, tall);
            stems.Add({x, 0, z});
            break;
        }
}

// The frame is a ring of 14 cells, listed row by row from the bottom, so indices 0 and 3 are the
// lower corners. Fallen blocks are laid first and the standing ones after them, and all of them
// are recorded in World.Gate.
void EmberGate(EmberSite& site)
{
    constexpr float CryingShare = 0.3f;
    SimRandom rng = site.Stream(EmberGateStream);
    std::vector<Cell>& gate = site.World.Gate;
    const Cell corner{site.CenterX - GateWide / 2, EmberPlateau, site.CenterZ + GateBehind};
    std::vector<Cell> frame;
    for (int up = 0; up < GateHigh; ++up)
        for (int across = 0; across < GateWide; ++across)
            if (up == 0 || up == GateHigh - 1 || across == 0 || across == GateWide - 1)
                frame.push_back(corner.Offset(across, up, 0));
    const auto lay = [&](const Cell& c) {
        site.Grid.SetQuiet(c, rng.Chance(CryingShare) ? Block::CryingObsidian : Block::Obsidian);
        gate.push_back(c);
    };

    std::vector<char> missing(frame.size());
    const int broken = rng.Range(2, 5);
    for (int i = 0; i < broken; ++i)
    {
        const int gone = rng.Range(0, static_cast<int>(frame.size()));
        // The lower corners stay. A draw that hits one, or a gap made before, isn't repeated, so
        // between none and four blocks are missing.
        if (gone == 0 || gone == GateWide - 1 || missing[gone])
            continue;
        missing[gone] = true;
        // Some of what broke off lies beside it.
        if (gate.size() < 2 && rng.Chance(0.5f))
            lay(corner.Offset(gate.empty() ? -1 : GateWide, 0, 0));
    }
    const size_t fallen = gate.size();
    for (size_t i = 0; i < frame.size(); ++i)
        if (!missing[i])
            lay(frame[i]);
    // At least one standing block must be crying obsidian; fallen ones don't count. With at most 4
    // of 14 cells missing, there are standing blocks to choose from.
    if (std::none_of(gate.begin() + fallen, gate.end(), [&](const Cell& c) { return site.Grid.Get(c) == Block::CryingObsidian; }))
        site.Grid.SetQuiet(gate[fallen + rng.Range(0, static_cast<int>(gate.size() - fallen))], Block::CryingObsidian);
}

void EmberBoarSpots(EmberSite& site)
{
    const StageSpec& s = site.Spec;
    SimRandom rng = site.Stream(EmberBoarStream);
    std::vector<Cell>& spots = site.World.AnimalSpots;
    Near placed(s.SizeX, s.SizeZ, EmberBucket);
    const auto wanted = [&] { return static_cast<int>(spots.size()) < s.Animals; };
    const auto tryBoarSpot = [&](int x, int z) {
        if (x < 2 || z < 2 || x >= s.SizeX - 2 || z >= s.SizeZ - 2 || !site.Home[site.Column(x, z)] ||
            site.SquaredFromCenter(x, z) <= 63)
            return;
        const Cell at{x, site.HeightAt(x, z), z};
        const Block floor = site.Grid.Get(x, at.Y - 1, z);
        // Spots lie at least 5 cells apart. Looking 4 cells around is enough, as a spot 5 away
        // along one axis already has a squared distance of 25.
        const auto tooNear = [&](const Cell& c) { return (c.X - x) * (c.X - x) + (c.Z - z) * (c.Z - z) < 25; };
        if ((floor != Block::Grass && floor != Block::Stone) || !site.Grid.CanStand(at, 2) || placed.Any(x, z, 4, tooNear))
            return;
        spots.push_back(at);
        placed.Add(at);
    };
    for (int tries = std::max(1, s.Animals) * 60; tries > 0 && wanted(); --tries)
    {
        const int x = rng.Range(2, s.SizeX - 2);
        const int z = rng.Range(2, s.SizeZ - 2);
        tryBoarSpot(x, z);
    }
    // Random tries come first for an even spread. This sweep then fills up what is still wanted,
    // in map order, as far as valid spots exist.
    for (int z = 0; z < s.SizeZ; ++z)
        for (int x = 0; x < s.SizeX && wanted(); ++x)
            tryBoarSpot(x, z);
}

void EmberFortresses(EmberSite& site)
{
    // While the rooms are dug, sea and shore look like something that no room may touch.
    constexpr int Layers = 10;
    VoxelGrid& grid = site.Grid;
    std::vector<Cell> sea;
    std::vector<std::pair<Cell, Block>> shore;
    for (int y = 0; y < std::min(Layers, grid.SizeY()); ++y)
        for (int z = 0; z < grid.SizeZ(); ++z)
            for (int x = 0; x < grid.SizeX(); ++x)
            {
                const Cell c{x, y, z};
                const Block b = grid.Get(c);
                if (b == Block::LavaSea)
                    sea.push_back(c);
                else if (b != Block::Air && b != Block::Bedrock &&
                         AnyNeighbour(grid, c, [](Block n) { return n == Block::LavaSea; }))
                    shore.push_back({c, b});
            }
    // The swap waits until the whole scan is done: shore is recognised by LavaSea beside it, which
    // an earlier swap would have hidden.
    for (const Cell& c : sea)
        grid.SetQuiet(c, Block::Chest);
    for (const auto& [c, block] : shore)
        grid.SetQuiet(c, Block::Chest);

    AirPieces air;
    PlaceDungeons(site, air);

    // Writes the recorded blocks back without looking at what is there now, so whatever was put
    // into these cells in between is lost.
    for (const Cell& c : sea)
        grid.SetQuiet(c, Block::LavaSea);
    for (const auto& [c, block] : shore)
        grid.SetQuiet(c, block);
}

}
