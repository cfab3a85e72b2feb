#pragma once

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// What there is to know of the hour: storms, creatures that walk by day, whether the bot withers, and whether it must be quiet.
class BotSenses
{
public:
    explicit BotSenses(BotMind& bot) : _bot(bot) {}

    void Update(const Moment& m);

    bool StormNight() const { return _stormNight; }
    bool StormDay() const { return _stormDay; }
    /// The Ember Deep sends creatures by day as well, from the second day on.
    bool DayWalkers() const { return _dayWalkers; }
    bool Withered() const { return _withered; }
    /// Something listens: no running, no eating under a roof.
    bool Quiet() const { return _quiet; }
    /// Time to run: creatures are about, and nothing listens.
    bool IsRisky(const Moment& m) const { return (m.Clock.IsDark() || _dayWalkers) && !_quiet; }
    /// For this frame: whoever is being caught need not be quiet.
    void AllowSprint() { _sprintOk = true; }
    bool MaySprint() const { return !_quiet || _sprintOk; }

    static bool InSight(const Moment& m, const MobNet& mob);

private:
    BotMind& _bot;
    bool _stormNight = false, _stormDay = false, _dayWalkers = false, _withered = false, _quiet = false, _sprintOk = false;
};

}
