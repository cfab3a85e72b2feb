/*
 * Moves and arms a floating mob that throws bolts of fire at players it can see. Think takes it
 * through drifting, aiming and a volley, choosing by ShootIn, BoltsLeft and whom Quarry finds.
 * NewHover picks a free place near the anchor, and Drift and Lift move the mob as far as Fits
 * allows. Made has to run before the first Think, since it sets the hover point and the first
 * wait.
 */
#include "games/gloamforge/logic/stage/mobs/SpiritRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

constexpr float SpiritChest = 1.1f;    ///< where spirits aim, above a player's feet

constexpr float SpiritHeight = MobKinds::BodyHeight(MobKind::FlameSpirit),
                SpiritRadius = MobKinds::BodyRadius(MobKind::FlameSpirit);
constexpr float SpiritMiddle = SpiritHeight / 2.0f;
constexpr float SpiritHoverLow = 1.0f, SpiritHoverHigh = 2.5f;    ///< above the floor
// From one volley's first bolt to the next takes about 4 s: bolts leave at 0, 0.3 and 0.6 s, and
// aiming starts at 3 s, when ShootIn has dropped to 1.
constexpr float SpiritAimSeconds = 1.0f, SpiritVolleySeconds = 4.0f, SpiritBoltGap = 0.3f;
constexpr int SpiritBolts = 3;

// Lava counts as floor as well as obstacle, so a spirit can hover above a lava lake.
bool SpiritBlocked(Block b)
{
    return Blocks::IsSolid(b) || Blocks::IsLava(b);
}

Vec3 SpiritAnchor(const Mob& m)
{
    return m.FromSpawner ? m.Spawner.Center() : m.Home;
}

}

void SpiritRules::Made(Mob& m)
{
    m.Spirit.Hover = m.Position;
    m.ShootIn = 1.5f;
}

void SpiritRules::Think(Mob& m, float dt)
{
    constexpr float SpiritTurn = 40.0f;    ///< degrees a second, looking about
    if (m.ShootIn > 0.0f)
        m.ShootIn -= dt;
    if (Stage.Creatures.StandsStunned(m, dt))
        return;
    // Something was built where it floats.
    for (int k = 0; k <= 12; ++k)
        if (const Vec3 at = m.Position + Up * (0.25f * static_cast<float>(k)); Fits(at))
        {
            // At k = 0 this is where it already is, so a spirit with room stays put. Otherwise it
            // rises in steps of 0.25 m, up to 3 m, and doesn't move if none of them fits.
            m.Position = at;
            break;
        }
    CraftPlayer* quarry = Quarry(m);
    if (m.Spirit.BoltsLeft > 0)
        return Volley(m, quarry, dt);
    if (!quarry)
    {
        // Held at a second or more, so whoever comes into view is aimed at for a full second
        // before the first bolt.
        m.ShootIn = std::max(m.ShootIn, SpiritAimSeconds);
        m.AimFor = 0.0f;
        m.Yaw = DeltaAngle(0.0f, m.Yaw + (m.Id % 2 != 0 ? -SpiritTurn : SpiritTurn) * dt);
        m.Show(MobState::Wander);
        return Drift(m, dt);
    }
    Stage.Walking.Face(m, quarry->Position);
    if (m.ShootIn > SpiritAimSeconds + TimerSlack)
    {
        m.AimFor = 0.0f;
        m.Show(MobState::Chase);
        return Drift(m, dt);
    }
    m.Show(MobState::Aim);
    m.AimFor += dt;
    Lift(m, dt);
    if (m.ShootIn > TimerSlack)
        return;
    m.AimFor = m.Spirit.BoltIn = 0.0f;
    m.Spirit.BoltsLeft = SpiritBolts;
    m.ShootIn = SpiritVolleySeconds;
    // With dt 0 and BoltIn at 0 the first bolt leaves in this same tick.
    Volley(m, quarry, 0.0f);
}

void SpiritRules::Volley(Mob& m, const CraftPlayer* quarry, float dt)
{
    constexpr float SpiritBoltSpeed = 13.0f, SpiritBoltStart = 0.4f;
    if (!quarry)
    {
        m.Spirit.BoltsLeft = 0;
        return m.Show(MobState::Wander);
    }
    Stage.Walking.Face(m, quarry->Position);
    m.Show(MobState::Attack);
    m.Spirit.BoltIn -= dt;
    if (m.Spirit.BoltIn > TimerSlack)
        return;
    --m.Spirit.BoltsLeft;
    // Added, not assigned, so an overshoot carries over: at -0.02 the next wait is 0.28 s.
    m.Spirit.BoltIn += SpiritBoltGap;
    const Vec3 middle = Stage.MiddleOf(m), way = quarry->Position + Up * SpiritChest - middle;
    const float distance = glm::length(way);
    if (distance < 0.001f)
        return;
    const Vec3 direction = way / distance;
    // Half the distance caps the start point, so at close range the bolt doesn't appear beyond its
    // target.
    Stage.Shots.AddFire(ProjectileKind::FireBolt, middle + direction * std::min(SpiritBoltStart, distance / 2.0f),
                        direction * SpiritBoltSpeed, m);
}

CraftPlayer* SpiritRules::Quarry(Mob& m)
{
    constexpr float SpiritSight = 16.0f;
    const Vec3 middle = Stage.MiddleOf(m);
    const auto chest = [](const CraftPlayer& p) { return p.Position + Up * SpiritChest; };
    // Overwritten each time, null included. There is no memory, so a lone player who steps behind
    // cover ends the aim or the volley.
    m.Target =
        Stage.Nearest([&](const CraftPlayer& p) { return glm::distance(chest(p), middle); }, Stage.Creatures.InFog(SpiritSight),
                      [&](const CraftPlayer& p) { return World().LineOfSight(middle, chest(p)); });
    return m.Target;
}

// Where it hovers

bool SpiritRules::Fits(const Vec3& feet) const
{
    constexpr float FortressSlack = 0.01f;
    // The slack trims the box at top and bottom, so that touching a floor or ceiling doesn't count
    // as being inside it.
    const Cell from = Cell::Of(feet + Vec3(-SpiritRadius, FortressSlack, -SpiritRadius));
    const Cell to = Cell::Of(feet + Vec3(SpiritRadius, SpiritHeight - FortressSlack, SpiritRadius));
    for (int y = from.Y; y <= to.Y; ++y)
        for (int z = from.Z; z <= to.Z; ++z)
            for (int x = from.X; x <= to.X; ++x)
                if (!Gen.World.In(x, y, z) || SpiritBlocked(Gen.World.Get(x, y, z)))
                    return false;
    return true;
}

// Takes the first floor from c down to 6 cells below and counts the free cells over it, at most 5.
// With 3 free cells the feet may rise 2.95 m less the body height; if that is negative, there is
// no place. It looks at a single column and leaves the body's width to Fits.
std::optional<Vec3> SpiritRules::HoverAt(const Cell& c, float height) const
{
    constexpr int SpiritFloorSearch = 6, MostHeadroom = 5;
    const VoxelGrid& world = Gen.World;
    const int above = c.Y + 1;
    if (!world.In(c.X, 0, c.Z) || above < 1 || above > world.SizeY() - 1 || SpiritBlocked(world.Get(c.X, above, c.Z)))
        return std::nullopt;
    int floor = c.Y;
    const int lowest = std::max(0, c.Y - SpiritFloorSearch);
    while (floor >= lowest && !SpiritBlocked(world.Get(c.X, floor, c.Z)))
        --floor;
    if (floor < lowest)
        return std::nullopt;
    int headroom = 0;
    while (headroom < MostHeadroom && !SpiritBlocked(world.Get(c.X, floor + 1 + headroom, c.Z)))
        ++headroom;
    const float room = static_cast<float>(headroom) - SpiritHeight - 0.05f;
    if (room < 0.0f)
        return std::nullopt;
    return Cell{c.X, floor + 1, c.Z}.Feet() + Up * std::min(height, room);
}

void SpiritRules::HoverTo(Mob& m, const Vec3& feet)
{
    m.Spirit.Hover = feet;
    m.HasWander = true;
    m.RepathIn = Stage.Rng.Range(3.0f, 6.0f);
}

void SpiritRules::NewHover(Mob& m)
{
    constexpr float SpiritLeash = 10.0f, TurnsBack = 7.0f;
    // Up from the floor first, if it sank.
    const Cell here = Cell::Of(m.Position);
    if (const std::optional<Vec3> at = HoverAt(here, Stage.Rng.Range(SpiritHoverLow, SpiritHoverHigh)))
    {
        const Vec3 raised{m.Position.x, at->y, m.Position.z};
        const float floor = Stage.Wailers.GroundUnder(*at);
        if (floor > m.Position.y - 0.75f && raised.y > m.Position.y + 0.1f && Fits(raised))
            return HoverTo(m, raised);
    }
    const Vec3 anchor = SpiritAnchor(m), eye = Stage.MiddleOf(m);
    for (int i = 0; i < 8; ++i)
    {
        const float angle = Flat::DistanceXZ(m.Position, anchor) > TurnsBack
                                ? std::atan2(anchor.z - m.Position.z, anchor.x - m.Position.x) + Stage.Rng.Range(-1.0f, 1.0f)
                                : Stage.Rng.Range(0.0f, 2.0f * Pi);
        const Cell column = Cell::Of(Stage.Walking.Toward(m.Position, angle, Stage.Rng.Range(1.5f, 5.0f)));
        if (Flat::DistanceXZ(column.Center(), anchor) > SpiritLeash)
            continue;
        const std::optional<Vec3> at = HoverAt(column, Stage.Rng.Range(SpiritHoverLow, SpiritHoverHigh));
        if (at && World().LineOfSight(eye, *at + Up * SpiritMiddle))
            return HoverTo(m, *at);
    }
    m.HasWander = false;
    m.RepathIn = 0.5f;
}

void SpiritRules::Drift(Mob& m, float dt)
{
    m.RepathIn -= dt;
    if (m.RepathIn <= 0.0f)
        NewHover(m);
    const Vec3 way = m.Spirit.Hover - m.Position;
    const float distance = glm::length(way);
    if (!m.HasWander || distance < 0.001f)
        return;
    const Vec3 next = m.Position + way * (std::min(distance, m.Speed * dt) / distance);
    if (Fits(next))
    {
        m.Position = next;
        return;
    }
    // The body doesn't fit there, so the goal is given up and a new one is sought within 0.3 s of
    // drifting.
    m.HasWander = false;
    m.RepathIn = std::min(m.RepathIn, 0.3f);
}

// A full second of aiming gains 0.5 m, capped at 0.5 m above the hover point. From higher up it
// does nothing, and Drift brings the mob back down later.
void SpiritRules::Lift(Mob& m, float dt)
{
    constexpr float SpiritRise = 0.5f, Above = 0.5f;
    const Vec3 raised{m.Position.x, std::min(m.Spirit.Hover.y + Above, m.Position.y + SpiritRise * dt), m.Position.z};
    if (m.Position.y < raised.y && Fits(raised))
        m.Position = raised;
}

}
