/*
 * Builds the places in the forest that can be used: the shrine, the mushrooms of the ring and the
 * root with its lute. The shrine and the mushrooms come as a dull base and a separate glowing
 * mesh, made slightly larger so that it covers the base when laid over it. Shared points, such as
 * the bells and the carving, keep the two in register. Mushroom numbers pass through one wrapping
 * helper before they choose a colour. Wing serves the carving here and the butterflies elsewhere.
 */
#include "games/quillnap/art/forest/ForestParts.h"

// The shrine, the ring of mushrooms and the root with the lute.
namespace Zuvo::Games::Quillnap::ForestModels
{

using namespace Platform;

namespace
{

constexpr Vec3 ShrineBells[] = {{-0.5f, 1.95f, -0.42f}, {0, 2.2f, -0.4f}, {0.5f, 1.95f, -0.42f}};
// The front of the plaque is at 0.98 + 0.08 = 1.06, so the carving floats 0.006 before it.
constexpr Vec3 CarvingAt{0, 0.46f, 1.066f};

/// Hangs from a point.
void Bell(const ModelFrame& shrine, const Vec3& top, float size, uint32_t colour, int slot)
{
    // The prism begins one bell height below the point and ends at it, so a larger bell grows
    // downwards.
    shrine.Prism(top - Vec3(0, 0.18f * size, 0), 0.13f * size, 0.04f * size, 0.18f * size, 6, colour, slot);
}

/// A butterfly on the plaque.
void Carving(const ModelFrame& shrine, float lift, float span, const WingColours& colours)
{
    // Stands the flat wings up against the plaque. The lift moves them out from its face.
    const ModelFrame body = shrine.Part(CarvingAt + Vec3(0, 0, lift), Euler(90, 0, 0) * Euler(0, 180, 0));
    for (const float s : Sides)
        Wing(body, s, span, colours);
}

void ShrineArch(const ModelFrame& shrine, float side)
{
    // The last point has x = 0, so the arches of both sides meet there.
    const Vec3 points[] = {{0.88f * side, 0.1f, -0.55f}, {0.82f * side, 1.6f, -0.5f}, {0.45f * side, 2.5f, -0.45f}, {0, 2.62f, -0.42f}};
    constexpr float Thickness[] = {0.17f, 0.14f, 0.12f};
    for (int i = 0; i < 3; ++i)
        Stick(shrine, points[i], points[i + 1], Thickness[i], Bark);
    for (int i = 0; i < 3; ++i)
        shrine.Box(Lerp(points[1], points[2], 0.2f + 0.35f * i) + Vec3(0.1f * side, 0.06f, 0.06f), {0.24f, 0.05f, 0.14f},
                   Euler(0, 25 * side + 20 * i, 30 * side), i == 1 ? Moss : Leaf2);
}

// Adding the count before the second remainder brings negative numbers into range: -1 becomes the
// last mushroom and not a negative index.
int WrapMushroom(int index) { return (index % RingMushrooms + RingMushrooms) % RingMushrooms; }

}

void Wing(const ModelFrame& body, float side, float span, const WingColours& colours)
{
    // The span covers both wings, so one reaches half of it. The sign of x mirrors the outline for
    // the other side.
    const float x = span / 2 * side, z = span / 2;
    const auto patch = [&](const Vec2& a, const Vec2& b, float lift, uint32_t colour)
    {
        for (const float face : Sides)
        {
            const Vec3 root = body.Point(0, lift * face, 0);
            const Vec3 from = body.Point(a.x * x, lift * face, a.y * z), to = body.Point(b.x * x, lift * face, b.y * z);
            // Mirroring reverses the winding, and so does looking from below. The order is
            // therefore chosen by the product of both signs, or one wing would face the wrong way.
            if (face * side > 0)
                body.Mesh.Triangle(root, from, to, colour, colours.Slot);
            else
                body.Mesh.Triangle(root, to, from, colour, colours.Slot);
        }
    };
    patch({0.95f, 0.55f}, {0.9f, -0.05f}, 0, colours.Outer);
    patch({0.7f, -0.25f}, {0.25f, -0.7f}, 0, colours.Outer);
    // Raised by 0.004 on both faces, so that the inner colour lies over the outer one from above
    // and below.
    patch({0.55f, 0.25f}, {0.6f, -0.02f}, 0.004f, colours.Inner);
}

void EnchantShrineBase(PaletteMesh& mesh, const Vec3& at, const Quat& rotation)
{
    const ModelFrame shrine{mesh, at, rotation};
    shrine.Prism(Zero, 1.05f, 0.95f, 0.22f, 10, 0x7A8A7A, Lit, true, 0.15f);
    shrine.Ring({0, 0.235f, 0}, 0.55f, 0.88f, 10, Moss);
    shrine.Prism({0, 0.22f, 0.05f}, 0.19f, 0.15f, 0.86f, 8, 0xA8B0A0, Lit, false);
    shrine.Prism({0, 1.04f, 0.05f}, 0.14f, 0.42f, 0.17f, 10, 0xCFE8F0, Lit, false);
    shrine.Disc({0, 1.18f, 0.05f}, 0.39f, 0.39f, 10, 0x5A7A8A);
    for (const float s : Sides)
        ShrineArch(shrine, s);
    for (const Vec3& bell : ShrineBells)
    {
        // The cord runs from 0.02 inside the bell to 0.42 above its top. For the middle bell that
        // is 2.62, the height where the arches meet.
        shrine.Box(bell + Vec3(0, 0.2f, 0), {0.025f, 0.44f, 0.025f}, MossDark);
        Bell(shrine, bell, 1, 0x9A86B8, Lit);
    }
    shrine.Box({0, 0.38f, 0.98f}, {0.52f, 0.76f, 0.16f}, 0x8A9488);
    Carving(shrine, 0, 0.34f, {0xC8D0C4, 0xB0B8AC});
}

PaletteMesh BuildShrineOpen(EggArtKit& kit)
{
    // Built around the shrine's own origin, so it fits only if it gets the same place and rotation
    // as the base.
    PaletteMesh m(kit);
    const ModelFrame shrine{m};
    shrine.Disc(ShrineBowl + Vec3(0, 0.005f, 0), 0.4f, 0.4f, 10, Mint, Glow);
    shrine.Ball(ShrineBowl + Vec3(0, 0.25f, 0), {0.22f, 0.26f, 0.22f}, 0xE8FFF6, Glow);
    // At 1.12 times the size and 0.01 higher, a bell reaches from 0.19 below its point to 0.01
    // above it. That encloses the dull one, which spans 0.18 to 0.
    for (size_t i = 0; i < std::size(ShrineBells); ++i)
        Bell(shrine, ShrineBells[i] + Vec3(0, 0.01f, 0), 1.12f, i == 1 ? Lilac : Mint, Glow);
    shrine.Ring({0, 0.245f, 0}, 0.88f, 1.08f, 16, Lilac, Glow);
    // Further out and wider than the carving of the base, which it covers.
    Carving(shrine, 0.014f, 0.36f, {Mint, Sky, Glow});
    return m;
}

// Rounds to the nearest step of the ring. A yaw just under 360 rounds up to the full count, which
// wraps to mushroom 0, and negative angles wrap as well.
int MushroomIndexOf(float yawDegrees) { return WrapMushroom(RoundToInt(yawDegrees / (360.0f / RingMushrooms))); }

void RingMushroom(PaletteMesh& mesh, const Vec3& at, int index)
{
    // Darkened, so that the lit cap in the full note colour stands out against it.
    const Color32 cap = Palette::Shade(NoteHex[WrapMushroom(index)], 0.58f);
    const ModelFrame mushroom{mesh, at};
    mushroom.Prism(Zero, 0.15f, 0.1f, 0.66f, 8, StemPale, Lit, false);
    mushroom.Prism({0, 0.645f, 0}, 0.5f, 0.5f, 0.02f, 10, 0xD8CFC0);
    mushroom.Prism({0, 0.66f, 0}, 0.55f, 0.4f, 0.16f, 10, cap, Glow);
    // Begins at 0.82 with radius 0.4, just where the lower part of the cap ends.
    mushroom.Prism({0, 0.82f, 0}, 0.4f, 0.12f, 0.16f, 10, Palette::Mix(cap, 0xFFFFFF, 0.12f), Glow);
    for (int i = 0; i < 4; ++i)
    {
        // Four spots a quarter turn apart. The share of the index turns the pattern, so neighbours
        // do not look the same.
        const float angle = 0.4f * index + i * Pi / 2;
        mushroom.Box(Around(angle, 0.29f, 0.9f), {0.1f, 0.03f, 0.1f}, Euler(0, -angle * RadToDeg, 0) * Euler(0, 0, -30),
                     Palette::Mix(cap, 0xFFFFFF, 0.55f), Glow);
    }
}

PaletteMesh BuildMushroomLit(EggArtKit& kit, int index)
{
    const uint32_t colour = NoteHex[WrapMushroom(index)];
    PaletteMesh m(kit);
    // Starts lower than the dull cap and is 0.05 wider at foot and top, so nothing of that cap
    // shows through.
    m.Prism({0, 0.63f, 0}, 0.6f, 0.45f, 0.2f, 10, colour, Glow);
    m.Prism({0, 0.83f, 0}, 0.45f, 0.16f, 0.18f, 10, Palette::Mix(colour, 0xFFFFFF, 0.25f), Glow);
    m.Prism({0, 0.99f, 0}, 0.24f, 0.06f, 0.07f, 10, Palette::Mix(colour, 0xFFFFFF, 0.65f), Glow);
    return m;
}

void LuteRoot(PaletteMesh& mesh, const Vec3& at, const Quat& yaw, uint32_t hash)
{
    const ModelFrame root{mesh, at, yaw};
    // Both feet end 0.05 below the ground, which hides their cut ends on slightly uneven soil. The
    // sticks share the points between them and so join up.
    const Vec3 foot(-0.8f, -0.05f, 0), left(-0.3f, 0.62f, 0.08f), right(0.35f, 0.66f, -0.06f), end(0.85f, -0.05f, 0.05f);
    Stick(root, foot, left, 0.3f, Bark);
    Stick(root, left, right, 0.26f, BarkDark);
    Stick(root, right, end, 0.24f, Bark);
    Stick(root, left, {-0.1f, -0.02f, 0.6f}, 0.14f, Bark);
    root.Box((left + right) * 0.5f + Vec3(0, 0.15f, 0), {0.5f, 0.08f, 0.24f}, Euler(0, 0, 4 + 4 * Sway(hash, 0)), Moss);
}

PaletteMesh BuildLute(EggArtKit& kit)
{
    constexpr uint32_t Body = 0xB5733A, Neck = 0x5A3A24, Ivory = 0xE8DCC0;
    PaletteMesh m(kit);
    m.Ball({0, 0.07f, 0}, {0.32f, 0.14f, 0.42f}, Body);
    m.Disc({0, 0.137f, 0.01f}, 0.125f, 0.17f, 12, Palette::Shade(Body, 1.3f));
    m.Disc({0, 0.141f, 0.03f}, 0.04f, 0.04f, 8, 0x241812);
    m.Box({0, 0.11f, 0.48f}, {0.05f, 0.035f, 0.66f}, Neck);
    for (int i = 0; i < 6; ++i)
        m.Box({0, 0.13f, 0.24f + 0.08f * i}, {0.055f, 0.008f, 0.012f}, Ivory);
    m.Box({0, 0.12f, 0.86f}, {0.08f, 0.04f, 0.14f}, Neck);
    for (int i = -1; i <= 1; ++i)
    {
        m.Box({0.05f * i, 0.144f, 0.03f * std::abs(i) - 0.1f}, {0.014f, 0.008f, 0.07f}, Euler(0, 30 * i, 0), Mint, Glow);
        // Three strings from just behind the body's middle to 0.85 at the head, above the frets
        // and the neck.
        m.Box({0.012f * i, 0.146f, 0.42f}, {0.004f, 0.004f, 0.86f}, 0xE8E8F0);
        // The middle peg sits on one side and the outer two on the other, each 0.03 further along
        // the head.
        m.Box({i == 0 ? 0.055f : -0.055f, 0.12f, 0.83f + 0.03f * (i + 1)}, {0.05f, 0.018f, 0.018f}, Ivory);
    }
    return m;
}

}
