#pragma once

#include <memory>
#include <optional>

#include "base/Event.h"
#include "engine/world/Component.h"
#include "games/gloamforge/logic/rules/StageSpec.h"
#include "games/gloamforge/logic/world/StageWorld.h"

namespace Zuvo::Games::Gloamforge
{

class IslandDrawing;

/// A stage's blocks in the scene: solid everywhere, drawn where somebody looks. There is one in the game's scene.
///
/// Whoever edits the grid needs to tell nobody. Bodies and rays meet the new block at once; it is drawn in the same frame.
class IslandBlocks final : public Component
{
public:
    IslandBlocks();
    ~IslandBlocks() override;

    /// Takes an island into use, once: later calls are ignored. A server shares its stage's own:
    /// `UseWorld({stage, &stage->Gen}, stage->Spec)`, with `stage` a `shared_ptr`.
    void UseWorld(std::shared_ptr<Logic::StageWorld> gen, const Logic::StageSpec& spec);
    /// After that: for what stands on the blocks, such as torches and the beacon.
    Event<> Used;

    bool Built() const { return _gen != nullptr; }
    /// These need an island in use.
    Logic::StageWorld& Gen() const { return *_gen; }
    Logic::VoxelGrid& World() const { return _gen->World; }
    const Logic::StageSpec& Spec() const { return _spec; }

    /// Where the local player's feet are, for what to draw first. The beacon's surroundings as long as there is none.
    std::optional<Vec3> Player;

    /// Whether all that is in reach has been drawn, and how much of it: a client is ready to play then. Servers always are.
    bool Meshed() const { return MeshedShare() >= 1.0f; }
    float MeshedShare() const;

    /// What clients see of it; none on servers and bots, and before an island is in use.
    IslandDrawing* Drawing() const { return _drawing.get(); }

    void LateUpdate() override;

private:
    Vec3 Focus() const;

    std::shared_ptr<Logic::StageWorld> _gen;
    Logic::StageSpec _spec;
    std::unique_ptr<IslandDrawing> _drawing;
};

}
