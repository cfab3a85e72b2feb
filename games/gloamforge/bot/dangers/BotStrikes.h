#pragma once

#include "games/gloamforge/bot/BotMoment.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// Blows at what comes close. One request serves for all attacks, and the server decides by the look whom it meets: so the bot works out
/// the same first, and asks only when that is whom it wants to hit.
class BotStrikes
{
public:
    explicit BotStrikes(BotMind& bot) : _bot(bot) {}

    /// True while somebody is within its range, whether it strikes in this frame or not.
    bool Strike(const Moment& m);
    /// Whom a blow would meet with that yaw.
    const MobNet* StrikePick(const Moment& m, float yaw) const;
    /// Hits whoever deserves it and stands where it looks, if its arm is ready.
    void StrikeInPassing(const Moment& m);
    /// Looks at somebody and does the same.
    void HoldAndStrike(const Moment& m, const MobNet& mob);
    void SendStrike(const Moment& m, uint16_t mob);
    bool IsReady(double now) const { return now >= _nextStrike; }
    void NextStrikeAt(double time) { _nextStrike = time; }
    /// Something else takes the hands.
    void LetGo() { _heldSince.reset(); }

    /// Whether it wants to hit that creature at all.
    bool Fair(const MobNet& mob, const Moment& m) const;
    static bool ShellOpen(const MobNet& mob) { return mob.State == MobState::Peek || mob.State == MobState::Aim; }
    /// Turns to what is coming.
    void FaceComing(const Moment& m) const;

    /// Twice nothing there: that creature is left alone for a moment.
    void Missed(uint16_t mob);
    bool JustMissed(uint16_t mob, double now) const { return mob == _missMob && now < _missUntil; }

    void OnResult(ActionResult result, uint32_t request);

private:
    float FightRange(const MobNet& mob, const Moment& m) const;
    float ComingRange(const MobNet& mob, const Moment& m) const;
    const MobNet* Target(const Moment& m) const;
    bool HoldTarget(const Moment& m, const MobNet& target);

    BotMind& _bot;
    double _nextStrike = 0.0;
    std::optional<double> _heldSince;     ///< Somebody has been in range without a blow.
    double _strikeOffUntil = 0.0;
    uint32_t _strikeSeq = 0;
    uint16_t _strikeMob = 0;
    int _misses = 0;
    uint16_t _missMob = 0;
    double _missUntil = 0.0;
};

}
