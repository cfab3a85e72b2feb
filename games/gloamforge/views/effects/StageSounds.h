#pragma once

#include "games/gloamforge/views/IslandView.h"

namespace Zuvo::Games::Gloamforge
{

/// What is only heard: chests that open, beds that are set up, players who step into lava.
class StageSounds final : public IslandDetail
{
public:
    using IslandDetail::IslandDetail;

    void Happens(const StageEventNet& event) override;
};

}
