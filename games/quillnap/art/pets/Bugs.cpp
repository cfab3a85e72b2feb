/*
 * Builds the crab, beetle and moth pets out of simple shapes. Bug lays down the legs, passes a
 * crab on to its own function and stops there; for the others it makes one shared body, head and
 * pair of antennae, and species checks then add armour, wings, spots or drops. Those additions use
 * fixed coordinates worked out for the shared body, so its size and place can't change without
 * them.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/art/pets/PetParts.h"

namespace Zuvo::Games::Quillnap::PetModels
{

namespace
{

void Legs(PetParts& p)
{
    // Three rows at z 0.1, 0 and -0.1. The factor i - 1 turns the front and back rows opposite
    // ways by 20 degrees and leaves the middle row straight.
    for (int i = 0; i < 3; ++i)
        for (const float s : Sides)
        {
            p.LegOn({0.12f * s, 0.08f, 0.1f - 0.1f * i});
            p.Box({0.2f * s, 0.06f, 0.1f - 0.1f * i}, {0.18f, 0.03f, 0.03f}, Euler(0, -20 * s * (i - 1), -25 * s), p.Dark);
            p.LegOff();
        }
}

void Crab(PetParts& p)
{
    p.Torso = p.Ball({0, 0.16f, 0}, {0.5f, 0.2f, 0.36f}, p.Body);
    for (const float s : Sides)
    {
        p.Box({0.22f * s, 0.14f, 0.2f}, {0.06f, 0.06f, 0.2f}, Yaw(20 * s), p.Body);
        p.Ball({0.26f * s, 0.15f, 0.32f}, {0.16f, 0.13f, 0.15f}, p.Accent);
        p.Prism({0.29f * s, 0.15f, 0.36f}, 0.04f, 0, 0.11f, 4, Euler(90, -12 * s, 0), p.Accent);
        p.Prism({0.22f * s, 0.15f, 0.36f}, 0.04f, 0, 0.11f, 4, Euler(90, 12 * s, 0), p.Accent);
        p.Box({0.06f * s, 0.27f, 0.13f}, {0.02f, 0.08f, 0.02f}, p.Body);
        p.Box({0.06f * s, 0.32f, 0.13f}, Vec3(0.05f), Eye);
        p.Mesh.Box({0.06f * s + 0.008f, 0.33f, 0.155f}, {0.016f, 0.016f, 0.006f}, White);
    }
    // At z -0.03 the body is about 0.493 wide, so a disc of 0.495 just shows as a band around it.
    p.Ball({0, 0.16f, -0.03f}, {0.495f, 0.205f, 0.03f}, p.Accent, Glow);
    p.EyeFrame = {{0.06f, 0.32f, 0.15f}, 0.04f};
}

/// Where the wings meet: a disc that stands out of the back.
void Seam(PetParts& p, Paint colour) { p.Ball({0, 0.17f, -0.02f}, {0.02f, 0.252f, 0.452f}, colour); }

void BeetleArmour(PetParts& p)
{
    Seam(p, p.Accent);
    p.Box({0, 0.2f, 0.3f}, {0.04f, 0.12f, 0.04f}, Pitch(30), p.Accent);
    // The scarab stops here with seam and horn; bands and glowing spots are for the jade beetle.
    if (!p.Is("temple.jadebeetle"))
        return;
    for (const float z : {-0.1f, 0.06f})
        p.Ball({0, 0.17f, z}, {0.372f, 0.236f, 0.025f}, p.Accent);
    for (const float s : Sides)
        p.Ball({0.1f * s, 0.236f, -0.16f}, Vec3(0.05f), p.Accent, Glow);
}

void VoidMarkings(PetParts& p, float s)
{
    const Quat wing = Roll(30 * s);
    // The tilted wing's own up direction, so the patches are raised square to its surface instead
    // of straight up.
    const Vec3 lift = wing * Up, patch = Vec3(0.29f * s, 0.32f, 0) + 0.012f * lift;
    p.Box(patch, {0.12f, 0.01f, 0.12f}, wing, p.Light);
    p.Box(patch + 0.006f * lift, {0.07f, 0.01f, 0.07f}, wing, p.Accent, Glow);
    p.Box(Vec3(0.27f * s, 0.3f, -0.18f) + 0.008f * lift, {0.36f, 0.012f, 0.025f}, wing, p.Accent, Glow);
}

// Shared by the wing and the mutant's spot on it, so that both keep the same tilt.
Quat HindWing(float s) { return Euler(0, -15 * s, 12 * s); }

void AntennaAndWing(PetParts& p, float s, bool moth)
{
    const bool isVoid = p.Is("rift.voidmoth");
    p.Box({0.05f * s, 0.3f, 0.3f}, {0.015f, 0.18f, 0.015f}, Euler(30, 0, -15 * s), p.Dark);
    p.Box({0.08f * s, 0.38f, 0.35f}, Vec3(0.04f), p.Accent, moth ? Glow : Lit);
    if (moth)
    {
        p.Box({0.26f * s, 0.3f, -0.02f}, {0.38f, 0.02f, 0.34f}, Roll(30 * s), isVoid ? p.Dark : p.Accent);
        p.Box({0.24f * s, 0.2f, -0.12f}, {0.3f, 0.02f, 0.22f}, HindWing(s), p.Body);
    }
    if (isVoid)
        VoidMarkings(p, s);
}

void Mutant(PetParts& p)
{
    for (const float s : Sides)
    {
        const Quat front = Roll(30 * s), hind = HindWing(s);
        // The point lies in the middle plane of the front wing, which is 0.01 thick to each side.
        // Raised by 0.012, the spot reaches from 0.007 to 0.017 and so shows by 0.007.
        p.Box(Vec3(0.3f * s, 0.323f, -0.02f) + front * Vec3(0, 0.012f, 0), {0.08f, 0.01f, 0.08f}, front, 0xC86BFF, Glow);
        p.Box(Vec3(0.27f * s, 0.205f, -0.14f) + hind * Vec3(0, 0.012f, 0), {0.06f, 0.01f, 0.06f}, hind, 0xE6A8FF, Glow);
    }
    p.Mesh.Box({0, 0.2f, 0.301f}, {0.04f, 0.04f, 0.02f}, Eye);
    p.Mesh.Box({0.008f, 0.208f, 0.312f}, {0.012f, 0.012f, 0.01f}, White);
}

void DewDrops(PetParts& p)
{
    Seam(p, p.Dark);
    for (int k = 0; k < 4; ++k)
    {
        // The hash takes only k and constants, so a drop's place doesn't depend on other pets or
        // earlier calls.
        const uint32_t h = ArtHash::Of(k, 5, 1907);
        const float x = (k % 2 ? 1 : -1) * (0.06f + 0.05f * ArtHash::Unit(h)), radius = 0.022f + 0.012f * ArtHash::Unit(h >> 8),
                    z = 0.08f * k - 0.14f;
        const float inside = 1 - x * x / (0.19f * 0.19f) - z * z / (0.22f * 0.22f);    // on the back, which is an ellipsoid
        // The max keeps the root from a negative number when x and z fall outside the ellipse.
        // With x -0.1 and z 0.02, inside is about 0.71 and the height before the lift about 0.27.
        p.Gem({x, 0.17f + 0.12f * std::sqrt(std::max(0.0f, inside)) + 0.4f * radius, z}, 2.4f * radius, p.Accent, Glow);
    }
}

}

void Bug(PetParts& p)
{
    Legs(p);
    if (p.Is("crater.lavacrab"))
        return Crab(p);
    const bool moth = p.Is("rift.voidmoth", "lab.mutantmoth", "woods.lanternmoth");
    p.Torso = p.Ball({0, 0.17f, -0.02f}, {0.38f, 0.24f, 0.44f}, p.Body);
    if (p.Is("desert.scarab", "temple.jadebeetle"))
        BeetleArmour(p);
    p.Head = p.Box({0, 0.14f, 0.24f}, {0.18f, 0.14f, 0.12f}, p.Dark);
    p.Eyes(0.05f, 0.16f, 0.301f, 0.035f);
    for (const float s : Sides)
        AntennaAndWing(p, s, moth);
    if (moth)
        p.Ball({0, 0.15f, -0.22f}, {0.16f, 0.16f, 0.2f}, p.Accent, Glow);
    if (p.Is("lab.mutantmoth"))
        Mutant(p);
    else if (p.Is("forest.dewbeetle"))
        DewDrops(p);
}

}
