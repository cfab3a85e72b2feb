#include "games/gloamforge/logic/stage/features/WalkRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

using Bodies::StandCellOf;

void WalkRules::Settle(Mob& m, float dt)
{
    constexpr float FallSpeed = 9.0f;
    const float fallen = m.Position.y - FallSpeed * dt;
    const Cell c = StandCellOf(m.Position);
    if (World().IsSolid(c.X, c.Y - 1, c.Z))
    {
        if (m.Position.y > static_cast<float>(c.Y))
            m.Position.y = std::max(static_cast<float>(c.Y), fallen);
        return;
    }
    const bool tall = m.Kind == MobKind::SilentHead || m.Kind == MobKind::ElderSilent;
    const int floor = World().StandAtOrBelow(c.X, c.Y, c.Z, tall ? StalkerCells : MobKinds::WalkCells(m.Kind));
    if (floor >= 0)
        m.Position.y = std::max(static_cast<float>(floor), fallen);
    else if (World().VoidBelow)
        m.Position.y = fallen;
}

int WalkRules::StandingNear(int x, int aroundY, int z, int height, int range) const
{
    const VoxelGrid& world = Gen.World;
    if (!world.In(x, 0, z))
        return -1;
    if (world.CanStand(x, aroundY, z, height))
        return aroundY;
    for (int off = 1; off <= range; ++off)
        for (int y : {aroundY - off, aroundY + off})
            if (world.CanStand(x, y, z, height))
                return y;
    return -1;
}

bool WalkRules::SolidIn(int x, int z, int lo, int hi) const
{
    for (int y = lo; y <= hi; ++y)
        if (Gen.World.IsSolid(x, y, z))
            return true;
    return false;
}

bool WalkRules::Cornered(int fromX, int fromZ, int x, int z, int lo, int hi) const
{
    return x != fromX && z != fromZ && SolidIn(x, fromZ, lo, hi) && SolidIn(fromX, z, lo, hi);
}

int WalkRules::StepInto(const Cell& from, int x, int z, int tall, bool hop) const
{
    const VoxelGrid& world = Gen.World;
    const int y = from.Y, top = y + tall - 1;
    if (SolidIn(x, z, y, top))
    {
        const bool up = hop && world.CanStand(x, y + 1, z, tall) && !world.IsSolid(from.X, y + tall, from.Z) &&
                        !Cornered(from.X, from.Z, x, z, y + 1, y + tall);
        return up ? y + 1 : -1;
    }
    if (Cornered(from.X, from.Z, x, z, y, top))
        return -1;
    return world.CanStand(x, y, z, tall) ? y : world.CanStand(x, y - 1, z, tall) ? y - 1 : -1;
}

void WalkRules::Face(Mob& m, const Vec3& at)
{
    const Vec3 way = at - m.Position;
    if (way.x * way.x + way.z * way.z > 0.0001f)
        m.Yaw = HeadingOf(way);
}

bool WalkRules::Steer(Mob& m, const Vec3& target, float dt, const CellRule& avoid, float speed)
{
    const Vec3 way = Flat::OnGround(target - m.Position);
    const float distance = glm::length(way);
    if (distance < 0.05f)
        return false;
    const Vec3 next = m.Position + way / distance * (speed * GroundSpeed(m.Position) * dt);
    const Cell to = Cell::Of(next), from = StandCellOf(m.Position);
    const int tall = MobKinds::WalkCells(m.Kind);
    const int y =
        to.X == from.X && to.Z == from.Z ? StandingNear(to.X, from.Y, to.Z, tall, 1) : StepInto(from, to.X, to.Z, tall, true);
    if (y < 0 || static_cast<float>(y) > m.Position.y + 1.01f || (avoid && avoid({to.X, y, to.Z})))
        return false;
    m.Position = {next.x, LandOn(m, y), next.z};
    m.Yaw = HeadingOf(way);
    return true;
}

/// Up at once, down by half a metre a step: gravity does the rest.
float WalkRules::LandOn(const Mob& m, int y)
{
    return std::max(static_cast<float>(y), m.Position.y - 0.5f);
}

bool WalkRules::Follow(Mob& m, float dt, const CellRule& avoid, float speedScale)
{
    if (!m.HasPath())
        return false;
    const Cell& c = m.Path[m.PathIndex].To;
    if ((avoid && avoid(c)) || !World().CanStand(c, MobKinds::WalkCells(m.Kind)))
    {
        m.DropPath();
        return false;
    }
    const Vec3 feet = c.Feet(), way = Flat::OnGround(feet - m.Position);
    const float distance = glm::length(way), step = m.Speed * speedScale * dt * GroundSpeed(m.Position);
    const float floor = static_cast<float>(c.Y);
    if (distance < 0.12f || distance <= step)
    {
        m.Position = {feet.x, m.Position.y, feet.z};
        ++m.PathIndex;
    }
    else
    {
        m.Position += way / distance * step;
        m.Yaw = HeadingOf(way);
    }
    if (distance < 0.9f && m.Position.y + 0.01f < floor)
        m.Position.y = floor;
    return true;
}

bool WalkRules::FindWay(Mob& m, const Cell& goal, const VoxelPath::Options& route)
{
    m.DropPath();
    const Cell from = StandCellOf(m.Position);
    if (m.NoWay.Edits == Stage.Edits && m.NoWay.From == from && m.NoWay.To == goal && m.NoWay.Route == &route)
        return false;
    if (!VoxelPath::Find(World(), from, goal, route, m.Path))
        m.NoWay = {from, goal, &route, Stage.Edits};
    return m.HasPath();
}

bool WalkRules::ChaseAfter(Mob& m, const Vec3& goalFeet, float dt, const VoxelPath::Options& route)
{
    constexpr float SearchEvery = 0.8f, StraightSpeed = 0.7f;
    m.RepathIn -= dt;
    const Cell goal = StandCellOf(goalFeet);
    if (m.RepathIn <= 0.0f && !m.LeadsTo(goal))
    {
        m.RepathIn = SearchEvery;
        FindWay(m, goal, route);
    }
    if (Follow(m, dt, route.Avoid, 1.0f))
        return true;
    Steer(m, goalFeet, dt, route.Avoid, StraightSpeed * m.Speed);
    return false;
}

void WalkRules::WanderAbout(Mob& m, float dt, const VoxelPath::Options& route, float speedScale, SimRandom& rng)
{
    constexpr float Arrived = 0.6f, ChangesMind = 0.1f, Near = 3.0f, Far = 8.0f;
    if (!m.HasWander || glm::distance(m.Position, m.WanderTo) < Arrived || rng.Chance(ChangesMind * dt))
    {
        const Vec3 at = Around(m.Position, rng, Near, Far);
        const Cell column = Cell::Of(at);
        const int tall = std::max(MobKinds::WalkCells(m.Kind), route.BodyHeight);
        const Cell goal{column.X, StandingNear(column.X, column.Y, column.Z, tall, 3), column.Z};
        if (goal.Y >= 0 && !route.Avoid(goal))
        {
            m.WanderTo = goal.Feet();
            m.HasWander = true;
            FindWay(m, goal, route);
        }
    }
    Follow(m, dt, route.Avoid, speedScale);
}

Vec3 WalkRules::Around(const Vec3& center, SimRandom& rng, float min, float max)
{
    const float angle = rng.Range(0.0f, 2.0f * Pi);
    return Toward(center, angle, rng.Range(min, max));
}

bool WalkRules::Climb(Mob& m, const Vec3& target, float dt, const CellRule& avoid, float speed, int maxUp)
{
    const VoxelGrid& world = World();
    const Vec3 way = Flat::OnGround(target - m.Position);
    const float distance = glm::length(way);
    if (distance < 0.05f)
        return false;
    const Vec3 next = m.Position + way / distance * std::min(dt * speed, distance);
    const Cell to = Cell::Of(next), from = StandCellOf(m.Position);
    const int tall = MobKinds::BodyCells(m.Kind);
    const bool same = to.X == from.X && to.Z == from.Z;

    int y = same || world.CanStand(to.X, from.Y, to.Z, tall) ? from.Y : -1;
    for (int up = 1; y < 0 && up <= maxUp && !world.IsSolid(from.X, from.Y + tall + up - 1, from.Z); ++up)
        if (world.CanStand(to.X, from.Y + up, to.Z, tall))
            y = from.Y + up;
    if (y < 0 && !SolidIn(to.X, to.Z, from.Y, from.Y + tall - 1))
        y = world.StandAtOrBelow(to.X, from.Y, to.Z, tall);
    if (y < 0 || avoid({to.X, y, to.Z}))
        return false;
    const int low = std::max(y, from.Y);
    if (!same && Cornered(from.X, from.Z, to.X, to.Z, low, low + tall - 1))
        return false;

    m.Position = {next.x, LandOn(m, y), next.z};
    m.DropPath();
    m.Yaw = HeadingOf(way);
    return true;
}

bool WalkRules::Flee(Mob& m, const Vec3& from, float dt, const CellRule& avoid, float speed, std::span<const float> veers)
{
    m.DropPath();
    const Vec3 away = Flat::OnGround(m.Position - from);
    const float yaw = glm::dot(away, away) > 0.0001f ? HeadingOf(away) : m.Yaw;
    return std::any_of(veers.begin(), veers.end(),
                       [&](float veer) { return Steer(m, m.Position + HeadingVector(yaw + veer) * 2.0f, dt, avoid, speed); });
}

bool WalkRules::KeepsOutOfLava(const Cell& feet) const
{
    for (int up = 0; up < 3; ++up)
        if (const Block b = Gen.World.Get(feet.X, feet.Y + up, feet.Z); Blocks::IsLava(b) || b == Block::Gateway)
            return true;
    return false;
}

}
