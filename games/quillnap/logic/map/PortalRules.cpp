/*
 * Maps a space to the portal that leads out of it, with its heading, exit and exit yaw, and tests
 * whether a move crosses an opening. The four lookups choose by the same order of cases and must
 * stay in step. The test turns the move into the portal's own axes and clips it there, so that a
 * fast step can't skip over a thin opening between two positions.
 */
#include "games/quillnap/logic/map/PortalRules.h"

#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/map/ValleyLayout.h"

namespace Zuvo::Games::Quillnap::Logic::PortalRules
{

const Vec3& MainPortal() { return ValleyLayout::StallOf(StallKind::Portal).Position; }
const Vec3& HomePortal() { return DimensionLayout::StallOf(StallKind::HomePortal).Position; }
const Vec3& HollowPortal() { return DimensionLayout::StallOf(StallKind::HollowPortal).Position; }

const Vec3& PortalOf(EggSpace space)
{
    return space == EggSpace::Dimension ? HomePortal() : space == EggSpace::Hollow ? HollowPortal() : MainPortal();
}

float FacingOf(EggSpace space)
{
    return space == EggSpace::Dimension ? HomeFacing : space == EggSpace::Hollow ? HollowFacing : MainFacing;
}

const Vec3& ExitOf(EggSpace space)
{
    return space == EggSpace::Dimension ? IntoMain : space == EggSpace::Hollow ? IntoStation : IntoDimension;
}

float ExitYawOf(EggSpace space)
{
    return space == EggSpace::Dimension ? IntoMainYaw : space == EggSpace::Hollow ? IntoStationYaw : IntoDimensionYaw;
}

namespace
{

/// The part of a move, as fractions, that is still inside the opening.
struct Inside
{
    float From = 0.0f, To = 1.0f;

    /// Keeps the part that lies within half of the middle along one axis; false when none is left.
    bool Keep(float start, float end, float half)
    {
        const float d = end - start;
        if (std::abs(d) < 0.0000001f)
            return std::abs(start) <= half && From <= To;
        // The fractions at which the move meets the two edges. From -2 to 2 with a half of 0.45
        // they are 0.3875 and 0.6125; walking the other way swaps them, hence the min and max
        // below.
        const float a = (-half - start) / d, b = (half - start) / d;
        From = std::max(From, std::min(a, b));
        To = std::min(To, std::max(a, b));
        return From <= To;
    }
};

}

bool Touches(const Vec3& from, const Vec3& to, const Vec3& middle, float facing)
{
    const double angle = double(facing) * std::numbers::pi / 180.0;
    const float c = static_cast<float>(std::cos(angle)), s = static_cast<float>(std::sin(angle));
    const auto span = [&](const Vec3& p) { return (p.x - middle.x) * c - (p.z - middle.z) * s; };
    const auto depth = [&](const Vec3& p) { return (p.x - middle.x) * s + (p.z - middle.z) * c; };
    Inside inside;
    // Both calls narrow the same stretch, so the move must be within the width and the depth at
    // the same moment. Height plays no part. A move of no length reduces to a test of the point.
    return inside.Keep(span(from), span(to), OpeningHalfSpan) && inside.Keep(depth(from), depth(to), OpeningHalfDepth);
}

}
