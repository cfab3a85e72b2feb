/*
 * Turns the bot's eyes away from a sitting or wandering shy guy whose face it could see within 32
 * m; in its other states the look is left alone.
 */
#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Never look at its face.
class ShyGuyLesson final : public Lesson
{
public:
    void Meet(Bot& bot, const AnomalyNet& shy) override
    {
        const Vec3 at = shy.Position();
        const bool calm = shy.State == ShyGuyTraits::Sitting || shy.State == ShyGuyTraits::Wandering;
        if (calm && bot.DistanceTo(at) <= FaceReach && bot.CanSee(at, ShyGuyTraits::FaceHeight) && bot.IsFacedFrom(at, shy.YawDegrees(), FaceAngle))
            bot.LookAwayFrom(at);
    }

private:
    static constexpr float FaceReach = 32.0f, FaceAngle = 95.0f;
};

const bool Learned = Lessons::Add<ShyGuyLesson>(AnomalyKind::ShyGuy);

}

}
