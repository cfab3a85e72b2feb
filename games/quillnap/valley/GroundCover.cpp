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

constexpr float Spacing = 2.4f, Reach = 60;    // metres: between two, and to both sides of the road

void Tuft(PaletteMesh& mesh, const Vec3& at, uint32_t hash)
{
    const Vec2 uv = Palette::GroundUv(at.x, at.z);
    for (int i = 0; i < 4; ++i)
    {
        const Vec3 side = HeadingVector(90 * i + 60 * Unit(hash >> i)), out = HeadingVector(90 * i + 90 * Unit(hash >> (i + 3)));
        const Vec3 foot = at + out * 0.07f, tip = foot + out * 0.14f + Vec3(0, 0.2f + 0.22f * Unit(hash >> (i + 7)), 0);
        // Lit nearly as if it lay flat: a meadow, not a pile of splinters
        const Vec3 normal = Normalize(Up + out * 0.45f);
        const int first = mesh.Vertex(foot - side * 0.05f, normal, uv);
        mesh.Vertex(tip, normal, uv);
        mesh.Vertex(foot + side * 0.05f, normal, uv);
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
        mesh.Triangle(at + HeadingVector(turn + 90 * i) * size, at + HeadingVector(turn + 90 * (i + 1)) * size, top, uv);
}

/// In the desert, the snow and the crater nothing grows.
bool IsBare(int biome) { return biome >= 3 && biome <= 5; }

}

void GroundCover(ValleyCanvas& canvas)
{
    const ValleyLayout& layout = ValleyLayout::Current();
    for (int row = 0; ValleyLayout::RoadStartZ + row * Spacing < ValleyLayout::MaxZ; ++row)
        for (int column = static_cast<int>(-Reach / Spacing); column <= Reach / Spacing; ++column)
        {
            const uint32_t hash = ArtHash::Of(column, row, 77);
            const Vec3 at(column * Spacing + 1.1f * Signed(hash >> 2), 0, ValleyLayout::RoadStartZ + row * Spacing + 1.1f * Signed(hash >> 5));
            const bool road = std::abs(at.x) < 6.8f, verge = !road && std::abs(at.x) < 9;
            const uint32_t of16 = road ? 2 : verge ? 10 : 6;    // how many of 16 places hold something
            if (hash % 16 >= of16 || ValleyLayout::InPlaza(at) || ValleyLayout::PlotAt(at) >= 0 || ValleyLayout::Pond.Contains(at, 1) ||
                ValleyLayout::KoiPond.Contains(at, 1) || layout.InLava(at, 1) || ValleyLayout::InBrook(at, 1))
                continue;
            PaletteMesh& mesh = canvas.Cover.At(at);
            if (road || IsBare(std::max(ValleyLayout::ReachedAt(at.z), 0)) || (verge && hash & 64))
                Pebble(mesh, at, hash);
            else
                Tuft(mesh, at, hash);
        }
}

}
