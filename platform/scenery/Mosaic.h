#pragma once

#include <map>
#include <span>
#include <string>
#include <vector>

#include "engine/graphics/Mesh.h"
#include "engine/world/Object.h"

namespace Zuvo::Platform
{

/// Ground of flat pieces in a few shades: paving, planks, meadow. It is shown in squares, each lit by the lamps around it.
class Mosaic
{
public:
    static constexpr float Cell = 16.0f;    ///< Metres. Larger squares take more lamps than one draw can have.

    /// Colours as 0xRRGGBB.
    explicit Mosaic(std::span<const uint32_t> shades, float smoothness = 0.15f)
        : _shades(shades.begin(), shades.end()),
          _smoothness(smoothness)
    {
    }

    /// Corners clockwise as seen from above, three or more.
    void Add(std::span<const Vec3> corners, int shade);

    // Whole grounds. Each stone takes a shade by chance
    /// Rings of stones around a middle.
    void AddRings(const Vec3& middle, float from, float to, float stone, float joint, uint64_t seed);
    /// Rows of stones along z.
    void AddRows(const Vec3& middle, const Vec2& size, const Vec2& stone, float joint, uint64_t seed);
    /// Uneven triangles over a square of that half side.
    void AddMeadow(float half, float cell, float height, uint64_t seed);

    void Finish(Object& root, const std::string& name);

private:
    std::vector<uint32_t> _shades;
    float _smoothness;
    std::map<std::pair<int, int>, MeshData> _cells;
};

}
