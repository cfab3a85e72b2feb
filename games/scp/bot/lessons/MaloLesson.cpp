/*
 * Keeps exposure in bounds by switching the phone, and turns the bot's look aside once exposure
 * has reached the level of visions. React decides on the phone and spaces its switches by
 * _phoneAt, while Act reads the same exposure but touches nothing but the look.
 */
#include <fmt/format.h>

#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "platform/core/LaunchArgs.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Switch the phone off before its photos come too close, and on again to be found. With visions, look elsewhere.
class MaloLesson final : public Lesson
{
public:
    void React(Bot& bot) override
    {
        if (_staysOn || bot.Now - _phoneAt < Lerp(2.5f, 1.0f, bot.Skill))
            return;
        const auto exposure = static_cast<float>(bot.Status.Exposure);
        // Two thresholds keep the phone from flickering: at skill 0.5 it goes off at exposure 61
        // and comes on again at 15.
        const bool off = bot.Status.PhoneOff() ? exposure > Lerp(8.0f, 22.0f, bot.Skill) : exposure >= Lerp(72.0f, 50.0f, bot.Skill);
        if (off == bot.Status.PhoneOff())
            return;
        _phoneAt = bot.Now;
        bot.Me->PhoneRpc(!off);
        bot.Log(fmt::format("phone {} at exposure {}", off ? "off" : "on", exposure));
    }

    void Act(Bot& bot) override
    {
        if (static_cast<float>(bot.Status.Exposure) < MaloTraits::Visions)
            return;
        for (const AnomalyNet& figure : bot.Seen(AnomalyKind::Malo))
            if (!bot.Hands->Look && bot.DistanceTo(figure.Position()) <= 15.0f)
                bot.Hands->Look = bot.Aside(figure.Position(), {54.0f, 75.0f, 120.0f});
    }

private:
    const bool _staysOn = Platform::LaunchArgs::Has("-zuvo-bot-phone-on");
    double _phoneAt = -10.0;
};

const bool Learned = Lessons::Add<MaloLesson>(AnomalyKind::Malo);

}

}
