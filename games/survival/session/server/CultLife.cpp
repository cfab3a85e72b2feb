/*
 * Runs the cultists on the server: it places guards at the shrine, starts at most one raid a
 * night, and lets each keeper think when its body says it is time. Think gathers what a keeper
 * senses, its brain answers with a command, and Obey turns that into blows, orbs and steps. Orbs
 * live in a list of their own and do their damage on landing. Hit brings in the survivors' blows,
 * OnMorning clears away raiders and revives guards, and Publish copies the result into the lists
 * clients see.
 */
#include "games/survival/session/server/CultLife.h"

#include "engine/navigation/NavigationMesh.h"
#include "games/survival/forest/SurvivalLayout.h"
#include "games/survival/logic/creatures/CultRaids.h"
#include "games/survival/session/server/Sight.h"
#include "games/survival/session/server/SurvivalRoom.h"
#include "platform/core/ZuvoLayers.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

constexpr Gait CultGait{.Radius = 0.35f, .Height = 1.8f, .AngularSpeed = 300, .Acceleration = 12};
constexpr float OrbHeight = 1.4f, ShortestFlight = 0.15f;
// 0.35 radians is about 20 degrees, so a raid arrives within an arc of about 40.
constexpr float RaidSpread = 0.35f;    ///< Radians to either side of the shrine's bearing.

}

// The random numbers start from the room's seed, so the same seed begins with the same sequence.
// Guards, like raids, exist only where the configuration has raids.
CultLife::CultLife(SurvivalRoom& room)
    : _room(room), _root(room.Runner.Owner().AddChild("CultLife")), _random(room.Seed ^ 0xC0170), _shrine(ShrinePlan::For(room.Seed))
{
    if (room.Sim.Config.Raids)
        for (const ShrinePlan::Guard& guard : ShrinePlan::Guards(_shrine))
            Spawn(guard.Kind, guard.Post, 0);
}

// The nearest walkable point becomes the keeper's post, not the planned place. Where there is none
// within reach, nothing is made and no id is used up.
bool CultLife::Spawn(CultKind kind, const Vec3& place, int raidNight)
{
    const std::optional<Vec3> post = _room.Runner.WalkableGround().FindNearest(place, Creature::NearMesh);
    if (!post)
    {
        ++Counts.Misplaced;
        return false;
    }
    const int id = Next(_nextKeeper);
    Object& body = _root->AddChild("Cultist");
    body.SetPosition(*post);
    // The keeper is built without a brain and gets it on the next line. IsLiving and Think read
    // the brain unasked, so no keeper may stay in the list without one. Each keeper has its own
    // allocation, so pointers to it hold when the list grows.
    _keepers.push_back(std::make_unique<Keeper>(Keeper{id, kind, *post, raidNight, std::nullopt, Creature(body, CultGait, id)}));
    _keepers.back()->Brain.emplace(kind, *post, raidNight > 0, _random);
    return true;
}

// Raids

/// From the shrine's side of the camp.
void CultLife::StartRaid()
{
    const SurvivalMission& mission = _room.Sim;
    const ClockReading& now = mission.Now();
    // This is asked every step; the last condition keeps the same night from raiding twice.
    if (!mission.RaidTonight() || now.Phase != DayPhase::Night || now.PhaseElapsed < CultRaids::StartAfter || _raidNight == now.Cycle)
        return;
    // Noted before anybody is placed, so a raid that finds no ground isn't tried again at every
    // step of that night.
    _raidNight = now.Cycle;
    ++Counts.Raids;
    const int size = CultRaids::Size(now.Cycle, mission.Config.Difficulty), casters = CultRaids::Casters(size);
    const float radius = CultRaids::SpawnRadius(SurvivalLayout::FogWall(mission.FireLevel()));
    const float bearing = std::atan2(_shrine.Center.z, _shrine.Center.x);
    int made = 0;
    for (int i = 0; i < size; ++i)
    {
        const Vec3 place = Polar::OnCircle(bearing + _random.Range(-RaidSpread, RaidSpread), radius);
        // Casters come first: with a size of 5 and 2 casters, numbers 0 and 1 cast and 2 to 4 are
        // brutes. Spawn's result counts as 0 or 1, so players hear the number that really arrived.
        made += Spawn(i < casters ? CultKind::Caster : CultKind::Brute, place, now.Cycle);
    }
    _raidIsOpen = made > 0;
    if (made > 0)
        _room.Tell(FeedbackKind::RaidComing, made);
}

/// Beaten back when all have fallen; not when daylight drives one off.
void CultLife::WatchRaid()
{
    if (!_raidIsOpen)
        return;
    const auto isRaider = [this](const auto& keeper) { return keeper->RaidNight == _raidNight; };
    // A fallen raider's body is gone too after its fall, so the brain has to tell the dead from
    // those who left.
    const auto fled = [&](const auto& keeper) { return isRaider(keeper) && keeper->Body.IsGone() && !keeper->Brain->IsDead(); };
    const auto fights = [&](const auto& keeper) { return isRaider(keeper) && !keeper->Brain->IsDead(); };
    // One raider who left alive closes the raid without a victory, even if the others fall later.
    if (std::ranges::any_of(_keepers, fled))
        _raidIsOpen = false;
    else if (std::ranges::none_of(_keepers, fights))
    {
        _raidIsOpen = false;
        _room.Sim.RaidRepelled();
    }
}

void CultLife::OnMorning()
{
    std::erase_if(_keepers, [](const auto& keeper)
    {
        // A raider whose body is still there stays in the list, whether it walks or is still
        // falling, until a later morning.
        const bool leaves = keeper->RaidNight > 0 && keeper->Body.IsGone();
        if (leaves)
            keeper->Body.Body().Destroy();
        return leaves;
    });
    for (const auto& keeper : _keepers)
        if (keeper->RaidNight == 0 && !keeper->IsLiving())
        {
            // A new brain replaces the old one, which would stay dead; the body then returns to
            // the same post.
            keeper->Brain.emplace(keeper->Kind, keeper->Post, false, _random);
            keeper->Body.ComeBack(keeper->Post);
        }
}

// Steps

void CultLife::Tick(float dt)
{
    if (_room.Sim.Config.Raids)
        StartRaid();
    for (const auto& keeper : _keepers)
        if (const std::optional<float> thought = keeper->Body.NextThought(dt))
            Think(*keeper, *thought);
    FlyOrbs(dt);
    // Comes after the thoughts, so a raider that vanishes in this step is noticed before OnMorning
    // can take it off the list.
    WatchRaid();
}

void CultLife::Think(Keeper& keeper, float dt)
{
    const DayPhase phase = _room.Sim.Now().Phase;
    const bool isRaider = keeper.RaidNight > 0;
    CultSenses senses{.Position = keeper.Place(), .Retreat = isRaider && (phase == DayPhase::Day || phase == DayPhase::Dawn)};
    // Looks one metre further than the brain's own sight.
    const float sight = keeper.Brain->Spec.Sight + 1;
    const Eyes eyes{1.4f, 1.1f, ZuvoLayers::SolidMask()};
    if (const SurvivorAgent* prey = NearestSeen(_room.Runner, keeper.Place(), eyes, [&](const SurvivorAgent& s) { return s.IsAlive() ? sight : -1; }))
    {
        senses.HasTarget = true;
        senses.TargetId = prey->SurvivorId;
        senses.TargetPosition = prey->Position();
    }
    // Shrinks with each closer barricade, so the nearest one wins: with built ones at 2.0 and 1.5
    // m, the second replaces the first. Guards never get one to beat on.
    float nearest = BarricadeReach;
    for (const BarricadeSocket& socket : _room.Sim.Sockets)
        if (const float away = DistanceXZ(socket.Position, keeper.Place()); isRaider && socket.Built && away < nearest)
        {
            nearest = away;
            senses.BarricadeId = socket.Id;
            senses.BarricadePosition = socket.Position;
        }
    Obey(keeper, keeper.Brain->Think(senses, dt));
}

void CultLife::Obey(Keeper& keeper, const CultCommand& command)
{
    // Vanishing goes before everything else: attacks and steps in the same command are dropped.
    if (command.Vanish)
        return keeper.Body.Vanish();
    const CultSpec& spec = keeper.Brain->Spec;
    // A blow counts, and shows as a swing, only if the room confirms that it hurt somebody.
    if (command.AttackId != 0 && _room.HurtSurvivor(command.AttackId, keeper.Place(), spec.AttackRange, spec.Damage))
    {
        ++Counts.Blows;
        ++keeper.Body.Attacks;
    }
    if (command.AttackBarricade != 0)
    {
        _room.Sim.DamageBarricade(command.AttackBarricade, spec.Damage);
        _room.AddNoise(keeper.Place(), BarricadeNoise);
        ++keeper.Body.Attacks;
    }
    if (command.Cast)
    {
        const Vec3 from = keeper.Place() + Up * OrbHeight;
        // The flight time comes from the flat distance: 12 m at a speed of 8 take 1.5 s. The lower
        // bound keeps an orb thrown at close range in the air for a moment. The target is a place,
        // so the orb doesn't follow anybody.
        const float flight = std::max(ShortestFlight, DistanceXZ(from, command.CastAt) / spec.OrbSpeed);
        _orbs.push_back({Next(_nextOrb), from, command.CastAt, spec.OrbSpeed, spec.OrbDamage, flight});
        ++Counts.OrbsThrown;
        ++keeper.Body.Attacks;
    }
    keeper.Body.Obey(command);
}

/// Nothing stops an orb; whoever has moved on isn't hit.
void CultLife::FlyOrbs(float dt)
{
    // An orb takes effect once, in the step its time runs out, and hurts every living survivor
    // near its landing place. Then it leaves the list.
    std::erase_if(_orbs, [&](Orb& orb)
    {
        orb.Left -= dt;
        if (orb.Left > 0)
            return false;
        for (SurvivorAgent* agent : _room.Runner.Agents())
            if (agent->IsAlive() && DistanceXZ(agent->Position(), orb.To) <= OrbRadius)
            {
                _room.Sim.DamageSurvivor(agent->Survivor(), orb.Damage);
                ++Counts.OrbHits;
            }
        return true;
    });
}

Keeper* CultLife::InReach(const Vec3& from, const Vec3& forward, float range, float& distance)
{
    // The extra 0.4 m stands for the body's width, and -1 puts the dead and the gone out of reach.
    const auto reach = [&](const Keeper& keeper) { return keeper.IsLiving() ? range + 0.4f : -1; };
    return NearestInReach<Keeper>(_keepers, from, forward, reach, distance);
}

void CultLife::Hit(Keeper& keeper, const Blow& blow)
{
    // Further blows during the fall end here, so a kill is reported once.
    if (!keeper.IsLiving())
        return;
    keeper.Brain->TakeDamage(blow.Damage, blow.Stun, blow.By.Id, blow.From);
    if (!keeper.Brain->IsDead())
        return;
    keeper.Body.Die();
    _room.Sim.RarezirureKilled(keeper.Place(), blow.By.Id);
}

// What clients see

void CultLife::Publish(NetList<CultNetState>& cultists, NetList<OrbNetState>& orbs)
{
    // Entry i mirrors keeper i. After a morning's removals the list is cut at its end and the rest
    // are overwritten in place, so an entry can change to another keeper; the id tells which it
    // is.
    while (cultists.Count() > static_cast<int>(_keepers.size()))
        cultists.RemoveAt(cultists.Count() - 1);
    for (int i = 0; i < static_cast<int>(_keepers.size()); ++i)
    {
        const Keeper& keeper = *_keepers[static_cast<size_t>(i)];
        const CultNetState now{.Id = static_cast<int16_t>(keeper.Id),
                               .Kind = keeper.Kind,
                               .State = keeper.Brain->State,
                               .X = Cm(keeper.Place().x),
                               .Z = Cm(keeper.Place().z),
                               .Yaw = YawByte(keeper.Body.Yaw()),
                               .Health = ShareByte(keeper.Brain->Health, keeper.Brain->Spec.Health),
                               .Swings = keeper.Body.Attacks,
                               .Raider = keeper.RaidNight > 0,
                               .Gone = keeper.Body.IsGone()};
        i < cultists.Count() ? cultists.Set(i, now) : cultists.Add(now);
    }

    // Orbs are matched by id instead, as they come and go in any order. Going backwards keeps the
    // indices still to be visited valid. An orb is added once with its start, end and speed, and
    // isn't updated in flight.
    for (int i = orbs.Count() - 1; i >= 0; --i)
        if (std::ranges::find(_orbs, orbs[i].Id, &Orb::Id) == _orbs.end())
            orbs.RemoveAt(i);
    for (const Orb& orb : _orbs)
        if (std::ranges::find(orbs, orb.Id, &OrbNetState::Id) == orbs.end())
            orbs.Add({static_cast<int16_t>(orb.Id), Cm(orb.From.x), Cm(orb.From.z), Cm(orb.To.x), Cm(orb.To.z), orb.Speed});
}

}
