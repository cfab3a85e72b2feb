#include "games/mystery/hud/WayFinder.h"

#include "engine/world/World.h"
#include "games/mystery/logic/StationMap.h"
#include "platform/core/App.h"
#include "platform/core/Arrows.h"
#include "platform/core/Loc.h"
#include "platform/core/TapScreen.h"

namespace Zuvo::Games::Mystery
{

using Platform::Logic::Flat::DistanceXZ;

std::string WayFinder::Way::Text(const Platform::App& app) const
{
    return Metres < 0 ? "" : app.Loc.T("mystery.way", {Platform::Arrows[Sector], app.Loc.Number(Metres)});
}

WayFinder::Way WayFinder::To(const Spot& target, const Vec3& at, const Platform::App& app)
{
    const double now = Clock::Real();
    if (_target != &target || _way.empty() || DistanceXZ(at, _from) >= Replan || now - _plannedAt >= ReplanSeconds)
    {
        _target = &target;
        _from = at;
        _plannedAt = now;
        _way = StationMap::Current().Route(at, target.Position);
        if (_way.empty())
            _way.push_back(target.Position);
    }
    while (_way.size() > 1 && DistanceXZ(at, _way[0]) < TurnReached)
        _way.erase(_way.begin());
    float left = DistanceXZ(at, _way[0]);
    for (size_t i = 1; i < _way.size(); ++i)
        left += DistanceXZ(_way[i - 1], _way[i]);
    if (left < Here)
        return {};
    return {Platform::ArrowSector(Platform::TapScreen::CameraOf(app.CurrentCamera()), _way[0] - at), RoundToInt(left)};
}

}
