/*
 * Builds a winged guardian whose left and right halves can each be light or dark, and animates its
 * hovering flight. Build creates the skeleton with its eyes and dresses it in the light look.
 * DressSeraph can put another look on the same bones: it draws the shared cloth, then lets
 * HalfBody and one of the two wing functions fill in each side. Skirt and HalfBody pick their own
 * bones, while horns, halo and wings go on the bone their caller has picked. Shoulder, WingTip and
 * EyeAt keep joints and shapes in the same places.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/creatures/GuardianSpecies.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

// EyeL and EyeR are made by AddEye in Build, not by AddBone. They get the numbers 9 and 10 only if
// the eight bones before them are added first and the left eye comes before the right.
enum { Body = 1, Chest, Head, WingL, WingR, ArmL, ArmR, Robe, EyeL, EyeR };
constexpr int Lit = PaletteMesh::Lit, Glow = PaletteMesh::Glow;

// Colours for the parts that both halves share. What differs from side to side is chosen through
// Side instead.
struct Colours
{
    uint32_t Cloth, Trim, Skin;
    int TrimSlot;
};
// DressSeraph picks a row by the number of the look, so the rows must keep the order of
// SeraphLook.
constexpr Colours OfLook[SeraphLooks] = {{0xF4F0E6, 0xFFD54A, 0xE3DCC8, Lit}, {0x2A2030, 0xFF5A1F, 0x1C1622, Glow},
                                         {0xB9A9CC, 0xE6A8FF, 0x8E7BA6, Glow}};
constexpr uint32_t Horn = 0x16121C, Fire = 0xFF5A1F, Ember = 0xFFA347, Gold = 0xFFD54A;

/// Each of its halves is light or dark.
struct Side
{
    // -1 for the left half and 1 for the right; multiplying a sideways position by it mirrors the
    // part.
    float S;
    bool Light;

    uint32_t Either(uint32_t light, uint32_t dark) const { return Light ? light : dark; }
    int TrimSlot() const { return Light ? Lit : Glow; }
};

void Skirt(RigBuilder& b, SeraphLook look, const Colours& colours)
{
    b.On(Robe).Prism({0, 0.45f, 0}, 0.64f, 0.34f, 1.2f, 12, colours.Cloth);
    b.Prism({0, 0.38f, 0}, 0.7f, 0.66f, 0.13f, 12, colours.Trim, colours.TrimSlot);
    for (int i = 0; i < 6; ++i)
    {
        // The strips stand at 30, 90 and so on up to 330 degrees, and the same turn places and
        // orients each. Their lean of 13 degrees nearly matches the skirt, which narrows by 0.3
        // over a height of 1.2, or about 14 degrees.
        const float turn = 30.0f + 60 * i;
        b.Box(Euler(0, turn, 0) * Vec3(0, 1.02f, 0.49f), {0.07f, 1.0f, 0.06f}, Euler(-13, turn, 0), colours.Skin);
    }
    if (look == SeraphLook::Light)
        return;
    for (int i = 0; i < 5; ++i)
    {
        const uint32_t hash = ArtHash::Of(i, 8, 701);
        // Height and angle come from one hash, shifted by 8 bits for the height so that the two
        // don't simply rise together.
        const float y = 0.6f + 0.8f * ArtHash::Unit(hash >> 8);
        const float angle = look == SeraphLook::Dark ? Pi * ArtHash::Signed(hash) : -Pi / 2 + 1.4137167f * ArtHash::Signed(hash);
        // The distance from the middle shrinks with the height, as the skirt does, which keeps the
        // embers on the cloth: about 0.60 at a height of 0.6 and 0.43 at 1.4.
        b.Box(EggModels::Around(angle, 0.63f - 0.24f * Clamp01((y - 0.45f) / 1.15f), y), {0.08f, 0.05f, 0.08f},
              Euler(0, -angle * RadToDeg, 0), Ember, Glow);
    }
}

/// Five rays on its side of the halo.
void HaloHalf(RigBuilder& b, float s)
{
    for (int j = 0; j < 5; ++j)
    {
        // The added half step puts the rays at 18, 54, 90, 126 and 162 degrees within their half.
        // Two halves then join into ten rays spaced evenly by 36 degrees, with none doubled at the
        // seam.
        const float angle = (j + 0.5f) / 5 * Pi + (s < 0 ? Pi / 2 : -Pi / 2);
        b.Box(EggModels::Around(angle, 0.36f, 3.5f), {0.25f, 0.06f, 0.07f}, Euler(0, -(angle * RadToDeg + 90), 0), Gold, Glow);
    }
}

// Three pieces, each thinner than the last, lean outward by 25 and 48 degrees and then straighten
// to 10, which bends the horn; the last runs out to a glowing point.
void HornOf(RigBuilder& b, float s)
{
    b.Prism({0.17f * s, 3.14f, 0}, 0.09f, 0.07f, 0.3f, 6, Euler(-15, 0, -25 * s), Horn);
    b.Prism({0.29f * s, 3.4f, -0.07f}, 0.07f, 0.05f, 0.26f, 6, Euler(-30, 0, -48 * s), Horn);
    b.Prism({0.46f * s, 3.54f, -0.16f}, 0.05f, 0, 0.2f, 6, Euler(-20, 0, -10 * s), Fire, Glow);
}

// Used for the eye's bone in Build and for the pupil in HalfBody, so the pupil turns about its own
// place.
Vec3 EyeAt(float s) { return {0.13f * s, 2.98f, 0.35f}; }

void HalfBody(RigBuilder& b, const Side& side)
{
    const float s = side.S;
    b.On(Chest).HalfBall({0, 2.18f, 0.06f}, {0.82f, 0.78f, 0.62f}, s, side.Either(0xD9A93A, 0x2B2430));
    b.Ball({0.48f * s, 2.42f, 0}, {0.5f, 0.38f, 0.52f}, side.Either(0xE3DCC8, 0x1C1622));
    b.Ball({0.5f * s, 2.5f, 0}, {0.44f, 0.26f, 0.46f}, side.Either(0xD9A93A, 0x3A2848));
    if (side.Light)
    {
        b.Box({0.13f * s, 2.2f, 0.35f}, {0.14f, 0.14f, 0.05f}, Euler(0, 0, 45), Gold, Glow);
        // Chest is still the current bone here; moved below the line that picks Head, the halo
        // would tip with each nod.
        HaloHalf(b, s);    // over the head, which may nod
    }
    else
        b.Box({0.13f * s, 2.2f, 0.35f}, {0.06f, 0.34f, 0.05f}, Euler(0, 0, 20 * s), Fire, Glow);

    b.On(Head).HalfBall({0, 2.94f, 0.08f}, {0.62f, 0.66f, 0.64f}, s, side.Either(0xF7E7C6, 0x4A3A58));
    b.Box({0.14f * s, 3.1f, 0.35f}, {0.19f, 0.05f, 0.06f}, Euler(0, 20 * s, 14 * s), side.Either(0xD9A93A, Horn));
    // The pupil goes on the eye's bone, which is why the horns below need Head picked anew.
    b.On(s < 0 ? EyeL : EyeR).Pupil(EyeAt(s), {0.12f, 0.13f, 0.05f});
    if (!side.Light)
        HornOf(b.On(Head), s);

    b.On(s < 0 ? ArmL : ArmR).Prism({0.65f * s, 1.52f, 0.08f}, 0.23f, 0.13f, 0.95f, 8, Euler(-4, 0, 4 * s),
                                    side.Either(0xF4F0E6, 0x2A2030));
    b.Prism({0.65f * s, 1.49f, 0.08f}, 0.25f, 0.24f, 0.1f, 8, side.Either(Gold, Fire), side.TrimSlot());
    b.Ball({0.65f * s, 1.4f, 0.1f}, {0.22f, 0.26f, 0.22f}, side.Either(0xF7E7C6, 0x3A2E44));
}

// The wings' upper edge, from shoulder to tip.
Vec3 Shoulder(float s) { return {0.32f * s, 2.5f, -0.3f}; }
Vec3 WingTip(float s) { return {1.45f * s, 3.05f, -0.5f}; }

void FeatherWing(RigBuilder& b, float s)
{
    const Vec3 spar = WingTip(s) - Shoulder(s);
    // The feathers are spaced along the wing's edge from 0.1 to 1.0 of its length. Toward the tip
    // they spread further, from 4 to 52 degrees, and grow from 0.8 to 1.58.
    for (int j = 0; j < 7; ++j)
    {
        const Quat turn = Euler(-8, 0, (8 * j + 4) * s);
        const float length = 0.8f + 0.13f * j;
        // Moves the centre down by half the feather's length, less 0.08, so that feathers of
        // different length all begin just above the edge of the wing. The small step in depth
        // keeps overlapping feathers from lying in one plane.
        const Vec3 centre = Shoulder(s) + spar * (0.1f + 0.15f * j) + Vec3(0, 0, -0.025f * j) + turn * Vec3(0, 0.08f - length / 2, 0);
        b.Ball(centre, {0.27f, length, 0.07f}, turn, j % 2 ? 0xFFF0D0 : 0xFFF8E8, Glow);
        b.Ball(centre + turn * Vec3(0, 0.1f - length / 2, 0.02f), {0.19f, 0.24f, 0.07f}, turn, Gold, Glow);
    }
    for (int k = 0; k < 4; ++k)
        b.Ball(Shoulder(s) + spar * (0.12f + 0.24f * k) + Vec3(0, -0.12f, 0.05f), {0.44f, 0.5f, 0.1f}, Euler(0, 0, 24 * s), 0xFFFDF4, Glow);
}

void BatWing(RigBuilder& b, float s)
{
    const Vec3 root = Shoulder(s), tip = WingTip(s);
    const Vec3 fingers[] = {{1.62f * s, 1.65f, -0.55f}, {1.18f * s, 1.75f, -0.52f}, {0.74f * s, 1.78f, -0.42f}, {0.36f * s, 1.95f, -0.32f}};
    // Runs from the tip to the shoulder, like fingers, because the two are paired by index.
    const Vec3 roots[] = {tip, Lerp(root, tip, 0.72f), Lerp(root, tip, 0.42f), root};
    for (int j = 0; j < 4; ++j)
        EggModels::Stick(b, roots[j], fingers[j], 0.06f, Horn);
    // The skin between two fingers hangs in an arch, and glows along its edge.
    for (int j = 0; j < 3; ++j)
    {
        // Raising the middle by 0.24 makes the arch: between the first two fingers, which end at
        // 1.65 and 1.75, the hem hangs at 1.94.
        const Vec3 hem = (fingers[j] + fingers[j + 1]) * 0.5f + Vec3(0, 0.24f, 0);
        // Draws each triangle in both windings, so the thin skin can be seen from the front and
        // from behind.
        const auto skin = [&](const Vec3& a, const Vec3& c, const Vec3& d)
        {
            b.Triangle(a, c, d, 0x4A3258);
            b.Triangle(a, d, c, 0x4A3258);
        };
        // Three triangles meet at the hem point and fill the area between two fingers and the
        // wing's edge without covering the notch below the arch.
        skin(roots[j], fingers[j], hem);
        skin(roots[j], hem, roots[j + 1]);
        skin(roots[j + 1], hem, fingers[j + 1]);
        EggModels::Stick(b, fingers[j], hem, 0.045f, Fire, Glow);
        EggModels::Stick(b, hem, fingers[j + 1], 0.045f, Fire, Glow);
    }
    b.Box(tip, Vec3(0.14f), Euler(45, 0, 45), Ember, Glow);
}

float Build(RigBuilder& b)
{
    b.AddBone("Body", 0, {0, 1.55f, 0});
    b.AddBone("Chest", Body, {0, 2.05f, 0});
    b.AddBone("Head", Chest, {0, 2.75f, 0.05f});
    b.AddBone("WingL", Chest, Shoulder(-1));
    b.AddBone("WingR", Chest, Shoulder(1));
    b.AddBone("ArmL", Chest, {-0.56f, 2.45f, 0});
    b.AddBone("ArmR", Chest, {0.56f, 2.45f, 0});
    b.AddBone("Robe", Body, {0, 1.5f, 0});
    for (const float s : Sides)
        b.AddEye(Head, EyeAt(s));
    // Comes last, because it places shapes on bones that must exist by now, including both eyes.
    DressSeraph(b, SeraphLook::Light);
    return 3.5f;
}

void Pose(Creature& body, const GuardianMood& mood)
{
    const float rush = mood.Chase * mood.Moving, calm = 1 - mood.Chase;
    // Hovers around 0.3 at rest and 0.65 on a full alert; being stuck at 1 brings either down to
    // 40 percent, so 0.3 becomes 0.12.
    body.Hold((1 - 0.6f * mood.Stuck) * (0.35f * mood.Alert + 0.1f * mood.Sway(2.1f) + 0.3f), 16 * rush - 10 * mood.Alert, 0,
              3 * mood.Sway(1.3f) + mood.Wiggle);
    body.Turn(Body, 6 * mood.Chase, calm * 5 * mood.Sway(0.9f));
    body.Turn(Chest, 4 * mood.Chase - 8 * mood.Alert, 0, 4 * mood.Sway(0.7f));
    body.Turn(Head, -10 * mood.Alert - 12 * mood.Chase, calm * 8 * mood.Sway(0.5f));
    // The wingbeat quickens with the mood: the value given to Sway grows from 2.4 at rest to 7.9
    // in a full chase.
    const float beat = mood.Sway(5.5f * mood.Chase + 2.4f + 8 * mood.Stuck), back = 28 * rush - 12 * mood.Alert;
    // At rest the wings swing 12 degrees around -8, from -20 to 4 while the beat stays within -1
    // and 1. An alert raises them by 45, and sleep lowers them by 30.
    const float lift = 45 * mood.Alert + (22 * mood.Chase + 12 + 18 * mood.Stuck) * beat - 8 - 30 * mood.Sleep;
    body.Turn(WingL, 0, -back, -lift);
    body.Turn(WingR, 0, back, lift);
    // Reach and open act alike on both arms, but tug is added to one and taken from the other, so
    // the arms pull in turn when stuck.
    const float reach = -60 * rush - 120 * mood.Alert, open = 8 + 18 * mood.Alert, tug = 25 * mood.Stuck * mood.Sway(11);
    body.Turn(ArmL, reach + 4 * mood.Sway(1.1f) + tug, 0, -open);
    body.Turn(ArmR, reach + 4 * mood.Sway(1.1f, 1) - tug, 0, open);
    body.Turn(Robe, 18 * mood.Moving + 4 * mood.Sway(1.7f) + 8 * mood.Stuck * mood.Sway(14), 0, 3 * mood.Sway(1.2f));
}

}

// Needs a rig whose bones are numbered as in Build, since it adds none itself. In the split look
// the left half is light and the right one dark.
void DressSeraph(RigBuilder& b, SeraphLook look)
{
    const Colours& colours = OfLook[static_cast<int>(look)];
    Skirt(b, look, colours);
    b.On(Body).Prism({0, 1.52f, 0}, 0.4f, 0.38f, 0.2f, 10, colours.Trim, colours.TrimSlot);
    b.On(Chest).Ball({0, 2.08f, 0}, {0.98f, 1.05f, 0.6f}, colours.Cloth);
    b.Ball({0, 2.58f, 0}, {0.6f, 0.42f, 0.48f}, colours.Cloth);
    b.On(Head).Ball({0, 3.0f, -0.08f}, {0.86f, 0.92f, 0.76f}, colours.Cloth);    // a hood
    b.Prism({0, 2.62f, -0.02f}, 0.4f, 0.24f, 0.18f, 10, colours.Trim, colours.TrimSlot);
    for (const float s : Sides)
    {
        const Side side{s, look == SeraphLook::Light || (look == SeraphLook::Split && s < 0)};
        HalfBody(b, side);
        // The spar and both wing functions rely on this choice; they don't pick a bone themselves.
        b.On(s < 0 ? WingL : WingR);
        b.Limb(Shoulder(s), WingTip(s), 0.11f, 0.06f, side.Either(0xE3DCC8, Horn));
        side.Light ? FeatherWing(b, s) : BatWing(b, s);
    }
}

// Stride stays at its default, since the figure floats on a robe and has no legs.
const GuardianSpecies Seraph{.Build = Build, .Pose = Pose, .Reach = Bounds::FromCenter({0, 2.2f, -0.3f}, {7.5f, 5.2f, 4}),
                             .Eyes = SeraphEyes[0],
                             .SleepBone = Head, .SleepPitch = 20};

}
