#include <algorithm>

#include "engine/world/World.h"
#include "games/creative/logic/PlotRules.h"
#include "games/creative/session/CreativeAgent.h"
#include "games/creative/session/CreativeRunner.h"
#include "games/creative/session/PlotSpace.h"
#include "games/creative/session/server/CreativeRoom.h"

// What becomes of the builders' requests.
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

bool CreativeRoom::MayEdit(const std::string& userId) const
{
    if (_round)
        return _round->CanBuild() && _builders.Find(userId);
    return Runner.OwnerId->View() == userId || _editorSet.contains(userId);
}

Logic::MayEdit CreativeRoom::Editing() const
{
    return [this](const std::string& userId) { return MayEdit(userId); };
}

std::optional<BuildResult> CreativeRoom::Gate(CreativeAgent& agent) const
{
    if (Runner.Mode == CreativeMode::Loading)
        return BuildResult::Loading;
    if (_round && !_round->CanBuild())
        return BuildResult::NotNow;
    if (!MayEdit(agent.UserId()))
        return BuildResult::NotAllowed;
    return agent.Requests.Take(Clock::Real()) ? std::nullopt : std::optional(BuildResult::TooFast);
}

bool CreativeRoom::SomeoneIn(const Int3& cell)
{
    return std::ranges::any_of(CreativeAgent::All(), [&](const CreativeAgent* agent) { return PlotSpace::Touches(agent->Owner().Position(), cell); });
}

int CreativeRoom::NewId()
{
    int id = 0;
    do
        id = _ids.Range(1, PlotRules::MaxId);
    while (_state.Find(id));
    return id;
}

// Requests

BuildResult CreativeRoom::Place(CreativeAgent& agent, const Int3& cell, int kind, int rot)
{
    if (const auto refusal = Gate(agent))
        return *refusal;
    const std::string_view name = PlotRules::KindAt(kind);
    if (name.empty())
        return BuildResult::BadRequest;
    if (!PlotSpace::InReach(agent.Owner().Position(), cell))
        return BuildResult::TooFar;
    if (SomeoneIn(cell))
        return BuildResult::PlayerThere;
    return Apply(agent, PlotOp::Place({NewId(), cell.x, cell.y, cell.z, std::string(name), rot}, agent.UserId()), {});
}

BuildResult CreativeRoom::Remove(CreativeAgent& agent, int blockId)
{
    return Change(agent, PlotOp::Remove(blockId, agent.UserId()));
}

BuildResult CreativeRoom::Rotate(CreativeAgent& agent, int blockId, int rot)
{
    return Change(agent, PlotOp::Rotate(blockId, rot, agent.UserId()));
}

BuildResult CreativeRoom::Undo(CreativeAgent& agent)
{
    return Step(agent, &PlotHistory::Undo);
}

BuildResult CreativeRoom::Redo(CreativeAgent& agent)
{
    return Step(agent, &PlotHistory::Redo);
}

BuildResult CreativeRoom::Change(CreativeAgent& agent, const PlotOp& op)
{
    if (const auto refusal = Gate(agent))
        return *refusal;
    const PlotBlock* const block = _state.Find(op.Block.Id);
    if (!block)
        return BuildResult::NotFound;
    if (!PlotSpace::InReach(agent.Owner().Position(), CellOf(*block)))
        return BuildResult::TooFar;
    return Apply(agent, op, PlotBlock(*block));
}

BuildResult CreativeRoom::Apply(CreativeAgent& agent, PlotOp op, const PlotBlock& before)
{
    const std::string_view result = _state.Apply(op, Editing());
    if (result != OpResults::Ok)
        return BuildResults::From(result);
    _history.Record(agent.UserId(), op, before, _state);
    if (op.Op == PlotOpKind::Place)
        agent.Placed = ++TallyOf(agent.UserId()).Placed;
    Publish(std::move(op));
    return BuildResult::Ok;
}

BuildResult CreativeRoom::Step(CreativeAgent& agent, decltype(&PlotHistory::Undo) way)
{
    if (const auto refusal = Gate(agent))
        return *refusal;
    PlotHistory::Outcome outcome = (_history.*way)(agent.UserId(), _state, Editing());
    if (outcome.Done)
        Publish(std::move(*outcome.Done));
    return BuildResults::From(outcome.Result);
}

// Everybody sees it

void CreativeRoom::Publish(PlotOp op)
{
    Replicate(op);
    if (!_sync)
        return;
    op.At = Clock::Real();
    _sync->Add(std::move(op));
    if (Runner.Save == SaveState::Saved)
        Runner.Save = SaveState::Unsaved;
}

void CreativeRoom::Replicate(const PlotOp& op)
{
    const PlotBlock* const block = _state.Find(op.Block.Id);
    const int index = static_cast<int>(std::ranges::find(Runner.Blocks, op.Block.Id, &BlockNet::Id) - Runner.Blocks.begin());
    if (op.Op == PlotOpKind::Place)
        Runner.Blocks.Add(BlockNet::From(*block));
    else if (index == Runner.Blocks.Count())
        return;
    else if (op.Op == PlotOpKind::Remove)
        Runner.Blocks.RemoveAt(index);
    else
        Runner.Blocks.Set(index, BlockNet::From(*block));
}

void CreativeRoom::ReplicateAll()
{
    std::map<int, BlockNet> missing;
    for (const PlotBlock& block : _state.Blocks())
        missing.emplace(block.Id, BlockNet::From(block));
    for (int i = Runner.Blocks.Count() - 1; i >= 0; --i)
    {
        const auto found = missing.find(Runner.Blocks[i].Id);
        if (found == missing.end())
        {
            Runner.Blocks.RemoveAt(i);
            continue;
        }
        Runner.Blocks.Set(i, found->second);
        missing.erase(found);
    }
    for (const auto& [id, block] : missing)
        Runner.Blocks.Add(block);
}

}
