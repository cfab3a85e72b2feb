#include <fmt/format.h>

#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Behind you: run on down, and don't stop. Below you: stand still in the dark. A light on a landing keeps it away.
class FaceLesson final : public Lesson
{
public:
    Lights Wanted(const Bot& bot, bool isDark) override { return {isDark && !bot.Is(Job::Still), false}; }

    bool Urgent(Bot& bot) override
    {
        const StairPlan& stairs = *bot.Map().Stairs;
        const float depth = stairs.Depth(bot.Map(), bot.Feet);
        for (const AnomalyNet& face : bot.Seen(AnomalyKind::Face))
        {
            const float gap = glm::distance(face.Position(), bot.Eye());
            if (face.State == FaceTraits::Chasing && gap < 8.0f)
            {
                LightLanding(bot);
                RunDown(bot, RefugeBelow(bot, depth));
                return true;
            }
            const float faceDepth = stairs.Depth(bot.Map(), face.Position());
            const bool climbs = !bot.Is(Job::None) && !bot.Is(Job::Still) && stairs.Depth(bot.Map(), bot.Goal) < depth - 0.3f;
            if (face.State != FaceTraits::Watching || faceDepth <= depth || gap >= 10.0f || climbs)
                continue;
            if (!bot.Is(Job::Still))
                bot.Begin(Job::Still, bot.Feet);
            return true;
        }
        bot.Drop(Job::Still);
        bot.Drop(Job::Flee);
        return false;
    }

private:
    /// Three flights on, or the first lit landing before that.
    static float RefugeBelow(const Bot& bot, float depth)
    {
        float refuge = std::min(depth + 3.0f, static_cast<float>(bot.Map().Stairs->Flights));
        for (const uint16_t lit : bot.Session.Leds)
            if (static_cast<float>(lit) > depth + 0.3f)
                refuge = std::min(refuge, static_cast<float>(lit));
        return refuge;
    }

    static void RunDown(Bot& bot, float to)
    {
        const Vec3 refuge = bot.Map().Stairs->PointAt(to);
        if (bot.Is(Job::Flee) && glm::distance(bot.Goal, refuge) <= 3.0f)
            return;
        bot.Begin(Job::Flee, refuge);
        bot.Log(fmt::format("the face behind: down to {:.1f}", to));
    }

    /// Only to bring a fuse past it: whoever spends them on the way down has none left for the way up.
    void LightLanding(Bot& bot)
    {
        const int landing = bot.Map().Stairs->LandingAt(bot.Map(), bot.Feet);
        const bool lit = std::ranges::find(bot.Session.Leds, landing) != bot.Session.Leds.end();
        if (landing <= 0 || bot.Status.Fuses == 0 || lit || bot.Status.Leds == 0 || bot.Now < _nextLed)
            return;
        _nextLed = bot.Now + 2.0;
        bot.Me->PlaceLedRpc();
    }

    double _nextLed = 0.0;
};

const bool Learned = Lessons::Add<FaceLesson>(AnomalyKind::Face);

}

}
