#pragma once

#include <vector>

#include "games/scp/bot/Bot.h"

namespace Zuvo::Games::Scp
{

/// Takes a bot where its job is, out of where it is stuck, and away from what its lessons keep it from.
class BotLegs
{
public:
    static constexpr float DodgeReach = 3.5f;    ///< Metres to what it walks round.

    explicit BotLegs(Bot& bot) : _bot(bot) {}

    // `obstacle` is something to walk round

    /// Toward the job's goal.
    void Walk(const std::optional<Vec3>& obstacle);
    /// What the lessons want comes first.
    void Steer(const std::optional<Vec3>& obstacle, float dt);

private:
    bool Plan();
    bool CanWalk(const Vec3& from, const Vec3& to) const;
    /// Something stands on the next point, and the way to the one after it is free.
    bool IsBlocked(const std::optional<Vec3>& obstacle) const;
    /// Looks ahead every so often. True when the route has been blocked meanwhile.
    bool NoticeLostRoute();
    void NoRoute();
    void MarkProgress();
    bool NoticeStuck();
    /// The way nearest to a direction that is free for a step or two.
    Vec3 Unblocked(const Vec3& way) const;

    Bot& _bot;
    int _job = 0;                 ///< The `Bot::Begun` of the job that the route was planned for.
    bool _planned = false;
    std::vector<Vec3> _route;
    size_t _step = 0;              ///< The point that it walks to.
    int _replans = 0;              ///< Since the job began.
    float _backing = 0.0f;         ///< Seconds for which it has backed away since then.
    double _checkAt = 0.0;         ///< The next time for `NoticeLostRoute`.
    double _panelAgainAt = 0.0;    ///< The next time to look for a way to the panel, after there was none.
    double _progressAt = 0.0;
    Vec3 _progressFrom = Zero;
};

}
