/*
 * Draws graveyard props from boxes, prisms and balls, each in its own frame with the floor at y =
 * 0. The site's hash decides the variant: its bits and remainders switch extras on, and Chance and
 * Sway draw sizes and tilts from it under different numbers. Parts that come in numbers get a hash
 * each, so that they differ from one another. Lights go to the lantern callback in world
 * coordinates: site.Shine converts a point from the prop's frame, while the free Shine is given
 * the position of a frame that is already placed.
 */
#include "games/quillnap/art/dimension/DimensionParts.h"

namespace Zuvo::Games::Quillnap::DimensionModels
{

namespace
{

void Candle(const ModelFrame& candle, float height)
{
    candle.Prism(Zero, 0.035f, 0.03f, height, 6, CandleWax);
    Gem(candle, {0, height + 0.06f, 0}, 0.09f, Flame, Glow);
}

/// From a point along a rising direction; returns where it ends.
Vec3 Branch(const ModelFrame& tree, const Vec3& from, float rise, float heading, float length, float thickness, uint32_t colour)
{
    // Rise is in degrees above the horizontal. A positive pitch would turn Forward downwards,
    // hence the minus.
    const Vec3 end = from + Euler(-rise, heading, 0) * Forward * length;
    Stick(tree, from, end, thickness, colour);
    return end;
}

void HangingLamp(const PropSite& site, const Vec3& branchEnd)
{
    // DeadTree calls this when h % 8 is 0, so the three lowest bits are used up; this is the next
    // one, and it can still go either way.
    const bool warm = site.Hash & 8;
    const ModelFrame lamp = site.Own.Part(branchEnd - Vec3(0, 0.55f, 0));
    // The hook reaches from 0.08 to 0.58 above the lamp's centre, just past the branch end at
    // 0.55, so no gap shows.
    lamp.Box({0, 0.33f, 0}, {0.04f, 0.5f, 0.04f}, Iron);
    lamp.Box(Zero, {0.22f, 0.28f, 0.22f}, warm ? FaceGlow : GhostGreen, Glow);
    lamp.Box({0, 0.16f, 0}, {0.26f, 0.05f, 0.26f}, Iron);
    Shine(site.Lantern, lamp.At, warm ? LampKind::Pumpkin : LampKind::Ghost);
}

}

void Gravestone(const PropSite& site)
{
    enum : uint32_t { Rounded, Pointed, Domed };
    constexpr float Depth = 0.22f;
    const uint32_t h = site.Hash, shape = h % 3;
    const Color32 colour = Vary(Stone, h);
    // Rounded and pointed heads add half a width on top, so the slab is shortened by as much. With
    // width 1 and a drawn height of 1.1 the slab is 0.6 and the head brings it back to 1.1. The
    // domed one keeps its full slab and rises a little above it.
    const float width = 0.8f + 0.3f * Chance(h, 0), height = 0.9f + 0.5f * Chance(h, 1) - (shape == Domed ? 0 : width / 2);

    const ModelFrame& grave = site.Own;
    grave.Box({0, 0.07f, 0.05f}, {width + 0.22f, 0.14f, Depth + 0.3f}, StoneDark);
    grave.Box({0, 0.025f, 0.95f}, {0.8f, 0.05f, 1.45f}, Vary(Soil, h >> 4));
    // Holds for 8 of 32 remainders, a quarter of the hashes.
    if (h % 32 < 8)
        Candle(grave.Part({0.4f * width, 0.14f, 0.22f}), 0.12f);

    // The slab tilts while its base stays level. It starts at 0.1, inside the 0.14 high base, so
    // its tilted lower edge stays mostly hidden.
    const ModelFrame stone = grave.Part({0, 0.1f, 0}, Euler(7 * Sway(h, 2), 0, 9 * Sway(h, 3)));
    stone.Box({0, height / 2, 0}, {width, height, Depth}, colour);
    float top = height;
    switch (shape)
    {
    case Rounded:
        // Prisms grow along +y, so the turn by 90 lays this one along +z, from the slab's back
        // face to its front.
        stone.Prism({0, height, -Depth / 2}, width / 2, width / 2, Depth, 10, Euler(90, 0, 0), colour);
        top += 0.46f * width;
        break;
    case Pointed:
        // Turned by 45 degrees, a square with sides of 0.707 widths is one width across and
        // matches the slab. It is slightly thinner, so that its faces don't share a plane with the
        // slab's.
        stone.Box({0, height, 0}, {0.707f * width, 0.707f * width, Depth - 0.01f}, Euler(0, 0, 45), colour);
        // Below the tip on purpose: at 0.3 widths up the point is still 0.4 widths across, enough
        // for the moss, which takes a third.
        top += 0.3f * width;
        break;
    case Domed:
        stone.Ball({0, height, 0}, {width, 0.45f * width, 1.05f * Depth}, colour);
        top += 0.2f * width;
        break;
    }
    // The marks are 0.01 thick and centred 0.006 out, so they stand just clear of the stone and
    // don't flicker.
    const float face = Depth / 2 + 0.006f, line = 0.62f * height;
    for (int i = 0; i < 3; ++i)    // what was written there once
        stone.Box({0, line - 0.12f * i, face}, {(i == 0 ? 0.55f : 0.4f) * width, 0.035f, 0.01f}, StoneDark);
    stone.Box({-0.05f, line + 0.2f, face}, {0.05f, 0.14f, 0.012f}, Euler(0, 0, 18), StoneDark);
    stone.Box({0.02f, line + 0.2f, face}, {0.05f, 0.1f, 0.012f}, Euler(0, 0, -12), StoneDark);
    if (h & 4)
        stone.Box({0, top, 0}, {width / 3, 0.06f, Depth + 0.02f}, Moss);
}

void Crypt(const PropSite& site)
{
    const uint32_t h = site.Hash;
    const ModelFrame& crypt = site.Own;
    crypt.Box({0, 0.15f, 0}, {3.3f, 0.3f, 3.3f}, StoneDark);
    crypt.Box({0, 1.6f, 0}, {2.9f, 2.6f, 2.9f}, Vary(0x7A7884, h));
    for (const float x : Sides)
        for (const float z : Sides)
            crypt.Box({1.45f * x, 1.6f, 1.45f * z}, {0.32f, 2.6f, 0.32f}, StoneDark);
    crypt.Box({0, 2.98f, 0}, {3.35f, 0.16f, 3.35f}, StoneDark);
    // The radius reaches to the corners, so the roof is 2.3 × 1.414 = 3.25 wide, just inside the
    // 3.35 slab under it.
    crypt.Prism({0, 3.06f, 0}, 2.3f, 0, 1.25f, 4, Vary(0x4E4A58, h >> 3), Lit, true, Corner);
    crypt.Prism({0, 4.2f, 0}, 0.12f, 0.2f, 0.32f, 6, StoneDark);
    crypt.Ball({0, 4.6f, 0}, {0.3f, 0.26f, 0.3f}, StoneDark);

    // This frame's z = 0 is the wall's surface, half of 2.9 from the centre. Door layers step
    // outwards from there, each in front of the last.
    const ModelFrame front = crypt.Part({0, 0.15f, 1.45f});    // light seeps out
    front.Box({0, 1.15f, 0.03f}, {1.3f, 2, 0.06f}, 0x3A3844);
    front.Box({0, 1.05f, 0.07f}, {1.05f, 1.8f, 0.05f}, Iron);
    front.Box({0, 1.05f, 0.1f}, {0.05f, 1.7f, 0.02f}, GhostGreen, Glow);
    front.Box({0, 0.19f, 0.1f}, {1, 0.05f, 0.02f}, GhostGreen, Glow);
    for (const float s : Sides)
    {
        front.Box({0.25f * s, 1.05f, 0.11f}, {0.08f, 0.08f, 0.04f}, IronLight);
        crypt.Box({0.9f * s, 3, 1.3f}, {0.9f, 0.22f, 0.86f}, Euler(0, 0, -6 * s), Moss);
    }
    front.Box({-0.04f, 2.35f, 0.02f}, {0.08f, 0.32f, 0.06f}, Euler(0, 0, 20), StoneDark);
    front.Box({0.05f, 2.35f, 0.02f}, {0.08f, 0.24f, 0.06f}, Euler(0, 0, -14), StoneDark);
    // The slits glow on all crypts, but one hash in four also gives a light. It stands 0.5 in
    // front of the wall, outside the stone.
    if (h % 4 == 0)
        site.Shine({0, 1.1f, 1.95f}, LampKind::Ghost);
}

void CrookedFence(const PropSite& site)
{
    constexpr float Length = 3.2f;
    const uint32_t h = site.Hash;
    const ModelFrame& fence = site.Own;
    for (int i = 0; i < 4; ++i)
    {
        const uint32_t own = site.HashOf(i, 31);
        const float height = 1.25f + 0.3f * Chance(own, 0);
        // Dividing by 3 puts the four posts at −1.6, −0.53, 0.53 and 1.6, the outer two at the
        // ends of the rails.
        const ModelFrame post = fence.Part({Length * i / 3 - Length / 2, 0, 0}, Euler(7 * Sway(own, 1), 0, 9 * Sway(own, 2)));
        post.Box({0, height / 2, 0}, {0.07f, height, 0.07f}, Iron);
        post.Prism({0, height, 0}, 0.08f, 0, 0.16f, 4, IronLight, Lit, false, Corner);
    }
    for (const float y : {0.35f, 1.08f})
        fence.Box({0, y, 0}, {Length, 0.045f, 0.045f}, Euler(0, 0, 4 * Sway(h, RoundToInt(y))), Iron);
    for (uint32_t i = 0; i < 9; ++i)
    {
        if (i == h % 9)
            continue;    // one is always missing
        const uint32_t own = site.HashOf(i, 37);
        const float height = 0.85f + 0.12f * Chance(own, 0);
        fence.Box({Length * (i + 0.5f) / 9 - Length / 2, 0.28f + height / 2, 0}, {0.025f, height, 0.025f}, Euler(0, 0, 6 * Sway(own, 1)), Iron);
    }
}

void DeadTree(const PropSite& site)
{
    const uint32_t h = site.Hash;
    const Color32 bark = Vary(Bark, h);
    const ModelFrame& tree = site.Own;
    for (int i = 0; i < 3; ++i)
    {
        // Steps of 2.1 radians, about 120 degrees, spread the three roots around the trunk.
        const float angle = 2.1f * i + 2 * Chance(h, 0);
        tree.Box(Around(angle, 0.42f, 0.16f), {0.24f, 0.32f, 0.7f}, LookRotation(Around(angle, 1)) * Euler(28, 0, 0), BarkDark);
    }
    // The lower trunk rolls by 0 to 12 degrees and the upper by −18 to −2, so they lean opposite
    // ways and the trunk has a kink.
    const Quat low = Euler(8 * Sway(h, 1), 0, 6 + 6 * Sway(h, 2)), high = Euler(12 * Sway(h, 3), 0, 8 * Sway(h, 4) - 10);
    const Vec3 bend = low * Vec3(0, 2.25f, 0), top = bend + high * Vec3(0, 1.85f, 0);
    tree.Prism(Zero, 0.42f, 0.3f, 2.3f, 6, low, bark);
    // Starts 0.08 below the bend, while the lower part runs 0.05 past it; the overlap closes the
    // gap that the kink would open.
    tree.Prism(bend - high * Vec3(0, 0.08f, 0), 0.31f, 0.16f, 1.95f, 6, high, bark);
    for (int i = 0; i < 5; ++i)
    {
        const uint32_t own = site.HashOf(i, 47);
        // Five steps of 72 degrees go once around. The random part stays within 40, so
        // neighbouring branches keep some 32 degrees apart.
        const float heading = 72 * i + 40 * Chance(own, 0);
        const Vec3 end = Branch(tree, Lerp(bend, top, 0.25f + 0.18f * i), 25 + 30 * Chance(own, 1), heading, 1.1f + 0.9f * Chance(own, 2),
                                0.13f, BarkDark);
        Branch(tree, end, 60, heading + 40, 0.45f, 0.07f, BarkDark);
        if (i == 1 && h % 8 == 0)
            HangingLamp(site, end);
    }
}

void GraveLantern(const PropSite& site)
{
    // One bit sets both the colour of the glass and the kind of light, which have to agree.
    const bool warm = site.Hash & 1;
    const ModelFrame& post = site.Own;
    post.Box({0, 0.06f, 0}, {0.5f, 0.12f, 0.5f}, StoneDark);
    post.Box({0, 0.62f, 0}, {0.24f, 1, 0.24f}, Vary(Stone, site.Hash));
    const ModelFrame lamp = post.Part({0, 1.3f, 0});
    lamp.Box(Zero, {0.3f, 0.32f, 0.3f}, warm ? FaceGlow : GhostGreen, Glow);
    lamp.Box({0, -0.17f, 0}, {0.4f, 0.05f, 0.4f}, StoneDark);
    for (const float x : Sides)
        for (const float z : Sides)
            lamp.Box({0.16f * x, 0, 0.16f * z}, {0.05f, 0.36f, 0.05f}, StoneDark);
    lamp.Prism({0, 0.17f, 0}, 0.34f, 0, 0.24f, 4, StoneDark, Lit, true, Corner);
    Shine(site.Lantern, lamp.At, warm ? LampKind::Candle : LampKind::Ghost);
}

void OldBones(const PropSite& site)
{
    const uint32_t h = site.Hash;
    const Color32 colour = Vary(Bone, h);
    const ModelFrame& place = site.Own;
    for (uint32_t i = 0; i < 3 + h % 3; ++i)
    {
        const uint32_t own = ArtHash::Of(site.Index, i, 53);
        const float length = 0.4f + 0.3f * Chance(own, 0);
        // A bone looks the same from either end, so half a turn covers all directions.
        const ModelFrame bone = place.Part({0.65f * Sway(own, 1), 0.04f, 0.65f * Sway(own, 2)}, Euler(0, 180 * Chance(own, 3), 0));
        bone.Box(Zero, {0.07f, 0.07f, length}, colour);
        for (const float x : Sides)
            for (const float z : Sides)
                bone.Box({0.045f * x, 0, z * length / 2}, Vec3(0.09f), BoneShade);
    }
    if (h & 2)
    {
        place.Box({0, 0.06f, 0}, {0.08f, 0.08f, 1.2f}, BoneShade);
        for (int rib = 0; rib < 4; ++rib)
            for (const float s : Sides)
            {
                // Ribs stand at z from −0.45 to 0.45. The middle two reach 0.395 and the outer two
                // 0.345, which arches the cage.
                const float z = 0.3f * rib - 0.45f, high = 0.42f - 0.05f * std::abs(rib - 1.5f);
                Stick(place, {0.06f * s, 0.08f, z}, {0.36f * s, 0.2f, z}, 0.05f, colour);
                Stick(place, {0.36f * s, 0.2f, z}, {0.2f * s, high, z}, 0.05f, colour);
            }
    }
    if (h % 5 == 0)
    {
        const ModelFrame skull = place.Part({0.5f, 0.17f, -0.3f}, Euler(-10, 40, 0));
        skull.Ball(Zero, {0.36f, 0.32f, 0.38f}, colour);
        skull.Box({0, -0.12f, 0.11f}, {0.2f, 0.1f, 0.16f}, colour);
        for (const float s : Sides)
            skull.Box({0.08f * s, 0.02f, 0.165f}, {0.09f, 0.09f, 0.04f}, 0x2A2630);
    }
}

void JackOLanterns(const PropSite& site)
{
    const uint32_t h = site.Hash;
    const ModelFrame& patch = site.Own;
    const float size = 0.62f + 0.22f * Chance(h, 0);
    const auto pumpkin = [&](const Vec3& at, float wide, float yaw, const PumpkinLook& look)
    {
        // Pumpkin takes a mesh and world values rather than a frame, so position, size and turn
        // are converted here by hand.
        Pumpkin(patch.Mesh, patch.Point(at), wide * patch.Scale, patch.Turn * Euler(0, yaw, 0), look);
    };
    pumpkin(Zero, size, 0, JackOLantern);
    site.Shine({0, 0.4f * size, 0}, LampKind::Pumpkin);
    for (uint32_t i = 0; i < h % 3; ++i)
    {
        const uint32_t own = site.HashOf(i, 59);
        // The small ones lie near headings 70 and 180, give or take 25, which keeps them apart and
        // out of the carved face's view along +z.
        pumpkin(HeadingVector(70 + 110 * i + 25 * Sway(own, 0)) * 0.85f * size, size * (0.5f + 0.2f * Chance(own, 1)), 360 * Chance(own, 2),
                {.Skin = own & 1 ? PumpkinDeep : PumpkinOrange});
    }
    for (const float heading : {-60.0f, 80.0f})
        patch.Box(HeadingVector(heading) * 0.7f * size + Vec3(0, 0.02f, 0), {0.34f, 0.02f, 0.26f}, Euler(0, heading + 30, 0), PumpkinLeaf);
}

}
