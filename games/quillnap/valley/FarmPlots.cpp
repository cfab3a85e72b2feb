/*
 * Builds the fixed things on a farm plot. PlotStatic looks the plot up by index, makes one Site
 * from its spec and hands that to the helpers, which measure in the plot's own space: the gate
 * stands at z 0, the shelter near z 83. Fences differ, as each gets a Site of its own from its two
 * end points. The index also picks the colour, the sign's number and the flowers. The geometry
 * goes to the canvas; nothing is kept here.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/valley/ValleyCanvas.h"

// What a farm has whoever owns it. The rest follows its owner: see PlotView.h.
namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr uint32_t Wood = 0x7A5636, Rail = 0x6E7B8C, Dark = 0x2B2F38, Console = 0x3B4048;

// The Site's z axis runs from A to B, so a part needs only its distance along it. Posts are at
// most 3 apart and rails at most 12 long: a length of 20 gives 7 gaps, so 8 posts, and 2 rails of
// 10 at each height. The lower bound of 1 keeps the divisors below from being zero.
void Fence(ValleyCanvas& canvas, const FenceSegment& segment, Paint colour)
{
    const float length = glm::distance(segment.A, segment.B);
    const Site fence{canvas, segment.A, LookRotation(segment.B - segment.A)};
    const int gaps = std::max(1, static_cast<int>(std::ceil(length / 3))), rails = std::max(1, static_cast<int>(std::ceil(length / 12)));
    for (int i = 0; i <= gaps; ++i)
    {
        const float z = length * i / gaps;
        fence.Box({0, 0.65f, z}, {0.2f, 1.3f, 0.2f}, 0x8A6440);
        // Every fourth post gets a coloured cap, and so does the last: with 7 gaps, posts 0, 4 and
        // 7.
        if (i % 4 == 0 || i == gaps)
            fence.Box({0, 1.34f, z}, {0.26f, 0.1f, 0.26f}, colour);
    }
    for (int i = 0; i < rails; ++i)
        for (const float y : {0.45f, 0.98f})
            fence.Box({0, y, length * (i + 0.5f) / rails}, {0.08f, 0.14f, length / rails}, 0xA07A50);
}

/// So high that the camera behind a player passes below it.
void Gate(const Site& plot, Paint colour)
{
    constexpr float Height = 4.3f;
    for (const float x : {-3.15f, 3.15f})
        plot.Box({x, Height / 2, 0}, {0.32f, Height, 0.32f}, Wood);
    plot.Box({0, Height + 0.05f, 0}, {7.2f, 0.34f, 0.36f}, colour);
    plot.Box({0, Height + 0.32f, 0}, {7.6f, 0.12f, 0.9f}, 0x6B3A2A);
    for (const float x : {-2.2f, 2.2f})
    {
        plot.Box({x, Height - 0.12f, 0}, {0.04f, 0.3f, 0.04f}, 0x1F1C24);
        plot.Lantern({x, Height - 0.45f, 0}, 0.42f);
    }
}

void Sign(const Site& plot, int number, Paint colour)
{
    const ModelFrame sign = plot.By({-6, 1.6f, -0.16f});
    for (const float x : {-6.9f, -5.1f})
        sign.Box({x, 0.5f, -0.1f}, {0.1f, 1, 0.1f}, Wood);
    // Layers step out towards −z, where the reader stands: the panel's face is at −0.19, the text
    // at −0.2. The larger back panel leaves a border of 0.1.
    sign.Box({-6, 1.6f, -0.12f}, {2.3f, 1.3f, 0.08f}, Palette::Shade(colour, 0.6f));
    sign.Box({-6, 1.6f, -0.16f}, {2.1f, 1.1f, 0.06f}, colour);
    EggModels::Text(sign.Mesh, EggModels::Number(number, plot.Canvas.Persian), sign.Point(-6, 1.6f, -0.2f), plot.Turn * Right, Up, 0.12f, 0xFFFFFF,
                    PaletteMesh::Glow);
}

void Treadmill(const Site& plot)
{
    plot.Box({7, 0.035f, 6}, {3.3f, 0.07f, 7.3f}, Console);
    for (const float s : {-1.0f, 1.0f})
    {
        plot.Box({7 + 1.58f * s, 0.12f, 6}, {0.16f, 0.24f, 7.2f}, Rail);
        plot.Box({7 + 1.35f * s, 0.85f, 9.95f}, {0.12f, 1.7f, 0.12f}, Rail);
        plot.Box({7 + 0.95f * s, 2.05f, 10.05f}, {0.1f, 0.9f, 0.1f}, Rail);
    }
    plot.Box({7, 0.1f, 2.4f}, {3.3f, 0.2f, 0.26f}, 0x59606B);
    plot.Box({7, 1.18f, 9.65f}, {2.8f, 0.08f, 0.08f}, Dark);
    plot.Box({7, 1.64f, 9.95f}, {2.9f, 0.44f, 0.3f}, Console);
    plot.Box({7, 2.5f, 10.05f}, {2.15f, 1.55f, 0.16f}, Dark);
}

void LockPost(const Site& plot)
{
    // The place is given twice, to By and again in each part, whose offsets stay the plot's.
    const ModelFrame post = plot.By({-5, 0, 2});
    post.Prism({-5, 0, 2}, 0.17f, 0.15f, 1.3f, 8, Dark);
    post.Box({-5, 1.02f, 2}, {0.38f, 0.32f, 0.18f}, 0xE8C547);
    for (const float x : {-5.12f, -4.88f})
        post.Box({x, 1.26f, 2}, {0.06f, 0.2f, 0.06f}, 0xB5B9C0);
    post.Box({-5, 1.36f, 2}, {0.3f, 0.06f, 0.06f}, 0xB5B9C0);
}

void Shelter(const Site& plot)
{
    for (const float x : {2.5f, 11.0f})
        for (const float z : {79.0f, 88.0f})
            plot.Box({x, 1.35f, z}, {0.22f, 2.7f, 0.22f}, Wood);
    // Centred over the four posts, the roof reaches 0.6 past them on each side: 9.7 / 2 − 4.25 in
    // x, 10.2 / 2 − 4.5 in z.
    plot.Box({6.75f, 2.78f, 83.5f}, {9.7f, 0.2f, 10.2f}, 0xA8322B);
    plot.Box({6.75f, 2.96f, 83.5f}, {9.1f, 0.16f, 4.95f}, 0x8A2A24);
    plot.Box({4.2f, 0.4f, 85.5f}, {1.4f, 0.8f, 0.9f}, 0xE2C35A);
    plot.Box({6, 0.4f, 85.5f}, {1.4f, 0.8f, 0.9f}, 0xD9B84E);
    plot.Box({5.1f, 1.2f, 85.5f}, {1.4f, 0.8f, 0.9f}, 0xE2C35A);
    plot.Box({9.6f, 0.4f, 82.5f}, {0.9f, 0.8f, 1.4f}, 0xD9B84E);
    plot.Box({4, 0.25f, 81}, {1.8f, 0.5f, 0.6f}, Wood);
    // The water tops out at 0.515, just over the trough's 0.5; any lower and the solid box would
    // hide it.
    plot.Box({4, 0.505f, 81}, {1.6f, 0.02f, 0.45f}, 0x4F8FB0);
    const Vec3 lamp(2.1f, 0, 78.6f);
    plot.By(lamp).Prism(lamp, 0.07f, 0.06f, 2.3f, 6, 0x1F1C24);
    plot.Lantern(lamp + Vec3(0, 2.55f, 0), 0.4f);
}

}

void PlotStatic(ValleyCanvas& canvas, int index)
{
    const PlotSpec& spec = ValleyLayout::Plot(index);
    const Site plot = PlotSite(canvas, spec);
    const Paint colour = PlotColour(index);
    for (const FenceSegment& segment : spec.Fences)
        Fence(canvas, segment, colour);
    Gate(plot, colour);
    Sign(plot, index + 1, colour);

    const Vec3 pole(-8.6f, 0, -0.5f);
    plot.By(pole).Prism(pole, 0.07f, 0.05f, 4.4f, 6, 0xC9CED6);
    EggModels::Gem(canvas.At(plot.Point(pole)), plot.Point(pole + Vec3(0, 4.5f, 0)), 0.2f, 0xE8C547);

    Treadmill(plot);
    LockPost(plot);
    // A flowering hedge from x −11 to 11 with a way through: i from 8 to 12 gives −2.2 to 2.2 and
    // is skipped, which leaves 16 shrubs.
    for (int i = 0; i <= 20; ++i)
    {
        const float x = -11 + 1.1f * i;
        if (std::abs(x) < 3)
            continue;
        plot.Box({x, 0.14f, 24.8f}, {0.5f, 0.28f, 0.5f}, 0x4C8A3A);
        // Plot and place alone decide the colour, so each build gives the same one.
        plot.Box({x, 0.32f, 24.8f}, {0.22f, 0.1f, 0.22f}, FlowerHex[ArtHash::Of(index, RoundToInt(x * 10), 51) % FlowerHex.size()]);
    }
    Shelter(plot);
}

}
