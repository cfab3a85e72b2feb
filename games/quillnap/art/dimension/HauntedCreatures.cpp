/*
 * Builds the meshes of two creatures and of five keepsakes. Each Build function fills a new mesh
 * from the kit and returns it by value, with no state shared between them. Bodies, heads and the
 * tail are separate meshes so that each can be turned by itself. Paired parts are drawn once per
 * side with x multiplied by −1 or 1, and so are their rolls. The dog is in the Ghost slot except
 * for its eyes, while the keepsakes mix Ghost with Glow.
 */
#include "games/quillnap/art/dimension/DimensionParts.h"

// Scarecrows with pumpkin heads, and the ghost of a dog with what it remembers. Each part's origin is the joint it turns about.
namespace Zuvo::Games::Quillnap::DimensionModels
{

PaletteMesh BuildHeadBody(EggArtKit& kit)
{
    constexpr uint32_t Boots = 0x3E4A2A, Coat = 0x4E3A5A, Sleeves = 0x624A70, Patch = 0x8A7A4A, Straw = 0xD9B860;
    PaletteMesh m(kit);
    for (const float s : Sides)
    {
        m.Box({0.14f * s, 0.35f, 0}, {0.14f, 0.7f, 0.16f}, Euler(0, 0, 4 * s), Post);
        m.Box({0.16f * s, 0.06f, 0.06f}, {0.16f, 0.12f, 0.28f}, Boots);
        m.Box({0.15f * s, 0.45f, 0.085f}, {0.08f, 0.1f, 0.02f}, Patch);

        // Sleeve, forearm and hand are all placed from these three points, so moving one keeps the
        // arm joined.
        const Vec3 shoulder(0.25f * s, 1.16f, 0), elbow(0.48f * s, 0.95f, 0.18f), wrist(0.55f * s, 0.95f, 0.45f);
        Stick(m, shoulder, elbow, 0.13f, Sleeves);
        Stick(m, elbow, wrist, 0.07f, Post);
        m.Ball(wrist + Vec3(0, 0, 0.06f), {0.16f, 0.12f, 0.18f}, PumpkinLeaf);
        for (const float roll : {-30.0f, 30.0f})
            m.Box(elbow + Vec3(0.01f * s, -0.04f, 0.07f), {0.03f, 0.16f, 0.03f}, Euler(50, 0, roll), Straw);
    }
    m.Box({0, 0.98f, 0}, {0.5f, 0.6f, 0.32f}, Coat);
    m.Box({0, 0.68f, 0}, {0.56f, 0.16f, 0.36f}, Sleeves);
    m.Box({0, 0.8f, 0}, {0.52f, 0.05f, 0.34f}, 0xB89A6A);
    m.Box({0.13f, 1.05f, 0.165f}, {0.12f, 0.12f, 0.02f}, Euler(0, 0, 8), Patch);
    for (int i = 0; i < 3; ++i)
        m.Box({0, 0.9f + 0.12f * i, 0.165f}, {0.04f, 0.04f, 0.02f}, Brass);
    for (int i = 0; i < 8; ++i)
    {
        // Eight tufts at 45 degree steps form an oval collar. The pitch follows the sine and the
        // roll the cosine, so each tuft leans outwards from the neck.
        const float angle = i * Pi / 4;
        m.Box({0.2f * std::cos(angle), 1.3f, 0.14f * std::sin(angle)}, {0.04f, 0.18f, 0.04f},
              Euler(30 * std::sin(angle), 0, -30 * std::cos(angle)), Straw);
    }
    return m;
}

PaletteMesh BuildHeadTop(EggArtKit& kit, uint32_t face)
{
    constexpr uint32_t Hat = 0x3A2E46;
    constexpr float Size = 0.62f;
    PaletteMesh m(kit);
    // The third face colour is drawn Lit, and any other glows. The choice goes by the colour
    // itself, so an equal colour elsewhere in HeadFaces would be Lit too.
    Pumpkin(m, Zero, Size, NoRotation, {.Carved = true, .Round = true, .Face = face, .FaceSlot = face == HeadFaces[2] ? Lit : Glow});
    // The whole hat shares one tilted frame, so brim, crown and band stay together when it is
    // moved.
    const ModelFrame hat{m, {-0.04f, 0.42f, -0.02f}, Euler(0, 0, 12)};
    hat.Prism(Zero, 0.32f, 0.3f, 0.04f, 10, Hat);
    hat.Prism({0, 0.03f, 0}, 0.2f, 0.12f, 0.22f, 8, Hat);
    // The band is about 0.01 wider than the crown at both its edges: the crown has narrowed to
    // 0.178 where the band ends at 0.19.
    hat.Prism({0, 0.03f, 0}, 0.21f, 0.19f, 0.06f, 8, Violet);
    hat.Prism({0, 0.22f, 0}, 0.13f, 0.02f, 0.28f, 8, Euler(-12, 0, 34), Hat);    // its tip has given up
    return m;
}

PaletteMesh BuildEchoBody(EggArtKit& kit)
{
    constexpr uint32_t Fur = 0xDDEBFF, Shade = 0xB8CCF0;
    PaletteMesh m(kit);
    // The negative pitch raises the chest above the haunches, which makes the dog sit.
    m.Box({0, 0.42f, -0.05f}, {0.42f, 0.5f, 0.42f}, Euler(-18, 0, 0), Fur, Ghost);
    m.Box({0, 0.2f, -0.18f}, {0.5f, 0.3f, 0.5f}, Shade, Ghost);
    m.Box({0, 0.6f, 0.1f}, {0.36f, 0.16f, 0.14f}, 0xEEF6FF, Ghost);
    m.Box({0, 0.02f, -0.1f}, {0.6f, 0.04f, 0.6f}, 0x9DD8FF, Ghost);
    for (const float s : Sides)
    {
        m.Box({0.12f * s, 0.2f, 0.15f}, {0.1f, 0.4f, 0.1f}, Fur, Ghost);
        m.Box({0.12f * s, 0.04f, 0.2f}, {0.12f, 0.06f, 0.16f}, Shade, Ghost);
        m.Box({0.24f * s, 0.1f, -0.15f}, {0.12f, 0.2f, 0.3f}, Shade, Ghost);
    }
    return m;
}

PaletteMesh BuildEchoHead(EggArtKit& kit)
{
    constexpr uint32_t Nose = 0x6A7AA8;
    PaletteMesh m(kit);
    m.Box({0, 0.14f, 0.04f}, {0.32f, 0.3f, 0.3f}, 0xDDEBFF, Ghost);
    m.Box({0, 0.08f, 0.24f}, {0.18f, 0.14f, 0.16f}, 0xEEF6FF, Ghost);
    m.Box({0, 0.12f, 0.33f}, {0.07f, 0.05f, 0.03f}, Nose, Ghost);
    m.Box({0, 0.02f, 0.31f}, {0.1f, 0.025f, 0.03f}, Nose, Ghost);
    for (const float s : Sides)
    {
        // The eyes stand 0.015 out of the face, whose front is at z = 0.19; flush with it they
        // would flicker.
        m.Box({0.08f * s, 0.19f, 0.195f}, {0.06f, 0.06f, 0.02f}, 0x9DF2FF, Glow);
        m.Box({0.19f * s, 0.12f, 0.02f}, {0.07f, 0.24f, 0.14f}, 0xA8BEE8, Ghost);
    }
    return m;
}

PaletteMesh BuildEchoTail(EggArtKit& kit)
{
    PaletteMesh m(kit);
    // The lower end comes out almost at the origin, at a height of 0.08 − 0.13 × sin 35° ≈ 0.005,
    // so the tail swings from its root. The next piece is steeper and curls it upwards.
    m.Box({0, 0.08f, -0.12f}, {0.08f, 0.08f, 0.26f}, Euler(35, 0, 0), 0xDDEBFF, Ghost);
    m.Box({0, 0.2f, -0.25f}, {0.07f, 0.07f, 0.14f}, Euler(55, 0, 0), 0xEEF6FF, Ghost);
    return m;
}

namespace
{

void RedBall(PaletteMesh& m)
{
    m.Ball(Zero, Vec3(0.26f), 0xFF9A8A, Ghost);
    // The stripe's radius of 0.138 is just more than the ball's 0.13, so it shows all the way
    // round.
    m.Prism({0, -0.025f, 0}, 0.138f, 0.138f, 0.05f, 12, NoRotation, 0xFFFFFF, Glow, false);
}

void GnawedBone(PaletteMesh& m)
{
    m.Box(Zero, {0.3f, 0.07f, 0.07f}, 0xFFF6E8, Ghost);
    for (const float x : Sides)
        for (const float z : Sides)
            m.Ball({0.16f * x, 0, 0.04f * z}, Vec3(0.09f), 0xFFF6E8, Glow);
}

void Collar(PaletteMesh& m)
{
    // Ten links of 0.09 on a circle of radius 0.13 have about 0.082 each, so they overlap and
    // close the ring.
    for (int i = 0; i < 10; ++i)
        m.Box(HeadingVector(36 * i) * 0.13f, {0.09f, 0.045f, 0.03f}, Euler(0, 36 * i, 0), 0x6AA8FF, Ghost);
    m.Box({0, -0.05f, 0.15f}, {0.07f, 0.07f, 0.02f}, Euler(0, 0, 45), 0xFFE08A, Glow);
}

void StoryBook(PaletteMesh& m)
{
    const ModelFrame book{m, Zero, Euler(-35, 0, 0)};    // open, so that its pages can be seen
    for (const float s : Sides)
    {
        // The roll has the sign of the side, which lifts both outer edges and leaves the spine
        // lowest.
        const ModelFrame half = book.Part({0.09f * s, 0, 0}, Euler(0, 0, 14 * s));
        half.Box(Zero, {0.19f, 0.04f, 0.26f}, 0xC8A8FF, Ghost);
        for (int i = -1; i <= 1; ++i)
            half.Box({0, 0.025f, 0.07f * i}, {0.12f, 0.01f, 0.025f}, 0xFFFFFF, Glow);
    }
}

void Photograph(PaletteMesh& m)
{
    constexpr uint32_t Friend = 0x8A6A4A, Dog = 0x7A9AD0;
    m.Box(Zero, {0.26f, 0.32f, 0.03f}, Brass, Ghost);
    // Frame, picture and figures end at z = 0.015, 0.023 and 0.03, so each layer shows in front of
    // the one behind.
    m.Box({0, 0, 0.018f}, {0.2f, 0.26f, 0.01f}, 0xF2E2C0, Glow);
    m.Box({0.04f, -0.03f, 0.025f}, {0.06f, 0.14f, 0.01f}, Friend, Glow);
    m.Box({0.04f, 0.07f, 0.025f}, {0.05f, 0.05f, 0.01f}, Friend, Glow);
    m.Box({-0.04f, -0.07f, 0.025f}, {0.08f, 0.05f, 0.01f}, Dog, Glow);
    m.Box({-0.07f, -0.03f, 0.025f}, {0.04f, 0.05f, 0.01f}, Dog, Glow);
}

}

PaletteMesh BuildMemory(EggArtKit& kit, int memory)
{
    // The memory number is the place in this list, so a new order would change which keepsake a
    // number gives.
    constexpr std::array Memories{RedBall, GnawedBone, Collar, StoryBook, Photograph};
    PaletteMesh m(kit);
    // A number out of range doesn't fail: −1 gives the ball and 5 or more the photograph.
    Memories[std::clamp(memory, 0, static_cast<int>(Memories.size()) - 1)](m);
    return m;
}

}
