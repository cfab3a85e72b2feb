/*
 * Builds the hoofed pets, from lambs and deer to steeds, a boarlet and a bull, on one common
 * skeleton. Hoofed first works out a HoofedPlan, which turns the species into flags, leg and neck
 * lengths and two heights; the part functions then place their boxes relative to that plan. Legs,
 * body, coat, neck, head and tail come from shared code with species checks, while rarer horns and
 * gear are looked up in two tables.
 */
#include "games/quillnap/art/DimensionModels.h"
#include "games/quillnap/art/pets/PetParts.h"

namespace Zuvo::Games::Quillnap::PetModels
{

namespace
{

constexpr float LegRows[] = {0.2f, -0.22f};    ///< z of the front and back legs.

// Measurements and traits of one species, worked out once so that the part functions agree on
// them. The members have no defaults, so the constructor must set each of them.
struct HoofedPlan
{
    explicit HoofedPlan(const PetParts& p);

    bool Steed, Stag, Woolly, Antlers, Headless, Boar;
    float Leg, Neck;
    float Y, HeadY;    ///< Heights of the middle of body and head.
};

HoofedPlan::HoofedPlan(const PetParts& p)
{
    Headless = p.Is("hollow.headlesshorse");
    // Needs Headless from the line above, as Antlers below needs Stag; keep these assignments in
    // order.
    Steed = Headless || p.Is("hill.skysteed", "hill.cindersteed", "swamp.mirehorse");
    Stag = p.Is("hill.lightstag", "rift.quasarstag", "forest.elderstag", "special.moonstag");
    Woolly = p.Is("meadow.lamb", "hill.glowlamb", "hill.ashlamb");
    Antlers = Stag || p.Is("blossom.deer", "woods.mossdeer");
    Boar = p.Is("woods.boarlet");
    // The first match wins: boar, steed, antlered or horned, then the rest. A lamb falls through
    // to 0.32.
    Leg = Boar ? 0.2f : Steed ? 0.42f : Antlers || p.Is("hill.hornstag") ? 0.38f : 0.32f;
    Neck = p.Is("desert.camelcalf") ? 0.32f : Steed ? 0.27f : Boar ? 0.06f : 0.2f;
    // 0.16 is half the height of the body box, so the belly rests on the tops of the legs. A steed
    // gets Y 0.42 + 0.16 = 0.58 and HeadY 0.58 + 0.16 + 0.27 = 1.01.
    Y = Leg + 0.16f;
    HeadY = Y + 0.16f + Neck;
}

void Legs(PetParts& p, const HoofedPlan& h)
{
    const bool embers = p.Is("hill.cindersteed");
    for (const float s : Sides)
        for (const float z : LegRows)
        {
            // The point given is the top of the leg, where it meets the belly; leg and hoof are
            // both added before LegOff.
            p.LegOn({0.12f * s, h.Leg, z});
            p.Box({0.12f * s, h.Leg / 2, z}, {0.09f, h.Leg, 0.09f}, p.Is("meadow.lamb") ? p.Accent : p.Dark);
            p.Box({0.12f * s, 0.025f, z + 0.01f}, {0.1f, 0.05f, 0.11f}, embers ? p.Accent : Palette::Shade(p.Dark, 0.6f), embers ? Glow : Lit);
            p.LegOff();
        }
}

void Wool(PetParts& p, const HoofedPlan& h)
{
    // Integer arithmetic makes two columns and three rows: i % 2 picks the side, i / 2 the row.
    // For i = 3 the upper tuft sits at x 0.1 and z -0.02.
    for (int i = 0; i < 6; ++i)
    {
        // True for i = 1 and i = 4, which are tufts on opposite sides, one at the back and one at
        // the front.
        const bool glows = p.Is("hill.glowlamb") && i % 3 == 1;
        p.Ball({0.2f * (i % 2 - 0.5f), h.Y + 0.1f, 0.2f * (i / 2) - 0.22f}, {0.3f, 0.26f, 0.29f}, glows ? p.Accent : p.Light, glows ? Glow : Lit);
        p.Ball({0.34f * (i % 2 - 0.5f), h.Y - 0.06f, 0.2f * (i / 2) - 0.22f}, {0.16f, 0.24f, 0.24f}, p.Light);
    }
    p.Ball({0, h.HeadY + 0.13f, 0.33f}, {0.2f, 0.13f, 0.2f}, p.Light);
    if (p.Is("hill.ashlamb"))
        for (const int i : {-1, 0, 1})
            p.Box({0.11f * i, h.Y + 0.225f, 0.19f * (i + 1) - 0.2f}, Vec3(0.05f), OnCorner(), p.Accent, Glow);
}

void Coat(PetParts& p, const HoofedPlan& h)
{
    // At most one coat is added. The loops stand without braces between the else branches, so an
    // if without an else inside such a loop would catch the next else for itself.
    if (h.Woolly)
        Wool(p, h);
    else if (p.Is("desert.camelcalf"))
        p.Ball({0, h.Y + 0.2f, -0.04f}, {0.26f, 0.2f, 0.3f}, p.Body);
    else if (p.Is("woods.boarlet"))
        for (const int i : {-1, 0, 1})
            p.Box({0.08f * i, h.Y + 0.165f, -0.02f}, {0.035f, 0.01f, 0.56f}, p.Accent);
    else if (p.Is("blossom.deer"))
        for (int i = 0; i < 5; ++i)
            p.Box({i % 2 ? 0.08f : -0.08f, h.Y + 0.162f, 0.18f - 0.09f * i}, {0.05f, 0.01f, 0.05f}, p.Light);
}

void PumpkinHead(PetParts& p, const HoofedPlan& h)
{
    // Three glowing tongues rise from the neck, the middle one 0.03 further forward, and they fill
    // the gap below the pumpkin.
    for (const int i : {-1, 0, 1})
        p.Box({0.04f * i, h.HeadY - 0.08f + 0.05f * (i + 1), 0.28f + (i == 0 ? 0.03f : 0)}, {0.07f, 0.12f - 0.02f * (i + 1), 0.07f},
              Euler(-10, 0, 12 * i),
              i == 0 ? p.Light : p.Accent, Glow);
    DimensionModels::Pumpkin(p.Mesh, {0, h.HeadY + 0.1f, 0.4f}, 0.22f, NoRotation, DimensionModels::JackOLantern);
    // Written by hand to match the pumpkin: its centre is half the height, 0.085, above the base
    // at HeadY + 0.1. MutationDress places its parts by this frame and the next one, so all three
    // must move together.
    p.Head = {{0, h.HeadY + 0.185f, 0.4f}, {0.22f, 0.17f, 0.22f}};
    p.EyeFrame = {{0.05f, h.HeadY + 0.21f, 0.51f}, 0.04f};
}

void Snout(PetParts& p, const HoofedPlan& h)
{
    // The muzzle made in Head ends at z 0.61. This plate begins there and the nostrils stand out
    // of it by 0.004.
    p.Box({0, h.HeadY - 0.04f, 0.615f}, {0.12f, 0.08f, 0.01f}, Pink);
    for (const float s : Sides)
    {
        p.Box({0.03f * s, h.HeadY - 0.04f, 0.621f}, {0.025f, 0.03f, 0.006f}, Eye);
        p.Prism({0.095f * s, h.HeadY - 0.09f, 0.57f}, 0.02f, 0, 0.09f, 4, Roll(-15 * s), Horn);
    }
}

void Head(PetParts& p, const HoofedPlan& h)
{
    const Color32 face = p.Is("meadow.lamb") ? p.Accent : p.Body;
    p.Head = p.Box({0, h.HeadY, 0.38f}, {0.24f, 0.24f, 0.3f}, face);
    p.Box({0, h.HeadY - 0.04f, 0.56f}, {0.17f, 0.14f, 0.1f}, h.Boar ? p.Accent : p.Light);
    if (h.Boar)
        Snout(p, h);
    for (const float s : Sides)
    {
        // The eyes sit on the sides of the head, not on its front: the head ends at x 0.12 and the
        // eye reaches to 0.132.
        p.Box({0.122f * s, h.HeadY + 0.04f, 0.44f}, {0.02f, 0.05f, 0.05f}, Eye);
        if (h.Steed || h.Boar)
            p.Prism({0.08f * s, h.HeadY + 0.1f, 0.31f}, 0.05f, 0, 0.14f, 4, Roll(-10 * s), face);
        else
            p.Box({0.15f * s, h.HeadY + 0.1f, 0.32f}, {0.1f, 0.05f, 0.08f}, Roll(-20 * s), face);
    }
    // Holds the eye on the positive side; the other one is found by flipping x.
    p.EyeFrame = {{0.125f, h.HeadY + 0.04f, 0.44f}, 0.05f};
}

void Antlers(PetParts& p, const HoofedPlan& h)
{
    const bool deer = p.Is("blossom.deer");
    // The blossom deer has dark antlers because its accent colour goes to the gems that hang on
    // them.
    const Color32 colour = deer ? p.Dark : p.Accent;
    const int slot = h.Stag ? Glow : Lit;
    for (const float s : Sides)
    {
        p.Box({0.08f * s, h.HeadY + 0.24f, 0.34f}, {0.035f, 0.26f, 0.035f}, Roll(-18 * s), colour, slot);
        p.Box({0.16f * s, h.HeadY + 0.36f, 0.34f}, {0.12f, 0.03f, 0.03f}, Roll(30 * s), colour, slot);
        p.Box({0.12f * s, h.HeadY + 0.42f, 0.3f}, {0.03f, 0.14f, 0.03f}, Euler(-15, 0, -10 * s), colour, slot);
        // The branches above are shared by all antlered species; the gems are for the blossom deer
        // alone.
        if (!deer)
            continue;
        p.Gem({0.21f * s, h.HeadY + 0.39f, 0.34f}, 0.07f, p.Accent);
        p.Gem({0.13f * s, h.HeadY + 0.5f, 0.28f}, 0.06f, p.Accent);
        p.Gem({0.1f * s, h.HeadY + 0.3f, 0.36f}, 0.05f, 0xFBD6E3);
    }
}

void RamHorns(PetParts& p, const HoofedPlan& h)
{
    for (const float s : Sides)
    {
        p.Box({0.15f * s, h.HeadY + 0.08f, 0.36f}, {0.08f, 0.14f, 0.14f}, Pitch(20), p.Accent, Glow);
        p.Box({0.17f * s, h.HeadY - 0.04f, 0.42f}, {0.06f, 0.1f, 0.08f}, Pitch(-30), p.Accent, Glow);
    }
}

void SweptHorns(PetParts& p, const HoofedPlan& h)
{
    // The pieces climb from 0.2 to 0.4 above HeadY while z falls from 0.3 to 0.06, which bends the
    // horn backwards.
    for (const float s : Sides)
    {
        p.Box({0.09f * s, h.HeadY + 0.2f, 0.3f}, {0.045f, 0.2f, 0.045f}, Euler(-25, 0, -14 * s), p.Dark);
        p.Box({0.12f * s, h.HeadY + 0.34f, 0.18f}, {0.04f, 0.17f, 0.04f}, Euler(-55, 0, -8 * s), p.Dark);
        p.Box({0.13f * s, h.HeadY + 0.4f, 0.06f}, {0.035f, 0.035f, 0.07f}, Pitch(-30), p.Accent, Glow);
    }
}

void Stars(PetParts& p, const HoofedPlan& h)
{
    // The head's front is at z 0.53, so the mark is half sunk into it and stands out by 0.008.
    p.Box({0, h.HeadY + 0.06f, 0.532f}, {0.06f, 0.06f, 0.012f}, Roll(45), p.Accent, Glow);
    for (int i = 0; i < 4; ++i)
        p.Box({i % 2 ? 0.08f : -0.08f, h.Y + 0.165f, 0.18f - 0.12f * i}, {0.03f, 0.01f, 0.03f}, Yaw(45), p.Accent, Glow);
}

void SkyWings(PetParts& p, const HoofedPlan& h)
{
    for (const float s : Sides)
    {
        p.Box({0.24f * s, h.Y + 0.2f, 0.02f}, {0.06f, 0.24f, 0.3f}, Euler(-20, 0, -35 * s), White);
        p.Box({0.33f * s, h.Y + 0.33f, -0.06f}, {0.05f, 0.16f, 0.22f}, Euler(-30, 0, -45 * s), p.Light);
    }
}

void Mud(PetParts& p, const HoofedPlan& h)
{
    // Sleeves of 0.105 around legs of 0.09, reaching from 0.03 to 0.15 above the ground.
    for (const float s : Sides)
        for (const float z : LegRows)
            p.Box({0.12f * s, 0.09f, z}, {0.105f, 0.12f, 0.105f}, Palette::Shade(p.Body, 0.6f));
    for (const int i : {-1, 0, 1})
        p.Box({0.1f * i, h.Y - 0.2f, 0.12f * (i + 1) - 0.15f}, {0.03f, 0.05f, 0.03f}, p.Accent, Glow);
}

void FireHoovesAndSaddle(PetParts& p, const HoofedPlan& h)
{
    // Shells around the hooves made in Legs, with the same x and z but slightly larger in each
    // direction: 0.105 against 0.1 in width. If the hoof box grows, these have to grow too, or the
    // glow vanishes inside it.
    for (const float s : Sides)
        for (const float z : LegRows)
            p.Box({0.12f * s, 0.026f, z + 0.01f}, {0.105f, 0.054f, 0.115f}, p.Accent, Glow);
    p.Box({0, h.Y + 0.165f, -0.02f}, {0.34f, 0.03f, 0.26f}, 0x5A1E2E);
    p.Box({0, h.Y + 0.18f, -0.02f}, {0.36f, 0.012f, 0.03f}, Gold);
}

void ManeAndTail(PetParts& p, const HoofedPlan& h)
{
    // A species that isn't a steed gets just a short tail and leaves before the mane.
    if (!h.Steed)
    {
        p.Box({0, h.Y + 0.08f, -0.36f}, {0.06f, 0.14f, 0.05f}, Pitch(20), p.Is("meadow.lamb", "blossom.deer") ? p.Light : p.Dark);
        return;
    }
    const int slot = p.Is("hill.skysteed") ? Lit : Glow;
    for (int i = 0; i < 4; ++i)
        p.Box({0, h.Y + 0.2f + 0.08f * i, 0.15f + 0.025f * i}, {0.06f, 0.11f, 0.1f}, Pitch(15), p.Accent, slot);
    // This tuft belongs on the ordinary head, so the horse with the pumpkin goes without it.
    if (!h.Headless)
        p.Box({0, h.HeadY + 0.13f, 0.3f}, {0.05f, 0.07f, 0.1f}, p.Accent, slot);
    p.Box({0, h.Y - 0.02f, -0.42f}, {0.07f, 0.26f, 0.07f}, Pitch(25), p.Accent, slot);
}

void Pistons(PetParts& p, const HoofedPlan& h)
{
    for (const float s : Sides)
    {
        p.Box({0.15f * s, h.HeadY + 0.1f, 0.34f}, {0.14f, 0.05f, 0.05f}, Roll(15 * s), Steel);
        p.Box({0.23f * s, h.HeadY + 0.16f, 0.33f}, {0.045f, 0.12f, 0.045f}, Roll(-20 * s), Steel);
        // The cylinder starts at z -0.1 and is 0.2 long, so the thinner rod on the next line
        // begins where it ends.
        p.Prism({0.2f * s, h.Y - 0.02f, -0.1f}, 0.05f, 0.05f, 0.2f, 6, Pitch(90), Steel);
        p.Prism({0.2f * s, h.Y - 0.02f, 0.1f}, 0.025f, 0.025f, 0.14f, 6, Pitch(90), Rivet);
        p.Prism({0.09f * s, h.Y + 0.16f, -0.18f}, 0.04f, 0.045f, 0.14f, 6, 0x3A3F46);
        // The pipe ends at h.Y + 0.3. The glowing disc lies 0.002 higher so that the two faces
        // don't share a plane and flicker.
        p.Disc({0.09f * s, h.Y + 0.302f, -0.18f}, 0.034f, 0.034f, 6, p.Accent, Glow);
    }
    p.Prism({0, h.HeadY - 0.11f, 0.62f}, 0.045f, 0.045f, 0.012f, 8, Pitch(90), p.Accent);
}

void FlankFlower(PetParts& p, const Vec3& at, float s)
{
    p.Box(at, {0.03f, 0.03f, 0.006f}, Euler(0, 90 * s, 45), p.Accent, Glow);
    // The petals are 120 degrees apart, at 30, 150 and 270. Each is pushed 0.06 along its own up
    // direction, so it points away from the centre.
    for (int j = 0; j < 3; ++j)
    {
        const Quat petal = Euler(0, 90 * s, 120 * j + 30);
        p.Box(at + petal * Vec3(0, 0.06f, 0), {0.012f, 0.04f, 0.006f}, petal, p.Accent, Glow);
    }
}

void ForestCrown(PetParts& p, const HoofedPlan& h)
{
    constexpr uint32_t Moss = 0x5E8A3A;
    for (const float s : Sides)
    {
        // These twigs and the hanging moss are placed to fit the branches from Antlers, which
        // Hoofed has already added for this species.
        p.Box({0.21f * s, h.HeadY + 0.47f, 0.31f}, {0.025f, 0.13f, 0.025f}, Euler(-10, 0, -36 * s), p.Accent, Glow);
        p.Box({0.2f * s, h.HeadY + 0.33f, 0.41f}, {0.022f, 0.022f, 0.12f}, Pitch(-25), p.Accent, Glow);
        p.Box({0.06f * s, h.HeadY + 0.5f, 0.26f}, {0.022f, 0.1f, 0.022f}, Euler(-30, 0, 12 * s), p.Accent, Glow);
        p.Box({0.13f * s, h.HeadY + 0.3f, 0.33f}, {0.016f, 0.1f, 0.016f}, Moss);
        p.Box({0.2f * s, h.HeadY + 0.28f, 0.33f}, {0.016f, 0.13f, 0.016f}, Moss);
        FlankFlower(p, {0.192f * s, h.Y + 0.02f, -0.06f}, s);
    }
    p.Prism({-0.15f, h.HeadY + 0.35f, 0.34f}, 0.012f, 0.012f, 0.04f, 6, 0xEDE6D6);
    // The cap starts 0.01 below the top of the stem, so no gap shows between them.
    p.Prism({-0.15f, h.HeadY + 0.38f, 0.34f}, 0.04f, 0.008f, 0.03f, 6, 0x9CF0FF, Glow);
    for (int i = 0; i < 4; ++i)
        p.Box({0, h.Y + 0.2f + 0.07f * i, 0.15f + 0.025f * i}, {0.08f, 0.1f, 0.09f}, Pitch(15), Moss);
    p.Box({0, h.HeadY - 0.13f, 0.48f}, {0.09f, 0.1f, 0.06f}, Pitch(10), Moss);
}

// The struct has no name, so both tables are declared in one statement to share it. A new entry
// needs a function with exactly this signature.
constexpr struct
{
    std::string_view Species;
    void (*Add)(PetParts& p, const HoofedPlan& h);
} Horns[] = {{"crater.cinderram", RamHorns}, {"hill.hornstag", SweptHorns}, {"rift.quasarstag", Stars}},
  Gear[] = {{"swamp.mirehorse", Mud},
            {"hollow.headlesshorse", FireHoovesAndSaddle},
            {"hill.skysteed", SkyWings},
            {"lab.pistonbull", Pistons},
            {"forest.elderstag", ForestCrown}};

}

void Hoofed(PetParts& p)
{
    const HoofedPlan h(p);
    Legs(p, h);
    p.Torso = p.Box({0, h.Y, -0.02f}, {0.38f, 0.32f, 0.62f}, p.Body);
    Coat(p, h);
    // The ends are hidden: before the tilt the box begins at h.Y + 0.06, inside the body, and ends
    // 0.02 below the middle of the head.
    p.Box({0, h.Y + 0.1f + h.Neck / 2, 0.27f}, {0.16f, h.Neck + 0.08f, 0.16f}, Pitch(15), p.Body);
    if (h.Headless)
        PumpkinHead(p, h);
    else
        Head(p, h);
    if (h.Antlers)
        Antlers(p, h);
    // The search doesn't stop at a match, so a species entered twice would get both additions.
    // Horns here come on top of the antlers, as with the quasar stag.
    for (const auto& horns : Horns)
        if (p.Is(horns.Species))
            horns.Add(p, h);
    ManeAndTail(p, h);
    for (const auto& gear : Gear)
        if (p.Is(gear.Species))
            gear.Add(p, h);
}

}
