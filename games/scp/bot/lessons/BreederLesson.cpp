#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Freeze its eggs with spray and crush them. A spray in the face slows whoever hunts you.
class BreederLesson final : public Lesson
{
public:
    Lights Wanted(const Bot& bot, bool isDark) override { return {isDark && !BreederNear(bot, 16.0f, false), false}; }

    void Meet(Bot& bot, const AnomalyNet& breeder) override
    {
        bot.Hush |= breeder.State == BreederTraits::Roaming && bot.DistanceTo(breeder.Position()) < 12.0f;
    }
    bool Chases(const Bot& bot, const AnomalyNet& breeder) const override { return Hunts(breeder) && bot.DistanceTo(breeder.Position()) < 12.0f; }

    void React(Bot& bot) override
    {
        const auto close = [&](const AnomalyNet& breeder)
        {
            return Hunts(breeder) && bot.DistanceTo(breeder.Position()) <= 4.7f && bot.CanSee(breeder.Position(), 1.6f);
        };
        const AnomalyNet* target = bot.Status.Charge > 0 ? bot.Find(AnomalyKind::Breeder, close) : nullptr;
        if (!target && bot.Status.Charge > 0 && bot.Is(Job::Egg))
        {
            const AnomalyNet* egg = EggAt(bot, _egg);
            if (egg && egg->State == EggTraits::Whole && bot.DistanceTo(egg->Position()) < 4.3f && bot.CanSee(egg->Position(), EggTraits::Height))
            {
                target = egg;
                bot.Freeze = true;
            }
        }
        if (target)
            bot.LookAt(target->Position());
        if (std::exchange(_sprays, target != nullptr) != _sprays)
            bot.Me->SprayRpc(_sprays);
    }

    bool Chance(Bot& bot) override
    {
        const AnomalyNet* egg = bot.Is(Job::Egg) ? EggAt(bot, _egg) : nullptr;
        if (egg && (egg->State == EggTraits::Frozen || bot.Status.Charge > 0) && bot.Now - bot.Since < 25.0)
            return true;
        bot.Drop(Job::Egg);
        egg = bot.Status.Charge >= 15 && !BreederNear(bot, 12.0f, true) ? NextEgg(bot) : nullptr;
        if (!egg)
            return false;
        _egg = egg->Id;
        _skipEgg[_egg] = bot.Now + 30.0;
        bot.Begin(Job::Egg, bot.Map().NearestFloor(egg->Position()));
        return true;
    }

    void Act(Bot& bot) override
    {
        if (bot.Now - _crushAt <= 0.8 || !FrozenEggNear(bot, 1.3f))
            return;
        _crushAt = bot.Now;
        bot.Me->SmashRpc();
        bot.Drop(Job::Egg);
        bot.Log("crush");
    }

private:
    static bool Hunts(const AnomalyNet& breeder) { return breeder.State == BreederTraits::Hunting || breeder.State == BreederTraits::Bashing; }

    static bool BreederNear(const Bot& bot, float within, bool hunting)
    {
        return bot.Find(AnomalyKind::Breeder, [&](const AnomalyNet& breeder)
        {
            return (!hunting || Hunts(breeder)) && bot.DistanceTo(breeder.Position()) < within;
        }) != nullptr;
    }
    static const AnomalyNet* EggAt(const Bot& bot, int id)
    {
        return bot.Find(AnomalyKind::Egg, [id](const AnomalyNet& egg) { return egg.Id == id; });
    }
    static bool FrozenEggNear(const Bot& bot, float within)
    {
        return bot.Find(AnomalyKind::Egg, [&](const AnomalyNet& egg)
        {
            return egg.State == EggTraits::Frozen && bot.DistanceTo(egg.Position()) < within;
        }) != nullptr;
    }
    const AnomalyNet* NextEgg(const Bot& bot) const
    {
        return bot.Nearest(AnomalyKind::Egg, 16.0f, [&](const AnomalyNet& egg)
        {
            const auto skip = _skipEgg.find(egg.Id);
            return skip == _skipEgg.end() || bot.Now >= skip->second;
        });
    }

    bool _sprays = false;
    int _egg = 0;
    std::map<int, double> _skipEgg;    ///< Until then.
    double _crushAt = -10.0;
};

const bool Learned = Lessons::Add<BreederLesson>(AnomalyKind::Breeder);

}

}
