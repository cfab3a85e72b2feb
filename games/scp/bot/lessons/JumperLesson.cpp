/*
 * Turns the bot to look straight at a jumper closer than 9 metres, and leaves its look alone
 * beyond that.
 */
#include "games/scp/bot/Lesson.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// A straight look makes it flee.
class JumperLesson final : public Lesson
{
public:
    void Meet(Bot& bot, const AnomalyNet& jumper) override
    {
        if (bot.DistanceTo(jumper.Position()) < 9.0f)
            bot.LookAt(jumper.Position());
    }
};

const bool Learned = Lessons::Add<JumperLesson>(AnomalyKind::Jumper);

}

}
