#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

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
        if (skeleton.State == SkeletonTraits::Hunting || skeleton.State == SkeletonTraits::Bashing)
            return away < 14.0f;
        return skeleton.State == SkeletonTraits::Roaming && away < 9.0f &&
               bot.IsFacedFrom(skeleton.Position(), skeleton.YawDegrees(), SkeletonTraits::SightHalfAngle);
    }
    bool IsInTheWay(const AnomalyNet& skeleton) const override { return skeleton.State == SkeletonTraits::Dormant; }
};

const bool Learned = Lessons::Add<SkeletonLesson>(AnomalyKind::Skeleton);

}

}
