#include "games/scp/bot/Lesson.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Play along: treat it as what it looks like, and scream when it jumps out.
class MimicLesson final : public Lesson
{
public:
    void Hear(Bot& bot, const SiteEventNet& event) override
    {
        // The value is tenths of a second to scream in
        if (event.Kind == SiteEventKind::Startled && bot.Me && event.Who == bot.Me->ObjectId())
            _screamAt = bot.Now + std::min(0.6f * event.Value.ReactSeconds(), Lerp(1.1f, 0.3f, bot.Skill));
    }

    void React(Bot& bot) override
    {
        if (!_screamAt || bot.Now < *_screamAt)
            return;
        _screamAt.reset();
        bot.Me->ScreamRpc();
        bot.Log("scream");
    }

private:
    std::optional<double> _screamAt;
};

const bool Learned = Lessons::Add<MimicLesson>(AnomalyKind::Mimic);

}

}
