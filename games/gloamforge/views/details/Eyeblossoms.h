/*
 * Holds what the flowers remember between updates: who is open, when to look again and how long
 * the eyes stay shut.
 */
#pragma once

#include <unordered_set>

#include "games/gloamforge/views/AtlasBox.h"
#include "games/gloamforge/views/ModelBlocks.h"

namespace Zuvo::Games::Gloamforge
{

/// Flowers that open at night. Their eyes follow whoever comes near, and blink.
class Eyeblossoms final : public ModelBlocks
{
public:
    explicit Eyeblossoms(IslandView& view);

    void Removed(const Logic::Cell& cell, Logic::Block block) override;
    void Update() override;

private:
    void Paint(const Logic::Cell& cell, MeshData& mesh) const override;
    bool IsOpen(const Logic::Cell& cell) const { return View.AllAwake || _open.contains(cell); }
    void ReadClock();
    void TurnEyes();

    // Open by the clock's last reading. AllAwake overrides this without changing it.
    std::unordered_set<Logic::Cell> _open;
    bool _clockSeen = false;
    LiveMesh _eyes;
    Every _check, _turn, _blink;
    // In the time of View.Now. The eyes are hidden before it.
    double _shutUntil = 0.0;
};

}
