/*
 * Builds two stalls, a shop with six goods on its counter and an open laboratory with a vat.
 * ExperimentShop and Laboratory take a frame whose +z side faces the customer and add solids to
 * its mesh. On the way they fill canvas.Lab with spots, sizes and directions, already converted
 * out of the frame, for whatever is drawn there later. Those values repeat measures of the models,
 * so the two must change together. As the customer looks towards −z, their left is +x.
 */
#include "games/quillnap/valley/Booth.h"

// The experiment shop and the laboratory beside the plaza. What moves in them is shown by a view, at the spots kept here.
namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr int Glow = PaletteMesh::Glow;
constexpr uint32_t White = 0xE8EEF0, Grey = 0x8C96A3, DarkGrey = 0x6E7780, Black = 0x2B3038, Teal = 0x3FD9A0, Copper = 0xC87533, Brass = 0xD9A441,
                   Glass = 0xDCEBF2, Cork = 0x8A5A36;
constexpr float Sides[] = {-1, 1};

// Adds a coil and appends its glowing ball's centre to CoilTops, with place and scale worked in.
// The list grows by one per call: one for the shop, two for the laboratory.
void TeslaCoil(ValleyCanvas& canvas, PaletteMesh& mesh, const Vec3& foot, float scale)
{
    const ModelFrame coil{mesh, foot, NoRotation, scale};
    coil.Prism(Zero, 0.45f, 0.38f, 0.35f, 8, DarkGrey);
    coil.Prism({0, 0.35f, 0}, 0.16f, 0.12f, 2, 8, Copper);
    // Six windings from 0.55 to 1.95, within the core's 0.35 to 2.35.
    for (int i = 0; i < 6; ++i)
        coil.Prism({0, 0.55f + 0.28f * i, 0}, 0.22f, 0.22f, 0.06f, 8, Brass);
    coil.Prism({0, 2.35f, 0}, 0.42f, 0.42f, 0.12f, 10, DarkGrey);
    const Vec3 top(0, 2.75f, 0);
    coil.Ball(top, Vec3(0.5f), 0x8FE9FF, Glow);
    canvas.Lab.CoilTops.push_back(coil.Point(top));
}

// Two shelves by the back wall with five bottles each, spread evenly from 0.6 inside one end to
// 0.6 inside the other: a width of 4 gives x −1.4, −0.7, 0, 0.7 and 1.4.
void Potions(const ModelFrame& shop, float width, float depth)
{
    constexpr uint32_t Colours[] = {0x7CFF8A, 0xFF7AC8, 0xFFD24D, 0x6FE3FF};
    for (int shelf = 0; shelf < 2; ++shelf)
    {
        const float y = 1.55f + 0.6f * shelf, z = 0.45f - depth / 2;
        shop.Box({0, y, z}, {width - 0.6f, 0.05f, 0.33f}, Grey);
        for (int i = 0; i < 5; ++i)
        {
            const ModelFrame potion = shop.Part({0.6f - width / 2 + (width - 1.2f) * i / 4, y + 0.03f, z});
            // The upper shelf starts two colours on, so no bottle stands above one of its own
            // colour.
            const uint32_t colour = Colours[(i + 2 * shelf) % 4];
            // Tall and round bottles alternate along a shelf and between the shelves.
            if ((shelf + i) % 2)
            {
                potion.Prism(Zero, 0.07f, 0.07f, 0.3f, 6, colour, Glow);
                potion.Box({0, 0.33f, 0}, {0.1f, 0.06f, 0.1f}, Cork);
                continue;
            }
            potion.Prism(Zero, 0.14f, 0.06f, 0.2f, 6, colour, Glow);
            potion.Prism({0, 0.2f, 0}, 0.045f, 0.045f, 0.12f, 6, Glass);
        }
    }
}

// The six goods, in the order of the shop's list

void SpeedBooster(const ModelFrame& g)
{
    // This and the other goods are modelled from the origin up, with their front towards +z, so
    // the shop can set any of them on its counter.
    g.Prism(Zero, 0.13f, 0.13f, 0.32f, 8, 0xFFB347);
    g.Box({0, 0.18f, 0.135f}, {0.08f, 0.16f, 0.01f}, Euler(0, 0, -20), 0xFFF27A, Glow);
    g.Prism({0, 0.32f, 0}, 0.135f, 0.12f, 0.03f, 8, Grey);
}
void LuckBooster(const ModelFrame& g)
{
    g.Prism(Zero, 0.09f, 0.09f, 0.28f, 6, 0x7CFF8A, Glow);
    g.Box({0, 0.31f, 0}, {0.1f, 0.06f, 0.1f}, Cork);
    for (int i = 0; i < 4; ++i)    // a clover
        g.Part({0, 0.48f, 0}, Euler(0, 0, 45 + 90 * i)).Box({0, 0.06f, 0}, {0.09f, 0.09f, 0.02f}, 0x4FB84A);
}
void ScrambledSerum(const ModelFrame& g)
{
    g.Ball({0, 0.16f, 0}, Vec3(0.3f), 0xFF7AC8, Glow);
    g.Prism({0, 0.28f, 0}, 0.05f, 0.05f, 0.18f, 6, Glass);
    g.Box({0, 0.16f, 0.15f}, {0.16f, 0.05f, 0.01f}, Euler(0, 0, 30), 0xFFD24D, Glow);
    g.Box({0, 0.2f, 0.14f}, {0.12f, 0.04f, 0.01f}, Euler(0, 0, -25), 0x6FE8B0, Glow);
}
void Experiment013(const ModelFrame& g)
{
    g.Box({0, 0.15f, 0}, {0.36f, 0.3f, 0.3f}, 0xC98A4A);
    // The strips span 0.15 to 0.16 in z: they lie on the box's front face, not in it.
    for (const float s : Sides)
        g.Box({-0.12f * s, 0.15f, 0.155f}, {0.04f, 0.3f, 0.01f}, Cork);
    for (int i = 0; i < 3; ++i)
        g.Box({0.04f * i - 0.06f, 0.27f - 0.02f * i, 0.158f}, {0.03f, 0.05f, 0.012f}, 0xF4F1EA);
}
void Experiment001(const ModelFrame& g)
{
    g.Prism(Zero, 0.15f, 0.12f, 0.12f, 8, Grey);
    g.Ball({0, 0.32f, 0}, {0.3f, 0.38f, 0.3f}, 0xC8D3E0);
    // A little wider than the ball, 0.155 against 0.15, so that the band shows all round.
    g.Prism({0, 0.3f, 0}, 0.155f, 0.155f, 0.05f, 10, 0x4DFFB8, Glow);
}
void ExtinctionEgg(const ModelFrame& g)
{
    // Raised by 0.01 so as not to share a plane with the counter.
    g.Disc({0, 0.01f, 0}, 0.18f, 0.18f, 8, 0xD9BF73);
    g.Ball({0, 0.2f, 0}, {0.28f, 0.36f, 0.28f}, 0xB8A585);
    g.Box({0, 0.24f, 0.14f}, {0.12f, 0.02f, 0.01f}, Euler(0, 0, 25), 0x6B5A44);
}

/// A glowing vat on a plinth, its liquid 1.6 high.
void Vat(const ModelFrame& vat)
{
    vat.Prism(Zero, 0.85f, 0.85f, 0.22f, 12, Grey);
    vat.Prism({0, 0.22f, 0}, 0.75f, 0.75f, 1.4f, 12, 0x5CFF7A, Glow, false);
    // The liquid's surface is a disc of its own, at 1.6; the ring above hides the seam between it
    // and the rim.
    vat.Disc({0, 1.6f, 0}, 0.75f, 0.75f, 12, 0xB8FFB0, Glow);
    vat.Ring({0, 1.64f, 0}, 0.73f, 0.87f, 12, Grey);
    for (int i = 0; i < 4; ++i)
    {
        // Four posts at the diagonals. The yaw of minus the angle turns each one's side to the
        // middle.
        const float angle = (45 + 90 * i) * DegToRad;
        vat.Box({0.81f * std::cos(angle), 0.85f, 0.81f * std::sin(angle)}, {0.1f, 1.7f, 0.1f}, Euler(0, -angle * RadToDeg, 0), DarkGrey);
    }
    vat.Prism({0, 0.75f, 0}, 0.79f, 0.79f, 0.08f, 12, DarkGrey);
}

void LabFrame(const ModelFrame& lab, float width, float depth)
{
    // Posts are 0.2 thick, so an inset of 0.1 brings their outer faces level with width and depth.
    const float x = width / 2 - 0.1f, z = depth / 2 - 0.1f;
    lab.Box({0, 0.1f, 0}, {width + 0.3f, 0.2f, depth + 0.3f}, DarkGrey);
    lab.Box({0, 0.205f, 0}, {width + 0.1f, 0.01f, depth + 0.1f}, Black);
    // Two loops over the same signs give the four corner posts; the outer one also adds the two
    // beams of its side.
    for (const float s : Sides)
    {
        for (const float t : Sides)
            lab.Box({s * x, 1.7f, t * z}, {0.2f, 3.4f, 0.2f}, Grey);
        lab.Box({0, 3.4f, s * z}, {width, 0.22f, 0.22f}, Grey);
        lab.Box({s * x, 3.4f, 0}, {0.22f, 0.22f, depth}, Grey);
    }
    lab.Box({0, 1.8f, 0.2f - depth / 2}, {width - 0.2f, 3.2f, 0.12f}, Black);
    for (int i = 0; i < 3; ++i)
        lab.Box({0, 0.8f + 0.85f * i, 0.32f - depth / 2}, {width - 0.5f, 0.1f, 0.1f}, i == 1 ? Copper : Grey);
    for (int i = 0; i < 4; ++i)
    {
        const ModelFrame gauge = lab.Part({-0.9f + 0.6f * i, 2.35f, 0.28f - depth / 2});
        // A prism stands upright; the pitch of 90 lays it down so that its round end faces the
        // customer.
        gauge.Prism(Zero, 0.16f, 0.16f, 0.04f, 10, Euler(90, 0, 0), White);
        // Needles point to −40, −5, 30 and 65°, so that no two gauges read the same.
        gauge.Box({0, 0, 0.05f}, {0.02f, 0.12f, 0.01f}, Euler(0, 0, 35 * i - 40), 0xFF5A4F, Glow);
        gauge.Box({0, 0.32f, 0.03f}, {0.08f, 0.08f, 0.02f}, i % 2 ? 0xFFD24D : 0x7CFF8A, Glow);
    }
}

}

void ExperimentShop(ValleyCanvas& canvas, const ModelFrame& shop, float width, float depth)
{
    // Booth and Awning get the same height of 3.1; the two belong together.
    Booth(shop, width, depth, 3.1f, {White, Grey, White, 0xC9D3DA, Grey});
    shop.Box({0, 0.3f, 0.31f - depth / 2}, {width, 0.08f, 0.04f}, Teal);
    shop.Box({0, 0.62f, depth / 2 + 0.01f}, {width - 0.3f, 0.12f, 0.02f}, Teal);
    Awning(shop, width, depth, 3.1f, Teal, White);
    Potions(shop, width, depth);

    // Each row pairs a place on the counter with the function that draws the good there. A new one
    // needs just a row and a function.
    constexpr struct
    {
        float Along;    ///< The counter: −1 its left end for a customer, 1 its right.
        void (*Draw)(const ModelFrame&);
    } Goods[] = {{-0.95f, SpeedBooster}, {-0.58f, LuckBooster},  {-0.2f, ScrambledSerum},
                 {0.2f, Experiment013},  {0.58f, Experiment001}, {0.95f, ExtinctionEgg}};
    for (const auto& good : Goods)
    {
        // The minus sign turns the customer's left into +x: with a width of 4, −0.95 lands at x
        // 1.57. The 0.35 keeps goods off the counter's ends.
        const ModelFrame place = shop.Part({-(width / 2 - 0.35f) * good.Along, 1.15f, depth / 2 - 0.45f});
        good.Draw(place);
        // The function's address tells which good this is, so the spot stays right if the rows are
        // reordered. It lies at the height of the ball's middle, 0.2 before it.
        if (good.Draw == Experiment001)
            canvas.Lab.Exp001Spot = place.Point(0, 0.32f, 0.2f);
    }
    canvas.Lab.ExperimentShopFacing = shop.Turn;

    const ModelFrame sign = shop.Part({0, 3.9f, depth / 2 - 0.2f});
    sign.Box(Zero, {1.8f, 1, 0.12f}, 0x1E2A2A);
    sign.Prism({0, -0.25f, 0.07f}, 0.26f, 0.26f, 0.04f, 10, Euler(90, 0, 0), Teal, Glow);
    sign.Box({0, 0.08f, 0.09f}, {0.12f, 0.24f, 0.02f}, Glass, Glow);
    // Three bubbles, each smaller and higher than the one before: 0.06, 0.048 and 0.036.
    for (int i = 0; i < 3; ++i)
        sign.Box({0.1f * (1 - i), 0.24f + 0.08f * i, 0.09f}, Vec3(0.06f - 0.012f * i), Euler(0, 0, 45), 0x7CFF8A, Glow);

    canvas.Lantern(shop.Mesh, shop.Point(width / 2 - 0.4f, 2.5f, depth / 2 + 0.2f), 0.36f);
    TeslaCoil(canvas, shop.Mesh, shop.Point(width / 2 - 0.6f, 0, -0.6f), 0.85f);
}

void Laboratory(ValleyCanvas& canvas, const ModelFrame& lab, float width, float depth)
{
    LabFrame(lab, width, depth);
    // Built without the laboratory's turn or scale: the vat stands square to the mesh's axes, at
    // its full size.
    const ModelFrame vat{lab.Mesh, lab.Point(0, 0.2f, 1.5f - depth / 2)};
    Vat(vat);
    // Must equal the radius of the liquid in Vat. The surface is noted at 1.61, just above the
    // disc at 1.6.
    canvas.Lab.VatRadius = 0.75f;
    canvas.Lab.VatSurface = vat.Point(0, 1.61f, 0);

    lab.Box({0, 0.65f, depth / 2 - 0.5f}, {width - 0.5f, 0.9f, 0.8f}, Grey);
    lab.Box({0, 1.12f, depth / 2 - 0.5f}, {width - 0.4f, 0.06f, 0.9f}, Black);
    // Its origin is the worktop's upper face, 1.12 + 0.03, so pads and output start at height 0.
    const ModelFrame counter = lab.Part({0, 1.15f, depth / 2 - 0.5f});
    for (int i = -1; i <= 1; ++i)    // three eggs go in…
    {
        // The pads go from the customer's left to right, at x 1.05, 0.35 and −0.35, and the output
        // follows at −1.45.
        const ModelFrame pad = counter.Part({0.35f - 0.7f * i, 0, 0});
        pad.Ring({0, 0.01f, 0}, 0.16f, 0.24f, 10, Brass);
        pad.Disc({0, 0.005f, 0}, 0.16f, 0.16f, 10, 0x7CFF8A, Glow);
        // A pipe runs from behind each pad to one point in the vat. Both ends are converted by
        // their own frames, since those differ.
        EggModels::Stick(lab.Mesh, pad.Point(0, 0.05f, -0.3f), vat.Point(0, 0.6f, 0), 0.08f, Copper);
    }
    const ModelFrame output = counter.Part({-1.45f, 0, 0});    // …and one comes out
    output.Prism(Zero, 0.3f, 0.3f, 0.06f, 10, Black);
    output.Ring({0, 0.065f, 0}, 0.18f, 0.3f, 10, 0x4DFFB8, Glow);

    const ModelFrame screen = lab.Part({0, 2.55f, depth / 2 - 0.6f});
    // The viewer's right is the laboratory's −x, as they look at it from the front; the plain x
    // axis would mirror what is laid out along it.
    const Vec3 viewerRight = lab.Turn * Vec3(-1, 0, 0);
    screen.Box(Zero, {width - 0.9f, 0.82f, 0.1f}, Black);
    screen.Box({0, 0.43f, 0}, {width - 0.8f, 0.06f, 0.14f}, Grey);
    // The quad takes half extents: it is width − 1 by 0.72 and leaves a black edge of 0.05 in its
    // case. It lies 0.005 before the case, and the banner's spot a little further out.
    lab.Mesh.Quad(screen.Point(0, 0, 0.055f), viewerRight * ((width - 1) / 2), Up * 0.36f, 0x16222E, Glow);
    canvas.Lab.LabBannerScreen = {screen.Point(0, 0, 0.07f), viewerRight, 0.25f, 0.6f};

    const ModelFrame sign = lab.Part({0, 4.15f, depth / 2 - 0.1f});
    sign.Box(Zero, {1.9f, 1, 0.12f}, 0x1E2A2A);
    // Fork and tube lean 35° to opposite sides and cross on the sign.
    const ModelFrame fork = sign.Part({0, 0, 0.07f}, Euler(0, 0, 35)), tube = sign.Part({0, 0, 0.07f}, Euler(0, 0, -35));
    fork.Box({0, -0.22f, 0}, {0.07f, 0.36f, 0.03f}, Brass, Glow);
    for (int i = -1; i <= 1; ++i)
        fork.Box({0.06f * i, 0.12f, 0}, {0.025f, 0.38f, 0.03f}, Euler(0, 0, -12 * i), White, Glow);
    tube.Box({0, 0.05f, 0.01f}, {0.12f, 0.42f, 0.03f}, 0x7CFF8A, Glow);
    tube.Box({0, 0.3f, 0.01f}, {0.08f, 0.1f, 0.03f}, Glass, Glow);

    canvas.Lantern(lab.Mesh, lab.Point(width / 2 - 0.2f, 2.9f, depth / 2 + 0.15f), 0.36f);
    // A coil in each back corner, raised by 0.2 to stand on the floor slab.
    for (const float s : Sides)
        TeslaCoil(canvas, lab.Mesh, lab.Point(s * (width / 2 - 0.6f), 0.2f, 0.8f - depth / 2), 0.8f);
}

}
