/*
 * Adds the one feature that sets a small species apart from others with the same body, such as a
 * hat, a collar or glowing stars. Adorn looks the species up in a table and calls the matching
 * function. Positions are offsets from the SmallPlan, so an ornament moves along when body length
 * or height changes, but sizes and offsets assume the torso and head boxes drawn for that plan:
 * 0.34 by 0.27 across the body and 0.3 by 0.28 across the head. Several ornaments also continue a
 * tail or an ear, and must be kept in step with it.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/art/pets/SmallPets.h"

namespace Zuvo::Games::Quillnap::PetModels
{

namespace
{

void PetalFlower(PetParts& p, const SmallPlan& a)
{
    const Vec3 at(0, a.HeadY + 0.15f, a.HeadZ - 0.01f);
    // The same yaw places a petal and turns it, so each one points away from the centre; five
    // steps of 72 degrees close the circle.
    for (int k = 0; k < 5; ++k)
        p.Box(at + Yaw(72 * k) * Vec3(0, 0, 0.03f), {0.03f, 0.012f, 0.04f}, Yaw(72 * k), p.Accent);
    p.Box(at + Vec3(0, 0.006f, 0), {0.025f, 0.016f, 0.025f}, 0xF7D547);
}

void Crescent(PetParts& p, const SmallPlan& a)
{
    p.Box({-0.03f, a.HeadY + 0.1f, a.Face + 0.002f}, {0.025f, 0.05f, 0.012f}, Roll(25), p.Accent, Glow);
    p.Box({0, a.HeadY + 0.072f, a.Face + 0.002f}, {0.05f, 0.022f, 0.012f}, p.Accent, Glow);
    p.Box({0.03f, a.HeadY + 0.1f, a.Face + 0.002f}, {0.025f, 0.05f, 0.012f}, Roll(-25), p.Accent, Glow);
}

void PoleLantern(PetParts& p, const SmallPlan& a)
{
    p.Box({0, a.Y + 0.2f, -0.06f}, {0.02f, 0.02f, 0.34f}, Pitch(-30), p.Dark);
    p.Box({0, a.Y + 0.24f, -0.27f}, {0.01f, 0.06f, 0.01f}, p.Dark);
    // The lantern's top lies at a.Y + 0.215 and the cord ends at a.Y + 0.21, so the two overlap
    // slightly and no gap shows.
    p.Box({0, a.Y + 0.16f, -0.27f}, {0.09f, 0.11f, 0.09f}, 0xFFC85A, Glow);
    p.Box({0, a.Y + 0.225f, -0.27f}, {0.1f, 0.015f, 0.1f}, 0x3A2A22);
    p.Box({0, a.HeadY + 0.148f, a.HeadZ + 0.02f}, {0.09f, 0.012f, 0.13f}, Euler(-8, 25, 0), 0x6FA84A);    // the leaf that lets it change its shape
}

void MossOnStone(PetParts& p, const SmallPlan& a)
{
    p.Box({0.04f, a.Y + 0.14f, -0.06f}, {0.18f, 0.03f, 0.2f}, Yaw(18), p.Accent);
    p.Box({-0.05f, a.HeadY + 0.145f, a.HeadZ - 0.03f}, {0.12f, 0.025f, 0.12f}, p.Accent);
    // The flank lies at x = 0.17, so this crack is sunk in by 0.004 and stands out by 0.006. It is
    // drawn on one side only.
    p.Box({0.171f, a.Y + 0.02f, 0}, {0.01f, 0.12f, 0.02f}, Roll(20), p.Dark);
}

/// Goes around the chin, where one sees it.
void Collar(PetParts& p, const SmallPlan& a, Paint colour) { p.Box({0, a.HeadY - 0.12f, a.HeadZ}, {0.25f, 0.045f, 0.25f}, colour); }

void GemCollar(PetParts& p, const SmallPlan& a)
{
    Collar(p, a, p.Accent);
    // The collar's front lies 0.02 behind a.Face, so the gem has to sit this far forward to show
    // in full.
    p.Box({0, a.HeadY - 0.14f, a.Face - 0.01f}, {0.05f, 0.05f, 0.025f}, Roll(45), 0xF2C14E, Glow);
}

void Tabby(PetParts& p, const SmallPlan& a)
{
    for (int i = 0; i < 3; ++i)
    {
        // A band is 0.346 wide on a body of 0.34 and ends 0.0025 above the back, so it shows on
        // the flanks and the back. It stops short of the underside, which stays plain.
        p.Box({0, a.Y + 0.02f, 0.06f - 0.1f * i}, {0.346f, 0.235f, 0.03f}, p.Accent);
        // These are 0.286 deep on a head of 0.28, but end 0.005 below its top, so they show on the
        // brow and the back of the head and not on the crown.
        p.Box({0.045f * (i - 1), a.HeadY + 0.1f, a.HeadZ}, {0.02f, 0.07f, 0.286f}, p.Accent);
    }
}

void FrostRuff(PetParts& p, const SmallPlan& a)
{
    for (const float s : Sides)
    {
        // A top radius of 0 makes the prism a spike. The roll past 90 degrees lays it outwards and
        // a little down, like fur hanging from the cheek.
        p.Prism({0.13f * s, a.HeadY - 0.07f, a.HeadZ + 0.05f}, 0.07f, 0, 0.09f, 4, Roll(-110 * s), p.Light);
        p.Prism({0.07f * s, a.Y + 0.12f, -0.02f}, 0.03f, 0, 0.13f, 5, Roll(-14 * s), p.Accent, Glow);
    }
    p.Prism({0, a.Y + 0.12f, -0.1f}, 0.04f, 0, 0.18f, 5, Pitch(-14), p.Accent, Glow);
}

void CometTrail(PetParts& p, const SmallPlan& a)
{
    for (int i = 0; i < 3; ++i)
    {
        const float size = 0.1f * (1 - 0.25f * i);
        // Carries on from the tip of the fox tail, at the same pitch of 28 degrees. The pieces
        // shrink from 0.1 to 0.075 and 0.05 as they rise and fall back.
        p.Box({0, a.Y + 0.26f + 0.05f * i, a.Rear - 0.38f - 0.12f * i}, {size, size, 0.12f}, Pitch(28), i == 0 ? p.Accent : p.Light, Glow);
    }
    p.Box({0, a.HeadY + 0.09f, a.Face + 0.003f}, {0.045f, 0.045f, 0.01f}, Roll(45), p.Accent, Glow);
}

void HollowChest(PetParts& p, const SmallPlan& a)
{
    // Larger than the body in width and height, so it wraps the front end like a shell instead of
    // vanishing inside it.
    p.Box({0, a.Y + 0.06f, a.Length / 2 - 0.04f}, {0.36f, 0.3f, 0.12f}, p.Dark);
    p.Box({0, a.Y + 0.04f, a.Length / 2 + 0.025f}, {0.09f, 0.11f, 0.02f}, Roll(45), p.Accent, Glow);
}

void BackStars(PetParts& p, const SmallPlan& a)
{
    for (int k = 0; k < 6; ++k)
    {
        const uint32_t h = ArtHash::Of(k, 7, 613);
        // The back lies at a.Y + 0.135, so a star 0.01 thick centred at 0.137 is partly sunk and
        // can't hover. Scaling z by the length keeps the stars on the back of a longer body.
        p.Box({0.14f * ArtHash::Signed(h), a.Y + 0.137f, 0.4f * a.Length * ArtHash::Signed(h >> 8) - 0.02f}, {0.03f, 0.01f, 0.03f}, Yaw(45),
              k % 2 ? White : p.Accent, Glow);
    }
}

void FeatherWings(PetParts& p, const SmallPlan& a)
{
    for (const float s : Sides)
    {
        p.Box({0.17f * s, a.HeadY, -0.04f}, {0.05f, 0.14f, 0.24f}, Euler(-15, 0, 28 * s), White);
        p.Box({0.21f * s, a.Y + 0.22f, -0.12f}, {0.04f, 0.08f, 0.12f}, Euler(-25, 0, 28 * s), p.Accent);
    }
}

// Sits on the last piece of the cat tail with the same pitch of -8 degrees, and is wide enough to
// enclose its upper end. Moving that tail means moving this too.
void GlowingTail(PetParts& p, const SmallPlan& a) { p.Box({0, a.Y + 0.33f, a.Rear - 0.142f}, Vec3(0.08f), Pitch(-8), p.Accent, Glow); }

void SunDisc(PetParts& p, const SmallPlan& a)
{
    const Vec3 at(0, a.HeadY + 0.08f, a.HeadZ - 0.16f);
    p.Prism(at, 0.2f, 0.2f, 0.015f, 12, Pitch(90), p.Accent, Glow);
    // Rays are 0.06 long and centred 0.25 out, so they start at 0.22 and leave a gap of 0.02
    // around the disc.
    for (int k = 0; k < 12; ++k)
        p.Box(at + Roll(30 * k) * Vec3(0, 0.25f, 0), {0.025f, 0.06f, 0.012f}, Roll(30 * k), p.Light, Glow);
}

void WindUpKey(PetParts& p, const SmallPlan& a)
{
    p.Box({0, a.Y + 0.185f, -0.08f}, {0.03f, 0.1f, 0.03f}, Brass);
    for (const float s : Sides)
        p.Box({0.055f * s, a.Y + 0.265f, -0.08f}, {0.08f, 0.07f, 0.025f}, Roll(20 * s), Brass);
    p.Gear({0.172f, a.Y + 0.01f, -0.04f}, 0.075f, Roll(90), p.Accent);
}

void Bolts(PetParts& p, const SmallPlan& a)
{
    for (const float s : Sides)
    {
        // The roll turns the prism's axis outwards. It starts at the side of the head, x = 0.15,
        // and runs to 0.21, so the wider nut that starts at 0.205 covers its end.
        p.Prism({0.15f * s, a.HeadY - 0.06f, a.HeadZ - 0.04f}, 0.035f, 0.035f, 0.06f, 6, Roll(-90 * s), p.Accent);
        p.Prism({0.205f * s, a.HeadY - 0.06f, a.HeadZ - 0.04f}, 0.05f, 0.05f, 0.025f, 6, Roll(-90 * s), Rivet);
        for (int j = 0; j < 3; ++j)
            p.Box({0.172f * s, a.Y + 0.06f - 0.05f * (j % 2), 0.12f - 0.13f * j}, {0.012f, 0.03f, 0.03f}, Rivet);
    }
    p.Prism({0, a.HeadY + 0.1f, a.Face - 0.01f}, 0.04f, 0.04f, 0.02f, 6, Pitch(90), p.Accent, Glow);
}

void Slime(PetParts& p, const SmallPlan& a)
{
    p.Ball({0, a.Y + 0.1f, -0.02f}, {0.3f, 0.16f, 0.86f * a.Length}, p.Body);
    // The body's underside is at a.Y - 0.135 and the drips start at or above a.Y - 0.125, so they
    // hang from it without a gap. Odd ones are longer and on the other side.
    for (int i = 0; i < 4; ++i)
        p.Box({i % 2 ? -0.07f : 0.08f, a.Y - 0.16f, 0.09f * i - 0.14f}, {0.04f, 0.07f + 0.02f * (i % 2), 0.04f}, p.Body);
    p.Disc({0, 0.012f, -0.01f}, 0.3f, 0.34f, 10, Palette::Shade(p.Body, 0.8f));
    for (int i = 0; i < 4; ++i)
        p.Box({0.12f * ArtHash::Signed(ArtHash::Of(i, 41, 701)), a.HeadY + 0.03f * (i % 2), 0.08f * i - 0.12f}, Vec3(0.03f + 0.015f * (i % 2)),
              Euler(45, 45, 0), p.Accent, Glow);
}

void ZapBolts(PetParts& p, const SmallPlan& a)
{
    for (const float s : Sides)
    {
        // The yaw of 90 degrees turns the flat bolt to face sideways, and 0.172 puts it just
        // outside the flank at 0.17.
        Zigzag(p.Mesh, {0.172f * s, a.Y + 0.1f, 0.12f}, {0, -1, -1.2f}, 0.24f, Yaw(90 * s), p.Of(p.Accent));
        // Hare ears reach up to about a.HeadY + 0.41 at the same x, so this spark rests near the
        // tip.
        p.Box({0.08f * s, a.HeadY + 0.42f, a.HeadZ - 0.03f}, Vec3(0.04f), OnCorner(), p.Accent, Glow);
    }
}

void VoltMane(PetParts& p, const SmallPlan& a)
{
    // Height and pitch alternate together, which gives a ragged row. The start depends on the
    // length but the step doesn't, so a longer body has its mane further forward, not stretched.
    for (int i = 0; i < 5; ++i)
        p.Box({0, a.Y + 0.17f + 0.03f * (i % 2), 0.4f * a.Length - 0.1f * i}, {0.03f, 0.1f, 0.06f}, Pitch(i % 2 ? -25 : 25), p.Accent, Glow);
    p.Box({0, a.Y + 0.27f, a.Rear - 0.36f}, {0.05f, 0.12f, 0.03f}, Euler(28, 0, 30), p.Accent, Glow);
}

void Sabres(PetParts& p, const SmallPlan& a)
{
    for (const float s : Sides)
        p.Box({0.04f * s, a.HeadY - 0.13f, a.Face + 0.02f}, {0.025f, 0.13f, 0.025f}, Pitch(8), Bone);
    p.Box({0, a.Y + 0.137f, -0.04f}, {0.24f, 0.01f, 0.6f * a.Length}, p.Dark);
}

void BackStripes(PetParts& p, const SmallPlan& a)
{
    // Starts at the middle of the body and runs back to z = -0.22, leaving the shoulders plain.
    for (int i = 0; i < 5; ++i)
        p.Box({0, a.Y + 0.136f, -0.02f - 0.05f * i}, {0.3f, 0.01f, 0.022f}, p.Accent);
}

void LittleAntlers(PetParts& p, const SmallPlan& a)
{
    for (const float s : Sides)
    {
        p.Box({0.035f * s, a.HeadY + 0.21f, a.HeadZ + 0.05f}, {0.025f, 0.15f, 0.025f}, Euler(12, 0, -12 * s), p.Accent);
        p.Box({0.07f * s, a.HeadY + 0.25f, a.HeadZ + 0.055f}, {0.02f, 0.07f, 0.02f}, Euler(12, 0, -52 * s), p.Accent);
        p.Box({0.05f * s, a.HeadY + 0.29f, a.HeadZ + 0.07f}, Vec3(0.028f), OnCorner(), 0x9CF0C8, Glow);
    }
}

void Sparkles(PetParts& p, const SmallPlan& a)
{
    for (int k = 0; k < 5; ++k)
    {
        const uint32_t h = ArtHash::Of(k, 9, 1531);
        // Place, size and turn each read the hash from a different shift, so that one doesn't
        // visibly follow another.
        Sparkle(p.Mesh, {0.13f * ArtHash::Signed(h), a.Y + 0.137f, 0.38f * a.Length * ArtHash::Signed(h >> 8) - 0.03f},
                0.045f + 0.02f * ArtHash::Unit(h >> 16), Euler(90, 90 * ArtHash::Unit(h >> 4), 0), p.Of(k % 2 ? White : p.Accent));
    }
    // Placed for the fox tail, whose tip is centred at a.Rear - 0.3; the star hangs just beyond
    // it.
    Sparkle(p.Mesh, {0, a.Y + 0.27f, a.Rear - 0.36f}, 0.09f, Pitch(-28), p.Of(p.Accent));
    Sparkle(p.Mesh, {0, a.HeadY + 0.08f, a.Face + 0.004f}, 0.05f, NoRotation, p.Of(p.Accent));
}

void GraveMark(PetParts& p, const SmallPlan& a)
{
    p.Box({-0.02f, a.HeadY + 0.09f, a.Face + 0.002f}, {0.02f, 0.05f, 0.012f}, Roll(20), p.Accent, Glow);
    p.Box({0.012f, a.HeadY + 0.072f, a.Face + 0.002f}, {0.035f, 0.016f, 0.012f}, p.Accent, Glow);
    Collar(p, a, p.Accent);
    p.Box({0, a.HeadY - 0.15f, a.Face - 0.008f}, {0.06f, 0.07f, 0.02f}, 0x8A8894);
}

void PictureFrame(PetParts& p, const SmallPlan& a)
{
    // The body box ends 0.02 behind a.Rear, which leaves 0.08 between it and the middle of the
    // picture.
    const float z = a.Rear - 0.1f;
    p.Box({0, 0.34f, z}, {0.44f, 0.54f, 0.02f}, 0x2A2028);
    for (const float s : Sides)
    {
        // One pass draws an upright and a crossbar: s picks left or right for the first and top or
        // bottom for the second. Heights are absolute, so the frame stands near the ground
        // whatever the plan says.
        p.Box({0.25f * s, 0.34f, z}, {0.05f, 0.65f, 0.05f}, Gold);
        p.Box({0, 0.34f + 0.3f * s, z}, {0.55f, 0.05f, 0.05f}, Gold);
    }
    p.Box({0, 0.68f, z + 0.01f}, {0.06f, 0.06f, 0.03f}, Roll(45), Gold);
}

void WitchHat(PetParts& p, const SmallPlan& a)
{
    constexpr uint32_t Felt = 0x1A1620;
    const Quat tilt = Euler(-6, 0, -14);
    const Vec3 brim(0.03f, a.HeadY + 0.14f, a.HeadZ - 0.01f);
    p.Prism(brim, 0.17f, 0.17f, 0.015f, 10, tilt, Felt);
    // The offset goes through tilt as well, so the cone stays seated on the leaning brim. The
    // extra rotation after it bends the cone further than the brim.
    p.Prism(brim + tilt * Vec3(0, 0.012f, 0), 0.1f, 0.012f, 0.26f, 8, tilt * Euler(-14, 0, 10), Felt);
    // Slightly wider than the cone, 0.104 against 0.1 at the foot, or the band would be hidden
    // inside it.
    p.Prism(brim + tilt * Vec3(0, 0.014f, 0), 0.104f, 0.1f, 0.03f, 8, tilt, p.Accent, Glow);
}

void BareBones(PetParts& p, const SmallPlan& a)
{
    for (const float s : Sides)
    {
        for (int j = 0; j < 3; ++j)
            p.Box({0.172f * s, a.Y + 0.01f, 0.08f * j - 0.1f}, {0.008f, 0.16f, 0.018f}, 0x8F8775);
        p.Box({0.075f * s, a.HeadY + 0.04f, a.Face + 0.012f}, {0.06f, 0.06f, 0.008f}, p.Accent);
    }
    // A bone held in the mouth. It is centred at a.Face + 0.05, where the nose ends, so that the
    // muzzle doesn't swallow it.
    p.Box({0, a.HeadY - 0.05f, a.Face + 0.05f}, {0.24f, 0.035f, 0.035f}, White);
    for (const float s : Sides)
        p.Box({0.12f * s, a.HeadY - 0.05f, a.Face + 0.05f}, {0.05f, 0.06f, 0.05f}, White);
    for (int i = 0; i < 3; ++i)
        p.Box({0, a.Y + 0.145f, 0.12f - 0.12f * i}, {0.05f, 0.025f, 0.06f}, p.Light);
}

void Armour(PetParts& p, const SmallPlan& a)
{
    p.Box({0, a.Y + 0.14f, -0.02f}, {0.36f, 0.04f, 0.8f * a.Length}, Steel);
    for (const float s : Sides)
        p.Box({0.18f * s, a.Y + 0.04f, -0.02f}, {0.03f, 0.18f, 0.7f * a.Length}, Roll(-6 * s), Steel);
    for (int i = 0; i < 3; ++i)
        p.Box({0, a.Y + 0.165f, 0.12f - 0.12f * i}, {0.38f, 0.012f, 0.02f}, Rivet);
    // The helmet overhangs the head by 0.01 on the sides, front and back, and covers its top, so
    // no fur pokes through.
    p.Box({0, a.HeadY + 0.1f, a.HeadZ}, {0.32f, 0.12f, 0.3f}, Steel);
    p.Box({0, a.HeadY + 0.04f, a.Face + 0.004f}, {0.3f, 0.025f, 0.012f}, 0x3A3F46);
    // The crest follows an arc: the pitch goes from -20 through -8 and 4 to 16 degrees while the
    // pieces climb towards the front.
    for (int i = 0; i < 4; ++i)
        p.Box({0, a.HeadY + 0.2f + 0.015f * i, a.HeadZ - 0.08f + 0.06f * i}, {0.04f, 0.07f, 0.06f}, Pitch(12 * i - 20), p.Accent);
}

void WispTail(PetParts& p, const SmallPlan& a)
{
    // Pieces narrow from 0.06 to 0.036 and drift sideways by a sine, so the trail wavers. They add
    // to the short tail this species already gets, and don't replace it.
    for (int i = 0; i < 3; ++i)
        p.Box({0.03f * std::sin(1.3f * i), a.Y + 0.14f + 0.04f * i, a.Rear - 0.12f - 0.07f * i}, {0.06f - 0.012f * i, 0.05f, 0.07f},
              Euler(-30, 20 * i, 0),
              p.Accent, Glow);
}

void Duster(PetParts& p, const SmallPlan& a)
{
    p.Box({0.04f, a.Y + 0.16f, -0.02f}, {0.02f, 0.02f, 0.34f}, Pitch(-18), 0x8A5A36);
    p.Ball({0.04f, a.Y + 0.25f, 0.17f}, {0.12f, 0.1f, 0.12f}, p.Accent);
    p.Ball({-0.08f, 0.06f, a.Rear - 0.1f}, {0.1f, 0.06f, 0.1f}, 0xC8C2B8);
}

// Function pointers with one shared signature, so a helper with an extra parameter, such as
// Collar, needs a wrapper before it can have a row. Two hares share the crescent.
constexpr struct
{
    std::string_view Species;
    void (*Add)(PetParts& p, const SmallPlan& a);
} Ornaments[] = {
    {"blossom.petalbunny", PetalFlower}, {"blossom.moonhare", Crescent},      {"blossom.tanuki", PoleLantern},
    {"temple.stonepup", MossOnStone},    {"temple.templecat", GemCollar},     {"desert.sandcat", Tabby},
    {"snow.frostlynx", FrostRuff},       {"rift.cometfox", CometTrail},       {"rift.hollowwolf", HollowChest},
    {"rift.nebulacat", BackStars},       {"hill.featherlynx", FeatherWings},  {"hill.shadelynx", GlowingTail},
    {"hill.sunhare", SunDisc},           {"hill.nighthare", Crescent},        {"lab.gearmouse", WindUpKey},
    {"lab.boltcat", Bolts},              {"lab.slimepup", Slime},             {"lab.zapbunny", ZapBolts},
    {"lab.voltwolf", VoltMane},          {"extinct.smilodon", Sabres},        {"extinct.thylacine", BackStripes},
    {"forest.hornhare", LittleAntlers},  {"forest.twinklefox", Sparkles},     {"graveyard.tombcat", GraveMark},
    {"manor.portraitcat", PictureFrame}, {"hollow.witchcat", WitchHat},       {"graveyard.bonepup", BareBones},
    {"manor.armorhound", Armour},        {"ghost.echo", WispTail},            {"manor.dustmouse", Duster},
};

}

void Adorn(PetParts& p, const SmallPlan& a)
{
    // The search doesn't stop at a match, so a species given a second row would wear both
    // ornaments.
    for (const auto& ornament : Ornaments)
        if (p.Is(ornament.Species))
            ornament.Add(p, a);
}

}
