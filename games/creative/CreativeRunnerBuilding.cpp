/*
 * Decides what becomes of a builder's request and spreads the result. Place, Change and Step first
 * pass Gate; then _state, the server's authoritative plot, accepts or refuses the operation. Only
 * what it accepted goes into the history and on to Publish, which updates the replicated Blocks
 * and, on a plot, queues the operation for saving. The state must therefore change before Publish
 * runs, since Replicate reads the new block from it.
 */
#include <algorithm>
#include <unordered_map>

#include "engine/world/World.h"
#include "games/creative/CreativeAgent.h"
#include "games/creative/CreativeRunner.h"
#include "games/creative/PlotSpace.h"
#include "games/creative/logic/PlotRules.h"

// What the server makes of the builders' requests.
namespace Zuvo::Games::Creative
{

using namespace Logic;

namespace
{

Int3 CellOf(const PlotBlock& block)
{
    return {block.X, block.Y, block.Z};
}

}

bool CreativeRunner::MayEdit(const std::string& userId) const
{
    // In a challenge everybody in the roster may build, but only while the round allows it; on a
    // plot it is the owner and the editors, at any time.
    if (_round)
        return _round->CanBuild() && _builders.Find(userId);
    return OwnerId->View() == userId || _editorSet.contains(userId);
}

Logic::MayEdit CreativeRunner::Editing() const
{
    // The state and the history get the rule as a function, so that they can ask about a user id
    // without knowing the session. It captures this and must not outlive the runner.
    return [this](const std::string& userId) { return MayEdit(userId); };
}

std::optional<BuildResult> CreativeRunner::Gate(CreativeAgent& agent) const
{
    if (Mode == CreativeMode::Loading)
        return BuildResult::Loading;
    if (_round && !_round->CanBuild())
        return BuildResult::NotNow;
    if (!MayEdit(agent.UserId()))
        return BuildResult::NotAllowed;
    // The rate limit comes last, so requests refused for any other reason take nothing from the
    // builder's allowance.
    return agent.Requests.Take(Clock::Real()) ? std::nullopt : std::optional(BuildResult::TooFast);
}

bool CreativeRunner::SomeoneIn(const Int3& cell)
{
    // Looks at all agents, the asking one included, so nobody can wall in themselves or others.
    return std::ranges::any_of(CreativeAgent::All(), [&](const CreativeAgent* agent) { return PlotSpace::Touches(agent->Owner().Position(), cell); });
}

int CreativeRunner::NewId()
{
    int id = 0;
    // Draws again while the id is taken: if 57 already stands, the next draw decides. Blocks are
    // found by id alone, so two must never share one.
    do
        id = _ids.Range(1, PlotRules::MaxId);
    while (_state.Find(id));
    return id;
}

// Requests

void CreativeRunner::ServerPlace(CreativeAgent& agent, const Int3& cell, int kind, int rot)
{
    agent.ServerResult(Place(agent, cell, kind, rot));
}

void CreativeRunner::ServerRemove(CreativeAgent& agent, int blockId)
{
    agent.ServerResult(Change(agent, PlotOp::Remove(blockId, agent.UserId())));
}

void CreativeRunner::ServerRotate(CreativeAgent& agent, int blockId, int rot)
{
    agent.ServerResult(Change(agent, PlotOp::Rotate(blockId, rot, agent.UserId())));
}

void CreativeRunner::ServerUndo(CreativeAgent& agent)
{
    agent.ServerResult(Step(agent, &PlotHistory::Undo));
}

void CreativeRunner::ServerRedo(CreativeAgent& agent)
{
    agent.ServerResult(Step(agent, &PlotHistory::Redo));
}

BuildResult CreativeRunner::Place(CreativeAgent& agent, const Int3& cell, int kind, int rot)
{
    if (const auto refusal = Gate(agent))
        return *refusal;
    const std::string_view name = PlotRules::KindAt(kind);
    // An empty name means that the client sent a kind index that doesn't exist.
    if (name.empty())
        return BuildResult::BadRequest;
    if (!PlotSpace::InReach(agent.Owner().Position(), cell))
        return BuildResult::TooFar;
    if (SomeoneIn(cell))
        return BuildResult::PlayerThere;
    // The empty last argument is the block before the edit: nothing stood there.
    return Apply(agent, PlotOp::Place({NewId(), cell.x, cell.y, cell.z, std::string(name), rot}, agent.UserId()), {});
}

BuildResult CreativeRunner::Change(CreativeAgent& agent, const PlotOp& op)
{
    if (const auto refusal = Gate(agent))
        return *refusal;
    const PlotBlock* const block = _state.Find(op.Block.Id);
    if (!block)
        return BuildResult::NotFound;
    if (!PlotSpace::InReach(agent.Owner().Position(), CellOf(*block)))
        return BuildResult::TooFar;
    // The block is copied because the pointer leads into _state, which Apply is about to change,
    // while the history needs it as it was.
    return Apply(agent, op, PlotBlock(*block));
}

BuildResult CreativeRunner::Apply(CreativeAgent& agent, PlotOp op, const PlotBlock& before)
{
    const std::string_view result = _state.Apply(op, Editing());
    // A refusal ends here, with nothing recorded, counted or published.
    if (result != OpResults::Ok)
        return BuildResults::From(result);
    _history.Record(agent.UserId(), op, before, _state);
    if (op.Op == PlotOpKind::Place)
        agent.Placed = ++TallyOf(agent.UserId()).Placed;
    Publish(std::move(op));
    return BuildResult::Ok;
}

BuildResult CreativeRunner::Step(CreativeAgent& agent, decltype(&PlotHistory::Undo) way)
{
    if (const auto refusal = Gate(agent))
        return *refusal;
    // One body serves both directions, as way is either Undo or Redo. Done holds the operation
    // that was really carried out, and without one there is nothing to publish.
    PlotHistory::Outcome outcome = (_history.*way)(agent.UserId(), _state, Editing());
    if (outcome.Done)
        Publish(std::move(*outcome.Done));
    return BuildResults::From(outcome.Result);
}

// Everybody sees it

void CreativeRunner::Publish(PlotOp op)
{
    // Has to run before the move below empties op.
    Replicate(op);
    if (!_sync)
        return;
    op.At = Clock::Real();
    _sync->Add(std::move(op));
    // Only Saved turns into Unsaved; a save under way or one that failed keeps its own state.
    if (Save == SaveState::Saved)
        Save = SaveState::Unsaved;
}

void CreativeRunner::Replicate(const PlotOp& op)
{
    // Null after a removal, which is why only the branches for placing and rotating read it.
    const PlotBlock* const block = _state.Find(op.Block.Id);
    const int index = static_cast<int>(std::ranges::find(Blocks, op.Block.Id, &BlockNet::Id) - Blocks.begin());
    if (op.Op == PlotOpKind::Place)
        Blocks.Add(BlockNet::From(*block));
    else if (index == Blocks.Count())
        return;
    else if (op.Op == PlotOpKind::Remove)
        Blocks.RemoveAt(index);
    else
        Blocks.Set(index, BlockNet::From(*block));
}

// Brings Blocks in line with the state by touching only what differs. With 1 and 2 in the state
// and 2 and 3 in the list, 3 is removed, 2 is set again and 1 is added.
void CreativeRunner::ReplicateAll()
{
    std::map<int, BlockNet> missing;
    for (const PlotBlock& block : _state.Blocks())
        missing.emplace(block.Id, BlockNet::From(block));
    // Goes backwards so that RemoveAt doesn't disturb the indices still to be visited.
    for (int i = Blocks.Count() - 1; i >= 0; --i)
    {
        const auto found = missing.find(Blocks[i].Id);
        if (found == missing.end())
        {
            Blocks.RemoveAt(i);
            continue;
        }
        Blocks.Set(i, found->second);
        // What is erased here counts as present; a second entry with the same id would then be
        // removed, and the rest is added below.
        missing.erase(found);
    }
    for (const auto& [id, block] : missing)
        Blocks.Add(block);
    _worldDirty = true;
}

}
