#include "games/mystery/hud/WayFinder.h"

#include "games/mystery/logic/StationMap.h"
#include "platform/core/App.h"
#include "platform/core/Arrows.h"
#include "platform/core/Loc.h"
#include "platform/core/TapScreen.h"

namespace Zuvo::Games::Mystery
{

std::string WayFinder::Way::Text(const Platform::App& app) const
{
    return Metres < 0 ? "" : app.Loc.T("mystery.way", {Platform::Arrows[Sector], app.Loc.Number(Metres)});
}

WayFinder::Way WayFinder::To(const Vec3& target, const Vec3& at, const Platform::App& app, float here)
{
    const auto route = [](const Vec3& from, const Vec3& to) { return Logic::StationMap::Current().Route(from, to); };
    const auto way = _finder.To(target, at, route);
    if (way.Metres < here)
        return {};
    return {Platform::ArrowSector(Platform::TapScreen::CameraOf(app.CurrentCamera()), way.Next - at), RoundToInt(way.Metres)};
}

}
