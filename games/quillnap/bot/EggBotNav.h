#pragma once

#include <optional>
#include <vector>

#include "games/quillnap/bot/BotGround.h"
#include "games/quillnap/logic/map/PlotSpec.h"

namespace Zuvo::Games::Quillnap
{

using namespace Logic;

/// How a bot wants to get somewhere.
struct BotWay
{
    std::optional<Vec3> First{};    ///< A point to pass before all else.
    bool Direct = false;            ///< Straight, once out of the farm.
};

/// A bot's legs. A route is a few points that follow from the map: out of a farm by its gate, up the avenue, over the north line on
/// the road, through portals. What stands in between is walked around as it comes; a bot that gets no further steps aside and jumps.
///
/// EggBotNav.cpp walks, EggBotRoute.cpp lays the points. Times are the bot's clock in seconds, lengths metres on the ground.
class EggBotNav
{
public:
    struct Point
    {
        Vec3 At;
        float Reach;           ///< Nearer counts as there.
        bool Exact = false;    ///< However fast the bot runs.
    };

    /// Keeps the route while it leads there, else lays a new one.
    void GoTo(const Vec3& from, const Vec3& goal, float arrive, double clock, const BotWay& way = {});
    /// The direction for this frame; zero at the end of the route. `jump` is set when the bot is stuck.
    Vec3 Steer(const Vec3& from, double clock, bool& jump);
    /// The bot means to stand, so standing is not being stuck.
    void Hold(const Vec3& at, double clock);
    void Clear();

    /// Something round that moves: the boss. None when it is gone.
    void SetObstacle(const std::optional<Blocker>& obstacle) { _obstacle = obstacle; }
    /// A bot that runs fast can't stop on a coin: points are reached from at least this far.
    void SetMinReach(float reach) { _minReach = reach; }

    bool HasGoal() const { return _goal.has_value(); }
    const Vec3& Goal() const { return *_goal; }
    bool Near(const Vec3& p, float radius) const;
    /// It was stuck too often on the way to this goal, or nobody can walk there.
    bool Blocked() const { return _noRoute || _stucks >= GiveUpStucks; }
    /// Nobody can walk there.
    bool NoRoute() const { return _noRoute; }
    /// The last direction given; zero while it stands.
    const Vec3& Heading() const { return _heading; }
    const std::vector<Point>& Route() const { return _route; }

private:
    static constexpr int GiveUpStucks = 5;

    // Walking
    float ReachOf(const Point& point) const { return point.Exact ? point.Reach : std::max(point.Reach, _minReach); }
    Vec3 Avoid(const Vec3& from, Vec3 way, float distance);
    Vec3 Round(const Vec3& from, const Vec3& way, const Blocker& b);
    Vec3 Unstick(const Vec3& from, const Vec3& way, double clock, bool& jump);
    void WatchFrom(const Vec3& at, double clock);

    // Laying a route
    void Lay(const Vec3& from, const Vec3& goal, float arrive, const BotWay& way);
    void LayThroughPortal(const Vec3& from, const std::optional<Vec3>& first);
    void LayInValley(const Vec3& from, const Vec3& goal, float arrive, const std::optional<Vec3>& first);
    Vec3 LeaveFarm(const PlotSpec& farm, const Vec3& from);
    void EnterFarm(const PlotSpec& farm, const Vec3& from, const Vec3& goal);
    void PassTreadmill(const PlotSpec& farm, const Vec3& from, const Vec3& goal);
    void PassFarms(const Vec3& a, const Vec3& b);
    const Vec3& Add(const Vec3& at, float reach, bool exact = false);

    std::vector<Point> _route;
    size_t _step = 0;
    std::optional<Vec3> _goal;
    BotWay _way;
    double _laidAt = 0.0;
    std::optional<Vec3> _lastFrom;
    bool _endsInPortal = false;
    bool _noRoute = false;
    Vec3 _heading = Zero;
    float _minReach = 0.0f;

    // Getting no further
    int _stucks = 0;
    Vec3 _progressFrom = Zero;
    double _progressAt = -100.0;
    double _sidestepUntil = -100.0;
    float _sidestep = 1.0f;    ///< Which way the next one goes.

    // Around obstacles
    std::optional<Blocker> _obstacle;
    std::vector<Blocker> _near;
    int _rounding = -1;        ///< The obstacle whose side is chosen.
    float _roundingSide = 1.0f;
};

}
