// The shell sits in a tower of the far isles, shut and safe. When it opens it sends an orb that follows a player, hurts them
// and lifts them off the ground. A strike breaks the orb.

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

constexpr float ShellPeekSeconds = 1.2f, ShellOpenAfter = 1.5f, ShellPeekMin = 3.0f, ShellPeekMax = 5.0f;
constexpr float OrbAim = 1.2f;  ///< above a player's feet
constexpr float OrbSteerEvery = 0.3f;

/// Turned toward another direction by so many radians at most, at the same length.
Vec3 TurnOrb(const Vec3& v, const Vec3& want, float most)
{
    const float speed = glm::length(v);
    if (speed < 1e-6f || glm::length(want) < 1e-6f)
        return v;
    const Vec3 a = v / speed, b = glm::normalize(want);
    const float along = glm::dot(a, b);
    // The angle left is within `most`, so it lands on the wanted direction and can't swing past
    // it.
    if (along >= std::cos(most))
        return b * speed;
    Vec3 aside = b - a * along;
    // When the two point opposite ways, no sideways part is left to normalize, so any
    // perpendicular serves: one made from Up, or from Right when the flight is nearly vertical.
    if (glm::length(aside) < 0.00001f)
        aside = std::abs(a.y) < 0.9f ? Up - a * a.y : Right - a * a.x;
    return (a * std::cos(most) + glm::normalize(aside) * std::sin(most)) * speed;
}

}

void CraftStage::ShellMade(Mob& m)
{
    m.State = MobState::Shut;
    m.OpenIn = _shellRng.Range(ShellPeekMin, ShellPeekMax);
    m.ShootIn = 1.0f;
}

void CraftStage::TickShells()
{
    // The flag is set on the first call, so later calls make no second set of shells.
    if (std::exchange(_shellsMade, true))
        return;
    for (const Cell& spot : Gen.ShellSpots)
    {
        Mob& m = MakeCreature(MobKind::Shell, spot.Feet());
        if (const Tower* tower = ShellTowerOf(spot))
            Face(m, tower->Door.Feet());
    }
}

const Tower* CraftStage::ShellTowerOf(const Cell& c) const
{
    // Bounds are inclusive, with one cell to spare below and above, so a cell directly under or on
    // top of the box still belongs to the tower.
    const auto tower = std::find_if(Gen.Towers.begin(), Gen.Towers.end(), [&](const Tower& t) {
        return c.X >= t.Min.X && c.X <= t.Max.X && c.Z >= t.Min.Z && c.Z <= t.Max.Z && c.Y >= t.Min.Y - 1 && c.Y <= t.Max.Y + 1;
    });
    return tower == Gen.Towers.end() ? nullptr : &*tower;
}

// Shut, Peek and Aim each run on a timer of their own, while ShootIn runs through all of them.
// Early on, an aim at 0 s sets ShootIn to 3.5; the orb leaves at 0.6, the shell shuts at 2.1, and
// it aims again at 3.5 if somebody stays in reach throughout.
void CraftStage::ThinkShell(Mob& m, float dt)
{
    if (m.Is(MobState::Burn))
        return;
    m.Stun = 0.0f;
    CraftPlayer* quarry = ShellQuarry(m);
    // Without a quarry the countdown stands still and is raised to a second at least: 0.2 becomes
    // 1.0, 2.5 stays. Whoever steps into reach thus has that long before it aims.
    m.ShootIn = quarry ? m.ShootIn - dt : std::max(m.ShootIn, 1.0f);
    const bool shoots = quarry && m.ShootIn <= TimerSlack;
    const auto over = [&](float& seconds) { return (seconds -= dt) <= TimerSlack; };

    if (m.Is(MobState::Aim))
    {
        // It holds on to the one it aimed at while that player can still be aimed at, then falls
        // back to the nearest. With neither, the time runs out and no orb leaves.
        CraftPlayer* at = m.Target && ShellAimsAt(m, *m.Target) ? m.Target : quarry;
        if (at)
            Face(m, at->Position);
        if (!over(m.OpenFor))
            return;
        if (at)
            SendOrb(m, *at);
        m.Target = at;
        m.State = MobState::Peek;
        m.OpenFor = ShellOpenAfter;
        return;
    }
    if (m.Is(MobState::Peek))
    {
        if (quarry)
            Face(m, quarry->Position);
        if (shoots)
            return StartShellAim(m, *quarry);
        if (!over(m.OpenFor))
            return;
        m.Target = nullptr;
        m.State = MobState::Shut;
        m.OpenIn = _shellRng.Range(ShellPeekMin, ShellPeekMax);
        return;
    }
    // Any state but Burn, Aim and Peek ends up here and counts as shut.
    m.State = MobState::Shut;
    if (shoots)
        return StartShellAim(m, *quarry);
    if (!over(m.OpenIn))
        return;
    m.State = MobState::Peek;
    m.OpenFor = ShellPeekSeconds;
    EmitMob(CraftEventKind::ShellOpens, m);
}

CraftPlayer* CraftStage::ShellQuarry(const Mob& m)
{
    return Nearest([&](const CraftPlayer& p) { return glm::distance(MiddleOf(m), p.Position + Up * OrbAim); }, Unlimited,
                   [&](const CraftPlayer& p) { return ShellAimsAt(m, p); });
}

/// Whoever is near its tower, not only near itself.
bool CraftStage::ShellAimsAt(const Mob& m, const CraftPlayer& p) const
{
    constexpr float ShellSight = 16.0f, ShellTowerReach = 6.0f, ShellBodyTall = 1.8f;
    const Vec3 middle = MiddleOf(m), aim = p.Position + Up * OrbAim;
    if (!p.Alive() || glm::distance(middle, aim) > ShellSight || InClearing(Bodies::StandCellOf(p.Position)))
        return false;
    const Cell at = Bodies::StandCellOf(m.Position);
    const Tower* tower = ShellTowerOf(at);
    const Cell min = tower ? tower->Min : at, max = tower ? tower->Max : at;
    const Vec3 lo(min.X, min.Y, min.Z), hi(max.X + 1, max.Y + 1, max.Z + 1);
    // The gap on each axis between the player's body and the box, 0 where they overlap. Max is
    // inclusive, hence the + 1 above: with X from 10 to 14 the box ends at 15, and a player at 18
    // is 3 away.
    const Vec3 gap = glm::max(Zero, glm::max(lo - (p.Position + Up * ShellBodyTall), p.Position - hi));
    return glm::length(gap) <= ShellTowerReach &&
           (Gen.World.LineOfSight(middle, aim) || Gen.World.LineOfSight(middle, p.Eye()));
}

void CraftStage::StartShellAim(Mob& m, CraftPlayer& q)
{
    constexpr float ShellAimSeconds = 0.6f, ShellEvery = 3.5f, ShellEveryLate = 3.0f;
    constexpr int ShellLateFrom = 90;
    m.State = MobState::Aim;
    m.OpenFor = ShellAimSeconds;
    m.ShootIn = Spec.Stage < ShellLateFrom ? ShellEvery : ShellEveryLate;
    m.Target = &q;
    Face(m, q.Position);
    EmitMob(CraftEventKind::ShellOpens, m, &q, 1);
}

void CraftStage::SendOrb(const Mob& m, CraftPlayer& q)
{
    constexpr float OrbSpeed = 5.0f;
    const Vec3 from = MiddleOf(m), way = q.Position + Up * OrbAim - from;
    if (glm::length(way) < 0.001f)
        return;
    const Vec3 direction = glm::normalize(way);
    Projectile& orb = AddFire(ProjectileKind::Orb, from, direction * OrbSpeed, m);
    orb.Quarry = &q;
    orb.Sent = direction;
    orb.SteerIn = OrbSteerEvery;
}

// Quarry is read without a check and may be cleared below, so the caller has to test it before
// each call.
void CraftStage::SteerOrb(Projectile& a, float seconds)
{
    constexpr float OrbTurnRadians = Pi / 2.0f;  // a second
    const CraftPlayer& q = *a.Quarry;
    if (!q.Alive() || InClearing(Bodies::StandCellOf(q.Position)))
        return;
    const Vec3 want = q.Position + Up * OrbAim - a.Position;
    if (glm::dot(want, a.Velocity) < 0.0f)
        a.Quarry = nullptr;  // flown past: it doesn't turn round
    else
        a.Velocity = TurnOrb(a.Velocity, want, seconds * OrbTurnRadians);
}

/// Phones fly their orb straight on until they are told of a turn.
void CraftStage::TellOrbSteer(Projectile& a, float dt)
{
    constexpr float OrbSteerCos = 0.9961947f;  // 5 degrees
    a.SteerIn -= dt;
    if (a.SteerIn > TimerSlack)
        return;
    // Overdue time is dropped, so one long tick doesn't bring several messages in a row.
    a.SteerIn = std::max(0.0f, a.SteerIn) + OrbSteerEvery;
    const Vec3 direction = Normalize(a.Velocity);
    // Compared with the direction last told, not with the last tick, so small turns add up until
    // they pass the limit.
    if (direction == Zero || glm::dot(direction, a.Sent) >= OrbSteerCos)
        return;
    EmitProjectile(CraftEventKind::OrbSteered, a, nullptr, static_cast<int>(a.Kind));
    a.Sent = direction;
}

bool CraftStage::BreakOrb(CraftPlayer& p)
{
    Projectile* orb = InFrontOf(p, ProjectileKind::Orb);
    if (!orb)
        return false;
    Swing(p);
    ++p.OrbsBroken;
    // The event still reads the orb, so it has to go out before the erase, after which the pointer
    // no longer names this orb.
    EmitProjectile(CraftEventKind::OrbBroken, *orb, &p, static_cast<int>(orb->Kind));
    Projectiles.erase(Projectiles.begin() + (orb - Projectiles.data()));
    return true;
}

float CraftStage::FloatOnHit(float left)
{
    constexpr float FloatSeconds = 2.5f, FloatMore = 1.5f, FloatMost = 5.0f;
    // With 0 or 0.4 s left the float lasts 2.5 s, with 2 left 3.5, and with 4 left it stops at 5.
    return left <= 0.0f ? FloatSeconds : std::min(FloatMost, std::max(FloatSeconds, left + FloatMore));
}

void CraftStage::FloatByOrb(CraftPlayer& p, int shell)
{
    const float seconds = FloatOnHit(p.FloatUntil - Time);
    ++p.Floats;
    p.FloatUntil = Time + seconds;
    EmitPlayer(CraftEventKind::Floated, p, RoundToInt(seconds * 10.0f), shell);
}

}
