/*
 * Drives an archer: it looks for prey, keeps its distance, and shoots when it has a clear line.
 * Moving and shooting are decided separately in one Think, so it can shoot while it closes in or
 * backs off. ShootIn ties them together: it runs down only with prey in sight and range, and
 * LooseArrow is called when it reaches zero.
 */
#include "games/gloamforge/logic/stage/mobs/ArcherRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

/// The same length, turned to the side and up.
Vec3 Turn(const Vec3& v, float yawDegrees, float pitchDegrees)
{
    const float length = glm::length(v);
    // A vector this short has no direction to turn.
    if (length < 0.00001f)
        return v;
    const float yaw = std::atan2(v.x, v.z) + yawDegrees * DegToRad;
    const float pitch = std::atan2(v.y, std::hypot(v.x, v.z)) + pitchDegrees * DegToRad;
    return Vec3(std::sin(yaw) * std::cos(pitch), std::sin(pitch), std::cos(yaw) * std::cos(pitch)) * length;
}

}

void ArcherRules::Think(Mob& a, float dt)
{
    constexpr float ArcherRange = 16.0f;
    constexpr float ArcherHold = 11.0f, ArcherBackOff = 4.0f;    ///< Stands and shoots between these.
    constexpr float ArcherShotSeconds = 2.4f, ArcherDrawSeconds = 0.8f;
    constexpr float BackOffVeers[]{0.0f, 45.0f, -45.0f, 90.0f, -90.0f};
    // Losing sight costs the draw: with 0.3 seconds left the wait goes back up to 0.8, while 2.0
    // stays as it is.
    const auto loseAim = [&] { a.ShootIn = std::max(a.ShootIn, ArcherDrawSeconds); };
    Stage.Walking.Settle(a, dt);
    if (Stage.Creatures.StandsStunned(a, dt))
        return;
    const CraftPlayer* prey = Stage.Creatures.Seek(a, Stage.Creatures.InFog(ArcherRange), 1.6f);
    if (!prey)
    {
        loseAim();
        a.Show(MobState::Wander);
        return Stage.Walking.WanderAbout(a, dt, Stage.Walking.StrollPath, StrollSpeed, Stage.Rng);
    }
    const Vec3 from = a.Position + Up * 1.5f, to = prey->Position + Up * 1.2f;
    const bool sees = World().LineOfSight(from, to);
    const float across = Flat::DistanceXZ(a.Position, prey->Position);
    a.Show(MobState::Chase);
    // With a clear line it backs off below 4 metres across and stands from 4 to 11. Farther out,
    // or without the line, it closes in.
    if (sees && across <= ArcherHold)
    {
        if (across < ArcherBackOff)
            Stage.Walking.Flee(a, prey->Position, dt, Stage.Walking.KeepsToTheDark, a.Speed, BackOffVeers);
        else
            a.DropPath();
        Stage.Walking.Face(a, prey->Position);
    }
    else
        Stage.Walking.ChaseAfter(a, prey->Position, dt, Stage.Walking.HuntPath);
    // This distance includes height, unlike the one across, so prey far above or below can be out
    // of range though near on the map.
    if (!sees || glm::distance(from, to) > ArcherRange)
        return loseAim();

    a.ShootIn -= dt;
    // The last 0.8 of the 2.4 seconds show the draw. This comes after the moving, so facing the
    // prey and the Aim state win over what was set there.
    if (a.ShootIn <= ArcherDrawSeconds)
    {
        Stage.Walking.Face(a, prey->Position);
        a.Show(MobState::Aim);
    }
    if (a.ShootIn > 0.0f)
        return;
    a.ShootIn = ArcherShotSeconds;
    LooseArrow(a, from, to);
}

void ArcherRules::LooseArrow(const Mob& a, const Vec3& from, const Vec3& at)
{
    constexpr float ArrowSpeed = 20.0f, ArrowSpreadFirst = 5.0f, ArrowSpreadLast = 1.5f;    ///< degrees to either side
    // Spread narrows from 5 to 1.5 degrees as FirstHalf goes from 0 to 1. Up and down it is 0.6 of
    // that, so 3 degrees at first.
    const float spread = Lerp(ArrowSpreadFirst, ArrowSpreadLast, StageSpec::FirstHalf(Spec.Stage));
    const float yaw = Stage.Rng.Range(-spread, spread), pitch = Stage.Rng.Range(-spread, spread) * 0.6f;
    // The spread turns the finished velocity, which leaves the arrow's speed unchanged.
    const Vec3 velocity = Turn(Flight::AimVelocity(from, at, ArrowSpeed), yaw, pitch);
    const Projectile& arrow = Stage.Shots.Add(ProjectileKind::Arrow, from, velocity, a.Damage, nullptr, a.Id);
    Stage.Emit(CraftEventKind::ArrowShot, {.Cell = Cell::Of(from), .Value = a.Id, .Mob = arrow.Id, .At = from});
}

}
