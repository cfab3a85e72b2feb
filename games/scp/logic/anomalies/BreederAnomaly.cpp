/*
 * Runs a brute that breeds: `Tick` handles growth, laying and spray, then hands the rest of the
 * step to `Prowl`, which calls back into `Sense` for a goal and `Pauses` for the chance to lay. An
 * egg takes two stages, as `Pauses` enters `Laying` and a later `Tick` calls `Lay` when the time
 * is up. Both this class and `Prowl` use `_until`, which works because only one timed state runs
 * at once.
 */
#include "games/scp/logic/anomalies/BreederAnomaly.h"

#include "games/scp/logic/anomalies/EggAnomaly.h"
#include "games/scp/logic/anomalies/AllOf.h"
#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

std::unique_ptr<BreederAnomaly> BreederAnomaly::Hatchling(const Vec3& at, float now)
{
    auto young = std::make_unique<BreederAnomaly>();
    young->Position = at;
    young->Param = Young;
    young->_bornAt = now;
    return young;
}

void BreederAnomaly::Tick(SiteMatch& m, float dt)
{
    if (!m.Clock.Breached)
        return;
    // The first egg comes after 60 to 100 % of the usual interval, so breeders that start together
    // don't lay in step. At `T` = 0 that is 36 to 60 seconds.
    if (_nextEgg < 0.0f)
        _nextEgg = m.Time + EggEvery(m.Spec) * (0.6f + 0.4f * m.Rng().NextFloat());
    if (m.Time - _bornAt >= GrowSeconds)
        Param = Adult;
    // Must return before `Prowl`, which doesn't know this state and would go on sensing and taking
    // players.
    if (State == Laying)
    {
        if (m.Time >= _until)
            Lay(m);
        return;
    }
    // Spray and youth multiply: at `T` = 0 a sprayed young one hunts at 3.6 * 0.8 * 0.45, about
    // 1.3. Age doesn't affect roaming.
    const float slow = m.Time < _slowUntil ? SlowFactor : 1.0f;
    Prowl(m, dt,
          {.TakeReach = TakeReach,
           .EatSeconds = EatSeconds,
           .Eating = Eating,
           .BashReach = 2.0f,
           .BashSeconds = BashSeconds(m.Spec),
           .RoamSpeed = RoamSpeed * slow,
           .HuntSpeed = Speed(m.Spec) * (Param == Adult ? 1.0f : 0.8f) * slow,
           .StopShort = 0.65f});
}

std::optional<Vec3> BreederAnomaly::Sense(SiteMatch& m)
{
    const Vec3 eye = Above(2.4f);
    const SitePlayer* prey = Nearest(m, Position, [&](const SitePlayer& p, float away) {
        return away <= SightRange && m.CanTake(p) && MadeOut(m, p, away, DarkSight) && m.ClearLine(eye, p.Eye());
    });
    // Sight comes first, then the nest, and noise only when neither gives a player.
    if (prey == nullptr)
        prey = AtNest(m);
    if (prey != nullptr)
        return prey->Position;
    const Noise* heard = Hear(m, eye, {.Open = 0.55f, .Muffled = 0.275f}, m.OpenDoors());
    return heard != nullptr ? std::optional(heard->At) : std::nullopt;
}

SitePlayer* BreederAnomaly::AtNest(SiteMatch& m) const
{
    // Needs neither sight nor sound. A player 5 m from an egg is noticed by a breeder 20 m from
    // that egg, but not by one 30 m from it.
    return Nearest(m, Position, [&](const SitePlayer& p, float) {
        return m.CanTake(p) && std::ranges::any_of(AllOf<EggAnomaly>(m, AnomalyKind::Egg), [&](const EggAnomaly& egg) {
                   return !egg.Absent() && DistanceXZ(egg.Position, Position) <= GuardReach &&
                          DistanceXZ(egg.Position, p.Position) <= NestReach;
               });
    });
}

/// To lay an egg, when it is due, there is room for one and the place is right.
bool BreederAnomaly::Pauses(SiteMatch& m)
{
    if (m.Time < _nextEgg || Param != Adult)
        return false;
    const auto counts = [](const auto& a) {
        return (a->Kind == AnomalyKind::Breeder || a->Kind == AnomalyKind::Egg) && !a->Absent();
    };
    const SiteCell* cell = m.Map.CellAt(Position);
    // The count includes this breeder. A refusal leaves `_nextEgg` in the past, so it tries again
    // on its next roaming step.
    if (std::ranges::count_if(m.Anomalies, counts) >= Cap(m.Spec) || cell == nullptr || cell->Kind == RoomKind::Spawn ||
        cell->Kind == RoomKind::Exit || !m.Map.OnFloor(Position))
        return false;
    State = Laying;
    _until = m.Time + LayingSeconds;
    _nextEgg = m.Time + EggEvery(m.Spec);
    return true;
}

void BreederAnomaly::Lay(SiteMatch& m)
{
    auto egg = std::make_unique<EggAnomaly>();
    egg->Position = Position;
    egg->Yaw = m.Rng().Range(0.0f, 360.0f);
    m.Spawn(std::move(egg));
    Tell(m, Event::EggLaid);
    State = Roaming;
}

void BreederAnomaly::Sprayed(SiteMatch& m, SitePlayer& p, float)
{
    if (m.InSpray(p, Above(1.6f)))
        _slowUntil = m.Time + SlowSeconds;
}

}
