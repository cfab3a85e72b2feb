#include <fmt/format.h>

#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/site/SitePath.h"
#include "games/scp/session/ScpMotorRules.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Each step behind you is one less to the last. Leave the trail no farther than you can come back in time.
class WoodsLesson final : public Lesson
{
public:
    void React(Bot& bot) override
    {
        if (std::exchange(_steps, bot.Status.Stalk) != bot.Status.Stalk || (_steps == 0 && bot.Map().OnTrail(bot.Feet)))
            _steppedAt = bot.Now;
    }

    bool Urgent(Bot& bot) override
    {
        const bool onTrail = bot.Map().OnTrail(bot.Feet), isSafe = _steps == 0 && !bot.Clock.Blackout && !bot.Clock.Flicker;
        if (bot.Is(Job::Path))
        {
            if (onTrail && isSafe)
                bot.Drop();
            return bot.Is(Job::Path);
        }
        const bool leaves = bot.Is(Job::Panel) || bot.Is(Job::Lift) || bot.Is(Job::Wait);
        if (onTrail ? isSafe || leaves : !IsLate(bot))
            return false;
        if (!onTrail)
            bot.GiveUp(60.0);    // or it would try the same again and again
        bot.Begin(Job::Path, bot.NearestTrail(bot.Feet));
        bot.Log(fmt::format("back to the path ({} steps)", _steps));
        return true;
    }

private:
    // On late stages the farthest fuses leave no more time than this
    static constexpr float Spare = 0.4f;       ///< Seconds.
    static constexpr float Detours = 1.05f;    ///< Round trees.

    /// Whether the way back takes nearly as long as the steps that are left.
    bool IsLate(const Bot& bot) const
    {
        const auto planned = [&](int door) { return bot.Session.LeadsThrough(door); };
        const float every = WoodsTraits::StepEvery(bot.Spec()), speed = ScpMotorRules::Sprint * WoodsTraits::BrushSpeed;
        const float way = bot.Session.Paths()->Distance(bot.Feet, bot.NearestTrail(bot.Feet), planned, SitePath::WholeMap);
        const float left = static_cast<float>(WoodsTraits::StepsToTake(bot.Spec()) - _steps) * every - static_cast<float>(bot.Now - _steppedAt);
        return left / (bot.Clock.Blackout || bot.Clock.Flicker ? WoodsTraits::MistFactor : 1.0f) < Detours * way / speed + Spare;
    }

    int _steps = 0;
    double _steppedAt = 0.0;    ///< The last one was heard then.
};

const bool Learned = Lessons::Add<WoodsLesson>(AnomalyKind::Woods);

}

}
