/*
 * Asks for night vision while the battery is above 10, and sends a tired bot to the first spawn to
 * rest. Killers count as a danger only while Rest is below 90.
 */
#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Only night vision shows them. Whoever they have tired goes back to the start to rest.
class SleepKillerLesson final : public Lesson
{
public:
    Lights Wanted(const Bot& bot, bool isDark) override { return {isDark, bot.Status.Battery > 10}; }

    bool Chases(const Bot& bot, const AnomalyNet& killer) const override
    {
        return bot.Status.Rest < Rested && bot.DistanceTo(killer.Position()) < SleepKillerTraits::DrainNear + 1.0f;
    }

    bool Chance(Bot& bot) override
    {
        // Two limits keep the job from flapping: it starts at 54, goes on at 60 and ends at 90.
        const bool tired = bot.Status.Rest < (bot.Is(Job::Rest) ? Rested : Weary);
        if (tired)
            bot.Take(Job::Rest, bot.Map().Spawns[0]);
        else
            bot.Drop(Job::Rest);
        return tired;
    }

private:
    static constexpr int Weary = 55, Rested = 90;
};

const bool Learned = Lessons::Add<SleepKillerLesson>(AnomalyKind::SleepKiller);

}

}
