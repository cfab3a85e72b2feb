#include "games/scp/bot/Lesson.h"
#include "games/scp/bot/lessons/Company.h"
#include "games/scp/bot/lessons/Glances.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Eyes on it, always. Blink only while a mate has it in view. Beside people a bot stays and holds it until they are past.
class SculptureLesson final : public Lesson
{
public:
    /// In a lamp's flicker nobody sees it without a light of their own.
    Lights Wanted(const Bot& bot, bool isDark) override { return {isDark || (_seenSince && bot.Companion()), false}; }

    void Meet(Bot& bot, const AnomalyNet& statue) override
    {
        const Vec3 at = statue.Position();
        _through.reset();
        if (statue.State == SculptureTraits::Contained || bot.DistanceTo(at) > WatchReach || !bot.CanSee(at, SculptureTraits::SeenHeight))
        {
            _seenSince.reset();
            return;
        }
        if (!_seenSince)
        {
            _seenSince = bot.Now;
            _glances.Begin(bot.Now, bot.Skill);
        }
        if (bot.Companion() && WatchersBefore(bot, at) < EyesToHold)
            HoldFrom(bot, at);
        if (bot.Now - *_seenSince < Lerp(1.4f, 0.3f, bot.Skill) || _glances.Stray(bot.Now, bot.Skill))
            return;
        if (bot.Status.Blink <= DryEyes && bot.Now >= _nextBlink && TeammateWatching(bot, at))
        {
            _nextBlink = bot.Now + 1.5;
            bot.Me->BlinkRpc();
        }
        bot.LookAt(at);
    }

    /// Whoever is alone has no eyes but their own, and a door that shuts lets it loose.
    bool Chance(Bot& bot) override
    {
        if (_through)
        {
            bot.Take(Job::Hold, *_through);
            return true;
        }
        bot.Drop(Job::Hold);
        const bool isFree = bot.Status.Fuses == 0 && !bot.State.GateOpen && !bot.Freeze;
        return Join(bot, isFree ? bot.Companion() : std::nullopt, bot.Is(Job::Regroup) ? Beside : Apart);
    }

private:
    static constexpr float Beside = 3.0f, Apart = 6.0f;    ///< Metres from the person whose eyes it spares.
    static constexpr float WatchReach = 40.0f;
    static constexpr int DryEyes = 34;
    static constexpr float BlinkApart = 4.5f;    ///< Metres. In a blink it comes nearly that much closer.
    static constexpr int EyesToHold = 2;         ///< One pair blinks while the other looks.

    /// Within the same walls.
    void HoldFrom(Bot& bot, const Vec3& at)
    {
        const bool isThroughDoor = !bot.Map().ClearLine(bot.Eye(), ChestOf(at), [](int) { return false; });
        _through = isThroughDoor ? std::optional(at) : std::nullopt;
        if (bot.DistanceTo(at) < BlinkApart)
            bot.BackAwayFrom(at, false);
        else
            bot.Freeze = !isThroughDoor;
    }

    static Vec3 ChestOf(const Vec3& statue) { return statue + Up * SculptureTraits::SeenHeight; }
    static bool TeammateWatching(const Bot& bot, const Vec3& at)
    {
        return std::ranges::any_of(bot.Mates(), [&](const ScpAgent* mate) { return bot.Session.IsWatching(*mate, ChestOf(at)); });
    }
    /// Those bots that hold it rather than this one.
    static int WatchersBefore(const Bot& bot, const Vec3& at)
    {
        const auto comesFirst = [&](const ScpAgent* mate)
        { return !Platform::BotCompany::IsPerson(*mate->Player()) && mate->ObjectId() < bot.Me->ObjectId(); };
        return static_cast<int>(std::ranges::count_if(bot.Mates(), [&](const ScpAgent* mate)
        { return comesFirst(mate) && bot.Session.IsWatching(*mate, ChestOf(at)); }));
    }

    std::optional<double> _seenSince;
    std::optional<Vec3> _through;    ///< Where it is, when it is seen through a door.
    Glances _glances{{5.0f, 12.0f, 1.1f, 0.35f}};
    double _nextBlink = 0.0;
};

const bool Learned = Lessons::Add<SculptureLesson>(AnomalyKind::Sculpture);

}

}
