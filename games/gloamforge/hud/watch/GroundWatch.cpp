#include "games/gloamforge/hud/watch/GroundWatch.h"

#include "games/gloamforge/logic/stage/shared/Bodies.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

// Seconds
constexpr double FlightLife = 8.5, TntLife = 8.0, IcicleHold = 1.3, FallEvery = 6.0;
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

/// A tree is no roof.
bool HasRoof(const VoxelGrid& grid, Cell head)
{
    const auto isRock = [&grid](const Cell& cell)
    { return grid.IsSolid(cell) && grid.Get(cell) != Block::Leaves && grid.Get(cell) != Block::Log; };
    while (grid.In(head) && !isRock(head))
        ++head.Y;
    return grid.In(head);
}

}

bool GroundWatch::Reminder::Ask(bool isDue, double now, double seconds, double every)
{
    if (isDue && now >= Next)
    {
        Until = now + seconds;
        Next = now + every;
    }
    return now < Until;
}

/// A wall beside the player is no roof.
bool GroundWatch::IsUnderRock(const CraftMoment& m, const Cell& feet)
{
    constexpr int Deep = 3;    // blocks below the beacon
    constexpr std::array HereAndAround{Cell{0, 1, 0}, Cell{1, 1, 0}, Cell{-1, 1, 0}, Cell{0, 1, 1}, Cell{0, 1, -1}};
    const VoxelGrid& grid = *m.Grid;
    const auto hasRoof = [&](const Cell& head) { return !grid.IsSolid(feet + head) && HasRoof(grid, feet + head); };
    return m.Gen->Beacon.Y - feet.Y >= Deep && std::ranges::any_of(HereAndAround, hasRoof);
}

/// Goes on while there are new cells to walk to: players climb one block, and fall as deep as they like.
void GroundWatch::LookForPit(const CraftMoment& m, const Cell& feet)
{
    constexpr size_t InCave = 9, UnderSky = 25;    // cells
    const size_t room = UnderRock || HasRoof(*m.Grid, feet.Offset(0, 1, 0)) ? InCave : UnderSky;
    std::vector<Cell> reached{feet};
    PitIsLow = false;
    for (size_t i = 0; i < reached.size() && reached.size() < room; ++i)
        for (const Cell& side : {Cell{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}})
        {
            const Cell from = reached[i], next = from + side;
            const bool climbs = m.Grid->IsSolid(next), opens = !m.Grid->IsSolid(next.Offset(0, 1, 0));
            const bool hasRoof = m.Grid->IsSolid(from.Offset(0, 2, 0)) || m.Grid->IsSolid(next.Offset(0, 2, 0));
            PitIsLow |= climbs && !opens && !hasRoof;
            if (!opens || (climbs && hasRoof))
                continue;
            Cell stand = climbs ? next.Offset(0, 1, 0) : next;
            while (stand.Y > 0 && !m.Grid->IsSolid(stand.Offset(0, -1, 0)))
                --stand.Y;
            if (std::ranges::find(reached, stand) == reached.end())
                reached.push_back(stand);
        }
    InPit = reached.size() < room;
}

/// Nobody digs stairs beside an open way out. And a hole that opens into a cave is one too, though there is much to walk on down there.
void GroundWatch::LookForWayHome(const CraftMoment& m, const Cell& feet)
{
    constexpr double Every = 1.0, GoesOn = 4.0;    // seconds
    constexpr std::array Sides{Cell{1, 0, 0}, Cell{-1, 0, 0}, Cell{0, 0, 1}, Cell{0, 0, -1}};
    const VoxelGrid& grid = *m.Grid;
    const auto isWall = [&](const Cell& side) { return grid.IsSolid(feet + side) && grid.IsSolid(feet + side.Offset(0, 1, 0)); };
    const bool carries = m.Pack.Has(Item::Crystal);
    const bool isWalledIn = !UnderRock && OpenAbove && std::ranges::count_if(Sides, isWall) >= 2, isInHole = carries && isWalledIn;
    const bool isCutOff = carries && IsCutOff(m);
    // At a cave's mouth the straight way may lead right back down, or into its wall.
    const bool isLed = UnderRock || isCutOff || (m.Now - _ledOutAt < GoesOn && (carries || isWalledIn));
    if (!isLed && !isInHole)
    {
        WayHome.reset();
        _way.clear();
        _isShutIn = false;
        return;
    }
    if (m.Now - _wayAt >= Every)
    {
        _wayAt = m.Now;
        if (!GoesOnAlongWay(m))
            PlanWay(m, feet);
        WayHome = _way.empty() ? std::nullopt : FarthestSeen(m, _way);
    }
    if ((UnderRock || isCutOff || !carries) && WayHome)
        _ledOutAt = m.Now;
    InPit |= isInHole && _isShutIn;
}

/// Of two ways that are as long, the arrow would turn to and fro.
bool GroundWatch::GoesOnAlongWay(const CraftMoment& m)
{
    constexpr double Fresh = 6.0;    // seconds
    constexpr float Beside = 2.0f;
    constexpr size_t MostWalked = 8;    // steps since the last look
    const auto away = [&m](const PathStep& step) { return glm::distance(step.To.Feet(), m.Feet); };
    const auto here = std::ranges::min_element(std::span(_way).first(std::min(_way.size(), MostWalked)), {}, away);
    const size_t walked = static_cast<size_t>(here - std::span(_way).begin()) + 1;
    if (walked >= _way.size() || away(*here) > Beside || m.Now - _plannedAt > Fresh)
        return false;
    _way.erase(_way.begin(), _way.begin() + static_cast<std::ptrdiff_t>(walked));
    return true;
}

/// Leaves none where there is none that is worth it.
void GroundWatch::PlanWay(const CraftMoment& m, const Cell& feet)
{
    constexpr float AtBeacon = 3.0f, MostDetour = 2.0f, Around = 16.0f;    // metres, but for the share
    _plannedAt = m.Now;
    const VoxelPath::Options walks{.Avoid = [&m](const Cell& cell) { return Blocks::IsLava(m.Grid->Get(cell)); },
                                   .Near = AtBeacon, .HeuristicWeight = VoxelPath::BotRouteWeight};
    auto way = VoxelPath::Find(*m.Grid, feet, m.Gen->Beacon, walks);
    // Through half a mountain's caves, digging up is quicker
    _isShutIn = !way || static_cast<float>(way->size()) > MostDetour * glm::distance(m.Feet, m.Gen->Beacon.Center()) + Around;
    _way = _isShutIn ? std::vector<PathStep>() : std::move(*way);
}

/// From the beacon, by the wall of a ravine or wide pit, or by a hole: the straight way ends there.
bool GroundWatch::IsCutOff(const CraftMoment& m)
{
    constexpr float Deep = 2.5f, ToWall = 4.0f, ToHole = 6.0f;    // metres
    const Vec3 beacon = m.Gen->Beacon.Feet(), way = Platform::Logic::Flat::DirectionXZ(m.Feet, beacon);
    const float left = m.GroundTo(beacon);
    return (beacon.y - m.Feet.y > Deep && LeadsUpWall(m, m.Feet + way * ToWall)) || (left > ToHole && LeadsOverHole(m, m.Feet + way * ToHole));
}

/// One goes straight there, so it isn't far along a winding way.
std::optional<Vec3> GroundWatch::FarthestSeen(const CraftMoment& m, std::span<const PathStep> way)
{
    constexpr size_t MostAhead = 12;    // steps
    if (way.empty())
        return std::nullopt;
    size_t seen = 0;
    const auto isStraight = [&m](const Vec3& to) { return m.Sees(to + Up * Gaze::EyeHeight) && !LeadsOverHole(m, to) && !LeadsUpWall(m, to); };
    while (seen + 1 < std::min(way.size(), MostAhead) && isStraight(way[seen + 1].To.Feet()))
        ++seen;
    // "0 m" helps nobody: the step after it is the one to take.
    const bool isHere = seen + 1 < way.size() && m.GroundTo(way[seen].To.Feet()) < 1.0f;
    return way[isHere ? seen + 1 : seen].To.Feet();
}

/// One sees across it, and then walks into it.
bool GroundWatch::LeadsOverHole(const CraftMoment& m, const Vec3& to)
{
    constexpr float Every = 0.5f;    // metres
    constexpr int Deep = 2;          // blocks below both ends
    const Vec3 way = to - m.Feet;
    const int bottom = Cell::Of(Vec3(0.0f, std::min(m.Feet.y, to.y) + 0.05f, 0.0f)).Y - Deep;
    const float steps = std::ceil(glm::length(way) / Every);
    for (float step = 1.0f; step < steps; ++step)
    {
        Cell cell = Cell::Of(m.Feet + way * (step / steps));
        while (cell.Y >= bottom && !m.Grid->IsSolid(cell))
            --cell.Y;
        if (cell.Y < bottom)
            return true;
    }
    return false;
}

/// One looks over a wall, and then can't jump onto it.
bool GroundWatch::LeadsUpWall(const CraftMoment& m, const Vec3& to)
{
    constexpr float Every = 0.25f;    // metres
    const Vec3 way = to - m.Feet;
    const float steps = std::ceil(glm::length(way) / Every);
    Cell stand = Bodies::StandCellOf(m.Feet);
    for (float step = 1.0f; step <= steps; ++step)
    {
        const Cell at = Cell::Of(m.Feet + way * (step / steps));
        stand = {at.X, stand.Y, at.Z};
        if (m.Grid->IsSolid(stand))
            ++stand.Y;
        if (m.Grid->IsSolid(stand))
            return true;
        while (stand.Y > 0 && !m.Grid->IsSolid(stand.Offset(0, -1, 0)))
            --stand.Y;
    }
    return false;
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
    if (const Cell feet = Bodies::StandCellOf(m.Feet); m.Grid->CanStand(feet, 2))    // not in the middle of a jump
    {
        UnderRock = IsUnderRock(m, feet);
        OpenAbove = !HasRoof(*m.Grid, feet.Offset(0, 1, 0));
        LookForPit(m, feet);
        LookForWayHome(m, feet);
    }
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
    OnSoulSand = _soulSand.Ask(below == Block::SoulSand, m.Now, 4.0, 45.0);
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
    EdgeNear = _edge.Ask(!m.Me->Down && IsEdgeNear(m), m.Now, 4.0, 40.0);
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
