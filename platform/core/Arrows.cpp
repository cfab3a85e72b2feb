#include "platform/core/Arrows.h"

#include "engine/graphics/Camera.h"
#include "engine/world/Object.h"
#include "platform/core/Loc.h"

namespace Zuvo::Platform
{

namespace
{

bool IsShort(const Vec3& way)
{
    constexpr float Nothing = 1e-4f;    // square metres
    return way.x * way.x + way.z * way.z < Nothing;
}

}

int ArrowSector(float degrees)
{
    return RoundToInt(Wrap(degrees, 360.0f) / 45.0f) % static_cast<int>(std::size(Arrows));
}

int ArrowSector(const Vec3& ahead, const Vec3& way)
{
    return IsShort(ahead) || IsShort(way) ? 0 : ArrowSector(HeadingOf(way) - HeadingOf(ahead));
}

int ArrowSector(const Camera* camera, const Vec3& way)
{
    if (!camera)
        return ArrowSector(Forward, way);
    const Vec3 ahead = camera->Owner().ForwardAxis();
    return ArrowSector(IsShort(ahead) ? camera->Owner().Rotation() * Up : ahead, way);    // looking straight down, the screen's top is ahead
}

std::string Way::Text(const Loc& loc, std::string_view key) const
{
    return *this ? loc.T(key, {Arrow(), loc.Number(Metres)}) : "";
}

}
