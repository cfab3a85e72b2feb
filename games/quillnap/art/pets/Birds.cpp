/*
 * Builds the two-legged and winged pets. Bird sends the paper crane to its own builder; for the
 * others it works out a BirdPlan once and passes it to the steps for legs, body, face, crown,
 * wings and tail, then adds what the Ornaments table lists for the species. The steps place their
 * pieces relative to the plan's Y, HeadY, Face and Top, so one set of offsets fits short and tall
 * birds. Ornaments come last and several lay glowing pupils over eyes that Face has already drawn.
 */
#include "games/quillnap/art/pets/PetParts.h"

namespace Zuvo::Games::Quillnap::PetModels
{

namespace
{

/// The measures that tell a heron from a chick.
struct BirdPlan
{
    explicit BirdPlan(const PetParts& p);

    bool Bat, Owl, Heron, Phoenix, Dodo, Moa, Swan;
    float Leg = 0, Neck = 0;    ///< Length; 0 for most.
    Vec3 Torso{0.38f, 0.34f, 0.44f};
    // From here down the fields have no default and hold nothing usable until the end of the
    // constructor.
    float Y;                             ///< Height of the body's middle.
    float HeadY, HeadZ, HeadSize;
    float Face, Top;                     ///< z of its front, y of its crown.
};

BirdPlan::BirdPlan(const PetParts& p)
{
    Bat = p.Is("hill.emberbat", "rift.wispbat", "lab.teslabat", "crater.ashbat", "graveyard.batling", "manor.chandelierbat");
    Owl = p.Is("meadow.owlet", "snow.snowyowl", "rift.orbitowl", "graveyard.candleowl", "lab.potionowl");
    Heron = p.Is("lake.heron", "swamp.hexheron");
    Phoenix = p.Is("snow.icephoenix", "hill.sunphoenix");
    Dodo = p.Is("extinct.dodo");
    Moa = p.Is("extinct.moa");
    Swan = p.Is("lake.pearlswan");
    if (Heron)
        Leg = 0.22f, Neck = 0.3f;
    else if (Moa)
        Leg = 0.3f, Neck = 0.34f, Torso = {0.42f, 0.36f, 0.5f};
    else if (Dodo)
        Torso = {0.48f, 0.42f, 0.52f};
    else if (Swan)
        Neck = 0.32f;
    else if (p.Is("lake.gosling"))
        Neck = 0.14f;
    // The order matters, as each measure builds on those before it. A heron has Leg 0.22 and Neck
    // 0.3, so Y = 0.49, HeadY = 0.99, Face = 0.325 and Top = 1.11. A plain chick has neither, so Y
    // = 0.27, HeadY = 0.51, Face = 0.255 and Top = 0.63.
    Y = Leg + (Dodo ? 0.3f : 0.27f);
    HeadY = Y + (Neck > 0 ? Neck + 0.2f : 0.24f);
    HeadZ = Neck > 0 || Dodo ? 0.2f : 0.13f;
    HeadSize = Owl ? 0.3f : Dodo ? 0.28f : Moa ? 0.2f : 0.24f;
    // The extra 0.005 puts flat face parts just in front of the head's surface instead of in it.
    Face = HeadZ + HeadSize / 2 + 0.005f;
    Top = HeadY + HeadSize / 2;
}

void Legs(PetParts& p, const BirdPlan& b)
{
    const Color32 colour = p.Is("forest.songjay") ? Palette::Hex(0x3A3440) : Beak;
    const float width = b.Moa ? 0.07f : b.Dodo ? 0.06f : 0.04f;
    for (const float s : Sides)
    {
        // The point given to LegOn is the top of the leg box, which runs from the ground to b.Leg
        // + 0.12. The added 0.12 reaches into the body, so even birds with Leg = 0 have short
        // legs.
        p.LegOn({0.08f * s, b.Leg + 0.12f, 0.02f});
        p.Box({0.08f * s, b.Leg / 2 + 0.06f, 0.02f}, {width, b.Leg + 0.12f, width}, colour);
        p.Box({0.08f * s, 0.012f, 0.07f}, {0.09f, 0.024f, 0.11f}, colour);
        p.LegOff();
    }
}

void Body(PetParts& p, const BirdPlan& b)
{
    // With the default length of 0.44 the body ends at z = 0.22 and the belly below at about
    // 0.246, so a shallow patch shows. Scaling the belly from b.Torso keeps that true for the dodo
    // and moa.
    p.Torso = p.Ball({0, b.Y, 0}, b.Torso, p.Body);
    // The belly is a ball that shows in front of the other.
    if (p.Is("snow.penguin"))
        p.Ball({0, b.Y - 0.02f, 0.105f}, {0.29f, 0.31f, 0.28f}, White);
    else
        p.Ball({0, b.Y - 0.03f, 0.24f * b.Torso.z}, b.Torso * Vec3(0.74f, 0.84f, 0.64f), p.Light);
    const float neck = b.Moa ? 0.12f : 0.1f;
    // The neck runs from Y + 0.14 to Y + 0.14 + Neck. A 0.24 head on it starts at Y + Neck + 0.08,
    // so the two overlap by 0.06 and leave no gap.
    if (b.Neck > 0)
        p.Box({0, b.Y + 0.14f + b.Neck / 2, 0.16f}, {neck, b.Neck, neck}, p.Body);
    p.Head = p.Box({0, b.HeadY, b.HeadZ}, Vec3(b.HeadSize), p.Is("desert.vulture") ? p.Accent : p.Body);
}

void BeakOf(PetParts& p, const BirdPlan& b)
{
    // Owls and bats don't get here, since Face returns earlier for them. Depths are counted from
    // b.Face, so a beak follows the head's size.
    const float y = b.HeadY, z = b.Face;
    if (p.Is("meadow.duckling"))
        p.Box({0, y - 0.04f, z + 0.05f}, {0.14f, 0.04f, 0.12f}, p.Accent);
    else if (b.Heron)
        p.Box({0, y - 0.02f, z + 0.1f}, {0.04f, 0.04f, 0.22f}, Beak);
    else if (p.Is("desert.vulture"))
        p.Box({0, y - 0.03f, z + 0.04f}, {0.06f, 0.07f, 0.09f}, 0xE8D07A);
    else if (b.Dodo)
    {
        p.Box({0, y - 0.03f, z + 0.07f}, {0.12f, 0.1f, 0.15f}, p.Accent);
        p.Box({0, y - 0.08f, z + 0.14f}, {0.08f, 0.07f, 0.05f}, Pitch(25), Palette::Shade(p.Accent, 0.7f));
    }
    else if (b.Moa)
        p.Box({0, y - 0.03f, z + 0.04f}, {0.06f, 0.05f, 0.08f}, 0xC9B98A);
    else if (p.Is("forest.songjay"))
        p.Box({0, y - 0.035f, z + 0.045f}, {0.07f, 0.05f, 0.1f}, 0x2A2630);
    else
        p.Box({0, y - 0.04f, z + 0.04f}, {0.09f, 0.06f, 0.09f}, Beak);
}

void OwlFace(PetParts& p, const BirdPlan& b)
{
    for (const float s : Sides)
    {
        p.Box({0.07f * s, b.HeadY + 0.02f, b.Face}, {0.11f, 0.11f, 0.02f}, p.Is("snow.snowyowl") ? Palette::Hex(0xFFD24A) : White);
        // Set 0.012 further out so the pupil stands clear of the disc, whose front is at b.Face +
        // 0.01.
        p.Box({0.07f * s, b.HeadY + 0.02f, b.Face + 0.012f}, {0.05f, 0.06f, 0.01f}, Eye);
        p.Box({0.1f * s, b.Top + 0.04f, b.HeadZ}, {0.05f, 0.08f, 0.05f}, Roll(-15 * s), p.Accent);
    }
    p.Box({0, b.HeadY - 0.05f, b.Face + 0.02f}, {0.05f, 0.06f, 0.04f}, Beak);
    // Uses the same point as the pupil at x = 0.07, so the frame must follow if the pupils move.
    p.EyeFrame = {{0.07f, b.HeadY + 0.02f, b.Face + 0.012f}, 0.06f};
}

void BatFace(PetParts& p, const BirdPlan& b)
{
    p.Eyes(0.06f, b.HeadY + 0.02f, b.Face, 0.045f);
    for (const float s : Sides)
    {
        p.Prism({0.075f * s, b.HeadY + 0.11f, b.HeadZ}, 0.055f, 0, 0.15f, 4, Roll(-12 * s), p.Body);
        // The same tilt as the outer ear, but smaller and 0.02 further forward, so it shows as the
        // inside of the ear.
        p.Prism({0.075f * s, b.HeadY + 0.11f, b.HeadZ + 0.02f}, 0.035f, 0, 0.11f, 4, Roll(-12 * s), p.Accent);
    }
}

void Face(PetParts& p, const BirdPlan& b)
{
    // Owls and bats bring their own eyes, so they leave before the common eyes and beak are added.
    if (b.Owl)
        return OwlFace(p, b);
    if (b.Bat)
        return BatFace(p, b);
    p.Eyes(0.07f, b.HeadY + 0.03f, b.Face, 0.04f);
    BeakOf(p, b);
}

void Crown(PetParts& p, const BirdPlan& b)
{
    // Shared by the chick species below, whose tufts differ just in colour and glow.
    const Vec3 tuft(0, b.Top + 0.03f, b.HeadZ), tuftSize(0.03f, 0.07f, 0.03f);
    if (p.Is("meadow.goldhen"))
    {
        p.Box({0, b.Top + 0.04f, b.HeadZ}, {0.05f, 0.08f, 0.14f}, p.Accent);
        p.Box({0, b.HeadY - 0.12f, b.Face + 0.01f}, {0.05f, 0.07f, 0.03f}, p.Accent);
    }
    else if (p.Is("desert.vulture"))
        p.Ball({0, b.Y + 0.13f, 0.11f}, {0.4f, 0.13f, 0.36f}, 0xF1E6D8);
    else if (p.Is("meadow.chick"))
        p.Box(tuft, tuftSize, Pitch(-20), p.Body);
    else if (p.Is("hill.dawnchick", "hill.duskchick"))
        p.Box(tuft, tuftSize, Pitch(-20), p.Accent, Glow);
}

void Wing(PetParts& p, const BirdPlan& b, float s)
{
    // Two overlapping panels make a bent wing: the inner one rises by 24 degrees and the outer one
    // falls by 8. Both roll and x carry s, so the wings mirror each other.
    if (b.Bat)
    {
        p.Box({0.28f * s, b.Y + 0.06f, -0.02f}, {0.28f, 0.03f, 0.3f}, Roll(24 * s), p.Dark);
        p.Box({0.48f * s, b.Y + 0.1f, -0.05f}, {0.2f, 0.028f, 0.22f}, Euler(0, 12 * s, -8 * s), p.Dark);
        p.Box({0.29f * s, b.Y + 0.07f, 0.12f}, {0.3f, 0.04f, 0.03f}, Roll(24 * s), p.Body);
        if (p.Is("hill.emberbat"))
            p.Box({0.28f * s, b.Y + 0.06f, -0.17f}, {0.28f, 0.035f, 0.03f}, Roll(24 * s), p.Accent, Glow);
    }
    else if (p.Is("snow.penguin"))
        p.Box({0.2f * s, b.Y - 0.02f, 0}, {0.04f, 0.24f, 0.14f}, Roll(12 * s), p.Body);
    else if (b.Dodo)
        p.Box({0.25f * s, b.Y + 0.03f, -0.04f}, {0.05f, 0.12f, 0.15f}, Euler(-12, 0, -10 * s), p.Light);
    else if (p.Is("forest.songjay"))
    {
        p.Box({0.2f * s, b.Y + 0.01f, -0.03f}, {0.06f, 0.2f, 0.28f}, Pitch(-8), p.Dark);
        // The wing's outer face is at x = 0.23 and this stripe reaches 0.237, so it lies on the
        // surface.
        p.Box({0.232f * s, b.Y + 0.03f, -0.03f}, {0.01f, 0.035f, 0.26f}, Pitch(-8), p.Accent);
        p.Box({0.232f * s, b.Y - 0.03f, -0.035f}, {0.01f, 0.025f, 0.25f}, Pitch(-8), 0x22202A);
    }
    else if (!b.Moa)
        p.Box({0.2f * s, b.Y + 0.01f, -0.03f}, {0.06f, 0.2f, 0.28f}, Pitch(-8), p.Is("graveyard.cryptraven") ? p.Dark : p.Accent);
}

void Plumes(PetParts& p, const BirdPlan& b)
{
    // Reached from Tail for the swan and the phoenixes. They share the three fanned feathers,
    // which glow for a phoenix and are plainly lit for the swan.
    for (const int i : {-1, 0, 1})
        p.Box({0.06f * i, b.Y + (i == 0 ? 0.13f : 0.1f), -0.32f}, {0.05f, 0.04f, 0.3f}, Euler(32, 14 * i, 0), p.Accent, b.Phoenix ? Glow : Lit);
    if (b.Phoenix)
        p.Box({0, b.Top + 0.06f, b.HeadZ - 0.04f}, {0.03f, 0.12f, 0.08f}, Pitch(-25), p.Accent, Glow);
    // What follows is for the sun phoenix alone, so additions for both phoenixes belong above this
    // return.
    if (!p.Is("hill.sunphoenix"))
        return;
    for (const float s : Sides)
        for (const int k : {0, 1})
            p.Box({0.21f * s, b.Y + 0.14f + 0.05f * k, -0.06f - 0.08f * k}, {0.03f, 0.1f, 0.05f}, Euler(-20, 0, -15 * s),
                  k == 0 ? p.Accent : p.Light, Glow);
}

void Tail(PetParts& p, const BirdPlan& b)
{
    // Penguins and bats match no branch here and have no tail. The dodo's pitch also changes with
    // i, giving -35, -45 and -55 degrees, so its tuft looks uneven.
    if (b.Dodo)
        for (const int i : {-1, 0, 1})
            p.Box({0.05f * i, b.Y + (i == 0 ? 0.18f : 0.14f), -0.27f}, {0.05f, 0.14f, 0.05f}, Euler(-35 - 10 * (i + 1), 18 * i, 0), p.Light);
    else if (b.Moa)
    {
        // The outer feathers sit further forward, z = -0.06 against -0.18 in the middle, so the
        // row curves around the body.
        for (int i = -2; i <= 2; ++i)
            p.Box({0.08f * i, b.Y - 0.08f, 0.06f * std::abs(i) - 0.18f}, {0.07f, 0.2f, 0.07f}, Euler(15, 20 * i, 0), p.Accent);
        p.Box({0, b.Y + 0.02f, -0.29f}, {0.16f, 0.14f, 0.08f}, Pitch(35), p.Accent);
    }
    else if (b.Swan || b.Phoenix)
        Plumes(p, b);
    else if (!b.Bat && !p.Is("snow.penguin"))
        p.Box({0, b.Y + 0.07f, -0.24f}, {0.16f, 0.06f, 0.14f}, Pitch(30), p.Accent);
}

// What single species wear

void OrbitRing(PetParts& p, const BirdPlan& b)
{
    // The tilt is applied to positions as well as rotations, so the ring stays flat in its own
    // leaning plane.
    const Quat tilt = Roll(18);
    const Vec3 centre(0, b.Y, 0);
    // Ten pieces step by Pi / 5, or 36 degrees. The yaw runs the other way and adds a quarter
    // turn, which lays each piece along the ring instead of pointing outward.
    for (int i = 0; i < 10; ++i)
        p.Box(centre + tilt * EggModels::Around(i * Pi / 5, 0.3f), {0.12f, 0.015f, 0.04f}, tilt * Yaw(-36 * i - 90), p.Accent, Glow);
    p.Box(centre + tilt * Vec3(0.3f, 0.02f, 0), Vec3(0.05f), 0xFFF6C8, Glow);
    // Both offsets of 0.21 give a distance of 0.297 from the centre, so this bead sits on the 0.3
    // ring like the first.
    p.Box(centre + tilt * Vec3(-0.21f, 0.02f, -0.21f), Vec3(0.04f), 0x9FD8FF, Glow);
}

// Lies 0.012 in front of the eyes that BatFace placed at b.Face, at the same x and height, so the
// glow covers their middle.
void WispEyes(PetParts& p, const BirdPlan& b) { p.GlowingEyes({0.06f, b.HeadY + 0.02f, b.Face + 0.012f}, {0.03f, 0.03f, 0.01f}); }

void Wisp(PetParts& p, const BirdPlan& b)
{
    p.Ball({0, b.Y - 0.08f, 0.2f}, {0.1f, 0.12f, 0.09f}, p.Accent, Glow);
    WispEyes(p, b);
}

void HaloOver(PetParts& p, const BirdPlan& b) { p.Halo({0, b.Top + 0.07f, b.HeadZ}, 0.2f); }

void PotionAndGoggles(PetParts& p, const BirdPlan& b)
{
    p.Box({0, b.Y + 0.02f, 0.19f}, {0.36f, 0.03f, 0.02f}, Roll(38), p.Dark);
    // The flask is stacked without gaps: this part ends at Y - 0.01, the tapering shoulder goes on
    // to Y + 0.03, and the stopper starts there.
    p.Prism({0.05f, b.Y - 0.07f, 0.24f}, 0.045f, 0.045f, 0.06f, 6, p.Accent, Glow);
    p.Prism({0.05f, b.Y - 0.01f, 0.24f}, 0.045f, 0.015f, 0.04f, 6, p.Accent, Glow);
    p.Box({0.05f, b.Y + 0.045f, 0.24f}, {0.025f, 0.03f, 0.025f}, 0x8A5A36);
    for (const float s : Sides)
    {
        // Pitched by 90 degrees, the rim points forward and ends at b.Face, with the lens just in
        // front. It sits above the eyes, on the forehead.
        p.Prism({0.07f * s, b.Top - 0.045f, b.Face - 0.03f}, 0.045f, 0.045f, 0.03f, 8, Pitch(90), Brass);
        p.Box({0.07f * s, b.Top - 0.045f, b.Face + 0.004f}, {0.055f, 0.055f, 0.006f}, 0x9FE8FF, Glow);
    }
    // For the owl's head of 0.3 the radius is 0.171, and the flat sides lie 0.171 * cos(22.5) =
    // 0.158 out, past the head's half width of 0.15, so the strap shows.
    p.Prism({0, b.Top - 0.06f, b.HeadZ}, 0.57f * b.HeadSize, 0.57f * b.HeadSize, 0.025f, 8, Yaw(22.5f), p.Dark);
}

void TeslaCoils(PetParts& p, const BirdPlan& b)
{
    for (const float s : Sides)
    {
        p.Prism({0.3f * s, b.Y + 0.1f, -0.02f}, 0.03f, 0.022f, 0.12f, 6, Copper);
        for (int j = 0; j < 3; ++j)
            p.Prism({0.3f * s, b.Y + 0.12f + 0.035f * j, -0.02f}, 0.04f, 0.04f, 0.012f, 6, Brass);
        p.Box({0.3f * s, b.Y + 0.25f, -0.02f}, Vec3(0.055f), Euler(45, 45, 0), p.Accent, Glow);
    }
    for (int k = 0; k < 4; ++k)
    {
        // Samples the middle of four equal spans: 0.125, 0.375, 0.625, 0.875. They give x from
        // -0.225 to 0.225, and the sine lifts the inner two more, so the spark arches between the
        // coils at -0.3 and 0.3.
        const float t = (k + 0.5f) / 4;
        p.Box({0.6f * t - 0.3f, b.Y + 0.26f + 0.06f * std::sin(Pi * t), -0.02f}, {0.16f, 0.012f, 0.012f}, Roll(k % 2 ? -22 : 22), p.Accent, Glow);
    }
    WispEyes(p, b);
}

void SongCrest(PetParts& p, const BirdPlan& b)
{
    // Each feather is narrower, higher, further back and tilted more than the one before, which
    // makes a swept crest.
    for (int i = 0; i < 3; ++i)
        p.Box({0, b.Top + 0.03f + 0.02f * i, b.HeadZ - 0.04f - 0.05f * i}, {0.05f - 0.008f * i, 0.08f, 0.06f}, Pitch(-35 - 12 * i), p.Body);
    p.Box({0, b.HeadY - 0.05f, b.Face + 0.002f}, {0.16f, 0.08f, 0.012f}, p.Accent);
    // 0.012 wider than the head, so the band stands out by 0.006 on both sides.
    p.Box({0, b.HeadY - b.HeadSize / 2 + 0.04f, b.HeadZ + 0.02f}, {b.HeadSize + 0.012f, 0.025f, 0.8f * b.HeadSize}, 0x22202A);
    p.Note({0.12f, b.Top + 0.14f, b.HeadZ - 0.02f}, 0.09f, 0xBFF7E0);
}

void Fangs(PetParts& p, const BirdPlan& b)
{
    for (const float s : Sides)
    {
        p.Box({0.06f * s, b.HeadY + 0.02f, b.Face + 0.012f}, {0.032f, 0.032f, 0.01f}, p.Accent, Glow);
        p.Box({0.025f * s, b.HeadY - 0.06f, b.Face + 0.006f}, {0.014f, 0.03f, 0.012f}, White);
    }
}

void Chandelier(PetParts& p, const BirdPlan& b)
{
    constexpr float Wide = 0.2f;    // the candles stand around the belly
    // A species has one table row, so the fangs and glowing pupils shared with the batling are
    // added from here.
    Fangs(p, b);
    const Vec3 centre(0, b.Y - 0.2f, 0.02f);
    p.Box(centre + Vec3(0, 0.08f, 0), {0.012f, 0.12f, 0.012f}, Gold);
    // Neighbours on the ring are 2 * 0.2 * sin(22.5) = 0.153 apart, so pieces of 0.16 just overlap
    // and close it. A larger Wide needs longer pieces.
    for (int i = 0; i < 8; ++i)
        p.Box(centre + EggModels::Around(i * Pi / 4, Wide), {0.16f, 0.02f, 0.02f}, Yaw(90 - 45 * i), Gold);
    for (int k = 0; k < 3; ++k)
    {
        // A third of a turn apart, with a quarter turn added so that the first candle isn't at the
        // ring's starting angle.
        const Vec3 candle = centre + EggModels::Around(k * 2 * Pi / 3 + Pi / 2, Wide, 0.01f);
        p.Prism(candle, 0.02f, 0.018f, 0.05f, 6, 0xF2E8D0);
        p.Box(candle + Vec3(0, 0.07f, 0), Vec3(0.03f), OnCorner(), 0xFFD36E, Glow);
    }
}

void Candle(PetParts& p, const BirdPlan& b)
{
    p.Prism({0, b.Top, b.HeadZ - 0.01f}, 0.045f, 0.042f, 0.12f, 6, 0xF2E8D0);
    p.Box({0.04f, b.Top + 0.06f, b.HeadZ}, {0.016f, 0.07f, 0.016f}, 0xE8DCC0);
    p.Box({0, b.Top + 0.16f, b.HeadZ - 0.01f}, {0.035f, 0.06f, 0.035f}, Yaw(45), p.Accent, Glow);
    // Set at 0.02 and not the 0.012 of WispEyes, because OwlFace's pupils already reach b.Face +
    // 0.017 and would hide the glow.
    p.GlowingEyes({0.07f, b.HeadY + 0.02f, b.Face + 0.02f}, {0.03f, 0.035f, 0.01f});
}

void RavenPlumage(PetParts& p, const BirdPlan& b)
{
    for (const float s : Sides)
    {
        // Repeats the x and height that Face gives to Eyes for common birds, so a change there
        // must be made here too.
        p.Box({0.07f * s, b.HeadY + 0.03f, b.Face + 0.012f}, {0.028f, 0.028f, 0.01f}, p.Accent, Glow);
        p.Box({0.21f * s, b.Y - 0.07f, -0.08f}, {0.02f, 0.03f, 0.26f}, Pitch(-8), p.Accent, Glow);
    }
    for (int i = -2; i <= 2; ++i)
        p.Box({0.05f * i, b.HeadY - 0.12f, b.HeadZ - 0.04f}, {0.05f, 0.09f, 0.05f}, Euler(20, 20 * i, 0), p.Dark);
    for (const int i : {-1, 0, 1})
        p.Box({0.045f * i, b.Y + 0.05f, -0.34f}, {0.04f, 0.02f, 0.26f}, Euler(25, 10 * i, 0), p.Body);
}

void HexHat(PetParts& p, const BirdPlan& b)
{
    constexpr uint32_t Felt = 0x2A2232;
    p.Prism({0, b.Top, b.HeadZ}, 0.14f, 0.14f, 0.014f, 8, Felt);
    // The cone starts inside the 0.014 thick brim, so its tilt opens no gap at the foot.
    p.Prism({0, b.Top + 0.012f, b.HeadZ}, 0.08f, 0.012f, 0.22f, 8, Euler(-12, 0, 8), Felt);
    p.Prism({0, b.Top + 0.014f, b.HeadZ}, 0.085f, 0.08f, 0.025f, 8, p.Accent, Glow);
    // These marks lie on the wing's outer face at x = 0.23 and reach 0.236.
    for (const float s : Sides)
        for (const int k : {0, 1})
            p.Box({0.232f * s, b.Y + 0.02f - 0.05f * k, 0.08f * k - 0.06f}, {0.008f, 0.04f, 0.03f}, Roll(30 * k), p.Accent, Glow);
}

// Bird compares each row's name with the pet, and a species that isn't listed gets no extras.
constexpr struct
{
    std::string_view Species;
    void (*Add)(PetParts& p, const BirdPlan& b);
} Ornaments[] = {
    {"rift.orbitowl", OrbitRing},           {"rift.wispbat", Wisp},                 {"hill.halodove", HaloOver},
    {"lab.potionowl", PotionAndGoggles},    {"lab.teslabat", TeslaCoils},           {"forest.songjay", SongCrest},
    {"graveyard.batling", Fangs},           {"manor.chandelierbat", Chandelier},    {"graveyard.candleowl", Candle},
    {"graveyard.cryptraven", RavenPlumage}, {"swamp.hexheron", HexHat},
};

/// Folded out of paper.
void Crane(PetParts& p)
{
    p.Box({0, 0.2f, 0}, {0.2f, 0.2f, 0.36f}, Roll(45), p.Body);
    // Written by hand because the drawn box is rolled by 45 degrees: a 0.2 square on its edge is
    // 0.28 across, which is the size given here.
    p.Torso = {{0, 0.2f, 0}, {0.28f, 0.28f, 0.36f}};
    p.Box({0, 0.34f, 0}, {0.012f, 0.012f, 0.34f}, p.Dark);
    for (const float s : Sides)
    {
        p.Box({0.19f * s, 0.36f, -0.02f}, {0.32f, 0.014f, 0.3f}, Roll(38 * s), p.Body);
        // The same roll as the main panel keeps the tip in line with it. At 0.016 thick against
        // 0.014, its colour shows on both faces where they overlap.
        p.Box({0.33f * s, 0.47f, -0.04f}, {0.11f, 0.016f, 0.2f}, Roll(38 * s), p.Accent);
        p.Box({0.11f * s, 0.29f, -0.02f}, {0.012f, 0.012f, 0.28f}, Roll(38 * s), p.Dark);
    }
    // The neck climbs forward at 48 degrees and ends near y = 0.49, z = 0.35, inside the head
    // piece placed next.
    p.Box({0, 0.36f, 0.24f}, {0.04f, 0.04f, 0.34f}, Pitch(-48), p.Body);
    p.Box({0, 0.5f, 0.38f}, {0.045f, 0.05f, 0.12f}, Pitch(30), p.Accent);
    p.Head = {{0, 0.5f, 0.38f}, {0.06f, 0.06f, 0.12f}};
    p.Box({0, 0.34f, -0.24f}, {0.04f, 0.04f, 0.3f}, Pitch(46), p.Body);
    for (const float s : Sides)
        p.Box({0.024f * s, 0.515f, 0.38f}, {0.012f, 0.014f, 0.014f}, Eye);
    p.EyeFrame = {{0.024f, 0.515f, 0.385f}, 0.02f};
}

}

void Bird(PetParts& p)
{
    // The crane uses none of the common measures, so it leaves before a plan is made and sets
    // Torso, Head and EyeFrame itself.
    if (p.Is("blossom.papercrane"))
        return Crane(p);
    const BirdPlan b(p);
    // Bats skip the legs, which leaves the space under the body free; Chandelier hangs its ring
    // there.
    if (!b.Bat)
        Legs(p, b);
    Body(p, b);
    Face(p, b);
    Crown(p, b);
    for (const float s : Sides)
        Wing(p, b, s);
    Tail(p, b);
    for (const auto& ornament : Ornaments)
        if (p.Is(ornament.Species))
            ornament.Add(p, b);
}

}
