#include "games/scp/bot/BotSearch.h"

#include <limits>

#include "base/Random.h"
#include "games/scp/logic/site/CellSteps.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp
{

using namespace Platform::Logic::Flat;

namespace
{

// Metres
constexpr float CellMiddle = 3.0f, SpotSight = 14.0f, MazeSight = 12.0f, SpotReach = 3.5f, Arrived = 1.0f;

// What counts, in cells to walk: each cell of distance from the start, each from the others, and a bot's own liking
constexpr float DeepFirst = 1.5f, TogetherWeight = 1.0f, SplitUp = 5.0f;
constexpr float ChamberLast = 500.0f;    ///< More than any way: the statue begins there, and comes back after each catch.

// Extra metres that each metre off the forest's trail counts
constexpr float OffTrailWeight = 3.0f;

constexpr int CompanionCells = 3;    ///< How far from the nearest person it looks around: cells, or flights of stairs.

constexpr int MazeSpares = 10;    ///< Spots of the maze that are searched beyond those for its fuses.

}

// What is covered

void BotSearch::Remember()
{
    const bool looks = BySpots() && _bot.Now >= _lookAt;
    if (looks)
        _lookAt = _bot.Now + SpotsEvery;
    const auto cover = [&](const Vec3& feet)
    {
        if (looks)
            SeeSpots(feet);
        else if (!BySpots())
            Visit(feet);
    };
    cover(_bot.Feet);
    for (const ScpAgent* mate : _bot.Mates())
        cover(mate->Feet());
    if (_bot.Is(Job::Search) && _bot.DistanceTo(_bot.Goal) < Arrived)
        _covered.insert(_target);
}

void BotSearch::Visit(const Vec3& feet)
{
    const SiteMap& map = _bot.Map();
    if (map.Stairwell())
    {
        _covered.insert(map.Stairs->LandingAt(map, feet));
        return;
    }
    const SiteCell* cell = map.CellAt(feet);
    if (!cell)
        return;
    const Vec3 off = glm::abs(feet - cell->Center());
    if (off.x < CellMiddle && off.z < CellMiddle)
        _covered.insert(cell->Index);
}

void BotSearch::SeeSpots(const Vec3& feet)
{
    for (const int spot : FuseSpots())
        if (!_covered.contains(spot) && IsSeen(_bot.Map().Spots[static_cast<size_t>(spot)].Position, feet))
            _covered.insert(spot);
}

bool BotSearch::IsSeen(const Vec3& spot, const Vec3& feet) const
{
    const SiteMap& map = _bot.Map();
    const float away = DistanceXZ(spot, feet);
    const Vec3 eye = feet + Up * 1.6f, low = spot + Up * 0.4f;
    if (map.Forest())
        return away < SpotReach;
    if (map.Cabinet())
        return map.Maze->NodeAt(spot) == map.Maze->NodeAt(feet) || (away < MazeSight && map.ClearLine(eye, low, [](int) { return false; }));
    return away < SpotSight && _bot.IsClear(eye, low);
}

bool BotSearch::BySpots() const
{
    const SiteMap& map = _bot.Map();
    return _isThorough || map.Forest() || map.Cabinet() || map.Rural();
}

std::span<const int> BotSearch::FuseSpots() const
{
    const std::span<const int> all = _bot.Map().FuseOrder;
    return _bot.Map().Cabinet() ? all.first(std::min(all.size(), static_cast<size_t>(_bot.Spec().Fuses + MazeSpares))) : all;
}

// What is left

std::optional<Vec3> BotSearch::Unexplored()
{
    std::optional<Vec3> next;
    if (BySpots())
        next = UnexploredSpot();
    else if (_bot.Map().Stairwell())
        next = UnexploredLanding();
    else if (next = UnexploredCell(true); !next)
        next = UnexploredCell(false);
    // Something was overlooked, then, in some corner. Beside people there is simply nothing left near them
    if (!next && !_bot.Companion() && _bot.Now - _forgotAt > ForgetAfter)
    {
        _forgotAt = _bot.Now;
        _isThorough = !_bot.Map().Stairwell();
        _covered.clear();
    }
    return next;
}

std::optional<Vec3> BotSearch::UnexploredSpot()
{
    const SiteMap& map = _bot.Map();
    const std::optional<Vec3> companion = _bot.Companion();
    std::optional<Vec3> best;
    float lowest = std::numeric_limits<float>::max();
    for (const int index : FuseSpots())
    {
        const ItemSpot& spot = map.Spots[static_cast<size_t>(index)];
        if (_covered.contains(index) || (map.Forest() && map.OnTrail(spot.Position)) || _bot.IsShunned(spot.Cell) ||
            (companion && DistanceXZ(spot.Position, *companion) > CompanionCells * SiteSpec::CellSize))
            continue;
        const float offTrail = map.Forest() ? DistanceXZ(spot.Position, _bot.NearestTrail(spot.Position)) : 0.0f;
        if (const float score = _bot.DistanceTo(spot.Position) + OffTrailWeight * offTrail; score < lowest)
        {
            lowest = score;
            best = spot.Position;
            _target = index;
        }
    }
    return best;
}

std::optional<Vec3> BotSearch::UnexploredLanding()
{
    const std::optional<Vec3> companion = _bot.Companion();
    const float deepest = companion ? _bot.Map().Stairs->Depth(_bot.Map(), *companion) + CompanionCells : std::numeric_limits<float>::max();
    for (const StairLanding& landing : _bot.Map().Stairs->Landings)
        if (landing.Index > 0 && !_covered.contains(landing.Index) && static_cast<float>(landing.Index) <= deepest)
        {
            _target = landing.Index;
            return landing.Center;
        }
    return std::nullopt;
}

/// Near ones first, and the deep ones among them: the others lie on the way back. A bot that must watch a statue stays with its team,
/// and one that plays with people stays near them.
std::optional<Vec3> BotSearch::UnexploredCell(bool rooms)
{
    const SiteMap& map = _bot.Map();
    const std::optional<Vec3> companion = _bot.Companion();
    const SiteCell* here = map.CellAt(companion.value_or(_bot.Feet));
    const std::vector<int> steps = CellSteps(map, here ? here->Index : -1);
    const Vec3 middle = StatueGame() ? TeamMiddle() : Zero;

    const SiteCell* best = nullptr;
    float lowest = std::numeric_limits<float>::max();
    for (const SiteCell& cell : map.Cells)
    {
        if (cell.IsRoom() != rooms || _covered.contains(cell.Index) || cell.Kind == RoomKind::Spawn || cell.Kind == RoomKind::Exit ||
            (cell.Kind == RoomKind::Chamber && _bot.Game() == AnomalyKind::Haunt) || _bot.IsShunned(cell.Index))
            continue;
        const int walk = steps[static_cast<size_t>(cell.Index)];
        if (companion && walk > CompanionCells)
            continue;
        float score = 0.001f * _bot.DistanceTo(cell.Center()) + (walk == NoWay ? 1000.0f : static_cast<float>(walk));
        if (StatueGame())
            score += TogetherWeight * DistanceXZ(cell.Center(), middle) / SiteSpec::CellSize +
                     (cell.Kind == RoomKind::Chamber ? ChamberLast : 0.0f);
        else if (companion)
            score += SplitUp * Lean(cell.Index);
        else if (cell.Distance != NoWay)
            score -= DeepFirst * static_cast<float>(cell.Distance) + SplitUp * Lean(cell.Index);
        if (score < lowest)
        {
            lowest = score;
            best = &cell;
        }
    }
    if (!best)
        return std::nullopt;
    _target = best->Index;
    return map.NearestFloor(best->Center());
}

/// How much this bot likes the cell, 0..1: not all run to the same.
float BotSearch::Lean(int cell) const
{
    const uint64_t taste = std::hash<std::string>()(_bot.Me->UserId()) ^ static_cast<uint64_t>(cell) * 0x9E3779B97F4A7C15u;
    return Random(taste).NextFloat();
}

Vec3 BotSearch::TeamMiddle() const
{
    Vec3 sum = _bot.Feet;
    float count = 1.0f;
    for (const ScpAgent* mate : _bot.Mates())
        if (!mate->Status->InPocket())
        {
            sum += mate->Feet();
            count += 1.0f;
        }
    return sum / count;
}

}
