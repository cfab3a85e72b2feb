/*
 * Shoots at drones, pumpkin-heads and crates with the slingshot, and steps out of the way of zaps
 * and lunges. The Now methods weigh the targets by time or distance and hand the cheapest to
 * Choose, which stores it in a Quarry with a stand to shoot from. The Act methods check that it is
 * still there and leave the rest to Shoot, which walks, fires, and looks for a new stand when
 * range or sight is lost. Targets that fail are put off through SkipUntil, which the Now methods
 * heed. The two dodges go by the danger nearest in time, whatever the bot is shooting at.
 */
#include "games/quillnap/bot/jobs/Hunting.h"

#include "games/quillnap/bot/EggBotBrain.h"
#include "games/quillnap/logic/events/Sling.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform::Logic::Flat;

namespace
{

constexpr float Keeps = 0.75f;             ///< Factor on its cost: what the bot already shoots at seems easier.
constexpr double HiddenAtMost = 1.2;       ///< Seconds, before it looks for another stand.

// Metres
constexpr float StandRadius = 14.0f;
constexpr float ZapKeep = 7.5f;            ///< From other drones.
constexpr float HeadKeep = 8.0f;           ///< From other heads.
constexpr float HeadRange = 45.0f, HeadRangeAtNest = 12.0f, HeadRangeForTest = 90.0f;
constexpr float HeadPeopleKeep = 27.0f;    ///< A head this near to a person is theirs.
constexpr float CrateRange = 60.0f, CrateStandRadius = 11.0f;
constexpr int CrateShots = 10;
constexpr double WhyNotEvery = 5.0;        ///< Seconds between two lines on why it goes for no drone.
// Added to the radius to tell whether the bot is in danger. It must stay below the 1.0 that a safe
// spot needs, or the bot could step to a spot that counts as dangerous again.
constexpr float DodgeMargin = 0.8f;

/// Where and when a head comes down; none while it doesn't jump.
std::optional<double> LandsAt(const MonsterNet& head)
{
    // At changes its meaning: while the head telegraphs it is the take-off, so the flight is
    // added; during the lunge it is the landing itself. With a flight of 0.5 s, a take-off at 10.0
    // lands at 10.5.
    return head.Telegraphing() ? std::optional(head.At + HeadRules::LungeSeconds) : head.Lunging() ? std::optional(head.At) : std::nullopt;
}

}

// FirstTarget plus the index names a target to the slingshot, so the three kinds share one
// numbering there.
const Hunting::Rules Hunting::Drones{Job::Drones, "the drone", SlingTargets::DroneBase, 8.0f, 20.0f, 40.0, 120.0};
const Hunting::Rules Hunting::Heads{Job::Heads, "the pumpkin-head", SlingTargets::HeadBase, 9.0f, 20.0f, 25.0, 45.0};
const Hunting::Rules Hunting::Crates{Job::Crate, "the crate", SlingTargets::CrateBase, 7.0f, 18.0f, 90.0, 300.0};

// What they have in common

void Hunting::Choose(Quarry& quarry, const Rules& rules, const Choice& choice, std::string why)
{
    // The Now methods may choose the same quarry again and again; only a new one resets the state.
    // Otherwise Since would keep moving and Shoot would never give up. The job must be compared
    // before Set changes it below.
    if (!_self.Is(rules.What) || quarry.Index != choice.Index)
    {
        quarry.Index = choice.Index;
        quarry.Stand = choice.Stand;
        quarry.Since = _self.Clock;
        quarry.Moving = true;
        quarry.HiddenSince.reset();
        _brain.Slingshot.Unaim();
        _brain.Slingshot.CrateHits = 0;
        _self.Say("{} {}: {:.0f} m off", rules.Name, choice.Index, _self.DistanceTo(choice.Stand));
    }
    _self.Set(rules.What, std::move(why));
}

void Hunting::Skip(Quarry& quarry, const Rules& rules, std::string_view why)
{
    // The index must still be that of the quarry here, so this comes before anything that could
    // choose another.
    quarry.SkipUntil.at(quarry.Index) = _self.Clock + rules.SkipFor;
    _self.Finish(rules.What, fmt::format("{} {}", why, rules.Name));
}

template <typename FindStand>
void Hunting::Shoot(Quarry& quarry, const Rules& rules, const Vec3& aim, const FindStand& findStand)
{
    if (_self.Clock - quarry.Since > rules.GiveUpAfter)
        return Skip(quarry, rules, "never got down");
    const float distance = _self.DistanceTo(aim);
    const bool isClear = Sees(_view.Position, aim);
    if (isClear)
        quarry.HiddenSince.reset();
    else if (!quarry.HiddenSince)
        quarry.HiddenSince = _self.Clock;

    // A short loss of sight, as behind a passing obstacle, is waited out; only after 1.2 s does
    // the bot look for another stand.
    const bool isHidden = quarry.HiddenSince && _self.Clock - *quarry.HiddenSince > HiddenAtMost;
    // Half a metre of slack keeps it from shuffling at the limits: with 8 to 20 m for drones, it
    // moves below 7.5 or above 20.5. While it walks, no new stand is sought.
    if (!quarry.Moving && (distance < rules.Near - 0.5f || distance > rules.Far + 0.5f || isHidden))
    {
        const std::optional<Vec3> stand = findStand();
        if (!stand)
            return Skip(quarry, rules, "no stand for");
        quarry.Stand = *stand;
        quarry.Moving = true;
        // The time out of sight starts anew, or the bot would count as hidden the moment it
        // arrives.
        quarry.HiddenSince.reset();
    }
    if (quarry.Moving && !_self.Walk(quarry.Stand, 0.8f))
    {
        // Still on the way: it gives up if there is no path, and otherwise uses a clear view to
        // shoot while walking.
        if (_self.Nav.Blocked())
            Skip(quarry, rules, "no way to a stand for");
        else if (isClear)
            _brain.Slingshot.FireOnTheWay(rules.FirstTarget + quarry.Index, aim, rules.Near, rules.Far);
        return;
    }
    quarry.Moving = false;
    if (isClear)
        return _brain.Slingshot.AimAndFire(rules.FirstTarget + quarry.Index, aim);
    // Arrived but without a clear view: it waits facing the target until it shows or HiddenAtMost
    // has passed.
    _self.Stand();
    _self.LookAt(aim);
}

template <typename IsGood>
std::optional<Vec3> Hunting::FirstStand(const Vec3& target, float radius, const IsGood& isGood) const
{
    // Tries spots around the target, beginning on the bot's own side and fanning out to both: 0,
    // 25, -25, 50, -50 and so on to -175 degrees. The first good one therefore needs little
    // walking round the target.
    const float towards = HeadingOf(_view.Position - target);
    for (int i = 0; i < 15; ++i)
    {
        const float turn = 25.0f * static_cast<float>((i + 1) / 2) * (i % 2 == 0 ? -1.0f : 1.0f);
        const Vec3 p = OnGround(target + HeadingVector(towards + turn) * radius);
        if (isGood(p) && Sees(p, target))
            return p;
    }
    return {};
}

bool Hunting::IsGround(const Vec3& p) const
{
    // Keeps 2 m from the edges of the space, and off farms, closed ground and obstacles. It must
    // also lie in the space where the bot is now, since it walks there.
    const SpaceBounds bounds = Spaces::BoundsAt(p);
    const bool isInside = p.x >= bounds.MinX + 2.0f && p.x <= bounds.MaxX - 2.0f && p.z >= bounds.MinZ + 2.0f && p.z <= bounds.MaxZ - 2.0f;
    return isInside && Spaces::Of(p) == _view.Space && BotGround::InStripBounds(p) && _view.InReach(p) && ValleyLayout::PlotAt(p) < 0 &&
           !BotGround::StandBlocked(p, 0.3f);
}

// Drones

bool Hunting::IsUnderOther(const Vec3& p, int drone, float range) const
{
    for (int i = 0; i < _view.Room.Drones.Count(); ++i)
        if (i != drone && _view.Room.Drones[i].Flying() && DistanceXZ(_view.Room.Drones[i].Spot(), p) <= range)
            return true;
    return false;
}

/// Another player is shooting it already.
bool Hunting::SomeoneOnIt(const Vec3& ground) const
{
    // Someone counts as on it within 22 m and more than 6 m nearer than the bot. With them at 10
    // m, a bot at 17 m leaves it and one at 15 m still goes.
    const float mine = _self.DistanceTo(ground);
    return std::ranges::any_of(_view.Others, [&](const EggAgent* other)
    {
        const float theirs = DistanceXZ(other->Feet(), ground);
        return _view.IsAble(*other) && theirs <= 22.0f && mine > theirs + 6.0f;
    });
}

std::optional<Vec3> Hunting::DroneStand(int drone) const
{
    const DroneNet& it = _view.Room.Drones[drone];
    const Vec3 ground = it.GroundAt(_view.Now);
    const float distance = _self.DistanceTo(ground);
    // The present place is good enough at 6.5 m from other drones, while a new stand needs 7.5.
    // The gap keeps the bot from moving again for each small drift of a drone.
    if (distance >= Drones.Near && distance <= Drones.Far && !IsUnderOther(_view.Position, drone, 6.5f) && Sees(_view.Position, ground))
        return _view.Position;
    // Three rings, tried at 14, 16 and 12 m.
    for (const float radius : {StandRadius, StandRadius + 2.0f, StandRadius - 2.0f})
        if (const auto stand = FirstStand(it.Spot(), radius, [&](const Vec3& p) { return IsGround(p) && !IsUnderOther(p, drone, ZapKeep); }))
            return stand;
    return {};
}

bool Hunting::DronesNow()
{
    const RaidNet& raid = _view.Room.Raid;
    if (!raid.On() || _view.Carrying() || _self.Engaged() || (_self.Options.AimRebirth && _brain.Shopping.RebirthStill()))
        return false;
    // A new raid number takes note of the tally, so the next test can tell whether the bot has
    // downed a drone in this raid. With people about, a pool bot stops after its first.
    if (std::exchange(_raid, raid.Number) != raid.Number)
        _dronesBefore = _self.Tally.DronesDowned;
    if (_self.Options.PoolBot && _view.PeopleHere() && _self.Tally.DronesDowned > _dronesBefore)
        return false;

    Choice best;
    int flying = 0, nearerToOthers = 0;
    for (int i = 0; i < std::min(_view.Room.Drones.Count(), DroneRules::Max); ++i)
    {
        const DroneNet& drone = _view.Room.Drones[i];
        const bool isMine = _self.Is(Job::Drones) && _drone.Index == i;
        if (!drone.Flying() || _self.Clock < _drone.SkipUntil[i])
            continue;
        ++flying;
        if (!isMine && SomeoneOnIt(drone.GroundAt(_view.Now)))
        {
            ++nearerToOthers;
            continue;
        }
        // A stand takes long to find: first see whether the drone could be the easiest at all.
        const float shooting = static_cast<float>(_brain.Slingshot.SecondsToDown(drone.HpShare(), DroneRules::Hp)), speed = _self.TripSpeed();
        // The lean differs per drone, and so do the choices of bots with different leans. The
        // quarry it has already counts for three quarters: at 10 s it weighs 7.5, so another must
        // be clearly easier.
        const float factor = _self.Skill.DroneLean[i] * (isMine ? Keeps : 1.0f);
        // A lower bound on the real cost: 24 m are taken off as the bot shoots from a distance, so
        // a trip of 54 m counts as 30. If even that can't beat the best, the search for a stand is
        // spared.
        if (factor * (shooting + std::max(0.0f, _self.TripTo(drone.Spot()) - 24.0f) / speed) >= best.Cost)
            continue;
        const auto stand = DroneStand(i);
        // Without a stand the cost equals the best one, so the comparison below fails and the
        // empty stand is never read.
        const float cost = stand ? factor * (shooting + _self.TripTo(*stand) / speed) : best.Cost;
        if (cost < best.Cost)
            best = {i, *stand, cost};
    }
    if (best.Index < 0)
    {
        if (flying > 0 && _self.Clock >= _whyNotAt)
        {
            _whyNotAt = _self.Clock + WhyNotEvery;
            _self.Say("no drone for it: {} flying, {} nearer to others, {} with no stand it may reach", flying, nearerToOthers,
                      flying - nearerToOthers);
        }
        return false;
    }
    Choose(_drone, Drones, best, "Dr. Whisk's drones are out");
    return true;
}

void Hunting::DronesAct()
{
    if (!_view.Room.Raid->On())
        return _self.Finish(Job::Drones, "the raid is over");
    // The count is tested before the access, as the list may have become shorter since the choice.
    if (_drone.Index >= _view.Room.Drones.Count() || _view.Room.Drones[_drone.Index].Down())
        return _self.Finish(Job::Drones, "the drone is down");
    // Aims at where the drone will be 0.15 s from now.
    Shoot(_drone, Drones, _view.Room.Drones[_drone.Index].GroundAt(_view.Now + 0.15), [this] { return DroneStand(_drone.Index); });
}

// Pumpkin heads

std::optional<Vec3> Hunting::HeadStand(int head) const
{
    const auto& heads = _view.Room.Monsters;
    const Vec3 at = heads[head].PositionAt(_view.Now);
    const float distance = _self.DistanceTo(at);
    if (distance >= Heads.Near && distance <= Heads.Far && Sees(_view.Position, at))
        return _view.Position;
    return FirstStand(at, StandRadius, [&](const Vec3& p)
    {
        if (!IsGround(p))
            return false;
        // Other living heads must be more than 8 m from the stand, or shooting at one would put
        // the bot close to the next.
        for (int i = 0; i < heads.Count(); ++i)
            if (i != head && heads[i].Alive() && DistanceXZ(heads[i].PositionAt(_view.Now), p) <= HeadKeep)
                return false;
        return true;
    });
}

bool Hunting::HeadsNow()
{
    if (_view.Space != EggSpace::Dimension || _view.Carrying() || _view.Held() || _self.Engaged() ||
        (_self.Options.AimRebirth && _brain.Shopping.RebirthStill()))
        return false;
    const bool wantsMore = _self.Options.Qa & EggBotQa::Dimension;
    // At a nest only heads within 12 m matter, so the raid there isn't left for distant ones.
    const float range = _brain.Raiding.AtNest() ? HeadRangeAtNest : wantsMore ? HeadRangeForTest : HeadRange;
    const bool leavesToPeople = _self.Options.PoolBot && _view.PeopleHere();
    Choice best;
    const auto& heads = _view.Room.Monsters;
    for (int i = 0; i < std::min(heads.Count(), HeadRules::Slots); ++i)
    {
        const Vec3 at = heads[i].PositionAt(_view.Now);
        const bool isMine = _self.Is(Job::Heads) && _head.Index == i;
        const float reach = range * (isMine ? 1.5f : 1.0f);
        const auto isNear = [&](const EggAgent* other) { return DistanceXZ(other->Feet(), at) <= HeadPeopleKeep; };
        // The cheap tests come first. A stand may lie up to Heads.Far nearer than the head, hence
        // the added 20 m; the exact reach is tested once the stand is known.
        if (!heads[i].Alive() || _self.Clock < _head.SkipUntil[i] || _self.DistanceTo(at) > reach + 20.0f ||
            (leavesToPeople && std::ranges::any_of(_view.Others, isNear)))
            continue;
        const auto stand = HeadStand(i);
        if (!stand || _self.DistanceTo(*stand) > reach)
            continue;
        // Seconds of shooting plus seconds of walking, so a weakened head further off can beat a
        // fresh one near by.
        const float cost =
            static_cast<float>(_brain.Slingshot.SecondsToDown(heads[i].HpShare(), HeadRules::Hp)) + _self.DistanceTo(*stand) / _self.TripSpeed();
        if (cost * (isMine ? Keeps : 1.0f) < best.Cost)
            best = {i, *stand, cost * (isMine ? Keeps : 1.0f)};
    }
    if (best.Index < 0)
        return false;
    Choose(_head, Heads, best, "a pumpkin-head near");
    return true;
}

void Hunting::HeadsAct()
{
    const auto& heads = _view.Room.Monsters;
    if (_view.Space != EggSpace::Dimension)
        return _self.Finish(Job::Heads, "out of the dimension");
    if (_head.Index >= heads.Count() || !heads[_head.Index].Alive())
        return _self.Finish(Job::Heads, "the pumpkin-head is down");
    Shoot(_head, Heads, heads[_head.Index].PositionAt(_view.Now + 0.15), [this] { return HeadStand(_head.Index); });
}

// Crates, open to players with the blaster

std::optional<Vec3> Hunting::CrateStand(int crate) const
{
    const Vec3& at = ValleyLayout::Current().CrateSpots[crate];
    const float distance = _self.DistanceTo(at);
    // Narrower than the range in Shoot, 8 to 16 m against 7 to 18, so a place accepted here isn't
    // given up at once.
    if (distance >= Crates.Near + 1.0f && distance <= Crates.Far - 2.0f && Sees(_view.Position, at))
        return _view.Position;
    return FirstStand(at, CrateStandRadius, [this](const Vec3& p) { return IsGround(p); });
}

bool Hunting::CrateStill() const
{
    // After ten hits on a crate that still isn't open the bot lets it be; Choose sets the count
    // back to zero for a new crate.
    return _view.Farm.Blaster && !_view.Carrying() && !(_self.Options.PoolBot && _view.PeopleHere()) && !_view.Farm.CrateOpened(_crate.Index) &&
           _brain.Slingshot.CrateHits < CrateShots;
}

bool Hunting::CrateNow()
{
    if (!_view.Farm.Blaster || _view.Carrying() || (_self.Options.PoolBot && _view.PeopleHere()) || _self.Engaged() || _view.Space != EggSpace::Main)
        return false;
    Choice best;
    for (int crate = 0; crate < ChompyRules::CrateCount; ++crate)
    {
        const Vec3& at = ValleyLayout::Current().CrateSpots[crate];
        const bool isMine = _self.Is(Job::Crate) && _crate.Index == crate;
        const float range = (_self.Options.Qa & EggBotQa::Vault) ? BotGround::NoWay : CrateRange * (isMine ? 1.5f : 1.0f);
        if (_view.Farm.CrateOpened(crate) || _self.Clock < _crate.SkipUntil[crate] || !_view.BiomeOpen(ChompyRules::CrateBiomes[crate]) ||
            _self.TripTo(at) > range + Crates.Far)
            continue;
        const auto stand = CrateStand(crate);
        // No stand gives NoWay, which is never below the range, even when the test option sets the
        // range to NoWay as well. So the empty stand isn't read.
        const float trip = stand ? _self.TripTo(*stand) : BotGround::NoWay;
        if (trip < range && trip < best.Cost)
            best = {crate, *stand, trip};
    }
    if (best.Index < 0)
        return false;
    Choose(_crate, Crates, best, fmt::format("one of Chompy's crates near (crate {})", best.Index));
    return true;
}

void Hunting::CrateAct()
{
    // Must come before CrateStill, which is false for an open crate too: success would then be put
    // off as a failure.
    if (_view.Farm.CrateOpened(_crate.Index))
        return _self.Finish(Job::Crate, "the crate is open");
    if (!CrateStill())
        return Skip(_crate, Crates, "lets be");
    Shoot(_crate, Crates, ChompyRules::AimPoint(ValleyLayout::Current().CrateSpots[_crate.Index]), [this] { return CrateStand(_crate.Index); });
}

// Out of their way

template <typename IsSafe>
Vec3 Hunting::NearestSafe(const Vec3& danger, float firstStep, float keep, const IsSafe& isSafe) const
{
    // Tries three rings, 1.25 m apart: from a first step of 3 m these are 3, 4.25 and 5.5 m. A
    // wider ring is tried only if the nearer one has no safe spot.
    for (float step = firstStep; step < firstStep + 3.0f; step += 1.25f)
    {
        std::optional<Vec3> best;
        // Lower than any product of two unit vectors, so even a spot straight behind can be taken.
        // Of the safe spots, the one most in line with the present heading wins, which costs the
        // least turning.
        float ahead = -2.0f;
        for (int i = 0; i < 16; ++i)
        {
            const Vec3 way = HeadingVector(22.5f * i + _self.Skill.Lean);
            const float leads = glm::dot(way, _self.Nav.Heading());
            if (const Vec3 p = _view.Position + way * step; leads > ahead && isSafe(p) && !BotGround::StandBlocked(p, 0.1f))
            {
                best = p;
                ahead = leads;
            }
        }
        if (best)
            return *best;
    }
    // With no safe spot in any ring, it heads straight away from the danger; a bot right on its
    // centre has no such direction and goes backwards.
    const Vec3 away = DirectionXZ(danger, _view.Position);
    return danger + (away != Zero ? away : -Forward) * keep;
}

bool Hunting::ZapDodge()
{
    const auto& drones = _view.Room.Drones;
    // A zap stays dangerous for 0.05 s past its time. The margin is a parameter because the bot's
    // own place and a place to flee to are judged differently.
    const auto hits = [&](const DroneNet& drone, const Vec3& p, float margin)
    {
        return _view.Room.Raid->On() && drone.Charging() && drone.ZapAt >= _view.Now - 0.05 &&
               DistanceXZ(drone.GroundAt(_view.Now), p) <= DroneRules::ZapRadius + margin;
    };
    const DroneNet* first = nullptr;
    // Of several zaps that would hit, the earliest is dodged first, but isSafe checks the new spot
    // against all of them.
    for (const DroneNet& drone : drones)
        if (hits(drone, _view.Position, DodgeMargin) && (!first || drone.ZapAt < first->ZapAt))
            first = &drone;
    const auto isSafe = [&](const Vec3& p)
    {
        return BotGround::InStripBounds(p) && ValleyLayout::PlotAt(p) < 0 &&
               std::ranges::none_of(drones.begin(), drones.end(), [&](const DroneNet& drone) { return hits(drone, p, 1.0f); });
    };
    const auto find = [&] { return NearestSafe(first->GroundAt(_view.Now), 3.0f, 4.5f, isSafe); };
    if (!_zap.Step(_self, first ? std::optional(first->ZapAt) : std::nullopt, isSafe, find))
        return false;
    _self.LookAt(first->GroundAt(_view.Now));
    return true;
}

bool Hunting::LungeDodge()
{
    const auto& heads = _view.Room.Monsters;
    const auto hits = [&](const MonsterNet& head, const Vec3& p, float margin)
    {
        const auto lands = LandsAt(head);
        return lands && *lands >= _view.Now - 0.05 && DistanceXZ(head.Landing(), p) <= HeadRules::HitRadius + margin;
    };
    // Stays null outside the dimension, so no lunge is passed on there.
    const MonsterNet* first = nullptr;
    if (_view.Space == EggSpace::Dimension)
        for (const MonsterNet& head : heads)
            if (hits(head, _view.Position, DodgeMargin) && (!first || *LandsAt(head) < *LandsAt(*first)))
                first = &head;
    // Unlike with zaps, the ground is judged by the bounds of the space and not by the strip,
    // since lunges are dodged in the dimension.
    const auto isSafe = [&](const Vec3& p)
    {
        return Spaces::InBounds(p) && _view.InReach(p) &&
               std::ranges::none_of(heads.begin(), heads.end(), [&](const MonsterNet& head) { return hits(head, p, 1.0f); });
    };
    const auto find = [&] { return NearestSafe(first->Landing(), 2.6f, 3.5f, isSafe); };
    if (!_lunge.Step(_self, first ? LandsAt(*first) : std::nullopt, isSafe, find))
        return false;
    _self.LookAt(first->Landing());
    return true;
}

}
