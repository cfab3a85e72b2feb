#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/SkeletonAnomaly.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Get out of its sight before it has seen you. While the lights are out it sleeps: don't touch it.
class SkeletonLesson final : public Lesson
{
public:
    bool Chases(const Bot& bot, const AnomalyNet& skeleton) const override
    {
        const float away = bot.DistanceTo(skeleton.Position());
        if (skeleton.State == SkeletonAnomaly::Hunting || skeleton.State == SkeletonAnomaly::Bashing)
            return away < 14.0f;
        return skeleton.State == SkeletonAnomaly::Roaming && away < 9.0f &&
               bot.IsFacedFrom(skeleton.Position(), skeleton.YawDegrees(), SkeletonAnomaly::SightHalfAngle);
    }
    bool IsInTheWay(const AnomalyNet& skeleton) const override { return skeleton.State == SkeletonAnomaly::Dormant; }
};

const bool Learned = Lessons::Add<SkeletonLesson>(AnomalyKind::Skeleton);

}

}
