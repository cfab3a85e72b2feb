#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// The hisser creeps up, lights its fuse beside its prey, and bursts unless the prey gets away.
class HisserRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    bool Think(Mob& h, float dt);

private:
    void Burst(Mob& h);
};

}
