/*
 * Dresses a figure as one of several creatures, each along the same path: flood head, body, arms
 * and legs with base colours, paint details over them, then hang boxes and lamps on the bones for
 * what stands out. Later texels cover earlier ones, and frames, rounded corners and trims are made
 * that way, so the order of lines matters. Face coordinates count texels from the upper left,
 * while Band and box sizes are in units. The ghost and the robot choose their eye shapes by the
 * Kit's Eyes.
 */
#include "platform/avatar/CostumeKit.h"

// Pumpkin knight, ghost, skeleton, robot, chicken, fox, bear, bee.
namespace Zuvo::Platform
{

void DressPumpkinKnight(Kit& k)
{
    constexpr Color Steel = Hex(0x4A4A58), DarkSteel = Hex(0x2C2C36), LightSteel = Hex(0x6C6C7E), Orange = Hex(0xE8862E);
    constexpr Color DarkOrange = Hex(0xB85F1E), LightOrange = Hex(0xF2A65A), Carving = Hex(0x3A1A0E), Flame = Hex(0xFFD36B);
    constexpr Color Stem = Hex(0x4F7A3A), Leaf = Hex(0x6FA040), Cape = Hex(0x2E4A2A), DarkCape = Hex(0x1F3320);

    k.Head.Fill(DarkOrange);
    k.Body.Fill(Steel);
    const SkinFace& chest = k.Body.Front;
    chest.Texels(2, 1, 12, 12, LightSteel);
    chest.Texels(3, 2, 10, 10, Steel);
    Corners(chest, 3, 2, 10, 10, Orange);
    chest.Texels(6, 5, 4, 3, Orange);
    chest.Texel(8, 4, Stem);
    chest.Texel(7, 5, DarkOrange);
    // The belt covers rows 18 and 19, just where the buckle goes, so the buckle has to come after
    // it.
    Band(k.Body, 9, 1, DarkSteel);
    chest.Texels(7, 18, 2, 2, Orange);
    for (const BoxUv& arm : k.Arms())
    {
        arm.Fill(Steel);
        Band(arm, 6.5f, 1, DarkSteel);
        // The gauntlet covers rows 19 to 23; the narrow orange band then repaints row 19 as its
        // trim.
        Band(arm, 9.5f, 2.5f, DarkSteel);
        Band(arm, 9.5f, 0.5f, Orange);
        arm.Bottom.Fill(DarkSteel);
    }
    for (const BoxUv& leg : k.Legs())
    {
        leg.Fill(Steel);
        Band(leg, 5.5f, 1, DarkSteel);
        leg.Front.Texels(3, 11, 2, 2, Orange);
        Band(leg, 10, 2, DarkSteel);
        leg.Bottom.Fill(DarkSteel);
    }

    const BoxUv pumpkin = k.PaintedBox(BHead, {0, 4.3f, 0}, {9.2f, 8.6f, 9.2f}, Orange);
    // Each rib is a dark groove with a light streak two columns further on, which stops three rows
    // above the lower edge.
    for (const SkinFace& f : pumpkin.Around())
        for (int x = 2; x < f.W; x += 5)
        {
            f.Texels(x, 0, 1, f.H, DarkOrange);
            f.Texels(x + 2, 2, 1, f.H - 5, LightOrange);
        }
    Diamond(pumpkin.Front, 4, 9, 3, Carving);
    Diamond(pumpkin.Front, 14, 9, 3, Carving);
    // The bar spans columns 4 to 14; the blocks at its ends start two rows higher and turn it into
    // a grin.
    pumpkin.Front.Texels(4, 13, 11, 3, Carving);
    pumpkin.Front.Texels(3, 11, 2, 3, Carving);
    pumpkin.Front.Texels(14, 11, 2, 3, Carving);
    const BoxUv helmet = k.PaintedBox(BHead, {0, 7.2f, 0}, {9.8f, 3.4f, 9.8f}, Steel);
    for (const SkinFace& f : helmet.Around())
    {
        f.Texels(0, 0, f.W, 1, LightSteel);
        f.Texels(0, f.H - 2, f.W, 2, LightSteel);
        for (int x = 2; x < f.W - 1; x += 4)
            f.Texel(x, 2, Orange);
    }
    helmet.Top.Texels(helmet.Top.W / 2 - 1, 0, 2, helmet.Top.H, LightSteel);
    k.Box(BHead, {0, 4.6f, 4.75f}, {0.9f, 2.4f, 0.3f}, LightSteel);
    // A square turned by 45 degrees shows as a diamond and so repeats the carved sockets. On the
    // eye bones the flames flatten with a blink.
    k.Lamp(BEyeL, {-0.9f, 0, 0.75f}, {1.7f, 1.7f, 0.3f}, Flame, {0, 0, 45});
    k.Lamp(BEyeR, {0.9f, 0, 0.75f}, {1.7f, 1.7f, 0.3f}, Flame, {0, 0, 45});
    const SkinFace mouth = k.PaintedLamp(BHead, {0, 1.9f, 4.75f}, {5, 1, 0.3f}, Flame).Front;
    mouth.Texel(3, 0, Carving);    // gaps between the teeth
    mouth.Texel(6, 0, Carving);
    for (const float x : {-2.7f, 2.7f})
        k.Lamp(BHead, {x, 2.6f, 4.75f}, {0.8f, 1.2f, 0.3f}, Flame);
    k.Box(BHead, {0.2f, 9.75f, 0}, {1.6f, 1.6f, 1.6f}, Stem, {0, 20, -10});
    k.Box(BHead, {1.7f, 9.35f, 0.5f}, {2.4f, 0.4f, 1.6f}, Leaf, {0, 25, -18});
    for (const int arm : {BArmL, BArmR})
        for (const SkinFace& f : k.PaintedBox(arm, Pauldron(arm), PauldronSize, DarkSteel).Around())
        {
            f.Texels(0, f.H - 1, f.W, 1, Orange);
            f.Texel(2, 2, Orange);
            f.Texel(f.W - 3, 2, Orange);
        }
    const BoxUv cape = k.PaintedBox(BCape, {0, -6.2f, -0.35f}, {8.4f, 12.4f, 0.6f}, Cape);
    Ragged(cape.Back, 4, DarkCape, 3);
    // The start column depends on the row: 3, 9 and 15 give 5, 6 and 2, which scatters the patches
    // the same way each time. Stopping early keeps them clear of the torn hem, which is at most 4
    // texels high and has the same colour.
    for (int y = 3; y < cape.Back.H - 5; y += 6)
        cape.Back.Texels(y % 5 + 2, y, 6, 1, DarkCape);
    cape.Front.Fill(DarkCape);
}

namespace
{

/// Holes in the sheet, in the shape of the player's eyes.
void GhostEyes(const SkinFace& f, std::string_view eyes, const Color& hole, const Color& sheet, const Color& glint)
{
    // Columns 3 to 6 and 9 to 12 lie equally far from the two sides of a 16 texel face.
    for (const int x : {3, 9})
    {
        // Happy eyes are arches, a top of two texels over two legs, so the round hole and its
        // changes below are skipped.
        if (eyes == "happy")
        {
            f.Texels(x + 1, 6, 2, 1, hole);
            f.Texels(x, 7, 1, 3, hole);
            f.Texels(x + 3, 7, 1, 3, hole);
            continue;
        }
        f.Texels(x, 6, 4, 5, hole);
        Corners(f, x, 6, 4, 5, sheet);
        // Sleepy lids cover rows 6 and 7, and the glint belongs on row 7, so only eyes without
        // lids get one.
        if (eyes == "sleepy")
            f.Texels(x, 6, 4, 2, sheet);
        else
            f.Texel(x + 1, 7, glint);
        // The sheet cuts into each eye on the side toward the nose, two texels on the first row
        // and one on the next, for a slanting brow. The glint stays uncovered.
        if (eyes == "brave")
        {
            const bool left = x == 3;
            f.Texels(left ? 5 : 9, 6, 2, 1, sheet);
            f.Texel(left ? 6 : 9, 7, sheet);
        }
    }
}

}

void DressGhost(Kit& k)
{
    constexpr Color Sheet = Hex(0xDDE5FF), Fold = Hex(0xC3CEF2), Hem = Hex(0xA7B3E0), Hole = Hex(0x1C1A22), Mouth = Hex(0x3A3550);
    constexpr Color Blush = Hex(0xF4B8CC), Sock = Hex(0xCDD0EA), Shoe = Hex(0x7A68D8);

    k.Head.Fill(Sheet);
    GhostEyes(k.Head.Front, k.Eyes, Hole, Sheet, White);
    k.Head.Front.Texels(7, 12, 2, 2, Mouth);
    k.Head.Front.Texels(2, 11, 2, 1, Blush);
    k.Head.Front.Texels(12, 11, 2, 1, Blush);
    k.Head.Left.Texels(9, 3, 1, 12, Fold);
    k.Head.Right.Texels(6, 3, 1, 12, Fold);
    k.Head.Back.Texels(5, 2, 1, 13, Fold);
    k.Head.Back.Texels(10, 4, 1, 11, Fold);
    k.Body.Fill(Sheet);
    for (const SkinFace& f : k.Body.Around())
        for (int x = 2; x < f.W; x += 5)
            f.Texels(x, x % 3 + 2, 1, f.H - 4, Fold);
    for (const BoxUv& arm : k.Arms())
    {
        arm.Fill(Sheet);
        for (const SkinFace& f : arm.Around())
            f.Texels(3, 3, 1, 14, Fold);
    }
    for (const BoxUv& leg : k.Legs())
    {
        leg.Fill(Sheet);
        // Sock, cuff, shoe and sole from the top down; the sole repaints row 23, which the shoe
        // has just covered.
        Band(leg, 7, 2.5f, Sock);
        Band(leg, 9.5f, 0.5f, White);
        Band(leg, 10, 2, Shoe);
        Band(leg, 11.5f, 0.5f, White);
        leg.Front.Texels(2, 20, 4, 1, White);
        leg.Bottom.Fill(White);
    }

    k.Box(BHead, {0, 8.5f, -0.4f}, {5.6f, 1.2f, 5.6f}, Sheet);
    k.Box(BHead, {0.8f, 9.4f, -1}, {2.2f, 1, 2.2f}, Sheet);
    // The skirt hangs from the hips, not the legs, so it stays in one piece when the legs swing.
    // Its folds end three texels above the edge, where Ragged's deepest tears begin.
    for (const SkinFace& f : k.PaintedBox(BHips, {0, -3.4f, 0}, {10.8f, 6.8f, 6.4f}, Sheet).Around())
    {
        for (int x = 2; x < f.W; x += 5)
            f.Texels(x, 0, 1, f.H - 3, Fold);
        Ragged(f, 3, Hem, 11);
    }
    struct Sleeve
    {
        int Bone;
        float X;
        int Seed;
    };
    for (const Sleeve& sleeve : {Sleeve{BForearmL, -0.2f, 10}, {BForearmR, 0.2f, 13}})
        for (const SkinFace& f : k.PaintedBox(sleeve.Bone, {sleeve.X, -2.8f, 0}, {4.8f, 4.4f, 4.8f}, Sheet).Around())
            Ragged(f, 3, Hem, sleeve.Seed);
}

void DressSkeleton(Kit& k)
{
    constexpr Color Black = Hex(0x17171C), Bone = Hex(0xEDEBE3), BoneShade = Hex(0xBDB9AE), Socket = Hex(0x2B2733);

    k.Head.Fill(Black);
    k.Body.Fill(Black);
    const SkinFace &chest = k.Body.Front, &back = k.Body.Back;
    chest.Texels(7, 2, 2, 12, Bone);
    // Each rib is five texels on both sides of the breastbone, and its outer tip drops one row, so
    // it seems to curve round the chest.
    for (const int y : {4, 7, 10, 13})
    {
        chest.Texels(2, y - 1, 5, 1, Bone);
        chest.Texels(9, y - 1, 5, 1, Bone);
        chest.Texel(2, y, Bone);
        chest.Texel(13, y, Bone);
    }
    chest.Texels(4, 18, 8, 3, Bone);
    chest.Texels(7, 19, 2, 2, Black);
    for (int y = 1; y < 22; y += 2)
        back.Texels(7, y, 2, 1, Bone);
    back.Texels(2, 2, 4, 5, BoneShade);
    back.Texels(10, 2, 4, 5, BoneShade);
    back.Texels(3, 18, 10, 2, BoneShade);
    for (const SkinFace& f : {k.Body.Left, k.Body.Right})
        for (const int y : {3, 6, 9, 12})
            f.Texels(0, y, f.W, 1, BoneShade);
    for (const BoxUv& arm : k.Arms())
    {
        arm.Fill(Black);
        for (const SkinFace& f : arm.Around())
        {
            // From the top: upper arm, elbow, two thin forearm bones, then fingers on the last
            // three rows. All four sides get the same picture, so a turned arm still shows its
            // bones.
            f.Texels(3, 1, 2, 11, Bone);
            f.Texels(2, 12, 4, 2, Bone);
            f.Texels(2, 14, 1, 6, Bone);
            f.Texels(5, 14, 1, 6, Bone);
            for (const int x : {1, 3, 5})
                f.Texels(x, 21, 1, 3, Bone);
        }
    }
    for (const BoxUv& leg : k.Legs())
    {
        leg.Fill(Black);
        for (const SkinFace& f : leg.Around())
        {
            f.Texels(3, 1, 2, 9, Bone);
            f.Texels(2, 10, 4, 3, Bone);
            f.Texels(3, 13, 2, 7, Bone);
            f.Texels(1, 21, 6, 1, Bone);
        }
        for (const int x : {1, 3, 5})
            leg.Front.Texels(x, 22, 1, 2, Bone);
    }

    const SkinFace skull = k.PaintedBox(BHead, {0, 4.2f, 4.15f}, {6.8f, 7, 0.4f}, Bone).Front;
    // A box keeps its square outline, so the head's black is painted over its corners and beside
    // the jaw to make the skull look narrower.
    Corners(skull, 0, 0, skull.W, skull.H, Black);
    skull.Texels(0, 11, 2, 3, Black);
    skull.Texels(skull.W - 2, 11, 2, 3, Black);
    for (const int x : {2, 8})
    {
        skull.Texels(x, 4, 4, 4, Socket);
        Corners(skull, x, 4, 4, 4, Bone);
        skull.Texel(x + 2, 5, White);
    }
    skull.Texels(6, 8, 2, 1, Socket);
    skull.Texels(3, 11, 8, 1, Socket);
    // The rectangle is only a way to reach four texels: columns 5 and 8 on rows 10 and 12, just
    // above and below the mouth line on row 11.
    Corners(skull, 5, 10, 4, 3, Socket);    // gaps between the teeth
}

void DressRobot(Kit& k)
{
    constexpr Color Teal = Hex(0x4FC1B0), DarkTeal = Hex(0x2F8F83), Steel = Hex(0x3A4250), DarkSteel = Hex(0x262B35);
    constexpr Color Yellow = Hex(0xFFC845), Screen = Hex(0x11161E), Scanline = Hex(0x18212C), Cyan = Hex(0x7FF3FF), Bulb = Hex(0xFFE07A),
                    Red = Hex(0xFF5A5A);
    constexpr Color Amber = Hex(0xFFD24A), Green = Hex(0x6CFF8A), Silver = Hex(0xC9D2DC);

    k.Head.Fill(Teal);
    for (const int x : {3, 5, 7, 9, 11})
        k.Head.Front.Texels(x, 13, 1, 2, DarkTeal);
    for (const SkinFace& f : {k.Head.Left, k.Head.Right, k.Head.Back})
    {
        f.Texels(1, 1, 14, 1, DarkTeal);
        f.Texels(1, 14, 14, 1, DarkTeal);
    }
    for (const int y : {4, 6, 8, 10})
        k.Head.Back.Texels(3, y, 10, 1, DarkTeal);
    k.Head.Top.Texels(3, 3, 10, 10, DarkTeal);
    k.Head.Top.Texels(4, 4, 8, 8, Teal);
    k.Body.Fill(Teal);
    const SkinFace& chest = k.Body.Front;
    chest.Texels(1, 1, 14, 1, DarkTeal);
    chest.Texels(1, 16, 14, 1, DarkTeal);
    chest.Texels(1, 1, 1, 16, DarkTeal);
    chest.Texels(14, 1, 1, 16, DarkTeal);
    Corners(chest, 2, 2, 12, 14, Silver);
    Band(k.Body, 9, 1, Steel);
    // Two texels yellow, two steel, on the belt's rows 18 and 19, so the belt must be there first.
    for (int x = 0; x < chest.W; x += 4)
        chest.Texels(x, 18, 2, 2, Yellow);
    k.Body.Back.Texels(4, 4, 8, 8, DarkTeal);
    k.Body.Back.Texels(5, 5, 6, 6, Steel);
    for (const BoxUv& arm : k.Arms())
    {
        arm.Fill(Teal);
        Band(arm, 6.5f, 1, Steel);
        Band(arm, 9.5f, 0.5f, Steel);
        Band(arm, 10, 2, DarkSteel);
        arm.Bottom.Fill(DarkSteel);
    }
    for (const BoxUv& leg : k.Legs())
    {
        leg.Fill(Teal);
        Band(leg, 5.5f, 1, Steel);
        Band(leg, 9, 0.5f, Yellow);
        Band(leg, 9.5f, 2.5f, DarkSteel);
        leg.Bottom.Fill(DarkSteel);
    }

    const SkinFace visor = k.PaintedLamp(BHead, {0, 4.3f, 4.15f}, {6.6f, 4.2f, 0.3f}, Screen).Front;
    // Scanlines fall on odd rows and the mouth lies on row 7, so it has to be drawn after them.
    // Its two ends on row 6 make it smile.
    for (int y = 1; y < visor.H; y += 2)
        visor.Texels(0, y, visor.W, 1, Scanline);
    visor.Texels(5, 7, 4, 1, Cyan);
    visor.Texel(4, 6, Cyan);
    visor.Texel(9, 6, Cyan);
    struct Eye
    {
        std::string_view Id;
        float Width, Height, Y, Tilt;
    };
    static constexpr Eye EyeShapes[] = {
        {"sleepy", 1.6f, 0.8f, -0.3f, 0}, {"happy", 1.9f, 0.7f, 0.2f, 0}, {"brave", 1.6f, 1.2f, 0, 14}, {"", 1.6f, 1.6f, 0, 0}};
    // The first match wins and ends the search. An entry whose Id is empty fits all eyes, so named
    // entries work only ahead of it.
    for (const Eye& eye : EyeShapes)
        if (eye.Id == k.Eyes || eye.Id.empty())
        {
            // Opposite signs mirror the tilt: brave eyes turn by -14 degrees on the left and 14 on
            // the right.
            k.Lamp(BEyeL, {-0.3f, eye.Y, 0.45f}, {eye.Width, eye.Height, 0.3f}, Cyan, {0, 0, -eye.Tilt});
            k.Lamp(BEyeR, {0.3f, eye.Y, 0.45f}, {eye.Width, eye.Height, 0.3f}, Cyan, {0, 0, eye.Tilt});
            break;
        }
    // The rod reaches from 8 to 10.4 and the bulb starts at 10.25, so they overlap a little and no
    // gap shows.
    k.Box(BHead, {0, 9.2f, 0}, {0.6f, 2.4f, 0.6f}, Silver);
    k.Lamp(BHead, {0, 10.9f, 0}, {1.3f, 1.3f, 1.3f}, Bulb);
    for (const float x : {-4.4f, 4.4f})
        k.Box(BHead, {x, 4.2f, 0}, {0.8f, 2.4f, 2.4f}, Yellow);
    const SkinFace panel = k.PaintedLamp(BChest, {0, 7.6f, 2.15f}, {4.8f, 3.2f, 0.3f}, Screen).Front;
    panel.Texels(1, 1, 2, 2, Red);
    panel.Texels(4, 1, 2, 2, Amber);
    panel.Texels(7, 1, 2, 2, Green);
    // A track of 8 texels with 5 of them lit reads as a gauge; the lit part must follow the track.
    panel.Texels(1, 4, 8, 2, Scanline);
    panel.Texels(1, 4, 5, 2, Cyan);
    for (const int arm : {BArmL, BArmR})
        for (const SkinFace& f : k.PaintedBox(arm, {arm == BArmL ? -0.25f : 0.25f, 1.1f, 0}, {4.3f, 2.2f, 4.8f}, Yellow).Around())
            f.Texels(0, f.H - 1, f.W, 1, Steel);
}

void DressChicken(Kit& k)
{
    constexpr Color Feather = Hex(0xF1D29C), FeatherShade = Hex(0xDDB277), Cream = Hex(0xFBEFD6), Brown = Hex(0xB07A3F);
    constexpr Color Blush = Hex(0xF6B8B0), Comb = Hex(0xE23B3B), DarkComb = Hex(0xB82A2A), Beak = Hex(0xF5A623);
    constexpr Color BeakShade = Hex(0xD4861A), Leg = Hex(0xF2B33D), LegShade = Hex(0xD4952A);
    /// Every second texel of a row, from the left.
    const auto fringe = [](const SkinFace& f, int y, const Color& c)
    {
        for (int x = 0; x < f.W; x += 2)
            f.Texel(x, y, c);
    };

    k.Head.Fill(Feather);
    PaintEyes(k, White, FeatherShade, Brown);
    k.Head.Front.Texels(3, 11, 2, 1, Blush);
    k.Head.Front.Texels(11, 11, 2, 1, Blush);
    k.Head.Back.Texels(4, 10, 8, 1, FeatherShade);
    k.Head.Back.Texels(5, 12, 6, 1, FeatherShade);
    k.Body.Fill(Feather);
    k.Body.Front.Texels(3, 6, 10, 16, Cream);
    k.Body.Front.Texel(3, 6, Feather);
    k.Body.Front.Texel(12, 6, Feather);
    // Rows 5 and 15 start at column 1, rows 10 and 20 at column 0, so the flecks stagger like
    // overlapping feathers.
    for (const SkinFace& f : {k.Body.Back, k.Body.Left, k.Body.Right})
        for (const int y : {5, 10, 15, 20})
            for (int x = y / 5 % 2; x < f.W; x += 3)
                f.Texel(x, y, FeatherShade);
    for (const BoxUv& arm : k.Arms())
    {
        arm.Fill(Feather);
        Band(arm, 10.5f, 1.5f, Cream);
        for (const SkinFace& f : arm.Around())
            fringe(f, f.H - 1, Brown);
    }
    for (const BoxUv& leg : k.Legs())
    {
        leg.Fill(Leg);
        // Feathers cover rows 0 to 8, and the fringe on row 9 gives them a toothed edge against
        // the bare leg.
        for (const SkinFace& f : leg.Around())
        {
            f.Texels(0, 0, f.W, 9, Feather);
            fringe(f, 9, Feather);
        }
        Band(leg, 7, 0.5f, LegShade);
        Band(leg, 9, 0.5f, LegShade);
        leg.Top.Fill(Feather);
    }

    k.Box(BHead, {0, 8.9f, 2}, {1.6f, 1.8f, 1.8f}, Comb);
    k.Box(BHead, {0, 9.4f, 0.3f}, {1.6f, 2.8f, 1.8f}, Comb);
    k.Box(BHead, {0, 9, -1.4f}, {1.6f, 2, 1.6f}, DarkComb);
    const BoxUv beak = k.PaintedBox(BHead, {0, 2.5f, 4.9f}, {1.8f, 1.2f, 1.8f}, Beak);
    for (const SkinFace& f : beak.Around())
        f.Texels(0, f.H - 1, f.W, 1, BeakShade);
    beak.Bottom.Fill(BeakShade);
    k.Box(BHead, {0, 1.3f, 4.5f}, {1, 1.4f, 0.8f}, Comb);
    for (const int arm : {BArmL, BArmR})
    {
        const bool left = arm == BArmL;
        const BoxUv wing = k.PaintedBox(arm, {left ? -2.4f : 2.4f, -3.6f, -0.2f}, {0.8f, 8.4f, 4}, Feather);
        // Only the outward side gets the feather pattern. The left face's columns run from front
        // to back and the right one's from back to front, so the brown rear edge is at the high
        // columns on one and at 0 on the other.
        const SkinFace& f = left ? wing.Left : wing.Right;
        f.Texels(left ? f.W - 2 : 0, 0, 2, f.H, Brown);
        f.Texels(0, f.H - 3, f.W, 3, Cream);
        fringe(f, f.H - 1, Brown);
        // Starting at column 1 or 2, with three columns less than the face, keeps the lines off
        // the brown edge on either wing.
        for (int y = 3; y < f.H - 3; y += 4)
            f.Texels(left ? 1 : 2, y, f.W - 3, 1, FeatherShade);
    }
    const SkinFace tail = k.PaintedBox(BHips, {0, 2.8f, -3.6f}, {4.4f, 4.4f, 2.4f}, Feather, {-30, 0, 0}).Back;
    tail.Texels(0, 0, tail.W, 2, Brown);
    for (int x = 1; x < tail.W; x += 3)
        tail.Texels(x, 2, 1, tail.H - 2, FeatherShade);
    const BoxUv tip = k.PaintedBox(BHips, {0, 5, -4.7f}, {3.4f, 3, 1.8f}, Cream, {-48, 0, 0});
    fringe(tip.Back, 0, Brown);
    fringe(tip.Top, 0, Brown);
    // The toes hang on the shin bones, so they follow a bent knee.
    for (const int shin : {BShinL, BShinR})
        k.Box(shin, {0, -5.6f, 2.5f}, {3.6f, 0.8f, 1.6f}, Leg);
}

void DressFox(Kit& k)
{
    constexpr Color Orange = Hex(0xE8732C), DarkOrange = Hex(0xC25A1E), Cream = Hex(0xF7F1E6), DarkBrown = Hex(0x3B2A22);
    constexpr Color Nose = Hex(0x1E1A1A), InnerEar = Hex(0xF2C9B0);

    k.Head.Fill(Orange);
    const SkinFace& face = k.Head.Front;
    // Rows 10 to 14 make a mask that reaches lower at the cheeks: on row 14 only columns 5 to 10
    // keep the orange.
    face.Texels(1, 10, 14, 4, Cream);
    face.Texels(0, 11, 1, 4, Cream);
    face.Texels(15, 11, 1, 4, Cream);
    face.Texels(1, 14, 4, 1, Cream);
    face.Texels(11, 14, 4, 1, Cream);
    PaintEyes(k, Cream, DarkOrange, DarkBrown);
    k.Head.Left.Texels(0, 10, 6, 6, Cream);
    k.Head.Right.Texels(10, 10, 6, 6, Cream);
    k.Body.Fill(Orange);
    k.Body.Front.Texels(3, 2, 10, 4, Cream);
    k.Body.Front.Texels(4, 6, 8, 3, Cream);
    k.Body.Front.Texels(5, 9, 6, 2, Cream);
    k.Body.Front.Texels(6, 11, 4, 1, Cream);
    k.Body.Back.Texels(7, 0, 2, 24, DarkOrange);
    for (const BoxUv& arm : k.Arms())
    {
        arm.Fill(Orange);
        Band(arm, 8.5f, 3.5f, DarkBrown);
        arm.Bottom.Fill(DarkBrown);
    }
    for (const BoxUv& leg : k.Legs())
    {
        leg.Fill(Orange);
        Band(leg, 7, 5, DarkBrown);
        leg.Bottom.Fill(DarkBrown);
    }

    const BoxUv snout = k.PaintedBox(BHead, {0, 2.2f, 5}, {3.4f, 2, 2}, Cream);
    snout.Top.Fill(Orange);
    for (const SkinFace& f : {snout.Front, snout.Left, snout.Right})
        f.Texels(0, 0, f.W, 1, Orange);
    snout.Front.Texels(2, 3, 3, 1, DarkBrown);
    k.Box(BHead, {0, 3, 6.1f}, {1.4f, 0.9f, 0.5f}, Nose);
    for (const float x : {-2.2f, 2.2f})
    {
        // Turned by 45 degrees, the box stands on an edge and a corner of its front becomes the
        // ear's tip. That is why the dark tip and the inner ear run down the diagonal, and why the
        // back has its tip at the other end of row 0.
        const BoxUv ear = k.PaintedBox(BHead, {x, 8.2f, 0.2f}, {3.2f, 3.2f, 1}, Orange, {0, 0, 45});
        ear.Front.Texels(0, 0, 2, 2, DarkBrown);
        ear.Front.Texels(2, 2, 2, 2, InnerEar);
        ear.Front.Texel(2, 1, InnerEar);
        ear.Front.Texel(1, 2, InnerEar);
        ear.Back.Texels(ear.Back.W - 2, 0, 2, 2, DarkBrown);
    }
    // The tail rises backward, and its tip bends further up.
    constexpr Vec3 Root{0, 0.6f, -2}, Rise{55, 0, 0}, Bend{70, 0, 0};
    const Vec3 along = Euler(Rise) * -Forward, onward = Euler(Bend) * -Forward;
    // Each part is centred half its length along its own direction: the first 2.4 of 4.8, the tip
    // 1.6 of 3.2 beyond the first one's end. Change a length and these offsets have to change too.
    k.Box(BHips, Root + along * 2.4f, {4, 4, 4.8f}, Orange, Rise);
    const BoxUv tip = k.PaintedBox(BHips, Root + along * 4.8f + onward * 1.6f, {3.4f, 3.4f, 3.2f}, Orange, Bend);
    tip.Back.Fill(Cream);
    tip.Left.Texels(tip.Left.W / 2, 0, tip.Left.W, tip.Left.H, Cream);
    tip.Right.Texels(0, 0, tip.Right.W / 2, tip.Right.H, Cream);
    for (const SkinFace& f : {tip.Top, tip.Bottom})
        f.Texels(0, f.H / 2, f.W, f.H, Cream);
}

void DressBear(Kit& k)
{
    constexpr Color Fur = Hex(0x8A5A3B), DarkFur = Hex(0x5E3B26), LightFur = Hex(0xA8744E), Muzzle = Hex(0xD8B48A), Nose = Hex(0x2A1E1A);
    constexpr Color InnerEar = Hex(0xC9926A);

    k.Head.Fill(Fur);
    PaintEyes(k, Look::White, DarkFur, DarkFur);
    k.Body.Fill(Fur);
    // Steps of 7 columns and 5 rows, wrapped to the face, scatter nine light specks without a
    // random source: 24 rows give 3, 8, 13, 18, 23, then 4. f.X shifts the columns from side to
    // side.
    for (const SkinFace& f : k.Body.Around())
        for (int i = 0; i < 9; ++i)
            f.Texel((7 * i + f.X) % f.W, (3 + 5 * i) % f.H, LightFur);
    for (const BoxUv& arm : k.Arms())
    {
        arm.Fill(Fur);
        Band(arm, 9.5f, 2.5f, DarkFur);
        arm.Bottom.Fill(Muzzle);
    }
    for (const BoxUv& leg : k.Legs())
    {
        leg.Fill(Fur);
        Band(leg, 10, 2, DarkFur);
        leg.Front.Texels(1, 21, 2, 1, Muzzle);
        leg.Front.Texels(5, 21, 2, 1, Muzzle);
        leg.Bottom.Fill(Muzzle);
    }

    const SkinFace muzzle = k.PaintedBox(BHead, {0, 1.8f, 4.7f}, {4, 2.4f, 1.4f}, Muzzle).Front;
    muzzle.Texels(3, 2, 2, 1, DarkFur);
    muzzle.Texel(2, 3, DarkFur);
    muzzle.Texel(5, 3, DarkFur);
    // The muzzle's front is at 5.4 and the nose begins at 5.3, so it sits sunk in by 0.1 without a
    // gap.
    k.Box(BHead, {0, 2.75f, 5.55f}, {1.8f, 1, 0.5f}, Nose);
    for (const float x : {-3.0f, 3.0f})
    {
        const SkinFace ear = k.PaintedBox(BHead, {x, 8.5f, 0.2f}, {2.6f, 2.6f, 1.2f}, Fur).Front;
        ear.Texels(1, 1, ear.W - 2, 3, InnerEar);
    }
    const SkinFace belly = k.PaintedBox(BChest, {0, 4.4f, 2.2f}, {6.4f, 7, 0.8f}, Muzzle).Front;
    // Three calls take three texels at each corner, the corner itself and its two neighbours, so
    // the patch gets a stepped round outline in the fur's colour.
    Corners(belly, 0, 0, belly.W, belly.H, Fur);
    Corners(belly, 1, 0, belly.W - 2, belly.H, Fur);
    Corners(belly, 0, 1, belly.W, belly.H - 2, Fur);
    k.Box(BHips, {0, 0.8f, -2.6f}, {2, 2, 1.4f}, DarkFur);
}

void DressBee(Kit& k)
{
    constexpr Color Yellow = Hex(0xFFD23F), DarkYellow = Hex(0xE6B020), Black = Hex(0x26232A), Wing = Hex(0xEAF6FF), Vein = Hex(0xB5D8F2);
    constexpr Color Blush = Hex(0xF6A8A8);

    k.Head.Fill(Black);
    const SkinFace& face = k.Head.Front;
    face.Texels(1, 3, 14, 13, Yellow);
    // The skin lies one texel inside the yellow, which leaves a rim around the open face.
    // PaintFace has to follow, or the skin would cover the features.
    face.Texels(2, 4, 12, 11, k.L.Skin);
    Corners(face, 2, 4, 12, 11, Yellow);
    PaintFace(k);
    face.Texels(3, 11, 2, 1, Blush);
    face.Texels(11, 11, 2, 1, Blush);
    k.Head.Top.Texels(0, 6, 16, 3, Yellow);
    k.Head.Left.Texels(6, 0, 3, 3, Yellow);
    k.Head.Right.Texels(7, 0, 3, 3, Yellow);
    k.Body.Fill(Yellow);
    Band(k.Body, 3, 2, Black);
    Band(k.Body, 7, 2, Black);
    Band(k.Body, 11, 1, Black);
    for (const BoxUv& arm : k.Arms())
    {
        arm.Fill(Black);
        Band(arm, 0, 3, Yellow);
        arm.Top.Fill(Yellow);
    }
    for (const BoxUv& leg : k.Legs())
    {
        leg.Fill(Black);
        // Three rows, 20 to 22, so that row 23 stays black as the sole.
        Band(leg, 10, 1.5f, Yellow);
        leg.Bottom.Fill(Black);
    }

    for (const float side : {-1.0f, 1.0f})
    {
        const Vec3 stalk{1.8f * side, 9.3f, 0.8f}, outward{0, 0, -18 * side};
        k.Box(BHead, stalk, {0.5f, 2.8f, 0.5f}, Black, outward);
        // The ball is placed along the tilted stalk, not straight above it. The stalk ends 1.4
        // from its middle and the ball begins at about 1.75 - 0.7 = 1.05, so the two overlap.
        k.Box(BHead, stalk + Euler(outward) * Up * 1.75f, {1.4f, 1.4f, 1.4f}, Yellow);
    }
    for (const SkinFace& f : k.PaintedBox(BChest, {0, 11.9f, 0}, {9, 1.4f, 5}, Yellow).Around())
        for (int x = 0; x < f.W; x += 2)
            f.Texel(x, f.H - 1, DarkYellow);
    for (const float side : {-1.0f, 1.0f})
    {
        // The wings sit on the same bone as the pumpkin knight's cape, and side mirrors their
        // place, sweep and tilt.
        const BoxUv wing = k.PaintedBox(BCape, {2.3f * side, -3, -0.5f}, {3.8f, 5.4f, 0.3f}, Wing, {0, 25 * side, 12 * side});
        for (const SkinFace& f : {wing.Front, wing.Back})
        {
            // The border takes the outermost texels; the veins start one texel in and meet it.
            Border(f, Vein);
            f.Texels(3, 1, 1, f.H - 2, Vein);
            f.Texels(1, 5, f.W - 2, 1, Vein);
        }
    }
}

}
