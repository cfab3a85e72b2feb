/*
 * Keeps two stacks of steps for each user and carries undo and redo out as ordinary edits through
 * PlotState::Apply. Record files an edit that was already applied. Undo and Redo both go through
 * Move, which turns the newest step into an edit by Inverse or Repeat and hands the step to the
 * other stack. Stamps show whether a block is still as the step left it, and Renew corrects them
 * in the stacks of all users.
 */
#include "games/creative/logic/PlotHistory.h"

namespace Zuvo::Games::Creative::Logic
{

namespace
{

bool IsFree(const PlotBlock& block, const PlotState& state)
{
    return !state.Find(block.Id) && state.At(block.X, block.Y, block.Z) == 0;
}

int StampAfter(const PlotOp& op, const PlotState& state)
{
    // StampOf gives −1 for a removed block, but in a step −1 means nobody touched it before, so a
    // removal is noted as 0.
    return op.Op == PlotOpKind::Remove ? 0 : state.StampOf(op.Block.Id);
}

}

void PlotHistory::Push(Steps& steps, Step step)
{
    steps.push_back(std::move(step));
    if (steps.size() > Depth)
        steps.pop_front();
}

void PlotHistory::Record(const std::string& userId, const PlotOp& done, const PlotBlock& before, const PlotState& state)
{
    Stacks& stacks = _users[userId];
    const int stamp = StampAfter(done, state);
    const auto [known, isNew] = _stamps.try_emplace(done.Block.Id, -1);
    // The exchange puts the block's last known stamp into From and stores the new one in the same
    // go.
    Push(stacks.Undo, {done, before, std::exchange(known->second, stamp), stamp});
    stacks.Redo.clear();
}

std::optional<PlotOp> PlotHistory::Inverse(const Step& step, const std::string& userId, const PlotState& state)
{
    const int id = step.Done.Block.Id;
    // A removed block has no stamp to compare, so its id and its cell must both be free.
    if (step.Done.Op == PlotOpKind::Remove)
        return IsFree(step.Before, state) ? std::optional(PlotOp::Place(step.Before, userId)) : std::nullopt;
    if (state.StampOf(id) != step.To)
        return std::nullopt;
    return step.Done.Op == PlotOpKind::Rotate ? PlotOp::Rotate(id, step.Before.Rot, userId) : PlotOp::Remove(id, userId);
}

std::optional<PlotOp> PlotHistory::Repeat(const Step& step, const std::string& userId, const PlotState& state)
{
    const PlotBlock& block = step.Done.Block;
    if (step.Done.Op == PlotOpKind::Place)
        return IsFree(block, state) ? std::optional(PlotOp::Place(block, userId)) : std::nullopt;
    if (state.StampOf(block.Id) != step.From)
        return std::nullopt;
    return step.Done.Op == PlotOpKind::Rotate ? PlotOp::Rotate(block.Id, block.Rot, userId) : PlotOp::Remove(block.Id, userId);
}

PlotHistory::Outcome PlotHistory::Move(Steps& from, Steps& to, Way way, const std::string& userId, PlotState& state, const MayEdit& mayEdit)
{
    if (from.empty())
        return {Nothing, {}};
    Step step = std::move(from.back());
    from.pop_back();
    std::optional<PlotOp> op = way(step, userId, state);
    if (!op)
        return {Changed, {}};

    const PlotBlock* const before = state.Find(op->Block.Id);
    // Copied before Apply, which may change or erase the block behind the pointer.
    const PlotBlock was = before ? *before : PlotBlock();
    const std::string_view result = state.Apply(*op, mayEdit);
    if (result != OpResults::Ok)
    {
        // They may be allowed to edit again. Anything else would bar the way to all steps before it.
        if (result == OpResults::NotAllowed)
            from.push_back(std::move(step));
        return {result, {}};
    }
    if (way == &Repeat)
        step.Before = was;
    const int stamp = StampAfter(*op, state);
    // An undo brings the block back to its state before the step, so From gets the new stamp; a
    // redo renews To.
    int& old = way == &Inverse ? step.From : step.To;
    Renew(op->Block.Id, std::exchange(old, stamp), stamp);
    Push(to, std::move(step));
    return {result, std::move(op)};
}

void PlotHistory::Renew(int id, int old, int stamp)
{
    _stamps[id] = stamp;
    // Placed with stamp 5 and rotated with 6, a block gets 7 when the rotation is undone. The
    // placement still waits for 5, so its To becomes 7 and it can be undone too. 0 and −1 belong
    // to no single state and are not replaced.
    if (old <= 0 || stamp == 0)
        return;
    for (auto& [user, stacks] : _users)
        for (Steps* steps : {&stacks.Undo, &stacks.Redo})
            for (Step& step : *steps)
                if (step.Done.Block.Id == id)
                    for (int* its : {&step.From, &step.To})
                        *its = *its == old ? stamp : *its;
}

PlotHistory::Outcome PlotHistory::Undo(const std::string& userId, PlotState& state, const MayEdit& mayEdit)
{
    Stacks& stacks = _users[userId];
    return Move(stacks.Undo, stacks.Redo, &Inverse, userId, state, mayEdit);
}

PlotHistory::Outcome PlotHistory::Redo(const std::string& userId, PlotState& state, const MayEdit& mayEdit)
{
    Stacks& stacks = _users[userId];
    return Move(stacks.Redo, stacks.Undo, &Repeat, userId, state, mayEdit);
}

}
