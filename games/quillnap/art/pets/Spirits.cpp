/*
 * Builds legless pets with a round body out of balls, boxes and prisms added to a PetParts. Spirit
 * is the way in: one species gets a shape of its own from Jelly, the others share Body, sized by
 * SizeOf, and the Ornaments table then adds what the species wears. Body and Jelly both set Torso
 * and Head, and the face is stuck onto that torso, so the ball has to exist before its stickers.
 * Measures multiplied by k are meant for a body of scale 1; where k is left out, the number is
 * final.
 */
#include "games/quillnap/art/pets/PetParts.h"

namespace Zuvo::Games::Quillnap::PetModels
{

namespace
{

// The first match wins, and a species that isn't named here has scale 1. Ornaments that ignore
// their scale depend on that.
float SizeOf(const PetParts& p)
{
    if (p.Is("lab.whisketernal"))
        return 1.4f;
    if (p.Is("special.nestmother"))
        return 1.35f;
    if (p.Is("hill.aetheron"))
        return 1.25f;
    if (p.Is("hill.archon", "hill.burner", "manor.phantomlord"))
        return 1.15f;
    return p.Is("swamp.bogqueen") ? 1.1f : 1;
}

void Body(PetParts& p, float k)
{
    p.Torso = p.Ball({0, 0.5f * k, 0}, k * Vec3(0.42f, 0.46f, 0.42f), p.Body, p.Is("swamp.wisplet") ? Glow : Lit);
    // Torso and head are one and the same part, so whatever is fixed to either lands on this ball.
    p.Head = p.Torso;
    p.Ball({0, 0.26f * k, -0.1f * k}, k * Vec3(0.24f, 0.26f, 0.24f), p.Accent, Glow);
    p.Ball({0, 0.1f * k, -0.2f * k}, k * Vec3(0.12f, 0.14f, 0.12f), p.Accent, Glow);
    const Vec3 eye = k * Vec3(0.08f, 0.54f, 0.205f);
    // These species get two glowing patches in their accent colour for eyes. The early return
    // leaves out the mouth and the pink cheeks, and EyeFrame is filled by hand because RoundEyes
    // isn't called for them.
    if (p.Is("hill.burner", "temple.nightflame", "manor.phantomlord"))
    {
        for (const float s : Sides)
            p.Sticker(p.Torso, s * eye.x, eye.y, {0.07f * k, 0.05f * k}, p.Of(p.Accent), Glow);
        p.EyeFrame = {eye, 0.06f * k};
        return;
    }
    p.RoundEyes(p.Torso, eye.x, eye.y, 0.065f * k);
    p.Sticker(p.Torso, 0, 0.465f * k, {0.05f * k, 0.02f * k}, Eye);
    for (const float s : Sides)
        p.Sticker(p.Torso, 0.125f * k * s, 0.475f * k, {0.05f * k, 0.03f * k}, Pink);
}

// The colours of one wing: Feather for the long panel, Tip for the short one at its end.
// FeatherSlot concerns the long panel alone, since the tip glows in every case.
struct Plumage
{
    Color32 Feather, Tip;
    int FeatherSlot = Glow;
};
/// Where a layer of a wing lies: its height, and how far it is raised.
struct WingLayer
{
    // Height is for scale 1 and gets multiplied by k in Wing; Roll is in degrees and is mirrored
    // by the side.
    float Height, Roll;
};

// The side `s` is 1 or -1 and multiplies x, yaw and roll, so one set of numbers gives both wings.
// The tip lies further out, 0.1 higher and 15 degrees steeper: a layer of {0.62, 28} puts it at
// height 0.72 with a roll of 43.
void Wing(PetParts& p, float k, float s, const WingLayer& layer, const Plumage& look)
{
    p.Box({0.34f * k * s, layer.Height * k, -0.12f * k}, k * Vec3(0.36f, 0.04f, 0.2f), Euler(0, 20 * s, s * layer.Roll), look.Feather,
          look.FeatherSlot);
    p.Box({0.52f * k * s, (layer.Height + 0.1f) * k, -0.16f * k}, k * Vec3(0.12f, 0.045f, 0.16f), Euler(0, 20 * s, s * (layer.Roll + 15)),
          look.Tip, Glow);
}

void AngelWings(PetParts& p, float k)
{
    constexpr Plumage Bright{Paint(0xFFF3C4), Paint(0xFFD54A)}, Shadow{Paint(0x2A1E30), Paint(0xFF5A1F), Lit};
    for (const float s : Sides)
    {
        // An archon is bright on both sides and an aetheron only where s is negative. Whoever else
        // calls this gets shadow wings, whose feathers are Lit instead of glowing.
        const bool bright = p.Is("hill.archon") || (p.Is("hill.aetheron") && s < 0);
        Wing(p, k, s, {0.62f, 28}, bright ? Bright : Shadow);
        if (p.Is("hill.archon"))
            Wing(p, k, s, {0.42f, 8}, Bright);
    }
}

void EmberHorn(PetParts& p, float k, float s)
{
    p.Box({0.13f * k * s, 0.78f * k, 0.02f}, k * Vec3(0.05f, 0.16f, 0.05f), Euler(-15, 0, -22 * s), 0x1A1420);
    p.Box({0.17f * k * s, 0.88f * k, -0.01f}, Vec3(0.035f * k), 0xFF7A2F, Glow);
}

/// Gems that circle the body; `wave` lifts and lowers them.
void Orbit(PetParts& p, float k, int count, float radius, float height, float swing, float wave, const std::array<Paint, 2>& colours, float size)
{
    // With 6 gems, height 0.4, swing 0.12 and wave 2.1, the first gem is at 0.4, the second at 0.4
    // + 0.12 * sin(2.1) = 0.50 and the third at about 0.30, all before scaling. The factor 57 is
    // roughly the degrees in a radian, so a gem's turn follows its place on the ring.
    for (int i = 0; i < count; ++i)
    {
        const float angle = i * 2 * Pi / count;
        p.Box(k * EggModels::Around(angle, radius, height + swing * std::sin(wave * i)), Vec3(size * k), OnCorner(57 * angle), colours[i % 2], Glow);
    }
}

void Flames(PetParts& p, float k, float z)
{
    for (int i = -2; i <= 2; ++i)
    {
        // The rise is 2 in the middle and 0 at both ends, which gives lengths of 0.33, 0.24 and
        // 0.15 from the middle outwards. The feet sink with i * i to follow the round of the head.
        const int rise = 2 - std::abs(i);
        p.Prism({0.065f * i * k, (0.7f - 0.012f * i * i) * k, z}, 0.055f * k, 0, (0.15f + 0.09f * rise) * k, 5, Euler(-10, 0, -9 * i), p.Accent,
                Glow);
    }
}

void Archon(PetParts& p, float k)
{
    AngelWings(p, k);
    p.Halo({0, 0.8f * k, 0}, 0.3f * k);
}

void Burner(PetParts& p, float k)
{
    AngelWings(p, k);
    for (const float s : Sides)
        EmberHorn(p, k, s);
    Flames(p, k, -0.09f);
}

/// Light on its left, shadow on its right.
void Aetheron(PetParts& p, float k)
{
    AngelWings(p, k);
    p.Halo({-0.06f * k, 0.8f * k, 0}, 0.3f * k);
    // A single horn, on the side where AngelWings puts the shadow wing; the halo above is shifted
    // towards the bright one.
    EmberHorn(p, k, 1);
    Orbit(p, k, 6, 0.36f, 0.4f, 0.12f, 2.1f, {p.Accent, p.Accent}, 0.04f);
}

// The scale stays unnamed and unused, but the parameter is needed to fit the function pointer in
// Ornaments. The numbers hold because SizeOf gives this species 1.
void CloverLeaves(PetParts& p, float)
{
    for (int i = 0; i < 4; ++i)
        p.Box(Yaw(90 * i + 45) * Vec3(0, 0, 0.1f) + Vec3(0, 0.81f, 0), {0.15f, 0.025f, 0.15f}, Euler(-28, 90 * i + 45, 0),
              Palette::Shade(p.Body, 0.75f));
    p.Box({0, 0.74f, 0}, {0.02f, 0.08f, 0.02f}, Palette::Shade(p.Body, 0.6f));
}

void DuneTongues(PetParts& p, float)
{
    for (const int i : {-1, 0, 1})
        p.Prism({0.07f * i, 0.69f, -0.04f}, 0.06f, 0, i == 0 ? 0.26f : 0.17f, 5, Euler(-10, 0, -22 * i), p.Accent, Glow);
}

void Wisp(PetParts& p, float k) { Flames(p, k, -0.03f); }

/// Crowned with feathers, and carrying a nest.
void Mother(PetParts& p, float k)
{
    // Crown and nest are written in final measures, while the wings below use k. Whoever changes
    // this species' scale in SizeOf has to adjust these numbers by hand.
    for (int i = -2; i <= 2; ++i)
    {
        const float a = 0.32f * i;
        // For i = -1 the remainder is -1, which still counts as true, so the lengths alternate
        // evenly on both sides of the middle.
        p.Prism({0.3f * std::sin(a), 0.72f + 0.25f * std::cos(a), 0.04f}, 0.045f, 0, i % 2 ? 0.2f : 0.26f, 4, Roll(-50 * a), p.Accent, Glow);
    }
    for (const float s : Sides)
    {
        Wing(p, k, s, {0.6f, 28}, {p.Accent, p.Light});
        Wing(p, k, s, {0.42f, 8}, {p.Light, p.Accent});
    }
    const Vec3 nest(0, 0.34f, 0.3f);
    p.Prism(nest, 0.12f, 0.18f, 0.09f, 9, 0x9A7A4E);
    for (int i = 0; i < 3; ++i)
        p.Ball(nest + EggModels::Around(i * 2 * Pi / 3 + 0.5f, 0.07f, 0.1f), {0.1f, 0.13f, 0.1f}, i == 0 ? p.Accent : i == 1 ? p.Light : Gold);
}

/// A whisk for a crown.
void WhiskCrown(PetParts& p, float k)
{
    constexpr uint32_t Shine = 0xFFD54A, Tip = 0xFFF3D6;
    p.Prism({0, 0.72f * k, 0}, 0.12f * k, 0.12f * k, 0.05f * k, 8, Shine, Glow);
    // A wire is half a loop in four straight pieces, from x = 0.12 over the top to x = -0.12. It
    // spans both sides, so six of them turned by 30 degrees each fill the whole circle. The top
    // comes to 0.72 + 0.05 + 0.3 = 1.07, just under the gem at 1.09.
    for (int i = 0; i < 6; ++i)
    {
        const auto wire = [&](int n)
        {
            const float a = n * Pi / 4;
            return k * (Yaw(30 * i) * Vec3(0.12f * std::cos(a), 0.05f + 0.3f * std::sin(a), 0) + Vec3(0, 0.72f, 0));
        };
        for (int j = 0; j < 4; ++j)
            p.Stick(wire(j), wire(j + 1), 0.018f * k, i % 2 ? Palette::Hex(Shine) : p.Accent, Glow);
    }
    p.Box({0, 1.09f * k, 0}, Vec3(0.06f * k), OnCorner(), White, Glow);
    for (const float s : Sides)
        for (const bool upper : {true, false})
        {
            const float height = upper ? 0.6f : 0.4f, roll = upper ? 30 : 6;
            p.Box({0.36f * k * s, height * k, -0.12f * k}, k * Vec3(0.38f, 0.035f, 0.2f), Euler(0, 20 * s, s * roll),
                  upper ? p.Accent : Palette::Hex(Shine), Glow);
            p.Box({0.56f * k * s, (height + 0.1f) * k, -0.17f * k}, k * Vec3(0.12f, 0.04f, 0.15f), Euler(0, 20 * s, s * (roll + 15)), Tip, Glow);
        }
    p.Halo({0, 1.15f * k, 0}, 0.34f * k);
    Orbit(p, k, 8, 0.4f, 0.42f, 0.1f, 1.9f, {p.Accent, Shine}, 0.035f);
}

void Reeds(PetParts& p, float k)
{
    for (int i = -2; i <= 2; ++i)
    {
        const float a = 0.3f * i, length = 0.16f + 0.05f * (2 - std::abs(i));
        const Vec3 foot = k * Vec3(0.12f * std::sin(a), 0.7f, 0.04f * std::cos(a));
        p.Box(foot + Vec3(0, length / 2, 0), {0.02f, length, 0.02f}, Roll(-30 * a), 0x5A6A3A);
        p.Box(foot + Vec3(-0.25f * length * std::sin(a), length, 0), {0.035f, 0.07f, 0.035f}, Roll(-30 * a), p.Accent, Glow);
    }
    for (int i = 0; i < 5; ++i)
        p.Disc(k * EggModels::Around(i * 2 * Pi / 5, 0.2f, 0.3f), 0.1f * k, 0.09f * k, 7, 0x3E6A34, Lit, i * 2 * Pi / 5);
}

void Gentleman(PetParts& p, float k)
{
    constexpr uint32_t Silk = 0x14121A;
    p.Prism({0, 0.72f * k, 0}, 0.17f * k, 0.17f * k, 0.02f * k, 10, Silk);
    p.Prism({0, 0.74f * k, 0}, 0.11f * k, 0.12f * k, 0.22f * k, 10, Silk);
    // The band is a little wider than the hat at that height, about 0.115 against 0.112; any
    // narrower and it would vanish inside.
    p.Prism({0, 0.76f * k, 0}, 0.115f * k, 0.115f * k, 0.035f * k, 10, 0x7A3ACF);
    for (const float s : Sides)
        p.Box(k * Vec3(0.12f * s, 0.36f, -0.2f), k * Vec3(0.2f, 0.5f, 0.03f), Euler(10, 18 * s, 0), 0x2A1E3A);
    // This is the point that Body uses for `eye`, on the positive side. If the eyes move there,
    // this ring has to move too.
    p.Prism(k * Vec3(0.08f, 0.54f, 0.205f), 0.035f * k, 0.035f * k, 0.01f, 10, Pitch(90), Gold);
}

// Spirit runs the row whose species matches; a species without a row keeps the bare body.
constexpr struct
{
    std::string_view Species;
    void (*Add)(PetParts& p, float scale);
} Ornaments[] = {
    {"hill.archon", Archon},          {"hill.burner", Burner},          {"hill.aetheron", Aetheron},      {"meadow.clover", CloverLeaves},
    {"desert.dunewisp", DuneTongues}, {"temple.nightflame", Wisp},      {"swamp.wisplet", Wisp},          {"special.nestmother", Mother},
    {"lab.whisketernal", WhiskCrown}, {"swamp.bogqueen", Reeds},        {"manor.phantomlord", Gentleman},
};

void Jelly(PetParts& p)
{
    p.Torso = p.Ball({0, 0.58f, 0}, {0.38f, 0.28f, 0.38f}, p.Body);
    p.Head = p.Torso;
    p.Ball({0, 0.62f, 0}, {0.2f, 0.14f, 0.2f}, p.Light, Glow);
    for (int i = 0; i < 10; ++i)
        p.Box(EggModels::Around(i * Pi / 5, 0.17f, 0.48f), {0.07f, 0.05f, 0.05f}, Yaw(-36 * i), p.Accent);
    for (int i = 0; i < 4; ++i)
    {
        const float b = 0.4f + i * Pi / 2;
        p.Box(EggModels::Around(b, 0.05f, 0.34f), {0.05f, 0.22f, 0.03f}, Euler(12 * std::sin(b), -b * RadToDeg, 12 * std::cos(b)), p.Light);
    }
    for (int i = 0; i < 6; ++i)
    {
        const float length = 0.3f + 0.06f * (i % 3);
        // Lowering the centre by half the length keeps every upper end at 0.46. The longest
        // strand, 0.42, therefore ends at 0.04, still above the ground.
        p.Box(EggModels::Around(i * Pi / 3, 0.12f, 0.46f - length / 2), {0.015f, length, 0.015f}, p.Accent, Glow);
    }
    p.RoundEyes(p.Torso, 0.07f, 0.58f, 0.05f);
    p.Sticker(p.Torso, 0, 0.54f, {0.04f, 0.016f}, Eye);
}

}

void Spirit(PetParts& p)
{
    if (p.Is("rift.tidejelly"))
        return Jelly(p);
    const float scale = SizeOf(p);
    Body(p, scale);
    for (const auto& ornament : Ornaments)
        if (p.Is(ornament.Species))
            ornament.Add(p, scale);
}

}
