#pragma once

#include <string_view>

#include "base/Math.h"

namespace Zuvo
{
class Camera;
}

/// Arrows in a line of text that lead players through the world, as they look at it.
namespace Zuvo::Platform
{

/// Eighths of a circle, clockwise from straight ahead. A sector is an index into them.
inline constexpr std::string_view Arrows[] = {"↑", "↗", "→", "↘", "↓", "↙", "←", "↖"};

/// The sector that many degrees clockwise from straight ahead.
int ArrowSector(float degrees);
/// The sector that leads `way`, for somebody who looks `ahead`; 0 for no way at all. Heights don't matter.
int ArrowSector(const Vec3& ahead, const Vec3& way);
/// The same as seen through a camera. Without one, ahead is north.
int ArrowSector(const Camera* camera, const Vec3& way);

}
