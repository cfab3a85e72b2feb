#include "games/gloamforge/creatures/skins/SilentSkin.h"

namespace Zuvo::Games::Gloamforge::SilentSkin
{

namespace
{

Color FleshPixel(int x, int y)
{
    return (x + 3 * y) % 13 == 0 && Hash(x, y + 201) > 0.6f ? 0xBDB6AC_rgb : Mottle(x, y, 203, 0xD3CEC4_rgb, 0xC4BEB3_rgb, 0xDFDBD2_rgb);
}

/// Old cloth that hangs in folds.
Color ClothPixel(int x, int y)
{
    return Lerp(Mottle(x, y, 207, 0x8F8A82_rgb, 0x7C776F_rgb, 0x9D9890_rgb), 0x5E5A54_rgb, x % 4 == 0 ? 0.5f : Hash(x, y / 3 + 211) > 0.9f ? 0.35f : 0.0f);
}

/// Hollow eyes that have run, and no mouth.
Color FacePixel(int x, int y)
{
    const float hollow = std::max(Ellipse(x, y, 4.6f, 9.2f, 3.4f, 4.2f), Ellipse(x, y, 11.4f, 9.2f, 3.4f, 4.2f));
    const bool ran = (x == 4 && y >= 1) || (x == 11 && y >= 2) || (x == 5 && In(y, 4, 7)) || (x == 12 && y == 6);
    return Lerp(Lerp(FleshPixel(x, y), 0x5E5862_rgb, hollow), 0x57505A_rgb, ran && y < 8 ? 0.25f + 0.05f * static_cast<float>(y) : 0.0f);
}

constexpr SkinTile Tiles[] = {
    {Flesh, FleshPixel},
    {Cloth, ClothPixel},
    {Face, FacePixel},
    {EyeBlack, [](int, int) { return 0x050506_rgb; }},
    {Glint, [](int, int) { return 0xE9E9E0_rgb; }},
};

}

const std::shared_ptr<Texture>& Skin()
{
    static const std::shared_ptr<Texture> skin = MakeSkin("gloamforge-silent", Grid, Tiles);
    return skin;
}

}
