#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/PlagueAnomaly.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Walk round them, don't stand and wait for them, and back out of a corridor that one of them fills. Whoever they touched runs past
/// before they can touch again, and looks for a cure before anything else.
class PlagueLesson final : public Lesson
{
public:
    bool IsInTheWay(const AnomalyNet&) const override { return !_isSafe; }

    void Hear(Bot& bot, const SiteEventNet& event) override
    {
        if (event.Kind == SiteEventKind::Infected && bot.Me && event.Who == bot.Me->ObjectId())
            _touchedAt = bot.Now;
    }

    void React(Bot& bot) override { _isSafe = bot.Now - _touchedAt < PlagueAnomaly::TouchEvery; }

    bool Urgent(Bot& bot) override
    {
        const ItemNet* cure = bot.Status.Infected() ? bot.NearestCure() : nullptr;
        if (cure)
            bot.Take(Job::Cure, cure->Position(), cure->Id);
        else
            bot.Drop(Job::Cure);
        return cure != nullptr;
    }

    /// Passes the nearest on the side where there is room, if there is any.
    void Act(Bot& bot) override
    {
        const auto isSeen = [&bot](const AnomalyNet& sick) { return bot.CanSee(sick.Position(), 1.6f); };
        const AnomalyNet* sick = _isSafe ? nullptr : bot.Nearest(AnomalyKind::Plague, SeenWithin, isSeen);
        if (!sick)
            return;
        const Vec3 at = sick->Position();
        const float away = bot.DistanceTo(at), toward = HeadingOf(at - bot.Feet);
        if (bot.Hands->Move == Zero)
        {
            if (away < StandsOff)
                bot.BackAwayFrom(at, false);
            return;
        }
        const float aside = glm::degrees(std::asin(std::min(1.0f, Berth / away)));
        const float off = DeltaAngle(toward, HeadingOf(bot.Hands->Move));
        if (std::abs(off) >= aside)
            return;
        const auto isOpen = [&bot](int door) { return bot.DoorOpen(door); };
        const float nearSide = off < 0.0f ? -aside : aside;
        for (const float turn : {nearSide, -nearSide})
            if (const Vec3 past = HeadingVector(toward + turn); bot.Map().ClearWalk(bot.Feet, bot.Feet + past * away, BodyRadius, isOpen))
            {
                bot.Hands->Move = past;
                return;
            }
        bot.BackAwayFrom(at, true);
    }

private:
    static constexpr float SeenWithin = 6.0f, StandsOff = 4.0f, Berth = 1.7f, BodyRadius = 0.3f;    ///< Metres.

    double _touchedAt = -PlagueAnomaly::TouchEvery;
    bool _isSafe = false;    ///< For a moment after a touch.
};

const bool Learned = Lessons::Add<PlagueLesson>(AnomalyKind::Plague);

}

}
