/*
 * Moves everything that flies and settles what it hits. Add puts a projectile in the stage's list,
 * and Tick passes each to FlyOn, which cuts the tick into short steps and asks Meets about every
 * one. Meets finds the nearest thing on the way and hands over to ArrowMeets, FireMeets or
 * EyeMeets; a flight that ends without a hit goes to Gone. A return of true from FlyOn, Meets or
 * EyeMeets means the flight is over, and only Tick then erases it, so the others can still use the
 * projectile.
 */
#include "games/gloamforge/logic/stage/features/ShotRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

struct FlightRules
{
    float Life;      ///< Seconds; a hair below 8, since steps of 0.1 s add up to a little less.
    float Lowest;    ///< metres
    float Size;      ///< Added to every body it may meet.
};

// The kind's number is the index, so the rows must keep the order of ProjectileKind.
constexpr FlightRules RulesOf(ProjectileKind kind)
{
    constexpr FlightRules Rules[] = {
        {6.0f, -8.0f, 0.0f},                               // Arrow
        {7.999f, -8.0f, 0.3f},                             // Fireball
        {7.999f, -8.0f, 0.1f},                             // FireBolt
        {7.999f, -8.0f, 0.25f},                            // Orb
        {EyeThrow::EyeLife, EyeThrow::VoidDepth, 0.0f},    // Eye
    };
    return Rules[static_cast<size_t>(kind)];
}

// What an arrow tells of its end.
enum Struck
{
    // These go out as the event's value, so their order matters to whoever reads it.
    StruckBlock,
    StruckPlayer,
    StruckNothing,
    StruckCreature
};

}

Projectile& ShotRules::Add(ProjectileKind kind, const Vec3& from, const Vec3& velocity, float damage, CraftPlayer* owner,
                           int shooter)
{
    constexpr int MostIds = 65535;    // they travel in 16 bits
    // Ids run from 1 to 65535 and then start at 1 again, as 65535 % 65535 + 1 is 1. 0 is never
    // given out.
    const int id = std::exchange(_nextArrow, _nextArrow % MostIds + 1);
    return Stage.Projectiles.emplace_back(Projectile{.Id = id,
                                                     .Kind = kind,
                                                     .Position = from,
                                                     .Velocity = velocity,
                                                     .Owner = owner,
                                                     .Shooter = shooter,
                                                     .Damage = damage,
                                                     .Loosed = Stage.Time});
}

Projectile& ShotRules::AddFire(ProjectileKind kind, const Vec3& from, const Vec3& velocity, const Mob& shooter)
{
    Projectile& fire = Add(kind, from, velocity, shooter.Damage, nullptr, shooter.Id);
    Stage.Emit(CraftEventKind::FireballShot,
               {.Cell = Cell::Of(from), .Value = static_cast<int>(kind), .Mob = fire.Id, .At = from});
    return fire;
}

void ShotRules::Tick(float dt)
{
    // Going backwards, an erased entry doesn't shift those still to come. What was loosed at the
    // present time waits for the next tick.
    for (size_t i = Stage.Projectiles.size(); i-- > 0;)
        if (Stage.Projectiles[i].Loosed < Stage.Time && FlyOn(Stage.Projectiles[i], dt))
            Stage.Projectiles.erase(Stage.Projectiles.begin() + static_cast<ptrdiff_t>(i));
}

bool ShotRules::FlyOn(Projectile& a, float dt)
{
    a.Age += dt;
    // No step longer than half a metre: bodies are not much wider.
    const int steps = std::max(1, static_cast<int>(std::ceil(glm::length(a.Velocity) * dt * 2.0f)));
    // At 30 m/s and a tick of 0.1 s the way is 3 m, which makes 6 steps of about 0.017 s.
    const float seconds = dt / static_cast<float>(steps);
    for (int i = 0; i < steps; ++i)
    {
        if (a.Quarry)
            Stage.Shells.SteerOrb(a, seconds);
        // Flown on copies: Meets still needs the old position as the start of the step, and the
        // new one is stored only if nothing was met.
        Vec3 to = a.Position, velocity = a.Velocity;
        Flight::Fly(to, velocity, seconds, a.Kind);
        // Cuts the step off at the lava before Meets looks, so a body or block in front of the
        // lava is still hit, and one behind it is not. Eyes fly on through lava.
        const bool lava = a.Kind != ProjectileKind::Eye && IntoLava(a.Position, to);
        if (Meets(a, to))
            return true;
        if (lava)
        {
            Gone(a, to);
            return true;
        }
        a.Position = to;
        a.Velocity = velocity;
    }
    const FlightRules rules = RulesOf(a.Kind);
    if (a.Age >= rules.Life || a.Position.y <= rules.Lowest)
    {
        Gone(a, a.Position);
        return true;
    }
    if (a.Kind == ProjectileKind::Orb)
        Stage.Shells.TellOrbSteer(a, dt);
    return false;
}

/// Shortens the way to the first lava on it.
bool ShotRules::IntoLava(const Vec3& from, Vec3& to) const
{
    constexpr float ArrowLavaStep = 0.1f;
    const Vec3 way = to - from;
    // Probes lie at most 0.1 m apart: 0.45 m takes 5 of them, 0.09 m each. The start itself isn't
    // probed, and without lava the end stays untouched.
    const int probes = std::max(1, static_cast<int>(std::ceil(glm::length(way) / ArrowLavaStep)));
    for (int i = 1; i <= probes; ++i)
        if (const Vec3 at = from + way * (static_cast<float>(i) / static_cast<float>(probes));
            Blocks::IsLava(Gen.World.Get(Cell::Of(at))))
        {
            to = at;
            return true;
        }
    return false;
}

bool ShotRules::Meets(Projectile& a, const Vec3& to)
{
    const Vec3 from = a.Position, way = to - from;
    const float length = glm::length(way);
    // Too short a way has no direction, and the divisions by length below would fail.
    if (length < 1e-6f)
        return false;
    std::optional<VoxelHit> block = World().Raycast(from, way, length, true);
    if (block && !World().In(block->Cell))
        block.reset();
    if (a.Kind == ProjectileKind::Eye)
        return block && EyeMeets(a, *block);

    // A block at the same distance shields a body.
    float best = block ? std::min(1.0f, block->Distance / length) : Unlimited;
    CraftPlayer* player = nullptr;
    Mob* creature = nullptr;
    const float size = RulesOf(a.Kind).Size;
    // Takes a body only if it is nearer than the best so far, so after the loop the pointer holds
    // the nearest. With a block at 0.6 of the way, a body at 0.4 is taken and a later one at 0.5
    // refused. The projectile's size widens the body on all sides.
    const auto meets = [&](const Vec3& feet, float low, float high, float radius) {
        const std::optional<float> at = Bodies::SegmentHitsBody(from, to, feet, low - size, high + size, radius + size);
        if (!at || *at >= best)
            return false;
        best = *at;
        return true;
    };
    // Shots by players pass through other players, and all other shots pass through creatures.
    if (a.ByPlayer())
    {
        for (Mob& m : Stage.Mobs)
            if (MobKinds::IsHostile(m.Kind) && !m.Leaving() &&
                meets(m.Position, 0.0f, MobKinds::BodyHeight(m.Kind), MobKinds::BodyRadius(m.Kind)))
                creature = &m;
    }
    else
    {
        for (CraftPlayer& p : Stage.Players)
            if (p.Alive() && meets(p.Position, 0.2f, 1.7f, 0.4f))
                player = &p;
    }
    // With nothing met, best is still Unlimited. A block's share is capped at 1, so rounding can't
    // lose a hit at the very end of the step.
    if (best > 1.0f)
        return false;

    const Vec3 point = from + way * best;
    // Fire that strikes a block ends 0.1 m short of it, so that it bursts in front of the block
    // and not inside.
    if (a.Kind == ProjectileKind::Arrow)
        ArrowMeets(a, point, player, creature);
    else
        FireMeets(a, player || creature ? point : point - way / length * 0.1f, player, creature);
    return true;
}

void ShotRules::ArrowMeets(Projectile& a, const Vec3& at, CraftPlayer* player, Mob* creature)
{
    a.Position = at;
    if (player)
        Stage.Harm.Hurt(*player, a.Damage, a.Shooter);
    if (creature)
        Stage.Strikes.ArrowHits(a, *creature);
    Stage.EmitProjectile(CraftEventKind::ArrowStruck, a, player ? player : a.Owner,
                         player     ? StruckPlayer
                         : creature ? StruckCreature
                                    : StruckBlock);
}

void ShotRules::FireMeets(Projectile& a, const Vec3& at, CraftPlayer* player, Mob* creature)
{
    constexpr float FireballBlastRadius = 1.3f;
    if (a.Kind == ProjectileKind::Fireball)
    {
        // A Wailer falls to a fireball whatever its damage. For all others, only the burst below
        // does harm.
        if (creature && creature->Kind == MobKind::Wailer)
            Stage.Harm.Fell(*creature, a.Owner);
        Gone(a, at);
        Stage.Blasts.Burst(at, {FireballBlastRadius, a.Damage}, a.Owner, a.ByPlayer() ? 0 : a.Shooter);
        return;
    }
    if (player)
        Stage.Harm.Hurt(*player, a.Damage, a.Shooter);
    // Asked after Hurt, which may just have put the player down.
    if (player && player->Alive() && a.Kind == ProjectileKind::Orb)
        Stage.Shells.FloatByOrb(*player, a.Shooter);
    Gone(a, at);
}

/// It carries its thrower when it comes down on top of the block that it was aimed at.
bool ShotRules::EyeMeets(Projectile& a, const VoxelHit& hit)
{
    constexpr float EyeLandHurt = 2.0f;
    // An eye must have an owner, as IslesRules::Throw gives it; there is no test for null.
    CraftPlayer& p = *a.Owner;
    const Cell above = a.Aimed.Offset(0, 1, 0);
    // The eye has to come in through the cell above its target, not from a side. Whether one can
    // stand there is asked again on landing, since the blocks may have changed during the flight.
    if (hit.Cell != a.Aimed || hit.Before != above || !EyeThrow::TopStandable(World(), a.Aimed) || !p.Alive())
    {
        Gone(a, hit.Point);
        return true;
    }
    p.PutAt(above);
    // Comes after the move, so the player is hurt at the landing place. Armour softens it, as with
    // any call of Hurt.
    Stage.Harm.Hurt(p, EyeLandHurt, 0);
    Stage.Emit(CraftEventKind::EyeLanded, {.Player = &p, .Cell = above, .Mob = a.Id, .At = p.Position});
    a.Position = hit.Point;
    return true;
}

/// It is lost, or has burst.
void ShotRules::Gone(Projectile& a, const Vec3& at)
{
    a.Position = at;
    switch (a.Kind)
    {
    case ProjectileKind::Arrow: return Stage.EmitProjectile(CraftEventKind::ArrowStruck, a, a.Owner, StruckNothing);
    // The 1 marks an eye that was lost; the landing in EyeMeets sets no value.
    case ProjectileKind::Eye: return Stage.EmitProjectile(CraftEventKind::EyeLanded, a, a.Owner, 1);
    // All three share one event, and its value tells the kind.
    case ProjectileKind::Fireball:
    case ProjectileKind::FireBolt:
    case ProjectileKind::Orb: return Stage.EmitProjectile(CraftEventKind::FireballBurst, a, a.Owner, static_cast<int>(a.Kind));
    }
}

}
