#pragma once

#include <functional>
#include <map>
#include <span>
#include <unordered_map>
#include <vector>

#include "games/creative/logic/PlotOp.h"

namespace Zuvo::Games::Creative::Logic
{

/// Whether a user may change the plot.
using MayEdit = std::function<bool(const std::string& userId)>;
inline bool EverybodyMay(const std::string&) { return true; }

/// The blocks of a plot, and the one place that decides whether an edit is possible.
class PlotState
{
public:
    /// Blocks that can't stand, or would stand where another does, are left out. The limits don't count here: a plot that has too
    /// much keeps it.
    static PlotState Load(std::span<const PlotBlock> blocks);

    int Count() const { return static_cast<int>(_byId.size()); }
    /// By their ids.
    std::vector<PlotBlock> Blocks() const;
    const PlotBlock* Find(int id) const;
    /// The id of the block in a cell, or 0.
    int At(int x, int y, int z) const;
    int CountOf(std::string_view kind) const;

    /// Changes with each edit of the block, so that somebody who remembers it can tell; −1 when there is no such block.
    int StampOf(int id) const;

    /// One of OpResults. What is refused changes nothing.
    std::string_view Apply(const PlotOp& op, const MayEdit& mayEdit);

private:
    struct Standing
    {
        PlotBlock Block;
        int Stamp;
    };

    std::string_view Place(const PlotBlock& block);
    void Put(const PlotBlock& block);
    /// Why it could never stand anywhere, whatever else does; or Ok.
    static std::string_view Check(const PlotBlock& block);

    std::map<int, Standing> _byId;
    std::unordered_map<int, int> _byCell;    ///< Ids.
    int _stampCounter = 0;
};

}
