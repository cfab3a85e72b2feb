#pragma once

#include <string>
#include <string_view>

#include "base/Math.h"

namespace Zuvo
{
class Camera;
}

/// Arrows in a line of text that lead players through the world, as they look at it.
namespace Zuvo::Platform
{

class Loc;

/// Eighths of a circle, clockwise from straight ahead. A sector is an index into them.
inline constexpr std::string_view Arrows[] = {"↑", "↗", "→", "↘", "↓", "↙", "←", "↖"};

/// The sector that many degrees clockwise from straight ahead.
int ArrowSector(float degrees);
/// The sector that leads `way`, for somebody who looks `ahead`; 0 for no way at all. Heights don't matter.
int ArrowSector(const Vec3& ahead, const Vec3& way);
/// The same as seen through a camera. Without one, ahead is north.
int ArrowSector(const Camera* camera, const Vec3& way);

/// "↗ 12 m": which way something lies, and how far it is.
struct Way
{
    int Sector = -1;    ///< −1 for nothing to point at.
    int Metres = -1;

    /// As seen through the camera. `ahead` leads to the next corner, `metres` are those of the whole way.
    static Way Along(const Camera* camera, const Vec3& ahead, float metres) { return {ArrowSector(camera, ahead), RoundToInt(metres)}; }

    explicit operator bool() const { return Sector >= 0; }
    std::string_view Arrow() const { return Arrows[std::max(0, Sector)]; }
    /// The key's text, with arrow and metres filled in; empty for no way.
    std::string Text(const Loc& loc, std::string_view key) const;

    bool operator==(const Way&) const = default;
};

}
