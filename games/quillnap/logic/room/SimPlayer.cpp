/*
 * Keeps a player's recent positions in a ring and derives speed and open areas from the farm, the
 * ride and the running effects. Speed is worked out anew at each call, whereas income is stored
 * and stays as it was until `Recount` runs.
 */
#include "games/quillnap/logic/room/SimPlayer.h"

#include "games/quillnap/logic/economy/Economy.h"
#include "games/quillnap/logic/economy/MountRules.h"
#include "games/quillnap/logic/map/Gates.h"

namespace Zuvo::Games::Quillnap::Logic
{

void Trail::Remember(const Vec3& position, double now)
{
    // Once sixteen entries are held, each new one overwrites the oldest, and `Past` counts back
    // from `_next`.
    _entries[_next] = {position, now};
    _next = (_next + 1) % Length;
    _count = std::min(_count + 1, Length);
}

SimPlayer::SimPlayer(std::string userId, int plot, FarmState farm, bool isBot, bool isPerson)
    : UserId(std::move(userId)), Plot(plot), IsBot(isBot), IsPerson(isPerson), Farm(std::move(farm))
{
}

float SimPlayer::MountFactor() const { return Riding() ? MountRules::SpeedFactor(RidingRarity) : 1.0f; }
int SimPlayer::OpenTo() const { return Gates::OpenTo(Farm.Speed, Farm.Forest); }
int SimPlayer::DimensionOpenTo() const { return DimensionGates::OpenTo(Farm.Speed); }

float SimPlayer::RunSpeed(double now) const
{
    return Economy::RunSpeed(Farm.Speed, Carrying(), Stunned(now), MountFactor(), Nitro(now), Boosting(now));
}

void SimPlayer::Recount() { IncomePerSec = Economy::FarmIncome(Farm); }

}
