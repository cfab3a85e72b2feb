/*
 * Places a shell on each shell spot, runs its cycle of shut, peeking and aiming, and steers the
 * orbs it sends. Come makes the shells; Think then finds a player through Quarry and AimsAt, and
 * goes by way of StartAim to SendOrb. From there the orb carries its own state: SteerOrb bends its
 * velocity toward the quarry, and TellOrbSteer reports the bends. BreakOrb removes an orb that a
 * player strikes, and FloatByOrb starts or lengthens a float. The shell's timers count down in
 * seconds, whereas FloatUntil is a moment in stage time.
 */
#include "games/gloamforge/logic/stage/mobs/ShellRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

constexpr float ShellPeekSeconds = 1.2f, ShellOpenAfter = 1.5f, ShellPeekMin = 3.0f, ShellPeekMax = 5.0f;
constexpr float OrbAim = 1.2f;    ///< above a player's feet
constexpr float OrbSteerEvery = 0.3f;

/// Turned toward another direction by `most` radians at most, at the same length.
Vec3 TurnOrb(const Vec3& v, const Vec3& want, float most)
{
    const float speed = glm::length(v);
    // A zero length has no direction, and normalizing it would divide by zero.
    if (speed < 1e-6f || glm::length(want) < 1e-6f)
        return v;
    const Vec3 a = v / speed, b = glm::normalize(want);
    const float along = glm::dot(a, b);
    if (along >= std::cos(most))
        return b * speed;
    Vec3 aside = b - a * along;
    if (glm::length(aside) < 0.00001f)
        aside = std::abs(a.y) < 0.9f ? Up - a * a.y : Right - a * a.x;
    // `a` and the normalized `aside` are perpendicular unit vectors, so this turns by `most` and
    // keeps the speed. At a quarter turn a second, 0.1 s of steering gives 9 degrees.
    return (a * std::cos(most) + glm::normalize(aside) * std::sin(most)) * speed;
}

}

void ShellRules::Made(Mob& m)
{
    m.State = MobState::Shut;
    m.Shell.PeekIn = _rng.Range(ShellPeekMin, ShellPeekMax);
    // Even with somebody in reach, a new shell waits a second before it aims.
    m.ShootIn = 1.0f;
}

void ShellRules::Come()
{
    if (std::exchange(_made, true))
        return;
    for (const Cell& spot : Gen.ShellSpots)
    {
        Mob& m = Stage.Creatures.Make(MobKind::Shell, spot.Feet());
        // A spot outside the towers has no door to face, so the shell keeps the yaw it was made
        // with.
        if (const Tower* tower = TowerOf(spot))
            Stage.Walking.Face(m, tower->Door.Feet());
    }
}

const Tower* ShellRules::TowerOf(const Cell& c) const
{
    const auto tower = std::find_if(Gen.Towers.begin(), Gen.Towers.end(), [&](const Tower& t) {
        return c.X >= t.Min.X && c.X <= t.Max.X && c.Z >= t.Min.Z && c.Z <= t.Max.Z && c.Y >= t.Min.Y - 1 && c.Y <= t.Max.Y + 1;
    });
    return tower == Gen.Towers.end() ? nullptr : &*tower;
}

void ShellRules::Think(Mob& m, float dt)
{
    // The code below writes State directly, without the guard in Show, so a burning shell has to
    // leave here or its Burn would be overwritten.
    if (m.Is(MobState::Burn))
        return;
    m.Stun = 0.0f;
    CraftPlayer* quarry = Quarry(m);
    m.ShootIn = quarry ? m.ShootIn - dt : std::max(m.ShootIn, 1.0f);
    const bool shoots = quarry && m.ShootIn <= TimerSlack;
    // Each call takes dt off the timer, so a timer may be asked just once a tick.
    const auto over = [&](float& seconds) { return (seconds -= dt) <= TimerSlack; };

    if (m.Is(MobState::Aim))
    {
        CraftPlayer* at = m.Target && AimsAt(m, *m.Target) ? m.Target : quarry;
        if (at)
            Stage.Walking.Face(m, at->Position);
        if (!over(m.Shell.OpenFor))
            return;
        if (at)
            SendOrb(m, *at);
        m.Target = at;
        m.State = MobState::Peek;
        m.Shell.OpenFor = ShellOpenAfter;
        return;
    }
    if (m.Is(MobState::Peek))
    {
        if (quarry)
            Stage.Walking.Face(m, quarry->Position);
        // An open shell goes straight to aiming, without shutting first.
        if (shoots)
            return StartAim(m, *quarry);
        if (!over(m.Shell.OpenFor))
            return;
        m.Target = nullptr;
        m.State = MobState::Shut;
        m.Shell.PeekIn = _rng.Range(ShellPeekMin, ShellPeekMax);
        return;
    }
    m.State = MobState::Shut;
    if (shoots)
        return StartAim(m, *quarry);
    if (!over(m.Shell.PeekIn))
        return;
    m.State = MobState::Peek;
    m.Shell.OpenFor = ShellPeekSeconds;
    Stage.EmitMob(CraftEventKind::ShellOpens, m);
}

CraftPlayer* ShellRules::Quarry(const Mob& m)
{
    // Distance is taken to the same point that AimsAt measures to, and that filter sets the range,
    // so no limit is needed here.
    return Stage.Nearest([&](const CraftPlayer& p) { return glm::distance(Stage.MiddleOf(m), p.Position + Up * OrbAim); },
                         Unlimited, [&](const CraftPlayer& p) { return AimsAt(m, p); });
}

/// Whoever is near its tower, not only near itself.
bool ShellRules::AimsAt(const Mob& m, const CraftPlayer& p) const
{
    constexpr float ShellSight = 16.0f, ShellTowerReach = 6.0f, ShellBodyTall = 1.8f;
    const Vec3 middle = Stage.MiddleOf(m), aim = p.Position + Up * OrbAim;
    if (!p.Alive() || glm::distance(middle, aim) > ShellSight || Stage.Blasts.InClearing(Bodies::StandCellOf(p.Position)))
        return false;
    const Cell at = Bodies::StandCellOf(m.Position);
    const Tower* tower = TowerOf(at);
    // A shell outside the towers is measured from its own cell instead.
    const Cell min = tower ? tower->Min : at, max = tower ? tower->Max : at;
    const Vec3 lo(min.X, min.Y, min.Z), hi(max.X + 1, max.Y + 1, max.Z + 1);
    const Vec3 gap = glm::max(Zero, glm::max(lo - (p.Position + Up * ShellBodyTall), p.Position - hi));
    // One clear line is enough, to the aim point or to the eyes, so a player whose body is hidden
    // by a low wall can still be aimed at.
    return glm::length(gap) <= ShellTowerReach &&
           (Gen.World.LineOfSight(middle, aim) || Gen.World.LineOfSight(middle, p.Eye()));
}

void ShellRules::StartAim(Mob& m, CraftPlayer& q)
{
    constexpr float ShellAimSeconds = 0.6f, ShellEvery = 3.5f, ShellEveryLate = 3.0f;
    constexpr int ShellLateFrom = 90;
    m.State = MobState::Aim;
    m.Shell.OpenFor = ShellAimSeconds;
    // Set as the aim starts, so the 0.6 s of aiming count toward the interval: stage 89 waits 3.5
    // s, stage 90 waits 3.
    m.ShootIn = Spec.Stage < ShellLateFrom ? ShellEvery : ShellEveryLate;
    m.Target = &q;
    Stage.Walking.Face(m, q.Position);
    Stage.EmitMob(CraftEventKind::ShellOpens, m, &q, 1);
}

void ShellRules::SendOrb(const Mob& m, CraftPlayer& q)
{
    constexpr float OrbSpeed = 5.0f;
    const Vec3 from = Stage.MiddleOf(m), way = q.Position + Up * OrbAim - from;
    if (glm::length(way) < 0.001f)
        return;
    const Vec3 direction = glm::normalize(way);
    Projectile& orb = Stage.Shots.AddFire(ProjectileKind::Orb, from, direction * OrbSpeed, m);
    orb.Quarry = &q;
    orb.Sent = direction;
    orb.SteerIn = OrbSteerEvery;
}

void ShellRules::SteerOrb(Projectile& a, float seconds)
{
    constexpr float OrbTurnRadians = Pi / 2.0f;    // a second
    const CraftPlayer& q = *a.Quarry;
    // Quarry is kept here: the orb flies straight on for now, and can steer again once the player
    // is out of the clearing.
    if (!q.Alive() || Stage.Blasts.InClearing(Bodies::StandCellOf(q.Position)))
        return;
    const Vec3 want = q.Position + Up * OrbAim - a.Position;
    if (glm::dot(want, a.Velocity) < 0.0f)
        a.Quarry = nullptr;    // flown past: it doesn't turn round
    else
        a.Velocity = TurnOrb(a.Velocity, want, seconds * OrbTurnRadians);
}

/// Phones fly their orb straight on until they are told of a turn.
void ShellRules::TellOrbSteer(Projectile& a, float dt)
{
    constexpr float OrbSteerCos = 0.9961947f;    // 5 degrees
    a.SteerIn -= dt;
    if (a.SteerIn > TimerSlack)
        return;
    // The timer starts again even if no turn is told below, so the direction is next looked at
    // about 0.3 s later.
    a.SteerIn = std::max(0.0f, a.SteerIn) + OrbSteerEvery;
    const Vec3 direction = Normalize(a.Velocity);
    if (direction == Zero || glm::dot(direction, a.Sent) >= OrbSteerCos)
        return;
    Stage.EmitProjectile(CraftEventKind::OrbSteered, a, nullptr, static_cast<int>(a.Kind));
    a.Sent = direction;
}

bool ShellRules::BreakOrb(CraftPlayer& p)
{
    Projectile* orb = Stage.Strikes.InFrontOf(p, ProjectileKind::Orb);
    if (!orb)
        return false;
    Stage.Strikes.Swing(p);
    ++p.OrbsBroken;
    Stage.EmitProjectile(CraftEventKind::OrbBroken, *orb, &p, static_cast<int>(orb->Kind));
    // The orb lies inside Projectiles, so subtracting data() gives its index for the erase.
    Stage.Projectiles.erase(Stage.Projectiles.begin() + (orb - Stage.Projectiles.data()));
    return true;
}

float ShellRules::FloatOnHit(float left)
{
    constexpr float FloatSeconds = 2.5f, FloatMore = 1.5f, FloatMost = 5.0f;
    return left <= 0.0f ? FloatSeconds : std::min(FloatMost, std::max(FloatSeconds, left + FloatMore));
}

void ShellRules::FloatByOrb(CraftPlayer& p, int shell)
{
    // What is left is 0 or less when the player isn't floating, which FloatOnHit takes as a fresh
    // float.
    const float seconds = FloatOnHit(p.FloatUntil - Stage.Time);
    ++p.Floats;
    p.FloatUntil = Stage.Time + seconds;
    // The length goes out in tenths of a second: 3.5 s is sent as 35.
    Stage.EmitPlayer(CraftEventKind::Floated, p, RoundToInt(seconds * 10.0f), shell);
}

}
