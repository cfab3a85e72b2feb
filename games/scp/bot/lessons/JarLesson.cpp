#include <fmt/format.h>

#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/site/SitePath.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp
{

using namespace Platform::Logic::Flat;

namespace
{

/// Go and warm up while there is still time for the way. Flares drive clouds off; without one, run.
class JarLesson final : public Lesson
{
public:
    void React(Bot& bot) override
    {
        const SiteCell* cell = bot.Map().CellAt(bot.Feet);
        if (!cell || JarTraits::Heated(*cell))
            return;
        for (const AnomalyNet& cloud : bot.Seen(AnomalyKind::Chill))
            if (cloud.State != ChillTraits::Forming && MeetCloud(bot, cloud))
                return;
    }

    bool Urgent(Bot& bot) override { return bot.Is(Job::Warm) ? StayWarm(bot) : GoAndWarmUp(bot); }

private:
    // Percent
    static constexpr int Warm = 12, Cool = 35, Freezing = 87;
    static constexpr float ArrivesBelow = 85.0f, FinishesBelow = 92.0f;

    static constexpr float WalkSpeed = 4.8f;                ///< Metres a second.
    static constexpr uint8_t ClearFog = 47;                 ///< Out of 255.
    static constexpr double FlareEvery = 2.0, Patience = 3.0;

    // Clouds

    /// True when it settles how the bot moves.
    bool MeetCloud(Bot& bot, const AnomalyNet& cloud)
    {
        const Vec3 at = cloud.Position();
        const float away = bot.DistanceTo(at), radius = std::max(static_cast<float>(cloud.Param) / 100.0f, 1.0f) * ChillTraits::Radius;
        const bool seeks = cloud.State == ChillTraits::Seeking, hasFlares = bot.Status.Flares > 0;
        if (hasFlares && bot.Now - _flareAt > FlareEvery && (away <= radius + 0.8f || (away <= radius + 2.9f && seeks && bot.Skill > 0.35f)))
        {
            LightFlare(bot, "a cloud");
            return true;
        }
        if (away < radius + 2.0f || (seeks && hasFlares && away < 9.0f))
        {
            bot.BackAwayFrom(at, true);
            return true;
        }
        if (!seeks || away >= 9.0f || (!bot.Is(Job::None) && !bot.Is(Job::Warm) && !InTheWay(bot, at)))
            return false;
        return TakeShelter(bot, at);
    }

    /// In clear air, where clouds don't follow.
    bool TakeShelter(Bot& bot, const Vec3& cloud)
    {
        if (bot.Session.FogAt(bot.Feet) < JarTraits::Thin || bot.Now < _warmRepick)
            return false;
        _shelterFrom = cloud;
        _shelterUntil = bot.Now + 15.0;
        GoTo(bot, WarmSpot(bot, bot.Feet, cloud), "a cloud and no flare");
        return true;
    }

    static bool InTheWay(const Bot& bot, const Vec3& cloud)
    {
        return DistanceXZ(cloud, bot.Goal) < bot.DistanceTo(bot.Goal) &&
               std::abs(DeltaAngle(HeadingOf(cloud - bot.Feet), HeadingOf(bot.Goal - bot.Feet))) < 60.0f;
    }

    static bool CloudComing(const Bot& bot, float range)
    {
        return bot.Find(AnomalyKind::Chill, [&](const AnomalyNet& cloud)
        {
            return cloud.State == ChillTraits::Seeking && bot.DistanceTo(cloud.Position()) <= range;
        }) != nullptr;
    }

    void LightFlare(Bot& bot, const char* why)
    {
        _flareAt = bot.Now;
        bot.Me->FlareRpc();
        bot.Log(fmt::format("flare ({})", why));
    }

    static bool FlareNear(const Bot& bot, const Vec3& p, float reach)
    {
        return std::ranges::any_of(bot.Session.Flares, [&](const FlareNet& flare)
        {
            return flare.Until > bot.Session.Elapsed() && DistanceXZ(flare.Position(), p) <= reach;
        });
    }

    // Warmth

    bool StayWarm(Bot& bot)
    {
        const bool sheltered = _shelterFrom && bot.Now < _shelterUntil && CloudComing(bot, 14.0f);
        if (bot.Status.Cold <= Warm && !sheltered)
        {
            bot.Drop();
            _shelterFrom.reset();
            return false;
        }
        const bool inFog = bot.Session.FogAt(bot.Feet) >= JarTraits::Thin;
        if (bot.Status.Cold > Freezing && inFog && bot.Status.Flares > 0 && !FlareNear(bot, bot.Feet, 2.5f) && bot.Now - _flareAt > FlareEvery)
        {
            LightFlare(bot, "freezing");
            bot.Begin(Job::Warm, bot.Feet);
        }
        else if (bot.Now >= _warmRepick && bot.Session.FogAt(bot.Goal) >= JarTraits::Thin && !FlareNear(bot, bot.Goal, 3.0f))
            GoTo(bot, WarmSpot(bot, bot.Feet, std::nullopt), "fog over the warm spot");
        return true;
    }

    void GoTo(Bot& bot, const Vec3& spot, const char* why)
    {
        _warmRepick = bot.Now + Patience;
        if (bot.Is(Job::Warm) && DistanceXZ(bot.Goal, spot) < 3.0f)
            return;
        bot.Begin(Job::Warm, spot);
        bot.Log(why);
    }

    /// While it can still get there. What it is about may be finished first, if there is time for both ways.
    bool GoAndWarmUp(Bot& bot)
    {
        const auto cold = static_cast<float>(bot.Status.Cold);
        const int threshold = RoundToInt(Lerp(66.0f, 46.0f, bot.Skill));
        if (bot.Session.FogAt(bot.Feet) < JarTraits::Thin || bot.Status.Cold < std::min(threshold, Cool) || bot.Now < _warmCheck)
            return false;
        _warmCheck = bot.Now + 1.0;
        const Vec3 spot = WarmSpot(bot, bot.Feet, std::nullopt);
        const float rate = std::max(bot.Session.FogAt(bot.Feet), 0.5f) * JarTraits::ColdRate(bot.Spec()) * 1.15f, way = Secs(bot, bot.Feet, spot);
        if (bot.Status.Cold < threshold && (std::isinf(way) || rate * way + cold < ArrivesBelow))
            return false;
        if (!bot.Is(Job::None) && cold <= 79.0f)
        {
            const float toGoal = Secs(bot, bot.Feet, bot.Goal);
            if (toGoal < 12.0f && rate * (toGoal + Secs(bot, bot.Goal, WarmSpot(bot, bot.Goal, std::nullopt)) + 2.0f) + cold < FinishesBelow)
                return false;
        }
        bot.Begin(Job::Warm, spot);
        bot.Log(fmt::format("cold {}: to warm up", cold));
        return true;
    }

    static float Distance(const Bot& bot, const Vec3& from, const Vec3& to)
    {
        const auto planned = [&](int door) { return bot.Session.LeadsThrough(door); };
        return bot.Session.Paths()->Distance(from, to, planned, SitePath::WholeMap);
    }
    static float Secs(const Bot& bot, const Vec3& from, const Vec3& to) { return Distance(bot, from, to) / WalkSpeed; }

    /// A burning flare, or the nearest clear air; not where a cloud is nearer than the bot.
    static Vec3 WarmSpot(const Bot& bot, const Vec3& from, const std::optional<Vec3>& away)
    {
        const auto beyond = [&](const Vec3& p) { return away && DistanceXZ(p, *away) < DistanceXZ(p, from); };
        for (const FlareNet& flare : bot.Session.Flares)
            if (const Vec3 at = flare.Position(); flare.Until > bot.Session.Elapsed() + 4.0f && DistanceXZ(at, from) <= 12.0f && !beyond(at))
                return at + Right * 0.6f;

        std::vector<Vec3> spots{bot.Map().Spawns[0]};
        for (const SiteCell& cell : bot.Map().Cells)
            if (cell.Index >= bot.Session.Fog.Count() || bot.Session.Fog[cell.Index] <= ClearFog)
                spots.push_back(bot.Map().NearestFloor(cell.Center()));
        if (std::ranges::any_of(spots, [&](const Vec3& p) { return !beyond(p); }))
            std::erase_if(spots, beyond);
        std::ranges::stable_sort(spots, {}, [&](const Vec3& p) { return DistanceXZ(p, from); });
        spots.resize(std::min<size_t>(spots.size(), 4));
        return *std::ranges::min_element(spots, {}, [&](const Vec3& p) { return Distance(bot, from, p); });
    }

    double _flareAt = -10.0, _warmRepick = 0.0, _warmCheck = 0.0;
    std::optional<Vec3> _shelterFrom;    ///< A cloud.
    double _shelterUntil = 0.0;
};

const bool Learned = Lessons::Add<JarLesson>(AnomalyKind::Jar);

}

}
