/*
 * Keeps a bot dark, and quiet at night, and hides it in a wardrobe from hunting or searching
 * staff. Urgent picks the wardrobe and begins the walk, Act steps in on arrival, and React decides
 * when to come out again. Going in and coming out share Hide and its time stamp, _hideAt.
 */
#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp
{

namespace Flat = Platform::Logic::Flat;

namespace
{

/// Harmless by day. At night be quiet and dark, and sit out a hunt in a wardrobe.
class StaffLesson final : public Lesson
{
public:
    Lights Wanted(const Bot&, bool) override { return {false, false}; }

    bool Chases(const Bot& bot, const AnomalyNet& staff) const override
    {
        return staff.State == StaffTraits::Hunting && bot.DistanceTo(staff.Position()) < 9.0f;
    }

    void React(Bot& bot) override
    {
        // Or-ed in, so that a Hush already set stays. A bot that flees is not hushed here.
        bot.Hush |= IsNight(bot) && !bot.Is(Job::Flee);
        if (!bot.Status.Hidden())
        {
            _calmSince.reset();
            return;
        }
        if (HuntingStaff(bot, 14.0f))
            _calmSince.reset();
        else if (!_calmSince)
            _calmSince = bot.Now;
        // Calm means four seconds in a row with no hunting or searching staff within 14 m; one
        // that comes near starts the count again.
        const bool calm = _calmSince && bot.Now - *_calmSince > 4.0;
        // Besides calm, the end of the night or 25 seconds inside bring the bot out, even with
        // staff still near.
        if (bot.Now - _hideAt > 1.0 && (calm || !IsNight(bot) || bot.Now - _hideAt > LongestHiding))
            Hide(bot, "out of the wardrobe");
    }

    bool Urgent(Bot& bot) override
    {
        if (bot.Status.Hidden())
        {
            bot.Drop();
            return true;
        }
        const AnomalyNet* hunter = IsNight(bot) ? HuntingStaff(bot, 10.0f) : nullptr;
        const HideSpot* best = nullptr;
        for (const HideSpot& spot : bot.Map().HideSpots)
        {
            const float away = bot.DistanceTo(spot.Front);
            // The first spot must be within 7 m, later ones nearer than the best so far. The bot
            // must also be nearer to it than the staff: a wardrobe 5 m from the bot but 4 m from
            // the hunter is passed over. Without a hunter no spot fits, and the job is dropped
            // below.
            if (hunter && away < (best ? bot.DistanceTo(best->Front) : 7.0f) && away < Flat::DistanceXZ(hunter->Position(), spot.Front))
                best = &spot;
        }
        if (best && (!bot.Is(Job::Hide) || _spot != best))
        {
            _spot = best;
            bot.Begin(Job::Hide, best->Front);
        }
        if (!best)
            bot.Drop(Job::Hide);
        return best != nullptr;
    }

    void Act(Bot& bot) override
    {
        // Urgent sets _spot before it begins Job::Hide, so the pointer is set here. It points into
        // the map's own list.
        if (bot.Is(Job::Hide) && bot.Now - _hideAt > 1.0 && bot.DistanceTo(_spot->Position) < 1.35f)
            Hide(bot, "into a wardrobe");
    }

private:
    static constexpr double LongestHiding = 25.0;

    static bool IsNight(const Bot& bot) { return bot.Clock.Blackout && !bot.State.Charging(); }

    static const AnomalyNet* HuntingStaff(const Bot& bot, float within)
    {
        return bot.Find(AnomalyKind::Staff, [&](const AnomalyNet& staff)
        {
            return (staff.State == StaffTraits::Hunting || staff.State == StaffTraits::Searching) && bot.DistanceTo(staff.Position()) < within;
        });
    }

    void Hide(Bot& bot, const char* what)
    {
        _hideAt = bot.Now;
        bot.Me->HideRpc();
        bot.Drop(Job::Hide);
        bot.Log(what);
    }

    const HideSpot* _spot = nullptr;
    double _hideAt = -10.0;
    std::optional<double> _calmSince;
};

const bool Learned = Lessons::Add<StaffLesson>(AnomalyKind::Staff);

}

}
