/*
 * Builds the small animals from a shared box body whose proportions and family come from a
 * SmallPlan. Small computes the plan once and hands it to each step: body, face, markings, ears,
 * tail and finally the ornament. Families choose the usual ears and tail, while tests for single
 * species carve out exceptions, so the order of those tests decides the outcome. The monkey is a
 * separate figure with fixed coordinates and skips the plan and the ornaments entirely.
 */
#include "games/quillnap/art/pets/SmallPets.h"

namespace Zuvo::Games::Quillnap::PetModels
{

// The family flags from Hare to Seal don't overlap, while GlowingEyes cuts across them. Some
// species, such as the badger, belong to no family and fall through to the default ears and tail.
// The measures at the end build on one another, so their order matters: Length gives HeadZ, which
// gives Face.
SmallPlan::SmallPlan(const PetParts& p)
{
    Hare = p.Is("meadow.bunny", "snow.hare", "forest.hornhare", "lab.zapbunny", "blossom.moonhare", "blossom.petalbunny", "hill.nighthare",
                "hill.sunhare");
    Fox = p.Is("rift.hollowwolf", "lab.voltwolf", "forest.twinklefox", "rift.cometfox", "blossom.kitsune", "meadow.foxkit", "snow.arcticfox",
               "desert.fennec");
    Cat = p.Is("desert.sandcat", "snow.frostlynx", "extinct.smilodon", "lab.boltcat", "hollow.witchcat", "graveyard.tombcat",
               "manor.portraitcat", "temple.templecat", "hill.featherlynx", "rift.nebulacat", "hill.shadelynx");
    Pup = p.Is("lab.slimepup", "ghost.echo", "temple.stonepup", "graveyard.bonepup", "extinct.thylacine", "manor.armorhound");
    Mouse = p.Is("lab.gearmouse", "manor.dustmouse");
    Masked = p.Is("woods.raccoon", "blossom.tanuki");
    Seal = p.Is("snow.sealpup");
    GlowingEyes = p.Is("rift.hollowwolf", "lab.voltwolf", "ghost.echo", "hill.shadelynx", "hollow.witchcat", "graveyard.tombcat");
    const bool isLong = p.Is("rift.hollowwolf", "lab.voltwolf", "lake.otter", "extinct.thylacine", "crater.obsidianhound");
    // The usual length of 0.44 gives HeadZ = 0.24, Face = 0.385 and Rear = -0.22; a long body of
    // 0.52 moves Face to 0.425 and Rear to -0.26.
    Length = isLong ? 0.52f : Seal ? 0.56f : p.Is("extinct.smilodon") ? 0.48f : 0.44f;
    Y = Seal ? 0.16f : 0.24f;
    HeadY = Y + 0.15f;
    HeadZ = Length / 2 + 0.02f;
    // The head box ends at HeadZ + 0.14, so Face floats 0.005 in front of it and details placed
    // there aren't buried.
    Face = HeadZ + 0.145f;
    Rear = -Length / 2;
}

namespace
{

void Body(PetParts& p, const SmallPlan& a)
{
    if (!a.Seal)
        for (const float s : Sides)
            for (const float z : {0.13f, -0.15f})
            {
                // Gives the hip, at the top of the leg box, before the box is drawn. LegOff
                // follows at once, so that nothing but this box falls between the two calls.
                p.LegOn({0.11f * s, 0.12f, z});
                p.Box({0.11f * s, 0.06f, z}, {0.08f, 0.12f, 0.08f}, p.Dark);
                p.LegOff();
            }
    // Centred at z = -0.02, so the body really ends 0.02 behind a.Rear. Its underside at 0.105
    // overlaps the legs, which reach 0.12.
    p.Torso = p.Box({0, a.Y, -0.02f}, {0.34f, 0.27f, a.Length}, p.Body);
    p.Box({0, a.Y - 0.07f, 0.02f}, {0.26f, 0.12f, 0.7f * a.Length}, p.Light);
    p.Head = p.Box({0, a.HeadY, a.HeadZ}, {0.3f, 0.28f, 0.28f}, p.Body);
}

void HoundFace(PetParts& p, const SmallPlan& a)
{
    p.Box({0, a.HeadY - 0.05f, a.Face + 0.07f}, {0.16f, 0.12f, 0.14f}, p.Body);
    p.GlowingEyes({0.07f, a.HeadY + 0.04f, a.Face + 0.002f}, {0.06f, 0.04f, 0.02f});
    for (int i = 0; i < 3; ++i)
        p.Box({0, a.Y + 0.16f, 0.12f - 0.14f * i}, {0.04f, 0.1f, 0.08f}, p.Accent, Glow);
    p.EyeFrame = {{0.07f, a.HeadY + 0.04f, a.Face + 0.002f}, 0.05f};
}

void Face(PetParts& p, const SmallPlan& a)
{
    if (p.Is("crater.obsidianhound"))
        return HoundFace(p, a);
    const Vec3 eye(0.075f, a.HeadY + 0.04f, a.Face);
    if (a.GlowingEyes)
    {
        // The glowing branch fills in EyeFrame itself, from the same shifted point it draws at, so
        // both must be changed together.
        const Vec3 shine = eye + Vec3(0, 0, 0.002f);
        p.GlowingEyes(shine, {0.06f, 0.035f, 0.02f});
        p.EyeFrame = {shine, 0.05f};
    }
    else
        p.Eyes(eye.x, eye.y, eye.z, 0.05f);
    const bool pale = p.Is("meadow.foxkit", "blossom.kitsune", "desert.fennec", "lake.otter", "woods.hedgehog", "woods.squirrel");
    // The wolf's dark muzzle is tested before the pale ones. Pale species get a muzzle 0.2 wide in
    // the accent colour, the rest 0.14 in the light one.
    p.Box({0, a.HeadY - 0.05f, a.Face + 0.01f}, {pale ? 0.2f : 0.14f, 0.09f, 0.04f}, p.Is("rift.hollowwolf") ? p.Dark : pale ? p.Accent : p.Light);
    p.Box({0, a.HeadY - 0.02f, a.Face + 0.035f}, {0.06f, 0.045f, 0.03f}, Eye);
}

void Markings(PetParts& p, const SmallPlan& a)
{
    // One marking at most, as the tests are chained. The mask is 0.31 wide on a head of 0.3, so it
    // wraps a little around both edges.
    if (a.Masked)
        p.Box({0, a.HeadY + 0.04f, a.Face - 0.004f}, {0.31f, 0.07f, 0.02f}, p.Is("blossom.tanuki") ? p.Dark : p.Accent);
    else if (p.Is("woods.badger"))
        p.Box({0, a.HeadY + 0.1f, a.HeadZ + 0.02f}, {0.08f, 0.1f, 0.3f}, p.Accent);
    else if (p.Is("lake.beaver"))
        p.Box({0, a.HeadY - 0.1f, a.Face + 0.02f}, {0.06f, 0.05f, 0.02f}, White);
}

bool Lynx(const PetParts& p) { return p.Is("snow.frostlynx", "hill.featherlynx", "hill.shadelynx"); }

void HareEar(PetParts& p, const SmallPlan& a, float s)
{
    const Quat turn = Euler(-8, 0, -6 * s);
    const bool tinted = p.Is("blossom.petalbunny", "hill.sunhare", "hill.nighthare");
    p.Box({0.08f * s, a.HeadY + 0.27f, a.HeadZ - 0.02f}, {0.07f, 0.28f, 0.05f}, turn, p.Body);
    // The ear is 0.05 deep and this panel sits 0.025 further forward, right on its front surface.
    // Both use the same turn, or the panel would cut into the ear.
    p.Box({0.08f * s, a.HeadY + 0.27f, a.HeadZ + 0.005f}, {0.035f, 0.2f, 0.01f}, turn, tinted ? p.Accent : Pink);
}

/// A small pyramid, dark or rosy inside.
void PointedEar(PetParts& p, const Vec3& base, float radius, float height, const Quat& turn, Color32 colour, Color32 inside)
{
    // The quarter turn by 45 degrees is applied before the lean, so the four-sided pyramid shows a
    // flat side to the front instead of an edge.
    const Quat flat = turn * Yaw(45);
    p.Prism(base, radius, 0, height, 4, flat, colour);
    // The inner pyramid is smaller but pushed forward: 0.35 + 0.68 is 1.03 radii, so just its
    // front breaks through the outer one. The offset goes through turn to follow the ear's lean.
    p.Prism(base + turn * Vec3(0, 0, 0.35f * radius), 0.68f * radius, 0, 0.75f * height, 4, flat, inside);
}

void FoxEar(PetParts& p, const SmallPlan& a, float s)
{
    const float size = p.Is("desert.fennec") ? 1.7f : 1;
    // Height grows by the full factor and radius by its square root, so the fennec's ears become
    // tall rather than bulky: 0.323 high with a radius of about 0.098.
    PointedEar(p, {0.1f * s, a.HeadY + 0.12f, a.HeadZ}, 0.075f * std::sqrt(size), 0.19f * size, Roll(-14 * s), p.Body,
               p.Is("blossom.kitsune") ? p.Accent : p.Dark);
}

void Ear(PetParts& p, const SmallPlan& a, float s)
{
    if (a.Seal)
        return;
    // Tested from the broad families down, with exceptions placed ahead of the family they belong
    // to. The echo is a pup too but has its own ears, and the thylacine is kept out of the pup
    // branch to get the plain upright ones.
    if (a.Hare)
        HareEar(p, a, s);
    else if (a.Fox)
        FoxEar(p, a, s);
    else if (p.Is("ghost.echo"))
        p.Box({0.16f * s, a.HeadY + 0.04f, a.HeadZ - 0.02f}, {0.06f, 0.18f, 0.1f}, Roll(18 * s), p.Body);
    else if (a.Mouse)
    {
        p.Prism({0.13f * s, a.HeadY + 0.17f, a.HeadZ - 0.045f}, 0.09f, 0.09f, 0.03f, 8, Pitch(90), p.Body);
        // Starts inside the outer disc and ends 0.005 in front of it, so the pink shows from the
        // front.
        p.Prism({0.13f * s, a.HeadY + 0.17f, a.HeadZ - 0.02f}, 0.06f, 0.06f, 0.01f, 8, Pitch(90), Pink);
    }
    else if (a.Cat)
    {
        PointedEar(p, {0.095f * s, a.HeadY + 0.12f, a.HeadZ}, 0.08f, 0.14f, Roll(-8 * s), p.Body, Pink);
        if (Lynx(p))
            p.Box({0.115f * s, a.HeadY + 0.27f, a.HeadZ}, {0.02f, 0.07f, 0.02f}, p.Accent);
    }
    else if (a.Pup && !p.Is("extinct.thylacine"))    // hanging down
        p.Box({0.165f * s, a.HeadY + 0.07f, a.HeadZ - 0.02f}, {0.05f, 0.17f, 0.11f}, Roll(10 * s), p.Dark);
    else
        p.Box({0.1f * s, a.HeadY + 0.16f, a.HeadZ}, {0.08f, 0.08f, 0.04f}, p.Body);
}

void BoltTail(PetParts& p, const SmallPlan& a)
{
    const Quat tilt = Pitch(-55);
    const Vec3 base(0, a.Y + 0.08f, a.Rear - 0.02f);
    // Places a prism at a distance along the tilted tail, so shaft, threads and bolt head stay on
    // one axis if the tilt changes.
    const auto ring = [&](float along, float radius, float height, Paint colour)
    {
        p.Prism(base + tilt * Vec3(0, along, 0), radius, radius, height, 6, tilt, colour);
    };
    ring(0, 0.03f, 0.3f, Steel);
    for (int i = 0; i < 4; ++i)
        ring(0.04f + 0.06f * i, 0.045f, 0.015f, Rivet);
    ring(0.3f, 0.06f, 0.05f, p.Accent);
}

void ThreeTails(PetParts& p, const SmallPlan& a)
{
    const Vec3 base(0, a.Y + 0.04f, a.Rear);
    for (const int i : {-1, 0, 1})
    {
        // The middle tail is raised by 45 degrees and the outer two by 35, spread 32 degrees to
        // each side, so they form a fan.
        const Vec3 way = Euler(35 + 10 * (1 - std::abs(i)), 32 * i, 0) * -Forward;
        // Centred 0.17 out and 0.3 long, the tail runs from 0.02 to 0.32. The tip starts at 0.31,
        // which hides the joint.
        p.Box(base + 0.17f * way, {0.12f, 0.12f, 0.3f}, LookRotation(way), p.Body);
        p.Box(base + 0.35f * way, {0.11f, 0.11f, 0.08f}, LookRotation(way), p.Accent);
    }
}

void Spines(PetParts& p, const SmallPlan& a)
{
    for (int i = 0; i < 25; ++i)
    {
        // Five rows of five: i % 5 is the column and i / 5 the row. As a row has an odd count, i %
        // 2 below colours the spines like a chessboard.
        const float x = 0.075f * (i % 5 - 2);
        // Outer spines sit lower and lean outwards: at x = 0.15 the drop is 0.06 and the roll -39
        // degrees, while the middle column stands at full height without roll.
        p.Prism({x, a.Y + 0.12f - 0.4f * std::abs(x), 0.09f - 0.075f * (i / 5)}, 0.045f, 0, 0.16f, 4, Euler(-32, 0, -260 * x),
                i % 2 ? p.Dark : p.Accent);
    }
}

void Flippers(PetParts& p, const SmallPlan& a)
{
    for (const float s : Sides)
        p.Box({0.2f * s, 0.06f, 0.08f}, {0.12f, 0.04f, 0.14f}, Yaw(25 * s), p.Accent);
    p.Box({0, 0.08f, a.Rear - 0.06f}, {0.24f, 0.04f, 0.1f}, p.Accent);
}

void Tail(PetParts& p, const SmallPlan& a)
{
    const auto tail = [&](float y, float z, const Vec3& size, float pitch, Paint colour) { p.Box({0, y, z}, size, Pitch(pitch), colour); };
    // The order matters here: the bolt cat, the kitsune and the thylacine also belong to families,
    // and would get the common tail if those were tested first. In the mouse's tail the height
    // grows with i squared and the pitch with i, so it curls upwards.
    if (a.Mouse)
        for (int i = 0; i < 4; ++i)
            tail(a.Y - 0.02f + 0.025f * i * i, a.Rear - 0.07f - 0.1f * i, {0.03f, 0.03f, 0.12f}, 22 * i, p.Light);
    else if (p.Is("extinct.thylacine"))
    {
        // Fixed z values that rely on the long body, which ends at z = -0.28. The two pieces
        // overlap it and each other by 0.02.
        tail(a.Y + 0.02f, -0.38f, {0.09f, 0.09f, 0.24f}, -6, p.Body);
        tail(a.Y + 0.04f, -0.58f, {0.05f, 0.05f, 0.2f}, -6, p.Body);
    }
    else if (p.Is("lab.boltcat"))
        BoltTail(p, a);
    else if (p.Is("blossom.kitsune"))
        ThreeTails(p, a);
    else if (a.Fox)
    {
        // Several fox ornaments are placed to continue this tail and repeat its angle or its end
        // point, so changes here have to be made there too.
        tail(a.Y + 0.1f, a.Rear - 0.14f, {0.14f, 0.14f, 0.32f}, 28, p.Body);
        tail(a.Y + 0.2f, a.Rear - 0.3f, {0.12f, 0.12f, 0.08f}, 28, p.Accent);
    }
    else if (p.Is("woods.squirrel"))
    {
        tail(a.Y + 0.22f, a.Rear - 0.08f, {0.15f, 0.42f, 0.14f}, 12, p.Body);
        tail(a.Y + 0.44f, a.Rear + 0.02f, {0.14f, 0.12f, 0.14f}, 12, p.Accent);
    }
    else if (a.Masked)
        for (int i = 0; i < 4; ++i)
            tail(a.Y + 0.04f + 0.04f * i, a.Rear - 0.06f - 0.08f * i, {0.12f, 0.12f, 0.08f}, 25,
                 i % 2 == 0 ? p.Body : p.Is("blossom.tanuki") ? p.Dark : p.Accent);
    else if (p.Is("woods.hedgehog"))
        Spines(p, a);
    else if (p.Is("lake.beaver"))
        tail(a.Y - 0.08f, a.Rear - 0.15f, {0.2f, 0.05f, 0.26f}, 0, p.Accent);
    else if (p.Is("lake.otter"))
        tail(a.Y - 0.05f, a.Rear - 0.15f, {0.08f, 0.07f, 0.3f}, -10, p.Body);
    else if (a.Seal)
        Flippers(p, a);
    else if (a.Cat)
    {
        tail(a.Y + 0.08f, a.Rear - 0.09f, {0.05f, 0.05f, 0.18f}, 25, p.Body);
        tail(a.Y + 0.2f, a.Rear - 0.16f, {0.05f, 0.2f, 0.05f}, -8, p.Body);
        tail(a.Y + 0.31f, a.Rear - 0.145f, {0.055f, 0.07f, 0.055f}, -8, p.Accent);
    }
    else if (a.Pup)
        tail(a.Y + 0.12f, a.Rear - 0.04f, {0.07f, 0.16f, 0.07f}, -25, p.Body);
    else
        p.Ball({0, a.Y + 0.06f, a.Rear - 0.05f}, Vec3(0.13f), p.Accent);
}

void Monkey(PetParts& p)
{
    p.Torso = p.Ball({0, 0.26f, -0.02f}, {0.3f, 0.32f, 0.26f}, p.Body);
    p.Box({0, 0.24f, 0.1f}, {0.17f, 0.2f, 0.05f}, p.Light);
    for (const float s : Sides)
    {
        p.Box({0.09f * s, 0.06f, 0.1f}, {0.09f, 0.09f, 0.2f}, p.Dark);
        p.Box({0.18f * s, 0.2f, 0.06f}, {0.06f, 0.34f, 0.06f}, Euler(-8, 0, 6 * s), p.Body);
        p.Box({0.19f * s, 0.03f, 0.09f}, {0.08f, 0.05f, 0.09f}, p.Dark);
    }
    p.Head = p.Box({0, 0.5f, 0.02f}, {0.26f, 0.24f, 0.22f}, p.Body);
    p.Box({0, 0.48f, 0.125f}, {0.19f, 0.16f, 0.04f}, p.Light);
    p.Eyes(0.05f, 0.52f, 0.147f, 0.04f);
    p.Box({0, 0.44f, 0.15f}, {0.07f, 0.025f, 0.02f}, Eye);
    for (const float s : Sides)
        p.Box({0.15f * s, 0.51f, 0.02f}, {0.04f, 0.08f, 0.07f}, p.Light);
    // Three boxes form a hook: one leaves the body, one climbs and one turns forward again.
    p.Box({0, 0.14f, -0.19f}, {0.04f, 0.04f, 0.16f}, Pitch(20), p.Body);
    p.Box({0, 0.25f, -0.27f}, {0.04f, 0.18f, 0.04f}, p.Body);
    p.Box({0, 0.35f, -0.23f}, {0.04f, 0.04f, 0.1f}, p.Body);
    p.Box({0, 0.28f, -0.02f}, {0.32f, 0.025f, 0.28f}, Roll(25), p.Accent);
    for (int i = 0; i < 3; ++i)
        p.Box({0.14f * i - 0.14f, 0.32f - 0.05f * i, 0.11f}, {0.05f, 0.012f, 0.035f}, Euler(0, 40 * i, 30), p.Accent);
}

}

void Small(PetParts& p)
{
    // Returns before the plan is made, so giving this species a table ornament would have no
    // effect.
    if (p.Is("temple.vinemonkey"))
        return Monkey(p);
    const SmallPlan a(p);
    Body(p, a);
    Face(p, a);
    Markings(p, a);
    for (const float s : Sides)
        Ear(p, a, s);
    Tail(p, a);
    Adorn(p, a);
}

}
