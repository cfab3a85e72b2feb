/*
 * Builds farm buildings, plants and a seated stone giant out of simple solids, added to the mesh
 * the caller passes in. Each function sets up a ModelFrame from position and rotation, most with a
 * scale too, and then places its parts in that frame's units. Calls that go straight to the mesh
 * take points already converted by Point, and their thicknesses must be scaled by hand. The hash
 * varies colours and small choices, so the same hash gives the same prop; nothing is remembered
 * between calls.
 */
#include "games/quillnap/valley/PropSketch.h"

#include <array>

// Barns, hay, fruit and fields; and the temple's giant.
namespace Zuvo::Games::Quillnap::ValleyProps
{

namespace
{
using ArtHash::Unit;
constexpr int Lit = PaletteMesh::Lit, Glow = PaletteMesh::Glow;
}

// A barn of fixed size and colour, with its door towards +z. Parts on the front reach slightly
// into what lies behind them: the wall ends at 4.5 and the door spans 4.49 to 4.55. Faces in one
// plane would flicker.
void BarnInto(PaletteMesh& mesh, const Vec3& at, float yaw)
{
    const ModelFrame barn{mesh, at, Euler(0, yaw, 0)};
    barn.Box({0, 3.5f, 0}, {14, 7, 9}, 0xA8322B);
    for (const float s : {-1.0f, 1.0f})
        barn.Box({0, 8.2f, 2.3f * s}, {14.6f, 0.5f, 5.6f}, Euler(32 * s, 0, 0), 0x4A2A24);
    barn.Box({0, 2.4f, 4.52f}, {4.4f, 4.8f, 0.06f}, 0x7A2420);
    // The two beams cross from corner to corner. The door is 4.4 by 4.8, whose diagonal is about
    // 6.5 long and 42.5° from upright; hence the 6.4 and 42.
    for (const float roll : {42.0f, -42.0f})
        barn.Box({0, 2.4f, 4.56f}, {0.25f, 6.4f, 0.04f}, Euler(0, 0, roll), 0xF4F1EA);
    barn.Box({0, 5.8f, 4.52f}, {1.6f, 1.2f, 0.06f}, 0xFFFFFF, PaletteMesh::Lantern);
    for (const float x : {-5.5f, 5.5f})
        barn.Box({x, 0.5f, 5.6f}, {1.4f, 1, 0.9f}, 0xE2C35A);
}

// Unlike BarnInto's barn, this one scales, varies its red by hash and has its door towards +x.
void Barn(PaletteMesh& mesh, const Vec3& at, float scale, const Quat& rotation, uint32_t hash)
{
    const ModelFrame barn{mesh, at, rotation, scale};
    const Paint red = Vary(0xA8322B, hash);
    barn.Box({0, 2.6f, 0}, {9.6f, 5.2f, 7.2f}, red);
    for (const float s : {-1.0f, 1.0f})
    {
        // Positive pitch lowers the +z edge, so s lets both slabs fall away from the ridge. The
        // gables below rise 2.25 over 3.6, which is the tangent of the same 32°: change the pitch
        // and the gable points must follow.
        barn.Box({0, 6.425f, 1.8f * s}, {10.2f, 0.4f, 4.695f}, Euler(32 * s, 0, 0), 0x4A2A24);
        // Gables: the triangles under the roof's ends
        const Vec3 a = barn.Point(4.8f * s, 5.2f, -3.6f * s), b = barn.Point(4.8f * s, 7.45f, 0), c = barn.Point(4.8f * s, 5.2f, 3.6f * s);
        mesh.Triangle(a, b, c, red);
    }
    // Turned by 90°, this frame has its z pointing out of the +x wall, so the door is laid out
    // flat in x and y. The wall is at 4.8 and the door's back lies on it, at 4.83 − 0.03.
    const ModelFrame front = barn.Part({4.83f, 0, 0}, Euler(0, 90, 0));
    front.Box({0, 1.8f, 0}, {3, 3.6f, 0.06f}, 0x7A2420);
    for (const float roll : {40.0f, -40.0f})
        front.Box({0, 1.8f, 0.03f}, {0.22f, 4.6f, 0.04f}, Euler(0, 0, roll), 0xF4F1EA);
    front.Box({0, 1.8f, 0.03f}, {3.2f, 0.2f, 0.04f}, 0xF4F1EA);
    front.Box({0, 5.75f, 0}, {1.3f, 1, 0.06f}, 0xFFFFFF, PaletteMesh::Lantern);
    for (const float s : {-1.0f, 1.0f})
        barn.Box({5.35f, 0.4f, 2.4f * s}, {0.9f, 0.8f, 1.2f}, Euler(0, 7.2f * s, 0), 0xE2C35A);
    barn.Box({-4.83f, 1.1f, 1.6f}, {1.2f, 2.2f, 0.06f}, Euler(0, 90, 0), 0x7A2420);
}

void Haystack(PaletteMesh& mesh, const Vec3& at, float scale, const Quat& rotation, uint32_t hash)
{
    // Two frames at one place: the straws use the unrotated one and so stick out the same way
    // however the stack is turned.
    const ModelFrame stack{mesh, at, rotation, scale}, level{mesh, at, NoRotation, scale};
    const Paint hay = Vary(0xE2C35A, hash);
    stack.Prism(Zero, 1.36f, 1.26f, 1.15f, 10, hay, Lit, false);
    stack.Prism({0, 0.62f, 0}, 1.33f, 1.32f, 0.16f, 10, 0xC9A84A, Lit, false);
    stack.Ball({0, 1.12f, 0}, {2.55f, 1.55f, 2.55f}, Palette::Shade(hay, 1.06f));
    for (int i = 0; i < 4; ++i)
    {
        const float angle = i * 1.7f + 0.4f;
        // The yaw of 90° minus the angle points a straw's long axis straight out from the stack,
        // and the pitch of −20 lifts its tip.
        level.Box({1.25f * std::cos(angle), 0.45f + 0.2f * i, 1.25f * std::sin(angle)}, {0.05f, 0.05f, 0.45f}, Euler(-20, 90 - angle * RadToDeg, 0),
                  0xF0D88A);
    }
    // Stacks whose hash has this bit set go without the fork.
    if (hash & 2)
        return;
    EggModels::Stick(mesh, stack.Point(1.55f, 0, 0.3f), stack.Point(1.2f, 1.6f, 0.3f), 0.05f * scale, 0x8A6440);
    stack.Box({1.2f, 1.72f, 0.3f}, {0.28f, 0.22f, 0.03f}, Euler(0, 90, 0), 0x6E6A64);
}

void FruitTree(PaletteMesh& mesh, const Vec3& at, float scale, const Quat& rotation, uint32_t hash)
{
    const ModelFrame tree{mesh, at, rotation, scale};
    tree.Prism(Zero, 0.26f, 0.18f, 2, 6, 0x6B4A31);
    tree.Ball({0, 2.85f, 0}, {3, 2.3f, 2.9f}, Vary(0x5E9E3E, hash));
    for (int i = 0; i < 9; ++i)
    {
        // Hashed from i alone, not from the tree's hash: the fruit hangs alike on all trees, and
        // only the crown's colour varies.
        const uint32_t own = ArtHash::Of(i, 5, 2617);
        const float angle = i * 2.3999f + Unit(own) * 0.6f, y = Unit(own >> 6) * 0.7f - 0.25f;
        // Keeps fruit on the crown's surface. The crown is 2.3 high, so half is 1.15, and 1.3225
        // is its square. At y 0.45 the ellipse narrows from 1.45 to about 1.33.
        const float far = 1.45f * std::sqrt(std::max(0.0f, 1 - y * y / 1.3225f));
        tree.Box({far * std::cos(angle), 2.85f + y, far * std::sin(angle)}, Vec3(0.2f), Euler(0, 30 * angle, 0), own & 1 ? 0xF29B38 : 0xD8402E);
    }
    tree.Box({0.9f, 0.09f, 0.6f}, Vec3(0.18f), 0xD8402E);
}

void CropField(PaletteMesh& mesh, const Vec3& at, float scale, const Quat& rotation, uint32_t hash)
{
    const ModelFrame field{mesh, at, rotation, scale};
    field.Box({0, 0.03f, 0}, {9.9f, 0.06f, 9.9f}, Vary(0x7A5A3A, hash));
    for (int i = 0; i < 6; ++i)
    {
        // Green and gold rows alternate, and the hash's parity decides which comes first: an even
        // hash starts with a gold row, 0.55 high. The rows run from z −4.1 to 4.1, their feet on
        // the soil's top at 0.06.
        const bool green = (i + hash) & 1;
        const float height = green ? 0.36f : 0.55f;
        field.Box({0, height / 2 + 0.06f, 1.64f * i - 4.1f}, {9.4f, height, 0.75f}, green ? 0x7FA84A : 0xD9B860);
    }
}

void GiantStatue(PaletteMesh& mesh, const Vec3& at, const Quat& rotation)
{
    constexpr uint32_t Light = 0xA8A08A, Mid = 0x938B76, Dark = 0x6E685A, Moss = 0x6E8A44, LightMoss = 0x86A456, Shine = 0x7FE0C8;
    const ModelFrame giant{mesh, at, rotation};
    // Starting at Pi / 8 turns the octagon so that flat sides, not corners, face along the axes;
    // the moss strips at the end rely on it.
    giant.Prism(Zero, 5.15f, 4.95f, 1.6f, 8, Mid, Lit, true, Pi / 8);
    giant.Prism({0, 1.6f, 0}, 4.75f, 4.6f, 0.25f, 8, Light, Lit, true, Pi / 8);
    giant.Box({0, 3.45f, -2}, {6.2f, 3.2f, 2.6f}, Mid);
    giant.Box({0, 6.85f, -3}, {5.6f, 6.4f, 0.8f}, Mid);
    // Limbs, moss on them, eyes and ears are written once and mirrored by s.
    for (const float s : {-1.0f, 1.0f})
    {
        giant.Box({1.05f * s, 5.45f, 0}, {1.5f, 1.3f, 3.2f}, Light);
        giant.Box({1.05f * s, 3.6f, 1.6f}, {1.35f, 3.5f, 1.45f}, Light);
        giant.Box({1.05f * s, 2.15f, 2.2f}, {1.45f, 0.6f, 2.1f}, Mid);
        giant.Box({1.05f * s, 6.17f, 1}, {1.2f, 0.12f, 1}, Moss);
        giant.Box({2.25f * s, 9.85f, -1}, {1.5f, 1.3f, 1.7f}, Mid);
        giant.Box({2.25f * s, 10.57f, -1}, {1.2f, 0.16f, 1.4f}, Moss);
        giant.Box({2.45f * s, 8.05f, -0.6f}, {1.05f, 2.9f, 1.15f}, Euler(12, 0, 0), Light);
        giant.Box({2.05f * s, 6.6f, 0.8f}, {1, 1, 2.6f}, Light);
        giant.Box({1.7f * s, 6.45f, 2.1f}, {1.15f, 0.8f, 1.15f}, Mid);
        // One trailing vine out of three pieces, each shorter and 0.9 lower than the last. They
        // overlap: the first ends at 8.05, the second begins at 8.4.
        for (int i = 0; i < 3; ++i)
            giant.Box({s * (2.99f + 0.02f * i), 8.75f - 0.9f * i, 0.2f * i - 0.2f}, {0.06f, 1.4f - 0.3f * i, 0.12f}, LightMoss);
        giant.Box({0.5f * s, 12.2f, 0.27f}, {0.55f, 0.14f, 0.06f}, Shine, Glow);
        giant.Box({1.12f * s, 11.95f, -0.75f}, {0.2f, 1, 0.6f}, Mid);
    }
    giant.Box({0, 8.15f, -1.1f}, {3.3f, 4.2f, 2.1f}, Light);
    giant.Box({0, 6.25f, -0.9f}, {3.4f, 0.55f, 2.3f}, 0xB59A5A);
    giant.Box({0, 8.65f, -0.02f}, {2.6f, 2.2f, 0.25f}, Mid);
    giant.Box({0, 8.65f, 0.12f}, {0.6f, 0.6f, 0.05f}, Euler(0, 0, 45), Shine, Glow);
    giant.Box({0.7f, 7.85f, 0.12f}, {0.06f, 1, 0.04f}, Euler(0, 0, 25), Shine, Glow);
    giant.Box({0, 10.7f, -0.85f}, {1.1f, 0.8f, 1.1f}, Mid);
    giant.Box({0, 11.95f, -0.75f}, {2.1f, 2.3f, 2}, Light);
    giant.Box({0, 12.5f, 0.3f}, {2.2f, 0.38f, 0.3f}, Dark);
    giant.Box({0, 11.85f, 0.38f}, {0.45f, 0.85f, 0.45f}, Mid);
    giant.Box({0, 11.25f, 0.27f}, {0.9f, 0.12f, 0.06f}, Dark);
    giant.Box({0, 13.4f, -0.75f}, {2.3f, 0.6f, 2.1f}, Mid);
    giant.Box({0, 13.95f, -0.75f}, {1.8f, 0.5f, 1.7f}, Light);
    giant.Box({0, 14.4f, -0.75f}, {1.1f, 0.4f, 1}, Mid);
    giant.Box({0, 13.75f, 0.35f}, {0.5f, 0.5f, 0.06f}, Euler(0, 0, 45), Shine, Glow);
    giant.Box({0, 14.65f, -0.75f}, {1.2f, 0.12f, 1.1f}, Moss);
    // Moss strips on the plinth's sides, without those at i 3 and 7. At height 0.95 a side lies
    // about 4.65 from the middle, so a strip 0.06 thick, centred at 4.68, rests right on it. A
    // change to the plinth's radii needs a new distance here.
    for (int i = 0; i < 8; ++i)
    {
        if (i % 4 == 3)
            continue;
        const Vec3 way(std::cos(i * Pi / 4), 0, std::sin(i * Pi / 4));
        giant.Box(4.68f * way + Vec3(0, 0.95f, 0), {0.32f, 1.5f, 0.06f}, LookRotation(way), i % 2 ? LightMoss : Moss);
    }
}

}
