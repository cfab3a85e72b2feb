/*
 * Builds pets whose shape no other species shares. OneOfAKind looks the species up in a table,
 * runs its builder and reports whether it found one. The builders defined here place their shapes
 * at fixed coordinates and also set the torso and head frames, sometimes by hand where the drawn
 * shapes give no fitting box. MutationDress hangs its extras on those frames and on the eyes, so a
 * frame has to move along with the shapes it describes.
 */
#include "games/quillnap/art/DimensionModels.h"
#include "games/quillnap/art/pets/PetParts.h"

namespace Zuvo::Games::Quillnap::PetModels
{

using namespace Platform;

namespace
{

// Packs the three colour channels into the form 0xRRGGBB, so red 0x5A, green 0x1E and blue 0x2E
// become 0x5A1E2E.
uint32_t Rgb(Color32 colour) { return colour.R << 16 | colour.G << 8 | colour.B; }

/// A jack-o'-lantern in a colour of the pet.
void PumpkinHead(PetParts& p, const Vec3& base, float size, Paint skin)
{
    // The pumpkin takes its skin as a plain number, so the pet's paint is first turned into a
    // colour by Of and then packed.
    DimensionModels::Pumpkin(p.Mesh, base, size, NoRotation, {.Carved = true, .Skin = Rgb(p.Of(skin))});
}

void Chompy(PetParts& p)
{
    p.Torso = p.Ball({0, 0.27f, -0.02f}, {0.46f, 0.44f, 0.44f}, p.Body);
    // The pet is one ball without a separate head. This frame marks the upper front part of it, so
    // that extras for a head have a place.
    p.Head = {{0, 0.33f, 0.1f}, {0.36f, 0.26f, 0.2f}};
    p.Box({0, 0.21f, 0.15f}, {0.26f, 0.2f, 0.08f}, p.Light);
    for (const float s : Sides)
        for (const float z : {0.1f, -0.12f})
            p.Box({0.13f * s, 0.035f, z}, {0.1f, 0.07f, 0.12f}, p.Accent);
    // The eyes lie on the ball, so the torso frame is passed here and not the head frame.
    p.RoundEyes(p.Torso, 0.085f, 0.37f, 0.07f);
    p.Box({0, 0.26f, 0.192f}, {0.2f, 0.04f, 0.02f}, 0x5A2A1E);
    for (const float s : Sides)
    {
        p.Box({0.028f * s, 0.21f, 0.198f}, {0.05f, 0.08f, 0.02f}, White);
        p.Box({0.15f * s, 0.28f, 0.16f}, {0.07f, 0.05f, 0.02f}, Yaw(30 * s), Pink);
        p.Box({0.13f * s, 0.49f, -0.04f}, {0.1f, 0.1f, 0.04f}, Roll(-15 * s), p.Accent);
    }
    p.Box({0.06f, 0.15f, 0.18f}, {0.025f, 0.02f, 0.02f}, Roll(30), 0xD9A35A);
    p.Box({-0.07f, 0.16f, 0.175f}, {0.02f, 0.018f, 0.02f}, Roll(-20), 0xE8B870);
    p.Box({0.17f, 0.44f, -0.01f}, {0.012f, 0.07f, 0.05f}, Roll(-15), Rivet);
    p.Box({0.178f, 0.428f, -0.01f}, {0.008f, 0.02f, 0.02f}, 0x4DFFB8, Glow);
    p.Box({0, 0.29f, -0.26f}, {0.07f, 0.07f, 0.06f}, p.Accent);
}

void OrbitRing(PetParts& p)
{
    const Quat tilt = Euler(14, 0, -20);
    for (int i = 0; i < 12; ++i)
    {
        const bool light = i % 3 == 0;
        // The tilt is applied to both the place and the turn of a piece, so the ring leans as one
        // rigid whole. The pieces are 30 degrees apart and lie along the circle; about 0.18
        // separates their centres and each is 0.1 long, so gaps remain.
        p.Box(Vec3(0, 0.52f, 0) + tilt * EggModels::Around(i * Pi / 6, 0.34f), {0.1f, 0.02f, 0.05f}, tilt * Yaw(-30 * i - 90),
              light ? p.Accent : Steel,
              light ? Glow : Lit);
    }
}

void Prototype(PetParts& p)
{
    p.Torso = p.Ball({0, 0.52f, 0}, Vec3(0.42f), p.Body);
    // One ball is both head and torso, so extras meant for either land on it.
    p.Head = p.Torso;
    // The single eye is in the middle. With x at 0, mirroring it for the other side gives the same
    // point.
    p.EyeFrame = {{0, 0.54f, 0.228f}, 0.08f};
    p.Prism({0, 0.495f, 0}, 0.215f, 0.215f, 0.05f, 12, Steel);
    // The housing ends at z 0.22. The glowing square reaches 0.227 and the highlight 0.233, so
    // each layer stays visible in front of the last.
    p.Prism({0, 0.54f, 0.18f}, 0.085f, 0.085f, 0.04f, 10, Pitch(90), 0x2B2F38);
    p.Box({0, 0.54f, 0.222f}, {0.1f, 0.1f, 0.01f}, Roll(45), p.Accent, Glow);
    p.Box({0.015f, 0.555f, 0.228f}, {0.03f, 0.03f, 0.01f}, White, Glow);
    OrbitRing(p);
    for (const float s : Sides)
    {
        p.Box({0.24f * s, 0.46f, 0.04f}, {0.12f, 0.03f, 0.03f}, Roll(-30 * s), Steel);
        p.Box({0.3f * s, 0.4f, 0.06f}, {0.03f, 0.06f, 0.03f}, Roll(20 * s), Steel);
    }
    p.Box({-0.06f, 0.8f, -0.02f}, {0.015f, 0.14f, 0.015f}, Roll(12), Steel);
    p.Box({-0.075f, 0.88f, -0.02f}, Vec3(0.04f), OnCorner(), p.Accent, Glow);
    p.Prism({0, 0.32f, 0}, 0.07f, 0.1f, 0.05f, 8, 0x3A3F46);
    // Turned upside down, the cone points from 0.31 down to 0.17. Nothing reaches the ground, so
    // the pet hovers.
    p.Prism({0, 0.31f, 0}, 0.06f, 0, 0.14f, 8, Pitch(180), p.Accent, Glow);
    p.Box({0.205f, 0.6f, -0.04f}, {0.012f, 0.06f, 0.1f}, 0x2B2F38);
    // Three lights in a row on the side panel, the last in the accent colour.
    for (int k = 0; k < 3; ++k)
        p.Box({0.212f, 0.6f, 0.03f * k - 0.07f}, {0.006f, 0.02f, 0.016f}, k < 2 ? White : p.Accent, Glow);
}

void Coil(PetParts& p)
{
    // A spiral that makes two and a quarter turns while its radius shrinks from 0.16 to 0.12 and
    // its height grows from 0.05 to 0.3. At the end it is just below the neck block, whose centre
    // is at 0.33.
    const auto along = [](int i)
    {
        const float t = i / 18.0f;
        return EggModels::Around(4.5f * Pi * t, 0.16f - 0.04f * t, 0.05f + 0.25f * t) - Vec3(0, 0, 0.02f);
    };
    // Neighbouring sticks share an end point, so the body has no gaps. The last one asks for
    // along(18), which is the end of the spiral.
    for (int i = 0; i < 18; ++i)
        p.Stick(along(i), along(i + 1), 0.08f, i % 3 == 2 ? p.Accent : p.Body);
    // The sticks give no single box, so this one is set to enclose the coil.
    p.Torso = {{0, 0.17f, -0.02f}, {0.34f, 0.3f, 0.34f}};
    p.Box({0, 0.33f, 0.12f}, Vec3(0.08f), p.Body);
    p.Head = p.Box({0, 0.37f, 0.2f}, {0.15f, 0.1f, 0.17f}, p.Body);
    p.Box({0, 0.422f, 0.19f}, {0.1f, 0.01f, 0.12f}, p.Accent);
    p.Eyes(0.045f, 0.395f, 0.286f, 0.03f);
    p.Box({0, 0.34f, 0.32f}, {0.012f, 0.006f, 0.07f}, Pink);
    for (const float s : Sides)
        p.Box({0.012f * s, 0.34f, 0.36f}, {0.008f, 0.006f, 0.025f}, Yaw(25 * s), Pink);
    p.Prism({0.16f, 0.015f, -0.02f}, 0.045f, 0.035f, 0.06f, 6, Brass);
}

void CricketLegs(PetParts& p)
{
    // Two pairs of thin legs; the front pair is turned by 25 degrees and the second by 10 the
    // other way.
    for (const int i : {0, 1})
        for (const float s : Sides)
        {
            p.LegOn({0.07f * s, 0.12f, 0.16f - 0.1f * i});
            p.Box({0.12f * s, 0.07f, 0.17f - 0.1f * i}, {0.12f, 0.025f, 0.025f}, Euler(0, s * (i == 0 ? -25 : 10), -40 * s), p.Dark);
            p.LegOff();
        }
    for (const float s : Sides)
    {
        // Thigh, shin and foot are added under one LegOn, so the jumping leg counts as a single
        // leg.
        p.LegOn({0.08f * s, 0.14f, -0.06f});
        p.Box({0.11f * s, 0.2f, -0.13f}, {0.05f, 0.07f, 0.24f}, Euler(-32, 0, -8 * s), p.Body);
        p.Box({0.13f * s, 0.1f, -0.25f}, {0.025f, 0.2f, 0.025f}, Euler(20, 0, -6 * s), p.Dark);
        p.Box({0.13f * s, 0.012f, -0.21f}, {0.03f, 0.02f, 0.08f}, p.Dark);
        p.LegOff();
    }
}

void Cricket(PetParts& p)
{
    // Turned into a colour once, for the shapes below that go straight to p.Mesh.
    const Color32 shine = p.Of(p.Accent);
    CricketLegs(p);
    p.Box({0, 0.14f, -0.08f}, {0.14f, 0.12f, 0.3f}, Pitch(-6), p.Body);
    // Set by hand: an upright box, since the abdomen is drawn tilted by 6 degrees.
    p.Torso = {{0, 0.14f, -0.06f}, {0.14f, 0.13f, 0.34f}};
    p.Box({0, 0.16f, 0.1f}, {0.16f, 0.12f, 0.1f}, p.Dark);
    p.Head = p.Box({0, 0.17f, 0.18f}, {0.12f, 0.12f, 0.1f}, p.Body);
    p.Eyes(0.045f, 0.19f, 0.231f, 0.03f);
    for (const float s : Sides)
    {
        const Quat wing = Euler(-4, 5 * s, 18 * s);
        p.Box({0.05f * s, 0.29f, 0.12f}, {0.012f, 0.012f, 0.3f}, Euler(55, -14 * s, 0), p.Dark);
        // Marks the upper end of the feeler, which is 0.3 long and pitched by 55 degrees. Half its
        // length rises about 0.123 from 0.29 to 0.413, so a change to the feeler needs a new
        // position here.
        p.Mesh.Box({0.071f * s, 0.413f, 0.037f}, Vec3(0.03f), OnCorner(), shine, Glow);
        p.Box({0.045f * s, 0.215f, -0.1f}, {0.09f, 0.012f, 0.3f}, wing, p.Light);
        // Uses the wing's own rotation, and its height offset of 0.009 is the sum of both half
        // thicknesses, so the vein rests on the wing.
        p.Mesh.Box({0.047f * s, 0.224f, -0.1f}, {0.008f, 0.006f, 0.26f}, wing, shine, Glow);
    }
    p.Ball({0, 0.12f, -0.26f}, {0.11f, 0.1f, 0.12f}, p.Accent, Glow);
    p.Mesh.Ring({0, 0.04f, -0.26f}, 0.07f, 0.1f, 1, 8, shine, Glow);
}

void Candelabra(PetParts& p)
{
    constexpr uint32_t Wax = 0xF2E8D0;
    p.Prism(Zero, 0.16f, 0.07f, 0.06f, 8, p.Body);
    // The parts stand on each other, since a prism grows upward from its base: the stem goes from
    // 0.06 to 0.42, the cup to 0.445 and the candle to 0.585, where the flame takes over.
    p.Prism({0, 0.06f, 0}, 0.035f, 0.03f, 0.36f, 6, p.Body);
    p.Prism({0, 0.2f, 0}, 0.06f, 0.06f, 0.04f, 6, p.Dark);
    p.Torso = {{0, 0.3f, 0}, {0.3f, 0.36f, 0.16f}};
    for (const float s : Sides)
    {
        // Both sticks of an arm meet at 0.12 and 0.42; change the bend in both lines.
        p.Stick({0, 0.38f, 0}, {0.12f * s, 0.42f, 0}, 0.028f, p.Body);
        p.Stick({0.12f * s, 0.42f, 0}, {0.16f * s, 0.5f, 0}, 0.028f, p.Body);
        p.Prism({0.16f * s, 0.5f, 0}, 0.045f, 0.045f, 0.02f, 6, p.Body);
        p.Prism({0.16f * s, 0.52f, 0}, 0.026f, 0.024f, 0.12f, 6, Wax);
        p.Box({0.18f * s, 0.58f, 0.01f}, {0.012f, 0.05f, 0.012f}, 0xE8DCC0);
        p.Box({0.16f * s, 0.68f, 0}, {0.04f, 0.06f, 0.04f}, Yaw(45), p.Accent, Glow);
    }
    p.Prism({0, 0.42f, 0}, 0.05f, 0.05f, 0.025f, 6, p.Body);
    p.Prism({0, 0.445f, 0}, 0.03f, 0.028f, 0.14f, 6, Wax);
    // The middle flame is the head, and the face is put on it.
    p.Head = p.Ball({0, 0.68f, 0}, {0.16f, 0.2f, 0.16f}, p.Accent, Glow);
    p.Box({0, 0.81f, 0}, {0.06f, 0.1f, 0.06f}, Euler(0, 45, 20), p.Accent, Glow);
    p.RoundEyes(*p.Head, 0.035f, 0.69f, 0.034f);
    p.Sticker(*p.Head, 0, 0.655f, {0.025f, 0.01f}, Eye);
}

void Spookling(PetParts& p)
{
    // A dome, not a ball: one sees through it.
    p.Prism({0, 0.16f, 0}, 0.24f, 0.18f, 0.39f, 10, NoRotation, p.Body, Lit, false);
    // Each ring starts at the height and radius where the one below ends: 0.16 + 0.39 = 0.55, then
    // 0.64 and 0.705. A change to one has to be carried up through the rest.
    p.Prism({0, 0.55f, 0}, 0.18f, 0.155f, 0.09f, 10, NoRotation, p.Body, Lit, false);
    p.Prism({0, 0.64f, 0}, 0.155f, 0.09f, 0.065f, 10, NoRotation, p.Body, Lit, false);
    p.Prism({0, 0.705f, 0}, 0.09f, 0, 0.025f, 10, NoRotation, p.Body, Lit, false);
    p.Head = {{0, 0.55f, 0}, Vec3(0.36f)};
    p.Torso = {{0, 0.36f, 0}, {0.4f, 0.48f, 0.4f}};
    for (int i = 0; i < 10; ++i)
    {
        // Takes fractions of a corner, so i + 0.5 is the middle of an edge. The radius of 0.24
        // matches the bottom of the dome, and corner 10 falls on corner 0, which closes the hem.
        const auto rim = [](float corner, float y) { return EggModels::Around(corner * Pi / 5, 0.24f, y); };
        // The tips hang to 0.1 and 0.06 in turn, which gives a ragged edge.
        p.Mesh.Triangle(rim(i, 0.16f), rim(i + 1, 0.16f), rim(i + 0.5f, i % 2 ? 0.06f : 0.1f), p.Of(p.Body));
    }
    for (const float s : Sides)
    {
        p.Box({0.065f * s, 0.58f, 0.172f}, {0.055f, 0.08f, 0.02f}, Eye);
        p.Box({0.23f * s, 0.4f, 0.03f}, {0.13f, 0.06f, 0.08f}, Roll(-35 * s), p.Body);
    }
    p.EyeFrame = {{0.065f, 0.58f, 0.172f}, 0.055f};
    p.Box({0, 0.48f, 0.168f}, {0.04f, 0.045f, 0.02f}, Eye);
    // Adds the side to 0.08 instead of multiplying by it, so the bow sits off the middle of the
    // head.
    for (const float s : Sides)
        p.Box({0.08f + 0.04f * s, 0.72f, -0.02f}, {0.06f, 0.05f, 0.03f}, Roll(20 * s), p.Accent);
    p.Box({0.08f, 0.72f, -0.02f}, {0.025f, 0.03f, 0.035f}, p.Accent, Glow);
}

void VineTail(PetParts& p)
{
    // Starts at the rear face of the torso, which is at z -0.24.
    Vec3 end(0, 0.3f, -0.24f);
    for (int i = 1; i <= 4; ++i)
    {
        const Vec3 next(0.05f * std::sin(1.5f * i), 0.3f + 0.05f * i, -0.28f - 0.025f * i + 0.02f * std::cos(1.5f * i));
        p.Stick(end, next, 0.025f, p.Accent);
        // The next stick begins where this one ended, and the leaf below uses the last point.
        end = next;
    }
    p.Box(end + Vec3(0.02f, 0.02f, 0), {0.07f, 0.012f, 0.05f}, Euler(0, 30, 20), p.Accent);
}

void PumpkinPup(PetParts& p)
{
    for (const float s : Sides)
        for (const float z : {0.13f, -0.15f})
        {
            p.LegOn({0.11f * s, 0.12f, z});
            p.Box({0.11f * s, 0.06f, z}, {0.08f, 0.12f, 0.08f}, p.Accent);
            p.LegOff();
        }
    p.Torso = p.Box({0, 0.24f, -0.02f}, {0.34f, 0.27f, 0.44f}, p.Body);
    p.Box({0, 0.17f, 0.02f}, {0.26f, 0.12f, 0.308f}, p.Accent);
    for (int i = 0; i < 3; ++i)
        p.Box({0, 0.376f, 0.12f - 0.12f * i}, {0.3f, 0.01f, 0.025f}, p.Dark);
    PumpkinHead(p, {0, 0.26f, 0.3f}, 0.34f, p.Body);
    // The pumpkin's base is at 0.26 and the frame's centre half its height, 0.13, above that.
    p.Head = {{0, 0.39f, 0.3f}, {0.34f, 0.26f, 0.34f}};
    p.EyeFrame = {{0.05f, 0.42f, 0.46f}, 0.05f};
    for (const float s : Sides)
        p.Box({0.17f * s, 0.46f, 0.28f}, {0.05f, 0.14f, 0.1f}, Roll(-40 * s), p.Accent);
    VineTail(p);
}

constexpr uint32_t Straw = 0xE8C86A;

void ScarecrowClothes(PetParts& p)
{
    constexpr uint32_t Wood = 0x6A4A30, Cloth = 0x4A4A6A;
    p.Prism(Zero, 0.05f, 0.045f, 0.62f, 6, Wood);
    for (const float s : Sides)
    {
        p.Box({0.09f * s, 0.42f, 0}, {0.12f, 0.36f, 0.12f}, Roll(4 * s), Cloth);
        p.Box({0.1f * s, 0.26f, 0.01f}, {0.1f, 0.06f, 0.1f}, Straw);
        p.Box({0.09f * s, 0.48f, 0.062f}, {0.06f, 0.06f, 0.01f}, Roll(20), 0x8A6A4A);
    }
    p.Torso = p.Box({0, 0.8f, 0}, {0.4f, 0.4f, 0.24f}, p.Body);
    p.Box({-0.09f, 0.74f, 0.122f}, {0.1f, 0.1f, 0.01f}, p.Accent);
    p.Box({0.1f, 0.88f, 0.122f}, {0.08f, 0.07f, 0.01f}, Cloth);
    p.Box({0, 0.62f, 0}, {0.42f, 0.04f, 0.26f}, Wood);
    // The crossbar is 0.92 long and reaches to x 0.46 on each side, just past the sleeves, where
    // the straw hands cover its ends.
    p.Box({0, 0.92f, -0.04f}, {0.92f, 0.05f, 0.05f}, Wood);
    for (const float s : Sides)
    {
        p.Box({0.32f * s, 0.92f, 0}, {0.26f, 0.13f, 0.13f}, p.Body);
        // The turn grows with j and flips with the side, so the three straws fan out the same way
        // on both hands.
        for (const int j : {-1, 0, 1})
            p.Box({0.47f * s, 0.92f + 0.04f * j, 0}, {0.08f, 0.025f, 0.025f}, Roll(25 * j * s), Straw);
    }
}

void StrawHat(PetParts& p)
{
    const Quat tilt = Roll(-10);
    // Fixed to suit the pumpkin head, whose frame ends at about 1.315, so the hat sinks in a
    // little. Moving the head doesn't move the hat.
    const Vec3 hat(0.02f, 1.3f, 0.01f);
    p.Prism(hat, 0.11f, 0.11f, 0.05f, 8, tilt, Gold);
    // Four points stand at quarter turns on top of the hat, at its height of 0.05; the tilt
    // carries them along with it.
    for (int k = 0; k < 4; ++k)
        p.Prism(hat + tilt * EggModels::Around(k * Pi / 2 + 0.4f, 0.1f, 0.05f), 0.025f, 0, 0.07f, 4, tilt, Gold);
}

void CrowFriend(PetParts& p)
{
    constexpr uint32_t Black = 0x1E1A24;
    p.Ball({-0.3f, 1.04f, 0}, {0.1f, 0.09f, 0.13f}, Black);
    p.Box({-0.3f, 1.08f, 0.08f}, Vec3(0.06f), Black);
    p.Box({-0.3f, 1.075f, 0.125f}, {0.02f, 0.015f, 0.04f}, Beak);
}

void Scarecrow(PetParts& p)
{
    ScarecrowClothes(p);
    for (int i = 0; i < 6; ++i)
    {
        const Vec3 way = EggModels::Around(i * Pi / 3, 1);
        // The lean follows the direction of each straw, so the collar spreads outward all round
        // the neck.
        p.Box({0.12f * way.x, 1, 0.08f * way.z}, {0.025f, 0.1f, 0.025f}, Euler(30 * way.z, 0, -30 * way.x), Straw);
    }
    // The base is at 1, which is the top of the torso: 0.8 plus half of 0.4.
    PumpkinHead(p, {0, 1, 0.01f}, 0.4f, p.Accent);
    p.Head = {{0, 1.16f, 0.01f}, {0.4f, 0.31f, 0.4f}};
    p.EyeFrame = {{0.06f, 1.19f, 0.2f}, 0.06f};
    StrawHat(p);
    CrowFriend(p);
}

}

// Returns true once a builder has run. On false nothing has been added, so the caller can still
// build the pet in another way.
bool OneOfAKind(PetParts& p)
{
    constexpr struct
    {
        std::string_view Species;
        void (*Build)(PetParts& p);
    } Pets[] = {{"forest.glimmercricket", Cricket}, {"lab.stormgolem", StormGolem},     {"lab.titanbot", TitanBot},
                {"manor.candelabra", Candelabra},   {"lab.coilsnake", Coil},            {"hollow.spookling", Spookling},
                {"hollow.pumpkinpup", PumpkinPup},  {"hollow.scarecrow", Scarecrow},    {"lab.prototype", Prototype},
                {"lab.chompy", Chompy}};
    // The first match ends the search, so a species needs only one entry and a second would never
    // be reached.
    for (const auto& pet : Pets)
        if (p.Is(pet.Species))
        {
            pet.Build(p);
            return true;
        }
    return false;
}

}
