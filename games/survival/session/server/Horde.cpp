#include "games/survival/session/server/Horde.h"

#include "engine/navigation/NavigationMesh.h"
#include "engine/world/World.h"
#include "games/survival/forest/SurvivalLayout.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/SurvivorAgent.h"
#include "games/survival/session/ZombieAgent.h"
#include "games/survival/session/server/Sight.h"
#include "games/survival/session/server/SurvivalRoom.h"
#include "games/survival/session/server/ZombieMind.h"

namespace Zuvo::Games::Survival
{

namespace
{

constexpr float NearMesh = 6, WanderRadius = 10;
constexpr float TrapRadius = 1.2f, TrapNoise = 8;

}

Horde::Horde(SurvivalRoom& room) : _room(room), _director(room.Sim.Config) {}

void Horde::Tick(float dt)
{
    SpringTraps();
    Spawn();
    _untilGroan -= dt;
}

void Horde::Think(float dt)
{
    const std::vector<ZombieAgent*>& zombies = _room.Runner.Zombies();
    for (size_t i = 0; i < zombies.size();)
        if (ZombieAgent* zombie = zombies[i]; zombie->Mind->Think(dt))
            ++i;
        else
            zombie->Net().Despawn();
}

ZombieAgent* Horde::InReach(const Vec3& from, const Vec3& forward, float range, float& distance) const
{
    constexpr float Margin = 0.4f;
    const auto reach = [&](const ZombieAgent& zombie) { return zombie.Mind->IsDead() ? -1 : range + Margin; };
    return NearestInReach<ZombieAgent>(_room.Runner.Zombies(), from, forward, reach, distance);
}

void Horde::SpringTraps()
{
    const SurvivalConfig& rules = _room.Sim.Config;
    for (Trap& trap : _room.Sim.Traps)
    {
        if (!trap.Armed)
            continue;
        const auto isCaught = [&](const ZombieAgent* z) { return !z->Mind->IsDead() && glm::distance(z->Place(), trap.Position) <= TrapRadius; };
        const auto caught = std::ranges::find_if(_room.Runner.Zombies(), isCaught);
        if (caught == _room.Runner.Zombies().end())
            continue;
        trap.Armed = false;
        (*caught)->Mind->Hit(rules.TrapDamage * trap.DamageFactor, rules.TrapStunSeconds);
        _room.AddNoise(trap.Position, TrapNoise);
    }
}

void Horde::Spawn()
{
    SurvivalMission& mission = _room.Sim;
    const ClockReading& now = mission.Now();
    const int players = std::max(1, static_cast<int>(_room.Runner.Agents().size()));
    if (!_director.ShouldSpawn(mission.Clock.Elapsed, now, static_cast<int>(_room.Runner.Zombies().size()), players))
        return;
    const auto isFree = [&](const Vec3& place)
    { return std::ranges::all_of(_room.Runner.Agents(), [&](const SurvivorAgent* s) { return glm::distance(s->Position(), place) >= FarEnough; }); };
    if (_room.Runner.IsTutorial() && !_room.Runner.Agents().empty())
    {
        // Straight before the newcomer who sits by the fire: they are there to be seen
        const Vec3 newcomer = _room.Runner.Agents().front()->Position();
        Add(newcomer + DirectionOr(SurvivalLayout::Fire, newcomer, Forward) * FarEnough);
        return;
    }
    std::vector<Vec3> places;
    std::ranges::copy_if(SurvivalLayout::ZombieSpawns(mission.FireLevel(), now.Phase != DayPhase::Day), std::back_inserter(places), isFree);
    if (!places.empty())
        Add(places[static_cast<size_t>(mission.Random.Range(0, static_cast<int>(places.size())))]);
}

/// At night they wait near the light, and at dawn go back to where they rose.
bool Horde::Add(const Vec3& wanted)
{
    SurvivalMission& mission = _room.Sim;
    const std::optional<Vec3> place = _room.Runner.WalkableGround().FindNearest(wanted, NearMesh);
    if (!place)
    {
        ++_misses;
        return false;
    }
    const bool night = mission.Now().Phase != DayPhase::Day;
    const float light = mission.Fire.Lit() ? mission.Fire.LightRadius() : mission.Config.CampLightRadius;
    const Vec3 home = night ? SurvivalLayout::NightHome(*place, light) : *place;
    const Vec3 toCamp = Platform::Logic::Flat::DirectionXZ(*place, SurvivalLayout::CampCenter);
    Object& body = *Templates::Create(_room.Runner.InWorld(), SurvivalRunner::ZombieTemplate, *place, LookRotation(toCamp));
    ZombieAgent& zombie = *body.Get<ZombieAgent>();
    zombie.Net().Spawn();
    const ZombieBrain brain(mission.Config, SimRandom(mission.Random.NextULong()), home, WanderRadius, mission.ZombieStrengthNow(), *place, night);
    zombie.Mind = std::make_unique<ZombieMind>(_room, zombie, brain);
    if (_untilGroan <= 0)
    {
        _untilGroan = GroanPause;
        _room.Tell(FeedbackKind::ZombieGroan);
    }
    return true;
}

}
