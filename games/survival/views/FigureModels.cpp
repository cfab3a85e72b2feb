#include "games/survival/views/FigureModels.h"

#include "games/survival/forest/ForestColors.h"
#include "games/survival/logic/forest/ForestLayout.h"
#include "games/survival/logic/forest/ScoutPlan.h"
#include "games/survival/logic/items/Peddler.h"
#include "platform/avatar/AvatarFactory.h"
#include "platform/avatar/AvatarKit.h"
#include "platform/scenery/Scenery.h"

namespace Zuvo::Games::Survival
{

using namespace Logic;
using namespace Platform;
using namespace ForestColors;
using enum Platform::Shape;

namespace
{

// In skin units, like everything that figures wear
constexpr uint32_t Robe = 0x3D405B, RobeDark = 0x56685E, Mist = 0x7CFFB0;
constexpr Piece Hood[] = {
    {Cube, Robe, {0, 4.4f, -0.4f}, {9.4f, 9.2f, 9}},
    {Cube, Robe, {0, 9.2f, -1.6f}, {4, 2.4f, 4}, {-20, 0, 0}},
    {Cube, RobeDark, {0, 8.4f, 4.5f}, {9.6f, 1.3f, 1}},
    {Cube, RobeDark, {-4.3f, 4, 4.5f}, {1, 8.4f, 1}},
    {Cube, RobeDark, {4.3f, 4, 4.5f}, {1, 8.4f, 1}},
    {Cube, 0x0B0F0D, {0, 3.8f, 4.25f}, {7.6f, 7.6f, 0.3f}},
    {Cube, Mist, {-1.5f, 4.3f, 4.5f}, {1.5f, 0.8f, 0.2f}, {0, 0, -10}, Glows},
    {Cube, Mist, {1.5f, 4.3f, 4.5f}, {1.5f, 0.8f, 0.2f}, {0, 0, 10}, Glows},
};
constexpr Piece MistLantern[] = {
    {Cube, 0x2B2E2D, {0, -2.6f, 0}, {2.2f, 0.5f, 2.2f}},
    {Cube, Mist, {0, -4, 0}, {1.6f, 2.4f, 1.6f}, {}, Glows},
    {Cube, 0x2B2E2D, {0, -5.4f, 0}, {2.2f, 0.4f, 2.2f}},
};
constexpr Piece HandfulOfMist[] = {{Ball, Mist, {0, -2.4f, 1.2f}, Vec3(3), {}, Glows}};
constexpr Piece Staff[] = {
    {Cube, 0x3B2C24, {0, 3, 0}, {0.9f, 30, 0.9f}},
    {Cube, 0x4E5554, {0, 17, 0}, {3, 4, 3}, {0, 45, 0}},
    {Cube, Mist, {0, 17, 0}, {3.3f, 0.7f, 3.3f}, {0, 45, 0}, Glows},
};

constexpr Piece Cart[] = {
    {Cube, Rgb(Wood), {0, 0.75f, 0}, {0.9f, 0.5f, 1.4f}},
    {Cylinder, Rgb(WoodDark), {-0.52f, 0.38f, 0}, {0.72f, 0.05f, 0.72f}, {0, 0, 90}},
    {Cylinder, Rgb(WoodDark), {0.52f, 0.38f, 0}, {0.72f, 0.05f, 0.72f}, {0, 0, 90}},
    {Cube, Rgb(WoodDark), {-0.31f, 0.82f, 1.05f}, {0.06f, 0.06f, 0.9f}, {-12, 0, 0}},
    {Cube, Rgb(WoodDark), {0.31f, 0.82f, 1.05f}, {0.06f, 0.06f, 0.9f}, {-12, 0, 0}},
    {Cube, 0x8A6A45, {-0.15f, 1.18f, -0.3f}, {0.42f, 0.36f, 0.42f}},
    {Cube, 0xB8A98A, {0.18f, 1.12f, 0.28f}, {0.4f, 0.24f, 0.5f}},
    {Cube, 0x7A6A5A, {0.05f, 1.06f, -0.02f}, {0.6f, 0.1f, 0.5f}, {0, 20, 0}},
    {Cube, Rgb(WoodDark), {0.38f, 1.55f, -0.6f}, {0.05f, 1.1f, 0.05f}},
    {Cube, Rgb(Lantern), {0.38f, 2.08f, -0.42f}, {0.14f, 0.18f, 0.14f}, {}, Glows},
    {Cube, 0xC9A77C, {-0.47f, 1.02f, 0}, {0.03f, 0.3f, 0.8f}},
};

void Wear(const Ref<Object>& bone, std::span<const Piece> pieces)
{
    if (!bone)
        return;
    Scenery worn;
    worn.Add(pieces, Compose(Zero, NoRotation, Vec3(Unit)));
    worn.Finish(bone->AddChild("Worn"));
}

FigureModels::Figure Make(Object& parent, const AvatarConfig& look, float size = 1, bool isZombie = false)
{
    FigureModels::Figure figure;
    figure.Root = parent.AddChild("Figure");
    Object& body = figure.Root->AddChild("Body");
    body.SetLocalScale(Vec3(size));
    AvatarRig& rig = AvatarFactory::Create(body, look, isZombie);
    figure.Animator = rig.Owner().Add<AvatarAnimator>();
    figure.Animator->Rig = rig;
    return figure;
}

}

FigureModels::Figure FigureModels::MakeCultist(CultKind kind, Object& parent)
{
    const Figure figure = Make(parent, {.Skin = 5, .Hair = "none", .HairColor = 0, .Top = "raincoat", .TopColor = 1, .Bottom = "cargo", .BottomColor = 0,
                                        .Hat = {}, .Accessory = "cape", .Eyes = "sleepy"}, kind == CultKind::Brute ? 1.14f : 1.0f);
    const AvatarRig& rig = *figure.Animator->Rig;
    Wear(rig.Head, Hood);
    Wear(rig.HandL, MistLantern);
    Wear(rig.HandR, kind == CultKind::Caster ? std::span<const Piece>(HandfulOfMist) : Staff);
    return figure;
}

FigureModels::Figure FigureModels::MakeScout(int scout, Object& parent)
{
    constexpr int Skins[] = {2, 1, 4, 3}, HairColors[] = {1, 0, 2, 3};
    constexpr const char *Hairs[] = {"messy", "long", "short", "bun"}, *eyes[] = {"brave", "happy", "round", "sleepy"};
    constexpr float ChildSize = 0.72f;
    const auto i = static_cast<size_t>(scout % ScoutPlan::Count);
    const Figure figure = Make(parent, {.Skin = Skins[i], .Hair = Hairs[i], .HairColor = HairColors[i], .Top = "jacket", .TopColor = 9, .Bottom = "shorts",
                                        .BottomColor = 8, .Hat = {}, .Accessory = "backpack", .Eyes = eyes[i]}, ChildSize);
    const uint32_t color = Rgb(*Color::Parse(ScoutPlan::Colors[i]));
    const Piece kerchief[] = {
        {Cube, color, {0, 11.6f, 0}, {8.6f, 1.1f, 4.6f}},
        {Cube, color, {0, 10.6f, 2.4f}, {1.8f, 1.4f, 0.8f}},
        {Cube, color, {0, 9.2f, 2.25f}, {2.6f, 2.6f, 0.4f}, {0, 0, 45}},
    };
    Wear(figure.Animator->Rig->Chest, kerchief);
    return figure;
}

FigureModels::Figure FigureModels::MakePeddler(Object& parent)
{
    const Figure figure = Make(parent, {.Skin = 3, .Hair = "messy", .HairColor = 5, .Top = "raincoat", .TopColor = 6, .Bottom = "cargo", .BottomColor = 0,
                                        .Hat = "beanie", .Accessory = "backpack", .Eyes = "sleepy"});
    figure.Root->SetLocalPose(Peddler::Spot, AngleAxis(ForestLayout::FacingCamp(Peddler::Spot), Up));
    Object& cart = figure.Root->AddChild("Cart");
    cart.SetLocalPosition({1.6f, 0, 0.2f});
    Scenery pieces;
    pieces.Add(Cart, Mat4(1.0f));
    pieces.Finish(cart);
    return figure;
}

FigureModels::Figure FigureModels::MakeZombie(Object& zombie)
{
    return Make(zombie, {}, 1, true);
}

}
