/*
 * Keeps cast shadows away from a drifting shroud. Wanted refuses the flashlight when its beam
 * would throw a mate's shadow near one, and Chases makes the bot move off when its own shadow
 * comes near. Both measure with Shadows::Gap, through the doors that are open now.
 */
#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/site/Shadows.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Keep your shadow off it, and your flashlight off mates whose shadow would reach it.
class ShroudLesson final : public Lesson
{
public:
    Lights Wanted(const Bot& bot, bool isDark) override { return {isDark && !ThrowsShadowOnShroud(bot), false}; }

    bool Chases(const Bot& bot, const AnomalyNet& shroud) const override
    {
        const float away = bot.DistanceTo(shroud.Position());
        // Within 3.2 m it is a danger whatever the shadows do. From there to 9 m it is one only if
        // the bot's own shadow comes near it.
        return shroud.State == ShroudTraits::Drifting && (away < 3.2f || (away < 9.0f && MyShadowNear(bot, shroud.Position())));
    }

private:
    static bool MyShadowNear(const Bot& bot, const Vec3& at)
    {
        std::vector<ShadowLight> beams;
        // Mates whose light is off throw no shadow of the bot, so only lit beams are collected.
        for (const ScpAgent* mate : bot.Mates())
            if (mate->Status->Light())
                beams.push_back({mate->UserId(), mate->Feet() + Up * 1.6f, mate->Status->LookDegrees()});
        const auto open = [&](int door) { return bot.DoorOpen(door); };
        std::vector<CastShadow> cast;
        Shadows::Of(bot.Map(), open, bot.Clock.Light, bot.Me->UserId(), bot.Feet, beams, cast);
        const auto isNear = [&](const CastShadow& shadow) { return Shadows::Gap(shadow, at, ShroudTraits::Radius, bot.Map(), open) < 1.2f; };
        return std::ranges::any_of(cast, isNear);
    }

    static bool ThrowsShadowOnShroud(const Bot& bot)
    {
        const auto open = [&](int door) { return bot.DoorOpen(door); };
        // The beam is worked out as if the light were on, whether it is or not. Otherwise
        // switching it off would remove the reason for keeping it off, and it would flicker.
        for (const ScpAgent* mate : bot.Mates())
            if (const auto shadow = Shadows::FromBeam(bot.Map(), open, bot.Eye(), bot.Status.LookDegrees(), mate->Feet()))
                for (const AnomalyNet& shroud : bot.Seen(AnomalyKind::Shroud))
                    if (shroud.State == ShroudTraits::Drifting &&
                        Shadows::Gap(*shadow, shroud.Position(), ShroudTraits::Radius, bot.Map(), open) < 2.0f)
                        return true;
        return false;
    }
};

const bool Learned = Lessons::Add<ShroudLesson>(AnomalyKind::Shroud);

}

}
