/*
 * Paints the picture that covers the creatures, one tile of 16 by 16 pixels per surface. Named
 * pixel functions hold the longer faces and the materials that several tiles share, while short
 * ones sit in the table itself. Pixels and Skin pass that table with Grid to the painter. Where a
 * tile has several tests the first match wins, so special marks come before the base material. No
 * pixel function keeps state, so a pixel's colour doesn't depend on the order of painting.
 */
#include "games/gloamforge/creatures/skins/CreatureSkin.h"

namespace Zuvo::Games::Gloamforge::CreatureSkin
{

namespace
{

/// Two eyes side by side.
float Sockets(int x, int y, float height, float radiusX, float radiusY)
{
    // The centres 4.5 and 11.5 mirror each other about 8, the middle of the tile. Taking the
    // larger value lets callers test one number for both eyes; it grows toward an eye's middle.
    return std::max(Ellipse(x, y, 4.5f, height, radiusX, radiusY), Ellipse(x, y, 11.5f, height, radiusX, radiusY));
}

Color BonePixel(int x, int y)
{
    // The crack line goes two pixels left for each row up: x 13 at y 0, 11 at y 1, 9 at y 2. Hash
    // leaves out some of its pixels so that it looks broken. Skull and teeth tiles fall back on
    // this function to match the bone.
    return (x + 2 * y) % 13 == 0 && Hash(x, y + 5) > 0.45f ? 0x9F977F_rgb : Mottle(x, y, 31, 0xD9D3C0_rgb, 0xB9B19A_rgb, 0xEEEADF_rgb);
}

Color BlackBonePixel(int x, int y)
{
    return (x + 2 * y) % 13 == 0 && Hash(x, y + 163) > 0.45f ? 0x3A3838_rgb
         : Hash(11 * x + 4, 5 * y + 2) > 0.97f ? 0x5A5652_rgb
         : Mottle(x, y, 165, 0x1E1D1E_rgb, 0x121112_rgb, 0x2C2A2C_rgb);
}

/// Soft dark sockets and a wide mouth melt into the moss.
Color HisserFacePixel(int x, int y)
{
    const float eyes = std::max(Ellipse(x, y, 3.5f, 7.5f, 3.2f, 2.4f), Ellipse(x, y, 12.5f, 7.5f, 3.2f, 2.4f));
    const float mouth = Ellipse(x, y, 7.5f, 2.6f, 5.5f, 1.8f);
    return Lerp(Mottle(x, y, 17, 0x2C2A1E_rgb, 0x1C1A12_rgb, 0x3C3828_rgb), 0x100E09_rgb, 0.85f * std::max(eyes, mouth));
}

Color SkullPixel(int x, int y)
{
    // The sockets come first, so nothing below can paint over them. Above 0.8, near the middle,
    // the black turns faintly red.
    if (const float eye = Sockets(x, y, 9.0f, 2.4f, 2.7f); eye > 0.35f)
        return eye > 0.8f ? 0x1E0C07_rgb : 0x0C0A08_rgb;
    if (In(x, 7, 8) && In(y, 4, 6))
        return 0x1A1612_rgb;
    if (y == 6 && (In(x, 2, 5) || In(x, 10, 13)))
        return 0xA39B85_rgb;
    if (y <= 1)
        return x % 2 == 1 ? 0x2A2620_rgb : 0xE8E2D0_rgb;
    return BonePixel(x, y);
}

Color WailerHidePixel(int x, int y)
{
    // The Hash test eats holes into each stain so that it isn't solid. The face falls back on this
    // function, which keeps it in step with the plain hide.
    return Clouds(x, y, 8, 119) > 0.74f && Hash(3 * x, y + 120) > 0.3f ? 0xC9C3BA_rgb
         : Mottle(x, y, 121, 0xE9E5DD_rgb, 0xD3CEC5_rgb, 0xF6F3EE_rgb);
}

/// It weeps.
Color WailerFacePixel(int x, int y)
{
    // Folding the tile makes x 3 and x 12 both give 4, so every test below draws both halves at
    // once.
    const int out = x < 8 ? 7 - x : x - 8;    // from the middle
    // The closed lid is four pixels long at y 10, and one more at y 9 makes its outer end droop.
    if ((y == 10 && In(out, 2, 5)) || (y == 9 && out == 5))
        return 0x4A4440_rgb;
    if ((out == 4 && In(y, 3, 8)) || (out == 3 && In(y, 6, 8)))
        return y <= 6 ? 0x9AA2AD_rgb : 0x7E8794_rgb;
    // The mouth is two pixels wide at y 5 and four at y 4 and 3; at y 2 only its corners go on,
    // which pulls them down.
    if ((In(y, 3, 4) && out <= 1) || (y == 5 && out == 0) || (y == 2 && out == 1))
        return 0x3A3330_rgb;
    return WailerHidePixel(x, y);
}

Color ShellSkinPixel(int x, int y)
{
    return Mottle(x, y, 173, 0xD9D2DE_rgb, 0xC2B9C8_rgb, 0xECE6EE_rgb);
}

Color ShellFacePixel(int x, int y)
{
    // The light spot is chosen inside the socket test, so it shows only where the socket covers x
    // 4 or 11 at y 10.
    if (Sockets(x, y, 9.0f, 1.9f, 2.3f) > 0.25f)
        return y == 10 && (x == 4 || x == 11) ? 0x8E8098_rgb : 0x120C18_rgb;
    if (y == 4 && In(x, 6, 9))
        return 0x8C7F94_rgb;
    return Lerp(ShellSkinPixel(x, y), 0x9A8EA3_rgb, OnBorder(x, y) ? 0.5f : 0.0f);
}

Color WatcherEyePixel(int x, int y)
{
    const float eye = Ellipse(x, y, 8.0f, 8.0f, 7.5f, 7.5f);
    // The limits fall from the middle outward: pupil above 0.9, iris above 0.62, and the dark rest
    // beyond. Reversing the first two would hide the pupil.
    return eye > 0.9f ? 0x050806_rgb
         : eye > 0.62f ? Lerp(0x4FA36A_rgb, 0x7FD493_rgb, Clouds(x, y, 4, 179))
         : Mottle(x, y, 181, 0x173D25_rgb, 0x0E2817_rgb, 0x245636_rgb);
}

constexpr SkinTile Tiles[] = {
    {Moss, [](int x, int y)
    {
        // The weights 0.6 and 0.4 add up to 1, so the blend stays in the range of the two cloud
        // values. The brown patches take only every third diagonal, and moss shows between them.
        return Hash(3 * x + 1, 7 * y + 2) > 0.93f ? 0x86A85A_rgb
             : Clouds(x, y, 8, 9) > 0.68f && (x + y) % 3 == 0 ? 0x3A2E22_rgb
             : Lerp(0x26391A_rgb, 0x4E6E30_rgb, 0.6f * Clouds(x, y, 4, 3) + 0.4f * Clouds(x, y, 2, 5));
    }},
    {Bark, [](int x, int y)
    {
        return x % 5 == 0 && Hash(x, y + 31) > 0.2f ? 0x231B13_rgb
             : Hash(5 * x + 3, 3 * y + 9) > 0.95f ? 0x3E5A2A_rgb
             : Mottle(x, y, 13, 0x4A3B2C_rgb, 0x33281E_rgb, 0x5E4C38_rgb);
    }},
    {HisserFace, HisserFacePixel},
    {Crack, [](int x, int y)
    {
        return Hash(7 * x, 3 * y + 4) > 0.9f ? 0xF0FFB4_rgb
             : Lerp(0x8ED846_rgb, 0xD4FF72_rgb, Clouds(x, y, 4, 21));
    }},
    {Bone, BonePixel},
    {BoneDark, [](int x, int y) { return Mottle(x, y, 33, 0xA9A18B_rgb, 0x8A826D_rgb, 0xC0B8A2_rgb); }},
    {Skull, SkullPixel},
    {Ember, [](int x, int y)
    {
        return Hash(3 * x, 5 * y + 1) > 0.85f ? 0xFFC27A_rgb
             : Lerp(0xB4361A_rgb, 0xFF8434_rgb, Clouds(x, y, 4, 41));
    }},
    {BowWood, [](int x, int y)
    {
        return y % 4 == 0 && Hash(x, y + 7) > 0.3f ? 0x2E1C10_rgb
             : Mottle(x, y, 43, 0x4A3020_rgb, 0x34200F_rgb, 0x5E3E28_rgb);
    }},
    {Sinew, [](int x, int y) { return Mottle(x, y, 45, 0xCFC8B8_rgb, 0xB4AC9A_rgb, 0xE2DCCE_rgb); }},
    {Rag, [](int x, int y)
    {
        // Halving x and y gives each 2 by 2 block one Hash value, so holes are at least two pixels
        // wide. They are painted dark, not cut out. The second test frays the lowest two rows.
        return Hash(x / 2, y / 2 + 50) > 0.84f || (y <= 1 && (x + y) % 3 == 0) ? 0x131110_rgb
             : Mottle(x, y, 47, 0x3A3430_rgb, 0x2A2522_rgb, 0x4A433E_rgb);
    }},
    {Chitin, [](int x, int y)
    {
        return Hash(5 * x, 3 * y + 1) > 0.96f ? 0x6A6070_rgb
             : Lerp(Mottle(x, y, 51, 0x1E1A1E_rgb, 0x120F12_rgb, 0x2E2830_rgb), 0x3E3048_rgb, Clouds(x, y, 8, 53) > 0.7f ? 0.5f : 0.0f);
    }},
    {WeaverLeg, [](int x, int y)
    {
        // The bands cover rows 0, 1, 8 and 9, so a leg has two light rings per tile.
        return y % 8 < 2 ? 0x5C5052_rgb
             : Mottle(x, y, 55, 0x241E22_rgb, 0x181416_rgb, 0x302A2E_rgb);
    }},
    {RedEye, [](int x, int y)
    {
        return In(x, 10, 11) && In(y, 10, 11) ? 0xFF9A80_rgb
             : OnBorder(x, y) ? 0x7A0C08_rgb
             : Lerp(0xB8140E_rgb, 0xE8281C_rgb, Clouds(x, y, 4, 61));
    }},
    {Shadow, [](int x, int y)
    {
        return Hash(11 * x, 13 * y + 3) > 0.95f ? 0x2A1840_rgb
             : Mottle(x, y, 63, 0x0D0C11_rgb, 0x07060A_rgb, 0x16131C_rgb);
    }},
    {VioletEye, [](int x, int y)
    {
        return In(x, 3, 12) && In(y, 6, 9) ? 0xF4E2FF_rgb
             : Lerp(0x8E40EC_rgb, 0xD49CFF_rgb, Clouds(x, y, 4, 65));
    }},
    {Hide, [](int x, int y)
    {
        return (3 * x + 2 * y) % 11 == 0 ? 0x191C23_rgb
             : Mottle(x, y, 71, 0x2A2E38_rgb, 0x1C1F27_rgb, 0x3A404C_rgb);
    }},
    {WingBone, [](int x, int y) { return Mottle(x, y, 73, 0x1A1C22_rgb, 0x101216_rgb, 0x2C2F38_rgb); }},
    {PaleEye, [](int x, int y)
    {
        return In(x, 4, 11) && In(y, 6, 9) ? 0xFFFFFF_rgb
             : Lerp(0xAEE4C2_rgb, 0xEEFFF2_rgb, Clouds(x, y, 4, 75));
    }},
    {BatFur, [](int x, int y) { return Mottle(x, y, 77, 0x3A2E26_rgb, 0x2A201A_rgb, 0x4A3C30_rgb); }},
    {BatWing, [](int x, int y)
    {
        return (x + 3 * y) % 7 == 0 ? 0x161210_rgb
             : Mottle(x, y, 79, 0x2A2420_rgb, 0x1E1A16_rgb, 0x36302A_rgb);
    }},
    {Shaft, [](int x, int y)
    {
        return y % 5 == 0 ? 0x8A6A44_rgb
             : Mottle(x, y, 83, 0xA88458_rgb, 0x8E6E48_rgb, 0xBC9868_rgb);
    }},
    {Feather, [](int x, int y)
    {
        return In(x, 7, 8) ? 0xBFB8A8_rgb
             : Mottle(x, y, 85, 0xE8E4DA_rgb, 0xC8C2B4_rgb, 0xF6F4EE_rgb);
    }},
    {Iron, [](int x, int y) { return Mottle(x, y, 87, 0x5A5E66_rgb, 0x3E4248_rgb, 0x7A7E86_rgb); }},
    {DarkFeather, [](int x, int y)
    {
        return Hash(x, 3 * y + 11) > 0.88f ? 0x0A0908_rgb
             : Mottle(x, y, 89, 0x22201E_rgb, 0x141210_rgb, 0x34302C_rgb);
    }},
    {Dark, [](int x, int y) { return Mottle(x, y, 91, 0x0A0908_rgb, 0x050404_rgb, 0x121010_rgb); }},
    {Fang, [](int x, int y) { return Mottle(x, y, 59, 0xE2D8BC_rgb, 0xBCB296_rgb, 0xF2EAD4_rgb); }},
    {BatFace, [](int x, int y)
    {
        return (In(x, 4, 5) || In(x, 10, 11)) && In(y, 9, 10) ? 0xE0602A_rgb
             : In(x, 7, 8) && In(y, 4, 6) ? 0x1E1612_rgb
             : Mottle(x, y, 81, 0x3A2E26_rgb, 0x2A201A_rgb, 0x4A3C30_rgb);
    }},
    {Marking, [](int x, int y) { return Mottle(x, y, 57, 0x7A6E70_rgb, 0x5C5254_rgb, 0x948A8C_rgb); }},
    {Teeth, [](int x, int y)
    {
        // Teeth fill rows 10 to 15, with gaps at x 2, 5, 8, 11 and 14; below them the tile is
        // plain bone.
        return y < 10 ? BonePixel(x, y)
             : x % 3 == 2 ? 0x2A2620_rgb
             : Mottle(x, y, 35, 0xE6DEC4_rgb, 0xBCB296_rgb, 0xF4EEDC_rgb);
    }},
    {ListenerHide, [](int x, int y)
    {
        // Dividing x by 3 makes x 0 to 2 share one Hash value, then 3 to 5, and so on. The creases
        // in rows 0, 6 and 12 therefore break off in runs, not pixel by pixel.
        return y % 6 == 0 && Hash(x / 3, y + 101) > 0.35f ? 0x17191C_rgb
             : Hash(7 * x + 5, 11 * y + 3) > 0.97f ? 0x6A6D73_rgb
             : (2 * x + 3 * y) % 17 == 0 && Hash(x, y + 103) > 0.55f ? 0x1E3A3C_rgb
             : Mottle(x, y, 105, 0x2A2D32_rgb, 0x1D1F23_rgb, 0x3A3E45_rgb);
    }},
    {ListenerPlate, [](int x, int y)
    {
        return (x + 3 * y) % 11 == 0 && Hash(x, y + 107) > 0.5f ? 0x7C786F_rgb
             : Mottle(x, y, 109, 0xB3AFA5_rgb, 0x928E85_rgb, 0xCBC7BD_rgb);
    }},
    {Core, [](int x, int y)
    {
        return Hash(3 * x + 7, 5 * y + 2) > 0.9f ? 0xE6FFFB_rgb
             : Lerp(0x22B8B4_rgb, 0x86F2EA_rgb, Clouds(x, y, 4, 113));
    }},
    {ListenerFace, [](int x, int y)
    {
        // The slits at x 6 and 9 mirror each other about the middle of the tile. Darkening the
        // border by 0.55 sets the edge of the face off from its middle.
        return (x == 6 || x == 9) && In(y, 3, 5) ? 0x0B0C0F_rgb
             : Lerp(Mottle(x, y, 111, 0x30343A_rgb, 0x25282D_rgb, 0x3D4249_rgb), 0x16181B_rgb, OnBorder(x, y) ? 0.55f : 0.0f);
    }},
    {Feeler, [](int x, int y)
    {
        return (x + y) % 4 == 0 ? 0x3B3A37_rgb
             : Mottle(x, y, 115, 0x7C7A74_rgb, 0x625F5A_rgb, 0x96938C_rgb);
    }},
    {ListenerTeeth, [](int x, int y)
    {
        // Each tooth is three pixels wide. The last gap falls on x 15, so a tile repeated beside
        // itself keeps the rhythm.
        return x % 4 == 3 ? 0x111214_rgb
             : Mottle(x, y, 117, 0xD8D2C0_rgb, 0xB4AE9C_rgb, 0xECE8DA_rgb);
    }},
    {WailerHide, WailerHidePixel},
    {WailerFace, WailerFacePixel},
    {WailerTendril, [](int x, int y)
    {
        return (x + 2 * y) % 7 == 0 ? 0xB4AEA5_rgb
             : Mottle(x, y, 123, 0xD9D4CB_rgb, 0xC2BDB4_rgb, 0xE8E4DD_rgb);
    }},
    {WailerEye, [](int x, int y)
    {
        return OnBorder(x, y) ? 0x6E0A08_rgb
             : In(x, 4, 11) && In(y, 6, 9) ? 0xFFE2B0_rgb
             : Lerp(0xC8160E_rgb, 0xFF4A2A_rgb, Clouds(x, y, 4, 125));
    }},
    {WailerMouth, [](int x, int y) { return Mottle(x, y, 127, 0x1E0A0A_rgb, 0x120606_rgb, 0x2C1210_rgb); }},
    {Fire, [](int x, int y)
    {
        return Hash(3 * x + 1, 5 * y + 7) > 0.9f ? 0xFFE08A_rgb
             : Lerp(0xE8501A_rgb, 0xFFA030_rgb, 0.7f * Clouds(x, y, 4, 129) + 0.3f * Clouds(x, y, 2, 131));
    }},
    {FireCore, [](int x, int y)
    {
        return Hash(7 * x + 3, 3 * y + 5) > 0.85f ? 0xFFFFFF_rgb
             : Lerp(0xFFD060_rgb, 0xFFF6CC_rgb, Clouds(x, y, 4, 133));
    }},
    {SpiritCore, [](int x, int y)
    {
        return Hash(7 * x + 1, 3 * y + 9) > 0.95f ? 0x7A2A12_rgb
             : (3 * x + y) % 9 == 0 && Hash(x, y + 141) > 0.5f ? 0x0E0B0A_rgb
             : Mottle(x, y, 143, 0x2A2420_rgb, 0x1A1614_rgb, 0x3A322C_rgb);
    }},
    {SpiritFace, [](int x, int y)
    {
        return In(y, 7, 11) && (In(x, 2, 6) || In(x, 9, 13)) ? 0x0C0908_rgb
             : y == 12 && (In(x, 1, 6) || In(x, 9, 14)) ? 0x141010_rgb
             : Mottle(x, y, 149, 0x262019_rgb, 0x171310_rgb, 0x352D26_rgb);
    }},
    {SpiritCrack, [](int x, int y)
    {
        return Hash(5 * x, 7 * y + 3) > 0.88f ? 0xFFE7A0_rgb
             : Lerp(0xE0581C_rgb, 0xFFB040_rgb, Clouds(x, y, 4, 145));
    }},
    {Rod, [](int x, int y)
    {
        return y % 4 == 0 ? 0xE86A1C_rgb
             : Hash(3 * x, 5 * y + 2) > 0.9f ? 0xFFF2B0_rgb
             : Lerp(0xFFB43A_rgb, 0xFFD86A_rgb, Clouds(x, y, 4, 147));
    }},
    {BlackBone, BlackBonePixel},
    {BlackBoneDark, [](int x, int y) { return Mottle(x, y, 151, 0x151415_rgb, 0x0C0B0C_rgb, 0x222022_rgb); }},
    {BlackSkull, [](int x, int y)
    {
        // The pale nick at the upper right takes x 12 from y 12 up and x 13 in rows 13 and 14. In
        // rows 0 and 1 the inner choice sets a gap at each odd x, as on the pale skull.
        return std::max(Ellipse(x, y, 4.5f, 9.5f, 2.3f, 2.6f), Ellipse(x, y, 11.5f, 9.5f, 2.3f, 2.6f)) > 0.35f ? 0x050505_rgb
             : In(x, 7, 8) && In(y, 4, 6) ? 0x060606_rgb
             : y <= 1 ? (x % 2 == 1 ? 0x060606_rgb : 0x3A3836_rgb)
             : (x == 12 && y >= 12) || (x == 13 && In(y, 13, 14)) ? 0x3C3A3A_rgb
             : BlackBonePixel(x, y);
    }},
    {BlackTeeth, [](int x, int y)
    {
        return y < 10 ? BlackBonePixel(x, y)
             : x % 3 == 2 ? 0x050505_rgb
             : Mottle(x, y, 153, 0x3E3B38_rgb, 0x2C2A28_rgb, 0x4C4844_rgb);
    }},
    {WhiteEye, [](int x, int y)
    {
        return In(x, 5, 10) && In(y, 5, 10) ? 0xFFFFFF_rgb
             : Lerp(0xB8C4C8_rgb, 0xE4EEF0_rgb, Clouds(x, y, 4, 155));
    }},
    {Blade, [](int x, int y)
    {
        return Hash(3 * x + 2, 7 * y) > 0.93f ? 0x4E4A4C_rgb
             : Mottle(x, y, 157, 0x2E2C30_rgb, 0x201E22_rgb, 0x3C3A3E_rgb);
    }},
    {BladeEdge, [](int x, int y) { return Mottle(x, y, 159, 0x77737A_rgb, 0x5E5A62_rgb, 0x908C94_rgb); }},
    {Grip, [](int x, int y)
    {
        return (x + y) % 3 == 0 ? 0x1A120E_rgb
             : Mottle(x, y, 161, 0x3A2A20_rgb, 0x2A1E16_rgb, 0x4A382C_rgb);
    }},
    {Shell, [](int x, int y)
    {
        // Seams at 0 and 8 both ways split the tile into four panels with 7 by 7 pixels inside.
        // There is no seam at 15, because a repeat beside it brings its own at 0.
        return x % 8 == 0 || y % 8 == 0 ? 0x3E2752_rgb
             : Hash(5 * x + 2, 7 * y + 3) > 0.94f ? 0xB48CCB_rgb
             : Mottle(x, y, 167, 0x6E4A8A_rgb, 0x56386E_rgb, 0x8660A2_rgb);
    }},
    {ShellRim, [](int x, int y)
    {
        return (x + y) % 6 == 0 ? 0x7C5C96_rgb
             : Mottle(x, y, 169, 0xA585BE_rgb, 0x8C6CA6_rgb, 0xBEA2D4_rgb);
    }},
    {ShellInner, [](int x, int y) { return Mottle(x, y, 171, 0x1A1022_rgb, 0x100A16_rgb, 0x261A30_rgb); }},
    {ShellFace, ShellFacePixel},
    {ShellSkin, ShellSkinPixel},
    {Orb, [](int x, int y)
    {
        return Hash(3 * x + 5, 7 * y + 1) > 0.88f ? 0xFFFFFF_rgb
             : Lerp(0xCFC3E8_rgb, 0xF2EDFF_rgb, Clouds(x, y, 4, 175));
    }},
    {OrbCore, [](int x, int y)
    {
        return Hash(7 * x + 1, 3 * y + 9) > 0.8f ? 0xFFFFFF_rgb
             : Lerp(0xF4F0FF_rgb, 0xFFFFFF_rgb, Clouds(x, y, 4, 177));
    }},
    {WatcherEye, WatcherEyePixel},
};

}

// Paints the whole picture anew at each call, whereas Skin keeps its result.
Picture Pixels()
{
    return PaintSkin(Grid, Tiles);
}

const std::shared_ptr<Texture>& Skin()
{
    // Built on the first call only, and C++ makes threads that arrive together wait for it. The
    // returned reference stays good until statics are destroyed at exit.
    static const std::shared_ptr<Texture> skin = MakeSkin("gloamforge-creatures", Grid, Tiles);
    return skin;
}

}
