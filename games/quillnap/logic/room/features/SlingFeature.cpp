/*
 * Turns one shot of the sling into hits on boss parts, drones, crates and pumpkin heads. Fire
 * checks the shooter, lists what can be hit, picks the main target and, on some blaster shots,
 * adds what lies around it. The damage is then taken off target by target, and the feature that
 * owns a target handles its end. The two lists are shared between these steps and refilled for
 * each shot, and a blow names its target by its place in the target list, so that list must not
 * change until the last blow is dealt.
 */
#include "games/quillnap/logic/room/features/SlingFeature.h"

#include "games/quillnap/logic/events/ChompyRules.h"
#include "games/quillnap/logic/events/RiftRules.h"
#include "games/quillnap/logic/events/VaultRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

namespace
{

constexpr double Broken = 1e-9;    // what rounding leaves of a part's health

/// Takes damage off and answers how much there was to take.
double Wear(double& hp, double damage)
{
    // Damage beyond what is left does not count: 8 on a health of 5 answers 5 and leaves 0. Health
    // below zero answers 0.
    const double dealt = std::min(std::max(0.0, hp), damage);
    hp -= dealt;
    if (hp < Broken)
        hp = 0.0;
    return dealt;
}

}

SlingFeature::SlingFeature(EggSim& room) : RoomFeature(room)
{
    _targets.reserve(44);
    _hits.reserve(44);
}

ActionResult SlingFeature::Fire(SimPlayer& p, int hint) { return Fire(p, hint, Room.Now); }

ActionResult SlingFeature::Fire(SimPlayer& p, int hint, double now)
{
    const bool arena = Room.Rift.Stage == RiftStage::Fight && Room.Rift.InArena(p);
    const bool blaster = p.Farm.Blaster;
    // A time that is not a number becomes the room's own. Any other is held between now and
    // RequestLead ahead, so a shot can neither be dated back nor far forward.
    const double at = std::isnan(now) ? Room.Now : std::clamp(now, Room.Now, Room.Now + RiftRules::RequestLead);
    // Without a blaster one may shoot only in the boss fight, during a raid or in the Dimension.
    if (!arena && !Room.Raid.On() && !blaster && p.Space() != EggSpace::Dimension)
        return NotInArena;
    if (p.Carrying())
        return HandsFull;
    if (p.Stunned(Room.Now))
        return Stunned;
    if (p.OnTrain())
        return OnTrain;
    if (at < p.SlingReadyAt - RiftRules::ReloadSlack)
        return Reloading;
    if (p.Loading)
        return FarmLoading;

    // Counts from the later of the two times, so the slack is not won again with each shot. Ready
    // at 10.0 and fired at 9.95, the next shot still counts from 10.0. A miss costs the reload as
    // well.
    p.SlingReadyAt = std::max(at, p.SlingReadyAt) + RiftRules::ReloadSeconds;
    ++Room.Totals.SlingShots;
    // The counter moves only with a blaster, and misses count too, so the splash of a given shot
    // can be lost on a miss.
    const bool splash = blaster && ++p.BlasterShots % VaultRules::SplashEvery == 0;

    BuildTargets(p, arena);
    const int main = Sling::Pick(p.Position, p.Yaw, _targets, hint, &Room.Sight);
    if (main < 0)
    {
        Room.Emit<SimEventKind::SlingShot>(p.UserId, {.Power = RoomEvent::PackShot(0, -1), .Spot = Sling::MissPoint(p.Position, p.Yaw)});
        return Ok;
    }

    AimAt(main, VaultRules::SlingDamage(p.Farm), splash);
    // Needs the list of hits from AimAt, and must run before the damage is worked out, since it
    // can change the boss's health.
    WelcomeFighter(p);
    const SlingTarget& target = _targets[main];
    // Worked out before the hits are applied, while the target still has its health. For the
    // others -1 means no splash, and 0 a splash that reached nothing else.
    const int damage = RoundToInt(Dealt(target, _hits.front().Damage)), others = splash ? static_cast<int>(_hits.size()) - 1 : -1;
    ++Room.Totals.SlingHits;
    Room.Totals.Splashes += splash;
    Room.Emit<SimEventKind::SlingShot>(p.UserId, {.Hit = target.Index, .Power = RoomEvent::PackShot(damage, others), .Spot = target.Point});

    bool broken = false;
    for (const Blow& hit : _hits)
        broken |= Hit(p, _targets[hit.Target], hit.Damage);
    // Waits until all blows are dealt, so a splash that breaks the last two parts together moves
    // the phase on once and no blow of this shot falls into the next phase.
    if (broken && Room.Rift.Stage == RiftStage::Fight && Room.Rift.PartsLeft() == 0)
        Room.Rift.AdvancePhase();
    return Ok;
}

void SlingFeature::BuildTargets(const SimPlayer& p, bool arena)
{
    _targets.clear();
    if (arena)
        for (int part = 0; part < RiftRules::PartCount; ++part)
            if (Room.Rift.PartOpen(part))
                _targets.push_back({part, Room.Rift.PartPoint(part, Room.Now)});
    if (Room.Raid.On())
        for (const Drone& drone : Room.Raid.Drones)
            if (!drone.Down())
                _targets.push_back({SlingTargets::Drone(drone.Index), drone.Position});
    // Crates are a matter of each farm, so only those that this player has not opened are listed.
    if (p.Farm.Blaster && !Room.GivesWay(p))
        for (int crate = 0; crate < ChompyRules::CrateCount; ++crate)
            if (!ChompyRules::Opened(p.Farm.Chompy, crate))
                _targets.push_back({SlingTargets::Crate(crate), ChompyRules::AimPoint(Layout.CrateSpots[crate])});
    if (p.Space() == EggSpace::Dimension)
        for (const PumpkinHead& head : Room.Heads.All)
        {
            const Vec3 at = head.PositionAt(Room.Now);
            // A player who gives way is not offered heads that have a person near them.
            if (head.Alive() && !(Room.GivesWay(p) && Room.Heads.PersonNear(at, HeadRules::PeopleFirst)))
                _targets.push_back({SlingTargets::Head(head.Index), at});
        }
}

/// The main target first, then what the splash reaches around it.
void SlingFeature::AimAt(int main, double damage, bool splash)
{
    // The main target stays at the front, where Fire reads its damage.
    _hits.assign(1, {main, damage});
    for (int i = 0; splash && i < static_cast<int>(_targets.size()); ++i)
        if (i != main && glm::distance(_targets[i].Point, _targets[main].Point) <= VaultRules::SplashRadius)
            _hits.push_back({i, damage * VaultRules::SplashShare});
}

/// Whoever joins a fight late makes the boss stronger, before the first hit counts.
void SlingFeature::WelcomeFighter(const SimPlayer& p)
{
    const bool hitsBoss = std::any_of(_hits.begin(), _hits.end(),
                                      [&](const Blow& hit) { return SlingTargets::IsPart(_targets[hit.Target].Index); });
    // The newcomer is added to those already in the damage list. With 3 there the count is 4, so a
    // boss scaled for 3 is rescaled and one scaled for 4 is left alone.
    const int fighters = static_cast<int>(Room.Rift.Damage.size()) + 1;
    if (!hitsBoss || Room.Rift.TookPart(p.UserId) || Room.Rift.Fighters >= fighters)
        return;
    Room.Rift.Rescale(fighters);
    ++Room.Totals.RiftRescales;
}

/// What a hit will really take off. A crate just opens.
double SlingFeature::Dealt(const SlingTarget& target, double damage) const
{
    if (SlingTargets::IsPart(target.Index))
        return std::min(Room.Rift.Hp[target.Index], damage);
    if (SlingTargets::IsHead(target.Index))
        return std::min(std::max(0.0, Room.Heads.All[SlingTargets::HeadOf(target.Index)].Hp), damage);
    const Drone* drone = Room.Raid.At(SlingTargets::DroneOf(target.Index));
    // Parts and heads are dealt with above, so without a drone the damage goes through unchanged.
    return drone ? std::min(std::max(0.0, drone->Hp), damage) : damage;
}

/// True when it broke a part of the boss.
bool SlingFeature::Hit(SimPlayer& p, const SlingTarget& target, double damage)
{
    const int id = target.Index;
    if (SlingTargets::IsPart(id))
    {
        if (!Room.Rift.PartOpen(id))
            return false;
        // Records what was really taken off, so that damage beyond a part's health does not raise
        // the share of the pay.
        Room.Rift.Record(p.UserId, Wear(Room.Rift.Hp[id], damage), Room.Now);
        if (Room.Rift.Hp[id] > 0.0)
            return false;
        ++Room.Totals.PartsBroken;
        Room.Emit<SimEventKind::PartBroken>(p.UserId, {.At = Room.Rift.Biome, .Part = id, .Spot = target.Point, .Who = Room.Rift.Boss});
        return true;
    }
    // A drone that is already down is passed over, so it is not paid for twice.
    if (Drone* drone = Room.Raid.At(SlingTargets::DroneOf(id)); drone && !drone->Down())
    {
        Wear(drone->Hp, damage);
        if (drone->Hp <= 0.0)
            Room.Raid.ShotDown(p, *drone);
    }
    else if (SlingTargets::IsCrate(id))
        Room.Vault.OpenCrate(p, SlingTargets::CrateOf(id));
    else if (PumpkinHead* head = SlingTargets::IsHead(id) ? &Room.Heads.All[SlingTargets::HeadOf(id)] : nullptr;
             head && head->Alive())
    {
        Wear(head->Hp, damage);
        if (head->Hp <= 0.0)
            Room.Heads.ShotDown(p, *head);
    }
    return false;
}

}
