#pragma once

#include <optional>

#include "base/Random.h"
#include "base/Task.h"
#include "platform/net/BotPilot.h"

namespace Zuvo::Games::Social
{

class SocialAgent;
class SocialSpaceRunner;

/// A visitor who strolls, sits for a while, waves and dances. Started with "-zuvo-bot-next GAME", it goes on to that game after
/// "-zuvo-bot-next-after" seconds, through its gate where there is one.
class SocialBotPilot final : public Platform::IBotPilot
{
public:
    explicit SocialBotPilot(SocialSpaceRunner& runner);

    void Tick(Platform::BotHands& hands, float dt) override;

    /// Over the ground, toward a place.
    static void Steer(Platform::BotHands& hands, const Vec3& from, const Vec3& to);

private:
    bool LeaveForNextGame(Platform::BotHands& hands, const SocialAgent& me);
    void Decide(SocialAgent& me);
    static Task<> Queue(std::string gameId);

    SocialSpaceRunner& _runner;
    Random _random;

    const std::string _next;    ///< Empty: stays.
    const double _nextAfter;
    const double _started;
    bool _queued = false;

    std::optional<Vec3> _goal;
    int _wantSeat = -1;
    double _decideAt = 0.0;
    double _standAt = 0.0;
};

}
