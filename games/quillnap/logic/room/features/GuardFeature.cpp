/*
 * Keeps farm locks and traps, and answers and carries out what guardians need: whom to chase,
 * which trap a step touches, and what a catch does. Tick steps the guardians and then clears traps
 * that have run out. Locks live in the room's plots as points in time, so they end without any
 * work here, while traps live in the Traps list and are referred to by index.
 */
#include "games/quillnap/logic/room/features/GuardFeature.h"

#include "games/quillnap/logic/map/Cm.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

ActionResult GuardFeature::Lock(SimPlayer& p)
{
    PlotState& plot = Room.Plots[p.Plot];
    if (!InReach(p.Position, plot.Spec->LockPost, HandRules::LockReach))
        return TooFar;
    if (plot.IsLocked(Room.Now))
        return Busy;
    if (Room.Now < plot.LockReadyAt)
        return NotReady;
    plot.LockedUntil = Room.Now + Economy::LockSeconds(p.Farm.Lock);
    // The cooldown counts from the end of the lock, not from its start. If the lock held 60
    // seconds and the cooldown were 30, locking at 100 would hold until 160 and be possible again
    // at 190.
    plot.LockReadyAt = plot.LockedUntil + Economy::LockCooldown;
    Room.Emit<SimEventKind::Locked>(p.UserId, {.Farm = p.Plot, .Lock = p.Farm.Lock});
    return Ok;
}

bool GuardFeature::LockedAgainst(int plot, const SimPlayer& p) const
{
    // The range check comes first, so a plot of -1 simply counts as not locked.
    return plot >= 0 && plot < static_cast<int>(Room.Plots.size()) && Room.Plots[plot].IsLocked(Room.Now) &&
           Room.Plots[plot].Owner != &p;
}

ActionResult GuardFeature::PlaceTrap(SimPlayer& p)
{
    if (p.Farm.Traps < 1)
        return NoTraps;
    if (p.Stunned(Room.Now))
        return Stunned;
    // Only traps still lying count against the limit: one that is sprung or has run out frees its
    // place.
    if (std::ranges::count(Traps, p.UserId, &Trap::OwnerUserId) >= Economy::MaxTrapsOut)
        return TrapsOut;
    const double until = Room.Now + Economy::TrapSeconds;
    Traps.push_back({Flat::OnGround(p.Position), p.UserId, until});
    --p.Farm.Traps;
    p.Dirty = true;
    Room.Emit<SimEventKind::TrapPlaced>(p.UserId);
    return Ok;
}

// First means first in the list, which is the one placed earliest, not the nearest. The index
// holds only until Traps changes.
int GuardFeature::TrapBetween(const Vec3& from, const Vec3& to) const
{
    for (size_t i = 0; i < Traps.size(); ++i)
        if (SegmentDistance(from, to, Traps[i].Position) <= Economy::TrapReach)
            return static_cast<int>(i);
    return -1;
}

void GuardFeature::SpringTrap(GuardianBrain& guardian, int trap)
{
    guardian.StuckUntil = Room.Now + Economy::TrapStuckSeconds;
    ++Room.Totals.TrapsSprung;
    // Sent before the erase, since the owner is read from the trap itself.
    Room.Emit<SimEventKind::Trapped>(Traps[trap].OwnerUserId, {.Guardian = guardian.Biome});
    Traps.erase(Traps.begin() + trap);
}

/// The nearest player with an egg out of this guardian's nests, as long as it is out of safety and not in a race.
SimPlayer* GuardFeature::QuarryOf(const GuardianBrain& guardian)
{
    SimPlayer* nearest = nullptr;
    const auto distance = [&](const SimPlayer& p) { return Flat::DistanceXZ(guardian.Position, p.Position); };
    for (SimPlayer& p : Room.Players)
    {
        // The z test lets prey go once it is well past the near edge: with Near at 100 and a
        // margin of 5, a player at 96 is still chased and one at 94 is not.
        const bool fair = p.Carry && p.Carry->FromNest() && p.Carry->Biome == guardian.Biome && !p.Away &&
                          p.Space() == guardian.Space && p.Position.z >= guardian.Spec.Near - GuardianBrain::EscapeMargin &&
                          !ValleyLayout::InSafeZone(p.Position) && !Room.Race.InIt(p.UserId);
        if (fair && (!nearest || distance(p) < distance(*nearest)))
            nearest = &p;
    }
    return nearest;
}

void GuardFeature::Catch(GuardianBrain& guardian, SimPlayer& p)
{
    // Comes before the check for invulnerable players, so the guardian ends its chase in either
    // case.
    guardian.GoHome(Room.Now);
    if (p.Invulnerable)
        return;
    const auto egg = std::exchange(p.Carry, std::nullopt);
    if (egg)
        Room.Nesting.TakeBack(*egg);
    p.StunnedUntil = Room.Now + Economy::StunSeconds;
    const Vec3 away = Flat::DirectionXZ(guardian.Position, p.Position);
    // If both stand on the same spot there is no direction away, so the player is knocked backward
    // along -Forward.
    p.SetKnock((away == Zero ? -Forward : away) * GuardianBrain::KnockMetres);
    ++p.Farm.Stats.Caught;
    p.Dirty = true;
    ++guardian.Catches;
    ++Room.Totals.Catches;
    Room.Emit<SimEventKind::Caught>(p.UserId, {.Egg = egg ? egg->Species : -1, .Guardian = guardian.Biome});
    Room.Riding.Unseat(p, UnseatCause::Catch, true);
}

void GuardFeature::ChaseOver(const GuardianBrain& guardian)
{
    // Reads the target from the guardian, so this must be called before the target is cleared.
    Room.Emit<SimEventKind::ChaseOver>(guardian.TargetUserId, {.Guardian = guardian.Biome});
}

void GuardFeature::Tick(float dt)
{
    if (dt > 0.0f)
        for (GuardianBrain& guardian : Room.Guardians)
            guardian.Step(Room, Room.Now, dt);
    // Runs after the guardians have moved, so a trap in its last moment can still catch one. With
    // dt at 0 the guardians rest, but traps still run out.
    std::erase_if(Traps, [&](const Trap& trap) { return trap.Until <= Room.Now; });
}

}
