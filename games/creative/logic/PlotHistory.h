#pragma once

#include <deque>
#include <optional>

#include "games/creative/logic/PlotState.h"

namespace Zuvo::Games::Creative::Logic
{

/// Undo and redo, for each user their own edits alone. Several people build at once: a step whose block somebody has touched since is
/// refused and forgotten, so that nobody's undo takes back what others did.
class PlotHistory
{
public:
    static constexpr size_t Depth = 30;    ///< Steps each way; the oldest goes first.

    // Results besides those of OpResults
    static constexpr std::string_view Nothing = "nothing";
    static constexpr std::string_view Changed = "changed";

    /// What came of it, and the edit it took, already applied to the plot.
    struct Outcome
    {
        std::string_view Result;
        std::optional<PlotOp> Done;
    };

    /// After an edit went well. `before` is the block as it was until then; empty for a placement.
    void Record(const std::string& userId, const PlotOp& done, const PlotBlock& before, const PlotState& state);
    Outcome Undo(const std::string& userId, PlotState& state, const MayEdit& mayEdit);
    Outcome Redo(const std::string& userId, PlotState& state, const MayEdit& mayEdit);

    void Forget(const std::string& userId) { _users.erase(userId); }
    void Clear()
    {
        _users.clear();
        _stamps.clear();
    }

private:
    struct Step
    {
        PlotOp Done;         ///< The edit as it was first made.
        PlotBlock Before;
        int From = -1, To = 0;    ///< The block's stamps before and after; 0 without the block, −1 when nobody touched it before.
    };
    using Steps = std::deque<Step>;
    struct Stacks
    {
        Steps Undo, Redo;    ///< Newest last.
    };

    static void Push(Steps& steps, Step step);
    /// The edit that takes the step back, or makes it again; none when somebody else has changed what it needs.
    static std::optional<PlotOp> Inverse(const Step& step, const std::string& userId, const PlotState& state);
    static std::optional<PlotOp> Repeat(const Step& step, const std::string& userId, const PlotState& state);
    using Way = decltype(&Inverse);
    Outcome Move(Steps& from, Steps& to, Way way, const std::string& userId, PlotState& state, const MayEdit& mayEdit);

    /// A block that is again as it was has a new stamp all the same: steps that wait for the old one get it.
    void Renew(int id, int old, int stamp);

    std::map<std::string, Stacks> _users;
    std::map<int, int> _stamps;    ///< The last of each block that was touched.
};

}
