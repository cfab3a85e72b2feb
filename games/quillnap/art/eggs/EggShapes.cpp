/*
 * Builds the basic egg mesh and finds points on its surface, so that other models can stick parts
 * onto an egg of the same form. EggShape turns a ball into an egg, and both BuildEgg and
 * EggSurface go through it, which keeps decorations on the drawn shell as long as both get the
 * same scale. The small shapes append to a mesh the caller passes in, while the Build functions
 * fill a fresh PaletteMesh and return it finished.
 */
#include "games/quillnap/art/EggModels.h"

#include <array>

// Eggs, the small shapes that other models are decorated with, and the plain meshes of effects.
namespace Zuvo::Games::Quillnap::EggModels
{

Vec3 EggShape(const Vec3& point)
{
    // Expects a ball of radius 0.5, so 2 * y runs from -1 to 1. The width factor is 1.16 at the
    // bottom, 1.04 in the middle and 0.92 at the top, which makes the lower half the fat one.
    const float width = 1.04f - 0.12f * std::clamp(2.0f * point.y, -1.0f, 1.0f);
    return {point.x * width, point.y, point.z * width};
}

MeshPtr BuildEgg(int species, float scale, bool skin)
{
    PaletteMesh mesh;
    mesh.BallSkin(Zero, EggSize * scale, skin ? Palette::SkinRect(species) : UvRect(), PaletteMesh::Lit, EggShape);
    return mesh.ToMesh(skin ? "Egg" : "EggRim");
}

SurfacePoint EggSurface(const Vec3& direction, float scale)
{
    // The direction may have any length except zero, since it is normalized first. The normal is
    // that of a plain ellipsoid with these half axes doubled or not, as scaling them evenly
    // changes nothing; the taper from EggShape is left out, so it is a close approximation.
    const Vec3 size = EggSize * scale, point = size * EggShape(Normalize(direction) * 0.5f);
    return {point, Normalize(point / (size * size))};
}

Vec3 Spiral(int i, int n, float turn)
{
    // Heights are evenly spaced and shifted by half a step, so no point lands on a pole: with n =
    // 11 they run from 0.909 down to -0.909. Needs n above zero. The max keeps a rounding error
    // from reaching the square root as a negative number.
    const float angle = i * 2.39996f + turn, y = 1.0f - 2.0f * (i + 0.5f) / n, radius = std::sqrt(std::max(0.0f, 1.0f - y * y));
    return {std::cos(angle) * radius, y, std::sin(angle) * radius};
}

void EggBand(PaletteMesh& mesh, float scale, float at, float height, float lift, Paint colour, int slot, int sides)
{
    // Both at and height are slopes of a direction before it is normalized, not distances on the
    // egg. A band with at = -0.3 and height = 0.5 ends at 0.2, so another band with at = 0.2 joins
    // it without a gap.
    const Vec3 low = EggSurface({1, at, 0}, scale).Position, high = EggSurface({1, at + height, 0}, scale).Position;
    const float flat = std::cos(Pi / std::max(3, sides));    // so that the faces lie on the egg, not the corners
    mesh.Prism({0, low.y, 0}, std::max(0.01f, low.x / flat + lift), std::max(0.01f, high.x / flat + lift),
               std::max(0.004f, high.y - low.y), sides, NoRotation, colour, slot, false);
}

void Gem(PaletteMesh& mesh, const Vec3& centre, float size, Paint colour, int slot)
{
    const float half = size * 0.5f, reach = 0.6f * half;
    const std::array<Vec3, 4> equator{{{reach, 0, 0}, {0, 0, reach}, {-reach, 0, 0}, {0, 0, -reach}}};
    const Vec3 tip(0, half, 0);
    for (size_t i = 0; i < 4; ++i)
    {
        // The lower triangle takes a and b in the opposite order to the upper one, so that both
        // wind outward.
        const Vec3 a = centre + equator[i], b = centre + equator[(i + 1) % 4];
        mesh.Triangle(centre + tip, b, a, colour, slot);
        mesh.Triangle(centre - tip, a, b, colour, slot);
    }
}

void Diamond(PaletteMesh& mesh, const Vec3& centre, float halfWidth, float halfHeight, const Quat& rotation, Paint front, Paint back, int slot,
             bool bothSides)
{
    // By the winding used in Gem, the front faces local -z and the back local +z.
    const Vec3 right = rotation * Vec3(halfWidth, 0, 0), up = rotation * Vec3(0, halfHeight, 0);
    const Vec3 l = centre - right, r = centre + right, t = centre + up, b = centre - up;
    mesh.Triangle(l, t, r, front, slot);
    mesh.Triangle(l, r, b, front, slot);
    if (!bothSides)
        return;
    mesh.Triangle(r, t, l, back, slot);
    mesh.Triangle(b, r, l, back, slot);
}

void Shard(PaletteMesh& mesh, const Vec3& base, float radius, float height, const Quat& rotation, Paint colour, int slot)
{
    mesh.Prism(base, 0.45f * radius, radius, 0.32f * height, 6, rotation, colour, slot, false);
    // The upper cone starts where the lower one ends, at 0.32 of the height with the same radius;
    // change both shares together so that they still add up to 1.
    mesh.Prism(base + rotation * Vec3(0, 0.32f * height, 0), radius, 0, 0.68f * height, 6, rotation, colour, slot, false);
}

void Stick(PaletteMesh& mesh, const Vec3& from, const Vec3& to, float thickness, Paint colour, int slot)
{
    const float length = glm::distance(from, to);
    if (length < 1e-4f)
        return;
    const Vec3 way = (to - from) / length;
    // The box runs a quarter of the thickness past each end, so sticks that share a joint overlap
    // there. Close to vertical, Up is nearly parallel to the stick and gives no usable roll, so
    // Forward takes its place.
    mesh.Box((from + to) * 0.5f, {thickness, thickness, length + thickness * 0.5f}, LookRotation(way, std::abs(way.y) > 0.95f ? Forward : Up),
             colour, slot);
}

MeshPtr BuildBeam(int sides)
{
    PaletteMesh mesh;
    // Needs sides above zero. The last column repeats the first position with u = 1, so the
    // texture does not run backwards across the seam. The triangles use the next column's vertices
    // before they exist, which is why the last pass stops early.
    for (int i = 0; i <= sides; ++i)
    {
        const float angle = 2.0f * Pi * i / sides, u = static_cast<float>(i) / sides;
        const Vec3 way(std::cos(angle), 0, std::sin(angle));
        const int low = mesh.Vertex(way * 0.5f, way, {u, 0});
        const int high = mesh.Vertex(way * 0.5f + Up, way, {u, 1});
        if (i == sides)
            break;
        mesh.Tri(PaletteMesh::Lit, high, high + 2, high + 1);
        mesh.Tri(PaletteMesh::Lit, high, high + 1, low);
    }
    return mesh.ToMesh("Beam");
}

MeshPtr BuildFlatRing(int sides, float inner)
{
    const bool disc = inner <= 0.0f;
    PaletteMesh mesh;
    if (disc)
        mesh.Vertex(Zero, Up, {0.5f, 0.5f});
    for (int i = 0; i <= sides; ++i)
    {
        const float angle = 2.0f * Pi * i / sides, u = static_cast<float>(i) / sides;
        const Vec3 way(std::cos(angle), 0, std::sin(angle));
        const int rim = mesh.Vertex(way, Up, {u, 1});
        if (!disc)
            mesh.Vertex(way * inner, Up, {u, 0});
        if (i == sides)
            break;
        if (disc)
        {
            // Index 0 is the centre, which has to be the first vertex added. A disc adds one
            // vertex per step, so the next rim point is rim + 1; a ring adds two, so there it is
            // rim + 2.
            mesh.Tri(PaletteMesh::Lit, 0, rim + 1, rim);
            continue;
        }
        mesh.Tri(PaletteMesh::Lit, rim, rim + 1, rim + 3);
        mesh.Tri(PaletteMesh::Lit, rim, rim + 3, rim + 2);
    }
    return mesh.ToMesh(disc ? "FlatDisc" : "FlatRing");
}

MeshPtr BuildTear()
{
    constexpr int Rows = 12;
    PaletteMesh mesh;
    for (int sheet = 0; sheet < 2; ++sheet)
    {
        const Vec3 side = sheet == 0 ? Right : Forward, normal = sheet == 0 ? -Forward : Right;
        for (int row = 0; row <= Rows; ++row)
        {
            // In float, the sine of Pi can come out just below zero, and raising that to the power
            // 0.7 would give NaN, hence the max. Width and sway both shrink with open, so the
            // sheets close to a point at either end.
            const float v = static_cast<float>(row) / Rows, open = std::max(0.0f, std::sin(Pi * v));
            const float half = (0.25f * std::sin(2.7f * row + sheet) + 0.75f) * 0.1f * std::pow(open, 0.7f);
            const float sway = open * 0.055f * std::sin(1.3f * sheet + 2.1f * row);
            const int left = mesh.Vertex(side * (sway - half) + Vec3(0, v, 0), normal, Vec2(0.0f));
            mesh.Vertex(side * (sway + half) + Vec3(0, v, 0), normal, Vec2(0.0f));
            if (row == Rows)
                break;
            // Seen from both sides
            for (const Int3& corners : {Int3(0, 2, 3), Int3(0, 3, 1), Int3(0, 3, 2), Int3(0, 1, 3)})
                mesh.Tri(PaletteMesh::Lit, left + corners.x, left + corners.y, left + corners.z);
        }
    }
    return mesh.ToMesh("RiftTear");
}

}
