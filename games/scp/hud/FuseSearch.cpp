#include "games/scp/hud/FuseSearch.h"

#include "games/scp/hud/ScpPrompts.h"
#include "games/scp/logic/match/SiteRules.h"
#include "games/scp/logic/site/CellSteps.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp
{

using Platform::Logic::Flat::DistanceXZ;

/// As the match decides who spots a fuse.
bool FuseSearch::IsInSight(const ScpMoment& m, const Vec3& place)
{
    constexpr float FuseHeight = 0.4f;
    return std::ranges::any_of(m.Session.Players(), [&](const ScpAgent* player)
    {
        const Vec3 feet = player->Feet();
        return !player->Status->Down() && DistanceXZ(feet, place) <= SiteRules::FuseSeeRange &&
               m.Map.ClearLine(feet + Up * SiteRules::EyeHeight, place + Up * FuseHeight, [&](int door) { return m.IsDoorOpen(door); });
    });
}

/// Rooms to walk through to each place, or in the cabinet the turns and crossings of its maze.
std::vector<int> FuseSearch::StepsToPlaces(const ScpMoment& m)
{
    const SiteCell* here = m.Map.CellAt(m.Floor);
    const std::vector<int> steps = m.Map.Cabinet() ? m.Map.Maze->Steps(m.Map.Maze->NodeAt(m.Floor)) : CellSteps(m.Map, here ? here->Index : -1);
    std::vector<int> toPlaces;
    for (const ItemSpot& place : m.Map.Spots)
        toPlaces.push_back(steps[static_cast<size_t>(m.Map.Cabinet() ? m.Map.Maze->NodeAt(place.Position) : place.Cell)]);
    return toPlaces;
}

std::optional<Vec3> FuseSearch::Next(const ScpMoment& m)
{
    const std::vector<int>& order = m.Map.FuseOrder;
    _isDone.resize(std::min(order.size(), static_cast<size_t>(PlacesForEach * (m.State.Needed + 1))));
    if (m.Body.Fuses == 0 && ScpPrompts::IsWayBarred(m) && ++_barred >= Patience)
    {
        _barred = 0;
        if (_next < _isDone.size())
            _isDone[_next] = true;    // its turn comes again when all the others are done
    }
    const std::vector<int> steps = StepsToPlaces(m);
    const size_t last = _next;
    std::optional<Vec3> next;
    std::pair<int, float> least;
    for (size_t i = 0; i < _isDone.size(); ++i)
    {
        const size_t spot = static_cast<size_t>(order[i]);
        const ItemSpot& place = m.Map.Spots[spot];
        _isDone[i] = _isDone[i] || IsInSight(m, place.Position);
        const int preferred = i == last ? 1 : 0;    // or the arrow would turn to and fro between two that are as near
        const std::pair way(steps[spot] - preferred, m.GroundTo(place.Position));
        if (_isDone[i] || (next && way >= least))
            continue;
        next = place.Position;
        least = way;
        _next = i;
    }
    if (!next)
        _isDone.clear();    // a fuse was overlooked
    if (_next != last)
        _barred = 0;
    return next;
}

}
