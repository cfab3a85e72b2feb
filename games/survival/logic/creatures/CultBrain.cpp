/*
 * Decides each move of a cultist, guard or raider, from its senses. Think handles death, stun and
 * a raider's retreat in that order, then picks a fight if there is prey, and otherwise lets a
 * raider March and a guard Guard. Prey is a survivor in sight or, failing that, the place a
 * remembered blow came from. Fight hands casters at a distance to CastAt. Blows on survivors and
 * barricades share one cooldown, orbs have their own.
 */
#include "games/survival/logic/creatures/CultBrain.h"

#include <algorithm>

namespace Zuvo::Games::Survival::Logic
{

namespace
{

CultCommand MoveTo(const Vec3& to, float speed) { return {.Move = AnimalMove::MoveTo, .Destination = to, .Speed = speed}; }

}

// The random first cooldown keeps casters that appear together from throwing in step. The
// generator is held by reference, so it must outlive the brain.
CultBrain::CultBrain(CultKind kind, const Vec3& home, bool raider, SimRandom& rng)
    : CreatureHealth(raider ? CultState::March : CultState::Idle, CultSpec::Of(kind).Health), Spec(CultSpec::Of(kind)), Home(home),
      Raider(raider), _rng(rng), _castCooldown(rng.Range(0.5f, Spec.CastCooldown))
{
}

void CultBrain::TakeDamage(float amount, float stunSeconds, int byId, const Vec3& byPosition)
{
    if (amount > 0 && !IsDead())
        LastHitBy = byId;
    // The state stays as it is unless the blow stuns or kills; the next Think finds the grudge and
    // fights.
    if (Survives(amount, stunSeconds))
        _grudge = {Grudge::Lasts, byId, byPosition};
}

CultCommand CultBrain::Think(const CultSenses& s, float dt)
{
    constexpr float OutOfSight = 6.0f;    ///< metres past its leash where prey is safe from a guard
    if (IsDead())
        return CultCommand::Stop();
    _stateTime += dt;
    _cooldown = std::max(0.0f, _cooldown - dt);
    _castCooldown = std::max(0.0f, _castCooldown - dt);
    _grudge.Cool(dt);

    if (State == CultState::Stunned)
    {
        _stun -= dt;
        if (_stun > 0)
            return CultCommand::Stop();
        Enter(Raider ? CultState::March : CultState::Chase);
    }
    // Comes before the search for prey, so a retreating raider doesn't stop to fight.
    if (Raider && s.Retreat)
        return GoHome(s);

    const bool sees = s.HasTarget && DistanceXZ(s.Position, s.TargetPosition) <= Spec.Sight;
    const Prey prey = sees ? Prey{s.TargetId, s.TargetPosition, true} : Prey{_grudge.Id, _grudge.At, false};
    // Guards let prey go beyond leash and margin, 26 m from the post for a brute. Raiders have no
    // such limit.
    if ((sees || _grudge.Left > 0) && (Raider || DistanceXZ(Home, prey.Position) <= Spec.Leash + OutOfSight))
        return Fight(s, prey);
    return Raider ? March(s) : Guard(s);
}

CultCommand CultBrain::GoHome(const CultSenses& s)
{
    Become(CultState::Return);
    // Become keeps the clock running, so the limit counts from the start of the retreat; a stun on
    // the way restarts it.
    if (DistanceXZ(s.Position, Home) <= 2.0f || _stateTime > RetreatSeconds)
        return {.Vanish = true};
    return MoveTo(Home, Spec.RunSpeed);
}

CultCommand CultBrain::Fight(const CultSenses& s, const Prey& prey)
{
    const float distance = DistanceXZ(s.Position, prey.Position);
    // Prey within arm's reach is hit by hand, and a place known just from a grudge is walked to,
    // by casters as well.
    if (Spec.Kind == CultKind::Caster && prey.Seen && distance > Spec.AttackRange)
        return CastAt(s, prey, distance);

    if (State != CultState::Attack)
        Become(CultState::Chase);
    CultCommand command = distance <= 0.8f * Spec.AttackRange ? CultCommand::Stop() : MoveTo(prey.Position, Spec.RunSpeed);
    if (distance <= Spec.AttackRange && prey.Id != 0 && prey.Seen && _cooldown <= 0)
    {
        State = CultState::Attack;
        _cooldown = Spec.AttackCooldown;
        command.AttackId = prey.Id;
    }
    return command;
}

CultCommand CultBrain::CastAt(const CultSenses& s, const Prey& prey, float distance)
{
    Become(CultState::Cast);
    CultCommand command;
    // Between 6 and 11 m a caster stands still; nearer it backs off, farther it closes in. It can
    // throw while backing off too.
    if (distance > Spec.CastRange)
        command = MoveTo(prey.Position, Spec.RunSpeed);
    else if (distance < Spec.KeepAway)
        command = MoveTo(s.Position + DirectionOr(prey.Position, s.Position, Right) * 4.0f, Spec.RunSpeed);
    if (_castCooldown <= 0 && prey.Id != 0 && distance <= Spec.CastRange)
    {
        _castCooldown = Spec.CastCooldown;
        command.Cast = true;
        command.CastAt = prey.Position;
        command.CastTarget = prey.Id;
    }
    return command;
}

/// Toward the camp, through whatever stands in the way.
CultCommand CultBrain::March(const CultSenses& s)
{
    if (s.BarricadeId == 0)
    {
        Become(CultState::March);
        return MoveTo(Zero, Spec.WalkSpeed);
    }
    Become(CultState::Attack);
    const float distance = DistanceXZ(s.Position, s.BarricadePosition);
    // Stops at a brute's 2.3 m but hits from up to 2.6 m, so one that has stopped is surely in
    // reach.
    CultCommand command =
        distance > Spec.AttackRange + 0.6f ? MoveTo(s.BarricadePosition, Spec.WalkSpeed) : CultCommand::Stop();
    if (_cooldown <= 0 && distance <= Spec.AttackRange + 0.9f)
    {
        _cooldown = Spec.AttackCooldown;
        command.AttackBarricade = s.BarricadeId;
    }
    return command;
}

CultCommand CultBrain::Guard(const CultSenses& s)
{
    const float fromHome = DistanceXZ(s.Position, Home);
    // Beyond the leash it turns back, and then keeps going until 2 m from its post instead of
    // stopping at the edge.
    if (fromHome > Spec.Leash || (State == CultState::Return && fromHome > 2.0f))
    {
        Become(CultState::Return);
        return MoveTo(Home, Spec.WalkSpeed * 1.3f);
    }

    if (State == CultState::Idle && _stateTime >= 4.0f)
    {
        _wanderTarget = _rng.InsideCircleXZ(Home, 5);
        Enter(CultState::Wander);
    }
    if (State == CultState::Wander && _wanderTarget && DistanceXZ(s.Position, *_wanderTarget) >= 1.0f && _stateTime <= 10.0f)
        return MoveTo(*_wanderTarget, Spec.WalkSpeed);
    // Become, not Enter: the idle time must add up to 4 seconds over many calls before it wanders
    // again.
    Become(CultState::Idle);
    _wanderTarget.reset();
    return CultCommand::Stop();
}

}
