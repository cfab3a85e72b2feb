#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// The weaver climbs walls and leaps at its prey. Light and an open day sky make it harmless.
class WeaverRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    void Think(Mob& w, float dt);

private:
    bool Hunts(const Mob& w) const;
    void LeapOn(Mob& w, float dt);

    const VoxelPath::Options _hunt{.Avoid = InTheDark(), .MaxNodes = 1500, .Near = 1.0f, .MaxDrop = 24};
};

}
