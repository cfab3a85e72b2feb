#pragma once

#include <vector>

#include "games/gloamforge/logic/world/VoxelGrid.h"

namespace Zuvo::Games::Gloamforge
{

/// Blocks that this device shows before the server has agreed: what its own player breaks and places. Several may wait for one cell,
/// as when a block is placed and broken again at once. The server's edits settle them in their order, its refusal takes one back, and
/// so does a silence that is too long for any network one can play over.
class EditGuesses
{
public:
    static constexpr float SilenceSeconds = 3.0f;

    /// Shows the block at once. False, and nothing changes, when it is there already.
    bool Guess(Logic::VoxelGrid& world, const Logic::Cell& cell, Logic::Block block, uint32_t request, float now);
    /// The server's word on a cell.
    void Apply(Logic::VoxelGrid& world, const Logic::Cell& cell, Logic::Block block);
    void Refused(Logic::VoxelGrid& world, uint32_t request);
    void Expire(Logic::VoxelGrid& world, float now);

    int Count() const { return static_cast<int>(_waiting.size()); }
    /// The old block is just coming back: nothing to make a sound of.
    bool IsRestoring() const { return _restoring; }

private:
    struct Waiting
    {
        Logic::Cell Cell;
        Logic::Block Block{};
        Logic::Block Before{};
        uint32_t Request = 0;
        float At = 0.0f;
    };
    using Place = std::vector<Waiting>::iterator;

    /// The first from there on that waits for the cell.
    Place Find(Place from, const Logic::Cell& cell);
    void TakeBack(Logic::VoxelGrid& world, Place guess);

    std::vector<Waiting> _waiting;    ///< Oldest first.
    bool _restoring = false;
};

}
