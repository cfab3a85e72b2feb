/*
 * Tests whether a room's floor connects on foot to open land and, where it doesn't, carves the
 * cheapest passage it can find. OpenWayOut drives the stages: Begin drops cached answers, WalksOut
 * floods outward from the room floor, and DigWayOut runs a cheapest-first search that mixes
 * walking with digging. Both searches ask IsGood whether a cell leads anywhere, and its verdicts
 * in _known hold only while the grid stays unchanged. A search digs only after reaching its goal,
 * so Begin must run again before the next walk.
 */
#include "games/gloamforge/logic/generation/DungeonWalks.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

constexpr int WayOutCave = 40;    ///< This many cells to walk on count as a way out, even under ground.
// In units of one step on foot: going one cell on through two cells of soil costs 4 + 4 + 1 = 9,
// through two of shell 17, so shorter detours on foot win.
constexpr int DigCost = 4, ShellCost = 8;
constexpr int WayOutBudget = 40000;
constexpr int MostDigs = 3;
constexpr int BeaconGap = 8;

}

// Records the boxes of the rooms as they stand now, walls included, so it must be built after the
// last room is dug.
DungeonWalks::DungeonWalks(Site& site, const AnimalColumns& animals)
    : _site(site), _grid(site.Grid), _animals(animals), _rooms(_grid.CellCount())
{
    for (const Dungeon& d : site.World.Dungeons)
        for (int y = d.Min.Y; y <= d.Max.Y; ++y)
            for (int z = d.Min.Z; z <= d.Max.Z; ++z)
                for (int x = d.Min.X; x <= d.Max.X; ++x)
                    _rooms.Add(_grid.Index(x, y, z));
}

bool DungeonWalks::OpenWayOut(Dungeon& dungeon)
{
    // A dig is planned on the grid as it was before, so the walk is tried again on the result. A
    // failed search ends the loop uncounted; a third dig ends it without another walk.
    int digs = 0;
    do
        Begin(dungeon);
    while (!WalksOut(dungeon) && DigWayOut(dungeon) && ++digs < MostDigs);
    return digs > 0;
}

void DungeonWalks::Begin(const Dungeon& dungeon)
{
    _known.Clear();
    // The room's own tunnel and passage must not count as outside, or 40 cells of passage would
    // pass for a way out by themselves.
    _own.Clear();
    for (const std::vector<Cell>* cells : {&dungeon.Tunnel, &dungeon.Passage})
        for (const Cell& c : *cells)
            _own.Set(_grid.Index(c), 0);
}

bool DungeonWalks::IsFloor(const Cell& c) const
{
    // Spawners and chests block the way like other solid blocks but are no ground to stand on, so
    // no route leads over them.
    const Block b = _grid.Get(c);
    return Blocks::IsSolid(b) && b != Block::Spawner && b != Block::Chest && b != Block::ChestEmpty;
}

bool DungeonWalks::IsStand(const Cell& c) const
{
    return _grid.In(c) && IsFloor(c.Offset(0, -1, 0)) && !_grid.IsSolid(c) && !_grid.IsSolid(c.Offset(0, 1, 0));
}

bool DungeonWalks::SeesSky(const Cell& c) const
{
    // Starts two up because IsStand has already found the cell and the one above it free.
    for (int y = c.Y + 2; y < _grid.SizeY(); ++y)
        if (_grid.IsSolid(c.X, y, c.Z))
            return false;
    return true;
}

bool DungeonWalks::IsOutside(const Cell& c) const
{
    // Another room's box is no way out, but its passage may be, as that is in neither set.
    return !_own.Has(_grid.Index(c)) && !_rooms.Has(_grid.Index(c));
}

// True only on meeting land already known to lead out, which settles the whole region. A new cell
// is marked Walking before it is queued, so it can't enter _region twice.
bool DungeonWalks::Join(const Cell& c)
{
    if (!_grid.In(c))
        return false;
    if (const int* known = _known.Find(_grid.Index(c)))
        return *known == Somewhere;
    if (!IsStand(c) || !IsOutside(c))
        return false;
    _known.Set(_grid.Index(c), Walking);
    _region.push_back(c);
    return false;
}

bool DungeonWalks::IsGood(const Cell& c)
{
    if (const int* known = _known.Find(_grid.Index(c)); known && *known != Walking)
        return *known == Somewhere;
    // The start goes in even if it can't be stood on or lies in a room, so that the last loop
    // records it as Nowhere.
    _region.assign(1, c);
    bool found = false;
    if (IsStand(c) && IsOutside(c))
    {
        _known.Set(_grid.Index(c), Walking);
        for (size_t next = 0; next < _region.size() && !found; ++next)
        {
            const Cell at = _region[next];
            found = static_cast<int>(_region.size()) >= WayOutCave || SeesSky(at);
            for (size_t side = 0; side < Sides.size() && !found; ++side)
            {
                const Cell to = at.Offset(Sides[side].X, 0, Sides[side].Z);
                found = Join(to) || (!_grid.IsSolid(at.Offset(0, 2, 0)) && Join(to.Offset(0, 1, 0))) ||
                        (!_grid.IsSolid(to.Offset(0, 1, 0)) && Join(to.Offset(0, -1, 0)));
            }
        }
    }
    // The whole region shares one verdict, so later calls on its cells are a lookup. This also
    // replaces each Walking mark before the call ends.
    for (const Cell& walked : _region)
        _known.Set(_grid.Index(walked), found ? Somewhere : Nowhere);
    return found;
}

template <typename Visit>
void DungeonWalks::Moves(const Cell& at, const Side& side, Visit&& visit) const
{
    const Cell to = at.Offset(side.X, 0, side.Z);
    if (IsStand(to))
        visit(to);
    if (!_grid.IsSolid(at.Offset(0, 2, 0)) && IsStand(to.Offset(0, 1, 0)))
        visit(to.Offset(0, 1, 0));
    if (_grid.IsSolid(to) || _grid.IsSolid(to.Offset(0, 1, 0)) || _grid.IsSolid(to.Offset(0, -1, 0)))
        return;
    Cell landing = to.Offset(0, -1, 0);
    // A drop may have any depth, so this move can be one-way, unlike the single steps in IsGood. Y
    // 1 is the lowest landing, and IsStand then rejects one without a floor.
    while (landing.Y > 1 && !_grid.IsSolid(landing.Offset(0, -1, 0)))
        --landing.Y;
    if (IsStand(landing))
        visit(landing);
}

template <typename Visit>
void DungeonWalks::RoomFloor(const Dungeon& dungeon, Visit&& visit) const
{
    for (int z = dungeon.Min.Z + 1; z < dungeon.Max.Z; ++z)
        for (int x = dungeon.Min.X + 1; x < dungeon.Max.X; ++x)
            if (const Cell c{x, dungeon.Min.Y + 1, z}; IsStand(c))
                visit(c);
}

bool DungeonWalks::WalksOut(const Dungeon& dungeon)
{
    _seen.Clear();
    _queue.clear();
    const auto visit = [this](const Cell& c) {
        if (_seen.Has(_grid.Index(c)))
            return;
        _seen.Set(_grid.Index(c), 0);
        _queue.push_back(c);
    };
    RoomFloor(dungeon, visit);
    for (size_t next = 0; next < _queue.size(); ++next)
    {
        // A copy, since visit appends to _queue and may move its storage.
        const Cell at = _queue[next];
        if (IsGood(at))
            return true;
        for (const Side& side : Sides)
            Moves(at, side, visit);
    }
    return false;
}

// Buckets hold steps by cost modulo Ring. A move costs at most 3 × 8 + 1 = 25, less than the 32
// buckets, so two costs never share one: from cost 30 a move of 9 goes into bucket 39 % 32 = 7.
bool DungeonWalks::DigWayOut(Dungeon& dungeon)
{
    constexpr std::array<int, 3> Nothing{-1, -1, -1};
    _best.Clear();
    _steps.clear();
    // A search that returned early leaves steps in its buckets, with indices that mean nothing
    // now.
    for (std::vector<int>& steps : _open)
        steps.clear();
    _pending = 0;
    RoomFloor(dungeon, [&](const Cell& c) { Reach(c, -1, 0, Nothing); });

    int looked = 0;
    for (int cost = 0; _pending > 0; ++cost)
    {
        std::vector<int>& steps = _open[cost % Ring];
        for (size_t next = 0; next < steps.size(); ++next)
        {
            const int i = steps[next];
            --_pending;
            // A cheaper step to this cell was found after this one was queued. It still counted as
            // pending, hence the decrement first.
            if (*_best.Find(_steps[i].At) != i)
                continue;
            const Cell at = _grid.CellAt(_steps[i].At);
            if (IsGood(at))
            {
                std::vector<int> chain;
                for (int step = i; step >= 0; step = _steps[step].From)
                    chain.push_back(step);
                // The chain was gathered from the goal back, so taking from its end digs from the
                // room outward. Steps can share a cell; the check for solid lists it only once in
                // Passage.
                for (; !chain.empty(); chain.pop_back())
                    for (int cell : _steps[chain.back()].Dig)
                        if (cell >= 0 && _grid.IsSolid(_grid.CellAt(cell)))
                        {
                            dungeon.Passage.push_back(_grid.CellAt(cell));
                            _grid.SetQuiet(dungeon.Passage.back(), Block::Air);
                        }
                return true;
            }
            if (++looked > WayOutBudget)
                return false;
            for (const Side& side : Sides)
            {
                Moves(at, side, [&](const Cell& to) { Reach(to, i, cost + 1, Nothing); });
                DigMoves(dungeon, i, at, side);
            }
        }
        steps.clear();
    }
    return false;
}

void DungeonWalks::DigMoves(const Dungeon& dungeon, int from, const Cell& at, const Side& side)
{
    // From a cell at Y 10, level digs 10 and 11 in the next column; up digs 11 and 12 there and 12
    // overhead; down digs 9, 10 and 11.
    const Cell to = at.Offset(side.X, 0, side.Z);
    const auto up = [](const Cell& c, int cells) { return c.Offset(0, cells, 0); };
    if (IsFloor(up(to, -1)))
        DigMove(dungeon, from, to, {to, up(to, 1)});
    if (at.Y + 1 < _grid.SizeY() && IsFloor(to))
        DigMove(dungeon, from, up(to, 1), {up(at, 2), up(to, 1), up(to, 2)});
    if (at.Y > 1 && IsFloor(up(to, -2)))
        DigMove(dungeon, from, up(to, -1), {up(to, 1), to, up(to, -1)});
}

void DungeonWalks::DigMove(const Dungeon& dungeon, int from, const Cell& to, std::initializer_list<Cell> cells)
{
    std::array<int, 3> dig{-1, -1, -1};
    int cost = 0, i = 0;
    for (const Cell& c : cells)
    {
        if (_grid.IsSolid(c))
        {
            const int here = Diggable(dungeon, c);
            // One cell that must stay rules out the whole move.
            if (here == 0)
                return;
            cost += here;
            dig[i] = _grid.Index(c);
        }
        ++i;
    }
    // With nothing solid in the way this is a plain step, which Moves has already offered.
    if (cost > 0)
        Reach(to, from, _steps[from].Cost + cost + 1, dig);
}

void DungeonWalks::Reach(const Cell& to, int from, int cost, const std::array<int, 3>& dig)
{
    const int cell = _grid.Index(to);
    if (const int* known = _best.Find(cell); known && _steps[*known].Cost <= cost)
        return;
    _best.Set(cell, static_cast<int>(_steps.size()));
    _open[cost % Ring].push_back(static_cast<int>(_steps.size()));
    _steps.push_back({cell, from, cost, dig});
    ++_pending;
}

int DungeonWalks::Diggable(const Dungeon& dungeon, const Cell& c) const
{
    const Block b = _grid.Get(c);
    if (dungeon.Contains(c))
    {
        // The room's floor and its four corner columns stay; only cobbled walls and ceiling may be
        // broken.
        const bool corner = (c.X == dungeon.Min.X || c.X == dungeon.Max.X) && (c.Z == dungeon.Min.Z || c.Z == dungeon.Max.Z);
        const bool wall = b == Block::Cobblestone || b == Block::MossyCobblestone;
        return c.Y == dungeon.Min.Y || corner || !wall ? 0 : ShellCost;
    }
    const float dx = static_cast<float>(c.X) + 0.5f - static_cast<float>(_site.CenterX);
    const float dz = static_cast<float>(c.Z) + 0.5f - static_cast<float>(_site.CenterZ);
    const bool inside =
        c.X > 1 && c.Z > 1 && c.X < _grid.SizeX() - 2 && c.Z < _grid.SizeZ() - 2 && c.Y > 0 && c.Y < _grid.SizeY() - 1;
    // The room in hand was dealt with above, so _rooms stands for the other rooms here. The last
    // test keeps the ground under a trunk.
    if (!inside || (!IsSoil(b) && b != Block::CoalOre) || _rooms.Has(_grid.Index(c)) ||
        dx * dx + dz * dz < static_cast<float>(BeaconGap * BeaconGap) || _animals.Holds(c) ||
        _grid.Get(c.Offset(0, 1, 0)) == Block::Log)
        return 0;
    return DigCost;
}

}
