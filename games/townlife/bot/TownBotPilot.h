#pragma once

#include <string>

#include "base/Event.h"
#include "platform/net/BotPilot.h"

namespace Zuvo::Games::TownLife
{

class TownAgent;
class TownRunner;

/// A neighbour who delivers a parcel, makes a drink, joins every festival, and then says how it went. Standby bots keep people company: they
/// go on like that, with a rest after each job, for as long as the town has them.
class TownBotPilot final : public Platform::IBotPilot
{
public:
    static constexpr double FestivalWait = 200.0;    ///< Seconds in the town after which it goes without a festival.
    static constexpr double GiveUp = 360.0;          ///< And without a coin.

    explicit TownBotPilot(TownRunner& town);

    void Tick(Platform::BotHands& hands, float dt) override;
    std::string Outcome() const override { return _outcome; }

    /// Where it has to be next; −1 when everything is done.
    int NextStation(const TownAgent& me) const;

private:
    /// It hangs its share, and in the last minute what people have left. One that holds a lantern always hangs it.
    bool HangsLanterns(const TownAgent& me) const;
    /// Ends the visit, once there is something to tell.
    void Report(const TownAgent& me, double now);
    /// The direction, but past what it is stuck at: now left of it, next time right.
    Vec3 Steer(const Vec3& direction, const Vec3& position, double now);

    TownRunner& _town;
    const bool _keepsCompany;
    std::string _outcome;
    Subscription _messages;
    bool _festivalLit = false;
    int _hung = 0;    ///< Lanterns in this festival.

    // By the real clock; negative before the first time
    double _started = -1.0;
    double _doneAt = -1.0;
    double _nextUse = 0.0;
    double _restsUntil = 0.0;
    int _jobsDone = 0;    ///< When it looked last.

    Vec3 _lastPosition = Zero;
    double _progressAt = 0.0;
    double _sidestepUntil = 0.0;
    float _sidestepSign = 1.0f;
};

}
