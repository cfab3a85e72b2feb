#pragma once

#include "engine/audio/AudioSource.h"
#include "games/gloamforge/views/IslandView.h"

namespace Zuvo::Games::Gloamforge
{

/// Lit TNT hisses, and flashes faster and faster.
class LitTnt final : public IslandDetail
{
public:
    explicit LitTnt(IslandView& view);

    void Placed(const Logic::Cell& cell, Logic::Block block) override;
    void Removed(const Logic::Cell& cell, Logic::Block block) override;
    void Update() override;

    /// Whether it is white that many seconds after it was lit.
    static bool Flashes(float age, bool calm);

private:
    struct Charge
    {
        Logic::Cell Cell;
        Object* Shell;
        MeshRenderer* Flash;
        AudioSource* Fuse;     ///< Goes with its shell; none without sound.
        double Since;
    };

    const std::shared_ptr<Material> _white;
    std::vector<Charge> _charges;
};

}
