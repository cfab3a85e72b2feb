/*
 * Finds a way over the grid with a best-first search on the cost so far plus an estimate of the
 * rest. `Begin` puts the start into the heap; `Continue` takes out the most promising node, closes
 * its cell and tries the moves from there, which all end in `Reach`, where a cheaper way into a
 * cell becomes a new node. `Way` follows the parents back from the goal or from the nearest cell.
 * `Find` and `FindOrNearest` do this in one go, while `Search` lets its caller spread it out.
 */
#include "games/gloamforge/logic/world/VoxelPath.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <limits>

#include "games/gloamforge/logic/world/CellMap.h"

namespace Zuvo::Games::Gloamforge::Logic::VoxelPath
{

namespace
{

constexpr std::array<int, 4> Dx{1, -1, 0, 0}, Dz{0, 0, 1, -1};

// One way into a cell rather than the cell itself: there may be several, and `_best` names the
// cheapest. Nodes aren't removed before the next `Begin`, so `Parent` stays a valid index.
struct Node
{
    int Parent;
    float Cost;
    Cell At;
    int FirstBreak, Breaks;    ///< among the search's broken cells
    int Blocks;                ///< left to build with
    bool Closed = false;
};

/// The nearest node first. Of equal ones the order follows from the pushes alone, the same with every library.
class MinHeap
{
public:
    void Clear() { _items.clear(); }
    bool IsEmpty() const { return _items.empty(); }

    void Push(int node, float priority)
    {
        size_t i = _items.size();
        _items.push_back({node, priority});
        while (i > 0 && _items[(i - 1) / 2].Priority > priority)
        {
            std::swap(_items[i], _items[(i - 1) / 2]);
            i = (i - 1) / 2;
        }
    }

    int Pop()
    {
        const int node = _items.front().Node;
        _items.front() = _items.back();
        _items.pop_back();
        for (size_t i = 0;;)
        {
            size_t least = i;
            for (size_t child : {2 * i + 1, 2 * i + 2})
                if (child < _items.size() && _items[child].Priority < _items[least].Priority)
                    least = child;
            if (least == i)
                return node;
            std::swap(_items[i], _items[least]);
            i = least;
        }
    }

private:
    struct Item
    {
        int Node;
        float Priority;
    };
    std::vector<Item> _items;
};

// Each cell of distance, up and down included, counts as a level step: 3 across and 1 up give 4 ×
// 0.25 = 1.0, before the caller's weight.
float Heuristic(const Cell& a, const Cell& b)
{
    return WalkCost * static_cast<float>(std::abs(a.X - b.X) + std::abs(a.Y - b.Y) + std::abs(a.Z - b.Z));
}

/// Nobody gets there but by a block under their feet.
bool IsAbove(const Cell& to, const Cell& from)
{
    return to.X == from.X && to.Z == from.Z;
}

int64_t SquaredOnGround(const Cell& a, const Cell& b)
{
    const int64_t x = int64_t(a.X) - b.X, z = int64_t(a.Z) - b.Z;
    return x * x + z * z;
}

bool Arrived(const Cell& at, const Cell& goal, float near)
{
    if (at == goal)
        return true;
    if (near <= 0.0f || std::abs(at.Y - goal.Y) > 1)
        return false;
    // With `near` 1.5 the limit is 2.25: one cell off on both axes (2) is close enough, two along
    // one axis (4) are not.
    return static_cast<float>(SquaredOnGround(at, goal)) <= near * near;
}

}

/// Kept from one search to the next for its memory alone.
class Search::State
{
public:
    void Begin(const VoxelGrid& grid, const Cell& start, const Cell& goal, const Options& options);
    /// True when it is over.
    bool Continue(int cells);
    bool Way(bool orNearest, bool& whole, std::vector<PathStep>& steps) const;

private:
    void Moves(int from, int nx, int nz);
    void DigMoves(int from, int nx, int nz);
    void Raise(int from);
    int BlocksWith(int from, int firstBreak) const;
    void Reach(int from, const Cell& to, float cost, int firstBreak);
    /// Notes the solid ones of these cells to be broken and what that costs. Without value when one must stay.
    std::optional<float> Dig(std::initializer_list<Cell> head, const Cell& first, int count, int step);
    void Build(int last, std::vector<PathStep>& steps) const;

    const VoxelGrid* _grid = nullptr;
    const Options* _options = nullptr;
    Cell _goal;
    int _height = 2;
    std::vector<Node> _nodes;
    std::vector<Cell> _breaks;
    CellMap _best;    ///< the cheapest node of each cell
    MinHeap _open;
    int _looked = 0;
    int _arrived = -1;    ///< the node at the goal
    int _nearest = 0;
    int64_t _nearestDistance = 0;
};

void Search::State::Begin(const VoxelGrid& grid, const Cell& start, const Cell& goal, const Options& options)
{
    _grid = &grid;
    _options = &options;
    _goal = goal;
    _height = std::max(1, options.BodyHeight);
    _looked = _nearest = 0;
    _arrived = -1;
    _nearestDistance = SquaredOnGround(start, goal);
    _nodes.clear();
    _breaks.clear();
    _best.Clear();
    _open.Clear();
    // Without a start node the heap stays empty: `Continue` is over at once and `Way` has nothing
    // to give.
    if (!grid.In(start))
        return;
    _nodes.push_back({-1, 0.0f, start, 0, 0, options.Blocks});
    _best.Set(grid.Index(start), 0);
    _open.Push(0, Heuristic(start, goal) * options.HeuristicWeight);
}

bool Search::State::Continue(int cells)
{
    while (!_open.IsEmpty() && cells-- > 0)
    {
        const int i = _open.Pop();
        const Cell at = _nodes[i].At;
        // A cell that was reached twice is in the heap twice. The cheaper entry normally comes out
        // first and closes the cell's best node; the other is dropped here.
        Node& best = _nodes[*_best.Find(_grid->Index(at))];
        if (best.Closed)
            continue;
        best.Closed = true;
        if (Arrived(at, _goal, _options->Near))
        {
            _arrived = i;
            return true;
        }
        const int64_t distance = SquaredOnGround(at, _goal);
        if (distance < _nearestDistance || (distance == _nearestDistance && _nodes[i].Cost < _nodes[_nearest].Cost))
        {
            _nearest = i;
            _nearestDistance = distance;
        }
        if (++_looked > _options->MaxNodes)
            return true;
        for (size_t side = 0; side < Dx.size(); ++side)
        {
            const int nx = at.X + Dx[side], nz = at.Z + Dz[side];
            if (_grid->In(nx, 0, nz))
                Moves(i, nx, nz);
        }
        if (_options->RaiseSeconds > 0.0f)
            Raise(i);
    }
    return _open.IsEmpty();
}

bool Search::State::Way(bool orNearest, bool& whole, std::vector<PathStep>& steps) const
{
    whole = _arrived >= 0;
    steps.clear();
    // Node 0 is the start, so nothing got nearer than that. If the start itself counts as arrived,
    // `_arrived` is 0 and the way is whole but has no steps.
    if (!whole && (!orNearest || _nearest == 0))
        return false;
    Build(whole ? _arrived : _nearest, steps);
    return true;
}

void Search::State::Moves(int from, int nx, int nz)
{
    // A copy, since `Reach` appends to `_nodes` and may move them.
    const Cell at = _nodes[from].At;
    const int none = static_cast<int>(_breaks.size());
    if (_grid->CanStand(nx, at.Y, nz, _height))
        Reach(from, {nx, at.Y, nz}, WalkCost, none);
    // The jump needs room over one's own head: with feet at 10 and a body of two cells, cell 12
    // must be free.
    if (at.Y + 1 < _grid->SizeY() && _grid->CanStand(nx, at.Y + 1, nz, _height) && !_grid->IsSolid(at.X, at.Y + _height, at.Z))
        Reach(from, {nx, at.Y + 1, nz}, WalkCost + HopCost, none);

    bool free = true;
    for (int up = 0; up < _height && free; ++up)
        free = !_grid->IsSolid(nx, at.Y + up, nz);
    // The first place to stand ends the fall; solid ground or `MaxDrop` ends it without one. A
    // drop of 3 costs 0.25 + 3 × 0.15 = 0.70.
    for (int down = 1; free && down <= _options->MaxDrop && !_grid->IsSolid(nx, at.Y - down, nz); ++down)
        if (_grid->CanStand(nx, at.Y - down, nz, _height))
        {
            Reach(from, {nx, at.Y - down, nz}, WalkCost + DropCost * static_cast<float>(down), none);
            break;
        }
    if (_options->DigSeconds)
        DigMoves(from, nx, nz);
}

void Search::State::DigMoves(int from, int nx, int nz)
{
    const Cell at = _nodes[from].At;
    // `Dig` appends what it would break, and `Reach` keeps that slice or cuts it off. A dig that
    // fails or finds nothing solid is undone here; moves without breaking are left to `Moves`.
    const auto dig = [&](std::initializer_list<Cell> head, const Cell& first, int count, int step, const Cell& to, float cost) {
        const int firstBreak = static_cast<int>(_breaks.size());
        const std::optional<float> seconds = Dig(head, first, count, step);
        if (seconds && static_cast<int>(_breaks.size()) > firstBreak)
            Reach(from, to, *seconds + cost, firstBreak);
        else
            _breaks.resize(firstBreak);
    };
    if (_grid->IsSolid(nx, at.Y - 1, nz))
        dig({}, {nx, at.Y, nz}, _height, 1, {nx, at.Y, nz}, WalkCost);
    // One up, onto the block at foot height: with feet at 10 and a body of two cells this clears
    // 12 overhead, then 11 and 12 ahead.
    if (at.Y + _height < _grid->SizeY() && _grid->IsSolid(nx, at.Y, nz))
        dig({{at.X, at.Y + _height, at.Z}}, {nx, at.Y + 1, nz}, _height, 1, {nx, at.Y + 1, nz}, WalkCost + HopCost);
    // One down, cleared from the top: with feet at 10 these are 11, 10 and 9, to stand on 8. The
    // new floor can't be layer 0.
    if (at.Y - 2 > 0 && _grid->IsSolid(nx, at.Y - 2, nz))
        dig({}, {nx, at.Y + _height - 1, nz}, _height + 1, -1, {nx, at.Y - 1, nz}, WalkCost + DropCost);
}

/// A jump, and a block into the place where one stood.
void Search::State::Raise(int from)
{
    const Cell at = _nodes[from].At, head = at.Offset(0, _height, 0);
    const int firstBreak = static_cast<int>(_breaks.size());
    // Only the cell over the head is dug; with a count of 0, `at` goes unused. That cell may yield
    // the very block to build with, so it is counted before asking whether there is one.
    const std::optional<float> seconds = _grid->In(head) ? Dig({head}, at, 0, 0) : std::nullopt;
    if (seconds && BlocksWith(from, firstBreak) > 0)
        Reach(from, at.Offset(0, 1, 0), *seconds + _options->RaiseSeconds, firstBreak);
    else
        _breaks.resize(firstBreak);
}

/// What there is to build with after these breaks.
int Search::State::BlocksWith(int from, int firstBreak) const
{
    const auto yields = [this](const Cell& cell) { return _options->Yields(_grid->Get(cell)); };
    // Counts to the end of `_breaks`, so this move's cells must still be the last ones there.
    return _nodes[from].Blocks + (_options->Yields ? static_cast<int>(std::count_if(_breaks.begin() + firstBreak, _breaks.end(), yields)) : 0);
}

// Cells noted before a failure stay in `_breaks`, so the caller has to cut the list back. Two
// solid blocks of 0.5 seconds each come to 2 × (0.5 + 0.15) = 1.30.
std::optional<float> Search::State::Dig(std::initializer_list<Cell> head, const Cell& first, int count, int step)
{
    float total = 0.0f;
    const auto dig = [&](const Cell& c) {
        const Block b = _grid->Get(c);
        if (!Blocks::IsSolid(b))
            return true;
        if (_options->Keep && _options->Keep(c))
            return false;
        float seconds = _options->DigSeconds(b);
        if (seconds < 0.0f || !Blocks::IsBreakable(b))
            return false;
        if (_options->DigScale)
            seconds *= _options->DigScale(c);
        _breaks.push_back(c);
        total += seconds + DropCost;
        return true;
    };
    for (const Cell& c : head)
        if (!dig(c))
            return std::nullopt;
    for (int i = 0; i < count; ++i)
        if (!dig(first.Offset(0, step * i, 0)))
            return std::nullopt;
    return total;
}

// Expects the move's broken cells as the tail of `_breaks` from `firstBreak` on. A node is added
// only if the cell is allowed, not closed and not yet reached at the same cost or less; otherwise
// the tail is cut off, so that no cells without a node pile up.
void Search::State::Reach(int from, const Cell& to, float cost, int firstBreak)
{
    const int breaks = static_cast<int>(_breaks.size()) - firstBreak;
    const int index = _grid->Index(to);
    int* known = _best.Find(index);
    const bool open = !(_options->Avoid && _options->Avoid(to)) && !(known && _nodes[*known].Closed);
    float total = _nodes[from].Cost + cost;
    const bool raises = IsAbove(to, _nodes[from].At);
    if (open && !raises && _options->StepCost)
        total += _options->StepCost(to);
    if (!open || (known && _nodes[*known].Cost <= total))
    {
        _breaks.resize(firstBreak);
        return;
    }
    const int node = static_cast<int>(_nodes.size());
    // `raises` counts as 1, the block put under oneself: with 2 blocks and one more yielded
    // overhead, 2 are left.
    _nodes.push_back({from, total, to, firstBreak, breaks, BlocksWith(from, firstBreak) - raises});
    if (known)
        *known = node;
    else
        _best.Set(index, node);
    _open.Push(node, total + Heuristic(to, _goal) * _options->HeuristicWeight);
}

void Search::State::Build(int last, std::vector<PathStep>& steps) const
{
    // Stops at the start, whose parent is -1, so it gives no step of its own.
    for (int i = last; _nodes[i].Parent >= 0; i = _nodes[i].Parent)
    {
        const auto first = _breaks.begin() + _nodes[i].FirstBreak;
        steps.push_back({_nodes[i].At, {first, first + _nodes[i].Breaks}, IsAbove(_nodes[i].At, _nodes[_nodes[i].Parent].At)});
    }
    std::reverse(steps.begin(), steps.end());
}

Search::Search() : _state(std::make_unique<State>()) {}
// Defaulted here, where `State` is complete: the `unique_ptr` needs that to delete it.
Search::~Search() = default;

void Search::Begin(const VoxelGrid& grid, const Cell& start, const Cell& goal, const Options& options)
{
    _state->Begin(grid, start, goal, options);
}

bool Search::Continue(int cells)
{
    return _state->Continue(cells);
}

std::optional<std::vector<PathStep>> Search::Way(bool orNearest, bool& whole) const
{
    std::vector<PathStep> steps;
    return _state->Way(orNearest, whole, steps) ? std::optional(std::move(steps)) : std::nullopt;
}

namespace
{

/// At once.
bool Run(const VoxelGrid& grid, const Cell& start, const Cell& goal, const Options& options, bool orNearest, bool& whole,
         std::vector<PathStep>& steps)
{
    // One per thread, so its lists keep their memory between calls. A callback that called `Find`
    // on the same thread would restart this very search halfway.
    thread_local Search::State search;
    search.Begin(grid, start, goal, options);
    search.Continue(std::numeric_limits<int>::max());
    return search.Way(orNearest, whole, steps);
}

}

bool Find(const VoxelGrid& grid, const Cell& start, const Cell& goal, const Options& options, std::vector<PathStep>& steps)
{
    bool whole = false;
    return Run(grid, start, goal, options, false, whole, steps);
}

std::optional<std::vector<PathStep>> Find(const VoxelGrid& grid, const Cell& start, const Cell& goal, const Options& options)
{
    std::vector<PathStep> steps;
    return Find(grid, start, goal, options, steps) ? std::optional(std::move(steps)) : std::nullopt;
}

std::optional<std::vector<PathStep>> FindOrNearest(const VoxelGrid& grid, const Cell& start, const Cell& goal,
                                                   const Options& options, bool& whole)
{
    std::vector<PathStep> steps;
    return Run(grid, start, goal, options, true, whole, steps) ? std::optional(std::move(steps)) : std::nullopt;
}

}
