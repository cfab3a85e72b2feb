// What each step does for one player: training, income, what runs out, gates, the way home, and eggs that the farm is owed.

#include "games/quillnap/logic/events/EchoRules.h"
#include "games/quillnap/logic/events/ForestQuests.h"
#include "games/quillnap/logic/events/VaultRules.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/map/Gates.h"
#include "games/quillnap/logic/map/Plots.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

namespace
{

/// Seconds that count twice: those of the step that something still lasted.
double Doubled(double seconds, double left) { return seconds + std::min(seconds, std::max(0.0, left)); }

}

// Moves one player and farm on by `seconds`. Training and income come before RunDown, because they
// need the charm and booster time that was left when the step began. Gates are passed even while
// the farm loads, but nothing is put into the farm then. An absent player earns nothing, and their
// charm and boosters don't run down.
void EggSim::StepPlayer(SimPlayer& p, double seconds)
{
    if (p.Away)
    {
        p.OnTreadmill = p.Training = false;
        return;
    }
    StepTraining(p, seconds);
    // A step of 1.0 second with 0.4 seconds of charm left pays for 1.4 seconds.
    if (seconds > 0.0 && p.IncomePerSec > 0.0)
        FarmRules::Add(p.Farm.Money, Doubled(seconds, p.CharmLeft) * p.IncomePerSec);
    RunDown(p, seconds);
    PassGates(p);

    // FullTold lasts for one stay at home and is cleared on leaving.
    if (!AtHome(p))
        p.FullTold = false;
    if (p.Loading)
        return;  // what came into this farm now would go with it
    // The egg in hand gets its turn at the incubators before those that PlaceDueEggs brings.
    if (p.Carrying() && AtHome(p))
        Deposit(p);
    BloomTree(p);
    PlaceDueEggs(p);
}

void EggSim::StepTraining(SimPlayer& p, double seconds)
{
    const int pad = Treadmill::PadAt(p.Position);
    // True on the treadmill of any plot that has one. Training, on the next line, also needs the
    // player's own plot, no stun, and movement into the pad.
    p.OnTreadmill = pad >= 0 && Plots[pad].Treadmill() > 0;
    p.Training = p.OnTreadmill && pad == p.Plot && !p.Stunned(Now) && Treadmill::PushesIn(pad, p.MoveInput);
    if (!p.Training || seconds <= 0.0)
        return;
    const FarmState& farm = p.Farm;
    const double gain = Economy::SpeedGain(farm.Treadmill, farm.Trails, farm.Rebirths);
    // With 0.2 seconds of boost left, a step of 0.5 counts as 0.7 seconds of gain. The sum stops
    // at MaxSpeed.
    p.Farm.Speed = std::min(FarmRules::MaxSpeed, farm.Speed + Doubled(seconds, p.SpeedBoostLeft) * gain);
    // Real time, without the doubling.
    p.TrainedSeconds += seconds;
}

void EggSim::RunDown(SimPlayer& p, double seconds)
{
    // True only in the step that brings a timer down to zero, so each end is told once. With 0.3
    // left and a step of 0.5 it becomes 0 and is told; in the next step it is already 0 and stays
    // silent.
    const auto ends = [&](double& left) {
        if (seconds <= 0.0 || left <= 0.0)
            return false;
        left = std::max(0.0, left - seconds);
        return left <= 0.0;
    };
    if (ends(p.CharmLeft))
        Emit(SimEventKind::CharmOff, {.UserId = p.UserId, .Plot = p.Plot});
    if (ends(p.SpeedBoostLeft))
        Emit(SimEventKind::BoosterOff, {.UserId = p.UserId, .Plot = p.Plot, .Item = static_cast<int>(BoosterKind::Speed)});
    if (ends(p.LuckBoostLeft))
        Emit(SimEventKind::BoosterOff, {.UserId = p.UserId, .Plot = p.Plot, .Item = static_cast<int>(BoosterKind::Luck)});
}

void EggSim::PassGates(SimPlayer& p)
{
    // Outside the main space the biome is -1, which is never beyond a BestBiome of 0 or more.
    const int biome = p.Space() == EggSpace::Main ? ValleyLayout::ReachedAt(p.Position.z) : -1;
    // Standing behind a gate is not enough; it must be open for this farm. Who gets from biome 1
    // to 3 within one step has a single event, for 3.
    if (biome <= p.Farm.BestBiome || !Gates::IsOpen(biome, p.Farm.Speed, p.Farm.Forest))
        return;
    p.Farm.BestBiome = biome;
    p.Dirty = true;
    Emit(SimEventKind::GatePassed, {.UserId = p.UserId, .Plot = p.Plot, .Biome = biome});
}

void EggSim::BloomTree(SimPlayer& p)
{
    if (!EnchantedTree::Ready(p.Farm) || !InReach(p.Position, ValleyLayout::TreeSpot, EnchantedTree::Reach))
        return;
    p.Farm.Tree = EnchantedTree::Bloomed;
    p.Farm.Net = true;
    p.Dirty = true;
    ++Totals.TreesBloomed;
    Emit(SimEventKind::TreeBloomed,
         {.UserId = p.UserId, .Plot = p.Plot, .Biome = ValleyLayout::ForestBiome, .Point = ValleyLayout::TreeSpot});
}

/// Eggs won while the incubators were full. Each waits for a free one.
void EggSim::PlaceDueEggs(SimPlayer& p)
{
    FarmState& farm = p.Farm;
    const bool due = farm.Items.RiftEggs > 0 || farm.ChompyOwed() || !farm.Owed.empty() || EchoRules::EggDue(farm.Echo) ||
                     farm.Items.LabTickets > 0;
    if (!due)
        return;

    // FreeSlot is asked anew before each kind, because the one before may have used the slot. The
    // order is the priority when few are free: rift egg, Chompy, owed eggs, echo egg, lab ticket.
    // Of rift eggs and lab tickets one goes in per step.
    if (const int slot = FreeSlot(p); slot >= 0 && farm.Items.RiftEggs > 0)
    {
        --farm.Items.RiftEggs;
        PlaceRiftEgg(p, slot);
    }
    if (const int slot = FreeSlot(p); slot >= 0 && farm.ChompyOwed())
        PlaceChompy(p, slot);
    // Ends when nothing is owed or no slot is free, so PlaceOwed has to use up one of the two each
    // time.
    for (int slot; !farm.Owed.empty() && (slot = FreeSlot(p)) >= 0;)
        PlaceOwed(p, slot);
    GiveEchoEgg(p);
    if (const int slot = FreeSlot(p); slot >= 0 && farm.Items.LabTickets > 0)
    {
        --farm.Items.LabTickets;
        PlaceLabEgg(p, slot);
    }
}

// Puts a player somewhere else at once and holds them there for `hold` seconds. Both times only
// ever grow here, so a short hold can't cut a longer one. An egg in hand can't be snatched during
// the hold and PortalSnatchGrace after it.
void EggSim::MoveBody(SimPlayer& p, const Vec3& to, float yaw, double hold)
{
    p.Position = Flat::OnGround(to);
    p.Yaw = yaw;
    p.SetMove(p.Position, yaw);
    p.HoldUntil = std::max(p.HoldUntil, Now + hold);
    p.Trail.Restart();  // nothing on the way was touched
    if (p.Carrying())
        p.SnatchImmuneUntil = std::max(p.SnatchImmuneUntil, Now + hold + PortalSnatchGrace);
}

// Where the player was one step ago, if they can have walked from there. After a change of space,
// a jump beyond `max` or a restarted trail it is the present position, so the way shrinks to a
// point and nothing in between is touched.
Vec3 EggSim::SweptFrom(const SimPlayer& p, float max) const
{
    const Trail::Entry* before = p.Trail.Past(1);
    const bool walked =
        before && Spaces::Of(before->Position) == p.Space() && Flat::DistanceXZ(before->Position, p.Position) <= max;
    return walked ? before->Position : p.Position;
}

// The wide sweep lasts one second beyond the boost: one that ends at 100 is swept wide until 101.
// EndBoost sets BoostUntil to Now, so a boost cut short gets that second too.
float EggSim::SweepFor(const SimPlayer& p, float normal) const
{
    return p.BoostUntil > 0.0 && Now < p.BoostUntil + 1.0 ? std::max(normal, FastSweepMax) : normal;
}

bool EggSim::PersonNear(const Vec3& at, float range) const
{
    return std::any_of(Players.begin(), Players.end(), [&](const SimPlayer& p) {
        return p.IsPerson && !p.Away && p.Space() == EggSpace::Dimension && Flat::DistanceXZ(at, p.Position) <= range;
    });
}

// Biome 0 is the least, also with nobody in the room.
int EggSim::BestOpen() const
{
    int best = 0;
    for (const SimPlayer& p : Players)
        best = std::max(best, p.OpenTo());
    return best;
}

}
