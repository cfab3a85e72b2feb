/*
 * Runs the animals and the lost scouts on the server. Animals think in turns: Think collects what
 * a beast senses, its brain decides, and the body obeys, with Bite in between when it attacks.
 * Scouts have no brain; LeadScout reads their state from the mission at every step and steers them
 * to a den, a leader, the fire or a bed. Dead beasts stay in their list until OnMorning revives
 * them, so a beast's index and id hold for the whole session, and Publish builds on that.
 */
#include "games/survival/session/server/ForestLife.h"

#include <fmt/format.h>

#include "engine/navigation/NavigationMesh.h"
#include "games/survival/forest/SurvivalLayout.h"
#include "games/survival/session/server/Sight.h"
#include "games/survival/session/server/SurvivalRoom.h"
#include "platform/core/ZuvoLayers.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

constexpr float Dark = 0.45f;    ///< From here on animals see as at night.
constexpr float ScoutPace = 3, FollowPace = 4.2f, HurryPace = 6.2f;
constexpr float HurryBeyond = 6, SameLeaderPlace = 0.5f;

// Bears are the widest and bunnies the narrowest; the other kinds share one radius.
Gait GaitOf(AnimalKind kind)
{
    const float radius = kind == AnimalKind::Bear ? 0.6f : kind == AnimalKind::Bunny ? 0.2f : 0.35f;
    return {.Radius = radius, .Height = 1.2f, .AngularSpeed = 300, .Acceleration = 14};
}
// Children are small: they slip through between the stakes
constexpr Gait ScoutGait{.Radius = 0.3f, .Height = 1.2f, .AngularSpeed = 300, .Acceleration = 14, .SlipsThrough = true};
// Stops 2.2 m from its goal, so a scout walks behind its leader rather than into them.
constexpr Gait FollowGait{.Radius = 0.3f, .Height = 1.2f, .AngularSpeed = 300, .Acceleration = 14, .StoppingDistance = 2.2f, .SlipsThrough = true};

/// Beside the fire, until it has a bed.
Vec3 WaitingSpot(int scout)
{
    // Puts the scouts in a row 1.5 m apart: number 0 stands at x = -2.25, number 1 at -0.75,
    // number 2 at 0.75.
    return {1.5f * static_cast<float>(scout) - 2.25f, 0, 3.4f};
}

}

ForestLife::ForestLife(SurvivalRoom& room)
    : _room(room), _root(room.Runner.Owner().AddChild("ForestLife")), _random(room.Seed ^ 0xB3A57)
{
    // A camp can begin with scouts already brought home, so the guards of those aren't placed at
    // all. The tutorial gets no animals.
    const SurvivalMission& mission = room.Sim;
    if (!room.Runner.IsTutorial())
        for (const AnimalSpawn& spawn : FaunaPlan::For(room.Seed, mission.Dens))
            if (spawn.Guards < 0 || !mission.Scouts[static_cast<size_t>(spawn.Guards)].AtCamp())
                Spawn(spawn);
    // Each den's scout gets a body wherever its state puts it, be it the den, the fire or a bed.
    for (const ScoutDen& den : mission.Dens)
    {
        Object& body = _root->AddChild(fmt::format("Scout{}", den.Scout));
        body.SetPosition(ScoutStart(den.Scout));
        _scouts[static_cast<size_t>(den.Scout)].emplace(body, ScoutGait);
    }
}

// An animal without walkable ground near its planned home is left out and counted. For the others
// the point that was found becomes their home.
void ForestLife::Spawn(const AnimalSpawn& spawn)
{
    const std::optional<Vec3> home = _room.Runner.WalkableGround().FindNearest(spawn.Home, Creature::NearMesh);
    if (!home)
    {
        ++_misplaced;
        return;
    }
    // Counts from 1 and never repeats, because beasts aren't removed.
    const int id = static_cast<int>(_beasts.size()) + 1;
    Object& body = _root->AddChild("Animal");
    body.SetPosition(*home);
    _beasts.push_back(std::make_unique<Beast>(Beast{id, spawn, std::nullopt, Creature(body, GaitOf(spawn.Kind), id)}));
    // Each brain gets a random source of its own, so how often one animal draws doesn't shift the
    // luck of another.
    _beasts.back()->Brain.emplace(spawn.Kind, *home, SimRandom(_random.NextULong()));
}

void ForestLife::Tick(float dt)
{
    for (const auto& beast : _beasts)
        if (const std::optional<float> thought = beast->Body.NextThought(dt))
            Think(*beast, *thought);
    // Scouts are led at every step and don't wait for a thought to be due.
    for (int scout = 0; scout < ScoutPlan::Count; ++scout)
        if (HasScout(scout))
            LeadScout(scout);
}

void ForestLife::Think(Beast& beast, float dt)
{
    const SurvivalMission& mission = _room.Sim;
    const AnimalSpec& spec = beast.Brain->Spec;
    AnimalSenses senses{.Position = beast.Place(),
                        .Dark = mission.Darkness() > Dark,
                        .FireLit = mission.Fire.Lit(),
                        .FireCenter = SurvivalLayout::Fire,
                        .FireLight = mission.Fire.LightRadius()};
    // Darkness switches between two ranges of sight, and the search goes one metre beyond the one
    // that applies.
    const float sight = (senses.Dark ? spec.NightSight : spec.Sight) + 1;
    const Eyes eyes{0.8f, 1.1f, ZuvoLayers::SolidMask()};
    if (const SurvivorAgent* prey = NearestSeen(_room.Runner, beast.Place(), eyes, [&](const SurvivorAgent& s) { return s.IsAlive() ? sight : -1; }))
    {
        senses.HasTarget = true;
        senses.TargetId = prey->SurvivorId;
        senses.TargetPosition = prey->Position();
    }
    const AnimalCommand command = beast.Brain->Think(senses, dt);
    // The bite is settled from where the beast stands now, before the command moves it on.
    if (command.AttackId != 0)
        Bite(beast, command.AttackId);
    beast.Body.Obey(command);
}

void ForestLife::Bite(Beast& beast, int survivorId)
{
    const AnimalSpec& spec = beast.Brain->Spec;
    // A survivor the room doesn't count as hurt leaves both counters alone, so clients see no
    // bite.
    if (!_room.HurtSurvivor(survivorId, beast.Place(), spec.AttackRange, spec.Damage))
        return;
    ++beast.Body.Attacks;
    ++_bites;
}

Beast* ForestLife::AnimalInReach(const Vec3& from, const Vec3& forward, float range, float& distance)
{
    // Large bodies can be struck from further away: a range of 2 m reaches a bear at 2.8 and other
    // animals at 2.4. The dead get -1, which is out of reach.
    const auto reach = [&](const Beast& beast) { return !beast.IsLiving() ? -1 : range + (beast.Spawn.Kind == AnimalKind::Bear ? 0.8f : 0.4f); };
    return NearestInReach<Beast>(_beasts, from, forward, reach, distance);
}

void ForestLife::Hit(Beast& beast, const Blow& blow)
{
    // Blows during the fall are ignored, so the mission hears of each death once, along with whom
    // the beast guarded and whether it carried a key.
    if (!beast.IsLiving())
        return;
    beast.Brain->TakeDamage(blow.Damage * ClassPerks::AnimalDamageFactor(blow.By.Kit), blow.Stun, blow.By.Id, blow.From);
    if (!beast.Brain->IsDead())
        return;
    beast.Body.Die();
    _room.Sim.AnimalKilled(beast.Spawn.Kind, beast.Place(), beast.Spawn.Guards, beast.Spawn.CarriesKey, blow.By.Id);
}

/// All come back but the guards of scouts who are safe.
void ForestLife::OnMorning()
{
    for (const auto& beast : _beasts)
    {
        const int guards = beast->Spawn.Guards;
        // The living keep their brain, and with it their health and whatever they were doing.
        if (beast->IsLiving() || (guards >= 0 && _room.Sim.Scouts[static_cast<size_t>(guards)].AtCamp()))
            continue;
        // Copied before the new brain is made, as that destroys the old one and its home with it.
        const Vec3 home = beast->Brain->Home;
        beast->Brain.emplace(beast->Spawn.Kind, home, SimRandom(_random.NextULong()));
        beast->Body.ComeBack(home);
    }
}

// Lost scouts

Vec3 ForestLife::ScoutStart(int scout) const
{
    // Serves both as the place where a body first appears and as the goal of a scout who follows
    // nobody. A rescued scout without a bed falls through to its den, and one without a den to the
    // middle of the camp.
    const SurvivalMission& mission = _room.Sim;
    const Scout& lost = mission.Scouts[static_cast<size_t>(scout)];
    if (lost.State == ScoutState::WaitingForBed)
        return WaitingSpot(scout);
    if (lost.State == ScoutState::Rescued && lost.Bed >= 0)
        return ScoutPlan::BedSpots[static_cast<size_t>(lost.Bed)];
    const auto den = std::ranges::find(mission.Dens, scout, &ScoutDen::Scout);
    return den != mission.Dens.end() ? den->Center : SurvivalLayout::CampCenter;
}

Vec3 ForestLife::ScoutPosition(int scout) const
{
    return HasScout(scout) ? _scouts[static_cast<size_t>(scout)]->Position() : SurvivalLayout::CampCenter;
}

void ForestLife::LeadScout(int scout)
{
    SurvivalMission& mission = _room.Sim;
    const Scout& state = mission.Scouts[static_cast<size_t>(scout)];
    Creature& body = *_scouts[static_cast<size_t>(scout)];
    if (state.State == ScoutState::Lost)
        return body.Stop();
    // Waiting or rescued scouts walk to their place by themselves. Their usual gait is set again,
    // because the one for following would stop them 2.2 m short of it.
    if (state.State != ScoutState::Following)
    {
        body.SetGait(ScoutGait);
        return body.Go(ScoutStart(scout), ScoutPace, SameLeaderPlace);
    }

    const SurvivorAgent* leader = _room.Runner.AgentBySurvivor(state.Leader);
    const float away = leader ? glm::distance(leader->Position(), body.Position()) : 0;
    // The escort ends when the leader is gone from the session, is dead or has got too far ahead.
    // Without a leader the distance is 0, so the first test has to catch that case.
    if (!leader || !leader->IsAlive() || away > ScoutPlan::LoseLeader)
    {
        mission.StopEscort(scout);
        return body.Stop();
    }
    // The mission changes the scout's state here, and the next step steers by the new one.
    if (DistanceXZ(body.Position(), SurvivalLayout::CampCenter) < ScoutPlan::ArriveRadius)
        return mission.ScoutReachedCamp(scout);
    body.SetGait(FollowGait);
    // Beyond 6 m the scout hurries to catch up. A leader who moves more than 0.5 m gets a new way,
    // sooner than the usual 0.75.
    body.Go(leader->Position(), away > HurryBeyond ? HurryPace : FollowPace, SameLeaderPlace);
}

// What clients see

bool ForestLife::IsWatched(const Vec3& place) const
{
    return std::ranges::any_of(_room.Runner.Agents(), [&](const SurvivorAgent* s) { return DistanceXZ(s->Position(), place) < WatchedWithin; });
}

void ForestLife::Publish(NetList<AnimalNetState>& animals, NetList<ScoutNetState>& scouts)
{
    // The 5th, 10th and 15th calls send every change, however far away the animal is.
    const bool showsAll = ++_publications % 5 == 0;
    for (int i = 0; i < static_cast<int>(_beasts.size()); ++i)
    {
        const Beast& beast = *_beasts[static_cast<size_t>(i)];
        const Vec3 place = beast.Place();
        AnimalNetState now{.Id = static_cast<int16_t>(beast.Id),
                           .Kind = beast.Spawn.Kind,
                           .State = beast.Brain->State,
                           .X = Cm(place.x),
                           .Z = Cm(place.z),
                           .Yaw = YawByte(beast.Body.Yaw()),
                           .Health = ShareByte(beast.Brain->Health, beast.Brain->Spec.Health),
                           .Bites = beast.Body.Attacks,
                           .Gone = beast.Body.IsGone()};
        // Entry i belongs to beast i, so the list fills up once and is then updated in place.
        if (i >= animals.Count())
        {
            animals.Add(now);
            continue;
        }
        const AnimalNetState& before = animals[i];
        // Takes over the old place and heading, so that a difference means something other than
        // movement, such as health or a bite. That goes out at once, while mere walking far from
        // everybody waits up to five calls.
        AnimalNetState onlyMoved = now;
        onlyMoved.X = before.X, onlyMoved.Z = before.Z, onlyMoved.Yaw = before.Yaw;
        if (onlyMoved != before || showsAll || IsWatched(place))
            animals.Set(i, now);
    }

    // Counts entries, not scout numbers: with dens for scouts 1 and 3, they fill entries 0 and 1,
    // and the Index field says who is who.
    int index = 0;
    for (const ScoutDen& den : _room.Sim.Dens)
    {
        const Scout& scout = _room.Sim.Scouts[static_cast<size_t>(den.Scout)];
        const Creature& body = *_scouts[static_cast<size_t>(den.Scout)];
        const ScoutNetState now{.Index = static_cast<uint8_t>(den.Scout),
                                .State = scout.State,
                                .Unlocked = scout.Unlocked,
                                .Bed = static_cast<int8_t>(scout.Bed),
                                .X = Cm(body.Position().x),
                                .Z = Cm(body.Position().z),
                                .Yaw = YawByte(body.Yaw()),
                                .Leader = static_cast<int16_t>(scout.Leader)};
        index < scouts.Count() ? scouts.Set(index, now) : scouts.Add(now);
        ++index;
    }
}

}
