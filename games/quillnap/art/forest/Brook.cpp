/*
 * Lays a brook along a line of points and dresses its banks. One function makes the flat water,
 * the other puts stones, reeds and now and then a lily beside one spot. Both append to the mesh
 * they are given. What varies on a bank comes from a hash of its index, so the same index builds
 * the same bank again.
 */
#include "games/quillnap/art/forest/ForestParts.h"

namespace Zuvo::Games::Quillnap::ForestModels
{

using namespace Platform;

namespace
{

// The side mirrors both the offset and the lean, so the reeds tip away from the water: 4, 8 and 12
// degrees for lengths 0.9, 1.2 and 1.5.
void Reeds(const ModelFrame& bank, float side)
{
    for (int i = 0; i < 3; ++i)
    {
        const float length = 0.9f + 0.3f * i;
        const ModelFrame reed = bank.Part({(0.4f + 0.15f * i) * side, 0, 0.2f * (i - 1)}, Euler(0, 0, -4 * side * (i + 1)));
        reed.Box({0, length / 2, 0}, {0.05f, length, 0.05f}, 0x5E8A4A);
        reed.Box({0, length + 0.06f, 0}, {0.08f, 0.16f, 0.08f}, i == 1 ? Sky : Mint, Glow);
    }
}

}

void BrookStrip(PaletteMesh& mesh, std::span<const Vec3> points, float halfWidth, float height)
{
    constexpr uint32_t Water = 0xFFFFFF;    // the material gives it its colour
    // A single point has no direction, and leaving here also keeps its disc from being drawn.
    if (points.size() < 2)
        return;
    const auto level = [height](const Vec3& p) { return Vec3(p.x, height, p.z); };
    for (size_t i = 1; i < points.size(); ++i)
    {
        const Vec3 from = level(points[i - 1]), to = level(points[i]), half = (to - from) * 0.5f;
        // Skips steps shorter than about 0.002, which give no usable direction for the width. The
        // disc at the point still covers the spot.
        if (glm::dot(half, half) > 1e-6f)
            mesh.Quad(from + half, Normalize(Vec3(half.z, 0, -half.x)) * halfWidth, half, Water);
    }
    for (const Vec3& p : points)    // rounds the bends
        mesh.Disc(level(p) + Vec3(0, 0.002f, 0), halfWidth, halfWidth, 14, Water);
}

void BrookBank(PaletteMesh& mesh, const Vec3& at, const Vec3& direction, float halfWidth, int index)
{
    const uint32_t hash = ArtHash::Of(index, 7, 449);
    const ModelFrame bank{mesh, at, LookRotation(direction)};
    for (const float s : Sides)
    {
        // Salts 10 to 14 serve one side and 20 to 24 the other, so a single hash gives two
        // different banks.
        const int salt = s > 0 ? 10 : 20;
        const ModelFrame spot = bank.Part({(halfWidth + 0.2f + 0.5f * Chance(hash, salt)) * s, 0, Sway(hash, salt + 1)});
        const float size = 0.7f + 0.6f * Chance(hash, salt + 2);
        spot.Box({0, 0.08f, 0}, Vec3(0.45f, 0.26f, 0.36f) * size, Euler(0, 180 * Chance(hash, salt + 3), 6),
                 Vary(hash & 8 ? 0x6E8A6A : 0x8A9488, hash >> 5));
        if (Chance(hash, salt + 4) < 0.25f)
            Reeds(spot, s);
    }
    // One hash in eight gets a lily. The test uses up the lowest three bits, so the colour below
    // has to read a higher one.
    if (hash % 8 != 0)
        return;
    const ModelFrame lily = bank.Part({0.5f * halfWidth * Sway(hash, 0), 0.085f, 0});
    lily.Disc(Zero, 0.32f, 0.32f, 7, 0x4F8F3A);
    Gem(lily, {0, 0.08f, 0}, 0.22f, hash & 16 ? Rose : Lilac, Glow);
}

}
