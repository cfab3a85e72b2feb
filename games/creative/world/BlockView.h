#pragma once

#include <map>
#include <set>
#include <unordered_map>

#include "engine/world/Object.h"
#include "games/creative/session/BlockNet.h"

namespace Zuvo::Games::Creative
{

/// Shows the blocks. Those near each other are one mesh, made anew when one of them changes, so that five hundred blocks cost no
/// more draws than a few. Lanterns shine.
class BlockView final : public Component
{
public:
    static constexpr int ChunkSide = 7;    ///< Cells. A chunk is lit by the lamps near it: larger ones would miss some.

    void Show(const BlockNet& block);
    void Hide(const Int3& cell);

    void LateUpdate() override;
    /// After whoever changes blocks.
    int LateOrder() const override { return 10; }

private:
    using Chunk = std::pair<int, int>;

    static Chunk ChunkOf(const Int3& cell) { return {cell.x / ChunkSide, cell.z / ChunkSide}; }
    void Touch(const Int3& cell);
    void Rebuild(const Chunk& chunk);
    bool Covers(const Int3& cell, bool forGlass) const;
    void ShowLamps();

    std::unordered_map<int, BlockNet> _blocks;    ///< By cell.
    std::map<Chunk, Ref<Object>> _chunks;
    std::set<Chunk> _stale;
    std::map<int, Vec3> _lamps;                   ///< Likewise.
    bool _lampsStale = false;
    Ref<Object> _light;
};

}
