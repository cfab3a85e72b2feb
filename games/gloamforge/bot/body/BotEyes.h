#pragma once

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// Travels by thrown Watcher's eyes: onto a top that is hard to climb, or ahead on the way.
class BotEyes
{
public:
    explicit BotEyes(BotMind& bot) : _bot(bot) {}

    bool CanThrow(const Moment& m) const { return m.Has(Item::WatcherEye) > 0 && m.Now >= _eyeOffUntil; }
    /// Onto something from which the job's target can be dug. True when one was thrown.
    bool ThrowUp(const Moment& m);
    /// Onto the ground near a far goal.
    bool ThrowNear(const Moment& m, const Cell& goal);

    void OnResult(ActionResult result, uint32_t request);

private:
    static constexpr float ThrowFar = 27.0f;    ///< Metres; farther is not even tried.

    std::optional<Cell> ThrowSpot(const Moment& m, const Cell& target) const;
    bool Throw(const Moment& m, const Cell& spot);

    BotMind& _bot;
    double _nextThrow = 0.0;
    double _eyeOffUntil = 0.0;
    std::optional<double> _eyeTriedSince;
    uint32_t _throwSeq = 0;
};

}
