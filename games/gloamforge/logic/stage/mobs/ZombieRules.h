#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// The zombie walks up to anyone it sees and strikes. It keeps out of torchlight.
class ZombieRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    void Think(Mob& z, float dt);
};

}
