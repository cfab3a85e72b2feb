/*
 * Adds the visible extras of a mutation to a pet that is already built. Dress picks one function
 * by p.Mutation, and that function reads the frames of torso, head and eyes and draws straight
 * into p.Mesh with its own colours. The builder must therefore have set the frames first. Head and
 * eye frames can be missing, as the crab has no head frame, so code that needs them tests for them
 * or falls back to the torso. Sizes follow the frame, with lower limits where parts would get too
 * thin on small pets.
 */
#include "games/quillnap/art/pets/PetParts.h"

// What mutations add sits on the frames of torso, head and eyes, so it fits every pet. Its colours stay as they are.
namespace Zuvo::Games::Quillnap::PetModels
{

namespace
{

/// Places on a box around the torso or head: −0.5..0.5 of its size.
Vec3 In(const Frame& frame, float x, float y, float z) { return frame.Centre + frame.Size * Vec3(x, y, z); }

/// Just outside the flank of a side.
Vec3 Flank(const Frame& frame, float side, float y, float z, float lift) { return In(frame, 0.5f * side, y, z) + Vec3(side * lift, 0, 0); }

// Reads EyeFrame without a test, so callers must check it first. The frame holds one eye and side
// -1 mirrors it: an eye at x 0.06 and z 0.15 with a lift of 0.008 gives -0.06 and 0.158.
Vec3 OnEye(const PetParts& p, float side, float lift)
{
    const Vec3& eye = p.EyeFrame->At;
    return {side * eye.x, eye.y, eye.z + lift};
}

void Petals(PetParts& p, Paint petal, Paint heart, int slot)
{
    const Frame& f = p.HeadOrTorso();
    const Vec3 flower = In(f, 0.18f, 0.5f, -0.1f) + Vec3(0, 0.01f, 0);
    // Follows the width within limits: a head 0.18 wide gives 0.036, while one wider than 0.4
    // stays at 0.08.
    const float r = std::clamp<float>(0.2f * f.Size.x, 0.035f, 0.08f);
    // Place and turn use the same angle, 72 degrees apart, so each petal's long side points away
    // from the heart.
    for (int i = 0; i < 5; ++i)
        p.Mesh.Box(flower + r * HeadingVector(72 * i + 10), {1.1f * r, 0.012f, 1.4f * r}, Euler(-14, 72 * i + 10, 0), petal, slot);
    p.Mesh.Box(flower + Vec3(0, 0.008f, 0), {0.85f * r, 0.02f, 0.85f * r}, heart, slot);
    // Four loose petals on the back: i % 2 picks the side and i < 2 the rear pair.
    for (int i = 0; i < 4; ++i)
        p.Mesh.Box(In(p.Torso, i % 2 ? 0.2f : -0.2f, 0.5f, i < 2 ? -0.225f : 0.225f) + Vec3(0, 0.006f, 0), {0.05f, 0.01f, 0.035f},
                   Yaw(50 * i + 20), petal, slot);
}

void Blossom(PetParts& p) { Petals(p, 0xF59ABD, 0xF7D547, Lit); }
void SpiritBlossom(PetParts& p) { Petals(p, 0xFFC2E2, 0xFFF3B0, Glow); }

void Plates(PetParts& p)
{
    constexpr uint32_t Plate = 0x5C6672;
    const Frame& t = p.Torso;
    for (const float s : Sides)
    {
        // The lift is half the plate's thickness, so its inner face lies exactly on the flank.
        p.Mesh.Box(Flank(t, s, 0, 0, 0.006f), {0.012f, 0.55f * t.Size.y, 0.55f * t.Size.z}, Plate);
        // j / 2 and j % 2 are whole numbers, which puts the rivets at -0.2 and 0.2 in height and
        // length. That is inside the plate, which reaches to 0.275.
        for (int j = 0; j < 4; ++j)
            p.Mesh.Box(Flank(t, s, 0.4f * (j / 2 - 0.5f), 0.4f * (j % 2 - 0.5f), 0.014f), {0.008f, 0.02f, 0.02f}, Rivet);
    }
    p.Mesh.Box(t.Top(0.006f), {0.42f * t.Size.x, 0.012f, 0.65f * t.Size.z}, Plate);
    const Vec3 antenna = p.Head ? In(*p.Head, -0.25f, 0.5f, 0) : In(t, -0.2f, 0.5f, 0);
    p.Mesh.Box(antenna + Vec3(0, 0.05f, 0), {0.012f, 0.1f, 0.012f}, Plate);
    p.Mesh.Box(antenna + Vec3(0, 0.105f, 0), Vec3(0.03f), 0xFF5A4F, Glow);
    // Only the eye on the positive side gets a lens.
    if (p.EyeFrame)
        p.Mesh.Box(OnEye(p, 1, 0.006f), Vec3(std::max<float>(1.3f * p.EyeFrame->Size, 0.025f)), 0x7FF6FF, Glow);
}

void Cracks(PetParts& p)
{
    constexpr uint32_t Rift = 0xD9A3FF;
    const Frame& t = p.Torso;
    // Keeps the cracks just off the surface, so that they don't lie in the same plane as the skin.
    const Vec3 lift(0, 0.004f, 0);
    for (const float s : Sides)
        Zigzag(p.Mesh, Flank(t, s, 0.3f, 0.3f, 0.004f), {0, -1, -0.6f}, 0.75f * t.Size.y, Yaw(90 * s), Rift);
    Zigzag(p.Mesh, In(t, -0.2f, 0.5f, 0.35f) + lift, {0.3f, 0, -1}, 0.7f * t.Size.z, Pitch(90), Rift);
    if (p.Head)
        Zigzag(p.Mesh, In(*p.Head, 0.25f, 0.5f, 0.3f) + lift, {-0.4f, 0, -1}, 0.6f * p.Head->Size.z, Pitch(90), Rift);
}

void ShiningPupils(PetParts& p, Paint colour, float share, float least, float lift, float stretch = 1)
{
    if (!p.EyeFrame)
        return;
    // The lower limit keeps the pupils visible in small eyes. An eye of 0.04 with a share of 0.6
    // gives 0.024, above the limit of 0.02.
    const float size = std::max(share * p.EyeFrame->Size, least);
    for (const float s : Sides)
        p.Mesh.Box(OnEye(p, s, lift), {size, stretch * size, 0.006f}, colour, Glow);
}

void Luminous(PetParts& p)
{
    const Frame& f = p.HeadOrTorso();
    const float width = std::clamp<float>(0.85f * f.Size.x, 0.14f, 0.42f);
    // Ten pieces make a closed ring that floats 0.08 above the top. Each is 0.34 of the width long
    // and needs to span about 0.314, so neighbours overlap.
    for (int i = 0; i < 10; ++i)
        p.Mesh.Box(f.Top(0.08f) + EggModels::Around(i * Pi / 5, width / 2), {0.34f * width, 0.014f, 0.024f}, Yaw(-36 * i - 90), 0xFFE08A, Glow);
    ShiningPupils(p, 0xFFF6D6, 0.6f, 0.02f, 0.008f);
}

/// A ribbon that winds around the waist, and confetti.
void Swirl(PetParts& p)
{
    const Frame& t = p.Torso;
    const Vec3 piece(0.012f, std::max<float>(0.16f * t.Size.y, 0.025f), std::max<float>(0.3f * std::max(t.Size.x, t.Size.z), 0.03f));
    for (int i = 0; i < 8; ++i)
    {
        const float a = i * Pi / 4;
        const Vec3 way = EggModels::Around(a, 1);
        // Follows the oval of the torso at a distance of 0.006. The sine of 2a lets the ribbon
        // rise and fall twice in one turn, up at 45 degrees and down at 135.
        const Vec3 at((t.Size.x / 2 + 0.006f) * way.x, 0.18f * t.Size.y * std::sin(2 * a), (t.Size.z / 2 + 0.006f) * way.z);
        // Steps of two modulo seven go through seven colours before one returns: 3, 5, 0, 2, 4, 6,
        // 1, then 3.
        p.Mesh.Box(t.Centre + at, piece, LookRotation(way) * Euler(0, 90, 25), ScrambleHex[(2 * i + 3) % 7], i % 3 == 0 ? Glow : Lit);
    }
    const float step = std::max<float>(0.09f * std::min(t.Size.x, t.Size.z), 0.015f);
    // Each piece lies further out and 1.9 radians on, so the confetti forms a small spiral.
    for (int i = 0; i < 3; ++i)
        p.Mesh.Box(t.Top(0.006f) + EggModels::Around(1.9f * i, step * i + 0.02f), {0.04f, 0.008f, 0.022f}, Yaw(-1.9f * i * RadToDeg),
                   ScrambleHex[i + 1]);
}

void Bones(PetParts& p)
{
    const Frame& t = p.Torso;
    // Three ribs on each flank. On a torso shorter than 0.3 the lower limit of 0.012 takes over
    // for their width.
    for (const float s : Sides)
        for (int j = 0; j < 3; ++j)
            p.Mesh.Box(Flank(t, s, 0.05f, 0.2f * (j - 1), 0.005f), {0.008f, 0.62f * t.Size.y, std::max<float>(0.04f * t.Size.z, 0.012f)},
                       Pitch(6 * s), 0x8F8775);
    for (int i = 0; i < 3; ++i)
        p.Mesh.Box(In(t, 0, 0.5f, 0.25f * (i - 1)) + Vec3(0, 0.008f, 0),
                   {std::max<float>(0.12f * t.Size.x, 0.025f), 0.02f, std::max<float>(0.09f * t.Size.z, 0.02f)}, Bone);
    for (const float s : Sides)
    {
        // Eyes and head are tested separately because a pet can have one frame without the other.
        if (p.EyeFrame)
        {
            const float socket = std::max<float>(1.5f * p.EyeFrame->Size, 0.035f);
            p.Mesh.Box(OnEye(p, s, 0.017f), {socket, 1.1f * socket, 0.008f}, Hollow);
        }
        if (p.Head)
            p.Mesh.Box(In(*p.Head, 0.07f * s, -0.18f, 0.5f) + Vec3(0, 0, 0.008f),
                       {std::max<float>(0.06f * p.Head->Size.x, 0.012f), std::max<float>(0.1f * p.Head->Size.y, 0.016f), 0.008f}, Hollow);
    }
}

void Enchant(PetParts& p)
{
    constexpr uint32_t Mint = 0x9CF0C8, Lilac = 0xE6B8FF;
    // The crown goes on the head, or the torso if there is none; the sparkles stay on the torso
    // either way.
    const Frame &f = p.HeadOrTorso(), &t = p.Torso;
    const float width = std::clamp<float>(0.9f * f.Size.x, 0.14f, 0.44f);
    const float size = std::clamp<float>(0.32f * std::min(t.Size.x, t.Size.z), 0.05f, 0.14f);
    for (int i = 0; i < 6; ++i)
    {
        const Vec3 way = EggModels::Around(i * Pi / 3, 1);
        p.Mesh.Box(f.Top(0.02f) + way * width * 0.5f, {0.14f * width, 0.012f, 0.26f * width}, LookRotation(way) * Pitch(-30),
                   i % 2 ? Lilac : Mint, Glow);
    }
    const Vec3 lift(0, 0.008f, 0);
    Sparkle(p.Mesh, In(t, 0.18f, 0.5f, -0.15f) + lift, size, Euler(90, 20, 0), Lilac);
    Sparkle(p.Mesh, In(t, -0.2f, 0.5f, 0.2f) + lift, 0.8f * size, Euler(90, -15, 0), Mint);
    for (const float s : Sides)
        Sparkle(p.Mesh, Flank(t, s, 0.1f, 0.12f * s, 0.006f), 0.85f * size, Yaw(90 * s), s < 0 ? Mint : Lilac);
    ShiningPupils(p, Mint, 0.6f, 0.02f, 0.008f);
}

void Haunt(PetParts& p)
{
    ShiningPupils(p, 0x9DD8FF, 0.65f, 0.022f, 0.009f, 1.2f);
    // The wisps start at the rear face of the torso, each 0.07 further back and 0.05 higher. Their
    // size falls from 1 to 0.4.
    for (int i = 0; i < 4; ++i)
    {
        const float size = 1 - 0.2f * i;
        p.Mesh.Box(In(p.Torso, 0, 0.1f, -0.5f) + Vec3(0.04f * std::sin(1.4f * i), 0.05f * i, -0.06f - 0.07f * i), {0.08f * size, 0.06f * size, 0.08f},
                   Euler(-20 - 12 * i, 25 * i, 0), i % 2 ? 0x9DD8FF : 0xDDEBFF, Glow);
    }
}

constexpr uint32_t Thread = 0x3A2E2A;

void BandageAndSeam(PetParts& p, const Frame& head)
{
    // Larger than the head by 0.008 on each side, so the bandage wraps around it.
    p.Mesh.Box(In(head, 0, 0.22f, 0), {head.Size.x + 0.016f, std::max<float>(0.18f * head.Size.y, 0.03f), head.Size.z + 0.016f}, Roll(8), 0xE8E0C8);
    p.Mesh.Box(In(head, -0.2f, 0.5f, 0) + Vec3(0, 0.006f, 0), {0.012f, 0.008f, 0.8f * head.Size.z}, Thread);
    for (int i = 0; i < 3; ++i)
        p.Mesh.Box(In(head, -0.2f, 0.5f, 0.3f * (i - 1)) + Vec3(0, 0.008f, 0), {std::max<float>(0.16f * head.Size.x, 0.04f), 0.008f, 0.012f}, Thread);
}

// Needs an eye frame, which Stitches tests. The lifts grow from 0.012 to 0.022 so that button,
// inner square and threads lie on top of each other in that order.
void ButtonEye(PetParts& p)
{
    const float size = std::max<float>(1.4f * p.EyeFrame->Size, 0.035f);
    p.Mesh.Box(OnEye(p, 1, 0.012f), {size, size, 0.01f}, Roll(45), 0x5A5560);
    p.Mesh.Box(OnEye(p, 1, 0.018f), {0.6f * size, 0.6f * size, 0.006f}, 0x7A7480);
    for (const float turn : {45, -45})
        p.Mesh.Box(OnEye(p, 1, 0.022f), {0.5f * size, 0.08f * size, 0.004f}, Roll(turn), Thread);
}

void Stitches(PetParts& p)
{
    const Frame& t = p.Torso;
    const float length = std::max<float>(0.55f * t.Size.z, 0.08f);
    for (const float s : Sides)
    {
        const Vec3 seam = Flank(t, s, 0.08f, 0, 0.006f);
        p.Mesh.Box(seam, {0.006f, 0.012f, length}, Thread);
        // The stitches sit at the middle of four equal parts of the seam, at -0.375, -0.125, 0.125
        // and 0.375 of its length.
        for (int j = 0; j < 4; ++j)
            p.Mesh.Box(seam + Vec3(0, 0, length * ((j + 0.5f) / 4 - 0.5f)), {0.008f, std::max<float>(0.2f * t.Size.y, 0.04f), 0.012f},
                       Yaw(90 * s), Thread);
    }
    p.Mesh.Box(In(t, 0.15f, 0.5f, -0.12f) + Vec3(0, 0.006f, 0),
               {std::max<float>(0.3f * t.Size.x, 0.05f), 0.01f, std::max<float>(0.25f * t.Size.z, 0.05f)}, 0x6E9A4A);
    if (p.Head)
        BandageAndSeam(p, *p.Head);
    if (p.EyeFrame)
        ButtonEye(p);
}

}

// Call it after the pet has been built: the torso frame is read without a test.
void Dress(PetParts& p)
{
    switch (p.Mutation)
    {
    case Mutation::Bloom: return Blossom(p);
    case Mutation::SpiritBloom: return SpiritBlossom(p);
    case Mutation::Mecha: return Plates(p);
    case Mutation::Fractured: return Cracks(p);
    case Mutation::Luminous: return Luminous(p);
    case Mutation::Scrambled: return Swirl(p);
    case Mutation::Skeletal: return Bones(p);
    case Mutation::Enchanted: return Enchant(p);
    case Mutation::Spectral: return Haunt(p);
    case Mutation::Zombified: return Stitches(p);
    default: return;    // the colours alone tell
    }
}

}
