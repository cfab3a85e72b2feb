/*
 * Guards the bot against dots on mirrors and lets it smash the mirrors they sit on. React records
 * which dots are in sight and screams at a creeping one; Chance picks a mirror from those records
 * or checks the one already chosen; Act smashes it on arrival, then turns the look away if nothing
 * else has claimed it. With _stares set, React and Chance do nothing and the look goes to the
 * nearest dot.
 */
#include <fmt/format.h>

#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "platform/core/LaunchArgs.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Don't look at the dots. Scream at one that creeps up, and smash its mirror from the far end.
class ReflectionLesson final : public Lesson
{
public:
    // A dark dot close by keeps the light off, unless the bot is set to stare.
    Lights Wanted(const Bot& bot, bool isDark) override { return {isDark && (_stares || !DarkDotNear(bot, 7.0f)), false}; }

    void React(Bot& bot) override
    {
        if (_stares)
            return;
        SeeDots(bot);
        Shout(bot);
    }

    bool Chance(Bot& bot) override { return !_stares && (bot.Is(Job::Mirror) ? KeepOn(bot) : MirrorChoice(bot)); }

    void Act(Bot& bot) override
    {
        if (bot.Is(Job::Mirror))
            SmashMirror(bot);
        if (!bot.Hands->Look)
            bot.Hands->Look = _stares ? AtNearestDot(bot) : AwayFromDots(bot);
    }

private:
    static constexpr Bot::Sight Dot{36.0f, 65.0f, 110.0f};

    struct Notice
    {
        // First is when the dot was noticed and Last when it was still a concern; AwayFromDots
        // measures its reaction time from First.
        double First, Last;
    };

    /// None when the dot is on no mirror.
    static const SiteMirror* MirrorOf(const Bot& bot, const AnomalyNet& dot)
    {
        // Ref is used as an index into the mirrors, so it is checked against their count first.
        // Callers must test for null.
        return dot.Ref < bot.Map().Mirrors.size() ? &bot.Map().Mirrors[dot.Ref] : nullptr;
    }
    static bool DotOn(const Bot& bot, int mirror)
    {
        return bot.Find(AnomalyKind::Reflection, [mirror](const AnomalyNet& dot) { return dot.Ref == mirror; }) != nullptr;
    }
    static bool DarkDotNear(const Bot& bot, float range)
    {
        return bot.Find(AnomalyKind::Reflection, [&](const AnomalyNet& dot)
        {
            const SiteMirror* mirror = MirrorOf(bot, dot);
            return dot.State == ReflectionTraits::Dark && mirror && mirror->Faces(bot.Feet, 0.1f) && bot.DistanceTo(mirror->Center) <= range;
        }) != nullptr;
    }

    void SeeDots(const Bot& bot)
    {
        // Keeps the latest time each dot was in view, for MirrorChoice to judge how fresh the
        // sight is. The ray ends 0.05 in front of the glass rather than on it.
        for (const AnomalyNet& dot : bot.Seen(AnomalyKind::Reflection))
            if (const SiteMirror* mirror = MirrorOf(bot, dot); mirror && dot.State != ReflectionTraits::Dark &&
                bot.DistanceTo(dot.Position()) <= 9.0f && bot.IsInView(dot.Position(), 55.0f) &&
                bot.CanSee(dot.Position() + mirror->Normal * 0.05f, 0.0f))
                _seenAt[dot.Id] = bot.Now;
    }

    void Shout(Bot& bot)
    {
        const float reach = Lerp(3.5f, 6.0f, bot.Skill);
        const auto creepsUp = [&](const AnomalyNet& dot)
        {
            const SiteMirror* mirror = MirrorOf(bot, dot);
            // No scream at the dot whose mirror the bot is on its way to smash.
            return dot.State == ReflectionTraits::Creeping && mirror && mirror->Faces(bot.Feet, 0.15f) && bot.DistanceTo(dot.Position()) <= reach &&
                   !(bot.Is(Job::Mirror) && _mirror == dot.Ref);
        };
        // At least 6 seconds lie between two screams, whichever dot they are for.
        const AnomalyNet* dot = bot.Now - _shoutAt < 6.0 ? nullptr : bot.Find(AnomalyKind::Reflection, creepsUp);
        if (!dot)
            return;
        _shoutAt = bot.Now;
        bot.Me->ScreamRpc();
        bot.Log(fmt::format("shout at the dot on mirror {}", dot->Ref));
    }

    // Smashing

    bool KeepOn(Bot& bot)
    {
        // A mirror not reached within 8 seconds is given up, and no other is chosen for 20
        // seconds, or the bot would pick the same one at once.
        const bool takesTooLong = bot.Now - bot.Since > 8.0;
        if (takesTooLong)
            _skipUntil = bot.Now + 20.0;
        // The job also ends when the mirror is broken, its dot has left, or the bot has dots in
        // its own eyes.
        if (takesTooLong || bot.Session.MirrorBroken(_mirror) || !DotOn(bot, _mirror) || bot.Status.Dots > 0)
            bot.Drop();
        return bot.Is(Job::Mirror);
    }

    bool MirrorChoice(Bot& bot)
    {
        // A bot below skill 0.5 that carries fuses leaves mirrors alone.
        if (bot.Status.Dots > 0 || bot.Now < _skipUntil || (bot.Status.Fuses > 0 && bot.Skill < 0.5f))
            return false;
        const auto mayBeSmashed = [&](const AnomalyNet& dot)
        {
            const SiteMirror* mirror = MirrorOf(bot, dot);
            const auto seen = _seenAt.find(dot.Id);
            // The dot must have been seen within the last 5 seconds. The null test on mirror has
            // to stand before the uses of it further on.
            return dot.State != ReflectionTraits::Fleeing && dot.State != ReflectionTraits::Dark && seen != _seenAt.end() &&
                   bot.Now - seen->second <= 5.0 && mirror && !mirror->Specimen && !bot.Session.MirrorBroken(mirror->Id) &&
                   mirror->Faces(bot.Feet, 0.1f);
        };
        const AnomalyNet* nearest = bot.Nearest(AnomalyKind::Reflection, Lerp(4.5f, 7.0f, bot.Skill), mayBeSmashed);
        if (!nearest)
            return false;
        // No null check is needed here, as mayBeSmashed rejected dots without a mirror.
        const SiteMirror& mirror = *MirrorOf(bot, *nearest);
        // The blow goes to the end away from the dot: with a half width of 1.0 and the dot at 0.3,
        // _far is -0.85. A mirror narrower than the margin gives 0, its middle.
        const float end = std::max(mirror.HalfWidth - 0.15f, 0.0f);
        _far = mirror.Across(nearest->Position()) >= 0.0f ? -end : end;
        _mirror = mirror.Id;
        bot.Begin(Job::Mirror, bot.Map().NearestFloor(mirror.Center + mirror.Normal + mirror.Along * _far));
        bot.Log(fmt::format("dot on mirror {}: to smash it", _mirror));
        return true;
    }

    void SmashMirror(Bot& bot)
    {
        // Until the bot is within 0.45 of its goal, the look and the walk stay untouched.
        if (bot.DistanceTo(bot.Goal) > 0.45f)
            return;
        bot.LookAt(bot.Map().Mirrors[static_cast<size_t>(_mirror)].At(_far));
        bot.Hands->Move = Zero;
        if (bot.Now - _smashAt < 0.6)
            return;
        _smashAt = bot.Now;
        // Keeps MirrorChoice from starting on another mirror for 1.5 seconds after the blow.
        _skipUntil = bot.Now + 1.5;
        bot.Me->SmashRpc();
        bot.Drop();
        bot.Log(fmt::format("smash mirror {}", _mirror));
    }

    // Looking away

    /// It takes a moment to notice one. With dots in the eyes already, no mirror is safe to look at.
    std::optional<float> AwayFromDots(const Bot& bot)
    {
        std::optional<float> look;
        const float reach = ReflectionTraits::GazeReach(bot.Spec()) + 1.5f;
        for (const AnomalyNet& dot : bot.Seen(AnomalyKind::Reflection))
        {
            const SiteMirror* mirror = MirrorOf(bot, dot);
            if (dot.State == ReflectionTraits::Dark || !mirror || !mirror->Faces(bot.Feet, 0.2f) || bot.DistanceTo(dot.Position()) > reach)
                continue;
            const std::optional<float> away = bot.Aside(dot.Position(), Dot);
            if (!away)
                continue;
            // A known dot keeps its First, since try_emplace leaves an existing entry alone. At
            // skill 0.5 the bot looks away once 0.525 seconds have passed since then.
            Notice& notice = _noticed.try_emplace(dot.Id, bot.Now, bot.Now).first->second;
            notice.Last = bot.Now;
            if (!look && bot.Now - notice.First >= Lerp(0.7f, 0.35f, bot.Skill))
                look = away;
        }
        // A dot out of concern for up to 1.5 seconds stays noticed, so a short glance elsewhere
        // doesn't start the reaction time anew.
        std::erase_if(_noticed, [&](const auto& entry) { return bot.Now - entry.second.Last > 1.5; });
        // The mirrors themselves matter only with dots in the eyes, from the stage SpreadFrom on,
        // and when no dot has settled the look.
        if (look || bot.Status.Dots == 0 || bot.Spec().Stage < ReflectionTraits::SpreadFrom)
            return look;
        // The pane is the point of the mirror level with the bot's feet along its width. The first
        // mirror that yields a heading wins, not the nearest.
        for (const SiteMirror& mirror : bot.Map().Mirrors)
            if (const Vec3 pane = mirror.At(mirror.Across(bot.Feet)); !look && bot.DistanceTo(pane) <= 4.0f && mirror.Faces(bot.Feet, 0.2f) &&
                !bot.Session.MirrorBroken(mirror.Id))
                look = bot.Aside(pane, Dot);
        return look;
    }

    static std::optional<float> AtNearestDot(const Bot& bot)
    {
        const auto isBefore = [&](const AnomalyNet& dot)
        {
            const SiteMirror* mirror = MirrorOf(bot, dot);
            return dot.State != ReflectionTraits::Dark && mirror && mirror->Faces(bot.Feet, 0.3f);
        };
        // Uses the plain gaze reach, without the margin of 1.5 that AwayFromDots adds.
        const AnomalyNet* dot = bot.Nearest(AnomalyKind::Reflection, ReflectionTraits::GazeReach(bot.Spec()), isBefore);
        return dot ? std::optional(HeadingOf(dot->Position() - bot.Feet)) : std::nullopt;
    }

    const bool _stares = Platform::LaunchArgs::Has("-zuvo-bot-stare");    ///< Does everything wrong, to see what comes of it.
    std::map<int, double> _seenAt;                                        ///< Dots.
    std::map<int, Notice> _noticed;
    double _shoutAt = -10.0, _smashAt = -10.0, _skipUntil = 0.0;
    int _mirror = -1;                                                     ///< To be smashed,
    float _far = 0.0f;                                                    ///< from there along it.
};

const bool Learned = Lessons::Add<ReflectionLesson>(AnomalyKind::Reflection);

}

}
