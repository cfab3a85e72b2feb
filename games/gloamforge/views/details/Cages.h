#pragma once

#include "engine/graphics/Light.h"
#include "games/gloamforge/views/CraftSounds.h"
#include "games/gloamforge/views/IslandView.h"

namespace Zuvo::Games::Gloamforge
{

/// Cages that make creatures sleep in light. The nearest one that is awake glows red and hums.
class Cages final : public IslandDetail
{
public:
    explicit Cages(IslandView& view);

    void Placed(const Logic::Cell& cell, Logic::Block block) override;
    void Removed(const Logic::Cell& cell, Logic::Block block) override;
    void Update() override;

private:
    void Look();

    struct Cage
    {
        Logic::Cell Cell;
        bool Awake;
    };
    std::vector<Cage> _cages;
    std::optional<Vec3> _nearest;
    Light& _light;
    NearLoop _hum;
    Every _check;
};

}
