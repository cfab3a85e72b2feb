/*
 * Builds the water creatures and picks among them by species, with the serpent as the fallback.
 * Bodies are balls or boxes at fixed coordinates, facing +z. Where one drawn part stands for the
 * torso or head, its return value is stored; where the shape is turned, blended or made of many
 * pieces, the frame is typed in by hand and must follow any change to the drawing. The plasma ray
 * is drawn on top of the complete plain ray, so edits to the latter change both.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/art/pets/PetParts.h"

namespace Zuvo::Games::Quillnap::PetModels
{

using namespace Platform;

namespace
{

void Serpent(PetParts& p)
{
    p.Head = p.Ball({0, 0.34f, 0.28f}, {0.28f, 0.24f, 0.34f}, p.Body);
    // Reads the head back through p.Head, so the assignment above has to come first.
    p.RoundEyes(*p.Head, 0.07f, 0.375f, 0.05f);
    p.Torso = p.Ball({0, 0.26f, 0.02f}, {0.24f, 0.22f, 0.3f}, p.Body);
    p.Ball({0.08f, 0.2f, -0.22f}, {0.2f, 0.18f, 0.26f}, p.Body);
    p.Ball({0.12f, 0.15f, -0.42f}, {0.15f, 0.14f, 0.22f}, p.Body);
    p.Box({0.13f, 0.16f, -0.58f}, {0.04f, 0.18f, 0.14f}, p.Accent);
    for (int i = 0; i < 3; ++i)
        p.Box({0.04f * i, 0.4f - 0.06f * i, 0.08f - 0.22f * i}, {0.03f, 0.1f, 0.12f}, p.Accent);
    for (const float s : Sides)
        p.Box({0.15f * s, 0.38f, 0.22f}, {0.12f, 0.02f, 0.08f}, Roll(-20 * s), p.Accent);
}

void Koi(PetParts& p)
{
    p.Torso = p.Ball({0, 0.3f, 0}, {0.22f, 0.2f, 0.52f}, p.Body);
    // Patches are balls that show through the skin.
    p.Ball({0.025f, 0.335f, 0.04f}, {0.18f, 0.14f, 0.17f}, p.Accent);
    // At z = -0.14 the body's skin is about 0.38 high, while this ball tops out at 0.395. Just a
    // thin cap shows, and a small change in height can swallow the patch or turn it into a lump.
    p.Ball({-0.02f, 0.33f, -0.14f}, {0.15f, 0.13f, 0.13f}, p.Accent);
    p.Ball({0, 0.32f, 0.18f}, {0.13f, 0.12f, 0.1f}, p.Accent);
    p.Box({0, 0.42f, -0.02f}, {0.02f, 0.06f, 0.18f}, p.Accent);
    for (const float s : Sides)
    {
        p.Box({0.05f * s, 0.33f, -0.33f}, {0.03f, 0.13f, 0.18f}, Euler(-10 * s, 25 * s, 0), p.Body);
        p.Box({0.12f * s, 0.25f, 0.08f}, {0.1f, 0.015f, 0.08f}, Euler(0, 30 * s, -20 * s), p.Body);
        p.Box({0.03f * s, 0.265f, 0.26f}, {0.008f, 0.008f, 0.08f}, Pitch(30), p.Dark);
    }
    // No separate head is drawn, so this frame marks the front of the body, and the eyes below are
    // set on the torso ball instead.
    p.Head = {{0, 0.32f, 0.18f}, {0.16f, 0.14f, 0.14f}};
    p.RoundEyes(p.Torso, 0.055f, 0.32f, 0.04f);
}

void Ray(PetParts& p)
{
    p.Box({0, 0.28f, 0}, {0.3f, 0.08f, 0.38f}, Yaw(45), p.Body);
    // The drawn body is a box turned by 45 degrees, whose own size doesn't give its extent along x
    // and z; hence the separate, unturned frame.
    p.Torso = {{0, 0.28f, 0}, {0.34f, 0.08f, 0.4f}};
    p.Box({0, 0.245f, 0}, {0.24f, 0.03f, 0.32f}, Yaw(45), p.Light);
    for (const float s : Sides)
    {
        const Quat wing = Euler(0, -20 * s, 10 * s);
        p.Box({0.25f * s, 0.3f, -0.02f}, {0.3f, 0.035f, 0.26f}, wing, p.Body);
        p.Box({0.39f * s, 0.325f, -0.08f}, {0.1f, 0.03f, 0.08f}, wing, p.Accent, Glow);
        p.Box({0.07f * s, 0.3f, 0.22f}, {0.03f, 0.03f, 0.1f}, Yaw(20 * s), p.Body);
    }
    // Half its length of 0.5 behind z = -0.45 puts the tip at about -0.7, where the next box adds
    // the light.
    p.Box({0, 0.29f, -0.45f}, {0.02f, 0.02f, 0.5f}, Pitch(-4), p.Dark);
    p.Box({0, 0.3f, -0.7f}, {0.03f, 0.03f, 0.05f}, p.Accent, Glow);
    for (int i = 0; i < 4; ++i)
        p.Box({i % 2 ? 0.04f : -0.04f, 0.325f, 0.1f - 0.08f * i}, {0.03f, 0.01f, 0.03f}, Yaw(45), p.Accent, Glow);
    for (const float s : Sides)
    {
        p.Mesh.Box({0.06f * s, 0.33f, 0.14f}, {0.03f, 0.02f, 0.03f}, Eye);
        // The shift of 0.006 isn't multiplied by s, so both glints fall on the same side of their
        // eyes, as under one lamp.
        p.Mesh.Box({0.06f * s + 0.006f, 0.342f, 0.145f}, {0.01f, 0.006f, 0.01f}, White);
    }
    p.Head = {{0, 0.3f, 0.14f}, {0.14f, 0.06f, 0.12f}};
    p.EyeFrame = {{0.06f, 0.33f, 0.155f}, 0.03f};
}

void PlasmaRay(PetParts& p)
{
    // Comes first, as it draws the body and fills in the frames; what follows only adds light on
    // top.
    Ray(p);
    p.Box({0, 0.33f, -0.02f}, {0.09f, 0.04f, 0.09f}, Yaw(45), p.Accent, Glow);
    p.Box({0, 0.35f, -0.02f}, {0.05f, 0.03f, 0.05f}, Yaw(45), White, Glow);
    // Three bars run out along each wing at x = 0.1, 0.19 and 0.28. The middle one lies further
    // back and is turned the other way by 45 degrees, which makes the row read as a jagged bolt.
    // The height climbs by 0.004 a step because the wing slopes up.
    for (const float s : Sides)
        for (int j = 0; j < 3; ++j)
            p.Box({s * (0.1f + 0.09f * j), 0.325f + 0.004f * j, j % 2 ? -0.05f : -0.02f}, {0.1f, 0.008f, 0.012f},
                  Euler(0, s * (j % 2 ? -45 : 5), 10 * s),
                  p.Accent, Glow);
}

void Kraken(PetParts& p)
{
    p.Torso = p.Ball({0, 0.42f, -0.04f}, {0.36f, 0.42f, 0.36f}, p.Body);
    p.Head = p.Torso;
    for (const int i : {-1, 0, 1})
        p.Box({0.09f * i, i == 0 ? 0.56f : 0.52f, -0.19f}, {0.05f, 0.03f, 0.05f}, p.Accent);
    p.RoundEyes(p.Torso, 0.08f, 0.4f, 0.07f);
    p.Sticker(p.Torso, 0, 0.345f, {0.05f, 0.02f}, Eye);
    for (int i = 0; i < 6; ++i)
    {
        // Six arms stand 60 degrees apart, and the extra 0.25 radians keeps them from lining up
        // with the axes.
        const float angle = i * Pi / 3 + 0.25f;
        const auto arm = [&](float reach, float y, const Vec3& size, float pitch, Paint colour, int slot)
        {
            // The shift of -0.04 centres the ring under the torso. The yaw turns each piece to
            // point outwards: for i = 0 the angle is about 14 degrees and the yaw about 76.
            p.Box(EggModels::Around(angle, reach, y) - Vec3(0, 0, 0.04f), size, Euler(pitch, 90 - angle * RadToDeg, 0), colour, slot);
        };
        arm(0.18f, 0.18f, {0.06f, 0.05f, 0.16f}, 30, p.Body, Lit);
        arm(0.3f, 0.11f, {0.05f, 0.04f, 0.14f}, 5, p.Body, Lit);
        arm(0.4f, 0.12f, {0.04f, 0.04f, 0.07f}, -40, p.Accent, Glow);
    }
}

void LeviathanBody(PetParts& p)
{
    for (int i = 0; i < 8; ++i)
    {
        // The yaw follows the slope of the sideways wave in x, steepest where the wave crosses the
        // middle, so the boxes line up along the curve. Changing the swing of 0.12 or the length
        // of 0.95 calls for a new value in place of 36. Centres lie about 0.136 apart in z and
        // boxes are 0.21 long, so neighbours overlap.
        const float t = i / 7.0f, width = 0.2f - 0.12f * t, yaw = -36 * std::cos(2 * Pi * t);
        const Vec3 at(0.12f * std::sin(2 * Pi * t), 0.28f + 0.08f * std::sin(1.5f * Pi * t), 0.3f - 0.95f * t);
        p.Box(at, {width, 0.95f * width, 0.21f}, Yaw(yaw), p.Body);
        p.Box(at - Vec3(0, 0.42f * width, 0), {0.7f * width, 0.02f, 0.15f}, Yaw(yaw), p.Light);
        // Every other segment carries a fin, at i = 0, 2, 4 and 6. Its height is taken from the
        // segment's width, so it stays rooted as the body thins.
        if (i % 2 == 0)
            p.Box(at + Vec3(0, 0.5f * width + 0.03f, 0), {0.02f, 0.08f, 0.12f}, Euler(-20, yaw, 0), p.Accent, Glow);
    }
    p.Torso = {{0, 0.3f, -0.1f}, {0.2f, 0.18f, 0.7f}};
}

void Leviathan(PetParts& p)
{
    LeviathanBody(p);
    p.Head = p.Box({0, 0.36f, 0.45f}, {0.22f, 0.17f, 0.24f}, p.Body);
    p.Box({0, 0.32f, 0.59f}, {0.15f, 0.08f, 0.1f}, p.Body);
    for (const float s : Sides)
    {
        p.Box({0.075f * s, 0.39f, 0.572f}, {0.05f, 0.03f, 0.01f}, p.Accent, Glow);
        p.Box({0.13f * s, 0.38f, 0.41f}, {0.12f, 0.02f, 0.1f}, Euler(0, -25 * s, -20 * s), p.Accent, Glow);
    }
    p.EyeFrame = {{0.075f, 0.39f, 0.572f}, 0.04f};
    p.Box({0, 0.27f, -0.7f}, {0.18f, 0.02f, 0.1f}, p.Accent, Glow);
}

void Whale(PetParts& p)
{
    p.Torso = p.Ball({0, 0.32f, 0}, {0.36f, 0.32f, 0.64f}, p.Body);
    p.Head = {{0, 0.34f, 0.22f}, {0.3f, 0.26f, 0.2f}};
    // A slightly narrower ball set lower: it reaches down to 0.148 where the torso ends at 0.16,
    // so the pale colour shows underneath and not along the sides.
    p.Ball({0, 0.258f, 0.02f}, {0.33f, 0.22f, 0.6f}, p.Light);
    p.Box({0, 0.34f, -0.38f}, {0.12f, 0.1f, 0.2f}, p.Body);
    for (const float s : Sides)
    {
        p.Box({0.12f * s, 0.35f, -0.52f}, {0.2f, 0.025f, 0.1f}, Yaw(25 * s), p.Body);
        p.Box({0.2f * s, 0.24f, 0.08f}, {0.14f, 0.02f, 0.08f}, Euler(0, 30 * s, -25 * s), p.Body);
    }
    p.RoundEyes(p.Torso, 0.125f, 0.335f, 0.045f);
    for (int k = 0; k < 7; ++k)
    {
        const uint32_t h = ArtHash::Of(k, 3, 617);
        const float x = 0.12f * ArtHash::Signed(h);
        // The height drops with the distance from the middle to follow the rounded back: 0.475 at
        // x = 0, but 0.435 at x = 0.1.
        p.Box({x, 0.475f - 0.4f * std::abs(x), 0.24f * ArtHash::Signed(h >> 8)}, {0.025f, 0.01f, 0.025f}, Yaw(45), p.Accent, Glow);
    }
    for (const int i : {-1, 0, 1})
        p.Box({0.04f * i, i == 0 ? 0.63f : 0.57f, 0.12f}, Vec3(0.03f), OnCorner(), p.Accent, Glow);
}

}

void Fish(PetParts& p)
{
    constexpr struct
    {
        std::string_view Species;
        void (*Build)(PetParts& p);
    } Others[] = {{"blossom.koi", Koi},       {"rift.abyssray", Ray},        {"lab.plasmaray", PlasmaRay},
                  {"rift.krakenling", Kraken}, {"rift.leviathan", Leviathan}, {"rift.starwhale", Whale}};
    // The first match draws and leaves, so a species without a row reaches the serpent below.
    for (const auto& other : Others)
        if (p.Is(other.Species))
            return other.Build(p);
    Serpent(p);
}

}
