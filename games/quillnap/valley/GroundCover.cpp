#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/valley/ValleyCanvas.h"

// Grass and pebbles along the road. They take their colour from the ground they stand on, and only the light tells them apart
// from it; without them nobody would feel how fast they run.
namespace Zuvo::Games::Quillnap
{

namespace
{

using ArtHash::Signed;
using ArtHash::Unit;

constexpr float Spacing = 3, Reach = 54;    // metres: between two, and to both sides of the road

void Tuft(PaletteMesh& mesh, const Vec3& at, uint32_t hash)
{
    const Vec2 uv = Palette::GroundUv(at.x, at.z);
    for (int i = 0; i < 3; ++i)
    {
        const Vec3 side = HeadingVector(360 * Unit(hash >> i) + 120 * i), lean = HeadingVector(360 * Unit(hash >> (i + 4)));
        const Vec3 foot = at + side * 0.12f, tip = foot + lean * 0.12f + Vec3(0, 0.22f + 0.26f * Unit(hash >> (i + 7)), 0);
        // Lit as if it lay flat, but for a little: a meadow, not a pile of splinters
        const Vec3 normal = Normalize(Up + lean * 0.7f);
        const int first = mesh.Vertex(foot - side * 0.055f, normal, uv);
        mesh.Vertex(tip, normal, uv);
        mesh.Vertex(foot + side * 0.055f, normal, uv);
        mesh.Tri(PaletteMesh::Lit, first, first + 1, first + 2);
        mesh.Tri(PaletteMesh::Lit, first, first + 2, first + 1);
    }
}

void Pebble(PaletteMesh& mesh, const Vec3& at, uint32_t hash)
{
    const Vec2 uv = Palette::GroundUv(at.x, at.z);
    const float size = 0.1f + 0.16f * Unit(hash >> 3), turn = 360 * Unit(hash >> 6);
    const Vec3 top = at + Vec3(0.3f * size, 0.6f * size, 0);
    for (int i = 0; i < 4; ++i)
        mesh.Triangle(at + HeadingVector(turn + 90 * i) * size, top, at + HeadingVector(turn + 90 * (i + 1)) * size, uv);
}

/// In the desert, the snow and the crater nothing grows.
bool IsBare(int biome) { return biome >= 3 && biome <= 5; }

}

void GroundCover(ValleyCanvas& canvas)
{
    const ValleyLayout& layout = ValleyLayout::Current();
    for (float z = ValleyLayout::RoadStartZ; z < ValleyLayout::MaxZ; z += Spacing)
        for (float x = -Reach; x <= Reach; x += Spacing)
        {
            const uint32_t hash = ArtHash::Of(RoundToInt(x), RoundToInt(z), 77);
            const Vec3 at(x + 1.4f * Signed(hash >> 2), 0, z + 1.4f * Signed(hash >> 5));
            const bool verge = std::abs(at.x) < 9;
            if (std::abs(at.x) < 6.6f || hash % 8 < (verge ? 1u : 3u) || ValleyLayout::InPlaza(at) || ValleyLayout::PlotAt(at) >= 0 ||
                ValleyLayout::Pond.Contains(at, 1) || ValleyLayout::KoiPond.Contains(at, 1) || layout.InLava(at, 1) || ValleyLayout::InBrook(at, 1))
                continue;
            if (IsBare(std::max(ValleyLayout::ReachedAt(at.z), 0)) || (verge && hash & 64))
                Pebble(canvas.At(at), at, hash);
            else
                Tuft(canvas.At(at), at, hash);
        }
}

}
