/*
 * Asks for the specs in light and dark alike, and keeps the bot from bumping into or staring at
 * onlookers that aren't hostile. A hostile one counts as a chaser within 9 metres instead.
 */
#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Wear the specs, don't bump into them, and don't stare.
class OnlookerLesson final : public Lesson
{
public:
    Lights Wanted(const Bot&, bool isDark) override { return {isDark, true}; }

    void Meet(Bot& bot, const AnomalyNet& onlooker) override
    {
        if (onlooker.State != OnlookerTraits::Hostile && bot.DistanceTo(onlooker.Position()) < 1.5f)
            bot.BackAwayFrom(onlooker.Position(), false);
    }

    bool Chases(const Bot& bot, const AnomalyNet& onlooker) const override
    {
        return onlooker.State == OnlookerTraits::Hostile && bot.DistanceTo(onlooker.Position()) < 9.0f;
    }

    void Act(Bot& bot) override
    {
        // The first onlooker that yields a heading settles the look. One that was set before is
        // left as it is.
        for (const AnomalyNet& onlooker : bot.Seen(AnomalyKind::Onlooker))
            if (!bot.Hands->Look && onlooker.State != OnlookerTraits::Hostile && bot.DistanceTo(onlooker.Position()) <= 8.0f)
                bot.Hands->Look = bot.Aside(onlooker.Position(), {30.0f, 75.0f, 120.0f});
    }
};

const bool Learned = Lessons::Add<OnlookerLesson>(AnomalyKind::Onlooker);

}

}
