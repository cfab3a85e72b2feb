/*
 * Runs the drone raid from one tick: a due time brings a warning, the warning turns into a swarm,
 * and the swarm moves and zaps until its time is up. The bloom or an open rift keeps a raid from
 * being announced and ends one that is under way. ShotDown comes from outside the tick, when a
 * shot has used up a drone's health, and pays the shooter. The stage, the times and the drones are
 * shared by all these steps, so a raid is set up by Warn first, then filled by Launch and wiped by
 * End.
 */
#include "games/quillnap/logic/room/features/RaidFeature.h"

#include "games/quillnap/logic/events/VaultRules.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

RaidFeature::RaidFeature(EggSim& room) : RoomFeature(room)
{
    _peopleOpen.reserve(ValleyLayout::PlotCount);
    _othersOpen.reserve(ValleyLayout::PlotCount);
}

void RaidFeature::Tick(float dt)
{
    const bool blocked = Room.Bloom.On() || Room.Rift.Open();
    // NextAt moves in whole steps from its old value, so the rhythm does not drift with late
    // ticks. A time that falls due during a raid or while blocked is dropped, not saved for later.
    for (; Room.Now >= NextAt; NextAt += RaidSchedule::EverySeconds)
        if (!Active() && !blocked)
            Warn(NextAt);
    if (!Active())
        return;
    if (blocked)
        return End();
    if (Stage == RaidStage::Warning)
    {
        if (Room.Now < StartsAt)
            return;
        Launch();
        // Launch ends the raid when the room has emptied during the warning, so the stage is asked
        // again before drones are moved.
        if (!On())
            return;
    }
    if (Room.Now >= EndsAt)
        return End();
    for (Drone& drone : Drones)
        Move(drone, dt);
}

void RaidFeature::Warn(double at)
{
    if (Room.Players.empty())
        return;
    Reset();
    ++Number;
    Stage = RaidStage::Warning;
    WarnedAt = Room.Now;
    // The start counts from the due time, so a late tick shortens the warning, but it is not set
    // in the past.
    StartsAt = std::max(Room.Now, at + RaidSchedule::WarnSeconds);
    EndsAt = StartsAt + RaidSchedule::LastsSeconds;
    ++Room.Totals.Raids;
    Room.Emit<SimEventKind::RaidWarned>({.Raid = Number, .UntilStart = StartsAt - Room.Now});
}

void RaidFeature::Launch()
{
    if (Room.Players.empty())
        return End();
    _peopleOpen.clear();
    _othersOpen.clear();
    // A farm that is still loading is entered as -1 in place of its open biome.
    for (const SimPlayer& p : Room.Players)
        (p.IsPerson ? _peopleOpen : _othersOpen).push_back(p.Loading ? -1 : p.OpenTo());
    Drones = DroneRules::Place(_rng, DroneRules::Opens(_peopleOpen, _othersOpen), Room.Now);
    Stage = RaidStage::On;
    const int drones = static_cast<int>(Drones.size());
    Room.Totals.DronesOut += drones;
    Room.Emit<SimEventKind::RaidStarted>({.Drones = drones, .Left = EndsAt - Room.Now});
}

void RaidFeature::End()
{
    // Both tallies are copied before Reset, for the event that goes out after it.
    const int left = Left(), downed = Downed;
    Reset();
    Room.Emit<SimEventKind::RaidEnded>({.DronesLeft = left, .Shot = downed});
}

/// It drifts on its circle and holds still while it charges, so that players see where the zap will fall.
void RaidFeature::Move(Drone& drone, float dt)
{
    if (drone.State == DroneState::Hover)
    {
        if (Room.Now < drone.NextZapAt - DroneRules::ZapWarning)
        {
            drone.DriftAngle += static_cast<float>(drone.DriftWay) * DroneRules::DriftSpeed * dt;
            drone.Position = DroneRules::DriftPoint(drone);
            return;
        }
        // There is no return here, so a tick that comes late can charge and zap in one call.
        drone.State = DroneState::Charging;
        drone.ZapAt = drone.NextZapAt;
    }
    if (drone.State == DroneState::Charging && Room.Now >= drone.ZapAt)
    {
        Zap(drone);
        drone.State = DroneState::Hover;
        // Counted from the planned time and not from now, so late ticks do not stretch the
        // interval.
        drone.NextZapAt += DroneRules::ZapEvery;
    }
}

void RaidFeature::Zap(const Drone& drone)
{
    for (SimPlayer& p : Room.Players)
    {
        if (p.Away || !DroneRules::InZap(drone, p.Position))
            continue;
        p.Stun(Room.Now + DroneRules::ZapStun);
        ++Room.Totals.Zaps;
        Room.Emit<SimEventKind::Zapped>(p.UserId, {.Drone = drone.Index, .At = drone.Biome, .Spot = drone.Ground()});
        Room.Riding.Unseat(p, UnseatCause::Zap, true);
    }
}

void RaidFeature::ShotDown(SimPlayer& p, Drone& drone)
{
    FarmItems& items = p.Farm.Items;
    drone.State = DroneState::Down;
    drone.DownedBy = p.UserId;
    ++Downed;
    ++Room.Totals.DronesDowned;
    FarmRules::Add(items.Samples, drone.Samples);
    Room.Totals.DroneSamples += drone.Samples;
    // The samples are paid in any case, the part only to a farm that still wants one. As a number
    // the flag adds 0 or 1.
    const bool part = drone.CarriesPart && VaultRules::WantsDronePart(p.Farm);
    items.DroneParts += part;
    p.Dirty = true;
    Room.Emit<SimEventKind::DroneDown>(p.UserId, {.Drone = drone.Index, .Samples = drone.Samples, .Spot = drone.Position});
    if (!part)
        return;
    ++Room.Totals.DronePartsGiven;
    Room.Emit<SimEventKind::DronePart>(p.UserId, {.Parts = items.DroneParts});
}

bool RaidFeature::DebugNow(bool warn)
{
    if (!Room.Started || Active() || Room.Bloom.On() || Room.Rift.Open() || Room.Players.empty())
        return false;
    // Without a warning the due time is put back by WarnSeconds, which makes StartsAt equal to
    // now, and the tick below launches at once.
    Warn(warn ? Room.Now : Room.Now - RaidSchedule::WarnSeconds);
    if (!warn)
        Tick(0.0f);
    return Active();
}

}
