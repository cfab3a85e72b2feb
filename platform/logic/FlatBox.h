#pragma once

#include "base/Math.h"

namespace Zuvo::Platform::Logic
{

/// A rectangle of the ground, its sides along the axes. Heights never count, and its edges belong to it.
struct FlatBox
{
    float MinX = 0.0f, MaxX = 0.0f, MinZ = 0.0f, MaxZ = 0.0f;

    static FlatBox Around(const Vec3& center, float sizeX, float sizeZ)
    {
        return {center.x - sizeX / 2, center.x + sizeX / 2, center.z - sizeZ / 2, center.z + sizeZ / 2};
    }

    /// 0 inside.
    float DistanceTo(const Vec3& p) const
    {
        const float x = std::max({MinX - p.x, 0.0f, p.x - MaxX}), z = std::max({MinZ - p.z, 0.0f, p.z - MaxZ});
        return std::sqrt(x * x + z * z);
    }

    /// Whether the straight way between two points touches it: what is left of the way between the four sides (Liang and Barsky).
    bool Crosses(const Vec3& a, const Vec3& b) const
    {
        const Vec3 way = b - a;
        float enters = 0.0f, leaves = 1.0f;
        const auto clip = [&](float p, float q)
        {
            if (p == 0.0f)
                return q >= 0.0f;
            const float at = q / p;
            p < 0.0f ? enters = std::max(enters, at) : leaves = std::min(leaves, at);
            return enters <= leaves;
        };
        return clip(-way.x, a.x - MinX) && clip(way.x, MaxX - a.x) && clip(-way.z, a.z - MinZ) && clip(way.z, MaxZ - a.z);
    }
};

}
