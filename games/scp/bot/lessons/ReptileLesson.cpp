/*
 * Has a bot press the acid panel of a room while the reptile is inside and the bot is outside.
 * Chance picks a panel and takes or drops the job, and Act presses once the bot stands there.
 * Chases reports the reptile as a danger within 14 m while it hunts or bashes.
 */
#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Nothing kills it, but a room full of acid keeps it busy.
class ReptileLesson final : public Lesson
{
public:
    bool Chases(const Bot& bot, const AnomalyNet& reptile) const override
    {
        return (reptile.State == ReptileTraits::Hunting || reptile.State == ReptileTraits::Bashing) &&
               bot.DistanceTo(reptile.Position()) < 14.0f;
    }

    bool Chance(Bot& bot) override
    {
        const std::optional<Vec3> panel = AcidChance(bot);
        if (panel)
            bot.Take(Job::Acid, *panel);
        else
            bot.Drop(Job::Acid);
        return panel.has_value();
    }

    void Act(Bot& bot) override
    {
        // One press a second at most. The 1.2 m is measured to the goal, which lies 0.7 m in front
        // of the panel, not to the panel itself.
        if (!bot.Is(Job::Acid) || bot.Now - _acidAt <= 1.0 || bot.DistanceTo(bot.Goal) >= 1.2f)
            return;
        _acidAt = bot.Now;
        bot.Me->AcidRpc();
        bot.Log("acid");
    }

private:
    /// Before the panel of a room that it is in and the bot isn't.
    static std::optional<Vec3> AcidChance(const Bot& bot)
    {
        for (const AnomalyNet& reptile : bot.Seen(AnomalyKind::Reptile))
            for (const AcidRoom& room : bot.Map().AcidRooms)
            {
                const Vec3 spot = room.Panel + HeadingVector(room.PanelYaw) * 0.7f;
                // The first pair that fits wins, not the nearest.
                if (reptile.State != ReptileTraits::Dissolving && room.Contains(reptile.Position()) && !room.Contains(bot.Feet) &&
                    bot.Session.Acid[room.Id].Ready(bot.Session.Elapsed()) && bot.DistanceTo(spot) < 16.0f)
                    return spot;
            }
        return std::nullopt;
    }

    double _acidAt = -10.0;
};

// Initialising this constant is what registers the lesson.
const bool Learned = Lessons::Add<ReptileLesson>(AnomalyKind::Reptile);

}

}
