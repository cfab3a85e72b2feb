// What protects eggs: locks on farms, traps in the valley, and the guardians' questions to the room.

#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

// The checks run from reach to lock to cooldown, and nothing changes until all three have passed.
// A lock that still holds answers Busy, and one that has ended but is still cooling down answers
// NotReady.
ActionResult EggSim::Lock(SimPlayer& p)
{
    PlotState& plot = Plots[p.Plot];
    if (!InReach(p.Position, plot.Spec->LockPost, LockReach))
        return TooFar;
    if (plot.IsLocked(Now))
        return Busy;
    if (Now < plot.LockReadyAt)
        return NotReady;
    plot.LockedUntil = Now + Economy::LockSeconds(p.Farm.Lock);
    // The cooldown counts from the end of the lock and not from the press. With a lock of 60
    // seconds and a cooldown of 30, a press at 100 holds until 160 and the next press works from
    // 190.
    plot.LockReadyAt = plot.LockedUntil + Economy::LockCooldown;
    Emit(SimEventKind::Locked, {.UserId = p.UserId, .Plot = p.Plot, .Level = p.Farm.Lock, .Amount = plot.LockedUntil});
    return Ok;
}

// The owner is not shut out by their own lock. The range check has to come before the lookup, so
// that a plot number of -1 or one past the end answers false instead of reading outside Plots.
bool EggSim::LockedAgainst(int plot, const SimPlayer& p) const
{
    return plot >= 0 && plot < static_cast<int>(Plots.size()) && Plots[plot].IsLocked(Now) && Plots[plot].Owner != &p;
}

ActionResult EggSim::PlaceTrap(SimPlayer& p)
{
    if (p.Farm.Traps < 1)
        return NoTraps;
    if (p.Stunned(Now))
        return Stunned;
    // Only traps still in the list count towards the limit, so a sprung trap, which SpringTrap
    // erases, makes room for another.
    if (std::ranges::count(Traps, p.UserId, &Trap::OwnerUserId) >= Economy::MaxTrapsOut)
        return TrapsOut;
    const double until = Now + Economy::TrapSeconds;
    Traps.push_back({Flat::OnGround(p.Position), p.UserId, until});
    --p.Farm.Traps;
    p.Dirty = true;
    Emit(SimEventKind::TrapPlaced, {.UserId = p.UserId, .Amount = until});
    return Ok;
}

// Answers the first trap within reach in list order, which need not be the nearest, or -1 for
// none. The index holds only until Traps next changes.
int EggSim::TrapUnder(const Vec3& p) const
{
    for (size_t i = 0; i < Traps.size(); ++i)
        if (Flat::DistanceXZ(Traps[i].Position, p) <= Economy::TrapReach)
            return static_cast<int>(i);
    return -1;
}

// The index must come fresh from TrapUnder, since it is used without a check.
void EggSim::SpringTrap(GuardianBrain& guardian, int trap)
{
    guardian.StuckUntil = Now + Economy::TrapStuckSeconds;
    ++Totals.TrapsSprung;
    // The owner is read from the trap here, so the event has to go out before the erase below.
    Emit(SimEventKind::Trapped, {.UserId = Traps[trap].OwnerUserId, .Biome = guardian.Biome});
    Traps.erase(Traps.begin() + trap);
}

/// The nearest player with an egg out of this guardian's nests, as long as it is out of safety and not in a race.
SimPlayer* EggSim::QuarryOf(const GuardianBrain& guardian)
{
    SimPlayer* nearest = nullptr;
    const auto distance = [&](const SimPlayer& p) { return Flat::DistanceXZ(guardian.Position, p.Position); };
    for (SimPlayer& p : Players)
    {
        // Carry is tested first because the conditions after it look inside the egg.
        const bool fair = p.Carry && p.Carry->FromNest() && p.Carry->Biome == guardian.Biome && !p.Away &&
                          p.Space() == guardian.Space && p.Position.z >= guardian.Spec.Near - GuardianBrain::EscapeMargin &&
                          !ValleyLayout::InSafeZone(p.Position) && !Race.InIt(p.UserId);
        // At equal distance the player earlier in the list stays the quarry.
        if (fair && (!nearest || distance(p) < distance(*nearest)))
            nearest = &p;
    }
    return nearest;
}

void EggSim::Catch(GuardianBrain& guardian, SimPlayer& p)
{
    // The guardian turns home before the test for invulnerability, so reaching an invulnerable
    // player ends the chase too, with no stun and no lost egg.
    guardian.GoHome(Now);
    if (p.Invulnerable)
        return;
    SimEvent caught{.UserId = p.UserId, .Biome = guardian.Biome};
    // The exchange empties the player's hands and keeps a copy, which fills the event and goes
    // back to the nest. Without an egg, the player is still stunned and knocked.
    if (const auto egg = std::exchange(p.Carry, std::nullopt))
    {
        caught.Species = egg->Species;
        caught.Rarity = egg->Rarity;
        caught.Nest = egg->From;
        ReturnToNest(*egg);
    }
    p.StunnedUntil = Now + Economy::StunSeconds;
    const Vec3 away = Flat::DirectionXZ(guardian.Position, p.Position);
    // When guardian and player stand on the same spot there is no direction between them, so the
    // knock falls back to a fixed one.
    p.SetKnock((away == Zero ? -Forward : away) * GuardianBrain::KnockMetres);
    ++p.Farm.Stats.Caught;
    p.Dirty = true;
    ++guardian.Catches;
    ++Totals.Catches;
    Emit(SimEventKind::Caught, caught);
    Unseat(p, UnseatCause::Catch, true);
}

// The target is read from the guardian, so call this before TargetUserId is cleared or replaced.
void EggSim::ChaseOver(const GuardianBrain& guardian)
{
    Emit(SimEventKind::ChaseOver, {.UserId = guardian.TargetUserId, .Biome = guardian.Biome});
}

}
