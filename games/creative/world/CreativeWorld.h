#pragma once

#include <map>
#include <unordered_map>

#include "engine/net/NetList.h"
#include "engine/physics/Collider.h"
#include "engine/world/Component.h"
#include "games/creative/session/BlockNet.h"

namespace Zuvo::Games::Creative
{

class BlockView;

/// The island as it stands in the scene, with something solid for every block. Where somebody looks, IslandScenery and BlockView
/// show it all.
///
/// A client may show a block before the server has agreed. Such guesses are as solid as the others, and have ids below 0.
class CreativeWorld final : public Component
{
public:
    // Half the sides, in metres
    static constexpr float IslandHalf = 23.0f;
    static constexpr float BeachHalf = 25.0f;

    /// Once.
    void BuildIsland();
    /// Makes the blocks those of the list, touching only what differs.
    void Sync(const NetList<BlockNet>& blocks);

    /// Without guesses.
    int Count() const { return static_cast<int>(_blocks.size()); }
    /// The id of the block or guess in a cell; 0 when it is free, or outside the plot.
    int At(const Int3& cell) const;
    /// The block or guess that a collider belongs to, or 0.
    int BlockOf(const Collider* collider) const;
    /// None for guesses.
    const BlockNet* Find(int id) const;

    /// Returns the guess's id, or 0 when nothing can stand there.
    int Predict(const Int3& cell, int kind, int rot);
    /// False when it is gone already: the real block has taken its place.
    bool Unpredict(int id);
    bool IsPredicted(int id) const { return _guesses.contains(id); }

    void Destroyed() override;

private:
    struct Standing
    {
        Ref<Object> Solid;
        BlockNet Data;
    };
    using Blocks = std::map<int, Standing>;

    void AddSolid(const char* name, const Vec3& center, const Vec3& size);
    void Put(Blocks& into, const BlockNet& block);
    bool Drop(Blocks& from, int id);

    Blocks _blocks, _guesses;
    std::unordered_map<const Collider*, int> _byCollider;
    std::unordered_map<int, int> _byCell;
    int _nextGuess = -1;    ///< Never used again, so that a late answer finds nothing else.
    Ref<Object> _parent;    ///< Parent of all blocks; none before the island stands.
    Ref<BlockView> _view;
};

}
