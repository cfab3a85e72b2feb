/*
 * Draws props for the grounds of the manor: a ruined wall, a statue base with an urn or a
 * gargoyle, a patched hedge and a candelabra. Each public function draws in the frame site.Own and
 * takes its variety from the site's hash, either straight from its bits or through Chance, Sway
 * and Vary. Only the candelabra gives light. Many sizes are a little larger or smaller than their
 * neighbours, so that faces do not lie in the same plane and flicker.
 */
#include "games/quillnap/art/dimension/DimensionParts.h"

namespace Zuvo::Games::Quillnap::DimensionModels
{

namespace
{

void Urn(const ModelFrame& urn, uint32_t h, Color32 stone, uint32_t dark)
{
    urn.Prism(Zero, 0.22f, 0.14f, 0.2f, 8, stone);
    // Needs no caps: its ends of radius 0.14 and 0.42 meet the foot below and the shoulder above,
    // which have the same radii there.
    urn.Prism({0, 0.2f, 0}, 0.14f, 0.42f, 0.45f, 8, stone, Lit, false);
    urn.Prism({0, 0.65f, 0}, 0.42f, 0.3f, 0.3f, 8, stone);
    urn.Box({0.33f, 0.55f, 0}, {0.1f, 0.45f, 0.05f}, Euler(0, 0, -25), dark);
    for (int i = 0; i < 4; ++i)
    {
        const float angle = 1.6f * i, length = 0.5f + 0.35f * Chance(h, i);
        // The centre is half a length below 0.95, so a strand of any length hangs from the rim.
        // The yaw turns its thin side outward: at angle 0 it is 90 degrees, which swings z onto
        // the x axis.
        urn.Box(Around(angle, 0.42f, 0.95f - length / 2), {0.1f, length, 0.04f}, Euler(0, 90 - angle * RadToDeg, 0), Moss);
        urn.Box(Around(angle, 0.33f, 0.95f), {0.1f, 0.04f, 0.22f}, Euler(0, 90 - angle * RadToDeg, 0), Moss);
    }
}

/// A horned watcher with one wing left on the ground.
void Gargoyle(const ModelFrame& figure, Color32 stone, uint32_t dark)
{
    figure.Ball({0, 0.36f, -0.05f}, {0.62f, 0.76f, 0.66f}, stone);
    figure.Box({0, 0.88f, 0.12f}, {0.44f, 0.4f, 0.42f}, Euler(10, 0, 0), stone);
    figure.Box({0, 0.78f, 0.33f}, {0.22f, 0.06f, 0.04f}, dark);
    for (const float s : Sides)
    {
        Stick(figure, {0.14f * s, 1.04f, 0.08f}, {0.26f * s, 1.32f, 0}, 0.07f, dark);
        figure.Box({0.1f * s, 0.92f, 0.33f}, {0.09f, 0.06f, 0.03f}, 0x2A2630);
        figure.Box({0.2f * s, 0.13f, 0.28f}, {0.14f, 0.3f, 0.16f}, stone);
    }
    figure.Box({-0.32f, 0.5f, -0.28f}, {0.08f, 0.6f, 0.5f}, Euler(0, -18, -25), stone);
    // The fallen wing counts on BrokenStatue placing the figure at 1.12: 1.12 - 1.06 leaves it
    // 0.06 above the ground.
    figure.Box({0.85f, -1.06f, 0.2f}, {0.5f, 0.08f, 0.55f}, Euler(0, 35, 8), stone);
}

}

void RuinedWall(const PropSite& site)
{
    // The two piers are 1.05 wide and centred 0.975 from the middle, so they cover 0.45 to 1.5 on
    // either side and leave the gap of 0.9 between them.
    constexpr float Width = 3, Gap = 0.9f, Half = (Width - Gap) / 2, Middle = (Width + Gap) / 4, Thick = 0.5f;
    const uint32_t h = site.Hash;
    const Color32 old = Vary(0x6E6470, h), older = Vary(0x5A5260, h >> 2);
    const float height = 2.8f + 0.6f * Chance(h, 0), broken = 0.72f * height;
    const ModelFrame& wall = site.Own;
    wall.Box({-Middle, height / 2, 0}, {Half, height, Thick}, old);
    wall.Box({Middle, broken / 2, 0}, {Half, broken, Thick}, older);
    wall.Box({0.36f * Width, broken + 0.2f, 0}, {0.2f * Width, 0.4f, Thick - 0.02f}, older);
    wall.Box({0, 0.45f, 0}, {Gap, 0.9f, Thick - 0.02f}, old);
    wall.Box({0, 0.95f, 0}, {Gap + 0.16f, 0.1f, 0.6f}, StoneDark);
    for (const float s : Sides)
        wall.Box({0.26f * Gap * s, 2.2f, 0}, {0.62f * Gap, 0.2f, Thick + 0.04f}, Euler(0, 0, -38 * s), older);
    // The underside stays at 2.4 while the top follows the pier: a height of 3 gives a centre of
    // 2.7 and a size of 0.6. The height must therefore stay above 2.4.
    wall.Box({-0.14f, (2.4f + height) / 2, 0}, {0.64f, height - 2.4f, Thick - 0.02f}, old);
    for (int course = 1; course <= 4; ++course)
        for (const float face : Sides)
            wall.Box({-Middle, height * course / 5.5f, 0.25f * face}, {Half, 0.03f, 0.012f}, 0x4A4250);

    for (int i = 0; i < 5; ++i)
    {
        const uint32_t own = site.HashOf(i, 83);
        const float length = 0.8f + 1.4f * Chance(own, 0);
        // The top always ends 0.04 above the pier, whatever the length. The small step in z for
        // each strand keeps overlapping strands out of one plane.
        wall.Box({(0.27f * Chance(own, 1) - 0.45f) * Width, height - length / 2 + 0.04f, 0.27f + 0.004f * i}, {0.22f, length, 0.05f},
                 Vary(0x3E6A34, own));
    }
    for (int i = 0; i < 4; ++i)
    {
        const uint32_t own = site.HashOf(i, 89);
        wall.Box({0.45f * Width * Sway(own, 0), 0.1f, own & 1 ? -0.6f : 0.6f}, {0.36f, 0.24f, 0.28f},
                 Euler(15 * Sway(own, 1), 90 * Chance(own, 2), 15 * Sway(own, 3)), older);
    }
}

void BrokenStatue(const PropSite& site)
{
    constexpr uint32_t Dark = 0x5E5C68;
    const Color32 stone = Vary(0x8A8894, site.Hash);
    const ModelFrame& statue = site.Own;
    statue.Box({0, 0.5f, 0}, {1, 1, 1}, Dark);
    statue.Box({0, 1.06f, 0}, {1.15f, 0.12f, 1.15f}, stone);
    const ModelFrame top = statue.Part({0, 1.12f, 0});
    // The lowest bit picks the figure. Both are drawn from the top of the slab, at 1.12, as their
    // ground.
    if (site.Hash & 1)
        Urn(top, site.Hash, stone, Dark);
    else
        Gargoyle(top, stone, Dark);
    top.Box({0.3f, 0, 0.42f}, {0.5f, 0.06f, 0.34f}, Moss);
}

void Hedge(const PropSite& site)
{
    const uint32_t h = site.Hash;
    const Color32 leaf = Vary(0x2E4A2E, h);
    const ModelFrame& hedge = site.Own;
    hedge.Disc({0, 0.02f, 0}, 1.3f, 1.25f, 9, Soil);
    hedge.Ball({0, 0.95f, 0}, {2.35f, 2, 2.35f}, leaf);
    hedge.Ball({0.4f, 1.55f, -0.2f}, {1.4f, 1.1f, 1.4f}, Vary(0x36543A, h >> 3));
    for (int i = 0; i < 2; ++i)    // boards that hold it together
    {
        // Both boards use the same random turn, so they stay 150 degrees apart and never cover
        // each other.
        const float heading = 150 * i + 60 * Chance(h, 0);
        hedge.Box(HeadingVector(heading) * 1.1f + Vec3(0, 0.9f + 0.2f * i, 0), {0.5f, 0.45f, 0.1f}, Euler(0, heading, 8 - 20 * i), 0x6A4A2E);
    }
    if (h % 4 == 0)
        for (const float s : Sides)
            hedge.Prism({0.42f * s, 1.75f, 0.1f}, 0.24f, 0, 0.6f, 4, leaf);
}

void Candelabra(const PropSite& site)
{
    const ModelFrame& stand = site.Own;
    stand.Prism(Zero, 0.3f, 0.08f, 0.14f, 6, Iron);
    stand.Prism({0, 0.12f, 0}, 0.05f, 0.04f, 1.34f, 6, Iron);
    stand.Box({0, 1.44f, 0}, {0.9f, 0.05f, 0.05f}, Iron);
    for (int i = -1; i <= 1; ++i)
    {
        // The outer cups stand higher than the middle one. Chance takes i + 1 so that its index
        // runs from 0 to 2 and not from -1.
        const float high = i == 0 ? 0.02f : 0.14f, length = 0.22f + 0.1f * Chance(site.Hash, i + 1);
        const ModelFrame cup = stand.Part({0.42f * i, 1.44f + high, 0});
        cup.Box({0, -high / 2, 0}, {0.04f, high, 0.04f}, Iron);
        cup.Prism(Zero, 0.07f, 0.07f, 0.03f, 6, IronLight);
        cup.Prism({0, 0.03f, 0}, 0.04f, 0.038f, length, 6, CandleWax);
        cup.Box({0.035f, 0.03f + 0.7f * length, 0}, {0.02f, 0.5f * length, 0.03f}, 0xE8DCC0);
        Gem(cup, {0, length + 0.09f, 0}, 0.12f, Flame, Glow);
    }
    // One light serves the three flames. Its height is that of an outer flame on the shortest
    // candle: 1.44 + 0.14 + 0.22 + 0.09.
    site.Shine({0, 1.89f, 0}, LampKind::Candle);
}

}
