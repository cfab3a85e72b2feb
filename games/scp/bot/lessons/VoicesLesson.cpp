/*
 * Hushes a bot within 20 m of a voice and backs it away.
 */
#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// It is blind: go quietly, and run only when it has heard you anyway.
class VoicesLesson final : public Lesson
{
public:
    void Meet(Bot& bot, const AnomalyNet& voice) override
    {
        const Vec3 at = voice.Position();
        const float away = bot.DistanceTo(at);
        bot.Hush |= away < Earshot;
        // A hunting voice is shunned and backed away from within 9 m, at a run below 3.6 m: at 5 m
        // the bot walks, at 3 m it runs. One that isn't hunting is only given 5.5 m of room.
        if (voice.State == VoicesTraits::Hunting && away < HuntedWithin)
        {
            bot.BackAwayFrom(at, away < RunWithin);
            bot.Shun(at);
        }
        else if (away < KeepAway)
            bot.BackAwayFrom(at, false);
    }

private:
    static constexpr float Earshot = 20.0f, HuntedWithin = 9.0f, KeepAway = 5.5f, RunWithin = 3.6f;
};

const bool Learned = Lessons::Add<VoicesLesson>(AnomalyKind::Voices);

}

}
