#include "platform/avatar/AvatarKit.h"

#include <algorithm>
#include <span>

namespace Zuvo::Platform
{

namespace
{

Color Shade(const Color& c, float k)
{
    return (c * k).WithAlpha(1.0f);
}

const Color& Pick(std::span<const Color> colors, int index)
{
    return colors[static_cast<size_t>(std::clamp(index, 0, static_cast<int>(colors.size()) - 1))];
}

/// Five colours on, the table closed to a ring.
const Color& ScarfFor(int topColor)
{
    constexpr int Count = Logic::AvatarIds::ClothColors;
    return AvatarCatalog::ClothColors[(std::clamp(topColor, 0, Count - 1) + 5) % Count];
}

/// Soft edges, as on a toy. Small things stay sharp: nobody would see it.
float RoundFor(const Vec3& size)
{
    const float least = std::min({size.x, size.y, size.z});
    return least < 1.6f * Unit ? 0.0f : std::min(0.125f * least, 0.8f * Unit);
}

}

Look::Look(const AvatarConfig& cfg, bool zombie)
{
    Skin = zombie ? Color::Hex(0x7FA06A) : Pick(AvatarCatalog::SkinTones, cfg.Skin);
    Top = zombie ? Color::Hex(0x3E6E70) : Pick(AvatarCatalog::ClothColors, cfg.TopColor);
    Bottom = zombie ? Color::Hex(0x3C3F4C) : Pick(AvatarCatalog::ClothColors, cfg.BottomColor);
    Hair = zombie ? Color::Hex(0x2A2F2C) : Pick(AvatarCatalog::HairColors, cfg.HairColor);
    SkinDark = Shade(Skin, 0.8f);
    TopDark = Shade(Top, 0.72f);
    TopLight = Lerp(Top, Zuvo::White, 0.45f);
    BottomDark = Shade(Bottom, 0.72f);
    BottomLight = Lerp(Bottom, Zuvo::White, 0.3f);
    HairDark = Shade(Hair, 0.7f);
    Scarf = ScarfFor(cfg.TopColor);
    Tear = zombie ? Shade(Skin, 0.9f) : Skin;
    if (zombie)
    {
        Shoe = Color::Hex(0x2F2B2A);
        Sole = Color::Hex(0x6E6A62);
    }
}

Kit::Kit(AvatarMeshBuilder& builder, PixelSkin& skin, const Look& look, std::string_view eyes)
    : L(look), Eyes(eyes), Head(skin.Box(8, 8, 8)), Body(skin.Box(8, 12, 4)), ArmL(skin.Box(4, 12, 4)), ArmR(skin.Box(4, 12, 4)),
      LegL(skin.Box(4, 12, 4)), LegR(skin.Box(4, 12, 4)), _builder(builder), _skin(skin)
{
    constexpr Vec3 Limb = Vec3{4, 12, 4} * Unit;
    const float round = RoundFor(Limb);
    Add(BHead, AvatarMeshBuilder::Matte, {0, 4, 0}, {8, 8, 8}, Head, Zero);
    Add(BChest, AvatarMeshBuilder::Matte, {0, 6, 0}, {8, 12, 4}, Body, Zero);
    builder.On(BArmL).Limb(Vec3{0, -4, 0} * Unit, Limb, ArmL, round, BForearmL);
    builder.On(BArmR).Limb(Vec3{0, -4, 0} * Unit, Limb, ArmR, round, BForearmR);
    builder.On(BLegL).Limb(Vec3{0, -6, 0} * Unit, Limb, LegL, round, BShinL);
    builder.On(BLegR).Limb(Vec3{0, -6, 0} * Unit, Limb, LegR, round, BShinR);
    builder.On(BHead).Joint(Zero, Vec2{7, 3} * Unit, Head.Bottom, BChest);
    builder.On(BChest).Joint(Vec3{-2, 0, 0} * Unit, Vec2{3, 3} * Unit, LegL.Top, BLegL);
    builder.On(BChest).Joint(Vec3{2, 0, 0} * Unit, Vec2{3, 3} * Unit, LegR.Top, BLegR);
}

void Kit::Add(int bone, int slot, const Vec3& center, const Vec3& size, const BoxUv& uv, const Vec3& turn)
{
    _builder.On(bone, slot).Box(center * Unit, size * Unit, uv, turn == Zero ? NoRotation : Euler(turn), RoundFor(size * Unit));
}

void Kit::Box(int bone, const Vec3& center, const Vec3& size, const Color& color, const Vec3& turn)
{
    const BoxUv uv = _skin.Solid();
    uv.Front.Fill(color);
    Add(bone, AvatarMeshBuilder::Matte, center, size, uv, turn);
}

void Kit::Lamp(int bone, const Vec3& center, const Vec3& size, const Color& color, const Vec3& turn)
{
    const BoxUv uv = _skin.Solid();
    uv.Front.Fill(color);
    Add(bone, AvatarMeshBuilder::Glow, center, size, uv, turn);
}

BoxUv Kit::PaintedBox(int bone, const Vec3& center, const Vec3& size, const Color& color, const Vec3& turn)
{
    const BoxUv uv = _skin.Box(size.x, size.y, size.z);
    uv.Fill(color);
    uv.Shade(0.08f, 0.03f, bone + 20);
    Add(bone, AvatarMeshBuilder::Matte, center, size, uv, turn);
    return uv;
}

BoxUv Kit::PaintedLamp(int bone, const Vec3& center, const Vec3& size, const Color& color, const Vec3& turn)
{
    const BoxUv uv = _skin.Box(size.x, size.y, size.z);
    uv.Fill(color);
    Add(bone, AvatarMeshBuilder::Glow, center, size, uv, turn);
    return uv;
}

void Kit::ShadeFigure() const
{
    Head.Shade(0.05f, 0.03f, 1);
    Body.Shade(0.08f, 0.035f, 2);
    ArmL.Shade(0.08f, 0.035f, 3);
    ArmR.Shade(0.08f, 0.035f, 4);
    LegL.Shade(0.1f, 0.035f, 5);
    LegR.Shade(0.1f, 0.035f, 6);
}

void Kit::LiftEyes()
{
    if (!Lids)
        return;
    struct Eye
    {
        int Bone;
        int X;    // texels on the face
    };
    constexpr int Y = 8, Width = 4, Height = 2;
    constexpr Vec3 Center{-0.5f, -0.5f, 0.02f}, Size{2, 1, 0.04f};
    for (const Eye& eye : {Eye{BEyeR, 4}, Eye{BEyeL, 10}})
    {
        if (eye.Bone == BEyeL && HasPatch)
            continue;
        const SkinFace lifted = _skin.Alloc(Width, Height);
        for (int y = 0; y < Height; ++y)
            for (int x = 0; x < Width; ++x)
                lifted.Texel(x, y, _skin.At(Head.Front.X + eye.X + x, Head.Front.Y + Y + y));
        Head.Front.Texels(eye.X, Y, Width, Height, *Lids);
        Add(eye.Bone, AvatarMeshBuilder::Matte, Center, Size, {lifted, lifted, lifted, lifted, lifted, lifted}, Zero);
    }
}

}
