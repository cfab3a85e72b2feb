#pragma once

#include <string>

#include "platform/logic/FlatBox.h"

namespace Zuvo::Games::TownLife::Logic
{

/// Something nobody walks through, on the ground: a box along the axes, or a round post. Distances leave heights out.
struct TownSolid
{
    std::string Name;
    Vec3 Center{0.0f};      ///< On the ground.
    float SizeX = 0.0f;     ///< Boxes only.
    float SizeZ = 0.0f;
    float Radius = 0.0f;    ///< Posts only.
    float Height = 0.0f;

    static TownSolid Box(std::string name, const Vec3& center, float sizeX, float sizeZ, float height)
    {
        return {std::move(name), {center.x, 0.0f, center.z}, sizeX, sizeZ, 0.0f, height};
    }
    static TownSolid Post(std::string name, const Vec3& center, float radius, float height)
    {
        return {std::move(name), {center.x, 0.0f, center.z}, 0.0f, 0.0f, radius, height};
    }

    bool IsPost() const { return Radius > 0.0f; }
    /// 0 inside.
    float DistanceTo(const Vec3& p) const;
    /// How much room the straight way between two points leaves; 0 when it leads through.
    float DistanceTo(const Vec3& a, const Vec3& b) const;

private:
    Platform::Logic::FlatBox Footprint() const { return Platform::Logic::FlatBox::Around(Center, SizeX, SizeZ); }
};

/// From a point to the line between two others, on the ground.
float SegmentDistance(const Vec3& a, const Vec3& b, const Vec3& p);

}
