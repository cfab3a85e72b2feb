/*
 * Models the swamp's trees, reeds, pools and fallen logs. Each of the four functions gets a
 * PropSite, draws into its frame and takes its variation from the site's hash or index, so a site
 * looks the same whenever it is built. They keep no state and don't call each other, so their
 * order doesn't matter.
 */
#include "games/quillnap/art/dimension/DimensionParts.h"

namespace Zuvo::Games::Quillnap::DimensionModels
{

namespace
{

constexpr uint32_t SwampGlow = 0xB8FF9A, LilyPad = 0x3E6A34;

}

void BogTree(const PropSite& site)
{
    const uint32_t h = site.Hash;
    const Color32 bark = Vary(0x4A4436, h);
    const ModelFrame& tree = site.Own;
    tree.Prism(Zero, 1.12f, 0.55f, 1.1f, 8, bark, Lit, false, 0.3f);
    const ModelFrame trunk = tree.Part({0, 1.05f, 0}, Euler(5 * Sway(h, 0), 0, 5 * Sway(h, 1)));
    trunk.Prism(Zero, 0.56f, 0.32f, 4.4f, 8, bark, Lit, false, 0.3f);
    // Starts at the upper end of the leaning trunk but takes the tree's own turn, so the crown
    // stays level. The scale has to be handed on, or a resized tree would get a crown of the
    // normal size.
    const ModelFrame crown{tree.Mesh, trunk.Point(0, 4.4f, 0), tree.Turn, tree.Scale};
    crown.Ball({0, 0.2f, 0}, {4.2f, 1.3f, 3.8f}, Vary(0x3A4A2E, h >> 2));
    crown.Ball({1.2f, -0.4f, 0.6f}, {2.6f, 1, 2.4f}, Vary(0x2E3E28, h >> 4));

    for (int i = 0; i < 7; ++i)    // moss hangs from the crown
    {
        const uint32_t own = site.HashOf(i, 61);
        // Seven steps of 0.9 make 6.3, about one full turn. The middle is half a length below
        // -0.2, so a strand of 1.6 hangs from -0.2 to -1.8 and longer ones only reach further
        // down.
        const float length = 0.9f + 1.4f * Chance(own, 0), angle = 0.9f * i + 0.6f * Chance(own, 1);
        crown.Box(Around(angle, 0.8f + Chance(own, 2), -0.2f - length / 2), {0.1f, length, 0.1f}, Euler(0, angle * RadToDeg, 0),
                  own & 1 ? 0x6A7A5A : 0x7A8A6A);
    }
    for (int i = 0; i < 3; ++i)    // roots come up for air
    {
        const uint32_t own = site.HashOf(i, 67);
        tree.Prism(Around(2.1f * i + 1.2f * Chance(own, 0), 1.45f + 0.5f * Chance(own, 1)), 0.14f, 0.05f, 0.35f + 0.3f * Chance(own, 2), 6, bark);
    }
    // One hash in four passes. The trunk's radius is about 0.53 here, so a shelf from 0.3 to 0.7
    // is half sunk in the bark.
    if ((h & 6) == 0)
    {
        trunk.Box({0.5f, 0.55f, 0}, {0.4f, 0.05f, 0.3f}, GhostGreen, Glow);
        trunk.Box({0.48f, 0.95f, 0.1f}, {0.34f, 0.05f, 0.26f}, 0x8FE3FF, Glow);
    }
}

void SwampReed(const PropSite& site)
{
    for (int i = 0; i < 7; ++i)
    {
        const uint32_t own = ArtHash::Of(site.Index, i, 71);
        const float length = 0.9f + 0.9f * Chance(own, 0);
        const ModelFrame reed = site.Own.Part({0.4f * Sway(own, 1), 0, 0.4f * Sway(own, 2)}, Euler(8 * Sway(own, 3), 0, 8 * Sway(own, 4)));
        reed.Box({0, length / 2, 0}, {0.045f, length, 0.045f}, 0x5A6A3A);
        // Fails just when both low bits are 0, so about three stalks in four get a head. It ends
        // 0.02 below the tip.
        if (own & 3)
            reed.Box({0, length - 0.14f, 0}, {0.09f, 0.24f, 0.09f}, 0x4A3424);
        if (i == 0 && site.Hash % 2 == 0)
            Gem(reed, {0, length + 0.1f, 0}, 0.12f, 0xD8FF8A, Glow);
    }
}

void MurkyWater(const PropSite& site)
{
    const uint32_t h = site.Hash;
    const ModelFrame& pool = site.Own;
    const float wide = 1.8f + 1.4f * Chance(h, 0), deep = wide * (0.65f + 0.3f * Chance(h, 1));
    // Maps an angle and a share of the radius onto the oval: 0 is the middle, 1 the shore. With
    // wide 2.5 and deep 2, a share of 0.5 gives x 1.25 at angle 0 and z 1 at a quarter turn.
    const auto on = [&](float angle, float out, float y) { return Vec3(out * wide * std::cos(angle), y, out * deep * std::sin(angle)); };
    // Mud, water and the paler patch lie 0.016 above one another, and the pads start another 0.016
    // up. Closer together, the flat layers would flicker.
    pool.Disc({0, 0.018f, 0}, wide + 0.25f, deep + 0.25f, 14, 0x3A3A26);
    pool.Disc({0, 0.034f, 0}, wide, deep, 14, 0x1A2620);
    pool.Disc({0.2f * wide, 0.05f, -0.15f * deep}, 0.55f * wide, 0.45f * deep, 12, 0x2A3E34);
    for (uint32_t i = 0; i < 2 + h % 3; ++i)
    {
        const uint32_t own = ArtHash::Of(site.Index, i, 73);
        const float angle = 2 * Pi * Chance(own, 0);
        // Pads may overlap, so the next one lies 0.004 higher.
        pool.Disc(on(angle, 0.3f + 0.5f * Chance(own, 1), 0.066f + 0.004f * i), 0.3f, 0.28f, 7, LilyPad, Lit, angle);
    }
    for (int i = 0; i < 3; ++i)
    {
        const uint32_t own = ArtHash::Of(site.Index, i, 79);
        Gem(pool, on(2 * Pi * Chance(own, 0), 0.2f + 0.6f * Chance(own, 1), 0.12f), 0.08f + 0.05f * Chance(own, 2), SwampGlow, Glow);
    }
}

void MossLog(const PropSite& site)
{
    constexpr float Length = 1.9f, Radius = 0.46f;
    const uint32_t h = site.Hash;
    const Color32 bark = Vary(0x4A3E30, h);
    const ModelFrame& log = site.Own;
    const Quat along = Euler(0, 0, -90);
    // The log lies along x. 0.92 is about cos(Pi / 8), the distance from an octagon's middle to
    // its flat sides, so the thick end rests on a flat side.
    log.Prism({-Length / 2, 0.92f * Radius, 0}, Radius, 0.92f * Radius, Length, 8, along, bark, Lit, true, Pi / 8);
    // Both cut faces are 0.03 thick, but just 0.01 of them sticks out of the log.
    log.Prism({-Length / 2 - 0.01f, 0.92f * Radius, 0}, 0.8f * Radius, 0.8f * Radius, 0.03f, 8, along, 0xB89A6A, Lit, true, Pi / 8);
    log.Prism({Length / 2 - 0.02f, 0.92f * Radius, 0}, 0.74f * Radius, 0.74f * Radius, 0.03f, 8, along, 0xB89A6A, Lit, true, Pi / 8);
    log.Box({0, 1.8f * Radius, 0}, {0.85f * Length, 0.1f, 1.1f * Radius}, 0x4F7A3A);
    for (int i = -1; i <= 1; ++i)
    {
        log.Box({0.5f * i, 1.92f * Radius, 0.12f * Sway(h, i + 1)}, {0.22f, 0.12f, 0.2f}, 0x5E8A44);
        // The shelves climb along the log, at 0.55, 0.8 and 1.05 of its radius.
        log.Box({0.55f * i, Radius * (0.8f + 0.25f * i), 0.95f * Radius}, {0.28f, 0.05f, 0.24f}, i == 0 ? 0x6FE8D8 : 0xE8B46A, i == 0 ? Glow : Lit);
    }
}

}
