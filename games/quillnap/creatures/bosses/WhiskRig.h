#pragma once

#include "games/quillnap/creatures/Creature.h"

namespace Zuvo::Games::Quillnap
{

struct WhiskPose
{
    float Arrive = 1;    ///< From 40 m above.
    float Leave = 0;     ///< Up and back.
    float Yaw = 0;       ///< Degrees.
    float Time = 0;      ///< Seconds.
    float Talk = 0;
    float Shake = 0;     ///< How he shakes his whisk, in anger.
};

/// Dr Whisk in his flying tub, who leads the raid.
class WhiskRig final : public Creature
{
public:
    WhiskRig(Object& parent, EggArtKit& kit);

    void Pose(const WhiskPose& pose);

    // In the world
    Vec3 WhiskTip() const;
    /// 0 to 2, the first in front.
    Vec3 Thruster(int i) const;
};

}
