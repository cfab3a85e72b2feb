/*
 * Turns the bot towards a shadow that it can see within 12 m, and asks for the flashlight from 14
 * m on, so that the light is wanted before the look begins.
 */
#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Light dispels it: keep it in the beam.
class ShadowLesson final : public Lesson
{
public:
    void Meet(Bot& bot, const AnomalyNet& shadow) override
    {
        if (shadow.State != ShadowTraits::Gone && bot.DistanceTo(shadow.Position()) < 12.0f && bot.CanSee(shadow.Position(), 1.2f))
            bot.LookAt(shadow.Position());
    }

    Lights Wanted(const Bot& bot, bool isDark) override { return {isDark || ShadowNear(bot, 14.0f), false}; }

private:
    // Goes by state and distance alone; the sight check is made in Meet.
    static bool ShadowNear(const Bot& bot, float within)
    {
        return bot.Find(AnomalyKind::Shadow, [&](const AnomalyNet& shadow)
        {
            return shadow.State != ShadowTraits::Gone && bot.DistanceTo(shadow.Position()) < within;
        }) != nullptr;
    }
};

const bool Learned = Lessons::Add<ShadowLesson>(AnomalyKind::Shadow);

}

}
