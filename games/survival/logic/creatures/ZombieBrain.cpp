/*
 * Turns what one zombie perceives into one move or hit per Think. Think runs the timers down, then
 * settles stun, daylight and standing in the light, and only after that hands over by state to
 * Search, Hunt or Rest, so an earlier check wins over a later one. Hunt passes on to WaitAtEdge
 * when the prey is in the light. They share _lastKnown as the place to go.
 */
#include "games/survival/logic/creatures/ZombieBrain.h"

#include <algorithm>

namespace Zuvo::Games::Survival::Logic
{

namespace
{

constexpr float LightEdge = 0.5f;    ///< metres beyond the light where survivors still count as inside

}

// A strength without positive health is replaced whole, so its damage and speed become 1 as well.
ZombieBrain::ZombieBrain(const SurvivalConfig& config, const SimRandom& rng, const Vec3& home, float wanderRadius,
                         const ZombieStrength& strength, std::optional<Vec3> lair, bool nightOnly)
    : CreatureHealth(ZombieState::Idle, 0), Home(home), Lair(lair.value_or(home)), WanderRadius(wanderRadius), NightOnly(nightOnly),
      Strength(strength.Health > 0 ? strength : ZombieStrength()), _config(config), _rng(rng)
{
    // Not in the initialiser list: MaxHealth reads Strength and _config, which are set after the
    // base.
    Health = MaxHealth();
}

/// The survivor it gave up on, for as long as they stay in the light.
bool ZombieBrain::Ignores(const ZombiePerception& p) const
{
    // Stepping out of the light ends this at once, but the timer runs on: whoever returns before
    // it is over is ignored again.
    return _ignore > 0 && p.TargetId == _ignoredId && InLight(p, p.TargetPosition, LightEdge);
}

ZombieCommand ZombieBrain::Think(const ZombiePerception& perception, float dt)
{
    using enum ZombieState;
    if (IsDead())
        return ZombieCommand::Stop();
    _stateTime += dt;
    _cooldown = std::max(0.0f, _cooldown - dt);
    _ignore = std::max(0.0f, _ignore - dt);
    ZombiePerception p = perception;
    p.HasTarget = p.HasTarget && !Ignores(p);

    if (State == Stunned)
    {
        _stun -= dt;
        if (_stun > 0)
            return ZombieCommand::Stop();
        Enter(p.HasTarget ? Chase : Investigate);
        // Seeing nobody, it searches where it stands, so Search gives up at once unless a noise
        // draws it on.
        _lastKnown = p.HasTarget ? p.TargetPosition : p.Position;
    }

    const bool staysByDay = !NightOnly && (State == Idle || State == Wander);
    if (p.IsDawnOrDay && State != Retreat && !staysByDay)
        Enter(Retreat);
    if (State == Retreat)
        return Walk(p, Lair, _config.ZombieWanderSpeed * 1.3f);

    // Comes before prey and barricades. With a light of 10 m, a zombie 6 m east of the center
    // heads for 12 m east.
    if (InLight(p, p.Position, 0))
        return {ZombieMove::MoveTo,
                p.CampCenter + DirectionOr(p.CampCenter, p.Position, Right, 0.00001f) * (p.CampLightRadius + 2),
                _config.ZombieChaseSpeed * _config.ZombieLightSlowFactor * Strength.Speed};

    _sinceSeen += dt;
    if (p.HasTarget)
    {
        TargetId = p.TargetId;
        _lastKnown = p.TargetPosition;
        _sinceSeen = 0;
        // Lurk must stay: through Chase, WaitAtEdge would enter it anew each time and never get to
        // its patience.
        if (State != Chase && State != Attack && State != Lurk)
            Enter(Chase);
    }

    if (p.BlockingBarricadeId != 0 && (State == Investigate || State == Chase || State == Attack))
    {
        if (_cooldown > 0)
            return ZombieCommand::Stop();
        _cooldown = _config.ZombieAttackCooldown;
        return {.AttackBarricadeId = p.BlockingBarricadeId};
    }
    if (State == Investigate)
        return Search(p);
    if (State == Chase || State == Attack || State == Lurk)
        return Hunt(p);
    if (p.HeardNoise)
    {
        Enter(Investigate);
        _lastKnown = p.NoisePosition;
        return Walk(p, _lastKnown, _config.ZombieWanderSpeed * 1.6f);
    }
    return Rest(p);
}

ZombieCommand ZombieBrain::Search(const ZombiePerception& p)
{
    // A new noise moves the goal but doesn't extend the search.
    if (p.HeardNoise)
        _lastKnown = p.NoisePosition;
    if (DistanceXZ(p.Position, _lastKnown) < 1.5f || _stateTime > _config.ZombieInvestigateSeconds)
        Enter(ZombieState::Return);
    return Walk(p, _lastKnown, _config.ZombieWanderSpeed * 1.6f);
}

ZombieCommand ZombieBrain::Hunt(const ZombiePerception& p)
{
    if (!p.HasTarget && _sinceSeen > _config.ZombieLoseTargetSeconds)
    {
        Enter(ZombieState::Investigate);
        return Walk(p, _lastKnown, _config.ZombieWanderSpeed * 1.6f);
    }
    // Tests the remembered place, so it waits for unseen prey too.
    if (InLight(p, _lastKnown, LightEdge))
        return WaitAtEdge(p);
    if (State == ZombieState::Lurk)
        Enter(ZombieState::Chase);

    if (p.HasTarget && DistanceXZ(p.Position, _lastKnown) <= _config.ZombieAttackRange)
    {
        if (State != ZombieState::Attack)
            Enter(ZombieState::Attack);
        if (_cooldown > 0)
            return ZombieCommand::Stop();
        _cooldown = _config.ZombieAttackCooldown;
        return {.AttackPlayerId = p.TargetId};
    }
    if (State == ZombieState::Attack)
        Enter(ZombieState::Chase);
    return Walk(p, _lastKnown, _config.ZombieChaseSpeed);
}

/// Its prey is in the light: it waits at the edge, for a while.
ZombieCommand ZombieBrain::WaitAtEdge(const ZombiePerception& p)
{
    constexpr float Patience = 10.0f, IgnoreSeconds = 20.0f;
    if (State != ZombieState::Lurk)
        Enter(ZombieState::Lurk);
    else if (_stateTime > Patience)
    {
        Enter(ZombieState::Return);
        _ignoredId = TargetId;
        // Without this, the same survivor, still in view, would turn Return into Chase on the next
        // Think.
        _ignore = IgnoreSeconds;
        return Walk(p, Home, _config.ZombieWanderSpeed);
    }
    const Vec3 edge = p.CampCenter + DirectionOr(p.CampCenter, p.Position, Forward, 0.00001f) * (p.CampLightRadius + 1.5f);
    return Walk(p, edge, _config.ZombieWanderSpeed);
}

ZombieCommand ZombieBrain::Rest(const ZombiePerception& p)
{
    if (State == ZombieState::Return)
    {
        if (DistanceXZ(p.Position, Home) < 2.0f)
            Enter(ZombieState::Idle);
        return Walk(p, Home, _config.ZombieWanderSpeed);
    }
    if (State == ZombieState::Idle)
    {
        // Drawn anew at each Think: the rest lasts 3 seconds at least and ends once 6 have passed;
        // at 4.5, a draw below 1.5 ends it.
        if (_stateTime <= 3.0f + _rng.Range(0.0f, 3.0f))
            return ZombieCommand::Stop();
        Enter(ZombieState::Wander);
        _wanderTarget.reset();
    }
    if (!_wanderTarget)
        _wanderTarget = _rng.InsideCircleXZ(Home, WanderRadius);
    if (DistanceXZ(p.Position, *_wanderTarget) >= 1.2f && _stateTime <= 12.0f)
        return Walk(p, *_wanderTarget, _config.ZombieWanderSpeed);
    Enter(ZombieState::Idle);
    return ZombieCommand::Stop();
}

/// Never into the light: a place inside becomes the nearest outside.
ZombieCommand ZombieBrain::Walk(const ZombiePerception& p, const Vec3& to, float speed) const
{
    Vec3 goal = to;
    if (InLight(p, to, 0))
    {
        const Vec3 ownSide = DirectionOr(p.CampCenter, p.Position, Right, 0.00001f);
        // Keeps the goal's bearing: with a light of 10 m, a goal 4 m north of the center becomes
        // 11 m north. A goal at the very center has no bearing, so the zombie's own side decides.
        goal = p.CampCenter + DirectionOr(p.CampCenter, to, ownSide, 0.00001f) * (p.CampLightRadius + 1);
    }
    return {ZombieMove::MoveTo, goal, speed * Strength.Speed};
}

}
