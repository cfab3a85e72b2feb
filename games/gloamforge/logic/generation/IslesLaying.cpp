/*
 * Builds the stage's blocks from an IslesPlan. BuildIsles drives one Laying through its steps: the
 * land first, since it settles Ground and _under, which later steps read; then gates, pillars and
 * towers; then ores, crystals, plants and, in the finale, chests. Scattered things are placed by
 * drawing a spot, testing it and trying again up to a limit, so a crowded isle may get fewer.
 * Ground is the first cell above a column's land. The list of crystals belongs to the world, so
 * those on pillars and in towers count towards the stage's number.
 */
#include "games/gloamforge/logic/generation/IslesPlan.h"
#include "games/gloamforge/logic/generation/Near.h"
#include "games/gloamforge/logic/generation/Noise.h"
#include "games/gloamforge/logic/generation/Plateau.h"
#include "games/gloamforge/logic/generation/Realms.h"
#include "games/gloamforge/logic/rules/CraftScale.h"
#include "games/gloamforge/logic/world/IslesMap.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

// Each kind of find draws from a stream of its own, so an extra draw for ores does not shift the
// draws for plants.
constexpr uint64_t IslesOreStream = 0xC6E00BF33DA88FC2, IslesCrystalStream = 0xD5A79147930AA725,
                   IslesPlantStream = 0x06CA6351E003826F, IslesChestStream = 0xA831C66D2DB43210;
constexpr int IslesIronLeast = 14;    ///< blocks: armour and a pickaxe for everybody
constexpr int EchoStalkLeast = 3, EchoStalkMost = 7, EchoBranchesMost = 3;

/// Turns a plan into blocks.
class Laying
{
public:
    // Keeps references to the plan, the site and the world's crystals, so all of them must outlive
    // it.
    Laying(IslesPlan& plan, Site& site)
        : _p(plan), _site(site), _grid(site.Grid), _crystals(site.World.Crystals), _near(plan.Sx, plan.Sz, 8)
    {
    }

    void LayLand();
    void LayFarGate(const FarGate& gate);
    void LayPillar(const PillarSite& site);
    void LayTower(const TowerSite& site);
    void IslesOres();
    void IslesCrystals();
    void IslesPlants();
    void IslesChests();

private:
    void FinishGround();
    void Undersides(uint64_t wide, uint64_t fine);
    // Counts the cells of land in a column. It means something only on an isle and after
    // Undersides, as void columns keep 0 in _under.
    int Thickness(int x, int z) const { return _p.GroundAt(x, z) - _under[_p.Column(x, z)]; }
    /// Whether ore can hide in a column of the main isle.
    bool OreColumn(int x, int z, int thick) const
    {
        return _p.IsleAt(x, z) == 0 && _p.Held[_p.Column(x, z)] == 0 && Thickness(x, z) >= thick;
    }
    /// A free meadow's cell at its surface.
    bool IsMeadow(int x, int z) const
    {
        const int ground = _p.GroundAt(x, z);
        return _grid.Get(x, ground - 1, z) == Block::Grass && _grid.Get(x, ground, z) == Block::Air;
    }
    Side DrawOn(const FarIsle& isle, SimRandom& rng) const;

    int IslesVein(SimRandom& rng, Block ore, int cells, int least, int most);
    void PlaceSurfaceOre(SimRandom& rng, Block ore);
    bool TryCrystal(const Cell& at, Block inside);
    bool EchoPlant(SimRandom& rng, Near& stalks, int isle, int reach);
    void GrowEcho(SimRandom& rng, int x, int h, int z, int reach);

    IslesPlan& _p;
    Site& _site;
    VoxelGrid& _grid;
    std::vector<Cell>& _crystals;
    Near _near;                 ///< of the crystals
    std::vector<int> _under;    ///< per column: its lowest land
};

/// Slopes of one a column lead to whatever needs a ground of its own.
void Laying::FinishGround()
{
    // Each fixed column bounds the ground around it by its distance in steps: fixed at 30, a
    // column 3 steps away must lie within 27 to 33. The reach has to cover the greatest height
    // difference, or a step higher than one is left where the window ends.
    const int reach = _p.FixedReach();
    std::vector<int> low(_p.Isle.size(), 0), high(_p.Isle.size(), _grid.SizeY());
    for (const Side& fixed : _p.FixedColumns)
    {
        const int ground = _p.Fixed[_p.Column(fixed.X, fixed.Z)];
        for (int z = std::max(0, fixed.Z - reach); z <= std::min(_p.Sz - 1, fixed.Z + reach); ++z)
            for (int x = std::max(0, fixed.X - reach); x <= std::min(_p.Sx - 1, fixed.X + reach); ++x)
            {
                const int away = std::abs(x - fixed.X) + std::abs(z - fixed.Z), column = _p.Column(x, z);
                low[column] = std::max(low[column], ground - away);
                high[column] = std::min(high[column], ground + away);
            }
    }
    // A 0 in Fixed means the column is free. Where two fixed columns ask for bounds that
    // contradict each other, the upper one wins. Outer isles keep their flat tops.
    for (size_t column = 0; column < _p.Isle.size(); ++column)
        if (_p.Isle[column] == 0)
            _p.Ground[column] = _p.Fixed[column] != 0 ? _p.Fixed[column]
                                                      : std::min(high[column], std::max(low[column], _p.Ground[column]));
}

void Laying::Undersides(uint64_t wide, uint64_t fine)
{
    _under.resize(_p.Isle.size());
    for (int z = 0; z < _p.Sz; ++z)
        for (int x = 0; x < _p.Sx; ++x)
        {
            const int column = _p.Column(x, z), isle = _p.Isle[column];
            if (isle < 0)
                continue;
            int depth;
            if (isle == 0)
            {
                // 1 at the beacon and 0 at the rim. The root lets the underside drop quickly
                // behind the rim: with rough at 0.5, the depth is 3 at the rim, 7 at in = 0.25 and
                // 11 in the middle.
                const float in = Clamp01(1.0f - _p.FromBeacon(x, z) / _p.Rim[column]);
                const float rough = Noise(x, z, 6.0f, wide) * 0.7f + Noise(x, z, 2.5f, fine) * 0.3f;
                depth = std::max(3, RoundToInt(std::sqrt(in) * (rough * 6.0f + 8.0f - 3.0f) + 3.0f));
            }
            else
            {
                const FarIsle& o = _p.Outer[isle - 1];
                const float dx = static_cast<float>(x - o.X), dz = static_cast<float>(z - o.Z);
                // Without the root an outer isle tapers evenly: a Depth of 8 gives 8 in the
                // middle, 5 halfway and 2 at the rim.
                const float in = Clamp01(1.0f - std::sqrt(dx * dx + dz * dz) / o.RimToward(x - o.X, z - o.Z));
                depth = std::max(2, RoundToInt(in * (o.Depth - 2.0f) + 2.0f));
            }
            _under[column] = _p.Ground[column] - depth;
        }
}

void Laying::LayLand()
{
    // Undersides measures its depth down from Ground, so the slopes have to be final before it
    // runs.
    FinishGround();
    SimRandom rng = _site.Stream(IslesGroundStream);
    const uint64_t wide = rng.NextULong(), fine = rng.NextULong(), soil = rng.NextULong();
    Undersides(wide, fine);
    for (int z = 0; z < _p.Sz; ++z)
        for (int x = 0; x < _p.Sx; ++x)
        {
            if (_p.IsleAt(x, z) < 0)
                continue;
            // With ground at 30, grass lies at 29 and dirt at 28, or at 27 and 28 where the noise
            // is 0.5 or more; stone fills the rest. A column only 2 deep has no stone at all.
            const int ground = _p.GroundAt(x, z), dirt = ground - 3 + (Noise(x, z, 4.0f, soil) < 0.5f ? 1 : 0);
            for (int y = _under[_p.Column(x, z)]; y < ground; ++y)
                _grid.SetQuiet(x, y, z, y == ground - 1 ? Block::Grass : y < dirt ? Block::Stone : Block::Dirt);
        }
}

void Laying::LayFarGate(const FarGate& gate)
{
    const auto put = [&](int along, int across, int up, Block b) {
        const Side c = gate.At(along, across);
        _grid.SetQuiet(c.X, gate.Y + up, c.Z, b);
    };
    // Bedrock closes both flanks and the back at along = -1, so the gateway can be entered only
    // from along = 1.
    for (int up = 0; up < 2; ++up)
    {
        put(0, 0, up, Block::Gateway);
        put(0, 1, up, Block::Bedrock);
        put(0, -1, up, Block::Bedrock);
        put(-1, 0, up, Block::Bedrock);
    }
    for (int across = -1; across <= 1; ++across)
        put(0, across, 2, Block::Bedrock);
}

void Laying::LayPillar(const PillarSite& site)
{
    const int top = site.Ground + site.Height;
    for (int dz = -1; dz <= 1; ++dz)
        for (int dx = -1; dx <= 1; ++dx)
        {
            for (int y = site.Ground; y < top; ++y)
                _grid.SetQuiet(site.X + dx, y, site.Z + dz, Block::Obsidian);
            if (!site.Caged)
                continue;
            _grid.SetQuiet(site.X + dx, top, site.Z + dz, Block::IronBars);
            _grid.SetQuiet(site.X + dx, top + 1, site.Z + dz, Block::IronBars);
        }
    // The cage fills the middle column as well, so what stands on the pillar must be set after it.
    // The bar at top + 1 remains as a lid.
    const Cell on{site.X, top, site.Z};
    if (site.Heart)
        _grid.SetQuiet(on, Block::Heart);
    if (site.Crystal)
    {
        _grid.SetQuiet(on, Block::CrystalOre);
        _crystals.push_back(on);
    }
}

/// Drawn with the door in the wall lz = 0 and turned to its facing. Three storeys of four cells, stairs along the walls.
void Laying::LayTower(const TowerSite& site)
{
    constexpr std::array<Side, 8> Stairs{{{4, 1}, {5, 1}, {5, 2}, {5, 3}, {5, 4}, {5, 5}, {4, 5}, {3, 5}}};
    constexpr int Storey = 4, Storeys = 3, Roof = Storey * Storeys - 1;
    // Turns about the middle: (3, 3) lands on site.X, site.Z. With Fx = 1 and Fz = 0, the door at
    // (3, 0) lands at site.X + 3.
    const auto at = [&](int lx, int up, int lz) {
        return Cell{site.X - site.Fz * (lx - 3) - site.Fx * (lz - 3), site.Ground + up,
                    site.Z + site.Fx * (lx - 3) - site.Fz * (lz - 3)};
    };
    const auto put = [&](int lx, int up, int lz, Block b) { _grid.SetQuiet(at(lx, up, lz), b); };

    for (int lz = 0; lz < 7; ++lz)
        for (int lx = 0; lx < 7; ++lx)
        {
            // Ceilings lie at 3, 7 and 11. The floor needs its own test, since -1 % 4 is -1 in C++
            // and not 3. Cells inside the rooms are not written.
            const bool wall = lx == 0 || lz == 0 || lx == 6 || lz == 6;
            for (int up = -1; up <= Roof; ++up)
                if (wall || up % Storey == Storey - 1 || up == -1)
                    put(lx, up, lz, Block::PurpleBrick);
            // Every other cell of the wall rises one higher, corners included, as their sums 0, 6
            // and 12 are even.
            if (wall && (lx + lz) % 2 == 0)
                put(lx, Roof + 1, lz, Block::PurpleBrick);
        }
    put(3, 0, 0, Block::Air);
    put(3, 1, 0, Block::Air);
    for (int step = 0; step < static_cast<int>(Stairs.size()); ++step)
    {
        // Two flights of four steps. Step 5 has floor 4 and rise 1: brick at 4 and 5, and the
        // ceiling at 7 opened for headroom. The last step of a flight reaches the ceiling itself
        // and becomes part of the next floor, so nothing is opened there.
        const int floor = step / Storey * Storey, rise = step % Storey;
        for (int up = 0; up <= rise; ++up)
            put(Stairs[step].X, floor + up, Stairs[step].Z, Block::PurpleBrick);
        if (rise < Storey - 1)
            put(Stairs[step].X, floor + Storey - 1, Stairs[step].Z, Block::Air);
    }

    Tower tower;
    for (int floor = 0; floor < Storey * Storeys; floor += Storey)
    {
        for (const Side& window : {Side{1, 0}, Side{6, 4}, Side{5, 6}, Side{0, 2}})
            put(window.X, floor + 1, window.Z, Block::Air);
        put(4, floor, 4, Block::LightRod);
        put(2, floor, 2, Block::Chest);
        tower.Floors.push_back(site.Ground + floor);
        _site.World.ShellSpots.push_back(at(3, floor, 3));
    }
    // Sits in the wall opposite the door, on the top storey, and replaces a brick laid above.
    _crystals.push_back(at(3, 9, 6));
    _grid.SetQuiet(_crystals.back(), Block::CrystalOre);

    // The footprint is a square around the middle, so the box is the same for each facing. It
    // takes in the floor below and the battlements.
    tower.Min = {site.X - 3, site.Ground - 1, site.Z - 3};
    tower.Max = {site.X + 3, site.Ground + Roof + 1, site.Z + 3};
    tower.Door = at(3, 0, 0);
    _site.World.Towers.push_back(tower);
}

/// How many cells of ore came out.
int Laying::IslesVein(SimRandom& rng, Block ore, int cells, int least, int most)
{
    std::optional<Cell> at;
    for (int tries = 0; tries < 40 && !at; ++tries)
    {
        const int x = rng.Range(2, _p.Sx - 2);
        const int z = rng.Range(2, _p.Sz - 2);
        if (!OreColumn(x, z, least + 3))
            continue;
        // Leaves least to most cells above the ore and two cells of land under it. With ground at
        // 30 and 3 to 6 cells of cover, y lies within 23 to 26 if the land is deep enough.
        const int ground = _p.GroundAt(x, z), low = std::max(ground - most - 1, _under[_p.Column(x, z)] + 2);
        if (low <= ground - least - 1)
            at = Cell{x, rng.Range(low, ground - least), z};
    }
    int placed = 0;
    // Cells counts steps, not blocks: a step that strays out of the depth range, into a held
    // column or onto anything but stone is used up without ore. Asking for stone also keeps a cell
    // from being counted twice.
    for (int i = 0; i < cells && at; ++i)
    {
        if (OreColumn(at->X, at->Z, 3))
        {
            const int below = _p.GroundAt(at->X, at->Z) - 1 - at->Y;
            if (at->Y >= _under[_p.Column(at->X, at->Z)] + 2 && below >= least && below <= most && _grid.Get(*at) == Block::Stone)
            {
                _grid.SetQuiet(*at, ore);
                ++placed;
            }
        }
        at = Stray(*at, _p.Spec, 0, 0, rng);
    }
    return placed;
}

void Laying::PlaceSurfaceOre(SimRandom& rng, Block ore)
{
    for (int tries = 0; tries < 60; ++tries)
    {
        const int x = rng.Range(2, _p.Sx - 2);
        const int z = rng.Range(2, _p.Sz - 2);
        if (!OreColumn(x, z, 5) || _p.FromBeacon(x, z) < 8.0f || !_p.IsleAround(x, z, 2, 0) || !IsMeadow(x, z))
            continue;
        // The ore takes the place of the grass, so the column is no longer a meadow and cannot be
        // chosen again by a later call or by a plant.
        _grid.SetQuiet(x, _p.GroundAt(x, z) - 1, z, ore);
        _grid.SetQuiet(x, _p.GroundAt(x, z) - 2, z, Block::Stone);
        return;
    }
}

void Laying::IslesOres()
{
    const StageSpec& s = _p.Spec;
    SimRandom rng = _site.Stream(IslesOreStream);
    for (int i = 0; i < std::max(10, s.CoalVeins / 2); ++i)
        IslesVein(rng, Block::CoalOre, rng.Range(3, 8), 3, 6);
    // Goes on past the planned veins while fewer than IslesIronLeast blocks came out, but stops at
    // three times their number. With 4 planned and 11 blocks found, up to 8 more veins follow.
    for (int i = 0, iron = 0; i < s.IronVeins || (iron < IslesIronLeast && i < 3 * s.IronVeins); ++i)
        iron += IslesVein(rng, Block::IronOre, rng.Range(2, 6), 2, 6);
    for (int i = 0; i < s.DiamondVeins; ++i)
        IslesVein(rng, Block::DiamondOre, rng.Range(1, 3), 4, 8);
    for (int i = 0; i < CraftScale::ByArea(s.Stage, 7); ++i)
        PlaceSurfaceOre(rng, i < CraftScale::ByArea(s.Stage, 4) ? Block::IronOre : Block::CoalOre);
}

bool Laying::TryCrystal(const Cell& at, Block inside)
{
    // The cell must still hold the expected block, so ore and buildings are not overwritten. Two
    // crystals may lie 2 apart in a straight line (4), but not touch, even across a corner (3).
    if (_grid.Get(at) != inside || _near.Any(at.X, at.Z, 2, [&](const Cell& c) { return SquaredDistance(c, at) < 4; }))
        return false;
    _grid.SetQuiet(at, Block::CrystalOre);
    _crystals.push_back(at);
    _near.Add(at);
    return true;
}

// Draws from the square around the isle, both ends included, so the spot may lie in the void;
// callers have to test it.
Side Laying::DrawOn(const FarIsle& isle, SimRandom& rng) const
{
    const int r = static_cast<int>(isle.R);
    const int x = isle.X + rng.Range(-r, r + 1);
    const int z = isle.Z + rng.Range(-r, r + 1);
    return {x, z};
}

void Laying::IslesCrystals()
{
    const StageSpec& s = _p.Spec;
    SimRandom rng = _site.Stream(IslesCrystalStream);
    // Pillars and towers add to the list but not to _near, so their crystals are entered here,
    // before the first distance test.
    for (const Cell& c : _crystals)
        _near.Add(c);
    const auto enough = [&] { return static_cast<int>(_crystals.size()) >= s.CrystalOres; };

    // Visible on the outer isles ...
    for (int id = 1; id <= static_cast<int>(_p.Outer.size()); ++id)
        for (int left = CraftScale::ByArea(s.Stage, _p.Finale ? 2 : 1); left > 0 && !enough(); --left)
            for (int tries = 0; tries < 80; ++tries)
            {
                // A crystal that finds no spot in 80 tries is left out here; the main isle makes
                // up for it while enough is false.
                const Side c = DrawOn(_p.Outer[id - 1], rng);
                if (_p.IsleAround(c.X, c.Z, 1, id) && _p.Held[_p.Column(c.X, c.Z)] == 0 && _p.Unheld(c.X, c.Z, 1, HeldTower) &&
                    Thickness(c.X, c.Z) > 2 && TryCrystal({c.X, _p.GroundAt(c.X, c.Z) - 1, c.Z}, Block::Grass))
                    break;
            }
    // ... and buried in the main one.
    for (int tries = CraftScale::ByArea(s.Stage, 6000); tries > 0 && !enough(); --tries)
    {
        const int x = rng.Range(2, _p.Sx - 2);
        const int z = rng.Range(2, _p.Sz - 2);
        if (!OreColumn(x, z, 5) || _p.FromBeacon(x, z) < 8.0f || !_p.IsleAround(x, z, 1, 0))
            continue;
        // Leaves 2 to 5 cells above the crystal. With 2 the cell can still be dirt, which
        // TryCrystal turns down, and the loop draws again.
        const int y = _p.GroundAt(x, z) - rng.Range(2, 6) - 1;
        if (y >= _under[_p.Column(x, z)] + 2)
            TryCrystal({x, y, z}, Block::Stone);
    }
}

void Laying::GrowEcho(SimRandom& rng, int x, int h, int z, int reach)
{
    struct Branch
    {
        int Top, Length, Up;
        Side Way;
    };
    int tall = rng.Range(EchoStalkLeast, EchoStalkMost + 1);
    std::vector<Branch> branches(rng.Range(1, EchoBranchesMost + 1));
    int way = rng.Range(0, 4);
    for (Branch& b : branches)
    {
        b.Top = h + rng.Range(2, tall);
        b.Length = std::min(reach, rng.Range(1, 3));
        b.Up = rng.Range(1, 3);
        // Consecutive ways from a random start, so with at most three branches no index of
        // EastFirst comes up twice.
        b.Way = EastFirst[way++ % 4];
        // High enough to walk under.
        for (int step = 1; step <= b.Length; ++step)
            b.Top = std::max(b.Top, _p.GroundAt(x + step * b.Way.X, z + step * b.Way.Z) + 3);
        // The stalk grows to carry the branch, but not beyond EchoStalkMost. Later branches draw
        // their height from the grown stalk.
        tall = std::min(EchoStalkMost, std::max(tall, b.Top - h + 1));
    }
    for (int i = 0; i < tall; ++i)
        _grid.SetQuiet(x, h + i, z, Block::Log);
    Leaf(_grid, x, h + tall, z);
    for (const Branch& b : branches)
    {
        // Steep ground can lift a branch above the capped stalk: from h = 30 the top log is at 36
        // at most, so a branch at 37 would hang free and is dropped.
        if (b.Top > h + tall - 1)
            continue;
        for (int step = 1; step <= b.Length; ++step)
            Wood(_grid, x + step * b.Way.X, b.Top, z + step * b.Way.Z);
        const int ex = x + b.Length * b.Way.X, ez = z + b.Length * b.Way.Z;
        for (int up = 1; up <= b.Up; ++up)
            Wood(_grid, ex, b.Top + up, ez);
        Leaf(_grid, ex, b.Top + b.Up + 1, ez);
    }
}

bool Laying::EchoPlant(SimRandom& rng, Near& stalks, int isle, int reach)
{
    for (int tries = 0; tries < 40; ++tries)
    {
        Side c;
        if (isle > 0)
            c = DrawOn(_p.Outer[isle - 1], rng);
        else
        {
            c.X = rng.Range(3, _p.Sx - 3);
            c.Z = rng.Range(3, _p.Sz - 3);
        }
        // Branches spread up to reach columns, so that whole square must be the same isle and
        // unheld; otherwise they would hang over the void or grow into a building.
        if (!_p.IsleAround(c.X, c.Z, reach, isle) || !_p.Unheld(c.X, c.Z, reach, HeldAny) || !_p.Unheld(c.X, c.Z, 3, HeldBuild) ||
            stalks.AnyBeside(c.X, c.Z, 2) || !IsMeadow(c.X, c.Z))
            continue;
        GrowEcho(rng, c.X, _p.GroundAt(c.X, c.Z), c.Z, reach);
        stalks.Add({c.X, 0, c.Z});
        return true;
    }
    return false;
}

void Laying::IslesPlants()
{
    const StageSpec& s = _p.Spec;
    SimRandom rng = _site.Stream(IslesPlantStream);
    Near stalks(_p.Sx, _p.Sz, 8);
    int left = RoundToInt(static_cast<float>(s.Trees) * Biomes::TreeScale(s.Biome));
    const int mainReach = s.Biome == Biome::Shards ? 1 : 2, isles = static_cast<int>(_p.Outer.size());
    for (int id = 1; id <= isles && left > 0; ++id)
    {
        if (_p.Outer[id - 1].Tower)
            continue;
        // Outside EchoGrove the chance turns into 0 or 1.
        const int many = s.Biome == Biome::EchoGrove ? 2 : rng.Chance(0.35f);
        // A failed plant does not lower left, so it is tried again on a later isle or in the loop
        // below.
        for (int i = CraftScale::ByArea(s.Stage, many); i > 0 && left > 0; --i)
            left -= EchoPlant(rng, stalks, id, 1);
    }
    // What finds no room on the main isle goes to the others in turn.
    int next = 0;
    for (; left > 0; --left)
    {
        if (EchoPlant(rng, stalks, 0, mainReach))
            continue;
        for (int i = 0; i < isles; ++i)
        {
            // Starts after the isle that took the last plant, so they spread evenly. Each round
            // uses up one plant even if no isle has room, so the loop ends. Without outer isles
            // the modulo is not reached.
            const int isle = (next + i) % isles;
            if (_p.Outer[isle].Tower || !EchoPlant(rng, stalks, isle + 1, 1))
                continue;
            next = isle + 1;
            break;
        }
    }
}

void Laying::IslesChests()
{
    SimRandom rng = _site.Stream(IslesChestStream);
    for (int id = 1; id <= static_cast<int>(_p.Outer.size()); ++id)
        for (int tries = 0; tries < 80; ++tries)
        {
            const Side c = DrawOn(_p.Outer[id - 1], rng);
            // The cell above the chest must be free too, as a branch may hang there. An isle
            // without a spot after 80 tries gets no chest.
            if (!_p.IsleAround(c.X, c.Z, 1, id) || !_p.Unheld(c.X, c.Z, 1, HeldAny) || !IsMeadow(c.X, c.Z) ||
                _grid.Get(c.X, _p.GroundAt(c.X, c.Z) + 1, c.Z) != Block::Air)
                continue;
            _grid.SetQuiet(c.X, _p.GroundAt(c.X, c.Z), c.Z, Block::Chest);
            break;
        }
}

}

StageWorld BuildIsles(const StageSpec& spec)
{
    IslesPlan plan = PlanFarIsles(spec);
    StageWorld world(VoxelGrid(spec.SizeX, spec.SizeY, spec.SizeZ));
    world.World.VoidBelow = true;
    world.Realm = Realm::FarIsles;
    Site site(spec, world);
    Laying laying(plan, site);
    // Has to be first: it fills _under, and land laid later would overwrite gates, pillars and
    // towers.
    laying.LayLand();
    for (const FarGate& gate : plan.Gates)
        laying.LayFarGate(gate);
    for (const PillarSite& pillar : plan.Pillars)
        laying.LayPillar(pillar);
    for (const TowerSite& tower : plan.Towers)
        laying.LayTower(tower);
    // Ores replace only land, and crystals follow them so that they can tell the stone that is
    // left. Plants come after both, since surface ore and crystals use up meadow.
    laying.IslesOres();
    laying.IslesCrystals();
    laying.IslesPlants();
    if (plan.Finale)
        laying.IslesChests();
    ClearPlateau(site, IslesPlateau);
    PlaceBeacon(site, IslesPlateau);
    IslesMap::Fill(world);
    return world;
}

}
