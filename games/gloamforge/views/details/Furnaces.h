/*
 * Declares the crackling of lit furnaces, which keeps one entry per lit block and no mesh or
 * light.
 */
#pragma once

#include "games/gloamforge/views/IslandView.h"

namespace Zuvo::Games::Gloamforge
{

/// Lit furnaces crackle, each in its own time.
class Furnaces final : public IslandDetail
{
public:
    using IslandDetail::IslandDetail;

    void Placed(const Logic::Cell& cell, Logic::Block block) override;
    void Removed(const Logic::Cell& cell, Logic::Block block) override;
    void Update() override;

private:
    struct Furnace
    {
        Logic::Cell Cell;
        // In the time of View.Now. The furnace stays silent before it.
        double CracklesAt;
    };
    std::vector<Furnace> _furnaces;
};

}
