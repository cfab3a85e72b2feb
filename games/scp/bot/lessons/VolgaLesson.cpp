/*
 * Gets a bot off the road when the car threatens it, and holds it still at a house while the car
 * waits there. Hear keeps what the events tell: whether this bot is the prey, and which house the
 * car waits before. Urgent uses both to choose between Job::Indoors and Job::Verge, and Act turns
 * the eyes aside from an open car door. The flashlight is refused on the road within 32 m of the
 * car.
 */
#include <fmt/format.h>

#include "games/scp/bot/Lesson.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/site/CellSteps.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// Off the road when it comes for you. Don't look into its open door, and stay inside while it waits before the house.
class VolgaLesson final : public Lesson
{
public:
    Lights Wanted(const Bot& bot, bool isDark) override
    {
        const auto isNear = [&](const AnomalyNet& car) { return bot.DistanceTo(car.Position()) < 32.0f; };
        return {isDark && !(OnRoad(bot, bot.Feet) && bot.Find(AnomalyKind::Volga, isNear)), false};
    }

    void Hear(Bot& bot, const SiteEventNet& event) override
    {
        switch (event.Kind)
        {
        case SiteEventKind::VolgaFollows:
        // An event that names somebody else clears the flag, since the car has then turned to
        // another.
        case SiteEventKind::VolgaCharges: _isPrey = bot.Me && event.Who == bot.Me->ObjectId(); break;
        case SiteEventKind::VolgaIdles:
            _isPrey = false;
            _house = event.Value.House();
            break;
        case SiteEventKind::VolgaGone:
        case SiteEventKind::VolgaBack:
            _isPrey = false;
            _house = -1;
            break;
        default: break;
        }
    }

    bool Urgent(Bot& bot) override
    {
        // Relies on the order of the states: those from Cruising to Idling count as the car being
        // about.
        const auto isAbout = [](const AnomalyNet& c) { return c.State >= VolgaTraits::Cruising && c.State <= VolgaTraits::Idling; };
        const AnomalyNet* car = bot.Find(AnomalyKind::Volga, isAbout);
        if (!car || bot.Map().Village->CellAt(bot.Feet) == bot.Map().Village->Start)
        {
            bot.Drop(Job::Verge);
            bot.Drop(Job::Indoors);
            return false;
        }
        // Staying in comes first; LeaveRoad is not even asked while it holds.
        return StayIndoors(bot, *car) || LeaveRoad(bot, *car);
    }

    void Act(Bot& bot) override
    {
        // A look that is already set is kept, so this one only fills a gap.
        for (const AnomalyNet& car : bot.Seen(AnomalyKind::Volga))
            if (!bot.Hands->Look && (car.Param & VolgaTraits::DoorBit) != 0 && bot.DistanceTo(car.Position()) <= 11.0f)
                bot.Hands->Look = bot.Aside(car.Position(), {57.0f, 75.0f, 120.0f});
    }

private:
    static constexpr float RoadSlack = 1.5f;
    static constexpr int VergeReach = 16;    ///< Steps.

    static bool OnRoad(const Bot& bot, const Vec3& p) { return bot.Map().OnRoad(p, RoadSlack); }

    bool StayIndoors(Bot& bot, const AnomalyNet& car) const
    {
        const VillagePlan& village = *bot.Map().Village;
        const VillageHouse* inside = village.HouseIn(bot.Feet);
        // Standing on the plot counts as well as being inside the house, as long as it isn't on
        // the road.
        const VillageHouse* house = inside ? inside : village.PlotOf(bot.Feet);
        if (car.State != VolgaTraits::Idling || _house < 0 || OnRoad(bot, bot.Feet) || !house || house->Id != _house)
        {
            bot.Drop(Job::Indoors);
            return false;
        }
        // The job is begun once for each stay, but Freeze is set on every call.
        if (!bot.Is(Job::Indoors))
            bot.Begin(Job::Indoors, bot.Feet);
        bot.Freeze = true;
        return true;
    }

    bool LeaveRoad(Bot& bot, const AnomalyNet& car)
    {
        const Vec3 at = car.Position();
        const float away = bot.DistanceTo(at);
        const bool silent = (car.Param & VolgaTraits::SilentBit) != 0, charges = car.State == VolgaTraits::Charging;
        // A silent car farther off than CloseNotice must be in view and in sight to count. One
        // that isn't silent is noticed at any distance.
        const bool noticed = away <= VolgaTraits::CloseNotice || !silent || (bot.IsInView(at, 55.0f) && bot.CanSee(at, 1.0f));
        const bool inLane = charges && away < 32.0f && bot.IsFacedFrom(at, car.YawDegrees(), 25.0f);
        // A charge at this bot counts even when unnoticed, while a car that merely follows must be
        // noticed first.
        const bool afterMe = _isPrey && (charges || (car.State == VolgaTraits::Following && noticed));
        const bool comes = car.State == VolgaTraits::Cruising && away < 26.0f && bot.IsFacedFrom(at, car.YawDegrees(), 40.0f);
        const bool waits = car.State == VolgaTraits::Idling && away < 16.0f;
        const bool alone = noticed && bot.Skill > 0.3f && (comes || waits) && AloneOnRoad(bot);
        if (OnRoad(bot, bot.Feet) && (afterMe || inLane || alone))
        {
            // Pushed on with every call while the bot is still on the road in danger, so the four
            // seconds run from the last such moment.
            _vergeUntil = bot.Now + 4.0;
            if (!bot.Is(Job::Verge))
            {
                bot.Begin(Job::Verge, Verge(bot, at));
                bot.Log(fmt::format("off the road: {} ({:.0f} m)", afterMe ? "it is after me" : inLane ? "in its lane" : "alone with it near", away));
            }
            return true;
        }
        // Once off the road the bot waits out the four seconds, and longer while the car is after
        // it or it stands in the lane of a charge. Fourteen seconds after the job began it is
        // dropped in any case.
        if (bot.Is(Job::Verge) && ((!afterMe && !inLane && bot.Now >= _vergeUntil) || bot.Now - bot.Since >= 14.0))
            bot.Drop();
        return bot.Is(Job::Verge);
    }

    static bool AloneOnRoad(const Bot& bot)
    {
        const auto isClose = [&](const ScpAgent* mate) { return bot.DistanceTo(mate->Feet()) <= VolgaTraits::LoneRadius(bot.Spec()); };
        // Where pairs are hunted too, one close mate still counts as being alone.
        return std::ranges::count_if(bot.Mates(), isClose) <= (VolgaTraits::HuntsPairs(bot.Spec()) ? 1 : 0);
    }

    /// The nearest floor beside the road, rather on the side away from the car.
    static Vec3 Verge(const Bot& bot, const Vec3& car)
    {
        const SiteMap& map = bot.Map();
        const std::vector<int> steps = TileSteps(map, bot.Feet, [&](int door) { return bot.DoorOpen(door); });
        Vec3 verge = bot.Feet;
        int lowest = std::numeric_limits<int>::max();
        for (size_t tile = 0; tile < steps.size(); ++tile)
        {
            const Vec3 at = map.CenterOf(static_cast<int>(tile));
            if (steps[tile] == 0 || steps[tile] > VergeReach || map.Tiles[tile] != Tile::Floor || OnRoad(bot, at))
                continue;
            // Floor on the car's side costs three steps more: 5 steps towards the car cost 8 and
            // lose to 7 steps away from it. On a tie the tile that comes first in the map stays.
            const int cost = steps[tile] + (glm::dot(car - bot.Feet, at - bot.Feet) > 0.0f ? 3 : 0);
            if (cost < lowest)
            {
                lowest = cost;
                verge = at;
            }
        }
        // Still the bot's own place if no floor beside the road is within 16 steps.
        return verge;
    }

    bool _isPrey = false;
    int _house = -1;    ///< Before which it waits.
    double _vergeUntil = 0.0;
};

const bool Learned = Lessons::Add<VolgaLesson>(AnomalyKind::Volga);

}

}
