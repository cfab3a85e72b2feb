#include "games/gloamforge/hud/watch/GroundWatch.h"

#include "games/gloamforge/logic/stage/shared/Bodies.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

// Seconds
constexpr double FlightLife = 8.5, TntLife = 8.0, IcicleHold = 1.3, FallEvery = 6.0, HintSeconds = 4.0;
// Metres
constexpr float FireWarn = 8.0f, FireMiss = 2.5f, TntReach = 6.0f, IcicleReach = 1.5f, LavaReach = 2.0f, EarReach = 10.0f, EdgeReach = 0.9f,
                GateReach = 3.0f, PillarReach = 3.2f, ChestHeight = 1.0f;
constexpr float FallSpeed = 9.0f;    // metres a second

/// How far a cell's box lies from a point on the ground.
float GapTo(const Cell& cell, const Vec3& feet)
{
    const auto gap = [](float at, int from) { return std::max({static_cast<float>(from) - at, at - static_cast<float>(from + 1), 0.0f}); };
    return glm::length(Vec2(gap(feet.x, cell.X), gap(feet.z, cell.Z)));
}

}

// Fire in the air

void GroundWatch::OnLaunch(const LaunchNet& launch, double now)
{
    if (launch.Kind != ProjectileKind::Fireball && launch.Kind != ProjectileKind::Orb)
        return;
    ForgetLaunch(launch.Id);
    if (!launch.ByPlayer)
        *std::ranges::min_element(_flights, {}, &Flight::Since) = {launch, now};
}

void GroundWatch::ForgetLaunch(int id)
{
    for (Flight& flight : _flights)
        if (flight.Launch.Id == id)
            flight.Since = CraftMemory::Never;
}

bool GroundWatch::IsComing(const CraftMoment& m, const Flight& flight) const
{
    const float age = static_cast<float>(m.Now - flight.Since), speed = glm::length(flight.Launch.Velocity);
    if (age > FlightLife || speed < 0.1f)
        return false;
    const Vec3 chest = m.Feet + Up * ChestHeight, at = flight.Launch.From + flight.Launch.Velocity * age, way = chest - at;
    const float along = glm::dot(way, flight.Launch.Velocity) / speed;
    const float miss = std::sqrt(std::max(0.0f, glm::dot(way, way) - along * along));
    return glm::length(way) <= FireWarn && along > 0.0f && miss <= FireMiss && (!m.Grid || m.Grid->LineOfSight(at, chest));
}

void GroundWatch::LookAtFire(const CraftMoment& m)
{
    constexpr double AlarmEvery = 3.0;
    const bool fireball = std::exchange(FireballComing, false), orb = std::exchange(OrbComing, false);
    for (const Flight& flight : _flights)
        if (IsComing(m, flight))
            (flight.Launch.Kind == ProjectileKind::Orb ? OrbComing : FireballComing) = true;
    FireTurnsUp = ((FireballComing && !fireball) || (OrbComing && !orb)) && m.Now - _fireAt > AlarmEvery;
    if (FireTurnsUp)
        _fireAt = m.Now;
}

// The ground

void GroundWatch::Look(const CraftMoment& m, const CraftMemory& memory)
{
    LookAtFire(m);
    IcicleAbove = m.Now - memory.Icicle.When < IcicleHold && m.GroundTo(memory.Icicle.At) <= IcicleReach;
    if (!m.Grid)
        return;
    LookAtGround(m, memory);
    if (m.Grid->VoidBelow)
        LookAtIsles(m);
}

void GroundWatch::LookAtGround(const CraftMoment& m, const CraftMemory& memory)
{
    const VoxelGrid& grid = *m.Grid;
    OpenSky = Bodies::OpenSky(grid, m.Feet);
    StormSky = OpenSky && CraftWeather::LightningNow(m.Spec, m.Clock);
    TntNear = std::ranges::any_of(memory.LitTnt, [&](const CraftMemory::Spot& tnt)
    { return m.Now - tnt.When <= TntLife && m.DistanceTo(tnt.At) <= TntReach && grid.Get(Cell::Of(tnt.At)) == Block::TntLit; });
    Burning = BurningNear(m);

    const Block below = grid.Get(Cell::Of(m.Feet - Up * 0.1f));
    const auto hears = [&](const Cell& ear) { return m.DistanceTo(ear.Center()) <= EarReach && grid.Get(ear) == Block::Ear; };
    QuietHere = m.Spec.Kind == StageKind::DeepDark && (below == Block::WhisperMoss || std::ranges::any_of(m.Gen->Ears, hears));
    if (below == Block::SoulSand)
        _soulSand.Take(m.Now);
    OnSoulSand = m.Now < _soulSand.Last() + HintSeconds;
}

GroundWatch::Fire GroundWatch::BurningNear(const CraftMoment& m)
{
    const Cell at = Cell::Of(m.Feet);
    Fire found = Fire::None;
    for (int y = at.Y - 2; y <= at.Y + 3; ++y)
        for (int z = at.Z - 2; z <= at.Z + 2; ++z)
            for (int x = at.X - 2; x <= at.X + 2; ++x)
            {
                const Block block = m.Grid->Get(x, y, z);
                if (!Blocks::IsLava(block) && block != Block::SoulFlame)
                    continue;
                const float low = static_cast<float>(y), up = std::max({low - m.Feet.y - Bodies::PlayerHeight, m.Feet.y - low - 1.0f, 0.0f});
                if (glm::length(Vec2(GapTo({x, y, z}, m.Feet), up)) > LavaReach)
                    continue;
                if (block != Block::SoulFlame)
                    return Fire::Lava;
                found = Fire::SoulFlame;
            }
    return found;
}

// The far isles

void GroundWatch::LookAtIsles(const CraftMoment& m)
{
    constexpr double StillFloating = 1.5;
    const Cell cell = Bodies::StandCellOf(m.Feet);
    const double left = m.Me->FloatUntil - m.Me->LocalTime();
    FloatLeft = m.Me->Down ? 0.0f : static_cast<float>(std::max(0.0, left));
    OverVoid = !m.Me->Down && m.Me->FloatUntil > 0.0 && left > -StillFloating && m.Grid->OverVoid(cell.X, cell.Z, cell.Y + 1);
    LookForFall(m);
    if (!m.Me->Down && IsEdgeNear(m))
        _edge.Take(m.Now);
    EdgeNear = m.Now < _edge.Last() + HintSeconds;
    const auto isHere = [&m](const Cell& gate)
    { return m.GroundTo(gate.Center()) <= GateReach && std::abs(m.Feet.y - static_cast<float>(gate.Y)) < 2.5f; };
    GateNear = std::ranges::any_of(m.Gen->Gateways, [&](const GatewayPair& pair) { return isHere(pair.A) || isHere(pair.B); });
    PillarNear = PillarOf(m);
}

void GroundWatch::LookForFall(const CraftMoment& m)
{
    const float seconds = std::max(static_cast<float>(m.Now - std::exchange(_lastLook, m.Now)), 0.05f);
    const float fall = (std::exchange(_lastHeight, m.Feet.y).value_or(m.Feet.y) - m.Feet.y) / seconds;
    const Cell cell = Bodies::StandCellOf(m.Feet);
    FallsIntoVoid = !m.Me->Down && fall > FallSpeed && m.Now - _fellAt > FallEvery && m.Grid->OverVoid(cell.X, cell.Z, cell.Y + 1);
    if (FallsIntoVoid)
        _fellAt = m.Now;
}

bool GroundWatch::IsEdgeNear(const CraftMoment& m)
{
    const Cell at = Bodies::StandCellOf(m.Feet);
    for (int x = at.X - 1; x <= at.X + 1; ++x)
        for (int z = at.Z - 1; z <= at.Z + 1; ++z)
            if ((x != at.X || z != at.Z) && GapTo({x, at.Y, z}, m.Feet) <= EdgeReach && m.Grid->OverVoid(x, z, at.Y))
                return true;
    return false;
}

GroundWatch::Pillar GroundWatch::PillarOf(const CraftMoment& m)
{
    const auto isBars = [&m](const Cell& cell) { return m.Grid->Get(cell) == Block::IronBars; };
    const auto pillar = std::ranges::find_if(m.Gen->Pillars, [&m](const Cell& top)
    { return m.GroundTo(top.Center()) <= PillarReach && m.Feet.y <= static_cast<float>(top.Y) - 0.5f; });
    if (pillar == m.Gen->Pillars.end())
        return Pillar::None;
    for (const Cell& cell : {*pillar, pillar->Offset(0, 1, 0)})
    {
        if (m.Grid->Get(cell) == Block::CrystalOre)
            return Pillar::Crystal;
        if (m.Grid->Get(cell) == Block::Heart)
            return isBars(cell.Offset(1, 0, 0)) && isBars(cell.Offset(-1, 0, 0)) && isBars(cell.Offset(0, 0, 1)) && isBars(cell.Offset(0, 0, -1)) &&
                           isBars(cell.Offset(0, 1, 0))
                       ? Pillar::CagedHeart
                       : Pillar::Heart;
    }
    return Pillar::None;
}

}
