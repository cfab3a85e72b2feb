#include "games/mystery/hud/StationGuide.h"

#include "games/mystery/logic/StationMap.h"
#include "platform/core/App.h"
#include "platform/core/TapScreen.h"

namespace Zuvo::Games::Mystery
{

Platform::Way StationGuide::To(const Vec3& target, const Vec3& at, const Platform::App& app, float here)
{
    const auto route = [](const Vec3& from, const Vec3& to) { return Logic::StationMap::Current().Route(from, to); };
    const auto way = _finder.To(target, at, route);
    if (way.Metres < here)
        return {};
    return Platform::Way::Along(Platform::TapScreen::CameraOf(app.CurrentCamera()), way.Next - at, way.Metres);
}

}
