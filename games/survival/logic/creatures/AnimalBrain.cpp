/*
 * Turns what an animal senses into one command: where to go, how fast and whom to bite. Think runs
 * down the timers, sits out a stun and leaves the fire's light before Hunt or Graze decides; both
 * can end in Roam. TakeDamage gives no command: it leaves a grudge and perhaps a new state for the
 * next Think. Enter restarts _stateTime, while Become keeps it if the state is the same, and the
 * waits below depend on that.
 */
#include "games/survival/logic/creatures/AnimalBrain.h"

#include <algorithm>

namespace Zuvo::Games::Survival::Logic
{

namespace
{

constexpr float LightMargin = 0.5f;    ///< metres beyond the light that animals shun too
constexpr float OutOfSight = 6.0f;     ///< metres past its leash where prey is safe

bool InLight(const AnimalSenses& s, const Vec3& p)
{
    return s.FireLit && DistanceXZ(p, s.FireCenter) < s.FireLight + LightMargin;
}

/// The point, or one outside the light on the same side.
Vec3 OutOfLight(const AnimalSenses& s, const Vec3& p)
{
    // Two metres out is past the margin of InLight, so the result doesn't count as lit: with a
    // light of 10 m, a point at 10.4 m moves to 12 m.
    return InLight(s, p) ? s.FireCenter + DirectionOr(s.FireCenter, p, Right) * (s.FireLight + 2.0f) : p;
}

AnimalCommand MoveTo(const Vec3& to, float speed) { return {AnimalMove::MoveTo, to, speed}; }

}

void AnimalBrain::TakeDamage(float amount, float stunSeconds, int byId, const Vec3& byPosition)
{
    // Noted before Survives, which is false for a deadly blow too, so the killer is recorded.
    if (amount > 0 && !IsDead())
        LastHitBy = byId;
    if (!Survives(amount, stunSeconds))
        return;
    _grudge = {Grudge::Lasts, byId, byPosition};
    // A stunned one stays stunned and flees once Think has run the stun down. Hunters need no new
    // state: the grudge sends them after the attacker.
    if (!(stunSeconds > 0) && !Spec.Hostile)
        Enter(AnimalState::Flee);
}

AnimalCommand AnimalBrain::Think(const AnimalSenses& s, float dt)
{
    if (IsDead())
        return AnimalCommand::Stop();
    _stateTime += dt;
    _cooldown = std::max(0.0f, _cooldown - dt);
    _grudge.Cool(dt);

    if (State == AnimalState::Stunned)
    {
        _stun -= dt;
        if (_stun > 0)
            return AnimalCommand::Stop();
        Enter(Spec.Hostile ? AnimalState::Chase : AnimalState::Flee);
    }
    if (InLight(s, s.Position))
        return MoveTo(OutOfLight(s, s.Position), Spec.RunSpeed);
    return Spec.Hostile ? Hunt(s) : Graze(s);
}

AnimalCommand AnimalBrain::Graze(const AnimalSenses& s)
{
    constexpr float KeepsFleeing = 3.0f;
    if (s.HasTarget && DistanceXZ(s.Position, s.TargetPosition) < Spec.FleeAt)
    {
        Become(AnimalState::Flee);
        return FleeFrom(s, s.TargetPosition);
    }
    // Counts from the start of the flight, not from the last time a survivor was near. A bunny
    // shot from afar has no target and runs from where the blow came.
    if (State == AnimalState::Flee && _stateTime < KeepsFleeing)
        return FleeFrom(s, s.HasTarget ? s.TargetPosition : _grudge.At);
    if (!s.Dark)
        return Roam(s);

    const Vec3 home = OutOfLight(s, Home);
    if (DistanceXZ(s.Position, home) > 1.5f)
        return WalkHome(home);
    Enter(AnimalState::Idle);
    return AnimalCommand::Stop();
}

AnimalCommand AnimalBrain::FleeFrom(const AnimalSenses& s, const Vec3& danger) const
{
    Vec3 goal = s.Position + DirectionOr(danger, s.Position, Forward) * 8.0f;
    // A bunny 26 m from home that runs straight out would aim at 34 m; this pulls the goal back to
    // 30 m.
    if (DistanceXZ(Home, goal) > Spec.Leash)
        goal = Home + Platform::Logic::Flat::DirectionXZ(Home, goal) * Spec.Leash;
    return MoveTo(OutOfLight(s, goal), Spec.RunSpeed);
}

AnimalCommand AnimalBrain::WalkHome(const Vec3& home)
{
    Become(AnimalState::Return);
    return MoveTo(home, Spec.WalkSpeed * 1.3f);
}

AnimalCommand AnimalBrain::Hunt(const AnimalSenses& s)
{
    const bool sees = s.HasTarget && DistanceXZ(s.Position, s.TargetPosition) <= (s.Dark ? Spec.NightSight : Spec.Sight);
    const Vec3 quarry = sees ? s.TargetPosition : _grudge.At;
    if ((sees || _grudge.Left > 0) && DistanceXZ(Home, quarry) <= Spec.Leash + OutOfSight && !InLight(s, quarry))
    {
        if (State != AnimalState::Attack)
            Become(AnimalState::Chase);
        const float distance = DistanceXZ(s.Position, quarry);
        // Stops short of its full reach, a wolf at 1.36 m of 1.7 m, so prey that shifts a little
        // can still be bitten.
        AnimalCommand command = distance <= 0.8f * Spec.AttackRange ? AnimalCommand::Stop() : MoveTo(quarry, Spec.RunSpeed);
        if (sees && distance <= Spec.AttackRange && _cooldown <= 0 && s.TargetId != 0)
        {
            command.AttackId = s.TargetId;
            _cooldown = Spec.AttackCooldown;
            State = AnimalState::Attack;
        }
        return command;
    }

    const Vec3 home = OutOfLight(s, Home);
    // Once on its way back it goes on to within 2 m, or it would turn around right at the leash.
    // Arrival is measured to the point outside the light, as Home itself may be lit.
    if (DistanceXZ(s.Position, Home) > Spec.Leash || (State == AnimalState::Return && DistanceXZ(s.Position, home) > 2.0f))
        return WalkHome(home);
    return Roam(s);
}

AnimalCommand AnimalBrain::Roam(const AnimalSenses& s)
{
    constexpr float MostSeconds = 12.0f;
    if (State != AnimalState::Wander)
    {
        Become(AnimalState::Idle);
        // Become above lets this wait add up over several calls; Enter would restart it each time
        // and the animal would never set off.
        if (_stateTime < (Spec.Hostile ? 5.0f : 3.0f))
            return AnimalCommand::Stop();
        _wanderTarget = OutOfLight(s, _rng.InsideCircleXZ(Home, Spec.Wander));
        Enter(AnimalState::Wander);
    }
    if (_wanderTarget && DistanceXZ(s.Position, *_wanderTarget) >= 1.0f && _stateTime <= MostSeconds)
        return MoveTo(*_wanderTarget, Spec.WalkSpeed);
    Enter(AnimalState::Idle);
    _wanderTarget.reset();
    return AnimalCommand::Stop();
}

}
