// A drone raid: a warning, then a swarm that zaps whoever stands below and pays samples to whoever shoots it down. It gives
// way to the great bloom and to rifts.

#include "games/quillnap/logic/events/VaultRules.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

// Carries a raid from warning to swarm to end, with one StepRaid call per tick. Times that have
// come due become a warning, the warning becomes drones in Raid.Drones, and each drone then
// drifts, charges and zaps by its own clock. Bloom or a rift ends a raid at any stage, even during
// the warning. DroneDown works on the same Raid state, marking the drone and paying the shooter,
// and EndRaid reports the tally.
void EggSim::StepRaid(float dt)
{
    const bool blocked = BloomOn() || Rift.Open();
    // A due time is used up even when nothing can start, so a raid missed through bloom, a rift or
    // an empty room isn't made up later.
    for (; Now >= NextRaidAt; NextRaidAt += RaidSchedule::EverySeconds)
        if (!Raid.Active() && !blocked)
            WarnRaid(NextRaidAt);
    if (!Raid.Active())
        return;
    if (blocked)
        return EndRaid();
    if (Raid.Stage == RaidStage::Warning)
    {
        if (Now < Raid.StartsAt)
            return;
        LaunchDrones();
        // LaunchDrones ends the raid itself when the room has emptied during the warning, so the
        // stage must be read again.
        if (!Raid.On())
            return;
    }
    if (Now >= Raid.EndsAt)
        return EndRaid();
    for (Drone& drone : Raid.Drones)
        StepDrone(drone, dt);
}

void EggSim::WarnRaid(double at)
{
    if (Players.empty())
        return;
    Raid.Reset();
    ++Raid.Number;
    Raid.Stage = RaidStage::Warning;
    Raid.WarnedAt = Now;
    // A late tick shortens the warning but never sets the start in the past. If WarnSeconds were
    // 10, a slot at 100 seen at 103 would start at 110, and seen at 115 it would start at 115.
    Raid.StartsAt = std::max(Now, at + RaidSchedule::WarnSeconds);
    Raid.EndsAt = Raid.StartsAt + RaidSchedule::LastsSeconds;
    ++Totals.Raids;
    Emit(SimEventKind::RaidWarned, {.Level = Raid.Number, .Amount = Raid.StartsAt, .Point = DroneRules::WhiskPosition});
}

void EggSim::LaunchDrones()
{
    if (Players.empty())
        return EndRaid();
    _peopleOpen.clear();
    _othersOpen.clear();
    for (const SimPlayer& p : Players)
        (p.IsPerson ? _peopleOpen : _othersOpen).push_back(p.Loading ? -1 : p.OpenTo());
    Raid.Drones = DroneRules::Place(_raidRng, DroneRules::Opens(_peopleOpen, _othersOpen), Now);
    Raid.Stage = RaidStage::On;
    const int drones = static_cast<int>(Raid.Drones.size());
    Totals.DronesOut += drones;
    Emit(SimEventKind::RaidStarted, {.Level = drones, .Amount = Raid.EndsAt, .Point = DroneRules::WhiskPosition});
}

void EggSim::EndRaid()
{
    // Both counts are taken before the reset, because the event tells of the raid that has just
    // ended.
    const int left = Raid.Left(), downed = Raid.Downed;
    Raid.Reset();
    Emit(SimEventKind::RaidEnded, {.Level = left, .Amount = static_cast<double>(downed), .Point = DroneRules::WhiskPosition});
}

/// It drifts on its circle and holds still while it charges, so that players see where the zap will fall.
void EggSim::StepDrone(Drone& drone, float dt)
{
    if (drone.State == DroneState::Hover)
    {
        if (Now < drone.NextZapAt - DroneRules::ZapWarning)
        {
            drone.DriftAngle += static_cast<float>(drone.DriftWay) * DroneRules::DriftSpeed * dt;
            drone.Position = DroneRules::DriftPoint(drone);
            return;
        }
        drone.State = DroneState::Charging;
        drone.ZapAt = drone.NextZapAt;
    }
    // Not an else branch: after a long tick a drone can begin to charge and zap in the same step.
    if (drone.State == DroneState::Charging && Now >= drone.ZapAt)
    {
        Zap(drone);
        drone.State = DroneState::Hover;
        // Counted from the planned time, not from Now, so late ticks don't shift the rhythm.
        drone.NextZapAt += DroneRules::ZapEvery;
    }
}

void EggSim::Zap(const Drone& drone)
{
    for (SimPlayer& p : Players)
    {
        if (p.Away || !DroneRules::InZap(drone, p.Position))
            continue;
        p.Stun(Now + DroneRules::ZapStun);
        ++Totals.Zaps;
        Emit(SimEventKind::Zapped, {.UserId = p.UserId,
                                    .Biome = drone.Biome,
                                    .Level = drone.Index,
                                    .Amount = DroneRules::ZapStun,
                                    .Point = drone.Ground()});
        Unseat(p, UnseatCause::Zap, true);
    }
}

void EggSim::DroneDown(SimPlayer& p, Drone& drone)
{
    // The drone must still be up when this is called: nothing here tests its state, and a second
    // call would pay again.
    FarmItems& items = p.Farm.Items;
    drone.State = DroneState::Down;
    drone.DownedBy = p.UserId;
    ++Raid.Downed;
    ++Totals.DronesDowned;
    FarmRules::Add(items.Samples, drone.Samples);
    Totals.DroneSamples += drone.Samples;
    // Asked before the count goes up, so the answer rests on what the farm held before this drone.
    const bool part = drone.CarriesPart && VaultRules::WantsDronePart(p.Farm);
    items.DroneParts += part;
    p.Dirty = true;
    Emit(SimEventKind::DroneDown, {.UserId = p.UserId,
                                   .Biome = drone.Biome,
                                   .Level = drone.Index,
                                   .Item = items.Samples,
                                   .Amount = static_cast<double>(drone.Samples),
                                   .First = part,
                                   .Point = drone.Position});
    if (!part)
        return;
    ++Totals.DronePartsGiven;
    Emit(SimEventKind::DronePart, {.UserId = p.UserId, .Level = items.DroneParts});
}

bool EggSim::DebugRaidNow(bool warn)
{
    if (!Started || Raid.Active() || BloomOn() || Rift.Open() || Players.empty())
        return false;
    // Without a warning the slot is dated back by the warning time, so that the StepRaid call
    // below can launch at once.
    WarnRaid(warn ? Now : Now - RaidSchedule::WarnSeconds);
    if (!warn)
        StepRaid(0.0f);
    return Raid.Active();
}

}
