/*
 * Builds pumpkins and two eggs. Pumpkin is the shared part: it adds one to a given mesh, standing
 * on the point at, and has Carve cut a face into it if the look asks for one. The small and the
 * giant model call it on a fresh mesh and add their own details, while the eggs are built around
 * their centre and draw simple faces of boxes. Inside Pumpkin the measures are fractions of the
 * width, which the frame scales by size; the face alone is worked out in full units.
 */
#include "games/quillnap/art/dimension/DimensionParts.h"

// Pumpkins of all sizes, from an egg to a house.
namespace Zuvo::Games::Quillnap::DimensionModels
{

namespace
{

constexpr float Flatness = 0.78f;    // height by width

/// Lies on the front of a pumpkin; u and v run from −1 to 1 across it.
struct CarvedFace
{
    PaletteMesh& Mesh;
    Vec3 Centre;
    Quat Turn;
    Vec3 Half;
    const PumpkinLook& Look;

    Vec3 At(float u, float v) const
    {
        // Bulges the flat drawing over the skin: the middle lies a full Half.z in front, and the
        // corner of the grin at (0.5, -0.16) about 0.87 of it. The lower limit of 0.05 is needed
        // because at u = v = 1 the sum is -0.4, which has no real root.
        return Centre + Turn * (Half * Vec3(u, v, std::sqrt(std::max(0.05f, 1 - 0.9f * u * u - 0.5f * v * v))));
    }
    void Hole(const Vec2& a, const Vec2& b, const Vec2& c) const { Tri2(Mesh, At(a.x, a.y), At(b.x, b.y), At(c.x, c.y), Look.Face, Look.FaceSlot); }
};

void Carve(const CarvedFace& face)
{
    for (const float s : Sides)
        face.Hole({0.42f * s, 0.12f}, {0.22f * s, 0.34f}, {0.08f * s, 0.1f});
    face.Hole({0, 0.05f}, {-0.08f, -0.1f}, {0.08f, -0.1f});
    // A grin that follows the skin, with gaps for teeth
    constexpr Vec2 Grin[] = {{-0.5f, -0.16f}, {-0.34f, -0.34f}, {-0.2f, -0.3f}, {-0.08f, -0.42f}, {0.08f, -0.34f}, {0.22f, -0.42f},
                             {0.36f, -0.32f}, {0.5f, -0.16f}};
    for (size_t i = 0; i + 1 < std::size(Grin); ++i)
    {
        const Vec2 a = Grin[i], b = Grin[i + 1], down(0, -0.2f);
        // At the first point left is 0, so the lower edge starts on the upper one; at the last,
        // right is 0 and they meet again. One of the two triangles is then empty.
        const float left = i == 0 ? 0 : 1, right = i + 2 == std::size(Grin) ? 0 : 1;    // it ends in points
        face.Hole(a, b, b + down * right);
        face.Hole(a, b + down * right, a + down * left);
    }
}

}

void Pumpkin(PaletteMesh& mesh, const Vec3& at, float size, const Quat& turn, const PumpkinLook& look)
{
    const int sides = size < 0.6f ? 7 : 10;
    // With 10 sides the corners next to the front lie at 72 and 108 degrees, so a flat side is
    // centred on +z, where the face goes.
    const float front = Pi / 2 - Pi / sides;    // a flat side
    const float height = Flatness * size;
    const ModelFrame pumpkin{mesh, at, turn, size};
    const auto stump = [&](float from, float tall, float low, float high, float shade, bool caps)
    {
        pumpkin.Prism({0, from * Flatness, 0}, low / 2, high / 2, tall * Flatness, sides, Palette::Shade(look.Skin, shade), Lit, caps, front);
    };
    if (look.Round)
        pumpkin.Ball({0, Flatness / 2, 0}, {1, Flatness, 1}, look.Skin);
    else
    {
        // The stumps meet at 0.3 and 0.68 with equal widths of 0.96 and 0.94, so only the top one
        // needs caps.
        stump(0, 0.3f, 0.55f, 0.96f, 0.9f, false);
        stump(0.3f, 0.38f, 0.96f, 0.94f, 1.04f, false);
        stump(0.68f, 0.32f, 0.94f, 0.42f, 1, true);
    }
    pumpkin.Prism({0, 0.93f * Flatness, 0}, 0.07f, 0.05f, 0.22f, 5, Euler(12, 0, 8), PumpkinStem, Lit, size > 1);
    // The face has to lie slightly in front of the skin. On a ball 1.02 does that; the flat sides
    // lie further in than the corners, so 0.96 is enough there.
    if (look.Carved)
        Carve({mesh, pumpkin.Point(0, Flatness / 2, 0), turn, Vec3(size, height, size * (look.Round ? 1.02f : 0.96f)) / 2.0f, look});
}

PaletteMesh BuildSmallPumpkin(EggArtKit& kit)
{
    PaletteMesh m(kit);
    Pumpkin(m, Zero, 0.46f);
    m.Box({0.1f, 0.4f, 0.02f}, {0.16f, 0.015f, 0.12f}, Euler(0, 30, -20), PumpkinLeaf);
    Stick(m, {0, 0.4f, 0}, {-0.1f, 0.48f, 0.06f}, 0.02f, PumpkinStem);
    Gem(m, {0, 0.62f, 0}, 0.07f, 0xFFE08A, Glow);
    return m;
}

PaletteMesh BuildGiantPumpkin(EggArtKit& kit)
{
    constexpr float Size = 6.2f, Height = Flatness * Size;
    PaletteMesh m(kit);
    for (int i = 0; i < 8; ++i)    // lobes; face and door lie between two
    {
        // The lobes sit at 22.5, 67.5 and so on, which leaves the multiples of 45 as grooves. The
        // face, turned to -x, and the door at -z both fall into one.
        const Quat way = Euler(0, 45 * i + 22.5f, 0);
        m.Ball(way * Vec3(0, Height / 2, 1.9f), {2.4f, 0.95f * Height, 2.4f}, way, Palette::Shade(PumpkinOrange, i % 2 ? 0.93f : 1));
    }
    Pumpkin(m, Zero, Size, Euler(0, -90, 0), {.Carved = true, .Round = true});
    m.Prism({0, 4.65f, 0}, 0.4f, 0.28f, 1.4f, 6, Euler(10, 0, 14), PumpkinStem);
    Stick(m, {-0.3f, 5.85f, 0.2f}, {0.7f, 6.25f, 0.7f}, 0.14f, PumpkinStem);
    Stick(m, {0.7f, 6.25f, 0.7f}, {1, 5.65f, 1.2f}, 0.1f, PumpkinStem);
    m.Box({-0.8f, 4.95f, 0.4f}, {1.4f, 0.06f, 1}, Euler(0, 40, 15), PumpkinLeaf);

    // Somebody lives in there.
    const Quat out = Euler(-90, 0, 0);
    // Runs outward from inside the body to z -3. At this height the round body ends near -2.24, so
    // the doorway stands out as a short tunnel.
    m.Prism({0, 0.75f, -1.6f}, 0.74f, 0.74f, 1.4f, 12, out, Wood);
    m.Prism({0, 0.75f, -2.98f}, 0.6f, 0.6f, 0.06f, 12, out, 0x7A4E30);
    m.Box({0.34f, 0.75f, -3.06f}, {0.09f, 0.09f, 0.06f}, Brass);
    Stick(m, {0, 2.05f, -2.9f}, {0, 2.1f, -3.4f}, 0.05f, Iron);
    m.Box({0, 1.85f, -3.4f}, {0.24f, 0.3f, 0.24f}, FaceGlow, Glow);
    m.Box({0, 2.03f, -3.4f}, {0.28f, 0.05f, 0.28f}, Iron);
    return m;
}

PaletteMesh BuildPumpkinEgg(EggArtKit& kit)
{
    constexpr Vec3 Size = EggModels::EggSize;
    constexpr float Front = Size.z / 2;
    PaletteMesh m(kit);
    m.Ball(Zero, Size, PumpkinOrange);
    for (int rib = 0; rib < 6; ++rib)
        for (int i = 1; i < 6; ++i)
        {
            const auto on = [&](int step)
            {
                const float down = step * Pi / 7;
                // Ribs at 30, 90 and so on up to 330 degrees leave heading 0 free, where the face
                // is.
                return Size * 0.5f * (HeadingVector(60 * rib + 30) * std::sin(down) + Vec3(0, std::cos(down), 0));
            };
            Stick(m, on(i), on(i + 1), 0.016f, 0xC9661E);
        }
    m.Prism({0, 0.45f * Size.y, 0}, 0.03f, 0.022f, 0.1f, 5, Euler(12, 0, 10), PumpkinStem);
    Stick(m, {0, 0.5f * Size.y, 0}, {0.07f, 0.58f * Size.y, 0.03f}, 0.015f, PumpkinStem);
    for (const float s : Sides)
        m.Box({0.055f * s, 0.04f, Front - 0.01f}, {0.05f, 0.04f, 0.02f}, Euler(0, 20 * s, 20 * s), FaceGlow, Glow);
    m.Box({0, -0.05f, Front - 0.006f}, {0.1f, 0.025f, 0.02f}, FaceGlow, Glow);
    return m;
}

PaletteMesh BuildGhostEgg(EggArtKit& kit)
{
    constexpr Vec3 Size = EggModels::EggSize;
    constexpr float Front = Size.z / 2 + 0.003f;
    PaletteMesh m(kit);
    m.Ball(Zero, Size, 0xDDEBFF, Ghost);
    // A smaller glowing ball inside the outer one, which is drawn with the Ghost slot.
    m.Ball(Zero, Size * 0.62f, 0x9DD8FF, Glow);
    m.Box({0, -0.03f, Front}, {0.07f, 0.06f, 0.01f}, 0xFFFFFF, Glow);
    for (int i = -1; i <= 1; ++i)
        m.Box({0.04f * i, 0.035f, Front - 0.004f}, {0.025f, 0.03f, 0.01f}, 0xFFFFFF, Glow);
    Stick(m, {0, 0.48f * Size.y, 0}, {0.05f, 0.62f * Size.y, 0}, 0.03f, 0xDDEBFF, Ghost);
    return m;
}

}
