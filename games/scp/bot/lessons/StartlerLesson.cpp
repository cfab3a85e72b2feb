/*
 * Keeps a bot's eyes on a startler that could surprise it, and sends it to others when its nerves
 * are worn. React goes through the statues in turn and stops at the first that needs a look. For a
 * reaching one, Glances decides when the eyes may stray.
 */
#include "games/scp/bot/Lesson.h"
#include "games/scp/bot/lessons/Company.h"
#include "games/scp/bot/lessons/Glances.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Know where it is, and it can't surprise you. Company calms the nerves.
class StartlerLesson final : public Lesson
{
public:
    void React(Bot& bot) override
    {
        for (const AnomalyNet& statue : bot.Seen(AnomalyKind::Startler))
        {
            const Vec3 at = statue.Position();
            if (bot.Status.Warned())
                return bot.LookAt(at);
            if (!bot.IsInView(at, 55.0f) || !bot.CanSee(at, StartlerTraits::SeenHeight))
            {
                // Losing sight ends the spell of watching, so the next look at a reaching statue
                // begins a new rhythm of glances.
                _watches = false;
                continue;
            }
            const float away = bot.DistanceTo(at);
            if (statue.State == StartlerTraits::Behind && away <= 14.0f)
                return bot.LookAt(at);
            if (statue.State != StartlerTraits::Reaching || away > 10.0f)
                continue;
            // The exchange sets the flag and returns its old value, so Begin runs once for each
            // spell.
            if (!std::exchange(_watches, true))
                _glances.Begin(bot.Now, bot.Skill);
            if (!_glances.Stray(bot.Now, bot.Skill))
                bot.LookAt(at);
            return;
        }
    }

    // Company is sought from a Nerve of 60 and, once the bot is regrouping, until it is down to
    // 29.
    bool Chance(Bot& bot) override { return SeekCompany(bot, bot.Status.Nerve > (bot.Is(Job::Regroup) ? 29 : 59), 3.0f); }

private:
    bool _watches = false;
    Glances _glances{{4.0f, 9.0f, 1.2f, 0.4f}};
};

const bool Learned = Lessons::Add<StartlerLesson>(AnomalyKind::Startler);

}

}
