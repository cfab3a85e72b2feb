/*
 * Handles the yarn by its state: a bot answers one that asks, backs away from one that plays or is
 * hostile, and wants light in a cell that one has darkened. Chance fetches a cupcake when the
 * battery is low. Both the answer and the cupcake are left to people nearby through IsPeoples,
 * each with its own test of who wants it.
 */
#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp
{

using Platform::BotCompany;
using Platform::Logic::Flat::DistanceXZ;

namespace
{

/// Answer it once, never twice, and get away from its music. It pays with a cupcake, which charges the flashlight. People beside it come
/// first: a bot answers only when the time is nearly up.
class YarnLesson final : public Lesson
{
public:
    Lights Wanted(const Bot& bot, bool isDark) override
    {
        const SiteCell* cell = bot.Map().CellAt(bot.Feet);
        // Ref is compared with the index of the bot's cell; outside any cell nothing counts as
        // darkened.
        const auto darkens = [&](const AnomalyNet& yarn) { return yarn.State == YarnTraits::Dark && cell && yarn.Ref == cell->Index; };
        return {isDark || bot.Find(AnomalyKind::Yarn, darkens), false};
    }

    void React(Bot& bot) override
    {
        for (const AnomalyNet& yarn : bot.Seen(AnomalyKind::Yarn))
            React(bot, yarn);
    }

    bool Chance(Bot& bot) override
    {
        const bool fetches = !bot.State.GateOpen && bot.Status.Battery <= 49;
        const ItemNet* cupcake = fetches ? bot.Nearest(ItemKind::Cupcake, 20.0f) : nullptr;
        const auto isHungry = [](const ScpPlayerNet& person) { return person.Battery < 90; };
        // A person within 6 m of the cupcake whose battery is below 90 has first claim, and the
        // bot gives up the job even if it is on its way.
        if (!cupcake || IsPeoples(bot, cupcake->Position(), isHungry))
        {
            bot.Drop(Job::Cupcake);
            return false;
        }
        bot.Take(Job::Cupcake, cupcake->Position(), cupcake->Id);
        return true;
    }

private:
    static constexpr float Close = 3.2f;
    static constexpr int LastMoment = 8;    ///< Tenths of a second that are left to answer.

    /// Whether a person near there wants it.
    template <typename Wants>
    static bool IsPeoples(const Bot& bot, const Vec3& place, const Wants& wants)
    {
        constexpr float Near = 6.0f;    // metres
        return std::ranges::any_of(bot.Mates(), [&](const ScpAgent* mate)
        { return BotCompany::IsPerson(*mate->Player()) && wants(mate->Status.Value()) && DistanceXZ(mate->Feet(), place) < Near; });
    }

    void React(Bot& bot, const AnomalyNet& yarn)
    {
        const Vec3 at = yarn.Position();
        const float away = bot.DistanceTo(at), reach = YarnTraits::BlastReach(bot.Spec()) + 2.5f;
        if (yarn.State == YarnTraits::Asking && away < Close)
            return Answer(bot, yarn);
        // Reached only when this yarn isn't asking close by, so the next question starts a fresh
        // reaction time.
        _askedSince.reset();
        // Param depends on the state: here it holds the notes and the birthday bit, while in
        // Answer it is the time left.
        const int notes = yarn.Param & ~YarnTraits::BirthdayBit;
        if (yarn.State == YarnTraits::Hostile && away < 10.0f)
            bot.BackAwayFrom(at, true);
        else if (yarn.State == YarnTraits::Playing && away < reach && (yarn.Param & YarnTraits::BirthdayBit) == 0)
        {
            // The bot runs in the nearer half of the reach or after more than two notes, and walks
            // otherwise.
            bot.BackAwayFrom(at, away < reach / 2.0f || notes > 2);
            bot.Shun(at);
        }
    }

    void Answer(Bot& bot, const AnomalyNet& yarn)
    {
        // Comes before Freeze, so that a bot which has answered is free to walk off.
        if (bot.Status.Answered())
            return bot.BackAwayFrom(yarn.Position(), false);
        if (!_askedSince)
            _askedSince = bot.Now;
        bot.Freeze = true;
        bot.LookAt(yarn.Position());
        const auto mayAnswer = [](const ScpPlayerNet& person) { return !person.Answered(); };
        // With more than 0.8 seconds left, a person within 6 m who hasn't answered yet goes first.
        // _askedSince is already running, so this wait counts towards the reaction time below.
        if (yarn.Param > LastMoment && IsPeoples(bot, yarn.Position(), mayAnswer))
            return;
        // The reaction takes 1.4 seconds at skill 0 and 0.4 at skill 1. The second test keeps a
        // second between two answers, so one isn't sent twice before the status shows it.
        if (bot.Now - *_askedSince < 1.4f - bot.Skill || bot.Now - _answerAt <= 1.0)
            return;
        _answerAt = bot.Now;
        bot.Me->AnswerRpc();
        bot.Log("answered: I'm Eric");
    }

    std::optional<double> _askedSince;
    double _answerAt = -10.0;
};

const bool Learned = Lessons::Add<YarnLesson>(AnomalyKind::Yarn);

}

}
