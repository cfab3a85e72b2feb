#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "games/gloamforge/logic/world/VoxelGrid.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// One move of a path: the cells to break first, in order, and the cell to stand in next.
struct PathStep
{
    Cell To;
    std::vector<Cell> Break;
    bool Raises = false;    ///< Straight up, on a block that one puts under oneself.
};

/// Ways over the cells where a body can stand: level, one up, some down, through blocks for those who dig, and straight up for those who
/// build.
namespace VoxelPath
{

// What moves cost. A level step is the unit of everything that callers add.
inline constexpr float WalkCost = 0.25f;
inline constexpr float HopCost = 0.45f;     ///< more for a step up
inline constexpr float DropCost = 0.15f;    ///< more for each cell of a drop, and for each broken block

/// What the bots' route planner sets.
inline constexpr int BotRouteNodes = 12000;
inline constexpr float BotRouteWeight = 2.0f;

/// The callbacks must not search themselves.
struct Options
{
    std::function<bool(const Cell&)> Avoid;      ///< Cells that no path enters.
    std::function<float(Block)> DigSeconds;      ///< To break a block, negative for never. Without it nothing is broken.
    std::function<bool(const Cell&)> Keep;       ///< Cells that must not be broken.
    int MaxNodes = 2500;                         ///< How many cells may be looked at before giving up.
    float Near = 0.0f;                           ///< Arriving this close on the ground, one level off at most, is enough.
    int MaxDrop = 3;
    int BodyHeight = 2;
    float HeuristicWeight = 1.0f;                  ///< Above 1 finds sooner, but not always the shortest way.
    std::function<float(const Cell&)> DigScale;    ///< Factor on the seconds of one cell.
    std::function<float(const Cell&)> StepCost;    ///< Added for entering a cell, unless one raises oneself into it.
    // For those who dig and build
    float RaiseSeconds = 0.0f;                   ///< To put a block under oneself; 0 for never.
    int Blocks = 0;                              ///< As many as one has for that ...
    std::function<bool(Block)> Yields;           ///< ... and one more for each of these that is broken on the way.
};

/// The steps after the start, none for one who has arrived; no value when there is no way.
std::optional<std::vector<PathStep>> Find(const VoxelGrid& grid, const Cell& start, const Cell& goal, const Options& options);

/// The same into steps that their owner keeps, for whoever searches often. False, and no steps, when there is no way.
bool Find(const VoxelGrid& grid, const Cell& start, const Cell& goal, const Options& options, std::vector<PathStep>& steps);

/// Leads as near as it gets when the goal can't be reached. `whole` says whether it was.
std::optional<std::vector<PathStep>> FindOrNearest(const VoxelGrid& grid, const Cell& start, const Cell& goal,
                                                   const Options& options, bool& whole);

/// A search that is spread over frames, for whoever must never keep one waiting.
class Search
{
public:
    Search();
    ~Search();

    /// Grid and options must last as long as the search does. The grid may change meanwhile.
    void Begin(const VoxelGrid& grid, const Cell& start, const Cell& goal, const Options& options);
    /// Looks at `cells` more cells. True when the search is over.
    bool Continue(int cells);
    /// Once it is over: the way, or the one that gets nearest. `whole` says whether it reaches the goal.
    std::optional<std::vector<PathStep>> Way(bool orNearest, bool& whole) const;

    class State;

private:
    const std::unique_ptr<State> _state;
};

}

}
