#include "platform/core/WayFinder.h"

#include "engine/world/World.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Platform
{

using Logic::Flat::DistanceXZ;

WayFinder::Onward WayFinder::To(const Vec3& target, const Vec3& at, const Route& route)
{
    const double now = Clock::Real();
    if (_way.empty() || _target != target || DistanceXZ(at, _from) >= Replan || now - _plannedAt >= ReplanSeconds)
    {
        _target = target;
        _from = at;
        _plannedAt = now;
        _way = route(at, target);
        if (_way.empty())
            _way.push_back(target);
    }
    while (_way.size() > 1 && DistanceXZ(at, _way[0]) < TurnReached)
        _way.erase(_way.begin());
    float left = DistanceXZ(at, _way[0]);
    for (size_t i = 1; i < _way.size(); ++i)
        left += DistanceXZ(_way[i - 1], _way[i]);
    return {_way[0], left};
}

}
