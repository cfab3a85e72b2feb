/*
 * Builds meshes from simple solids, with one vertex list for the whole mesh and one triangle list
 * for each material slot. A shape that takes a colour asks the kit for its swatch and gives that
 * uv to all its vertices, so parts of many colours can share a material. `Bone` and `Coarse` are
 * read while shapes are added and must be set beforehand. `MoveSlot` and `Melt` rework what has
 * been gathered; `ToMesh` and `Fill` then copy it out without the empty slots and report which
 * slots remain, from which `MaterialsOf` makes a material list in the same order.
 */
#include "games/quillnap/art/PaletteMesh.h"

#include <array>
#include <map>
#include <tuple>

#include "games/quillnap/art/EggArtKit.h"
#include "platform/scenery/PrimitiveMeshes.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

/// As the shared low sphere, but in 8 columns and 5 bands.
const MeshData& CoarseSphere()
{
    static const MeshData sphere = []
    {
        constexpr int Columns = 8, Bands = 5;
        MeshData data;
        data.Clear();
        // Six rings of nine vertices. The last column lies on the first but has u = 1 instead of
        // 0; if they were shared, the skin would run backwards across the last strip.
        for (int band = 0; band <= Bands; ++band)
            for (int column = 0; column <= Columns; ++column)
            {
                const float down = Pi * band / Bands, around = 2 * Pi * column / Columns;
                data.Positions.push_back(0.5f * Vec3(std::sin(down) * std::cos(around), std::cos(down), std::sin(down) * std::sin(around)));
                data.Uvs.push_back({static_cast<float>(column) / Columns, 1 - static_cast<float>(band) / Bands});
                const uint32_t here = band * (Columns + 1) + column, below = here + Columns + 1;
                if (column == Columns || band == Bands)
                    continue;
                // A ring at a pole is a single point, so one triangle of each pair there would
                // have no area and is left out. That leaves 8 × (4 + 4) = 64.
                if (band > 0)
                    data.Triangles[0].insert(data.Triangles[0].end(), {here, here + 1, below + 1});
                if (band + 1 < Bands)
                    data.Triangles[0].insert(data.Triangles[0].end(), {here, below + 1, below});
            }
        return data;
    }();
    return sphere;
}

}

// The kit is kept as a plain pointer and must outlive the shapes' building. Only this constructor
// sets it, and `Uv`, thus any shape that takes a colour, needs it.
PaletteMesh::PaletteMesh(EggArtKit& kit, bool skinned) : _kit(&kit), _skinned(skinned) { _data.Clear(Slots); }
PaletteMesh::PaletteMesh() { _data.Clear(Slots); }

// Kit, skinning and `Coarse` stay as they are, so one object can build mesh after mesh.
void PaletteMesh::Clear()
{
    _data.Clear(Slots);
    Bone = 0;
}

Vec2 PaletteMesh::Uv(Paint colour) const { return _kit->Swatch(colour); }

int PaletteMesh::Vertex(const Vec3& position, const Vec3& normal, const Vec2& uv)
{
    _data.Positions.push_back(position);
    _data.Normals.push_back(normal);
    _data.Uvs.push_back(uv);
    // Bones run parallel to the positions, one for each vertex, and must fit in a byte: 0 to 255.
    if (_skinned)
        _data.Bones.push_back(static_cast<uint8_t>(Bone));
    return VertexCount() - 1;
}

// A face looks the way that cross(b - a, c - a) points. Swapping two corners turns it round, away
// from its normals.
void PaletteMesh::Tri(int slot, int a, int b, int c)
{
    std::vector<uint32_t>& triangles = _data.Triangles[slot];
    triangles.push_back(a);
    triangles.push_back(b);
    triangles.push_back(c);
}

void PaletteMesh::Triangle(const Vec3& a, const Vec3& b, const Vec3& c, const Vec2& uv, int slot)
{
    // One normal for three corners of its own gives a flat face; corners shared with a neighbour
    // could not do that.
    const Vec3 normal = Normalize(glm::cross(b - a, c - a));
    const int first = Vertex(a, normal, uv);
    Vertex(b, normal, uv);
    Vertex(c, normal, uv);
    Tri(slot, first, first + 1, first + 2);
}

void PaletteMesh::QuadUv(const Vec3& centre, const Vec3& halfRight, const Vec3& halfUp, const UvRect& uv, int slot)
{
    // v grows upward in the picture, so the top corners take Y + Height.
    const float right = uv.X + uv.Width, top = uv.Y + uv.Height;
    QuadCorners(centre, halfRight, halfUp, {uv.X, top}, {right, top}, {right, uv.Y}, {uv.X, uv.Y}, slot);
}

void PaletteMesh::QuadCorners(const Vec3& centre, const Vec3& halfRight, const Vec3& halfUp, const Vec2& topLeft, const Vec2& topRight,
                              const Vec2& bottomRight, const Vec2& bottomLeft, int slot)
{
    const Vec3 normal = Normalize(glm::cross(Normalize(halfUp), Normalize(halfRight)));    // the smallest parts have one too
    const int first = Vertex(centre - halfRight + halfUp, normal, topLeft);
    Vertex(centre + halfRight + halfUp, normal, topRight);
    Vertex(centre + halfRight - halfUp, normal, bottomRight);
    Vertex(centre - halfRight - halfUp, normal, bottomLeft);
    Tri(slot, first, first + 1, first + 2);
    Tri(slot, first, first + 2, first + 3);
}

void PaletteMesh::Box(const Vec3& centre, const Vec3& size, const Quat& rotation, Paint colour, int slot)
{
    constexpr struct
    {
        Vec3 Normal, Right, Up;
    } Faces[] = {{{1, 0, 0}, {0, 0, 1}, {0, 1, 0}},  {{-1, 0, 0}, {0, 0, -1}, {0, 1, 0}}, {{0, 0, 1}, {-1, 0, 0}, {0, 1, 0}},
                 {{0, 0, -1}, {1, 0, 0}, {0, 1, 0}}, {{0, 1, 0}, {1, 0, 0}, {0, 0, 1}},   {{0, -1, 0}, {1, 0, 0}, {0, 0, -1}}};
    const Vec2 uv = Uv(colour);
    const Vec3 half = glm::abs(size) * 0.5f;    // mirrored parts stay solid
    // Each axis of `half` reaches only the vector that lies along it. For size (2, 4, 6) the +x
    // face sits 1 from the centre and extends 3 along z and 2 along y.
    for (const auto& face : Faces)
        Quad(centre + rotation * (half * face.Normal), rotation * (half * face.Right), rotation * (half * face.Up), uv, slot);
}

// `base` is the middle of the bottom end, and the solid grows from there along its turned up axis.
// `phase` turns the corners about that axis, in radians.
void PaletteMesh::Prism(const Vec3& base, float bottomRadius, float topRadius, float height, int sides, const Quat& rotation, Paint colour,
                        int slot, bool caps, float phase)
{
    constexpr float Point = 1e-4f;    // a thinner end is a tip
    const Vec2 uv = Uv(colour);
    const Vec3 up = rotation * Up, top = base + up * height;
    const float step = 2.0f * Pi / sides;
    const auto rim = [&](int i, float radius, const Vec3& centre)
    {
        const float angle = step * i + phase;
        return centre + rotation * Vec3(std::cos(angle) * radius, 0.0f, std::sin(angle) * radius);
    };
    for (int i = 0; i < sides; ++i)
    {
        const float middle = step * (i + 0.5f) + phase;
        // Square to the slope, not just outward: with height 1, bottom radius 1 and top radius 0
        // it points 45 degrees upward. Each side has its own, so edges stay sharp.
        const Vec3 normal = rotation * Normalize(Vec3(height * std::cos(middle), bottomRadius - topRadius, height * std::sin(middle)));
        const bool tip = topRadius <= Point;
        // At a tip each side adds its own top vertex, since the normals differ, and needs one
        // triangle instead of two. `bottom` then follows `first` directly.
        const int first = Vertex(tip ? top : rim(i, topRadius, top), normal, uv);
        if (!tip)
            Vertex(rim(i + 1, topRadius, top), normal, uv);
        const int bottom = Vertex(rim(i + 1, bottomRadius, base), normal, uv);
        Vertex(rim(i, bottomRadius, base), normal, uv);
        if (!tip)
            Tri(slot, first, first + 1, bottom);
        Tri(slot, first, bottom, bottom + 1);
    }
    const auto cap = [&](const Vec3& centre, float radius, const Vec3& normal, int front)
    {
        if (!caps || radius <= Point)
            return;
        // Caps do not reuse the sides' vertices, whose normals point outward. The rim's first
        // point is repeated at its end to close the fan.
        const int middle = Vertex(centre, normal, uv);
        for (int i = 0; i <= sides; ++i)
            Vertex(rim(i, radius, centre), normal, uv);
        // `front` swaps the last two corners, so that the top cap looks up and the bottom one
        // down.
        for (int i = 1; i <= sides; ++i)
            Tri(slot, middle, middle + i + front, middle + i + 1 - front);
    };
    cap(top, topRadius, up, 1);
    cap(base, bottomRadius, -up, 0);
}

// `corner` must add exactly one vertex at each call, because the sphere's indices are only shifted
// by `first`.
template <typename Corner>
void PaletteMesh::AddBall(int slot, const Corner& corner)
{
    const MeshData& sphere = Coarse ? CoarseSphere() : Platform::PrimitiveMeshes::LowSphere()->Data();
    const uint32_t first = VertexCount();
    for (size_t i = 0; i < sphere.Positions.size(); ++i)
        corner(sphere.Positions[i], sphere.Uvs[i]);
    for (const uint32_t index : sphere.Triangles[0])
        _data.Triangles[slot].push_back(first + index);
}

void PaletteMesh::Ball(const Vec3& centre, const Vec3& size, const Quat& rotation, Paint colour, int slot)
{
    const Vec2 uv = Uv(colour);
    // On an ellipsoid the normal follows p / size, not p. The lower bound lets a ball of no
    // thickness, such as size (1, 0, 1), pass without a division by zero.
    const Vec3 thick = glm::max(size, Vec3(1e-4f));
    AddBall(slot, [&](const Vec3& p, const Vec2&) { Vertex(centre + rotation * (size * p), rotation * Normalize(p / thick), uv); });
}

void PaletteMesh::BallSkin(const Vec3& centre, const Vec3& size, const UvRect& skin, int slot, Reshape shape)
{
    AddBall(slot, [&](const Vec3& p, const Vec2& uv)
    {
        // The normal is that of a plain ellipsoid at the reshaped point, an approximation once
        // `shape` bends the shell. `size` is not bounded here as in `Ball`, so no axis may be 0.
        const Vec3 q = shape ? shape(p) : p, normal = Normalize(q / size);
        Vertex(centre + size * q, normal == Zero ? Up : normal, {skin.X + skin.Width * uv.x, skin.Y + skin.Height * uv.y});
    });
}

void PaletteMesh::Disc(const Vec3& centre, float radiusX, float radiusZ, int sides, Paint colour, int slot, float phase)
{
    const Vec2 uv = Uv(colour);
    const int middle = Vertex(centre, Up, uv);
    for (int i = 0; i <= sides; ++i)
    {
        const float angle = 2.0f * Pi * i / sides + phase;
        Vertex(centre + Vec3(std::cos(angle) * radiusX, 0.0f, std::sin(angle) * radiusZ), Up, uv);
    }
    for (int i = 1; i <= sides; ++i)
        Tri(slot, middle, middle + i + 1, middle + i);
}

void PaletteMesh::Ring(const Vec3& centre, float inner, float outer, float squashZ, int sides, Paint colour, int slot)
{
    const Vec2 uv = Uv(colour);
    for (int i = 0; i <= sides; ++i)
    {
        const float angle = 2.0f * Pi * i / sides;
        const Vec3 way(std::cos(angle), 0.0f, std::sin(angle) * squashZ);
        const int rim = Vertex(centre + way * outer, Up, uv);
        Vertex(centre + way * inner, Up, uv);
        if (i == sides)
            break;
        // Vertices alternate between outer and inner, so `rim + 2` and `rim + 3` are the next
        // pair. The last pair closes the ring and starts no quad.
        Tri(slot, rim, rim + 1, rim + 3);
        Tri(slot, rim, rim + 3, rim + 2);
    }
}

void PaletteMesh::Ground(float x0, float z0, float x1, float z1, int stepsX, int stepsZ, float y, GroundUvs uvAt)
{
    // At least one step each way, as the loops divide by these counts.
    const int columns = std::max(1, stepsX), rows = std::max(1, stepsZ);
    const int first = VertexCount();
    for (int i = 0; i <= rows; ++i)
        for (int j = 0; j <= columns; ++j)
        {
            const float x = x0 + (x1 - x0) * j / columns, z = z0 + (z1 - z0) * i / rows;
            Vertex({x, y, z}, Up, uvAt(x, z));
        }
    for (int i = 0; i < rows; ++i)
        for (int j = 0; j < columns; ++j)
        {
            // Neighbouring cells share vertices; with 4 columns the next row lies 5 further on.
            // The faces look up as long as x1 > x0 and z1 > z0.
            const int corner = first + i * (columns + 1) + j, north = corner + columns + 1;
            Tri(Lit, north, north + 1, corner + 1);
            Tri(Lit, north, corner + 1, corner);
        }
}

void PaletteMesh::MoveSlot(int from, int to)
{
    // Moving a slot onto itself must stop here, or the clearing below would lose its triangles.
    // Indices stay valid in the new slot because all slots share the vertices.
    if (from < 0 || from >= Slots || to < 0 || to >= Slots || from == to)
        return;
    std::vector<uint32_t>&source = _data.Triangles[from], &target = _data.Triangles[to];
    target.insert(target.end(), source.begin(), source.end());
    source.clear();
}

// Thins a mesh out by joining vertices that share a grid cell and exactly the same uv, so
// different colours never run together. The first vertex of a cell stands for the rest with its
// position, normal and bone. Joined vertices stay in the list unused; only triangles become fewer.
void PaletteMesh::Melt(float cellSize)
{
    std::map<std::tuple<int, int, int, float, float>, uint32_t> kept;
    std::vector<uint32_t> joined(_data.Positions.size());
    for (uint32_t i = 0; i < joined.size(); ++i)
    {
        // Floor, not a plain cast, which would make the cells around 0 twice as wide. At cell size
        // 0.5, x = 0.6 and 0.9 join, while 0.4 and 0.6 stay apart.
        const glm::ivec3 cell(glm::floor(_data.Positions[i] / cellSize));
        joined[i] = kept.try_emplace({cell.x, cell.y, cell.z, _data.Uvs[i].x, _data.Uvs[i].y}, i).first->second;
    }
    for (std::vector<uint32_t>& triangles : _data.Triangles)
    {
        std::vector<uint32_t> left;
        for (size_t i = 0; i + 2 < triangles.size(); i += 3)
        {
            const uint32_t a = joined[triangles[i]], b = joined[triangles[i + 1]], c = joined[triangles[i + 2]];
            // A triangle with two corners in one vertex has no area left.
            if (a != b && b != c && c != a)
                left.insert(left.end(), {a, b, c});
        }
        triangles = std::move(left);
    }
}

// Returns null when no slot holds a triangle, so callers must check before they draw.
MeshPtr PaletteMesh::ToMesh(std::string name, std::vector<int>* slots) const
{
    MeshPtr mesh = MakeMesh(std::move(name));
    Fill(*mesh, slots);
    return mesh->SubMeshCount() > 0 ? mesh : nullptr;
}

void PaletteMesh::Fill(Mesh& mesh, std::vector<int>* slots) const
{
    MeshData& data = mesh.Edit();
    data.Positions = _data.Positions;
    data.Normals = _data.Normals;
    data.Uvs = _data.Uvs;
    data.Bones = _data.Bones;
    size_t used = 0;
    if (slots)
        slots->clear();
    for (int slot = 0; slot < Slots; ++slot)
    {
        if (_data.Triangles[slot].empty())
            continue;
        if (data.Triangles.size() <= used)
            data.Triangles.emplace_back();
        // Submeshes are packed: if only slots 0 and 3 hold triangles, they become submeshes 0 and
        // 1, and `slots` reads 0, 3.
        data.Triangles[used++] = _data.Triangles[slot];
        if (slots)
            slots->push_back(slot);
    }
    // A mesh filled before may have had more submeshes; the surplus goes.
    data.Triangles.resize(used);
}

// Hands out a reference into the kit, valid only as long as the kit. A slot not named here draws
// as `Lit`.
const MaterialPtr& PaletteMesh::MaterialOf(const EggArtKit& kit, int slot)
{
    switch (slot)
    {
    case Glow: return kit.Glow;
    case Lantern: return kit.Lantern;
    case Portrait: return kit.PortraitGlow;
    case Ghost: return kit.Ghost;
    default: return kit.Lit;
    }
}

std::vector<MaterialPtr> PaletteMesh::MaterialsOf(const EggArtKit& kit, const std::vector<int>& slots)
{
    std::vector<MaterialPtr> materials;
    for (const int slot : slots)
        materials.push_back(MaterialOf(kit, slot));
    return materials;
}

}
