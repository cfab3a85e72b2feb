/*
 * Builds the bodies of reptiles, toads, shelled animals and dragons out of boxes, prisms and other
 * simple solids. Reptile is the way in, and it takes one of two paths. Three dragon species get a
 * winding body of their own and return early. The others first have their proportions worked out
 * in a ReptilePlan, which the steps for legs, body, face, tail and back then share, and last come
 * the ornaments of the single species. The steps also pass state through PetParts: Body sets the
 * Torso that Scutes later measures.
 */
#include "games/quillnap/art/pets/PetParts.h"

namespace Zuvo::Games::Quillnap::PetModels
{

namespace
{

/// Lizards, toads and what has a shell.
struct ReptilePlan
{
    explicit ReptilePlan(const PetParts& p);

    // The species lists behind these flags don't overlap, so at most one is true. A species on
    // none of them, such as crater.newt, gets the plain lizard shape.
    bool Toad, Shelled, Drake, Gecko, Gator;
    float Length;
    float Tail;                  ///< −z where it begins.
    float HeadY, HeadZ;
};

ReptilePlan::ReptilePlan(const PetParts& p)
{
    Toad = p.Is("lake.frog", "crater.magmatoad", "rift.gloomtoad", "lab.fizzfrog", "swamp.bogtoad");
    Shelled = p.Is("lake.turtle", "desert.tortoise", "temple.mossturtle", "extinct.glyptodon");
    Drake = p.Is("crater.flamedrake", "rift.cryptdrake");
    Gecko = p.Is("forest.glassgecko");
    Gator = p.Is("swamp.mossgator");
    Length = Toad ? 0.36f : Gator ? 0.62f : 0.5f;
    // The body is centred at z = -0.02, so a length of 0.5 ends at -0.27 and the gator's 0.62 at
    // -0.33. Starting the tail at 0.25 or 0.31 sinks it 0.02 into the body, which hides the joint.
    Tail = Gator ? 0.31f : 0.25f;
    HeadY = Toad ? 0.2f : 0.16f;
    // Puts the back of the head, which is 0.2 deep, exactly at the front of the body: a length of
    // 0.5 gives 0.33, so the head begins at 0.23, where the body ends. Shelled species have a
    // fixed value because their body ignores Length.
    HeadZ = Shelled ? 0.32f : Length / 2 + 0.08f;
}

void Legs(PetParts& p, const ReptilePlan& r)
{
    for (const float s : Sides)
        for (const float z : {0.15f, -0.15f})
        {
            // Turns front and hind feet in opposite directions and moves the gecko's toe pads
            // outward along z, forward on the front feet and back on the hind ones.
            const float forward = z > 0 ? 1 : -1;
            // LegOn and LegOff enclose one leg, so a part that belongs to the leg has to be added
            // between them.
            p.LegOn({0.15f * s, 0.06f, z});
            p.Box({(r.Toad ? 0.2f : 0.21f) * s, 0.04f, z}, {r.Toad && z < 0 ? 0.16f : 0.12f, 0.08f, 0.1f}, Yaw(-20 * s * forward), p.Dark);
            if (r.Gecko)
                p.Prism({0.27f * s, 0.004f, z + 0.02f * forward}, 0.035f, 0.035f, 0.012f, 6, p.Accent, Glow);
            p.LegOff();
        }
}

void Body(PetParts& p, const ReptilePlan& r)
{
    if (r.Shelled)
    {
        // The shell itself becomes the Torso. StuddedShellAndClub repeats half of this size as
        // 0.25, 0.15 and 0.28, so change both together.
        p.Torso = p.Ball({0, 0.2f, -0.02f}, {0.5f, 0.3f, 0.56f}, p.Accent);
        p.Mesh.Ring({0, 0.34f, -0.02f}, 0.06f, 0.12f, 1, 8, p.Of(Palette::Shade(p.Accent, 0.75f)));
        p.Box({0, 0.1f, -0.02f}, {0.44f, 0.08f, 0.48f}, p.Body);
        return;
    }
    // The back ends up at y = 0.26 for toads and 0.21 for the rest. BackSpots uses the same two
    // heights, so its spots would float or sink if these boxes changed alone.
    p.Torso = r.Toad ? p.Box({0, 0.16f, -0.02f}, {0.4f, 0.2f, r.Length}, p.Body) : p.Box({0, 0.13f, -0.02f}, {0.32f, 0.16f, r.Length}, p.Body);
    p.Box({0, 0.06f, -0.02f}, {r.Toad ? 0.34f : 0.26f, 0.04f, 0.86f * r.Length}, p.Accent);
}

void ToadFace(PetParts& p, const ReptilePlan& r)
{
    // Holds the eye at positive x. The loop takes y and z from it for both sides and mirrors x
    // itself.
    const Vec3 eye(0.1f, r.HeadY + 0.11f, r.HeadZ + 0.07f);
    for (const float s : Sides)
    {
        p.Box({0.1f * s, r.HeadY + 0.1f, r.HeadZ + 0.02f}, {0.1f, 0.09f, 0.09f}, p.Body);
        p.Box({0.1f * s, eye.y, eye.z}, {0.06f, 0.06f, 0.02f}, Eye);
        // The offset of 0.012 in x is not multiplied by s, so the glint sits on the same side of
        // both eyes, as if lit from one direction.
        p.Mesh.Box({0.1f * s + 0.012f, eye.y + 0.012f, eye.z + 0.008f}, {0.02f, 0.02f, 0.01f}, White);
        p.Box({0.11f * s, r.HeadY - 0.032f, r.HeadZ + 0.1f}, {0.05f, 0.015f, 0.01f}, Roll(28 * s), Eye);
    }
    p.Box({0, r.HeadY - 0.044f, r.HeadZ + 0.1f}, {0.18f, 0.015f, 0.01f}, Eye);
    p.EyeFrame = {eye, 0.05f};
    if (p.Is("rift.gloomtoad"))
        p.GlowingEyes(eye + Vec3(0, 0, 0.012f), {0.03f, 0.03f, 0.01f});
}

void FaceAndTail(PetParts& p, const ReptilePlan& r)
{
    // Toads leave here and so get no tail.
    if (r.Toad)
        return ToadFace(p, r);
    p.Eyes(r.Gecko ? 0.085f : 0.08f, 0.19f, r.HeadZ + 0.1f, r.Gecko ? 0.058f : 0.04f);
    if (r.Shelled)
        p.Box({0, 0.09f, -0.34f}, {0.06f, 0.05f, 0.1f}, p.Body);
    else
    {
        p.Box({0, 0.11f, -r.Tail - 0.15f}, {0.12f, 0.09f, 0.3f}, Pitch(-5), p.Body);
        p.Box({0, 0.08f, -r.Tail - 0.36f}, {0.07f, 0.06f, 0.18f}, Pitch(-8), p.Body, r.Drake ? Glow : Lit);
    }
}

void BackSpots(PetParts& p, const ReptilePlan& r)
{
    const bool glow = r.Drake || r.Gecko || p.Is("rift.gloomtoad", "crater.magmatoad");
    // Spots alternate between x = 0.07 and -0.08 and run from back to front; with a length of 0.5
    // they lie at z = -0.15, -0.06, 0.03 and 0.12.
    for (int i = 0; i < 4; ++i)
        p.Box({i % 2 ? -0.08f : 0.07f, (r.Toad ? 0.26f : 0.21f) + 0.001f * i, r.Length * (0.18f * i - 0.3f)}, {0.06f, 0.012f, 0.06f},
              p.Is("crater.newt") ? Eye : p.Accent, glow ? Glow : Lit);
}

// What single species wear

void MossyShell(PetParts& p, const ReptilePlan&)
{
    constexpr uint32_t Moss = 0x7FB04A;
    for (int i = 0; i < 5; ++i)
        p.Box({0.12f * std::cos(1.3f * i), 0.33f - 0.02f * (i % 2), 0.13f * std::sin(1.3f * i) - 0.02f}, {0.09f, 0.03f, 0.08f}, Yaw(52 * i), Moss);
    p.Box({0, 0.38f, -0.02f}, {0.015f, 0.08f, 0.015f}, 0x5E8A3A);
    for (const float s : Sides)
        p.Box({0.03f * s, 0.42f, -0.02f}, {0.05f, 0.01f, 0.03f}, Roll(25 * s), Moss);
}

void Scutes(PetParts& p, const ReptilePlan&)
{
    const Frame& shell = p.Torso;
    for (int i = 0; i < 6; ++i)
    {
        // The factors 0.78 and 0.62 have squares that add up to about 0.99, so each plate's centre
        // lies almost exactly on the ellipsoid, whatever its size.
        const Vec3 way = EggModels::Around(i * Pi / 3 + 0.5f, 1), half = shell.Size * 0.5f;
        const Vec3 on = half * Vec3(0.78f * way.x, 0.62f, 0.78f * way.z);
        // Dividing by the squared half axes gives the ellipsoid's surface normal, so the plates
        // lie flat against the shell. The plain direction from the centre would tilt them, as the
        // axes differ.
        p.Box(shell.Centre + on, {0.12f, 0.1f, 0.02f}, LookRotation(on / (half * half)), Palette::Shade(p.Accent, 0.75f));
    }
}

/// Gills like flames.
void EmberGills(PetParts& p, const ReptilePlan& r)
{
    for (const float s : Sides)
        for (const int i : {0, 1, 2})
            p.Prism({0.1f * s, r.HeadY + 0.02f, r.HeadZ - 0.07f}, 0.025f, 0, 0.15f - 0.02f * i, 4, Euler(-25, 0, -s * (25 + 35 * i)), p.Accent, Glow);
}

void DrakeWings(PetParts& p, const ReptilePlan& r)
{
    for (const float s : Sides)
    {
        p.Box({0.26f * s, 0.32f, -0.02f}, {0.34f, 0.02f, 0.26f}, Roll(28 * s), p.Accent);
        p.Box({0.07f * s, r.HeadY + 0.12f, r.HeadZ - 0.04f}, {0.03f, 0.12f, 0.03f}, Pitch(-30), Horn);
    }
    for (int i = 0; i < 4; ++i)
        p.Box({0, 0.23f, 0.12f - 0.12f * i}, {0.02f, 0.06f, 0.05f}, p.Accent, Glow);
}

void Fizz(PetParts& p, const ReptilePlan&)
{
    for (int i = 0; i < 5; ++i)
        p.Box({0.05f * std::sin(2.3f * i), 0.27f + 0.075f * i, 0.04f * std::cos(1.7f * i) - 0.06f}, Vec3(0.05f - 0.0055f * i), OnCorner(30 * i),
              p.Accent, Glow);
}

void StuddedShellAndClub(PetParts& p, const ReptilePlan& r)
{
    for (int i = 0; i < 12; ++i)
    {
        // Six studs form a low outer ring and six a higher inner one, turned by half a radian. The
        // square root lifts each to the shell's curve: about y = 0.29 outside and 0.34 inside.
        const float ring = i < 6 ? 0.82f : 0.45f, angle = i * Pi / 3 + (i < 6 ? 0 : 0.5f);
        p.Box({0.25f * ring * std::cos(angle), 0.204f + 0.15f * std::sqrt(1 - ring * ring), 0.28f * ring * std::sin(angle) - 0.02f},
              {0.07f, 0.02f, 0.07f},
              Yaw(angle * RadToDeg), Palette::Shade(p.Accent, 0.82f));
    }
    p.Box({0, r.HeadY + 0.085f, r.HeadZ - 0.01f}, {0.2f, 0.03f, 0.16f}, p.Accent);
    p.Box({0, 0.1f, -0.42f}, {0.07f, 0.06f, 0.14f}, p.Accent);
    const Vec3 club(0, 0.11f, -0.52f);
    p.Box(club, {0.11f, 0.1f, 0.1f}, p.Accent);
    // The same roll moves each spike off the club's centre and turns it, so the four point outward
    // at 45, 135, 225 and 315 degrees.
    for (int k = 0; k < 4; ++k)
        p.Box(club + Roll(90 * k + 45) * Vec3(0, 0.07f, 0), {0.025f, 0.06f, 0.025f}, Roll(90 * k + 45), Horn);
}

void GlassHeart(PetParts& p, const ReptilePlan& r)
{
    p.Box({-0.07f, 0.222f, 0.04f}, {0.03f, 0.008f, 0.22f}, Yaw(8), White);
    p.Box({0.06f, 0.222f, -0.14f}, {0.025f, 0.008f, 0.12f}, Yaw(-10), White);
    p.Box({-0.05f, r.HeadY + 0.08f, r.HeadZ - 0.02f}, {0.025f, 0.006f, 0.1f}, White);
    p.Box({0, 0.218f, 0.08f}, {0.05f, 0.013f, 0.05f}, Yaw(45), 0xFF9AD0, Glow);
}

void LilyPad(PetParts& p, const ReptilePlan& r)
{
    p.Disc({0, r.HeadY + 0.16f, r.HeadZ - 0.02f}, 0.13f, 0.12f, 9, 0x3E6A34, Lit, 0.4f);
    // A darker disc 0.003 below the first serves as the underside of the leaf.
    p.Disc({0, r.HeadY + 0.157f, r.HeadZ - 0.02f}, 0.13f, 0.12f, 9, 0x2E5226, Lit, 0.4f);
    p.Box({0.05f, r.HeadY + 0.175f, r.HeadZ}, Vec3(0.025f), OnCorner(), p.Accent, Glow);
}

void GatorSnout(PetParts& p, const ReptilePlan& r)
{
    p.Box({0, r.HeadY - 0.025f, r.HeadZ + 0.18f}, {0.17f, 0.08f, 0.2f}, p.Body);
    for (const float s : Sides)
        for (int j = 0; j < 3; ++j)
            p.Box({0.082f * s, r.HeadY - 0.07f, r.HeadZ + 0.12f + 0.06f * j}, {0.012f, 0.02f, 0.012f}, White);
    for (int i = 0; i < 5; ++i)
    {
        const float z = r.Length * (0.36f - 0.18f * i);
        p.Box({0, 0.225f, z}, {0.1f, 0.04f, 0.06f}, Yaw(45), p.Dark);
        if (i % 2 == 0)
            p.Box({0.03f, 0.25f, z}, {0.08f, 0.025f, 0.08f}, p.Accent);
    }
}

// Each function has the same signature so that it fits this table, which is why some take a plan
// they don't read. A species without an entry simply gets no ornament.
constexpr struct
{
    std::string_view Species;
    void (*Add)(PetParts& p, const ReptilePlan& r);
} Ornaments[] = {
    {"lake.turtle", Scutes},                    {"desert.tortoise", Scutes},                {"crater.newt", EmberGills},
    {"temple.mossturtle", MossyShell},          {"crater.flamedrake", DrakeWings},          {"rift.cryptdrake", DrakeWings},
    {"lab.fizzfrog", Fizz},                     {"extinct.glyptodon", StuddedShellAndClub}, {"forest.glassgecko", GlassHeart},
    {"swamp.bogtoad", LilyPad},                 {"swamp.mossgator", GatorSnout},
};

// Dragons wind like ribbons.

/// How far the body lies aside, at t from chest (0) to tail (1).
float Sway(float t) { return 0.11f * std::sin(1.6f * Pi * t); }

void DragonBody(PetParts& p)
{
    // Six segments, 0.148 apart in z but 0.22 long, overlap and so leave no gaps in the bends.
    // Their width shrinks from 0.17 at the chest to 0.09 at the tail.
    for (int i = 0; i < 6; ++i)
    {
        const float t = i / 5.0f, width = 0.17f - 0.08f * t;
        const Vec3 at(Sway(t), 0.19f + 0.07f * std::sin(Pi * t), 0.24f - 0.74f * t);
        // Follows the slope of Sway, whose cosine has the same argument, so each segment points
        // along the curve. A change to Sway's frequency or reach needs a matching change here.
        const float yaw = -34 * std::cos(1.6f * Pi * t);
        p.Box(at, {width, 0.9f * width, 0.22f}, Yaw(yaw), p.Body);
        p.Box(at - Vec3(0, 0.42f * width, 0), {0.75f * width, 0.02f, 0.2f}, Yaw(yaw), p.Light);
        p.Box(at + Vec3(0, 0.45f * width + 0.025f, 0), {0.025f, 0.06f, 0.1f}, Euler(-15, yaw, 0), p.Accent, Glow);
    }
    // Set by hand, because no single segment covers the whole body.
    p.Torso = {{0, 0.22f, -0.1f}, {0.17f, 0.15f, 0.6f}};
    for (const float s : Sides)
        for (const float z : {0.14f, -0.22f})
            p.Box({0.075f * s + Sway((0.24f - z) / 0.74f), 0.09f, z}, {0.05f, 0.18f, 0.06f}, Roll(10 * s), p.Dark);
}

void DragonHead(PetParts& p)
{
    p.Head = p.Box({0, 0.3f, 0.42f}, {0.19f, 0.15f, 0.2f}, p.Body);
    p.Box({0, 0.27f, 0.56f}, {0.13f, 0.09f, 0.12f}, p.Body);
    p.Box({0, 0.25f, 0.62f}, {0.06f, 0.03f, 0.01f}, Eye);
    p.Eyes(0.06f, 0.33f, 0.522f, 0.035f);
    for (const float s : Sides)
    {
        p.Box({0.05f * s, 0.42f, 0.38f}, {0.025f, 0.13f, 0.025f}, Euler(-32, 0, -15 * s), Horn);
        p.Box({0.1f * s, 0.25f, 0.6f}, {0.12f, 0.01f, 0.01f}, Euler(0, -28 * s, 10 * s), p.Accent, Glow);
        p.Box({0.08f * s, 0.38f, 0.34f}, {0.03f, 0.06f, 0.08f}, Roll(-20 * s), p.Accent, Glow);
    }
}

void Dragon(PetParts& p, bool winged)
{
    if (winged)
        for (const float s : Sides)
        {
            p.Box({0.2f * s, 0.36f, 0.06f}, {0.3f, 0.02f, 0.26f}, Euler(0, -10 * s, 32 * s), p.Dark);
            p.Box({0.33f * s, 0.44f, -0.02f}, {0.04f, 0.03f, 0.3f}, Euler(0, -10 * s, 32 * s), p.Accent, Glow);
        }
    DragonBody(p);
    DragonHead(p);
    // Sway(1) is about -0.105, which sets the tail tip in line with the last segment.
    p.Box({Sway(1), 0.2f, -0.6f}, {0.06f, 0.1f, 0.12f}, Pitch(20), p.Accent, Glow);
}

void ElixirVial(PetParts& p)
{
    p.Box({0, 0.235f, 0.48f}, {0.01f, 0.05f, 0.01f}, p.Dark);
    p.Prism({0, 0.16f, 0.48f}, 0.04f, 0.04f, 0.06f, 6, p.Accent, Glow);
    p.Prism({0, 0.14f, 0.48f}, 0.025f, 0.04f, 0.02f, 6, p.Accent, Glow);
    p.Box({0, 0.228f, 0.48f}, {0.03f, 0.02f, 0.03f}, 0x8A5A36);
    // The drops trail from the tail tip, so they use Sway(1) too; they shrink from 0.035 to 0.019
    // as they fall.
    for (int k = 0; k < 3; ++k)
        p.Box({Sway(1) + 0.03f * (k - 1), 0.14f - 0.04f * k, -0.7f - 0.04f * k}, Vec3(0.035f - 0.008f * k), OnCorner(), p.Accent, Glow);
    for (const float s : Sides)
        p.Box({0.095f * s, 0.42f, 0.35f}, {0.022f, 0.08f, 0.022f}, Euler(-40, 0, -38 * s), p.Accent, Glow);
}

}

void Reptile(PetParts& p)
{
    // Dragons must return before the plan is used, or they would get a lizard's body as well.
    if (p.Is("blossom.dragon", "hill.duskwyrm", "lab.elixirdragon"))
    {
        Dragon(p, !p.Is("blossom.dragon"));
        if (p.Is("lab.elixirdragon"))
            ElixirVial(p);
        return;
    }
    const ReptilePlan r(p);
    Legs(p, r);
    Body(p, r);
    p.Head = p.Box({0, r.HeadY, r.HeadZ}, {r.Toad ? 0.34f : 0.24f, 0.15f, 0.2f}, p.Body);
    FaceAndTail(p, r);
    if (!r.Shelled)
        BackSpots(p, r);
    // Runs last, since ornaments rely on what the earlier steps have set; Scutes, for one, needs
    // the Torso from Body.
    for (const auto& ornament : Ornaments)
        if (p.Is(ornament.Species))
            ornament.Add(p, r);
}

}
