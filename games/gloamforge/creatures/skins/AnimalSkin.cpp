/*
 * Paints the picture shared by the animals, one small tile per kind of surface. The table pairs
 * each Tile with a function that gives the colour of one pixel from x and y, both 0 to 15, with y
 * rising toward the top. Pixels and Skin hand the same table and Grid to the painter, so picture
 * and texture come from one source. Where a function has several tests, the first match wins.
 */
#include "games/gloamforge/creatures/skins/AnimalSkin.h"

namespace Zuvo::Games::Gloamforge::AnimalSkin
{

namespace
{

/// Wool: 0 where two curls meet, more toward their middles. Sixteen of them fill a tile and go on in the next.
float CurlEdge(int x, int y)
{
    // Adding 4 first matters because -1 % 4 is -1 in C++. Here -1 becomes 3 and 4 becomes 0, so a
    // curl beyond one edge matches the one at the opposite edge.
    const auto around = [](int v) { return (v + 4) % 4; };
    float nearest = 99.0f, second = 99.0f;
    for (int i = -1; i <= 4; ++i)
        for (int j = -1; j <= 4; ++j)
        {
            const int row = around(i), column = around(j);
            const Vec2 curl = Vec2(4 * j, 4 * i) + 0.8f + 2.4f * Vec2(Hash(column, row + 90), Hash(column + 90, row));
            const float distance = glm::distance(Vec2(x, y) + 0.5f, curl);
            // This must come before nearest is updated. With nearest 3, second 5 and a distance of
            // 2, second becomes 3 and then nearest 2; the other way round both would be 2 and the
            // result 0.
            second = std::min(second, std::max(nearest, distance));
            nearest = std::min(nearest, distance);
        }
    return second - nearest;
}

/// A white stripe down the nose, and white corners above.
bool IsBlaze(int x, int y)
{
    // The stripe is four pixels wide at y 15, where the limit is 1.6, and eight at y 0, where it
    // is 3.55.
    return std::abs(static_cast<float>(x) - 7.5f) < 0.13f * static_cast<float>(15 - y) + 1.6f || (y >= 12 && !In(x, 3, 12));
}

constexpr SkinTile Tiles[] = {
    {PigSkin, [](int x, int y) { return Mottle(x, y, 3, 0xF0A39E_rgb, 0xE28F8A_rgb, 0xF8B6B0_rgb); }},
    {PigSnout, [](int x, int y)
    {
        return (In(x, 3, 5) || In(x, 10, 12)) && In(y, 5, 10) ? 0x7A3434_rgb
             : OnBorder(x, y) ? 0xCC7470_rgb
             : Mottle(x, y, 7, 0xE7958F_rgb, 0xDA8680_rgb, 0xF2A8A2_rgb);
    }},
    {PigDark, [](int x, int y) { return Mottle(x, y, 5, 0xDC8882_rgb, 0xC87672_rgb, 0xE89A94_rgb); }},
    {CowHide, [](int x, int y)
    {
        return 0.7f * Clouds(x, y, 8, 41) + 0.3f * Clouds(x, y, 4, 43) > 0.45f ? Mottle(x, y, 44, 0x26221F_rgb, 0x1A1715_rgb, 0x36312D_rgb)
             : Mottle(x, y, 45, 0xECEAE3_rgb, 0xD6D3CA_rgb, 0xF8F7F2_rgb);
    }},
    {CowMuzzle, [](int x, int y)
    {
        return (In(x, 3, 4) || In(x, 11, 12)) && In(y, 7, 10) ? 0x6A3A36_rgb
             : y == 2 && In(x, 4, 11) ? 0xB07670_rgb
             : Mottle(x, y, 48, 0xE6ACA4_rgb, 0xD89C94_rgb, 0xF0BCB4_rgb);
    }},
    {Horn, [](int x, int y)
    {
        return y % 5 == 4 ? 0xBCB096_rgb
             : Mottle(x, y, 50, 0xE2D8C0_rgb, 0xCEC3A8_rgb, 0xF0E8D6_rgb);
    }},
    {Hoof, [](int x, int y) { return Mottle(x, y, 51, 0x3A3430_rgb, 0x2A2522_rgb, 0x4A433E_rgb); }},
    {Fleece, [](int x, int y)
    {
        return Hash(3 * x, 5 * y + 7) > 0.94f ? 0xFFFFFF_rgb
             : Lerp(0xC2BEB4_rgb, 0xF6F4EE_rgb, 0.5f * CurlEdge(x, y));
    }},
    {SheepFace, [](int x, int y) { return Mottle(x, y, 52, 0x4C423E_rgb, 0x3A322F_rgb, 0x5C524D_rgb); }},
    {Feather, [](int x, int y)
    {
        // The dark lines break every fifth pixel, and y / 2 shifts the breaks: x 3, 8 and 13 at y
        // 4, but 1, 6 and 11 at y 8.
        return y % 4 == 0 && (x + y / 2) % 5 != 0 ? 0xD8D5CC_rgb
             : Mottle(x, y, 53, 0xF3F1EB_rgb, 0xE4E1D8_rgb, 0xFFFFFF_rgb);
    }},
    {Comb, [](int x, int y) { return Mottle(x, y, 54, 0xD2302A_rgb, 0xAE2420_rgb, 0xE64A40_rgb); }},
    {Beak, [](int x, int y)
    {
        return In(y, 7, 8) ? 0xA2701A_rgb
             : Mottle(x, y, 55, 0xEEAE30_rgb, 0xD4941E_rgb, 0xF8C654_rgb);
    }},
    {ChickenLeg, [](int x, int y)
    {
        return y % 4 == 3 ? 0xC47E1E_rgb
             : Mottle(x, y, 56, 0xE6A030_rgb, 0xCC8820_rgb, 0xF2B44C_rgb);
    }},
    {Eye, [](int x, int)
    {
        return x < 8 ? 0xF0EEE8_rgb
             : 0x121212_rgb;
    }},
    {Pink, [](int x, int y) { return Mottle(x, y, 49, 0xE6ACA4_rgb, 0xD89C94_rgb, 0xF0BCB4_rgb); }},
    {CowFace, [](int x, int y)
    {
        return IsBlaze(x, y) ? Mottle(x, y, 46, 0xECEAE3_rgb, 0xD6D3CA_rgb, 0xF8F7F2_rgb)
             : Mottle(x, y, 47, 0x26221F_rgb, 0x1A1715_rgb, 0x36312D_rgb);
    }},
    {BoarHide, [](int x, int y)
    {
        return (2 * x + y) % 7 == 0 && Hash(x, y + 60) > 0.4f ? 0x3E1612_rgb
             : Hash(3 * x + 11, 5 * y + 2) > 0.95f ? 0xA0503A_rgb
             : Mottle(x, y, 61, 0x6E2A22_rgb, 0x4E1C17_rgb, 0x86382C_rgb);
    }},
    {BoarMane, [](int x, int y)
    {
        return (x - y) % 4 == 0 ? 0x7A2218_rgb
             : Mottle(x, y, 62, 0x2A0F0D_rgb, 0x1A0807_rgb, 0x3A1612_rgb);
    }},
    {BoarSnout, [](int x, int y)
    {
        return (In(x, 3, 5) || In(x, 10, 12)) && In(y, 5, 9) ? 0x241010_rgb
             : OnBorder(x, y) ? 0x5A2A24_rgb
             : Mottle(x, y, 63, 0x8E4C42_rgb, 0x7A3E36_rgb, 0xA05C50_rgb);
    }},
    {BoarFace, [](int x, int y)
    {
        // A scar that moves one pixel right for every two rows down, from x 2 at y 14 to x 4 at y
        // 9. It is tested first so that it cuts through the brow band.
        return In(y, 9, 14) && x == (14 - y) / 2 + 2 ? 0xB07A66_rgb
             : In(y, 13, 14) ? Mottle(x, y, 64, 0x7A3226_rgb, 0x64281E_rgb, 0x8C3E30_rgb)
             : Mottle(x, y, 65, 0x4A1A15_rgb, 0x36120E_rgb, 0x5C241C_rgb);
    }},
    {Tusk, [](int x, int y)
    {
        return y % 5 == 4 ? 0xC2B48C_rgb
             : Mottle(x, y, 66, 0xEAE0C8_rgb, 0xD4C8A8_rgb, 0xF6EEDC_rgb);
    }},
};

}

Picture Pixels()
{
    return PaintSkin(Grid, Tiles);
}

const std::shared_ptr<Texture>& Skin()
{
    // The first call builds the texture and later calls return the same one, which this static
    // holds until the program ends.
    static const std::shared_ptr<Texture> skin = MakeSkin("gloamforge-animals", Grid, Tiles);
    return skin;
}

}
