#pragma once

#include "games/gloamforge/views/ModelBlocks.h"

namespace Zuvo::Games::Gloamforge
{

/// Blocks that listen. What they hear makes their feelers glow and shiver.
class Ears final : public ModelBlocks
{
public:
    explicit Ears(IslandView& view);

    void Removed(const Logic::Cell& cell, Logic::Block block) override;
    void Happens(const StageEventNet& event) override;
    void Update() override;

private:
    struct Hearing
    {
        Logic::Cell Cell;
        Object* Feelers;
        double Until, ClickedAt;
    };

    void Paint(const Logic::Cell& cell, MeshData& mesh) const override;
    /// Whether it clicks.
    bool Hear(const Vec3& at);
    void Calm(const Logic::Cell& cell);

    const std::shared_ptr<Mesh> _feelers;
    std::vector<Hearing> _hearing;
};

}
