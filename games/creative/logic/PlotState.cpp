/*
 * Holds the blocks twice, by id and by cell, and both maps must always change together. Load fills
 * them from stored blocks, Apply is the way for edits, and both add blocks through Put. Each
 * placement and rotation takes the next number of one counter as the block's stamp, which
 * PlotHistory uses to notice changes.
 */
#include "games/creative/logic/PlotState.h"

#include <algorithm>

#include "games/creative/logic/PlotRules.h"

namespace Zuvo::Games::Creative::Logic
{

namespace
{

bool IsRotation(int rot)
{
    return rot >= 0 && rot <= 3;
}

}

PlotState PlotState::Load(std::span<const PlotBlock> blocks)
{
    PlotState state;
    // Order matters here: of two blocks with the same id or cell the first stays.
    for (const PlotBlock& block : blocks)
        if (block.Id > 0 && Check(block) == OpResults::Ok && !state.Find(block.Id) && state.At(block.X, block.Y, block.Z) == 0)
            state.Put(block);
    return state;
}

std::vector<PlotBlock> PlotState::Blocks() const
{
    std::vector<PlotBlock> blocks;
    blocks.reserve(_byId.size());
    for (const auto& [id, standing] : _byId)
        blocks.push_back(standing.Block);
    return blocks;
}

const PlotBlock* PlotState::Find(int id) const
{
    // The pointer leads into the map, so it shows later rotations and ends with the block's
    // removal.
    const auto found = _byId.find(id);
    return found == _byId.end() ? nullptr : &found->second.Block;
}

int PlotState::At(int x, int y, int z) const
{
    // Without this, cells outside would share numbers with others: (35, 0, 0) and (0, 0, 1) both
    // give 35.
    if (!PlotRules::InBounds(x, y, z))
        return 0;
    const auto found = _byCell.find(PlotRules::Cell(x, y, z));
    return found == _byCell.end() ? 0 : found->second;
}

int PlotState::CountOf(std::string_view kind) const
{
    return static_cast<int>(std::ranges::count_if(_byId, [kind](const auto& entry) { return entry.second.Block.Kind == kind; }));
}

int PlotState::StampOf(int id) const
{
    const auto found = _byId.find(id);
    return found == _byId.end() ? -1 : found->second.Stamp;
}

std::string_view PlotState::Apply(const PlotOp& op, const MayEdit& mayEdit)
{
    if (op.Block.Id <= 0 || op.By.empty())
        return OpResults::BadOp;
    // Before anything about the block: users who have no say here learn nothing else.
    if (!mayEdit || !mayEdit(op.By))
        return OpResults::NotAllowed;

    const auto found = _byId.find(op.Block.Id);
    switch (op.Op)
    {
    case PlotOpKind::Place: return Place(op.Block);
    case PlotOpKind::Remove:
        if (found == _byId.end())
            return OpResults::NotFound;
        // The cell goes first, because its coordinates are read from the block that the next line
        // destroys.
        _byCell.erase(PlotRules::Cell(found->second.Block.X, found->second.Block.Y, found->second.Block.Z));
        _byId.erase(found);
        return OpResults::Ok;
    case PlotOpKind::Rotate:
        if (!IsRotation(op.Block.Rot))
            return OpResults::BadRotation;
        if (found == _byId.end())
            return OpResults::NotFound;
        found->second.Block.Rot = op.Block.Rot;
        // Even a rotation to the same value gets a new stamp. The counter goes up before use, so
        // no block ever has stamp 0.
        found->second.Stamp = ++_stampCounter;
        return OpResults::Ok;
    }
    return OpResults::BadOp;
}

std::string_view PlotState::Check(const PlotBlock& block)
{
    if (PlotRules::KindIndex(block.Kind) < 0)
        return OpResults::UnknownKind;
    if (!IsRotation(block.Rot))
        return OpResults::BadRotation;
    if (!PlotRules::InBounds(block.X, block.Y, block.Z))
        return OpResults::OutOfBounds;
    return PlotRules::InSpawn(block.X, block.Z) ? OpResults::Spawn : OpResults::Ok;
}

std::string_view PlotState::Place(const PlotBlock& block)
{
    // Check needs nothing but the block itself; the tests after it depend on what stands. The
    // first that fails gives the answer.
    if (const std::string_view fault = Check(block); fault != OpResults::Ok)
        return fault;
    if (Find(block.Id))
        return OpResults::DuplicateId;
    if (At(block.X, block.Y, block.Z) != 0)
        return OpResults::Occupied;
    if (Count() >= PlotRules::MaxBlocks)
        return OpResults::Limit;
    // Counted without the new block: with 15 lanterns the 16th still goes in, the next is refused.
    if (CountOf(block.Kind) >= PlotRules::MostOf(block.Kind))
        return OpResults::KindLimit;
    Put(block);
    return OpResults::Ok;
}

void PlotState::Put(const PlotBlock& block)
{
    // Id and cell must be free, as both callers make sure. Reusing an id would leave its old cell
    // marked as taken.
    _byId[block.Id] = {block, ++_stampCounter};
    _byCell[PlotRules::Cell(block.X, block.Y, block.Z)] = block.Id;
}

}
