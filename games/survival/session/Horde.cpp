/*
 * Each tick springs the traps first and then adds at most one zombie, if the director agrees.
 * Traps go first, so a zombie that rises in this tick can't be caught before the next. Spawn picks
 * a place far from the survivors, and Add, which can also be called from outside, finds ground
 * there and builds the zombie. Tick and Add share _untilGroan, which limits how often players are
 * told.
 */
#include "games/survival/session/Horde.h"

#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/SurvivorAgent.h"

namespace Zuvo::Games::Survival
{

namespace
{

constexpr float NearMesh = 6, WanderRadius = 10;
constexpr float TrapRadius = 1.2f, TrapNoise = 8;

}

Horde::Horde(SurvivalRunner& session) : _session(session), _director(session.Config()) {}

void Horde::Tick(float dt)
{
    SpringTraps();
    Spawn();
    _untilGroan -= dt;
}

void Horde::SpringTraps()
{
    const SurvivalConfig& rules = _session.Config();
    for (Trap& trap : _session.Sim().Traps)
    {
        if (!trap.Armed)
            continue;
        // Dead zombies may still be in the list; without this test a body would use up a trap.
        const auto isCaught = [&](const ZombieAgent* z) { return !z->Brain().IsDead() && glm::distance(z->Place(), trap.Position) <= TrapRadius; };
        // Takes the first match in list order, not the nearest, so a trap holds one zombie however
        // many stand in it.
        const auto caught = std::ranges::find_if(_session.Zombies(), isCaught);
        if (caught == _session.Zombies().end())
            continue;
        trap.Armed = false;
        (*caught)->ServerHit(rules.TrapDamage * trap.DamageFactor, rules.TrapStunSeconds);
        _session.AddNoise(trap.Position, TrapNoise);
    }
}

void Horde::Spawn()
{
    SurvivalMission& mission = _session.Sim();
    const ClockReading& now = mission.Now();
    // At least one player is reported, so the director never has to work with zero.
    const int players = std::max(1, static_cast<int>(_session.Agents().size()));
    if (!_director.ShouldSpawn(mission.Clock.Elapsed, now, static_cast<int>(_session.Zombies().size()), players))
        return;
    // A place has to be 28 metres or more from every agent. If none is, nothing rises this tick;
    // with no agents at all, each place passes.
    const auto isFree = [&](const Vec3& place)
    { return std::ranges::all_of(_session.Agents(), [&](const SurvivorAgent* s) { return glm::distance(s->Position(), place) >= FarEnough; }); };
    std::vector<Vec3> places;
    std::ranges::copy_if(SurvivalLayout::ZombieSpawns(mission.FireLevel(), now.Phase != DayPhase::Day), std::back_inserter(places), isFree);
    if (!places.empty())
        Add(places[static_cast<size_t>(mission.Random.Range(0, static_cast<int>(places.size())))]);
}

/// At night they wait near the light, and at dawn go back to where they rose.
bool Horde::Add(const Vec3& wanted)
{
    SurvivalMission& mission = _session.Sim();
    // Looked up before anything is created or drawn at random, so a miss leaves only the counter
    // changed.
    const std::optional<Vec3> place = _session.WalkableGround().FindNearest(wanted, NearMesh);
    if (!place)
    {
        ++_misses;
        return false;
    }
    // Everything but Day counts as night here, dusk and dawn included, just as in the choice of
    // places in Spawn.
    const bool night = mission.Now().Phase != DayPhase::Day;
    // With the fire out, the config's radius stands in, so the night home still has a ring of
    // light to be measured from.
    const float light = mission.Fire.Lit() ? mission.Fire.LightRadius() : mission.Config.CampLightRadius;
    const Vec3 home = night ? SurvivalLayout::NightHome(*place, light) : *place;
    const Vec3 toCamp = Platform::Logic::Flat::DirectionXZ(*place, SurvivalLayout::CampCenter);
    Object& body = *Templates::Create(_session.InWorld(), SurvivalRunner::ZombieTemplate, *place, LookRotation(toCamp));
    ZombieAgent& zombie = *body.Get<ZombieAgent>();
    // Comes before Net().Spawn(), so the zombie has its session and brain by then.
    zombie.ServerInit(_session, ZombieBrain(mission.Config, SimRandom(mission.Random.NextULong()), home, WanderRadius, mission.ZombieStrengthNow(),
                                            *place, night));
    zombie.Net().Spawn();
    // The wait starts at 0, so the first zombie is announced; others that rise within the next 12
    // seconds come without a groan.
    if (_untilGroan <= 0)
    {
        _untilGroan = GroanPause;
        _session.Tell(FeedbackKind::ZombieGroan);
    }
    return true;
}

}
