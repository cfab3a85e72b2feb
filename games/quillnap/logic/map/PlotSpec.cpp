/*
 * Lays out one farm from its index. The constructor sets the plot's origin and axes, then places
 * everything through `Local`, and the point tests go back through `ToLocal`, so one set of
 * measures serves both sides of the road.
 */
#include "games/quillnap/logic/map/PlotSpec.h"

namespace Zuvo::Games::Quillnap::Logic
{

PlotSpec::PlotSpec(int index) : Index(index), Side(index / 4), Row(index % 4)
{
    const bool east = Side == 1;
    FenceX = east ? 20.0f : -20.0f;
    MinX = east ? FenceX : FenceX - Depth;
    MaxX = east ? FenceX + Depth : FenceX;
    // Rows centre on -80, -52, -24 and 4; plots 24 m wide leave 4 m between them.
    MiddleZ = static_cast<float>(Row * 28 - 80);
    MinZ = MiddleZ - HalfWidth;
    MaxZ = MiddleZ + HalfWidth;
    Inward = {east ? 1.0f : -1.0f, 0.0f, 0.0f};
    // Both axes flip for the east, which is a half turn: positive x is to the right of a player
    // facing inward on either side.
    Across = {0.0f, 0.0f, east ? -1.0f : 1.0f};

    // `Local` reads `FenceX`, `MiddleZ`, `Inward` and `Across`, so these must be set before this
    // point.
    Gate = Local(0.0f, 0.0f);
    PadCentre = Local(PadDepth, PadX);
    BeltDirection = {-Inward.x, 0.0f, 0.0f};
    LockPost = Local(LockPostDepth, LockPostX);
    Sign = Local(SignDepth, SignX);
    Spawn = Local(SpawnDepth, 0.0f);
    for (int i = 0; i < IncubatorSpots; ++i)
        Incubators[i] = Local(IncubatorDepth, IncubatorFirstX + IncubatorSpacing * static_cast<float>(i));
    const Vec3 near = Local(PenNear, -PenHalfWidth), far = Local(PenFar, PenHalfWidth);
    // Turning can swap the corners. Plot 4 has them at (46, -69) and (106, -91), so the smaller z
    // comes from the far one.
    PenMin = glm::min(near, far);
    PenMax = glm::max(near, far);

    constexpr float HalfGate = GateWidth / 2.0f;
    Fences = {Segment(0.0f, -HalfWidth, 0.0f, -HalfGate), Segment(0.0f, HalfGate, 0.0f, HalfWidth),
              Segment(Depth, -HalfWidth, Depth, HalfWidth), Segment(0.0f, -HalfWidth, Depth, -HalfWidth),
              Segment(0.0f, HalfWidth, Depth, HalfWidth)};
}

bool PlotSpec::Contains(const Vec3& p) const
{
    const auto [depth, x] = ToLocal(p);
    // Strict, so a point on the fence line is outside.
    return depth > 0.0f && depth < Depth && std::abs(x) < HalfWidth;
}

bool PlotSpec::OnPad(const Vec3& p) const
{
    const auto [depth, x] = ToLocal(p);
    return std::abs(x - PadX) <= PadWidth / 2.0f && std::abs(depth - PadDepth) <= PadLength / 2.0f;
}

Vec3 PlotSpec::PenPoint(float u, float v) const
{
    return Local(PenNear + (PenFar - PenNear) * u, 2.0f * PenHalfWidth * v - PenHalfWidth);
}

}
