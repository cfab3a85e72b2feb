/*
 * Models one tall figure in metres, keeps its finished rig and two materials for the rest of the
 * run, and stands copies of it in the scene at any scale. Both public builders go through
 * BuildFigure, which plans the rig on its first call and shares it afterwards. The Elder is the
 * same mesh with a larger root scale, and gets its veins afterwards as children of that root, so
 * their measures are in the unscaled figure's metres too.
 */
#include "games/gloamforge/creatures/SilentHeadModel.h"

#include "games/gloamforge/creatures/Rig.h"
#include "games/gloamforge/creatures/skins/SilentSkin.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge::SilentHeadModel
{

using namespace Platform;

namespace
{

// These are places in the rig's bone list and must follow the order of the bone() calls in
// PlanFigure; BuildFigure picks the head and arms by them.
constexpr int Body = 0, Head = 1, FirstArm = 2;

/// All measures are metres here, and the figure's own.
Rig PlanFigure()
{
    using enum SilentSkin::Tile;
    constexpr float Margin = 1.6f;
    Rig rig("SilentHead", SilentSkin::Grid, 1.0f, Margin);
    // The rig counts in sixteenths of a metre, so dividing by U turns the neck's 3.32 into 53.12.
    const auto bone = [&rig](const char* name, int parent, const Vec3& at) { rig.AddBone(name, parent, at / Rig::U); };
    const auto box = [&rig](int on, const Vec3& center, const Vec3& size, int tile, int front = Rig::NoTile) -> Rig::Box&
    {
        return rig.Add(on, center / Rig::U, size / Rig::U, tile, front);
    };
    bone("Body", -1, Zero);
    bone("Head", Body, {0, 3.32, 0});
    bone("ArmL", Body, {-0.36, 2.96, 0});
    bone("ArmR", Body, {0.36, 2.96, 0});
    for (const float s : {-1.0f, 1.0f})
        box(Body, {0.16 * s, 0.95, 0}, {0.16, 1.9, 0.16}, Cloth);
    box(Body, {0, 1.95, 0}, {0.46, 0.14, 0.22}, Cloth);
    box(Body, {0, 2.5, 0}, {0.42, 1, 0.22}, Cloth);
    box(Body, {0, 2.98, 0}, {0.74, 0.1, 0.2}, Cloth);
    box(Body, {0, 3.17, 0}, {0.1, 0.32, 0.1}, Flesh);
    for (const auto& [side, s] : Rig::Sides)
    {
        // The left side has index 0, like ArmL. The arm spans 1.06 to 2.96, so its top lies at the
        // bone it swings from.
        box(FirstArm + side, {0.36 * s, 2.01, 0.04}, {0.12, 1.9, 0.12}, Flesh);
        box(FirstArm + side, {0.36 * s, 0.94, 0.06}, {0.1, 0.28, 0.16}, Flesh);
    }
    // From 3.32, where the head's bone is, to 4.28, which is Height: change both together, or the
    // Elder's scale is off.
    box(Head, {0, 3.8, 0}, {0.96, 0.96, 0.96}, Flesh, Face);
    for (const float x : {-0.21f, 0.21f})
    {
        box(Head, {x, 3.87, 0.475}, {0.2, 0.27, 0.03}, EyeBlack);
        box(Head, {x, 3.84, 0.48}, {0.045, 0.045, 0.03}, Glint).Coat = Coat::Glow;
    }
    rig.Finish();
    return rig;
}

/// Down the chest, the outer two spread wider.
std::vector<MeshRenderer*> BuildVeins(Object& body)
{
    const auto material = ZuvoMaterials::Glow(Color::Hex(0x6E1414));
    std::vector<MeshRenderer*> veins;
    const auto add = [&](const Vec3& center, float length, float turn)
    {
        Object& vein = Build::Part(body, "Vein", UnitMesh::Cube(), material, center, {0.026, length, 0.014}, AngleAxis(turn, Forward));
        veins.push_back(vein.Get<MeshRenderer>());
        veins.back()->Casting = ShadowCasting::Off;
    };
    for (int v = 0; v < VeinCount; ++v)
    {
        // With four veins, x runs −0.15, −0.05, 0.05, 0.15 and the turn −5, −3, 3, 5 degrees.
        // Upper and lower are added in turn, so vein v has entries 2v and 2v + 1.
        const bool isOuter = v == 0 || v == VeinCount - 1;
        const float side = v < VeinCount / 2 ? -1.0f : 1.0f, angle = side * (isOuter ? 5.0f : 3.0f);
        const float x = -0.15f + 0.1f * static_cast<float>(v);
        add({x, 2.68f, 0.117f}, 0.52f, angle);
        add({x + side * (isOuter ? 0.014f : -0.012f), 2.17f, 0.117f}, 0.56f, -0.6f * angle);
    }
    return veins;
}

Parts BuildFigure(Object& parent, const char* name, float scale)
{
    static const Rig rig = PlanFigure();
    // In the order of Coat: Lit, then Glow. The plan has no Faint box, so two are enough.
    static const std::vector<std::shared_ptr<Material>> coats{ZuvoMaterials::NewLitTextured(SilentSkin::Skin(), 0.06f),
                                                              ZuvoMaterials::NewUnlitTextured(SilentSkin::Skin())};
    const Figure figure(parent, rig, coats);
    figure.Root->Name = name;
    figure.Root->SetLocalScale(Vec3(scale));
    return {.Root = figure.Root, .Head = figure.Bones[Head], .ArmL = figure.Bones[FirstArm], .ArmR = figure.Bones[FirstArm + 1], .Scale = scale};
}

}

Parts Build(Object& parent)
{
    return BuildFigure(parent, "SilentHead", 1.0f);
}

Parts BuildElder(Object& parent)
{
    Parts elder = BuildFigure(parent, "ElderSilent", ElderHeight / Height);
    elder.Veins = BuildVeins(*elder.Root);
    return elder;
}

}
