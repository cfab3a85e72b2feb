#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// The bone archer keeps its distance and shoots arcs that get truer from stage to stage.
class ArcherRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    void Think(Mob& a, float dt);

private:
    void LooseArrow(const Mob& a, const Vec3& from, const Vec3& at);
};

}
