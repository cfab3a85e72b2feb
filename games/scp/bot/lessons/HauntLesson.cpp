#include "games/scp/bot/Lesson.h"
#include "games/scp/bot/lessons/Company.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// It vanishes when looked at, and leaves those alone who aren't alone.
class HauntLesson final : public Lesson
{
public:
    void Meet(Bot& bot, const AnomalyNet& ghost) override
    {
        const Vec3 at = ghost.Position();
        if (bot.Status.Haunted() && bot.DistanceTo(at) < 12.0f && bot.CanSee(at, HauntTraits::SeenHeight))
            bot.LookAt(at);
    }

    /// Stands by somebody until it has calmed down: two who part sooner meet again at once, over and over.
    bool Chance(Bot& bot) override
    {
        const bool isNeeded = SeekCompany(bot, bot.Status.HauntLevel() > (bot.Is(Job::Regroup) ? 24 : 44), 0.0f);
        Vec3 mate = Zero;
        bot.Freeze |= isNeeded && bot.NearestMate(mate) < 2.0f;
        return isNeeded;
    }
};

const bool Learned = Lessons::Add<HauntLesson>(AnomalyKind::Haunt);

}

}
