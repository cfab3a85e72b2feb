#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// The black bone of the ember realm: tall, quick, and whoever it strikes withers.
class BlackBoneRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    void Think(Mob& m, float dt);
    void TickWither(CraftPlayer& p, float dt);

private:
    void Wither(CraftPlayer& p, int mob);

    static constexpr int BoneBody = MobKinds::BodyCells(MobKind::BlackBone);
    const VoxelPath::Options _hunt{.Avoid = OffLava(), .MaxNodes = 1500, .Near = 1.0f, .BodyHeight = BoneBody};
    const VoxelPath::Options _stroll{.Avoid = OffLava(), .MaxNodes = 400, .BodyHeight = BoneBody};
};

}
