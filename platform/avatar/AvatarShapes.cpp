/*
 * Turns curved surfaces into triangles. Each solid notes the vertex count before its first Add,
 * adds its corners row by row with one palette coordinate for the whole shape, then hands Grid
 * that start and the numbers of cells. Rows hold one corner more than cells, so on round shapes
 * the last column lies on the first. A capsule without length becomes a ball, a band is a lathe
 * around an ellipsoid, and open rings and tubes get balls at their ends.
 */
#include <algorithm>
#include <cmath>

#include "platform/avatar/AvatarMeshBuilder.h"

// The builder's smooth shapes. All of them are grids: rows of corners, then the triangles between them.
namespace Zuvo::Platform
{

namespace
{

/// On a circle in the ground plane: 0 is +z, π/2 is +x.
Vec3 Around(float angle)
{
    return {std::sin(angle), 0.0f, std::cos(angle)};
}

float Fraction(int i, int count)
{
    return static_cast<float>(i) / static_cast<float>(count);
}

}

void AvatarMeshBuilder::Ellipsoid(const Vec3& center, const Vec3& radii, const Color& color, const Quat& rot, int segments, int rings)
{
    const float largest = std::max({radii.x, radii.y, radii.z});
    // Counts below one ask for a choice by size: a largest radius of 0.1 gives 12 segments, and
    // then max(4, 24 / 3) = 8 rings.
    if (segments < 1)
        segments = largest > 0.18f ? 16 : largest > 0.07f ? 12 : largest > 0.03f ? 9 : 6;
    if (rings < 1)
        rings = std::max(4, 2 * segments / 3);
    const Vec2 uv = _palette.Uv(color);
    const auto start = static_cast<uint32_t>(VertexCount());
    for (int i = 0; i <= rings; ++i)
        for (int j = 0; j <= segments; ++j)
        {
            const float down = Pi * Fraction(i, rings);
            const Vec3 out = Around(2 * Pi * Fraction(j, segments)) * std::sin(down) + Up * std::cos(down);
            // The normal is the direction divided by the radii, because a squashed ball faces more
            // toward its short axis. The floor keeps a zero radius from dividing by zero.
            Add(center + rot * (out * radii), rot * Normalize(out / glm::max(radii, Vec3(0.00001f))), uv);
        }
    Grid(start, rings, segments);
}

void AvatarMeshBuilder::Shell(const Vec3& center, const Vec3& radii, const Vec3& inner, const std::function<float(float)>& hairline,
                              float band, const Color& color, int segments, int rings)
{
    const Vec2 uv = _palette.Uv(color);
    const auto point = [&](int i, int j)
    {
        const float down = Pi * Fraction(i, rings), around = 2 * Pi * Fraction(j, segments);
        // Height over the hairline, with 1 at the crown and -1 at the bottom. The callback gets
        // the angle wrapped to the range from -π to π: 0 is +z, and 3π/2 arrives as -π/2.
        const float above = std::cos(down) - hairline(Wrap(around + Pi, 2 * Pi) - Pi);
        // 0 from half a band below the line, 0.5 on it, 1 from half a band above; the surface
        // swells from inner to radii across it.
        const float swell = SmoothStep(0.0f, 1.0f, above / std::max(band, 0.0001f) + 0.5f);
        return (Around(around) * std::sin(down) + Up * std::cos(down)) * (inner + (radii - inner) * swell);
    };
    const auto start = static_cast<uint32_t>(VertexCount());
    for (int i = 0; i <= rings; ++i)
        for (int j = 0; j <= segments; ++j)
        {
            const Vec3 at = point(i, j);
            const Vec3 across = point(i, std::min(j + 1, segments)) - point(i, std::max(j - 1, 0));
            const Vec3 down = point(std::min(i + 1, rings), j) - point(std::max(i - 1, 0), j);
            Vec3 normal = glm::cross(across, down);
            // At a pole the whole row is one point and the cross product vanishes, so the
            // direction from the centre serves.
            if (glm::dot(normal, normal) < 1e-10f)
                normal = at;
            Add(center + at, glm::dot(normal, at) < 0.0f ? -normal : normal, uv);
        }
    Grid(start, rings, segments);
}

void AvatarMeshBuilder::Capsule(const Vec3& a, const Vec3& b, float ra, float rb, const Color& color, int segments)
{
    const float length = glm::distance(a, b), largest = std::max(ra, rb);
    if (length < 0.00001f)
        return Sphere(a, largest, color);
    if (segments < 1)
        segments = largest > 0.07f ? 12 : 9;
    const Quat frame = FromToRotation(Up, (b - a) / length);
    const Vec2 uv = _palette.Uv(color);
    // The cone between the balls touches both at this angle above their equators.
    const float touch = std::asin(std::clamp((ra - rb) / length, -0.99f, 0.99f));
    const auto start = static_cast<uint32_t>(VertexCount());
    for (int row = 0; row < 8; ++row)
    {
        const bool second = row >= 4;
        const float part = Fraction(row % 4, 3), radius = second ? rb : ra;
        // The first four rows climb from -90 degrees to the touching angle, the others from there
        // to 90. With equal radii that is -90, -60, -30, 0 and 0, 30, 60, 90. The two middle rows
        // share their normals, which shades the wall between them evenly.
        const float angle = second ? touch + (Pi / 2 - touch) * part : (touch + Pi / 2) * part - Pi / 2;
        for (int k = 0; k <= segments; ++k)
        {
            const Vec3 out = Around(2 * Pi * Fraction(k, segments)) * std::cos(angle) + Up * std::sin(angle);
            Add(a + frame * (out * radius + Up * (second ? length : 0.0f)), frame * out, uv);
        }
    }
    Grid(start, 7, segments);
}

void AvatarMeshBuilder::RoundedBox(const Vec3& center, const Vec3& size, float round, const Color& color, const Quat& rot, int divisions)
{
    struct Axes
    {
        // Column and Row span the face. Column cross Row points against Out on all six, so keep
        // that handedness when changing one.
        Vec3 Out, Column, Row;
    };
    static constexpr Axes Faces[] = {{{1, 0, 0}, {0, 0, 1}, {0, 1, 0}},  {{-1, 0, 0}, {0, 0, -1}, {0, 1, 0}},
                                     {{0, 1, 0}, {1, 0, 0}, {0, 0, 1}},  {{0, -1, 0}, {1, 0, 0}, {0, 0, -1}},
                                     {{0, 0, 1}, {-1, 0, 0}, {0, 1, 0}}, {{0, 0, -1}, {1, 0, 0}, {0, 1, 0}}};
    const Vec3 half = size * 0.5f;
    // Kept just below half the shortest side, so the inner box never turns inside out and clamping
    // to it stays valid.
    const float radius = std::min(round, std::min({half.x, half.y, half.z}) - 0.0001f);
    const Vec3 inner = half - Vec3(radius);
    const Vec2 uv = _palette.Uv(color);
    for (const Axes& face : Faces)
    {
        const auto start = static_cast<uint32_t>(VertexCount());
        for (int j = 0; j <= divisions; ++j)
            for (int k = 0; k <= divisions; ++k)
            {
                const float column = 2 * Fraction(k, divisions) - 1, row = 2 * Fraction(j, divisions) - 1;
                const Vec3 onBox = half * (face.Out + face.Column * column + face.Row * row);
                // The nearest point of the inner box is the centre of the rounding, and the vertex
                // sits radius away from it. With half 1 and radius 0.25, the box corner (1, 1, 1)
                // has its core at 0.75 on each axis and ends near 0.89.
                const Vec3 core = glm::clamp(onBox, -inner, inner), way = onBox - core;
                const Vec3 normal = glm::dot(way, way) > 1e-12f ? Normalize(way) : face.Out;
                Add(center + rot * (core + normal * radius), rot * normal, uv);
            }
        Grid(start, divisions, divisions);
    }
}

void AvatarMeshBuilder::Lathe(const Vec3& origin, std::span<const Vec2> profile, const Color& color, const Quat& rot, float scaleX,
                              float scaleZ, const std::function<float(float)>& radiusAt, int segments)
{
    const Vec2 uv = _palette.Uv(color);
    const int last = static_cast<int>(profile.size()) - 1;
    const auto point = [&](int k, int i)
    {
        const float angle = 2 * Pi * Fraction(i, segments);
        const Vec2& at = profile[static_cast<size_t>(k)];
        return Around(angle) * Vec3(scaleX, 0.0f, scaleZ) * (at.x * (radiusAt ? radiusAt(angle) : 1.0f)) + Up * at.y;
    };
    const auto start = static_cast<uint32_t>(VertexCount());
    for (int k = 0; k <= last; ++k)
        for (int i = 0; i <= segments; ++i)
        {
            const Vec3 at = point(k, i);
            const Vec3 along = point(std::min(k + 1, last), i) - point(std::max(k - 1, 0), i);
            const Vec3 across = point(k, (i + 1) % (segments + 1)) - point(k, (segments + i - 1) % (segments + 1));
            Vec3 normal = glm::cross(along, across);
            // On the axis a ring shrinks to a point and leaves no slope, so it faces up or down,
            // depending on its height against the middle profile entry. Other normals that lean
            // toward the axis are turned round.
            if (glm::dot(normal, normal) < 1e-10f)
                normal = at.y >= profile[profile.size() / 2].y ? Up : -Up;
            else if (at.x * at.x + at.z * at.z > 1e-8f && normal.x * at.x + normal.z * at.z < 0.0f)
                normal = -normal;
            Add(origin + rot * at, rot * normal, uv);
        }
    Grid(start, last, segments);
}

void AvatarMeshBuilder::Band(const Vec3& center, const Vec3& radii, float y0, float y1, float thickness, const Color& color, int segments)
{
    constexpr float Tucked = 0.004f;    // both edges run this far into the surface
    const auto radius = [&](float y)
    {
        // Halfway up from the centre the ellipsoid keeps 0.87 of its radius; beyond its poles the
        // radius is 0 instead of the root of a negative number.
        const float height = (y - center.y) / radii.y;
        return radii.x * std::sqrt(std::max(0.0f, 1.0f - height * height));
    };
    Vec2 profile[8] = {{std::max(0.0f, radius(y0) - Tucked), y0}};
    for (int i = 0; i < 6; ++i)
    {
        const float y = y0 + (y1 - y0) * Fraction(i, 5);
        profile[i + 1] = {radius(y) + thickness * (i == 0 || i == 5 ? 0.55f : 1.0f), y};
    }
    profile[7] = {std::max(0.0f, radius(y1) - Tucked), y1};
    // Profile heights already include center.y, so the origin's y stays 0. The z scale stretches
    // the round lathe to the ellipsoid's depth, so radii.x can't be 0.
    Lathe({center.x, 0.0f, center.z}, profile, color, NoRotation, 1.0f, radii.z / radii.x, {}, segments);
}

void AvatarMeshBuilder::Torus(const Vec3& center, float major, float minor, const Color& color, const Quat& rot, float scaleX, float scaleZ,
                              float arc, int segments, int sides)
{
    const Vec2 uv = _palette.Uv(color);
    const float whole = arc * DegToRad;
    const auto middle = [&](float angle) { return Around(angle) * Vec3(scaleX, 0.0f, scaleZ) * major; };
    const auto start = static_cast<uint32_t>(VertexCount());
    for (int i = 0; i <= segments; ++i)
    {
        const float angle = whole * Fraction(i, segments) - whole * 0.5f;
        // Dividing by the scales gives the outward direction of the stretched ring, which differs
        // from the angle's own direction.
        const Vec3 out = Normalize(Around(angle) / Vec3(scaleX, 1.0f, scaleZ));
        for (int j = 0; j <= sides; ++j)
        {
            const float turn = 2 * Pi * Fraction(j, sides);
            const Vec3 normal = out * std::cos(turn) + Up * std::sin(turn);
            Add(center + rot * (middle(angle) + normal * minor), rot * normal, uv);
        }
    }
    Grid(start, segments, sides);
    if (arc < 359.0f)
        for (const float end : {-whole * 0.5f, whole * 0.5f})
            Sphere(center + rot * middle(end), minor, color);
}

void AvatarMeshBuilder::Tube(std::span<const Vec3> points, float radius, const Color& color, int sides)
{
    if (points.size() < 2)
        return;
    const Vec2 uv = _palette.Uv(color);
    const auto start = static_cast<uint32_t>(VertexCount());
    Vec3 side = Zero;    // carried along, so that the tube doesn't twist
    for (size_t k = 0; k < points.size(); ++k)
    {
        const Vec3 along = Normalize(points[std::min(k + 1, points.size() - 1)] - points[k > 0 ? k - 1 : 0]);
        // The first ring takes a direction across the path, using Right where the path is so steep
        // that crossing with Up would nearly vanish. Later rings keep the previous one, less its
        // part along the new direction.
        if (glm::dot(side, side) < 1e-10f)
            side = glm::cross(along, std::abs(along.y) < 0.9f ? Up : Right);
        else
            side -= along * glm::dot(side, along);
        side = Normalize(side);
        for (int j = 0; j <= sides; ++j)
        {
            const float turn = 2 * Pi * Fraction(j, sides);
            const Vec3 out = side * std::cos(turn) + glm::cross(along, side) * std::sin(turn);
            Add(points[k] + out * radius, out, uv);
        }
    }
    Grid(start, static_cast<int>(points.size()) - 1, sides);
    Ellipsoid(points.front(), Vec3(radius), color, NoRotation, 6, 4);
    Ellipsoid(points.back(), Vec3(radius), color, NoRotation, 6, 4);
}

std::vector<Vec3> AvatarMeshBuilder::Curve(const Vec3& start, const Vec3& control, const Vec3& end, int count)
{
    std::vector<Vec3> points;
    for (int i = 0; i < count; ++i)
    {
        // A quadratic curve from start to end, pulled toward control: with count 3 the middle
        // point is a quarter of each end plus half of control. Count must be at least 2, as the
        // step is one over count - 1.
        const float t = Fraction(i, count - 1), s = 1 - t;
        points.push_back(start * (s * s) + control * (2 * s * t) + end * (t * t));
    }
    return points;
}

}
