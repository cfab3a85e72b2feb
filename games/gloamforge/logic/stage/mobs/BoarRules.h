#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// The ember boar grazes like other animals. Whoever strikes it is charged and gored until they get away.
class BoarRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    void Struck(CraftPlayer& p, Mob& m);
    void Think(Mob& m, float dt);

private:
    void CalmDown(Mob& m);

    const VoxelPath::Options _rush{.Avoid = OffLava(), .MaxNodes = 1000, .Near = 1.0f};
};

}
