/*
 * Two lessons for the vase and its potlings. VaseLesson looks at the nearest free potling, swats
 * when one is in reach or clings to somebody close, and keeps quiet near the vase. PotlingLesson
 * makes the bot run when too many hunt it at once, away from the middle of the group.
 */
#include <fmt/format.h>

#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Be quiet around the vase. Swat its brood, off your mates as well, and run from three at once.
class VaseLesson final : public Lesson
{
public:
    void React(Bot& bot) override
    {
        const auto isFree = [](const AnomalyNet& potling) { return potling.State != PotlingTraits::Clinging; };
        const AnomalyNet* nearest = bot.Nearest(AnomalyKind::Potling, 6.0f, isFree);
        if (nearest)
            bot.LookAt(nearest->Position());
        // One that clings is not looked at or measured; IsClungTo asks for the swat instead.
        const bool inReach = nearest && bot.DistanceTo(nearest->Position()) < 1.45f && bot.IsInView(nearest->Position(), 50.0f);
        if (inReach || IsClungTo(bot))
            Swat(bot);
        else
            _since.reset();

        if (!bot.Map().HasPot)
            return;
        const float away = bot.DistanceTo(bot.Map().Pot);
        bot.Hush |= away < Lerp(6.0f, 12.0f, bot.Skill) && !bot.Is(Job::Flee);
        // The vase is shunned once its Param passes about seven tenths of 255: 178 gives 0.698 and
        // isn't enough, 179 gives 0.702 and is.
        if (away < 10.0f && VaseStir(bot) > 0.7f)
            bot.Shun(bot.Map().Pot);
    }

private:
    /// The bot, or a mate beside it.
    static bool IsClungTo(const Bot& bot)
    {
        return bot.Status.Clung > 0 ||
               std::ranges::any_of(bot.Mates(), [&](const ScpAgent* mate) { return mate->Status->Clung > 0 && bot.DistanceTo(mate->Feet()) < 1.5f; });
    }

    static float VaseStir(const Bot& bot)
    {
        const AnomalyNet* vase = bot.Find(AnomalyKind::Vase, [](const AnomalyNet&) { return true; });
        return vase ? static_cast<float>(vase->Param) / 255.0f : 0.0f;
    }

    void Swat(Bot& bot)
    {
        if (!_since)
            _since = bot.Now;
        // Two waits that shrink with skill: the reaction since a swat was first wanted, and the
        // pause since the last one. At skill 0 they are 0.55 and 1.1 seconds, at skill 1 they are
        // 0.15 and 0.7.
        if (bot.Now - *_since < Lerp(0.55f, 0.15f, bot.Skill) || bot.Now - _swatAt < Lerp(1.1f, 0.7f, bot.Skill))
            return;
        _swatAt = bot.Now;
        bot.Me->SmashRpc();
        bot.Log(fmt::format("swat ({} on it)", bot.Status.Clung));
    }

    std::optional<double> _since;    ///< Something has wanted a swat.
    double _swatAt = -10.0;
};

class PotlingLesson final : public Lesson
{
public:
    bool Chases(const Bot& bot, const AnomalyNet& potling) const override
    {
        const auto hunts = [&](const AnomalyNet& other) { return Hunts(bot, other); };
        // The potling asked about is itself part of the count, and must be hunting within 8 m too.
        return hunts(potling) && std::ranges::count_if(bot.Seen(AnomalyKind::Potling), hunts) >= PotlingTraits::ClingLimit;
    }

    /// In the middle of them: away from one alone leads to the others.
    Vec3 DangerOf(const Bot& bot, const AnomalyNet&) const override
    {
        Vec3 sum = Zero;
        float count = 0.0f;
        for (const AnomalyNet& potling : bot.Seen(AnomalyKind::Potling))
            if (Hunts(bot, potling))
            {
                sum += potling.Position();
                ++count;
            }
        // Needs at least one potling that Hunts accepts, which a true answer from Chases ensures;
        // otherwise count would be zero.
        return sum / count;
    }

private:
    static bool Hunts(const Bot& bot, const AnomalyNet& potling)
    {
        return potling.State == PotlingTraits::Hunting && bot.DistanceTo(potling.Position()) < 8.0f;
    }
};

const bool Learned = Lessons::Add<VaseLesson>(AnomalyKind::Vase) && Lessons::Add<PotlingLesson>(AnomalyKind::Potling);

}

}
