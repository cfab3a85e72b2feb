/*
 * Builds a flat mesh out of triangles through calls that can be chained, ending with `Make`. Bars,
 * boxes, discs and rings all come down to `Triangle`, which gives each corner its own vertex and a
 * normal towards -z.
 */
#pragma once

#include "engine/graphics/Mesh.h"

namespace Zuvo::Games::Parkour
{

/// Draws a silhouette for the skyline, in the plane of x and y.
class FlatShape
{
public:
    FlatShape() { _data.Clear(); }

    // Corners are kept in the order given. `Bar` and `Ring` pass them clockwise, seen with x to
    // the right and y up; a triangle that turns the other way would face backwards.
    FlatShape& Triangle(const Vec2& a, const Vec2& b, const Vec2& c)
    {
        for (const Vec2& corner : {a, b, c})
        {
            _data.Triangles[0].push_back(static_cast<uint32_t>(_data.Positions.size()));
            _data.Positions.emplace_back(corner, 0.0f);
            _data.Normals.emplace_back(0.0f, 0.0f, -1.0f);
        }
        return *this;
    }
    FlatShape& Bar(const Vec2& from, const Vec2& to, float width)
    {
        // `aside` is half the width, square to the direction; the two ends must differ for there
        // to be a direction.
        const Vec2 way = Normalize(to - from) * (width * 0.5f), aside(-way.y, way.x);
        return Triangle(from - aside, from + aside, to + aside).Triangle(from - aside, to + aside, to - aside);
    }
    FlatShape& Box(float left, float bottom, float right, float top)
    {
        return Bar({(left + right) * 0.5f, bottom}, {(left + right) * 0.5f, top}, right - left);
    }
    FlatShape& Disc(const Vec2& middle, float radius, int sides = 24) { return Ring(middle, 0.0f, radius, sides); }
    FlatShape& Ring(const Vec2& middle, float inner, float outer, int sides = 36)
    {
        for (int i = 0; i < sides; ++i)
        {
            const Vec2 a = Around(i, sides), b = Around(i + 1, sides);
            Triangle(middle + a * inner, middle + a * outer, middle + b * outer);
            // Without a hole this second triangle would have two corners in the middle and no
            // area, so a disc does with one per side.
            if (inner > 0.0f)
                Triangle(middle + a * inner, middle + b * outer, middle + b * inner);
        }
        return *this;
    }

    /// The place of one of `count` around a circle of radius 1, from the top.
    static Vec2 Around(int index, int count)
    {
        // Sine for x and cosine for y start at the top and go clockwise: of four, index 0 is (0,
        // 1) and index 1 is (1, 0).
        const float turn = static_cast<float>(index) * 2.0f * Pi / static_cast<float>(count);
        return {std::sin(turn), std::cos(turn)};
    }

    // Hands the collected data over to the mesh, so it is the last call on a shape.
    std::shared_ptr<Mesh> Make() { return MakeMesh("Silhouette", std::move(_data)); }

private:
    MeshData _data;
};

}
