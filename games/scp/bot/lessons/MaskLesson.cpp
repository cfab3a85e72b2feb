/*
 * Steers the bot around a lying mask, the corrosion pools and a possessed mannequin. For the mask,
 * React handles the dangers at hand, Chance chooses between sealing it and fetching a case, and
 * Act seals once the bot on that job is close enough. The mannequin lesson keeps no state and
 * treats the figure as an obstacle only while it is possessed.
 */
#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Look away from the mask, leave before you want it on, and seal it up while it lies. What drips from it burns.
class MaskLesson final : public Lesson
{
public:
    void React(Bot& bot) override
    {
        const int urge = bot.Status.UrgeLevel();
        // Retreat begins at an urge of 45 and lasts until it is down to 10, so a value wavering
        // around 44 doesn't send the bot back and forth.
        _retreats = _retreats ? urge > 10 : urge > 44;
        if (const AnomalyNet* mask = MaskLying(bot); mask && bot.DistanceTo(mask->Position()) < 10.0f)
        {
            const Vec3 at = mask->Position();
            // A bot that is out to seal may come close even while _retreats is set, but not from
            // an urge of 70 on.
            const bool seals = bot.Is(Job::Seal) && bot.Status.CarriesCase() && urge < 70;
            if (bot.CanSee(at, 0.15f))
                bot.LookAwayFrom(at);
            if (_retreats && !seals)
            {
                bot.BackAwayFrom(at, true);
                bot.Shun(at);
            }
        }
        AvoidCorrosion(bot);
    }

    bool Chance(Bot& bot) override
    {
        const AnomalyNet* mask = MaskLying(bot);
        const bool hasCase = bot.Status.CarriesCase();
        // The range doubles once the job is taken: it starts within 30 metres and goes on within
        // 60, so a detour doesn't end it.
        if (hasCase && mask && bot.Status.UrgeLevel() <= 49 && bot.Clock.Breached &&
            bot.DistanceTo(mask->Position()) < (bot.Is(Job::Seal) ? 60.0f : 30.0f) && !bot.HasLostWay(Job::Seal))
        {
            bot.Take(Job::Seal, bot.Map().NearestFloor(mask->Position()));
            return true;
        }
        bot.Drop(Job::Seal);
        const ItemNet* box = hasCase ? nullptr : bot.Nearest(ItemKind::Case, 20.0f);
        if (box)
            bot.Take(Job::Case, box->Position(), box->Id);
        else
            bot.Drop(Job::Case);
        return box != nullptr;
    }

    void Act(Bot& bot) override
    {
        const AnomalyNet* mask = bot.Is(Job::Seal) ? MaskLying(bot) : nullptr;
        // The pause of 0.8 seconds keeps a second seal from being sent right after the first.
        if (!mask || bot.Now - _sealAt <= 0.8 || bot.DistanceTo(mask->Position()) >= 1.25f)
            return;
        _sealAt = bot.Now;
        bot.Me->SealRpc();
        bot.Drop();
        bot.Log("seal");
    }

private:
    static const AnomalyNet* MaskLying(const Bot& bot)
    {
        return bot.Find(AnomalyKind::Mask, [](const AnomalyNet& mask) { return mask.State == MaskTraits::Lying; });
    }

    /// Out of a pool in which it has stood for a second.
    void AvoidCorrosion(Bot& bot)
    {
        // _coolAt moves along with the clock while no pool is near, so its distance from now is
        // the time spent in corrosion.
        if (const std::optional<Vec3> pool = CorrosionNear(bot, 0.95f))
            _pool = *pool;
        else
            _coolAt = bot.Now;
        // In a pool from 20.0 on, the bot runs just after 21.0, for 0.6 seconds. Setting _coolAt
        // anew gives it another second before the next run.
        if (bot.Now - _coolAt > 1.0)
        {
            _coolAt = bot.Now;
            _runUntil = bot.Now + 0.6;
            bot.Log("out of the corrosion");
        }
        if (bot.Now < _runUntil && !bot.SneakFrom)
            bot.BackAwayFrom(_pool, true);
    }

    static std::optional<Vec3> CorrosionNear(const Bot& bot, float within)
    {
        std::optional<Vec3> nearest;
        // Each hit narrows the range to its own distance, so the last one kept is the nearest.
        for (const uint16_t tile : bot.Session.Fires)
            if (const Vec3 at = bot.Map().CenterOf(tile); bot.DistanceTo(at) < within)
            {
                nearest = at;
                within = bot.DistanceTo(at);
            }
        return nearest;
    }

    bool _retreats = false;
    double _sealAt = -10.0;
    Vec3 _pool = Zero;
    double _coolAt = 0.0;      ///< It stood in no pool then.
    double _runUntil = 0.0;
};

/// A still figure, unless the mask sits on it.
class MannequinLesson final : public Lesson
{
public:
    void Meet(Bot& bot, const AnomalyNet& figure) override
    {
        if (IsInTheWay(figure) && bot.DistanceTo(figure.Position()) < 8.0f)
            bot.Shun(figure.Position());
    }
    bool Chases(const Bot& bot, const AnomalyNet& figure) const override { return IsInTheWay(figure) && bot.DistanceTo(figure.Position()) < 6.0f; }
    bool IsInTheWay(const AnomalyNet& figure) const override { return figure.State == MannequinTraits::Possessed; }
};

const bool Learned = Lessons::Add<MaskLesson>(AnomalyKind::Mask) && Lessons::Add<MannequinLesson>(AnomalyKind::Mannequin);

}

}
