#pragma once

#include <memory>

#include "games/gloamforge/bot/BotMoment.h"
#include "games/gloamforge/bot/island/BlockIndex.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// What the bot knows by heart of its island: where ores, trees, stations, chests and dangers are.
class BotIndex
{
public:
    explicit BotIndex(BotMind& bot) : _bot(bot) {}

    /// Reads a slice of the island. False until all of it is read.
    bool IndexReady(VoxelGrid& world, const StageSpec& spec);

    // Kinds of its blocks; −1 for what this island doesn't have
    int Crystal = -1, Coal = -1, Log = -1, Iron = -1, Table = -1, Furnace = -1, Chest = -1, Ear = -1, Icicle = -1, Burning = -1;
    int Cage = -1;     ///< Keeps those that were broken.
    int Bloom = -1;    ///< Leaves with fruit, on the far isles.
    int Heart = -1;    ///< On every island but the far isles.

    const BlockIndex* All() const { return _index.get(); }
    bool HasLava() const { return Count(Burning) > 0; }
    int Count(int kind) const { return _index ? _index->Count(kind) : 0; }
    BlockIndex::Walk Near(int kind, const Vec3& from, float max) const { return _index->Near(kind, from.x, from.z, max); }

private:
    void AddKinds(bool farIsles);
    void OnCellChanged(const Cell& c, Block before, Block after);

    BotMind& _bot;
    std::unique_ptr<BlockIndex> _index;
    const VoxelGrid* _indexed = nullptr;
    Subscription _onChanged;
};

}
