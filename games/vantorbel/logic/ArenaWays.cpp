#include "games/vantorbel/logic/ArenaWays.h"

#include <algorithm>
#include <limits>

#include "games/vantorbel/logic/ClashArenas.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Vantorbel::Logic
{

using Platform::Logic::Flat::DistanceXZ;
using Platform::Logic::Flat::OnGround;

namespace
{

constexpr float Nowhere = std::numeric_limits<float>::infinity();
constexpr float Beyond = 0.05f;    ///< Metres: corners lie just outside of what they lead around.

}

ArenaWays::ArenaWays(const ClashArena& arena) : _solid(arena.AllCover())
{
    for (const int team : {0, 1})
        _solid.push_back({arena.Core(team), Vec3(2 * ClashArenas::CoreRadius)});
    for (const ArenaBox& box : _solid)
        for (const Vec2& corner : {Vec2(1, 1), {1, -1}, {-1, 1}, {-1, -1}})
        {
            const Vec3 half = box.Size * 0.5f + Vec3(Room + Beyond);
            const Vec3 at(box.Center.x + corner.x * half.x, 0.0f, box.Center.z + corner.y * half.z);
            const bool isInside = std::abs(at.x) < arena.HalfX - Room && std::abs(at.z) < arena.HalfZ - Room;
            if (isInside && std::ranges::none_of(_solid, [&](const ArenaBox& other) { return other.Inflated(Room).FlatDistance(at) <= 0.0f; }))
                _corners.push_back(at);
        }
    for (const Vec3& a : _corners)
        for (const Vec3& b : _corners)
            _lengths.push_back(IsFree(a, b) ? DistanceXZ(a, b) : Nowhere);
}

bool ArenaWays::IsFree(const Vec3& from, const Vec3& to) const
{
    return std::ranges::none_of(_solid, [&](const ArenaBox& box)
    {
        // A fighter who stands close to it already may still walk along it, and cores are goals.
        const float nearest = std::min(box.FlatDistance(from), box.FlatDistance(to));
        return nearest > 0.0f && (nearest > Room ? box.Inflated(Room) : box).Crosses(from, to);
    });
}

bool ArenaWays::IsSeen(const Vec3& from, const Vec3& to) const
{
    // Cores stop bolts too, also fallen ones, and are worth some themselves.
    return std::ranges::none_of(_solid, [&](const ArenaBox& box)
    { return box.Crosses(from, to) && box.FlatDistance(from) > 0.0f && box.FlatDistance(to) > 0.0f; });
}

/// Dijkstra's search, from the goal back to the start.
std::vector<Vec3> ArenaWays::Find(const Vec3& from, const Vec3& to) const
{
    const Vec3 goal = OnGround(to);
    if (IsFree(from, goal))
        return {goal};
    const size_t count = _corners.size();
    std::vector<float> left(count);            // metres to the goal
    std::vector<size_t> next(count, count);    // the corner behind; `count` is the goal
    std::vector<bool> isDone(count);
    for (size_t i = 0; i < count; ++i)
        left[i] = IsFree(_corners[i], goal) ? DistanceXZ(_corners[i], goal) : Nowhere;

    size_t first = count;
    float shortest = Nowhere;
    for (;;)
    {
        size_t nearest = count;
        for (size_t i = 0; i < count; ++i)
            if (!isDone[i] && left[i] < (nearest == count ? shortest : left[nearest]))
                nearest = i;
        if (nearest == count)
            break;
        isDone[nearest] = true;
        if (const float whole = left[nearest] + DistanceXZ(from, _corners[nearest]); whole < shortest && IsFree(from, _corners[nearest]))
        {
            shortest = whole;
            first = nearest;
        }
        for (size_t i = 0; i < count; ++i)
            if (const float way = left[nearest] + _lengths[nearest * count + i]; way < left[i])
            {
                left[i] = way;
                next[i] = nearest;
            }
    }
    std::vector<Vec3> way;
    for (size_t i = first; i < count; i = next[i])
        way.push_back(_corners[i]);
    way.push_back(goal);
    return way;
}

}
