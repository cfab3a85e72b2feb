#include "platform/avatar/AvatarKit.h"

// Faces, hair and clothes as they lie on the six boxes of the body. What covers what follows from the order of the lines.
namespace Zuvo::Platform
{

namespace
{

/// A fringe from the upper edge down, each column up to `jag` texels longer.
void Edge(const SkinFace& f, float units, int jag, const Color& c, int seed)
{
    const int depth = RoundToInt(units * PixelSkin::Px);
    for (int x = 0; x < f.W; ++x)
    {
        const int more = jag < 1 ? 0 : RoundToInt((PixelSkin::Hash(x, 3, seed) + 1) * 0.5f * static_cast<float>(jag));
        f.Texels(x, 0, 1, depth + more, c);
    }
}

/// Eats into the cloth from its lower edge up: 0 to 2 · `most` texels a column, other ones on every face.
void Tear(const SkinFace& f, int edge, float most, int seed, const Color& c)
{
    for (int x = 0; x < f.W; ++x)
    {
        const int depth = RoundToInt((PixelSkin::Hash(x, seed, f.X) + 1) * most);
        f.Texels(x, edge - depth, 1, depth, c);
    }
}

void PaintHair(const BoxUv& head, const Look& look, std::string_view hair)
{
    if (hair == "none" || hair == "mohawk")
        return;
    struct Cut
    {
        float Front, Sides, Back;    // units
        int Jag;
    };
    const bool isLong = hair == "long";
    const Cut cut = isLong ? Cut{2, 6.5f, 8, 1} : hair == "messy" ? Cut{2, 3.5f, 4.5f, 3} : Cut{1.5f, 3, 4, 1};
    head.Top.Fill(look.Hair);
    Edge(head.Front, cut.Front, cut.Jag, look.Hair, 11);
    Edge(head.Left, cut.Sides, cut.Jag, look.Hair, 12);
    Edge(head.Right, cut.Sides, cut.Jag, look.Hair, 13);
    Edge(head.Back, cut.Back, cut.Jag, look.Hair, 14);
    if (!isLong)
        head.Front.Texels(0, RoundToInt(2 * cut.Front) - 1, head.Front.W, 1, look.HairDark);
}

void PaintMouth(const SkinFace& f, std::string_view eyes)
{
    f.Texels(6, 13, 4, 1, Look::Mouth);
    if (eyes == "happy")
    {
        f.Texel(5, 12, Look::Mouth);
        f.Texel(10, 12, Look::Mouth);
    }
}

}

void PaintHead(Kit& k, std::string_view hair)
{
    k.Head.Fill(k.L.Skin);
    k.Head.Left.Rect(4, 3, 1, 2, k.L.SkinDark);    // ears
    k.Head.Right.Rect(3, 3, 1, 2, k.L.SkinDark);
    PaintHair(k.Head, k.L, hair);
    PaintFace(k);
}

void PaintFace(Kit& k)
{
    const SkinFace& f = k.Head.Front;
    if (k.Eyes == "zombie")
    {
        constexpr Color Pupil = Color::Hex(0x6B1F1F);
        f.Texels(4, 8, 4, 2, Look::Eye);
        f.Texels(10, 8, 4, 2, Look::Eye);
        f.Texel(6, 8, Pupil);
        f.Texel(11, 8, Pupil);
        f.Texels(5, 13, 6, 1, Look::Mouth);
        f.Texel(6, 14, k.L.Sole);    // teeth
        f.Texel(9, 14, k.L.Sole);
        return;
    }
    PaintEyes(k, Look::White, k.L.SkinDark, k.L.HairDark);
    f.Texels(8, 10, 2, 2, k.L.SkinDark);
    PaintMouth(f, k.Eyes);
}

void PaintEyes(Kit& k, const Color& white, const Color& lid, const Color& brow)
{
    const SkinFace& f = k.Head.Front;
    if (k.Eyes == "happy")
    {
        for (const int x : {4, 10})
        {
            f.Texels(x, 8, 4, 1, Look::Eye);
            f.Texel(x, 9, Look::Eye);
            f.Texel(x + 3, 9, Look::Eye);
        }
        return;
    }
    k.Lids = lid;
    f.Texels(4, 8, 2, 2, white);
    f.Texels(6, 8, 2, 2, Look::Eye);
    f.Texels(10, 8, 2, 2, Look::Eye);
    f.Texels(12, 8, 2, 2, white);
    if (k.Eyes == "sleepy")
    {
        f.Texels(4, 8, 4, 1, lid);
        f.Texels(10, 8, 4, 1, lid);
    }
    else
    {
        constexpr Color Glint = Color::Hex(0x8FA5C9);
        f.Texel(6, 8, Glint);
        f.Texel(11, 8, Glint);
    }
    if (k.Eyes == "brave")
    {
        f.Texels(4, 6, 2, 1, brow);
        f.Texels(6, 7, 2, 1, brow);
        f.Texels(10, 7, 2, 1, brow);
        f.Texels(12, 6, 2, 1, brow);
    }
}

void PaintBody(const Kit& k, std::string_view top, bool straps)
{
    const Look& look = k.L;
    const auto& [front, back, left, right, shoulders, waist] = k.Body;
    k.Body.Fill(look.Top);
    if (top == "hoodie")
    {
        front.Rect(1.5f, 7.5f, 5, 3, look.TopDark);    // pocket
        front.Rect(1.5f, 7.5f, 5, 0.5f, look.TopLight);
        front.Rect(3, 0, 0.5f, 3, Look::String);
        front.Rect(4.5f, 0, 0.5f, 3, Look::String);
        front.Rect(2.5f, 0, 3, 1, look.TopDark);
        back.Rect(0, 0, 8, 3, look.TopDark);    // the hood's shadow
        left.Rect(0, 0, 4, 1.5f, look.TopDark);
        right.Rect(0, 0, 4, 1.5f, look.TopDark);
    }
    else if (top == "jacket")
    {
        front.Rect(0, 0, 8, 1, look.TopDark);
        front.Rect(3, 0, 2, 1.5f, Look::Sock);    // the shirt
        front.Rect(2.5f, 0, 0.5f, 1.5f, look.TopDark);
        front.Rect(5, 0, 0.5f, 1.5f, look.TopDark);
        front.Rect(3.5f, 1.5f, 1, 10.5f, look.TopLight);    // the zip
        front.Rect(3, 1.5f, 0.5f, 10.5f, look.TopDark);
        front.Rect(4.5f, 1.5f, 0.5f, 10.5f, look.TopDark);
        front.Rect(0.5f, 8, 2, 0.5f, look.TopDark);    // pockets
        front.Rect(5.5f, 8, 2, 0.5f, look.TopDark);
        back.Rect(0, 0, 8, 1, look.TopDark);
    }
    else if (top == "sweater")
    {
        for (const SkinFace& f : k.Body.Around())
        {
            f.Rect(0, 3.5f, 8, 1, look.TopLight);
            f.Rect(0, 7.5f, 8, 1, look.TopLight);
            for (int x = 0; x < f.W; x += 2)
                f.Texels(x, f.H - 2, 1, 2, look.TopDark);
        }
        front.Rect(2.5f, 0, 3, 0.5f, look.TopDark);
    }
    else if (top == "raincoat")
    {
        front.Rect(0, 1.5f, 8, 0.5f, look.TopDark);
        for (const float y : {2.5f, 4.5f, 6.5f, 8.5f, 10.5f})
            front.Rect(3.5f, y, 1, 1, look.TopDark);
        front.Rect(3, 0, 2, 1, look.TopDark);
        back.Rect(0, 0, 8, 3.5f, look.TopDark);
    }
    else if (top == "zombie")
    {
        for (const SkinFace& f : k.Body.Around())
            Tear(f, f.H, 1.5f, 9, look.Tear);
        front.Rect(1, 3, 1.5f, 2, look.Tear);
        front.Rect(5, 6, 2, 1.5f, look.Tear);
        back.Rect(2.5f, 4, 2, 3, look.Tear);
    }

    if (straps)
        for (const float x : {1.0f, 6.0f})
            front.Rect(x, 0, 1, 6, Color::Hex(0x4A3A2C));
}

void PaintArm(const BoxUv& arm, const Look& look, std::string_view top, bool left)
{
    const bool zombie = top == "zombie";
    const float sleeve = !zombie ? 10.5f : left ? 8.0f : 7.0f;
    arm.Fill(look.Skin);
    for (const SkinFace& f : arm.Around())
    {
        f.Rect(0, 0, 4, sleeve, look.Top);
        if (zombie)
        {
            Tear(f, RoundToInt(2 * sleeve), 1.2f, 5, look.Tear);
            continue;
        }
        if (top == "sweater")
        {
            f.Rect(0, 3.5f, 4, 1, look.TopLight);
            f.Rect(0, 7.5f, 4, 1, look.TopLight);
        }
        f.Rect(0, 9.5f, 4, 1, look.TopDark);
    }
    arm.Top.Fill(look.Top);
}

void PaintLeg(const BoxUv& leg, const Look& look, std::string_view bottom, bool left)
{
    const bool zombie = bottom == "zombie", shorts = bottom == "shorts", skirt = bottom == "skirt", cargo = bottom == "cargo";
    const float trousers = shorts ? 6.0f : skirt ? 0.0f : zombie ? 9.0f : 10.0f;
    leg.Fill(look.Skin);
    for (const SkinFace& f : leg.Around())
    {
        f.Rect(0, 0, 4, trousers, look.Bottom);
        if (shorts)
        {
            f.Rect(0, 5.5f, 4, 0.5f, look.BottomDark);
            f.Rect(0, 9, 4, 1, Look::Sock);
        }
        else if (skirt)
            f.Rect(0, 8.5f, 4, 1.5f, Look::Sock);
        else if (cargo)
        {
            f.Rect(0.5f, 4.5f, 3, 2.5f, look.BottomDark);
            f.Rect(1, 5, 2, 1.5f, look.Bottom);
            f.Rect(0, 9.5f, 4, 0.5f, look.BottomDark);
        }
        else if (zombie)
            Tear(f, RoundToInt(2 * trousers), 1.5f, 2, look.Tear);
        else
            f.Rect(0, 0, 4, 0.5f, look.BottomDark);
        f.Rect(0, 10, 4, 2, look.Shoe);
        f.Rect(0, 11.5f, 4, 0.5f, look.Sole);
    }
    if (bottom == "jeans")
    {
        const float x = left ? 0.5f : 2.5f;
        leg.Front.Rect(x, 0.5f, 1, 2, look.BottomDark);
        leg.Front.Rect(x, 0.5f, 0.5f, 0.5f, look.BottomLight);
    }
    leg.Front.Rect(1, 10.25f, 2, 0.5f, look.Sole);
    leg.Bottom.Fill(look.Sole);
    leg.Top.Fill(skirt ? look.Skin : look.Bottom);
}

}
