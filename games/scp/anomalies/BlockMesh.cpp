/*
 * Generates vertices, normals and triangles for plain boxes, tapered boxes with cut edges,
 * cylinders and lathed forms. Each builder notes `Count()` before it adds vertices and writes its
 * indices relative to that, so shapes can follow one another into one mesh, and it returns the
 * object so that calls chain. Flat faces that meet at an edge have vertices of their own, because
 * each needs its own normal there. Everything goes to the first triangle list of `_data`, from
 * which `ToMesh` makes the mesh.
 */
#include "games/scp/anomalies/BlockMesh.h"

#include <array>

#include "platform/scenery/Build.h"

namespace Zuvo::Games::Scp
{

namespace
{

constexpr std::array<Vec3, 6> Normals{{{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}}};

Vec3 Around(int side, int sides)
{
    const float angle = static_cast<float>(side) * 2.0f * Pi / static_cast<float>(sides);
    return {std::cos(angle), 0.0f, std::sin(angle)};
}

}

void BlockMesh::Add(const Vec3& position, const Vec3& normal)
{
    _data.Positions.push_back(position);
    _data.Normals.push_back(normal);
}

// Expects a quad's corners at `b` to `b + 3`, in order around it, and splits it from `b` to `b +
// 2`.
void BlockMesh::Wind(uint32_t b) { _data.Triangles[0].insert(_data.Triangles[0].end(), {b, b + 1, b + 2, b, b + 2, b + 3}); }

BlockMesh& BlockMesh::Box(const Vec3& center, const Vec3& size, const Quat& rotation)
{
    const Vec3 half = size * 0.5f;
    for (const Vec3& n : Normals)
    {
        // With v = n × u, u × v gives n again, so the corners below run counter-clockwise seen
        // from outside on every side.
        const Vec3 u = n.x != 0.0f ? Forward * n.x : n.y != 0.0f ? Right : Up, v = glm::cross(n, u);
        const uint32_t first = Count();
        // Corners are stretched by `half` before they are rotated; the other way round a turned
        // box would shear.
        for (const Vec3& corner : {n - u - v, n + u - v, n + u + v, n - u + v})
            Add(center + rotation * (half * corner), rotation * n);
        Wind(first);
    }
    return *this;
}

BlockMesh& BlockMesh::Carve(const Vec3& center, const Vec3& size, float taper)
{
    const Vec3 half = size * 0.5f;
    // The thinnest side sets the cut for all axes, so it can't be used up: 0.2 × 1 × 1 gives 0.1 ×
    // 0.3 = 0.03.
    const float cut = std::min({half.x, half.y, half.z}) * 0.3f;
    // Each corner is three: one on every face that meets there
    const auto corner = [&](Vec3 signs, int face)
    {
        Vec3 at = half - Vec3(cut);
        at[face] = half[face];
        at *= signs;
        // `height` is −1 at the bottom and 1 at the top, so the size along y must not be zero.
        // Taper 0.4 gives 1 − 0.4 × 0.5 × 2 = 0.6 at the top and 1 at the bottom; a negative one
        // turns this over.
        const float height = at.y / half.y, width = 1.0f - std::abs(taper) * 0.5f * (1.0f + (taper > 0.0f ? height : -height));
        return center + at * Vec3(width, 1.0f, width);
    };
    for (int axis = 0; axis < 3; ++axis)
    {
        const int b = (axis + 1) % 3, c = (axis + 2) % 3;
        const auto signs = [&](float onAxis, float onB, float onC)
        {
            Vec3 s;
            s[axis] = onAxis, s[b] = onB, s[c] = onC;
            return s;
        };
        for (const float side : {-1.0f, 1.0f})
            Face(std::array{corner(signs(side, -1, -1), axis), corner(signs(side, 1, -1), axis), corner(signs(side, 1, 1), axis),
                            corner(signs(side, -1, 1), axis)},
                 center);
        // Strips along `axis` that stand in for its four sharp edges, each from face `b` to face
        // `c`.
        for (const float p : {-1.0f, 1.0f})
            for (const float q : {-1.0f, 1.0f})
                Face(std::array{corner(signs(-1, p, q), b), corner(signs(1, p, q), b), corner(signs(1, p, q), c),
                                corner(signs(-1, p, q), c)},
                     center);
    }
    for (int i = 0; i < 8; ++i)
    {
        // The bits of `i` pick the signs: 5 gives (1, −1, 1). Each triangle closes the gap where
        // three strips meet.
        const Vec3 signs(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1);
        Face(std::array{corner(signs, 0), corner(signs, 1), corner(signs, 2)}, center);
    }
    return *this;
}

void BlockMesh::Face(std::span<const Vec3> corners, const Vec3& inside)
{
    // The first three corners alone give the normal, so all must lie in one plane, in order around
    // the face.
    Vec3 normal = Normalize(glm::cross(corners[1] - corners[0], corners[2] - corners[0]));
    const bool turned = glm::dot(normal, corners[0] - inside) < 0.0f;
    if (turned)
        normal = -normal;
    const uint32_t first = Count();
    for (const Vec3& corner : corners)
        Add(corner, normal);
    // A fan from the first corner. When the normal was flipped the winding flips too: {0, 1, 2},
    // {0, 2, 3} becomes {0, 2, 1}, {0, 3, 2}.
    for (uint32_t i = 2; i < corners.size(); ++i)
        _data.Triangles[0].insert(_data.Triangles[0].end(), {first, first + (turned ? i : i - 1), first + (turned ? i - 1 : i)});
}

void BlockMesh::Wall(uint32_t first, int sides)
{
    // Reads pairs of bottom and top vertices, one pair more than there are sides, so the last quad
    // needn't wrap to the first.
    for (uint32_t k = first; k < first + 2 * static_cast<uint32_t>(sides); k += 2)
        _data.Triangles[0].insert(_data.Triangles[0].end(), {k, k + 1, k + 3, k, k + 3, k + 2});
}

BlockMesh& BlockMesh::Round(const Vec3& bottom, float radius, float height, int sides, bool caps)
{
    const uint32_t wall = Count();
    for (int i = 0; i <= sides; ++i)
        for (const float rise : {0.0f, height})
            Add(bottom + Around(i, sides) * radius + Up * rise, Around(i, sides));
    Wall(wall, sides);
    if (!caps)
        return *this;
    for (const Vec3& normal : {Up, -Up})
    {
        const Vec3 center = normal.y > 0.0f ? bottom + Up * height : bottom;
        const uint32_t middle = Count();
        Add(center, normal);
        for (int i = 0; i <= sides; ++i)
            Add(center + Around(i, sides) * radius, normal);
        // Swaps the outer two indices, so that the top is wound {middle, j + 2, j + 1} and the
        // bottom the other way, each facing out.
        const uint32_t ahead = normal.y > 0.0f ? 2 : 1;
        for (uint32_t j = middle; j < middle + static_cast<uint32_t>(sides); ++j)
            _data.Triangles[0].insert(_data.Triangles[0].end(), {middle, j + ahead, j + 3 - ahead});
    }
    return *this;
}

BlockMesh& BlockMesh::Lathe(Profile profile, float from, float to, int sides)
{
    for (size_t i = 1; i < profile.size(); ++i)
    {
        Vec2 a = profile[i - 1], b = profile[i];
        if (b.y <= from || a.y >= to || b.y - a.y < 0.00001f)
            continue;
        // Points outward, and up where the radius shrinks: from 2 to 1 over a height of 1 it is
        // (1, 1), normalized. Taken before the ends are cut.
        const Vec2 slope = Normalize(Vec2(b.y - a.y, a.x - b.x));
        const auto cut = [&](float height) { return Lerp(a, b, InverseLerp(a.y, b.y, height)); };
        if (a.y < from)
            a = cut(from);
        if (b.y > to)
            b = cut(to);
        const uint32_t first = Count();
        for (int side = 0; side <= sides; ++side)
        {
            const Vec3 out = Around(side, sides), normal = Normalize(out * slope.x + Up * slope.y);
            Add(out * a.x + Up * a.y, normal);
            Add(out * b.x + Up * b.y, normal);
        }
        Wall(first, sides);
    }
    return *this;
}

float BlockMesh::RadiusAt(Profile profile, float y)
{
    if (profile.empty())
        return 0.0f;
    if (y <= profile.front().y)
        return profile.front().x;
    // Finds the first segment that ends at or above `y`: between (1, 0) and (0.5, 2), y = 1 gives
    // 0.75. Heights outside the profile get the radius of the nearer end.
    for (size_t i = 1; i < profile.size(); ++i)
        if (const Vec2& a = profile[i - 1], &b = profile[i]; b.y >= y)
            return b.y - a.y < 0.00001f ? b.x : Lerp(a.x, b.x, (y - a.y) / (b.y - a.y));
    return profile.back().x;
}

Object& BlockMesh::Piece(Object& parent, std::string name, std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material)
{
    Object& piece = Platform::Build::Part(parent, std::move(name), std::move(mesh), std::move(material), Zero);
    piece.Get<MeshRenderer>()->Casting = ShadowCasting::Off;
    return piece;
}

}
