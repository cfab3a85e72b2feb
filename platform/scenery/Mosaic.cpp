/*
 * Builds flat ground from single pieces, sorted into square cells that each become one mesh. The
 * methods for rings, rows and meadows work out corners and pass them to Add, which files each
 * piece by position and shade. Finish turns the cells into child objects and empties the store, so
 * it comes after all adding.
 */
#include "platform/scenery/Mosaic.h"

#include <cmath>

#include "base/Random.h"
#include "engine/graphics/Renderer.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Platform
{

void Mosaic::Add(std::span<const Vec3> corners, int shade)
{
    // The first corner alone picks the cell, so a piece that crosses an edge stays whole. Floor
    // keeps the cells equal on both sides of zero: x = -1 lands in cell -1, where a plain cast
    // would give 0.
    MeshData& data = _cells[{static_cast<int>(std::floor(corners[0].x / Cell)), static_cast<int>(std::floor(corners[0].z / Cell))}];
    // A new cell gets a triangle list for each shade, used or not, so that a shade's index fits
    // the materials Finish adds in the same order.
    if (data.Triangles.empty())
        data.Clear(static_cast<int>(_shades.size()));
    const auto first = static_cast<uint32_t>(data.Positions.size());
    for (const Vec3& corner : corners)
    {
        data.Positions.push_back(corner);
        data.Normals.push_back(Up);
    }
    for (uint32_t i = 2; i < corners.size(); ++i)
        for (const uint32_t corner : {0u, i - 1, i})
            data.Triangles[static_cast<size_t>(shade)].push_back(first + corner);
}

void Mosaic::AddRings(const Vec3& middle, float from, float to, float stone, float joint, uint64_t seed)
{
    Random random(seed);
    // Rounds to whole rings and fits their width: from 2 to 5 with stones of 0.8 gives 4 rings
    // 0.75 wide.
    const int rings = std::max(1, RoundToInt((to - from) / stone));
    const float width = (to - from) / static_cast<float>(rings);
    for (int ring = 0; ring < rings; ++ring)
    {
        const float inner = from + width * static_cast<float>(ring), outer = inner + width - joint;
        const int stones = std::max(5, RoundToInt(2 * Pi * outer / (stone * 1.5f)));
        const float step = 360.0f / static_cast<float>(stones), start = random.Range(0.0f, step);
        // The joint as an angle at the outer edge, so it narrows toward the middle.
        const float gap = joint / outer * RadToDeg;
        for (int i = 0; i < stones; ++i)
        {
            const float a = start + step * static_cast<float>(i), b = a + step - gap;
            const Vec3 left = HeadingVector(a), right = HeadingVector(b);
            Add(std::array{middle + left * inner, middle + left * outer, middle + right * outer, middle + right * inner},
                random.Below(static_cast<int>(_shades.size())));
        }
    }
}

void Mosaic::AddRows(const Vec3& middle, const Vec2& size, const Vec2& stone, float joint, uint64_t seed)
{
    Random random(seed);
    const int rows = std::max(1, RoundToInt(size.x / stone.x));
    const float width = size.x / static_cast<float>(rows), end = middle.z + size.y / 2;
    for (int row = 0; row < rows; ++row)
    {
        const float left = middle.x - size.x / 2 + width * static_cast<float>(row), right = left + width - joint;
        // A random first length keeps the joints of neighbouring rows from lining up.
        float z = middle.z - size.y / 2, next = z + stone.y * random.Range(0.3f, 1.0f);
        while (z < end - joint)
        {
            // No crumbs at the end
            if (next > end - stone.y * 0.3f)
                next = end;
            const float far = next - joint;
            Add(std::array{Vec3(left, middle.y, z), Vec3(left, middle.y, far), Vec3(right, middle.y, far),
                           Vec3(right, middle.y, z)},
                random.Below(static_cast<int>(_shades.size())));
            z = next;
            next += stone.y * random.Range(0.8f, 1.2f);
        }
    }
}

void Mosaic::AddMeadow(float half, float cell, float height, uint64_t seed)
{
    Random random(seed);
    // Rounded up, so the grid may pass the far sides: half 5 with cell 3 makes 4 cells, from -5 to
    // 7 before the shifts.
    const int cells = static_cast<int>(std::ceil(2 * half / cell));
    std::vector<Vec3> corners;
    // Shifts stay below half a cell, so neighbours along a row can't pass each other.
    for (int x = 0; x <= cells; ++x)
        for (int z = 0; z <= cells; ++z)
            corners.push_back(Vec3(static_cast<float>(x) + random.Range(-0.36f, 0.36f), 0,
                                   static_cast<float>(z) + random.Range(-0.36f, 0.36f)) *
                                  cell +
                              Vec3(-half, height, -half));
    const auto at = [&](int x, int z) { return corners[static_cast<size_t>(x * (cells + 1) + z)]; };
    for (int x = 0; x < cells; ++x)
        for (int z = 0; z < cells; ++z)
        {
            const Vec3 a = at(x, z), b = at(x, z + 1), c = at(x + 1, z + 1), d = at(x + 1, z);
            const auto add = [&](const Vec3& i, const Vec3& j, const Vec3& k)
            { Add(std::array{i, j, k}, random.Below(static_cast<int>(_shades.size()))); };
            // Cells are split along alternating diagonals, as on a chessboard, so the triangles
            // show no common direction.
            const bool turned = (x + z) % 2;
            turned ? add(a, b, d) : add(a, b, c);
            turned ? add(b, c, d) : add(a, c, d);
        }
}

void Mosaic::Finish(Object& root, const std::string& name)
{
    for (auto& [cell, data] : _cells)
    {
        MeshRenderer& shown = root.AddChild(name).Add<MeshRenderer>();
        shown.Mesh = MakeMesh(name, std::move(data));
        shown.Casting = ShadowCasting::Off;
        for (const uint32_t shade : _shades)
            shown.Materials.push_back(ZuvoMaterials::Lit(Color::Hex(shade), _smoothness));
    }
    _cells.clear();
}

}
