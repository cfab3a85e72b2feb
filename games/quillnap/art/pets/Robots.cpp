/*
 * Builds two upright figures from boxes at fixed coordinates, with the soles at y = 0. Both
 * builders call the same leg and arm helpers, then add their own torso, head and trimmings. They
 * also fill in Torso, Head and EyeFrame on the PetParts. Glowing pieces stand a few thousandths
 * proud of the surface behind them, which ties their z values to the torso and head sizes.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/art/pets/PetParts.h"

// Two giants on one frame: a robot of steel, and a golem of stone and lightning.
namespace Zuvo::Games::Quillnap::PetModels
{

namespace
{

// The golem flag changes the upper leg alone: it leans by 3 degrees, mirrored per side, and takes
// the body colour, where the robot's stands straight in the limb colour.
void LegsAndHips(PetParts& p, bool golem, Color32 limb)
{
    for (const float s : Sides)
    {
        p.Box({0.16f * s, 0.045f, 0.04f}, {0.22f, 0.09f, 0.32f}, limb);
        p.Box({0.16f * s, 0.27f, 0}, {0.15f, 0.36f, 0.17f}, Roll(golem ? 3 * s : 0), golem ? p.Body : limb);
        p.Box({0.16f * s, 0.3f, 0.09f}, {0.08f, 0.08f, 0.02f}, p.Accent, Glow);
    }
    p.Box({0, 0.49f, 0}, {0.5f, 0.14f, 0.3f}, limb);
}

void ShoulderAndArm(PetParts& p, float s, Color32 limb)
{
    p.Box({0.42f * s, 0.99f, 0}, {0.2f, 0.18f, 0.24f}, Roll(-8 * s), limb);
    p.Box({0.44f * s, 0.72f, 0.02f}, {0.13f, 0.38f, 0.15f}, Roll(4 * s), p.Body);
}

void Reactor(PetParts& p)
{
    // The robot's torso is 0.42 deep, so its front lies at z = 0.21. This plate reaches 0.225 and
    // the turned gem 0.232, which keeps both in view.
    p.Box({0, 0.85f, 0.215f}, {0.2f, 0.2f, 0.02f}, Steel);
    p.Box({0, 0.85f, 0.222f}, {0.13f, 0.13f, 0.02f}, Roll(45), p.Accent, Glow);
    p.Box({0, 0.82f, -0.25f}, {0.24f, 0.28f, 0.08f}, p.Dark);
    p.Box({0, 0.82f, -0.292f}, {0.14f, 0.18f, 0.01f}, p.Accent, Glow);
    for (const float y : {0.61f, 0.99f})
        for (const float s : Sides)
            p.Box({0.24f * s, y, 0.214f}, {0.03f, 0.03f, 0.012f}, Rivet);
}

void RockCrown(PetParts& p)
{
    constexpr uint32_t Rock = 0x5A6478;
    for (int i = 0; i < 5; ++i)
    {
        // Separate bits of one hash shift x and z, so the stones don't all slide along one
        // diagonal.
        const uint32_t h = ArtHash::Of(i, 53, 727);
        p.Box({(i - 2) * 0.13f + 0.08f * ArtHash::Signed(h), 1.37f + 0.04f * (i % 2), 0.06f * ArtHash::Signed(h >> 8)},
              {0.18f, 0.12f + 0.04f * (i % 2), 0.2f},
              Yaw(23 * i), i % 2 ? Palette::Shade(Rock, 1.2f) : Palette::Hex(Rock));
    }
    Zigzag(p.Mesh, {0.26f, 1.34f, -0.04f}, {0.3f, -1, 0}, 0.3f, NoRotation, p.Of(p.Accent));
}

}

void TitanBot(PetParts& p)
{
    const Color32 limb = p.Dark;
    LegsAndHips(p, false, limb);
    p.Torso = p.Box({0, 0.8f, 0}, {0.62f, 0.5f, 0.42f}, p.Body);
    Reactor(p);
    for (const float s : Sides)
    {
        ShoulderAndArm(p, s, limb);
        // The value is both offset and angle: 0.045 gives a pitch of 9 degrees and -0.045 gives
        // -9, so the two claws lean opposite ways.
        for (const float claw : {-0.045f, 0.045f})
            p.Box({0.44f * s, 0.49f, claw + 0.03f}, {0.05f, 0.12f, 0.04f}, Pitch(200 * claw), Steel);
    }
    p.Head = p.Box({0, 1.2f, 0.02f}, {0.34f, 0.26f, 0.3f}, p.Body);
    p.Box({0, 1.22f, 0.174f}, {0.28f, 0.07f, 0.02f}, p.Accent, Glow);
    p.EyeFrame = {{0.08f, 1.22f, 0.174f}, 0.05f};
    p.Box({0.1f, 1.41f, -0.02f}, {0.02f, 0.16f, 0.02f}, Steel);
    p.Box({0.1f, 1.51f, -0.02f}, Vec3(0.05f), OnCorner(), p.Accent, Glow);
    for (const float s : Sides)
        p.Box({0.19f * s, 1.2f, 0.02f}, {0.04f, 0.1f, 0.1f}, Steel);
}

void StormGolem(PetParts& p)
{
    const Color32 limb = Palette::Shade(p.Body, 0.75f);
    LegsAndHips(p, true, limb);
    p.Torso = p.Box({0, 0.8f, 0}, {0.7f, 0.52f, 0.46f}, Yaw(4), p.Body);
    Zigzag(p.Mesh, {-0.12f, 1, 0.236f}, {0.4f, -1, 0}, 0.36f, NoRotation, p.Of(p.Accent));
    Zigzag(p.Mesh, {0.18f, 0.92f, 0.236f}, {-0.3f, -1, 0}, 0.22f, NoRotation, p.Of(p.Accent));
    for (const float s : Sides)
    {
        ShoulderAndArm(p, s, limb);
        p.Box({0.46f * s, 0.47f, 0.04f}, {0.2f, 0.18f, 0.2f}, Roll(6 * s), p.Body);
        Zigzag(p.Mesh, {0.51f * s, 0.84f, 0.02f}, {0, -1, 0.3f}, 0.24f, Yaw(90 * s), p.Of(p.Accent));
    }
    p.Head = p.Box({0, 1.2f, 0.02f}, {0.3f, 0.24f, 0.28f}, p.Body);
    // One point feeds both the glowing eyes and EyeFrame, so the two can't drift apart.
    const Vec3 eye(0.07f, 1.22f, 0.164f);
    p.GlowingEyes(eye, {0.06f, 0.04f, 0.02f});
    p.EyeFrame = {eye, 0.05f};
    RockCrown(p);
}

}
