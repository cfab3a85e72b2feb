#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Spray it until it goes out. With an empty extinguisher, run, unless a wall stands between.
class BurningLesson final : public Lesson
{
public:
    /// The way to a refuge may lead right through it.
    void Meet(Bot& bot, const AnomalyNet& fire) override
    {
        if (Chases(bot, fire) && bot.DistanceTo(fire.Position()) < TooNear)
            bot.BackAwayFrom(fire.Position(), true);
    }

    void React(Bot& bot) override
    {
        const auto burns = [&](const AnomalyNet& fire)
        {
            const Vec3 at = fire.Position();
            return fire.State == BurningTraits::Burning && bot.DistanceTo(at) < (_sprays ? StillReached : SprayFrom) && bot.CanSee(at, 1.0f);
        };
        const AnomalyNet* fire = bot.Status.Charge > 0 ? bot.Find(AnomalyKind::Burning, burns) : nullptr;
        if (fire)
            bot.LookAt(fire->Position());
        if (std::exchange(_sprays, fire != nullptr) != _sprays)
            bot.Me->SprayRpc(_sprays);
    }

    bool Chases(const Bot& bot, const AnomalyNet& fire) const override
    {
        const Vec3 at = fire.Position();
        return fire.State == BurningTraits::Burning && bot.Status.Charge == 0 && bot.DistanceTo(at) < 6.0f && bot.CanSee(at, 1.0f);
    }

private:
    static constexpr float SprayFrom = 4.7f, StillReached = 5.5f, TooNear = 3.5f;

    bool _sprays = false;
};

const bool Learned = Lessons::Add<BurningLesson>(AnomalyKind::Burning);

}

}
