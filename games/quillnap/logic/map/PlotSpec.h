#pragma once

#include <array>

#include "base/Math.h"

namespace Zuvo::Games::Quillnap::Logic
{

struct FenceSegment
{
    Vec3 A, B;
};

/// A point as the plot sees it: metres inward from the fence at the road, metres across from the gate's middle.
struct PlotPoint
{
    float Depth, X;
};

/// The ground of one farm. Plots 0 to 3 lie west of the road and 4 to 7 east of it, mirrored, so that everything a player
/// knows about a farm holds for all.
struct PlotSpec
{
    static constexpr float Depth = 90.0f, Width = 24.0f, HalfWidth = 12.0f, GateWidth = 6.0f;
    static constexpr float PadWidth = 3.0f, PadLength = 7.0f, PadDepth = 6.0f, PadX = 7.0f;
    static constexpr float LockPostDepth = 2.0f, LockPostX = -5.0f;
    static constexpr int IncubatorSpots = 8;
    static constexpr float IncubatorDepth = 18.0f, IncubatorFirstX = -10.5f, IncubatorSpacing = 3.0f, IncubatorRadius = 0.8f;
    static constexpr float PenNear = 26.0f, PenFar = 86.0f, PenHalfWidth = 11.0f;
    static constexpr float SignDepth = 0.0f, SignX = -6.0f;
    static constexpr float SpawnDepth = 13.0f;

    explicit PlotSpec(int index);

    int Index;
    int Side;    ///< 0 west, 1 east
    int Row;     ///< 0 is the southernmost
    float FenceX;
    float MinX, MaxX, MinZ, MaxZ, MiddleZ;
    Vec3 Inward, Across;
    Vec3 Gate, PadCentre, BeltDirection, LockPost, Sign, Spawn;
    std::array<Vec3, IncubatorSpots> Incubators;
    Vec3 PenMin, PenMax;
    std::array<FenceSegment, 5> Fences;

    Vec3 Local(float depth, float x) const { return {FenceX + Inward.x * depth, 0.0f, MiddleZ + Across.z * x}; }
    PlotPoint ToLocal(const Vec3& p) const { return {(p.x - FenceX) * Inward.x, (p.z - MiddleZ) * Across.z}; }
    FenceSegment Segment(float d0, float x0, float d1, float x1) const { return {Local(d0, x0), Local(d1, x1)}; }
    bool Contains(const Vec3& p) const;
    /// On the treadmill.
    bool OnPad(const Vec3& p) const;
    /// u and v in 0..1 span the pen.
    Vec3 PenPoint(float u, float v) const;
    /// How a player who looks into the plot faces.
    float InwardYaw() const { return Side == 1 ? 90.0f : -90.0f; }
};

}
