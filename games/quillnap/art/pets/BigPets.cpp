/*
 * Builds the large four-legged pets, mostly out of boxes. Big is the entry: it reads the species
 * into a BigPlan, adds legs, torso, head and ears from shared measures, then what the Ornaments
 * table holds for the species, and last the tail. The steps write into one PetParts, which also
 * keeps the head and torso boxes. Many ornament positions are measured against the torso, which
 * spans y 0.32 to 0.94 and x -0.37 to 0.37, so resizing it means moving them too.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/art/pets/PetParts.h"

namespace Zuvo::Games::Quillnap::PetModels
{

namespace
{

struct BigPlan
{
    // Members are set in the order they are declared, not the order of this list, so Lion must
    // stay declared above HeadY, which reads it.
    explicit BigPlan(const PetParts& p)
        : Mammoth(p.Is("extinct.mammoth", "snow.mammoth")), Titan(p.Is("temple.titan", "crater.titan")), Gorilla(p.Is("temple.gorillaking")),
          Panda(p.Is("forest.mosspanda")), Lion(p.Is("special.sunlion")), HeadY(Lion ? 0.92f : 0.88f),
          Patch(p.Mutation == Mutation::Skeletal ? Hollow : Palette::Hex(0x2A2A2E))
    {
    }

    bool Mammoth, Titan, Gorilla, Panda, Lion;
    float HeadY;
    Color32 Patch;    ///< The dark parts of a panda.
};

void Legs(PetParts& p, const BigPlan& b)
{
    for (const float s : Sides)
        for (const float z : {0.3f, -0.38f})
        {
            const float x = b.Gorilla ? 0.27f * s : 0.24f * s, length = !b.Gorilla ? 0.34f : z > 0 ? 0.44f : 0.26f;
            // The gorilla's hind leg of 0.26 would stop short of the torso's underside at 0.32, so
            // the box is drawn at least 0.34 tall while the point given to LegOn stays at 0.26.
            const float top = std::max(length, 0.34f);    // in the body
            p.LegOn({x, length, z});
            p.Box({x, top / 2, z}, {0.22f, top, 0.22f}, b.Panda ? b.Patch : p.Dark);
            if (p.Is("forest.crystalbear") && z > 0)
                for (const int k : {-1, 0, 1})
                    p.Prism({x + 0.06f * k, 0.02f, z + 0.12f}, 0.025f, 0, 0.07f, 4, Pitch(70), p.Accent, Glow);
            p.LegOff();
        }
}

void SunMane(PetParts& p)
{
    // Centred on the lion's HeadY of 0.92, written out here, so the two must change together. The
    // slab ends at z = 0.63 and the head at 0.74, which leaves the face showing.
    p.Box({0, 0.92f, 0.48f}, {0.74f, 0.7f, 0.3f}, p.Accent);
    for (int k = 0; k < 8; ++k)
        p.Box(Vec3(0, 0.92f, 0.44f) + Roll(45 * k) * Vec3(0.42f, 0, 0), {0.12f, 0.12f, 0.06f}, Roll(45 * k), p.Accent, Glow);
}

void Head(PetParts& p, const BigPlan& b)
{
    p.Head = p.Box({0, b.HeadY, 0.52f}, {0.5f, 0.46f, 0.44f}, p.Body);
    p.Box({0, b.HeadY - 0.08f, 0.785f}, {0.24f, 0.18f, 0.1f}, b.Mammoth ? p.Body : p.Light);
    p.Box({0, b.HeadY - 0.03f, 0.84f}, {0.1f, 0.07f, 0.02f}, Eye);
    if (b.Titan || p.Is("graveyard.gravelord", "rift.voidking"))
    {
        // This branch sets EyeFrame itself, from the same point as the glowing eyes, so both move
        // together.
        const Vec3 eye(0.12f, b.HeadY + 0.08f, 0.747f);
        p.GlowingEyes(eye, {0.08f, 0.05f, 0.02f});
        p.EyeFrame = {eye, 0.07f};
    }
    else
        p.Eyes(0.12f, b.HeadY + 0.08f, 0.745f, 0.06f);
}

void Ear(PetParts& p, const BigPlan& b, float s)
{
    // The first match wins, and a species without a branch gets the plain ear at the end. Mammoths
    // get a tusk in the same call; s is -1 or 1 and mirrors x and roll.
    if (b.Mammoth)
    {
        p.Box({0.3f * s, b.HeadY, 0.5f}, {0.06f, 0.36f, 0.3f}, p.Dark);
        p.Box({0.12f * s, b.HeadY - 0.2f, 0.885f}, {0.06f, 0.06f, 0.3f}, Pitch(-25), Horn);
    }
    else if (p.Is("temple.titan"))
        p.Box({0.2f * s, b.HeadY + 0.27f, 0.5f}, {0.14f, 0.16f, 0.3f}, Roll(-8 * s), p.Light);
    else if (p.Is("crater.titan"))
        p.Box({0.2f * s, b.HeadY + 0.3f, 0.52f}, {0.1f, 0.24f, 0.1f}, Roll(-20 * s), Eye);
    else if (b.Gorilla)
        p.Box({0.27f * s, b.HeadY + 0.02f, 0.48f}, {0.06f, 0.1f, 0.08f}, p.Dark);
    else if (b.Panda)
        p.Box({0.2f * s, b.HeadY + 0.26f, 0.48f}, {0.15f, 0.15f, 0.09f}, b.Patch);
    else
        p.Box({0.2f * s, b.HeadY + 0.26f, 0.48f}, {0.14f, 0.14f, 0.08f}, p.Body);
}

void TrunkAndFringe(PetParts& p, const BigPlan& b)
{
    p.Box({0, b.HeadY - 0.3f, 0.825f}, {0.12f, 0.36f, 0.12f}, Pitch(-10), p.Body);
    // The strips hang to 0.27, below the torso's underside at 0.32. At 0.96 long they pass the
    // torso by 0.005 at both ends, so the end faces don't coincide.
    for (int i = 0; i < 4; ++i)
        p.Box({(i - 1.5f) * 0.17f, 0.33f, -0.05f}, {0.14f, 0.12f, 0.96f}, p.Dark);
}

void GrownMammoth(PetParts& p, const BigPlan& b)
{
    // The species has one table row, so the shared trunk and fringe are added from here.
    TrunkAndFringe(p, b);
    for (const float s : Sides)
    {
        // Carries on the tusk from Ear: that piece ends near z = 1.02, about 0.14 below HeadY, and
        // this steeper one starts there. Changing one means changing both.
        p.Box({0.125f * s, b.HeadY - 0.06f, 1.08f}, {0.05f, 0.05f, 0.2f}, Euler(-50, -12 * s, 0), Horn);
        for (int j = 0; j < 3; ++j)
            p.Box({0.375f * s, 0.4f, 0.3f * j - 0.36f}, {0.04f, 0.3f, 0.22f}, Roll(4 * s), p.Dark);
    }
    p.Box({0, b.HeadY + 0.26f, 0.46f}, {0.34f, 0.16f, 0.3f}, p.Body);
    p.Box({0, 0.98f, 0.18f}, {0.5f, 0.12f, 0.36f}, Pitch(-8), p.Dark);
}

void BarkAndMoss(PetParts& p, const BigPlan&)
{
    p.Ball({0.12f, 0.95f, -0.15f}, {0.36f, 0.12f, 0.4f}, p.Accent);
    p.Ball({-0.18f, 0.94f, 0.18f}, {0.26f, 0.1f, 0.26f}, p.Accent);
    for (int i = 0; i < 3; ++i)
        p.Box({0.375f, 0.62f, 0.25f * i - 0.3f}, {0.02f, 0.4f, 0.08f}, p.Dark);
}

void TitanCracks(PetParts& p, const BigPlan&)
{
    // Even steps land at x = 0.375 and odd ones at -0.375. Being 0.02 thick, they cut through the
    // torso's side at 0.37 and show a thin edge.
    for (int i = 0; i < 4; ++i)
        p.Box({i % 2 ? -0.375f : 0.375f, 0.5f + 0.08f * i, 0.18f * i - 0.3f}, {0.02f, 0.3f, 0.05f}, Roll(20), p.Accent, Glow);
    p.Box({0, 0.94f, -0.05f}, {0.5f, 0.02f, 0.08f}, Yaw(30), p.Accent, Glow);
}

void OvergrownTitan(PetParts& p, const BigPlan& b)
{
    constexpr uint32_t Moss = 0x6E9444;
    TitanCracks(p, b);
    // Tops out at 0.96, above the back crack's 0.95, so the moss covers the crack where they meet.
    p.Box({0.05f, 0.945f, -0.25f}, {0.46f, 0.03f, 0.36f}, Yaw(12), Moss);
    p.Box({-0.08f, b.HeadY + 0.24f, 0.44f}, {0.18f, 0.025f, 0.16f}, Moss);
    p.Box({0.06f, b.HeadY + 0.3f, 0.42f}, {0.02f, 0.1f, 0.02f}, 0x7FA84A);
}

void KingsCrown(PetParts& p, const BigPlan& b)
{
    p.Prism({0, b.HeadY + 0.22f, 0.5f}, 0.19f, 0.2f, 0.08f, 8, p.Accent);
    // Around gives a ring about the origin, so the spikes are moved by z = 0.5 to the band's
    // centre. They start 0.01 under the band's top, which hides the joint.
    for (int i = 0; i < 8; ++i)
        p.Prism(EggModels::Around(i * Pi / 4, 0.17f, b.HeadY + 0.29f) + Vec3(0, 0, 0.5f), 0.04f, 0, 0.12f, 4, p.Accent);
    p.Box({0, b.HeadY + 0.26f, 0.69f}, {0.06f, 0.06f, 0.03f}, Roll(45), 0xE8503A, Glow);
}

void VoidCrown(PetParts& p, const BigPlan& b)
{
    for (int i = -2; i <= 2; ++i)
    {
        // Makes a peak in the middle: i = 0 has rise 2 and height 0.30, while i = 2 has rise 0 and
        // height 0.16.
        const int rise = 2 - std::abs(i);
        p.Prism({0.11f * i, b.HeadY + 0.21f, 0.5f}, 0.05f, 0, 0.16f + 0.07f * rise, 4, Roll(-8 * i), p.Accent, Glow);
    }
    for (const float s : Sides)
        for (const int r : {0, 1})
            p.Box({0.375f * s, 0.56f + 0.14f * r, 0.26f * r - 0.2f}, {0.02f, 0.26f, 0.04f}, Roll(s * (15 + 20 * r)), p.Accent, Glow);
}

void PandaCoat(PetParts& p, const BigPlan& b)
{
    for (const float s : Sides)
        p.Box({0.12f * s, b.HeadY + 0.075f, 0.741f}, {0.12f, 0.14f, 0.012f}, Roll(18 * s), b.Patch);
    // 0.02 wider and taller than the torso, so this dark band wraps around it instead of vanishing
    // inside.
    p.Box({0, 0.63f, 0.31f}, {0.76f, 0.64f, 0.24f}, b.Patch);
    p.Ball({0.08f, 0.95f, -0.2f}, {0.42f, 0.1f, 0.46f}, p.Accent);
    p.Ball({-0.16f, 0.94f, 0.1f}, {0.26f, 0.08f, 0.26f}, p.Accent);
    p.Box({-0.06f, b.HeadY + 0.235f, 0.48f}, {0.2f, 0.03f, 0.18f}, p.Accent);
    p.Box({0.02f, b.HeadY + 0.3f, 0.48f}, {0.02f, 0.11f, 0.02f}, Palette::Shade(p.Accent, 0.8f));
    for (const float s : Sides)
        p.Box({0.02f + 0.035f * s, b.HeadY + 0.355f, 0.48f}, {0.06f, 0.012f, 0.03f}, Roll(25 * s), p.Accent);
    p.Prism({0.18f, 0.97f, -0.32f}, 0.02f, 0.02f, 0.06f, 6, 0xEDE6D6);
    p.Prism({0.18f, 1.03f, -0.32f}, 0.06f, 0.012f, 0.04f, 6, 0x9CF0FF, Glow);
}

void Crystals(PetParts& p, const BigPlan& b)
{
    for (int k = 0; k < 5; ++k)
    {
        const uint32_t h = ArtHash::Of(k, 3, 1777);
        const float x = 0.12f * ArtHash::Signed(h), height = 0.18f + 0.14f * ArtHash::Unit(h >> 8) + (k == 1 || k == 2 ? 0.08f : 0);
        // The roll follows x: 0.1 gives -9 degrees, so a crystal off the middle leans outward. Its
        // foot at 0.91 is sunk under the torso's top at 0.94, which hides the gap a tilt would
        // open.
        const Quat lean = Euler(18 * ArtHash::Signed(h >> 4) - 10, 90 * ArtHash::Unit(h >> 12), -90 * x);
        p.Prism({x, 0.91f, 0.25f - 0.15f * k}, 0.06f, 0, height, 5, lean, k % 2 ? p.Light : p.Accent, Glow);
    }
    for (const float s : Sides)
    {
        p.Prism({0.33f * s, 0.86f, 0.22f}, 0.05f, 0, 0.16f, 5, Roll(-50 * s), p.Accent, Glow);
        p.Prism({0.36f * s, 0.78f, 0.06f}, 0.04f, 0, 0.12f, 5, Euler(10, 0, -65 * s), p.Light, Glow);
    }
    p.Prism({0, b.HeadY + 0.2f, 0.685f}, 0.045f, 0, 0.12f, 5, Pitch(-25), p.Accent, Glow);
}

void GraveRegalia(PetParts& p, const BigPlan& b)
{
    constexpr uint32_t Stone = 0x8A8894, Cloak = 0x1E1A26, Iron = 0x2A2830;
    for (int i = -2; i <= 2; ++i)
    {
        const float height = 0.1f + 0.04f * (2 - std::abs(i)), foot = b.HeadY + 0.23f;
        p.Box({0.09f * i, foot + height / 2, 0.5f}, {0.07f, height, 0.04f}, Stone);
        // Rounds the slab's top: the radius is half the slab's width, and the prism, laid forward,
        // fills the same z from 0.48 to 0.52.
        p.Prism({0.09f * i, foot + height, 0.48f}, 0.035f, 0.035f, 0.04f, 6, Pitch(90), Stone);
    }
    p.Box({0, b.HeadY + 0.23f, 0.5f}, {0.48f, 0.04f, 0.1f}, Palette::Shade(Stone, 0.8f));
    p.Box({0, 0.97f, -0.1f}, {0.78f, 0.06f, 0.9f}, Cloak);
    for (const float s : Sides)
        for (int j = 0; j < 4; ++j)
            p.Box({0.385f * s, 0.72f - 0.06f * (j % 2), 0.24f * j - 0.42f}, {0.03f, 0.5f - 0.1f * (j % 2), 0.22f}, Roll(4 * s), Cloak);
    p.Box({0, 0.6f, 0.47f}, {0.012f, 0.12f, 0.012f}, Iron);
    p.Box({0, 0.5f, 0.47f}, {0.09f, 0.11f, 0.09f}, p.Accent, Glow);
    p.Box({0, 0.565f, 0.47f}, {0.11f, 0.02f, 0.11f}, Iron);
}

// A species without a row gets just the common body. Entries share one signature, so BarkAndMoss
// takes a plan it doesn't use.
constexpr struct
{
    std::string_view Species;
    void (*Add)(PetParts& p, const BigPlan& b);
} Ornaments[] = {
    {"snow.mammoth", TrunkAndFringe},      {"extinct.mammoth", GrownMammoth},     {"woods.barkbear", BarkAndMoss},
    {"crater.titan", TitanCracks},         {"temple.titan", OvergrownTitan},      {"temple.gorillaking", KingsCrown},
    {"rift.voidking", VoidCrown},          {"forest.mosspanda", PandaCoat},       {"forest.crystalbear", Crystals},
    {"graveyard.gravelord", GraveRegalia},
};

}

void Big(PetParts& p)
{
    const BigPlan b(p);
    Legs(p, b);
    p.Torso = p.Box({0, 0.63f, -0.05f}, {0.74f, 0.62f, 0.95f}, p.Body);
    if (b.Lion)
        SunMane(p);
    if (b.Gorilla)
        p.Box({0, 0.62f, 0.43f}, {0.5f, 0.42f, 0.06f}, p.Light);
    Head(p, b);
    for (const float s : Sides)
        Ear(p, b, s);
    // The search doesn't stop at a match, so two rows for one species would both apply.
    for (const auto& ornament : Ornaments)
        if (p.Is(ornament.Species))
            ornament.Add(p, b);
    if (b.Lion)
        p.Box({0, 0.7f, -0.62f}, {0.06f, 0.06f, 0.3f}, Pitch(-30), p.Body);
    else
        p.Box({0, 0.72f, -0.55f}, {0.12f, 0.12f, 0.1f}, p.Dark);
}

}
