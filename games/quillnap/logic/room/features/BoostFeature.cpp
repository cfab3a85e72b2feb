/*
 * Starts a player's sprint and cuts it short. `Refusal` checks a request and settles its start
 * time without changing anything; `Start` then writes the two times on the player, and
 * `SimPlayer::RunSpeed` picks the boost up from there.
 */
#include "games/quillnap/logic/room/features/BoostFeature.h"

#include "games/quillnap/logic/economy/BoostRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

BoostFeature::Answer BoostFeature::Refusal(const SimPlayer& p, double requestTime, double now) const
{
    if (!Room.Started)
        return {Unknown};
    if (p.Away)
        return {Busy};
    if (p.Loading)
        return {FarmLoading};
    // The server's clock runs on between two steps, but not far.
    const double reference = std::isnan(now) ? Room.Now : std::clamp(now, Room.Now, Room.Now + BoostLead);
    // With the room at 100.0, a `now` of 100.5 counts as 100.2 and one of 99.0 as 100.0. NaN is
    // caught beforehand because a clamp would let it through.
    const double start = BoostRules::StartFor(requestTime, reference);
    // Stun, hold and rest are judged at the boost's own start, which may differ from the room's
    // time.
    if (!p.Invulnerable && BoostRules::StillHeld(p.StunnedUntil, start))
        return {Stunned};
    if (p.OnTrain() || BoostRules::StillHeld(p.HoldUntil, start))
        return {OnTrain};
    if (Room.Race.InIt(p.UserId) || p.Nitro(Room.Now))
        return {Racing};
    if (p.Carrying())
        return {HandsFull};
    if (!BoostRules::MayStart(p.BoostReadyAt, start))
        return {BoostResting};
    return {Ok, start};
}

ActionResult BoostFeature::Start(SimPlayer& p, double requestTime, double now)
{
    const auto [result, start] = Refusal(p, requestTime, now);
    if (result != Ok)
    {
        ++Room.Totals.BoostsRefused;
        Room.Totals.BoostsRefusedResting += result == BoostResting;
        return result;
    }
    ++Room.Totals.Boosts;
    p.BoostUntil = start + BoostRules::Seconds;
    p.BoostReadyAt = p.BoostUntil + BoostRules::RestSeconds;
    return Ok;
}

ActionResult BoostFeature::Start(SimPlayer& p, double requestTime) { return Start(p, requestTime, Room.Now); }

/// An egg, a race or the train ends a boost before its time. Whether there was one.
bool BoostFeature::End(SimPlayer& p)
{
    if (!p.Boosting(Room.Now))
        return false;
    // The rest is counted from the cut, so a boost ended two seconds early is also ready again two
    // seconds earlier.
    p.BoostUntil = Room.Now;
    p.BoostReadyAt = Room.Now + BoostRules::RestSeconds;
    return true;
}

}
